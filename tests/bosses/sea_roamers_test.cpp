// The two roamers of the seas, fought from an islet by a tank that its ship has landed there.
#include "bosses/bounty_hunter.h"
#include "support/testing.h"

namespace {

struct SeaRoamers : testing::Test, BountyHunter {
  static constexpr Vec2 kIslet{14.5f, -25.2f};

  // With parts from the end of the road, since nothing less gets through the war ship's armour.
  SeaRoamers() {
    equip({{"Zhupao", "Zhupao12"}, {"Fupao", "Fupao14"}, {"Se", "Se20"}, {"Power", "Power6"}, {"Chassis", "Chassis15"}},
          10);
    secure().setInt("Items_hp3", 60);
    sendBothTo("Scene_FogSea1");
    play(join("travel Scene_MonaSea1 OutDian_Scene_UrSea2_To_MonaSea1\nwait 2\nat ", kIslet.x, ' ', kIslet.y));
  }

  static void sendBothTo(const std::string& sea) {
    for (const char* name : {"MarauderWarShip", "MothershipWhale"})
      plain().setText(join("Show_TagSceneID_", name), sea == "Scene_MonaSea1" ? "000010" : "100000");
  }

  // It would come by itself, but only at certain hours and every other time.
  void meetAndBeat(const std::string& Kill, Vec2 place) {
    sendBothTo("Scene_MonaSea1");
    instantiate(load("Npc_" + Kill), place, 0);
    wait(1);
    fight(Kill, kIslet, 1.6f);
  }
};

TEST_F(SeaRoamers, TheWarShipIsSunk) { meetAndBeat("Boss_MarauderWarShip", {4, -2}); }

TEST_F(SeaRoamers, TheSleepingWhaleIsWokenByAShotAndBeaten) { meetAndBeat("Boss_MothershipWhale", {14, -10}); }

}  // namespace
