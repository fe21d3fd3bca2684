#include "combat/shots/Bullet_Intercept.h"

#include "combat/Effects.h"
#include "combat/hit/Hit_Obj.h"
#include "combat/hit/RoleAttributes.h"
#include "combat/shots/Bullet_Track.h"
#include "core/Pacing.h"
#include "vehicles/Player.h"

COMPONENT(Bullet_Intercept);

void Bullet_Intercept::fields(Fields& f) {
  f("Tag_UserType", Tag_UserType);
  f("Tag_UserObj", Tag_UserObj);
  f("Range", Range);
  f("Find_CD", Find_CD);
  f("InterceptMax", InterceptMax);
  f("Bullet_obj", Bullet_obj);
  f("Bullet_Hp", Bullet_Hp);
  f("LockBullet_Tip", LockBullet_Tip);
}

void Bullet_Intercept::started() {
  if (Range == 0) Range = 50;
}

void Bullet_Intercept::lateFrame() {
  if (!hasPassed(timer, Find_CD)) return;
  State_Inaction = isIdle();
  if (State_Inaction || !Bullet_obj) return;

  int launched = 0;
  for (const std::string* tag : {&Tag::ApcHit, &Tag::NpcHit, &Tag::AllHit}) {
    if (!isHarmfulShot(Tag_UserType, *tag)) continue;
    for (const Ref<Object>& shot : findTagged(*tag)) {
      if (launched >= InterceptMax) return;
      if (!isThreat(*shot)) continue;
      ++launched;
      launchAt(*shot);
    }
  }
}

bool Bullet_Intercept::isIdle() const {
  if (!Tag_UserObj) return false;
  const auto* stats = Tag_UserObj->find<RoleAttributes>();
  const auto* tank = Tag_UserObj->find<Player>();
  return (stats && stats->State_Inaction) || (tank && tank->CpuSet_Intercept == 0);
}

bool Bullet_Intercept::isThreat(const Object& shot) const {
  const auto* missile = shot.find<Bullet_Track>();
  const auto* carrier = shot.find<Hit_Obj>();
  return missile && missile->Tag_obj == Tag_UserObj && !(carrier && carrier->IsInWater) &&
         distance(shot.place(), object().place()) <= float(Range);
}

void Bullet_Intercept::launchAt(Object& missile) {
  if (Object* mark = spawnAt(LockBullet_Tip, missile)) mark->parent(&missile);
  Object& interceptor = *spawnAt(Bullet_obj, object());
  Bullet_Track& flight = interceptor.get<Bullet_Track>();
  flight.IsIntercept = true;
  flight.Input(missile, Tag_UserType, missile.get<Bullet_Track>().ToSky, true, Bullet_Hp, 2, 10, 5000, true, false, 0,
               0, false, 0, 6);
  // Missiles meet only at one height.
  auto *own = interceptor.find<Hit_Obj>(), *theirs = missile.find<Hit_Obj>();
  if (own && theirs) own->ToSky = theirs->Start_ToSky;
}
