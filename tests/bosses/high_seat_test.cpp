// Cassia, her drones and her three lieutenants.
#include <algorithm>
#include <functional>

#include "bosses/story/StoryBoss.h"
#include "combat/fields/Bullet_AThood.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/shots/Bullet_AddForce.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/arena.h"
#include "party/Game_Team.h"
#include "support/testing.h"

namespace {

struct HighSeat : testing::Test, Arena {
  // A hunter on foot, rather than a vehicle.
  void makePlayerSmall() {
    player().BodySize = 1;
    player().IsMechanics = false;
  }

  // Somebody who has not had to wait for the others' words.
  static Enemy& confront(const std::string& unit, Vec2 place) {
    // A line left open by an earlier unit would keep the newcomer silent, so the shared flag is
    // cleared before the spawn.
    UI_NpcSay::NpcSay_on = false;
    return add(unit, place);
  }

  static std::vector<Object*> named(const std::string& name) {
    std::vector<Object*> found = rootObjects();
    std::erase_if(found, [&](const Object* object) { return object->name != name; });
    return found;
  }

  // Shots are told apart by their attack value alone, so a test must ask for a value that nothing
  // else in the scene shares. The first match among the root objects is returned, or null.
  static Object* shotOf(int attack) {
    const auto objects = rootObjects();
    const auto found = std::ranges::find_if(objects, [&](const Object* object) {
      const auto* hit = object->find<Hit_Obj>();
      return hit && hit->Atk_Value == attack;
    });
    return found == objects.end() ? nullptr : *found;
  }

