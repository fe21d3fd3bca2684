// The ninth apostle as a player meets it. He has the stick, the keys and the buttons, and is spared the long drives.
#include "areas/newcomer.h"
#include "core/Game_EventTimer.h"
#include "dialogue/visiting.h"
#include "enemies/arena.h"
#include "hero/on_foot.h"
#include "hud/Steering.h"
#include "party/party.h"

namespace {

// Finds a boss by its Kill key, at whatever depth below the root objects it sits. Units that have
// not started are passed over, and if several match, the last one wins. It throws when there is
// none, so the result needs no null test, but the reference is good only while that unit exists.
const Enemy& boss(const std::string& Kill) {
  Enemy* found = nullptr;
  for (Object* unit : rootObjects())
    unit->eachBelow<Enemy>([&](Enemy& enemy) {
      if (enemy.Kill == Kill && enemy.hasStarted()) found = &enemy;
    });
  if (!found) throw std::runtime_error("there is no " + Kill);
  return *found;
}

struct NinthApostle : testing::Test, Newcomer {
  // A tank with the parts of the first bounties, the best weapon from the chests of Ur, and company.
  void setOut() {
    hireByKeys({"Leo", "Kalan", "Luka"});
    beginNewGame(1);
    for (const char* part : {"Chassis", "Zhupao", "Fupao", "Se", "Power"})
      play(join("protected TankWeaponList_", part, "0_Lv 6"));
    play(R"(protected TankWeaponList_Zhupao0_Id "Zhupao2"
protected TankWeaponList_Fupao0_Id "Fupao3"
protected TankWeaponList_Se0_Id "Se4"
protected TankWeaponList_Power0_Id "Power4"
protected TankWeaponList_Chassis0_Id "Chassis3"
protected TankWeaponList_Chassis0_UseExp_Lv 10
protected Items_Armoredbag3 40
plain QuickKey_1_Tank "Items_Armoredbag3"
protected Items_hp3 20
plain QuickKey_2_Tank "Items_hp3"
protected Gold 90000
protected Hunter_Lv 6
protected Hunter_GaE 50
protected Human_Weapon_3_Have 1
plain Human_Weapon_Num 3
plain Hp 99999
plain FeederTask_00004_Save 9999
plain Task_Main_ID 34
travel Scene_Lado OutDian_Scene_Lado_To_Out)");
    Player::ReTurn = true;
    wait(4);
    shop({{0, -9}});
  }

  // The stick speaks of the screen, which is turned inside the fortress.
  static void steer(Vec2 way) { input::feed::stick(normalized(rotated(way, -viewAngle()))); }

  // Corrects the stick every tenth of a second and stops at 0.3 from the goal, after the given
  // seconds or once InTown is set. It does not report which of these it was, so callers check for
  // themselves where he ended up.
  void walk(Vec2 goal, float longest) {
    for (float left = longest; left > 0 && distance(Game::Player_Pos, goal) > 0.3f && !Game::InTown; left -= 0.1f) {
      // The direction is given in the world, and steer turns it by minus the view angle: with the
      // view turned by 180 degrees, a way of (0, 1) becomes (0, -1) on the stick.
      steer(goal - Game::Player_Pos);
      wait(0.1f);
    }
    input::feed::stick({});
  }

  void climb(Vec2 hatch, const std::string& area) {
    // Something may hold him up before the hatch, so each of the five tries plans the way anew
    // from where he stands.
    for (int tries = 0; tries < 5 && !Game::InTown && !standsIn(area); ++tries) {
      pathfinder.forget();  // guards come and fall
      for (const Vec2 point : pathfinder.wayTo(hatch, 0.5f)) walk(point, 5);
      walk(hatch, 3);
    }
    ASSERT_TRUE(runUntil([&] { return standsIn(area); }, 10)) << report("not in " + area);
    wait(3.2f);  // gates sleep after an arrival
  }

