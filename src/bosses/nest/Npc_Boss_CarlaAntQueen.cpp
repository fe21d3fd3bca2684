#include "bosses/nest/Npc_Boss_CarlaAntQueen.h"

#include <algorithm>
#include <utility>

#include "bosses/nest/AntGeneral.h"
#include "combat/Effects.h"
#include "core/Game.h"
#include "core/behaviours/Lifetimes.h"
#include "core/view/MainCamera.h"
#include "core/view/ShakeCamera.h"
#include "dialogue/FeederTask_all.h"
#include "enemies/Npc_all.h"

namespace {

constexpr float kRagesBelow = 0.3f;
constexpr int kRagingDefence = 800;
constexpr float kCalmPace = 0.8f, kRagingPace = 2.5f;
constexpr int kHealing = 5000, kBleeding = 1000;  // a second
constexpr float kSegmentSeconds = 0.02f;          // of slowed time

constexpr float kStrideCone = 40, kSideCone = 10, kNeckBend = 50;
constexpr float kFastestTurn = 60, kHeadStart = 20;
constexpr float kTailBend = 8;
constexpr float kSprayDistance = 4;  // she comes no nearer while she spits
constexpr float kRoom = 4.8f;        // for her, and for a tank between her and a wall

constexpr int kQuest = 40;

}  // namespace

COMPONENT(Npc_Boss_CarlaAntQueen);

void Npc_Boss_CarlaAntQueen::Claw::fields(Fields& f) {
  f("an", an);
  f("reach", reach);
  f("lane", lane);
  f("shield", shield);
  f("glow", glow);
  f("muzzles", muzzles);
}

void Npc_Boss_CarlaAntQueen::Claw::validate(Problems& problems) const {
  requireStates(problems, "a claw's an", an,
                {"Hand_Wait", "Hand_Defense", "Hand_ToHit1", "Hand_ToHit2", "Hand_ToHit3", "Hand_Hit1", "Hand_Hit2",
                 "Hand_Hit3"});
  problems.require(reach && lane && shield && glow, "a claw needs reach, lane, shield and glow");
  problems.require(muzzles.size() == 3, "a claw needs three muzzles");
  for (const Ref<Object>& muzzle : muzzles) problems.require(muzzle && muzzle->child("Aim"), "a muzzle needs an Aim");
}

void Npc_Boss_CarlaAntQueen::Slam::fields(Fields& f) {
  blow.fields(f);
  f("mark", mark);
}

// She waits until it has gone.
void Npc_Boss_CarlaAntQueen::Slam::validate(Problems& problems, const std::string& name) const {
  blow.validate(problems, name);
  const auto* life = mark ? mark->find<DestroyTimer>() : nullptr;
  problems.require(life && life->timer > 0, name + ": its mark must go away by itself");
}

void Npc_Boss_CarlaAntQueen::Call::fields(Fields& f) {
  f.required("below", below);
  f.required("slot", slot);
  f.required("Kill", Kill);
  f.required("remark", remark);
  f.required("post", post);
}

void Npc_Boss_CarlaAntQueen::fields(Fields& f) {
  StoryBoss::fields(f);
  f("Head_obj", Head_obj);
  f("Tail_obj", Tail_obj);
  f("Tail_state_obj", Tail_state_obj);
  f("State_Effect_obj", State_Effect_obj);
  f("Dead_obj", Dead_obj);
  f("left", left);
  f("right", right);
  f("claws", claws);
  f("volley", volley);
  f("quake", quake);
  f("slams", slams);
  f("spray", spray);
  f("leap", leap);
  f("blows", blows);
  f("wave", wave);
  f("volleyBlow", volleyBlow);
  f("thorn", thorn);
  f("thornFlash", thornFlash);
  f("Power_obj", Power_obj);
  f("innerQuake", innerQuake);
  f("outerQuake", outerQuake);
  f("lightStone", lightStone);
  f("heavyStone", heavyStone);
  f("quakeMark", quakeMark);
  f("slam", slam);
  f("front", front);
  f("acid", acid);
  f("drip", drip);
  f("Skill5_Hitdian", Skill5_Hitdian);
  f("Skill5_Effect_obj", Skill5_Effect_obj);
  f("drool", drool);
  f("State_TailHit_hitdian", State_TailHit_hitdian);
  f("blade", blade);
  f("landing", landing);
  f("leapPath", leapPath);
  f("dust", dust);
  f("calls", calls);
}

