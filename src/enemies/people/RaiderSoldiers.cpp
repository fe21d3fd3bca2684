/*
 * Three raiders: a rifleman, and two fighters who share a base class that keeps them off duty
 * until something wakes them. The base looks round once a second and takes back a mere sighting,
 * until a machine in range or the map's alarm leads to Find. Each fighter then adds one special
 * attack, a grab with a slam or a thrown ball, whose state lasts over many passes of chase and
 * act. Most overrides run the inherited step first, since they build on what it has set.
 */
#include <algorithm>

#include "areas/ur/Map_UrPredator.h"
#include "combat/Effects.h"
#include "combat/aim/Find_TagObj.h"
#include "combat/fields/Buff_EarthquakeUp_obj.h"
#include "combat/fields/Bullet_DirectionalRepel.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "core/Game.h"
#include "enemies/people/Brawler.h"
#include "enemies/people/Gunman.h"
#include "hud/UI_fire.h"
#include "units/ChainBall.h"

class Npc_Predator1 : public Gunman {};  // the rifleman
COMPONENT(Npc_Predator1);

// A strongman between two workouts. He strolls about and takes a stranger on foot for a new recruit; a machine, a blow
// or the castle's alarm wakes him up.
class OffDutyRaider : public Brawler {
 protected:
  void GetRoleAttributes() override {
    Brawler::GetRoleAttributes();
    // With the alarm raised he is woken here, without waiting for a machine. Testing `on` first
    // keeps the cry and the sign from coming twice.
    if (!on && Map_UrPredator::IsFind) Find();
  }

  void everySecond() override {
    // Taken before the inherited step, which may set Seeing_on: a sighting that is new in this
    // very call can put him back off duty, an older one cannot.
    const bool wasFreeToDecide = !Seeing_on;
    Brawler::everySecond();
    if (wasFreeToDecide && Seeing_on && !Seeing && !Map_UrPredator::IsFind) on = false;
    if (on) return;

    const auto& party = object().get<Find_TagObj>().Tag_obj_all();
    const auto intrudes = [this](const Ref<Object>& unit) { return isIntruder(unit); };
    if (intrudes(Game::Player_obj) || std::ranges::any_of(party, intrudes)) return Find();
    if (oneIn(10)) shout("呼呼…");
  }

  void runOn() override {
    Brawler::runOn();
    if (!isBusy()) dashNowAndThen();
  }

  void dashNowAndThen() {
    if (!hasPassed(Chongci_timer, 5)) return;
    // A random head start keeps the dashes uneven: a timer set to 2 leaves 3 of the 5 seconds to
    // wait.
    Chongci_timer = float(randomInt(0, 3));
    leap(object().up() * 2);
  }

 private:
  bool isIntruder(const Ref<Object>& unit) const {
    // Whoever has no stats or is not a machine does not count. A machine does from See_Num inward,
    // the limit included.
    const RoleAttributes* other = statsOf(unit);
    return other && other->IsMechanics && distance(unit->place(), object().place()) <= float(See_Num);
  }

  void Find() {
    on = true;
    UI_fire::Tip(UI_fire::Color_Red, "入侵者！？", object().place(), 2);
    showOverhead(load("Prefabs/Tip_Find_obj"));
  }

  float Chongci_timer = 0;
};

// The wrestler. One blow in five is a grab: he jumps with whomever he can lift, and slams him down.
class Npc_Predator2 : public OffDutyRaider {
 public:
  Attack Skill_HitObj;  // the slam

  void fields(Fields& f) override {
    OffDutyRaider::fields(f);
    f("Skill_HitObj", Skill_HitObj);
  }

  void validate(Problems& problems) override {
    OffDutyRaider::validate(problems);
    requireStates(problems, "Npc_an", Npc_an, {"Skill"});
  }

 private:
  // Serves both as the rise of the lift and as the time until the slam, so the two have to change
  // together.
  static constexpr float kHoldSeconds = 0.6f;

  void bite() override {
    if (!oneIn(5)) return OffDutyRaider::bite();
    Firing = true;
    Npc_an->restart("Skill");
    grab(*Tag_obj);
  }

  void grab(Object& prey) {
    // Prey that already carries the buff is refused, so the loop below has to check for it only on
    // his own account.
    if (!prey.find<Body>() || prey.find<Buff_EarthquakeUp>()) return shout("哎？！");
    const RoleAttributes* other = statsOf(prey);
    if (!dynamicBodyOf(prey) || !other || other->IsInSky || other->IsMechanics) return;

    Skill_TagObj = prey;
    for (Object* flyer : {&prey, &object()})
      if (!flyer->find<Buff_EarthquakeUp>())
        flyer->add<Buff_EarthquakeUp>().Input({.peak = 1.1f, .rise = kHoldSeconds, .keepsHeading = true});
    object().get<Body>().velocity = object().up() * float(randomInt(1, 5));
  }

