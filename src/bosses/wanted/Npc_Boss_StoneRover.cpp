#include "bosses/wanted/WantedBoss.h"
#include "core/Game.h"
#include "units/Turret.h"

namespace {
constexpr float kRamCone = 30, kRamWarningRange = 4.5f;
}

// A tortoise under a shell of boulders. It crawls straight on while two pairs of small guns take turns and a heavy one
// loads, and what stays before its head is rammed until its armour cracks. It turns so slowly that its flanks are safe.
class Npc_Boss_StoneRover : public WantedBoss {
 public:
  Turret turret;
  Gun innerGuns, outerGuns, heavyGun;
  Attack ram;
  Ref<Object> Hitdian;     // where the ram lands
  Ref<Object> ramWarning;  // the ground before its head
  Ref<Animator> An_head;

  void fields(Fields& f) override {
    WantedBoss::fields(f);
    f("turret", turret);
    f("innerGuns", innerGuns);
    f("outerGuns", outerGuns);
    f("heavyGun", heavyGun);
    f("ram", ram);
    f("Hitdian", Hitdian);
    f("ramWarning", ramWarning);
    f("An_head", An_head);
  }

  void validate(Problems& problems) override {
    WantedBoss::validate(problems);
    problems.require(Hitdian && ramWarning, "its ram needs a Hitdian and a ramWarning");
    requireStates(problems, "An_head", An_head, {"Ram"});
  }

 protected:
  void fight(Object&) override {
    Rot_z = headingTo(Tag_V3);
    run(turnRate);
    turret.aim(*this);
    for (Gun* gun : {&innerGuns, &outerGuns, &heavyGun}) gun->keepFiring(shooter(), Rage_power);
    ramWarning->activate(toTag_V3 <= kRamWarningRange);
  }

  void touching(Object& other) override {
    if (Tag_obj != other || Firing || Game::Dead || stats().State_Inaction) return;
    if (!pointsAtTarget(object(), kRamCone)) return;
    beginFiring();
    An_head->restart("Ram");
    ram.release(shooter(), *Hitdian);
  }

  void die() override {
    Game::Boss_on = false;
    turret.Paotai_rot->activate(false);
    WantedBoss::die();
  }

  void holdFire() override {
    heavyGun.cease();
    ramWarning->activate(false);
  }
};

COMPONENT(Npc_Boss_StoneRover);
