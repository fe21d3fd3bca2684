#include "vehicles/Berth.h"

#include "core/Locations.h"

namespace {

std::string prefixOf(int ship) { return join("Ship", ship, "_Start"); }

}  // namespace

Berth Berth::of(int ship) {
  const std::string key = prefixOf(ship);
  return {plain().getText(key + "MapID"), plain().getText(key + "MapName"), storedPlace(key + "Pos_"),
          plain().getFloat(key + "Rot_z"), storedCoordinates(key)};
}

int Berth::secondsHome(int ship) { return journeySeconds(Parking::ofShip(ship).distanceFrom(of(ship).coordinates)); }

void Berth::assign(int ship) const {
  const std::string key = prefixOf(ship);
  plain().setText(key + "MapID", area);
  plain().setText(key + "MapName", name);
  plain().setFloat(key + "Pos_x", place.x);
  plain().setFloat(key + "Pos_y", place.y);
  plain().setFloat(key + "Rot_z", angle);
  plain().setFloat(key + "Coordinates_X", coordinates.x);
  plain().setFloat(key + "Coordinates_Y", coordinates.y);
}

void Berth::moor(int ship) const { park(Parking::ofShip(ship)); }

void Berth::park(const Parking& spot) const {
  spot.storeArea(area, name);
  spot.storePose(place, angle);
  spot.storeCoordinates(coordinates);
}
