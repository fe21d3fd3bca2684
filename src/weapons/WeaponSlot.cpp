#include "weapons/WeaponSlot.h"

#include "combat/aim/Find_TagObj.h"
#include "combat/fields/Bullet_AThood.h"
#include "combat/fields/Bullet_Reflex.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/hit/Hit_Obj.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/behaviours/Lifetimes.h"
#include "party/Game_Hunter.h"
#include "vehicles/Player.h"
#include "vehicles/Player_Replace.h"

void WeaponSlot::fields(Fields& f) {
  f("WeaponUse_obj", WeaponUse_obj);
  f("Hitdian", Hitdian);
  f("Shots", Shots);
  f("Recoil", Recoil);
  f("Fire_an", Fire_an);
  f("Fire_state", Fire_state);
  f("Fire_obj", Fire_obj);
  f("Paint_an", Paint_an);
  f("Paint_state", Paint_state);
}

void WeaponSlot::validate(Problems& problems) { problems.require(!Hitdian.empty(), "it needs a muzzle"); }

void WeaponSlot::created() {
  Object& stock = Shots->object();
  Shots = Magazine::copyFor(stock, *this);
  destroy(stock);
}

Player& WeaponSlot::tank() const { return User_Obj->get<Player>(); }

bool& WeaponSlot::requested() const { return tank().Fire_Weapon_on[PosID]; }

int& WeaponSlot::shells() const { return tank().Bullet_Weapon[PosID]; }

bool WeaponSlot::hasShells() const { return shells() >= 1 || tank().BulletMax_Weapon[PosID] == 0; }

bool WeaponSlot::isUsable() const { return tank().Naijiu_Weapon[PosID] >= 1 && hasShells(); }

void WeaponSlot::setUp() {
  Clear();
  Use_Range = float(plain().getInt(WeaponID + "_Range"));
  Use_DeadTimer = plain().getFloat(WeaponID + "_DeadTimer");

  Tank_Color_ID = Player::Tank_Color_ID;
  if (const char* name = Player_Replace::paintName(Tank_Color_ID)) Color_Name = name;
  for (const Ref<Animator>& piece : Paint_an) piece->play(Paint_state + Color_Name);
  WeaponUse_obj->eachBelow<Sprite>([&](Sprite& sprite) {
    if (!sprite.additive) tank().stats().Sprite_Set(sprite);
  });
}

void WeaponSlot::Clear() {
  if (User_Obj) requested() = false;
  clearPattern();
}

void WeaponSlot::GetRoleAttributes() {
  const Player& own = tank();
  const RoleAttributes& stats = own.stats();
  HitTag = stats.HitTag;
  Use_Lv = own.Lv_Weapon[PosID];
  Crit = own.Crit;
  Cd_change = clamp(1 - cooldownSkill() - stats.Buff_WeaponCD_Value, 0.1f, 10);
  Cd_Max = own.Fire_Weapon_cd[PosID] * Cd_change;
  Atk = toInt((stats.Buff_AtkRateUp_Value + 1) * float(own.Fire_Weapon_atkUse[PosID] + stats.Buff_AtkUp_Value));
  if (halved) Atk /= 2;
  AssistDebuff = Game_Hunter::Skill_AssistDebuffValue + 1;
}

void WeaponSlot::step() {
  watchTarget();
  chooseLayer();
  GetRoleAttributes();
  Use_OK = isUsable();
  tank().Fire_Weapon_can[PosID] = CanFire;
  pattern();
}

void WeaponSlot::watchTarget() {
  const Find_TagObj& finder = User_Obj->get<Find_TagObj>();
  Tag_IsInSky = false;
  Sniper_Distance = Find_TagObj::Nowhere;
  if (finder.Tag_obj) {
    Tag_obj = finder.Tag_obj;
    if (const RoleAttributes* stats = Tag_obj->find<RoleAttributes>()) Tag_BodySize = float(stats->BodySize);
    Tag_IsInSky = isAirborne(*Tag_obj);
    Sniper_Distance = distance(User_Obj->place(), Tag_obj->place());
  }
  if (Tag_obj) {
    InSee = distance(User_Obj->place(), Tag_obj->place()) <= Game::SeeValue;
    InSeeRot = isAhead(sightsFrom().place(), sightsFrom().angle(), Tag_obj->place());
  }

  Fire_Range_temp = (Game::Boss_on ? 2.f : 0.f) + (Game::Player_Sniper ? 2.f : 0.f);
  const float reach = range() + 2 * Tag_BodySize;
  InDistance =
      Use_Range <= 0 || (Tag_obj && (Sniper_Distance <= reach || (Game::IsFire && finder.ToTag_obj_distance <= reach)));
}