  template <class Condition>
  static bool waitFor(float seconds, Condition holds) {
    // The condition is tested before each frame, so one that holds already costs no time. Running
    // out merely returns false, and the caller decides what that means.
    for (int frame = 0; frame < int(seconds * 60) && !holds(); ++frame) runFrames(1);
    return holds();
  }
};

// ---- the lieutenants ----

TEST_F(HighSeat, TheyLetEachOtherFinishSpeaking) {
  add("Npc_Greg", {0, 6});
  add("Npc_Lolotte", {3, 6});
  runFrames(5);
  ASSERT_TRUE(UI_NpcSay::NpcSay_on);
  // Either of them may speak first, so the test keeps the line itself and compares: unchanged
  // while the flag is up, a different one once it is lowered.
  const std::string first = UI_NpcSay::PasserbySay_List.front();
  runSeconds(1);
  EXPECT_EQ(UI_NpcSay::PasserbySay_List.front(), first);
  UI_NpcSay::NpcSay_on = false;
  runFrames(2);
  ASSERT_TRUE(UI_NpcSay::NpcSay_on);
  EXPECT_NE(UI_NpcSay::PasserbySay_List.front(), first);
}

TEST_F(HighSeat, BeatenTheyPayEvenWithoutRewardsGiveTheirNamesAndAreGone) {
  struct Case {
    std::string unit, name;
    int gold;
  };
  for (const auto& [unit, name, gold] :
       {Case{"Greg", "格雷格", 13000}, {"Lolotte", "洛洛特", 13000}, {"Clara", "克拉拉", 12000}}) {
    // Back to 0 for each officer, so the sum afterwards is this one's pay alone.
    secure().setInt("Gold", 0);
    const Ref<Enemy> officer = add("Npc_" + unit, {0, 25});
    statsOf(*officer).Reward_on = false;
    statsOf(*officer).Hp = 0;
    UI_NpcSay::NpcSay_on = false;
    runFrames(2);
    EXPECT_FALSE(officer) << unit;
    EXPECT_EQ(secure().getInt("Gold"), gold) << unit;
    EXPECT_EQ(plain().getInt("Kill_" + unit), 1);
    EXPECT_EQ(Game_Team::Team_ApcIsKnow[Game_Team::rowOf(unit)], 1) << unit;
    EXPECT_TRUE(UI_NpcSay::PasserbySay_List.front().starts_with("可恶！我是" + name)) << unit;
  }
}

TEST_F(HighSeat, GregThrowsFourBombsAndThenOneOrThreeAtATime) {
  add("Npc_Greg", {0, 3});
  std::vector<float> volleys;  // when they begin
  std::vector<int> sizes;
  float last = -10;
  for (int frame = 0; frame < 90 * 60; ++frame) {
    runFrames(1);
    const float now = float(frame) / 60;
    for (const Object* object : rootObjects()) {
      // Every bomb is taken once, when first seen. A gap of more than one second since the last
      // new bomb opens a volley, and last starts at -10 so that the first bomb does so too.
      if (!object->find<Bullet_AddForce>() || !seen.insert(object).second) continue;
      if (now - last > 1) {
        volleys.push_back(now);
        sizes.push_back(0);
      }
      ++sizes.back();
      last = now;
    }
  }
  ASSERT_GT(volleys.size(), 10u);
  EXPECT_NEAR(volleys[0], 6, 0.2f);
  EXPECT_EQ(sizes[0], 4);
  // The first volley has its own check, and the last is left out because the 90 seconds may have
  // cut it short.
  for (std::size_t i = 1; i + 1 < sizes.size(); ++i) EXPECT_TRUE(sizes[i] == 1 || sizes[i] == 3) << sizes[i];
  EXPECT_GT(std::ranges::count(sizes, 1), 0);
  EXPECT_GT(std::ranges::count(sizes, 3), 0);
}

TEST_F(HighSeat, ABombThatHasLeftTheHandGrowsNoStronger) {
  RoleAttributes& greg = statsOf(add("Npc_Greg", {0, 3}));
  ASSERT_TRUE(waitFor(8, [&] {
    return std::ranges::any_of(rootObjects(), [](Object* o) { return bool(o->find<Bullet_AddForce>()); });
  }));
  // The raise comes while the first bomb is in the air. That bomb keeps the 800 it was thrown
  // with, and the next, thrown later, carries 800 + 1000 = 1800.
  greg.AtkUp(1000, 60, "test");
  const std::vector<Blow> blasts = watch(2.7f);
  ASSERT_GE(blasts.size(), 2u);
  EXPECT_EQ(blasts[0].attack, 800);
  EXPECT_EQ(blasts[1].attack, 1800);
}

TEST_F(HighSeat, LolotteRamsAManIntoTheAirWithAChargeOnHisBack) {
  // Two rounds, a small body and a large one: only the small one is thrown up, while she herself
  // goes up in both. Her Miss_value traces the attack, 80 during the dash and 30 two frames after
  // the impact.
  for (const bool isSmall : {true, false}) {
    if (isSmall)
      makePlayerSmall();
    else
      player().BodySize = 2;
    Enemy& lolotte = confront("Npc_Lolotte", {0, 4});
    ASSERT_TRUE(waitFor(15, [&] { return statsOf(lolotte).Miss_value == 80; })) << "she dashes";
    ASSERT_TRUE(waitFor(5, [] { return shotOf(600); })) << "and arrives";
    EXPECT_EQ(bool(Game::Player_obj->find<Buff_EarthquakeUp>()), isSmall);
    EXPECT_TRUE(lolotte.object().find<Buff_EarthquakeUp>());
    runFrames(2);
    EXPECT_EQ(statsOf(lolotte).Miss_value, 30);
    EXPECT_TRUE(waitFor(2, [] { return shotOf(2000); })) << "the charge";
    // Removed with time to spare, so that neither she nor her shots are found by the next round.
    destroy(lolotte.object());
    runSeconds(2);
  }
}

// What Clara's sight rests on takes the shot.
struct ClarasSight : HighSeat {
  // How far from the player the bullet strikes when this stands between them.
  float strikes(const std::string& obstacle, const std::function<void(Object&)>& prepare = {}) {
    Enemy& clara = confront("Npc_Clara", {0, 3.5f});
    EXPECT_TRUE(waitFor(14, [&] { return statsOf(clara).Miss_value == 0; }));
    // Clara is placed 3.5 away and the obstacle goes three quarters of the way to the player, 3.5
    // / 4 = 0.875 short if she has not moved. A bullet stopped there strikes more than 0.7 away,
    // one that reaches the player less.
    const Vec2 between = mix(clara.object().place(), Game::Player_Pos, 0.75f);
    Object& thing = spawn(obstacle, between);
    if (prepare) prepare(thing);
    EXPECT_TRUE(waitFor(3, [] { return shotOf(2000); }));
    const Object* shot = shotOf(2000);
    // The -1 would satisfy the checks for a small distance, but a missing shot has already failed
    // the expectation above.
    const float away = shot ? distance(shot->place(), Game::Player_Pos) : -1;
    destroy(clara.object());
    destroy(thing);
    runSeconds(1);
    return away;
  }
};

TEST_F(ClarasSight, RestsOnWallsGroundUnitsAndTheirShieldsButNotOnFlyers) {
  makePlayerSmall();
  const auto unit = [](bool flies) {
    return [flies](Object& object) {
      object.get<RoleAttributes>().Input(UnitKind::Apc, "other", "", 1000, false, false, false, flies, 1, 0, 0, 0, 0);
    };
  };
  // The owners stand 50 away, so only the shield itself is in the line of fire. The shield is the
  // same in both cases and its owner decides.
  Object& flyer = spawn("{RoleAttributes: {}}", {50, 0});
  Object& walker = spawn("{RoleAttributes: {}}", {50, 0});
  unit(true)(flyer);
  unit(false)(walker);
  const auto heldBy = [](Object& owner) {
    return [&owner](Object& shield) { shield.get<Bullet_AThood>().User_obj = owner; };
  };
  constexpr float kHitsPlayer = 0.7f;
  EXPECT_GT(strikes("{tag: Scene, collider: {circle: 0.2}}"), kHitsPlayer);
  EXPECT_LT(strikes("{collider: {circle: 0.2}}"), kHitsPlayer) << "nothing to speak of";
  EXPECT_GT(strikes("{collider: {circle: 0.2}, RoleAttributes: {}}", unit(false)), kHitsPlayer);
  EXPECT_LT(strikes("{collider: {circle: 0.2}, RoleAttributes: {}}", unit(true)), kHitsPlayer);
  const std::string shield = "{collider: {circle: 0.2, trigger: true}, Bullet_AThood: {}}";
  EXPECT_GT(strikes(shield, heldBy(walker)), kHitsPlayer);
  EXPECT_LT(strikes(shield, heldBy(flyer)), kHitsPlayer);
}

// ---- Cassia ----

struct Cassia : HighSeat {
  static constexpr const char* kQuest = "FeederTask_00037_Save";
  static constexpr const char* kCard = "Items_MaraudersIDCassia";

