// The first hour in the real areas. The tank is put from place to place and kept supplied, and its prey is weakened;
// the kills, the gates and the talks are the game's own.
#include "combat/hit/RoleAttributes.h"
#include "core/view/ShakeCamera.h"
#include "core/yard.h"
#include "dialogue/FeederTask_all.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/draw/camera.h"
#include "vehicles/Player.h"

class MainQuest : public testing::Test {
 protected:
  static constexpr int kMachineGun = 1;
  std::vector<int> heard;  // the scripted conversations, in order

  static int stage() { return plain().getInt(FeederTask_all::MainKey); }
  static void put(Vec2 place) { play(join("at ", place.x, " ", place.y)); }

  // Reads whatever is on the screen to its end.
  void listen(const std::string& answer = "") {
    for (int i = 0; i < 40 && (UI_NpcSay::NpcSay_on || UI_All::Panel_3Jqv_Tip_on); ++i) {
      runSeconds(0.3f);
      const int id = UI_NpcSay::NpcSay_Num;
      if (id != 0 && (heard.empty() || heard.back() != id)) heard.push_back(id);
      if (UI_All::Panel_3Jqv_Tip_on)
        play("press \"确定\"");
      else if (!runScript("press \"" + answer + "\"").empty())
        play("key Space");
    }
  }

  void visit(Vec2 place) {
    put(place);
    runSeconds(0.5f);
    listen();
  }

  void arriveIn(const std::string& area) {
    if (runUntil([] { return UI_fire::UI_open; }, 3)) {  // a town's page
      runSeconds(2);
      listen();
      play("key Escape\nwait 2");
    }
    ASSERT_TRUE(runUntil([&] { return standsIn(area); }, 15)) << area;
    listen();
    runSeconds(3.5f);  // until the gates are awake
    listen();
  }

  void pass(Vec2 gate, const std::string& area) {
    put(gate);
    const auto steers = [](int heading) {  // in a fight the gate heeds only who wants to leave
      play(join("stick ", heading, " 0.1"));
      return runUntil([] { return Game::InTown; }, 4);
    };
    ASSERT_TRUE(steers(0) || steers(180) || steers(90) || steers(270)) << "the gate to " << area;
    play("stick off");
    arriveIn(area);
  }

  void visitTown() { pass({0, -10}, "Scene_Lado"); }

  void talkToLuka(const std::string& answer = "") {
    put({5, -13.5f});
    play("wait 1\nkey E\nwait 0.2");
    listen(answer);
  }

  static Ref<Object> living(const std::string& name) {
    for (Object* unit : peekTagged(Tag::Npc))
      if (const auto* stats = unit->find<RoleAttributes>(); stats && stats->Name == name && stats->Hp > 0) return unit;
    return {};
  }

  // Fights these with the machine gun, one after the other, until the stage ends or none is left.
  void hunt(const std::string& name, Vec2 ground) {
    visit(ground);
    runSeconds(1.5f);  // those in sight of it appear
    const int from = stage();
    for (int round = 0; round < 400 && stage() == from && !Game::InTown; ++round) {
      const Ref<Object> prey = living(name);
      if (!prey) break;
      if (distance(Game::Player_Pos, prey->place()) > 6) put(moveToward(prey->place(), Game::Player_Pos, 1.5f));
      if (round % 10 == 9) put(prey->place() + direction(float(round) * 40) * 1.5f);  // there was a rock between them
      Game::TagLock_NpcObj = prey;
      prey->get<RoleAttributes>().Hp = 1;
      RoleAttributes& tank = Game::Player_obj->get<RoleAttributes>();
      tank.Hp = tank.Hp_max;
      tank.Sp = tank.Sp_max;
      Game::Player_obj->get<Player>().Bullet_Weapon[kMachineGun] = 560;
      if (!Game::Player_obj->get<Player>().Fire_Weapon_on[kMachineGun]) play("key K");
      runSeconds(0.5f);
      listen();
    }
    runSeconds(0.2f);
    listen();
  }
};

