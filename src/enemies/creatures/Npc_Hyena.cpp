#include "enemies/creatures/Creature.h"

// It lunges from afar, swings round the front of a target that faces it, and jumps away when it is hit or has bitten.
class Npc_Hyena : public Creature {
 protected:
  void wasHit() override;
  void alive() override;
  void chase(Object& target) override;
  void bite() override;

 private:
  void jumpBack() { leap(object().up() * -3); }

  bool Jump_on = false;  // it has just lunged
  float Jump_timer = 0;
};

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
