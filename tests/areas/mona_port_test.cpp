// The roads to the white port, through its quarter and its stadium, and on to the resort, with stick and buttons alone.
#include "areas/newcomer.h"

namespace {

class Driver : public Newcomer {
 public:
  void goThrough(Vec2 gate, const std::string& area) {
    driveInto(gate);
    arrive(area);
    wait(2);
  }

  // Into its quarter, or back to before its gate.
  void enterTown(Vec2 gate, const std::string& next) {
    driveInto(gate);
    wait(2);
    while (read()) {
    }
    next == Game::TagScene_ID ? key("Escape") : press("进入城镇");
    arrive(next);
    wait(2);
  }

 private:
  void driveInto(Vec2 gate) {
    stats().IsImmune_Hit = true;  // these are journeys, not fights
    Way way = wayTo(gate);
    way.push_back(gate);
    drive(way, INT_MAX);
  }
};

}  // namespace

TEST(MonaPort, IsDrivenIntoFromTheMountainsAndFromTheBeach) {
  startInYard();
  play("travel Scene_MonaMountainRange1 OutDian_Scene_Lado_MountainRange1_To_MonaMountainRange1\nwait 2");
  Driver driver;
  driver.goThrough({38, 0}, "Scene_MonaPort");
  driver.enterTown({-15, 0}, "Scene_MonaPort_inRoom");
  driver.goThrough({-4, 3}, "Scene_MonaPort_Colosseum");
  driver.goThrough({-12, -13}, "Scene_MonaPort_inRoom");
  driver.goThrough({-9, -11}, "Scene_MonaPort");
  driver.goThrough({0, 36}, "Scene_LodiaSeaside1");
  driver.goThrough({48, 13}, "Scene_LodiaSeaside2");
  driver.enterTown({0, 0}, "Scene_LodiaSeaside2");
  driver.goThrough({36, 0}, "Scene_LodiaSeaside3");
  driver.goThrough({-36, 0}, "Scene_LodiaSeaside2");
  driver.goThrough({0, 36}, "Scene_LodiaPlateau1");
  driver.goThrough({75, -198}, "Scene_LodiaSeaside2");
  driver.goThrough({-36, -13}, "Scene_LodiaSeaside1");
  driver.goThrough({13, -36}, "Scene_MonaPort");
  driver.goThrough({-36, 0}, "Scene_MonaMountainRange1");
}
