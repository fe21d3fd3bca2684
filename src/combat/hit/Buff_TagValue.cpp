#include "combat/hit/Buff_TagValue.h"

#include "core/Pacing.h"

COMPONENT(Buff_TagValue);

void Buff_TagValue::frame() {
  if (spent && hasPassed(timer, 0.1f)) destroy(*this);
}
