#include "combat/shots/Shots.h"

#include "combat/hit/Hit_Obj.h"
#include "combat/hit/RoleAttributes.h"
#include "combat/shots/Bullet_Fly.h"
#include "combat/shots/Bullet_Track.h"
#include "core/Game.h"

int* strengthOf(const Object& shot) {
  if (auto* shell = shot.find<Bullet_Fly>()) return &shell->Bullet_Hp;
  auto* missile = shot.find<Bullet_Track>();
  return missile ? &missile->Bullet_Hp : nullptr;
}

void endShot(const Object& shot) {
  if (auto* shell = shot.find<Bullet_Fly>()) shell->Hit_on = true;
  if (auto* missile = shot.find<Bullet_Track>()) missile->Hit_on = true;
}

void tradeStrength(int& one, int& other) {
  const std::int64_t lead = std::int64_t(one) - other;
  one = clampCount(lead);
  other = clampCount(-lead);
}

bool isWallFor(const Object& obstacle, bool passesWalls) {
  return (Game::InSide_on || !passesWalls) && obstacle.tag() == Tag::Scene && obstacle.name != "Scene_CanPenetrate";
}

Object* shooterOf(const Object& shot) {
  const auto* carrier = shot.find<Hit_Obj>();
  return carrier ? carrier->User_obj.get() : nullptr;
}

void launch(const Object& shot, float speed) {
  if (Body* body = shot.find<Body>()) body->velocity = shot.up() * speed;
}

Vec2 rideOn(Object& shot, Object& target) {
  launch(shot, 0);
  if (Body* body = shot.find<Body>()) destroy(*body);
  shot.parent(&target);
  if (auto* stats = target.find<RoleAttributes>()) stats->noteStuck(shot);
  return shot.localPlace();
}
