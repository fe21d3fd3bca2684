#include "enemies/creatures/Npc_Hyena.h"

COMPONENT(Npc_Hyena);

void Npc_Hyena::wasHit() {
  if (stats().State_Inaction || !oneIn(5)) return;
  if (oneIn(3))
    leap(object().right() * float(randomInt(-2, 2)));
  else
    jumpBack();
}

void Npc_Hyena::alive() {
  Creature::alive();
  expire(Jump_on, Jump_timer, 3);
}

void Npc_Hyena::chase(Object& target) {
  Rot_z = headingTo(Tag_V3);
  const Vec2 fromTarget = object().place() - Tag_V3;
  if (!stats().IsStay_SceneAndSceneBian_on && toTag_V3 < 6 && isWithinAngle(target.up(), fromTarget, 120))
    Rot_z += fromTarget.x < 0 ? -70 : 70;
  runOn();

  if (isBusy() || Jump_on || toTag_V3 <= 4) return;
  Jump_on = true;
  leap(object().up() * 5);
}

void Npc_Hyena::bite() {
  Creature::bite();
  if (oneIn(5)) jumpBack();
}
