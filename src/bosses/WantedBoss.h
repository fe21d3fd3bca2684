#pragma once

#include <optional>
#include <string>

#include "enemies/Enemy.h"

// A boss with a price on its head. It is announced at first sight, its fight is timed, it leaves a tank part (the first
// time for certain), and then it stays away for an hour. Inside its leash it never gives up.
class WantedBoss : public Enemy {
 public:
  struct Prize {
    std::string Type;  // a kind of part
    int ID = 0;
    void fields(Fields& f);
  };

  // The round of a boss that fires, waits and takes cover in turn, whether anybody is there or not.
  struct Phases {
    enum Phase { Fire, Wait, Defend };

    Ref<Object> FY_box_fire, FY_box;  // shown while it fires, and while it defends
    Ref<Object> Baoqi_obj;            // the burst with which it comes out of its cover
    Ref<Animator> Behit_top;

    Phase now = Fire;
    float clock = 0;
    float state_timer = 0;     // the length of this phase
    bool Skill_state = false;  // a burst is due

    void fields(Fields& f);
    void pass();
    void show(const Object& boss);
    void showDead();
  };

  Prize prize;
  std::string roar;  // its line at the first sighting
  std::optional<Phases> phases;

  bool Boss_on = false;    // the fight has begun
  int Boss_KillTimer = 0;  // s since
  float Rage_power = 1;    // 1 to 4: divides its waits

  void fields(Fields& f) override;

 protected:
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

  void run();  // a step toward Rot_z

 private:
  std::string timerKey() const { return Kill + "_Timer"; }

  bool NpcSay_on = false;  // it has been introduced
};
