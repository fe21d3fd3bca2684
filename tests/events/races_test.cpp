#include <algorithm>

#include "combat/aim/Find_TagObj.h"
#include "combat/hit/RoleAttributes.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "events/Map_Kharga_MechanicalTrack_RaceCar.h"
#include "events/Map_Kharga_RaceCar.h"
#include "events/racer.h"
#include "items/Game_TankWeapon.h"
#include "party/Game_Team.h"

namespace {

constexpr const char* kStreet = "Scene_Kharga_RaceCar";
constexpr const char* kGearTrack = "Scene_Kharga_MechanicalTrack_RaceCar";
Race& street() { return Map_Kharga_RaceCar::state; }
Race& gears() { return Map_Kharga_MechanicalTrack_RaceCar::state; }

// Quest 56, from the first word of the organiser above to the prize of the race below.
TEST(Races, WhoeverWinsTheStreetRaceIsLetInBelow) {
  secure().setInt("Gold", 100'500);
  startRacer(4.2f);
  {
    Racer below(gears(), kGearTrack);
    EXPECT_EQ(below.askAtDesk(), 100303);
  }
  {
    Racer player(street(), kStreet);
    player.askAtDesk();
    play("expect protected Gold == 500\nexpect plain Save_Kharga_RaceCar_value == 1");
    player.askAtDesk();
    ASSERT_TRUE(street().RaceCar_Ready);

    play("stick 90 1\nwait 5\nstick off");
    EXPECT_TRUE(Game::ActionStop && Game::User_OnlyOne);
    const Vec2 onGrid = Game::Player_Pos;
    ASSERT_TRUE(runUntil([] { return street().RaceCar_Start; }, 5.5f));
    EXPECT_LT(distance(onGrid, Game::Player_Pos), 0.01f) << "nobody jumps the start";

    player.drive();
    EXPECT_EQ(street().order()[0], street().playersSlot());
    player.awaitPrizes();
    play(R"(
      expect protected Gold == 1000500
      expect plain FeederTask_00056_Save == 1
      expect plain Save_Kharga_RaceCar_timer > 14000
      expect near 30 -9.6 0.5)");
    EXPECT_FALSE(Game::User_OnlyOne);
  }

  Racer player(gears(), kGearTrack);
  player.askAtDesk();
  player.askAtDesk();
  ASSERT_TRUE(gears().RaceCar_Ready);
  runSeconds(10.5f);
  player.drive();
  player.awaitPrizes();
  play("expect protected Gold == 3700500\nexpect plain Save_Kharga_MechanicalTrack_RaceCar_timer > 14000");
}

TEST(Races, TheFirstTankComesHomeInTime) {
  startRacer(1.2f);
  Racer player(street(), kStreet);
  street().RaceCar_Ready = true;
  runSeconds(10.2f);
  player.drive();
  EXPECT_GT(street().OverTime_List[street().playersSlot()], 400);
}

TEST(Races, OfTheRivalsOnlyThePodiumIsLeftAfterThePrizes) {
  startRacer(2);
  Racer player(street(), kStreet);
  street().RaceCar_Ready = true;
  runSeconds(10.2f);
  for (int slot = 1; slot < Race::kSlots; ++slot) street().dropOut(slot);
  player.awaitPrizes();
  for (const Ref<Object>& car : street().RaceCar_obj) EXPECT_TRUE(!car || car == Game::Player_obj);
}

TEST(Races, WhoeverLeavesHasLost) {
  struct {
    Race& race;
    const char* area;
    float seconds;
  } const cases[] = {{street(), kStreet, 5}, {street(), kStreet, 30}, {gears(), kGearTrack, 30}};
  startRacer(2);
  const int zoom = plain().getInt(MainCamera::stepKey());
  for (const auto& [race, area, seconds] : cases) {
    Racer player(race, area);
    race.RaceCar_Ready = true;
    runSeconds(seconds);
    const std::string prizes = race.id + "_RaceCar_ReWard";
    plain().setText(prizes, "-");
    play("travel Scene_TestYard OutDian_Test");
    EXPECT_FALSE(race.isOn() || Game::User_OnlyOne || Game::ActionStop);
    EXPECT_FALSE(Game::Player_obj->get<RoleAttributes>().IsInvincible);
    EXPECT_EQ(plain().getInt(MainCamera::stepKey()), zoom);
    EXPECT_EQ(plain().getText(prizes).size(), 4) << "others can be won next time";
    EXPECT_EQ(plain().getText("Email_Kharga_RaceCar_Message_0"), "你中途离开了比赛，被视为放弃");
  }
}

TEST(Races, WhoeverLosesHisMountIsLedOffTheTrack) {
  startRacer(2);
  Racer player(street(), kStreet);
  runFrames(3);  // so that the rivals vanish before the track does
  street().RaceCar_Ready = true;
  runSeconds(10.2f);
  street().RaceCar_obj[street().playersSlot()] = nullptr;
  play(R"(
    wait 0.1
    expect near 30 -12 0.5
    travel Scene_TestYard OutDian_Test
    expect no text "竞速大赛结束"
    expect plain Email_Kharga_RaceCar_Message_0 == "你的战车在途中损坏，已退出比赛")");
}

TEST(Races, AWreckedRivalDoesNotStopThePlayer) {
  startRacer(2);
  Racer player(street(), kStreet);
  street().RaceCar_Ready = true;
  runSeconds(10.2f);
  const int rival = street().playersSlot() % (Race::kSlots - 1) + 1;
  street().RaceCar_obj[rival]->get<RoleAttributes>().Hp = 0;
  runSeconds(0.5f);
  EXPECT_TRUE(street().End_List[rival]);
  EXPECT_FALSE(UI_NpcSay::NpcSay_on);
}

// ---- what has been won ----

// The player comes home on this place, and nobody after him.
void comeHome(Race& race, int place) {
  constexpr int kPlayer = 8;
  race.RaceCar_Start = true;
  race.RaceCar_obj[kPlayer] = Game::Player_obj;
  race.RaceCar_Check_MaxValue.fill(race.Check_max() * 3);
  race.on_timer = 100;
  for (int slot = 1; slot < place; ++slot) race.finish(slot);
  race.finish(kPlayer);
  for (int slot = place; slot < kPlayer; ++slot) race.dropOut(slot);
}

struct PrizeCase {
  const char* digits;
  int place;
  const char* won;
  bool isGearRace = false;
};
class RacePrizes : public testing::TestWithParam<PrizeCase> {};
TEST_P(RacePrizes, AreThoseOfThePlaceAndItsDigit) {
  const auto& [digits, place, won, isGearRace] = GetParam();
  Race& race = isGearRace ? gears() : street();
  plain().setText(race.id + "_RaceCar_ReWard", digits);
  startRacer(2);
  Racer player(race, isGearRace ? kGearTrack : kStreet);
  comeHome(race, place);
  player.awaitPrizes();
  play(won);
}
INSTANTIATE_TEST_SUITE_P(, RacePrizes,
                         testing::Values(PrizeCase{"1999", 2, "expect protected Gold == 600000"},
                                         PrizeCase{"1111", 3, "expect protected Gold == 300000"},
                                         PrizeCase{"1131", 2, "expect plain SlaveGirl_Have == 1"},
                                         PrizeCase{"1141", 2, "expect plain SlaveBoy_Have == 1"},
                                         PrizeCase{"1112", 3, "expect protected Items_SpecialSkill_16 == 1"},
                                         PrizeCase{"1111", 2, "expect protected Gold == 2000000", true},
                                         PrizeCase{"1113", 3, "expect protected Items_Goods == 60", true},
                                         PrizeCase{"1119", 3, "expect protected Items_chassisNeed == 100", true}));

TEST(Races, APartWaitsAtTheDeskUntilThereIsRoomForIt) {
  plain().setText("Kharga_RaceCar_ReWard", "1121");
  startRacer(2);
  while (Game_TankWeapon::GetTagWeapon("Cpu1", 0)) continue;
  Racer player(street(), kStreet);
  comeHome(street(), 2);
  player.awaitPrizes();
  play("expect plain Save_Kharga_ReWard_Id == \"Cpu10\"");

  EXPECT_EQ(player.askAtDesk(), 100210);
  play("expect plain Save_Kharga_ReWard_Id == \"Cpu10\"\nprotected TankWeaponList_Cpu7_Id \"\"");
  player.askAtDesk();
  play("expect plain Save_Kharga_ReWard_Id == \"\"\nexpect protected TankWeaponList_Cpu7_Id == \"Cpu10\"");
}

// ---- the rules ----

TEST(Races, TheBoardNamesWhoIsRankedAndWhyOthersAreNot) {
  startRacer(2);
  Race race{"Kharga", 0, 0.8f};
  race.ReTurn();
  race.checkpoints.resize(10);
  race.RaceCar_obj[5] = Game::Player_obj;
  race.RaceCar_Check_MaxValue = {0, 24, 23, 30, 30, 30, 30, 0, 0};
  race.Warning_List[3] = 3;
  race.dropOut(4);
  for (const int slot : {2, 5, 3, 1}) {
    race.on_timer += 65;
    race.finish(slot);
  }
  race.dropOut(4);
  race.End_List.fill(true);  // time is up for 6, 7 and 8
  race.CheckEnd();
  runFrames(2);

  EXPECT_EQ(race.ReWard_List, (Race::BySlot<int>{0, 5, 1}));
  for (const char* line : {"第5号选手", "[时间：02:10]", "[时间：04:20]", "[取消资格]", "[退出比赛]", "[赛果存疑]"})
    EXPECT_TRUE(shows(line)) << line;
  EXPECT_FALSE(shows("第6号选手"));
  play("expect plain Kharga_RaceCar_BestTimer == 130\nexpect plain Kharga_RaceCar_TopTimer_2 == 260");
}

// The player drives alone, from gate to gate.
class Course : public testing::Test {
 protected:
  void enter(Race& race, const char* area) {
    startRacer(2);
    Racer player(race, area);
    race.RaceCar_Start = true;
    race.RaceCar_obj[kPlayer] = Game::Player_obj;
  }
  static void pass(Race& race, std::initializer_list<int> numbers) {
    for (const int number : numbers) {
      const Vec2 gate = race.checkpoints[number - 1];
      play(join("at ", gate.x, ' ', gate.y, "\nwait 0.2\nat 0 0\nwait 0.2"));
    }
  }
  static constexpr int kPlayer = 4;
};

TEST_F(Course, OnTheStreetEachCheckpointCountsOnceALapInAnyOrder) {
  Race& race = street();
  enter(race, kStreet);
  const int last = race.Check_max();
  pass(race, {3, 2, 3, last});
  EXPECT_EQ(race.RaceCar_Check_MaxValue[kPlayer], 3);
  EXPECT_EQ(race.RaceCar_Check_NowRun[kPlayer], 1);
  pass(race, {3, last, last});
  EXPECT_EQ(race.RaceCar_Check_MaxValue[kPlayer], 6);
  EXPECT_GT(race.OverTime_List[kPlayer], 0) << "he is home, if not honestly";
}

TEST_F(Course, OnTheGearTrackTheyCountInTheirOrderAndHandOverTheirCharge) {
  Race& race = gears();
  enter(race, kGearTrack);
  runSeconds(3);
  pass(race, {2, 3});
  EXPECT_EQ(race.RaceCar_Check_MaxValue[kPlayer], 0);
  EXPECT_FALSE(Map_Kharga_MechanicalTrack_RaceCar::Hit_TrackLock_on);

  const auto& tank = Game::Player_obj->get<RoleAttributes>();
  const int shield = tank.Buff_AThood_Value;
  pass(race, {1});
  EXPECT_GE(tank.Buff_AThood_Value, shield + 600);
  for (int number = 2; number <= race.Check_max(); ++number) pass(race, {number});
  EXPECT_TRUE(Map_Kharga_MechanicalTrack_RaceCar::Hit_TrackLock_on);
  EXPECT_EQ(race.RaceCar_Check_NowRun[kPlayer], 2);
}

TEST(Races, TheRefereeSendsHomeWhoeverHitsAnotherThreeTimes) {
  startRacer(2);
  Racer player(street(), kStreet);
  street().RaceCar_Ready = true;
  runSeconds(10.2f);
  const int slot = street().playersSlot();
  Object& rival = *street().RaceCar_obj[slot % 8 + 1];
  for (int hit = 1; hit <= 4; ++hit) {
    rival.get<Find_TagObj>().Taunt_Tag_obj = Game::Player_obj;
    play("at -17 14\nwait 2.5");  // under a tower
    EXPECT_EQ(street().Warning_List[slot], std::min(hit, 3));
  }
  EXPECT_TRUE(player.isHome());
  play("expect protected Hunter_GaE == -3");
}

TEST(Races, AWreckedRivalSetsTheGearsRollingAgainstTheCourse) {
  startRacer(2);
  Racer player(gears(), kGearTrack);
  gears().RaceCar_Ready = true;
  runSeconds(10.2f);
  const int slot = gears().playersSlot();
  for (const int rival : {slot % 8 + 1, (slot + 1) % 8 + 1}) gears().RaceCar_obj[rival]->get<RoleAttributes>().Hp = 0;
  runSeconds(0.2f);
  player.readOn();
  EXPECT_EQ(Map_Kharga_MechanicalTrack_RaceCar::Hit_TrackLock_Hit_objMax, 3);
  EXPECT_EQ(Map_Kharga_MechanicalTrack_RaceCar::Hit_Chilun_Hit_objMax, 2);

  Ref<Object> wheel;
  ASSERT_TRUE(runUntil(
      [&] {
        for (const Collider* any : overlapCircle({}, 60))
          if (any->object().name == "Wheel") wheel = any->object();
        return bool(wheel);
      },
      6));
  const float start = wheel->place().x;
  runSeconds(5);
  EXPECT_GT(wheel->place().x, start + 5) << "the cars come from the east";
}

}  // namespace
