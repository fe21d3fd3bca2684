#pragma once

#include <string>

#include "party/Footprints.h"
#include "units/Fighter.h"
#include "units/Turret.h"

// A hired hunter, on foot or at the wheel: follows the one ahead, fights beside the player, goes where he is sent and
// answers the player's call. Who he is stands under RoleAttributes in his file (ApcID, Hp_max). A member stands on
// FootCompanion or VehicleCompanion.
class Companion : public Fighter {
 public:
  // How far he sees. The last two count in areas for people on foot; 0: as elsewhere.
  struct Sight {
    int usual = 0, boss = 0, usualOnFoot = 0, bossOnFoot = 0;
    void fields(Fields& f);
  };

  Sight sight;
  Turret turret;                   // he need not have one
  int regeneration = 1000;         // he regains one in so many of his health every second
  float firingPause = 0;           // s after which `Firing` clears; 0: it has no clock
  std::string skillTip;            // what he says at his team skill
  std::string refusalTip;          // and before the seconds left, when it is not ready
  bool answersInSafeZone = false;  // he uses it there too

  bool Firing = false;
  float toPlayer_V3 = 0;        // as of the last whole second
  Ref<Object> TeamMoveTag_obj;  // whom he follows
  float TeamSkill_cd = 0;       // s until his team skill is ready
  bool isProtected = false;     // the whole team is untouchable

  Companion();
  void fields(Fields& f) override;
  void disabled() final;

 protected:
  // What a member fills in, besides Fighter's `prepare`, `wasHit`, `touching`, `always` and so on.
  virtual void timers() {}                                        // every frame
  virtual void atWork() = 0;                                      // at a work spot or parked, in place of all else
  virtual void goAbout();                                         // every other step: he fights, follows or waits
  virtual bool isHeld() const { return BeHitting || Firing; }     // he does not move in a fight
  virtual bool isHeldFollowing() const { return isHeld(); }       // nor outside one
  virtual void answerCall();                                      // every frame of a fight while `Skill_Use` is set
  virtual bool mayUseSkill() const { return TeamSkill_cd <= 0; }  // otherwise he refuses
  virtual bool showsReady() const { return TeamSkill_cd <= 0; }   // on his portrait, and for the automatic call
  virtual void teamSkill() {}                                     // after the announcement
  virtual bool goesAlong() const;                                 // with the player, and others with him
  virtual void cleanUp() {}                                       // he is put away, rebuilt or dismissed

  // The steps of Fighter that all companions share. `chase` finds Tag_V3, MovePos and Rot_z set, which is toward
  // MovePos, or at his post toward the target.
  void prepare() override;
  void prepared() override;
  void everySecond() override;
  void alive() override;
  void act() final;
  bool isEngaged() const override;
  void rest() override;  // keeps up or waits
  void always() override;

  // What the two frames fill in.
  virtual std::string healthKey() const = 0;
  virtual float followingDistance() const = 0;
  virtual void keepUp(float way) = 0;  // a step along Rot_z, so far from where he should be
  virtual void wait() = 0;
  virtual void announceSkill() {}
  virtual void willComeBack() {}

  // Helpers.
  bool hasOrder() const { return stats().MovePos != Vec2{}; }
  bool isAtPost() const;     // in a fight: he is where he was sent, and turns to the enemy
  bool isSpotTaken() const;  // he was sent into a rock or to where somebody stands, and has come up to it
  bool isWithinSightBy(int part) const { return toTag_V3 <= float(See_Num / part); }  // 2: within half his sight
  void turnPastPlayer(float rate);              // toward Rot_z, or round the player if he stands before MovePos
  float orderPace() const;                      // 1, and less over the last unit of the way to an order point
  void pause(float from = 0);                   // sets `Firing` and starts its clock, below 0 for a longer pause
  bool canStrike(const Object& touched) const;  // it is his target, straight ahead, and his hands are free
  void useSkill();                              // announcement, tip, `teamSkill` and cooldown
  void refuseSkill() const;
  void say(const std::string& text) const;  // floats over him
  void sayDefeat(const std::string& text) const;
  Vec2 roamingPoint(int reach);       // near the player, a new one after five seconds of steps that ask for it
  void roamAnew() { timer_run = 5; }  // at the next asking

  // A clock that waits when it is full: it begins again, and the answer is yes, as soon as he `may`.
  static bool isDue(float& clock, float seconds, bool may);

  Vec2 MovePos;  // in a fight: the order point, or else the target's place
  float Firing_timer = 0;
  Footprints::Reader footprints;

 private:
  void comeBack();
  void chooseLeader();
  bool hasCaughtUp() const;

  Vec2 WaitBack_v3;  // where he will turn up when he is called; zero: nowhere
  float WaitBack_timer = 0;
  float sinceArrival = 0;
  Vec2 run_V3;
  float timer_run = 5;
};
