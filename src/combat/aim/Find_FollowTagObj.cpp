#include "combat/aim/Find_FollowTagObj.h"

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"

COMPONENT(Find_FollowTagObj);

void Find_FollowTagObj::fields(Fields& f) {
  f("FollowTagObj", FollowTagObj);
  f("Tag_tagName", Tag_tagName);
  f("Tag_objName", Tag_objName);
  f("FollowPlayer", FollowPlayer);
}

void Find_FollowTagObj::frame() {
  if (!hasPassed(ReTurnCD, 3)) return;
  if (!Tag_tagName.empty() && !Tag_objName.empty()) {
    for (Object* unit : peekTagged(Tag_tagName))
      if (const auto* stats = unit->find<RoleAttributes>(); stats && stats->Name == Tag_objName) FollowTagObj = unit;
  }
  if (!FollowTagObj && FollowPlayer) FollowTagObj = Game::Player_obj;
}