  // He leaves the tank behind the fortress and runs after its rope.
  void climbAboard() {
    const Object& fortress = boss("Boss_Apostle9").object();
    const Vec2 behind = fortress.toWorld({0, -16});
    play(join("at ", behind.x, ' ', behind.y));
    overhear();
    EXPECT_EQ(quest(10), 3);
    play("key Tab\nwait 1");
    // The fortress may move while he runs, so the point at its tail is worked out again for every
    // walk of one second, for about a minute at most.
    for (int second = 0; second < 60 && !Game::InTown; ++second) walk(fortress.toWorld({0, -9.8f}), 1);
    ASSERT_TRUE(runUntil([] { return standsIn("Scene_Apostle9_inRoom1F"); }, 10)) << report("no rope");
    // On the screen he is still at its tail.
    const Vec2 tail = rotated({0, -1}, plain().getFloat("Apostle9_V3_rotZ"));
    // Both vectors have length one, so their dot product is the cosine of the angle between them,
    // and 0.9 allows about 26 degrees.
    EXPECT_GT(dot(tail, normalized(rotated(Game::Player_Pos, -viewAngle()))), 0.9f);
  }

  // Round them, against their look, with whatever strength he has.
  void putOutItsEyes() {
    const Enemy& eyes = boss("Boss_Apostle9_eyes");
    const RoleAttributes& own = Player_1::own()->stats();
    float side = 90;
    for (const float end = seconds + 300; seconds < end && !eyes.Dead && !Game::Dead; wait(0.1f)) {
      if (UI_NpcSay::NpcSay_on) play("key Space");
      const Vec2 toHim = Game::Player_Pos - eyes.object().place();
      // The way round is chosen again only beyond these bounds. Inside them he keeps the last one,
      // so he does not turn back and forth whenever the eyes look elsewhere.
      if (Game::Player_Pos.y > 2.5f || std::abs(Game::Player_Pos.x) > 8.5f)
        side = angleBetween(eyes.object().at("Head").angle(), heading({}, toHim)) > 0 ? 90 : -90;
      // Circles at a distance of six. At eight the second term is toHim times -2, sixteen long and
      // inward, against eight for the sideways part. At six it is zero and only the circling is
      // left.
      steer(rotated(toHim, side) + toHim * (6 - length(toHim)));
      play(own.Mp >= Player_1::Skill_Mp ? "key K" : "key J 0.05");
    }
    input::feed::stick({});
    ASSERT_TRUE(eyes.Dead) << report("they still see");
  }

  void board() {
    closeTips();
    const Vec2 beside = tank().object().place() + Vec2{1.2f, 0};
    play(join("at ", beside.x, ' ', beside.y, "\nwait 0.5\nkey Tab\nwait 1"));
    ASSERT_EQ(Game::User_Num, kOwnTank);
  }

