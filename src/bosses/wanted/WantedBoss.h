#pragma once

#include <optional>
#include <string>
#include <vector>

#include "enemies/HeavyEnemy.h"

// A boss with a price on its head. It is announced at first sight, its fight is timed, it leaves a tank part (the first
// time for certain), and then it stays away for an hour. Inside its leash it never gives up.
class WantedBoss : public HeavyEnemy {
 public:
  struct Prize {
    std::string Type;  // a kind of part
    int ID = 0;
    int materials = 1;  // the fewest that are given in its place
    void fields(Fields& f);
  };

  struct Line {
    std::string text;     // {Name} stands for the boss's
    int SayObjID = 0;     // the effect that goes with it
    bool spoken = false;  // by the boss, under its name and portrait
    void fields(Fields& f);
  };

  // The round of a boss that fires, waits and takes cover in turn, whether anybody is there or not.
  struct Phases {
    Ref<Object> FY_box_fire, FY_box;    // shown while it fires, and while it defends
    Ref<Object> Baoqi_obj;              // the burst with which it comes out of its cover
    Ref<Animator> Behit_di, Behit_top;  // of its lower and its upper body

    bool Firing_state = true, Waitting_state = false, FYing_state = false;  // one at a time
    float Firing_timer = 0, Waitting_timer = 0, FYing_timer = 0;
    float state_timer = 0;     // the length of this phase
    bool Skill_state = false;  // a burst is due

    void fields(Fields& f);
    void pass();
    void showFighting(const Object& boss);
    void showWaiting();
    void showDead();

   private:
    bool ends(bool& phase, float& clock);
  };

  Prize prize;
  int secondsAway = 3600;
  std::vector<Line> sighting;  // how it is announced
  std::optional<Phases> phases;

  bool Boss_on = false;    // the fight has begun
  int Boss_KillTimer = 0;  // s since
  float Rage_power = 1;    // 1 to 4: divides its waits

  void fields(Fields& f) override;

 protected:
  void faceAtRandom() override;
  void prepare() override;
  void GetRoleAttributes() override;
  void wasHit() override;
  void showHelpless() override;
  bool losesSight() const override;
  void everySecond() override;
  void alive() override;
  void chase(Object& target) final;
  void rest() override;
  void die() override;
  void pay() override;

  virtual void introduce();
  virtual void fight(Object& /*target*/) {}  // every step while it is engaged

  void run(float rate);  // a step toward Rot_z

 private:
  std::string timerKey() const { return Kill + "_Timer"; }

  bool NpcSay_on = false;  // it has been introduced
};
