/*
 * Keeps a foot at its own place in the world while the shoulder travels on, and draws the limb
 * between them. swing() and setDown() change only footPlace and height; hold() then writes them to
 * the foot object, and lateFrame() poses thigh, knee, shin and shoe from them.
 */
#include "units/GiantLeg.h"

#include <algorithm>

#include "engine/draw/draw.h"
#include "units/Storey.h"

COMPONENT(GiantLeg);

void Gait::begin(const Object& body) {
  lastPlace = body.place();
  lastAngle = body.angle();
}

void Gait::measure(const Object& body) {
  velocity = (body.place() - lastPlace) / frameTime();
  angularVelocity = angleBetween(lastAngle, body.angle()) / frameTime();
  begin(body);
}

Vec2 Gait::ahead(const Object& body, Vec2 point, float seconds) const {
  const Vec2 place = body.place();
  // The point turns about the body's place, so both speeds are taken to stay as measure() last
  // found them.
  return place + velocity * seconds + rotated(point - place, angularVelocity * seconds);
}

void GiantLeg::fields(Fields& f) {
  f("shoulder", shoulder);
  f("knee", knee);
  f("limb", limb);
}

void GiantLeg::started() {
  stance = foot().localPlace();
  footPlace = home();
}

void GiantLeg::swing(float share, Vec2 landing) {
  // Height is 0 only at the first call of a swing, so liftedAt keeps the place that the foot left.
  if (!isUp()) liftedAt = footPlace;
  footPlace = mix(liftedAt, landing, share * share * (3 - 2 * share));
  // The floor of 0.01 keeps isUp() true even at a share of 0 or 1; only setDown() ends the swing.
  height = std::max(4 * share * (1 - share), 0.01f);
}

void GiantLeg::hold() {
  foot().place(footPlace);
  if (auto* sole = foot().find<Collider>()) sole->trigger(isUp());
}

void GiantLeg::lateFrame() {
  const Vec2 hip = seenAt(object().place(), shoulder), ankle = seenAt(footPlace, 2 * height);
  const Vec2 joint = seenAt(mix(object().place(), footPlace, 0.5f), knee + height);
  stretch(object().at("Thigh"), hip, joint);
  stretch(object().at("Shin"), joint, ankle);
  object().at("Knee").place(joint);
  Object& shoe = foot().at("Shoe");
  shoe.place(ankle);
  shoe.localScale(1 + 0.15f * height);
  shoe.get<Sprite>().shadow = 0.1f + height;
}

void GiantLeg::stretch(Object& part, Vec2 from, Vec2 to) const {
  part.pose(from, heading(from, to, 0));
  part.localScale({1, distance(from, to) / limb});
}
