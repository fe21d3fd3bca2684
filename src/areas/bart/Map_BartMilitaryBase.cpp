#include "areas/bart/Map_BartMilitaryBase.h"

#include <algorithm>

#include "areas/objects/Doors.h"
#include "areas/objects/Fittings.h"
#include "areas/objects/Scene_DefenseDevice_obj.h"
#include "areas/objects/Scene_Device.h"
#include "areas/objects/Scene_JopUse_obj.h"
#include "bosses/story/StoryBoss.h"
#include "combat/Effects.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/view/MainCamera.h"
#include "core/view/ShakeCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/Npc_all.h"
#include "engine/sound.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"

COMPONENT(Map_BartMilitaryBase);

namespace {

constexpr const char* kQuest = "FeederTask_00034_Save";
constexpr const char* kExpedition = "FeederTask_00035_Save";
constexpr int kUnitSwitches = 3, kCallSwitches = 4;
constexpr float kArrivalSeconds = 3, kGrowth = 0.2f;

// Where a platform waits for those who come from above, and where for all others.
struct Shaft {
  const char* fromAbove;
  Vec2 upperEnd, lowerEnd;

  void place(const Ref<Object>& platform) const {
    if (!platform) return;
    const bool above = Game::TagOutDian_ID == fromAbove;
    platform->local({above ? upperEnd : lowerEnd, above ? 0.f : 180.f, platform->localScale()});
  }
};
constexpr Shaft k6F{"OutDian_Scene_BartMilitaryBaseB5F_To_BartMilitaryBaseB6F", {0, -6.8f}, {0, 37.6f}};
constexpr Shaft k7F{"OutDian_Scene_BartMilitaryBaseB6F_To_BartMilitaryBaseB7F", {0, -41.6f}, {0, 37.6f}};

void setStage(int stage) {
  plain().setInt(kQuest, stage);
  Map_BartMilitaryBase::Task_value = stage;
}

bool areOn(const Scene_Device& panel, int switches) {
  for (int number = 1; number <= switches; ++number)
    if (!panel.isSwitchedOn(number)) return false;
  return true;
}

void grow(const Ref<Object>& thing) {
  if (!thing) return;
  const float size = std::min(thing->localScale().x + kGrowth * frameTime(), 1.f);
  thing->localScale(size);
}

}  // namespace

void Map_BartMilitaryBase::fields(Fields& f) {
  f("F_ID", F_ID);
  f("Obj_1F_DoorOpen", Obj_1F_DoorOpen);
  f("Obj_1F_DoorClose", Obj_1F_DoorClose);
  f("Effect_Baozha_obj", Effect_Baozha_obj);
  f("Effect_Baozha_pos_obj", Effect_Baozha_pos_obj);
  f("DefenseDevice_obj", DefenseDevice_obj);
  f("Light_Lift", Light_Lift);
  f("Light_Power_5F", Light_Power_5F);
  f("Boss_DefenseDevicePaotai_pos", Boss_DefenseDevicePaotai_pos);
  f("DoorByTagObj_obj", DoorByTagObj_obj);
  f("Device_obj_1_4F", Device_obj_1_4F);
  f("Device_obj_2_4F", Device_obj_2_4F);
  f("DeviceJobUse_obj_1_4F", DeviceJobUse_obj_1_4F);
  f("DeviceJobUse_obj_2_4F", DeviceJobUse_obj_2_4F);
  f("MobileStation_obj_6F", MobileStation_obj_6F);
  f("MobileStation_obj_7F", MobileStation_obj_7F);
  f("Device_obj", Device_obj);
  f("Boss_pos", Boss_pos);
  f("Boss_MobileStation_obj", Boss_MobileStation_obj);
}

void Map_BartMilitaryBase::validate(Problems& problems) {
  problems.require(!Obj_1F_DoorClose || (Effect_Baozha_obj && !Effect_Baozha_pos_obj.empty()),
                   "a sealed passage needs its charges and their Effect_Baozha_obj");
  for (const Ref<Animator>& lamp : Light_Lift) requireStates(problems, "Light_Lift", lamp, {"lift_on", "lift_off"});
  for (const Ref<Animator>& lamp : Light_Power_5F) requireStates(problems, "Light_Power_5F", lamp, {"on", "off"});

  problems.require(bool(Device_obj_1_4F) == bool(Device_obj_2_4F), "there are two power units, or none");
  for (const auto& [panel, repairs] :
       {std::pair(Device_obj_1_4F, DeviceJobUse_obj_1_4F), std::pair(Device_obj_2_4F, DeviceJobUse_obj_2_4F)}) {
    problems.require(!panel || panel->hasSwitch(kUnitSwitches), "a power unit has three switches");
    problems.require(!panel || repairs.size() > 1, "a power unit needs work spots from entry 1 on");
    for (std::size_t i = 1; i < repairs.size(); ++i) problems.require(bool(repairs[i]), join("no work spot ", i));
  }
  problems.require(!Device_obj || Device_obj->hasSwitch(kCallSwitches), "Device_obj needs four switches");
  problems.require(!Boss_MobileStation_obj || Boss_MobileStation_obj->find<Sound>(),
                   "Boss_MobileStation_obj needs the sound of its arrival");
}

void Map_BartMilitaryBase::started() {
  check();
  if (Boss_DefenseDevicePaotai_pos)
    Boss_DefenseDevicePaotai_obj = spawnAt(Npc_all::Npc_Boss_DefenseDevicePaotai.get(), *Boss_DefenseDevicePaotai_pos);
  k6F.place(MobileStation_obj_6F);
  k7F.place(MobileStation_obj_7F);
  if (Boss_MobileStation_obj) prepareGuardian();
}

