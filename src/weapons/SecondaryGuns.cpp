// The secondary guns that are more than barrels taking turns.
#include "combat/fields/Bullet_MissileDetector.h"
#include "combat/hit/Hit_Obj.h"
#include "combat/shots/Bullet_Laser.h"
#include "combat/shots/Bullet_Track.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "hud/UI_fire.h"
#include "vehicles/Player.h"
#include "weapons/Drones.h"
#include "weapons/Player_FupaoUse.h"

namespace {

// Every shot jolts the turret off its aim, or the whole tank where the turret cannot give way.
class HeavyMachineGun : public Player_FupaoUse {
  void kick() override {
    if (isOnHull())
      recoil(0.3f);
    else if (tank().Lock_paotai_rot == 0 && !Player::Hitting)
      tank().Paotai_rot->turn(float(randomInt(-6, 6)));
    else
      recoil(0.1f);
  }
};
COMPONENT(HeavyMachineGun);

// A stream of fire or frost, made of puffs.
class Sprayer : public Player_FupaoUse {
 public:
  void fields(Fields& f) override {
    Player_FupaoUse::fields(f);
    f("Spray_obj", Spray_obj);
  }

 private:
  Ref<Object> Spray_obj;  // seen and heard while it sprays

  void pattern() override {
    CanFire = true;
    const bool spraying = isSwitchedOn() && hasTargetAhead() && !UI_fire::UI_open && tank().isDriven();
    Spray_obj->activate(spraying);
    if (!spraying || !hasPassed(Cd.front(), Cd_Max)) return;
    arm();
    Shots->release("Fly", *Hitdian.front());
    --shells();
  }

  void clearPattern() override { Spray_obj->activate(false); }
};
COMPONENT(Sprayer);

// A saw on an arm: it cuts whatever comes close, without shells.
class CuttingGear : public Player_FupaoUse {
 public:
  void fields(Fields& f) override {
    Player_FupaoUse::fields(f);
    f("Gear_an", Gear_an);
    f("Edge_obj", Edge_obj);
    f("Cut", Cut);
  }

 private:
  Ref<Animator> Gear_an;  // its state "Wait" shows the edge
  Ref<Object> Edge_obj;
  Payload Cut;

  void pattern() override {
    CanFire = true;
    if (!isSwitchedOn()) return clearPattern();
    if (Gear_an->state() == "Wait") return;
    Cut.arm(*Edge_obj, shooter());
    Gear_an->play("Wait");
  }

  void clearPattern() override { Gear_an->play("Dead"); }
};
COMPONENT(CuttingGear);

// Two fists that punch as fast as the cooldown allows. On the flanks they swing inwards.
class Boxer : public Player_FupaoUse {
 public:
  void fields(Fields& f) override {
    Player_FupaoUse::fields(f);
    f("Boxer_an", Boxer_an);
    f("Punch", Punch);
  }

 private:
  Ref<Animator> Boxer_an;  // its "Hit" states show the blows, which are the weapon's muzzles
  Payload Punch;

  void pattern() override {
    CanFire = true;
    const bool boxing = isSwitchedOn();
    if (boxing)
      for (const Ref<Object>& blow : Hitdian) Punch.arm(*blow, shooter());
    Boxer_an->speed = boxing && Cd_Max > 0 ? 0.4f / Cd_Max : 1;
    const int stance = SetPosID == 4 || SetPosID == 7 ? 2 : SetPosID == 5 || SetPosID == 8 ? 3 : 1;
    Boxer_an->play(join(boxing ? "Hit" : "Wait", stance));
  }
};
COMPONENT(Boxer);

// Keeps drones out for as long as the tank is driven; the switch tells them whether to fight.
class DroneBay : public Player_FupaoUse {
 public:
  void fields(Fields& f) override {
    Player_FupaoUse::fields(f);
    f("Drones", Drones);
  }

 private:
  int Drones = 1;
  std::vector<Ref<Object>> out;

  void pattern() override {
    CanFire = true;
    if (!tank().isDriven() || Game::Player_State_Inaction || !Game::Scene_TagObj) return;
    out.resize(Drones);
    for (int i = 0; i < Drones; ++i) {
      if (out[i]) continue;
      out[i] = instantiate(Shots->piece("Drone"), scattered(User_Obj->place(), 1), User_Obj->angle());
      GunDrone& drone = out[i]->get<GunDrone>();
      drone.User_Obj = User_Obj;
      drone.PosID = PosID;
      drone.Num = i;
    }
  }

  void clearPattern() override {
    for (const Ref<Object>& drone : out) destroy(drone);
  }
};
COMPONENT(DroneBay);

// Small turrets that go for a missile aimed at the tank before they go for the enemy.
class PointDefence : public Player_FupaoUse {
 public:
  void fields(Fields& f) override {
    Player_FupaoUse::fields(f);
    f("Turrets", Turrets);
  }

 protected:
  static constexpr float kTurnSpeed = 1000;
  std::vector<Ref<Object>> Turrets;

