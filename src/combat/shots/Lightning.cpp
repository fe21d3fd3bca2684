#include "combat/shots/Lightning.h"

#include <utility>

#include "combat/hit/Hit_Obj.h"
#include "combat/shots/Bullet_Thunder.h"
#include "core/Pacing.h"
#include "core/randomOffset.h"

namespace {

Vec2 tenths(int most) { return randomOffset(most) / 10; }

}  // namespace

void Lightning::fields(Fields& f) {
  f("User_obj", User_obj);
  f("ThunderEffect_obj", ThunderEffect_obj);
  f("Hit_obj", Hit_obj);
  f("Warning_obj", Warning_obj);
}

void Lightning::validate(Problems& problems) {
  problems.require(Hit_obj && Hit_obj->find<Hit_Obj>(), "Hit_obj must be a template with a Hit_Obj");
  for (const Ref<Object>& bolt : ThunderEffect_obj)
    problems.require(bolt && bolt->find<Bullet_Thunder>(), "each of ThunderEffect_obj needs a Bullet_Thunder");
}

void Lightning::thunder(const Storm& storm) {
  while (bolts.size() < ThunderEffect_obj.size()) bolts.emplace_back().aim = tenths(storm.scatter);
  const Vec2 centre = (storm.target ? *storm.target : object()).place();
  const bool inReach = distance(object().place(), centre) <= storm.reach;

  for (std::size_t i = 0; i < ThunderEffect_obj.size(); ++i) {
    Bolt& bolt = bolts[i];
    warn(bolt, inReach && bolt.Hit_cd >= storm.interval - 1, centre + bolt.aim);
    if (!hasPassed(bolt.Hit_cd, storm.interval)) continue;

    bolt.Hit_cd = randomFloat(-storm.interval, 0);  // the bolts fall out of step
    ThunderEffect_obj[i]->localPlace(tenths(storm.scatter) / 2);
    const Vec2 place = centre + std::exchange(bolt.aim, tenths(storm.scatter));
    if (!inReach) continue;

    Object& strike = instantiate(*Hit_obj, place, object().angle());
    Hit_Obj& hit = strike.get<Hit_Obj>();
    hit.Input(User_obj, storm.side, nullptr, true, storm.attack, 30, false, false, false, 0);
    hit.Debuff_Dizzy_timer = 1;
    ThunderEffect_obj[i]->get<Bullet_Thunder>().Hit_obj = strike;
  }
}

void Lightning::warn(Bolt& bolt, bool due, Vec2 place) {
  if (due && Warning_obj && !bolt.warning) bolt.warning = instantiate(*Warning_obj, place, 0, &object());
  if (!bolt.warning) return;
  bolt.warning->activate(due);
  if (due) bolt.warning->place(place);
}
