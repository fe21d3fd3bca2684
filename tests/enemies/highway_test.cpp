// The rovers, crocodiles and lorries between Lado and the old highway, and the three that are wanted among them.
#include <algorithm>

#include "core/Game_EventTimer.h"
#include "core/yard.h"
#include "enemies/arena.h"
#include "enemies/machines/Mines.h"
#include "support/testing.h"

namespace {

struct Highway : testing::Test, Arena {
  // It stays where it is put and faces the dummy. A boss keeps its lines to itself.
  static Enemy& facing(const std::string& unit, float away) {
    Enemy& enemy = spawn(unit, {0, away}).get<Enemy>();
    statsOf(enemy).Reward_on = false;
    enemy.Speed_temp = 0;
    runFrames(1);
    // The heading is set after the first frame, so whatever that frame did to it is overridden.
    enemy.object().angle(180);
    return enemy;
  }

  // Time is counted in frames of a sixtieth of a second. A condition that already holds gives 0,
  // and one that never does fails the test after 3600 frames, or one minute.
  static float secondsUntil(auto holds) {
    int frames = 0;
    for (; !holds() && frames < 3600; ++frames) runFrames(1);
    EXPECT_LT(frames, 3600) << "it never came to pass";
    return float(frames) / 60;
  }

  // The weapons of a unit differ in attack, so the value tells which of them struck. The times are
  // relative to the start of the watch.
  static std::vector<float> timesOf(int attack, const std::vector<Blow>& blows) {
    std::vector<float> times;
    for (const Blow& blow : blows)
      if (blow.attack == attack) times.push_back(blow.time);
    return times;
  }

