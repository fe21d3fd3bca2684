#include <algorithm>
#include <map>

#include "areas/newcomer.h"
#include "combat/hit/Hit_Obj.h"
#include "core/Game_EventTimer.h"
#include "enemies/arena.h"
#include "events/Map_TrainWar.h"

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
  EXPECT_EQ(kinds["Npc_MusicCar_1"], 2);
  EXPECT_EQ(kinds["Npc_Boss_MarauderLandShip"], 1);
  EXPECT_TRUE(siege().On);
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

  for (const auto& [set, works] :
       {std::pair{29'999, false}, {30'000, true}, {15'000, true}, {0, false}, {15'000, false}}) {
    health = set;
    gun.lateFrame();
    EXPECT_EQ(gun.On, works) << set;
  }
}

TEST(MilitiaTanks, ACrewOfTheLineTalksToWhoeverDrivesUpToIt) {
  startInYard();
  play(kMarchOut);
  while (UI_NpcSay::NpcSay_on) readOn();
  play("at -11 -3\nstick 0 1");
  ASSERT_TRUE(runUntil([] { return bool(Game::IsUse_obj); }, 4));
  play("key E\nstick off\nuntil text \"易守难攻\" within 3");
}

TEST(MilitiaTanks, TheResistanceWarnsWhoeverComesWithinFive) {
  startInYard();
  play(R"(
    spawn 85 5.2 0
    wait 2.3
    expect units 反抗军坦克 == 1
    expect no text "别靠近这里"
    spawn 85 -4.8 0
    until text "别靠近这里！危险！" within 2.3)");
}

struct LandShip : testing::TestWithParam<bool>, Arena {};

TEST_P(LandShip, ItsCommanderSetsThePaceOfBallAndVolley) {
  const bool wasWon = GetParam();
  plain().setInt("Event_TrainWar_Finish", wasWon);
  movePlayer({5, 28});
  const Ref<Object> ship = spawn("Npc_Boss_MarauderLandShip", {5.5f, 42});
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
  EXPECT_TRUE(runUntil([&] { return ball->isEnabled(); }, 20)) << "it is hauled in and thrown again";
}

INSTANTIATE_TEST_SUITE_P(BeforeAndAfterAVictory, LandShip, testing::Bool());

// He meets them before the trench, goes for the riflemen, and saves his shells for the machines.
void fightAMoment() {
  readOn();
  const Object* nearest = nullptr;
  const auto away = [](const Object* foe) { return foe ? distance(foe->place(), Game::Player_Pos) : INFINITY; };
  for (const Object* foe : peekTagged(Tag::Npc))
    if (away(foe) < away(nearest)) nearest = foe;
  const bool isMachine = nearest && nearest->get<RoleAttributes>().IsMechanics;

  const bool isAtTheLine = nearest && nearest->place().y > 9 && nearest->place().y < 24;
  const Vec2 goal = isAtTheLine ? nearest->place() : Vec2{-11, 11};
  input::feed::stick(distance(goal, Game::Player_Pos) > (isMachine ? 7 : 0.5f) ? normalized(goal - Game::Player_Pos)
                                                                               : Vec2{});
  const Player& tank = Newcomer::tank();
  for (const auto& [slot, key] : {std::pair{0, "key J"}, {1, "key K"}, {2, "key L"}})
    if (away(nearest) < 20 && (isMachine || slot == 1) && tank.Fire_Weapon_can[slot] && !tank.Fire_Weapon_on[slot])
      play(key);
  runSeconds(0.1f);
}

void askMilitiaman() {
  const Vec2 post = Game::Scene_TagObj->at("Militiaman").place();
  play(join("wait 1\nat ", post.x, " ", post.y - 4, "\nstick 0 1"));
  runUntil([&] { return distance(Game::Player_Pos, post) < 1.8f; });
  play("stick off\nwait 0.5\nkey E\nwait 2");
}

TEST(TrainDefence, AStrongTankAnswersTheMilitiamansCallAndThenTheLineHasItsRest) {
  Newcomer player;
  player.beginNewGame(1);
  play(R"(
    protected Town_Save_Lado 1
    plain Task_Main_ID 33
    plain Fupao1_Atk_Value 20000
    plain Fupao1_Range 20
    plain Chassis1_HpMax_Value 900000
    travel Scene_Train OutDian_Scene_TrainWar_To_Train)");
  Game::Game_AllReTurn();
  player.wait(1);
  player.stats().Hp = player.stats().Hp_max;
  player.tank().Bullet_Weapon = player.tank().BulletMax_Weapon;
  askMilitiaman();
  EXPECT_TRUE(shows("替我们顶一阵子"));
  player.travel({{43, 0}, {50, 0}}, "Scene_TrainWar");
  player.drive({{-30, 0}, {-20, -2.6f}, {-14, -2}, {-13, 10}});

  for (int moment = 0; moment < 9000 && siege().On; ++moment) {
    ASSERT_FALSE(Game::Dead) << player.report(join("dead in wave ", siege().WarNpc_TeamNum));
    fightAMoment();
  }
  input::feed::stick({});
  ASSERT_FALSE(siege().On);
  play(R"(
    until text "特缪拉" within 5
    expect plain Event_TrainWar_Finish == 1
    expect plain Kill_Boss_MarauderLandShip == 1
    expect plain Event_TrainWar_Timer > 7190)");
  while (shows("特缪拉")) readOn();
  play("until text \"撤退了\" within 5");
  EXPECT_FALSE(isShutIn());

  while (UI_NpcSay::NpcSay_on) readOn();
  play("travel Scene_Train OutDian_Scene_TrainWar_To_Train\nwait 3");
  while (shows("确定")) play("press \"确定\"\nwait 1");  // the spoils
  askMilitiaman();
  play("expect text \"隔三差五\"");
  while (UI_NpcSay::NpcSay_on) readOn();
  play(kMarchOut);
  EXPECT_FALSE(siege().On);
  EXPECT_TRUE(siege().Paotai1_obj->On && siege().Paotai2_obj->On);
}

}  // namespace
