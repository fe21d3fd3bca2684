#include <algorithm>

#include "bosses/story/StoryBoss.h"
#include "combat/Effects.h"
#include "combat/fields/Bullet_ToTip.h"
#include "core/Game.h"
#include "core/view/MainCamera.h"
#include "core/view/ShakeCamera.h"
#include "units/Turret.h"

// The armour at the bottom of the sealed base stands there rusting until somebody shoots at it. Then it takes off,
// hovers round its place and slips aside from heavy shots. It strafes, dashes in to strike or to hold and burn its
// prey, and has two beams for whoever keeps away. Beaten, it drifts home in flames, and falls only there.
class Npc_Boss_DefensiveArmor : public StoryBoss {
 public:
  Turret turret;  // its upper body
  Ref<Object> figure, standing, flying;
  Ref<Bullet_ToTip> senses;
  Ref<Object> on_Effect_pos, on_Effect_obj, baoqi_obj;  // its start: where, a flash, and steam

  Skill barrage, grab, strike, beam, burn;
  Gun Skill_1_obj, Skill_2_obj, Skill_4_obj, Skill_5_obj;
  Attack Skill_3_obj;
  Ref<Object> Skill_4_obj_wait;      // gathers before the beam
  Ref<Object> grabMark, strikeMark;  // the way it is about to dash

  Ref<Object> baozha_obj;  // it burns
  Attack Dead_obj;         // its end hurts everybody

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 private:
  enum class Stage { Dormant, Stirring, Starting, Flying };

  static constexpr float kGrown = 0.9f;  // of its size: until then nothing can hurt it
  static constexpr float kTether = 15, kTooNear = 5;
  static constexpr float kTurnRate = 1000, kBeamTurnRate = 200;
  static constexpr float kDash = 20, kSidestep = 14, kDodgeSeconds = 0.3f;
  static constexpr float kArm = 1.5f, kStrikeReach = 2;
  static constexpr int kBurns = 3;
  static constexpr float kWarningSeconds = 1;

  void faceAtRandom() override {}
  void prepare() override;
  void introduce() override {}  // it is announced as it wakes
  void wasHit() override;
  void alive() override;
  bool isEngaged() const override { return stage == Stage::Flying && StoryBoss::isEngaged(); }
  void fight(Object& target) override;
  void rest() override;
  void standDown() override;
  void holdFire() override;
  void die() override;
  void whileDead() override;

  void grow();
  void sleep();
  void wake();
  void start();
  void takeOff();
  void stayNear();

  void hover();
  void showFlight(const char* state);
  void pullHome();
  void aimGuns();
  void dash();
  void dodge();
  void warn();

  bool beginsFiring(Skill& skill, bool wanted = true);
  void end(Skill& skill);
  Shooter burning() const;
  void workBarrage();
  void workGrab(Object& target);
  void seize(Object& target);
  void hold();
  void workStrike();
  void workBeam();
  void charge();
  void workBurn();

  Stage stage = Stage::Dormant;
  float on_timer = 0;
  float Start_Rot = 0;
  Vec2 Pos;  // where it last was within its tether

  bool Miss_on = false;
  float Miss_timer = 0;
  int Miss_LeftOrRight = 0;

  Ref<Object> Skill_2_TagObj;  // whom it holds
  Vec2 Skill_2_pos_1, Skill_2_pos_2;
  float Skill_2_rot_1 = 0, Skill_2_rot_2 = 0;
  int burns = 0;  // of the running skill
  Ref<Object> Skill_4_obj_wait_Tag;

  float baozha_timer = 0;
};
COMPONENT(Npc_Boss_DefensiveArmor);

void Npc_Boss_DefensiveArmor::fields(Fields& f) {
  StoryBoss::fields(f);
  f("turret", turret);
  f("figure", figure);
  f("standing", standing);
  f("flying", flying);
  f("senses", senses);
  f("on_Effect_pos", on_Effect_pos);
  f("on_Effect_obj", on_Effect_obj);
  f("baoqi_obj", baoqi_obj);
  f("barrage", barrage);
  f("grab", grab);
  f("strike", strike);
  f("beam", beam);
  f("burn", burn);
  f("Skill_1_obj", Skill_1_obj);
  f("Skill_2_obj", Skill_2_obj);
  f("Skill_3_obj", Skill_3_obj);
  f("Skill_4_obj", Skill_4_obj);
  f("Skill_4_obj_wait", Skill_4_obj_wait);
  f("Skill_5_obj", Skill_5_obj);
  f("grabMark", grabMark);
  f("strikeMark", strikeMark);
  f("baozha_obj", baozha_obj);
  f("Dead_obj", Dead_obj);
}

