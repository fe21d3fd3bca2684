#include "menus/UI_2Jqv_TankWeaponList_tabsave_button.h"

#include "core/Game.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "items/Game_TankWeapon.h"
#include "menus/Figures.h"
#include "menus/Mounts.h"
#include "menus/UI_2Jqv_TankWeaponList.h"

COMPONENT(UI_2Jqv_TankWeaponList_tabsave_button);

namespace {

using parts::Kind;

constexpr Kind kOtherKinds[] = {Kind::Cpu, Kind::Power, Kind::Chassis};

struct Preset {
  int number;

  std::string weaponKey(int mount) const { return join("SaveSet_", parts::mountKey(mount), "_", number); }
  std::string layoutKey(int mount) const { return join("SaveSet_", parts::mountKey(mount), "_SetPos_", number); }
  // Saves have always had the chassis without the last underscore.
  std::string partKey(Kind kind) const {
    return join("SaveSet_", parts::inUseKey(kind), kind == Kind::Chassis ? "" : "_", number);
  }

  bool isStored() const { return plain().has(partKey(Kind::Chassis)); }
  std::string weapon(int mount) const { return plain().getText(weaponKey(mount)); }
  int layout(int mount) const { return plain().getInt(layoutKey(mount)); }
  std::string part(Kind kind) const { return plain().getText(partKey(kind)); }
};

// False when some part had to be passed over.
bool mountOtherParts(const Preset& preset) {
  bool whole = true;
  for (const Kind kind : kOtherKinds) {
    const std::string instance = preset.part(kind);
    if (parts::kindOf(parts::modelOf(instance)) != kind)
      whole = false;
    else if (instance != parts::inUse(kind))
      Game_TankWeapon::UseWeapon(instance, 0, 0);
  }
  return whole;
}

bool mountWeapons(const Preset& preset) {
  bool whole = true;
  // All that changes comes off first, or two guns could not trade their layouts.
  std::vector<int> toFill;
  for (int mount = 0; mount < parts::MountCount; ++mount) {
    const std::string weapon = preset.weapon(mount);
    if (!weapon.empty() && !mounts::takes(mount, weapon)) {
      whole = false;
    } else if (weapon != parts::weaponOn(mount) || preset.layout(mount) != parts::layoutOn(mount)) {
      Game_TankWeapon::RelieveWeaponPos(mount);
      if (!weapon.empty()) toFill.push_back(mount);
    }
  }
  for (const int mount : toFill) {
    const std::string weapon = preset.weapon(mount);
    Game_TankWeapon::RelieveWeapon(weapon, false);
    const mounts::Layouts layouts = mounts::layoutsFor(weapon, mount);
    if (const int layout = layouts.freeOrFirst(preset.layout(mount)))
      Game_TankWeapon::UseWeapon(weapon, mount, layout);
    else
      whole = false;
  }
  return whole;
}

}  // namespace

void UI_2Jqv_TankWeaponList_tabsave_button::SaveSet(int Tab) {
  const Preset preset{Tab};
  for (int mount = 0; mount < parts::MountCount; ++mount) {
    plain().setText(preset.weaponKey(mount), parts::weaponOn(mount));
    plain().setInt(preset.layoutKey(mount), parts::layoutOn(mount));
  }
  for (const Kind kind : kOtherKinds) plain().setText(preset.partKey(kind), parts::inUse(kind));
  ++UI_2Jqv_TankWeaponList::ReTurn_State;
}

void UI_2Jqv_TankWeaponList_tabsave_button::LoadSet(int Tab) {
  const Preset preset{Tab};
  if (!preset.isStored() || !mounts::mayChange()) return;
  // The chassis says which weapons fit, so they come last.
  const bool hasOtherParts = mountOtherParts(preset), hasWeapons = mountWeapons(preset);
  UI_All::Tip(hasOtherParts && hasWeapons ? join(UI_All::Color_White, "已换装为方案", Tab)
                                          : UI_All::Color_Red + "部分装备已不存在或无法安装");
  UI_2Jqv_TankWeaponList::ReTurn = true;
  Game::Game_AllReTurn();
}

void UI_2Jqv_TankWeaponList_tabsave_button::created() {
  ui::write(object(), "Name", join("方案", Tab));
  ui::onClick(object(), "Save", [this] { SaveSet(Tab); });
  ui::onClick(object(), "Load", [this] { LoadSet(Tab); });
}

void UI_2Jqv_TankWeaponList_tabsave_button::lateFrame() {
  if (drawnState != UI_2Jqv_TankWeaponList::ReTurn_State) redraw();
}

void UI_2Jqv_TankWeaponList_tabsave_button::redraw() {
  drawnState = UI_2Jqv_TankWeaponList::ReTurn_State;
  const Preset preset{Tab};
  auto slot = ui::part(object(), "Parts").children().begin();
  const auto showNext = [&](const std::string& instance) { ui::image(**slot++, "Icon").art = artOfInstance(instance); };
  for (int mount = 0; mount < parts::MountCount; ++mount) showNext(preset.weapon(mount));
  for (const Kind kind : kOtherKinds) showNext(preset.part(kind));
  ui::button(object(), "Load").usable = preset.isStored();
}
