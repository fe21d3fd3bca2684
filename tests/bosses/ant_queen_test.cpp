// The ant queen, and the girl whom her ants raised.
#include <algorithm>

#include "bosses/nest/AntGeneral.h"
#include "bosses/nest/Npc_Boss_CarlaAntQueen.h"
#include "combat/aim/Find_TagObj.h"
#include "combat/shots/Bullet_Fly.h"
#include "core/Game_EventTimer.h"
#include "core/yard.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/arena.h"
#include "hud/UI_fire.h"
#include "support/testing.h"

namespace {

struct AntQueen : testing::Test, Arena {
  using Queen = Npc_Boss_CarlaAntQueen;

  // She faces the dummy, and waits with everything until a test asks for it.
  static Queen& meet(float distance) {
    auto& queen = spawn("Npc_Boss_CarlaAntQueen", {0, distance}, 180).get<Queen>();
    queen.sighting.clear();
    for (Skill* skill : {&queen.claws, &queen.volley, &queen.quake, &queen.slams, &queen.spray, &queen.leap})
      skill->seconds = 10'000;
    player().IsInLand = true;
    runFrames(2);
    return queen;
  }

  static void wound(Queen& queen, float left) { statsOf(queen).Hp = toInt(float(statsOf(queen).Hp_max) * left); }

  static void enrage(Queen& queen) {
    for (Queen::Call& call : queen.calls) call.made = true;
    wound(queen, 0.29f);
    runSeconds(1);
    ASSERT_TRUE(queen.State_on && !queen.State_Tail_on);
    queen.quake.timer = 0;
    UI_NpcSay::NpcSay_on = false;
  }

  static void ask(Skill& skill) { skill.timer = 1e6f; }

