#include "hud/UI_button_skill.h"

#include "combat/Find_TagObj.h"
#include "combat/RoleAttributes.h"
#include "core/Game.h"
#include "hud/HudScreen.h"
#include "hud/QuickItems.h"
#include "hud/UI_2Jqv_SetKeyCode.h"
#include "hud/UI_fire.h"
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
constexpr Color kShown{1, 1, 1, 1}, kHidden{0, 0, 0, 0}, kGreyed{0.4f, 0.4f, 0.4f}, kOutOfAction{1, 0.3f, 0.25f};

bool suitsBody(const std::string& id) {
  const QuickItems* family = QuickItems::familyOf(id);
  const RoleAttributes* body = statsOf(Game::Player_obj);
  return family && body && family->suits != (body->IsMechanics ? QuickItems::TheLiving : QuickItems::Machines);
}

Player* drivenTank() {
  return Game::User_Num == kOwnTank && Game::Player_obj ? Game::Player_obj->find<Player>() : nullptr;
}

void say(const std::string& text, int level) { UI_fire::Tip(UI_fire::Color_White, text, Game::Player_Pos, level); }

float shortened(float seconds, float bySkill, float byBuff) { return seconds * clamp(1 - bySkill - byBuff, 0.1f, 10); }

float reloadTime(const Player& tank, int slot) {
  const float seconds = tank.Fire_Weapon_cd[slot], buff = tank.stats().Buff_WeaponCD_Value;
  switch (parts::kindOf(tank.Id_Weapon[slot])) {
    case Kind::Zhupao: return shortened(seconds, Game_Hunter::Skill_TankZhupaoCD, buff);
    case Kind::Fupao: return 1;
    case Kind::Se: return shortened(seconds, Game_Hunter::Skill_TankSeCD, buff);
    default: return seconds;
  }
}

// The control system makes all guns of this kind answer to each of their buttons.
bool isLinked(const Player& tank, Kind kind) {
  return (kind == Kind::Zhupao && tank.CpuSet_ZhupaoLink == 1) || (kind == Kind::Fupao && tank.CpuSet_FupaoLink == 1) ||
         (kind == Kind::Se && tank.CpuSet_SeLink == 1);
}

bool isReadyToStart(const Player& tank, int slot) { return !tank.Fire_Weapon_on[slot] && tank.Fire_Weapon_can[slot]; }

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
  f("Num", Num);
  ActionButton::fields(f);
  f("icon", icon);
  f("icon_bar", icon_bar);
  f("label_bullet", label_bullet);
  f("label_name", label_name);
  f("state_R", state_R);
  f("state_D", state_D);
  f("state_Auto", state_Auto);
  f("state_Auto_off", state_Auto_off);
  f("Button_Link", Button_Link);
}

Key UI_button_skill::key() const {
  using Keys = UI_2Jqv_SetKeyCode;
  const Key byRole[] = {{},
                        Keys::Tank_RD,
                        Keys::Skill_0,
                        Keys::Skill_1,
                        Keys::Skill_2,
                        Keys::Skill_4,
                        Keys::QuickKey_1,
                        Keys::QuickKey_2,
                        Keys::LockTag_Tab,
                        Keys::LockTag_Cancel,
                        Keys::Skill_5,
                        Keys::Skill_6};
  return byRole[clamp(Num, 0, kSpecialShell)];
}

bool UI_button_skill::hearsKey() const {
  if (!ActionButton::hearsKey()) return false;
  if (isQuickItem()) return !plain().getText(bindingKey()).empty();
  return Num == kNextTarget || Num == kDropTarget || Game::User_Num == kOwnTank;
}

UI_button_skill* UI_button_skill::linked(int index) const {
  return index >= 0 && index < int(Button_Link.size()) ? Button_Link[index].get() : nullptr;
}

void UI_button_skill::lateFrame() {
  ActionButton::lateFrame();
  if (!isSlot() || Game::ActionStop || !button().usable) return;
  if (const Player* tank = drivenTank(); tank && tank->stats().Debuff_Confusion_on) pressed();
}

void UI_button_skill::act() {
  if (isQuickItem()) return useQuickItem();
  if (Num == kNextTarget) Game::TagLock_Tab = true;
  if (Num == kDropTarget) Game::TagLock_NpcObj = nullptr;

  Player* tank = drivenTank();
  if (!tank) return;
  if (Num == kUse && Game::IsUse_obj) Game::IsUse_IsByUse = true;
  if (Num == kGear && lock()) Game::BackUp = !Game::BackUp;
  if (isSlot() && lock()) switchSlot(*tank);
  if (Num == kDevice && lock() && !Player::Hitting) useDevice(*tank);
  if (Num == kSpecialShell && lock() && !Player::Hitting) fireSpecialShell(*tank);
}

