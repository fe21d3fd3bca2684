// The two tanks that hunt for the sand ship.
#include "areas/carla/Map_Utatok.h"
#include "bosses/bounty_hunter.h"
#include "combat/aim/Find_FollowTagObj.h"
#include "enemies/arena.h"
#include "party/party.h"
#include "support/testing.h"
#include "units/ArmedTank.h"

namespace {

struct ShipHunterTanks : testing::Test, Arena {
  // It sets out while they hunt, so that its storm spares them.
  static Map_Utatok& launch() {
    // Stage 9 holds only while the ship spawns and runs its first two frames. It is then set to 0,
    // and the ship and player are placed, before a test sends any tank.
    plain().setInt("FeederTask_00046_Save", 9);
    Map_Utatok& ship = spawn("Town_Utatok").get<Map_Utatok>();
    runFrames(2);
    plain().setInt("FeederTask_00046_Save", 0);
    ship.object().pose({}, 0);
    movePlayer({500, 0});
    return ship;
  }
  // Base classes are constructed before members, so the arena is ready when this initialiser
  // spawns the ship.
  Map_Utatok& ship = launch();

  Ref<ArmedTank> send(const std::string& unit, Vec2 place) const {
    Object& tank = spawn(unit, place);
    tank.get<Find_FollowTagObj>().FollowTagObj = ship.object();
    runFrames(2);
    return tank.get<ArmedTank>();
  }

  // The Ref turns false once the tank has been removed. A tank that never leaves yields about 60
  // seconds, so the caller's limit fails instead of the test hanging.
  static float secondsUntilGone(const Ref<ArmedTank>& tank) {
    float seconds = 0;
    for (; tank && seconds < 60; seconds += 0.1f) runSeconds(0.1f);
    return seconds;
  }
};

TEST_F(ShipHunterTanks, TheFirstHomeOpensTheShipAndCallsTheOtherBack) {
  const Ref<ArmedTank> mesko = send("Npc_MeskoTank", {0, 14}), elon = send("Npc_ElonTank", {0, 24});
  mesko->reversal.Speed_RD = true;
  runFrames(1);
  // Empty health sends a tank home rather than killing it. Elon still has nearly all his health,
  // so his leaving must come from Mesko's arrival.
  statsOf(*mesko).Hp = 0;
  EXPECT_LT(secondsUntilGone(mesko), 12) << "it does not drive home backwards";
  EXPECT_TRUE(ship.Stop && ship.Door_open && !ship.Sneak_on);
  ASSERT_TRUE(elon);
  EXPECT_GT(statsOf(*elon).Hp, 79000);
  EXPECT_LT(secondsUntilGone(elon), 25);
  // Going home counts as no kill, neither under the tank's own key nor under one with no name
  // after the prefix.
  EXPECT_EQ(plain().getInt("Kill_MeskoTank") + plain().getInt("Kill_"), 0);
}

TEST_F(ShipHunterTanks, TheyFindTheGangwayFromAnySide) {
  plain().setInt("FeederTask_00046_Save", 10);  // it waits, with its door open
  runSeconds(6);
  // Eight tanks are sent one after another, from bearings 0 to 315, each starting 22 units out.
  for (int bearing = 0; bearing < 360; bearing += 45) {
    const Ref<ArmedTank> tank = send("Npc_MeskoTank", direction(float(bearing)) * 22);
    statsOf(*tank).Hp = 0;
    EXPECT_LT(secondsUntilGone(tank), 29) << "from " << bearing;
  }
}

// He has had his parts for a while, and circles.
TEST(ShipHunterTanksTogether, LoseToAHunterWithTwoCompanions) {
  class : public BountyHunter {
   public:
    void setOut() {
      equip({{"Zhupao", "Zhupao2"}, {"Fupao", "Fupao3"}, {"Se", "Se4"}, {"Power", "Power4"}, {"Chassis", "Chassis3"}},
            8);
      hireByKeys({"Nina", "Kalan"});
      play("travel Scene_TestYard OutDian_Test\nwait 3\nat 0 -100");
    }
    void fight(const Ref<Object>& foe) {
      for (const float end = seconds + 120; foe && seconds < end && !Game::Dead; wait(0.1f)) {
        const Vec2 away = Game::Player_Pos - foe->place(), outward = normalized(away);
        // The stick points 80 degrees off the line away from the foe, plus a correction for
        // distance. At 11 units the correction is -1 and pulls him in; at 7 it is +1 and pushes
        // him out, so he circles a little beyond 9.
        input::feed::stick(normalized(rotated(outward, 80) + outward * (9 - length(away)) * 0.5f));
        Game::TagLock_NpcObj = foe;
        if (UI_NpcSay::NpcSay_on) play("key Space");
        if (stats().Sp < stats().Sp_max - 2000) play("key 1");
        if (!tank().Fire_Weapon_on[1]) play("key K");
        for (const auto& [slot, key] : {std::pair{0, "key J"}, {2, "key L"}})
          if (tank().Fire_Weapon_can[slot] && tank().Bullet_Weapon[slot] > 0) play(key);
      }
      EXPECT_FALSE(foe) << report("it has not fled");
    }
  } player;

  player.setOut();
  Object& home = createObject("Home");
  home.place({0, -86});
  std::vector<Ref<Object>> tanks;
  for (const char* unit : {"Npc_MeskoTank", "Npc_ElonTank"}) {
    // The size is read before the new tank is added, so the tanks stand at x offsets 0 and 3.
    tanks.push_back(spawn(unit, home.place() + Vec2{float(tanks.size()) * 3, 0}));
    tanks.back()->get<Find_FollowTagObj>().FollowTagObj = home;
  }
  // Both tanks are in the field from the start, though they are fought in turn. If the second has
  // already gone, its fight ends at once.
  for (const Ref<Object>& tank : tanks) player.fight(tank);
  EXPECT_FALSE(Game::Dead);
}

}  // namespace
