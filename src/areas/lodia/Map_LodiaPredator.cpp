#include "areas/lodia/Map_LodiaPredator.h"

#include <utility>

#include "combat/Effects.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "dialogue/Vocabulary.h"
#include "enemies/Npc_all.h"
#include "party/Game_Team.h"

COMPONENT(Map_LodiaPredator);

namespace {

using script::Call, script::Kind;

const DeviceStates locks{"LodiaPredatorDoor_state", 5};
constexpr const char *kCassiaQuest = "FeederTask_00037_Save", *kChassisQuest = "FeederTask_00039_Save";
constexpr int kAlarm = 1, kFlight = 2, kChase = 3, kConfrontation = 4;

const script::Effects effects{{"lodiaLock", {Kind::Number, Kind::Number}, [](const Call& c) {
                                 Map_LodiaPredator::release(c.whole(0), c.whole(1) != 0);
                               }}};

}  // namespace

void Map_LodiaPredator::release(int lock, bool released) {
  locks.set(lock, released);
  Check_Door = true;
}

void Map_LodiaPredator::fields(Fields& f) {
  f("Device_Obj_1F_Left", Device_Obj_1F_Left);
  f("Device_Obj_1F_Right", Device_Obj_1F_Right);
  f("Device_Obj_2F_Centre", Device_Obj_2F_Centre);
  f("Device_Obj_1F_Centre_Left", Device_Obj_1F_Centre_Left);
  f("Device_Obj_1F_Centre_Right", Device_Obj_1F_Centre_Right);
  f("Device_Obj_2F_RotateLadder_0", Device_Obj_2F_RotateLadder_0);
  f("Device_Obj_2F_RotateLadder_6", Device_Obj_2F_RotateLadder_6);
  f("IsLodiaPredator_1F_Left", IsLodiaPredator_1F_Left);
  f("IsLodiaPredator_Top", IsLodiaPredator_Top);
  f("Task_Npc_Pos", Task_Npc_Pos);
  f("Tank_obj", Tank_obj);
  f("Flight", Flight);
}

void Map_LodiaPredator::validate(Problems& problems) {
  for (const auto& panel : {Device_Obj_1F_Left, Device_Obj_1F_Right, Device_Obj_2F_Centre, Device_Obj_1F_Centre_Left,
                            Device_Obj_1F_Centre_Right, Device_Obj_2F_RotateLadder_0, Device_Obj_2F_RotateLadder_6})
    problems.require(!panel || panel->hasSwitch(1), "each of its panels needs a switch 1");
  problems.require(!IsLodiaPredator_Top || Task_Npc_Pos.size() == 4, "the roof needs four places in Task_Npc_Pos");
  if (Flight) requireStates(problems, "Flight", Flight, {"Council", "Run", "Gone"});
}

void Map_LodiaPredator::started() {
  if (plain().has(locks.key)) plain().setText(locks.key, locks.read());
  Check_Door = true;
  letThemFlee();
}

void Map_LodiaPredator::destroyed() {
  if (hasStarted()) letThemFlee();
}

void Map_LodiaPredator::lateFrame() {
  if (std::exchange(Check_Door, false)) Check();
  heed(Device_Obj_1F_Left, LeftWing);
  heed(Device_Obj_1F_Right, RightWing);
  heed(Device_Obj_2F_Centre, Ladder);
  if (Tank_obj && Tank_obj->isActive() && plain().getInt(kChassisQuest) > 1) Tank_obj->activate(false);
  const int stage = plain().getInt(kCassiaQuest);
  playState(Flight, stage < kFlight ? "Council" : stage == kFlight ? "Run" : "Gone");
  if (IsLodiaPredator_Top && !std::exchange(Task_Npc_on, true) && stage == kConfrontation) confront();
}

void Map_LodiaPredator::Check() {
  LodiaPredatorDoor_state = locks.read();
  show(Device_Obj_1F_Left, LeftWing);
  show(Device_Obj_1F_Centre_Left, LeftWing);
  show(Device_Obj_1F_Right, RightWing);
  show(Device_Obj_1F_Centre_Right, RightWing);
  show(Device_Obj_2F_Centre, Ladder);
  show(Device_Obj_2F_RotateLadder_0, Ladder);
  show(Device_Obj_2F_RotateLadder_6, Ladder);
}

void Map_LodiaPredator::show(const Ref<Scene_Device>& panel, Lock lock) const {
  if (!panel) return;
  panel->setSwitch(1, LodiaPredatorDoor_state[lock] == '0');
  panel->Check_on = true;
}

void Map_LodiaPredator::heed(const Ref<Scene_Device>& panel, Lock lock) {
  if (!panel || panel->isSwitchedOn(1) == (LodiaPredatorDoor_state[lock] == '0')) return;
  LodiaPredatorDoor_state[lock] = panel->isSwitchedOn(1) ? '0' : '1';
  plain().setText(locks.key, LodiaPredatorDoor_state);
}

// Whoever cuts their talk short finds them gone all the same.
void Map_LodiaPredator::letThemFlee() const {
  const int stage = plain().getInt(kCassiaQuest);
  if (IsLodiaPredator_1F_Left && (stage == kAlarm || stage == kFlight)) plain().setInt(kCassiaQuest, kChase);
}

void Map_LodiaPredator::confront() const {
  const auto bring = [this](const UnitSlot& unit, int place) {
    instantiate(*unit, Task_Npc_Pos[place]->place(), Task_Npc_Pos[place]->angle());
  };
  bring(Npc_all::Npc_Boss_Cassia, 0);
  if (plain().getInt("Kill_Lolotte") < 1) bring(Npc_all::Npc_Lolotte, 1);
  if (plain().getInt("Kill_Clara") < 1) bring(Npc_all::Npc_Clara, 2);
  if (plain().getInt("Kill_Greg") < 1) bring(Npc_all::Npc_Greg, 3);

  const int cassia = Game_Team::rowOf("Cassia");
  Game_Team::IsKnow(cassia);  // even to whoever has cut their talk short
  MainCamera::LookAtTag(Task_Npc_Pos[0]->place());
  UI_NpcSay::SayOn(Game_Team::Team_ApcName[cassia], Game_Team::Team_ApcIconName[cassia], "可恶！还是追上来了");
}
