#include <algorithm>

#include "areas/newcomer.h"
#include "bosses/Boss.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/arena.h"
#include "party/party.h"

namespace {

struct NinasAmbush : testing::Test, Arena {
  NinasAmbush() { plain().setInt("Task_Main_ID", 28); }
};

TEST_F(NinasAmbush, HappensOnlyAtItsPointOfTheStory) {
  for (const auto& [key, value] :
       {std::pair{"Task_Main_ID", 27}, {"Task_Main_ID", 30}, {"Boss_Nina_Kill", 1}, {"Apc_Nina_on", 1}}) {
    const Ref<Boss> nina = add<Boss>("Npc_Boss_Nina", {0, 30});
    ASSERT_TRUE(nina);
    const int before = plain().getInt(key);
    plain().setInt(key, value);
    runFrames(2);
    EXPECT_FALSE(nina) << key;
    plain().setInt(key, before);
  }
}

TEST_F(NinasAmbush, SheHoldsHerCourseForASecondInANewBand) {
  auto& nina = add<Boss>("Npc_Boss_Nina", {0, 10});
  const auto courseAfter = [&](float seconds, float distance) {
    for (int frame = 0; frame < int(seconds * 60); ++frame) {
      nina.object().place({0, distance});
      runFrames(1);
    }
    return std::abs(angleBetween(180, nina.Rot_z));
  };
  EXPECT_NEAR(courseAfter(3, 10), 0, 2);
  EXPECT_NEAR(courseAfter(0.8f, 6), 0, 2);
  EXPECT_NEAR(courseAfter(0.7f, 6), 120, 2);
  EXPECT_NEAR(courseAfter(0.8f, 4), 120, 2);
  EXPECT_NEAR(courseAfter(0.7f, 4), 180, 2);
}

TEST_F(NinasAmbush, EveryHitBringsHerMissilesASecondCloser) {
  auto& nina = add<Boss>("Npc_Boss_Nina", {0, 10});
  for (int hit = 0; hit < 10; ++hit) {
    statsOf(nina).BeHit_On = true;
    runFrames(1);
  }
  EXPECT_EQ(std::ranges::count(watch(7), 400, &Blow::attack), 0);
  EXPECT_EQ(std::ranges::count(watch(2), 400, &Blow::attack), 6);
}

void readToTheEnd() {
  for (int line = 0; line < 60 && UI_NpcSay::NpcSay_on; ++line) play("wait 0.5\nkey Space");
}

// He keeps driving across her line of fire, closes in when she is far or behind something, and fires whatever is loaded
// as soon as nothing stands between them.
void fightUntilOneFalls(Newcomer& player, const Ref<Object>& nina) {
  for (; nina && !Game::Dead && player.seconds < 180; player.wait(0.1f)) {
    const Vec2 toHer = nina->place() - Game::Player_Pos;
    const bool seesHer = !castRay(Game::Player_Pos, nina->place(), wallsFor(*Game::Player_obj));
    input::feed::stick(rotated(normalized(toHer), !seesHer || length(toHer) > 7 ? 30 : 90));
    for (const auto& [slot, key] : {std::pair{0, "key J"}, {1, "key K"}, {2, "key L"}})
      if (seesHer && player.tank().Fire_Weapon_can[slot] && !player.tank().Fire_Weapon_on[slot]) play(key);
  }
}

TEST(Nina, AWellReformedFirstTankBeatsHerOutsideAolaAndTheStoryGoesOn) {
  Newcomer player;
  player.beginNewGame(1);
  play(R"(
    protected Town_Save_Lado 1
    plain Task_Main_ID 28
    protected TankWeaponList_Chassis0_UseExp_Lv 15)");
  for (const char* part : {"Chassis", "Power", "Zhupao", "Fupao", "Se"})
    secure().setInt(join("TankWeaponList_", part, "0_Lv"), 10);
  play("travel Scene_Aola OutDian_Scene_Aola_To_Out");
  Game::Game_AllReTurn();
  player.wait(1);
  player.stats().Hp = player.stats().Hp_max;
  player.stats().Sp = player.stats().Sp_max;
  std::ranges::copy(std::array{40, 3000, 8}, std::begin(player.tank().Bullet_Weapon));

  play("at 50 -48\nuntil plain Task_Main_ID == 29 within 5");
  EXPECT_EQ(UI_NpcSay::NpcSay_Num, 20023);
  const Ref<Object> nina = MainCamera::IsBossOn_obj;
  readToTheEnd();
  fightUntilOneFalls(player, nina);

  play("wait 0.2\nexpect plain Boss_Nina_Kill == 1\nexpect plain Task_Main_ID == 30");
  EXPECT_EQ(UI_NpcSay::NpcSay_Num, 20024);
}

TEST(Nina, AngrySheLeavesThePartyComesOnlyOnceAndEndsTheDuel) {
  startWithTeam({"Nina"});
  plain().setInt("FeederTask_00004_Save", 2);
  const Ref<Object> nina = spawn("Npc_Nina_Fight", {0, 6}), twin = spawn("Npc_Nina_Fight", {6, 0});
  play("until plain FeederTask_00004_Save == 3 within 3");
  EXPECT_EQ(UI_NpcSay::PasserbySay_List.at(1), "卡洛！" + Game::Player_Name + "！ 你们给我站住！！不可以在这里打架！");
  EXPECT_FALSE(Game_Team::isHired("Nina"));
  EXPECT_FALSE(twin);
  readToTheEnd();

  plain().setInt("Apc_Nina_on", 1);
  runSeconds(1);
  EXPECT_FALSE(nina);
}

}  // namespace
