/*
 * Pins down the life of objects: the order of callbacks, what happens when one of them switches,
 * destroys or moves objects, how copies link to each other, and how steps follow time. Many tests
 * stage an action in a Probe callback, run frames and compare its diary, which heard() empties; a
 * bare call to it drops what came before. The last test checks number helpers at their edges.
 */
#include "engine/loop.h"
#include "engine/probe.h"

// Makes the name Probe known to YAML, for the probes in physics_test.cpp as well.
COMPONENT(Probe);

TEST(Objects, CallbacksComeInOrderAndStartedSeesWhatTheSpawnerWrote) {
  // a is quiet about nothing, b keeps the default silence about step, frame and late, and "off" is
  // inactive, so it is not heard at all.
  Object& a = spawnNamed("a", "{Probe: {quiet: []}, children: {b: {Probe: {}}, off: {active: false, Probe: {}}}}");
  EXPECT_EQ(Probe::heard(), "a.created b.created a.enabled b.enabled");
  // Written after the spawn, before the first frame: started must see it, so it cannot run during
  // the spawn.
  a.get<Probe>().number = 7;
  runFrames(1);
  EXPECT_EQ(Probe::heard(), "a.started:7 b.started a.step a.frame a.late");

  // Destroyed in its step, a gets no frame or late call any more. The whole tree is disabled
  // before the first destroyed.
  a.get<Probe>().on["step"] = [&] { destroy(a); };
  runFrames(1);
  EXPECT_EQ(Probe::heard(), "a.step a.disabled b.disabled a.destroyed b.destroyed");
}

TEST(Objects, WhatIsSwitchedOnDuringAPhaseJoinsAtTheNext) {
  Probe& first = spawnNamed("first", "{Probe: {}}").get<Probe>();
  Probe& second = spawnNamed("second", "{Probe: {quiet: [step]}}").get<Probe>();
  runFrames(1);
  second.enable(false);
  // first is silent about frames but still acts in them. second misses the frame phase under way
  // and joins at the late one.
  first.on["frame"] = [&] { second.enable(true); };
  Probe::heard();
  runFrames(1);
  EXPECT_EQ(Probe::heard(), "second.enabled second.late");
}

TEST(Objects, ReferencesReadAsNoneAfterRemovalAlsoWhenTheSlotIsUsedAgain) {
  const Ref<Object> root = spawn("{tag: Npc, children: {Gun: {Probe: {}}}}");
  const Ref<Probe> part = root->at("Gun").get<Probe>();
  // The removal is due after one second, or 60 frames: at 59 the object is still found.
  destroy(root, 5);
  destroy(root, 1);  // the earliest wish wins
  destroy(root, 3);
  runFrames(59);
  EXPECT_EQ(findTagged("Npc").size(), 1u);
  runFrames(1);
  // New objects may take the freed places, and the old references must not come alive with them.
  spawn("{Probe: {}, children: {A: {}, B: {}}}");
  EXPECT_FALSE(root || part);
  EXPECT_TRUE(findTagged("Npc").empty());
}

TEST(Objects, ASlipEndsOnlyItsCallbackAndOneInStartedLeavesTheComponentOff) {
  expectFaults(1);
  Probe& broken = spawnNamed("broken", "{Probe: {quiet: []}}").get<Probe>();
  // link is none here, so using it is the one expected fault. broken then gets no step or frame,
  // while sound goes on undisturbed.
  broken.on["started"] = [&] { broken.link->activate(false); };
  spawnNamed("sound", "{Probe: {quiet: [step, late]}}");
  Probe::heard();
  runFrames(1);
  EXPECT_EQ(Probe::heard(), "broken.started broken.disabled sound.started sound.frame");
}

TEST(Objects, ReparentingKeepsThePoseAndSavesFromADoomedParent) {
  // Scaled by 2 and turned by 90 degrees, Smoke's place (0, 1) becomes (-2, 0), which seen from
  // (3, 0) is the world place (1, 0).
  const Ref<Object> tank = spawn("{scale: 2, children: {Smoke: {place: [0, 1], angle: -90}}}", {3, 0}, 90);
  const Ref<Object> smoke = tank->at("Smoke");
  EXPECT_EQ(smoke->localAngle(), 270);
  destroy(tank);
  // The tank is already doomed but not yet gone, so leaving it now still saves the child.
  smoke->parent(nullptr);
  runFrames(1);
  ASSERT_TRUE(smoke && !tank);
  EXPECT_LT(distance(smoke->place(), {1, 0}), 1e-5);
  EXPECT_EQ(smoke->scale(), (Vec2{2, 2}));
}

TEST(Objects, WhatDisabledSwitchesOnOrCreatesInItsOwnTreeGoesWithIt) {
  const Object& spark = templateFromYaml("{tag: Spark, collider: {circle: 1}}");
  for (const bool removed : {false, true}) {
    Object& tank =
        spawn("{Probe: {}, children: {Lamp: {active: false, tag: Spark, collider: {circle: 1}}, Gun: {Probe: {}}}}");
    // Runs while the tank is being switched off or removed. Neither the lamp it wakes nor the copy
    // it adds may be left among the tags or in the physics.
    tank.at("Gun").get<Probe>().on["disabled"] = [&] {
      tank.at("Lamp").activate(true);
      instantiateIn(spark, tank);
    };
    removed ? destroy(tank) : tank.activate(false);
    runFrames(2);
    EXPECT_TRUE(peekTagged("Spark").empty()) << removed;
    EXPECT_TRUE(overlapCircle({}, 5).empty()) << removed;
  }
}

