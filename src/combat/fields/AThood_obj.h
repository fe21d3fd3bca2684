#pragma once
#include <string>
#include <vector>

#include "engine/draw/animator.h"
#include "engine/engine.h"

// A defence wall: a ring of shield segments around its owner. Every shot that they swallow wears it down; once it
// collapses it needs a while to come back.
class AThood_obj : public Component {
 public:
  Ref<Object> User_obj;     // it follows its owner and goes with it
  std::string UserName;     // these three go to every segment: its Side,
  int Rate = 0;             // its chance to stop a shot,
  int Reflex_BodySize = 0;  // and the heaviest beam it stops
  int Bullet_Hp = 0;        // for the owner's own use
  int HpMax = 0;
  int Hp = 0;
  int ReTurn_CD = 0;       // s to recharge; 0 stands for 30
  bool ReTurn_on = false;  // it has collapsed
  float ReTurn_timer = 0;
  Ref<Object> AT_all;  // everything that is seen of it
  Ref<Animator> AT_all_an;
  std::vector<Ref<Animator>> Other_an;
  std::vector<Ref<Object>> Other_AThood_obj;  // the segments

  void fields(Fields& f) override;
  void started() override;
  void frame() override;
  void lateFrame() override;

 private:
  float HpUptimer = 0;

  void raise();
  void payForBlows();
  void report();
};
