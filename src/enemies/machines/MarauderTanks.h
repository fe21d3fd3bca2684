#pragma once

#include <vector>

#include "enemies/machines/Machine.h"
#include "enemies/people/Crew.h"

// One of a marauder tank's two turrets, with its own gun, clock and shells.
struct ShellTurret {
  Turret turret;
  Gun gun;
  ShellRack rack{.fewest = 5, .most = 11, .tries = 5};

  void fields(Fields& f);
  void work(const Fighter& tank, const Shooter& shooter, bool wanted);  // a step of aiming and firing
};

// A raiders' tank fires only while it circles its target, within half its sight.
class MarauderMachine : public Machine {
 protected:
  void steer() override { Firing = strafe(); }
};

// Two turrets and a dozen soldiers, who come out one by one in a close fight, and all together when it burns.
class Npc_MarauderTank : public MarauderMachine {
 public:
  std::vector<ShellTurret> turrets;
  Crew crew;

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void prepare() override;
  void workGun() override;
  void rest() override;
  void holdFire() override;
  void die() override;
};

// The siege tank: two machine guns and two launchers, each in its own uneven time.
class Npc_MarauderAtcTank : public MarauderMachine {
 public:
  struct Weapon {
    Gun gun;
    int headStart = 1;  // its next wait is shorter by fewer tenths of a second than this
    void fields(Fields& f);
  };

  std::vector<Weapon> weapons;

  void fields(Fields& f) override;

 protected:
  void workGun() override;
};

// It races beside the train, pulls up now and then to put a soldier aboard, and falls back when it is stopped. Its
// creator gives it its rectangle, as its parent sees it: there the train runs along x = 0.
class Npc_MarauderTank_InTrain : public Npc_MarauderTank {
 public:
  float Tag_X = 3;  // beside the train
  float min_X = 3, max_X = 10, min_Y = -14, max_Y = 6.5f;
  Ref<Object> An_di;         // the hull, which faces the way the train runs
  Ref<Object> Effect_track;  // its dust

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void faceAtRandom() override;
  void alive() override;
  void whileDead() override;
  void act() override;
  bool isEngaged() const override { return bool(Tag_obj); }
  void chase(Object& target) override;
  void rest() override {}
  void always() override;
  void die() override;

 private:
  void chooseGoal();
  void board();
  void fallBack();
  void keepInRectangle();

  bool Move_on = false;  // it is pulling up to the train
  float move_X = 0, move_Y = 0;
  float Move_to_X_timer = 0, Move_to_Y_timer = 0;
};
