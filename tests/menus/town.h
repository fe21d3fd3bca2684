#pragma once
// The town page as a gate leaves it.
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "core/Locations.h"
#include "menus/UI_qv_town.h"
#include "menus/menu_test.h"

inline void arrive(const std::string& area, const std::string& arrival = "OutDian_Any") {
  Game::InTown = true;  // the area is loaded when the page closes
  Game::TagScene_ID = area;
  Game::TagOutDian_ID = arrival;
  UI_fire::UI_open = UI_fire::ReTurn = UI_qv_town::Refresh = true;
  UI_fire::UI_Num = 1;
  UI_qv_town::Tag_Num = 0;
  runSeconds(0.3f);
}

// Empty country for those of the places that the game does not have yet, for as long as it lives.
class StandIns {
 public:
  StandIns(std::initializer_list<Location> places) {
    for (const Location& place : places) {
      if (!hasTemplate(areaPath(place.area))) write("areas", place.area, "extends: Scene_TestYard");
      if (!hasTemplate(arrivalPath(place.arrival))) write("arrivals", place.arrival, "extends: OutDian_Test");
    }
    if (std::filesystem::exists(folder)) addDataFolder(folder);
  }
  ~StandIns() { std::filesystem::remove_all(folder); }

 private:
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / join("gearfall-stand-ins-", getpid());

  void write(const char* kind, const std::string& name, const char* yaml) const {
    std::filesystem::create_directories(folder / kind);
    std::ofstream(folder / kind / (name + ".yaml")) << yaml;
  }
};
