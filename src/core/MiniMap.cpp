#include "core/MiniMap.h"

#include "core/Game.h"
#include "core/MainCamera.h"
#include "engine/ui/widget.h"

COMPONENT(MiniMap);

void MiniMap::fields(Fields& f) {
  f("window", window);
  f("view", view);
}

void MiniMap::lateFrame() {
  window->activate(Game::Scene_TagObj && !Game::NoMap_on);
  view->camera = MainCamera::Map_Camera_Tag;
}
