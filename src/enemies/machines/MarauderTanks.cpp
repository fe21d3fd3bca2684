/*
 * Works the raiders' tanks, whose weapons each keep their own clock. The marauder tank and the
 * siege tank follow Machine's chase, where steer sets Firing and workGun passes it to every
 * weapon. The tank beside the train does without steering: act slides it toward a goal in its
 * parent's frame, chase fires and boards, and the rectangle is enforced after the step. Move_on
 * links boarding to the choice of goals.
 */
#include "enemies/machines/MarauderTanks.h"

#include "areas/train_line/Map_InTrain.h"
#include "core/Game.h"

namespace {

constexpr float kSiegeWarning = 2;  // so far before it opens fire, it shows where it aims

constexpr float kStationSpeed = 1, kFallBackSpeed = 4;
constexpr float kAroundPlayer = 8;  // along the train
constexpr float kHalfTrain = 10;

// Every 0.6 to 3 s.
bool isTimeForNewGoal(float& timer) {
  if (!hasPassed(timer, 3)) return false;
  // The draw is a head start: 24 sets the timer to 2.4 and leaves 0.6 s, 0 leaves the full 3.
  timer = float(randomInt(0, 25)) / 10;
  return true;
}

}  // namespace

COMPONENT(Npc_MarauderTank);
COMPONENT(Npc_MarauderAtcTank);
COMPONENT(Npc_MarauderTank_InTrain);

void ShellTurret::fields(Fields& f) {
  turret.fields(f);
  f("gun", gun);
}

void ShellTurret::work(const Fighter& tank, const Shooter& shooter, bool wanted) {
  const Object& part = *turret.Paotai_rot;
  // The turret follows the target even when no shot is wanted, so it already points the right way
  // when one is.
  turret.turn(tank, heading(part.place(), tank.Tag_V3, part.angle()), turret.rate);
  gun.cool();
  gun.warn(wanted && gun.isNearlyLoaded() && rack.Bullet_temp > 0);
  if (!wanted || !gun.isLoaded()) return;
  gun.Hit_cd = 0;
  if (rack.take(tank.object())) gun.fire(shooter);
}

// ---- the marauder tank ----

void Npc_MarauderTank::fields(Fields& f) {
  Machine::fields(f);
  f("turrets", turrets);
  f("crew", crew);
}

void Npc_MarauderTank::validate(Problems& problems) {
  Machine::validate(problems);
  for (const ShellTurret& each : turrets) {
    problems.require(bool(each.turret.Paotai_rot), "a turret has no Paotai_rot");
  }
}

void Npc_MarauderTank::prepare() {
  for (ShellTurret& each : turrets) each.rack.fill();
}

void Npc_MarauderTank::workGun() {
  // Firing is not cleared after a shot, because all turrets share it and steer sets it anew in
  // each chase.
  for (ShellTurret& each : turrets) each.work(*this, shooter(), Firing);
  if (Firing) crew.work(object());
}

void Npc_MarauderTank::rest() {
  Machine::rest();
  if (isHome()) return;
  // Machine::rest has just set Rot_z to the way home, and the turrets swing into line with it.
  for (const ShellTurret& each : turrets) each.turret.turn(*this, Rot_z, each.turret.restRate);
}

void Npc_MarauderTank::holdFire() {
  for (ShellTurret& each : turrets) each.gun.cease();
}

void Npc_MarauderTank::die() {
  Machine::die();
  crew.bailOut(object());
}

// ---- the siege tank ----

void Npc_MarauderAtcTank::Weapon::fields(Fields& f) {
  gun.fields(f);
  f("headStart", headStart);
}

void Npc_MarauderAtcTank::fields(Fields& f) {
  Machine::fields(f);
  f("weapons", weapons);
}

void Npc_MarauderAtcTank::workGun() {
  gun.warn(toTag_V3 <= float(See_Num / 2) + kSiegeWarning);
  if (!Firing) return;
  // Each shot draws a new head start, so the weapons drift out of step. A headStart of 5 takes at
  // most 0.4 s off the next wait.
  for (Weapon& weapon : weapons)
    if (work(weapon.gun)) weapon.gun.Hit_cd = float(randomInt(0, weapon.headStart)) / 10;
}