  // In a circle about it, as wide as its legs.
  void beatIt() {
    const Enemy& fortress = boss("Boss_Apostle9");
    for (const float end = seconds + 600; seconds < end && !fortress.Dead && !Game::Dead; wait(0.1f)) {
      const Vec2 toHim = Game::Player_Pos - fortress.object().place();
      // Here the radius is 14 and both parts start from a direction of length one. At 19 units the
      // inward part is 5 * 0.4 = 2 against 1 sideways, so he comes back in.
      steer(rotated(normalized(toHim), 90) + normalized(toHim) * (14 - length(toHim)) * 0.4f);
      // setOut has put Items_Armoredbag3 on this key and Items_hp3 on the next. The margins of
      // 2000 and 3000 keep small losses from using one up.
      if (stats().Sp < stats().Sp_max - 2000) play("key 1");
      if (stats().Hp < stats().Hp_max - 3000) play("key 2");
      // Pressed only while this weapon is not on. The main gun and the missiles below must also be
      // able to fire and have rounds left.
      if (!tank().Fire_Weapon_on[kMachineGun]) play("key K");
      for (const auto& [slot, key] : {std::pair{kMainGun, "key J"}, {kMissiles, "key L"}})
        if (tank().Fire_Weapon_can[slot] && !tank().Fire_Weapon_on[slot] && tank().Bullet_Weapon[slot] > 0) play(key);
    }
    input::feed::stick({});
    ASSERT_TRUE(fortress.Dead) << report("it still walks");
  }
};

TEST_F(NinthApostle, IsHuntedFromTheFirstWordToTheLast) {
  setOut();
  play("travel Scene_UrDesert OutDian_Scene_UR_To_UrDesert\nwait 1\nkey Tab\nwait 1");
  talkTo(33);
  EXPECT_EQ(quest(10), 2);
  overhear();
  EXPECT_EQ(quest(10), 3);
  board();
  climbAboard();

  talkTo(3);
  // The hatches upward lie at opposite ends from floor to floor, so he has to cross each room. The
  // way down, once the eyes are out, alternates in the same manner.
  climb({0, -8.4f}, "Scene_Apostle9_inRoom2F");
  climb({0, 8.4f}, "Scene_Apostle9_inRoom3F");
  climb({0, -8.4f}, "Scene_Apostle9_inRoom4F");
  climb({0, 8.4f}, "Scene_Apostle9_inRoom5F");
  walk({0, -1.5f}, 10);
  putOutItsEyes();
  EXPECT_EQ(quest(10), 4);
  wait(5);
  closeTips();
  climb({0, 6.6f}, "Scene_Apostle9_inRoom4F");
  climb({0, -8.4f}, "Scene_Apostle9_inRoom3F");
  climb({0, 8.4f}, "Scene_Apostle9_inRoom2F");
  climb({0, -8.4f}, "Scene_Apostle9_inRoom1F");

  // The captains want nobody else along. Whoever has to go does not take it ill.
  climb({0, 8.8f}, "Scene_UrDesert");
  readOn();
  EXPECT_EQ(quest(10), 5);
  for (const char* captain : {"Nina", "Louis", "Kaluo"}) EXPECT_TRUE(Game_Team::isHired(captain)) << captain;
  for (const char* friends : {"Leo", "Kalan", "Luka"}) {
    EXPECT_FALSE(Game_Team::isHired(friends)) << friends;
    EXPECT_GE(plain().getInt(Game_Team::key(friends, "feel")), 60) << friends;
  }

  board();
  beatIt();
  readOn();
  EXPECT_EQ(quest(10), 9999);
  EXPECT_EQ(Game_Team::Apc_ComeBack_Max, 0);
  play("expect protected TankWeaponList_Cpu1_Id == \"Cpu5\"");

  // From now on each of them comes along for the asking.
  wait(6);
  closeTips();
  play("key Tab\nwait 1\ntravel Scene_NewGrey_inRoom OutDian_Scene_NewGrey_Down_To_NewGrey_inRoom_Down");
  talkTo(11);
  play("travel Scene_NewGrey_CityB3F OutDian_Scene_NewGrey_Lift_To_NewGrey_CityB3F");
  talkTo(37);
  talkTo(39);
  for (const char* captain : {"Nina", "Louis", "Kaluo"}) EXPECT_TRUE(Game_Team::isHired(captain)) << captain;
}

struct WalkingFortress : testing::Test, Arena {
  static Vec2 storedPlace() { return {plain().getFloat("Apostle9_V3_x"), plain().getFloat("Apostle9_V3_y")}; }
};

TEST_F(WalkingFortress, GoesOnFromWhereItWasLeftAndNothingHurtsItWhileItSees) {
  // Stored before the fortress is added, since it takes its place from these keys and not from the
  // spawn point (0, 5).
  plain().setFloat("Apostle9_V3_x", 60);
  plain().setFloat("Apostle9_V3_y", -50);
  const Ref<Enemy> fortress = add("Npc_Boss_Apostle9", {0, 5});
  EXPECT_LT(distance(fortress->object().place(), {60, -50}), 0.1f);
  EXPECT_TRUE(statsOf(*fortress).IsInvincible);
  runSeconds(40);  // it rests before its first way
  const Vec2 place = fortress->object().place();
  EXPECT_GT(distance(place, {60, -50}), 5);
  // It has walked more than five units by now, so the two agree only if it stores its place as it
  // goes.
  EXPECT_LT(distance(place, storedPlace()), 1);

  // Its rope is for people, and only until its eyes are out.
  const auto isOpen = [&](int body) {
    Game::User_Num = body;
    runFrames(2);
    return fortress->object().at("Tail/Door/Way").isActive();
  };
  EXPECT_FALSE(isOpen(kOwnTank));
  EXPECT_TRUE(isOpen(kHunter));
  // Set only after the rope was seen open for the hunter. With this timer running the same hunter
  // finds it shut, and the fortress is no longer invincible.
  Game_EventTimer::Boss_Apostle9_eyes_Timer = 3600;
  EXPECT_FALSE(isOpen(kHunter));
  EXPECT_FALSE(statsOf(*fortress).IsInvincible);
}

TEST(FortressCore, ItsBulkheadShutsBehindWhoeverShootsOnArrival) {
  startOnFoot();
  play("travel Scene_Apostle9_inRoom5F OutDian_Scene_Apostle9_inRoom4F_To_Apostle9_inRoom5F\nwait 1");
  const Object& slab = Game::Scene_TagObj->at("Bulkhead/Rail/Slab");
  findTagged(Tag::Npc).at(0)->get<RoleAttributes>().BeHit_On = true;
  runSeconds(2);
  readOn();
  runSeconds(3);
  EXPECT_TRUE(slab.isActive());
  play("stick toward 0 0 1\nwait 3\nstick off");
  EXPECT_LT(Game::Player_Pos.y, 3.5f);
}

TEST_F(WalkingFortress, FindsTheCaptainsWithWhoeverComesBackAloneAfterADefeat) {
  setQuest(10, 5);
  Game_EventTimer::Boss_Apostle9_eyes_Timer = 1800;
  plain().setFloat("Apostle9_V3_x", 0);
  plain().setFloat("Apostle9_V3_y", 20);
  // The round with a friend has to come first. In the second the captains join, and in the other
  // order they would already be hired when the friend is there.
  for (const bool hasFriend : {true, false}) {
    plain().setInt(Game_Team::key("Leo", "on"), hasFriend);
    const Enemy& fortress = add("Npc_Boss_Apostle9", {0, 20});
    runSeconds(2);
    EXPECT_EQ(Game_Team::isHired("Leo"), hasFriend);
    for (const char* captain : {"Nina", "Louis", "Kaluo"}) EXPECT_NE(Game_Team::isHired(captain), hasFriend) << captain;
    destroy(fortress.object());
  }
}

TEST_F(WalkingFortress, ItsDeadEyesKeepTheirPoseAndRepeatThemselves) {
  Game_EventTimer::Boss_Apostle9_eyes_Timer = 1800;
  // The timer above makes the eyes arrive dead, and this stored angle is the pose that their head
  // has to take.
  plain().setFloat("Save_All_rot_z", 35);
  const Ref<Enemy> eyes = add("Npc_Boss_Apostle9_eyes", {0, 7});
  runSeconds(3);
  EXPECT_EQ(eyes->object().tag(), Tag::Scene);
  EXPECT_NEAR(eyes->object().at("Head").localAngle(), 35, 0.01f);
  EXPECT_FALSE(eyes->Seeing);
  Component& touched = *eyes;
  touched.pressed();
  EXPECT_EQ(UI_NpcSay::NpcSay_Num, 9036);
}

}  // namespace
