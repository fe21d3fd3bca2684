#pragma once

#include "vehicles/FittedVehicle.h"

// A ship: number 1 is the party's own, number 2 the rented one. None is afloat yet.
class Player_Ship : public FittedVehicle {
 public:
  bool ReTurn = false;  // asks for its stats to be rebuilt
  bool Have = false;    // the player may start it
  bool Have_InRoom = false;
  int InSide_HumanMax = 1;  // people it carries
  int InSide_TankSize = 0;  // largest vehicle its hold takes; 0 without a hold
  int Bridge_state = 0;     // the gangway: 0 raised, 1 going down, 2 coming up
  bool Wait = false;        // it lies still with the gangway down
  Vec2 OutPos;              // where the party would land; zero for nowhere
  Ref<Object> OutPos_obj;   // and the way a vehicle would face there
  float Use_timer = 0;      // seconds at the helm
  float NauticalMileValue = 0;

  // The berth it comes from.
  std::string StartMap, StartMapName;
  float StartPos_x = 0, StartPos_y = 0, StartRot_z = 0;

  // Takes over the own ship once its key is in the bag.
  void GetHave() {}
};

// The gangway of a ship.
class Player_Ship_Pos : public Component {
 public:
  Ref<Object> Ship_obj;
  bool IsCanRideUse = true;
};
