// Pirien's trade in mammoths, from the fall of a queen to what comes of remaking her.
#include "areas/sealed_base_visitor.h"
#include "bosses/late_hunter.h"
#include "bosses/story/StoryBoss.h"
#include "dialogue/visiting.h"

namespace {

using Base = SealedBaseVisitor;
enum Pirien { kAtTheBase = 88, kInTown = 90, kOnTheIce = 91, kBeaten = 92 };

class WeaponTrade : public testing::Test, public LateHunter {
 protected:
  static void go(const std::string& area, const std::string& from) {
    closeTips();
    play(join("travel Scene_", area, " OutDian_Scene_", from, "_To_", area, "\nwait 3.2"));
    closeTips();
  }

  // In a bed at Bart, night after night.
  static void sleepUntil(int stage) {
    go("BartIslands", "BartIceField1");
    for (int night = 0; night < 60 && quest(34) != stage; ++night) {
      closeTips();
      play(R"(at 0 -16
wait 3
at 0 -10
until text "旅馆" within 5
press "旅馆"
wait 0.3
tap 1126 311
wait 9
until area Scene_BartIslands within 9
wait 3)");
    }
    ASSERT_EQ(quest(34), stage);
  }

  static void acceptTheJob() {
    ASSERT_TRUE(stepUpTo(figure(kAtTheBase)));
    play("key E\nuntil text \"你是猎人吗\" within 2\nkey Space\nwait 0.5\npress \"是的\"");
    readOn("接受委托");
  }

  // He keeps his distance, and circles.
  static Vec2 roundQueen(const Object& queen) {
    const Vec2 away = Game::Player_Pos - queen.place(), outward = normalized(away);
    return length(away) < 7 ? outward : rotated(outward, 80) + outward * (10 - length(away)) * 0.5f;
  }

  // At first he drives at it, since no gun aims at what keeps the peace; then he circles as far off as the hall allows.
  static Vec2 roundArmour(const Object& armour) {
    const auto& its = armour.get<StoryBoss>();
    if (!its.on) return armour.place() - Game::Player_Pos;
    const Vec2 away = Game::Player_Pos - its.Start_v3, outward = normalized(away);
    return rotated(outward, 90) + outward * (13 - length(away)) * 0.5f;
  }

  void beat(const std::string& boss, Vec2 (*course)(const Object&)) {
    fight(boss, course);
    input::feed::stick({});
    play("wait 3");
    readOn();
  }

  static void bringBackThePower() {
    go("BartMilitaryBaseB2F", "BartMilitaryBase1F");
    play("key Tab\nwait 1");
    const Vec2 tank = Game::Player_tank_obj_Tag->place();
    Base::ride({-14, 0.6f}, "_HumanLift1", "-4F", "B4F");
    for (const char* unit : {"First", "Second"}) {
      for (const char* machine : {"Coil", unit == std::string("First") ? "Switchgear" : "Shutter", "Pipe"})
        Base::mend(join(unit, '/', machine).c_str());
      Base::switchOn(Base::part(join(unit, "/Panel").c_str()).place(), 3);
    }
    Base::ride({6, -13.8f}, "_Lift", "-2F", "B2F");
    Base::stand(tank - Vec2{0, 2.6f});
    play("stick 0 1\nwait 1.5\nstick off\nkey Tab\nuntil body Tank within 2");
  }
};

TEST_F(WeaponTrade, IsPlayedFromTheFallOfAQueenToTheBeastsThatComeOfIt) {
  inAnEarlierLife([this] {
    setOut();
    go("BartIceField1", "BartIslands");
    play("seed 2\nat -12 -16");
    beat("Boss_MammothQueen", roundQueen);
    EXPECT_EQ(quest(34), 1);
    sleepUntil(2);
    talkTo(kInTown);
    EXPECT_EQ(quest(34), 3);

    go("BartIceField1", "BartIslands");
    Base::leave({20, 33}, 0, "Scene_BartMilitaryBase1F");
    talkTo(kAtTheBase);
    talkTo(kAtTheBase);  // he counts down, and somebody knocks
    EXPECT_TRUE(runUntil([] { return quest(34) == 6; }, 20));
    readOn();
    acceptTheJob();
    EXPECT_EQ(quest(35), 2);

    bringBackThePower();
    EXPECT_EQ(quest(34), 9);
    go("BartMilitaryBaseB8F", "BartMilitaryBaseB7F");
    Base::switchOn(Base::part("Desk").place(), 4);
    play("at 0 -9\nwait 4");
    beat("Boss_DefensiveArmor", roundArmour);
    EXPECT_EQ(quest(34), 10);

    go("BartMilitaryBase1F", "BartMilitaryBaseB2F");
    const int gold = secure().getInt("Gold");
    talkTo(kAtTheBase);
    EXPECT_EQ(secure().getInt("Gold"), gold + 30'000);
    EXPECT_EQ(quest(35), 3);
    talkTo(kAtTheBase);
    EXPECT_EQ(secure().getInt("Gold"), gold + 30'000) << "paid twice";
  });
  play("start world\nwait 3");
  closeTips();
  sleepUntil(12);
  talkTo(kInTown);
  go("BartIceField1", "BartIslands");
  talkTo(kOnTheIce);
  talkTo(kOnTheIce);
  EXPECT_EQ(quest(34), 14);
  sleepUntil(16);
  go("BartIceField1", "BartIslands");
  talkTo(kBeaten);
  talkTo(kBeaten);
  EXPECT_EQ(quest(34), 18);
  EXPECT_FALSE(figure(kBeaten)) << "he has left";
  sleepUntil(9999);

  go("BartIceField1", "BartIslands");
  play("wait 2\nexpect units 改造的王后猛犸 == 1\nexpect units 变异猛犸 == 6\nexpect units 暴走帝王猛犸 == 0");
  play("at -14 20\nwait 2\nexpect units 暴走帝王猛犸 == 1");  // out of her sight
}

TEST_F(WeaponTrade, OffersNoJobThatCanNoLongerBePaid) {
  startInYard();
  setQuest(34, 10);
  setQuest(35, 1);
  go("BartMilitaryBase1F", "BartMilitaryBaseB2F");
  talkTo(kAtTheBase, "接受委托");
  EXPECT_EQ(quest(34), 11);
  ASSERT_TRUE(stepUpTo(figure(kAtTheBase)));
  play("key E\nuntil text \"有什么发现吗？\" within 2");
}

TEST_F(WeaponTrade, IsPaidForEvenWhenMidnightFallsIntoTheThanks) {
  startInYard();
  setQuest(34, 10);
  setQuest(35, 2);
  go("BartMilitaryBase1F", "BartMilitaryBaseB2F");
  const int gold = secure().getInt("Gold");
  ASSERT_TRUE(stepUpTo(figure(kAtTheBase)));
  play("key E\nuntil text \"你终于回来了啊\" within 2");
  for (int night = 0; night < 60; ++night) Game::Roll();
  readOn();
  EXPECT_EQ(secure().getInt("Gold"), gold + 30'000);
  for (int night = 0; night < 60; ++night) Game::Roll();
  EXPECT_GE(quest(34), 12) << "he never leaves";
}

}  // namespace
