#pragma once
#include "engine/engine.h"

// A warp in the air that turns other people's shots aside and makes missiles forget their target.
class Bullet_SpaceWarp : public Component {
 public:
  Ref<Object> User_obj;  // whose own shots pass

  void fields(Fields& f) override;
  void contactBegin(const Contact& contact) override;
};
