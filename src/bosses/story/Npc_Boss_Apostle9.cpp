// The fortress that walks the black desert.
#include <algorithm>
#include <array>
#include <utility>

#include "bosses/story/StoryBoss.h"
#include "combat/Effects.h"
#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "core/randomOffset.h"
#include "core/view/MainCamera.h"
#include "core/view/ShakeCamera.h"
#include "dialogue/FeederTask_all.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/Npc_all.h"
#include "enemies/people/Crew.h"
#include "engine/draw/draw.h"
#include "hud/UI_fire.h"
#include "party/Game_Team.h"
#include "units/GiantLeg.h"

namespace {

constexpr int kQuest = 10;
constexpr int kMet = 1, kBlinded = 4, kHunted = 5;  // its stages
constexpr int kFriendsStage = 30;                   // of the main quest: Nina knows the hunter
constexpr const char* kCaptains[] = {"Nina", "Louis", "Kaluo"};

int questStage() { return plain().getInt(FeederTask_all::sideKey(kQuest)); }
void setQuestStage(int stage) { plain().setInt(FeederTask_all::sideKey(kQuest), stage); }

// Its eyes are destroyed, and not yet back.
bool isBlind() { return Game_EventTimer::Boss_Apostle9_eyes_Timer >= 1; }

Vec2 nearestIn(Rect area, Vec2 place) {
  return {clamp(place.x, area.x, area.x + area.width), clamp(place.y, area.y, area.y + area.height)};
}

// A fortress on six legs that walks whether anybody looks or not. While its eyes live nothing harms it, and whoever
// wants to put them out climbs the rope at its tail. Blinded, it fights with everything it has.
class Npc_Boss_Apostle9 : public StoryBoss {
 public:
  Rect desert;                                        // where it roams
  Rect ground;                                        // up to the dunes, which nobody leaves who stands behind them
  std::vector<Ref<GiantLeg>> Jiaodian;                // in pairs from the front, the left one first
  std::vector<Ref<Object>> living;                    // what its death hides,
  Ref<Object> Dead_top_obj;                           // and what it shows
  Ref<Object> Door_obj, Door_fire_obj, Door_OutDian;  // the way in, while that burns, and where one comes out
  Ref<Object> Boss_AT_obj;                            // its shield, with the state "hit"

  Attack Chongji_obj;  // a foot comes down
  Ref<Object> tread;   // the same from afar
  Gun Jiqiang1, Jiqiang2;
  Skill shelling, shock, blast, reinforcements;
  std::vector<Ref<Animator>> Skill2_an;  // the mortars
  std::vector<Vec2> Skill2_v3;           // where their shells come down, as seen from it
  Attack Skill2_Bullet_obj, Skill3_Bullet_obj, Skill4_Bullet_obj;
  Ref<Object> Skill3_hitdian, Skill3_tip;
  Ref<Animator> Skill4_tip_an;
  Ref<Object> Skill5_hitdian;
  Ref<Object> burst;  // of its death

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void faceAtRandom() override;
  void prepare() override;
  void wasHit() override;
  void showHelpless() override {}
  void alive() override;
  void introduce() override;
  void act() override;
  void rest() override {}
  void always() override;
  void holdFire() override { Skill3_tip->activate(false); }
  void sensed(Object& other) override;
  void touching(Object& other) override;
  void parted(Object& other) override;
  void die() override;
  void whileDead() override;

 private:
  static constexpr float kStride = 5, kSwing = 1.7f;  // s from one footfall to the next, and of a foot in the air
  static constexpr float kWaySeconds = 30;

  void savePlace();
  void gatherCaptains();
  void fightOn();
  void approach();
  void stayInDesert();
  void roam();
  void walkOn();
  void comeDown();
  std::array<GiantLeg*, 3> steppingLegs() const;
  Vec2 landingOf(const GiantLeg& leg) const;
  void shell();
  void electrify();
  void charge();
  void warnOfBlast();
  void callForHelp();
  Shooter anybodysFoe() const;
  void throwClear(const Ref<Object>& unit) const;

  float Save_timer = 1;
  bool NpcSay_on = false;  // it has been seen
  float Paoxiao_timer = 0;

  bool Waitting = true;  // it rests before its first way
  float Wait_cd = 0;
  Vec2 run_on_tag;  // the end of this way
  float timer_run = 0;
  bool inScene_on = false;  // it leans against something
  float inScene_timer = 0;

  std::vector<Ref<Collider>> soles;  // its body, where its feet are
  int Chongji_temp = 1;              // which three of its feet come down next
  float Chongji_CD = 0;              // s since the others did
  Gait gait;

