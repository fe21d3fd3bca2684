#include "bosses/nest/AntGeneral.h"

#include <algorithm>

#include "combat/Effects.h"
#include "combat/hit/Buff_EarthquakeUp.h"

namespace {
constexpr float kHeldUp = 0.3f;  // it comes no further than this in a second
constexpr float kLaneScale = 0.11f, kLongestLane = 15;
}  // namespace

Object& showWay(const Object& lane, Vec2 from, Vec2 to, float old) {
  Object& way = instantiate(lane, from, heading(from, to, old));
  way.localScale({way.localScale().x, clamp(distance(from, to), 1, kLongestLane) * kLaneScale});
  return way;
}

void AntGeneral::Ring::fields(Fields& f) {
  f("reach", reach);
  f("angle", angle);
}

AntGeneral& AntGeneral::callIn(const Object& general, const Object& post) {
  auto& servant = instantiate(general, post.place(), post.angle()).get<AntGeneral>();
  servant.State_on = true;
  servant.announcedByTip = true;  // in the middle of a fight nobody listens, or looks away
  servant.lookWithin = 0;
  auto& own = servant.object().get<RoleAttributes>();
  own.Hp = randomInt(20, 30) * 10'000;
  own.IsKeepFight = true;
  return servant;
}

void AntGeneral::fields(Fields& f) {
  StoryBoss::fields(f);
  f("rings", rings);
  f("healing", healing);
  f("servantsLastWords", servantsLastWords);
  f("Hitdian", Hitdian);
  f("Jump_obj", Jump_obj);
  f("State_obj", State_obj);
}

void AntGeneral::validate(Problems& problems) {
  StoryBoss::validate(problems);
  problems.require(Hitdian && Jump_obj && State_obj, "it needs Hitdian, Jump_obj and State_obj");
}

void AntGeneral::everySecond() {
  StoryBoss::everySecond();
  RoleAttributes& own = stats();
  State_obj->activate(State_on);
  if (State_on) {
    own.Debuff_Blood(500, 999, false, true, own.Name);
    own.Debuff_Move(0.5f, 999, false, true, own.Name, 0);
  } else if (own.Hp > 0) {
    own.Hp = std::min(own.Hp + healing, own.Hp_max);
  }
}

void AntGeneral::introduce() {
  StoryBoss::introduce();
  puff();
}

void AntGeneral::die() {
  CloseSkill();
  State_obj->activate(false);
  StoryBoss::die();
}

void AntGeneral::pay() {
  if (!State_on) return StoryBoss::pay();
  stats().GetItems_on = true;  // not even its hide
  say(servantsLastWords);
}

// Whatever holds it up, it goes round the other way.
void AntGeneral::orbit() {
  if (hasPassed(orbitTimer, 1)) {
    const Vec2 before = std::exchange(orbitedFrom, object().place());
    if (distance(before, orbitedFrom) < kHeldUp) Rot_temp = 1 - Rot_temp;
  }
  float past = 0;
  for (const Ring& ring : rings)
    if (toTag_V3 <= ring.reach) past = ring.angle;
  Rot_z = headingTo(Tag_V3) + aside(past);
}

void AntGeneral::stride() {
  if (!BeHitting) play(movingState);
}

void AntGeneral::puff() const { spawnAt(Jump_obj, object()); }

void AntGeneral::hop() {
  if (!object().find<Buff_EarthquakeUp>())
    object().add<Buff_EarthquakeUp>().Input({.peak = 1.2f, .rise = 0.5f, .keepsHeading = true});
}

void AntGeneral::bound(float speed) {
  puff();
  dart(object().up() * speed);
}

bool AntGeneral::dodgesDanger() {
  if (!startles()) return false;
  stats().SuperArmor_value = 3;
  puff();
  dart(object().right() * float(randomInt(-5, 5)));
  return true;
}

void AntGeneral::setSolid(bool solid) const {
  for (Component* part : object().components())
    if (auto* collider = dynamic_cast<Collider*>(part)) collider->enable(solid);
}