  static std::vector<Object*> babies() { return named("cassia_baby"); }
  static bool isPlanned(const Enemy& cassia, const char* formation) {
    return cassia.object().at("Figure/Plans").at(formation).isActive();
  }
  // A raised shield serves as the sign that a baby has reached its place; 5 means all of them.
  static int inPlace() {
    return int(std::ranges::count_if(babies(), [](const Object* baby) { return baby->at("Gun/Shield").isActive(); }));
  }
};

TEST_F(Cassia, EachFormationIsTakenUpRoundHerOrRoundHerTarget) {
  makePlayerSmall();
  const Enemy& cassia = add("Npc_Boss_Cassia", {0, 5});
  ASSERT_EQ(babies().size(), 5u);
  for (const char* formation : {"Protect", "Battle", "Focus", "FullFire"}) {
    bool isTaken = false;
    for (int tries = 0; tries < 40 && !isTaken; ++tries) {
      ASSERT_TRUE(waitFor(400, [&] { return isPlanned(cassia, formation); })) << formation;
      // The wait ends when all five are in place or when the plan is dropped, so the count is
      // taken again to tell which. A dropped plan costs one of the 40 tries.
      isTaken = waitFor(20, [&] { return inPlace() == 5 || !isPlanned(cassia, formation); }) && inPlace() == 5;
    }
    ASSERT_TRUE(isTaken) << formation;
    Vec2 middle;
    for (const Object* baby : babies()) middle += baby->place() / 5;
    const bool isRoundTarget = distance(middle, Game::Player_Pos) < 0.3f;
    EXPECT_EQ(isRoundTarget, formation == std::string("Focus")) << formation;
    EXPECT_TRUE(isRoundTarget || distance(middle, cassia.object().place()) < 2.2f) << formation;
  }
}

TEST_F(Cassia, HurtBadlyShePullsHerBabiesRoundHer) {
  const Enemy& cassia = add("Npc_Boss_Cassia", {0, 5});
  RoleAttributes& stats = statsOf(cassia);
  const auto hit = [&](int loss) {
    stats.Hp -= loss;
    stats.BeHit_On = true;
    runFrames(3);
  };
  // Losses add up: 1700 is too little, and the further 100 makes 1800, which is enough.
  hit(1700);
  EXPECT_FALSE(isPlanned(cassia, "Protect"));
  hit(100);
  EXPECT_TRUE(isPlanned(cassia, "Protect")) << "a twentieth of her health is gone";
}

TEST_F(Cassia, HerBabiesFallWithHerButWhatTheyHavePlantedFightsOn) {
  const Ref<Enemy> cassia = add("Npc_Boss_Cassia", {0, 5});
  ASSERT_TRUE(waitFor(60, [] { return !named("baby_turret").empty(); }));
  const Ref<Object> turret = *named("baby_turret").front();
  EXPECT_EQ(turret->get<RoleAttributes>().Hp, 6000);
  statsOf(*cassia).Hp = 0;
  runFrames(3);
  EXPECT_TRUE(babies().empty());
  ASSERT_TRUE(turret);
  watch(0.1f);
  EXPECT_GT(std::ranges::count(watch(4), 200, &Blow::attack), 3);
}

TEST_F(Cassia, HerEndDependsOnTheQuestHerRewardsAndTheDrop) {
  openBag();
  struct Case {
    int stage;
    bool pays, hasFallen;
    int stageAfter, kills;
    bool isFetched;
  };
  // Only the first case has her fetched: stage 4, rewards on, and no fall to another scene.
  // Without rewards nothing moves, neither quest nor kill count nor card.
  for (const Case& c : {Case{4, true, false, 5, 1, true},
                        {4, true, true, 5, 1, false},
                        {5, true, false, 5, 1, false},
                        {4, false, false, 4, 0, false}}) {
    SCOPED_TRACE(join("stage ", c.stage, c.pays ? ", pays" : "", c.hasFallen ? ", fallen" : ""));
    plain().setInt(kQuest, c.stage);
    plain().setInt("Kill_Boss_Cassia", 0);
    secure().setInt(kCard, 0);
    const Ref<Enemy> cassia = add("Npc_Boss_Cassia", {0, 25});
    RoleAttributes& stats = statsOf(*cassia);
    stats.Reward_on = c.pays;
    if (c.hasFallen) stats.AirFall_SceneID = "Scene_Below";
    stats.Hp = 0;
    runFrames(3);
    EXPECT_EQ(bool(cassia), c.isFetched);
    EXPECT_EQ(plain().getInt(kQuest), c.stageAfter);
    EXPECT_EQ(plain().getInt("Kill_Boss_Cassia"), c.kills);
    EXPECT_EQ(secure().getInt(kCard), c.pays);
    EXPECT_EQ(named("Npc_MarauderAerocraft").size(), c.isFetched ? 1u : 0u);
    // Where she is not fetched she is already gone and this returns at once; otherwise there are
    // 90 s for her to be taken away.
    EXPECT_TRUE(waitFor(90, [&] { return !cassia; })) << "nobody has come for her";
    // Left standing, an aerocraft would be counted in the next case.
    for (Object* aerocraft : named("Npc_MarauderAerocraft")) destroy(*aerocraft);
    runFrames(2);
  }
}

}  // namespace