void Npc_Boss_DefensiveArmor::validate(Problems& problems) {
  StoryBoss::validate(problems);
  problems.require(turret.Paotai_rot && figure && standing && flying && senses, "a part of its body is not set");
  problems.require(on_Effect_pos && Skill_4_obj_wait && grabMark && strikeMark, "a part of its skills is not set");
  requireStates(problems, "Npc_an", Npc_an, {"Fly", "Miss", "Skill1", "Skill2", "Skill3", "Skill4_wait", "Skill4"});
}

// ---- waking ----

void Npc_Boss_DefensiveArmor::prepare() {
  stats().IsNeutral = true;
  Start_Rot = object().angle();
}

void Npc_Boss_DefensiveArmor::wasHit() {
  Boss::wasHit();
  stats().IsNeutral = false;
}

void Npc_Boss_DefensiveArmor::alive() {
  StoryBoss::alive();
  grow();
  if (stage == Stage::Flying) return stayNear();

  sleep();
  if (stage == Stage::Dormant && !stats().IsNeutral) wake();
  if (stage == Stage::Stirring) MainCamera::LookAtTagObj(object());
  if (stage == Stage::Dormant || !hasPassed(on_timer, 1)) return;
  stage == Stage::Stirring ? start() : takeOff();
}

// Its area lets it rise out of the floor.
void Npc_Boss_DefensiveArmor::grow() {
  const Vec2 size = object().scale();
  const bool isGrown = std::min(size.x, size.y) >= kGrown;
  if (isGrown) object().localScale(1);
  stats().IsImmune_Hit = !isGrown;
  stats().IsImmune_Hit_Tip = isGrown;
}

void Npc_Boss_DefensiveArmor::sleep() {
  object().pose(Start_v3, Start_Rot);
  play("Wait");
  senses->Tip_on = false;
}

void Npc_Boss_DefensiveArmor::wake() {
  stage = Stage::Stirring;
  MainCamera::MC_Set(0);
  StoryBoss::introduce();
  stats().IsInSky = true;
  stats().SetLayer(Layer::Sky);
}

void Npc_Boss_DefensiveArmor::start() {
  stage = Stage::Starting;
  spawnAt(on_Effect_obj, *on_Effect_pos);
  spawnAt(baoqi_obj, object());
  Game::BulletTime_on = true;
  ShakeCamera::quake();
}

void Npc_Boss_DefensiveArmor::takeOff() {
  stage = Stage::Flying;
  on = true;
  MainCamera::MC_Set(3);
  object().get<Body>().kind = Body::Kind::Dynamic;
  standing->activate(false);
  flying->activate(true);
  figure->localDepth(-4);
  for (const Ref<Sprite>& picture : stats().Sprite_all) picture->shadow = 0.8f;
}

void Npc_Boss_DefensiveArmor::stayNear() {
  if (distance(object().place(), Start_v3) < kTether)
    Pos = object().place();
  else
    object().place(Pos);

  if (stats().Canying_on) return showFlight("Miss");
  if (!Miss_on || !hasPassed(Miss_timer, kDodgeSeconds)) return;
  Miss_on = senses->Tip_on = false;
}

// ---- the fight ----

void Npc_Boss_DefensiveArmor::fight(Object& target) {
  aimGuns();
  if (!stats().Canying_on && !Firing) hover();
  pullHome();
  if (Firing && !barrage.on) senses->Tip_on = false;

  workBarrage();
  workGrab(target);
  workStrike();
  workBeam();
  workBurn();
  warn();
  dodge();

  if (!startles()) return;
  beam.timer += 100;
  stats().SuperArmor_value = 3;
}

