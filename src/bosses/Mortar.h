#pragma once

#include "combat/aim/Gun.h"

// A gun that throws its shots at points of the ground. Each point is marked until the shot is down.
struct Mortar : Gun {
  Ref<Object> mark;

  void fields(Fields& f);
  void validate(Problems& problems, const std::string& name) const;
  void lob(Shooter gunner, std::size_t muzzle, Vec2 point);
};
