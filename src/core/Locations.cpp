#include "core/Locations.h"

#include "core/Game.h"
#include "hud/UI_fire.h"

Location Location::home() { return {Game::kHomeArea, Game::kHomeArrival}; }

// An import stores an empty text where the exporting game had no key.
Location Location::stored(std::string_view of, const Location& absent) {
  const std::string area = plain().getText(join("TagScene_ID_", of)),
                    arrival = plain().getText(join("TagOutDian_ID_", of));
  return {area.empty() ? absent.area : area, arrival.empty() ? absent.arrival : arrival};
}

Location Location::lastTown() {
  Location town = stored("Now");
  if (!isAreaID(town.area)) return home();
  if (town.arrival.empty()) town.arrival = Game::kHomeArrival;
  const KnownTown* known = knownTown(town.area);
  // Older saves name the last landing, which may be on an islet. It has no arrival of its own.
  const bool isShore = !hasTemplate(arrivalPath(town.arrival));
  if (known && (isShore || known->waterGate == town.arrival)) return known->gate;
  return isShore ? home() : town;
}

void Location::store(std::string_view of) const {
  plain().setText(join("TagScene_ID_", of), area);
  plain().setText(join("TagOutDian_ID_", of), arrival);
}

void KnownTown::fields(Fields& f) {
  f.required("area", gate.area);
  f.required("key", key);
  f.required("name", name);
  f.required("arrival", gate.arrival);
  f("trailerSpot", trailerSpot);
  f("waterGate", waterGate);
}

const std::vector<KnownTown>& knownTowns() {
  static const auto table = readTable<std::vector<KnownTown>>("tables/towns");
  return table;
}

const KnownTown* knownTown(std::string_view area) {
  for (const KnownTown& town : knownTowns())
    if (town.gate.area == area) return &town;
  return nullptr;
}

std::string_view locationNameOf(int body) {
  switch (body) {
    case kOwnTank: return "Tank";
    case kHunter: return "Human";
    case kShip: return "Ship";
    case kRentedTank: return "RentTank";
    default: return {};
  }
}

std::string areaPath(std::string_view area) { return join("Scene/Scene_all/", area); }
std::string arrivalPath(std::string_view arrival) { return join("Scene/OutDian_all/", arrival); }

Vec2 storedPlace(std::string_view prefix) {
  return {plain().getFloat(join(prefix, "x")), plain().getFloat(join(prefix, "y"))};
}

Vec2 storedCoordinates(std::string_view prefix) {
  return {plain().getFloat(join(prefix, "Coordinates_X"), Game::kNoCoordinates),
          plain().getFloat(join(prefix, "Coordinates_Y"), Game::kNoCoordinates)};
}

Vec2 Parking::place() const { return storedPlace(prefix); }
std::string Parking::area() const { return plain().getText(key("mapID")); }

float Parking::distanceFrom(Vec2 coordinates) const {
  const auto isKnown = [](Vec2 at) { return at.x != Game::kNoCoordinates && at.y != Game::kNoCoordinates; };
  const Vec2 own = storedCoordinates(prefix);
  return isKnown(own) && isKnown(coordinates) ? distance(own, coordinates) : 0;
}

float Parking::distanceFromHere() const { return distanceFrom({Game::Coordinates_X, Game::Coordinates_Y}); }

int journeySeconds(float way) {
  return clamp(toInt((way / 3 + 3) * 10), Game::AutoBack_Timer_Min, Game::AutoBack_Timer_Max);
}

void Parking::storePose(Vec2 place, float angle) const {
  plain().setFloat(key("x"), place.x);
  plain().setFloat(key("y"), place.y);
  plain().setFloat(key("rot"), angle);
}

void Parking::storeArea(const std::string& id, const std::string& name) const {
  plain().setText(key("mapID"), id);
  plain().setText(key("mapName"), name);
}

void Parking::storePresentArea() const { storeArea(Game::TagScene_ID, UI_fire::Town_name); }

void Parking::storeCoordinates(Vec2 coordinates) const {
  plain().setFloat(key("Coordinates_X"), coordinates.x);
  plain().setFloat(key("Coordinates_Y"), coordinates.y);
}

int storedTemplateID(const char* key, const std::vector<Ref<Object>>& templates) {
  const int id = plain().getInt(key);
  if (id == 0 || (id > 0 && id < std::ssize(templates) && templates[id])) return id;
  plain().setInt(key, 0);
  return 0;
}

int storedShipID() {
  if (plain().getInt("User_ShipID") != Game::kRentedShipID)
    return storedTemplateID("User_ShipID", Game::Player_Ship_obj_all_Tag);
  if (storedTemplateID("User_RentShipID", Game::Player_RentShip_all_Tag) != 0) return Game::kRentedShipID;
  plain().setInt("User_ShipID", 0);
  return 0;
}

void giveUpRentals() {
  for (const char* key : {"User_ShipID", "User_RentTankID", "User_RentShipID"}) plain().setInt(key, 0);
  for (const char* key : {"Ship2_Have", "Items_ShipKey2"}) secure().setInt(key, 0);
  for (const char* key : {"Ship2_StartPos_x", "Ship2_StartPos_y", "Ship2_StartRot_z"}) plain().setFloat(key, 0);
  plain().setText("Ship2_StartMapName", "-");
  Parking::ofShip(Game::kRentedShipID).storePose({}, 0);
  plain().setText("save_Ship2_mapName", "-");
}
