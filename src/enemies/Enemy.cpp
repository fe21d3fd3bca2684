#include "enemies/Enemy.h"

#include "combat/Bullet_Fly.h"
#include "combat/Find_TagObj.h"
#include "combat/Hit_Obj.h"
#include "core/Game.h"
#include "core/ShakeCamera.h"
#include "engine/sound.h"
#include "items/Game_Items.h"

namespace {

constexpr float kFinderView = 40;
constexpr float kLatchSeconds = 3;

template <class T>
T& findOrAdd(Object& unit) {
  T* found = unit.find<T>();
  return found ? *found : unit.add<T>();
}

// Each solid thing counts once, however many triggers it carries.
bool feelsSolid(const Contact& contact) { return contact.own.trigger() && !contact.other.trigger(); }

}  // namespace

void Enemy::Drop::fields(Fields& f) {
  f.required("item", item);
  f("count", count);
  f("rate", rate);
  f("bySize", bySize);
}

void Enemy::Shot::fields(Fields& f) {
  f("Bullet", Bullet);
  f("Atk", Atk);
  f("Crit", Crit);
  f("Bullet_Hp", Bullet_Hp);
  f("Speed", Speed);
  f("Range", Range);
}

void Enemy::fields(Fields& f) {
  f("Kill", Kill);
  f("Exp", Exp);
  f("Gold", Gold);
  f("drops", drops);
  f("See_Num", See_Num);
  f("leash", leash, {"none", "common", "boss"});
  f("leashExtra", leashExtra);
  f("Speed_temp", Speed_temp);
  f("turnRate", turnRate);
  f("aggression", aggression);
  f("stagger", stagger);
  f("inactionFirst", inactionFirst);
  f("heedsKeepFight", heedsKeepFight);
  f("alwaysPays", alwaysPays);
  f("deathShakes", deathShakes);
  f("deathTag", deathTag);
  f("huntCry", huntCry);
  f("deathCry", deathCry);
  f("huntMark", huntMark);
  f("Effect_dead", Effect_dead);
  f("Npc_an", Npc_an);
}

void Enemy::validate(Problems& problems) {
  const RoleAttributes* own = object().find<RoleAttributes>();
  problems.require(own && own->Hp_max > 0, "an enemy needs RoleAttributes with Hp_max");
  problems.require(!Kill.empty(), "Kill is not set");
  for (const std::string& clip : {huntCry, deathCry})
    problems.require(clip.empty() || sound::exists(clip), "there is no clip " + clip);
  requireStates(problems, Npc_an, {"Wait", "Run", "Dead"});
}

void Enemy::requireStates(Problems& problems, const Ref<Animator>& animator,
                          std::initializer_list<const char*> states) {
  for (const char* state : states)
    problems.require(animator && animator->has(state), join("an animator lacks the state ", state));
}

void Enemy::started() {
  stats_ = findOrAdd<RoleAttributes>(object());
  finder_ = findOrAdd<Find_TagObj>(object());
  Start_v3 = object().place();
  faceAtRandom();
  prepare();

  RoleAttributes& own = stats();
  own.Input(UnitKind::Npc, own.Name, own.IconName, own.Hp_max, own.IsInvincible, own.IsBoss, own.IsMechanics,
            own.IsInSky, own.BodySize, own.Def_value, own.Miss_value, own.BeHit_Down_value, own.Debuff_resist_value,
            own.Immune_Debuff_Def, own.Immune_Debuff_Engine, own.Immune_Debuff_Move, own.Immune_Debuff_Auto,
            own.Immune_Debuff_Dizzy, own.Immune_Debuff_Corrosion, own.Immune_Debuff_Poison, own.Immune_Debuff_Blood,
            own.Immune_Debuff_Ice, own.Immune_Debuff_Emp);
  finder_->Input(Side::Apc, kFinderView);
}

void Enemy::faceAtRandom() {
  HalfAngle facing = HalfAngle::of(object().angle());
  facing.z = float(randomInt(-100, 100)) / 100;
  object().angle(facing.angle());
}

void Enemy::lateFrame() {
  if (Game::ActionStop) {
    if (Npc_an->state() == "Run") play("Wait");  // or it would run on the spot
    return;
  }
  if (Dead) return;

  GetRoleAttributes();
  if (hasPassed(timer, 1)) {
    lookRound();
    everySecond();
  }
  refreshSpeed();
  expire(BeHit_InOut, BeHit_InOut_timer, aggression);
  expire(Seeing_on, Seeing_timer, kLatchSeconds);
  expire(BeHitting, BeHitting_timer, stagger);
  alive();
  if (stats().Hp < 1) die();
}

void Enemy::GetRoleAttributes() {
  RoleAttributes& own = stats();
  MoveSpeed_rate = own.MoveSpeed_rate;
  AtkUp = own.Buff_AtkUp_Value;
  AtkRateUp = own.Buff_AtkRateUp_Value;
  HitTag = own.HitTag;
  if (own.BeHit_On && !(inactionFirst && own.State_Inaction)) {
    own.BeHit_On = false;
    wasHit();
    BeHit_InOut = true;
    BeHitting = stagger > 0;
  }
  if (heedsKeepFight && own.IsKeepFight) BeHit_InOut = true;
  if (own.State_Inaction) showHelpless();
}

