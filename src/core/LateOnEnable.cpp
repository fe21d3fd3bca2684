#include "core/LateOnEnable.h"

#include <algorithm>

#include "core/Game.h"
#include "core/Pacing.h"
#include "engine/draw/sprite.h"
#include "engine/ui/widget.h"

COMPONENT(LateOnEnable);

namespace {

// By id. They start in this order, and run in it in every phase. An empty name is an id that nobody has.
constexpr const char* kMainComponents[] = {
    // clang-format off
    /*  0 */ "Player_Zhupao", "Player_Fupao", "Player_SE", "Player_Cpu", "Player_Power",
    /*  5 */ "Player_Chassis", "MainCamera", "Game", "Game_Save", "Game_MusicSet",
    /* 10 */ "Game_TankWeapon", "Game_Items", "Game_Hunter", "Game_Team", "Game_TeamEmail",
    /* 15 */ "Game_Pet", "Game_ToScene", "Game_EventTimer", "FeederTask_all", "",
    /* 20 */ "UI_All", "UI_fire", "UI_qv_tank", "UI_qv_town", "",
    /* 25 */ "UI_NpcSay", "UI_2Jqv", "UI_2Jqv_TankWeaponList", "UI_2Jqv_TankItems", "UI_2Jqv_TankSupply",
    /* 30 */ "UI_2Jqv_TankReform", "UI_2Jqv_TankRepair", "UI_2Jqv_TankWeapon", "UI_2Jqv_TankTrailer", "UI_2Jqv_Items",
    /* 35 */ "UI_2Jqv_Hotel", "UI_2Jqv_Human", "UI_2Jqv_HumanItems", "", "UI_2Jqv_Hunter",
    /* 40 */ "UI_2Jqv_TaskList", "UI_2Jqv_TeamEmail", "UI_2Jqv_SetKeyCode", "UI_2Jqv_Pet", "UI_2Jqv_TankRent",
    /* 45 */ "UI_2Jqv_TankReformChassis", "UI_2Jqv_GameExchange", "UI_3Jqv_ItemsUse", "UI_3Jqv_ReName",
             "UI_3Jqv_SkillList",
    /* 50 */ "UI_3Jqv_Repairkit", "UI_3Jqv_Mima", "UI_3Jqv_HumanWeapon", "UI_button_ads", "UI_Scene_Transfer",
    /* 55 */ "UI_Scene_Lift", "Map_InTrain", "ShakeCamera", "", "Human_Weapon_all",
    /* 60 */ "SpecificObject_all", "Player_Tow", "InitializeAds",
    // clang-format on
};

Component* findInTree(const Object& root, const Type& type) {
  Component* found = root.find(type);
  for (std::size_t i = 0; !found && i < root.children().size(); ++i) found = findInTree(*root.children()[i], type);
  return found;
}

// One step through a list: an object is switched on in one frame and passed in the next. True when all are through.
bool activateNext(const std::vector<Ref<Object>>& list, std::size_t& next) {
  if (next >= list.size()) return true;
  if (list[next] && !list[next]->ownActive())
    list[next]->activate(true);
  else
    ++next;
  return false;
}

}  // namespace

void LateOnEnable::fields(Fields& f) {
  f("Mian_obj", Mian_obj);
  f("List_BeforeMianScript", List_BeforeMianScript);
  f("List_AfterMianScript", List_AfterMianScript);
  f("Start_obj_1", Start_obj_1);
  f("Start_obj_2", Start_obj_2);
}

// Not at its start: the others must be off before the engine has seen them on.
void LateOnEnable::created() {
  IsLoadOver = false;
  Set(false, 0);
  paintCover();
}

void LateOnEnable::frame() {
  if (IsLoadOver) return;
  if (List_AfterMianScript_LoadOver && Game::Scene_TagObj) fadeCover();

  if (!on) on = hasPassed(Timer, 1);
  if (on && !List_BeforeMianScript_LoadOver) {
    List_BeforeMianScript_LoadOver = activateNext(List_BeforeMianScript, List_BeforeMianScript_num);
    if (List_BeforeMianScript_LoadOver) Set(true, 0);
  }
  if (MianScript_LoadOver && !List_AfterMianScript_LoadOver)
    List_AfterMianScript_LoadOver = activateNext(List_AfterMianScript, List_AfterMianScript_num);
}

// A screen's controller may sit on its panel, beside the main object.
void LateOnEnable::Set(bool state, int ListID) {
  for (const char* name : std::span(kMainComponents).subspan(ListID)) {
    const Type* type = Type::named(name);
    if (!type) continue;
    Component* component = Mian_obj->find(*type);
    if (!component) component = findInTree(Mian_obj->root(), *type);
    if (component) component->enable(state);
  }
  MianScript_LoadOver = state;
}

void LateOnEnable::paintCover() {
  Start_obj_1->get<Sprite>().colour = {1, 1, 1, Start_a};
  Start_obj_2->get<ui::Panel>().alpha = std::max(Start_a, 0.f);
}

void LateOnEnable::fadeCover() {
  if (Start_a > 0) {
    Start_a -= frameTime();
    return paintCover();
  }
  IsLoadOver = true;
  Start_obj_1->activate(false);
  Start_obj_2->activate(false);
}
