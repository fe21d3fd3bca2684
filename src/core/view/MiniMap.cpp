#include "core/view/MiniMap.h"

#include "core/Game_Scene.h"
#include "core/view/MainCamera.h"
#include "engine/ui/tween.h"
#include "engine/ui/widget.h"

COMPONENT(MiniMap);

void MiniMap::fields(Fields& f) {
  f("window", window);
  f("view", view);
  f("neighbour", neighbour);
}

void MiniMap::lateFrame() {
  // The area's own word: the blackboard forgets it as soon as a change of area begins.
  const Game_Scene* area = Game::Scene_TagObj ? Game::Scene_TagObj->find<Game_Scene>() : nullptr;
  window->activate(area && !area->NoMap_on);
  if (neighbour) neighbour->play(window->ownActive());
  view->camera = MainCamera::Map_Camera_Tag;
}
