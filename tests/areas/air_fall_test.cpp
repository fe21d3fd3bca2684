// Over the edge of the raiders' roof.
#include "bosses/story/StoryBoss.h"
#include "core/view/MainCamera.h"
#include "hero/on_foot.h"
#include "party/Game_Pet.h"
#include "party/party.h"
#include "support/testing.h"

namespace {

constexpr Vec2 kOverTheDrop{23, 0}, kOnTheRoof{17, 0}, kWhole{1, 1};

struct Roof : testing::Test {
  static void climb() {
    play("travel Scene_LodiaPredator_Top OutDian_Scene_LodiaPredator_RotateLadder_To_LodiaPredator_Top");
    ASSERT_TRUE(runUntil([] { return standsIn("Scene_LodiaPredator_Top"); }));
  }
  static void climbAlone() {
    startOnFoot();
    climb();
  }
  static void climbWith(const char* companion) {
    startWithTeam({companion}, true);
    Game::Tab_OffOn = true;
    runFrames(5);
    climb();
  }
  static int affection() { return plain().getInt("Apc_Leo_feel"); }
};

TEST_F(Roof, HalfASecondOverTheDropIsTooLong) {
  climbAlone();
  Object& body = hunter().object();
  for (int step = 0; step < 4; ++step) {
    body.place(kOverTheDrop);
    runSeconds(0.3f);
    body.place(kOnTheRoof);
    runSeconds(0.3f);
  }
  EXPECT_TRUE(standsIn("Scene_LodiaPredator_Top"));
  EXPECT_EQ(body.localScale(), kWhole);

  body.place(kOverTheDrop);
  ASSERT_TRUE(runUntil([] { return standsIn("Scene_LodiaSeaside3"); }));
  EXPECT_LT(distance(body.place(), {12, 20}), 4);
  runSeconds(1);
  play("key Space");  // he remarks on the air down here
  EXPECT_TRUE(runUntil([] { return Game::Dead; })) << "nobody survives it";
}

TEST_F(Roof, ACompanionWhoFallsHasHadEnough) {
  climbWith("Leo");
  const int before = affection();
  const Ref<Object> leo = Game_Team::Apc[1];
  ASSERT_TRUE(leo);
  for (int frame = 0; frame < 180 && Game_Team::isHired("Leo"); ++frame) {
    if (leo) leo->place(kOverTheDrop);
    runFrames(1);
  }
  EXPECT_FALSE(Game_Team::isHired("Leo"));
  EXPECT_EQ(affection(), before - 5);
  play("travel Scene_LodiaPredator_RotateLadder OutDian_Scene_LodiaPredator_Top_To_LodiaPredator_RotateLadder");
  EXPECT_EQ(affection(), before - 5);
}

TEST_F(Roof, WhoeverIsStillFallingWhenTheAreaClosesIsLostToo) {
  climbWith("Leo");
  const int before = affection();
  const Ref<Object> leo = Game_Team::Apc[1];
  for (int frame = 0; frame < 60; ++frame) {
    leo->place(kOverTheDrop);
    runFrames(1);
  }
  ASSERT_TRUE(Game_Team::isHired("Leo"));
  ASSERT_LT(leo->localScale().x, 1);
  play("travel Scene_LodiaPredator_RotateLadder OutDian_Scene_LodiaPredator_Top_To_LodiaPredator_RotateLadder");
  EXPECT_FALSE(Game_Team::isHired("Leo"));
  EXPECT_EQ(affection(), before - 5);
}

TEST_F(Roof, TheDogIsBackWhenTheRoofIsLeft) {
  plain().setInt("User_Pet_Num", 1);
  secure().setText("Pet_Name", "波奇");
  climbAlone();
  const Ref<Object> dog = Game_Pet::Pet_obj_Tag;
  ASSERT_TRUE(dog);
  ASSERT_TRUE(runUntil([&] {
    if (dog->isActive()) dog->place(kOverTheDrop);
    return !dog->isActive();
  }));
  play("travel Scene_LodiaPredator_RotateLadder OutDian_Scene_LodiaPredator_Top_To_LodiaPredator_RotateLadder");
  ASSERT_TRUE(Game_Pet::Pet_obj_Tag);
  EXPECT_TRUE(Game_Pet::Pet_obj_Tag->isActive());
  EXPECT_EQ(Game_Pet::Pet_obj_Tag->localScale(), kWhole);
}

TEST_F(Roof, EnemiesDieOfItMinesFallAtOnceAndFlyersDoNot) {
  climbAlone();
  const Ref<Object> raider = spawn("Npc_PredatorStandby", kOverTheDrop), mine = spawn("Npc_dilei", {24, 5}),
                    flyer = spawn("{layer: 15, body: {}, collider: {circle: 0.4}, RoleAttributes: {IsInSky: true}}",
                                  {25, -5});
  statsOf(raider)->Reward_on = false;
  runSeconds(0.3f);
  EXPECT_LT(mine->localScale().x, 1);
  EXPECT_EQ(raider->localScale(), kWhole);
  runSeconds(2);
  EXPECT_FALSE(mine);
  EXPECT_TRUE(!raider || statsOf(raider)->Hp < 1);
  EXPECT_EQ(flyer->localScale(), kWhole);
}

}  // namespace
