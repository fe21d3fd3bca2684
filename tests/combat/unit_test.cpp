#include <algorithm>

#include "combat/aim/Find_TagObj.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/range.h"
#include "party/Game_Hunter.h"
#include "party/Game_Team.h"
#include "support/testing.h"

namespace {

struct Unit : testing::Test, Range {
  static Find_TagObj& hunts(RoleAttributes& hunter, const std::string& side) {
    auto& finder = hunter.object().add<Find_TagObj>();
    finder.Input(side, 40);
    runFrames(1);
    return finder;
  }
};

TEST_F(Unit, InputRefillsOnlyTheDeadAndChoosesTheLayer) {
  RoleAttributes& stats = unit("Npc", {}, {.health = 100, .size = 1});
  EXPECT_EQ(stats.object().layer(), Layer::SmallUnit);
  EXPECT_EQ(stats.object().get<Body>().drag, 3);

  stats.Hp = 40;
  stats.IsInHumanAndWater = true;
  stats.Input("Npc", "", "", 500, false, false, true, false, 2, 0, 0, 0, 0);
  EXPECT_EQ(stats.Hp, 40);
  EXPECT_EQ(stats.object().layer(), Layer::HumanAndWater);

  stats.Hp = 0;
  stats.Input("Npc", "", "", 500, false, false, true, true, 2, 0, 0, 0, 0);
  EXPECT_EQ(stats.Hp, 500);
  EXPECT_EQ(stats.object().layer(), Layer::Sky);
  stats.IsInSky = false;
  runFrames(1);
  EXPECT_EQ(stats.object().layer(), Layer::LargeUnit);
}

TEST_F(Unit, ATagOfItsOwnChoosingStays) {
  RoleAttributes &buried = unit("Npc"), &wreck = unit("Npc", {3, 0}), &revived = unit("Npc", {6, 0});
  buried.object().tag(Tag::Scene);
  wreck.object().tag(Tag::Scene);
  wreck.Hp = revived.Hp = 0;
  runSeconds(2.1f);
  EXPECT_EQ(buried.object().tag(), Tag::Scene);
  EXPECT_EQ(wreck.object().tag(), Tag::Scene);
  EXPECT_EQ(revived.object().tag(), Tag::SceneEdge);

  buried.object().tag(Tag::Npc);
  buried.Hp = 0;
  revived.Hp = 1;
  runSeconds(1.1f);
  EXPECT_EQ(buried.object().tag(), Tag::SceneEdge);
  EXPECT_EQ(revived.object().tag(), Tag::Npc);
}

TEST_F(Unit, TheDeadBecomeScenery) {
  RoleAttributes &ant = unit("Npc"), &tank = unit("Npc", {3, 0}, {.size = 3, .machine = true});
  EXPECT_TRUE(ant.Tip_Type_obj);
  ant.Hp = tank.Hp = 0;
  runSeconds(1.1f);
  EXPECT_EQ(ant.object().tag(), "Scene_bian");
  EXPECT_EQ(tank.object().tag(), "Scene");
  EXPECT_FALSE(ant.Tip_Type_obj || ant.Dead_Fire_obj);
  EXPECT_EQ(tank.Dead_Fire_obj->name, "Dead_Fire_obj2");
}

TEST_F(Unit, WalkersKeepOutOfTheWater) {
  spawn("{tag: Land, collider: {box: [10, 10], trigger: true}}", {-5, 0});
  spawn("{tag: Water, collider: {box: [10, 10], trigger: true}}", {5, 0});
  RoleAttributes& walker = unit("Npc", {-3, 1});
  const Ref<Object> castaway = unit("Npc", {5, 3}).object();
  runSeconds(1.1f);
  EXPECT_FALSE(castaway);

  // What it carries may reach over the water.
  instantiateIn(load("Bullet_MissileDetector"), walker.object());
  runFrames(2);
  EXPECT_FALSE(walker.IsInWater);

  walker.object().place({4, 1});
  runFrames(2);
  EXPECT_EQ(walker.object().place(), (Vec2{-3, 1}));
}

TEST_F(Unit, MachinesCrushTheWeakAndFireSpreadsAmongFriends) {
  RoleAttributes& tank = unit("Player", {}, {.machine = true});
  RoleAttributes& ant = unit("Npc", {0.9f, 0}, {.size = 1});
  ant.IsLoser = true;
  runSeconds(1.5f);
  EXPECT_GT(ant.Hp, 0);
  runSeconds(0.6f);
  EXPECT_EQ(ant.Hp, 0);

  RoleAttributes &torch = unit("Npc", {10, 0}), &neighbour = unit("Npc", {13, 0});
  torch.Debuff_Fire(40, 5, false, true, "torch");
  neighbour.object().place({10.9f, 0});
  tank.object().place({9.1f, 0});
  runFrames(2);
  EXPECT_EQ(neighbour.Debuff_Fire_value, 40);
  EXPECT_FALSE(tank.Debuff_Fire_on);
}

TEST_F(Unit, SomeEnemiesRageAtNightOnceTheHunterIsSeasoned) {
  std::vector<RoleAttributes*> pack;
  for (int i = 0; i < 60; ++i) pack.push_back(&unit("Npc", {float(2 * i), 0}));
  const auto raging = [&] {
    return std::ranges::count_if(pack, [](auto* beast) { return beast->MoveSpeed_rate > 1; });
  };
  Game::InNight_on = true;
  runFrames(5);
  EXPECT_EQ(raging(), 0);
  Game_Hunter::Hunter_lv = 10;
  runFrames(5);
  EXPECT_NEAR(raging(), 20, 10);
}

TEST_F(Unit, AFallFromAboveEndsInACrash) {
  RoleAttributes& tank = unit("Player", {}, {.machine = true});
  tank.AirFall_SceneID = Game::TagScene_ID = "Scene_Below";
  UI_fire::ToNextScene_heidi_on = false;
  runSeconds(0.2f);
  EXPECT_TRUE(tank.State_Inaction);
  EXPECT_GT(tank.object().scale().x, 2);
  runSeconds(2);
  EXPECT_EQ(tank.Hp, 0);
  EXPECT_EQ(tank.object().scale().x, 1);
}

TEST_F(Unit, TheUseTargetIsClaimedPressedAndReleased) {
  RoleAttributes &hero = unit("Player"), &lever = unit("Scene", {0.99f, 0});
  lever.IsUseTip_On = true;
  runFrames(2);
  EXPECT_FALSE(Game::IsUse_obj) << "on foot he must face it";
  Game::Player_HitInfo_Obj = lever.object();
  runFrames(2);
  EXPECT_EQ(Game::IsUse_obj, lever.object());
  EXPECT_TRUE(lever.Tip_Use_obj->isActive());

  Game::IsUse_IsByUse = true;
  runFrames(1);
  EXPECT_TRUE(lever.IsUseTip_Back);
  EXPECT_FALSE(Game::IsUse_IsByUse);
  EXPECT_NEAR(hero.object().angle(), kEast, 1);

  runFrames(2);
  ASSERT_EQ(Game::IsUse_obj, lever.object());
  lever.object().activate(false);
  EXPECT_FALSE(Game::IsUse_obj);
}

TEST_F(Unit, APressTogglesTheLockOnTheWhole) {
  RoleAttributes &boss = unit("Npc"), &claw = unit("Npc", {3, 0});
  claw.TagObj = boss.object();
  claw.pressed();
  EXPECT_EQ(Game::TagLock_NpcObj, boss.object());
  boss.pressed();
  EXPECT_FALSE(Game::TagLock_NpcObj);

  boss.IsHide = Game::IsFire = true;
  boss.NpcSay_List = {"……"};
  boss.pressed();
  EXPECT_FALSE(Game::TagLock_NpcObj);
  EXPECT_EQ(texts("战斗中，不要分心"), 1);
}

TEST_F(Unit, TheFinderAgreesWithLookingAtEverybody) {
  Dice dice;
  const auto anywhere = [&] { return Vec2{float(dice.whole(-12, 12)), float(dice.whole(-12, 12))} * 2; };
  for (int i = 0; i < 80; ++i) {
    Object& enemy = spawn("{tag: Npc, RoleAttributes: {Hp: 1, Hp_max: 1}}", anywhere());
    enemy.get<RoleAttributes>().IsNeutral = i % 5 == 0;
    Game::Npc_all.push_back(enemy);
  }
  for (int i = 0; i < 200; ++i) {
    const Vec2 place = anywhere() * 1.5f;
    Ref<Object> nearest;
    for (const Ref<Object>& enemy : Game::Npc_all) {
      if (enemy->get<RoleAttributes>().IsNeutral) continue;
      if (!nearest || distance(enemy->place(), place) < distance(nearest->place(), place)) nearest = enemy;
    }
    const auto& finder = spawn("{Find_TagObj: {Tag_tagName: Npc}}", place).get<Find_TagObj>();
    runFrames(1);
    ASSERT_EQ(finder.Tag_obj, nearest);
  }
}

TEST_F(Unit, EnemiesOverlookTheHiddenAndNeutralAndAnswerATaunt) {
  RoleAttributes &player = unit("Player", {3, 0}), &companion = unit("Apc", {-8, 0}), &enemy = unit("Npc");
  player.IsHide = true;
  Find_TagObj& finder = hunts(enemy, Side::Apc);
  EXPECT_EQ(finder.Tag_obj, companion.object());
  EXPECT_EQ(hunts(unit("Npc", {0, 4}, {.boss = true}), Side::Apc).Tag_obj, player.object());

  player.IsHide = false;
  player.IsNeutral = true;
  runSeconds(1.1f);
  EXPECT_EQ(finder.Tag_obj, companion.object());
  finder.IsCancelNeutral = true;
  runSeconds(1.1f);
  EXPECT_EQ(finder.Tag_obj, player.object());
  EXPECT_TRUE(finder.IsCancelNeutral_tip && !player.IsNeutral);

  shell(Side::Apc, {-2, 0}, kEast, companion.object());
  runSeconds(5);
  EXPECT_EQ(finder.Tag_obj, companion.object());
  runSeconds(12);
  EXPECT_EQ(finder.Tag_obj, player.object());

  Game::InTown = true;
  runFrames(1);
  EXPECT_FALSE(finder.Tag_obj);
}

TEST_F(Unit, TheLockWalksThroughTheEnemiesInRangeAndLeadsTheCompanions) {
  RoleAttributes &far = unit("Npc", {8, 0}), &near = unit("Npc", {2, 0});
  unit("Npc", {50, 0});
  RoleAttributes& last = unit("Npc", {0, 9});
  unit("Npc", {0, 4}).CanLock = false;
  hunts(unit("Player"), Side::Npc).See_Num = 10;
  Find_TagObj& companion = hunts(unit("Apc", {-2, 0}), Side::Npc);
  const auto goesOnTo = [&](const RoleAttributes& expected) {
    Game::TagLock_Tab = true;
    runSeconds(1);
    EXPECT_EQ(Game::TagLock_NpcObj, expected.object());
    EXPECT_EQ(companion.Tag_obj, expected.object());
  };
  for (const RoleAttributes* expected : {&near, &last, &far, &near}) goesOnTo(*expected);
  Game::TagLock_NpcObj = last.object();
  goesOnTo(far);
}

TEST_F(Unit, FlyersOutOfReachComeAfterWhoeverIsInSight) {
  RoleAttributes &flyer = unit("Npc", {1, 0}), &near = unit("Npc", {0, 8}), &gunner = unit("Apc"), &flak = unit("Apc");
  flyer.IsInSky = true;
  flak.CanToSky = 1;
  Find_TagObj &low = hunts(gunner, Side::Npc), &high = hunts(flak, Side::Npc);
  low.See_Num = 16;
  Game::Player_obj = gunner.object();
  EXPECT_EQ(low.Tag_obj, near.object());
  EXPECT_EQ(high.Tag_obj, flyer.object());
  near.object().place({0, 17});
  runSeconds(1.1f);
  EXPECT_EQ(low.Tag_obj, flyer.object()) << "or nobody would notice the fight";
  Game::Player_obj = nullptr;
  runSeconds(1.1f);
  EXPECT_EQ(low.Tag_obj, near.object()) << "who would else stay below the flyer";
  Game::TagLock_NpcObj = low.Taunt_Tag_obj = low.Team_Tag_obj = flyer.object();
  runSeconds(1.1f);
  EXPECT_EQ(low.Tag_obj, near.object()) << "neither a lock nor an order nor a cry for help lets him reach it";
  EXPECT_TRUE(gunner.object().child("Team_TagTip")) << "but he has heard the order";
  flyer.Hp = 0;
  runFrames(2);
  EXPECT_FALSE(low.Team_Tag_obj) << "others have shot it down";
  Game::TagLock_NpcObj = unit("Npc", {0, 30}).object();
  runSeconds(1.1f);
  EXPECT_EQ(low.Tag_obj, near.object()) << "nor does he mind a lock on somebody out of his sight";
}

TEST_F(Unit, AQuakeThrowsItUpAndItLandsAsItWas) {
  Object& body =
      spawn("{tag: Npc, scale: [1.3, -0.7], body: {mass: 20}, collider: {circle: 0.5}, sprite: {art: disc}}");
  spawn("{collider: {circle: 2, trigger: true}, Buff_EarthquakeUp_obj: {Name: Apc, rateMax: 1.5}}");
  runSeconds(0.5f);
  const Ref<Buff_EarthquakeUp> airborne = body.find<Buff_EarthquakeUp>();
  EXPECT_EQ(airborne->timerMax, 1);
  EXPECT_FALSE(airborne->isFlying());
  runSeconds(0.4f);
  EXPECT_TRUE(airborne->isFlying());
  EXPECT_FLOAT_EQ(body.scale().x, 1.3f * 1.5f);
  runSeconds(1.2f);
  EXPECT_FALSE(airborne);
  EXPECT_EQ(body.localScale(), (Vec2{1.3f, -0.7f}));
  EXPECT_TRUE(body.children().empty());
}

TEST_F(Unit, AJumpWithoutRiseTimeLandsEvenWhilePaused) {
  Object& body = spawn("{sprite: {art: disc}, Buff_EarthquakeUp: {timerMax: 0, Shadow_PosY: 1}}");
  timeScale(0);
  runFrames(2);
  EXPECT_FALSE(body.find<Buff_EarthquakeUp>());
  EXPECT_EQ(body.localScale(), (Vec2{1, 1}));
}

TEST_F(Unit, OnIceItSlidesOnAfterDriving) {
  spawn("{tag: Ice, layer: 2, collider: {box: [20, 400], trigger: true}}");
  RoleAttributes &skater = unit("Npc", {-3, 0}), &spiked = unit("Npc", {3, 0});
  spiked.Immune_Debuff_InIce = true;
  for (int frame = 0; frame < 60; ++frame) {
    for (RoleAttributes* driver : {&skater, &spiked}) driver->object().move({0, 0.05f});
    runFrames(1);
  }
  runSeconds(20);
  EXPECT_NEAR(spiked.object().place().y, 3, 0.01f);
  EXPECT_GT(skater.object().place().y, 4);
  EXPECT_LT(length(skater.object().get<Body>().velocity), 0.2f) << "the slide dies down";
}

TEST_F(Unit, ACompanionUnderOrdersShowsItsWayAndTakesTheTargetPressed) {
  RoleAttributes &companion = unit("Apc"), &enemy = unit("Npc", {8, 0});
  unit("Npc", {3, 0});
  const Find_TagObj& finder = hunts(companion, Side::Npc);
  Game_Team::SetMovePos_obj = companion.object();
  companion.MovePos = {0, 4};
  enemy.pressed();
  runFrames(2);
  EXPECT_TRUE(companion.Tip_TeamUse_obj->isActive());
  EXPECT_TRUE(companion.Move_Tip->isActive());
  EXPECT_EQ(finder.Tag_obj, enemy.object());
  EXPECT_FALSE(Game::TagLock_NpcObj);

  Game_Team::SetMovePos_obj = nullptr;
  runSeconds(1.1f);
  EXPECT_FALSE(companion.Tip_TeamUse_obj->isActive());
  EXPECT_FALSE(companion.Move_Tip->isActive());
}

}  // namespace
