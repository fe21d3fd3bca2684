#pragma once

#include "bosses/wanted/WantedBoss.h"

namespace engine {
class Trail;
}

// The star ant circles its prey, spreads its wings, backs off while it takes aim, and shoots forward like a meteor.
// The angrier it is, the shorter it waits.
class Npc_Boss_StarAnt : public WantedBoss {
 public:
  Attack Hit_box;                                 // its body as a weapon
  Ref<Trail> tuowei1, tuowei2, tuowei3, tuowei4;  // the streaks behind it

  bool Skill1_on = false;  // it is taking aim

  void OpenSkill() { showDash(true); }
  void CloseSkill() { showDash(false); }

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void prepare() override;
  void introduce() override;
  void fight(Object& target) override;
  void standDown() override { CloseSkill(); }
  void die() override;

 private:
  void windUp();
  void circle();
  void showDash(bool dashing);

  float Skill1_CD = 0;         // toward the next wind-up
  float Skill1_waittimer = 0;  // of the wind-up
  float Skill1_outtimer = 0;   // since the last dash
};
