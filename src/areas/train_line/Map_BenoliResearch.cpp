#include <algorithm>

#include "areas/objects/Fittings.h"
#include "combat/Effects.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "core/Pacing.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "party/allies/Escorts.h"

namespace {

// A floor of the poisoned institute. Its gas keeps away while the purifier runs, and on the top floor the snake comes
// for Melissa. The code locks remember their state by themselves.
class Map_BenoliResearch : public Component {
 public:
  Ref<Object> Hit_obj;     // the gas
  Ref<Object> Door5F_obj;  // shown while it is shut; the pit lies north of it
  Ref<Object> Apc_SayMelissa_obj, Apc_Melica_pos, Boss_Pos;
  Ref<Object> Apc_Melissa_obj, Apc_Melica_obj, Npc_Boss_KingCobar_1_obj;  // templates

  void fields(Fields& f) override {
    f("Hit_obj", Hit_obj);
    f("Door5F_obj", Door5F_obj);
    f("Apc_SayMelissa_obj", Apc_SayMelissa_obj);
    f("Apc_Melica_pos", Apc_Melica_pos);
    f("Boss_Pos", Boss_Pos);
    f("Apc_Melissa_obj", Apc_Melissa_obj);
    f("Apc_Melica_obj", Apc_Melica_obj);
    f("Npc_Boss_KingCobar_1_obj", Npc_Boss_KingCobar_1_obj);
  }

  void validate(Problems& problems) override {
    if (!Door5F_obj) return;
    problems.require(Boss_Pos && Npc_Boss_KingCobar_1_obj, "the door needs the snake and its place");
    problems.require(Apc_SayMelissa_obj && Apc_Melissa_obj, "the door needs Melissa, standing and fighting");
    problems.require(Apc_Melica_pos && Apc_Melica_obj && Apc_Melica_obj->find<Apc_Melica_1>(),
                     "the door needs Melica and her place");
  }

  // Before anybody has breathed.
  void started() override {
    if (Hit_obj) workTheGas(Game_EventTimer::Save_BenoliResearch_timer);
  }

  void lateFrame() override {
    if (Game::ActionStop) return;
    if (Hit_obj) workTheGas(Game_EventTimer::Save_BenoliResearch_timer);
    const int stage = plain().getInt("FeederTask_00032_Save");
    if (stage < kFight) showIfSet(Apc_SayMelissa_obj, true);
    if (!Door5F_obj) return;

    if (stage == kFight && Door5F_obj->isActive()) releaseTheSnake();
    if (snake) return;  // beaten, it still has to sink
    if (stage != kFight && !Door5F_obj->isActive() && !wouldShutSomebodyIn()) Door5F_obj->activate(true);
    if (stage == kSnakeHasFallen && Apc_Melissa_obj_Tag) takeLeave();
    if (Apc_Melica_obj_Tag && Apc_Melissa_obj_Tag && !UI_NpcSay::NpcSay_on) bringTheSistersTogether();
  }

 private:
  static constexpr int kFight = 3, kSnakeHasFallen = 4;
  static constexpr int kFlickersFrom = 300;  // s left on the purifier

  Ref<Object> snake, Apc_Melissa_obj_Tag, Apc_Melica_obj_Tag;  // those of this visit
  float Hit_CD_temp = 0, Task_1_timer = 0;
  bool Task_1_on = false;  // the fight has had its last word
  bool Task_2_on = false;  // the sisters have met

  static void mark(Object& person) { spawnPrefab("Tip_Find_obj", person.place()).parent(&person); }

  void workTheGas(int secondsLeft) {
    if (secondsLeft > kFlickersFrom) {
      Hit_obj->activate(false);
    } else if (secondsLeft >= 1) {
      const int Hit_CD = clamp(secondsLeft / 30, 2, 10);
      Hit_CD_temp += frameTime();
      if (Hit_CD_temp <= float(Hit_CD)) return;
      Hit_CD_temp = 0;
      Hit_obj->activate(!Hit_obj->isActive());
    } else if (!Hit_obj->isActive()) {
      Hit_obj->activate(true);
      UI_NpcSay::SayOn("空气净化装置停止了……");
    }
  }

  void releaseTheSnake() {
    Door5F_obj->activate(false);
    snake = instantiate(*Npc_Boss_KingCobar_1_obj, Boss_Pos->place(), Npc_Boss_KingCobar_1_obj->angle(), &object());
    Apc_SayMelissa_obj->activate(false);
    Apc_Melissa_obj_Tag =
        instantiate(*Apc_Melissa_obj, Apc_SayMelissa_obj->place(), Apc_SayMelissa_obj->angle(), &object());
    mark(*Apc_Melissa_obj_Tag);
  }

  // There is no other way out of the pit's chamber, neither for him nor for his companions and Melissa.
  bool wouldShutSomebodyIn() const {
    const float threshold = Door5F_obj->place().y - 1;
    return Game::Player_Pos.y > threshold ||
           std::ranges::any_of(peekTagged(Tag::Apc), [=](const Object* ally) { return ally->place().y > threshold; });
  }

  void takeLeave() {
    Object& melissa = *Apc_Melissa_obj_Tag;
    const bool isDown = melissa.get<RoleAttributes>().Hp < 1;
    if (Task_1_on) {
      if (!isDown && !UI_NpcSay::NpcSay_on) destroy(melissa);
      return;
    }
    if (!hasPassed(Task_1_timer, 2)) return;

    Task_1_on = true;
    MainCamera::LookAtTag(melissa.place());
    UI_NpcSay::Say(isDown ? 100115 : 100114);
    if (!isDown) return;
    Apc_Melica_obj_Tag = instantiate(*Apc_Melica_obj, Apc_Melica_pos->place(), 0, &object());
    Apc_Melica_obj_Tag->get<Apc_Melica_1>().Tag_obj = melissa;
    MainCamera::LookAtTag(Apc_Melica_obj_Tag->place());
    mark(*Apc_Melica_obj_Tag);
  }

  void bringTheSistersTogether() {
    if (Task_2_on) {
      destroy(*Apc_Melica_obj_Tag);
      destroy(*Apc_Melissa_obj_Tag);
    } else if (distance(Apc_Melica_obj_Tag->place(), Apc_Melissa_obj_Tag->place()) <= 3) {
      Task_2_on = true;
      UI_NpcSay::Say(100116);
      MainCamera::LookAtTag(Apc_Melica_obj_Tag->place());
    }
  }
};
COMPONENT(Map_BenoliResearch);

}  // namespace
