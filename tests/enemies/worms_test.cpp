// The sand worms, the music car and the sweeper.
#include <algorithm>
#include <utility>

#include "combat/shots/Bullet_ThrowHit.h"
#include "core/yard.h"
#include "enemies/arena.h"
#include "support/testing.h"

namespace {

struct WormSand : testing::Test, Arena {
  static int count(const std::vector<Blow>& blows, int attack) {
    return int(std::ranges::count(blows, attack, &Blow::attack));
  }

  static Enemy& addFacingPlayer(const std::string& unit, Vec2 place) {
    Enemy& enemy = add(unit, place);
    enemy.object().face(Game::Player_Pos);
    return enemy;
  }
};

TEST_F(WormSand, ACalmWormIgnoresWhoStandsOverItAndEruptsOnItsClock) {
  // The worm lies almost exactly under the player, so the quiet 19.5 seconds cannot be put down to
  // distance. Its eruption must come within the following second.
  const Enemy& worm = add("Npc_SandWorm_1", {0, 0.3f});
  EXPECT_TRUE(watch(19.5f).empty());
  EXPECT_EQ(worm.object().tag(), Tag::SceneEdge);
  EXPECT_TRUE(worm.stats().IsImmune_Hit && !worm.stats().CanLock && worm.stats().IsNeutral);

  EXPECT_EQ(count(watch(1), 400), 1);
  EXPECT_EQ(worm.object().tag(), Tag::Npc);
  EXPECT_FALSE(worm.object().get<Collider>().trigger());
  EXPECT_TRUE(watch(5).empty()) << "nor does it bite";

  worm.stats().Hp = 0;
  EXPECT_EQ(count(watch(1), 400), 1) << "it erupts once more as it dies";
}

TEST_F(WormSand, AnAngryWormBreaksOutUnderItsPreyAndBitesWithoutMoving) {
  const Enemy& worm = addFacingPlayer("Npc_SandWorm_1", {0, 5});
  worm.stats().BeHit_On = true;
  EXPECT_EQ(count(watch(5), 400), 1);
  const Vec2 hole = worm.object().place();
  // About six bites in three seconds make one every half second.
  EXPECT_NEAR(count(watch(3), 200), 6, 1);
  movePlayer({6, 0});
  EXPECT_TRUE(watch(2).empty());
  EXPECT_LT(distance(worm.object().place(), hole), 0.05f);

  // The hole is stored as SavePos before the worm is marked as being in water; within two frames
  // it has to be hidden again.
  worm.stats().SavePos = hole;
  worm.stats().IsInWater = true;
  runFrames(2);
  EXPECT_TRUE(worm.stats().IsHide);
}

TEST_F(WormSand, ACalledGreatWormSpitsOnlyFromTheSurfaceAndWithinTwelve) {
  const Enemy& worm = addFacingPlayer("Npc_SandWorm_2", {0, 4});
  worm.stats().IsKeepFight = true;
  EXPECT_TRUE(watch(1).empty());
  ASSERT_TRUE(runUntil([&] { return !worm.stats().IsHide; }));
  movePlayer(worm.object().place() + Vec2{13, 0});
  // The result is dropped on purpose: spit already on its way when the player moved to 13 units
  // must not count against the quiet four seconds that follow.
  watch(1.5f);
  EXPECT_TRUE(watch(4).empty());
  movePlayer(worm.object().place() + Vec2{8, 0});
  const auto blows = watch(6);
  EXPECT_GE(count(blows, 120), 2);
  EXPECT_GE(count(blows, 300), 1);
}

TEST_F(WormSand, TheMusicCarBacksOffAndFiresOnlyPointBlank) {
  const Enemy& car = addFacingPlayer("Npc_MusicCar_1", {0, 7});
  EXPECT_TRUE(watch(15).empty());
  EXPECT_NEAR(range(car), 5, 1.3f);
  movePlayer(car.object().toWorld({0, 1.9f}));
  EXPECT_GE(count(watch(2), 400), 2);
}

TEST_F(WormSand, TwoMusicCarsCheerOnceOverAndHealOnlyTheLiving) {
  const Enemy& car = addFacingPlayer("Npc_MusicCar_1", {0, 6});
  const Enemy& other = addFacingPlayer("Npc_MusicCar_1", {4, 4});
  const auto addFan = [](Vec2 place) -> RoleAttributes& {
    auto& fan = spawn("{tag: Npc, RoleAttributes: {}}", place).get<RoleAttributes>();
    fan.Input(UnitKind::Npc, "fan", "", 50'000, false, false, false, false, 2, 0, 0, 0, 0);
    // The fan has 50,000 health at most and now 30,000, which leaves room for healing to show.
    fan.Hp = 30'000;
    return fan;
  };
  const RoleAttributes &near = addFan({3, 8}), &far = addFan({0, 18});
  car.stats().Hp = 15'000;
  Game::Npc_all = findTagged(Tag::Npc);

  runSeconds(29);
  EXPECT_EQ(near.Buff_AtkUp_Value, 0);
  runSeconds(3);
  // A braced list needs a single element type. `near` is already const, so `std::as_const` makes
  // the cars' pointers match it.
  for (const RoleAttributes* cheered : {&near, &std::as_const(car.stats()), &std::as_const(other.stats())}) {
    // Two cars are present, yet the bonus is 50 and the speed 1.5 times, so their cheers do not
    // add up. The damaged car gets the bonus too, but its health stays at 15,000.
    EXPECT_EQ(cheered->Buff_AtkUp_Value, 50);
    EXPECT_FLOAT_EQ(cheered->MoveSpeed_rate, 1.5f);
  }
  EXPECT_GT(near.Hp, 30'000);
  EXPECT_EQ(car.stats().Hp, 15'000);
  EXPECT_EQ(far.Buff_AtkUp_Value, 0);
}

TEST_F(WormSand, TheSweeperSpinsItsPreyForFiveSecondsAndHurlsIt) {
  Body& body = Game::Player_obj->get<Body>();
  // A dynamic body with a set mass is needed for the throw, whose speed is checked below as 10 /
  // 1.1, about 9.1.
  body.kind = Body::Kind::Dynamic;
  body.mass = 50;
  const Enemy& sweeper = addFacingPlayer("Npc_ArmoredSweeper", {0, 2});
  runSeconds(5.3f);
  EXPECT_EQ(sweeper.object().at("Beetle").localAngle(), 180);
  EXPECT_EQ(player().Hp, kHealth);
  // The spin itself does no harm. The throw puts a Bullet_ThrowHit on the player, and the damage
  // comes only afterwards, within the next 1.2 seconds.
  ASSERT_TRUE(runUntil([] { return Game::Player_obj->find<Bullet_ThrowHit>(); }));
  EXPECT_EQ(Game::Player_obj->get<Bullet_ThrowHit>().AtkValue, 2250);
  EXPECT_NEAR(length(body.velocity), 10 / 1.1f, 0.3f);
  runSeconds(1.2f);
  EXPECT_LT(player().Hp, kHealth);
  EXPECT_EQ(Game::Player_obj->tag(), Tag::Player);
}

TEST_F(WormSand, TheSweeperKicksAFullGrownBallAtWhoKeepsAway) {
  const Enemy& sweeper = addFacingPlayer("Npc_ArmoredSweeper", {0, 13});
  // The ball is searched for by name at each call and null is returned when there is none, so the
  // same helper can show both that it exists and that it has broken.
  const auto ball = [] {
    const auto all = rootObjects();
    const auto found = std::ranges::find(all, "sweeper_ball", &Object::name);
    return found == all.end() ? nullptr : *found;
  };
  runSeconds(5.2f);
  ASSERT_TRUE(ball());
  const Vec2 stand = sweeper.object().place();
  runSeconds(5);
  // About ten seconds in, the ball has reached a mass of 120 while the sweeper has hardly moved
  // from its stand; the kick comes after that.
  EXPECT_FLOAT_EQ(ball()->get<Body>().mass, 120);
  EXPECT_LT(distance(sweeper.object().place(), stand), 0.2f);
  runSeconds(2.5f);
  EXPECT_LT(player().Hp, kHealth);
  EXPECT_FALSE(ball()) << "its own blow breaks it";
}

}  // namespace
