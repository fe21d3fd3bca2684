#include "areas/objects/Scene_Use_obj.h"

#include "areas/objects/Fittings.h"
#include "core/Game.h"
#include "engine/sound.h"

COMPONENT(Scene_Use_obj);

void Scene_Use_obj::validate(Problems& problems) { requireTrigger(problems, object()); }

void Scene_Use_obj::frame() {
  if (!Game::ActionStop) offerUse();
  if (auto* lever = object().find<Animator>()) lever->play(on ? "on" : "off");
}

bool Scene_Use_obj::isFaced() const { return Game::Player_HitInfo_Obj == object(); }

void Scene_Use_obj::use() {
  if (!on) turnToEachOther(object());
  on = !on;
  if (auto* clack = object().find<Sound>()) clack->play();
}
