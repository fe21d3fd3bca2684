#include "events/Map_TrainWar.h"

#include <algorithm>

#include "combat/aim/Find_TagObj.h"
#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/Npc_all.h"
#include "enemies/people/Crew.h"
#include "hud/UI_fire.h"
#include "units/Fighter.h"

namespace {

constexpr const char* kFromStation = "OutDian_Scene_Train_To_TrainWar";
constexpr const char* kWon = "Event_TrainWar_Finish";
constexpr int kRestSeconds = 7200;
constexpr int kWaveComes = 100032, kFirstSiege = 100037, kVictory = 100038, kAnotherSiege = 100039;
constexpr float kGunTurnRate = 100, kGunView = 100;
constexpr float kReadableWithin = 10;  // further from the guns, their progress is shown as a banner

}  // namespace

COMPONENT(Map_TrainWar_Paotai);
COMPONENT(Map_TrainWar);

// ---- a gun ----

void Map_TrainWar_Paotai::fields(Fields& f) {
  f("Paotai_rot", Paotai_rot);
  f("guns", guns);
  f("Paotai_Text", Paotai_Text);
}

void Map_TrainWar_Paotai::validate(Problems& problems) {
  problems.require(Paotai_rot && Paotai_Text, "it needs a Paotai_rot and a Paotai_Text");
  requireStates(problems, "its animator", object().find<Animator>(), {"Wait", "Repair", "Dead"});
}

void Map_TrainWar_Paotai::reset(bool isWhole) {
  RoleAttributes& stats = object().get<RoleAttributes>();
  applyStats(stats);
  object().get<Find_TagObj>().Input(Side::Npc, kGunView);
  stats.Hp = isWhole ? stats.Hp_max : 0;
  showState();
}

void Map_TrainWar_Paotai::repair() {
  RoleAttributes& stats = object().get<RoleAttributes>();
  stats.HpUp_ByDead = true;
  if (stats.Hp < stats.Hp_max) stats.HpUp(randomInt(-50, 300));
}

std::string Map_TrainWar_Paotai::progress() const {
  const RoleAttributes& stats = object().get<RoleAttributes>();
  return withDecimals(100 * clamp(float(stats.Hp) / float(stats.Hp_max), 0, 1), 2) + "%";
}

void Map_TrainWar_Paotai::lateFrame() {
  if (Game::ActionStop) return;
  showState();
  if (On) fight();
}

void Map_TrainWar_Paotai::showState() {
  const RoleAttributes& stats = object().get<RoleAttributes>();
  const bool isBroken = stats.Hp < 1, isWhole = stats.Hp >= stats.Hp_max;
  if (isBroken || isWhole) On = isWhole;
  Paotai_Text->text = isBroken ? "损坏" : isWhole ? "" : "修复进度：" + progress();
  object().get<Animator>().play(On ? "Wait" : isBroken ? "Dead" : "Repair");
}

void Map_TrainWar_Paotai::fight() {
  const Ref<Object> Tag_obj = object().get<Find_TagObj>().Tag_obj;
  if (!Tag_obj) return;
  const float Rot_z = heading(object().place(), Tag_obj->place(), Paotai_rot->angle());
  Paotai_rot->angle(turnToward(Paotai_rot->angle(), Rot_z, kGunTurnRate * frameTime()));
  guns.work({.user = object(), .side = Side::Apc});
}

// ---- the siege ----

void Map_TrainWar::Squad::fields(Fields& f) {
  f.required("slot", slot);
  f.required("count", count);
}

void Map_TrainWar::Wave::fields(Fields& f) {
  f.required("delay", delay);
  f("squads", squads);
  f("boss", boss);
}

void Map_TrainWar::fields(Fields& f) {
  f("waves", waves);
  f("WarNpc_csys", WarNpc_csys);
  f("Paotai1_obj", Paotai1_obj);
  f("Paotai2_obj", Paotai2_obj);
  f("door_obj", door_obj);
  f("door_close", door_close);
}

