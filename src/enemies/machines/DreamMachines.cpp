// The machines that the hunter meets in his sleep. They fight like people on foot, and are worth nothing awake.
#include "combat/aim/Find_TagObj.h"
#include "core/Game.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/people/Gunman.h"
#include "hud/UI_fire.h"
#include "units/Heat.h"

// The round white guardian. Its two guns overheat when it is kept busy.
class Npc_DreamGuard_1 : public Gunman {
 public:
  Heat heat;

  void fields(Fields& f) override {
    Gunman::fields(f);
    f("heat", heat);
  }

 private:
  void alive() override {
    Gunman::alive();
    heat.pass();
  }

  void workGun() override {
    if (heat.Hot_on) return gun.cease();
    Gunman::workGun();
    if (!footwork.walks()) heat.gather(object());
  }
};
COMPONENT(Npc_DreamGuard_1);

// The last guardian of the institute. Now and then it sends out a fan of a dozen bolts, and every ten seconds of fire
// it throws itself at its target, blade first, three times in a row.
class Npc_DreamGuard_2 : public Gunman {
 public:
  Heat heat;
  Gun volley;
  Attack Skill_obj;  // the blade, a child that is shown while it cuts
  Ref<Object> lane;  // the ground that it is about to cross

  void fields(Fields& f) override {
    Gunman::fields(f);
    f("heat", heat);
    f("volley", volley);
    f("Skill_obj", Skill_obj);
    f("lane", lane);
  }

  void validate(Problems& problems) override {
    Gunman::validate(problems);
    requireStates(problems, "Npc_an", Npc_an, {"Hit2"});
    problems.require(volley.Hitdian.size() == 1 && lane, "it needs a muzzle for its volley, and a lane");
  }

 private:
  static constexpr float kVolleyEvery = 8, kDashesEvery = 10, kDashInterval = 1.2f, kBladeSeconds = 1, kDashSpeed = 6;
  static constexpr int kVolleyShots = 12, kDashes = 3;
  static constexpr float kFanStep = 22;
  static constexpr int kFallOfTheLastGuard = 100047;

  bool walks() const override { return Gunman::walks() && !Skill_on && !Skill_obj_on; }

  void alive() override {
    Gunman::alive();
    expire(Skill_obj_on, Skill_obj_timer, kBladeSeconds);
    Skill_obj.shots->activate(Skill_obj_on);
    heat.pass();
  }

  void workGun() override {
    if (Skill_on) return dashOn();
    if (footwork.walks()) return gun.warn(footwork.isAboutToShoot());
    Skill_on = hasPassed(Skill_timer, kDashesEvery);
    if (Hit_2_value == 0) fireTwinGun();
    if (Hit_2_value > 0) fireVolley();
  }

  void fireTwinGun() {
    if (hasPassed(Hit_cd_2, kVolleyEvery)) Hit_2_value = kVolleyShots;
    gun.cool();
    if (!heat.Hot_on && canFire(gun)) fire();
    heat.gather(object());  // also while they cool, which is over the sooner for it
  }

  void fireVolley() {
    volley.cool();
    if (!volley.isLoaded()) return;
    --Hit_2_value;
    volley.Hitdian[0]->localAngle(kFanStep * float(randomInt(-3, 3)));
    volley.fire(shooter());
    Npc_an->restart("Hit");
  }

  void dashOn() {
    Rot_z = headingTo(Tag_V3);
    turn(1000);
    turret.turn(*this, object().angle(), 1000);
    gun.cease();
    lane->activate(true);
    if (!hasPassed(Skill_cd, kDashInterval)) return;
    Npc_an->restart("Hit2");
    Skill_obj.arm(shooter());
    Skill_obj_on = true;
    dart(object().up() * kDashSpeed);
    if (++Skill_temp < kDashes) return;
    Skill_temp = 0;
    Skill_on = false;
    lane->activate(false);
  }

  void holdFire() override {
    gun.cease();
    lane->activate(false);
  }

  void rest() override {
    Skill_on = false;
    Gunman::rest();
  }

  void die() override {
    Skill_obj.shots->activate(false);
    Gunman::die();
    if (Game::TagScene_ID == "Scene_Dream_HumanInstitute1") UI_NpcSay::Say(kFallOfTheLastGuard);
  }

  int Hit_2_value = 0;  // bolts left of the fan
  float Hit_cd_2 = 0;   // toward the next one
  bool Skill_on = false;
  float Skill_timer = 0;  // toward the next dashes,
  float Skill_cd = 0;     // toward the next of them
  int Skill_temp = 0;     // and how many it has made
  bool Skill_obj_on = false;
  float Skill_obj_timer = 0;
};
COMPONENT(Npc_DreamGuard_2);

// The slow robot that searches the burning suburb. It sees through anybody who has come within two steps.
class Npc_DreamMachineCorps : public Gunman {
  void alive() override {
    Gunman::alive();
    if (std::exchange(object().get<Find_TagObj>().IsCancelNeutral_tip, false))
      UI_fire::Tip(UI_fire::Color_White, "消灭！", object().place(), 2);
  }
};
COMPONENT(Npc_DreamMachineCorps);
