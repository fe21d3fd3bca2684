// Of the deserts round Ur and Sun.
#include "combat/Effects.h"
#include "core/Game.h"
#include "enemies/creatures/Burrow.h"
#include "enemies/creatures/Creature.h"

// The great monitor roams far and without a pause, and minds nobody. Whoever hurts it has made an enemy for good.
class Npc_VaranusGriseus : public Creature {
  static constexpr float kFarthest = 100;  // from the middle of the world

  void choosePoint() override {
    Creature::choosePoint();
    run_on_tag = {clamp(run_on_tag.x, -kFarthest, kFarthest), clamp(run_on_tag.y, -kFarthest, kFarthest)};
    timer_run = float(randomInt(0, 5));
  }

  void bite() override {
    Npc_an->restart("Hit");
    Creature::bite();
  }
};
COMPONENT(Npc_VaranusGriseus);

// The ant lion lies at the bottom of its pit, out of reach. It aims at whoever comes near, shoots out, and drags back
// whom it can lift; then it is back in its hole, tail first.
class Npc_VortexAntLion : public Creature {
 public:
  Attack Skill_Hit_obj;
  Ref<Object> Quicksand_obj, Sneak_obj;
  Ref<Collider> box;  // solid while it is out
  Ref<Object> lane;   // shows where it is about to strike

  void fields(Fields& f) override {
    Creature::fields(f);
    f("Skill_Hit_obj", Skill_Hit_obj);
    f("Quicksand_obj", Quicksand_obj);
    f("Sneak_obj", Sneak_obj);
    f("box", box);
    f("lane", lane);
  }

  void validate(Problems& problems) override {
    Creature::validate(problems);
    problems.require(Quicksand_obj && box && lane, "it needs a Quicksand_obj, a box and a lane");
    requireStates(problems, "Npc_an", Npc_an, {"Hit", "Sneak"});
  }

 private:
  static constexpr float kHuntingGround = 10;  // round its pit, and how far it strikes
  static constexpr float kAimSeconds = 10, kWarningSeconds = 1.5f, kAimCone = 30;
  static constexpr float kLungeSpeed = 15, kReachSeconds = 1, kLungeSeconds = 1.5f, kHoldSeconds = 1.5f;
  static constexpr float kInPit = 1, kByPit = 2, kStranded = 5, kBackingTurnRate = 500;

  void prepared() override {
    Creature::prepared();
    Sneak_on = true;
    Skill_timer = float(randomInt(0, 10));
    spawnAt(Quicksand_obj, object());
    // So that a lunge carries it as far as it aims. Others of its size stop sooner.
    stats().Start_LinearDrag = object().get<Body>().drag = 1.2f;
  }

  void everySecond() override {
    leashExtra = kHuntingGround - float(Game::Npc_toStartMax);
    Creature::everySecond();
  }

  void act() override {
    Creature::act();
    Sneak_on |= stats().IsInWater;
    if (Sneak_on != stats().IsHide) {
      setBuried(stats(), Sneak_on);
      box->trigger(Sneak_on);
      spawnAt(Sneak_obj, object());
      if (Sneak_on) play("Sneak");
    }
    if (!Sneak_on && !Skill_on && !Firing) play("Wait");
  }

  void chase(Object&) override {
    if (Skill_on)
      lunge();
    else if (!Firing)
      toStart_V3 <= kInPit ? lieInWait() : backHome();
    lane->activate(Sneak_on && canReach() && Skill_timer >= kAimSeconds - kWarningSeconds);
  }

  void rest() override {
    if (Firing) return;
    if (isHome()) return settle();
    if (toStart_V3 > kStranded) backHome();
  }

  void settle() {
    Sneak_on = true;
    object().place(Start_v3);
    object().get<Body>().velocity = {};
  }

  bool canReach() const { return toTag_V3 <= kHuntingGround && pointsAtTarget(object(), kAimCone); }

  void lieInWait() {
    settle();
    Rot_z = headingTo(Tag_V3);
    turn(turnRate);
    if (!canReach() || !hasPassed(Skill_timer, kAimSeconds)) return;
    Skill_TagObj = nullptr;
    Skill_on = true;
    Sneak_on = hasStruck = false;
    Npc_an->restart("Hit");
    leap(object().up() * kLungeSpeed);
  }

  void lunge() {
    Skill_timer += frameTime();
    if (Skill_TagObj) {
      pullHome(object(), 4);
      if (distance(Skill_TagObj->place(), Start_v3) >= 0.5f) pullHome(*Skill_TagObj, 3);
    } else if (Skill_timer >= kReachSeconds) {
      pullHome(object(), 2);
    }
    if (Skill_timer < kLungeSeconds) return;
    Skill_timer = float(randomInt(0, 8));
    Skill_on = false;
  }

  // No farther than the next wall.
  void pullHome(Object& unit, float share) const {
    walk(unit, (Start_v3 - unit.place()) * clamp(share * frameTime(), 0, 1));
  }

  void backHome() {
    Rot_z = headingTo(Start_v3) + 180;
    turn(kBackingTurnRate);
    advance(-Speed);
  }

  void touching(Object& other) override {
    if (!Skill_on) {
      if (toStart_V3 <= kByPit) Creature::touching(other);
    } else if (!hasStruck && Tag_obj == other && !Game::Dead && !stats().State_Inaction &&
               pointsAtTarget(object(), kAimCone)) {
      seize(other);
    }
  }

  void seize(Object& prey) {
    Body& body = object().get<Body>();
    if (const Body* theirs = dynamicBodyOf(prey); theirs && theirs->mass <= body.mass) {
      Skill_TagObj = prey;
      body.velocity = {};
    }
    hasStruck = Firing = true;
    Firing_timer = cooldown - kHoldSeconds;
    Npc_an->restart("Hit");
    Skill_Hit_obj.release(shooter(), *Hitdian);
  }

  void bite() override {
    Sneak_on = false;
    Npc_an->restart("Hit");
    Creature::bite();
  }

  void holdFire() override { lane->activate(false); }

  bool Sneak_on = true;  // it lies in its pit
  bool Skill_on = false;
  float Skill_timer = 0;     // of its aim, and then of the lunge
  bool hasStruck = false;    // once in a lunge
  Ref<Object> Skill_TagObj;  // whom it has seized
};
COMPONENT(Npc_VortexAntLion);
