// The besieged town and its arsenal.
#include <algorithm>
#include <cstdio>
#include <ranges>

#include "areas/objects/DeviceMemory.h"
#include "areas/objects/Fittings.h"
#include "areas/objects/Scene_Device.h"
#include "combat/aim/Find_FollowTagObj.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/behaviours/Lifetimes.h"
#include "dialogue/Apc_NpcSay.h"
#include "enemies/Npc_all.h"
#include "engine/draw/world_text.h"
#include "hud/UI_fire.h"

namespace {

const DeviceStates panels{"CarlaArsenalDoor_state", 30};  // '1': the switch is off

constexpr const char *kNestQuest = "FeederTask_00040_Save", *kDoctorQuest = "FeederTask_00041_Save",
                     *kTableQuest = "FeederTask_00046_Save", *kGoods = "Carla_Arsenal_NumberOfGoods";
constexpr int kQueenDead = 1, kNestClosed = 2, kRoomsOpen = 1, kTableCleared = 3;

float toPlayer(const Ref<Object>& point) { return distance(point->place(), Game::Player_Pos); }

}  // namespace

// Until the ants' queen is dead, six tanks hold the town's gate; those that fall are replaced, and every few minutes a
// wave comes out of the hills farthest from the player. The arsenal opens when the nest is closed. Its panels remember
// their switches, its boards count what has gone down the shaft. An area gives only what it has of all this.
class Map_Carla : public Component {
 public:
  std::vector<Ref<Object>> Instantiate_Pos;           // where waves come from; with them the area is under siege
  std::vector<Ref<Object>> ApcStart_Instantiate_Pos;  // a tank stands at each,
  std::vector<Ref<Object>> Apc_Instantiate_Pos;       // and its replacement comes from one of these

  Ref<Object> Arsenal_Langan_obj, Arsenal_Door_Open_obj, Arsenal_Door_Close_obj;
  std::vector<Ref<Apc_NpcSay>> Arsenal_CountingBoard_obj;
  std::vector<Ref<WorldText>> Arsenal_CountingBoard_Text_obj;
  Ref<Auto_Destroy> Arsenal_autoDestory;  // the shaft

  Ref<Object> ArsenalDoctor_Outdian_obj;  // the arrival by the back way, which opens the doctors' rooms
  Ref<Object> ArsenalDoctor_Langan_obj;
  Ref<Object> ArsenalDoctor_Door_Open_obj1, ArsenalDoctor_Door_Close_obj1;
  Ref<Object> ArsenalDoctor_Door_Open_obj2, ArsenalDoctor_Door_Close_obj2;
  Ref<Scene_Device> Device_Obj_ArsenalDoctor, Device_Obj_ArsenalB2F_1, Device_Obj_ArsenalB2F_2;
  Ref<Scene_Device> Device_Obj_ArsenalDoctor_1, Device_Obj_ArsenalDoctor_2, Device_Obj_ArsenalDoctor_3;
  Ref<Object> TankArsenal_DecomposeTabel_on_obj, TankArsenal_DecomposeTabel_off_obj;

  void fields(Fields& f) override {
    f("Instantiate_Pos", Instantiate_Pos);
    f("ApcStart_Instantiate_Pos", ApcStart_Instantiate_Pos);
    f("Apc_Instantiate_Pos", Apc_Instantiate_Pos);
    f("Arsenal_Langan_obj", Arsenal_Langan_obj);
    f("Arsenal_Door_Open_obj", Arsenal_Door_Open_obj);
    f("Arsenal_Door_Close_obj", Arsenal_Door_Close_obj);
    f("Arsenal_CountingBoard_obj", Arsenal_CountingBoard_obj);
    f("Arsenal_CountingBoard_Text_obj", Arsenal_CountingBoard_Text_obj);
    f("Arsenal_autoDestory", Arsenal_autoDestory);
    f("ArsenalDoctor_Outdian_obj", ArsenalDoctor_Outdian_obj);
    f("ArsenalDoctor_Langan_obj", ArsenalDoctor_Langan_obj);
    f("ArsenalDoctor_Door_Open_obj1", ArsenalDoctor_Door_Open_obj1);
    f("ArsenalDoctor_Door_Close_obj1", ArsenalDoctor_Door_Close_obj1);
    f("ArsenalDoctor_Door_Open_obj2", ArsenalDoctor_Door_Open_obj2);
    f("ArsenalDoctor_Door_Close_obj2", ArsenalDoctor_Door_Close_obj2);
    f("Device_Obj_ArsenalDoctor", Device_Obj_ArsenalDoctor);
    f("Device_Obj_ArsenalB2F_1", Device_Obj_ArsenalB2F_1);
    f("Device_Obj_ArsenalB2F_2", Device_Obj_ArsenalB2F_2);
    f("Device_Obj_ArsenalDoctor_1", Device_Obj_ArsenalDoctor_1);
    f("Device_Obj_ArsenalDoctor_2", Device_Obj_ArsenalDoctor_2);
    f("Device_Obj_ArsenalDoctor_3", Device_Obj_ArsenalDoctor_3);
    f("TankArsenal_DecomposeTabel_on_obj", TankArsenal_DecomposeTabel_on_obj);
    f("TankArsenal_DecomposeTabel_off_obj", TankArsenal_DecomposeTabel_off_obj);
  }

