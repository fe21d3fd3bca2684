#include "combat/fields/ForceField.h"

#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/hit/Hit_Obj.h"
#include "combat/hit/RoleAttributes.h"

void ForceField::fields(Fields& f) {
  f("Name", Name);
  f("Speed", Speed);
}

std::optional<ForceField::Grip> ForceField::gripOn(Object& target) const {
  if (!isMovedByField(Name, target.tag())) return {};
  Body* body = dynamicBodyOf(target);
  auto* stats = target.find<RoleAttributes>();
  if (!body || !stats || stats->IsImmune_Hit) return {};

  const auto* carrier = object().find<Hit_Obj>();
  const bool inSky = stats->IsInSky || target.find<Buff_EarthquakeUp>();
  if (inSky != (carrier && carrier->ToSky)) return {};
  if (stats->IsHide && !(stats->IsInWater && carrier && carrier->IsInWater)) return {};
  return Grip{*body, *stats, Speed / (body->mass / 50 + 1)};
}

void ForceField::push(const Grip& grip, Vec2 direction) const {
  const Vec2 gain = direction * grip.strength;
  const Vec2 difference = grip.body.velocity - gain;
  const float allowed = grip.strength * 1.01f;  // so that rounding cannot spoil a push straight along an axis
  if (std::abs(difference.x) <= allowed && std::abs(difference.y) <= allowed) grip.body.velocity += gain;
  if (Speed >= 5) grip.stats.Canying_on = true;
}
