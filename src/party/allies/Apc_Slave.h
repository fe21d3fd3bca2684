#pragma once

#include "party/Footprints.h"
#include "party/allies/Escorts.h"

// Somebody whom the player has won back from the patrons of the street race, who held him or her for a debt. The
// follower walks beside the hunter, strikes whoever attacks them, may ride in his vehicle, and stays until the player
// lets him go or he falls.
class Apc_Slave : public Escort {
 public:
  Attack Hit_obj1, Hit_obj2;  // a blow, and one time in five a heavy one
  Ref<Object> Hitdian;
  Ref<Object> Dead_obj;      // what is left of him; he is named there
  bool InTank_on = false;    // he rides in the player's vehicle
  bool IsDisable = false;    // he waits outside the world
  Ref<Object> NowScene_obj;  // the area in which he has joined the player

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void frame() override;

 private:
  void prepared() override;
  void everySecond() override;
  void refreshSpeed() override;
  void alive() override;
  bool canWalk() const override { return Escort::canWalk() && !Firing; }
  void act() override;
  bool isEngaged() const override;
  void chase(Object& target) override;
  void rest() override;
  void always() override;
  void touching(Object& other) override;
  void die() override;

  const std::string& id() const { return stats().ID; }
  bool wantsAboard() const;
  void joinPlayer();
  void strike();
  void board();

  Footprints::Reader footprints;
  float sinceJoining = 0;
  bool InTank = false;  // he may ride
  float inTank_timer = 0;
  bool Firing = false;  // he has struck a blow
  float Firing_timer = 0;
};
