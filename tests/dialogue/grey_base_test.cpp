// The quests of the Grey base, played from the first word to the reward.
#include <algorithm>

#include "core/Game_EventTimer.h"
#include "dialogue/visiting.h"
#include "hero/on_foot.h"
#include "items/Game_Items.h"
#include "items/Items_Collection_GetBox.h"
#include "party/Game_Pet.h"

namespace {

constexpr int kNinaOnTheWay = 10, kNina = 11, kLina = 15, kLeo = 17, kEtira = 18, kAdam = 20, kLenika = 21,
              kBanban = 40, kTara = 41, kPasiya = 45, kLinaAtThePiano = 71, kLinaAtTheGraves = 72, kKalan = 78,
              kLeoInTheBar = 79, kPalu = 81, kLouisAtTheDock = 83, kPalusSister = 120;

class GreyBase : public testing::Test {
 protected:
  void SetUp() override { startOnFoot(); }

  static void go(const std::string& area, const std::string& from) {
    closeTips();
    play(join("travel Scene_", area, " OutDian_Scene_", from, "_To_", area, "\nwait 1.2"));
  }
  static void goToFloor(int floor) { go(join("NewGrey_CityB", floor, 'F'), "NewGrey_Lift"); }
  static void goToFarm() { go("NewGrey_Top", "NewGrey_inRoom"); }
  static void goToBar() { go("NewGrey_inRoom", "NewGrey_CityB1F"); }

  static int count(const char* item) { return secure().getInt(item); }
  static int mainStage() { return plain().getInt(FeederTask_all::MainKey); }

  // Milks, picks or fishes wherever the area has some left, and waits for more to grow.
  static void gather(const char* item, int wanted) {
    for (int round = 0; round < 200 && count(item) < wanted; ++round) {
      const auto spots = present<Items_Collection_GetBox>([&](const Items_Collection_GetBox& spot) {
        return spot.GetValueMax > 0 && std::ranges::count(spot.GetItems, item) > 0;
      });
      closeTips();
      const Ref<Object> spot = spots.empty() ? nullptr : spots[round % spots.size()];
      if (!stepUpTo(spot) && !stepUpTo(spot, 2.2f)) {
        runSeconds(5);
        continue;
      }
      play("key E");
      runSeconds(spot->get<Items_Collection_GetBox>().NeedTimer + 1.5f);
    }
    ASSERT_GE(count(item), wanted) << item;
  }

  // The fog town has no inn.
  static void campUntil(int number, int stage) {
    for (int night = 0; night < 30 && quest(number) != stage; ++night) {
      Game_Items::Get_Items("Items_CampingTent", 1, false);
      play("wait 1\nkey Escape\nwait 0.5\npress \"物品仓库\"\nwait 0.5");
      play("press \"Items_CampingTent\"\nwait 0.3\npress \"使用\"\nwait 20");
    }
    ASSERT_EQ(quest(number), stage);
  }