void Map_TrainWar::validate(Problems& problems) {
  problems.require(WarNpc_csys && Paotai1_obj && Paotai2_obj, "it needs a WarNpc_csys and both guns");
  problems.require(!waves.empty() && waves.back().boss != 0, "its last wave needs a boss");
  for (const Wave& wave : waves) {
    problems.require(wave.boss >= 0 && wave.boss < Npc_all::slotCount(), join("there is no slot ", wave.boss));
    for (const Squad& squad : wave.squads)
      problems.require(squad.slot >= 0 && squad.slot < Npc_all::slotCount(), join("there is no slot ", squad.slot));
  }
}

void Map_TrainWar::started() {
  Finish = false;
  ReTurn();
}

void Map_TrainWar::ReTurn() {
  On = Game_EventTimer::Event_TrainWar_Timer < 1 && Game::TagOutDian_ID == kFromStation;
  Paotai1_obj->reset(!On);
  Paotai2_obj->reset(!On);
  for (const Ref<Object>& passage : door_obj) passage->activate(!On);
  for (const Ref<Object>& barrier : door_close) barrier->activate(On);
  if (On) UI_NpcSay::Say(plain().getInt(kWon) != 0 ? kAnotherSiege : kFirstSiege);
}

// Nobody waits long on an empty field.
void Map_TrainWar::step() {
  if (Game::ActionStop || Game::IsFire || !hasPassed(Tip_NpcOver_timer, 10) || WarNpc_On) return;
  if (findTagged(Tag::Npc).empty()) WarNpc_Timer = 999;
}

void Map_TrainWar::lateFrame() {
  if (!On) return;
  if (Finish) return win();
  if (Game::ActionStop) return;
  if (hasPassed(timer, 1)) repairGuns();
  if (WarNpc_TeamNum >= std::ssize(waves)) return;

  const Wave& wave = waves[WarNpc_TeamNum];
  if (!WarNpc_On)
    await(wave);
  else if (hasPassed(WarNpc_Cd, 3))
    sendNext(wave);
}

void Map_TrainWar::repairGuns() {
  if (toPlayer_V3 >= kReadableWithin)
    UI_fire::Banner(join("炮塔修复进度：[左 ", Paotai1_obj->progress(), "] [右 ", Paotai2_obj->progress(), "]"));
  toPlayer_V3 = distance(Game::Player_Pos, Paotai1_obj->object().place());
  Paotai1_obj->repair();
  Paotai2_obj->repair();
}

void Map_TrainWar::await(const Wave& wave) {
  WarNpc_On = hasPassed(WarNpc_Timer, wave.delay);
  if (!WarNpc_On || wave.boss != 0) return;
  if (!Game::IsFire) MainCamera::LookAtTag(WarNpc_csys->place());
  UI_NpcSay::Say(kWaveComes);
}

// One of each squad that is still short.
void Map_TrainWar::sendNext(const Wave& wave) {
  const int row = WarNpc_TeamTemp++;
  if (row == 0 && wave.boss != 0) Npc_all::Npc_Instantiate(wave.boss, WarNpc_csys->place(), 0);
  for (const Squad& squad : wave.squads)
    if (row < squad.count) sendIntoFight(*Npc_all::slots[squad.slot], WarNpc_csys->place());
  if (std::ranges::any_of(wave.squads, [&](const Squad& squad) { return squad.count > WarNpc_TeamTemp; })) return;

  WarNpc_On = false;
  WarNpc_TeamTemp = 0;
  ++WarNpc_TeamNum;
}

void Map_TrainWar::win() {
  Finish = false;
  plain().setInt(kWon, 1);
  plain().setInt("Event_TrainWar_Timer", Game_EventTimer::Event_TrainWar_Timer = kRestSeconds);
  ReTurn();
  UI_NpcSay::Say(kVictory);
}
