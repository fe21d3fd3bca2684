#pragma once

#include <optional>
#include <string>
#include <vector>

#include "bosses/Habits.h"
#include "enemies/Enemy.h"

// An enemy that is announced at first sight, is fought to music of its own, rages as it weakens and falls in slow
// motion. Inside its leash it never gives up. An elite has all this but the ceremony of its fall.
class Boss : public Enemy {
 public:
  struct Line {
    std::string text;     // {Name} and {cry} stand for the boss's
    int SayObjID = 0;     // the effect that goes with it
    bool spoken = false;  // by the boss, under its name and portrait
    void fields(Fields& f);
  };

  enum class Roar { None, Beast, Machine };

  std::vector<Line> sighting;  // how it is announced
  std::string cry;
  bool announcedByTip = false;  // a floating text in place of the lines
  Roar roar = Roar::None;
  float lookWithin = INFINITY;   // the camera goes to it if the player is nearer than this
  bool alwaysAnnounced = false;  // even when it was called in without rewards
  float homeTurnRate = 300;
  float homeCone = 180;          // it walks only while home lies within so many degrees of straight ahead
  std::optional<Wander> wander;  // in place of going home
  float firingSeconds = 0.2f;
  int hardDefence = 0;  // its Def_value while it is hardened

  bool Boss_on = false;  // the fight has begun
  float Rage_power = 1;  // 1 to 4: divides its waits
  bool Firing = false;   // it is busy with an attack

  void fields(Fields& f) override;

 protected:
  void faceAtRandom() override;
  void prepared() override;
  void GetRoleAttributes() override;
  void wasHit() override;
  void alive() override;
  bool losesSight() const override;
  void chase(Object& target) override;
  void rest() override;
  void bumped(Object& other) override;
  void die() override;
  void act() override;

  virtual bool staysAway() const { return false; }  // it is gone again as soon as it is created
  virtual void introduce();
  virtual void fight(Object& /*target*/) {}        // every step while it is engaged
  virtual void standDown() {}                      // once, when it is so no longer
  virtual bool fallsLast() const { return true; }  // of a pair, the first to fall is no victory yet

  void beTarget(bool isTarget);  // or pass for scenery, which nobody attacks or locks
  bool hearsAlarm();             // yes once for each alarm; the world still hears it too
  bool startles();               // at every other danger that it senses, such as a shell

  void say(const std::vector<Line>& lines) const;
  void run(float rate);                   // a step toward Rot_z
  void roam(Wander& habit, Vec2 middle);  // a step of wandering

  void beginFiring(float headStart = 0);          // `Firing` holds for `firingSeconds` from now, less the head start
  bool begins(Skill& skill, bool wanted = true);  // a step of its wait; yes when it is due, wanted and in range
  bool isLineClear(Vec2 from, Vec2 to, const Object* besides = nullptr) const;  // of scenery and water
  void harden(bool isHard);  // then neither stun nor ice nor jamming takes hold; at other times it is as its file says

 private:
  bool IsFire = false;  // it was engaged in the last step
  bool heardAlarm = false;
  bool NpcSay_on = false;  // it has been introduced
  float Firing_timer = 0;
  std::optional<int> softDefence;
};
