// What the last champion of the arena does to those who keep away from him.
#include <algorithm>

#include "enemies/arena.h"
#include "enemies/people/Duelist.h"

namespace {

// The foe's start and the player's spot at {0, 4} lie four units apart, the same gap that isHooked
// restores before each frame.
class Swordsman : public testing::Test {
 protected:
  Arena arena;
  Ref<Duelist> foe;

  void SetUp() override {
    // isHooked waits for the player to be moved, and a dynamic body is one that forces can move.
    Game::Player_obj->get<Body>().kind = Body::Kind::Dynamic;
    Game::Player_obj->layer(Layer::SmallUnit);
    Arena::movePlayer({0, 4});
    foe = Arena::add<Duelist>("Npc_LaAo", {});
  }

  // The player backs away from him for five seconds, or until the hook has him.
  bool isHooked() const {
    // The player is put back four units from the foe before each frame. If he then ends it more
    // than half a unit from that point, something other than the test has pulled him. At 60 frames
    // a second, 300 frames are the five seconds.
    for (int frame = 0; frame < 300; ++frame) {
      const Vec2 place = foe->object().place() + Vec2{0, 4};
      Arena::movePlayer(place);
      runFrames(1);
      if (distance(Game::Player_obj->place(), place) > 0.5f) return true;
    }
    return false;
  }
};

TEST_F(Swordsman, HooksWhoKeepsOffAndFinishesHimAtHisFeet) {
  ASSERT_TRUE(isHooked());
  const int before = Arena::player().Hp;
  const Vec2 stand = foe->object().place();
  runSeconds(0.8f);
  EXPECT_LT(Arena::player().Hp, before - 2000);
  EXPECT_LT(distance(foe->object().place(), stand), 1) << "his catch pushes him away";
}

TEST_F(Swordsman, CatchesNobodyBehindAColumn) {
  Object& column = spawn("{tag: Scene, layer: 6, body: {kind: kinematic}, collider: {circle: 0.5}}", {0, 2});
  // As a child of the foe the column travels with him, so backing away does not bring the player
  // out from behind it.
  column.parent(&foe->object());
  EXPECT_FALSE(isHooked());
}

TEST_F(Swordsman, IsHarderToHitTheFurtherOff) {
  runSeconds(0.2f);
  EXPECT_GE(Arena::statsOf(*foe).Miss_value, 60);
  Arena::movePlayer({0, 1.5f});
  runSeconds(0.2f);
  EXPECT_LE(Arena::statsOf(*foe).Miss_value, 20);
}

TEST_F(Swordsman, TakesHisMirrorAndHisHookWithHim) {
  const auto belongings = [] {
    return std::ranges::count_if(rootObjects(), [](const Object* thing) {
      // A doomed object may still be listed among the roots, so it must not count.
      return !thing->isDoomed() && (thing->name == "laao_mirror" || thing->name == "laao_hook");
    });
  };
  runSeconds(0.2f);
  EXPECT_EQ(belongings(), 2);
  Arena::statsOf(*foe).Hp = 0;
  runSeconds(0.2f);
  EXPECT_EQ(belongings(), 0);
}

}  // namespace