TEST_F(MainQuest, InTheFirstFightsAnEmptyTankKeepsItsShells) {
  play("protected Name \"阿铁\"\nstart world");
  arriveIn("Scene_Start");
  play("key Tab\nwait 1");
  ASSERT_EQ(Game::User_Num, kHunter);
  visit({2, 0});
  put({14, 0});
  ASSERT_TRUE(runUntil([] { return UI_NpcSay::NpcSay_on; })) << "the war dog sees him";
  listen();
  EXPECT_EQ(heard, (std::vector<int>{10002, 10003}));
  EXPECT_FALSE(Player::own()->Fire_Weapon_on[kMachineGun]);
}

TEST_F(MainQuest, RunsFromThePrologueToTheClosedForestGate) {
  play("protected Name \"阿铁\"\nstart world");
  arriveIn("Scene_Start");
  for (const float x : {-22, -15, 2}) visit({x, 0});
  bool& gunFires = Game::Player_obj->get<Player>().Fire_Weapon_on[kMachineGun];
  EXPECT_TRUE(gunFires);
  gunFires = false;  // as when he climbs out and in
  put({14, 0});
  ASSERT_TRUE(runUntil([] { return UI_NpcSay::NpcSay_on; })) << "the war dog sees the tank";
  listen();
  EXPECT_TRUE(gunFires);
  hunt("荒野战狗", {14, 0});
  arriveIn("Scene_Lado");
  ASSERT_EQ(stage(), 1);

  visitTown();
  ASSERT_EQ(stage(), 2);
  hunt("巨蚁", {0, 20});
  ASSERT_EQ(stage(), 3);

  pass({35, -31}, "Scene_Lado_AntB1F");
  ASSERT_EQ(stage(), 4);
  visit({10, -18});
  play("stick 90 1\nuntil area Scene_Lado_AntB2F within 20\nstick off");  // the boulder is gone
  arriveIn("Scene_Lado_AntB2F");
  visit({9, -5});
  ASSERT_TRUE(runUntil([] { return stage() == 5; }));
  listen();
  pass({-24, 17}, "Scene_Lado_AntB1F");
  pass({-26, 18}, "Scene_Lado");
  visitTown();
  ASSERT_EQ(stage(), 6);

  pass({35, -31}, "Scene_Lado_AntB1F");
  hunt("金蚁", {2, 10});
  pass({26, -18}, "Scene_Lado_AntB2F");
  hunt("金蚁", {-10, 0});
  ASSERT_EQ(stage(), 7);

  pass({-24, 17}, "Scene_Lado_AntB1F");
  pass({-26, 18}, "Scene_Lado");
  pass({0, 48}, "Scene_Lado_North1");
  visit({0, -27});
  ASSERT_EQ(stage(), 8);
  EXPECT_EQ(secure().getInt("Items_Map"), 1);
  hunt("NR侦查车", {0, -21});
  ASSERT_EQ(stage(), 9);
  EXPECT_EQ(secure().getInt("Items_Map"), 0);

  pass({0, -36}, "Scene_Lado");
  talkToLuka("是的");
  ASSERT_EQ(stage(), 10);
  pass({0, 48}, "Scene_Lado_North1");
  hunt("重甲坦克", {0, -2});
  ASSERT_EQ(stage(), 11);
  pass({0, -36}, "Scene_Lado");
  talkToLuka();
  ASSERT_EQ(stage(), 12);
  runSeconds(1.5f);
  EXPECT_FALSE(Game::IsUse_obj) << "Luka has run off";

  visitTown();
  ASSERT_EQ(stage(), 13);
  play("at -42 13\nstick 270 1\nuntil text \"森林小径\" within 15");
  EXPECT_EQ(heard,
            (std::vector{10000, 10001, 10002, 10003, 10004, 20001, 20002, 20003, 20004, 20005, 20006, 20007, 20008}));
}

TEST_F(MainQuest, TheDistantGunsShakeTheViewWhileTheWorldStandsStill) {
  startInYard();
  UI_NpcSay::Say(20003);
  runSeconds(0.3f);
  const Vec2 view = Camera::main()->object().place();
  runFrames(1);
  EXPECT_TRUE(Game::ActionStop);
  EXPECT_NE(Camera::main()->object().place(), view);
  runSeconds(1);
  EXPECT_FALSE(ShakeCamera::Zhendong);
}
