#pragma once

#include <optional>
#include <utility>

#include "enemies/Enemy.h"

// An animal, insect or monster: it runs at its target and bites. One without a leash strolls about instead of going
// home, a neutral one keeps the peace until it is hit, and some come in three sizes.
class Creature : public Enemy {
 public:
  // A size level, and with it the factor on the body and on all numbers.
  struct Size {
    int level;
    float rate;
    static Size of(int roll, int middleFrom);
  };

  // A speed drawn at birth: a whole number of this range, divided by `per`.
  struct Pace {
    int from = 1, below = 1;
    float per = 1;
    void fields(Fields& f);
  };

  struct Stroll {
    float speed = 0.3f;
    bool bySpeed = false;  // `speed` is a share of its running speed
    float turnRate = 100;
    float arrival = 0.5f;
    int reach = 5;          // of the next point, on either axis
    bool shies = false;     // it chooses another point when it bumps into something
    bool restless = false;  // and when it arrives, instead of waiting there
    std::string state = "Run";
    void fields(Fields& f);
  };

  Attack teeth;            // in its file: Hit_obj, Atk, Crit, debuffs, suffix; without a Hit_obj it is harmless
  float cooldown = 0.2f;   // s between bites
  Ref<Object> Hitdian;     // where they land
  int middleSizeFrom = 0;  // the roll from which it is of level 2; 0: all are alike
  std::optional<Pace> pace;
  Stroll stroll;
  bool neutral = false;

  bool on = false;  // a neutral one has been provoked
  bool Firing = false;
  int Biology_temp = 0, Biology_Lv = 1;
  float Biology_Rate = 1;
  float timer_run = 10;  // at 10 it chooses the next point to stroll to
  Vec2 run_on_tag;       // until the first choice, the middle of the world

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  bool breakPeace() override { return neutral && !std::exchange(on, true); }

 protected:
  static constexpr float kStrollSeconds = 10;

  void prepare() override;
  void GetRoleAttributes() override;
  void wasHit() override { on = true; }
  void alive() override;
  bool isEngaged() const override { return Enemy::isEngaged() && !isPeaceful(); }
  void chase(Object& target) override;
  void rest() override;
  void bumped(Object& other) override;
  void touching(Object& other) override;

  virtual void runOn();  // a step toward Rot_z
  virtual void bite();
  virtual bool isPeaceful() const { return neutral && !on; }

  bool isBusy() const { return Firing || BeHitting; }
  void amble(Vec2 point);                                // a step toward it, as when it strolls
  virtual void choosePoint();                            // to stroll to
  void hop(float peak, float riseSeconds, bool isJump);  // unless it is in the air already

  float Firing_timer = 0;

 private:
  void rollSize();
  void wander();
};
