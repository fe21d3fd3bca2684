// The satellite map: the land around the player from high above, or the world with the cells he has been in.
#include <algorithm>

#include "core/Game.h"
#include "core/Locations.h"
#include "engine/ui/scene.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "menus/VehicleView.h"

namespace {

constexpr float kCellPixels = 15;

// Lights the explored cells. Its object stands where the world's coordinates are 0, 0.
class ExploredCells : public ui::Widget {
 public:
  // Returns how many there are.
  int layOut() {
    constexpr Vec2 kOrigin{80.5f, 60.5f};  // in columns and rows
    int count = 0;
    strips.clear();
    for (int row = 1; row <= Game::kMapRows; ++row) {
      const std::string_view cells =
          std::string_view(Game::OpenMap_Coordinates_List[row]).substr(0, Game::kMapColumns + 1);
      for (std::size_t from = cells.find('1', 1); from != cells.npos;) {
        const std::size_t end = std::min(cells.find_first_not_of('1', from), cells.size());
        const Vec2 middle{float(from + end - 1) / 2, float(row)};
        strips.push_back(Rect::around((middle - kOrigin) * kCellPixels, Vec2{float(end - from), 1} * kCellPixels));
        count += int(end - from);
        from = cells.find('1', end);
      }
    }
    return count;
  }

  void draw(const ui::Placement& at) override {
    for (const Rect& strip : strips)
      ui::drawPicture("square", at.part(strip.centre(), strip.size()), 0, at.faded(colour));
  }

 private:
  std::vector<Rect> strips;  // neighbours in a row are one
};
COMPONENT(ExploredCells);

// Laid out once each time it appears.
class WorldMap : public Component {
 public:
  void fields(Fields& f) override { f("shipMarker", shipMarker); }

  void enabled() override {
    constexpr double kAllCells = 19764;
    mark(ui::part(object(), "WorldMapTip_obj"), "save_Coordinates_", true);
    mark(ui::part(object(), "WorldMapTip_obj_Tank"), "save_Tank_Coordinates_",
         Game::User_Num != kOwnTank && !isInShip("Tank"));
    mark(ui::part(object(), "WorldMapTip_obj_RentTank"), "save_RentTank_Coordinates_",
         Game::User_Num != kRentedTank && plain().getInt("User_RentTankID") != 0 && !isInShip("RentTank"));

    const std::vector<Object*> ships =
        ui::rows(ui::part(object(), "WorldMapTip_obj_Ship"), *shipMarker, Game::kShipSlots - 1);
    for (int id = 1; id < Game::kShipSlots; ++id)
      mark(*ships[id - 1], Parking::ofShip(id).key("Coordinates_"), isShipAway(id) && !isShipSailingHome(id));

    const int OpenMap_value = object().findBelow<ExploredCells>()->layOut();
    std::string rate = withDecimals(OpenMap_value / kAllCells * 100, 2);
    rate.insert(0, 6 - rate.size(), '0');
    ui::write(object(), "label_OpenMap_Rate", join(UI_All::Color_Blue, "[ ", rate, "% ]"));
  }

 private:
  Ref<Object> shipMarker;

  // The marker of the ship stands for it.
  static bool isInShip(std::string_view vehicle) { return Parking(vehicle).area() == "Scene_ShipInRoom"; }

  static void mark(Object& marker, const std::string& keys, bool shown) {
    const Vec2 cell{plain().getFloat(keys + "X", Game::kNoCoordinates),
                    plain().getFloat(keys + "Y", Game::kNoCoordinates)};
    marker.activate(shown && cell.x != Game::kNoCoordinates);
    marker.localPlace(cell * kCellPixels);
  }
};
COMPONENT(WorldMap);

class SatelliteMap : public Component {
 public:
  void enabled() override { lateFrame(); }
  void lateFrame() override {
    const bool world = plain().getInt("map_WorldMap_on") == 1;
    ui::show(object(), "WorldMap_obj", world);
    ui::show(object(), "Local", !world);
    ui::write(object(), "Place", world ? "世界地图" : UI_fire::Town_name);
  }
};
COMPONENT(SatelliteMap);

}  // namespace
