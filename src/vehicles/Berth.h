#pragma once

#include <string>

#include "core/Game.h"

class Parking;

// A place in the world for a vehicle. The one that a ship sails home to stands under the keys "Ship<n>_Start…".
struct Berth {
  static constexpr Vec2 kOffTheMap{Game::kNoCoordinates, Game::kNoCoordinates};

  std::string area, name;
  Vec2 place;
  float angle = 0;
  Vec2 coordinates = kOffTheMap;

  static Berth of(int ship);
  static Berth ofClerk();            // to which the rental clerk in conversation delivers
  static int secondsHome(int ship);  // from where it lies now

  bool isSet() const { return !area.empty() && place != Vec2{}; }
  std::string address() const;           // "洛克码头 Y3.3"
  void assign(int ship) const;           // it becomes that ship's home
  void moor(int ship) const;             // and this is where the ship lies now
  void park(const Parking& spot) const;  // or any other vehicle
};
