// What lives, watches and robs round Ur.
#include <algorithm>

#include "combat/fields/Bullet_DirectionalRepel.h"
#include "combat/shots/Bullet_Laser.h"
#include "core/view/Markers.h"
#include "enemies/arena.h"
#include "enemies/creatures/Creature.h"
#include "enemies/machines/Machine.h"
#include "enemies/people/Gunman.h"
#include "engine/draw/draw.h"
#include "support/testing.h"

namespace {

struct Ur : testing::Test, Arena {
  static int countOf(const std::vector<Blow>& blows, int attack) {
    return int(std::ranges::count(blows, attack, &Blow::attack));
  }
  // The alarm is read from IsNeutral: a robot at peace is neutral, and being alarmed clears that
  // flag.
  static bool isAlarmed(const Component& robot) { return !statsOf(robot).IsNeutral; }
};

// ---- the alarm robot ----

TEST_F(Ur, TheRobotIsAtPeaceUntilItsLightFallsOnSomebodyNear) {
  auto& robot = add<Machine>("Npc_AlarmRobot", {0, 5});
  EXPECT_TRUE(watch(20).empty());
  EXPECT_FALSE(isAlarmed(robot)) << "its light does not reach so far";

  movePlayer({0, 1.5f});
  const Object& head = *robot.turret.Paotai_rot;
  // Going one frame at a time stops the loop as soon as the alarm is raised, while the head still
  // points at the player. A longer step could let it turn on before its direction is checked.
  for (int frame = 0; frame < 10 * 60 && !isAlarmed(robot); ++frame) runFrames(1);
  ASSERT_TRUE(isAlarmed(robot));
  EXPECT_TRUE(isWithinAngle(head.up(), Game::Player_Pos - head.place(), 32));
  EXPECT_GT(countOf(watch(5), 80), 12);

  movePlayer({0, 40});
  runSeconds(5);
  EXPECT_FALSE(isAlarmed(robot)) << "it has lost him";
}

TEST_F(Ur, ABlowAlarmsTheRobotFromAnyDistanceAndOneThatIsCalledInNeverCalmsDown) {
  for (const bool calledIn : {false, true}) {
    auto& robot = add<Machine>("Npc_AlarmRobot", {0, 20});
    (calledIn ? statsOf(robot).IsKeepFight : statsOf(robot).BeHit_On) = true;
    runFrames(2);
    EXPECT_TRUE(isAlarmed(robot));
    runSeconds(10);
    // Both robots are alarmed at first, with the player 20 units away. Ten seconds later the one
    // that was merely hit is neutral again, while IsKeepFight holds the other in the fight.
    EXPECT_EQ(isAlarmed(robot), calledIn);
    destroy(robot.object());
  }
}

TEST_F(Ur, TheRobotBacksOffAfterASecondOrTwoAgainstAWall) {
  // The wall's near face is at y = 3.2 and the robot starts at 3.75, so the wall blocks its way to
  // the player at once.
  spawn("{tag: Scene, body: {kind: static}, collider: {box: [6, 0.4]}}", {0, 3});
  auto& robot = add<Machine>("Npc_AlarmRobot", {0, 3.75f});
  statsOf(robot).IsKeepFight = true;
  float seconds = 0;
  for (; seconds < 10 && !robot.reversal.Speed_RD; seconds += 1 / 60.f) runFrames(1);
  EXPECT_LT(seconds, 4);
}

// ---- the prism mecha ----

struct Prisms : Ur {
  static Machine& addPrism(Vec2 place) {
    Machine& mecha = add<Machine>("Npc_PrismMecha", place);
    // Without speed the mecha keeps its place, so the distances between helpers and shooter stay
    // as the test sets them.
    mecha.Speed_temp = 0;
    mecha.object().angle(180);
    return mecha;
  }
  static bool fires(const Machine& mecha) {
    // The list is refilled here so that it holds the mechas the test has just added; it must be
    // called after the last of them.
    Game::Npc_all = findTagged(Tag::Npc);
    for (int frame = 0; frame < 5 * 60 && !mecha.Firing; ++frame) runFrames(1);
    return mecha.Firing;
  }
  static Object& beamOf(const Machine& mecha) { return mecha.object().at("Turret/Beam"); }
};

TEST_F(Prisms, EachThatLendsItsLightMakesTheBeamStronger) {
  for (const int helpers : {0, 2, 6}) {
    SCOPED_TRACE(helpers);
    Machine& shooter = addPrism({0, 12});
    std::vector<Ref<Machine>> others;
    // The shooter gets a three second lead, so that it is the one to fire while the mechas added
    // later lend their light.
    runSeconds(3);
    for (int i = 0; i < helpers; ++i) others.push_back(addPrism({float(3 * i - 8), 16}));
    ASSERT_TRUE(fires(shooter));
    runFrames(2);

    const Object& beam = beamOf(shooter);
    EXPECT_TRUE(beam.isActive());
    // Two helpers give 300 * 3 = 900 attack, a range of 30, a push of 9 and a beam 0.3 wide. Six
    // give 2100, 50 and 21, but the width stops at 0.5 instead of reaching 0.7.
    EXPECT_EQ(beam.get<Hit_Obj>().Atk_Value, 300 * (helpers + 1));
    EXPECT_EQ(beam.get<Bullet_Laser>().Range, 20 + 5 * helpers);
    EXPECT_EQ(beam.get<Bullet_DirectionalRepel>().Speed, 3 * (helpers + 1));
    EXPECT_FLOAT_EQ(beam.get<Collider>().box().x, std::min(0.1f * float(helpers + 1), 0.5f));
    const auto& chain = shooter.object().at("Link").get<Line_SetTag>().List_obj;
    // The chain holds the helpers and the shooter itself, so two helpers make three entries;
    // without helpers it stays empty.
    EXPECT_EQ(int(chain.size()), helpers > 0 ? helpers + 1 : 0);
    for (const Ref<Machine>& other : others) {
      // A helper counts as firing while it lends its light, though its own beam stays dark.
      EXPECT_TRUE(other->Firing);
      EXPECT_FALSE(beamOf(*other).isActive());
    }

    const int health = player().Hp;
    runSeconds(1.1f);
    EXPECT_FALSE(beam.isActive());
    EXPECT_LT(player().Hp, health);
    destroy(shooter.object());
    for (const Ref<Machine>& other : others) destroy(other->object());
    runFrames(2);
  }
}

TEST_F(Prisms, NobodyHelpsFromAfarOrForAnotherTeam) {
  Machine& shooter = addPrism({0, 12});
  runSeconds(3);
  // One mecha is on the same side but 22 units from the shooter; the other is only about 5.4 away
  // but is put in another team. Each is left out for one reason alone.
  const Machine &far = addPrism({0, 34}), &stranger = addPrism({5, 14});
  statsOf(stranger).GroupingTeamID = 1;
  ASSERT_TRUE(fires(shooter));
  EXPECT_FALSE(far.Firing || stranger.Firing);
}

// ---- the raiders ----

TEST_F(Ur, WhoeverStandsOverAHoleInAFightJumpsOutOfItEveryTwoSeconds) {
  for (const std::string unit : {"Npc_PredatorScience1", "Npc_PredatorStandby"}) {
    auto& raider = add(unit, {0, 9});
    raider.Speed_temp = 0;
    int jumps = 0;
    for (int frame = 0; frame < 5 * 60; ++frame) {
      // The flag is set before each frame, which keeps the raider over the hole even if its own
      // code clears it. A jump shows as a gain in speed of more than 2 within one frame; three in
      // five seconds fit jumps at about 0, 2 and 4.
      statsOf(raider).IsInAirFall = true;
      const float before = length(raider.object().get<Body>().velocity);
      runFrames(1);
      jumps += length(raider.object().get<Body>().velocity) > before + 2;
    }
    EXPECT_EQ(jumps, 3) << unit;
    destroy(raider.object());
  }
}

TEST_F(Ur, TheMotorcyclistWeavesForTenSecondsAndThenAttacksForTen) {
  auto& rider = add("Npc_PredatorMoto1", {0, 12});
  // The three watches follow each other: quiet until 9.5 seconds, shooting until 19.5, then mostly
  // quiet until 28.5. The half second before each change allows for a loose switch, and the last
  // watch may catch the end of the attack.
  EXPECT_EQ(countOf(watch(9.5f), 120), 0);
  EXPECT_GT(countOf(watch(10), 120), 10);
  EXPECT_LT(countOf(watch(9), 120), 8);
  EXPECT_LT(range(rider), 20);
}

TEST_F(Ur, AMotorcyclistWithoutATargetStaysWhereHeWasPut) {
  auto& rider = add("Npc_PredatorMoto1", {300, 300});
  runSeconds(9);
  EXPECT_LT(distance(rider.object().place(), {300, 300}), 12);
}

// ---- the creatures of the sand ----

TEST_F(Ur, TheMonitorRoamsWithinTheWorldUntilItIsHit) {
  auto& lizard = add<Creature>("Npc_VaranusGriseus", {98, 98});
  // The player stands two units from the lizard for the whole minute and must stay unhurt.
  // Starting at {98, 98} puts the world's edge close by, so a roaming goal past 100 would soon
  // show up.
  movePlayer({96, 98});
  const Vec2 start = lizard.object().place();
  float farthest = 0;
  for (int second = 0; second < 60; ++second) {
    runSeconds(1);
    farthest = std::max(farthest, distance(lizard.object().place(), start));
    EXPECT_LE(std::max(lizard.run_on_tag.x, lizard.run_on_tag.y), 100);
  }
  EXPECT_GT(farthest, 8);
  EXPECT_EQ(player().Hp, kHealth);

  movePlayer(lizard.object().place() + Vec2{0, 3});
  statsOf(lizard).BeHit_On = true;
  const std::vector<Blow> blows = watch(8);
  EXPECT_GT(countOf(blows, 350), 2);
  EXPECT_LT(player().Hp, kHealth);
}

struct AntLion : Ur {
  // The player must already exist when this member is initialised; Arena, as a base, is
  // constructed first.
  Body& body = Game::Player_obj->get<Body>();

