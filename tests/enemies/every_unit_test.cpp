// What must hold for the unit of any slot. A new one joins by its file.
#include <algorithm>

#include "bosses/story/StoryBoss.h"
#include "core/Game_EventTimer.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/Npc_all.h"
#include "enemies/arena.h"
#include "party/Game_Team.h"
#include "support/testing.h"

namespace {

std::vector<std::string> filledSlots() {
  std::vector<std::string> units;
  for (int slot = 0; slot < Npc_all::slotCount(); ++slot)
    if (const std::string& unit = Npc_all::nameOf(slot); hasTemplate(unit) && std::ranges::count(units, unit) == 0)
      units.push_back(unit);
  return units;
}

bool hasShots(const Node& fields) {
  const bool isAttack = fields.key == "shots" || fields.key == "Hit_obj";
  return (isAttack && !fields.text.empty()) || std::ranges::any_of(fields.items, hasShots);
}

struct EveryUnit : testing::TestWithParam<std::string>, Arena {
  static bool comesTrue(float seconds, auto holds) {
    for (int frame = 0; frame < int(seconds * 60) && !holds(); ++frame) runFrames(1);
    return holds();
  }

  static void expectToFight(const Ref<Enemy>& enemy) {
    statsOf(*enemy).BeHit_On = true;                     // a peaceful one needs a reason
    if (statsOf(*enemy).IsLoser) player().BodySize = 1;  // or it would be crushed before it strikes
    player().IsInLand = true;                            // and a beetle ground to land on
    if (GetParam() == "Npc_ArmoredSweeper") Game::Player_obj->get<Body>().kind = Body::Kind::Dynamic;  // to be thrown
    bool hunted = false;
    EXPECT_TRUE(comesTrue(60, [&] {
      UI_NpcSay::NpcSay_on = false;                                             // nobody is here to read its lines
      if (enemy && statsOf(*enemy).IsNeutral) statsOf(*enemy).BeHit_On = true;  // and a placid one many
      if (GetParam() == "Npc_Boss_DefenseDevicePaotai") enemy->object().get<StoryBoss>().on = true;  // by its base
      if (GetParam() == "Npc_MusicCar_1") movePlayer(enemy->object().toWorld({0, 2.5f}));  // it never comes so near
      hunted |= enemy && enemy->Seeing;
      return player().Hp < kHealth;
    })) << "it never hurts";
    EXPECT_TRUE(hunted);
  }
};

TEST_P(EveryUnit, RunsAndIfItIsAnEnemyFightsDiesAndPays) {
  spawn("{Npc_all: {}}");  // some call others
  if (GetParam() == "Npc_Boss_Nina") plain().setInt("Task_Main_ID", 28);
  if (GetParam() == "Npc_Boss_Apostle11_obj") plain().setInt("FeederTask_00023_Save", 5);
  if (GetParam() == "Npc_Boss_Mouse") plain().setInt("FeederTask_00011_Save", 1);
  if (GetParam() == "Npc_Boss_WaterGhost") plain().setInt("FeederTask_00043_Save", 9);
  if (GetParam() == "Npc_Boss_Apostle9") {  // it stands where it was last seen, and fights once its eyes are out
    plain().setFloat("Apostle9_V3_x", 0);
    plain().setFloat("Apostle9_V3_y", 12);
    Game_EventTimer::Boss_Apostle9_eyes_Timer = 3600;
  }
  if (GetParam() == "Npc_Boss_MarauderWarShip" || GetParam() == "Npc_Boss_MothershipWhale") {
    Game::TagScene_ID = "Scene_FogSea1";
    plain().setText(replaceAll(GetParam(), "Npc_Boss", "Show_TagSceneID"), "1");
  }
  if (GetParam() == "Npc_Kaluo") {
    plain().setInt("FeederTask_00004_Save", 1);
    Game::User_Num = kHunter;
  }
  if (GetParam().starts_with("Apc_Slave")) {  // nobody keeps one without a name
    Game_Team::GetTeamApc_View();
    plain().setText(GetParam().substr(4) + "_Name", "石头");
  }
  const Ref<Object> unit = spawn(GetParam(), {0, 7}, 180);
  const Ref<Enemy> fighter = unit->find<Enemy>();
  runFrames(2);
  ASSERT_TRUE(unit) << "it is gone at once";
  if (GetParam() == "Npc_Boss_ThunderstormMeteorologicalCloud") unit->place({0, 7});  // it puts itself anywhere
  if (!fighter) return runSeconds(10);                                                // an ally, a mine, the weather

  const bool needsItsLadder = GetParam() == "Npc_RotateLadderDefenseRobot";
  if (hasShots(Fields::dump(*fighter)) && !needsItsLadder) expectToFight(fighter);

  if (fighter && fighter->Kill.empty()) return;  // an escort that is worth nothing

  // Another one: the first may have blown itself up.
  destroy(unit);
  const Ref<Enemy> victim = add(GetParam(), {0, 7});
  const std::string kills = "Kill_" + victim->Kill;
  const int gold = victim->Gold, killsBefore = plain().getInt(kills), goldBefore = secure().getInt("Gold");
  EXPECT_TRUE(comesTrue(20, [&] {
    if (victim) statsOf(*victim).Hp = 0;
    return plain().getInt(kills) > killsBefore;
  })) << "its death is never counted";
  EXPECT_TRUE(!victim || victim->Dead);
  EXPECT_EQ(secure().getInt("Gold") > goldBefore, gold > 0);
  runSeconds(5);
}

INSTANTIATE_TEST_SUITE_P(Slots, EveryUnit, testing::ValuesIn(filledSlots()),
                         [](const auto& unit) { return unit.param; });

}  // namespace
