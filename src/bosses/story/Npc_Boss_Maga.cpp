#include <algorithm>
#include <optional>

#include "bosses/story/ShipHunter.h"
#include "combat/Effects.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/shots/Bullet_AddForce.h"
#include "core/Game.h"
#include "core/view/MainCamera.h"

// Maga, who leads the people of the sand ship and was once the youngest of the Dawn mercenaries. She stands still to
// empty her rifle, and a red line shows where a heavy shot will go. Whoever comes near gets grenades while she hops
// back, whoever shows her his back gets her fists in it, and now and then she comes tumbling in herself.
class Npc_Boss_Maga : public ShipHunter {
 public:
  struct HeavyShot {
    Skill aiming;
    Gun gun;
    Attack blast;  // out of its muzzle
    void fields(Fields& f) {
      f("aiming", aiming);
      f("gun", gun);
      f("blast", blast);
    }
  };

  std::vector<HeavyShot> heavyShots;
  Skill jumpBack;
  Attack grenade;
  std::vector<Ref<Object>> throwPoints;
  Skill ambush;  // the time in which nobody should turn his back on her
  Attack strike;
  Ref<Object> Skill_5_Effect_obj;  // template: the streak that she leaves
  Ref<Object> glint;               // while she is ready for it
  Skill charge;
  Gun pointBlank;
  Attack pointBlankBlast;
  Ref<Object> fist;

  void fields(Fields& f) override {
    ShipHunter::fields(f);
    f("heavyShots", heavyShots);
    f("jumpBack", jumpBack);
    f("grenade", grenade);
    f("throwPoints", throwPoints);
    f("ambush", ambush);
    f("strike", strike);
    f("Skill_5_Effect_obj", Skill_5_Effect_obj);
    f("glint", glint);
    f("charge", charge);
    f("pointBlank", pointBlank);
    f("pointBlankBlast", pointBlankBlast);
    f("fist", fist);
  }

  void validate(Problems& problems) override {
    ShipHunter::validate(problems);
    problems.require(!heavyShots.empty() && !throwPoints.empty(), "she needs heavyShots and throwPoints");
    problems.require(Skill_5_Effect_obj && glint && fist, "Skill_5_Effect_obj, glint or fist is not set");
    requireStates(problems, "Npc_an", Npc_an, {"Hit2", "JumpBack"});
  }

 private:
  static constexpr float kHoldSeconds = 2, kAimRate = 500, kFarthestThrow = 10;
  static constexpr float kForced = 100;  // s by which one attack brings the next closer

  // ---- how she moves ----

  void alive() override {
    ShipHunter::alive();
    expire(Wait_on, Wait_timer, kHoldSeconds);
  }

  void act() override {
    if (!Wait_on) ShipHunter::act();
  }

  bool dodges() const override {
    const auto isAiming = [](const HeavyShot& shot) { return shot.aiming.on; };
    return ShipHunter::dodges() && !Firing && !ambush.on && !charge.on && std::ranges::none_of(heavyShots, isAiming);
  }
  Vec2 dodgeAxis() const override { return object().right(); }

  void steer() override {
    ShipHunter::steer();
    if (charge.on) Rot_z = headingTo(Tag_V3);
  }
  bool walks() const override { return ShipHunter::walks() && !burst.on; }

  void standDown() override { Skill_Close(); }

  void Skill_Close() {
    for (Skill* skill : {&burst, &jumpBack, &ambush, &charge}) close(*skill);
    for (HeavyShot& shot : heavyShots) close(shot.aiming);
  }
  static void close(Skill& skill, int headStart = 0) {
    skill.on = false;
    skill.timer = float(randomInt(0, headStart));
  }

  void holdFire() override {
    ShipHunter::holdFire();
    for (HeavyShot& shot : heavyShots) shot.gun.cease();
    glint->activate(false);
  }

  // ---- what she does ----

  void useSkills() override {
    fireBurst(Roll_on || Firing);
    for (HeavyShot& shot : heavyShots) shootHeavily(shot);
    hopBack();
    watchForBacks();
    tumbleIn();
  }

  void shootHeavily(HeavyShot& shot) {
    if (recharges(shot.aiming, false, !Firing && !Roll_on)) return;
    shot.gun.warn(true);
    beginFiring();
    play("Aim");
    turret.turn(*this, headingTo(Tag_V3), kAimRate);
    if (!hasPassed(shot.aiming.timer, shot.aiming.lasts)) return;
    close(shot.aiming, shot.aiming.headStart);
    shot.gun.warn(false);
    fireWithBlast(shot.gun, shot.blast);
    Npc_an->restart("Hit");
  }

  void fireWithBlast(Gun& heavy, Attack& blast) {
    heavy.fire(shooter());
    blast.release(shooter(), *heavy.Hitdian.front());
  }

