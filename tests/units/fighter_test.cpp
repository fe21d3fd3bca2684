#include "units/Fighter.h"

#include <algorithm>

#include "combat/aim/Find_FollowTagObj.h"
#include "enemies/arena.h"
#include "support/testing.h"
#include "units/Turret.h"

namespace {

class TestAlly : public Fighter {
 public:
  Turret turret;
  Gun gun;
  std::string heard;
  int steps = 0;

  void fields(Fields& f) override {
    Fighter::fields(f);
    f("turret", turret);
    f("gun", gun);
  }

 protected:
  void events(Events& on) override {
    on("UpView", [&] { heard += "up "; });
    on("ReView", [&] { heard += "re "; });
  }
  void chase(Object&) override {
    turret.aim(*this);
    work(gun);
  }
  void rest() override {
    if (object().find<Find_FollowTagObj>()) follow();
  }
  void always() override { ++steps; }
};
COMPONENT(TestAlly);

struct Fighters : testing::Test, Arena {
  Fighters() { movePlayer({0, -100}); }

  static TestAlly& ally(const std::string& fields = "", const std::string& more = "") {
    return add<TestAlly>("{extends: test_ally, TestAlly: {" + fields + "}, " + more + "}", {});
  }
  // An enemy that takes it lying down.
  static Enemy& prey(const std::string& unit, Vec2 place) {
    Enemy& enemy = add(unit, place);
    enemy.Speed_temp = 0;
    Game::Npc_all.push_back(enemy.object());
    return enemy;
  }
};

TEST_F(Fighters, AnAllyWithATurretAndAGunKillsAnAnt) {
  Enemy& ant = prey("Npc_ant_1", {8, 0});
  ally();
  runSeconds(10);
  EXPECT_TRUE(ant.Dead);
}

TEST_F(Fighters, EveryKindOfShotArrivesWithItsDebuffs) {
  for (const char* shots : {"shell", "tank_missile", "laser, beamSeconds: 0.5", "grenade, lobbed: true"}) {
    SCOPED_TRACE(shots);
    Enemy& target = prey("Npc_tank_10", {-6, 3});
    statsOf(target).Debuff_resist_value = 0;
    TestAlly& tank = ally(join("gun: {shots: ", shots, ", debuffs: [{kind: corrosion, seconds: 9, points: 7}]}"));
    runSeconds(5);
    EXPECT_LT(statsOf(target).Hp, statsOf(target).Hp_max - 200);
    EXPECT_EQ(statsOf(target).Debuff_Corrosion_value, 7);
    EXPECT_EQ(statsOf(tank).Hp, statsOf(tank).Hp_max);
    destroy(tank.object());
    destroy(target.object());
    runSeconds(7);
  }
}

TEST_F(Fighters, AGunSaysWhetherItsMissesBurstInTheAir) {
  prey("Npc_tank_10", {0, 9});
  for (const bool onlyByHit : {true, false}) {
    TestAlly& tank = ally(join("gun: {shots: shell, Range: 4, Boom_ByHit: ", onlyByHit ? "true" : "false", "}"));
    const auto hasBurst = [] {
      return std::ranges::any_of(rootObjects(), [](Object* thing) { return thing->name == "explosion_small"; });
    };
    bool burst = false;
    for (int frame = 0; frame < 300 && !burst; ++frame) runFrames(1), burst = hasBurst();
    EXPECT_EQ(burst, !onlyByHit);
    destroy(tank.object());
  }
}

TEST_F(Fighters, APieceOfAMagazineMayHaveAnAttackOfItsOwn) {
  prey("Npc_tank_10", {0, 6});
  TestAlly& tank = ally("gun: {interval: 2, Hitdian: [./Turret/Muzzle, ./Turret/Muzzle2], volley: inTurn}");
  tank.gun.shots = templateFromYaml(R"(
    Magazine: {Fly: {}, Hit: {Atk: 200}}
    children: {Fly: {extends: shell, Bullet_Fly: {Effect_baozha: ./Hit}}, Hit: {extends: blast_small}})");
  statsOf(tank).AtkUp(10, 20, "test");
  const auto blows = watch(3.9f);
  ASSERT_EQ(blows.size(), 2u);
  EXPECT_EQ(blows[0].attack, 910);
  EXPECT_EQ(blows[1].attack, 210);
}

TEST_F(Fighters, ABeamStaysOneAndGoesOutWithItsOwner) {
  prey("Npc_tank_10", {0, 6});
  TestAlly& tank = ally("gun: {shots: laser, interval: 0, Atk: 1}");
  runSeconds(3);
  EXPECT_EQ(findTagged(Tag::ApcHit).size(), 1u);
  statsOf(tank).Hp = 0;
  runFrames(2);
  EXPECT_FALSE(tank.gun.isBeaming());
}

TEST_F(Fighters, ItIsRemovedLaterAtOnceOrNever) {
  const Ref<TestAlly> soon = ally("corpseSeconds: 5"), now = ally("removal: atOnce"), never = ally("removal: never");
  for (const auto& unit : {soon, now, never}) statsOf(*unit).Hp = 0;
  runSeconds(4.9f);
  EXPECT_TRUE(soon && !now);
  runSeconds(20);
  EXPECT_TRUE(!soon && never);
}

TEST_F(Fighters, ItsDeathEffectMayLieAsItFell) {
  for (const bool turns : {false, true}) {
    TestAlly& tank = ally(join("deathEffectTurns: ", turns ? "true" : "false"));
    tank.Effect_dead = templateFromYaml("{tag: Remains}");
    tank.object().angle(70);
    statsOf(tank).Hp = 0;
    runFrames(1);
    EXPECT_NEAR(findTagged("Remains").back()->angle(), turns ? 70 : 0, 0.01f);
    destroy(tank.object());
  }
}

TEST_F(Fighters, ShownAgainItBeginsAnew) {
  TestAlly& tank = ally("removal: never, setsUpWhenShown: true");
  statsOf(tank).Hp = 0;
  runFrames(1);
  ASSERT_TRUE(tank.Dead);
  tank.object().activate(false);
  tank.object().activate(true);
  runFrames(2);
  EXPECT_FALSE(tank.Dead);
  EXPECT_EQ(tank.object().tag(), Tag::Apc);
  EXPECT_EQ(statsOf(tank).Hp, statsOf(tank).Hp_max);
}

TEST_F(Fighters, OneStepGoesOnWhileItIsHelplessButNotInAPause) {
  TestAlly& tank = ally();
  statsOf(tank).Debuff_Freeze(9);
  tank.steps = 0;
  runSeconds(1);
  Game::ActionStop = true;
  runSeconds(1);
  EXPECT_EQ(tank.steps, 60);
}

TEST_F(Fighters, ItFollowsItsLeaderWithItsLightsOnAtNight) {
  movePlayer({0, -8});
  Game::InNight_on = true;
  TestAlly& tank = ally("Speed_temp: 2, Light_obj: ./Lamp",
                        "Find_FollowTagObj: {FollowPlayer: true}, children: {Lamp: {active: false}}");
  runSeconds(10);
  EXPECT_NEAR(range(tank), 2, 0.1f);
  EXPECT_TRUE(tank.Light_obj->isActive());
}

TEST_F(Fighters, ItsAnimationsRaiseEventsOnceInEachPass) {
  TestAlly& tank = ally();
  tank.Npc_an->play("Duck");
  runSeconds(0.9f);
  EXPECT_EQ(tank.heard, "up ");
  runSeconds(2);
  EXPECT_EQ(tank.heard, "up re ");
  tank.Npc_an->play("Peep");
  runSeconds(2.4f);
  EXPECT_EQ(tank.heard, "up re re re ");

  Problems problems;
  templateFromYaml("{extends: test_ally, states: {Peep: {events: [Upview]}}}").get<TestAlly>().validate(problems);
  EXPECT_EQ(problems.found.size(), 1u);
}

}  // namespace
