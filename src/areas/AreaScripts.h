#pragma once

// The scripts of particular places, as far as the rest of the game speaks to them. None of these places exists yet.

#include "engine/engine.h"

// Lets a companion appear at its place in the story.
class Map_Apc_Open : public Component {
 public:
  static inline bool ReTurn = false;
};

// The train ride.
class Map_InTrain : public Component {};

// A lift cabin.
class Map_NewGrey_Lift : public Component {
 public:
  bool CanUser = true;
};

// Marks an area as the inside of the ship in use.
class Map_ShipInRoom : public Component {};
