/*
 * Runs the equipment view through components that share one state: the shown part, the chosen
 * mount and layout, and the layouts that are free there. Pressing a mount or a layout only changes
 * the choice and sets IsTip_ReTurn. The drawing takes up that request, completes the choice, finds
 * the layouts anew and redraws its marks, while the other buttons read the shared state every
 * frame. Equipping, dismantling and locking act on the part and then ask the weapon list to
 * refresh.
 */
#include "menus/popups/UI_3Jqv_WeaponView_button.h"

#include <algorithm>

#include "core/Game.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "items/Game_TankWeapon.h"
#include "items/Notices.h"
#include "menus/Mounts.h"
#include "menus/UI_2Jqv_TankWeaponList.h"

COMPONENT(UI_3Jqv_WeaponView_button);

namespace {

using mounts::Choice;
using mounts::Layouts;

// No mount is chosen. It cannot be 0, which hasMount() accepts as a mount.
constexpr int kNoMount = 999;

// These three are references, so they follow UI_All, and writing to a choice here changes it
// there.
const std::string& shownPart = UI_All::TankWeaponListID;
int& chosenMount = UI_All::Weapon_Pos;
int& chosenLayout = UI_All::Weapon_SetPos;
Layouts layouts;  // of the shown weapon on the chosen mount

bool showsWeapon() { return parts::isWeapon(parts::kindOf(shownPart)); }
bool hasMount() { return chosenMount >= 0 && chosenMount < parts::MountCount; }
bool isOnChosenMount() { return hasMount() && parts::weaponOn(chosenMount) == shownPart; }
// The weapon sits on the chosen mount in the chosen layout, so the equip button takes it off
// instead. Layout 0 means that none is chosen.
bool isFittedAsChosen() {
  return isOnChosenMount() && chosenLayout != 0 && chosenLayout == parts::layoutOn(chosenMount);
}
bool hasPlace() { return isOnChosenMount() || (hasMount() && chosenLayout != 0); }
const Player_Weapon_SetPos* shownModel() { return Player_Weapon_SetPos::of(parts::modelOf(shownPart)); }

// A mounted weapon begins with its own mount and layout, any other with its model's usual layout.
void completeChoice() {
  // A mount that the player has picked is kept; the search runs only without one.
  if (!hasMount())
    for (int mount = 0; mount < parts::MountCount; ++mount)
      if (parts::weaponOn(mount) == shownPart) chosenMount = mount;
  // This has to precede the choice of a layout, which asks isFree(). Without a mount the layouts
  // are emptied, so none remain from an earlier choice.
  layouts = hasMount() ? mounts::layoutsFor(shownPart, chosenMount) : Layouts{};

  // A layout that the player has picked is kept. If the usual layout is not free, the choice stays
  // 0 and the player has to pick one.
  if (chosenLayout != 0) return;
  if (isOnChosenMount())
    chosenLayout = parts::layoutOn(chosenMount);
  else if (const Player_Weapon_SetPos* model = shownModel(); model && layouts.isFree(model->MyDefault_ID))
    chosenLayout = model->MyDefault_ID;
}

void equip() {
  if (!mounts::mayChange()) return;
  if (!showsWeapon()) {
    // Parts other than weapons have no mount or layout to choose, so both are passed as 0.
    Game_TankWeapon::UseWeapon(shownPart, 0, 0);
  } else if (!hasPlace()) {
    // Returning here leaves the view open, so that a place can still be chosen.
    return notice::refuse("未选择装备位置");
  } else if (isFittedAsChosen()) {
    Game_TankWeapon::RelieveWeapon(shownPart, true);
  } else {
    // A weapon that changes its mount or layout is released from the old place before it is fitted
    // to the new one.
    Game_TankWeapon::RelieveWeapon(shownPart, false);
    Game_TankWeapon::UseWeapon(shownPart, chosenMount, chosenLayout);
  }
  UI_All::OpenOrClose_UI(UI_All::WeaponView, false);
}

void dismantle() {
  if (Game::IsFire)
    UI_All::Tip("战斗中，不可拆解装备");
  else
    Game_TankWeapon::RemoveWeaponList(shownPart);
  // The question closes even if a fight has prevented the dismantling.
  UI_All::OpenOrClose_UI(UI_All::RemoveWeapon, false);
}

void flipLock() {
  const bool locks = !parts::isLocked(shownPart);
  plain().setInt(shownPart + "_Lock", locks);
  UI_All::Tip(locks ? "已锁定该装备" : "已解除锁定该装备");
}

void showEquip(ui::Button& button) {
  // A weapon needs a place before it can be fitted; any other part is blocked only while it is in
  // use.
  button.usable = showsWeapon() ? hasPlace() : !parts::isMounted(shownPart);
  if (!button.usable)
    button.text = UI_All::Color_Grey + (showsWeapon() ? "未选择位置" : "使用中");
  else
    button.text = isFittedAsChosen() ? UI_All::Color_Blue + "卸下" : UI_All::Color_Yellow + "装备";
}

// A main gun has five layouts at most, a secondary gun eight, special equipment three.
int mostLayouts(parts::Kind kind) { return kind == parts::Kind::Zhupao ? 5 : kind == parts::Kind::Fupao ? 8 : 3; }

// The chosen layout takes the "_on" picture whatever its state. For the others CanSet is an index
// into kLooks and must be 0 to 2: a 1 for a layout before kFirstOnHull gives
// "TankSetWeapon_tip1_off".
std::string markArt(int layout) {
  const char* const kLooks[] = {"_over", "_off", "_isSet"};
  return join("TankSetWeapon_tip", layout < Player_Weapon_SetPos::kFirstOnHull ? 1 : 2,
              layout == chosenLayout ? "_on" : kLooks[layouts.CanSet[layout]]);
}

}  // namespace

