#include "weapons/Drones.h"

#include "combat/aim/Find_TagObj.h"
#include "combat/hit/Hit_Obj.h"
#include "combat/shots/Bullet_Laser.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/view/MainCamera.h"
#include "vehicles/Player.h"
#include "vehicles/Player_CheckFixedWeapons.h"
#include "weapons/WeaponSlot.h"

COMPONENT(Npc_Uav_obj);

void Drone::fields(Fields& f) {
  f("top_an", top_an);
  f("Paotai_rot", Paotai_rot);
  f("Hitdian", Hitdian);
  f("Bullet_obj", Bullet_obj);
  f("Shot", Shot);
}

float Drone::toPlayer() const { return distance(object().place(), Game::Player_Pos); }

void Drone::findTarget() {
  const Find_TagObj* finder = Game::Player_obj ? Game::Player_obj->find<Find_TagObj>() : nullptr;
  Tag_obj = finder ? finder->Tag_obj : nullptr;
  toTag_V3 = Tag_obj ? distance(object().place(), Tag_obj->place()) : Find_TagObj::Nowhere;
}

void Drone::fly(float course, float gunHeading) {
  object().angle(turnToward(object().angle(), course, 100 * frameTime()));
  object().move(object().up() * (Speed * frameTime()));
  if (Paotai_rot) Paotai_rot->angle(turnToward(Paotai_rot->angle(), gunHeading, 300 * frameTime()));
}

void Drone::circleTarget() {
  const float bearing = heading(object().place(), Tag_obj->place(), object().angle());
  const float side = Rot_temp == 0 ? 1 : -1;
  const float aside = toTag_V3 > float(See_Num / 2) ? Num_temp : side * (toTag_V3 > float(See_Num / 3) ? 30 : 60);
  fly(bearing + aside, bearing);
}

bool Drone::flyHome() {
  if (Game::User_Num != kOwnTank || toPlayer() <= 1) return false;
  const float course = heading(object().place(), Game::Player_Pos) + Num_temp;
  fly(course, course);
  return true;
}

void Drone::shoot(const Shooter& shooter) {
  Shot.arm(instantiate(*Bullet_obj, Hitdian->place(), Hitdian->angle()), shooter);
  Hit_cd = 0;
}

void Npc_Uav_obj::step() {
  if (Game::ActionStop) return;
  See_Num = Game::InSide_on ? 12 : 20;
  findTarget();
  const bool attacks = on && Tag_obj;
  top_an->play(attacks ? "on" : "off");
  if (!attacks) {
    flyHome();
    return;
  }
  circleTarget();
  Hit_cd += frameTime();
  if (Hit_cd >= shooter.cooldown && toTag_V3 <= shooter.range) shoot(shooter);
}

void GunDrone::fields(Fields& f) {
  Drone::fields(f);
  f("IsPair", IsPair);
  f("RingsOutdoors", RingsOutdoors);
  f("RingsIndoors", RingsIndoors);
  f("FightSpeed", FightSpeed);
  f("FightSpeedPerLevel", FightSpeedPerLevel);
}

Player& GunDrone::tank() const { return User_Obj->get<Player>(); }

WeaponSlot& GunDrone::gun() const { return tank().Weapon_obj[PosID]->get<WeaponSlot>(); }

bool GunDrone::isInRange() const { return toTag_V3 <= gun().Use_Range; }

Shooter GunDrone::shooter() const {
  Shooter drone = gun().shooter();
  drone.attack = tank().Fire_Weapon_atk[PosID];
  drone.crit = 30;
  drone.toSky = drone.penetrate = false;
  drone.range = gun().Use_Range;
  return drone;
}

void GunDrone::started() {
  NowScene_obj = Game::Scene_TagObj;
  Rot_temp = Num;
  if (IsPair) Num_temp = Num == 0 ? -5 : 5;
}

void GunDrone::lateFrame() {
  if (Game::ActionStop || object().isDoomed()) return;
  if (!Game::Scene_TagObj || Game::Scene_TagObj != NowScene_obj || toPlayer() >= 40 || !tank().isDriven())
    return destroy(object());

  const bool switchedOn = tank().Fire_Weapon_on[PosID];
  const float level = float(tank().Lv_Weapon[PosID]);
  See_Num = Game::InSide_on ? RingsIndoors : RingsOutdoors;
  on = switchedOn && gun().Use_OK && Tag_obj && toTag_V3 <= Game::SeeValue;
  Speed = Game::IsFire && switchedOn ? FightSpeed + level * FightSpeedPerLevel
                                     : clamp(tank().Move_Speed - 0.2f, 1, level * 0.3f + 3);
}

void GunDrone::step() {
  if (Game::ActionStop || object().isDoomed()) return;
  findTarget();
  if (on && Tag_obj) {
    attack();
    drawTheEye();
  } else {
    rest(flyHome());
    if (!Game::IsFire) SeeOutFight = false;
  }
}

