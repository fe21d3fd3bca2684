// The king of the snow apes. He will not be drawn near: he bounds round his target, jumps aside when a gun points at
// him, pelts it with ice from both hands, calls his apes one by one, and then comes down on it himself, again and
// again.
#include "bosses/wanted/WantedBoss.h"
#include "combat/Effects.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/shots/Bullet_Track.h"
#include "core/Game.h"
#include "core/PlayerAim.h"
#include "core/view/ShakeCamera.h"
#include "enemies/Npc_all.h"
#include "engine/sound.h"
#include "hud/UI_fire.h"

namespace {

constexpr float kFarBand = 12, kNearBand = 8;  // and his rage
constexpr float kBound = 2.5f;
constexpr float kHopEvery = 5, kLeastHop = 5, kHopCone = 14, kHopPush = 3;
constexpr float kDodgeEvery = 2, kAimCone = 20, kDodgePush = 6;
constexpr float kThrowEvery = 0.3f, kScatter = 0.3f;
constexpr float kStrayed = 20;
constexpr float kApeBoost = 0.3f, kApeBoostSeconds = 1200;
constexpr float kLeapRange = 15, kThere = 0.5f, kLongestFlight = 4, kFlyingDepth = -4;
constexpr float kAtOnce = 100;

}  // namespace

// His skills are kept apart by three things: Firing, which also stops him from moving, throwsLeft,
// which is above 0 during a volley, and leaps.on. isAloft marks the flight within a leap, and
// takeOff and touchDown must stay a pair, since the second undoes the sky state set by the first.
class Npc_Boss_SnowMonsterKing : public WantedBoss {
 public:
  Wander circling;
  Skill volley, summon, leaps;

  std::vector<Ref<Object>> Skill_1_Hitdian;  // his hands
  Attack Skill_1_obj, Skill_1_Hit_obj;       // what he throws, and the blow of the hand that throws it
  Ref<Object> Skill_1_Tip_obj;               // where it will land

  // The size is the limit: call fills empty places and adds none.
  std::vector<Ref<Object>> Skill_2_obj{4};  // his apes
  Attack Skill_2_Effect_obj;                // his call stuns
  Ref<Object> Skill_2_Come_obj;             // an ape comes, or goes

  Ref<Object> Skill_3_Tip_obj;  // where he will land
  Attack Skill_3_Hit_obj;
  Ref<Object> Jump_obj;

  void fields(Fields& f) override {
    WantedBoss::fields(f);
    f("circling", circling);
    f("volley", volley);
    f("summon", summon);
    f("leaps", leaps);
    f("Skill_1_Hitdian", Skill_1_Hitdian);
    f("Skill_1_obj", Skill_1_obj);
    f("Skill_1_Hit_obj", Skill_1_Hit_obj);
    f("Skill_1_Tip_obj", Skill_1_Tip_obj);
    f("Skill_2_Effect_obj", Skill_2_Effect_obj);
    f("Skill_2_Come_obj", Skill_2_Come_obj);
    f("Skill_3_Tip_obj", Skill_3_Tip_obj);
    f("Skill_3_Hit_obj", Skill_3_Hit_obj);
    f("Jump_obj", Jump_obj);
  }

  void validate(Problems& problems) override {
    WantedBoss::validate(problems);
    // hurl switches between the indexes 0 and 1.
    problems.require(Skill_1_Hitdian.size() == 2, "he has two hands");
    problems.require(Skill_1_Tip_obj && Skill_2_Come_obj && Skill_3_Tip_obj && Jump_obj,
                     "one of his effects is not set");
    requireStates(problems, "Npc_an", Npc_an, {"Fly", "Fly2", "Hit1", "Hit2", "Call"});
  }

 protected:
  void fight(Object& target) override {
    // The exchange empties newcomer, so an ape is strengthened once.
    if (newcomer && !Firing) strengthen(*std::exchange(newcomer, nullptr));
    if (!Firing && !BeHitting) move();

    // Leaps can begin in the same step as a volley. The throws then wait, with throwsLeft kept,
    // and go on when the leaps are over.
    if (throwsLeft > 0 && !leaps.on)
      throwOn();
    else if (begins(volley, !Firing && throwsLeft < 1 && !leaps.on))
      throwsLeft = randomInt(6, 12);
    // throwsLeft is asked after the volley had its chance, so he does not call in the step in
    // which a volley begins.
    if (begins(summon, !Firing && throwsLeft < 1 && !leaps.on)) call();
    if (leaps.on)
      leapOn(target);
    else if (begins(leaps, !Firing))
      leapsLeft = randomInt(2, 5);

    dodge();
    if (!startles()) return;
    // startles comes after the skills, so the raised clocks count from the next step. The dodge
    // needs 2 s, and 100 is far past that.
    leaps.timer += kAtOnce;
    DodgeLock_timer += kAtOnce;
    stats().SuperArmor_value = 3;
  }

  // Stopped in the air, he has to be brought down here, or he would keep the layer, depth and
  // IsInSky of his flight.
  void standDown() override {
    throwsLeft = 0;
    leaps.on = false;
    if (isAloft) touchDown();
  }

