#pragma once
// The elites among the machines that nobody commands any more, and the guards that one of them brings along.
#include <array>

#include "bosses/Boss.h"
#include "units/DefenceWall.h"
#include "units/Footwork.h"
#include "units/Turret.h"

// What they share: a ring of shields, and a turret that looks where they go when it has no target. No failure of engine
// or turret stops them in a fight.
class EliteMachine : public Boss {
 public:
  DefenceWall wall;
  Turret turret;

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void wasHit() override {}  // it raises no alarm
  void alive() override;
  void rest() override;

  void workInBursts(Gun& weapon, Skill& burst);  // a step of steady fire, or of the wait for the next burst
};

// A walking fortress that closes in on burning jets. It steps back from whoever is too near, empties its gatlings and
// its rocket boxes in turn, and lunges at whatever stands right in front of it.
class Npc_NrHeavyMecha : public EliteMachine {
 public:
  Gun gatlings, rockets;
  Skill salvo, barrage;  // their waits
  Attack ram;
  Ref<Object> ramMark;  // glows while it may lunge, and a second before
  Ref<Object> Run_obj;  // the jets

  bool Skill_3_on = false;  // it may lunge

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void introduce() override {}
  void fight(Object& target) override;
  void holdFire() override;
  void bumped(Object& other) override;

 private:
  void approach(float gap);
  void workRam();
  void lunge();

  float Run_timer = 0;  // s for which its jets still burn
  float RD_timer = 0;   // since it last thought about its distance
  bool Speed_RD = false;
  float Skill_3_timer = 0;
};

// A flying fortress with six cells. It circles its prey at a distance under salvos of its guns, and after a while there
// is always a guard out for each cell.
class Npc_NrHoneycombDefenseMachine : public EliteMachine {
 public:
  Gun gun;
  Skill salvo, swarm;
  std::array<Ref<Object>, 6> Skill_2_obj;  // the guards

  void fields(Fields& f) override;

 protected:
  void refreshSpeed() override;
  void alive() override;
  void fight(Object& target) override;
  void rest() override;
  void holdFire() override { gun.cease(); }

 private:
  void sendGuard();

  bool RD_on = false;  // it backs off
  float RD_on_timer = 0, Rot_timer = 0;
  float Skill_2_cd = 0;
};

// A wasp of steel: it hangs in the air to shoot, and darts to another place. Whatever numbs it brings it down.
class Npc_FlightGuard : public Enemy {
 public:
  Footwork footwork;
  Turret turret;
  Gun gun;

  void fields(Fields& f) override;

 protected:
  void prepare() override { footwork.begin(); }
  void GetRoleAttributes() override;
  void refreshSpeed() override;
  void alive() override;
  void chase(Object& target) override;
  void rest() override;
  void holdFire() override { gun.cease(); }

 private:
  void flit();
};
