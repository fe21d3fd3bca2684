#pragma once

#include "enemies/creatures/Creature.h"

// It moves in hops and boxes with both fists. The longer it drums on somebody the faster and harder it strikes; a hop
// backwards tells that a dash punch comes next.
class Npc_BoxingKangaroo : public Creature {
 public:
  bool IsTask = false;  // it fights for a quest, and pays nothing

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void destroyed() override;

 protected:
  void GetRoleAttributes() override;
  void everySecond() override;
  void alive() override;
  void chase(Object& target) override;
  void rest() override;
  void touching(Object& other) override;
  void bite() override;
  void die() override;

 private:
  bool isAirborne() const;
  bool isReadyToHop();
  void hopWith(Vec2 impulse);
  void dashPunch();
  void swing();  // the next fist
  void keepToTheRules();

  std::vector<Ref<Object>> Skill_Hitdian;  // its fists
  int Hit_value = 0;                       // the one that strikes next
  Attack powerPunch, dash;
  int Hit_power = 0;
  bool Skill_on = false;  // a dash punch is prepared
  float Jump_timer = 0;
  bool isSparring = false;  // in the ring
};
