#pragma once
#include <string>

#include "engine/draw/animator.h"
#include "engine/engine.h"

// A shield, or one segment of a wall: it swallows the enemy's shots and notes how strong they were.
class Bullet_AThood : public Component {
 public:
  Ref<Object> User_obj;
  std::string Name;         // its Side
  bool AThood_Tip = false;  // it has swallowed something; cleared by its owner
  int Rate = 100;           // percent
  int Reflex_BodySize = 4;  // the heaviest beam it stops
  int Bullet_Hp = 0;        // strength of the last blow, until a wall has paid for it
  Ref<Animator> tip_an;     // flashes at every blow
  Ref<Object> Say;          // its sound, copied where it stands

  void Tip();

  void fields(Fields& f) override;
  void lateFrame() override;
  void contactBegin(const Contact& contact) override;
  void contactStay(const Contact& contact) override;

 private:
  bool tip_on = false;  // it has just flashed
  float tip_cd = 0;

  bool reactsTo(const Object& shot) const;
};
