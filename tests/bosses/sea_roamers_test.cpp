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
  Ref<Object> meet(const std::string& Kill, Vec2 place) {
    sendBothTo("Scene_MonaSea1");
    for (const Ref<Object>& other : findTagged(Tag::Npc)) destroy(other);  // or his guns follow them
    const Ref<Object> roamer = instantiate(load("Npc_" + Kill), place, 0);
    wait(1);
    return roamer;
  }

  // Nothing locks on to a neutral beast: he turns the tank toward it and fires straight ahead.
  void wake(const Object& beast) {
    const RoleAttributes& sleeper = beast.get<RoleAttributes>();
    for (int shot = 0; shot < 20 && sleeper.Hp == sleeper.Hp_max; ++shot) {
      input::feed::stick(normalized(beast.place() - Game::Player_Pos) * 0.2f);
      wait(0.6f);
      play("key J");
    }
  }
};

TEST_F(SeaRoamers, TheWarShipIsSunk) {
  meet("Boss_MarauderWarShip", {4, -2});
  fight("Boss_MarauderWarShip", kIslet, 1.6f);
}

TEST_F(SeaRoamers, TheSleepingWhaleIsWokenByAShotAndBeaten) {
  wake(*meet("Boss_MothershipWhale", {14, -18}));
  reach = 14;
  fight("Boss_MothershipWhale", kIslet, 1.6f);
}

}  // namespace
