// Dangers that keep their own time.
#include "areas/objects/Fittings.h"
#include "areas/objects/Scene_Thunder.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/view/ShakeCamera.h"
#include "engine/sound.h"

COMPONENT(Scene_Thunder);

void Scene_Thunder::fields(Fields& f) {
  Lightning::fields(f);
  f("Tag_obj", Tag_obj);
  f("Hit_cd_Max", Hit_cd_Max);
  f("Distance", Distance);
  f("Atk", Atk);
}

void Scene_Thunder::started() {
  if (Hit_cd_Max <= 0) Hit_cd_Max = 5;
  if (Distance < 1) Distance = 100;
  if (Atk < 1) Atk = 1500;
}

void Scene_Thunder::step() {
  if (Game::ActionStop || !Hit_obj) return;
  const RoleAttributes* owner = statsOf(User_obj);
  thunder({.side = owner ? owner->HitTag : Side::All,
           .attack = Atk,
           .interval = Hit_cd_Max,
           .scatter = Distance,
           .target = Tag_obj.get(),
           .reach = float(Distance) / 10});
}

namespace {

// A piston: out, wait, back, wait. The arm moves along its right, which must be its parent's up.
class Scene_Telescopic : public Component {
 public:
  Ref<Object> Telescopic_Obj;                    // the arm
  Ref<Object> HitBox_obj;                        // hurts on the way out, while the player is near
  Ref<Object> Warning_obj;                       // shows for a second before each stroke
  float Telescopic_min = 0, Telescopic_max = 0;  // the arm's local y at its two stops
  float Timer_on = 0, on_WaitTimer = 0;          // s it waits at them
  float on_Speed = 0, off_Speed = 0;
  int Direction_Num = 0;  // anything else leaves it still
  float Timer = 0;        // a head start lets the pistons of a row take turns

  void fields(Fields& f) override {
    f("Telescopic_Obj", Telescopic_Obj);
    f("HitBox_obj", HitBox_obj);
    f("Warning_obj", Warning_obj);
    f("Telescopic_min", Telescopic_min);
    f("Telescopic_max", Telescopic_max);
    f("Timer_on", Timer_on);
    f("on_WaitTimer", on_WaitTimer);
    f("on_Speed", on_Speed);
    f("off_Speed", off_Speed);
    f("Direction_Num", Direction_Num);
    f("Timer", Timer);
  }

  void validate(Problems& problems) override {
    problems.require(Telescopic_Obj && HitBox_obj, "needs the arm Telescopic_Obj and its HitBox_obj");
    problems.require(!Telescopic_Obj || Telescopic_Obj->localAngle() == 90, "the arm must stand at the angle 90");
    problems.require(Telescopic_min < Telescopic_max && on_Speed > 0 && off_Speed > 0,
                     "needs two stops and two speeds");
  }

  void lateFrame() override {
    if (Game::ActionStop || Direction_Num != 0) return;
    work(*Telescopic_Obj);
    if (stroke == Stroke::None && hasPassed(Timer, 10)) begin(Stroke::Out);
  }

 private:
  enum class Stroke { None, Out, Back };
  Stroke stroke = Stroke::None;

  void work(Object& arm) {
    const auto height = [&] { return arm.localPlace().y; };
    if (stroke == Stroke::Out) {
      if (distance(Game::Player_Pos, object().place()) <= 6) HitBox_obj->activate(true);
      if (height() < Telescopic_max) arm.move(arm.right() * (on_Speed * frameTime()));
    } else if (stroke == Stroke::Back) {
      HitBox_obj->activate(false);
      if (height() > Telescopic_min) arm.move(arm.right() * (-off_Speed * frameTime()));
    }
    if (height() >= Telescopic_max && hasPassed(Timer, on_WaitTimer)) begin(Stroke::Back);
    if (height() <= Telescopic_min && hasPassed(Timer, Timer_on)) begin(Stroke::Out);
    showIfSet(Warning_obj, height() <= Telescopic_min && Timer >= Timer_on - 1);
    arm.localPlace({arm.localPlace().x, clamp(height(), Telescopic_min, Telescopic_max)});
  }

  void begin(Stroke next) {
    stroke = next;
    if (auto* hiss = object().find<Sound>(); hiss && next == Stroke::Out) hiss->play();
  }
};
COMPONENT(Scene_Telescopic);

// Makes a copy of Obj at its place after a while, or again and again.
class Scene_autoInstantiate : public Component {
 public:
  Ref<Object> Obj;
  float timerMax = 0;
  float timer = 0;
  bool isLoop = false;

  void fields(Fields& f) override {
    f("Obj", Obj);
    f("timerMax", timerMax);
    f("timer", timer);
    f("isLoop", isLoop);
  }

  void step() override {
    if (!Obj || (isLoop_on && !isLoop) || !hasPassed(timer, timerMax)) return;
    instantiate(*Obj, object().place());
    isLoop_on = true;
  }

 private:
  bool isLoop_on = false;  // it has made one
};
COMPONENT(Scene_autoInstantiate);

// The ground trembles now and then.
class Map_autoZhendong : public Component {
 public:
  float Cd = 10;  // s between throws of the dice
  int Roll = 3;   // one in so many shakes
  bool Heidi_off = false;
  float Value = 100;

  void fields(Fields& f) override {
    f("Cd", Cd);
    f("Roll", Roll);
    f("Heidi_off", Heidi_off);
    f("Value", Value);
  }

  void lateFrame() override {
    if (!hasPassed(timer, Cd) || !oneIn(Roll)) return;
    ShakeCamera::SetZhendong(Heidi_off, Value, 1);
    if (auto* rumble = object().find<Sound>()) rumble->play();
  }

 private:
  float timer = 0;
};
COMPONENT(Map_autoZhendong);

}  // namespace
