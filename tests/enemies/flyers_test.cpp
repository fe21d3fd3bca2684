/*
 * Checks that flyers obey the object they are given: a helicopter docks at ToPos_obj and fights
 * once it is cleared, and a saucer burns the player while FollowTagObj exists and flies off when
 * it does not. The tests set these references themselves and then let time pass.
 */
#include "enemies/machines/Flyers.h"

#include "combat/shots/Bullet_Intercept.h"
#include "enemies/arena.h"
#include "support/testing.h"

namespace {

struct Flyers : testing::Test, Arena {};

TEST_F(Flyers, TheHelicopterDocksWhenItIsCalledAndFightsAgainWhenItIsLetGo) {
  auto& turtle = add<Npc_TurtleHelicopter>("Npc_TurtleHelicopter", {0, 8});
  Object& dock = spawn("{}", {6, 8}, 45);
  turtle.ToPos_obj = dock;
  EXPECT_TRUE(watch(8).empty());
  // The dock is moved under the landed helicopter. One frame later both must be in the same place,
  // so it is carried along.
  dock.move({0, 3});
  runFrames(1);
  EXPECT_TRUE(turtle.Sit_on && turtle.object().get<Collider>().trigger());
  EXPECT_EQ(turtle.object().place(), dock.place());

  turtle.ToPos_obj = nullptr;
  EXPECT_NEAR(float(watch(5).size()), 11.5f, 1);
  EXPECT_FALSE(turtle.Sit_on || turtle.object().get<Collider>().trigger());
}

TEST_F(Flyers, ASmallSaucerBurnsWhileItIsLedAndLeavesWhenItIsNot) {
  for (const char* kind : {"Npc_Ufo_1", "Npc_Ufo_2"}) {
    SCOPED_TRACE(kind);
    Object& leader = spawn("{}", {0, 30});
    const Ref<Npc_Ufo_1> saucer = spawn(kind, {0, 12}).get<Npc_Ufo_1>();
    saucer->FollowTagObj = leader;
    const int health = player().Hp;
    runSeconds(9.5f);
    EXPECT_EQ(player().Hp, health);
    EXPECT_LT(range(*saucer), 5);
    // The first 9.5 seconds did no harm, so the burning must begin within these twenty.
    runSeconds(20);
    EXPECT_TRUE(saucer->Skill_1_on);
    EXPECT_LT(player().Hp, health);
    // The saucer that carries an interceptor must have it working in its leader's name.
    if (const auto* guard = saucer->object().find<Bullet_Intercept>()) {
      EXPECT_EQ(guard->Tag_UserObj, leader);
    }

    destroy(leader);
    // It flees for 9.5 seconds and is gone one second later, so it is removed after about ten.
    runSeconds(9.5f);
    EXPECT_FALSE(saucer->Skill_1_on);
    EXPECT_GT(range(*saucer), 30);
    runSeconds(1);
    EXPECT_FALSE(saucer);
  }
}

}  // namespace