  void clearPattern() override { destroy(std::exchange(detector, nullptr)); }

  void watchForMissiles(bool watching) {
    if (watching && !detector) {
      detector = instantiate(load("Prefabs/Bullet_MissileDetector"), User_Obj->place());
      detector->get<Bullet_MissileDetector>().User_obj = User_Obj;
    }
    if (!detector) return;
    detector->activate(watching);
    detector->place(User_Obj->place());
    if (Collider& reach = detector->get<Collider>(); reach.radius() != range()) reach.radius(range());
  }

  Object* chooseTarget(Vec2 from) {
    Object* missile = detector->get<Bullet_MissileDetector>().Near_Tag_obj.get();
    if (missile && distance(from, missile->place()) <= range()) {
      InDistance = true;
      return missile;
    }
    return Tag_obj && distance(from, Tag_obj->place()) <= range() ? Tag_obj.get() : nullptr;
  }

  void turn(Object& turret, const Object* target, float rest) const {
    const float wanted = target && InDistance ? heading(turret.place(), target->place(), turret.angle()) : rest;
    turret.angle(turnToward(turret.angle(), wanted, kTurnSpeed * frameTime()));
  }

 private:
  Ref<Object> detector;
};

// Each turret holds a thin laser on its target. Shells only pace it.
class LaserTurrets : public PointDefence {
 public:
  void lateFrame() override {
    PointDefence::lateFrame();
    for (std::size_t i = 0; i < beams.size(); ++i)
      if (beams[i]) holdAt(*beams[i], *Hitdian[i]);
  }

 private:
  std::vector<Ref<Object>> beams;

  void pattern() override {
    CanFire = true;
    watchForMissiles(isSwitchedOn());
    if (!isSwitchedOn()) return putOutBeams();
    beams.resize(Hitdian.size());
    for (std::size_t i = 0; i < beams.size(); ++i) runTurret(i);
  }

  void runTurret(std::size_t i) {
    const Object& emitter = *Hitdian[i];
    const Object* target = chooseTarget(emitter.place());
    Shooter gun = shooter();
    if (const Bullet_Track* missile = target ? target->find<Bullet_Track>() : nullptr)
      gun.toSky = gun.penetrate = missile->ToSky;

    if (!beams[i]) beams[i] = Shots->release("Beam", emitter);
    Object& beam = *beams[i];
    Shots->payload("Beam").arm(beam, gun);
    beam.get<Bullet_Laser>().Range = range();
    beam.activate(target && isAhead(emitter.place(), emitter.angle(), target->place()));
    turn(*Turrets[i], target, User_Obj->angle());
    if (beam.isActive() && hasPassed(Cd[i], Cd_Max) && hasShells()) --shells();
  }

  void putOutBeams() {
    for (const Ref<Object>& beam : beams) destroy(beam);
    beams.clear();
  }

  void clearPattern() override {
    PointDefence::clearPattern();
    putOutBeams();
  }
};
COMPONENT(LaserTurrets);

// Two fixed guns and two swivelling interceptors, of which the layout shows two. The children of a turret are its
// muzzles.
class TwinGuard : public PointDefence {
 public:
  void started() override {
    PointDefence::started();
    Cd.resize(Turrets.size());
    const bool mixed = SetPosID <= 2;
    Turrets[0]->activate(mixed || isOnHull());
    Turrets[1]->activate(isOnHull());
    Turrets[2]->activate(!mixed && !isOnHull());
    Turrets[3]->activate(!isOnHull());
  }

 private:
  static constexpr std::size_t kGuns = 2;

  void pattern() override {
    CanFire = true;
    watchForMissiles(isSwitchedOn());
    if (!isSwitchedOn()) return;
    for (std::size_t i = 0; i < Turrets.size(); ++i) {
      if (!Turrets[i]->isActive()) continue;
      if (i < kGuns)
        runGun(*Turrets[i], Cd[i]);
      else
        runInterceptor(*Turrets[i], Cd[i]);
    }
  }

  void runGun(const Object& gun, float& timer) {
    if (!Tag_obj || !InDistance || !isAhead(gun.place(), gun.angle(), Tag_obj->place())) return;
    if (hasPassed(timer, Cd_Max)) fire(gun, "Fly");
  }

  void runInterceptor(Object& turret, float& timer) {
    const Object* target = chooseTarget(turret.place());
    if (target) timer += frameTime();
    if (target && InDistance && timer >= 1.5f * Cd_Max && isAhead(turret.place(), turret.angle(), target->place())) {
      timer = 0;
      fire(turret, "Flak");
    }
    turn(turret, target, WeaponUse_obj->angle());
  }

  void fire(const Object& turret, const char* piece) {
    if (!hasShells()) return;
    arm();
    for (const Object* muzzle : turret.children()) {
      Shots->release(piece, *muzzle);
      Fire_Effect(*muzzle);
      --shells();
    }
  }
};
COMPONENT(TwinGuard);

}  // namespace
