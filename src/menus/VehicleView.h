#pragma once
// What the screens that show a vehicle share.

#include <string>

#include "engine/engine.h"

class Vehicle;

// The own tank, the ship or the rented tank, whichever is driven; none for any other body.
Vehicle* drivenVehicle();
bool isOnFoot();  // the controlled body is no machine

// The player has this ship, and is not at its helm.
bool isShipAway(int id);
bool isShipSailingHome(int id);

// A part that wears out. The repair screens list five: the three weapon slots, the control system and the engine.
struct WearingPart {
  static constexpr int kRows = 5;
  static constexpr int kIntact = 100;

  std::string model;  // empty: an empty slot
  std::string caption = "-";
  int* durability = nullptr;  // the vehicle's own field; none without a part
  int repairLevel = 0;
  int pricePerPoint = 0;

  static WearingPart of(Vehicle* vehicle, int row);

  int condition() const { return durability ? *durability : kIntact; }
  // Fills a row that extends repair_row.
  void show(Object& row) const;
};
