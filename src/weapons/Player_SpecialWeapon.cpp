#include "weapons/Player_SpecialWeapon.h"

#include <algorithm>

#include "combat/aim/Find_TagObj.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/view/ShakeCamera.h"
#include "hud/UI_fire.h"
#include "items/Game_Items.h"
#include "party/Game_Hunter.h"
#include "vehicles/Player.h"
#include "vehicles/Player_Replace.h"
#include "weapons/Player_ZhupaoUse.h"

COMPONENT(Player_SpecialWeapon);

// What a special shell is. It stands beside the Magazine of a template named like its item, without "Items_"; the
// piece "Fly" is what leaves the tank.
class SpecialShell : public Component {
 public:
  enum Origin { Gun, Turret, Hull };

  bool NeedsGun = true;
  Origin From = Gun;
  float Factor = 0;  // of the gun's attack
  int Base = 0;      // 0: it does no harm
  float Cooldown = 6;
  bool Shakes = false;

  void fields(Fields& f) override {
    f("NeedsGun", NeedsGun);
    f("From", From, {"gun", "turret", "hull"});
    f("Factor", Factor);
    f("Base", Base);
    f("Cooldown", Cooldown);
    f("Shakes", Shakes);
  }
};
COMPONENT(SpecialShell);

namespace {

void selectSlot(int slot) {
  Player_SpecialWeapon::Use_SpecialWeapon_SelectNum = slot;
  plain().setInt("Use_SpecialWeapon_SelectNum", slot);
}

// The place where a special shell would leave the weapon in this slot, if that takes any.
const Object* specialMuzzle(const Player& tank, int slot) {
  if (tank.Naijiu_Weapon[slot] < 1 || tank.Fire_Weapon_SpecialWeapon[slot] != 1 || !tank.Weapon_obj[slot])
    return nullptr;
  const Player_ZhupaoUse* gun = tank.Weapon_obj[slot]->find<Player_ZhupaoUse>();
  return gun ? gun->Hitdain_SpecialWeapon.get() : nullptr;
}

}  // namespace

void Player_SpecialWeapon::fields(Fields& f) {
  f("Ts_SpecialSkill_5_obj", Ts_SpecialSkill_5_obj);
  f("Ts_SpecialSkill_5_hit", Ts_SpecialSkill_5_hit);
  f("Ts_SpecialSkill_5_penqi", Ts_SpecialSkill_5_penqi);
  f("Ts_SpecialSkill_5_fire", Ts_SpecialSkill_5_fire);
  f("Ts_SpecialSkill_5_boom_obj", Ts_SpecialSkill_5_boom_obj);
  f("Effect_dead_fire", Effect_dead_fire);
  f("Ts_SpecialSkill_12", Ts_SpecialSkill_12);
  f("Ts_SpecialSkill_14_obj", Ts_SpecialSkill_14_obj);
  f("Ts_SpecialSkill_14_penqi", Ts_SpecialSkill_14_penqi);
  f("Ts_SpecialSkill_16_obj", Ts_SpecialSkill_16_obj);
  f("Ts_SpecialSkill_16_penqi", Ts_SpecialSkill_16_penqi);
  f("Ts_SpecialSkill_26", Ts_SpecialSkill_26);
  f("Ts_SpecialSkill_26_hit", Ts_SpecialSkill_26_hit);
  f("Ts_SpecialSkill_27", Ts_SpecialSkill_27);
  f("Ts_SpecialSkill_29_obj", Ts_SpecialSkill_29_obj);
}

Player& Player_SpecialWeapon::tank() const { return object().get<Player>(); }

void Player_SpecialWeapon::say(const std::string& text) const {
  UI_fire::Tip(UI_fire::Color_White, text, object().place(), 2);
}

Shooter Player_SpecialWeapon::shooter(int attack) const {
  return {.user = object(),
          .side = tank().stats().HitTag,
          .attack = attack,
          .crit = tank().Crit,
          .debuffLength = Game_Hunter::Skill_AssistDebuffValue + 1,
          .range = 20};
}

void Player_SpecialWeapon::started() {
  SpecialWeaponCD = AuxiliaryDeviceCD = 6;
  SpecialWeapon_On = AuxiliaryDevice_On = false;
  SpecialWeaponID = plain().getText("Skill_SpecialWeaponID");
  AuxiliaryDeviceID = plain().getText("Skill_AuxiliaryDeviceID");
  const int slot = plain().getInt("Use_SpecialWeapon_SelectNum", -1);
  Use_SpecialWeapon_SelectNum = slot >= 0 && slot < Vehicle::kSlots ? slot : -1;
  Use_AuxiliaryDevice_NeedID = plain().getText("Use_AuxiliaryDevice_NeedID");
  Use_AuxiliaryDevice_Power = clamp(plain().getInt("Use_AuxiliaryDevice_Power"), 0, 100);
}

void Player_SpecialWeapon::frame() {
  if (Game::Scene_TagObj != NowScene_obj || (!tank().isDriven() && hasPassed(ReTurnCD, 1))) {
    NowScene_obj = Game::Scene_TagObj;
    CloseOther_AuxiliaryDevice();
  }
  if (SpecialWeaponID.empty()) return;
  const int slot = Use_SpecialWeapon_SelectNum;
  const bool gunBroke = slot >= 0 && tank().Naijiu_Weapon[slot] < 1;
  // Without a gun it looks out for one that has been mended.
  if (!std::exchange(Use_SpecialWeapon_ReCheck, false) && !gunBroke && Use_SpecialWeapon_Can) return;
  Check_SpecialWeapon();
  Check_Fire_SpecialWeapon();
}

