// The chariot, the rage tank and the garbage lord.
#include <algorithm>

#include "core/Game_EventTimer.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/arena.h"
#include "hud/UI_fire.h"
#include "support/testing.h"

namespace {

struct RockBoss : testing::Test, Arena {
  RockBoss() {
    Game::Boss_toStartMax = 10000;
    movePlayer({1, 0});  // (0, 0) is no place to aim at
  }

  // When blows of each strength appear.
  std::map<int, std::vector<float>> timesIn(float seconds) {
    std::map<int, std::vector<float>> times;
    for (const Blow& blow : watch(seconds)) times[blow.attack].push_back(blow.time);
    return times;
  }
  static bool isShown(const Enemy& unit, const std::string& part) { return unit.object().at(part).isActive(); }
  static int hurtIn(float seconds) {
    const int health = player().Hp;
    runSeconds(seconds);
    return health - player().Hp;
  }
};

using Chariot = RockBoss;

TEST_F(Chariot, OpensUpOnlyAtCloseRangeWithGunMortarAndFourSalvos) {
  Enemy& chariot = add("{extends: Npc_Boss_gemasiTank, Npc_Boss_gemasiTank: {Speed_temp: 0}}", {1, 12});
  EXPECT_TRUE(chariot.Seeing);
  EXPECT_TRUE(timesIn(16).empty());

  movePlayer({1, 6});
  auto times = timesIn(9);
  EXPECT_NEAR(times[200].size(), 45, 1);
  EXPECT_EQ(times[2500].size(), 1);
  ASSERT_EQ(times[500].size(), 8);
  EXPECT_NEAR(times[500].back() - times[500].front(), 1.5f, 0.05f);
}

TEST_F(Chariot, DrivesFasterAsItRages) {
  Enemy& chariot = add("Npc_Boss_gemasiTank", {1, 15});
  statsOf(chariot).Hp = 5000;
  runSeconds(1.5f);
  EXPECT_FLOAT_EQ(chariot.Speed, 3);
}

TEST_F(Chariot, PaysAndStaysAwayForGoodWhateverItsRewardSwitchSays) {
  const std::string unpaid = "{extends: Npc_Boss_gemasiTank, RoleAttributes: {Reward_on: false}}";
  statsOf(add(unpaid, {1, 10})).Hp = 0;
  runSeconds(3);
  EXPECT_EQ(plain().getInt("Boss_gemasiTank_Timer"), 3600);
  EXPECT_EQ(plain().getInt("Boss_gemasiTank_Kill"), 1);
  EXPECT_GT(secure().getInt("Gold"), 0);

  const Ref<Object> again = spawn(unpaid, {1, 20});
  runFrames(2);
  EXPECT_FALSE(again);
}

TEST_F(Chariot, StaysAwayFromASaveThatOnlyListsItsKill) {
  plain().setInt("Kill_Boss_gemasiTank", 1);
  const Ref<Object> chariot = spawn("Npc_Boss_gemasiTank", {1, 20});
  runFrames(2);
  EXPECT_FALSE(chariot);
}

struct RageTank : RockBoss {
  Enemy& tank = add("{extends: Npc_Boss_RageTank, Npc_Boss_RageTank: {Speed_temp: 0}}", {1, 14});
};

TEST_F(RageTank, RunsThroughItsProgramAndMendsItselfOnTheSpot) {
  statsOf(tank).Hp = 10000;
  auto times = timesIn(16.2f);
  EXPECT_NEAR(times[120].size(), 160, 2);
  EXPECT_LT(times[120].back(), 8.05f);
  EXPECT_EQ(times[800].size(), 8);
  EXPECT_GT(length(tank.object().get<Body>().velocity), 5) << "the dash";

  EXPECT_EQ(timesIn(3)[400].size(), 33) << "one charge, and four rings of eight";
  const Vec2 anchor = tank.object().place();
  tank.object().get<Body>().addImpulse({5000, 0});
  movePlayer(anchor + Vec2{3.2f, 0});
  EXPECT_GT(hurtIn(7), 0);
  EXPECT_EQ(tank.object().place(), anchor);
  EXPECT_EQ(statsOf(tank).Hp, 10000);

  runSeconds(0.5f);
  EXPECT_NEAR(statsOf(tank).Hp, 10800, 41);
  EXPECT_FALSE(isShown(tank, "Ring") || tank.object().get<Body>().freezePosition);
}

TEST_F(RageTank, PlacesNoChargesBeyondItsSightAndLeavesNoFireOnItsWreck) {
  movePlayer({1, -20});
  EXPECT_FALSE(timesIn(19).contains(400));
  ASSERT_TRUE(isShown(tank, "Ring"));
  statsOf(tank).Hp = 0;
  runFrames(2);
  EXPECT_FALSE(isShown(tank, "Ring") || tank.object().get<Body>().freezePosition);
}

TEST_F(RageTank, PutsItsFireOutWhenItsPreyHasGone) {
  runSeconds(17.5f);
  ASSERT_TRUE(isShown(tank, "Ring"));
  movePlayer({1, -120});
  runSeconds(1.5f);
  EXPECT_FALSE(isShown(tank, "Ring") || tank.object().get<Body>().freezePosition);
}

struct GarbageLord : RockBoss {
  Enemy& lord = add("Npc_Boss_GarbageLord", {1, -25});

