// The auxiliary devices: their fuel, their breakdowns, and what each of them does.
#include "combat/aim/Find_TagObj.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/behaviours/Lifetimes.h"
#include "core/view/ShakeCamera.h"
#include "hud/UI_fire.h"
#include "items/Game_Items.h"
#include "vehicles/Player.h"
#include "vehicles/Player_Replace.h"
#include "weapons/Drones.h"
#include "weapons/Player_SpecialWeapon.h"

struct Player_SpecialWeapon::Device {
  const char* item;
  const char* fuel;  // empty: it needs none
  void (Player_SpecialWeapon::*use)();
  Ref<Object> Player_SpecialWeapon::*model = nullptr;  // what is seen of it on the tank
  float cooldown = 6;                                  // s that its button waits; with the jet only the first time
};

namespace {

const Payload kArea{.fixed = true};

void equip(const std::string& device) {
  Player_SpecialWeapon::AuxiliaryDeviceID = device;
  plain().setText("Skill_AuxiliaryDeviceID", device);
  Player_Replace::ReTurn = true;
}

void setPower(int power) {
  Player_SpecialWeapon::Use_AuxiliaryDevice_Power = power;
  plain().setInt("Use_AuxiliaryDevice_Power", power);
}

// Thrust moves a tank that is in the air, too.
void unlockFlight(Object& tank) {
  if (Buff_EarthquakeUp* lift = tank.find<Buff_EarthquakeUp>()) lift->V3_lock_on = lift->Rot_lock_on = false;
}

void chargeAfterburner(int points) {
  if (Player::Power_Strengthen_on) Player::Power_Strengthen_ValueUp += points;
}

}  // namespace

const Player_SpecialWeapon::Device* Player_SpecialWeapon::equippedDevice() {
  using Self = Player_SpecialWeapon;
  static constexpr Device devices[] = {
      {"Items_SpecialSkill_5", "Items_Gasoline", &Self::ram, &Self::Ts_SpecialSkill_5_obj},
      {"Items_SpecialSkill_12", "", &Self::honk},
      {"Items_SpecialSkill_14", "Items_Gasoline", &Self::jet, &Self::Ts_SpecialSkill_14_obj, 1},
      {"Items_SpecialSkill_16", "Items_Gasoline", &Self::turbo, &Self::Ts_SpecialSkill_16_obj},
      {"Items_SpecialSkill_26", "Items_NuclearBattery", &Self::callMissile},
      {"Items_SpecialSkill_27", "Items_NuclearBattery", &Self::releaseRobot},
      {"Items_SpecialSkill_29", "Items_Gasoline", &Self::bounce},
      {"Items_SpecialSkill_30", "Items_NuclearBattery", &Self::raiseShield},
  };
  for (const Device& device : devices)
    if (AuxiliaryDeviceID == device.item) return &device;
  return nullptr;
}

void Player_SpecialWeapon::Check_AuxiliaryDevice() {
  for (const Ref<Object>& model : {Ts_SpecialSkill_5_obj, Ts_SpecialSkill_14_obj, Ts_SpecialSkill_16_obj})
    model->activate(false);
  if (const Device* device = equippedDevice()) {
    AuxiliaryDeviceCD = device->cooldown;
    Ts_SpecialSkill_14_temp = false;
    Check_AuxiliaryDevice_Need(device->fuel);
    if (device->model) (this->*device->model)->activate(true);
  } else if (!AuxiliaryDeviceID.empty()) {
    say("无法装备");
    equip("");
  }
}

void Player_SpecialWeapon::Check_AuxiliaryDevice_Need(const std::string& NeedID) {
  if (NeedID != Use_AuxiliaryDevice_NeedID) {
    Use_AuxiliaryDevice_NeedID = NeedID;
    plain().setText("Use_AuxiliaryDevice_NeedID", NeedID);
    setPower(0);
  }
  if (!NeedID.empty() && Use_AuxiliaryDevice_Power < 1) openFuel();
}

void Player_SpecialWeapon::Check_AuxiliaryDevice_Power(int Value) {
  setPower(clamp(Use_AuxiliaryDevice_Power - Value, 0, 100));
  if (Use_AuxiliaryDevice_Power < 1) openFuel();
}

void Player_SpecialWeapon::openFuel() {
  const std::string name = Game_Items::nameOf(Use_AuxiliaryDevice_NeedID);
  if (Game_Items::GetNum(Use_AuxiliaryDevice_NeedID) < 1) return say("缺少" + name);
  setPower(100);
  Game_Items::Get_Items(Use_AuxiliaryDevice_NeedID, -1, false);
  say("消耗" + name + " × 1");
}

void Player_SpecialWeapon::Over_AuxiliaryDevice(Vec2 Pos) {
  AuxiliaryDeviceID_WaitReUse = AuxiliaryDeviceID;
  AuxiliaryDeviceID_WaitReUse_timer = 0;
  Game_Items::Get_Items(AuxiliaryDeviceID, -1, false);
  tank().showBreakage(Game_Items::nameOf(AuxiliaryDeviceID), Pos, 2);
  equip("");
}