void Npc_Boss_CarlaAntQueen::validate(Problems& problems) {
  StoryBoss::validate(problems);
  problems.require(Head_obj && Tail_state_obj && State_Effect_obj && Dead_obj && front,
                   "it needs Head_obj, Tail_state_obj, State_Effect_obj, Dead_obj and front");
  problems.require(Skill5_Hitdian && Skill5_Effect_obj && drool && quakeMark && leapPath && Power_obj,
                   "it needs Skill5_Hitdian, Skill5_Effect_obj, drool, quakeMark, leapPath and Power_obj");
  problems.require(Tail_obj.size() > 1 && !State_TailHit_hitdian.empty(), "it needs a tail, and a stump that drips");
  requireStates(problems, "Npc_an", Npc_an, {"Body_Wait", "Body_Move", "Body_Leap"});
}

// ---- her life ----

void Npc_Boss_CarlaAntQueen::prepared() {
  StoryBoss::prepared();
  stats().IsKeepFight = true;
  object().eachBelow<RoleAttributes>([this](RoleAttributes& part) {
    if (&part != &stats()) part.TagObj = object();
  });
}

void Npc_Boss_CarlaAntQueen::GetRoleAttributes() {
  StoryBoss::GetRoleAttributes();
  if (!State_on) return;
  AtkRateUp += 1;
  AtkUp += 5000;
}

void Npc_Boss_CarlaAntQueen::everySecond() {
  StoryBoss::everySecond();
  RoleAttributes& own = stats();
  if (State_on)
    own.Debuff_Blood(kBleeding, 999, false, true, own.Name);
  else if (own.Hp > 0)
    own.Hp = std::min(own.Hp + kHealing, own.Hp_max);
  object().get<Body>().velocity = {};
}

void Npc_Boss_CarlaAntQueen::refreshSpeed() { Speed = MoveSpeed_rate * (State_on ? kRagingPace : kCalmPace); }

void Npc_Boss_CarlaAntQueen::alive() {
  const bool wasFiring = Firing;
  StoryBoss::alive();
  if (wasFiring && !Firing) {
    Rot_Speed = 0;
    Skill1_Jump = false;
  }
  if (State_Tail_on) burstTail();
  const bool isShoved = State_on && !State_Tail_on && !leap.on;
  object().get<Body>().kind = isShoved ? Body::Kind::Dynamic : Body::Kind::Kinematic;
  if (!State_on && float(stats().Hp_max) * kRagesBelow >= float(stats().Hp)) rage();
}

void Npc_Boss_CarlaAntQueen::rage() {
  State_on = State_Tail_on = true;
  State_Tail_value = int(Tail_obj.size()) - 1;
  stats().Def_value = kRagingDefence;
  CloseSkill();
  hurryQuake(100);
  ShakeCamera::quake();
  MainCamera::LookAtTag(object().place());
  say({{.text = "啊……啊……啊啊啊！！！", .SayObjID = 4}, {.text = "为什么！！！", .SayObjID = 4}});
}

// From its tip to its root, while time almost stands still.
void Npc_Boss_CarlaAntQueen::burstTail() {
  ShakeCamera::quake();
  Game::BulletTime_on = true;
  Game::BulletTime = 0.1f;
  if (!hasPassed(State_Tail_timer, kSegmentSeconds)) return;
  if (const Ref<Object>& segment = Tail_obj[std::size_t(State_Tail_value)]) {
    MainCamera::LookAtTag(segment->place());
    spawnAt(State_Effect_obj, *segment);
    if (State_Tail_value > 0) segment->activate(false);
  }
  if (--State_Tail_value < 0) loseTail();
}

