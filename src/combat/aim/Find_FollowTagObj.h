#pragma once
#include <string>

#include "engine/engine.h"

// Finds the unit that a follower walks behind, by its name.
class Find_FollowTagObj : public Component {
 public:
  float ReTurnCD = 3;  // s since it last looked
  Ref<Object> FollowTagObj;
  std::string Tag_tagName;    // tag of the units to look through
  std::string Tag_objName;    // name of the one to follow
  bool FollowPlayer = false;  // with nobody else, it follows the player

  void fields(Fields& f) override;
  void frame() override;
};
