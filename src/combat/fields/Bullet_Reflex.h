#pragma once
#include <string>

#include "combat/fields/ShotGuard.h"

// A mirror: it sends the enemy's shells and missiles back and knocks arrows down. Beams bend at it by themselves.
class Bullet_Reflex : public ShotGuard {
 public:
  std::string Tag_UserType;  // its Side
  bool Reflex_Tip = false;   // it has reflected something; cleared by its owner
  int Reflex_Rate = 100;     // percent
  int Reflex_TagHp = 100;    // the strongest shot it sends back
  bool Reflex_Arrow = true;
  bool Only_Reflex_Laser = false;
  bool Reflex_DirectionalRepel = false;  // every blow nudges its owner
  Ref<Object> Reflex_Effect;             // template shown at the reflected shot

  Bullet_Reflex() : ShotGuard(0.2f) {}
  // It was struck by something flying in this direction.
  void Tip(Vec2 DirectionalRepel);

  void fields(Fields& f) override;
  void started() override;
  void contactBegin(const Contact& contact) override;
  void contactStay(const Contact& contact) override;

 private:
  bool reactsTo(const Object& shot) const;
};
