#pragma once
#include <string>

#include "engine/draw/animator.h"
#include "engine/engine.h"

// A mirror: it sends the enemy's shells and missiles back and knocks arrows down. Beams bend at it by themselves.
class Bullet_Reflex : public Component {
 public:
  Ref<Object> User_obj;
  std::string Tag_UserType;  // its Side
  bool Reflex_Tip = false;   // it has reflected something; cleared by its owner
  int Reflex_Rate = 100;     // percent
  int Reflex_TagHp = 100;    // the strongest shot it sends back
  int Reflex_BodySize = 4;   // the heaviest beam it bends
  bool Reflex_Arrow = true;
  bool Only_Reflex_Laser = false;
  bool Reflex_DirectionalRepel = false;  // every blow nudges its owner
  Ref<Object> Reflex_Effect;             // template shown at the reflected shot
  Ref<Animator> tip_an;                  // flashes at every blow
  Ref<Object> Say;                       // template of its sound

  // It was struck by something flying in this direction.
  void Tip(Vec2 DirectionalRepel);

  void fields(Fields& f) override;
  void started() override;
  void lateFrame() override;
  void contactBegin(const Contact& contact) override;
  void contactStay(const Contact& contact) override;

 private:
  bool tip_on = false;  // it has just flashed
  float tip_cd = 0;

  bool reactsTo(const Object& shot) const;
};
