#pragma once

// The keys under which the plain store remembers where the bodies are.

#include <string>
#include <string_view>
#include <vector>

#include "engine/engine.h"

// An area and the way into it.
struct Location {
  std::string area, arrival;

  static Location home();
  // `of` is "Tank", "Human", "Ship", "RentTank", or "Now" for the last town.
  static Location stored(std::string_view of, const Location& absent = {});
  static Location lastTown();  // always on land; home for one who has seen none
  void store(std::string_view of) const;
  bool exists() const;  // the data holds both
};

// A row of data/tables/towns.yaml.
struct KnownTown {
  Location gate;
  std::string key, name;  // the protected key is 1 once a tank has been there
  int trailerSpot = 0;
  std::string waterGate;  // a harbour's arrival for ships

  void fields(Fields& f);
};
const std::vector<KnownTown>& knownTowns();
const KnownTown* knownTown(std::string_view area);  // none for any other area

// "Tank", "Human", "Ship" or "RentTank"; empty for a body whose place is never stored.
std::string_view locationNameOf(int body);

std::string areaPath(std::string_view area);
std::string arrivalPath(std::string_view arrival);
inline bool isAreaID(std::string_view id) { return id.find("Scene") != id.npos; }

// Where a vehicle was left: the keys "save_<vehicle>_…".
class Parking {
 public:
  explicit Parking(std::string_view vehicle) : prefix(join("save_", vehicle, "_")) {}
  static Parking ofShip(int id) { return Parking(join("Ship", id)); }

  std::string key(std::string_view property) const { return join(prefix, property); }
  Vec2 place() const;
  std::string area() const;
  float distanceFrom(Vec2 coordinates) const;  // on the world map; 0 when either end is unknown
  float distanceFromHere() const;

  void storePose(Vec2 place, float angle) const;
  void storeArea(const std::string& id, const std::string& name) const;
  void storePresentArea() const;
  void storeCoordinates(Vec2 coordinates) const;

 private:
  std::string prefix;
};

// How long a vehicle that is fetched takes for such a distance.
int journeySeconds(float way);

// The nearest place that is no farther than `reach` from the centre on either axis.
inline Vec2 withinSquare(Vec2 place, Vec2 centre, float reach) {
  return {clamp(place.x, centre.x - reach, centre.x + reach), clamp(place.y, centre.y - reach, centre.y + reach)};
}

// The place under the keys "<prefix>x" and "<prefix>y".
Vec2 storedPlace(std::string_view prefix);
// The world coordinates under "<prefix>Coordinates_X" and "_Y"; Game::kNoCoordinates for one that is missing.
Vec2 storedCoordinates(std::string_view prefix);

// The id under this key. One that names none of these templates counts as 0, and its key is reset.
int storedTemplateID(const char* key, const std::vector<Ref<Object>>& templates);
int storedShipID();  // "User_ShipID", checked likewise

// Returns the rented tank and the rented ship, and leaves whatever ship is in use.
void giveUpRentals();