  float Skill2_Cd = 0, Skill3_Cd = 0, Skill4_Cd = 0, Skill5_Cd = 0;
  bool Dead_on = false;  // its magazines go off
  float Dead_timer = 0, Dead_on_cd = 0;
};
COMPONENT(Npc_Boss_Apostle9);

void Npc_Boss_Apostle9::fields(Fields& f) {
  StoryBoss::fields(f);
  f("desert", desert);
  f("ground", ground);
  f("Jiaodian", Jiaodian);
  f("living", living);
  f("Dead_top_obj", Dead_top_obj);
  f("Door_obj", Door_obj);
  f("Door_fire_obj", Door_fire_obj);
  f("Door_OutDian", Door_OutDian);
  f("Boss_AT_obj", Boss_AT_obj);
  f("Chongji_obj", Chongji_obj);
  f("tread", tread);
  f("Jiqiang1", Jiqiang1);
  f("Jiqiang2", Jiqiang2);
  f("shelling", shelling);
  f("shock", shock);
  f("blast", blast);
  f("reinforcements", reinforcements);
  f("Skill2_an", Skill2_an);
  f("Skill2_v3", Skill2_v3);
  f("Skill2_Bullet_obj", Skill2_Bullet_obj);
  f("Skill3_Bullet_obj", Skill3_Bullet_obj);
  f("Skill4_Bullet_obj", Skill4_Bullet_obj);
  f("Skill3_hitdian", Skill3_hitdian);
  f("Skill3_tip", Skill3_tip);
  f("Skill4_tip_an", Skill4_tip_an);
  f("Skill5_hitdian", Skill5_hitdian);
  f("burst", burst);
}

void Npc_Boss_Apostle9::validate(Problems& problems) {
  StoryBoss::validate(problems);
  problems.require(Jiaodian.size() == 6 && desert.width > 0 && ground.width > 0, "it needs six legs and a desert");
  problems.require(Dead_top_obj && Door_obj && Door_fire_obj && Door_OutDian, "it needs its wreck and its door");
  problems.require(tread && burst && Skill3_hitdian && Skill3_tip && Skill5_hitdian, "it lacks an effect or a place");
  problems.require(!Skill2_v3.empty() && !Skill2_an.empty(), "it needs mortars, and points for their shells");
  requireStates(problems, "Npc_an", Npc_an, {"Jiao_Move", "Jiao_Wait"});
  requireStates(problems, "Boss_AT_obj", Boss_AT_obj ? Boss_AT_obj->find<Animator>() : nullptr, {"hit"});
  requireStates(problems, "Skill4_tip_an", Skill4_tip_an, {"tip_on"});
  for (const Ref<Animator>& mortar : Skill2_an) requireStates(problems, "Skill2_an", mortar, {"on"});
}

// It goes on from where it was last seen.
void Npc_Boss_Apostle9::faceAtRandom() {
  const auto stored = [](const char* what, float first) { return plain().getFloat(join("Apostle9_V3_", what), first); };
  object().pose({stored("x", -58.1f), stored("y", -52.6f)}, stored("rotZ", 57.74102f));
}

void Npc_Boss_Apostle9::prepare() {
  gait.begin(object());
  Paoxiao_timer = float(randomInt(0, 25));
  Wait_cd = float(randomInt(0, 9));
  timer_run = kWaySeconds;
  while (soles.size() < Jiaodian.size()) {
    Collider& sole = *soles.emplace_back(object().add<Collider>());
    sole.radius(1.2f);
    sole.trigger(true);
  }
}

void Npc_Boss_Apostle9::savePlace() {
  if (!hasPassed(Save_timer, 1)) return;
  const Vec2 place = object().place(), door = nearestIn(ground, Door_OutDian->place());
  plain().setFloat("Apostle9_V3_x", place.x);
  plain().setFloat("Apostle9_V3_y", place.y);
  plain().setFloat("Apostle9_V3_rotZ", object().angle());
  plain().setFloat("Apostle9_Door_V3_x", door.x);
  plain().setFloat("Apostle9_Door_V3_y", door.y);
}

// ---- every frame ----

// It raises no alarm.
void Npc_Boss_Apostle9::wasHit() {
  if (!BeHit_InOut) timer = 1;
}

void Npc_Boss_Apostle9::alive() {
  StoryBoss::alive();
  savePlace();
  if (hasPassed(Paoxiao_timer, 30)) {
    UI_fire::Say_Long2_on = true;
    shout("搜寻目标", 1);
  }
  stats().IsInvincible = !isBlind();
  Boss_AT_obj->activate(!isBlind());
  Door_obj->activate(!isBlind() && Game::User_Num == kHunter);
  Door_fire_obj->activate(isBlind());
}

// Once its eyes are out, three captains of the Greys have been waiting for the hunter. They want nobody else along. If
// he falls and comes back alone, they wait for him again.
void Npc_Boss_Apostle9::introduce() {
  if (questStage() == kBlinded) {
    UI_NpcSay::Say(plain().getInt(FeederTask_all::MainKey) < kFriendsStage ? 100017 : 100016);
    setQuestStage(kHunted);
    gatherCaptains();
    return showOverhead(load("Prefabs/Tip_Find_obj"));
  }
  setQuestStage(std::max(questStage(), kMet));
  Game_Team::IsKnow(roster);
  const bool isAlone = std::ranges::none_of(Game_Team::hunters(), Game_Team::isHired, &Game_Team::Hunter::id);
  if (questStage() == kHunted && isBlind() && isAlone) gatherCaptains();
  StoryBoss::introduce();
}

void Npc_Boss_Apostle9::gatherCaptains() {
  for (const Game_Team::Hunter& hunter : Game_Team::hunters())
    if (Game_Team::isHired(hunter.id)) Game_Team::RelieveApc(hunter.id, false);
  for (const char* captain : kCaptains) Game_Team::GetApc(captain, true);
  plain().setInt("Now_TankOrHuman", 0);
  Game_Team::ReTurn = true;
  Game_Team::Apc_ComeBack_V3 = Game::Player_Pos;
}

// ---- every step ----

void Npc_Boss_Apostle9::act() {
  const bool isWatching = Seeing && !Game::Dead;
  if (isWatching) {
    Game::Noa_on = true;
    if (!std::exchange(NpcSay_on, true)) introduce();
  }
  if (stats().IsInvincible)
    roam();
  else if (isWatching)
    fightOn();
  else
    holdFire();

  if (!inScene_on || !hasPassed(inScene_timer, 3)) return;
  inScene_on = false;
  timer_run = kWaySeconds;
}

void Npc_Boss_Apostle9::always() {
  gait.measure(object());
  for (std::size_t i = 0; i < soles.size(); ++i) {
    Jiaodian[i]->hold();
    soles[i]->offset(object().toLocal(Jiaodian[i]->place()));
  }
}

void Npc_Boss_Apostle9::roam() {
  holdFire();
  if (Waitting) {
    play("Jiao_Wait");
    if (hasPassed(Wait_cd, 10)) Waitting = false;
    return;
  }
  if (UI_NpcSay::NpcSay_on) return play("Jiao_Wait");

  if (hasPassed(timer_run, kWaySeconds)) {
    Chongji_CD = 0;
    run_on_tag = {float(randomInt(toInt(desert.x), toInt(desert.x + desert.width))),
                  float(randomInt(toInt(desert.y), toInt(desert.y + desert.height)))};
  }
  if (distance(object().place(), run_on_tag) <= 0.5f) return play("Jiao_Wait");
  Rot_z = headingTo(run_on_tag);
  turn(turnRate);
  advance(0.8f);
  stayInDesert();
  walkOn();
}

void Npc_Boss_Apostle9::touching(Object& other) { inScene_on = inScene_on || other.tag() == Tag::Scene; }

void Npc_Boss_Apostle9::parted(Object& other) { inScene_on = inScene_on && other.tag() != Tag::Scene; }

void Npc_Boss_Apostle9::sensed(Object& other) {
  if (stats().IsInvincible && other.tag() == Tag::ApcHit) Boss_AT_obj->get<Animator>().play("hit");
}

// ---- walking ----

// Three feet stand while the other three swing.
std::array<GiantLeg*, 3> Npc_Boss_Apostle9::steppingLegs() const {
  const auto leg = [&](int number) { return Jiaodian[number - 1].get(); };
  if (Chongji_temp == 1) return {leg(1), leg(4), leg(5)};
  return {leg(2), leg(3), leg(6)};
}

// So far ahead that the body is right above the foot half way through the time for which it will stand.
Vec2 Npc_Boss_Apostle9::landingOf(const GiantLeg& leg) const {
  return gait.ahead(object(), leg.home(), kStride - kSwing / 2);
}

void Npc_Boss_Apostle9::walkOn() {
  play("Jiao_Move");
  const bool comesDown = hasPassed(Chongji_CD, kStride);
  const float share = comesDown ? 1 : (Chongji_CD - kStride + kSwing) / kSwing;
  for (GiantLeg* leg : steppingLegs()) share > 0 ? leg->swing(share, landingOf(*leg)) : leg->setDown();
  if (comesDown) comeDown();
}

void Npc_Boss_Apostle9::comeDown() {
  const bool isFar = stats().IsInvincible && toPlayer_V3 > 30;
  for (GiantLeg* leg : steppingLegs()) {
    leg->setDown();
    instantiate(isFar ? *tread : Chongji_obj.arm(anybodysFoe()), leg->place());
  }
  if (!isFar) ShakeCamera::tremble();
  Chongji_temp = 3 - Chongji_temp;
}

// ---- fighting ----

Shooter Npc_Boss_Apostle9::anybodysFoe() const {
  Shooter blind = shooter();
  blind.side = Side::All;
  return blind;
}

void Npc_Boss_Apostle9::fightOn() {
  if (Tag_obj) approach();
  walkOn();
  Jiqiang1.keepFiring(anybodysFoe());
  Jiqiang2.keepFiring(anybodysFoe());
  shell();
  electrify();
  charge();
  callForHelp();
}

void Npc_Boss_Apostle9::approach() {
  Tag_V3 = Tag_obj->place();
  Rot_z = headingTo(Tag_V3);
  if (!shock.on) turn(Rage_power + 4);
  if (toTag_V3 < 10 && !std::exchange(reversal.Speed_RD, true)) {
    reversal.seconds = float(3 - randomInt(0, 2));
    blast.timer += 3;
  }
  advance(Speed);
  stayInDesert();
}

void Npc_Boss_Apostle9::stayInDesert() { object().place(nearestIn(desert, object().place())); }

void Npc_Boss_Apostle9::shell() {
  begins(shelling);
  if (!shelling.on) return;
  if (hasPassed(Skill2_Cd, 0.3f)) {
    Skill2_Cd = randomFloat(0, 0.3f);
    anyOf(Skill2_an)->restart("on");
    ShakeCamera::quake();
    instantiate(Skill2_Bullet_obj.arm(anybodysFoe()), object().toWorld(anyOf(Skill2_v3)));
  }
  shelling.ends();
}

void Npc_Boss_Apostle9::electrify() {
  begins(shock);
  Skill3_tip->activate(shock.on || shock.timer > shock.wait(Rage_power) - 1.5f);
  if (!shock.on) return;
  if (hasPassed(Skill3_Cd, 0.4f)) {
    ShakeCamera::quake();
    Skill3_Bullet_obj.release(anybodysFoe(), *Skill3_hitdian);
  }
  shock.ends();
}

void Npc_Boss_Apostle9::charge() {
  if (hearsAlarm() && !blast.on && oneIn(2)) blast.timer += 100;
  begins(blast);
  if (!blast.on) return;
  Game::IsSceneHit_on = true;
  warnOfBlast();
  if (!blast.ends()) return;
  Skill4_Cd = 0;
  ShakeCamera::quake();
  Skill4_Bullet_obj.release(anybodysFoe(), object());
}

void Npc_Boss_Apostle9::warnOfBlast() {
  Skill4_Cd += frameTime();
  if (Skill4_Cd < 0) return;
  Skill4_Cd = -1;
  UI_fire::Say_Chongdian1_on = true;
  Skill4_tip_an->restart("tip_on");
}

void Npc_Boss_Apostle9::callForHelp() {
  begins(reinforcements);
  if (!reinforcements.on || inScene_on) return;
  if (hasPassed(Skill5_Cd, 3)) {
    const UnitSlot& unit = oneIn(5) ? Npc_all::Npc_DesertCrocodile : Npc_all::Npc_AlarmRobot;
    sendIntoFight(*unit, Skill5_hitdian->place());
  }
  reinforcements.ends();
}

// ---- its end ----

void Npc_Boss_Apostle9::die() {
  Dead_on = true;
  for (const Ref<Object>& part : living) part->activate(false);
  Dead_top_obj->activate(true);
  object().get<Body>().kind = Body::Kind::Static;
  throwClear(Game::Player_obj);
  for (const Ref<Object>& companion : Game_Team::Apc) throwClear(companion);
  StoryBoss::die();
}

// Whoever was under it as it came down lies beside it.
void Npc_Boss_Apostle9::throwClear(const Ref<Object>& unit) const {
  if (!unit || !object().get<Collider>().contains(unit->place())) return;
  const Vec2 below = object().toLocal(unit->place());
  unit->place(object().toWorld({below.x < 0 ? -5.4f : 5.4f, below.y}));
}

void Npc_Boss_Apostle9::whileDead() {
  savePlace();
  if (!Dead_on) return;
  warnOfBlast();
  if (hasPassed(Dead_on_cd, 0.3f)) {
    Dead_on_cd = float(randomInt(0, 2)) / 10;
    instantiate(*burst, object().place() + randomOffset(60, 0.1f), 0);
    ShakeCamera::quake();
  }
  if (!hasPassed(Dead_timer, 4)) return;
  Dead_on = false;
  Skill4_Bullet_obj.Penetrate = true;
  Skill4_Bullet_obj.release(anybodysFoe(), object());
}

}  // namespace
