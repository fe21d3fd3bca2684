#include "hud/buttons/VehicleButton.h"

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "hud/UI_2Jqv_SetKeyCode.h"
#include "items/TankParts.h"
#include "party/Game_Hunter.h"
#include "vehicles/FittedVehicle.h"

COMPONENT(VehicleButton);

using parts::Kind;

constexpr Color kOutOfAction{1, 0.3f, 0.25f};

void VehicleButton::fields(Fields& f) {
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
}

Key VehicleButton::key() const {
  using Keys = UI_2Jqv_SetKeyCode;
  switch (Num) {
    case kGear: return Keys::Tank_RD;
    case kSlot0: return Keys::Skill_0;
    case kSlot1: return Keys::Skill_1;
    case kSlot2: return Keys::Skill_2;
    case kDevice: return Keys::Skill_4;
    case kUse: return Keys::Skill_5;
    default: return {};
  }
}

// In a safe zone a rented vehicle's buttons and a ship's stay up during talks and tips, which the pad takes further.
HudButton::PadButton VehicleButton::padButton() const {
  if (!keysAreFree()) return kNoPad;
  switch (Num) {
    case kGear: return kPadRightShoulder;
    case kSlot0: return kPadX;
    case kSlot1: return kPadY;
    case kSlot2: return kPadB;
    case kDevice: return kPadUp;
    case kUse: return kPadA;
    default: return kNoPad;
  }
}

void VehicleButton::lateFrame() {
  ActionButton::lateFrame();
  if (!isSlot() || Game::ActionStop || !button().usable) return;
  if (const Vehicle* vehicle = served(); vehicle && vehicle->stats().Debuff_Confusion_on) pressed();
}

void VehicleButton::act() {
  if (!served()) return;
  if (Num == kUse && Game::IsUse_obj) Game::IsUse_IsByUse = true;
  if (Num == kGear && lock()) Game::BackUp = !Game::BackUp;
  if (isSlot() && lock()) switchSlot();
}

bool VehicleButton::isReadyToStart(int ofSlot) const {
  return !served()->Fire_Weapon_on[ofSlot] && served()->Fire_Weapon_can[ofSlot];
}

void VehicleButton::switchSlot() {
  const bool start = isReadyToStart(slot());
  served()->Fire_Weapon_on[slot()] = start;
  if (start) timer = reloadTime(slot());
}

float VehicleButton::shortened(float seconds, float bySkill, float byBuff) {
  return seconds * clamp(1 - bySkill - byBuff, 0.1f, 10);
}

float VehicleButton::reloadTime(int ofSlot) const {
  const Vehicle& tank = *served();
  const float seconds = tank.Fire_Weapon_cd[ofSlot], buff = tank.stats().Buff_WeaponCD_Value;
  switch (parts::kindOf(tank.Id_Weapon[ofSlot])) {
    case Kind::Zhupao: return shortened(seconds, Game_Hunter::Skill_TankZhupaoCD, buff);
    case Kind::Fupao: return 1;
    case Kind::Se: return shortened(seconds, Game_Hunter::Skill_TankSeCD, buff);
    default: return seconds;
  }
}

void VehicleButton::Check() {
  const Vehicle* vehicle = served();
  if (!vehicle) return;
  if (!on) button().usable = true;
  if (Num == kGear) refreshGear();
  if (isSlot()) refreshSlot(*vehicle);
  refreshOwn();
  if (Num == kUse) slide(isUseOffered());
  if (Game::Dead || Game::Player_State_Inaction) button().usable = false;
}

bool VehicleButton::isUseOffered() const { return Game::IsUse_obj && !Game::IsScene_Catch_on; }

std::string VehicleButton::shellCount(int shells, int most) {
  return most < 1 ? "[FFFFFFFF]-" : join(shells < 1 ? "[FF2500FF]" : "[FFFFFFFF]", shells);
}

// One change of gear is free; a second within a second has to wait for the end of it.
void VehicleButton::refreshGear() {
  const bool wasLocked = on;
  releaseLock();
  if (wasLocked && !on) timer = 1;
  state_R->colour = Game::BackUp ? kShown : kHidden;
  state_D->colour = Game::BackUp ? kHidden : kShown;
}