  std::vector<int> attacks(float seconds) {
    std::vector<int> found;
    for (const Blow& blow : watch(seconds)) found.push_back(blow.attack);
    return found;
  }
};

TEST_F(AntQueen, OneHeavyBlowBringsAllThreeGeneralsUnlessOneHasFallenBefore) {
  plain().setInt("Boss_ShadowBulletAnt_Kill", 1);
  auto& queen = meet(12);
  wound(queen, 0.35f);
  runFrames(2);
  EXPECT_FALSE(UI_NpcSay::NpcSay_on) << "nobody keeps the player from his guns";
  std::vector<std::string> there;
  for (const Object* root : rootObjects())
    if (const auto* general = root->find<AntGeneral>()) {
      there.push_back(general->Kill);
      EXPECT_TRUE(general->State_on);
      EXPECT_TRUE(statsOf(*general).IsKeepFight);
      EXPECT_LE(statsOf(*general).Hp, 290'000);
    }
  EXPECT_EQ(there, (std::vector<std::string>{"Boss_BurstBombAnt", "Boss_GiantBladeLeafCutterAnt"}));
  EXPECT_GE(queen.quake.timer, 300) << "and her quake is near";
}

TEST_F(AntQueen, HerTailBurstsInSlowedTimeFromTheTipToTheRoot) {
  auto& queen = meet(12);
  const Body& body = queen.object().get<Body>();
  EXPECT_EQ(body.kind, Body::Kind::Kinematic);
  wound(queen, 0.3f);
  timeScale(0.1f);
  runFrames(2);
  ASSERT_TRUE(queen.State_Tail_on);
  int frames = 0;
  const Ref<Object> root = queen.Tail_obj[1], tip = queen.Tail_obj.back();
  while (tip->isActive() && ++frames < 200) runFrames(1);
  EXPECT_TRUE(root->isActive());
  while (queen.State_Tail_on && ++frames < 200) runFrames(1);
  EXPECT_NEAR(frames, 6 * 12, 6);
  timeScale(1);
  runFrames(1);
  EXPECT_TRUE(queen.Tail_state_obj->isActive() && !root->isActive());
  EXPECT_EQ(body.kind, Body::Kind::Dynamic);

  const int health = statsOf(queen).Hp;
  runSeconds(4);
  EXPECT_LT(statsOf(queen).Hp, health) << "she bleeds now";
}

TEST_F(AntQueen, StaysAwayWithHerGeneralsWhenSheHasFallen) {
  openBag();
  auto& queen = meet(12);
  const Ref<Object> body = queen.object();
  statsOf(queen).Hp = 0;
  runFrames(2);
  EXPECT_FALSE(body) << "only her corpse is left";
  EXPECT_EQ(plain().getInt("FeederTask_00040_Save"), 1);
  for (const char* Kill : {"CarlaAntQueen", "BurstBombAnt", "ShadowBulletAnt", "GiantBladeLeafCutterAnt"})
    EXPECT_EQ(*Game_EventTimer::named(join("Boss_", Kill, "_Timer")), 10800) << Kill;
  EXPECT_EQ(secure().getInt("Gold"), 60000);

  const Ref<Object> next = spawn("Npc_Boss_CarlaAntQueen", {0, 20});
  runFrames(2);
  EXPECT_FALSE(next);
}

TEST(AntQueenInPlay, WhoFellsHerInOneBlowStillHearsHerOut) {
  play("protected Town_Save_Lado 1\nstart world\nwait 4\nkey Escape\nwait 1");
  Object& queen = spawn("Npc_Boss_CarlaAntQueen", Game::Player_Pos + Vec2{0, 12}, 180);
  queen.get<Boss>().sighting.clear();
  runFrames(2);
  queen.get<RoleAttributes>().Hp = 0;
  runFrames(2);
  ASSERT_TRUE(UI_NpcSay::NpcSay_on) << "with her cry of rage";
  EXPECT_NE(UI_NpcSay::NpcSay_Num, 100170);
  for (int line = 0; line < 5 && UI_NpcSay::NpcSay_Num != 100170; ++line) play("wait 0.5\nkey Space");
  EXPECT_EQ(UI_NpcSay::NpcSay_Num, 100170);
}

TEST_F(AntQueen, EachSlamWaitsForItsMark) {
  auto& queen = meet(5);
  ask(queen.slams);
  EXPECT_EQ(attacks(6), (std::vector<int>{20000, 30000, 40000}));
  EXPECT_FALSE(queen.slams.on);
}

TEST_F(AntQueen, ALongVolleyIsOneRowOfSixFromEachHandAndThreeRowsOfThreeInHerRage) {
  const auto thorns = [&](Queen& queen) {
    std::set<Ref<Object>> flying;
    UI_fire::m_FPS = 60;
    std::size_t most = 0;
    for (int attempt = 0; attempt < 12; ++attempt) {  // one in three is a long one
      flying.clear();
      queen.object().pose({0, 14}, 180);
      ask(queen.volley);
      for (int frame = 0; frame < 5 * 60; ++frame) {
        runFrames(1);
        for (Object* root : rootObjects())
          if (root->find<Bullet_Fly>() && root->tag() == Tag::NpcHit) flying.insert(root);
      }
      most = std::max(most, flying.size());
    }
    return most;
  };
  auto& queen = meet(12);
  EXPECT_EQ(thorns(queen), 12u);
  enrage(queen);
  EXPECT_EQ(thorns(queen), 18u);
}

TEST_F(AntQueen, HerQuakeReachesWhoeverIsNearAndFollowsACall) {
  auto& queen = meet(11);
  queen.quake.seconds = 50;
  wound(queen, 0.79f);
  runSeconds(2.8f);
  EXPECT_TRUE(queen.quake.on) << "however far off he is";
  EXPECT_EQ(player().Hp, kHealth);
  movePlayer(queen.object().place() + Vec2{0, -3.5f});
  runSeconds(2);
  EXPECT_LT(player().Hp, kHealth);
}

TEST_F(AntQueen, SheLeapsOnlyOverOpenGround) {
  auto& queen = meet(13);
  enrage(queen);
  Object& wall = spawn("{tag: Scene, layer: 6, body: {kind: static}, collider: {box: [8, 0.4]}}", {0, 5});
  ask(queen.leap);
  runFrames(3);
  EXPECT_FALSE(queen.leap.on);
  EXPECT_LT(queen.leap.timer, 0.1f) << "and she waits as long again";
  destroy(wall);
  runFrames(1);
  ask(queen.leap);
  runFrames(3);
  ASSERT_TRUE(queen.leap.on);
  const Vec2 spot = Game::Player_Pos;
  movePlayer({9, -3});
  runSeconds(3.1f);
  EXPECT_LT(distance(queen.object().place(), spot), 0.5f) << "she comes down where he stood";
  EXPECT_TRUE(runUntil([&] { return !queen.leap.on; }, 3));
}

TEST_F(AntQueen, HerPlatesHalveWhatComesFromAfarUntilSheStrikes) {
  auto& queen = meet(12);
  runSeconds(1);
  ASSERT_TRUE(queen.Defense_on);
  const auto loss = [&](const Object& part) {
    const int health = statsOf(queen).Hp;
    part.get<RoleAttributes>().HpDown(100'000, 0, false, false, Game::Player_obj, 0);
    return health - statsOf(queen).Hp;
  };
  const int full = loss(queen.object());
  EXPECT_NEAR(loss(*queen.left.shield), full / 2, full / 10);
  ask(queen.volley);
  runSeconds(0.2f);
  EXPECT_FALSE(queen.Defense_on || queen.left.shield->isActive());
  EXPECT_EQ(queen.right.an->state(), "Hand_ToHit3") << "whoever is far off sees that she strikes";
}

TEST_F(AntQueen, SheNeitherWalksIntoTheRockNorPressesATankThroughIt) {
  spawn("{tag: Scene, layer: 6, body: {kind: static}, collider: {box: [30, 1]}}", {0, -1.6f});
  auto& queen = meet(7);
  Game::Player_obj->get<Body>().kind = Body::Kind::Dynamic;
  runSeconds(30);
  EXPECT_GT(queen.object().place().y, 3);
  EXPECT_GT(Game::Player_obj->place().y, -1.1f);
}

// ---- the ant girl ----

using AntGirl = AntQueen;

TEST_F(AntGirl, FightsWithoutWillAndIsSpared) {
  auto& girl = add("Npc_AntGirl_1", {0, 25});
  EXPECT_TRUE(girl.Seeing) << "she comes at once";
  EXPECT_TRUE(statsOf(girl).IsNeutral);
  EXPECT_EQ(statsOf(girl).Name, "蚁女");
  const auto blows = watch(70);
  ASSERT_GT(blows.size(), 4u);
  for (std::size_t i = 1; i < blows.size(); ++i) {
    EXPECT_EQ(blows[i].attack, 1);
    EXPECT_GT(blows[i].time - blows[i - 1].time, 1.9f);
  }

  // Whom she turns to after a sigh is drawn from all whom she could fight.
  statsOf(girl).Hp = 0;
  runSeconds(20);
  EXPECT_EQ(girl.object().tag(), Tag::SceneEdge) << "she stays where she fell";
}

}  // namespace