// It also runs while the world stands still.
void Map_BartMilitaryBase::check() {
  Task_value = plain().getInt(kQuest);
  const bool powered = Task_value >= kPowered;
  showIfSet(Obj_1F_DoorOpen, Task_value >= kOpen);
  showIfSet(Obj_1F_DoorClose, Task_value < kOpen);
  if (Effect_Baozha_obj && Task_value < kBlasting) watchCharges();
  if (Effect_Baozha_obj && Task_value == kBlasting) blast();

  for (const Ref<Animator>& lamp : Light_Lift) lamp->play(powered ? "lift_on" : "lift_off");
  for (const Ref<Animator>& lamp : Light_Power_5F) lamp->play(powered ? "on" : "off");
  if (F_ID >= 1 && F_ID <= 4) Game::LimitOfVision = !powered;
  for (const Ref<Scene_DefenseDevice_obj>& hatch : DefenseDevice_obj) arm(*hatch);

  if (Device_obj_1_4F && hasPassed(timer_4F, 1)) {
    watch({*Device_obj_1_4F, DeviceJobUse_obj_1_4F, kFirstUnit, kSecondUnit});
    watch({*Device_obj_2_4F, DeviceJobUse_obj_2_4F, kSecondUnit, kFirstUnit});
  }
  wakeMachine();
  if (Boss_MobileStation_obj && !On_over_8F) raiseGuardian();
}

// ---- 1F: the sealed passage ----

void Map_BartMilitaryBase::watchCharges() {
  if (!hasPassed(Baozha_cd, 1) || std::ranges::all_of(Effect_Baozha_pos_obj, &Ref<Object>::operator bool)) return;
  setStage(kBlasting);
  UI_NpcSay::NpcSay_on = false;  // nobody finishes his sentence
  UI_NpcSay::SayOn("？？？", UI_NpcSay::BlankIcon, "****！谁干的！大家快闪开！");
}

void Map_BartMilitaryBase::blast() {
  if (!hasPassed(Baozha_cd, 0.5f) || !Obj_1F_DoorClose) return;
  Baozha_cd = float(randomInt(0, 30)) * 0.1f;
  const auto next = std::ranges::find_if(Effect_Baozha_pos_obj, &Ref<Object>::operator bool);
  if (next == Effect_Baozha_pos_obj.end()) return openPassage();

  spawnAt(Effect_Baozha_obj, **next);
  MainCamera::LookAtTag((*next)->place());
  destroy(*next);
  Game::BulletTime_on = true;
  ShakeCamera::quake(8);
}

void Map_BartMilitaryBase::openPassage() {
  setStage(kOpen);
  plain().setInt(kExpedition, 1);
  UI_NpcSay::SayOn("（成功炸开了通道！）");
}

// ---- what the power does ----

void Map_BartMilitaryBase::arm(Scene_DefenseDevice_obj& hatch) const {
  hatch.on = Task_value >= kPowered;
  hatch.isFire = true;
  hatch.Npc_ID = 0;
  hatch.Npc_obj = Npc_all::Npc_FlightGuard.get();
  hatch.Npc_Max = 3;
  hatch.CD = 10;
}

// Whichever unit is started second brings the power back.
void Map_BartMilitaryBase::watch(const PowerUnit& unit) {
  Scene_Device& panel = unit.panel;
  const auto repairs = std::span(unit.repairs).subspan(1);
  if (Task_value >= kPowered || Task_value == unit.ownStage) {
    if (!panel.CanSet) return;
    for (const Ref<Scene_JopUse_obj>& repair : repairs) repair->Finish = true;
    for (int number = 1; number <= kUnitSwitches; ++number) panel.setSwitch(number, true);
    panel.Is_on = panel.Check_on = true;
    panel.CanSet = false;
    return;
  }

  if (!panel.Is_on) panel.Is_on = std::ranges::all_of(repairs, [](const auto& repair) { return repair->Finish; });
  if (!areOn(panel, kUnitSwitches)) return;
  panel.CanSet = false;
  setStage(Task_value == unit.otherStage ? int(kPowered) : unit.ownStage);
  UI_NpcSay::SayOn("（成功启动电源！）");
  UI_fire::Say_Chongdian1_on = true;
}

// ---- the two guardians ----

void Map_BartMilitaryBase::wakeMachine() const {
  if (!Boss_DefenseDevicePaotai_obj || !DoorByTagObj_obj || !DoorByTagObj_obj->on) return;
  if (auto* machine = Boss_DefenseDevicePaotai_obj->findBelow<StoryBoss>()) machine->on = true;
}

void Map_BartMilitaryBase::prepareGuardian() {
  if (Boss_pos) Boss_obj = spawnAt(Npc_all::Npc_Boss_DefensiveArmor.get(), *Boss_pos);
  for (const Ref<Object>& hidden : {Boss_obj, Boss_MobileStation_obj})
    if (hidden) hidden->localScale(0);
}

void Map_BartMilitaryBase::raiseGuardian() {
  Sound& hoist = Boss_MobileStation_obj->get<Sound>();
  if (!On_8F) {
    if (!Device_obj || !areOn(*Device_obj, kCallSwitches) || UI_All::Scene_Device_on) return;
    On_8F = true;
    MainCamera::LookAtTag(Boss_MobileStation_obj->place());
    return;
  }

  if (!hasPassed(Boss_timer, kArrivalSeconds)) {
    ShakeCamera::quake(12);
    grow(Boss_obj);
    grow(Boss_MobileStation_obj);
    hoist.mute = false;
    return;
  }
  for (const Ref<Object>& risen : {Boss_obj, Boss_MobileStation_obj})
    if (risen) risen->localScale(1);
  hoist.mute = true;
  UI_fire::Say_MetalHit_on = true;
  On_over_8F = true;
}