void Npc_Boss_CarlaAntQueen::loseTail() {
  State_Tail_on = false;
  MainCamera::LookAtTag(object().place());
  Tail_obj.front()->activate(false);
  Tail_state_obj->activate(true);
}

void Npc_Boss_CarlaAntQueen::die() {
  MainCamera::LookAtTag(object().place());
  spawnAt(Dead_obj, object());
  StoryBoss::die();
}

// Who beats her for the first time hears her out. Her generals come back with her, never before.
void Npc_Boss_CarlaAntQueen::pay() {
  if (plain().getInt(FeederTask_all::sideKey(kQuest)) < 1) lastWords.clear();
  for (const Call& call : calls) away->begin(call.Kill);
  StoryBoss::pay();
}

// ---- her fight ----

void Npc_Boss_CarlaAntQueen::fight(Object&) {
  if (isBusy() && !spray.on)
    play(leap.on && flight == Flight::Flying ? "Body_Leap" : "Body_Wait");
  else
    creep();
  turnHead();
  workSkills();
  guard();
  if (State_on) leak();
  callForHelp();
  if (!startles()) return;
  stats().SuperArmor_value = 3;
  hurryQuake(10);
}

void Npc_Boss_CarlaAntQueen::creep() {
  Rot_z = headingTo(Tag_V3);
  const bool keepsOff = spray.on && toTag_V3 < kSprayDistance;
  if (!keepsOff && pointsAtTarget(object(), kStrideCone) && hasRoomAhead()) advance(Speed);
  Rot_Speed = clamp(Rot_Speed + frameTime() * (State_on ? 20.f : 3.f), 1, kFastestTurn);
  turn(Rot_Speed);
  play("Body_Move");
  heedSide();
}

// With her tail she is too heavy for any wall to stop her, or for a tank that she presses against one.
bool Npc_Boss_CarlaAntQueen::hasRoomAhead() const {
  const Vec2 place = object().place();
  return !castRay(place, place + object().up() * kRoom, wallsFor(object()));
}

// Whenever her prey changes sides she must begin to turn anew. The further down her tail, the faster it swings.
void Npc_Boss_CarlaAntQueen::heedSide() {
  const float off = angleBetween(object().angle(), Rot_z);
  const Where side = std::abs(off) <= kSideCone ? Where::Ahead : off > 0 ? Where::Left : Where::Right;
  if (std::exchange(TagObj_state, side) != side) Rot_Speed = 0;
  Tail_Rot = side == Where::Ahead ? 0 : side == Where::Left ? -kTailBend : kTailBend;
  for (std::size_t i = 1; i < Tail_obj.size(); ++i)
    if (Object* segment = Tail_obj[i].get())
      segment->localAngle(turnToward(segment->localAngle(), Tail_Rot, float(i) * 0.05f * frameTime() + 0.02f));
}

// It follows her prey as far as her neck bends.
void Npc_Boss_CarlaAntQueen::turnHead() {
  const float body = object().angle(), head = Head_obj->angle();
  const bool follows = std::abs(angleBetween(body, head)) <= kNeckBend;
  Head_obj->angle(turnToward(head, follows ? Rot_z : body, (Rot_Speed + kHeadStart) * frameTime()));
}

void Npc_Boss_CarlaAntQueen::callForHelp() {
  for (Call& call : calls) {
    if (call.made || float(stats().Hp_max) * call.below < float(stats().Hp)) continue;
    call.made = true;
    Game::note(stats().Name + "：" + call.remark);  // whoever fights her has no time to listen
    hurryQuake(100);
    if (plain().getInt(call.Kill + "_Kill") > 0 || plain().getInt(Kill + "_Kill") != 0) continue;

    const auto& general = AntGeneral::callIn(*Npc_all::templateOf(call.slot), *call.post);
    keepWithinWalls(general.object(), object().place());
  }
}

void Npc_Boss_CarlaAntQueen::hurryQuake(float seconds) { (quake.on ? quake.age : quake.timer) += seconds; }
