#pragma once
#include <string>

#include "engine/draw/animator.h"
#include "engine/engine.h"

// A net, a trap or a claw: it holds one unit in place.
class Bullet_Imprisonment : public Component {
 public:
  bool IsGetTagBySelf = false;  // it catches whom it touches and wears out; otherwise its owner hands it the victim
  std::string Name;             // its Side
  bool CanToSky = false;        // it catches flying units instead of those on the ground
  bool IsOnlyFloor = false;     // moving floors carry it along
  int GetBodySize = 2;          // the biggest body it can hold
  float timer = 0;              // s of life left; 0 stands for 30, and a catch leaves a third
  Ref<Object> Tag_obj;          // the victim
  Ref<Object> Pos_obj;          // where the victim is held; none: at the trap
  Ref<Animator> An_obj;         // "on" while it holds, "Wait" while it is empty
  bool IsDestroyBy_HitObj_on = false;  // a thrown net: harmless while empty, and no trap once it has landed
  Ref<Object> Baozha_ByDestroy_obj;    // template left when it wears out

  void fields(Fields& f) override;
  void started() override;
  void step() override;
  void lateFrame() override;
  void contactStay(const Contact& contact) override;

 private:
  void hold();
  void flyEmpty();
};