void Player_SpecialWeapon::lateFrame() {
  if (SpecialWeaponID != SpecialWeaponID_Now) {
    SpecialWeaponID_Now = SpecialWeaponID;
    Check_SpecialWeapon();
    Check_Fire_SpecialWeapon();
  }
  if (AuxiliaryDeviceID != AuxiliaryDeviceID_Now) {
    AuxiliaryDeviceID_Now = AuxiliaryDeviceID;
    if (!AuxiliaryDeviceID.empty()) AuxiliaryDeviceID_WaitReUse.clear();
    CloseOther_AuxiliaryDevice();
    Check_AuxiliaryDevice();
  }
}

void Player_SpecialWeapon::step() {
  if (!SpecialWeaponID.empty()) {
    if (SpecialWeapon_On && Use_SpecialWeapon_Can && tank().isDriven()) fireShell();
    if (Game_Items::GetNum(SpecialWeaponID) < 1) {
      SpecialWeaponID.clear();
      plain().setText("Skill_SpecialWeaponID", "");
    }
  }
  SpecialWeapon_On = false;
  stepDevice();
}

SpecialShell* Player_SpecialWeapon::chosenShell() {
  if (SpecialWeaponID.empty()) return nullptr;
  Ref<SpecialShell>& shell = shells[SpecialWeaponID];
  if (shell) return shell.get();
  const Object* source = findTemplate(replaceAll(SpecialWeaponID, "Items_", ""));
  if (source && source->find<SpecialShell>()) shell = ownTemplate(*source, *this).get<SpecialShell>();
  return shell.get();
}

void Player_SpecialWeapon::Check_SpecialWeapon() {
  const SpecialShell* shell = chosenShell();
  Use_SpecialWeapon_Need = shell && shell->NeedsGun ? 1 : 0;
  for (int slot = 0; slot < Vehicle::kSlots; ++slot)
    Use_SpecialWeapon_CheckCan[slot] = Use_SpecialWeapon_Need == 1 && specialMuzzle(tank(), slot);
  // The first gun that can fire it does, unless another has been chosen at the chassis.
  if (Use_SpecialWeapon_SelectNum < 0 || !Use_SpecialWeapon_CheckCan[Use_SpecialWeapon_SelectNum]) {
    const auto first = std::ranges::find(Use_SpecialWeapon_CheckCan, true);
    selectSlot(first != Use_SpecialWeapon_CheckCan.end() ? int(first - Use_SpecialWeapon_CheckCan.begin()) : -1);
  }
  Use_SpecialWeapon_Can = Use_SpecialWeapon_Need == 0 || Use_SpecialWeapon_SelectNum >= 0;
}

void Player_SpecialWeapon::Check_Fire_SpecialWeapon() {
  Use_SpecialWeapon_Atk = 0;
  const SpecialShell* shell = chosenShell();
  if (!shell || shell->Base == 0) return;
  const RoleAttributes& stats = tank().stats();
  const int Zhupao_Atk = Use_SpecialWeapon_SelectNum >= 0 ? tank().Fire_Weapon_atkUse[Use_SpecialWeapon_SelectNum] : 0;
  Use_SpecialWeapon_Atk = toInt((stats.Buff_AtkRateUp_Value + 1) *
                                (float(Zhupao_Atk) * shell->Factor + float(shell->Base + stats.Buff_AtkUp_Value)));
}

void Player_SpecialWeapon::fireShell() {
  Check_SpecialWeapon();
  if (!Use_SpecialWeapon_Can || !chosenShell()) return;
  const SpecialShell& shell = *chosenShell();
  const int slot = Use_SpecialWeapon_SelectNum;
  SpecialWeaponCD = shell.Cooldown;
  if (shell.NeedsGun) Player::Hitting = true;
  object().get<Player_Replace>().GetState();
  Check_Fire_SpecialWeapon();

  const Ref<Object> target = object().get<Find_TagObj>().Tag_obj;
  const bool toSky = slot >= 0 && target && WeaponSlot::isAirborne(*target) &&
                     (tank().CanToSky[slot] == 1 || WeaponSlot::isThrownUp(object()));
  if (toSky && tank().CanToSky[slot] == 0) Use_SpecialWeapon_Atk /= 2;

  Shooter gun = shooter(Use_SpecialWeapon_Atk);
  gun.name = SpecialWeaponID;
  gun.superCrit = true;
  gun.superCritValue = Game::SuperCrit;
  gun.toSky = gun.penetrate = toSky;
  const Magazine& shots = shell.object().get<Magazine>();
  shots.arm(gun);
  Game_Items::Get_Items(SpecialWeaponID, -1, false);

  // The gun goes through its own firing as well, so flash and bang are its business.
  shots.release("Fly", shell.From == SpecialShell::Gun      ? *specialMuzzle(tank(), slot)
                       : shell.From == SpecialShell::Turret ? *tank().Paotai_rot
                                                            : object());
  if (shell.Shakes) ShakeCamera::quake(30);
}
