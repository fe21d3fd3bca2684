#include "areas/ur/Map_UrPredator.h"

#include <algorithm>

#include "areas/objects/Apc_NpcMove.h"
#include "areas/objects/Fittings.h"
#include "combat/Effects.h"
#include "combat/aim/Find_TagObj.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "core/Pacing.h"
#include "core/randomOffset.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/Npc_all.h"
#include "enemies/people/Crew.h"
#include "hud/UI_fire.h"
#include "units/Fighter.h"
#include "units/Npc_autoFire.h"

COMPONENT(Map_UrPredator);

namespace {

constexpr const char* kFromTheKeep[] = {"OutDian_Scene_UrPredator1F_To_UrPredator",
                                        "OutDian_Scene_UrPredator1F_To_UrPredatorB1F1",
                                        "OutDian_Scene_UrPredator1F_To_UrPredatorB1F2"};
constexpr int kShutDownSeconds = 7200;
constexpr float kSight = 35, kView = 40;  // of the mast in the yard
constexpr float kBrawl = 10;
constexpr float kDrivenOffAt = 0.8f;  // of the war ship's health
constexpr float kEverywhere = 100;

void announceShip(const std::string& text, const Object& ship) {
  UI_NpcSay::SayUnasked(text);
  UI_fire::Say_error_on = true;
  if (!Game::IsFire) MainCamera::LookAtTagObj(ship);
}

void call(const std::string& words, const Object& speaker) {
  UI_fire::Tip(UI_fire::Color_White, words, speaker.place(), 2);
}

bool isMachine(const Ref<Object>& unit) {
  const RoleAttributes* stats = statsOf(unit);
  return stats && stats->IsMechanics;
}

// A lamp or a door of the castle: "Wait", "Alarm" while the siren sounds, "Off" without power.
class CastleSignal : public Component {
 public:
  void validate(Problems& problems) override {
    requireStates(problems, "its animator", object().find<Animator>(), {"Wait", "Alarm", "Off"});
  }

  void lateFrame() override {
    object().get<Animator>().play(Map_UrPredator::isShutDown() ? "Off" : Map_UrPredator::IsFind ? "Alarm" : "Wait");
  }
};
COMPONENT(CastleSignal);

}  // namespace

bool Map_UrPredator::isShutDown() { return Game_EventTimer::Event_UrPredator_Find_Timer > 0; }

void Map_UrPredator::fields(Fields& f) {
  f("Num", Num);
  f("Tip_obj", Tip_obj);
  f("Npc_Csys", Npc_Csys);
  f("Npc_objMax", Npc_objMax);
  f("WarShip_obj", WarShip_obj);
  f("WarShip_obj_hp", WarShip_obj_hp);
  f("WarShip_obj_ComeMovedian", WarShip_obj_ComeMovedian);
  f("WarShip_obj_OutMovedian", WarShip_obj_OutMovedian);
  f("Power_obj", Power_obj);
  f("Baozha_obj", Baozha_obj);
}

void Map_UrPredator::validate(Problems& problems) {
  problems.require(Num >= Grounds && Num <= PowerFloor, "its Num is 1 to 3");
  problems.require(Num == Hall || !Npc_Csys.empty(), "it needs doors in Npc_Csys");
  if (WarShip_obj) {
    problems.require(WarShip_obj->find<Apc_NpcMove>() && WarShip_obj_hp && WarShip_obj_hp->find<RoleAttributes>(),
                     "the war ship needs an Apc_NpcMove, and a WarShip_obj_hp with stats");
    problems.require(
        !WarShip_obj_ComeMovedian.empty() && WarShip_obj_ComeMovedian.size() == WarShip_obj_OutMovedian.size(),
        "the routes of the war ship must be equally long");
  }
  if (!Power_obj) return;
  problems.require(Power_obj->find<RoleAttributes>() && Baozha_obj, "the power source needs stats and a Baozha_obj");
  requireStates(problems, "Power_obj", Power_obj->find<Animator>(), {"on", "off"});
}

void Map_UrPredator::started() {
  Npc_obj.resize(Npc_objMax);
  if (WarShip_obj) findShip();
  if (!Power_obj) return;
  RoleAttributes& power = Power_obj->get<RoleAttributes>();
  if (isShutDown()) power.Hp_max = 0;
  applyStats(power);
}

// What it announces would be lost while somebody speaks.
void Map_UrPredator::lateFrame() {
  if (Game::ActionStop || UI_NpcSay::NpcSay_on) return;
  showIfSet(Tip_obj, IsFind && !isShutDown());
  if (hasPassed(ReTurnCD, Num == PowerFloor && !IsFind ? 1 : 3)) {
    if (IsFind)
      reinforce();
    else if (Num == PowerFloor)
      lookForBrawl();
    else
      lookForMachines();
  }
  if (Power_obj) workPower();
}

// ---- the alarm ----

void Map_UrPredator::Find() {
  if (isShutDown() || IsFind) return;
  IsFind = true;
  if (Num == Grounds) {
    spawnPrefab("Tip_Find_obj", object().place()).parent(&object());
    MainCamera::LookAtTag(object().place());
  }
  UI_NpcSay::SayOn("（警报！入侵者！）");
  UI_fire::Say_error_on = true;
}

void Map_UrPredator::lookForMachines() {
  auto* finder = object().find<Find_TagObj>();
  if (!finder) return object().add<Find_TagObj>().Input(Side::Apc, kView);

  const auto isSeen = [this](const Ref<Object>& unit) {
    return isMachine(unit) && (Num == Hall || distance(unit->place(), object().place()) < kSight);
  };
  if (isSeen(Game::Player_obj) || std::ranges::any_of(finder->Tag_obj_all(), isSeen)) Find();
}

