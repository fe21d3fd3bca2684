/*
 * Turns a shooter's present stats into loaded shot pieces. Magazine::arm walks the named payloads,
 * and each Payload writes attack, crit, reach, side and debuffs into the components it finds on
 * its piece; release then copies a piece to a muzzle. A copy takes what the piece holds at that
 * moment, so arm has to run before release if the shot is to carry the current strength. Arming
 * overwrites the pieces themselves, which is why a shooter gets its own Magazine through copyFor.
 */
#include "combat/aim/Magazine.h"

#include <algorithm>

#include "combat/hit/Hit_Obj.h"
#include "combat/shots/Bullet_Arrow.h"
#include "combat/shots/Bullet_ElectricCurrent.h"
#include "combat/shots/Bullet_Fly.h"
#include "combat/shots/Bullet_Laser.h"
#include "combat/shots/Bullet_Track.h"
#include "core/randomOffset.h"

COMPONENT(Magazine);

namespace {

// Works out every number first and lets the kind pick what it needs. With strength 200, value
// 0.25, perLevel 0.125, level 2, no roll and 5 points, value becomes 0.5 and damage 100 + 5 = 105.
void addDebuff(Hit_Obj& hit, const ShotDebuff& debuff, const Shooter& shooter, const std::string& name) {
  // A roll of 3 with rollStep 5 adds 0, 5 or 10; a roll of 0 draws nothing.
  const float rolled = debuff.roll > 0 ? float(randomInt(0, debuff.roll) * debuff.rollStep) : 0;
  const float seconds = debuff.seconds * (debuff.exact ? 1 : shooter.debuffLength);
  const float value = debuff.value + debuff.perLevel * float(shooter.level) + rolled;
  // Based on the shooter's own attack: the Atk and share of a payload do not change what its
  // debuffs do.
  const int damage = toInt(float(shooter.strength(shooter.attack)) * value) + debuff.points;
  switch (debuff.kind) {
    case ShotDebuff::Def: hit.InputDeBuff_Def(seconds, value, name); break;
    case ShotDebuff::Move: hit.InputDeBuff_Move(seconds, value, name, debuff.stacksTo); break;
    case ShotDebuff::Fire: hit.InputDeBuff_Fire(seconds, damage, name); break;
    case ShotDebuff::Poison: hit.InputDeBuff_Poison(seconds, damage, name); break;
    case ShotDebuff::Blood: hit.InputDeBuff_Blood(seconds, damage, name); break;
    case ShotDebuff::Ice: hit.InputDeBuff_Ice(seconds, toInt(value), name); break;
    case ShotDebuff::UnMiss: hit.InputDeBuff_UnMiss(seconds, toInt(value), name); break;
    case ShotDebuff::Dizzy: hit.InputDeBuff_Dizzy(seconds); break;
    case ShotDebuff::Emp: hit.InputDeBuff_Emp(seconds); break;
    case ShotDebuff::Engine: hit.InputDeBuff_Engine(seconds); break;
    case ShotDebuff::Auto: hit.InputDeBuff_Auto(seconds); break;
    case ShotDebuff::Sleep: hit.InputDeBuff_Sleep(seconds); break;
    // The roll is added after debuffLength has been applied, so the skill stretches only the fixed
    // part of the time.
    case ShotDebuff::Confusion: hit.InputDeBuff_Confusion(seconds + rolled); break;
    case ShotDebuff::SuperCritResist: hit.InputDebuff_SuperCritResist(damage); break;
    case ShotDebuff::Corrosion: hit.InputDeBuff_Corrosion(seconds, damage, name); break;
    case ShotDebuff::SuperPoison: hit.InputDeBuff_SuperPoison(seconds, damage, name); break;
    case ShotDebuff::Deadly: hit.InputDeBuff_Deadly(value); break;
    case ShotDebuff::Destroy: hit.InputDeBuff_Destroy(value, debuff.points); break;
    case ShotDebuff::SuckBlood: hit.InputDebuff_SuckBlood(shooter.user, value); break;
  }
}

}  // namespace

// A kind has only the fields that it reads; but those of the short form keep their places.
void ShotDebuff::fields(Fields& f) {
  f("kind", kind,
    {"def", "move", "fire", "poison", "blood", "ice", "unMiss", "dizzy", "emp", "engine", "auto", "sleep", "confusion",
     "superCritResist", "corrosion", "superPoison", "deadly", "destroy", "suckBlood"});
  f("seconds", seconds);
  f("value", value);
  f("exact", exact);

  // The tests below look at kind, so it has to be read before them.
  const auto isOneOf = [this](std::initializer_list<Kind> kinds) { return std::ranges::count(kinds, kind) > 0; };
  // Both lists mirror the arguments in the switch of addDebuff; a new kind has to be sorted into
  // them too.
  const bool lasts = !isOneOf({SuperCritResist, Deadly, Destroy, SuckBlood});
  const bool hasValue = !isOneOf({Dizzy, Emp, Engine, Auto, Sleep, Confusion});
  // Seconds, value and exact are read for every kind, so one that the kind would ignore has to be
  // refused by hand.
  if (const Node* file = f.source()) {
    if (!lasts && (seconds != 0 || exact)) file->fail("this kind has no seconds");
    if (!hasValue && value != 0) file->fail("this kind has no value");
  }
  if (hasValue) f("perLevel", perLevel);
  // A confusion has no value, but its roll goes into its seconds.
  if (hasValue || kind == Confusion) {
    f("roll", roll);
    f("rollStep", rollStep);
  }
  if (kind == Move) f("stacksTo", stacksTo);
  if (isOneOf({Fire, Poison, Blood, SuperCritResist, Corrosion, SuperPoison, Destroy})) f("points", points);
}

