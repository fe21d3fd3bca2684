// The machine crab, the giant sand worm and the amoeba of the mine.
#include <algorithm>

#include "core/yard.h"
#include "enemies/arena.h"
#include "hud/UI_fire.h"
#include "support/testing.h"

namespace {

struct TrainLineBounty : testing::Test, Arena {
  // Without rewards it has no lines that anybody would have to read.
  static Enemy& addBoss(const std::string& unit, Vec2 place) {
    Object& boss = spawn(unit, place, 180);
    // Switched off before the first two frames run, so the boss already starts without rewards.
    boss.get<RoleAttributes>().Reward_on = false;
    runFrames(2);
    return boss.get<Enemy>();
  }

  static std::vector<Object*> living(const std::string& name) {
    std::vector<Object*> units = rootObjects();
    // The name is compared first, so only units of that name are asked for an Enemy. Fallen ones
    // that still lie in the scene are left out.
    std::erase_if(units, [&](const Object* unit) { return unit->name != name || unit->get<Enemy>().Dead; });
    return units;
  }

  static int count(const std::vector<Blow>& blows, int attack) {
    return int(std::ranges::count(blows, attack, &Blow::attack));
  }
};

TEST_F(TrainLineBounty, EachCrabKeepsThreeYoungOfItsOwn) {
  const Enemy& crab = addBoss("Npc_Boss_MachineCrab", {0, 10});
  runSeconds(55);
  ASSERT_EQ(living("little_crab").size(), 3u);
  EXPECT_EQ(crab.object().place(), (Vec2{0, 10}));

  living("little_crab")[0]->get<RoleAttributes>().Hp = 0;
  runSeconds(11);
  EXPECT_EQ(living("little_crab").size(), 3u);

  // The three young outlive their crab. The new crab does not count them as its own and adds one
  // within eleven seconds, which makes 3 + 1 = 4.
  destroy(crab.object());
  addBoss("Npc_Boss_MachineCrab", {0, 10});
  runSeconds(11);
  EXPECT_EQ(living("little_crab").size(), 4u);
}

TEST_F(TrainLineBounty, TheCrabFiresOnlyBetweenItsRestsAndItsFoamSwallowsShells) {
  const Enemy& crab = addBoss("Npc_Boss_MachineCrab", {0, 10});
  // Gives the health that the crab loses within 0.6 seconds of one shell, so zero means that the
  // shell did nothing.
  const auto shoot = [&] {
    const int before = crab.stats().Hp;
    spawn("shell", {0, 5})
        .get<Hit_Obj>()
        .Input(Game::Player_obj, Side::Apc, nullptr, false, 900, 0, false, false, false, 0);
    runSeconds(0.6f);
    return before - crab.stats().Hp;
  };
  EXPECT_NEAR(count(watch(1.9f), 220), 9, 1);
  ASSERT_TRUE(runUntil([&] { return !crab.object().at("Turret/Heat").isActive(); }));
  EXPECT_GT(shoot(), 0);
  ASSERT_TRUE(runUntil([&] { return crab.object().at("Foam").isActive(); }));
  EXPECT_EQ(shoot(), 0);
}

TEST_F(TrainLineBounty, TheWormTakesTheAlarmUnderTheSandAndComesUpWhereItsPreyStood) {
  const Enemy& worm = addBoss("Npc_Boss_SandWorm", {0, 12});
  EXPECT_EQ(count(watch(1), 5000), 1) << "it arrives with a burst";

  // The alarm has to survive five frames while he swims. Once he is out of the water, two frames
  // are enough for the worm to take it and clear the flag.
  player().IsInWater = Game::IsApcSkill_on = true;
  runFrames(5);
  EXPECT_TRUE(Game::IsApcSkill_on && !worm.stats().IsHide) << "it does not dive for a swimmer";

  player().IsInWater = false;
  runFrames(2);
  EXPECT_FALSE(Game::IsApcSkill_on);
  EXPECT_TRUE(worm.stats().IsImmune_Hit);
  // He moves after the worm has taken the alarm. It comes up within 0.6 of the origin, not at (5,
  // 0), so its goal was fixed before he left.
  movePlayer({5, 0});
  EXPECT_EQ(count(watch(2.2f), 5000), 2);
  EXPECT_EQ(worm.object().tag(), Tag::Npc);
  EXPECT_LT(length(worm.object().place()), 0.6f);
  EXPECT_EQ(player().Hp, kHealth) << "he has left the mark in time";
}

TEST_F(TrainLineBounty, TheWormCallsTenAtMostAndNoneWhileTheGameIsSlow) {
  spawn("{Npc_all: {}}");
  player().IsInWater = true;
  const Enemy& worm = addBoss("Npc_Boss_SandWorm", {0, 12});
  worm.stats().Hp = worm.stats().Hp_max / 4;
  // At 23 it still spits but calls nobody in 150 seconds. At 60 the same worm brings the number up
  // to ten, and 900 seconds do not take it further.
  UI_fire::m_FPS = 23;
  EXPECT_GT(count(watch(150), 800), 0) << "it spits";
  EXPECT_TRUE(living("Npc_SandWorm_2").empty());

  UI_fire::m_FPS = 60;
  runSeconds(900);
  EXPECT_EQ(living("Npc_SandWorm_2").size(), 10u);
  EXPECT_FALSE(load("Npc_SandWorm_2").get<RoleAttributes>().IsKeepFight);
}

TEST_F(TrainLineBounty, TheAmoebaBudsAndBitesThenTakesRootForItsCannon) {
  const Enemy& amoeba = addBoss("Npc_Boss_Amoeba", {0, 8});
  amoeba.stats().Hp -= 5000;
  const auto chase = watch(29.5f);
  EXPECT_EQ(count(chase, 1200), 0);
  EXPECT_GT(amoeba.stats().Hp, amoeba.stats().Hp_max - 5000) << "its bites feed it";

  movePlayer({14, 0});
  // The 29.5 seconds of chase and this one pass the thirtieth second, after which it stands still.
  // The place is read only now, and 19 seconds later it has to be the same.
  watch(1);
  const Vec2 root = amoeba.object().place();
  EXPECT_EQ(count(watch(19), 1200), 5);
  EXPECT_LT(distance(amoeba.object().place(), root), 0.01f);
  EXPECT_NEAR(int(living("Npc_Boss_Amoeba_Little").size()), 2, 2) << "its buds live ten seconds";
  runSeconds(3);
  EXPECT_GT(distance(amoeba.object().place(), root), 1);
}

}  // namespace
