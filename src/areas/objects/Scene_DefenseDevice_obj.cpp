#include "areas/objects/Scene_DefenseDevice_obj.h"

#include "areas/objects/Fittings.h"
#include "combat/Effects.h"
#include "combat/aim/Find_TagObj.h"
#include "core/Pacing.h"
#include "enemies/Npc_all.h"
#include "engine/sound.h"
#include "hud/UI_fire.h"

COMPONENT(Scene_DefenseDevice_obj);

void Scene_DefenseDevice_obj::fields(Fields& f) {
  f("on", on);
  f("isFire", isFire);
  f("light_red", light_red);
  f("light_blue", light_blue);
  f("an_door", an_door);
  f("Npc_ID", Npc_ID);
  f("Npc_obj", Npc_obj);
  f("Npc_Max", Npc_Max);
  f("CD", CD);
}

void Scene_DefenseDevice_obj::validate(Problems& problems) {
  requireStates(problems, "an_door", an_door, {"toon", "tooff"});
  problems.require(Npc_ID >= 0 && Npc_ID < Npc_all::slotCount(), join("there is no unit slot ", Npc_ID));
}

void Scene_DefenseDevice_obj::started() {
  auto* finder = object().find<Find_TagObj>();
  (finder ? *finder : object().add<Find_TagObj>()).Input(Side::Apc, 40);
}

void Scene_DefenseDevice_obj::step() {
  showIfSet(light_red, on && isFire);
  showIfSet(light_blue, on && !isFire);
  if (!on || !isFire) return;
  if (open) {
    if (hasPassed(timer, 1)) moveHatch(false);
    return;
  }

  const Find_TagObj& finder = object().get<Find_TagObj>();
  if (!finder.Tag_obj) return;
  timer += frameTime();
  if (timer >= CD && finder.ToTag_obj_distance <= 8 && UI_fire::m_FPS >= 30) release();
}

void Scene_DefenseDevice_obj::release() {
  timer = 0;
  if (Npc_ID != 0) Npc_all::Npc_Instantiate(Npc_ID, object().place(), object().angle());
  std::erase(Npc_List, nullptr);
  const bool hasRoom = Npc_obj && std::ssize(Npc_List) < Npc_Max;
  if (hasRoom) Npc_List.push_back(spawnAt(Npc_obj, object()));
  if (Npc_ID != 0 || hasRoom) moveHatch(true);
}

void Scene_DefenseDevice_obj::moveHatch(bool opened) {
  open = opened;
  playState(an_door, open ? "toon" : "tooff");
  sound::playAt(open ? "Say_opendoor" : "Say_closedoor", object().place());
}
