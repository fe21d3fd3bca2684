#include "combat/Effects.h"
#include "core/Game.h"
#include "enemies/creatures/Creature.h"
#include "enemies/creatures/Waterline.h"
#include "hud/UI_fire.h"

namespace {

constexpr float kDiveSeconds = 10;

constexpr float kWhaleStopsAt = 3, kWhaleChargesWithin = 6;
constexpr float kChargeWait = 5, kWindUpSeconds = 1, kWindUpTurnRate = 300, kChargeSpeed = 10, kRamSeconds = 2;

constexpr float kCirclingAngle = 60;
constexpr float kBurstSeconds = 5, kBurstWait = 8, kSalvoSeconds = 1, kSalvoWait = 12;

constexpr float kOctopusBacksOffFrom = 5;  // s on its cannon's clock

}  // namespace

// It dives and comes up again every few seconds. Only torpedoes reach it down there.
class Diver : public Creature {
 public:
  Waterline waterline;
  Ref<Object> Say_obj;                   // its voice, as it dives or comes up
  Ref<Object> baozha_InWater_Chongji_S;  // a splash

  void fields(Fields& f) override {
    Creature::fields(f);
    f("waterline", waterline);
    f("Say_obj", Say_obj);
    f("baozha_InWater_Chongji_S", baozha_InWater_Chongji_S);
  }

 protected:
  void prepared() override {
    Creature::prepared();
    TabIsHide = float(randomInt(0, 10));
  }

  void alive() override {
    Creature::alive();
    if (!isAfloat()) {
      stats().IsHide = false;
    } else if (hasPassed(TabIsHide, kDiveSeconds)) {
      TabIsHide = float(randomInt(0, 5));
      breakSurface();
    }
    showDepth();
  }

  void touching(Object&) override {}  // none of them bites

  void die() override {
    stats().IsHide = false;
    showDepth();
    Creature::die();
  }

  virtual bool isAfloat() const { return true; }

  virtual void breakSurface() {
    stats().IsHide = !stats().IsHide;
    spawnAt(Say_obj, object());
    splash();
  }

  void splash() const { spawnAt(baozha_InWater_Chongji_S, object()); }

 private:
  void showDepth() const {
    using enum Waterline::Depth;
    waterline.show(stats().IsHide ? Dived : isAfloat() ? Awash : Dry, stats());
  }

  float TabIsHide = 0;
};

// A big one, which splashes and lies still for a moment before each leg of its wandering.
class GreatFish : public Diver {
 protected:
  void rest() override {
    if (distance(object().place(), run_on_tag) <= stroll.arrival)
      timer_run = kStrollSeconds;
    else if (!Firing)
      amble(run_on_tag);
    if (!hasPassed(timer_run, kStrollSeconds)) return;
    choosePoint();
    wallow();
    Firing = true;
  }

  void bumped(Object& other) override {
    if (other.tag() == Tag::Scene || isUnitTag(other.tag())) shy();
  }

  virtual void wallow() { splash(); }
  virtual void shy() { timer_run = kStrollSeconds; }
};

// Peaceful until it is hit. Then it comes close, rears up and rams. Its Hit_obj is the ram.
class Npc_WarKillerWhale : public GreatFish {
 public:
  Ref<Object> lane;

  void fields(Fields& f) override {
    GreatFish::fields(f);
    f("lane", lane);
  }

  void validate(Problems& problems) override {
    GreatFish::validate(problems);
    problems.require(teeth.shots && lane, "it needs Hit_obj and lane");
    requireStates(problems, "Npc_an", Npc_an, {"Jump"});
  }

 protected:
  void alive() override {
    GreatFish::alive();
    expire(Hit_on, Hit_timer, kRamSeconds);
    teeth.shots->activate(Hit_on);
  }

  // Firing_timer times the pause after a charge, and then the wait for the next.
  void chase(Object&) override {
    Rot_z = headingTo(Tag_V3);
    if (Firing) return;
    if (!FiringWait && toTag_V3 > kWhaleStopsAt) runOn();
    Firing_timer += frameTime();
    if (!FiringWait && Firing_timer >= kChargeWait && toTag_V3 <= kWhaleChargesWithin) {
      Firing_timer = 0;
      FiringWait = true;
      wallow();
    }
    if (!FiringWait) return;
    turn(kWindUpTurnRate);
    if (hasPassed(FiringWait_timer, kWindUpSeconds)) charge();
  }

  void always() override { lane->activate(FiringWait && isEngaged() && !stats().State_Inaction); }

  void breakSurface() override {
    GreatFish::breakSurface();
    play("Jump");
  }

  void wallow() override {
    GreatFish::wallow();
    play("Jump");
  }

  void die() override {
    teeth.shots->activate(false);
    lane->activate(false);
    GreatFish::die();
  }

 private:
  void charge() {
    object().get<Body>().velocity = object().up() * kChargeSpeed;
    teeth.payload.fixed = true;
    teeth.arm(shooter()).activate(true);
    FiringWait = false;
    Firing = Hit_on = true;
    Firing_timer = 0;
  }

  bool FiringWait = false;  // it winds up
  bool Hit_on = false;
  float FiringWait_timer = 0, Hit_timer = 0;
};
COMPONENT(Npc_WarKillerWhale);

// It circles its prey, turns in for bursts of gunfire, and sends slow missiles after it even from under the water.
class Npc_MissileShark : public GreatFish {
 public:
  Gun Skill_1, Skill_2;  // its guns and its missiles

  void fields(Fields& f) override {
    GreatFish::fields(f);
    f("Skill_1", Skill_1);
    f("Skill_2", Skill_2);
  }