  void die() override {
    // Comes first so that he dies on the ground and his landing mark goes with him.
    standDown();
    WantedBoss::die();
  }

 private:
  // ---- moving ----

  void move() {
    Rot_z = headingTo(Tag_V3);
    // Rage pushes both bands outward: at a Rage_power of 1 he closes in from beyond 13, flees
    // within 9 and circles between the two.
    const bool isNear = toTag_V3 < Rage_power + kNearBand;
    if (toTag_V3 > Rage_power + kFarBand) {
      turn(turnRate);
    } else if (isNear) {
      Rot_z += 180;
      turn(turnRate);
    } else {
      circle();
    }
    // circle may have made him hop. Going on would replace the animation of the hop and drive him
    // over its push.
    if (Firing) return;
    play(isNear ? "Run" : "Fly");
    advance(isNear ? Speed : kBound * Speed);
  }

  void circle() {
    Object& self = object();
    // A point that he has reached is dropped before pass is called, and run_on_tag is read again
    // after it.
    if (distance(self.place(), circling.run_on_tag) <= circling.arrival) circling.giveUp();
    circling.pass(self.place());
    Rot_z = headingTo(circling.run_on_tag);
    turn(circling.turnRate);

    Jump_timer += frameTime();
    const Vec2 way = circling.run_on_tag - self.place();
    // He hops along his way if five seconds have passed, at least 5 units are left and he faces
    // the point within the cone.
    if (Jump_timer < kHopEvery || length(way) < kLeastHop || !isWithinAngle(self.up(), way, kHopCone)) return;
    Jump_timer = 0;
    circling.giveUp();
    hop(kHopPush);
  }

  void hop(float push) {
    // He carries one such effect at a time; a hop during another still pushes him but lifts him no
    // further.
    if (!object().find<Buff_EarthquakeUp>()) {
      auto& air = object().add<Buff_EarthquakeUp>();
      air.Input({.peak = 1.2f, .rise = 0.2f, .keepsHeading = true});
      air.IsJump = true;
    }
    dart(object().up() * push);
    // Keeps move from running, which would steer against the push.
    beginFiring();
    play("Fly");
  }

  void dodge() {
    DodgeLock_timer += frameTime();
    if (DodgeLock_timer < kDodgeEvery || Firing || throwsLeft > 0 || leaps.on) return;
    // Measures the angle between the player's gun and the line from the player to him, so he
    // reacts to being aimed at and not to shots.
    if (!isWithinAngle(Player_paotai_up(), object().place() - Game::Player_Pos, kAimCone)) return;
    DodgeLock_timer = 0;
    Rot_z = headingTo(Tag_V3);
    // Sideways to the target, left or right at random: with the target at 30 he turns to 120 or to
    // -60. hop then pushes him the way he faces.
    object().angle(Rot_z + (oneIn(2) ? 90.f : -90.f));
    cryAt(object());
    hop(kDodgePush);
  }

  static void cryAt(const Object& ape) {
    UI_fire::Tip(UI_fire::Color_White, "嗷！", ape.place(), 2);
    sound::playAt("ape_shriek", ape.place());
  }

  // ---- the volley ----

  void throwOn() {
    // Renewed in each step of the volley, between the throws too, so that he stands still until it
    // is over.
    beginFiring();
    if (!hasPassed(Skill_1_cd, kThrowEvery)) return;
    // Each throw falls closer; the last one is aimed.
    const int spread = throwsLeft-- - 1;
    // With six throws left the spread is 5, which puts the point up to 1.5 units off along either
    // axis. At the last throw it is 0 and the point is the target's place.
    const Vec2 aside{float(randomInt(-spread, spread)), float(randomInt(-spread, spread))};
    hurl(Tag_V3 + aside * kScatter);
  }

  void hurl(Vec2 point) {
    Rot_z = headingTo(point);
    object().angle(Rot_z);
    play(hand == 0 ? "Hit1" : "Hit2");

    Shooter thrower = shooter();
    thrower.target = instantiate(*Skill_1_Tip_obj, point);
    thrower.range = distance(object().place(), point);
    // The speed is read from the shot itself, so it must be released before the life of the mark
    // can be set: range over Speed, or 2 s for 10 units at 5.
    const auto& flight = Skill_1_obj.release(thrower, *Skill_1_Hitdian[hand]).get<Bullet_Track>();
    destroy(*thrower.target, *thrower.range / flight.Speed);
    Skill_1_Hit_obj.release(shooter(), *Skill_1_Hitdian[hand]);
    hand = 1 - hand;
  }

  // ---- his apes ----

  // One comes at a time. Those that have strayed are sent away first, and their places are free the next time.
  void call() {
    // The first empty place ends the search. If all four are taken by apes that may stay, the call
    // passes without effect.
    for (Ref<Object>& ape : Skill_2_obj) {
      if (!ape) return callIn(ape);
      const Vec2 here = object().place();
      // An ape is sent away when both it and the player are at least 20 from the king; with the
      // player near, even a distant ape stays.
      if (distance(ape->place(), here) < kStrayed || distance(Game::Player_Pos, here) < kStrayed) continue;
      spawnAt(Skill_2_Come_obj, *ape);
      cryAt(*ape);
      destroy(*ape);
    }
  }

