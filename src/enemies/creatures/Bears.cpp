#include "core/Game.h"
#include "core/view/ShakeCamera.h"
#include "enemies/creatures/Creature.h"

namespace {
constexpr float kBleedSeconds = 5;
constexpr float kSlamRange = 2, kSlamSeconds = 5;
constexpr float kChargeRange = 6, kChargeCone = 30, kChargeSeconds = 8;
constexpr float kWarningSeconds = 1;
}  // namespace

// It swipes with either paw in turn, and the wounds bleed.
class Npc_WildBear : public Creature {
 public:
  float bleeding = 1;  // a second, as a share of its attack

  void fields(Fields& f) override {
    Creature::fields(f);
    f("bleeding", bleeding);
  }

  void validate(Problems& problems) override {
    Creature::validate(problems);
    requireStates(problems, "Npc_an", Npc_an, {"Hit1", "Hit2"});
  }

 protected:
  // Its size counts in a wound; its buffs do not.
  void makeBleed(Attack& attack, float share) const {
    attack.payload.debuffs.push_back(
        {.kind = ShotDebuff::Blood, .seconds = kBleedSeconds, .points = toInt(float(teeth.Atk) * share)});
  }

  void prepared() override {
    Creature::prepared();
    makeBleed(teeth, bleeding);
  }

  void bite() override {
    Creature::bite();
    swipe();
  }

  void swipe() {
    play(Hit_value == 0 ? "Hit1" : "Hit2");
    Hit_value = 1 - Hit_value;
  }

 private:
  int Hit_value = 0;  // the paw that strikes next
};
COMPONENT(Npc_WildBear);

// A giant: the further off its target, the faster it runs, and it slams the ground under one that stays close.
class Npc_WhiteBear : public Npc_WildBear {
 public:
  Ref<Object> Run_obj;  // the dust of a gallop
  Attack Skill_obj;     // the slam
  Ref<Object> slamWarning;

  void fields(Fields& f) override {
    Npc_WildBear::fields(f);
    f("Run_obj", Run_obj);
    f("Skill_obj", Skill_obj);
    f("slamWarning", slamWarning);
  }

  void validate(Problems& problems) override {
    Npc_WildBear::validate(problems);
    problems.require(Run_obj && slamWarning, "it needs Run_obj and slamWarning");
  }

 protected:
  void prepare() override {
    const int sight = See_Num;
    Npc_WildBear::prepare();
    See_Num = sight;  // the largest sees no further
  }

  void prepared() override {
    Npc_WildBear::prepared();
    Skill_obj.Atk = teeth.Atk;
    Skill_obj.payload.share = 0.1f;
  }

  void chase(Object&) override {
    Rot_z = headingTo(Tag_V3);
    run();
    const bool isNear = toTag_V3 <= kSlamRange;
    if (isNear && !Firing && hasPassed(Skill_timer, kSlamSeconds)) slam();
    slamWarning->activate(isNear && Skill_timer >= kSlamSeconds - kWarningSeconds);
  }

  void rest() override {
    calmDown();
    Npc_WildBear::rest();
  }

  void showHelpless() override {
    calmDown();
    Npc_WildBear::showHelpless();
  }

  void die() override {
    calmDown();
    Npc_WildBear::die();
  }

  void recordKill() override { Game::SaveNpcDead(Kill, true); }  // an elite counts as a boss

  virtual void calmDown() {
    showPace(1);
    slamWarning->activate(false);
  }

 private:
  void run() {
    if (isBusy()) return showPace(1);
    const float times = toTag_V3 >= 2 ? 3 : toTag_V3 >= 1 ? 2 : 1;
    turn(turnRate);
    play("Run");
    advance(times * Speed);
    showPace(times);
  }

  void showPace(float times) {
    Npc_an->speed = times;
    Run_obj->activate(times > 1);
  }

  void slam() {
    Firing = true;
    play("Slam");
    ShakeCamera::tremble(100);
    Skill_obj.release(shooter(), *Hitdian).parent(Hitdian.get());
  }

  float Skill_timer = 0;
};
COMPONENT(Npc_WhiteBear);

// The black giant also throws itself at a target that it faces.
class Npc_BlackBear : public Npc_WhiteBear {
 public:
  Attack Skill_2_obj;  // the charge
  Ref<Object> lane;    // warns of it

  void fields(Fields& f) override {
    Npc_WhiteBear::fields(f);
    f("Skill_2_obj", Skill_2_obj);
    f("lane", lane);
  }

  void validate(Problems& problems) override {
    Npc_WhiteBear::validate(problems);
    problems.require(bool(lane), "it needs a lane");
  }

 protected:
  void prepared() override {
    Npc_WhiteBear::prepared();
    Skill_2_obj.Atk = toInt(float(teeth.Atk) * 1.5f);
    makeBleed(Skill_2_obj, 1);
  }

  void chase(Object& target) override {
    Npc_WhiteBear::chase(target);
    if (!Skill_2_on && hasPassed(Skill_2_timer, kChargeSeconds)) {
      Skill_2_timer = float(randomInt(0, 5));
      Skill_2_on = true;
    }
    if (Skill_2_on && !Firing && toTag_V3 <= kChargeRange && pointsAtTarget(object(), kChargeCone)) charge();
    lane->activate(Skill_2_on || Skill_2_timer >= kChargeSeconds - kWarningSeconds);
  }

  void calmDown() override {
    Npc_WhiteBear::calmDown();
    lane->activate(false);
  }

 private:
  void charge() {
    Skill_2_on = false;
    Firing = true;
    dart(object().up() * (toTag_V3 * 2));
    hop(1.02f, toTag_V3 * 0.1f, /*isJump=*/false);
    Skill_2_obj.release(shooter(), *Hitdian).parent(Hitdian.get());
    swipe();
  }

  bool Skill_2_on = false;  // the charge is ready
  float Skill_2_timer = 0;
};
COMPONENT(Npc_BlackBear);