  void validate(Problems& problems) override {
    problems.require(Instantiate_Pos.empty() || !Apc_Instantiate_Pos.empty(), "a siege needs Apc_Instantiate_Pos");
    for (const Ref<Apc_NpcSay>& board : Arsenal_CountingBoard_obj)
      problems.require(board && !board->PasserbySay_Roll.empty(), "a counting board needs a PasserbySay_Roll");
    eachSwitch([&](const Scene_Device& panel, int number, int) {
      problems.require(panel.hasSwitch(number), join("the panel ", panel.object().name, " needs a switch ", number));
    });
  }

  void started() override {
    CarlaArsenalDoor_state = panels.read();
    plain().setText(panels.key, CarlaArsenalDoor_state);
    if (!Instantiate_Pos.empty()) manTheGate();
    showArsenalGate();
    if (Arsenal_autoDestory) showGoods();
    showDoctorsRooms();
    eachSwitch([&](Scene_Device& panel, int number, int character) {
      panel.setSwitch(number, CarlaArsenalDoor_state[character] == '0');
      panel.Check_on = true;
    });
  }

  void lateFrame() override {
    if (Game::ActionStop) return;
    if (!Instantiate_Pos.empty() && plain().getInt(kNestQuest) < kQueenDead) besiege();
    eachSwitch([&](const Scene_Device& panel, int number, int character) {
      const char now = panel.isSwitchedOn(number) ? '0' : '1';
      if (now == CarlaArsenalDoor_state[character]) return;
      CarlaArsenalDoor_state[character] = now;
      plain().setText(panels.key, CarlaArsenalDoor_state);
    });
    if (Arsenal_autoDestory && Arsenal_autoDestory->Destroy_value != Arsenal_autoDestory_BeforeNum) countGoods();
    showTable();
  }

 private:
  static constexpr int kFirstModel = 3;  // tanks; the others are of the second model
  static constexpr int kMostInWave = 6, kMostReplaced = 2;
  static constexpr float kWaveSeconds = 300, kReplacementSeconds = 30;

  // ---- the siege ----

  void manTheGate() {
    for (const Ref<Object>& post : ApcStart_Instantiate_Pos) {
      Apc_List.emplace_back();
      putTank(Apc_List.size() - 1, *post);
    }
    if (plain().getInt(kNestQuest) < kQueenDead) Instantiate_cd = headStart(15);
  }

  // Between two fights it goes back to its own post.
  Object& putTank(std::size_t slot, const Object& place) {
    const UnitSlot& model = slot < kFirstModel ? Npc_all::Apc_autoTank_1 : Npc_all::Apc_autoTank_2;
    Object& tank = instantiate(*model, place.place(), place.angle());
    tank.get<Find_FollowTagObj>().FollowTagObj = ApcStart_Instantiate_Pos[slot];
    Apc_List[slot] = tank;
    return tank;
  }

  // Nights are worse.
  static float headStart(int most) { return 10.f * float(randomInt(0, most)) * (Game::InNight_on ? 2 : 1); }

  void besiege() {
    if (hasPassed(Apc_Instantiate_cd, kReplacementSeconds)) replaceFallen();
    if (!hasPassed(Instantiate_cd, kWaveSeconds)) return;
    Instantiate_cd = headStart(30);
    sendWave();
  }

  void replaceFallen() {
    const Object& post = **std::ranges::min_element(Apc_Instantiate_Pos | std::views::reverse, {}, toPlayer);
    int Apc_Instantiate_value = 0;
    for (std::size_t slot = 0; slot < Apc_List.size() && Apc_Instantiate_value < kMostReplaced; ++slot) {
      if (Apc_List[slot]) continue;
      ++Apc_Instantiate_value;
      Object& tank = putTank(slot, post);
      tank.get<RoleAttributes>().IsKeepFight = true;
      UI_fire::Tip(UI_fire::Color_White, "让开！", tank.place(), 2);
    }
  }