  // The first frame in which it has left its pit.
  static bool comesOut(const Component& lion, float seconds) {
    for (int frame = 0; frame < int(seconds * 60) && statsOf(lion).IsHide; ++frame) runFrames(1);
    return !statsOf(lion).IsHide;
  }
};

TEST_F(AntLion, ItDragsTheLightIntoItsPitAndStrikesTheHeavyOnce) {
  for (const float mass : {5.f, 100.f}) {
    SCOPED_TRACE(mass);
    // The body is made dynamic so that the pull can move it, and the drag keeps it from sliding on
    // freely.
    body.kind = Body::Kind::Dynamic;
    body.mass = mass;
    body.drag = 5;
    movePlayer({0, 0});
    auto& lion = add<Creature>("Npc_VortexAntLion", {0, 6});
    EXPECT_TRUE(statsOf(lion).IsImmune_Hit && !statsOf(lion).CanLock);
    ASSERT_TRUE(comesOut(lion, 15));
    EXPECT_FALSE(statsOf(lion).IsImmune_Hit);

    const std::vector<Blow> blows = watch(1.6f);
    EXPECT_EQ(countOf(blows, 1500), 1);
    const bool isInPit = distance(Game::Player_obj->place(), {0, 6}) < 2;
    // The 60 merely separates the two masses tried, 5 and 100. Both players are struck once, but
    // only the light one ends up within 2 units of the pit.
    EXPECT_EQ(isInPit, mass < 60);
    destroy(lion.object());
    runFrames(2);
  }
}

TEST_F(AntLion, ItGoesBackUnderTheSandAndItsPitOutlivesIt) {
  auto& lion = add<Creature>("Npc_VortexAntLion", {0, 8});
  ASSERT_TRUE(comesOut(lion, 15));
  runSeconds(1.5f);
  for (int frame = 0; frame < 4 * 60 && !statsOf(lion).IsHide; ++frame) runFrames(1);
  EXPECT_TRUE(statsOf(lion).IsHide);
  EXPECT_EQ(lion.object().place(), (Vec2{0, 8}));

  statsOf(lion).Hp = 0;
  runSeconds(20);
  // Twenty seconds after the lion's health is emptied, the pit must still be there as a root
  // object of its own.
  EXPECT_TRUE(std::ranges::any_of(rootObjects(), [](const Object* object) { return object->name == "ant_lion_pit"; }));
}

}  // namespace
