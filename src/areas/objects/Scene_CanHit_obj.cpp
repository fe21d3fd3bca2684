#include "areas/objects/Scene_CanHit_obj.h"

#include "areas/objects/Fittings.h"
#include "combat/Effects.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/Npc_all.h"
#include "items/Game_Items.h"

COMPONENT(Scene_CanHit_obj);

namespace {

void drop(const std::string& item, int rarity) {
  if (!item.empty() && oneIn(rarity)) Game_Items::Get_Items(item, 1, false);
}

}  // namespace

void Scene_CanHit_obj::fields(Fields& f) {
  f("UserType", UserType);
  f("Name", Name);
  f("IconName", IconName);
  f("Hp", Hp);
  f("Def", Def);
  f("BodySize", BodySize);
  f("IsInLandAndWater", IsInLandAndWater);
  f("Effect_obj", Effect_obj);
  f("Add_obj", Add_obj);
  f("SetActive_obj", SetActive_obj);
  f("ItemsName", ItemsName);
  f("ItemsRollMax", ItemsRollMax);
  f("ItemsName_2", ItemsName_2);
  f("ItemsRollMax_2", ItemsRollMax_2);
  f("ItemsName_3", ItemsName_3);
  f("ItemsRollMax_3", ItemsRollMax_3);
  f("Npc_ID", Npc_ID);
  f("NpcRollMax", NpcRollMax);
  f("Say", Say);
  f("TaskID", TaskID);
  f("Task_Value", Task_Value);
}

void Scene_CanHit_obj::validate(Problems& problems) {
  problems.require(object().find<Collider>(), "needs a collider to be hit");
  for (const std::string& item : {ItemsName, ItemsName_2, ItemsName_3})
    problems.require(item.empty() || Game_Items::isItem(item), "there is no item " + item);
  problems.require(Npc_ID >= 0 && Npc_ID < Npc_all::slotCount(), join("there is no unit slot ", Npc_ID));
  problems.require(!SetActive_obj || SetActive_obj->findAbove<Scene_CanHit_obj>() != this,
                   "SetActive_obj would go with the prop: it must stand beside it");
}

void Scene_CanHit_obj::started() {
  if (UserType.empty()) UserType = UnitKind::Scene;
  if (Name.empty()) Name = "--";
  if (Hp == 0) Hp = 1000;
  if (BodySize == 0) BodySize = 5;
  showIfSet(SetActive_obj, false);

  RoleAttributes& stats = statsOf(object()) ? *statsOf(object()) : object().add<RoleAttributes>();
  stats.IsScene = true;
  stats.IsInLandAndWater = IsInLandAndWater;
  stats.Input(UserType, Name, IconName, Hp, false, false, false, false, BodySize, Def, 0, 0, 0);
}

void Scene_CanHit_obj::lateFrame() {
  if (!Game::ActionStop && object().get<RoleAttributes>().Hp < 1) breakUp();
}

void Scene_CanHit_obj::breakUp() {
  Object& self = object();
  spawnAt(Effect_obj, self);
  spawnAt(Add_obj, self);
  showIfSet(SetActive_obj, true);
  drop(ItemsName, ItemsRollMax);
  drop(ItemsName_2, ItemsRollMax_2);
  drop(ItemsName_3, ItemsRollMax_3);
  if (Npc_ID != 0 && oneIn(NpcRollMax)) Npc_all::Npc_Instantiate(Npc_ID, self.place(), self.angle());
  if (!Say.empty()) {
    UI_NpcSay::SayOn(Say);
    MainCamera::LookAtTag(self.place());
  }
  if (!TaskID.empty() && plain().getInt(TaskID) < Task_Value) plain().setInt(TaskID, Task_Value);
  destroy(self);
}