// One enemy alone makes no noise that anybody would heed here.
void Map_UrPredator::lookForBrawl() {
  const auto fightsNearby = [](const Ref<Object>& unit) {
    const RoleAttributes* stats = statsOf(unit);
    return stats && !stats->IsNeutral && distance(unit->place(), Game::Player_Pos) < kBrawl;
  };
  if (std::ranges::count_if(Game::Npc_all, fightsNearby) > 1) Find();
}

void Map_UrPredator::reinforce() {
  const auto place = std::ranges::find_if(Npc_obj, [](const Ref<Object>& soldier) { return !soldier; });
  if (Num != Hall && place != Npc_obj.end()) {
    const UnitSlot* const kinds[] = {&Npc_all::Npc_Predator3, &Npc_all::Npc_Predator2, &Npc_all::Npc_Predator1,
                                     &Npc_all::Npc_Predator1, &Npc_all::Npc_Predator1};
    const Object& door = nextDoor();
    *place = sendIntoFight(**anyOf(kinds), door.place());
    if (auto* leaves = door.find<Animator>()) leaves->restart("Open");
    if (Num == PowerFloor) call("快来人啊！", **place);
  }
  if (WarShip_obj) workShip();
}

const Object& Map_UrPredator::nextDoor() const {
  if (Num == Grounds) return *anyOf(Npc_Csys);
  return **std::ranges::min_element(Npc_Csys, {},
                                    [](const Ref<Object>& door) { return distance(door->place(), Game::Player_Pos); });
}

// ---- the war ship ----

// Whoever comes out of the keep during an alarm finds it where he left it. For everybody else the alarm is over.
void Map_UrPredator::findShip() {
  applyStats(WarShip_obj_hp->get<RoleAttributes>());
  const bool isHere = IsFind && WarShip_on && !WarShip_Out &&
                      std::ranges::find(kFromTheKeep, Game::TagOutDian_ID) != std::end(kFromTheKeep);
  if (!isHere) IsFind = WarShip_on = WarShip_Out = false;
  steerShip(WarShip_obj_ComeMovedian, true);
  WarShip_obj->get<Apc_NpcMove>().IsToMax = isHere;
  WarShip_obj->activate(isHere);
}

void Map_UrPredator::steerShip(const std::vector<Ref<Object>>& route, bool stays) {
  auto& helm = WarShip_obj->get<Apc_NpcMove>();
  helm.IsToMax = false;
  helm.temp = 0;
  helm.Move_dian = route;
  helm.No_SetActiveFalse = stays;
}

void Map_UrPredator::workShip() {
  RoleAttributes& ship = WarShip_obj_hp->get<RoleAttributes>();
  if (!WarShip_obj->isActive() && oneIn(3) && !WarShip_on && isHarbourFree()) {
    WarShip_on = true;
    WarShip_Out = false;
    steerShip(WarShip_obj_ComeMovedian, true);
    announceShip("（掠夺者战舰出现了！）", *WarShip_obj);
    WarShip_obj->activate(true);
  }
  if (!WarShip_Out && float(ship.Hp) <= float(ship.Hp_max) * kDrivenOffAt) drivenOff(ship);
}

bool Map_UrPredator::isHarbourFree() const {
  return plain().getInt("Boss_Nilotes_Kill") == 0 && Game::User_Num != kShip && !harboursShip();
}

void Map_UrPredator::drivenOff(RoleAttributes& ship) {
  WarShip_Out = true;
  ship.ClearBuff();
  ship.IsInvincible = ship.IsNeutral = true;
  ship.Hp = int(float(ship.Hp_max) * kDrivenOffAt);
  ship.NpcView();
  WarShip_obj->eachBelow<Npc_autoFire>([](Npc_autoFire& gun) { gun.Stop = true; });
  steerShip(WarShip_obj_OutMovedian, false);
  announceShip("（掠夺者战舰正在离开！）", *WarShip_obj);
}

// ---- the power source ----

void Map_UrPredator::workPower() {
  const bool works = Power_obj->get<RoleAttributes>().Hp > 0;
  Power_obj->get<Animator>().play(works ? "on" : "off");
  if (!works && !isShutDown()) shutDown();
  if (Baozha_timer > 0) explode();
  callForHelp();
}

void Map_UrPredator::shutDown() {
  plain().setInt("Event_UrPredator_Find_Timer", Game_EventTimer::Event_UrPredator_Find_Timer = kShutDownSeconds);
  UI_NpcSay::SayOn("（警报系统已关闭！）");
  Baozha_timer = Power_CallTimer = 3;
  Power_CallTimerRange = kEverywhere;
}

void Map_UrPredator::explode() {
  Baozha_timer -= frameTime();
  if (hasPassed(Baozha_cd, 0.2f))
    instantiate(*Baozha_obj, Power_obj->place() + randomOffset(20, 0.1f), Power_obj->angle());
}

void Map_UrPredator::callForHelp() {
  Power_CallTimer += frameTime();
  RoleAttributes& power = Power_obj->get<RoleAttributes>();
  if (!power.BeHit_On || Power_CallTimer < 3) return;
  power.BeHit_On = false;
  Power_CallTimer = 0;

  for (const Ref<Object>& unit : Game::Npc_all) {
    RoleAttributes* stats = statsOf(unit);
    if (!stats || distance(unit->place(), Power_obj->place()) >= Power_CallTimerRange) continue;
    stats->BeHit_On = stats->IsKeepFight = true;
    if (!oneIn(10)) continue;
    const int words = randomInt(0, 10);
    call(words == 0 ? "不要弄坏电源啊！" : words == 1 ? "是敌人吗？" : "你在干什么？！", *unit);
    if (!Game::IsFire) MainCamera::LookAtTagObj(unit);
  }
}