// ---- beside the train ----

void Npc_MarauderTank_InTrain::fields(Fields& f) {
  Npc_MarauderTank::fields(f);
  f("Tag_X", Tag_X);
  f("min_X", min_X);
  f("max_X", max_X);
  f("min_Y", min_Y);
  f("max_Y", max_Y);
  f("An_di", An_di);
  f("Effect_track", Effect_track);
}

void Npc_MarauderTank_InTrain::validate(Problems& problems) {
  Npc_MarauderTank::validate(problems);
  problems.require(An_di && Effect_track, "it needs an An_di and an Effect_track");
}

// This angle also decides which way fallBack goes, since that moves against the hull's up().
void Npc_MarauderTank_InTrain::faceAtRandom() { An_di->localAngle(Scene_Contrary_Obj::Contrary ? 180 : 0); }

void Npc_MarauderTank_InTrain::alive() {
  Npc_MarauderTank::alive();
  keepInRectangle();
}

void Npc_MarauderTank_InTrain::whileDead() {
  fallBack();
  keepInRectangle();
}

void Npc_MarauderTank_InTrain::act() {
  // With the engine out it neither picks goals nor keeps station; always() lets it drop back
  // instead.
  if (stats().Debuff_Engine_on) return holdFire();
  chooseGoal();
  const Vec2 place = object().localPlace();
  const float most = kStationSpeed * frameTime();
  // The axes move independently, so a diagonal course is faster than kStationSpeed.
  object().localPlace({moveToward(place.x, move_X, most), moveToward(place.y, move_Y, most)});
  Npc_MarauderTank::act();
}

void Npc_MarauderTank_InTrain::chooseGoal() {
  // While it pulls up, move_Y and both goal timers stay as they are.
  if (Move_on) {
    move_X = Tag_X;
    return;
  }
  if (isTimeForNewGoal(Move_to_X_timer)) move_X = randomFloat(min_X, max_X);
  if (!isTimeForNewGoal(Move_to_Y_timer)) return;
  const Object* frame = object().parent();
  // Goals are local, so the player's place is converted first; without a parent, local and world
  // are the same. The goal may lie outside the rectangle: a player at 4 and an offset of 8 give
  // 12, but the tank is held at max_Y.
  move_Y = (frame ? frame->toLocal(Game::Player_Pos) : Game::Player_Pos).y + randomFloat(-kAroundPlayer, kAroundPlayer);
}

void Npc_MarauderTank_InTrain::chase(Object&) {
  for (ShellTurret& each : turrets) each.work(*this, shooter(), true);
  if (crew.isDue()) board();
}

// It pulls up at one call, and has usually arrived by the next.
void Npc_MarauderTank_InTrain::board() {
  const Vec2 place = object().localPlace();
  // Still too far off, it makes Tag_X the goal and sends nobody. A later call that finds it within
  // 0.05 clears Move_on, which frees it to roam, and sends the soldier.
  Move_on = std::abs(place.x - Tag_X) > 0.05f;
  if (Move_on) return;
  // The soldier lands on the train's middle line, level with the tank but no further than
  // kHalfTrain: from -14 he lands at -10.
  const Vec2 deck{0, clamp(place.y, -kHalfTrain, kHalfTrain)};
  crew.send(object(), object().parent() ? object().parent()->toWorld(deck) : deck);
}

void Npc_MarauderTank_InTrain::always() {
  if (stats().Debuff_Engine_on || stats().State_Inaction) fallBack();
}

void Npc_MarauderTank_InTrain::fallBack() {
  object().move(An_di->up() * (-kFallBackSpeed * frameTime()));
  Effect_track->activate(false);
}

void Npc_MarauderTank_InTrain::keepInRectangle() {
  const Vec2 place = object().localPlace();
  object().localPlace({clamp(place.x, min_X, max_X), clamp(place.y, min_Y, max_Y)});
}

// Nobody jumps out at this speed.
void Npc_MarauderTank_InTrain::die() { Machine::die(); }