// It turns at once, and its guns follow.
void Npc_Boss_DefensiveArmor::aimGuns() {
  const float aimed = turret.Paotai_rot->angle();
  Rot_z = headingTo(Tag_V3);
  object().angle(Rot_z);
  turret.Paotai_rot->angle(turnToward(aimed, Rot_z, (beam.on || burn.on ? kBeamTurnRate : kTurnRate) * frameTime()));
}

void Npc_Boss_DefensiveArmor::hover() {
  if (toTag_V3 <= kTooNear) reversal.Speed_RD = true;
  advance(Speed);
  showFlight(reversal.Speed_RD ? "Miss" : "Fly");
}

// It finishes its blow first.
void Npc_Boss_DefensiveArmor::showFlight(const char* state) {
  if (Npc_an->state() != "Skill3" || Npc_an->progress() >= 1) play(state);
}

void Npc_Boss_DefensiveArmor::pullHome() {
  object().move((Start_v3 - object().place()) * clamp(frameTime() * 0.5f, 0, 1));
}

void Npc_Boss_DefensiveArmor::dash() { dart(object().up() * kDash); }

void Npc_Boss_DefensiveArmor::dodge() {
  if (!senses->Tip_on || stats().Canying_on) return;
  Miss_on = true;
  barrage.timer += 2;
  shout("闪避");
  const float aside = Miss_LeftOrRight == 0 ? kSidestep : -kSidestep;
  Miss_LeftOrRight = 1 - Miss_LeftOrRight;
  dart(object().up() * float(randomInt(-3, 3)) + object().right() * aside);
}

void Npc_Boss_DefensiveArmor::warn() {
  const auto isDue = [&](const Skill& skill) { return !Firing && skill.timer >= skill.seconds - kWarningSeconds; };
  Skill_1_obj.warn(isDue(barrage));
  grabMark->activate(isDue(grab));
  strikeMark->activate(isDue(strike));
  Skill_5_obj.warn(burn.on && burns < kBurns && !Skill_5_obj.isBeaming());
}

// ---- its skills, one at a time ----

bool Npc_Boss_DefensiveArmor::beginsFiring(Skill& skill, bool wanted) {
  if (!begins(skill, wanted && !Firing)) return false;
  burns = 0;
  return Firing = true;
}

void Npc_Boss_DefensiveArmor::end(Skill& skill) {
  skill.on = Firing = false;
  skill.timer = 0;
}

Shooter Npc_Boss_DefensiveArmor::burning() const {
  Shooter own = shooter();
  own.superCrit = true;
  return own;
}

void Npc_Boss_DefensiveArmor::workBarrage() {
  beginsFiring(barrage);
  if (!barrage.on) return;
  play("Skill1");
  Skill_1_obj.rattle(shooter(), 1, -0.1f);
  if (barrage.ends() || senses->Tip_on) end(barrage);
}

void Npc_Boss_DefensiveArmor::workGrab(Object& target) {
  const RoleAttributes* prey = target.find<RoleAttributes>();
  if (beginsFiring(grab, prey && prey->BodySize > 1)) dash();
  if (!grab.on) return;
  if (!Skill_2_TagObj) seize(target);
  if (Skill_2_TagObj)
    hold();
  else if (hasPassed(grab.timer, 0.5f))
    end(grab);
}

void Npc_Boss_DefensiveArmor::seize(Object& target) {
  const RoleAttributes* prey = target.find<RoleAttributes>();
  if (!prey || prey->IsCaught || prey->IsImmuneCaught || prey->IsInSky || prey->IsInWater) return;
  const Vec2 place = object().place();
  const auto reached = castRayAll(place, place + object().up() * kArm, {.startInside = true, .ignore = &object()});
  if (std::ranges::none_of(reached, [&](const RayHit& hit) { return hit.object == &target; })) return;

  Skill_2_TagObj = target;
  Skill_2_pos_1 = place;
  Skill_2_rot_1 = object().angle();
  Skill_2_pos_2 = target.place();
  Skill_2_rot_2 = target.angle();
}

