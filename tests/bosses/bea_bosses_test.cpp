// The ancient bat, the eleventh apostle and the giant deer tank.
#include "areas/newcomer.h"
#include "bosses/story/StoryBoss.h"
#include "combat/shots/Bullet_Track.h"
#include "enemies/arena.h"
#include "engine/draw/draw.h"

namespace {

constexpr const char *kQuest = "FeederTask_00023_Save", *kPeak = "Scene_BeaForest_MountainRange3";
constexpr const char *kBat = "Npc_Boss_AncientBat", *kApostle = "Npc_Boss_Apostle11_obj";

Ref<Object> unitOf(const std::string& kind) {
  for (Object* unit : peekTagged(Tag::Npc))
    if (unit->name.starts_with(kind)) return unit;
  return nullptr;
}

void read(const std::string& answer = "") {
  play("wait 0.3");
  for (int line = 0; line < 30 && UI_NpcSay::NpcSay_on; ++line) {
    const bool asks = UI_NpcSay::NpcSay_Num == 100091 && UI_NpcSay::SayNum == 2;
    play(asks ? join("wait 0.5\npress \"", answer, "\"\nwait 0.2") : "wait 0.5\nkey Space\nwait 0.1");
  }
}

// From beside it, once the last fight has died down.
void speakTo(const Object& apostle) {
  play(join("at ", apostle.place().x, " ", apostle.place().y + 3.5f, "\nwait 1"));
  for (int second = 0; second < 90 && Game::IsFire; ++second) play("wait 1");
  play("wait 3");
  const Vec2 point = Camera::shown().front()->toScreen(apostle.place());
  play(join("tap ", int(point.x), " ", int(point.y), "\nwait 0.2"));
  ASSERT_TRUE(UI_NpcSay::NpcSay_on);
}

struct EleventhApostle : testing::TestWithParam<bool> {};

TEST_P(EleventhApostle, TakesTheBatAtNightTalksAndLeavesBeforeTheChampionsCome) {
  const bool defies = GetParam();
  plain().setInt("Game_DateTimer", 600);
  Newcomer().beginNewGame(1);
  play(R"(
    protected Town_Save_Lado 1
    protected TankWeaponList_Fupao0_Bullet 6000
    plain Task_Main_ID 9999
    plain Fupao1_Atk_Value 9000
    plain Fupao1_Range 20
    plain Chassis1_HpMax_Value 900000
    travel Scene_Aola OutDian_Scene_Aola_To_Out)");
  Game::Game_AllReTurn();
  play("wait 1");
  Newcomer::stats().Hp = Newcomer::stats().Hp_max;
  Newcomer::tank().Bullet_Weapon[1] = 6000;
  // It is at home every other night.
  for (int visit = 0; visit < 20 && !unitOf(kBat); ++visit)
    play(join("travel ", kPeak, " OutDian_Scene_BeaForest_MountainRange2_To_BeaForest_MountainRange3\n",
              "wait 1\nat -16 -20\nwait 3"));
  const Ref<Object> bat = unitOf(kBat);
  ASSERT_TRUE(bat);
  play(join("key K\nuntil plain ", kQuest, " == 2 within 120"));
  read();
  play("wait 5");
  EXPECT_FALSE(bat);
  EXPECT_EQ(plain().getInt("Kill_Boss_AncientBat"), 0);

  const Ref<Object> apostle = unitOf(kApostle);
  ASSERT_TRUE(apostle);
  speakTo(*apostle);
  EXPECT_EQ(UI_NpcSay::NpcSay_Num, 100090);
  read();
  speakTo(*apostle);
  read(defies ? "是的" : "不是");
  if (defies) {
    play(join("until plain ", kQuest, " == 6 within 180"));
    EXPECT_EQ(statsOf(apostle)->Hp, 216000);
    EXPECT_FALSE(Game::Player_obj->get<RoleAttributes>().Debuff_Confusion_timer > 0);
    read();
  }
  for (int round = 0; round < 20 && plain().getInt(kQuest) < 10; ++round) {
    play("wait 1");
    read();
  }
  EXPECT_FALSE(apostle);
  EXPECT_EQ(plain().getInt(kQuest), 10);
  EXPECT_EQ(plain().getInt("FeederTask_00024_Save"), defies ? 1 : 0);
}

INSTANTIATE_TEST_SUITE_P(Answers, EleventhApostle, testing::Bool());

struct BeaBosses : testing::Test, Arena {
  BeaBosses() {
    Game::TagScene_ID = kPeak;
    player().IsInLand = true;
  }