void GunDrone::drawTheEye() {
  if (SeeOutFight || !isInRange()) return;
  SeeOutFight = true;
  if (toPlayer() > 12 && toTag_V3 < distance(Game::Player_Pos, Tag_obj->place()))
    MainCamera::LookAtTag(object().place());
}

namespace {

// Fires bullets; outdoors they pass over walls.
class ZB_Player_fupao7 : public GunDrone {
  void attack() override {
    top_an->play("on");
    circleTarget();
    Hit_cd += frameTime();
    if (Hit_cd < gun().Cd_Max || !isInRange()) return;
    Shooter drone = shooter();
    drone.penetrate = !Game::InSide_on;
    shoot(drone);
    --tank().Bullet_Weapon[PosID];
  }

  void rest(bool) override { top_an->play("off"); }
};
COMPONENT(ZB_Player_fupao7);

// Holds a burning laser on its target. Its Bullet_obj is that beam, below its gun.
class ZB_Player_fupao17 : public GunDrone {
  void attack() override {
    top_an->play("on");
    circleTarget();
    Shot.arm(*Bullet_obj, shooter());
    Bullet_obj->get<Bullet_Laser>().Range = gun().Use_Range;
    Bullet_obj->activate(isInRange());
    if (isInRange() && hasPassed(Hit_cd, gun().Cd_Max)) --tank().Bullet_Weapon[PosID];
  }

  void rest(bool) override {
    top_an->play("off");
    Bullet_obj->activate(false);
  }
};
COMPONENT(ZB_Player_fupao17);

// The flying sword: it circles, takes aim and lunges, each time a second sooner until it needs a rest again. Its
// Bullet_obj is its own edge.
class ZB_Player_fupao16 : public GunDrone {
 public:
  void fields(Fields& f) override {
    GunDrone::fields(f);
    f("Fire_obj", Fire_obj);
    f("WindUp", WindUp);
    f("Push", Push);
    f("PushMax", PushMax);
    f("CutPeriod", CutPeriod);
  }

 protected:
  enum Mood { Resting, Moving, Charging };
  virtual void show(Mood mood) { top_an->play(mood == Charging ? "Hit" : "Wait"); }

 private:
  Ref<Object> Fire_obj;  // template: where a lunge begins
  float WindUp = 0, Push = 0, PushMax = 0, CutPeriod = 0;
  bool Firing = false, Hitting = false;  // it has broken off circling; it is lunging
  float Fire_timer = 0, Hit_timer = 0;
  int Hit_value = 0;  // lunges since its last long rest
  Vec2 Fire_Pos;

  void attack() override {
    const float pace = gun().Cd_change;
    show(Firing ? Charging : Moving);
    if (Hitting) {
      if (hasPassed(Hit_timer, pace + 0.3f) || distance(object().place(), Fire_Pos) >= gun().Use_Range) endLunge();
    } else if (Firing) {
      const float bearing = heading(object().place(), Tag_obj->place(), object().angle());
      object().angle(turnToward(object().angle(), bearing, 500 / pace * frameTime()));
      if (hasPassed(Hit_timer, WindUp * pace)) lunge(pace);
    } else {
      circleTarget();
      Fire_timer += frameTime();
      Firing = Fire_timer >= (tank().Fire_Weapon_cd[PosID] - float(Hit_value)) * pace && isInRange();
    }
  }

  void lunge(float pace) {
    Hitting = true;
    Hit_value = float(Hit_value) < tank().Fire_Weapon_cd[PosID] ? Hit_value + 1 : 0;
    Fire_Pos = object().place();
    Shot.arm(*Bullet_obj, shooter());
    Bullet_obj->get<Hit_Obj>().Fixed_TimerMax = CutPeriod * pace;
    Bullet_obj->get<Player_CheckFixedWeapons>().WeaponPosID = PosID;
    Bullet_obj->activate(true);
    instantiate(*Fire_obj, Fire_Pos);
    object().get<Body>().velocity += object().up() * clamp(Push / pace, Push, PushMax);
  }

  void endLunge() {
    Firing = Hitting = false;
    Fire_timer = Hit_timer = 0;
    Bullet_obj->activate(false);
    object().get<Body>().velocity = {};
    Rot_temp = randomInt(0, 2);
  }

  void rest(bool flying) override {
    if (Hitting) endLunge();
    show(flying ? Moving : Resting);
  }
};
COMPONENT(ZB_Player_fupao16);

// The whirling blades fight like the sword, and show their mood by how fast they spin.
class ZB_Player_fupao18 : public ZB_Player_fupao16 {
  void show(Mood mood) override { top_an->speed = mood == Charging ? 6 : mood == Moving ? 2 : 1; }
};
COMPONENT(ZB_Player_fupao18);

}  // namespace