void WeaponSlot::chooseLayer() {
  if (!Tag_obj || !Tag_obj->find<RoleAttributes>()) Tag_IsInSky = tank().CpuSet_PriorityToSky != 0;
  const int skyColumn = tank().CanToSky[PosID];
  CanToSky = Tag_IsInSky && (skyColumn != 0 || isThrownUp(*User_Obj));
  halved = CanToSky && skyColumn != 1;
}

void WeaponSlot::lateFrame() {
  if (takesPaint() && Tank_Color_ID != Player::Tank_Color_ID) setUp();
  if (tank().Naijiu_Weapon[PosID] < 1 || (needsShells() && !hasShells())) requested() = false;
}

Shooter WeaponSlot::shooter() const {
  return {.user = User_Obj,
          .side = HitTag,
          .name = join(WeaponID, PosID),
          .attack = Atk,
          .crit = Crit,
          .toSky = CanToSky,
          .penetrate = CanToSky,
          .debuffLength = AssistDebuff,
          .level = Use_Lv,
          .cooldown = Cd_Max,
          .range = range(),
          .target = Tag_obj,
          .life = Use_DeadTimer};
}

void WeaponSlot::beginShot() {
  Player::Hitting = true;
  refreshShot();
}

void WeaponSlot::refreshShot() {
  User_Obj->get<Player_Replace>().GetState();
  GetRoleAttributes();
}

void WeaponSlot::recoil(float strength) const { tank().recoil(object().up(), strength); }

void WeaponSlot::wear(int points) const { tank().DamageOn(points, join("Weapon_", PosID)); }

Object& WeaponSlot::ignite(const char* piece, const Object& muzzle, float seconds) const {
  Object& beam = Shots->release(piece, muzzle);
  beam.get<DestroyTimer>().timer = seconds;
  // Its first step passes before its first hit; counted, it would leave room for one hit too many at the end.
  beam.get<Hit_Obj>().Fixed_Timer = -frameTime();
  return beam;
}

void WeaponSlot::Fire_Effect(const Object& muzzle) {
  if (Fire_an) Fire_an->restart(Fire_state);
  if (Fire_obj) instantiate(*Fire_obj, muzzle.place(), muzzle.angle());
}

bool WeaponSlot::isThrownUp(const Object& unit) {
  const Buff_EarthquakeUp* lift = unit.find<Buff_EarthquakeUp>();
  return lift && lift->timerMax > 0.1f && lift->timer > 0.5f * lift->timerMax && lift->timer < 1.5f * lift->timerMax;
}

bool WeaponSlot::isAirborne(const Object& unit) {
  const RoleAttributes* stats = unit.find<RoleAttributes>();
  return stats && (stats->IsInSky || isThrownUp(unit));
}

bool WeaponSlot::isAhead(Vec2 from, float angle, Vec2 point) {
  return isWithinAngle(direction(angle), point - from, 20);
}

std::optional<RayHit> WeaponSlot::firstInLine(const Object& muzzle, float length) const {
  const auto shieldsSomebodyInLine = [&](const auto* shield) {
    if (!shield || !shield->User_obj || shield->User_obj == User_Obj) return false;
    const RoleAttributes* owner = shield->User_obj->template find<RoleAttributes>();
    return owner && owner->IsInSky == CanToSky;
  };
  for (const RayHit& hit : castRayAll(muzzle.place(), muzzle.place() + muzzle.up() * length,
                                      {.startInside = true, .ignore = User_Obj.get()})) {
    const RoleAttributes* unit = hit.object->find<RoleAttributes>();
    if (unit && unit->Hp > 0 && unit->IsInSky == CanToSky && !unit->IsImmune_Hit && !unit->IsHide &&
        !unit->IsHideInWater)
      return hit;
    if (shieldsSomebodyInLine(hit.object->find<Bullet_AThood>())) return hit;
    if (shieldsSomebodyInLine(hit.object->find<Bullet_Reflex>())) return hit;
    if (!CanToSky && hit.object->tag() == Tag::Scene) return hit;
  }
  return std::nullopt;
}