void VehicleButton::refreshSlot(const Vehicle& vehicle) {
  releaseLock();
  dressSlot(vehicle.Id_Weapon[slot()]);
  state_Auto->colour = state_Auto_off->colour = kHidden;
  button().colour = kShown;
  if (vehicle.Id_Weapon[slot()].empty()) {
    label_bullet->text.clear();
    warn("");
    button().usable = false;
    return;
  }

  const int shells = vehicle.Bullet_Weapon[slot()];
  const bool counted = vehicle.BulletMax_Weapon[slot()] > 0, empty = counted && shells < 1;
  const bool broken = vehicle.Naijiu_Weapon[slot()] < 1, canFire = vehicle.Fire_Weapon_can[slot()];
  const bool works = canFire && !empty && !broken;
  const auto* finder = vehicle.object().find<Find_TagObj>();
  const bool lacksTarget = !canFire && counted && vehicle.NeedTag[slot()] && !(finder && finder->Tag_obj);

  button().usable = works && timer <= 0;
  if (empty || broken) button().colour = kOutOfAction;
  if (showsMark(works) && !on) (vehicle.Fire_Weapon_on[slot()] ? state_Auto : state_Auto_off)->colour = kShown;
  warn(lacksTarget ? "缺少\n目标" : "");
  label_bullet->text = broken ? "[FF2500FF]损坏" : shellCount(shells, vehicle.BulletMax_Weapon[slot()]);
}

void VehicleButton::dressSlot(const std::string& model) {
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

// The row above the guns fills from the right.
void VehicleButton::slideTo(int column) { object().get<ui::Tween>().home.x = 507.8f - 120 * float(column); }

namespace {

// The buttons of a vehicle with a fixed loadout: no linked guns, no warnings. They act for an observer too.
class FittedButton : public VehicleButton {
 protected:
  static constexpr int kSpecialShell = 6;

  virtual int body() const = 0;
  virtual float fittingSkill() const { return 0; }
  virtual bool greysLockedDevice() const { return true; }

  FittedVehicle* served() const override {
    return Game::User_Num == body() && Game::Player_obj ? Game::Player_obj->find<FittedVehicle>() : nullptr;
  }

 private:
  Key key() const override { return Num == kSpecialShell ? UI_2Jqv_SetKeyCode::Skill_6 : VehicleButton::key(); }
  bool restsForObserver() const override { return false; }

  void act() override {
    VehicleButton::act();
    FittedVehicle* own = served();
    if (!own) return;
    if (Num == kDevice && lock() && own->AuxiliaryDevice_can) request(own->AuxiliaryDevice_on, own->AuxiliaryDevice_cd);
    if (Num == kSpecialShell && lock() && own->SpecialWeapon_can) request(own->SpecialWeapon_on, own->SpecialWeapon_cd);
  }

  void request(bool& fitting, float cooldown) {
    fitting = true;
    timer = shortened(cooldown, fittingSkill(), served()->stats().Buff_SpecialWeaponCD_Value);
  }

  void refreshOwn() override {
    const FittedVehicle& own = *served();
    const bool hasDevice = !own.AuxiliaryDeviceID.empty(), hasShell = !own.SpecialWeaponID.empty();
    if (Num == kDevice) refreshFitting(hasDevice, own.AuxiliaryDevice_Name, "", greysLockedDevice());
    if (Num == kSpecialShell) {
      slideTo(int(hasDevice));
      refreshFitting(hasShell, own.SpecialWeapon_Name,
                     shellCount(own.SpecialWeapon_Bullet, own.SpecialWeapon_BulletMax), true);
    }
    if (Num == kUse) slideTo(int(hasDevice) + int(hasShell));
  }

  void refreshFitting(bool fitted, const std::string& name, const std::string& count, bool greys) {
    releaseLock();
    slide(fitted);
    label_name->text = name;
    label_name->colour = on && greys ? kGreyed : kShown;
    label_bullet->text = count;
  }
};

class UI_button_skill_RentTank : public FittedButton {
  int body() const override { return kRentedTank; }
  float fittingSkill() const override { return Game_Hunter::Skill_TankSpecialCD; }
};
COMPONENT(UI_button_skill_RentTank);

class UI_button_skill_Ship : public FittedButton {
  int body() const override { return kShip; }
  bool greysLockedDevice() const override { return false; }

  float reloadTime(int ofSlot) const override {
    return shortened(served()->Fire_Weapon_cd[ofSlot], 0, served()->stats().Buff_WeaponCD_Value);
  }

  bool showsMark(bool) const override {
    const Vehicle& ship = *served();
    return ship.BulletMax_Weapon[slot()] >= 1 && ship.Fire_Weapon_can[slot()] && ship.Naijiu_Weapon[slot()] >= 1;
  }
};
COMPONENT(UI_button_skill_Ship);

}  // namespace