void Npc_Boss_DefensiveArmor::hold() {
  play("Skill2");
  RoleAttributes& held = Skill_2_TagObj->get<RoleAttributes>();
  object().pose(Skill_2_pos_1, Skill_2_rot_1);
  Skill_2_TagObj->pose(Skill_2_pos_2, Skill_2_rot_2);
  held.IsCaught = true;
  if (held.IsImmuneCaught) Skill_2_TagObj = nullptr;

  if (burns < kBurns) {
    if (Skill_2_obj.isBeaming() || !hasPassed(grab.timer, 0.3f)) return;
    ++burns;
    Skill_2_obj.fire(burning());
  } else if (hasPassed(grab.timer, 0.5f)) {
    Skill_2_TagObj = nullptr;
    end(grab);
  }
}

void Npc_Boss_DefensiveArmor::workStrike() {
  if (beginsFiring(strike)) dash();
  if (!strike.on) return;
  if (distance(object().place(), Tag_V3) <= kStrikeReach) {
    Npc_an->restart("Skill3");
    object().get<Body>().velocity = {};
    Skill_3_obj.release(shooter(), object());
    spawnAt(baoqi_obj, object());
    end(strike);
  } else if (strike.ends()) {
    end(strike);
  }
}

void Npc_Boss_DefensiveArmor::workBeam() {
  beginsFiring(beam);
  if (!beam.on) return;
  if (!Skill_4_obj.isBeaming()) return charge();
  play("Skill4");
  ShakeCamera::quake();
  if (!hasPassed(beam.timer, 3)) return;
  Skill_4_obj.cease();
  end(beam);
}

void Npc_Boss_DefensiveArmor::charge() {
  play("Skill4_wait");
  const Ref<Object> muzzle = Skill_4_obj.Hitdian.front();
  if (!Skill_4_obj_wait_Tag) {
    Skill_4_obj_wait_Tag = spawnAt(Skill_4_obj_wait, *muzzle);
    Skill_4_obj_wait_Tag->parent(muzzle.get());
  }
  if (!hasPassed(beam.timer, 1.5f)) return;
  destroy(Skill_4_obj_wait_Tag);
  Skill_4_obj.fire(burning());
  spawnAt(baoqi_obj, object());
}

void Npc_Boss_DefensiveArmor::workBurn() {
  beginsFiring(burn);
  if (!burn.on) return;
  if (burns >= kBurns) {
    if (hasPassed(burn.timer, 0.5f)) end(burn);
    return;
  }
  if (Skill_5_obj.isBeaming()) return play("Skill4");
  play("Skill4_wait");
  if (!hasPassed(burn.timer, 0.5f)) return;
  ++burns;
  Skill_5_obj.fire(burning());
  ShakeCamera::quake(12);
}

// ---- when it has lost its prey, or its life ----

void Npc_Boss_DefensiveArmor::rest() {
  if (stage != Stage::Flying) return;
  play("Fly");
  pullHome();
}

void Npc_Boss_DefensiveArmor::standDown() {
  Skill_2_TagObj = nullptr;
  for (Skill* skill : {&barrage, &grab, &strike, &beam, &burn})
    if (skill->on) end(*skill);
}

void Npc_Boss_DefensiveArmor::holdFire() {
  for (Gun* gun : {&Skill_1_obj, &Skill_2_obj, &Skill_4_obj, &Skill_5_obj}) gun->cease();
  destroy(Skill_4_obj_wait_Tag);
  grabMark->activate(false);
  strikeMark->activate(false);
}

void Npc_Boss_DefensiveArmor::die() {
  Dead = true;
  standDown();
  holdFire();
  object().get<Body>().velocity = {};
}

void Npc_Boss_DefensiveArmor::whileDead() {
  const Vec2 way = Start_v3 - object().place();
  if (length(way) <= 1) {
    StoryBoss::die();
    Shooter own = shooter();
    own.side = Side::All;
    Dead_obj.release(own, object());
    return;
  }
  MainCamera::LookAtTagObj(object());
  ShakeCamera::quake(12);
  play("Miss");
  pullHome();
  if (hasPassed(baozha_timer, 0.5f)) {
    baozha_timer = float(randomInt(0, 2)) / 10;
    spawnAt(baozha_obj, object());
  }
  if (!Tag_obj) return;
  object().angle(headingTo(Tag_obj->place()));
  turret.Paotai_rot->angle(object().angle());
}