  void shootOff(const std::string& side) {
    lord.object().at(side + "/Arm").get<RoleAttributes>().Hp = 0;
    runFrames(2);
  }
  // Rubble hits as hard, but not where a hand is.
  int slamsIn(float seconds) {
    int slams = 0;
    for (int frame = 0; frame < int(seconds * 60); ++frame) {
      runFrames(1);
      for (const Ref<Object>& blow : findTagged(Tag::NpcHit))
        for (const char* fist : {"Left/Arm/Fist", "Right/Arm/Fist"})
          if (const Object* hand = lord.object().child(fist); hand && distance(hand->place(), blow->place()) < 0.01f)
            slams += blow->get<Hit_Obj>().Atk_Value == 800 && seen.insert(blow).second;
    }
    return slams;
  }
};

TEST_F(GarbageLord, SpraysBurnsAndPoundsInTurnWithTheArmsThatItHas) {
  EXPECT_EQ(UI_NpcSay::PasserbySay_List.back(), "清理！垃圾！");
  auto times = timesIn(3.9f);
  EXPECT_EQ(times[400].size(), 14);
  EXPECT_FALSE(isShown(lord, "Burners"));
  runSeconds(0.2f);
  EXPECT_TRUE(isShown(lord, "Burners"));
  runSeconds(4.8f);
  EXPECT_FALSE(isShown(lord, "Burners"));
  EXPECT_EQ(slamsIn(8.5f), 7 + 6);

  shootOff("Right");
  EXPECT_NEAR(timesIn(8)[400].size(), 7, 1);
  EXPECT_EQ(slamsIn(9), 6);
}

TEST_F(GarbageLord, IsShieldedAndRootedUntilBothArmsAreOff) {
  RoleAttributes& stats = statsOf(lord);
  shootOff("Left");
  stats.HpDown(5000, 0, false, false, nullptr, 0);
  runSeconds(2);
  EXPECT_TRUE(stats.Hp == stats.Hp_max && !stats.CanLock && lord.object().tag() == Tag::Scene);
  EXPECT_EQ(lord.object().place(), Vec2(1, -25));

  shootOff("Right");
  stats.HpDown(5000, 0, false, false, nullptr, 0);
  EXPECT_TRUE(stats.Hp < stats.Hp_max && stats.CanLock && lord.object().tag() == Tag::Npc);
  EXPECT_TRUE(timesIn(10).empty()) << "no more rubble";
  EXPECT_NEAR(range(lord), 12, 0.2f);
  EXPECT_GT(hurtIn(7), 0);

  UI_fire::UI_open = true;
  runFrames(1);
  EXPECT_FALSE(isShown(lord, "Burners") || isShown(lord, "Turret/Burner"));
  UI_fire::UI_open = false;
  runFrames(1);
  EXPECT_TRUE(isShown(lord, "Burners") && isShown(lord, "Turret/Burner"));
  stats.Hp = 0;
  runFrames(2);
  EXPECT_FALSE(isShown(lord, "Burners") || isShown(lord, "Turret/Burner"));
}

TEST_F(GarbageLord, DropsNoRubbleOnAFallenPlayer) {
  Game::Dead = true;
  EXPECT_TRUE(timesIn(10).empty());
}

TEST_F(GarbageLord, LeavesAtMost101PiecesOfRubble) {
  runSeconds(410);
  EXPECT_EQ(std::ranges::count_if(
                rootObjects(),
                [](const Object* piece) { return piece->name.starts_with("rubble_") && piece->name != "rubble_fall"; }),
            101);
}

TEST_F(GarbageLord, TakesItsArmsAlongWhileItsTimerRuns) {
  destroy(lord.object());
  Game_EventTimer::Boss_GarbageLord_Timer = 10;
  spawn("Npc_Boss_GarbageLord", {1, 10});
  runFrames(2);
  EXPECT_TRUE(findTagged(Tag::Npc).empty());
}

}  // namespace