void Payload::fields(Fields& f) {
  f("share", share);
  f("fixed", fixed);
  f("everyCooldown", everyCooldown);
  f("sky", sky);
  f("skyFlight", skyFlight);
  // The names stand in the order of the enumerators.
  f("pierce", pierce, {"asShooter", "always", "never"});
  f("crits", crits, {"all", "noSuper", "none"});
  f("ownerless", ownerless);
  f("range", range);
  f("suffix", suffix);
  f("debuffs", debuffs);
  f("Atk", Atk);
  f("Crit", Crit);
}

// Components that the piece lacks are skipped. Numbers that the payload does not decide are handed
// back to Input from the component's own fields, so what was set on the piece survives arming.
void Payload::arm(Object& piece, const Shooter& shooter) const {
  const bool toSky = sky && shooter.toSky;
  // Bullet_Fly gets only this narrower flag, which needs a shooter that penetrates; Always reaches
  // the hit and the missile alone.
  const bool flightPierces = pierce != Never && sky && shooter.penetrate;
  const bool pierces = pierce == Always || flightPierces;
  // Buffs act on the base attack first, then the share is taken: attack 90, attackUp 10,
  // attackRateUp 0.5 and share 0.5 give 150, then 75.
  const int attack = toInt(float(shooter.strength(Atk > 0 ? Atk : shooter.attack)) * share);
  // The payload's range wins over the shooter's; if neither is set this stays empty and each
  // component keeps its own range.
  const std::optional<float> reach = range > 0 ? range : shooter.range;

  if (Hit_Obj* hit = piece.find<Hit_Obj>()) {
    const int crit = Crit > 0 ? Crit : shooter.crit;
    // NoSuperCrit still leaves ordinary crits, while NoCrit rules out both.
    const bool super = shooter.superCrit && crits == AllCrits;
    hit->Input(ownerless ? nullptr : shooter.user, shooter.side, nullptr, fixed, attack, crits == NoCrit ? 0 : crit,
               super, toSky, pierces, super ? shooter.superCritValue : 0);
    if (everyCooldown) hit->Fixed_TimerMax = shooter.cooldown;
    for (const ShotDebuff& debuff : debuffs) addDebuff(*hit, debuff, shooter, shooter.name + suffix);
  }
  if (Bullet_Fly* fly = piece.find<Bullet_Fly>())
    fly->Input(shooter.side, toSky, flightPierces, fly->Bullet_Hp, fly->Speed, reach.value_or(fly->Range),
               fly->Boom_ByHit);
  if (Bullet_Arrow* arrow = piece.find<Bullet_Arrow>())
    arrow->Input(shooter.user, shooter.name, toSky, reach.value_or(arrow->Range));
  if (Bullet_Track* track = piece.find<Bullet_Track>()) {
    // A missile that may not climb is kept low here, though its hit was given the plain toSky
    // above.
    track->Input(shooter.target, shooter.side, toSky && skyFlight, pierces, track->Bullet_Hp, track->speed_Start,
                 track->Speed, track->RotSpeed, track->Track_on, track->Rot_on, track->Rot_temp, track->Rot_CD,
                 track->Volley_on, track->Wait_Timer, shooter.life.value_or(track->Dead_timer));
    track->Dead_Range = reach.value_or(track->Dead_Range);
  }
  if (Bullet_Laser* beam = piece.find<Bullet_Laser>()) beam->Input(shooter.user, beam->BodySize, beam->Penetrate);
  // The chain is given the side of its foes, not that of the shooter, and takes the attack
  // directly.
  if (Bullet_ElectricCurrent* chain = piece.find<Bullet_ElectricCurrent>())
    chain->Input(oppositeSide(shooter.side), chain->NearValue, chain->TagObj_Max, attack, toSky);
}

Magazine& Magazine::copyFor(const Object& source, const Component& owner) {
  return ownTemplate(source, owner).get<Magazine>();
}

void Magazine::arm(const Shooter& shooter) const {
  for (const auto& [name, payload] : payloads) payload.arm(piece(name), shooter);
}

// The piece is looked up among the children, so one without a payload can be released too; it is
// simply never armed.
Object& Magazine::release(std::string_view name, const Object& muzzle, Object* parent) const {
  return instantiate(piece(name), muzzle.place(), muzzle.angle(), parent);
}

// Every payload needs a child of the same name, because arm looks its piece up by that name.
void Magazine::validate(Problems& problems) {
  for (const auto& [name, payload] : payloads) problems.require(object().child(name), "it has no piece " + name);
}

// One step is reach / 10, so a reach of 5 moves the place in steps of 0.5.
Vec2 scattered(Vec2 place, float reach) { return place + randomOffset(10) * (reach / 10); }