void Player_SpecialWeapon::replaceBrokenDevice() {
  if (AuxiliaryDeviceID_WaitReUse.empty() || Game_Items::GetNum(AuxiliaryDeviceID_WaitReUse) < 1) return;
  if (!hasPassed(AuxiliaryDeviceID_WaitReUse_timer, 3)) return;
  equip(std::exchange(AuxiliaryDeviceID_WaitReUse, ""));
  say("已装备辅助装置：" + Game_Items::nameOf(AuxiliaryDeviceID));
}

void Player_SpecialWeapon::CloseOther_AuxiliaryDevice() {
  Ts_SpecialSkill_5_on = Ts_SpecialSkill_5_boom_on = Ts_SpecialSkill_16_on = false;
  Ts_SpecialSkill_5_timer = Ts_SpecialSkill_14_timer = Ts_SpecialSkill_16_timer = 0;
  for (const Ref<Object>& effect :
       {Ts_SpecialSkill_5_hit, Ts_SpecialSkill_5_penqi, Ts_SpecialSkill_14_penqi, Ts_SpecialSkill_16_penqi})
    effect->activate(false);
  if (!Game::Dead) Effect_dead_fire->activate(false);
}

void Player_SpecialWeapon::stepDevice() {
  const bool pressed = std::exchange(AuxiliaryDevice_On, false) && tank().isDriven();
  if (const Device* device = equippedDevice()) {
    const bool fuelled = !*device->fuel || Use_AuxiliaryDevice_Power >= 1;
    if (pressed && fuelled) (this->*device->use)();
    // The button refuses an empty device, so fuel that has been bought since must go in by itself.
    if (!fuelled && Game_Items::GetNum(device->fuel) >= 1) openFuel();
    if (Game_Items::GetNum(device->item) < 1) equip("");
  } else {
    replaceBrokenDevice();
  }

  if (Ts_SpecialSkill_5_on) runRam();
  if (Ts_SpecialSkill_16_on) runTurbo();
  if (Ts_SpecialSkill_14_penqi->ownActive() && hasPassed(Ts_SpecialSkill_14_timer, 2))
    Ts_SpecialSkill_14_penqi->activate(false);
}

// The emptier the tank of fuel, the likelier.
bool Player_SpecialWeapon::breaks(const Object& part) {
  if (!oneIn(Use_AuxiliaryDevice_Power + 100)) return false;
  Over_AuxiliaryDevice(part.place());
  return true;
}

float Player_SpecialWeapon::thrust() const {
  return clamp(1 - clamp(object().get<Body>().mass - 100, 1, 600) / 600, 0.2f, 1);
}

void Player_SpecialWeapon::push(float speed) {
  object().get<Body>().velocity += object().up() * speed;
  if (!Player::Tow_on) tank().stats().Canying_on = true;
  unlockFlight(object());
}

void Player_SpecialWeapon::ram() {
  Check_AuxiliaryDevice_Power(randomInt(1, 4));
  Ts_SpecialSkill_5_on = UI_fire::Say_penqi_on = true;
  if (Game::Player_Sniper || breaks(*Ts_SpecialSkill_5_obj)) return;

  Body& body = object().get<Body>();
  Game::IsApcSkill_on = true;
  body.velocity = {};
  push((Player::Tow_on ? 3 : 15) * thrust());
  Player::Auto_MoveSpeed_up = object().up();
  chargeAfterburner(50);

  // Now and then the whole charge goes off at once.
  Ts_SpecialSkill_5_boom_on = oneIn(toInt(clamp(100 - body.mass / 10, 10, 20))) && Use_AuxiliaryDevice_Power >= 20;
  if (Ts_SpecialSkill_5_boom_on) {
    Check_AuxiliaryDevice_Power(20);
    push(8 * clamp(100 / body.mass, 0.5f, 1));
    Effect_dead_fire->activate(true);
  }
  const float force = clamp(body.mass / 100, 1, 3) * float(tank().stats().Def_value);
  kArea.arm(*Ts_SpecialSkill_5_hit, shooter(toInt(Ts_SpecialSkill_5_boom_on ? force * 2 : force)));
  Ts_SpecialSkill_5_hit->activate(true);
}

void Player_SpecialWeapon::runRam() {
  tank().Move_Disable = true;
  Ts_SpecialSkill_5_penqi->activate(true);
  if (Game::Player_Sniper) {
    Ts_SpecialSkill_5_hit->activate(false);
  } else if (Ts_SpecialSkill_5_boom_on && hasPassed(Ts_SpecialSkill_5_boom_timer, 0.2f)) {
    instantiate(*Ts_SpecialSkill_5_boom_obj, object().place(), object().angle());
    Payload{.pierce = Payload::Always}.arm(instantiate(*Ts_SpecialSkill_5_fire, object().place()), shooter(80));
  }
  if (!hasPassed(Ts_SpecialSkill_5_timer, 1)) return;
  tank().Move_Disable = false;
  CloseOther_AuxiliaryDevice();
}

