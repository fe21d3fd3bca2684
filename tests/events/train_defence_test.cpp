#include <algorithm>
#include <map>

#include "areas/newcomer.h"
#include "combat/Hit_Obj.h"
#include "core/Game_EventTimer.h"
#include "enemies/Npc_all.h"
#include "enemies/arena.h"
#include "events/Map_TrainWar.h"
#include "party/Game_Team.h"

namespace {

constexpr const char* kMarchOut = "travel Scene_TrainWar OutDian_Scene_Train_To_TrainWar";

Map_TrainWar& siege() { return Game::Scene_TagObj->at("Siege").get<Map_TrainWar>(); }
bool isShutIn() { return Game::Scene_TagObj->at("Barriers/West").isActive(); }

void readOn() {
  if (UI_NpcSay::NpcSay_on) play("wait 0.6\nkey Space");
}

// The enemy is struck down as he appears. How many of each kind came while `goesOn` held.
std::map<std::string, int> mowDown(auto goesOn) {
  std::map<std::string, int> kinds;
  for (int second = 0; second < 400 && goesOn(); ++second) {
    readOn();
    runSeconds(1);
    for (const Ref<Object>& unit : findTagged(Tag::Npc)) {
      ++kinds[unit->name];
      destroy(*unit);
    }
  }
  return kinds;
}

TEST(TrainDefence, FiveWavesComeAndAnEmptyFieldHurriesThem) {
  startInYard();
  play(kMarchOut);
  EXPECT_EQ(UI_NpcSay::NpcSay_Num, 100037);
  EXPECT_TRUE(isShutIn());
  runSeconds(15);
  EXPECT_FALSE(siege().WarNpc_On) << "nothing happens while he reads";

  auto kinds = mowDown([] { return siege().WarNpc_TeamNum < 5; });
  EXPECT_EQ(kinds["Npc_Predator1"], 56);
  EXPECT_EQ(kinds["Npc_MarauderTank"], 3);
  EXPECT_EQ(kinds["Npc_MarauderAtcTank"], 4);
  EXPECT_EQ(kinds["Npc_MusicCar_1"], hasTemplate("Npc_MusicCar_1") ? 2 : 0);
  EXPECT_EQ(kinds["Npc_Boss_MarauderLandShip"], 1);
  EXPECT_TRUE(siege().On);
}

TEST(TrainDefence, WithoutALandShipItEndsAfterTheLastWave) {
  startInYard();
  Npc_all::Npc_Boss_MarauderLandShip = {};
  plain().setInt("Event_TrainWar_Finish", 1);
  play(kMarchOut);
  EXPECT_EQ(UI_NpcSay::NpcSay_Num, 100039);
  siege().WarNpc_TeamNum = 4;
  mowDown([] { return siege().On; });
  EXPECT_FALSE(isShutIn());
}

TEST(TrainDefence, AGunWorksFromBeingWholeUntilItIsDestroyed) {
  startInYard();
  play(kMarchOut);
  siege().waves.front().delay = 1e9;
  Map_TrainWar_Paotai& gun = *siege().Paotai1_obj;
  int& health = gun.object().get<RoleAttributes>().Hp;
  EXPECT_EQ(gun.Paotai_Text->text, "损坏");
  while (UI_NpcSay::NpcSay_on) readOn();
  runSeconds(5);
  EXPECT_GT(health, 0);
  EXPECT_TRUE(shows("炮塔修复进度：[左 "));

  for (const auto& [set, works] : {std::pair{29'999, false}, {30'000, true}, {15'000, true}, {0, false}, {15'000, false}}) {
    health = set;
    gun.lateFrame();
    EXPECT_EQ(gun.On, works) << set;
  }
}

struct LandShip : testing::TestWithParam<bool>, Arena {};

TEST_P(LandShip, ItsCommanderSetsThePaceOfBallAndVolley) {
  const bool wasWon = GetParam();
  plain().setInt("Event_TrainWar_Finish", wasWon);
  movePlayer({2, 28});
  const Ref<Object> ship = spawn("Npc_Boss_MarauderLandShip", {2, 42});
  ship->get<Enemy>().Speed_temp = 0;
  const Ref<Hit_Obj> ball = ship->at("Ball").get<Hit_Obj>();
  runFrames(3);
  EXPECT_EQ(UI_NpcSay::PasserbySay_NameID.at(0) == "指挥官", wasWon);

  EXPECT_TRUE(runUntil([&] { return ball->isEnabled(); }, wasWon ? 18.1f : 15.1f));
  EXPECT_EQ(ball->Atk_Value, wasWon ? 3000 : 4000);
  runSeconds(3.1f);
  EXPECT_FALSE(ball->isEnabled());
  EXPECT_GT(distance(ball->object().place(), ship->place()), 10);

  const auto isMissile = [](const Blow& blow) { return blow.attack == 400; };
  const auto blows = watch(20);
  EXPECT_EQ(std::ranges::count_if(blows, isMissile), 48);
  EXPECT_NEAR(std::ranges::find_if(blows, isMissile)->time, wasWon ? 9 : 7, 0.3f);
  EXPECT_TRUE(runUntil([&] { return ball->isEnabled(); }, 20) || ball->isEnabled()) << "it is hauled in and thrown again";
}

INSTANTIATE_TEST_SUITE_P(BeforeAndAfterAVictory, LandShip, testing::Bool());

// He holds the western passage and fires everything he has.
TEST(TrainDefence, AHunterWinsItAndThenTheLineHasItsRest) {
  Newcomer player;
  player.beginNewGame(1);
  play(R"(
    protected Town_Save_Lado 1
    plain Task_Main_ID 33
    protected TankWeaponList_Chassis0_UseExp_Lv 20)");
  for (const char* part : {"Chassis", "Power", "Zhupao", "Fupao", "Se"})
    secure().setInt(join("TankWeaponList_", part, "0_Lv"), getenv("LV") ? atoi(getenv("LV")) : 10);
  play("travel Scene_Train OutDian_Scene_TrainWar_To_Train");
  Game::Game_AllReTurn();
  player.wait(1);
  player.stats().Hp = player.stats().Hp_max;
  player.stats().Sp = player.stats().Sp_max;
  std::ranges::copy(std::array{40, 3000, 8}, std::begin(player.tank().Bullet_Weapon));
  player.travel({{50, 0}}, "Scene_TrainWar");

  for (int tenth = 0; tenth < 12000 && siege().On; ++tenth) {
    ASSERT_FALSE(Game::Dead) << player.report(join("dead in wave ", siege().WarNpc_TeamNum));
    if (tenth % 200 == 0) printf("%d wave %d foes %d guns %s %s %s\n", tenth/10, siege().WarNpc_TeamNum, int(findTagged(Tag::Npc).size()), siege().Paotai1_obj->progress().c_str(), siege().Paotai2_obj->progress().c_str(), player.report("").c_str());
    readOn();
    const Vec2 toPost = Vec2{0, -3} - Game::Player_Pos;
    input::feed::stick(length(toPost) > 1 ? normalized(Game::Player_Pos.x < -9 ? Vec2{-8, -3.5f} - Game::Player_Pos : toPost) : Vec2{});
    const bool isFoeNear = std::ranges::any_of(
        peekTagged(Tag::Npc), [](const Object* foe) { return distance(foe->place(), Game::Player_Pos) < 10; });
    for (const auto& [slot, key] : {std::pair{0, "key J"}, {1, "key K"}, {2, "key L"}})
      if (isFoeNear && player.tank().Fire_Weapon_can[slot] && !player.tank().Fire_Weapon_on[slot]) play(key);
    runSeconds(0.1f);
  }
  ASSERT_FALSE(siege().On);
  play(R"(
    until text "什么！？你们给我等着！" within 5
    expect text "特缪拉"
    expect plain Event_TrainWar_Finish == 1
    expect plain Kill_Boss_MarauderLandShip == 1
    expect plain Event_TrainWar_Timer > 7190)");
  readOn();
  readOn();
  play("until text \"撤退了\" within 5");
  EXPECT_FALSE(isShutIn());

  play(join("restart\nstart world\n", kMarchOut));
  EXPECT_FALSE(siege().On);
  EXPECT_TRUE(siege().Paotai1_obj->On && siege().Paotai2_obj->On);
}

}  // namespace
