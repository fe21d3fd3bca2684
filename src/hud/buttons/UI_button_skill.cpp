#include "hud/buttons/UI_button_skill.h"

#include <algorithm>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "hud/HudScreen.h"
#include "hud/UI_2Jqv_SetKeyCode.h"
#include "hud/buttons/QuickItems.h"
#include "items/Game_Items.h"
#include "items/TankParts.h"
#include "party/Game_Hunter.h"
#include "vehicles/Player.h"
#include "weapons/Player_SpecialWeapon.h"

COMPONENT(UI_button_skill);

namespace {

using parts::Kind;
using Special = Player_SpecialWeapon;

constexpr int kShellLink = 3;

bool suitsBody(const std::string& id) {
  const QuickItems* family = QuickItems::familyOf(id);
  const RoleAttributes* body = statsOf(Game::Player_obj);
  return family && body && family->suits != (body->IsMechanics ? QuickItems::TheLiving : QuickItems::Machines);
}

Player* drivenTank() {
  return Game::User_Num == kOwnTank && Game::Player_obj ? Game::Player_obj->find<Player>() : nullptr;
}

// The control system makes all guns of this kind answer to each of their buttons.
bool isLinked(const Player& tank, Kind kind) {
  return (kind == Kind::Zhupao && tank.CpuSet_ZhupaoLink == 1) || (kind == Kind::Fupao && tank.CpuSet_FupaoLink == 1) ||
         (kind == Kind::Se && tank.CpuSet_SeLink == 1);
}

// The slot whose gun fires the special shell, or -1.
int launcherSlot() {
  const int slot = Special::Use_SpecialWeapon_SelectNum;
  return slot >= 0 && slot < Vehicle::kSlots ? slot : -1;
}

bool deviceLacksFuel() {
  return !Special::Use_AuxiliaryDevice_NeedID.empty() && Special::Use_AuxiliaryDevice_Power < 1;
}

}  // namespace

void UI_button_skill::fields(Fields& f) {
  VehicleButton::fields(f);
  f("Button_Link", Button_Link);
}

Key UI_button_skill::key() const {
  using Keys = UI_2Jqv_SetKeyCode;
  switch (Num) {
    case kQuickItem1: return Keys::QuickKey_1;
    case kQuickItem2: return Keys::QuickKey_2;
    case kNextTarget: return Keys::LockTag_Tab;
    case kDropTarget: return Keys::LockTag_Cancel;
    case kSpecialShell: return Keys::Skill_6;
    default: return VehicleButton::key();
  }
}

HudButton::PadButton UI_button_skill::padButton() const {
  return Num == kSpecialShell ? kPadLeftShoulder : VehicleButton::padButton();
}

bool UI_button_skill::hearsKey() const {
  if (!ActionButton::hearsKey()) return false;
  if (isQuickItem()) return !plain().getText(bindingKey()).empty();
  return Num == kNextTarget || Num == kDropTarget || Game::User_Num == kOwnTank;
}

UI_button_skill* UI_button_skill::linked(int index) const {
  return index >= 0 && index < int(Button_Link.size()) ? Button_Link[index].get() : nullptr;
}

Vehicle* UI_button_skill::served() const { return drivenTank(); }

void UI_button_skill::act() {
  if (isQuickItem()) return useQuickItem();
  if (Num == kNextTarget) Game::TagLock_Tab = true;
  if (Num == kDropTarget) Game::TagLock_NpcObj = nullptr;

  Player* tank = drivenTank();
  if (!tank) return;
  VehicleButton::act();
  if (Num == kDevice && lock() && !Player::Hitting) useDevice(*tank);
  if (Num == kSpecialShell && lock() && !Player::Hitting) fireSpecialShell(*tank);
}

void UI_button_skill::switchSlot() {
  Player& tank = *drivenTank();
  const Kind kind = parts::kindOf(tank.Id_Weapon[slot()]);
  // In the first fights the machine gun starts by itself. A beginner who presses its button wants it to fire.
  if (Game::TagScene_ID == "Scene_Start" && kind == Kind::Fupao && tank.Fire_Weapon_on[slot()]) return;
  const bool start = isReadyToStart(slot());
  if (isLinked(tank, kind)) {
    for (int other = 0; other < Vehicle::kSlots; ++other) {
      UI_button_skill* its = linked(other);
      if (!its || !its->button().usable || parts::kindOf(tank.Id_Weapon[other]) != kind) continue;
      if (isReadyToStart(other) != start) continue;
      tank.Fire_Weapon_on[other] = start;
      if (start) its->lockFor(reloadTime(other));
    }
  } else {
    VehicleButton::switchSlot();
    if (const float wait = tank.Fire_Weapon_WaitCd[slot()]; start && wait > 0) timer = wait;
  }
  if (launcherSlot() == slot() && linked(kShellLink)) linked(kShellLink)->lockFor(timer);
}

