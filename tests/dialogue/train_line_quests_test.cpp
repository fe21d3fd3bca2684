// Kaluo's challenge with what follows from it, and Melissa's errand, played from the first word to the last.
#include "combat/hit/RoleAttributes.h"
#include "dialogue/visiting.h"
#include "hero/on_foot.h"

namespace {

constexpr int kKaluoInTheRing = 36, kKaluoBeaten = 37, kMelissa = 76, kKalan = 78;

// A hunter of level 10 after the main story, with the rocket launcher that he began with and a bag of medicine.
class TrainLineQuests : public testing::Test {
 protected:
  void SetUp() override {
    startOnFoot();
    plain().setInt(FeederTask_all::MainKey, 9999);
    secure().setInt("Hunter_Lv", 10);
    secure().setInt("Items_Human_Hp3", 30);
    plain().setText("QuickKey_1_Human", "Items_Human_Hp3");
    arm(Player_1::kRocketLauncher);
    hunter().stats().Hp = hunter().Human_HpMax;
  }

  static void go(const std::string& area, const std::string& from) {
    closeTips();
    play(join("travel Scene_", area, " OutDian_Scene_", from, "_To_", area, "\nwait 1.2"));
  }

  static Ref<Object> unit(const std::string& name) {
    const auto found = present<RoleAttributes>([&](const RoleAttributes& one) { return one.object().name == name; });
    return found.empty() ? nullptr : found.front();
  }

  // He steps aside, turns on it and fires, over and over.
  static void fight(const Ref<Object>& foe) {
    ASSERT_TRUE(foe);
    for (int beat = 0; beat < 1200 && !Game::Dead && foe->get<RoleAttributes>().Hp > 0; ++beat) {
      if (UI_NpcSay::NpcSay_on) readOn();
      if (hunter().stats().Hp < hunter().Human_HpMax / 2) play("key 1");
      const int bearing = -toInt(heading(Game::Player_Pos, foe->place(), 0));
      play(join("stick ", bearing + (beat / 6 % 2 ? 90 : -90), " 1\nwait 0.4"));
      play(join("stick ", bearing, " 1\nwait 0.15\nstick off\nkey K\nwait 0.1"));
    }
    ASSERT_LT(foe->get<RoleAttributes>().Hp, 1);
  }
};

TEST_F(TrainLineQuests, KaluoLosesHisDuelNinaBreaksItUpAndKalanJoins) {
  plain().setInt("Boss_Amoeba_Kill", 1);
  go("NewGrey_CityB3F", "NewGrey_Lift");
  runSeconds(2);
  readOn();
  talkTo(kKaluoInTheRing);
  ASSERT_EQ(quest(4), 1);

  go("Fog", "NewGrey_Top");
  play("at 0 -22\nuntil text \"你还真敢来\" within 5");
  readOn();
  ASSERT_NO_FATAL_FAILURE(fight(unit("Npc_Kaluo")));
  overhear();
  ASSERT_EQ(quest(4), 2);
  play("until plain FeederTask_00004_Save == 3 within 6");
  readOn();
  EXPECT_FALSE(unit("Npc_Kaluo"));

  go("NewGrey_CityB3F", "NewGrey_Lift");
  EXPECT_FALSE(figure(kKaluoInTheRing));
  for (const int next : {4, 9999}) {
    talkTo(kKaluoBeaten);
    ASSERT_EQ(quest(4), next);
  }

  go("NewGrey_inRoom", "NewGrey_CityB1F");
  for (int talk = 0; talk < 3; ++talk) talkTo(kKalan);
  EXPECT_EQ(quest(60), 2);
  EXPECT_EQ(plain().getInt("Apc_Kalan_on"), 1);
}

TEST_F(TrainLineQuests, MelissasCopyWakesTheSnakeAndSheGetsOutAlive) {
  go("BenoliResearch1F", "Benoli");
  const auto purifier = present<Apc_NpcSay>([](const Apc_NpcSay& one) { return one.thisSay_Num == 100110; });
  ASSERT_TRUE(stepUpTo(purifier.at(0), 1.8f));
  play("key E\nwait 0.2");
  readOn("是的");

  go("BenoliResearch5F", "BenoliResearch4F");
  for (const int next : {1, 2, 3}) {
    talkTo(kMelissa);
    ASSERT_EQ(quest(32), next);
  }
  const int gold = secure().getInt("Gold");
  runSeconds(6);
  ASSERT_NO_FATAL_FAILURE(fight(unit("Npc_Boss_KingCobra_1")));
  play("until plain FeederTask_00032_Save == 4 within 20");
  overhear();  // the snake has fallen
  play("until text \"到底是什么生物\" within 5");
  readOn();
  EXPECT_FALSE(unit("Apc_Melissa_1") || unit("Apc_Melica_1") || figure(kMelissa));
  EXPECT_GE(secure().getInt("Gold"), gold + 5000);
}

}  // namespace
