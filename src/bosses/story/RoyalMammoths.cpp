// The royal mammoths of the ice: the king, who fights, his queen, who strengthens him, and the raging king, who has
// neither peace nor queen. Whoever rouses one of a herd has them all upon him.
#include "bosses/story/StoryBoss.h"
#include "combat/Effects.h"
#include "combat/aim/Find_TagObj.h"
#include "combat/fields/Buff_EarthquakeUp_obj.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "core/Game.h"
#include "core/view/MainCamera.h"
#include "core/view/ShakeCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/creatures/Mammoths.h"
#include "hud/UI_fire.h"

namespace {

constexpr float kSearchSeconds = 10;
constexpr int kStrollNearConsort = 5, kStrollAlone = 10;
constexpr float kTusksCone = 30;
constexpr float kTrampleSeconds = 0.15f, kTrampleStep = 1;
constexpr float kLeapSight = 10;
constexpr float kLastStandSeconds = 180;
constexpr float kGiftSeconds = 30;
constexpr float kVigil = 3;  // she cannot come nearer to so big a body

}  // namespace

// Its wounds close, and its herd answers it. One with a consort keeps the peace, stays near the other, and leaves a
// body that lies there from then on.
class RoyalMammoth : public StoryBoss {
 public:
  Herd herd;
  float healing = 0, healingSeconds = 0;  // this share of its health, so often
  std::string consortName;                // none: it is alone
  std::vector<Line> glimpse;              // how it is announced while it has not noticed anybody

  void fields(Fields& f) override {
    StoryBoss::fields(f);
    f("herd", herd);
    f("healing", healing);
    f("healingSeconds", healingSeconds);
    f("consortName", consortName);
    f("glimpse", glimpse);
    f("Effect_track", Effect_track);
  }

  void validate(Problems& problems) override {
    StoryBoss::validate(problems);
    problems.require(wander && healingSeconds > 0 && Effect_track, "it needs wander, healingSeconds and Effect_track");
  }

 protected:
  void alive() override {
    StoryBoss::alive();
    RoleAttributes& own = stats();
    if (hasPassed(HpUp_timer, healingSeconds) && own.Hp < own.Hp_max) own.HpUp(shareOfHealth(healing));
    if (!consortName.empty() && !consort && hasPassed(search_timer, kSearchSeconds)) findConsort();
  }

  void act() override {
    const bool isHeard = !UI_NpcSay::NpcSay_on;  // the pair comes into sight together
    if (!glimpse.empty() && !isGlimpsed && isHeard && Seeing && !Game::Dead && stats().Reward_on) beGlimpsed();
    StoryBoss::act();
  }

  void rest() override {
    wander->reach = consort ? kStrollNearConsort : kStrollAlone;
    roam(*wander, (consort ? *consort : *this).object().place());
  }

  void die() override {
    Effect_track->activate(false);
    if (stats().Reward_on) removal = Removal::Never;
    StoryBoss::die();
  }

  // A step of a fight; yes when it has just called.
  bool callHerd() {
    if (!herd.calls(object())) return false;
    if (consort && consort->breakPeace()) ShakeCamera::tremble();
    return true;
  }

  int shareOfHealth(float share) const { return toInt(float(stats().Hp_max) * share); }

  Ref<RoyalMammoth> consort;
  Ref<Object> Effect_track;  // the dust of its run
  bool isGlimpsed = false;

 private:
  void findConsort() {
    for (const Ref<Object>& unit : Game::Npc_all) {
      auto* royal = unit ? unit->find<RoyalMammoth>() : nullptr;
      if (royal && royal->hasStarted() && royal->stats().Name == consortName) return void(consort = *royal);
    }
  }

  void beGlimpsed() {
    isGlimpsed = true;
    std::vector<Line> lines = glimpse;
    if (on) lines.pop_back();  // by now it has noticed him
    say(lines);
    MainCamera::LookAtTagObj(object());
  }

  float HpUp_timer = 0, search_timer = 8;
};
COMPONENT(RoyalMammoth);

// A bull. He breaks into a charge that tramples whatever lies in its way, drives in his tusks, rears up and comes down
// with both feet, and leaps at prey in front of him.
class MammothBull : public RoyalMammoth {
 public:
  struct Leap {
    float peak = 1.2f, riseSeconds = 0.8f, push = 10;
    bool IsJump = false;
    bool overScenery = false;  // what stands between does not hold him
    void fields(Fields& f) {
      f("peak", peak);
      f("riseSeconds", riseSeconds);
      f("push", push);
      f("IsJump", IsJump);
      f("overScenery", overScenery);
    }
  };

