// The machine that sleeps in the great desert until the tower of Palenque calls.
#include <algorithm>
#include <array>
#include <utility>

#include "bosses/story/StoryBoss.h"
#include "combat/Effects.h"
#include "combat/fields/Bullet_AThood.h"
#include "combat/fields/Bullet_Reflex.h"
#include "combat/shots/Bullet_Track.h"
#include "core/Game.h"
#include "core/randomOffset.h"
#include "core/view/MainCamera.h"
#include "core/view/ShakeCamera.h"
#include "dialogue/FeederTask_all.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/Npc_all.h"
#include "hud/UI_All.h"
#include "party/Game_Team.h"
#include "units/DefenceWall.h"
#include "units/GiantLeg.h"

namespace {

constexpr int kQuest = 46;
constexpr int kFirstRecord = 6, kSecondRecord = 8, kRecorderBroken = 9;  // its stages

constexpr const char* kRecorder = "Items_SancheilRecorder";
constexpr const char* kProgress = "Items_SancheilRecorder_value";

int questStage() { return plain().getInt(FeederTask_all::sideKey(kQuest)); }

// A turret in a tower of them: the higher it sits, the further it leans away from the middle of the view, also while
// the world is paused.
class LeaningTier : public Component {
 public:
  int tier = 1;

  void fields(Fields& f) override { f("tier", tier); }

  void lateFrame() override {
    const Vec2 foot = object().parent()->place(), aside = foot - MainCamera::MainCamera_Pos;
    object().place(foot + Vec2{lean(aside.x), lean(aside.y)});
  }

 private:
  float lean(float aside) const {
    const float most = 0.1f * float(tier);
    return clamp(0.2f * most * aside, -most, most);
  }
};
COMPONENT(LeaningTier);

// A hill with a gun barrel in it. Once the tower sends, whoever comes near wakes it: for five seconds the ground shakes
// and the sand runs off, and then it gets up.
class Npc_Boss_WarColossus_Wait : public Component {
 public:
  Ref<Animator> Npc_an;   // with the state Wake
  Ref<Object> Effect_on;  // shown while it wakes

  bool on = false;

  void fields(Fields& f) override {
    f("Npc_an", Npc_an);
    f("Effect_on", Effect_on);
  }

  void validate(Problems& problems) override {
    requireStates(problems, "Npc_an", Npc_an, {"Wake"});
    problems.require(bool(Effect_on), "it needs Effect_on");
  }

  // While the hunter is to record it a second time, it is nowhere but in the great desert.
  void started() override {
    HalfAngle facing = HalfAngle::of(object().angle());
    facing.z = float(randomInt(-100, 100)) / 100;
    object().angle(facing.angle());
    if (questStage() == kSecondRecord && Game::TagScene_ID != "Scene_CarlaDesert4") destroy(object());
  }

  void lateFrame() override {
    if (Game::ActionStop) return;
    if (on) return wake();
    if (!hasPassed(timer, 1) || plain().getInt("SpaceObservationTower_on") != 1) return;
    if (distance(Game::Player_Pos, object().place()) > kHears) return;
    on = true;
    Effect_on->activate(true);
    Npc_an->play("Wake");
    MainCamera::LookAtTagObj(object());
  }

 private:
  static constexpr float kHears = 20, kWakes = 5;

  void wake() {
    ShakeCamera::tremble(30);
    if (!hasPassed(timer, kWakes)) return;
    instantiate(*Npc_all::Npc_Boss_WarColossus, object().place(), object().angle());
    destroy(object());
  }

  float timer = 1;
};
COMPONENT(Npc_Boss_WarColossus_Wait);

// Five turrets on top of each other, each quicker than the one below. It circles its prey behind a ring of shields, in
// the fire of four light guns. Its silos let missiles out by turns, its fan of pipes numbs whatever it has come round
// to, and three seconds after the red line the heavy gun speaks: straight ahead, or over what is near or behind cover.
class Npc_Boss_WarColossus : public StoryBoss {
 public:
  DefenceWall wall;
  std::vector<Ref<Object>> Paotai_obj;  // the turrets, the lowest first
  std::vector<Ref<GiantLeg>> Legs;      // front left, front right, hind left, hind right
  Ref<Object> tread;
  Ref<Object> Effect_dead2;