void UI_button_skill::useDevice(Player& tank) {
  if (deviceLacksFuel()) return Game::note("缺少" + Game_Items::nameOf(Special::Use_AuxiliaryDevice_NeedID));
  Special::AuxiliaryDevice_On = true;
  timer = shortened(Special::AuxiliaryDeviceCD, Game_Hunter::Skill_TankSpecialCD,
                    tank.stats().Buff_AuxiliaryDeviceCD_Value);
}

void UI_button_skill::fireSpecialShell(Player& tank) {
  if (!Special::Use_SpecialWeapon_Can) return Game::note("缺少发射装置");
  Special::SpecialWeapon_On = true;
  const int gun = launcherSlot();
  if (gun < 0) {
    timer =
        shortened(Special::SpecialWeaponCD, Game_Hunter::Skill_TankSpecialCD, tank.stats().Buff_SpecialWeaponCD_Value);
    return;
  }
  tank.Fire_WeaponBySpecial_on[gun] = true;
  timer = shortened(tank.Fire_Weapon_cd[gun], Game_Hunter::Skill_TankZhupaoCD, tank.stats().Buff_WeaponCD_Value);
  if (!linked(gun)) return;
  tank.Fire_Weapon_on[gun] = true;
  linked(gun)->lockFor(timer);
}

std::string UI_button_skill::bindingKey() const { return QuickItems::bindingKey(Num == kQuickItem1 ? 1 : 2); }

void UI_button_skill::useQuickItem() {
  if (!bindingKey().empty()) QuickKey_name = plain().getText(bindingKey());
  if (secure().getInt(QuickKey_name) < 1 || !suitsBody(QuickKey_name)) return Game::note("什么也没发生", 1);
  if (icon_bar->amount != 0) return Game::note("冷却中", 1);
  Game_Items::UseItems(QuickKey_name);
  icon_bar->amount = 1;
}

void UI_button_skill::Check() {
  if (isQuickItem()) return refreshQuickItem();
  VehicleButton::Check();
}

void UI_button_skill::refreshOwn() {
  if (Num == kSpecialShell) refreshSpecialShell();
  if (Num == kDevice) refreshFitting(Special::AuxiliaryDeviceID, deviceLacksFuel());
  if (Num == kUse && isUseOffered() && !Game::Safe_on)
    slideTo(int(!Special::AuxiliaryDeviceID.empty()) + int(!Special::SpecialWeaponID.empty()));
  if (!isSlot()) return;
  if (float& wait = drivenTank()->Fire_Weapon_WaitCd[slot()]; wait > 0) {
    timer = std::exchange(wait, 0.f);
    button().usable = false;
  }
}

// The special shell and the device: each shows what is fitted, and stays pressable to say what it lacks.
void UI_button_skill::refreshFitting(const std::string& id, bool lacksSomething) {
  releaseLock();
  slide(!id.empty());
  if (Player::Hitting) button().usable = false;
  if (id.empty()) return;
  label_name->text = Game_Items::nameOf(id);
  label_name->colour = button().usable && !lacksSomething ? kShown : kGreyed;
  label_bullet->text = join(secure().getInt(id));
  button().icon = lacksSomething ? "" : ui::artOr(id, Num == kDevice ? "glyph_device" : "glyph_shell");
  warn(lacksSomething ? "缺少\n配置" : "");
}

void UI_button_skill::refreshSpecialShell() {
  slideTo(Special::AuxiliaryDeviceID.empty() ? 0 : 1);
  if (UI_button_skill* gun = linked(launcherSlot()); gun && gun->timer > timer) {
    timer = gun->timer;
    on = gun->on;
    ReTurnCD = gun->ReTurnCD = 1;
  }
  refreshFitting(Special::SpecialWeaponID, !Special::Use_SpecialWeapon_Can);
}

void UI_button_skill::refreshQuickItem() {
  const std::string binding = bindingKey();
  QuickKey_name = binding.empty() ? "" : plain().getText(binding);
  const int count = secure().getInt(QuickKey_name);
  if (count < 1 && !QuickKey_name.empty()) {
    plain().setText(binding, "");
    QuickKey_name.clear();
  }
  slide(!QuickKey_name.empty() && !Game::Pet_UseSee_on && !Game::User_Observer);
  if (QuickKey_name.empty()) return;

  if (const QuickItems* family = QuickItems::familyOf(QuickKey_name)) {
    UseCD = *family->cooldownLeft;
    UseCD_Max = *family->cooldown;
  }
  icon->art = itemArt(QuickKey_name);
  label_bullet->text = count > 1 ? join(count) : "";
  label_cd->text = UseCD >= 1 ? join(toInt(UseCD)) : "";
  icon_bar->amount = UseCD >= 1 ? UseCD / std::max(UseCD_Max, UseCD) : 0;
}
