#include "menus/Mounts.h"

#include "core/Game.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "items/TankParts.h"
#include "menus/Figures.h"

namespace mounts {
namespace {

std::string chassisCode() { return parts::mountCode(parts::inUse(parts::Kind::Chassis)); }

}  // namespace

int Layouts::freeOrFirst(int wanted) const {
  if (isFree(wanted)) return wanted;
  for (int layout = 1; layout < std::ssize(CanSet); ++layout)
    if (isFree(layout)) return layout;
  return 0;
}

bool mayChange() {
  if (Game::IsFire) UI_All::Tip("战斗中，不可更换装备");
  return !Game::IsFire;
}

bool takes(int mount, const std::string& weapon) {
  return parts::fitsMount(parts::kindOf(parts::modelOf(weapon)), chassisCode()[mount]);
}

Layouts layoutsFor(const std::string& weapon, int mount) {
  Layouts layouts;
  const Player_Weapon_SetPos* model = Player_Weapon_SetPos::of(parts::modelOf(weapon));
  if (!model) return layouts;
  for (int layout = 1; layout <= Player_Weapon_SetPos::kLayouts; ++layout)
    if (model->offers(layout)) layouts.CanSet[layout] = Layouts::kFree;

  const std::string code = chassisCode();
  for (int other = 0; other < parts::MountCount; ++other)
    if (const int used = parts::layoutOn(other); other != mount && code[other] == code[mount] && layouts.isFree(used))
      layouts.CanSet[used] = Layouts::kTaken;
  return layouts;
}

void describe(Object& button, int mount) {
  const char* const kCaptions[] = {"-", "主炮", "副炮", "S-E", "装甲"};
  ui::write(button, "Kind", kCaptions[chassisCode()[mount] - parts::NoMount]);
  ui::image(button, "Icon").art = artOfInstance(parts::weaponOn(mount));
}

void offer(Object& button, Choice choice, const std::string& stem, const char* suffix) {
  const char* const kLooks[] = {"_over", "_off", "_on"};
  auto& widget = button.get<ui::Button>();
  widget.pictures.normal = join(stem, kLooks[int(choice)], suffix);
  widget.usable = choice == Choice::Open;
  for (Object* child : button.children())
    if (auto* face = child->find<ui::Widget>()) face->colour.a = choice == Choice::Barred ? 0.3f : 1;
}

}  // namespace mounts
