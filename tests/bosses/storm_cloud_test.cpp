// The storm over Lodia.
#include <algorithm>

#include "bosses/bounty_hunter.h"
#include "core/Game_EventTimer.h"
#include "core/yard.h"
#include "enemies/arena.h"
#include "party/Game_Hunter.h"

namespace {

struct StormCloud : testing::Test, Arena {
  static constexpr Vec2 kNear{0, 10};

  // It puts itself somewhere else, and is fetched.
  static Enemy& addCloud(Vec2 place = kNear) {
    Object& cloud = spawn("Npc_Boss_ThunderstormMeteorologicalCloud");
    runFrames(1);
    cloud.place(place);
    return cloud.get<Enemy>();
  }

  static Enemy& provoked() {
    Enemy& cloud = addCloud();
    cloud.stats().Reward_on = false;  // no lines that anybody would have to read
    cloud.stats().BeHit_On = true;
    EXPECT_TRUE(runUntil([] { return Game::Boss_on; }));
    return cloud;
  }

  static std::vector<RoleAttributes*> smallClouds() {
    std::vector<RoleAttributes*> found;
    for (const Object* unit : rootObjects())
      if (unit->name.starts_with("storm_avatar")) found.push_back(&unit->get<RoleAttributes>());
    return found;
  }

  static Enemy& torn(int health) {
    Enemy& cloud = provoked();
    cloud.stats().Hp = health;
    runSeconds(0.2f);
    return cloud;
  }
};

TEST_F(StormCloud, LeavesTheGoodAloneAndGoesForTheWicked) {
  Game_Hunter::Hunter_GaE = 100;
  const Enemy& calm = addCloud({0, 25});
  runSeconds(60);
  EXPECT_TRUE(calm.stats().IsNeutral && !calm.stats().CanLock);
  destroy(calm.object());

  Game_Hunter::Hunter_GaE = -100;
  const Enemy& angry = addCloud({0, 35});
  runSeconds(2.1f);
  EXPECT_TRUE(!angry.stats().IsNeutral && angry.stats().CanLock);
  Game_Hunter::Hunter_GaE = 0;
}

TEST_F(StormCloud, LightningIsAnnouncedWhereItFalls) {
  provoked();
  std::vector<Vec2> marks;
  const auto isStruck = [&] {
    for (const Object* thing : rootObjects()) {
      if (thing->name == "storm_mark" && std::ranges::count(marks, thing->place()) == 0)
        marks.push_back(thing->place());
      if (thing->name == "storm_strike") return std::ranges::count(marks, thing->place()) == 1;
    }
    return false;
  };
  EXPECT_TRUE(runUntil(isStruck, 20));
}

TEST_F(StormCloud, ItsBeamFreezesWhoeverStaysInItAndThenLetsHimThaw) {
  provoked();
  const auto isFrozen = [] { return player().Debuff_Freeze_on; };
  ASSERT_TRUE(runUntil(isFrozen, 40));
  EXPECT_TRUE(runUntil([&] { return !isFrozen(); }, 11));
}

TEST_F(StormCloud, ComesApartAtHalfItsHealthAndFallsWithTheLastPart) {
  const Enemy& cloud = torn(119'000);
  ASSERT_EQ(smallClouds().size(), 3u);
  EXPECT_EQ(smallClouds()[0]->Hp, 119'000 / 3);
  EXPECT_EQ(cloud.object().tag(), Tag::Scene) << "nobody can hit the cloud itself";

  smallClouds()[0]->Hp = 0;
  runSeconds(0.2f);
  ASSERT_EQ(smallClouds().size(), 2u);
  EXPECT_FALSE(cloud.Dead);
  for (RoleAttributes* small : smallClouds()) small->Hp = 0;
  const Ref<Object> body = cloud.object();
  runSeconds(0.2f);
  EXPECT_FALSE(body);
}

TEST_F(StormCloud, ClosesUpWithWhatItsPartsHaveLeft) {
  const Enemy& cloud = torn(90'000);
  ASSERT_EQ(smallClouds().size(), 3u);
  smallClouds()[0]->Hp = 10'000;
  smallClouds()[1]->Hp = 5'000;
  Game::Dead = true;
  runSeconds(0.2f);
  EXPECT_TRUE(smallClouds().empty());
  EXPECT_EQ(cloud.stats().Hp, 45'000);

  Game::Dead = false;
  ASSERT_TRUE(runUntil([] { return !smallClouds().empty(); }, 5)) << "it comes apart again";
  EXPECT_EQ(smallClouds()[0]->Hp, 15'000);
}

TEST_F(StormCloud, StaysAwayForThreeHoursAfterItsFall) {
  openBag();
  Enemy& cloud = addCloud();
  cloud.stats().Hp = 0;
  runSeconds(0.2f);
  EXPECT_EQ(Game_EventTimer::Boss_ThunderstormMeteorologicalCloud_Timer, 10800);
  const Ref<Object> next = spawn("Npc_Boss_ThunderstormMeteorologicalCloud");
  runFrames(2);
  EXPECT_FALSE(next);
}

struct StormHunt : testing::Test, BountyHunter {
  // The nearest cloud, great or small.
  Ref<Object> target(const Enemy& boss) const override {
    Ref<Object> nearest = boss.object();
    for (Object* unit : peekTagged(Tag::Npc))
      if (unit->name.starts_with("storm_avatar") && (nearest == boss.object() || range(*unit) < range(*nearest)))
        nearest = *unit;
    return nearest;
  }
  static float range(const Object& cloud) { return distance(cloud.place(), Game::Player_Pos); }
};

// A hunter with a bad name, guns against flyers from the counters of Mona and Lodia, and no time to stand still.
TEST_F(StormHunt, TheStormIsBeaten) {
  equip({{"Zhupao", "Zhupao19"}, {"Fupao", "Fupao19"}, {"Se", "Se9"}, {"Power", "Power6"}, {"Chassis", "Chassis15"}},
        8);
  Game_Hunter::Hunter_GaE = -100;
  play("travel Scene_LodiaPlateau1 OutDian_Scene_LodiaSeaside2_To_LodiaPlateau1\nwait 2\nat 60 -120");
  tank().Bullet_Weapon = {62, 8500, 48};
  const std::string Kill = "Boss_ThunderstormMeteorologicalCloud";
  const Enemy* cloud = findBoss(Kill);
  ASSERT_TRUE(cloud);
  cloud->object().place({60, -110});
  fight(Kill, [&](const Object& boss) {
    const Vec2 centre = target(boss.get<Enemy>())->place();
    const Vec2 outward = direction(heading(centre, Game::Player_Pos, 0));
    return rotated(outward, 90) + outward * (7.5f - distance(centre, Game::Player_Pos)) * 0.5f;
  });
  Game_Hunter::Hunter_GaE = 0;
}

}  // namespace