  static Ref<StoryBoss> woundedBat() {
    auto& bat = add<StoryBoss>(kBat, {0, 8});
    statsOf(bat).Hp = 19000;
    runSeconds(1.5f);
    return bat;
  }
};

TEST_F(BeaBosses, OnlyALoneBatOnItsPeakCallsTheApostle) {
  const Ref<StoryBoss> twin = add<StoryBoss>(kBat, {8, 0});
  const Ref<StoryBoss> bat = woundedBat();
  EXPECT_EQ(plain().getInt(kQuest), 0);

  Game::TagScene_ID = "Scene_Aola";
  statsOf(*twin).Hp = 0;
  runSeconds(1.5f);
  EXPECT_EQ(plain().getInt(kQuest), 0);
  EXPECT_FALSE(twin) << "it died in the air";

  Game::TagScene_ID = kPeak;
  statsOf(*bat).Hp = 0;  // even a killing blow
  runFrames(2);
  EXPECT_TRUE(unitOf(kApostle));
  EXPECT_FALSE(bat->Dead);
}

TEST_F(BeaBosses, ABatWhoseApostleVanishesCanBeKilledAgain) {
  const Ref<StoryBoss> bat = woundedBat();
  ASSERT_TRUE(statsOf(*bat).IsInvincible);
  destroy(unitOf(kApostle));
  runSeconds(1.5f);
  EXPECT_FALSE(statsOf(*bat).IsInvincible || statsOf(*bat).IsNeutral || statsOf(*bat).State_Inaction);
  statsOf(*bat).Hp = 0;
  runFrames(2);
  EXPECT_EQ(plain().getInt("Kill_Boss_AncientBat"), 1);
  EXPECT_EQ(secure().getInt("Kill_Boss_All"), 1);
}

TEST_F(BeaBosses, TheApostleAsksAgainAfterAnUnansweredQuestionAndNoHitRousesIt) {
  plain().setInt(kQuest, 4);
  auto& apostle = add<StoryBoss>(kApostle, {0, 8});
  statsOf(apostle).BeHit_On = true;
  runSeconds(20);
  EXPECT_EQ(statsOf(apostle).NpcSay_Num, 100091);
  EXPECT_FALSE(apostle.on);
  EXPECT_EQ(player().Hp, kHealth);
}

TEST_F(BeaBosses, TheApostleSpinsAtWhoeverStaysCloseAndBreakingOffStopsItsBlades) {
  plain().setInt(kQuest, 5);
  auto& apostle = add<StoryBoss>(kApostle, {0, 3});  // with its back to him
  for (int frame = 0; frame < 6 * 60; ++frame) {
    apostle.object().place({0, 3});
    runFrames(1);
  }
  EXPECT_EQ(statsOf(apostle).Def_value, 6000);
  EXPECT_LT(player().Hp, kHealth - 3000);

  statsOf(apostle).Hp = 0;
  runFrames(2);
  EXPECT_EQ(plain().getInt(kQuest), 6);
  EXPECT_EQ(statsOf(apostle).Hp, 216000);
  EXPECT_FALSE(apostle.object().at("Blades").isActive());
}

TEST_F(BeaBosses, TheDeerLobsItsVolleyOverCoverButNotIndoors) {
  spawn("{tag: Scene, collider: {box: [6, 1]}}", {0, 3});
  auto& deer = add<StoryBoss>("Npc_Boss_GiantDeerTank", {0, 16});
  // The harm that each shell of the next volley does in flight.
  const auto volley = [&] {
    std::vector<int> attacks;
    for (int frame = 0; frame < 15 * 60 && attacks.size() < 8; ++frame) {
      deer.object().pose({0, 16}, 180);
      runFrames(1);
      for (const Object* shot : rootObjects())
        if (shot->find<Bullet_Track>() && seen.insert(shot).second) attacks.push_back(shot->get<Hit_Obj>().Atk_Value);
    }
    return attacks;
  };
  EXPECT_EQ(volley(), std::vector(8, 0));

  Game::InSide_on = true;
  const std::vector<int> direct = volley();
  EXPECT_TRUE(direct == std::vector(8, 600) || direct == std::vector(8, 400));
}

}  // namespace