  static long mines() {
    return std::ranges::count_if(rootObjects(), [](const Object* object) { return object->find<Npc_dilei>(); });
  }
};

TEST_F(Highway, TheStoneRoversGunsTakeTurnsAndRageHurriesThem) {
  Enemy& rover = facing("Npc_Boss_StoneRover", 10);
  // The guns are timed from the start of the boss fight, so the watch must not begin earlier.
  secondsUntil([] { return Game::Boss_on; });
  const std::vector<Blow> blows = watch(10.2f);
  const std::vector<float> small = timesOf(80, blows), heavy = timesOf(380, blows);
  // Two shots fall every 0.4 seconds from 0.3 on. The 25th pair comes at 0.3 + 24 * 0.4 = 9.9, the
  // next would come at 10.3, and so 10.2 seconds hold 50.
  ASSERT_EQ(small.size(), 50u);
  for (const auto& [shot, time] : {std::pair{0, 0.3f}, {1, 0.3f}, {2, 0.7f}, {3, 0.7f}, {4, 1.1f}})
    EXPECT_NEAR(small[shot], time, 0.06f);
  ASSERT_EQ(heavy.size(), 1u);
  EXPECT_NEAR(heavy[0], 10, 0.06f);

  statsOf(rover).Hp = 4000;
  runSeconds(1.1f);
  watch(0.1f);
  // Rage doubles the rate: 40 shots in four seconds are ten a second, against five before.
  EXPECT_NEAR(double(timesOf(80, watch(4)).size()), 40, 2);

  statsOf(rover).Hp = 0;
  runFrames(1);
  EXPECT_FALSE(Game::Boss_on);
}

TEST_F(Highway, TheStoneRoverRamsOnlyWhatIsBeforeItsHead) {
  Enemy& rover = facing("Npc_Boss_StoneRover", 2.1f);
  // Without turning, the rover keeps the angle the test gives it. At 36 degrees off the player it
  // must not ram, and straight ahead it must.
  rover.turnRate = 0;
  rover.object().angle(180 + 36);
  EXPECT_TRUE(timesOf(550, watch(2)).empty());
  rover.object().angle(180);
  EXPECT_NEAR(double(timesOf(550, watch(3)).size()), 10, 1);
  EXPECT_FLOAT_EQ(player().Debuff_Def_rateDown, 0.3f);
}

TEST_F(Highway, ACrocodileIsOutOfReachWhileItDivesAndLaysMines) {
  for (const char* kind : {"Npc_DesertCrocodile", "Npc_Boss_DesertCrocodile"}) {
    SCOPED_TRACE(kind);
    Enemy& crocodile = facing(kind, 18);
    RoleAttributes& stats = statsOf(crocodile);
    // Mines of the first kind may still lie about when the second is tested, so only the increase
    // is checked.
    const long before = mines();
    EXPECT_NEAR(secondsUntil([&] { return stats.IsHide; }), 12, 0.1f);
    // Being an Npc again and being open to a lock are both accepted as signs that it has surfaced.
    EXPECT_NEAR(secondsUntil([&] { return crocodile.object().tag() == Tag::Npc || stats.CanLock; }), 8, 0.1f);
    EXPECT_EQ(mines() - before, 2);
    EXPECT_EQ(crocodile.Rot_temp, 1);
    EXPECT_FALSE(stats.IsHide || stats.IsImmune_Hit || crocodile.object().get<Collider>().trigger());

    secondsUntil([&] { return stats.IsHide; });
    // A hit while it is under must leave its health full.
    stats.HpDown(1000, 0, false, false, nullptr, 0);
    EXPECT_EQ(stats.Hp, stats.Hp_max);
    // Its present place serves as the way back. Being in water then ends the dive within two
    // frames instead of after eight seconds.
    stats.SavePos = crocodile.object().place();  // the bank it came from
    stats.IsInWater = true;
    runFrames(2);
    EXPECT_FALSE(stats.IsHide);
    EXPECT_EQ(crocodile.Rot_temp, 1);
    destroy(crocodile.object());
  }
}

// Where a crocodile cannot dive, as above.
TEST(ThePaddyOfBeaubourg, IsWaterToWhoeverStandsInIt) {
  startInYard();
  play("travel Scene_Beaubourg OutDian_Scene_Beaubourg_To_Out\nwait 3");
  const auto isWet = [](const char* place) {
    // The half second gives the game time to notice the ground at the new place.
    play(join("at ", place, "\nwait 0.5"));
    return statsOf(Game::Player_obj)->IsInWater;
  };
  EXPECT_TRUE(isWet("-13.6 -17"));
  EXPECT_FALSE(isWet("-28 -30")) << "the king's sand";
}

TEST_F(Highway, ACrocodileNeverSurfacesUnderARock) {
  Enemy& crocodile = facing("Npc_Boss_DesertCrocodile", 18);
  secondsUntil([&] { return statsOf(crocodile).IsHide; });
  // The rock covers 5 to 21 in height and 15 to either side, so the crocodile at 18 is well
  // beneath it.
  Object& rock = spawn("{tag: Scene, layer: 6, collider: {box: [30, 16]}}", {0, 13});
  // Ten seconds are longer than its usual dive of eight, so it is the rock that keeps it down.
  // Until it surfaces, it lays no mine either.
  runSeconds(10);
  EXPECT_TRUE(statsOf(crocodile).IsHide);
  EXPECT_EQ(mines(), 0);
  EXPECT_LT(range(crocodile), 12);
  destroy(rock);
  EXPECT_NEAR(secondsUntil([&] { return !statsOf(crocodile).IsHide; }), 9.5f, 1.6f);
}

TEST_F(Highway, TheWantedCrocodileDivesFromDangerAndMinesFasterInRage) {
  Game::InNight_on = true;
  Enemy& crocodile = facing("Npc_Boss_DesertCrocodile", 19);
  RoleAttributes& stats = statsOf(crocodile);
  stats.Hp = 5000;
  // The low health needs a moment to be noticed before the rage counts.
  runSeconds(1.1f);
  EXPECT_LT(secondsUntil([&] {
              // The danger is raised again before each frame, so the result does not hang on the
              // one frame in which the crocodile looks for it.
              stats.IsFindDanger = true;
              return stats.IsHide;
            }),
            0.5f);
  secondsUntil([&] { return !stats.IsHide; });
  // In rage one dive leaves ten mines, where a calm one leaves two.
  EXPECT_EQ(mines(), 10);
}

TEST_F(Highway, TheDeathTruckBacksAwayFromWhoeverComesClose) {
  Enemy& truck = facing("Npc_Boss_DeathTruck", 4);
  // facing has taken its speed away, and without some of it the truck could not back off.
  truck.Speed_temp = 0.8f;
  EXPECT_EQ(timesOf(200, watch(2.2f)).size(), 2u);
  EXPECT_GT(range(truck), 6);
}

TEST_F(Highway, ForkliftsShareTheTrucksAngerAndLiveAsLongAsItDoes) {
  Enemy& truck = facing("Npc_Boss_DeathTruck", 30);
  const Ref<Enemy> one = facing("Npc_forklift1", 26), other = facing("Npc_forklift1", 34);
  runSeconds(4);
  // Nobody has noticed the player yet, so what follows is due to the hit on one forklift alone.
  ASSERT_FALSE(truck.Seeing || one->Seeing);
  statsOf(*one).BeHit_On = true;
  runSeconds(4);
  EXPECT_TRUE(truck.Seeing && other->Seeing);
  EXPECT_FALSE(Game::IsApcSkill_on);
  runSeconds(11.5f);
  // The shared anger wears off again after some fifteen seconds.
  EXPECT_FALSE(other->BeHit_InOut);

  statsOf(*one).Hp = 0;
  runFrames(1);
  // The wait ends when the forklift is revived or when it has become a wreck. The health of 3000
  // below shows that it was the first.
  EXPECT_NEAR(secondsUntil([&] { return !one->Dead || one->object().tag() != Tag::Npc; }), 10, 0.1f);
  EXPECT_EQ(statsOf(*one).Hp, 3000);

  // It is killed once more and then the truck dies, so that a forklift waiting to return must stay
  // dead.
  statsOf(*one).Hp = 0;
  runFrames(1);
  statsOf(truck).Hp = 0;
  runSeconds(1.5f);
  // A forklift may already be gone, so its Ref is tested before its tag is read.
  for (const Ref<Enemy>& forklift : {one, other}) EXPECT_TRUE(!forklift || forklift->object().tag() == Tag::Scene);
  runSeconds(float(Game::Npc_DestroyTimer));
  EXPECT_FALSE(one || other);
}

TEST_F(Highway, ForkliftsComeBackWithTheTruckWhateverWasLastStored) {
  // The stored 40 is there to mislead. The running timer alone decides: at 1 the forklift is
  // removed, and at 0 it stays.
  plain().setInt("Boss_DeathTruck_Timer", 40);
  for (const int left : {1, 0}) {
    Game_EventTimer::Boss_DeathTruck_Timer = left;
    const Ref<Object> forklift = spawn("Npc_forklift1", {0, 30});
    runFrames(2);
    EXPECT_EQ(bool(forklift), left == 0);
  }
}

TEST_F(Highway, TheChomperSpitsInThreesAndIgnoresHitsFromAfar) {
  Enemy& chomper = facing("Npc_Chomper", 20);
  runSeconds(3.5f);
  // From 20 units away even a hit must not rouse it, while at five it notices the player by
  // itself.
  statsOf(chomper).BeHit_On = true;
  runSeconds(4);
  EXPECT_FALSE(chomper.Seeing);

  movePlayer({0, 15});
  bool poisoned = false, stunned = false;
  player().IsMechanics = false;
  secondsUntil([&] {
    // The two effects need not overlap, so each is remembered once it has been seen.
    poisoned |= player().Debuff_Poison_on;
    stunned |= player().Debuff_Dizzy_on;
    return poisoned && stunned;
  });
  EXPECT_EQ(chomper.object().place(), (Vec2{0, 20}));
}

TEST_F(Highway, TheSilverRoverHoldsItsFireUntilItIsClose) {
  Enemy& rover = facing("Npc_Rover1", 13);
  EXPECT_TRUE(watch(2).empty());
  // Two units make the difference: silence at 13, and about ten blows in three seconds at 11.
  rover.object().place({0, 11});
  EXPECT_NEAR(double(watch(3).size()), 10, 1);
}

TEST_F(Highway, TheSeaRoverFiresThreeShellsAndDivesOnItsOwnClock) {
  Enemy& rover = facing("Npc_SeaRover1", 15);
  EXPECT_EQ(timesOf(500, watch(11)).size(), 3u);
  const auto isUnder = [&] { return statsOf(rover).IsHide; };
  const auto isUp = [&] { return !isUnder(); };
  // The rover may be anywhere in its cycle by now. Waiting for it to come up and then to go under
  // puts the measurement at the start of a dive.
  secondsUntil(isUp);
  secondsUntil(isUnder);
  EXPECT_NEAR(secondsUntil(isUp), 5.5f, 1.6f);
  // It must be fully visible again as soon as it is up.
  EXPECT_EQ(statsOf(rover).Sprite_all[0]->colour.a, 1);
  EXPECT_NEAR(secondsUntil(isUnder), 13, 2.1f);
}

TEST_F(Highway, LorriesOpenFireAtHalfTheirSight) {
  for (const auto& [kind, attack, least, most] :
       {std::tuple{"Npc_TransportVehicle", 400, 2u, 2u}, {"Npc_ArmoredTransportVehicle", 120, 108u, 112u}}) {
    SCOPED_TRACE(kind);
    Enemy& lorry = facing(kind, 15);
    // The lorry keeps facing the player, so between the two places the distance is what changes:
    // no shot at 15, and fire at 9.
    lorry.turnRate = 0;
    EXPECT_TRUE(timesOf(attack, watch(6)).empty());
    lorry.object().place({0, 9});
    // The limits leave no room for the heavy gun, which must fire exactly twice, and a few shots
    // for the fast one, at 108 to 112.
    const std::size_t shots = timesOf(attack, watch(5.5f)).size();
    EXPECT_TRUE(shots >= least && shots <= most) << shots;
    destroy(lorry.object());
  }
}

}  // namespace