  Skill Skill_1, Skill_2;         // the waits of the silos and of the pipes
  Gun Skill_1_obj, Skill_2_obj;   // and their shots
  Gun Skill_3_obj, Skill_4_obj2;  // the light guns
  Skill Skill_4;                  // the heavy gun
  Attack Skill_4_obj1_noThrow, Skill_4_obj1_Throw;
  Ref<Object> Hitdian_Skill_4_1;      // its muzzle,
  Ref<Object> Skill_4_LineTag;        // the end of its red line,
  Ref<Object> Skill_4_TagObj_TagPos;  // where it would throw a shell,
  Ref<Object> Skill_4_ThrowObjTip;    // the mark of one that is on its way,
  Ref<Object> Skill_4_WaitEffect;     // and the glow of its charge

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 private:
  static constexpr int kVolleys = 5;
  static constexpr float kAimSeconds = 3, kWarningSeconds = 2, kHeavyReach = 40, kThrowsWithin = 5;
  static constexpr float kSwingSeconds = 0.6f, kLongestLag = 0.7f;
  static constexpr float kRecordsWithin = 20, kAlliesWithin = 10;
  static constexpr float kBurstSeconds = 3;

  void faceAtRandom() override {}  // it gets up as it lay
  void prepare() override;
  void everySecond() override;
  void alive() override;
  void rest() override;
  void fight(Object& target) override;
  void always() override;
  void holdFire() override;
  void die() override;
  void whileDead() override;

  void walk();
  void turnTower(float heading, int quicker);
  void stride();

  void launchMissiles();
  void numb();
  void workHeavyGun();
  void aimHeavyGun();
  void throwShell();
  void fireShell();

  void record();
  void callAllies();
  void breakRecorder() const;

  std::size_t missilesFired = 0;
  int volleysFired = 0;
  bool Skill_4_IsThrow = false;

  Gait gait;
  int stepping = 0;  // which two legs swing next, crosswise
  float swung = 0;   // the share of that

  static inline Ref<Object> NowScene_obj;  // the visit on which the allies have come
  bool Apc_on = false;                     // they came to this fight
  Ref<Object> Apc_MeskoTank_obj, Apc_ElonTank_obj;

