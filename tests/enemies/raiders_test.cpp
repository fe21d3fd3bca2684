/*
 * Checks the raiders' soldiers, their tanks and the mines around them against the dummy player.
 * Most tests park a tank or place a soldier, run time and then count blows by attack value or the
 * soldiers that have come out. A soldier counts when his IsKeepFight is set, which keeps
 * bystanders out of the tally. The frame rate the game believes in is a shared static value, as
 * are the alarm and the train's direction, so tests set these themselves where they matter.
 */
#include <algorithm>

#include "areas/train_line/Map_InTrain.h"
#include "areas/ur/Map_UrPredator.h"
#include "combat/aim/Find_TagObj.h"
#include "enemies/arena.h"
#include "enemies/creatures/Creature.h"
#include "enemies/machines/MarauderTanks.h"
#include "enemies/machines/Mines.h"
#include "hud/UI_fire.h"
#include "support/testing.h"

namespace {

struct Raiders : testing::Test, Arena {
  // Tanks hold their soldiers back while this value is low, so each test begins with a fluent 60.
  Raiders() { UI_fire::m_FPS = 60; }

  // The pointers are raw and hold no claim on the objects; use them before running more frames.
  static std::vector<Object*> soldiers() {
    std::vector<Object*> found;
    for (Object* object : rootObjects())
      if (const auto* stats = object->find<RoleAttributes>(); stats && stats->IsKeepFight) found.push_back(object);
    return found;
  }
  static int count(const std::vector<Blow>& blows, int attack) {
    return std::ranges::count(blows, attack, &Blow::attack);
  }

