#pragma once

#include <array>

#include "bosses/story/StoryBoss.h"

// The mother of the nest. She creeps, turns like a barge, heals, and hides behind her claws from whoever is far off or
// at her side. Three times she calls a general. Badly hurt, she bursts her own swollen tail, and is quick from then on:
// she bleeds, spits acid and leaps.
class Npc_Boss_CarlaAntQueen : public StoryBoss {
 public:
  enum class Where { Ahead, Left, Right };  // the target, as seen from her

  struct Claw {
    Ref<Animator> an;
    Ref<Object> reach;                 // where it strikes
    Ref<Object> lane;                  // warns of that
    Ref<Object> shield, glow;          // before it, and on it
    std::vector<Ref<Object>> muzzles;  // of its volley; each has its "Aim"
    void fields(Fields& f);
    void validate(Problems& problems) const;
  };

  // What strikes the ground after a mark on it has run out.
  struct Slam {
    Attack blow;
    Ref<Object> mark;
    void fields(Fields& f);
    void validate(Problems& problems, const std::string& name) const;
  };

  struct Call {
    float below = 0;  // this share of her health
    int slot = 0;     // the general's
    std::string Kill;
    std::string remark;
    Ref<Object> post;  // where it appears
    bool made = false;
    void fields(Fields& f);
  };

  // Her body.
  Ref<Object> Head_obj;
  std::vector<Ref<Object>> Tail_obj;  // the tail as a whole, and its segments from the root to the tip
  Ref<Object> Tail_state_obj;         // the stump
  Ref<Object> State_Effect_obj;       // a segment bursts
  Ref<Object> Dead_obj;               // her corpse
  Claw left, right;

  // Her skills: their waits, what they hurt with, and what warns of them.
  Skill claws, volley, quake, slams, spray, leap;
  std::array<Attack, 3> blows;
  Attack wave, volleyBlow, thorn;
  Ref<Object> thornFlash, Power_obj;
  Attack innerQuake, outerQuake, lightStone, heavyStone;
  Ref<Object> quakeMark;
  std::array<Slam, 3> slam;
  Ref<Object> front;  // where her slams and her quake strike
  Attack acid, drip;
  Ref<Object> Skill5_Hitdian, Skill5_Effect_obj, drool;
  std::vector<Ref<Object>> State_TailHit_hitdian;  // the stump drips from here
  Attack blade;
  std::array<Slam, 2> landing;
  Ref<Object> leapPath, dust;
  std::vector<Call> calls;

  bool State_on = false;       // she rages, and will until she dies
  bool State_Tail_on = false;  // her tail is bursting
  bool Defense_on = false;

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void faceAtRandom() override {}
  void prepared() override;
  void showHelpless() override {}
  void everySecond() override;
  void refreshSpeed() override;
  void GetRoleAttributes() override;
  void alive() override;
  void fight(Object& target) override;
  void holdFire() override { CloseSkill(); }
  void rest() override { play("Body_Wait"); }
  void die() override;
  void pay() override;

 private:
  void rage();
  void burstTail();
  void loseTail();
  void callForHelp();
  void hurryQuake(float seconds);

  void creep();
  void heedSide();
  void turnHead();
  bool hasRoomAhead() const;

  // Npc_Boss_CarlaAntQueen_Skills.cpp
  std::array<Skill*, 6> skills() { return {&claws, &volley, &quake, &slams, &spray, &leap}; }
  bool isBusy();
  void workSkills();
  void CloseSkill();
  void raiseClaw();
  void lunge();
  void strike();
  void aimVolley();
  void holdVolley();
  void fireVolley();
  void crouch();
  void shakeNest();
  void dropStone();
  void beginSlams();
  void pound();
  void beginSpray();
  void spit();
  void aimLeap();
  void fly();
  void land();
  void settle();
  void guard();
  void lowerGuard();
  void leak();
  template <class Act>
  void eachClaw(Where side, Act act) const {  // that she uses against a target there: both for one ahead
    if (side != Where::Left) act(right);
    if (side != Where::Right) act(left);
  }
  std::size_t rows() const { return State_on ? 3 : 1; }  // of a volley
  void playHands(const std::string& state, Where side = Where::Ahead);
  void glow(bool isOn, Where side = Where::Ahead);
  Shooter sparingNobody() const;

  Where TagObj_state = Where::Ahead;
  float Rot_Speed = 0;  // degrees a second; it grows while she turns one way
  float Tail_Rot = 0;   // the bend that each segment sways to
  int State_Tail_value = 0;
  float State_Tail_timer = 0;

  Where struckSide = Where::Ahead;  // where the target was as a claw went up
  std::size_t combo = 0;            // the next of `blows`
  bool Skill1_Jump = false;         // she has lunged
  bool isPowered = false;           // the volley is a long one
  float Skill3_cd = 0;              // toward the next stone
  std::size_t slamsDone = 0;
  Ref<Object> warning;  // the mark that the next slam or landing waits for
  float Skill5_cd = 0, State_TailHit_timer = 0;
  bool Skill6_HitInfoScene_Can = false;  // the way of the last leap was clear
  Vec2 Skill6_TagPos;
  enum class Flight { Aiming, Flying, Landed } flight = Flight::Aiming;
};
