#pragma once
// The two elites among the ants.
#include "bosses/Boss.h"

// What they share: they dart aside when they are hit, and fly over whatever stands on the ground, but not over rocks.
// Their fall counts as that of a boss.
class EliteAnt : public Boss {
 public:
  Ref<Object> Jump_obj;  // the dust of a jump
  Ref<Object> lane;      // shows the way of an attack that is near

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void alive() override;
  void recordKill() override;
  void die() override;

  void takeOff(float peak, float riseSeconds, bool isJump);
  void land();
};

// The knight bites, hops from side to side, and charges whoever it has a clear line to. Badly hurt, it leaps back
// behind its shield and gathers strength there, which enough hits can keep it from.
class Npc_KnightAnt : public EliteAnt {
 public:
  Attack Hit_obj, Skill_obj;  // a light bite and a heavy strike
  Ref<Object> Hitdian;        // where they land
  Ref<Object> FY_obj;         // the shield
  Ref<Object> FY_Bar, FY_BarTop;

  bool Skill_on = false;  // it charges
  bool FY_on = false;     // it is behind its shield
  float FY_value = 0;     // the strength that it has gathered, up to 100
  int FY_stop = 0;        // hits taken meanwhile

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void wasHit() override;
  void fight(Object& target) override;
  void holdFire() override;
  void rest() override;
  void touching(Object& other) override;
  void die() override;

 private:
  void move();
  void face();
  void jumpUp();

  void considerCharge();
  void charge();
  void Skill();
  void CloseSkill();

  void feelWounds();
  void considerFY();
  void gatherStrength();
  void CloseFY();

  float Rot_timer = 0;    // toward the next hop
  float Skill_timer = 0;  // toward the next charge
  Vec2 Skill_TagPos;      // where it ends
  float FY_timer = 0;     // toward the next retreat behind the shield, or of this one
  int FY_HpBefore = 0;    // its health when it last counted its wounds
};

// The comet circles its prey, backs off with its body glowing, and shoots forward. Now and then it rises high into the
// air, comes down where its prey stood, and leaves fires behind.
class Npc_CometAnt : public EliteAnt {
 public:
  Attack Hit_box;                              // its body as a weapon
  Attack Skill_2_hit_obj;                      // its impact,
  Attack Skill_2_otherhit_obj, Skill_2_patch;  // and the bursts and fires on its way from there
  Ref<Object> Skill_2_obj;                     // marks where it will come down
  Skill dash, comet;                           // its waits for both

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void prepare() override;
  void wasHit() override;
  void alive() override;
  void fight(Object& target) override;
  void holdFire() override;
  void standDown() override;
  void die() override;

 private:
  enum class Move { Circle, WindUp, Leap };

  void circle();
  void windUp();
  void shootForward(float speed);
  void OpenSkill();
  void CloseSkill();
  void rise();
  void fly();
  void comeDown();
  void leaveFires();
  void rouse();

  Move move = Move::Circle;
  float Skill_1_waittimer = 0;  // of the wind-up
  float Skill_1_outtimer = 0;   // since the last dash
  float age = 0;                // of the leap
  Vec2 Skill_2_Pos, Skill_2_TagPos;
  int Skill_2_hit_value = 0;  // fires still to be left
  Vec2 Skill_2_hit_beforePos;
};