  void chase(Object& target) override {
    OffDutyRaider::chase(target);
    // Looked up afresh, as the prey may be gone since the last pass. With nobody held, letGo also
    // keeps the timer at zero, so the next grab gets its full time.
    RoleAttributes* held = statsOf(Skill_TagObj);
    if (!held || !held->object().isActive() || held->object().place() == Game::Null_V3) return letGo();

    Object& prey = held->object();
    held->IsCaught = held->State_Inaction = true;
    // Prey that is immune, or has a wall in between, is not pulled along, yet the slam still comes
    // down where it stands.
    if (!held->IsImmuneCaught && !castRay(object().place(), Hitdian->place(), wallsFor(prey)))
      prey.place(Hitdian->place());
    if (!hasPassed(Skill_timer, kHoldSeconds)) return;
    instantiate(Skill_HitObj.arm(shooter()), prey.place(), object().angle());
    letGo();
  }

  // Let go this way, the prey is spared the slam.
  void holdFire() override { letGo(); }

  void letGo() {
    Skill_TagObj = nullptr;
    Skill_timer = 0;
  }

  Ref<Object> Skill_TagObj;  // whom he holds
  float Skill_timer = 0;
};
COMPONENT(Npc_Predator2);

// He keeps a chain's length away, and bowls his target over with an iron ball.
class Npc_Predator3 : public OffDutyRaider {
 public:
  ChainBall ball;
  Ref<Object> aimLine;

  void fields(Fields& f) override {
    OffDutyRaider::fields(f);
    f("ball", ball);
    f("aimLine", aimLine);
  }

  void validate(Problems& problems) override {
    OffDutyRaider::validate(problems);
    problems.require(bool(aimLine), "it needs an aimLine");
  }

  void destroyed() override { destroy(ball.shots); }

 private:
  static constexpr float kThrowSeconds = 6, kThrowRange = 5, kNearest = 2, kFarthest = 3;

  void prepared() override {
    OffDutyRaider::prepared();
    ball.letLoose();
    takeBall();
  }

  void alive() override {
    OffDutyRaider::alive();
    if (!Skill_on) ball.hang();
  }

  void act() override {
    OffDutyRaider::act();
    // The throw lasts as long as Firing. After that the ball is drawn in here, pass by pass, until
    // takeBall clears Skill_on.
    if (Skill_on && !Firing) pullBack();
  }

  void chase(Object& target) override {
    OffDutyRaider::chase(target);
    Skill_timer += frameTime();
    // The line warns a second early and a unit farther out: after 5 s within 6 units, while the
    // throw needs 6 s and 5 units. The timer runs on while the target is too far away, so the
    // throw then comes as soon as it is in range.
    aimLine->activate(Skill_timer > kThrowSeconds - 1 && toTag_V3 <= kThrowRange + 1);
    if (Skill_timer > kThrowSeconds && toTag_V3 <= kThrowRange && !Skill_on) throwBall();
  }

  void runOn() override {
    if (isBusy() || Skill_on) return;
    // At 3 units or more he advances, at 2 or less he backs off at half speed, and at 2.5 he
    // stands. The gap between the limits keeps him from jittering.
    const float pace = toTag_V3 >= kFarthest ? 1 : toTag_V3 <= kNearest ? -0.5f : 0;
    play(pace == 0 ? "Wait" : "Run");
    advance(Speed * pace);
    turn(turnRate);
    dashNowAndThen();
  }

  void throwBall() {
    Skill_timer = 0;
    Firing = Skill_on = true;
    Npc_an->restart("Hit");
    ball.hurl(shooter(), ball.Hitdian->angle());
    ball.beSolid(true);
    ball.shots->get<Bullet_DirectionalRepel>().enable(true);
    ball.shots->get<Buff_EarthquakeUp_obj>().enable(true);
  }

  void pullBack() {
    ball.stop();
    ball.shots->get<Bullet_DirectionalRepel>().enable(false);
    if (ball.away() <= 0.5f) return takeBall();
    // Covers a share of the gap that is left, a fifth of it in a frame of 0.02 s, so the ball
    // slows as it nears. The clamp keeps a long frame from overshooting.
    ball.shots->move((ball.Hitdian->place() - ball.shots->place()) * clamp(10 * frameTime(), 0, 1));
  }

  void takeBall() {
    Skill_on = false;
    ball.shots->get<Buff_EarthquakeUp_obj>().enable(false);
  }

  void holdFire() override { aimLine->activate(false); }

  void die() override {
    OffDutyRaider::die();
    ball.chain->activate(false);
    destroy(ball.shots);
  }

  bool Skill_on = false;  // the ball is out
  float Skill_timer = 0;  // since the last throw
};
COMPONENT(Npc_Predator3);
