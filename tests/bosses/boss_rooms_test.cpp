// Whoever fights a boss in its own room leaves that room only when he wants to.
#include <algorithm>

#include "bosses/story/StoryBoss.h"
#include "core/PlayerInTown.h"
#include "dialogue/visiting.h"
#include "hero/on_foot.h"

namespace {

struct BossRoom {
  const char* unit;
  std::string area, from;
  Vec2 boss;
  bool onFoot = false;
};

const BossRoom kRooms[] = {
    {"Npc_Boss_StarAnt", "Lado_AntB2F", "Lado_AntB1F", {17, -5}},
    {"Npc_Boss_StoneRover", "Lado_ForestCave1F", "Lado_ForestPath", {17, 10}},
    {"Npc_Boss_Mouse", "NewGrey_Sewer2F", "NewGrey_Sewer1F", {6, 0}, true},
    {"Npc_Boss_Amoeba", "Garbage_MineB1F", "Garbage", {12, 9}},
    {"Npc_Boss_KingCobra_1", "BenoliResearch5F", "BenoliResearch4F", {0, 8}},
    {"Npc_Boss_KingCobra_1", "BenoliResearch5F", "BenoliResearch4F", {0, 8}, true},
    {"Npc_Boss_BurstBombAnt", "Carla_KingAntNestB4F1", "Carla", {-10, 6}},
    {"Npc_Boss_ShadowBulletAnt", "Carla_KingAntNestB4F2", "Carla_KingAntNestB4F1", {-10, -2}},
    {"Npc_Boss_GiantBladeLeafCutterAnt", "Carla_KingAntNestB4F3", "Carla_KingAntNestB4F2", {-10, -8}},
    {"Npc_Boss_CarlaAntQueen", "Carla_KingAntNestB4F7", "Carla_KingAntNestB4F6", {0, 11}},
    {"Npc_Boss_BurstDrill", "SunDesert1", "Sun", {15, -15}},
    {"Npc_Boss_GarbageLord", "RockCanyon_Landfill", "RockCanyon", {0, 8}},
    {"Npc_Boss_Apostle9_eyes", "Apostle9_inRoom5F", "Apostle9_inRoom4F", {0, -7}, true},
    {"Npc_Boss_DefenseDevicePaotai", "BartMilitaryBaseB3F", "BartMilitaryBase_Lift", {0, 8}},
    {"Npc_Boss_DefensiveArmor", "BartMilitaryBaseB8F", "BartMilitaryBaseB7F", {0, 0}},
    {"Npc_Boss_Cassia", "LodiaPredator_Top", "LodiaPredator_RotateLadder", {0, 8}},
    {"Npc_Boss_Nilotes", "UrPredator", "UR", {30, -28}},
};

void PrintTo(const BossRoom& room, std::ostream* out) { *out << room.unit; }

class BossRooms : public testing::TestWithParam<BossRoom> {};
INSTANTIATE_TEST_SUITE_P(, BossRooms, testing::ValuesIn(kRooms));

// Half-way between the boss and its nearest exit. Neither of them falls.
TEST_P(BossRooms, KeepWhoeverStandsAndShootsForTwoMinutes) {
  const BossRoom& room = GetParam();
  room.onFoot ? startOnFoot() : startInYard();
  plain().setInt("Chassis1_HpMax_Value", 900'000);
  Game::Game_AllReTurn();
  play(join("travel Scene_", room.area, " OutDian_Scene_", room.from, "_To_", room.area, "\nwait 1.2"));
  for (const auto& unit : present<RoleAttributes>([](const RoleAttributes& one) { return one.UserType == "Npc"; }))
    destroy(*unit);
  setQuest(32, 3);  // which opens the snake's pit
  setQuest(11, 1);  // the mouse is hunted
  runFrames(3);

  const auto gates = present<PlayerInTown>([](const PlayerInTown&) { return true; });
  const auto toBoss = [&](const Ref<Object>& gate) { return distance(gate->place(), room.boss); };
  const Vec2 exit = (*std::ranges::min_element(gates, {}, toBoss))->place();
  Game::Player_obj->place((exit + room.boss) / 2);

  const auto snakes = present<RoleAttributes>([](const RoleAttributes& one) { return one.Hp_max == 60000; });
  const Ref<Object> boss = snakes.empty() ? spawn(room.unit, room.boss) : *snakes.front();
  RoleAttributes& its = boss->get<RoleAttributes>();
  its.Reward_on = false;  // so that it is there at any stage of its quest
  if (auto* asleep = boss->find<StoryBoss>()) asleep->on = true;
  runFrames(1);
  boss->eachBelow<RoleAttributes>([](RoleAttributes& part) {
    if (part.object().name == "Arm") part.Hp = 0;  // without them the garbage lord crawls, and pushes
  });
  for (int beat = 0; beat < 240 && !Game::InTown; ++beat) {
    if (UI_NpcSay::NpcSay_on) play("key Space");
    play("key J");
    RoleAttributes& own = Game::Player_obj->get<RoleAttributes>();
    own.Hp = own.Hp_max;
    its.Hp = its.Hp_max;
    its.BeHit_On = true;
    runSeconds(0.5f);
    ASSERT_TRUE(boss) << "it does not stay";
  }
  EXPECT_FALSE(Game::InTown || Game::Dead);
}

}  // namespace