  Attack Hit_obj, Skill_1_obj, Skill_2_obj, Skill_3_obj;  // his tusks, his trampling, his slam, his landing
  Ref<Object> Hitdian;
  Ref<Object> Skill_2_effectobj;  // shows where his feet will come down
  Skill slam, leap;
  Leap flight;

  void fields(Fields& f) override {
    RoyalMammoth::fields(f);
    f("Hit_obj", Hit_obj);
    f("Skill_1_obj", Skill_1_obj);
    f("Skill_2_obj", Skill_2_obj);
    f("Skill_3_obj", Skill_3_obj);
    f("Hitdian", Hitdian);
    f("Skill_2_effectobj", Skill_2_effectobj);
    f("slam", slam);
    f("leap", leap);
    f("flight", flight);
  }

  void validate(Problems& problems) override {
    RoyalMammoth::validate(problems);
    for (const Attack* blow : {&Skill_2_obj, &Skill_3_obj})
      problems.require(!blow->shots || blow->shots->find<Buff_EarthquakeUp_obj>(), "his feet must throw others up");
    problems.require(Hitdian && Skill_2_effectobj, "it needs Hitdian and Skill_2_effectobj");
    requireStates(problems, "Npc_an", Npc_an, {"Hit", "Rear", "Hit2", "Leap"});
  }

 protected:
  void alive() override {
    RoyalMammoth::alive();
    const bool isRunning = stampede.on && isEngaged() && !Firing && !stats().State_Inaction;
    Npc_an->speed = isRunning ? 2 : 1;
    Effect_track->activate(isRunning);
    Skill_2_effectobj->activate(slam.on || isLeaping);
    if (stampede.on) trample();
  }

  void fight(Object&) override {
    Rot_z = headingTo(Tag_V3);
    callHerd();
    if (slam.on)
      rear();
    else if (begins(slam, !Firing))
      play("Rear");
    if (isLeaping)
      fly();
    else if (begins(leap, !Firing) && isPreyAhead())
      takeOff();
    if (Firing) return;

    stampede.pass(toTag_V3);
    play("Run");
    advance(Speed * stampede.pace(toTag_V3));
    turn(stampede.on ? Stampede::turnRate : turnRate);
  }

  void touching(Object& other) override {
    if (Tag_obj != other || isPeaceful() || Firing || Game::Dead || stats().State_Inaction) return;
    if (!pointsAtTarget(object(), kTusksCone)) return;
    beginFiring();
    play("Hit");
    Hit_obj.release(shooter(), *Hitdian);
  }

  void die() override {
    Skill_2_effectobj->activate(false);
    Npc_an->speed = 1;
    RoyalMammoth::die();
  }

  virtual Shooter trampler() const { return shooter(); }

 private:
  void trample() {
    Skill_1_timer += frameTime();
    if (Skill_1_timer <= kTrampleSeconds || distance(object().place(), Skill_1_v3) < kTrampleStep) return;
    Skill_1_timer = 0;
    Skill_1_v3 = object().place();
    Skill_1_obj.release(trampler(), object());
    ShakeCamera::tremble(12);
  }

  void rear() {
    beginFiring();
    if (!slam.ends()) return;
    play("Hit2");
    comeDown(Skill_2_obj);
  }

  // On friend and foe alike.
  void comeDown(Attack& feet) {
    Shooter blind = shooter();
    blind.side = Side::All;
    Object& blow = feet.arm(blind);
    blow.get<Buff_EarthquakeUp_obj>().User_obj = object();
    instantiate(blow, Hitdian->place(), Hitdian->angle());
  }

  bool isPreyAhead() const {
    const Vec2 from = object().place();
    for (const RayHit& hit :
         castRayAll(from, from + object().up() * kLeapSight, {.triggers = false, .ignore = &object()})) {
      if (!isSceneTag(hit.object->tag())) return true;
      if (!flight.overScenery) return false;
    }
    return false;
  }

  void takeOff() {
    isLeaping = true;
    beginFiring();
    play("Leap");
    if (!object().find<Buff_EarthquakeUp>()) {
      auto& air = object().add<Buff_EarthquakeUp>();
      air.Input({.peak = flight.peak, .rise = flight.riseSeconds});
      air.IsJump = flight.IsJump;
    }
    dart(object().up() * flight.push);
  }

  void fly() {
    beginFiring();
    if (object().find<Buff_EarthquakeUp>()) return;
    isLeaping = false;
    comeDown(Skill_3_obj);
    Skill_1_obj.release(trampler(), object());
    ShakeCamera::tremble();
  }

  Stampede stampede;
  float Skill_1_timer = 0;
  Vec2 Skill_1_v3;  // where he last trampled
  bool isLeaping = false;
};
COMPONENT(MammothBull);

// He does not die before he has made a last stand for his queen, and he avenges her.
class Npc_Boss_MammothKing : public MammothBull {
 protected:
  void alive() override {
    MammothBull::alive();
    if (stats().Hp >= 1) makeLastStand();
  }