void UI_button_skill::switchSlot(Player& tank) {
  const Kind kind = parts::kindOf(tank.Id_Weapon[slot()]);
  const bool start = isReadyToStart(tank, slot());
  if (isLinked(tank, kind)) {
    for (int other = 0; other < Vehicle::kSlots; ++other) {
      UI_button_skill* its = linked(other);
      if (!its || !its->button().usable || parts::kindOf(tank.Id_Weapon[other]) != kind) continue;
      if (isReadyToStart(tank, other) != start) continue;
      tank.Fire_Weapon_on[other] = start;
      if (start) its->lockFor(reloadTime(tank, other));
    }
  } else {
    const float wait = tank.Fire_Weapon_WaitCd[slot()];
    tank.Fire_Weapon_on[slot()] = start;
    if (start) timer = wait > 0 ? wait : reloadTime(tank, slot());
  }
  if (launcherSlot() == slot() && linked(kShellLink)) linked(kShellLink)->lockFor(timer);
}

void UI_button_skill::useDevice(Player& tank) {
  if (deviceLacksFuel()) return say("缺少" + Game_Items::nameOf(Special::Use_AuxiliaryDevice_NeedID), 2);
  Special::AuxiliaryDevice_On = true;
  timer = shortened(Special::AuxiliaryDeviceCD, Game_Hunter::Skill_TankSpecialCD,
                    tank.stats().Buff_AuxiliaryDeviceCD_Value);
}

void UI_button_skill::fireSpecialShell(Player& tank) {
  if (!Special::Use_SpecialWeapon_Can) return say("缺少发射装置", 2);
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
  if (secure().getInt(QuickKey_name) < 1 || !suitsBody(QuickKey_name)) return say("什么也没发生", 1);
  if (icon_bar->amount != 0) return say("冷却中", 1);
  Game_Items::UseItems(QuickKey_name);
  icon_bar->amount = 1;
}

void UI_button_skill::Check() {
  if (isQuickItem()) return refreshQuickItem();
  Player* tank = drivenTank();
  if (!tank) return;

  if (!on) button().usable = true;
  if (Num == kGear) refreshGear();
  if (isSlot()) refreshSlot(*tank);
  if (Num == kSpecialShell) refreshSpecialShell();
  if (Num == kUse) refreshUse();
  if (Num == kDevice) refreshFitting(Special::AuxiliaryDeviceID, deviceLacksFuel());
  if (Game::Dead || Game::Player_State_Inaction) button().usable = false;
}

// One change of gear is free; a second within a second has to wait for the end of it.
void UI_button_skill::refreshGear() {
  const bool wasLocked = on;
  releaseLock();
  if (wasLocked && !on) timer = 1;
  state_R->colour = Game::BackUp ? kShown : kHidden;
  state_D->colour = Game::BackUp ? kHidden : kShown;
}

void UI_button_skill::refreshSlot(Player& tank) {
  releaseLock();
  dressSlot(tank.Id_Weapon[slot()]);
  state_Auto->colour = state_Auto_off->colour = kHidden;
  button().colour = kShown;
  if (tank.Id_Weapon[slot()].empty()) {
    label_bullet->text.clear();
    warn("");
    button().usable = false;
    return;
  }
  if (float& wait = tank.Fire_Weapon_WaitCd[slot()]; wait > 0) timer = std::exchange(wait, 0.f);

  const int shells = tank.Bullet_Weapon[slot()];
  const bool counted = tank.BulletMax_Weapon[slot()] > 0, empty = counted && shells < 1;
  const bool broken = tank.Naijiu_Weapon[slot()] < 1, canFire = tank.Fire_Weapon_can[slot()];
  const bool works = canFire && !empty && !broken;
  const auto* finder = tank.object().find<Find_TagObj>();
  const bool lacksTarget = !canFire && counted && tank.NeedTag[slot()] && !(finder && finder->Tag_obj);

  button().usable = works && timer <= 0;
  if (empty || broken) button().colour = kOutOfAction;
  if (works && !on) (tank.Fire_Weapon_on[slot()] ? state_Auto : state_Auto_off)->colour = kShown;
  warn(lacksTarget ? "缺少\n目标" : "");
  const std::string count = counted ? join(shells) : "-";
  label_bullet->text = (empty || broken ? "[FF2500FF]" : "[FFFFFFFF]") + (broken ? "损坏" : count);
}

void UI_button_skill::dressSlot(const std::string& model) {
  const Kind kind = parts::kindOf(model);
  if (!parts::isWeapon(kind)) {
    button().pictures = {"button_skill_null"};
    return;
  }
  const char* const kWords[][2] = {{"zhupao", "ZhuPao"}, {"fupao", "FuPao"}, {"se", "SE"}};
  const auto [inButton, inMark] = kWords[int(kind) - int(Kind::Zhupao)];
  const std::string idle = join("button_skill_", inButton, "_off"), busy = join("button_skill_", inButton, "_on");
  button().pictures = {idle, idle, busy, busy};
  state_Auto->art = join("icon_", inMark, "_auto");
  state_Auto_off->art = state_Auto->art + "_off";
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

void UI_button_skill::refreshUse() {
  const bool offered = Game::IsUse_obj && !Game::IsScene_Catch_on;
  if (offered && !Game::Safe_on)
    slideTo(int(!Special::AuxiliaryDeviceID.empty()) + int(!Special::SpecialWeaponID.empty()));
  slide(offered);
}

// The row above the guns fills from the right.
void UI_button_skill::slideTo(int column) { object().get<ui::Tween>().home.x = 507.8f - 120 * float(column); }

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