void Enemy::showHelpless() { play("Dead"); }

void Enemy::lookRound() {
  toPlayer_V3 = distance(Game::Player_Pos, object().place());
  toStart_V3 = distance(Start_v3, object().place());
  if (leash == Leash::None)
    toStart_V3_max = INFINITY;
  else
    toStart_V3_max = float(leash == Leash::Boss ? Game::Boss_toStartMax : Game::Npc_toStartMax) + leashExtra;

  if (Seeing_on) return;
  if ((toPlayer_V3 <= float(See_Num) || BeHit_InOut) && toStart_V3 < toStart_V3_max) {
    Seeing = Seeing_on = true;
  } else if (!BeHit_InOut && (losesSight() || Game::Dead)) {
    Seeing = false;
    Seeing_on = true;
  }
}

bool Enemy::losesSight() const { return toPlayer_V3 > float(See_Num) || toStart_V3 > toStart_V3_max; }

bool Enemy::isEngaged() const { return Seeing && Tag_obj && !Game::Dead; }

void Enemy::step() {
  if (Game::ActionStop || Dead || stats().State_Inaction) return;
  Tag_obj = finder_->Tag_obj;
  toTag_V3 = finder_->ToTag_obj_distance;
  if (!isEngaged()) {
    if (!Seeing) hunting = false;
    return rest();
  }
  if (!hunting) takeUpHunt();
  Tag_V3 = Tag_obj->place();
  chase(*Tag_obj);
}

void Enemy::takeUpHunt() {
  hunting = true;
  if (huntMark) showOverhead(*huntMark);
  if (!huntCry.empty()) sound::playAt(huntCry, object().place());
}

void Enemy::contactBegin(const Contact& contact) {
  if (!Dead && feelsSolid(contact)) bumped(contact.object);
}

void Enemy::contactStay(const Contact& contact) {
  if (!Dead && !Game::ActionStop && feelsSolid(contact)) touching(contact.object);
}

void Enemy::contactEnd(const Contact& contact) {
  if (!Dead && feelsSolid(contact)) parted(contact.object);
}

void Enemy::die() {
  Dead = true;
  object().tag(deathTag);
  play("Dead");
  if (Effect_dead) instantiate(*Effect_dead, object().place(), Effect_dead->angle());
  if (!deathCry.empty()) sound::playAt(deathCry, object().place());
  if (deathShakes) ShakeCamera::SetZhendong(false, 6, 1);
  if (alwaysPays || stats().Reward_on) pay();
  destroy(object(), float(Game::Npc_DestroyTimer));
}

void Enemy::pay() {
  Game::SaveNpcDead(Kill, stats().IsBoss);
  Game::Reward(Exp, Gold, object().place());
  for (const Drop& drop : drops) Game_Items::NpcItemsList(drop.item, drop.count, drop.rate);
}

void Enemy::play(const std::string& state) { Npc_an->play(state); }

void Enemy::turn(float rate) { object().angle(turnToward(object().angle(), Rot_z, rate * frameTime())); }

void Enemy::advance(float speed) { walk(object(), object().up() * (speed * frameTime())); }

int Enemy::strafeAngle() const { return toTag_V3 <= float(See_Num / 3) ? 90 : toTag_V3 <= float(See_Num / 2) ? 60 : 0; }

void Enemy::leap(Vec2 velocity) {
  object().get<Body>().velocity = velocity;
  stats().Canying_on = true;
}

bool Enemy::pointsAtTarget(const Object& part, float degrees) const {
  return isWithinAngle(part.up(), Tag_obj->place() - object().place(), degrees);
}

void Enemy::aim(Object& turret, float rate) {
  if (stats().Debuff_Auto_on) return;
  const float Paotai_rot_z = heading(object().place(), Tag_V3, turret.angle());
  turret.angle(turnToward(turret.angle(), Paotai_rot_z, rate * frameTime()));
}

Hit_Obj& Enemy::arm(Object& carrier, int base, int crit, bool isFixed) {
  Hit_Obj& hit = carrier.get<Hit_Obj>();
  const int attack = toInt((AtkRateUp + 1) * float(AtkUp + base));
  hit.Input(object(), HitTag, nullptr, isFixed, attack, crit, false, false, false, 0);
  return hit;
}

// All units of a kind share the template: it is armed and copied in one go.
void Enemy::shoot(const Shot& shot, const Object& muzzle, Animator& gun) {
  arm(*shot.Bullet, shot.Atk, shot.Crit);
  shot.Bullet->get<Bullet_Fly>().Input(HitTag, false, false, shot.Bullet_Hp, shot.Speed, shot.Range, true);
  instantiate(*shot.Bullet, muzzle.place(), muzzle.angle());
  gun.play("fire");
}

void Enemy::showOverhead(const Object& marker) { instantiate(marker, object().place()).parent(&object()); }

void Enemy::expire(bool& flag, float& clock, float limit) {
  if (flag && hasPassed(clock, limit)) flag = false;
}
