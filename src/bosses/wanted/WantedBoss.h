#pragma once

#include <optional>

#include "bosses/Boss.h"
#include "bosses/Spoils.h"

// A boss with a price on its head. Its fight is timed, it leaves a tank part (the first time for certain), and then it
// stays away for an hour.
class WantedBoss : public Boss {
 public:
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
  Absence away;
  bool alwaysStaysAway = false;  // even when it was called in without rewards
  std::optional<Phases> phases;

  int Boss_KillTimer = 0;  // s since the fight began

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void prepare() override;
  bool staysAway() const override { return away.isRunning(Kill) && (alwaysStaysAway || stats().Reward_on); }
  void showHelpless() override;
  void everySecond() override;
  void alive() override;
  void chase(Object& target) final;
  void rest() override;
  void die() override;
  void pay() override;
};