 protected:
  void chase(Object&) override {
    play("Wait");
    if (stats().Reward_on && !std::exchange(NpcSay_on, true)) announce();
    Rot_z = headingTo(Tag_V3) + (burst.on ? 0 : aside(kCirclingAngle));
    turn(turnRate);
    if (!Firing) advance(Speed);
    workGuns();
    workMissiles();
  }

  void always() override { Skill_1.warn(burst.on && isEngaged() && !stats().State_Inaction); }

  void shy() override {
    GreatFish::shy();
    Rot_temp = 1 - Rot_temp;
  }

  void die() override {
    Skill_1.cease();
    GreatFish::die();
  }

  void recordKill() override { Game::SaveNpcDead(Kill, true); }  // an elite counts as a boss

 private:
  // A weapon that is used and rested by turns; each turn has a head start of up to two seconds.
  struct Turns {
    bool on = false;
    float timer = 0;

    void pass(float lasts, float rests) {
      if (!hasPassed(timer, on ? lasts : rests)) return;
      timer = float(randomInt(0, 3));
      on = !on;
    }
  };

  void announce() {
    shout(stats().Name + "出现了");
    UI_fire::Say_BioPaoxiao_on = true;
    showOverhead(load("Prefabs/Tip_Find_obj"));
  }

  void workGuns() {
    Skill_1.payload.pierce = Game::InSide_on ? Payload::Never : Payload::Always;
    if (burst.on && Skill_1.bearsOn(Tag_V3 - object().place())) work(Skill_1);
    if (stats().IsHide)
      burst.pass(0, INFINITY);
    else
      burst.pass(kBurstSeconds, kBurstWait);
  }

  void workMissiles() {
    if (salvo.on && Skill_2.bearsOn(Tag_V3 - object().place()) && work(Skill_2)) Firing = true;
    salvo.pass(kSalvoSeconds, kSalvoWait / stats().Rage_power);
  }

  Turns burst, salvo;
  bool NpcSay_on = false;
};
COMPONENT(Npc_MissileShark);

// It drifts in peace until it is hit. From then on it stings whatever comes near; its Hit_obj is that sting.
class Npc_JellyFish : public Diver {
 public:
  Ref<Object> Effect_inNight;

  void fields(Fields& f) override {
    Diver::fields(f);
    f("Effect_inNight", Effect_inNight);
  }

  void validate(Problems& problems) override {
    Diver::validate(problems);
    problems.require(teeth.shots && Effect_inNight, "it needs Hit_obj and Effect_inNight");
  }

 protected:
  void everySecond() override {
    Diver::everySecond();
    Effect_inNight->activate(Game::InNight_on);
  }

  void chase(Object& target) override {
    Diver::chase(target);
    if (teeth.shots->ownActive()) return;
    teeth.payload.fixed = true;
    teeth.arm(shooter()).activate(true);
  }

  void die() override {
    teeth.shots->activate(false);
    Effect_inNight->activate(false);
    Diver::die();
  }
};
COMPONENT(Npc_JellyFish);

// It sidles round its target on land and in the water, and backs off to fire. It swims hind end first, and so has to
// swing round for each shot.
class Npc_OctopusCannon : public Diver {
 public:
  Gun Bullet;
  int sightInWater = 0;
  Ref<Object> Effect_track;  // its wake

  void fields(Fields& f) override {
    Diver::fields(f);
    f("Bullet", Bullet);
    f("sightInWater", sightInWater);
    f("Effect_track", Effect_track);
  }

  void validate(Problems& problems) override {
    Diver::validate(problems);
    problems.require(bool(Effect_track), "it needs an Effect_track");
    requireStates(problems, "Npc_an", Npc_an, {"RunInWater"});
  }

 protected:
  bool isAfloat() const override { return stats().IsInWater; }

  void prepared() override {
    Diver::prepared();
    sightOnLand = See_Num;
  }

  void alive() override {
    Diver::alive();
    See_Num = isAfloat() ? sightInWater : sightOnLand;
    Effect_track->activate(isAfloat());
  }

  void chase(Object&) override {
    const bool backsOff = Bullet.Hit_cd >= kOctopusBacksOffFrom;
    const float sidling = toTag_V3 <= float(See_Num / 3) ? 120 : toTag_V3 <= float(See_Num / 2) ? 60 : 0;
    Rot_z = headingTo(Tag_V3) + (backsOff ? 0 : aside(sidling));
    turn(turnRate);
    if (backsOff || isBusy())
      advance(-Speed);
    else
      moveOn();

    if (work(Bullet, swing == 0)) {
      Bullet.Hit_cd = float(randomInt(0, 4));
      Firing = true;
    } else if (Bullet.isLoaded()) {
      swingTo(0);
    }
  }

  void runOn() override {
    turn(turnRate);
    if (!isBusy()) moveOn();
  }

  void always() override {
    Bullet.warn(Bullet.Hit_cd >= kOctopusBacksOffFrom && isEngaged() && !stats().State_Inaction);
  }

  void die() override {
    if (isAfloat()) Effect_dead = nullptr;
    Bullet.cease();
    Diver::die();
  }

 private:
  void moveOn() {
    play(isAfloat() ? "RunInWater" : "Run");
    swingTo(isAfloat() ? 180 : 0);
    advance(Speed);
  }

  void swingTo(float angle) {
    swing = moveToward(swing, angle, turnRate * frameTime());
    Npc_an->object().localAngle(swing);
  }

  int sightOnLand = 0;
  float swing = 0;  // of its picture against its heading
};
COMPONENT(Npc_OctopusCannon);
