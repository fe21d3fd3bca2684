#include "combat/shots/Bullet_Thunder.h"

#include <algorithm>

COMPONENT(Bullet_Thunder);

namespace {

// Up to so many hundredths of a unit either way.
Vec2 jitter(int most) {
  static Dice dice;
  return Vec2{float(dice.whole(-most, most)), float(dice.whole(-most, most))} / 100;
}

}  // namespace

void Bullet_Thunder::fields(Fields& f) {
  f("Hit_obj", Hit_obj);
  f("TagPos", TagPos);
  f("Effect_obj", Effect_obj);
  f("IsFlow", IsFlow);
}

void Bullet_Thunder::step() {
  if (TagPos) TagPos->activate(bool(Hit_obj));
  Effect_obj->enable(bool(Hit_obj));
  if (!Hit_obj) return;
  if (TagPos) TagPos->place(Hit_obj->place());

  Distance = distance(object().place(), Hit_obj->place());
  PointValue = 2 * std::min(toInt(Distance), 200) + 3;  // the strike may have been parked far away
  Effect_obj->points.resize(PointValue);
  if (IsFlow) {
    drain();
  } else {
    crackle();
  }
}

Vec2 Bullet_Thunder::along(int corner) const {
  return mix(object().place(), Hit_obj->place(), float(corner) / float(PointValue));
}

void Bullet_Thunder::crackle() {
  std::vector<Vec2>& points = Effect_obj->points;
  points.front() = object().place();
  points.back() = Hit_obj->place();
  for (int i = 1; i < PointValue - 1; ++i) {
    const float swing = i < PointValue / 2 ? float(i) / (float(PointValue) * 0.5f) : float(PointValue / i);
    points[i] = along(i) + jitter(30) * swing;
  }
}

void Bullet_Thunder::drain() {
  if (PointMax == 0) PointMax = PointValue;
  if (PointMin >= PointMax) return destroy(object());
  ++PointMin;
  if (PointMax < PointValue) ++PointMax;
  for (int i = 0; i < PointValue; ++i) Effect_obj->points[i] = along(clamp(i, PointMin, PointMax)) + jitter(10);
}