  float Dead_timer1 = 0, Dead_timer2 = 0;
};
COMPONENT(Npc_Boss_WarColossus);

void Npc_Boss_WarColossus::fields(Fields& f) {
  StoryBoss::fields(f);
  f("wall", wall);
  f("Paotai_obj", Paotai_obj);
  f("Legs", Legs);
  f("tread", tread);
  f("Effect_dead2", Effect_dead2);
  f("Skill_1", Skill_1);
  f("Skill_1_obj", Skill_1_obj);
  f("Skill_2", Skill_2);
  f("Skill_2_obj", Skill_2_obj);
  f("Skill_3_obj", Skill_3_obj);
  f("Skill_4", Skill_4);
  f("Skill_4_obj1_noThrow", Skill_4_obj1_noThrow);
  f("Skill_4_obj1_Throw", Skill_4_obj1_Throw);
  f("Skill_4_obj2", Skill_4_obj2);
  f("Hitdian_Skill_4_1", Hitdian_Skill_4_1);
  f("Skill_4_LineTag", Skill_4_LineTag);
  f("Skill_4_TagObj_TagPos", Skill_4_TagObj_TagPos);
  f("Skill_4_ThrowObjTip", Skill_4_ThrowObjTip);
  f("Skill_4_WaitEffect", Skill_4_WaitEffect);
}

void Npc_Boss_WarColossus::validate(Problems& problems) {
  StoryBoss::validate(problems);
  problems.require(Paotai_obj.size() >= 4 && Legs.size() == 4, "it needs four turrets and four legs");
  problems.require(wander && tread && Effect_dead2, "it needs a way to wander, a tread and Effect_dead2");
  problems.require(
      Hitdian_Skill_4_1 && Skill_4_LineTag && Skill_4_TagObj_TagPos && Skill_4_ThrowObjTip && Skill_4_WaitEffect,
      "the heavy gun lacks its muzzle or a warning");
}

void Npc_Boss_WarColossus::prepare() {
  gait.begin(object());
  for (Skill* skill : {&Skill_1, &Skill_2, &Skill_4}) skill->timer = float(randomInt(0, 5));
}

// ---- every frame ----

void Npc_Boss_WarColossus::everySecond() {
  StoryBoss::everySecond();
  record();
}

void Npc_Boss_WarColossus::alive() {
  StoryBoss::alive();
  wall.keepUp(object());
}

void Npc_Boss_WarColossus::die() {
  StoryBoss::die();
  if (questStage() == kSecondRecord && Apc_on && Game::Player_obj) breakRecorder();
}

void Npc_Boss_WarColossus::whileDead() {
  if (Dead_timer2 >= kBurstSeconds) return;
  Dead_timer2 += frameTime();
  if (!hasPassed(Dead_timer1, 0.5f)) return;
  Dead_timer1 = float(randomInt(0, 4)) / 10;
  instantiate(*Effect_dead2, object().place() + randomOffset(30, 0.1f));
}

// ---- moving ----

void Npc_Boss_WarColossus::rest() {
  wander->pass(object().place());
  if (distance(object().place(), wander->run_on_tag) <= wander->arrival) return wander->giveUp();
  Rot_z = headingTo(wander->run_on_tag) + swerve();
  walk();
  turnTower(object().angle(), 10);
}

// The tower keeps its bearing while the body turns below it.
void Npc_Boss_WarColossus::walk() {
  if (Firing) return;
  const bool isStalled = stats().Debuff_Engine_on;
  const float before = object().angle();
  turn(isStalled ? 5 : turnRate);
  for (const Ref<Object>& turret : Paotai_obj) turret->angle(turret->angle() - (object().angle() - before));
  advance(isStalled ? Speed / 10 : Speed);
}

// Each turret is quicker than the one below it by so many degrees a second.
void Npc_Boss_WarColossus::turnTower(float heading, int quicker) {
  if (Firing) return;
  for (int tier = 0; const Ref<Object>& turret : Paotai_obj) {
    const int rate = stats().Debuff_Auto_on ? tier * 2 + 2 : tier * quicker + 5;
    turret->angle(turnToward(turret->angle(), heading, float(rate) * frameTime()));
    ++tier;
  }
}

void Npc_Boss_WarColossus::always() {
  gait.measure(object());
  stride();
  for (const Ref<GiantLeg>& leg : Legs) leg->hold();
}

// Two legs step at a time, crosswise, whenever the body has left them behind.
void Npc_Boss_WarColossus::stride() {
  const std::array pair{Legs[stepping].get(), Legs[3 - stepping].get()};
  const auto lags = [](const GiantLeg* leg) { return distance(leg->place(), leg->home()) > kLongestLag; };
  if (swung == 0 && std::ranges::none_of(pair, lags)) {
    stepping = 1 - stepping;
    return;
  }
  swung = std::min(swung + frameTime() / kSwingSeconds, 1.f);
  for (GiantLeg* leg : pair) leg->swing(swung, gait.ahead(object(), leg->home(), kSwingSeconds / 2));
  if (swung < 1) return;
  for (GiantLeg* leg : pair) {
    leg->setDown();
    instantiate(*tread, leg->place());
  }
  swung = 0;
  stepping = 1 - stepping;
}

// ---- fighting ----

void Npc_Boss_WarColossus::fight(Object&) {
  const float toTarget = headingTo(Tag_V3);
  const float berth = toTag_V3 > float(See_Num / 2) ? 0.f : toTag_V3 > float(See_Num / 3) ? 60.f : 100.f;
  Rot_z = toTarget + (reversal.Speed_RD ? swerve() : aside(berth));
  walk();
  turnTower(toTarget, 5);

  launchMissiles();
  numb();
  work(Skill_3_obj);
  workHeavyGun();
  work(Skill_4_obj2);
}

// One from each silo, and sometimes another round.
void Npc_Boss_WarColossus::launchMissiles() {
  if (begins(Skill_1)) missilesFired = 0;
  Skill_1_obj.warn(Skill_1.on || Skill_1.timer >= Skill_1.seconds - kWarningSeconds);
  if (!Skill_1.on || !hasPassed(Skill_1_obj.Hit_cd, Skill_1_obj.interval)) return;
  Skill_1_obj.arm(shooter()).get<Bullet_Track>().Speed = float(randomInt(3, 6));
  Skill_1_obj.fire(shooter());
  if (++missilesFired < Skill_1_obj.Hitdian.size()) return;
  missilesFired = 0;
  Skill_1.on = oneIn(3);
}

// It holds the charge until the pipes have come round.
void Npc_Boss_WarColossus::numb() {
  if (begins(Skill_2)) volleysFired = 0;
  Skill_2_obj.warn(Skill_2.on || Skill_2.timer >= Skill_2.seconds - kWarningSeconds);
  if (!Skill_2.on || !Skill_2_obj.bearsOn(Tag_V3 - object().place())) return;
  Firing = true;
  if (!hasPassed(Skill_2_obj.Hit_cd, Skill_2_obj.interval)) return;
  Skill_2_obj.fire(shooter());
  Skill_2.on = ++volleysFired < kVolleys;
}

void Npc_Boss_WarColossus::workHeavyGun() {
  if (toTag_V3 <= 1 || toTag_V3 > kHeavyReach) return;
  Skill_4_IsThrow = toTag_V3 <= kThrowsWithin && !Game::InSide_on;
  const bool isDue = begins(Skill_4);
  const bool isAiming = isDue || Skill_4.timer >= Skill_4.seconds - kAimSeconds;
  if (isAiming) aimHeavyGun();
  for (const Ref<Object>& warning : {Skill_4_LineTag, Skill_4_WaitEffect}) warning->activate(isAiming && !isDue);
  Skill_4_TagObj_TagPos->activate(isAiming && !isDue && Skill_4_IsThrow);
  if (!isDue) return;

  Firing = true;
  Skill_4_IsThrow ? throwShell() : fireShell();
}

// The line ends where a shell would. Over scenery it throws one.
void Npc_Boss_WarColossus::aimHeavyGun() {
  const auto standsInTheWay = [this](const Object& thing) {
    const Object* owner = &thing;
    if (const auto* shield = thing.find<Bullet_AThood>()) owner = shield->User_obj.get();
    if (const auto* mirror = thing.find<Bullet_Reflex>()) owner = mirror->User_obj.get();
    const auto* unit = owner && owner != &object() ? owner->find<RoleAttributes>() : nullptr;
    return unit && !unit->IsInSky;
  };

  const Object& muzzle = *Hitdian_Skill_4_1;
  Vec2 end = muzzle.toWorld({0, kHeavyReach});
  for (const RayHit& hit : castRayAll(muzzle.place(), end, {.ignore = &object()})) {
    const bool isScenery = hit.object->tag() == Tag::Scene;
    if (!isScenery && !standsInTheWay(*hit.object)) continue;
    Skill_4_IsThrow = Skill_4_IsThrow || isScenery;
    end = hit.point;
    break;
  }
  Skill_4_LineTag->place(end);
  Skill_4_TagObj_TagPos->localPlace({0, distance(muzzle.place(), Tag_V3)});
}

void Npc_Boss_WarColossus::throwShell() {
  const Object& muzzle = *Hitdian_Skill_4_1;
  const Vec2 landing = Skill_4_TagObj_TagPos->place() + muzzle.up() * (float(randomInt(-10, 10)) / 10);
  Shooter thrower = shooter();
  thrower.target = instantiate(*Skill_4_ThrowObjTip, landing);
  thrower.range = distance(muzzle.place(), landing);
  Skill_4_obj1_Throw.Atk = 15000 + toInt(Rage_power * 2000);
  const float speed = Skill_4_obj1_Throw.release(thrower, muzzle).get<Bullet_Track>().Speed;
  destroy(*thrower.target, *thrower.range / speed + 0.2f);
  object().get<Body>().velocity -= muzzle.up() * 3;
  ShakeCamera::tremble(50);
}

void Npc_Boss_WarColossus::fireShell() {
  const Object& muzzle = *Hitdian_Skill_4_1;
  Shooter gunner = shooter();
  gunner.range = toTag_V3;
  Skill_4_obj1_noThrow.Atk = 10000 + toInt(Rage_power * 1000);
  Skill_4_obj1_noThrow.release(gunner, muzzle);
  object().get<Body>().velocity -= muzzle.up() * 6;
  ShakeCamera::tremble(12);
}

void Npc_Boss_WarColossus::holdFire() {
  Skill_1_obj.cease();
  Skill_2_obj.cease();
  for (const Ref<Object>& warning : {Skill_4_LineTag, Skill_4_WaitEffect, Skill_4_TagObj_TagPos})
    warning->activate(false);
}

// ---- the recorder of the old era ----

void Npc_Boss_WarColossus::record() {
  const int stage = questStage();
  if (stage != kFirstRecord && stage != kSecondRecord) return;
  if (!oneIn(5) || toPlayer_V3 > kRecordsWithin || secure().getInt(kRecorder) < 1) return;

  const int progress = plain().getInt(kProgress);
  if (progress < (stage == kSecondRecord ? 99 : 100)) {
    plain().setInt(kProgress, progress + 1);
    Game::note(join("记录仪进度", progress + 1, '%'));
  }
  if (stage == kSecondRecord && plain().getInt(kProgress) > 49) callAllies();
}

// Two hunters of the sand ship have watched for long enough.
void Npc_Boss_WarColossus::callAllies() {
  if (toPlayer_V3 > kAlliesWithin || NowScene_obj == Game::Scene_TagObj) return;
  if (Apc_MeskoTank_obj || Apc_ElonTank_obj) return;
  NowScene_obj = Game::Scene_TagObj;
  Apc_on = true;
  const float side = object().get<Collider>().radius() + 1.5f;
  Apc_MeskoTank_obj = instantiate(*Npc_all::Apc_MeskoTank_1, object().toWorld({-side, 0}), object().angle());
  Apc_ElonTank_obj = instantiate(*Npc_all::Apc_ElonTank_1, object().toWorld({side, 0}), object().angle());
  MainCamera::LookAtTag(object().place());
  UI_NpcSay::Say(100252);
}

// What it leaves last is a pulse that no electronics survive.
void Npc_Boss_WarColossus::breakRecorder() const {
  UI_NpcSay::Say(100253);
  plain().setText(join(kRecorder, "_tip"),
                  join("科研人员的常用装备，会自动分析和记录的拍摄目标，可是屏幕开裂了，应该不影响使用\n",
                       UI_All::Color_Purple, "已损坏"));
  plain().setInt(FeederTask_all::sideKey(kQuest), kRecorderBroken);
  ShakeCamera::tremble(30);
  std::vector<Ref<Object>> party{Game::Player_obj};
  party.insert(party.end(), Game_Team::Apc.begin() + 1, Game_Team::Apc.end());
  for (const Ref<Object>& member : party) {
    if (!member) continue;
    for (const char* effect : {"baozha3D_Chongji", "baozha3D_Dianliu_M"})
      spawnPrefab(effect, member->place(), object().angle());
    auto& stats = member->get<RoleAttributes>();
    stats.Debuff_Emp(5, false, true);
    stats.Debuff_Dizzy(5, false, true);
  }
  destroy(Apc_MeskoTank_obj);
  destroy(Apc_ElonTank_obj);
}

}  // namespace
