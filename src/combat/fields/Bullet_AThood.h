#pragma once
#include <string>

#include "combat/fields/ShotGuard.h"

// A shield, or one segment of a wall: it swallows the enemy's shots and notes how strong they were.
class Bullet_AThood : public ShotGuard {
 public:
  std::string Name;         // its Side
  bool AThood_Tip = false;  // it has swallowed something; cleared by its owner
  int Rate = 100;           // percent
  int Bullet_Hp = 0;        // strength of the last blow, until a wall has paid for it

  Bullet_AThood() : ShotGuard(0.1f) {}
  void Tip();

  void fields(Fields& f) override;
  void contactBegin(const Contact& contact) override;
  void contactStay(const Contact& contact) override;

 private:
  bool reactsTo(const Object& shot) const;
};
