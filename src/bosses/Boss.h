#pragma once

#include <string>
#include <vector>

#include "enemies/Enemy.h"

// An enemy that is announced at first sight, is fought to music of its own, rages as it weakens and falls in slow
// motion. Inside its leash it never gives up.
class Boss : public Enemy {
 public:
  struct Line {
    std::string text;     // {Name} stands for the boss's
    int SayObjID = 0;     // the effect that goes with it
    bool spoken = false;  // by the boss, under its name and portrait
    void fields(Fields& f);
  };

  std::vector<Line> sighting;    // how it is announced
  bool alwaysAnnounced = false;  // even when it was called in without rewards
  float homeTurnRate = 300;

  bool Boss_on = false;  // the fight has begun
  float Rage_power = 1;  // 1 to 4: divides its waits

  void fields(Fields& f) override;

 protected:
  void faceAtRandom() override;
  void prepared() override;
  void GetRoleAttributes() override;
  void wasHit() override;
  bool losesSight() const override;
  void chase(Object& target) override;
  void rest() override;
  void die() override;

  virtual bool staysAway() const { return false; }  // it is gone again as soon as it is created
  virtual void introduce();
  virtual void fight(Object& /*target*/) {}  // every step while it is engaged

  void say(const std::vector<Line>& lines) const;
  void run(float rate);  // a step toward Rot_z

 private:
  bool NpcSay_on = false;  // it has been introduced
};