  void hopBack() {
    if (recharges(jumpBack, Roll_on || Firing, !Firing)) return;
    if (toTag_V3 > jumpBack.reach || !bearsOn(jumpBack.cone)) return;
    close(jumpBack, jumpBack.headStart);
    raiseDust();
    Npc_an->restart("JumpBack");
    beginFiring();
    throwGrenades();
    recoil();
    stats().SuperArmor_value = 5;
    if (!object().find<Buff_EarthquakeUp>())
      object().add<Buff_EarthquakeUp>().Input({.peak = 1.2f, .rise = 0.5f, .keepsHeading = true});
  }

  void throwGrenades() {
    Object& bomb = grenade.arm(shooter());
    bomb.get<Bullet_AddForce>().Speed = clamp(toTag_V3, 0.1f, kFarthestThrow);
    const auto fling = [&](const Object& hand, float aside) { instantiate(bomb, hand.place(), hand.angle() + aside); };

    if (!oneIn(3)) return fling(*throwPoints.front(), 0);
    if (!oneIn(3)) {
      for (const float aside : {-14.f, 0.f, 14.f}) fling(*throwPoints.front(), aside);
      return;
    }
    shout("嘿！");
    for (const Ref<Object>& hand : throwPoints) fling(*hand, 0);
  }

  void watchForBacks() {
    const bool isRecharging = recharges(ambush, Firing, !Firing);
    glint->activate(ambush.on && !Firing);
    if (isRecharging) return;
    const bool isNear = toTag_V3 >= ambush.from && toTag_V3 <= ambush.reach;
    if (isNear && ambush.timer >= kPoise && showsItsBack(*Tag_obj))
      if (const std::optional<Vec2> point = lungeTo(*Tag_obj)) return strikeAt(*point);
    if (hasPassed(ambush.timer, ambush.lasts)) ambush.on = false;
  }

  bool showsItsBack(const Object& target) const {
    const RoleAttributes* victim = statsOf(target);
    const Object& front = victim && victim->an_Rot_obj ? *victim->an_Rot_obj : target;
    return isWithinAngle(front.up(), target.place() - object().place(), 20);
  }

  // Where she would reach it, unless somebody or something is in between.
  std::optional<Vec2> lungeTo(const Object& target) const {
    const Vec2 from = object().place(), way = normalized(target.place() - from) * 10;
    for (const RayHit& hit : castRayAll(from, from + way, {.ignore = &object()})) {
      if (hit.object == &target) return hit.point;
      if (statsOf(*hit.object) || isSceneTag(hit.object->tag())) break;
    }
    return std::nullopt;
  }

  void strikeAt(Vec2 point) {
    close(ambush);
    glint->activate(false);
    beginFiring();
    raiseDust();
    stats().Canying_on = true;
    stats().SuperArmor_value = 5;
    turret.Paotai_rot->angle(headingTo(Tag_V3));
    Npc_an->restart("Hit2");
    object().place(point);
    instantiate(*Skill_5_Effect_obj, fist->place(), fist->angle());
    strike.release(shooter(), *fist);
    raiseDust();
    if (Tag_obj == Game::Player_obj && MainCamera::Tag_v3 == Game::Null_V3 && oneIn(3)) {
      Game::BulletTime_on = true;
      Game::BulletTime = 0.01f;
    }
    if (!oneIn(3)) return;
    shout("不要背对着黎明佣兵团哦");
    if (Skill& next = heavyShots.front().aiming; !next.on) next.timer += kForced;
  }

  void tumbleIn() {
    if (recharges(charge, false, !Firing)) return;
    beginFiring();
    object().angle(Rot_z);
    advance(2 * Speed);
    if (!Roll_on) play("Run");
    if (toTag_V3 <= charge.reach) return fireFromTheHip();
    if (hasPassed(Skill_6_Roll_cd, 0.5f)) {
      raiseDust();
      roll(object().right() * 4, isRollingToRight);
      isRollingToRight = !isRollingToRight;
    }
    if (!hasPassed(charge.timer, charge.lasts)) return;
    if (oneIn(5)) shout("头有点晕……");
    close(charge, charge.headStart);
  }

  void fireFromTheHip() {
    close(charge, charge.headStart);
    turret.Paotai_rot->angle(headingTo(Tag_V3));
    Npc_an->restart("JumpBack");
    fireWithBlast(pointBlank, pointBlankBlast);
    recoil();
    if (oneIn(4) && !jumpBack.on) jumpBack.timer += kForced;
  }

  void recoil() { dart(turret.Paotai_rot->up() * -5); }
  void raiseDust() const { spawnPrefab("baozha3D_FeiChen_M", object().place()); }

  static constexpr float kPoise = 0.1f;  // s before she strikes

  bool Wait_on = true;  // she lets him come
  float Wait_timer = 0;
  float Skill_6_Roll_cd = 0;
  bool isRollingToRight = false;
};
COMPONENT(Npc_Boss_Maga);