  void die() override {
    if (consort && !Skill_4_on) return makeLastStand();
    MammothBull::die();
  }

 private:
  void makeLastStand() {
    if (Skill_4_on || !consort) return;
    RoleAttributes& own = stats();
    const bool isWeak = float(own.Hp) <= float(own.Hp_max) * 0.1f;
    if (!isWeak && consort->stats().Hp > 0) return;

    Skill_4_on = on = true;
    own.HpUp(shareOfHealth(isWeak ? 0.02f : 0.03f));
    own.SuperArmor_value = 3;
    if (isWeak) return;
    own.AtkRateUp(1, kLastStandSeconds, own.Name);
    own.DefRateUp(1, kLastStandSeconds, own.Name);
    own.MoveSpeedUp(0.1f, kLastStandSeconds, own.Name);
  }

  bool Skill_4_on = false;
};
COMPONENT(Npc_Boss_MammothKing);

// He has lost everything but his strength. Whatever the hunter does may make him leap at once.
class Npc_Boss_RageMammothKing : public MammothBull {
 protected:
  // He takes the alarm with him: nobody else hears it.
  void fight(Object& target) override {
    if (std::exchange(Game::IsApcSkill_on, false) && oneIn(2)) leap.timer += 100;
    MammothBull::fight(target);
  }

  // Even when he is confused he tramples only his enemies.
  Shooter trampler() const override {
    Shooter own = shooter();
    own.side = Side::Npc;
    return own;
  }
};
COMPONENT(Npc_Boss_RageMammothKing);

// She never strikes. She keeps close to her king and lends him strength, and when he has fallen she stays with him.
class Npc_Boss_MammothQueen : public RoyalMammoth {
 public:
  Ref<Object> Buff_obj;  // template: her call

  void fields(Fields& f) override {
    RoyalMammoth::fields(f);
    f("Buff_obj", Buff_obj);
  }

  void validate(Problems& problems) override {
    RoyalMammoth::validate(problems);
    problems.require(bool(Buff_obj), "it needs a Buff_obj");
    requireStates(problems, "Npc_an", Npc_an, {"Hit1"});
  }

 protected:
  void wasHit() override {
    RoyalMammoth::wasHit();
    wander->hasten(2);
  }

  // Her target is her king. Once he is up, or has fallen, nothing more is said about her.
  void act() override {
    Tag_obj = consort ? &consort->object() : nullptr;
    toTag_V3 = consort ? distance(object().place(), Tag_obj->place()) : Find_TagObj::Nowhere;
    if (consort && (consort->on || !isKingAlive())) on = isGlimpsed = isHushed = true;
    RoyalMammoth::act();
  }

  void introduce() override {
    if (!isHushed) RoyalMammoth::introduce();
  }

  void fight(Object&) override {
    Rot_z = headingTo(Tag_V3);
    if (callHerd()) shareFoe();
    if (Firing) return;

    if (isKingAlive()) {
      walkOn(toTag_V3 > 6 ? 2 : toTag_V3 > 3 ? 1 : -0.7f);
    } else if (toTag_V3 > kVigil) {
      walkOn(1);
    } else {
      play("Wait");
    }
    if (hasPassed(gift_timer, kGiftSeconds)) call();
  }

 private:
  bool isKingAlive() const { return consort->stats().Hp >= 1; }

  void walkOn(float pace) {
    advance(Speed * pace);
    turn(turnRate);
    play("Run");
  }

  // Whoever provoked her has the whole herd after him.
  void shareFoe() const {
    const Ref<Object>& foe = object().get<Find_TagObj>().Taunt_Tag_obj;
    for (const Ref<Enemy>& member : herd.near(object())) member->object().get<Find_TagObj>().Taunt_Tag_obj = foe;
    consort->object().get<Find_TagObj>().Taunt_Tag_obj = foe;
  }

  void call() {
    beginFiring(float(randomInt(0, 10)));
    play("Hit1");
    spawnAt(Buff_obj, object());
    if (!isKingAlive()) return UI_fire::Tip(UI_fire::Color_White, "哞……", object().place(), 2);

    RoleAttributes& king = consort->stats();
    switch (randomInt(0, 5)) {
      case 0: return king.AtkRateUp(0.3f, kGiftSeconds, stats().Name);
      case 1: return king.DefRateUp(0.5f, kGiftSeconds, stats().Name);
      case 2: return king.HpUp(shareOfHealth(0.0002f));
      default: return king.MoveSpeedUp(0.1f, kGiftSeconds, stats().Name);
    }
  }

  bool isHushed = false;
  float gift_timer = 0;
};
COMPONENT(Npc_Boss_MammothQueen);