  void callIn(Ref<Object>& place) {
    const Vec2 beside{float(randomInt(-2, 2)), float(randomInt(-2, 2))};
    Object& ape = instantiate(*Npc_all::Npc_SnowMonster, object().place() + beside);
    place = ape;
    // It starts at the peak and so drops in from above.
    ape.add<Buff_EarthquakeUp>().Input({.peak = 1.5f, .rise = 1, .startsAtPeak = true});
    spawnAt(Skill_2_Come_obj, ape);
    cryAt(ape);
    auto& own = ape.get<RoleAttributes>();
    own.Reward_on = false;
    own.IsKeepFight = true;
    // Remembered for fight, which hands it to strengthen when Firing has ended.
    newcomer = own;

    Skill_2_Effect_obj.release(shooter(), object()).parent(&object());
    play("Call");
    ShakeCamera::tremble(50);
    beginFiring(-3);
  }

  // Once his call is over: an ape that is still coming down takes nothing from it.
  void strengthen(RoleAttributes& ape) const {
    ape.MoveSpeedUp(kApeBoost, kApeBoostSeconds, stats().Name);
    ape.DefRateUp(kApeBoost, kApeBoostSeconds, stats().Name);
    ape.AtkRateUp(kApeBoost, kApeBoostSeconds, stats().Name);
  }

  // ---- the leaps ----

  // Against somebody whom he cannot reach he gives up after a while.
  void leapOn(const Object& target) {
    // Asked first, so that neither the count nor the time limit can end the leaps while he is in
    // the air.
    if (isAloft) return fly();
    if (leapsLeft < 1 || leaps.ends()) {
      leaps.on = false;
      return;
    }
    const auto* prey = target.find<RoleAttributes>();
    const bool isOutOfReach = prey && (prey->IsInSky || prey->IsInWater || prey->IsInHuman);
    // fly keeps Firing up, so the pause after a landing also separates one leap from the next. An
    // effect left from a hop must have run out, since takeOff adds its own.
    if (!Firing && toTag_V3 <= kLeapRange && !isOutOfReach && !object().find<Buff_EarthquakeUp>()) takeOff();
  }

  void takeOff() {
    isAloft = true;
    // The time after which he gives up starts anew with each leap, so it measures how long he has
    // failed to take off.
    leaps.age = flightSeconds = 0;
    // Fixed at the start, at random near the target, which can still move off the mark.
    Skill_3_TagPos = scattered(Tag_V3, 1);
    landingMark = instantiate(*Skill_3_Tip_obj, Skill_3_TagPos);
    auto& air = object().add<Buff_EarthquakeUp>();
    air.Input({.peak = 1.5f, .rise = 0.2f});
    // Holds him at the peak until fly or touchDown lets go.
    air.IsKeepMax = air.IsJump = true;
    air.Speed = 10;
    object().localDepth(kFlyingDepth);
    stats().IsInSky = true;
    stats().SetLayer(Layer::Sky);
    spawnAt(Jump_obj, object());
    ShakeCamera::tremble(80);
  }

  void fly() {
    beginFiring(-1);
    Game::IsSceneHit_on = true;
    flightSeconds += frameTime();
    const float left = distance(object().place(), Skill_3_TagPos);
    // He glides until he is within half a unit or four seconds have passed; the limit brings him
    // down where he is if something holds him up.
    if (left > kThere && flightSeconds < kLongestFlight) {
      Rot_z = headingTo(Skill_3_TagPos);
      object().angle(Rot_z);
      play("Fly2");
      stats().Canying_on = true;
      // He slows toward the end: 10 from afar, 6 with 2 units left and never under 5.
      return advance(clamp(left * 3, 5, 10));
    }
    // The descent takes several steps. He stays in the sky layer until the effect has gone, and
    // only then lands and strikes.
    if (auto* air = object().find<Buff_EarthquakeUp>()) {
      air->IsKeepMax = false;
      return;
    }
    touchDown();
    --leapsLeft;
    ShakeCamera::tremble(30);
    Skill_3_Hit_obj.release(shooter(), object());
  }

  void touchDown() {
    isAloft = false;
    destroy(landingMark);
    // After a full flight the effect is gone already; this is for standDown, which can come in the
    // middle of one.
    if (auto* air = object().find<Buff_EarthquakeUp>()) air->IsKeepMax = false;
    object().get<Body>().velocity = {};
    object().localDepth(0);
    stats().IsInSky = false;
    stats().SetLayer(Layer::LargeUnit);
  }

  float Jump_timer = 0, DodgeLock_timer = 0;
  int throwsLeft = 0, hand = 0;
  float Skill_1_cd = 0;
  Ref<RoleAttributes> newcomer;
  int leapsLeft = 0;
  bool isAloft = false;
  float flightSeconds = 0;
  Vec2 Skill_3_TagPos;
  Ref<Object> landingMark;
};
COMPONENT(Npc_Boss_SnowMonsterKing);