  static void passNightsUntil(int number, int stage) {
    for (int night = 0; night < 50 && quest(number) != stage; ++night) Game::Roll();
  }
};

TEST_F(GreyBase, NinaLeadsTheWayInAndTheIslandsEndTheStory) {
  plain().setInt(FeederTask_all::MainKey, 32);
  go("NewGrey_MonsterTunnel2", "NewGrey_MonsterTunnel1");
  EXPECT_FALSE(figure(kNinaOnTheWay));
  goToBar();
  EXPECT_TRUE(figure(kNina));  // for whoever has driven past her

  go("NewGrey_MonsterTunnel2", "RockCanyon");
  talkTo(kNinaOnTheWay);
  ASSERT_EQ(mainStage(), 33);
  EXPECT_FALSE(figure(kNinaOnTheWay));
  goToBar();
  talkTo(kNina);
  ASSERT_EQ(mainStage(), 34);
  play("travel Scene_Fog OutDian_Scene_Fog_To_Out\nuntil plain Task_Main_ID == 9999 within 3");
}

TEST_F(GreyBase, NinaLeavesThePartyWhereTheStoryHasHerWait) {
  struct Meeting {
    int stage;
    const char *area, *from;
    int number;
  };
  for (const auto& [stage, area, from, number] : {Meeting{30, "Aola", "RockCanyon", kNinaOnTheWay},
                                                  {31, "RockCanyon", "Aola", kNinaOnTheWay},
                                                  {32, "NewGrey_MonsterTunnel2", "RockCanyon", kNinaOnTheWay},
                                                  {33, "NewGrey_inRoom", "NewGrey_CityB1F", kNina}}) {
    plain().setInt(FeederTask_all::MainKey, stage);
    plain().setInt("Apc_Nina_on", 1);
    go(area, from);
    EXPECT_TRUE(figure(number)) << area;
  }
}

TEST_F(GreyBase, MilkForTheFamilyAndEtiraSendsLeoAlong) {
  goToFloor(2);
  talkTo(kLeo);
  talkTo(kLeo, "接受");
  ASSERT_EQ(quest(5), 1);
  goToFarm();
  gather("Items_CowMilk", 6);
  const int milk = count("Items_CowMilk");
  goToFloor(2);
  talkTo(kLeo);
  talkTo(kLeo);
  ASSERT_EQ(quest(5), 9999);

  talkTo(kLenika, "接受");
  talkTo(kLenika);
  EXPECT_EQ(quest(8), 9999);
  EXPECT_EQ(count("Items_CowMilk"), milk - 6);
  EXPECT_EQ(count("Items_Armoredbag3"), 1);

  talkTo(kLeo);
  talkTo(kLeo);
  ASSERT_EQ(quest(59), 2);
  talkTo(kLeo);
  play("expect plain Apc_Leo_on == 1\nexpect units 雷欧 == 1");
  EXPECT_FALSE(figure(kLeo));
  talkTo(kEtira);
  EXPECT_EQ(plain().getInt("Team_ApcIsKnow_23"), 1);
}

TEST_F(GreyBase, TarasRodFillsBanbansPot) {
  secure().setInt("Items_Rag", 2);
  secure().setInt("Items_Scrap", 1);
  secure().setInt("Gold", 10000);
  goToFloor(1);
  for (int talk = 0; talk < 30 && quest(17) != 9999; ++talk) talkTo(kTara);
  ASSERT_EQ(count("Items_FishingRod"), 1);
  EXPECT_EQ(count("Items_Rag") + count("Items_Scrap"), 0);

  // Bait, and spare rods, since one may break.
  go("Fog_inRoom", "Fog");
  play(
      "at -5.4 -5\nstick 0 0.5\nwait 0.3\nstick off\nwait 0.2\nkey E\nwait 1\nkey Space\nwait 1\npress \"看看\"\nwait "
      "1");
  for (int round = 0; round < 5; ++round)
    for (const int row : {202, 270}) {
      play(join("tap 640 ", row, "\nwait 0.3"));
      closeTips();
    }
  play("key Escape\nwait 0.5");
  ASSERT_EQ(count("Items_Bait"), 50);
  ASSERT_EQ(count("Gold"), 5000);

  struct Menu {
    const char *plant, *fish, *reward;
    int plants, fishes;
  };
  const std::map<int, Menu> menus{{14, {"Items_Plant_1", "Items_Fish_1", "Items_Human_Hp2", 3, 2}},
                                  {15, {"Items_Plant_2", "Items_Fish_2", "Items_Human_Hp3", 4, 3}},
                                  {16, {"Items_Plant_3", "Items_Fish_3", "Items_Human_Hp4", 4, 3}}};
  Game_EventTimer::Save_FogGame_PlantTemp = 200;  // the plantation has been left alone for long
  go("Fog_Plant", "Fog");
  for (const auto& [number, menu] : menus) gather(menu.plant, menu.plants);
  go("Fog", "NewGrey_Top");
  for (const auto& [number, menu] : menus) gather(menu.fish, menu.fishes);

  // It may ask for the same twice, so the larder is filled up until it has had all three.
  goToFarm();
  std::set<int> served;
  for (int talk = 0; talk < 80 && served.size() < menus.size(); ++talk) {
    talkTo(kBanban);
    for (const auto& [number, menu] : menus)
      if (quest(number) == 9999 && served.insert(number).second) {
        EXPECT_GE(count(menu.reward), 2);
        for (const char* item : {menu.plant, menu.fish}) secure().setInt(item, 200);
      }
  }
  EXPECT_EQ(served.size(), menus.size());
}

// From the grave on the coast, where the burial has left it.
TEST_F(GreyBase, TheDogIsBroughtInNursedAndJoins) {
  const auto visitTheGrave = [] {
    go("RockSeasideVillage", "RockSeaside2");
    play("wait 2\nat 9.6 8\nwait 0.5\nkey E");
    overhear();
  };
  setQuest(6, 9999);
  setQuest(9, 1);
  plain().setText("Tombstone_FeederTask_00006_MapID", "Scene_RockSeasideVillage");
  play("plain Tombstone_FeederTask_00006_X 7.6\nplain Tombstone_FeederTask_00006_Y 8.0");
  play("at 0 -28.8\nwait 2\nkey Tab\nuntil body Tank within 2");
  visitTheGrave();
  ASSERT_EQ(quest(9), 1);
  goToFarm();
  play("at -7 31\nwait 1\nkey Tab\nwait 1\nat -7 27");
  campUntil(9, 2);
  play("at -7 29.8\nwait 2\nkey Tab\nuntil body Tank within 2");
  visitTheGrave();
  ASSERT_EQ(quest(9), 3);

  go("NewGrey_Down", "NewGrey_MonsterTunnel1");
  play("key Tab\nwait 1");
  goToFloor(4);
  for (const int next : {4, 5, 6}) {
    talkTo(kPasiya);
    ASSERT_EQ(quest(9), next);
  }
  for (const auto& [cells, next] : {std::pair{4, 6}, {5, 7}}) {
    go("NewGrey_Sewer1F", "NewGrey_Down");
    gather("Items_PeristalticCell", cells);
    goToFloor(4);
    talkTo(kPasiya);
    ASSERT_EQ(quest(9), next);
  }
  talkTo(kPasiya);
  EXPECT_EQ(quest(9), 7);
  EXPECT_EQ(count("Items_PeristalticCell"), 5);

  goToFarm();
  play("at -7 27");
  campUntil(9, 8);
  goToFloor(4);
  talkTo(kPasiya);
  EXPECT_EQ(quest(9), 9999);
  play("wait 1\ntype \"波奇\"\npress \"确定\"\nuntil text \"以后就叫你波奇吧\" within 3");
  readOn();
  play("until units 波奇 == 1 within 3");
  EXPECT_LT(distance(Game_Pet::Pet_v3, Game::Player_Pos), 3);

  go("NewGrey_Sewer1F", "NewGrey_Down");
  play("until units 波奇 == 1 within 3");
  for (int order = 0; order < 20 && !shows("进攻"); ++order) play("key P\nwait 1.5");  // it hardly knows him yet
  EXPECT_TRUE(shows("进攻"));
}

TEST_F(GreyBase, EverybodyCanBeSpokenTo) {
  for (int floor = 1; floor <= 5; ++floor) {
    goToFloor(floor);
    for (const Ref<Object>& one : present<Apc_NpcSay>([](const Apc_NpcSay& it) { return it.PasserbyName.empty(); }))
      EXPECT_TRUE(stepUpTo(one) || stepUpTo(one, 1.5f)) << one->name << " on floor " << floor;
  }
}

// Each of them has several figures, for the stages of a quest.
TEST_F(GreyBase, KaluoLouisAndLinaAreEachInOnePlace) {
  const auto about = [](int talk) {
    return present<Apc_NpcSay>([&](const Apc_NpcSay& one) { return one.thisSay_Num == talk; }).size();
  };
  constexpr int kKaluosTalk = 9019, kLouissTalk = 9043, kLinasTalk = 9015;
  for (const int stage : {0, 1, 2, 3, 5, 9999}) {
    SCOPED_TRACE(stage);
    plain().setInt("Boss_Amoeba_Kill", stage > 0);
    for (const int number : {2, 4, 10}) setQuest(number, stage);
    goToFloor(3);
    EXPECT_EQ(about(kKaluosTalk), stage == 2 ? 0u : 1u);  // he lies on the beach
    EXPECT_EQ(about(kLouissTalk), 1u);
    goToFloor(2);
    const std::size_t atHome = about(kLinasTalk);
    goToFarm();
    EXPECT_EQ(atHome + about(kLinasTalk), 1u);
  }
}

TEST_F(GreyBase, KalanWantsToSeeWhoBeatHerBrother) {
  setQuest(4, 9999);
  goToBar();
  for (int talk = 0; talk < 3; ++talk) talkTo(kKalan);
  EXPECT_EQ(quest(60), 2);
  EXPECT_EQ(plain().getInt("Apc_Kalan_on"), 1);
}

TEST_F(GreyBase, LinaGetsHerBraceletBackAndComesAlong) {
  plain().setInt("Boss_Apostle9_Kill", 1);
  goToFloor(2);
  talkTo(kLinaAtThePiano);
  ASSERT_EQ(quest(2), 1);
  goToFarm();
  for (int talk = 0; talk < 2; ++talk) talkTo(kLinaAtTheGraves);
  ASSERT_EQ(quest(2), 3);
  EXPECT_FALSE(figure(kLinaAtTheGraves));
  goToFloor(2);
  for (int talk = 0; talk < 3; ++talk) talkTo(kLina);
  ASSERT_EQ(quest(2), 5);

  // It lies on the farm, and only a tank's scope shows it.
  play("travel Scene_TestYard OutDian_Test\nwait 1.2\nat 0 -28.8\nwait 2\nkey Tab\nuntil body Tank within 2");
  goToFarm();
  play("at 26.5 9\nwait 2\npress \"Sniper\"\nwait 1.5\ntap 640 144\nwait 1");
  ASSERT_EQ(count("Items_SilverBracelet"), 1);
  closeTips();
  play("press \"Sniper\"");
  go("NewGrey_Down", "NewGrey_MonsterTunnel1");
  play("key Tab\nwait 1");
  goToFloor(2);
  talkTo(kLina, "没找到");
  EXPECT_EQ(quest(2), 5);
  talkTo(kLina, "给她");
  ASSERT_EQ(quest(2), 9999);
  EXPECT_EQ(count("Items_SilverBracelet"), 0);
  talkTo(kLina);
  EXPECT_EQ(plain().getInt("Apc_Lina_on"), 1);
}

TEST_F(GreyBase, TheFirstTeamComesHomeAndLeavesHimAShip) {
  setQuest(10, 9999);
  play("plain Apc_Louis_Have 1\nplain Apc_Louis_feel 100\nprotected Hunter_GaE 100\nwait 1");
  go("Fog", "NewGrey_Top");
  EXPECT_EQ(quest(33), 0);
  play("travel Scene_Fog OutDian_Scene_Fog_To_Out\nwait 1.2");
  ASSERT_EQ(quest(33), 1);

  go("NewGrey_Down", "NewGrey_MonsterTunnel3");
  ASSERT_TRUE(stepUpTo(present<Apc_NpcSay>([](const Apc_NpcSay& one) { return one.thisSay_Num == 100117; }).at(0)));
  play("key E");
  overhear();
  ASSERT_EQ(quest(33), 2);
  play("travel Scene_NewGrey_inRoom OutDian_Scene_NewGrey_Down_To_NewGrey_inRoom_Down");
  for (const int next : {3, 4, 5}) {
    next == 3 ? overhear() : talkTo(next == 4 ? kLeoInTheBar : kPalu);
    ASSERT_EQ(quest(33), next);
  }
  EXPECT_FALSE(figure(kPalu));

  goToFloor(6);
  overhear();
  ASSERT_EQ(quest(33), 6);
  EXPECT_FALSE(figure(kLouisAtTheDock)) << "she sees to his wound";
  goToFloor(6);
  talkTo(kLouisAtTheDock);
  talkTo(kLouisAtTheDock, "不需要");
  ASSERT_EQ(quest(33), 7);
  for (int talk = 0; talk < 2; ++talk) talkTo(kLouisAtTheDock);
  ASSERT_EQ(quest(33), 8) << "the material is missing";
  for (const auto& [item, number] : {std::pair{"Items_BossMaterial1", 31}, {"Items_Scrap", 101}, {"Items_Screw", 101}})
    secure().setInt(item, number);
  talkTo(kLouisAtTheDock, "是的");
  EXPECT_EQ(count("Items_BossMaterial1") + count("Items_Scrap") + count("Items_Screw"), 3);
  talkTo(kLouisAtTheDock);
  EXPECT_EQ(quest(33), 9999);
  EXPECT_EQ(count("Items_ShipKey1"), 1);
  EXPECT_FALSE(figure(kLouisAtTheDock));

  // The ship lies at the islands' quay.
  EXPECT_TRUE(Game::Scene_TagObj->at("Freighter").isActive());
  goToFloor(6);
  EXPECT_FALSE(Game::Scene_TagObj->at("Freighter").isActive());
  go("Fog", "NewGrey_Top");
  play("at 10.6 54.9\nwait 1\nkey Tab\nuntil text \"的启动权限\" within 2");
}

TEST_F(GreyBase, PaluComesHomeAndGetsHisArm) {
  for (const int done : {9, 33}) setQuest(done, 9999);
  secure().setInt("Hunter_GaE", 100);
  secure().setInt("Items_Iron", 31);
  secure().setInt("Items_Screw", 29);
  goToFloor(4);
  for (const int next : {1, 2}) {
    overhear();
    ASSERT_EQ(quest(58), next);
  }
  goToFloor(4);
  EXPECT_TRUE(figure(kPalusSister) && !figure(kPasiya));
  talkTo(kPalu);
  overhear();
  ASSERT_EQ(quest(58), 4);

  talkTo(kAdam, "离开");
  EXPECT_EQ(quest(58), 4);
  for (int talk = 0; talk < 2; ++talk) talkTo(kAdam);
  EXPECT_EQ(quest(58), 5);
  secure().setInt("Items_Screw", 30);
  talkTo(kAdam);
  EXPECT_EQ(count("Items_Iron") + count("Items_Screw"), 1);
  goToFloor(4);
  talkTo(kPalu);

  passNightsUntil(58, 7);
  goToFloor(4);
  overhear();
  ASSERT_EQ(quest(58), 8);
  goToBar();
  talkTo(kPalu);
  EXPECT_EQ(plain().getInt("Apc_Palu_on"), 1);
}

}  // namespace