TEST(Objects, DisabledMayAskForItsObjectBackUnlessThatIsBeingRemoved) {
  Object& tank = spawn("{children: {Lamp: {tag: Lamp, Probe: {}}}}");
  Object& lamp = tank.at("Lamp");
  // The object is only switched off here, so the callback may bring it back at once.
  lamp.get<Probe>().on["disabled"] = [&] { lamp.activate(true); };
  lamp.activate(false);
  EXPECT_TRUE(lamp.isActive());

  // During a removal the same attempt must fail, even by way of the parent or by moving out; the
  // tank alone remains.
  lamp.get<Probe>().on["destroyed"] = [&] {
    tank.activate(false);
    tank.activate(true);
    lamp.parent(nullptr);
  };
  destroy(lamp);
  runFrames(1);
  EXPECT_TRUE(peekTagged("Lamp").empty());
  EXPECT_EQ(rootObjects().size(), 1u);
}

TEST(Objects, WhatAClosingAreaCreatesGoesWithIt) {
  Object& area = spawn("{Probe: {}}");
  Ref<Object> wreck;
  area.get<Probe>().on["destroyed"] = [&] {
    EXPECT_TRUE(closing());
    // Has no parent in the area, and still must not outlive its closing.
    wreck = createObject("wreck");
  };
  closeArea(area);
  runFrames(1);
  EXPECT_TRUE(rootObjects().empty());
  EXPECT_FALSE(closing());
}

TEST(Templates, ReferencesInsideTheTreePointIntoTheCopy) {
  // "./Gun" points into the tree and must lead to the copy's own Gun. test_shell lies outside the
  // tree and stays the shared template.
  Object& source = templateFromYaml("{Probe: {link: ./Gun}, children: {Gun: {Probe: {link: test_shell}}}}");
  Object& copy = instantiate(source, {});
  EXPECT_EQ(copy.get<Probe>().link, copy.at("Gun"));
  EXPECT_EQ(copy.at("Gun").get<Probe>().link, load("test_shell"));
}

TEST(Templates, OwnCopiesAreLinkedAmongThemselvesAndOutliveTheirOwnerByAMinute) {
  Object& shooter = spawn("{Probe: {}}");
  // The linked test_shell is copied too, so changes to blast do not reach the shared template.
  const Ref<Object> shell = ownTemplate(templateFromYaml("{Probe: {link: test_shell}}"), shooter.get<Probe>());
  const Ref<Object> blast = shell->get<Probe>().link;
  EXPECT_NE(blast, load("test_shell"));
  destroy(shooter);
  runSeconds(59);
  EXPECT_TRUE(shell && blast);
  runSeconds(2);
  EXPECT_FALSE(shell || blast);
}

TEST(Time, StepsFollowTheTimeScaleAndSlowMotionIsDrawnSmoothly) {
  Object& flyer = spawnNamed("a", "{body: {velocity: [6, 0]}, Probe: {quiet: [created, enabled, started, late]}}");
  // One step is due and 0.002 seconds are left over, so a single step is heard before the frame.
  loop::frame(kStepTime + 0.002f);
  EXPECT_EQ(Probe::heard(), "a.step a.frame");
  timeScale(0);
  runFrames(1);
  EXPECT_EQ(Probe::heard(), "a.frame");

  // At a quarter of the speed a step is due about every fourth frame, but the drawn place must
  // move in each: 6 / 60 * 0.25 = 0.025.
  timeScale(0.25f);
  runFrames(4);
  for (int i = 0; i < 8; ++i) {
    const float before = flyer.drawnPose().place.x;
    runFrames(1);
    EXPECT_NEAR(flyer.drawnPose().place.x - before, 0.025f, 1e-4);
  }
}

TEST(Numbers, EdgesOfTheHelpers) {
  // Angles begin at north and grow counterclockwise, so west is 90.
  EXPECT_EQ(heading({}, {-1, 0}), 90);
  EXPECT_EQ(heading({1, 1}, {1, 1}, 33), 33);
  // From 350 to 20 the short way leads over 0; 15 of the 30 degrees end at 5.
  EXPECT_EQ(turnToward(350, 20, 15), 5);
  EXPECT_EQ(turnToward(10, 355, 90), 355);
  // Adding 360 to so small a negative number rounds to 360 itself, which must read as 0.
  EXPECT_EQ(wrapAngle(-1e-9f), 0);
  EXPECT_EQ(toInt(-1.9), -1);
  EXPECT_EQ(toInt(1e30), 2147483647);
  EXPECT_EQ(toInt(NAN), 0);
  // With the limits crossed the lower one wins, as the first does for the random helpers below.
  EXPECT_EQ(clamp(0, 5, 2), 5);
  EXPECT_EQ(scaleByLevel(360, 4), 504);
  EXPECT_EQ(scaleByLevel(1300, 21), 4029);
  EXPECT_NEAR(HalfAngle::of(300).angle(), 300, 1e-3);
  EXPECT_EQ(randomInt(5, 2), 5);
  EXPECT_EQ(randomFloat(5, 2), 5);
}