void Player_SpecialWeapon::honk() {
  if (oneIn(30)) {
    say("叭！叭叭！咔嚓！");
    return Over_AuxiliaryDevice(object().place());
  }
  say("叭！叭叭！");
  instantiateIn(*Ts_SpecialSkill_12, object());
  ShakeCamera::tremble(30);
  for (const Ref<Object>& unit : object().get<Find_TagObj>().Tag_obj_all()) {
    Find_TagObj* finder = unit ? unit->find<Find_TagObj>() : nullptr;
    if (!finder || distance(unit->place(), object().place()) > 20) continue;
    finder->Taunt_Tag_obj = object();
    if (RoleAttributes* stats = unit->find<RoleAttributes>()) stats->BeHit_On = true;
    UI_fire::Tip(UI_fire::Color_Red, "被嘲讽", unit->place(), 2);
    instantiate(load("Prefabs/Tip_Find_obj"), unit->place()).parent(unit.get());
  }
}

// Its bursts come in pairs. The button has taken the cooldown of this one already, so this is the next one's.
void Player_SpecialWeapon::jet() {
  Ts_SpecialSkill_14_temp = !Ts_SpecialSkill_14_temp;
  AuxiliaryDeviceCD = Ts_SpecialSkill_14_temp ? 4 : 1;
  Check_AuxiliaryDevice_Power(randomInt(1, 3));
  if (!Game::Player_Sniper && !breaks(*Ts_SpecialSkill_14_obj)) {
    push((Player::Tow_on ? 2 : 8) * thrust());
    chargeAfterburner(25);
  }
  Ts_SpecialSkill_14_penqi->activate(true);
  UI_fire::Say_penqi_on = true;
}

void Player_SpecialWeapon::turbo() {
  Check_AuxiliaryDevice_Power(randomInt(1, 6));
  UI_fire::Say_penqi_on = true;
  Ts_SpecialSkill_16_timer = 0;
  Ts_SpecialSkill_16_on = !breaks(*Ts_SpecialSkill_16_obj);
  chargeAfterburner(50);
}

void Player_SpecialWeapon::runTurbo() {
  Ts_SpecialSkill_16_timer += frameTime();
  if (!Game::Player_Sniper) push(Ts_SpecialSkill_16_timer * (Player::Tow_on ? 0.05f : 0.1f) * thrust());
  if (!Player::Tow_on) {
    tank().stats().Canying_on = true;
    tank().stats().Canying_timer = 0;
  }
  Ts_SpecialSkill_16_on = Ts_SpecialSkill_16_timer < 5;
  Ts_SpecialSkill_16_penqi->activate(Ts_SpecialSkill_16_on);
}

void Player_SpecialWeapon::bounce() {
  if (!Game::Player_Sniper) {
    Buff_EarthquakeUp* lift = object().find<Buff_EarthquakeUp>();
    if (lift) {
      lift->timer = lift->timerMax * 0.5f;
      lift->massValue = 1000;
      lift->IsStartMax = false;
      unlockFlight(object());
    } else {
      lift = &object().add<Buff_EarthquakeUp>();
      lift->Input({.peak = 0, .rise = 0, .mass = 1000});
    }
    lift->IsJump = true;
  }
  Check_AuxiliaryDevice_Power(randomInt(1, 3));
  destroy(instantiateIn(*Ts_SpecialSkill_29_obj, object()), 1);
  breaks(object());
}

void Player_SpecialWeapon::callMissile() {
  const Ref<Object> target = object().get<Find_TagObj>().Tag_obj;
  if (!target || distance(target->place(), object().place()) > Game::SeeValue) return say("缺少目标");
  Object& mark = instantiate(*Ts_SpecialSkill_26, target->place());
  Object& blast = ownTemplate(*Ts_SpecialSkill_26_hit, mark.get<DestroyAdd2>());
  Payload{}.arm(blast, shooter(5000));
  mark.get<DestroyAdd2>().Add_obj = blast;
  Check_AuxiliaryDevice_Power(25);
}

// There is one robot; it fights until its charge is spent.
void Player_SpecialWeapon::releaseRobot() {
  destroy(Ts_SpecialSkill_27_tag);
  Ts_SpecialSkill_27_tag = instantiate(*Ts_SpecialSkill_27, object().place(), object().angle());
  Npc_Uav_obj& robot = Ts_SpecialSkill_27_tag->get<Npc_Uav_obj>();
  robot.on = true;
  robot.shooter = shooter(100);
  robot.shooter.cooldown = 0.25f;
  Check_AuxiliaryDevice_Power(10);
}

void Player_SpecialWeapon::raiseShield() {
  Check_AuxiliaryDevice_Power(randomInt(5, 11));
  if (!breaks(object())) tank().stats().AThood(tank().Hp_max / 5, 4);
}