  void sendWave() {
    const Object& hole = **std::ranges::max_element(Instantiate_Pos | std::views::reverse, {}, toPlayer);
    bool hasElite = oneIn(2);
    int Instantiate_value = 0;
    for (Ref<Object>& Npc : Npc_List) {
      if (Npc || Instantiate_value == kMostInWave) continue;
      ++Instantiate_value;
      Npc = instantiate(*(std::exchange(hasElite, false) ? elite() : worker()), hole.place(), hole.angle());
      Npc->get<RoleAttributes>().IsKeepFight = true;
    }
  }

  static const UnitSlot& elite() { return oneIn(2) ? Npc_all::Npc_CometAnt : Npc_all::Npc_KnightAnt; }
  static const UnitSlot& worker() {
    return oneIn(4) ? Npc_all::Npc_ant_3 : oneIn(2) ? Npc_all::Npc_ant_2 : Npc_all::Npc_ant_1;
  }

  // ---- the arsenal ----

  void showArsenalGate() const {
    const bool isOpen = plain().getInt(kNestQuest) >= kNestClosed;
    showIfSet(Arsenal_Langan_obj, !isOpen);
    showIfSet(Arsenal_Door_Open_obj, isOpen);
    showIfSet(Arsenal_Door_Close_obj, !isOpen);
  }

  void countGoods() {
    Arsenal_autoDestory_BeforeNum = Arsenal_autoDestory->Destroy_value;
    plain().setInt(kGoods, clamp(plain().getInt(kGoods), 0, 999'999'998) + 1);
    showGoods();
  }

  void showGoods() const {
    char count[16];
    std::snprintf(count, sizeof count, "%09d", clamp(plain().getInt(kGoods), 0, 999'999'999));
    for (const Ref<Apc_NpcSay>& board : Arsenal_CountingBoard_obj)
      board->PasserbySay_Roll.front() = join("（", count, "）");
    for (const Ref<WorldText>& board : Arsenal_CountingBoard_Text_obj) board->text = count;
  }

  void showDoctorsRooms() const {
    if (ArsenalDoctor_Outdian_obj && ArsenalDoctor_Outdian_obj->name == Game::TagOutDian_ID &&
        plain().getInt(kDoctorQuest) < kRoomsOpen)
      plain().setInt(kDoctorQuest, kRoomsOpen);
    const bool areOpen = plain().getInt(kDoctorQuest) >= kRoomsOpen;
    showIfSet(ArsenalDoctor_Langan_obj, !areOpen && CarlaArsenalDoor_state.front() == '0');
    showIfSet(ArsenalDoctor_Door_Open_obj1, areOpen);
    showIfSet(ArsenalDoctor_Door_Open_obj2, areOpen);
    showIfSet(ArsenalDoctor_Door_Close_obj1, !areOpen);
    showIfSet(ArsenalDoctor_Door_Close_obj2, !areOpen);
  }

  // While the wreck is on its way, the table stays as it is.
  void showTable() const {
    const int stage = plain().getInt(kTableQuest);
    if (stage > 0 && stage < kTableCleared) return;
    showIfSet(TankArsenal_DecomposeTabel_on_obj, stage >= kTableCleared);
    showIfSet(TankArsenal_DecomposeTabel_off_obj, stage < kTableCleared);
  }

  // Calls act(panel, switch, character of the stored text).
  void eachSwitch(const auto& act) const {
    const struct {
      const Ref<Scene_Device>& panel;
      int switches, firstCharacter;
    } banks[] = {{Device_Obj_ArsenalDoctor, 1, 0},    {Device_Obj_ArsenalB2F_1, 4, 1},
                 {Device_Obj_ArsenalB2F_2, 4, 5},     {Device_Obj_ArsenalDoctor_1, 1, 9},
                 {Device_Obj_ArsenalDoctor_2, 1, 10}, {Device_Obj_ArsenalDoctor_3, 1, 11}};
    for (const auto& bank : banks)
      for (int number = 1; bank.panel && number <= bank.switches; ++number)
        act(*bank.panel, number, bank.firstCharacter + number - 1);
  }

  std::array<Ref<Object>, 20> Npc_List;  // the ants of the waves that still live
  float Instantiate_cd = 0;              // s toward the next wave
  std::vector<Ref<Object>> Apc_List;     // the tanks, by their posts
  float Apc_Instantiate_cd = 0;
  int Arsenal_autoDestory_BeforeNum = 0;
  std::string CarlaArsenalDoor_state;
};
COMPONENT(Map_Carla);