  // Its engine is of no use to it.
  template <class T>
  static T& park(const std::string& unit, Vec2 place) {
    T& tank = add<T>(unit, place);
    // Without speed the tank stays where it was put, so distances change only when the player is
    // moved.
    tank.Speed_temp = 0;
    return tank;
  }
};

TEST_F(Raiders, ARiflemanWhoIsSentInComesFromAnyDistanceAndHeedsNoLeash) {
  auto& idle = add("Npc_Predator1", {60, 0});
  // Both riflemen start 60 away. Only the way of sending differs, and only the sent one closes in
  // to less than 13.
  auto& sent = sendIntoFight(load("Npc_Predator1"), {0, 60}).get<Enemy>();
  runSeconds(40);
  EXPECT_FALSE(idle.Seeing);
  EXPECT_LT(range(sent), 13);
  EXPECT_LT(player().Hp, kHealth);
}

TEST_F(Raiders, AnOffDutySoldierMindsMachinesAndTheAlarmButNoWalker) {
  // The player begins as a walker 6 away, whom the soldier must ignore although he is close.
  player().IsMechanics = false;
  auto& soldier = add<Creature>("Npc_Predator2", {0, 6});
  runSeconds(5);
  EXPECT_TRUE(statsOf(soldier).IsNeutral);

  player().IsMechanics = true;
  runSeconds(1.1f);
  EXPECT_FALSE(statsOf(soldier).IsNeutral);

  movePlayer({0, 40});
  runSeconds(5);
  EXPECT_TRUE(statsOf(soldier).IsNeutral) << "he has lost the intruder";

  Map_UrPredator::IsFind = true;
  runFrames(1);
  // The flag is raised once, and the soldier must stay on in every frame of the five seconds that
  // follow.
  for (int frame = 0; frame < 5 * 60; ++frame, runFrames(1)) ASSERT_TRUE(soldier.on) << "he is told once";
}

TEST_F(Raiders, TheWrestlerLiftsAndSlamsAManButNoMachine) {
  for (const bool isMachine : {true, false}) {
    player().IsMechanics = isMachine;
    Body& body = Game::Player_obj->get<Body>();
    // A dynamic body can be pushed around by the physics, and the drag brings it to rest after a
    // throw.
    body.kind = Body::Kind::Dynamic;
    body.drag = 10;
    movePlayer({0, 0});
    const Ref<Creature> wrestler = add<Creature>("Npc_Predator2", {0, 2});
    statsOf(*wrestler).IsKeepFight = wrestler->on = true;

    int frames = 0;
    // Against a machine the loop runs its full 40 seconds without a catch; against a man it ends
    // at the moment he is seized.
    for (; frames < 40 * 60 && !player().IsCaught; ++frames) runFrames(1);
    ASSERT_EQ(player().IsCaught, !isMachine);
    if (!isMachine) {
      const int health = player().Hp;
      runSeconds(0.8f);
      EXPECT_LT(player().Hp, health);
      runSeconds(1);
      // The wrestler vanishes while his victim may still be helpless, and the player must get his
      // control back without him.
      destroy(wrestler->object());
      runSeconds(2);
      EXPECT_FALSE(player().State_Inaction);
    } else {
      destroy(wrestler->object());
    }
  }
}

TEST_F(Raiders, TheIronBallHurtsAtEveryThrowAndGoesWithItsOwner) {
  const Ref<Creature> soldier = add<Creature>("Npc_Predator3", {0, 3});
  int hits = 0;
  for (int frame = 0; frame < 20 * 60; ++frame) {
    runFrames(1);
    // Hp is restored after each frame, so every frame with damage counts as one hit however much
    // it took.
    hits += std::exchange(player().Hp, kHealth) < kHealth;
  }
  EXPECT_EQ(hits, 3);

  destroy(soldier->object());
  runFrames(2);
  // The ball is a root object of its own, so it does not disappear simply by being below its
  // owner.
  EXPECT_TRUE(std::ranges::none_of(rootObjects(), [](const Object* object) { return object->name == "Ball"; }));
}

TEST_F(Raiders, AMarauderTankLetsOutTwelveSoldiersInAll) {
  auto& tank = park<Npc_MarauderTank>("Npc_MarauderTank", {0, 12});
  EXPECT_TRUE(watch(11).empty()) << "beyond half its sight";
  EXPECT_TRUE(soldiers().empty());

  movePlayer({0, 4});
  // At a gap of 8 the tank would send soldiers out, but the low frame rate holds them back. Back
  // at 60, two are out ten seconds later.
  UI_fire::m_FPS = 15;
  runSeconds(5.2f);
  EXPECT_TRUE(soldiers().empty());
  UI_fire::m_FPS = 60;
  runSeconds(10);
  EXPECT_EQ(soldiers().size(), 2u);

  statsOf(tank).Reward_on = false;
  statsOf(tank).Hp = 0;
  runSeconds(2);
  // The two already outside and the ten still aboard add up to twelve.
  EXPECT_EQ(soldiers().size(), 12u);
}

TEST_F(Raiders, NobodyJumpsOutIntoAWall) {
  auto& tank = park<Npc_MarauderTank>("Npc_MarauderTank", {0, 8});
  tank.turnRate = 0;
  // The tank faces up and cannot turn, so its rear stays towards the wall. That wall reaches from
  // 5.7 to 6.7, and each soldier must stand above its upper edge.
  tank.object().angle(0);
  spawn("{tag: Scene, layer: 7, collider: {box: [40, 1]}}", {0, 6.2f});  // right behind it
  statsOf(tank).Reward_on = false;
  statsOf(tank).Hp = 0;
  runSeconds(0.5f);
  EXPECT_EQ(soldiers().size(), 12u);
  for (const Object* soldier : soldiers()) EXPECT_GT(soldier->place().y, 6.7f);
}

TEST_F(Raiders, AnEmptyTurretTriesFiveTimesAndTheOtherFiresOn) {
  auto& tank = park<Npc_MarauderTank>("Npc_MarauderTank", {0, 8});
  // With nobody aboard, no rifle fire mixes with the shells. The first turret is empty, so the
  // five shells in 29 seconds come from the other one.
  tank.crew.size = 0;
  tank.turrets[0].rack.Bullet_temp = 0;
  EXPECT_EQ(count(watch(29), 800), 5);
  EXPECT_EQ(count(watch(2), 800), 1);
}

TEST_F(Raiders, TheSiegeTankFiresAllFourWeaponsOnlyWithinTen) {
  park<Machine>("Npc_MarauderAtcTank", {0, 9});
  const auto blows = watch(10);
  EXPECT_NEAR(count(blows, 120), 34, 10);
  EXPECT_NEAR(count(blows, 400), 24, 4);
  // From y = 9 to -3 is a gap of 12, beyond the ten within which the weapons fire. The short wait
  // after it lets blows already under way pass.
  movePlayer({0, -3});
  watch(0.1f);
  EXPECT_TRUE(watch(5).empty());
}

TEST_F(Raiders, TheTankBesideTheTrainBoardsItWhereverTheTrackLies) {
  Object& track = spawn("{}", {30, 0});
  movePlayer({30, 0});
  auto& tank = instantiate(load("Npc_MarauderTank_InTrain"), {50, 0}, 0, &track).get<Npc_MarauderTank_InTrain>();
  runFrames(2);
  // It starts beyond this limit and must be brought within it in two frames. The limit is counted
  // from the track, whose x is 30, not from the world's origin.
  EXPECT_LE(tank.object().localPlace().x, 10);
  for (int frame = 0; frame < 21 * 60 && soldiers().empty(); ++frame) runFrames(1);
  ASSERT_EQ(soldiers().size(), 1u);
  EXPECT_NEAR(soldiers()[0]->place().x, 30, 0.1f);

  statsOf(tank).Reward_on = false;
  statsOf(tank).Hp = 0;
  // The tank is not removed at once: six seconds after its end it can still be read and lies at
  // its lowest y. The kill counts although the reward is off.
  runSeconds(6);
  EXPECT_EQ(plain().getInt("Kill_MarauderTank"), 1);
  EXPECT_EQ(soldiers().size(), 1u) << "nobody bails out";
  EXPECT_EQ(tank.object().localPlace().y, tank.min_Y);
}

TEST_F(Raiders, AStalledTankFallsBackAgainstTheWayOfTheTrain) {
  Scene_Contrary_Obj::Contrary = true;
  auto& tank = add<Npc_MarauderTank_InTrain>("Npc_MarauderTank_InTrain", {5, 0});
  statsOf(tank).Debuff_Engine(5, false, true);
  runSeconds(1);
  // With the flag set the stalled tank drifts about 4 up in one second, and its track effect is
  // off.
  EXPECT_NEAR(tank.object().place().y, 4, 0.2f);
  EXPECT_FALSE(tank.Effect_track->isActive());
}

TEST_F(Raiders, AMilitiaMineWaitsForAnEnemyOnTheGround) {
  const Ref<Object> mine = spawn("Apc_dilei", {0, 0});
  runSeconds(2);
  ASSERT_TRUE(mine) << "the hunter stands on it";

  // The player leaves first, so that it is the tank that sets off the mine. The tank is unhurt
  // after 1.3 seconds and damaged after 1.8.
  movePlayer({0, 40});
  auto& tank = park<Machine>("Npc_MarauderAtcTank", {0, 0});
  runSeconds(1.3f);
  EXPECT_EQ(statsOf(tank).Hp, 10000);
  runSeconds(0.5f);
  EXPECT_FALSE(mine);
  EXPECT_LT(statsOf(tank).Hp, 10000);
}

}  // namespace
