#include "combat/Effects.h"
#include "core/Game.h"
#include "core/randomOffset.h"
#include "core/view/MainCamera.h"
#include "units/Fighter.h"
#include "units/Turret.h"

namespace {

constexpr float kRoamSeconds = 10, kRoamArrival = 5, kRoamSpeed = 0.7f;
constexpr float kWindUpSeconds = 0.5f, kWindUpTurn = 500, kDashSeconds = 1, kDashSpeed = 30;
constexpr float kFlightTurn = 300, kOutOfView = 40;

}  // namespace

// The beast that the captain's flute calls. It comes from far off, circles over the player, and falls on whatever
// threatens him: a moment's pause with its claws out, then a dash. Beaten, it flies away. There is only one.
class Apc_EndWing : public Fighter {
 public:
  static inline bool On = false;  // it is out

  Ref<Object> FollowTagObj_Start;  // whom it accompanies; none: the player
  Turret gaze;                     // its head
  Attack claws;                    // a child that is there only during a dash
  Ref<Object> Say_obj;             // its cry

  void fields(Fields& f) override {
    Fighter::fields(f);
    f("FollowTagObj_Start", FollowTagObj_Start);
    f("gaze", gaze);
    f("claws", claws);
    f("Say_obj", Say_obj);
  }

  void validate(Problems& problems) override {
    Fighter::validate(problems);
    problems.require(gaze.Paotai_rot && Say_obj, "it needs a head and a cry");
    requireStates(problems, "Npc_an", Npc_an, {"Fly", "Run", "Hit", "Wait", "Dead"});
  }

  // Without this nobody could call it again after it has been left behind.
  void destroyed() override {
    if (isTheOne) On = false;
  }

 protected:
  void prepared() override {
    if (On || Game::InSide_on) return destroy(object());
    isTheOne = On = true;
    const auto away = [] { return float(randomInt(20, 40)) * (oneIn(2) ? -5.f : 5.f); };
    object().place(Game::Player_Pos + Vec2{away(), away()});
    spawnAt(Say_obj, object());
  }

  void refreshSpeed() override {
    Speed = MoveSpeed_rate * (clamp(0.2f * distance(object().place(), Game::Player_Pos), 0, 10) + 3);
  }

  bool isEngaged() const override {
    const Object* whom = leader();
    return Fighter::isEngaged() && (!whom || distance(object().place(), whom->place()) <= float(See_Num));
  }

  void chase(Object& target) override {
    if (move == Move::Approach) return approach();
    play("Hit");
    if (move == Move::Dash) {
      if (hasPassed(Hit_timer, kDashSeconds) || distance(object().place(), Fire_Pos) >= float(See_Num)) endCharge();
      return;
    }
    Rot_z = headingTo(Tag_V3);
    turn(kWindUpTurn);
    gaze.Paotai_rot->localAngle(0);
    if (hasPassed(Hit_timer, kWindUpSeconds)) dash(target);
  }

  void rest() override {
    cancelCharge();
    gaze.rest(*this);
    if (distance(object().place(), run_on_tag) <= kRoamArrival) {
      timer_run = kRoamSeconds;
      play("Wait");
    } else {
      Rot_z = headingTo(run_on_tag);
      flyOn();
    }
    if (!hasPassed(timer_run, kRoamSeconds)) return;
    timer_run = float(randomInt(0, 5));
    const Object* whom = leader();
    run_on_tag = whom ? whom->place() + randomOffset(10) : object().place() + randomOffset(20);
  }

  void holdFire() override { claws.shots->activate(false); }

  void die() override {
    Dead = true;
    stats().IsImmune_Hit_Tip = true;
    holdFire();
    spawnAt(Say_obj, object());
  }

  // It leaves for good as soon as nobody sees it. Felled in the middle of a charge, it hangs in the air until then.
  void whileDead() override {
    if (distance(object().place(), MainCamera::MainCamera_Pos) > kOutOfView) return destroy(object());
    if (move != Move::Approach) return;
    Rot_z = headingTo(Game::Player_Pos) + 180;
    flyOn();
  }

 private:
  enum class Move { Approach, WindUp, Dash };

  const Object* leader() const { return (FollowTagObj_Start ? FollowTagObj_Start : Game::Player_obj).get(); }

  void flyOn() {
    turn(kFlightTurn);
    play(movingState);
    advance(kRoamSpeed * Speed);
  }

  void approach() {
    Rot_z = headingTo(Tag_V3);
    if (toTag_V3 <= float(See_Num / 2)) Rot_z += aside(toTag_V3 <= float(See_Num / 3) ? 60 : 30);
    turn(turnRate);
    gaze.aim(*this);
    play("Fly");
    advance(Speed);
    if (!hasPassed(Hit_timer, Hit_timerMax)) return;
    Hit_timerMax = float(randomInt(1, 5));
    move = Move::WindUp;
  }

  void dash(const Object& target) {
    move = Move::Dash;
    Fire_Pos = object().place();
    const auto* prey = target.find<RoleAttributes>();
    claws.ToSky = prey && prey->IsInSky;
    claws.arm(shooter());
    claws.shots->activate(true);
    object().get<Body>().velocity += object().up() * kDashSpeed;
    spawnAt(Say_obj, object());
  }

  void endCharge() {
    cancelCharge();
    object().get<Body>().velocity = {};
    Rot_temp = randomInt(0, 2);
  }

  void cancelCharge() {
    Hit_timer = 0;
    if (move == Move::Approach) return;
    move = Move::Approach;
    claws.shots->activate(false);
  }

  bool isTheOne = false;
  Move move = Move::Approach;
  float Hit_timer = 0, Hit_timerMax = 0;
  Vec2 Fire_Pos;    // where the dash began
  Vec2 run_on_tag;  // where it roams to
  float timer_run = 0;
};
COMPONENT(Apc_EndWing);
