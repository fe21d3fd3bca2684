#pragma once
#include "engine/draw/animator.h"
#include "engine/engine.h"

class Bullet_Laser;

// What shields and mirrors share: an owner whose own beams pass, and a flash at every blow.
class ShotGuard : public Component {
 public:
  Ref<Object> User_obj;
  int Reflex_BodySize = 4;  // the heaviest beam it stops or bends
  Ref<Animator> tip_an;     // flashes at every blow
  Ref<Object> Say;          // the sound of a blow

  void fields(Fields& f) override;
  void lateFrame() final;

 protected:
  explicit ShotGuard(float flashSeconds) : flashSeconds_(flashSeconds) {}
  void flash();
  // Somebody else's beam, unless it has just flashed: a beam touches it in every step.
  const Bullet_Laser* beamToAnswer(const Contact& contact) const;

 private:
  float flashSeconds_;
  bool tip_on = false;  // it has just flashed
  float tip_cd = 0;
};
