/*
 * Checks contacts, moving bodies, presses and queries in the running physics. The contact tests
 * place colliders, run a frame and compare the Probe diary word for word, so the order between
 * objects counts as much as the events. Tests of motion and queries compare places, distances and
 * hits that follow from the sizes written in the YAML.
 */
#include "engine/probe.h"

namespace {

// Leaves the contact, press, disabled and destroyed entries, so a frame in which nothing happens
// reads as an empty text.
const std::string kListens = "Probe: {quiet: [created, enabled, started, step, frame, late]}";

// Two zones touch when their places are less than 2 apart.
Object& zone(const std::string& name, Vec2 place = {}) {
  return spawnNamed(name, "{collider: {circle: 1, trigger: true}, " + kListens + "}", place);
}

std::string nextFrame() {
  runFrames(1);
  return Probe::heard();
}

}  // namespace

TEST(Contacts, RestingTriggersBeginStayForEverAndEndWhenOneIsSwitchedOff) {
  zone("a");
  Object& b = zone("b", {1, 0});
  EXPECT_EQ(nextFrame(), "a.begin:b b.begin:a");
  // Long enough at rest to show that a contact does not end merely because nothing moves.
  runSeconds(3);
  EXPECT_EQ(Probe::heard().find("end"), std::string::npos);
  EXPECT_EQ(nextFrame(), "a.stay:b b.stay:a");

  // Off and on between two frames is not passed over: the old contact ends and a new one begins.
  b.activate(false);
  b.activate(true);
  EXPECT_EQ(nextFrame(), "b.disabled a.end:b b.end:a a.begin:b b.begin:a");
  b.activate(false);
  EXPECT_EQ(nextFrame(), "b.disabled a.end:b b.end:a");
  EXPECT_EQ(nextFrame(), "");
}

TEST(Contacts, TheEndComesBeforeDisabledWhenOneIsDestroyed) {
  zone("a");
  Object& b = zone("b");
  nextFrame();
  // Unlike activate(false), which is heard at once, this waits for the frame, so the end arrives
  // while b is still enabled.
  destroy(b);
  EXPECT_EQ(nextFrame(), "a.end:b b.end:a b.disabled b.destroyed");
}

TEST(Contacts, KinematicMeetsStaticAndTheOwnerOfTheBodyHearsOfItsChildren) {
  // The wall's edge is at 1 and A's at 1.01: so small a gap already counts as touching. The
  // contact belongs to A's collider but is told to lift, which has the body.
  spawnNamed("wall", "{collider: {box: 2}}");
  Object& lift = spawnNamed(
      "lift",
      "{body: {kind: kinematic}, " + kListens + ", children: {A: {collider: {box: 2}}, B: {collider: {circle: 0.1}}}}",
      {2.01f, 0});
  EXPECT_EQ(nextFrame(), "lift.begin:wall");
  // Becoming a trigger in the middle of a contact must not end it and begin it again.
  lift.at("A").get<Collider>().trigger(true);
  lift.move({-0.02f, 0});
  EXPECT_EQ(nextFrame(), "lift.stay:wall");
}

TEST(Contacts, AComponentThatStartsLateHearsTheBeginFirst) {
  zone("a");
  Object& b = spawnNamed("b", "{collider: {circle: 1, trigger: true}}");
  nextFrame();
  // The contact has been running without a listener. b must hear a begin before its first stay,
  // while a simply goes on.
  b.add<Probe>();
  EXPECT_EQ(nextFrame(), "b.created b.enabled b.started b.begin:a a.stay:b b.stay:a");

  Object& c = spawnNamed("c", "{collider: {circle: 1, trigger: true}}", {9, 0});
  zone("d", {9, 0});
  nextFrame();
  c.add<Probe>();
  c.get<Collider>().enable(false);  // the end that is due must not come alone
  EXPECT_NE(nextFrame().find("c.begin:d c.end:d"), std::string::npos);
}

TEST(Contacts, AFastShotTouchesWhatLiesOnItsWayInOrderButAJumpDoesNot) {
  for (const std::string shape : {"circle: 0.1", "box: 0.2"}) {
    spawnNamed("man", "{collider: {circle: 0.3}}", {0, 4});
    spawnNamed("wall", "{collider: {wall: [[-3, 0], [3, 0]], thickness: 0.4}}", {0, 2});
    // 360 a second is 6 units a frame, so the shot passes the wall at 2 and the man at 4 within
    // one step. The man is spawned first and must still come second.
    Object& shot = spawnNamed(
        "shot", join("{body: {velocity: [0, 360]}, collider: {", shape, ", trigger: true}, ", kListens, "}"));
    Probe::heard();
    EXPECT_EQ(nextFrame(), "shot.begin:wall shot.begin:man") << shape;
    shot.get<Body>().velocity = {};
    // Goes back over both, but as a jump: only the old contacts end.
    shot.place({});
    EXPECT_EQ(nextFrame(), "shot.end:man shot.end:wall") << shape;
    // Clears the scene for the second shape.
    for (Object* object : rootObjects()) destroy(*object);
    runFrames(1);
  }
}

