// The hunter's numbers, and how he walks.
#include "hero/on_foot.h"
#include "party/Game_Hunter.h"

namespace {

void refreshAll() {
  Game::Game_AllReTurn();
  runFrames(3);
}

}  // namespace

TEST(Hunter, AGreatRewardLiftsHimLevelByLevelAndKeepsHisSkills) {
  plain().setInt("Skill_HumanAtkValue_Lv", 1);
  plain().setInt("Skill_Points", 1);
  startOnFoot();
  hunter().stats().Hp = 1000;
  Player_1::Save_Exp(10'000);
  Player_1::Save_Exp(10'000);
  runFrames(5);
  EXPECT_EQ(secure().getInt("Hunter_Lv"), 4);
  EXPECT_EQ(secure().getInt("Hunter_exp"), 1250);
  EXPECT_EQ(plain().getInt("Skill_Points"), 10);
  EXPECT_EQ(Player_1::Human_Atk, 4 + 120 + 30 + 120);  // title, level, skill
  EXPECT_EQ(hunter().stats().Hp_max, 50 + 16 * 255 + 3000);
  EXPECT_NEAR(hunter().stats().Hp, 1000, 20);
}

TEST(Hunter, HisRecordGivesRankTitleAndBonus) {
  startInYard();
  const struct {
    int level, goodness, onFoot, inTank;
    const char *rank, *title;
    int attack;
  } cases[] = {
      {1, 0, 0, 0, "--", "迷惘的猎人", 0},
      {1, 10, 1900, 0, "传说战神", "善良的猎人", 0},
      {1, -10, 900, 0, "无人能及", "愚蠢的滥杀之徒", 0},
      {4, 64, 400, 0, "水平偏低", "正义的荒野骑士", 4},
      {7, 65, 1, 2000, "下等蝼蚁", "纯白之堡垒", 0},
      {10, -65, 1000, 0, "水平偏低", "末世的罪犯", 180},
      {10, 100, 1000, 1000, "水平偏低", "荣耀的骑士", 0},
  };
  for (const auto& each : cases) {
    secure().setInt("Hunter_Lv", each.level);
    secure().setInt("Hunter_GaE", each.goodness);
    secure().setInt("Hunter_KillNum", each.onFoot);
    secure().setInt("Kill_Num", each.inTank);
    refreshAll();
    EXPECT_EQ(Game_Hunter::Hunter_power_name, each.rank);
    EXPECT_EQ(Game_Hunter::Hunter_name, each.title);
    EXPECT_EQ(Player_1::Human_Atk, each.attack + each.level * 30 + 120) << each.title;
  }
}

TEST(Hunter, GoodDeedsAddToWhatIsStored) {
  secure().setInt("Hunter_GaE", 40);
  Game_Hunter::HunterGaE(70);
  startInYard();
  EXPECT_EQ(secure().getInt("Hunter_GaE"), 100);
}

TEST(Hunter, SkillPointsThatDoNotAddUpAreGivenBack) {
  startInYard();
  plain().setInt("Skill_TankCrit_Lv", 5);
  refreshAll();
  EXPECT_TRUE(shows("技能已重置"));
  EXPECT_EQ(Game_Hunter::Skill_TankCrit, 0);
  EXPECT_EQ(plain().getInt("Skill_Points"), 3);
}

TEST(Hunter, HeRecoversInGoodAirAndSickensInBadWithoutAMask) {
  startOnFoot();
  const auto changeIn = [](float seconds) {
    hunter().stats().Hp = 1000;
    runSeconds(seconds);
    return hunter().stats().Hp - 1000;
  };
  hunter().stats().Mp = 0;
  EXPECT_EQ(changeIn(10), 60);
  EXPECT_EQ(hunter().stats().Mp, 60);
  Game::AirPollution_on = true;
  EXPECT_EQ(changeIn(10), -30);
  secure().setInt("Items_DustMask", 5);
  EXPECT_EQ(changeIn(10), 0);
}

TEST(Hunter, HeWalksByKeysPadAndTap) {
  startOnFoot();
  const auto wayOf = [](const std::string& script) {
    hunter().object().pose({}, 0);
    play(script + "\nwait 0.1");
    return hunter().object().place();
  };
  EXPECT_LT(distance(wayOf("key W 2"), {0, 3}), 0.1f);
  EXPECT_LT(distance(wayOf("stick 90 1\nwait 2\nstick off"), {3, 0}), 0.2f);
  EXPECT_LT(distance(wayOf("stick 0 1\nkey J 2\nstick off"), {0, 1}), 0.1f);  // shooting
  EXPECT_LT(distance(wayOf("key L\nwait 2"), {0, 3.3f}), 0.2f);               // a dodge
  EXPECT_LT(wayOf("wait 2\ntap 440 360\nwait 4").x, -1);
  EXPECT_FALSE(hunter().isWalking());

  Game::KeyCode_8Dir = 1;
  EXPECT_LT(distance(wayOf("wait 0.1\nkey S 2"), {0, -1.5f}), 0.1f);
  EXPECT_LT(length(wayOf("key A 5")), 0.5f);  // in a circle
}
