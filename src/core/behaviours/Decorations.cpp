#include "core/behaviours/Decorations.h"

#include "combat/aim/Sides.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/randomOffset.h"
#include "core/view/MainCamera.h"
#include "engine/draw/sprite.h"

COMPONENT(cloud_move);
COMPONENT(sea_shadow_move);
COMPONENT(ufo_move);
COMPONENT(NewGrey_City_move);

namespace {

template <class Mover>
void boxFields(Fields& f, Mover& mover) {
  f("X_min", mover.X_min);
  f("X_max", mover.X_max);
  f("Y_min", mover.Y_min);
  f("Y_max", mover.Y_max);
  f("Speed", mover.Speed);
}

template <class Mover>
Vec2 pointInBox(const Mover& mover) {
  return {float(randomInt(mover.X_min, mover.X_max)), float(randomInt(mover.Y_min, mover.Y_max))};
}

void steer(Object& object, Vec2 target, float turnSpeed, float speed) {
  object.angle(turnToward(object.angle(), heading(object.place(), target), turnSpeed * frameTime()));
  object.move(object.up() * (speed * frameTime()));
}

float drift(float at, float by, float low, float high, bool rising) {
  at = clamp(rising ? at + by : at - by, low, high);
  return rising ? (at >= high ? low : at) : (at <= low ? high : at);
}

// One axis of a parallax layer.
float lean(float toCamera, float low, float high, float lowReference, float highReference, bool reverse) {
  const float limit = (toCamera < 0) != reverse ? low : high;
  const float reference = toCamera < 0 ? lowReference : highReference;
  if (limit == 0 || toCamera == 0) return clamp(0.f, low, high);
  return clamp(reference == 0 ? limit : limit * toCamera / reference, low, high);
}

}  // namespace

void cloud_move::fields(Fields& f) {
  boxFields(f, *this);
  f("Direction_Num", Direction_Num);
  f("Shadow_on", Shadow_on);
  f("Shadow_obj", Shadow_obj);
}

void cloud_move::started() {
  const Sprite* cloud = object().find<Sprite>();
  if (!Shadow_on || !cloud || Shadow_obj) return;
  Shadow_obj = instantiateIn(load("Prefabs/Cloud_Shadow_obj"), object());
  Shadow_obj->get<Sprite>().showSameAs(*cloud);
}

void cloud_move::lateFrame() {
  if (Game::ActionStop) return;
  Vec2 place = object().place();
  const float by = Speed * frameTime();
  if (Direction_Num == kUp || Direction_Num == kDown) place.y = drift(place.y, by, Y_min, Y_max, Direction_Num == kUp);
  if (Direction_Num == kRight || Direction_Num == kLeft)
    place.x = drift(place.x, by, X_min, X_max, Direction_Num == kRight);
  object().place(place);
}

void sea_shadow_move::fields(Fields& f) {
  boxFields(f, *this);
  f("NeedSeed", NeedSeed);
  f("RollCsys", RollCsys);
  f("NeedCollider2D", NeedCollider2D);
}

void sea_shadow_move::started() {
  Object& fish = object();
  if (RollCsys) fish.place(pointInBox(*this));
  Collider* feeler = fish.find<Collider>();
  if (!feeler && NeedCollider2D) feeler = &fish.add<Collider>();
  if (feeler) {
    feeler->trigger(true);
    feeler->radius(0.6f);
  }
  (fish.find<Body>() ? fish.get<Body>() : fish.add<Body>()).kind = Body::Kind::Kinematic;
  fish.layer(Layer::Default);
}

void sea_shadow_move::lateFrame() {
  if (Game::ActionStop) return;
  if (NeedSeed && hasPassed(timer, 1)) SeeOut = distance(object().place(), Game::Player_Pos) > float(Game::SeeOut);
  if (!NeedSeed || !SeeOut) wander();
  if (Sprite* sprite = object().find<Sprite>())
    sprite->colour = {1, 1, 1, !NeedCollider2D || (IsInWater && !IsInLand) ? 0.5f : 0};
}

void sea_shadow_move::wander() {
  Object& fish = object();
  if (hasPassed(move_timer, 5)) {
    move_timer = float(randomInt(0, 4));
    tag_v3 = fish.place() + randomOffset(20);
  }
  if (distance(fish.place(), tag_v3) >= 1) steer(fish, tag_v3, 10000, Speed);
  fish.place({clamp(fish.place().x, X_min, X_max), clamp(fish.place().y, Y_min, Y_max)});
}

void sea_shadow_move::feelGround(const Contact& other, bool touching) {
  const std::string& tag = other.object.tag();
  if (tag == Tag::Land || isSceneTag(tag)) IsInLand = touching;
  if (tag == Tag::Water) IsInWater = touching;
}

void ufo_move::fields(Fields& f) {
  boxFields(f, *this);
  f("FlySpeed", FlySpeed);
  f("Fly_on", Fly_on);
  f("Obj", Obj);
}

void ufo_move::started() {
  if (plain().getInt("Boss_Ufo_Timer") <= 0) return;
  destroy(Obj);
  destroy(object());
}

void ufo_move::lateFrame() {
  if (Game::ActionStop) return;
  if (!std::exchange(move_on, true)) tag_v3 = pointInBox(*this);
  if (distance(object().place(), tag_v3) > 0.5f) steer(object(), tag_v3, 300, Fly_on ? FlySpeed : Speed);
  if (Obj) Obj->place(object().place());
  if (hasPassed(move_timer, 10)) move_on = false;
  if (!Fly_on) Fly_on = hasPassed(Fly_timer, 20);
}

void NewGrey_City_move::SetLimit(float value) {
  min_X = min_Y = -value;
  max_X = max_Y = value;
}

void NewGrey_City_move::SetReference(float value) {
  min_X_P = min_Y_P = -value;
  max_X_P = max_Y_P = value;
}

void NewGrey_City_move::fields(Fields& f) {
  f("min_X_P", min_X_P);
  f("max_X_P", max_X_P);
  f("min_Y_P", min_Y_P);
  f("max_Y_P", max_Y_P);
  f("min_X", min_X);
  f("max_X", max_X);
  f("min_Y", min_Y);
  f("max_Y", max_Y);
  f("IsReverse", IsReverse);
}

void NewGrey_City_move::lateFrame() {
  const Vec2 toCamera = MainCamera::MainCamera_Pos - object().place();
  object().localPlace({lean(toCamera.x, min_X, max_X, min_X_P, max_X_P, IsReverse),
                       lean(toCamera.y, min_Y, max_Y, min_Y_P, max_Y_P, IsReverse)});
}
