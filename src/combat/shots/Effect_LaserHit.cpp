#include "combat/shots/Effect_LaserHit.h"

#include "core/Game.h"
#include "engine/draw/line.h"

COMPONENT(Effect_LaserHit);

void Effect_LaserHit::fields(Fields& f) { f("BodySize", BodySize); }

void Effect_LaserHit::started() {
  Object& self = object();
  BodySize = clamp(BodySize, 1, 5);
  if (auto* trail = self.find<Trail>()) trail->endWidth = float(BodySize) * 0.02f;
  Rot_z = self.angle();
  RotSpeed = float(randomInt(10, 30) * 500 / BodySize);
  FlySpeed = float(randomInt(15, 30));
  self.angle(Rot_z * float(randomInt(-10, 10)) / 10);
  destroy(self, float(randomInt(2, 5)) / 10);
}

void Effect_LaserHit::step() {
  if (Game::ActionStop) return;
  Object& self = object();
  self.angle(turnToward(self.angle(), Rot_z, RotSpeed * frameTime()));
  self.move(self.up() * (FlySpeed * frameTime()));
}
