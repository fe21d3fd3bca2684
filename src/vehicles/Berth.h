#pragma once

#include <string>

#include "core/Game.h"

class Parking;

// The place that a ship sails home to: the keys "Ship<n>_Start…".
struct Berth {
  static constexpr Vec2 kOffTheMap{Game::kNoCoordinates, Game::kNoCoordinates};

  std::string area, name;
  Vec2 place;
  float angle = 0;
  Vec2 coordinates = kOffTheMap;

  static Berth of(int ship);
  static int secondsHome(int ship);  // from where it lies now

  bool isSet() const { return !area.empty() && place != Vec2{}; }
  void assign(int ship) const;           // it becomes that ship's home
  void moor(int ship) const;             // and this is where the ship lies now
  void park(const Parking& spot) const;  // or any other vehicle
};
