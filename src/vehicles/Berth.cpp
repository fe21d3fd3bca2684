/*
 * Moves places for vehicles between a Berth and the stored values. A ship has two of them: its
 * home, which of() reads and assign() writes, and the spot where it lies, which moor() writes
 * through Parking. Since of() and assign() must find the same values, their keys have to be
 * changed together.
 */
#include "vehicles/Berth.h"

#include "core/Locations.h"
#include "hud/UI_All.h"

namespace {

std::string prefixOf(int ship) { return join("Ship", ship, "_Start"); }

}  // namespace

Berth Berth::of(int ship) {
  const std::string key = prefixOf(ship);
  return {plain().getText(key + "MapID"), plain().getText(key + "MapName"), storedPlace(key + "Pos_"),
          plain().getFloat(key + "Rot_z"), storedCoordinates(key)};
}

Berth Berth::ofClerk() {
  return {UI_All::ShopMan_Rent_TagSceneID,
          UI_All::ShopMan_Rent_TownName,
          {UI_All::ShopMan_Rent_Pos_x, UI_All::ShopMan_Rent_Pos_y},
          UI_All::ShopMan_Rent_Rot_z,
          {UI_All::ShopMan_Rent_Coordinates_X, UI_All::ShopMan_Rent_Coordinates_Y}};
}

int Berth::secondsHome(int ship) { return journeySeconds(Parking::ofShip(ship).distanceFrom(of(ship).coordinates)); }

std::string Berth::address() const {
  // A berth without coordinates is reckoned as if it were in cell 0, 0.
  const Vec2 cell = coordinates.x == Game::kNoCoordinates ? Vec2{} : coordinates;
  // A cell is 50 wide and the map shows tenths: cell 2 and place 10 give (100 + 10) * 0.1 = 11.
  const Vec2 onMap = (cell * 50 + place) * 0.1f;
  return join(name, " X", withDecimals(onMap.x, 1), " Y", withDecimals(onMap.y, 1));
}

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