TEST(Contacts, LayersAndParkingEndThemAlsoAtRest) {
  zone("a").layer(30);
  Object& b = zone("b");
  runSeconds(3);
  Probe::heard();
  // The order of the two layers does not matter: this call parts them and the reversed one below
  // joins them again.
  layersMeet(30, 0, false);
  EXPECT_EQ(nextFrame(), "a.end:b b.end:a");
  layersMeet(0, 30, true);
  EXPECT_EQ(nextFrame(), "a.begin:b b.begin:a");
  // A place this far out parks the object: its contacts end, and a query at that very spot does
  // not find it.
  b.place({9999999, 9999999});
  EXPECT_EQ(nextFrame(), "a.end:b b.end:a");
  EXPECT_TRUE(overlapCircle(b.place(), 5).empty());
}

TEST(Bodies, AWallStopsAWalkerAPushAndALongStride) {
  // The lower face is at 2 - 0.2 = 1.8, so a unit of radius 0.5 comes to rest at 1.3.
  spawn("{collider: {wall: [[-9, 2], [0, 2], [9, 2]], thickness: 0.4}}");
  Object& unit = spawn("{body: {drag: 3}, collider: {circle: 0.5}}");
  // Without the wall, 120 strides of 0.05 would lead to y = 6.
  for (int i = 0; i < 120; ++i, runFrames(1)) walk(unit, {0, 0.05f});
  EXPECT_NEAR(unit.place().y, 1.3, 0.05);
  unit.place({});
  unit.get<Body>().addImpulse({0, 100});
  runSeconds(1);
  EXPECT_NEAR(unit.place().y, 1.3, 0.05);
  unit.place({});
  // One stride of 8 would end beyond the wall, so the way there has to be checked and not just its
  // end.
  walk(unit, {0, 8});
  EXPECT_NEAR(unit.place().y, 1.3, 0.1);
}

TEST(Bodies, DragIsTheSameWithAndWithoutTheSolver) {
  Object& solid = spawn("{body: {drag: 3, velocity: [5, 0]}, collider: {circle: 0.5}}");
  Object& ghost = spawn("{body: {drag: 3, velocity: [5, 0]}, collider: {circle: 0.5, trigger: true}}");
  runSeconds(0.5f);
  // The two change roles halfway, so both go through both kinds of movement and must end at the
  // same place.
  solid.get<Collider>().trigger(true);
  ghost.get<Collider>().trigger(false);
  runSeconds(0.5f);
  // A step divides the velocity by 1 + 3 / 60 = 1.05, and one second has 60 steps.
  EXPECT_NEAR(solid.get<Body>().velocity.x, 5 / std::pow(1.05, 60), 1e-4);
  EXPECT_NEAR(solid.place().x, ghost.place().x, 1e-4);
}

TEST(Presses, AWideReachHearsThemOnlyRoundItsMiddle) {
  spawn("{camera: {size: 3.6}}");  // 100 pixels for a unit
  // The scale doubles pressRadius to 2 units, or 200 pixels. From the middle at 640 the first tap
  // is 180 away and the second 220, though the collider itself reaches 400.
  spawnNamed("sign", "{scale: 2, Probe: {}, collider: {circle: 2, trigger: true, pressRadius: 1}}");
  runFrames(1);
  Probe::heard();
  play("tap 820 360\ntap 860 360");
  EXPECT_EQ(Probe::heard(), "sign.pressed");
}

TEST(Queries, RaysAndCirclesSeeAConcaveOutlineAndWhatHasJustMoved) {
  spawnNamed("cup", "{collider: {polygon: [[0, 0], [6, 0], [6, 6], [4, 6], [4, 2], [2, 2], [2, 6], [0, 6]]}}");
  Object& ball = spawnNamed("ball", "{collider: {circle: 0.5, trigger: true}}", {50, 50});
  runSeconds(2);
  // No frame runs after this, so the queries must see the new place at once.
  ball.place({3, 5});

  const std::vector<RayHit> hits = castRayAll({3, 9}, {3, -9});
  ASSERT_EQ(hits.size(), 2u);
  EXPECT_EQ(hits[0].object, &ball);
  // From y = 9 down to the floor of the cup at y = 2. The outline is concave, and its opening must
  // not count as filled.
  EXPECT_NEAR(hits[1].distance, 7, 1e-4);
  EXPECT_EQ(hits[1].normal, (Vec2{0, 1}));
  // A ray that starts inside a collider passes over it unless startInside is set.
  EXPECT_EQ(castRay({3, 5}, {3, 0})->object->name, "cup");
  EXPECT_EQ(castRay({3, 5}, {3, 0}, {.startInside = true})->object, &ball);
  // The walls are 1 away from x = 3, out of reach for 0.9; the 1.1 below reaches them and the
  // ball.
  EXPECT_TRUE(overlapCircle({3, 3.2f}, 0.9f).empty());
  EXPECT_EQ(overlapCircle({3, 4}, 1.1f).size(), 2u);
}
