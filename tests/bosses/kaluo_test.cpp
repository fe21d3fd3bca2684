// The duel on the beach.
#include <algorithm>

#include "bosses/story/StoryBoss.h"
#include "enemies/arena.h"
#include "party/Game_Team.h"

namespace {

constexpr const char* kQuest = "FeederTask_00004_Save";

struct KaluosDuel : testing::Test, Arena {
  KaluosDuel() { plain().setInt(kQuest, 1); }
};

TEST_F(KaluosDuel, HeFightsOnlyAManOnFootAndAloneAndKeepsHisWoundsMeanwhile) {
  Game::User_Num = kOwnTank;
  RoleAttributes& kaluo = statsOf(add("Npc_Kaluo", {0, 5}));
  const auto expectToWait = [&](int talk) {
    runSeconds(2);
    watch(0.1f);
    EXPECT_TRUE(watch(12).empty());
    EXPECT_TRUE(kaluo.IsNeutral && kaluo.IsInvincible && !kaluo.CanLock);
    EXPECT_EQ(kaluo.NpcSay_Num, talk);
  };
  expectToWait(100013);

  Game::User_Num = kHunter;
  const std::vector<Blow> blows = watch(40);
  for (const int attack : {80, 160}) EXPECT_GT(std::ranges::count(blows, attack, &Blow::attack), 0) << attack;
  EXPECT_FALSE(kaluo.IsInvincible);

  kaluo.Hp = 5000;
  Game_Team::Apc_ComeBack_Max = 1;
  expectToWait(100021);
  EXPECT_EQ(kaluo.Hp, 5000);
}

TEST_F(KaluosDuel, BeatenHeStaysUntilTheQuestMovesOn) {
  Game::User_Num = kHunter;
  const Ref<Enemy> kaluo = add("Npc_Kaluo", {0, 25});
  statsOf(*kaluo).Hp = 0;
  runSeconds(60);
  ASSERT_TRUE(kaluo);
  EXPECT_EQ(kaluo->object().tag(), Tag::SceneEdge);
  EXPECT_EQ(secure().getInt("Gold"), 0);
  plain().setInt(kQuest, 2);
  runFrames(2);
  EXPECT_FALSE(kaluo);
}

}  // namespace
