#pragma once

#include "engine/engine.h"

// Shows or hides an effect that rides on the tank. `copy` is made from `source` when it is first needed.
inline void showOnTank(Object& tank, const Ref<Object>& source, Ref<Object>& copy, bool shown) {
  if (copy)
    copy->activate(shown);
  else if (shown && source)
    copy = instantiate(*source, tank.place(), tank.angle(), &tank);
}