void UI_3Jqv_WeaponView_button::fields(Fields& f) {
  f("Num", Num);
  f("IsWeaponPos", IsWeaponPos);
  f("Pos", Pos);
  f("IsWeaponSetPos", IsWeaponSetPos);
  f("SetPos_Num", SetPos_Num);
  f("IsTip", IsTip);
  f("Top_obj", Top_obj);
  f("Mark_obj", Mark_obj);
}

// Each component that is enabled clears the shared choice, so the view opens without the mount and
// layout of the part shown before.
void UI_3Jqv_WeaponView_button::enabled() {
  chosenMount = kNoMount;
  chosenLayout = 0;
  IsTip_ReTurn = true;
}

void UI_3Jqv_WeaponView_button::lateFrame() {
  if (IsTip) {
    // Only the drawing takes the request. If another button cleared it, the choice would stay
    // incomplete and the marks old.
    if (!std::exchange(IsTip_ReTurn, false)) return;
    completeChoice();
    drawLayouts();
  } else if (IsWeaponPos) {
    showMount();
  } else if (IsWeaponSetPos) {
    showLayout();
  } else {
    showAction();
  }
  if (Top_obj) Top_obj->activate(object().get<ui::Button>().usable);
}

void UI_3Jqv_WeaponView_button::pressed() {
  if (IsWeaponPos || IsWeaponSetPos) {
    if (IsWeaponPos) chosenMount = Pos;
    // Layout numbers belong to a mount, so a new mount drops the old number, and completeChoice()
    // looks for a fitting one.
    chosenLayout = IsWeaponPos ? 0 : SetPos_Num;
    IsTip_ReTurn = true;
    // A choice alone changes nothing on the tank, so the weapon list need not refresh.
    return;
  }
  switch (Num) {
    case kEquip: equip(); break;
    case kDismantle: UI_All::OpenOrClose_UI(UI_All::RemoveWeapon, true); break;
    case kConfirmDismantle: dismantle(); break;
    case kLock: flipLock(); break;
  }
  UI_2Jqv_TankWeaponList::ReTurn = true;
}

void UI_3Jqv_WeaponView_button::showAction() {
  auto& button = object().get<ui::Button>();
  switch (Num) {
    case kEquip: return showEquip(button);
    case kDismantle:
      button.usable = !parts::isLocked(shownPart) && !parts::isMounted(shownPart);
      button.text = button.usable ? UI_All::Color_White + "拆解" : UI_All::Color_Grey + "无法拆解";
      break;
    case kConfirmDismantle: button.text = UI_All::Color_Red + "拆解"; break;
    case kLock: button.icon = parts::isLocked(shownPart) ? "lock_on" : "lock_off"; break;
  }
}

void UI_3Jqv_WeaponView_button::showMount() {
  const Choice choice = Pos == chosenMount              ? Choice::Chosen
                        : mounts::takes(Pos, shownPart) ? Choice::Open
                                                        : Choice::Barred;
  mounts::describe(object(), Pos);
  mounts::offer(object(), choice, "TankSetWeapon_button_Pos");
}

void UI_3Jqv_WeaponView_button::showLayout() {
  // Buttons past the weapon's number of layouts show a dash: for a main gun these are 6 and up.
  // Without a mount all of them do.
  const bool exists = hasMount() && SetPos_Num <= mostLayouts(parts::kindOf(shownPart));
  const Choice choice = !exists                      ? Choice::Barred
                        : SetPos_Num == chosenLayout ? Choice::Chosen
                        : layouts.isFree(SetPos_Num) ? Choice::Open
                                                     : Choice::Barred;
  ui::write(object(), "Number", exists ? join(SetPos_Num) : "-");
  mounts::offer(object(), choice, "TankSetWeapon_button");
}

// A numbered mark wherever a layout puts a piece of the weapon; the chosen layout lies on top.
void UI_3Jqv_WeaponView_button::drawLayouts() {
  // Places are scaled to pixels and then held inside the picture: 0.5 lies 80 pixels from the
  // centre, while 1 would be 160 and is drawn at 116.
  constexpr float kPixelsPerUnit = 160, kFarthest = 116;
  std::vector<std::pair<int, Vec2>> marks;
  if (const Player_Weapon_SetPos* model = shownModel())
    for (int layout = 1; layout <= Player_Weapon_SetPos::kLayouts; ++layout)
      for (const Vec2 place : model->placesOf(layout)) marks.emplace_back(layout, place * kPixelsPerUnit);
  // The chosen layout's marks move to the end and the rest keep their order: with 2 chosen, 1, 2,
  // 3 becomes 1, 3, 2.
  std::ranges::stable_partition(marks, [](const auto& mark) { return mark.first != chosenLayout; });

  // The iterator advances with the rows, which relies on ui::rows() giving no more objects than
  // there are marks.
  auto next = marks.begin();
  for (Object* mark : ui::rows(object(), *Mark_obj, marks.size())) {
    const auto [layout, place] = *next++;
    mark->localPlace({clamp(place.x, -kFarthest, kFarthest), clamp(place.y, -kFarthest, kFarthest)});
    mark->get<ui::Image>().art = markArt(layout);
    auto& number = mark->get<ui::Label>();
    number.text = join(layout);
    number.colour = layout == chosenLayout ? Color::rgb(0x2A2016) : ui::kTextColour.withAlpha(hasMount() ? 1 : 0.4f);
  }
}
