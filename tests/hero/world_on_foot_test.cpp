// What the world has for a hunter on foot.
#include <algorithm>

#include "combat/shots/Bullet_ThrowHit.h"
#include "core/Game_ToScene.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/input.h"
#include "engine/ui/interface.h"
#include "hero/on_foot.h"
#include "hud/buttons/QuickItems.h"
#include "items/Game_Items.h"
#include "items/Human_Weapon_all.h"
#include "items/Items_Collection_GetBox.h"
#include "party/Game_Team.h"
#include "vehicles/harbour.h"

TEST(OnFoot, EveryKindOfSpotYieldsToTheUseButton) {
  startOnFoot();
  for (const char* tool : {"Items_FishingRod", "Items_Bait"}) Game_Items::Get_Items(tool, 1, false);
  for (const char* kind : {"grass", "plants", "fungus", "ore", "crystals", "scrap", "fish"}) {
    Object& spot = spawn(join("spot_", kind), {0, 1});
    const std::vector<std::string> yields = spot.get<Items_Collection_GetBox>().GetItems;
    const auto held = [&] {
      int sum = 0;
      for (const std::string& item : yields) sum += Game_Items::GetNum(item);
      return sum;
    };
    const int before = held();
    play("wait 0.3\nkey E");
    EXPECT_TRUE(runUntil([&] { return held() > before; }, 12)) << kind;
    destroy(spot);
    UI_All::OpenOrClose_UI(UI_All::Everything, false);
  }
}

TEST(OnFoot, MedicineHealsAndTheAwakeningDrugSlowsTheWorldButNotHim) {
  startOnFoot();
  hunter().stats().Hp = 1000;
  for (const auto& [item, key] : {std::pair{"Items_Human_Hp1", "1"}, {"Items_Human_Power", "2"}}) {
    Game_Items::Get_Items(item, 1, false);
    plain().setText(QuickItems::bindingKey(*parseInt(key)), item);
    play(join("wait 1\nkey ", key, "\nwait 0.2"));
    EXPECT_EQ(Game_Items::GetNum(item), 0);
  }
  EXPECT_GT(hunter().stats().Hp, 1300);

  input::feed::key(Key("LeftShift"), true);
  play("wait 0.2\nkey W 2");
  EXPECT_FLOAT_EQ(timeScale(), 0.1f);
  EXPECT_NEAR(hunter().object().place().y, Player_1::Human_MoveSpeed, 0.2f);  // half his pace in a tenth of the time
  runSeconds(5);
  EXPECT_EQ(timeScale(), 1);  // the gauge is empty
}

TEST(OnFoot, InTownTheAttackButtonRunsAndTheDoorsAreLocked) {
  startOnFoot();
  Game::Safe_on = UI_fire::KeyCode_ReTurn_on = true;
  play("wait 0.1\nkey W 2");
  EXPECT_NEAR(Game::Player_Pos.y, 1.5f, 0.1f);
  spawn("gate_door", {0, 7});
  play("stick 0 1\nkey J 2");
  EXPECT_NEAR(Game::Player_Pos.y, 4.5f, 0.1f);
  EXPECT_TRUE(peekTagged(Tag::ApcHit).empty());
  play("until text \"门锁着\" within 4");
}

TEST(OnFoot, RunningFromOneCleanTownIntoAnotherHeNeitherChokesNorShoots) {
  startOnFoot();
  Game::Safe_on = UI_fire::KeyCode_ReTurn_on = true;
  input::feed::key(Key("J"), true);
  runSeconds(0.5f);
  Game_ToScene::GoScene("Scene_Lado_inRoom", "OutDian_Scene_Lado_To_Lado_inRoom", kOnFootOnly, kArea);
  int lowest = hunter().Human_HpMax;
  bool shot = false;
  ASSERT_TRUE(runUntil([&] {
    lowest = std::min(lowest, hunter().stats().Hp);
    shot |= Player_1::Hit_on;
    return standsIn("Scene_Lado_inRoom");
  }));
  EXPECT_EQ(lowest, hunter().Human_HpMax);
  EXPECT_FALSE(shot);
}

TEST(OnFoot, ThePadsButtonThatTalksAlsoGoesOnAndClosesATip) {
  startOnFoot();
  UI_NpcSay::Say(10006);
  for (int line = 0; line < 6; ++line) play("wait 0.5\nkey JoystickButton0");
  EXPECT_FALSE(UI_NpcSay::NpcSay_on);
  UI_All::Tip("获得 军刀");
  play("until text \"获得 军刀\" within 1\nkey JoystickButton0\nuntil no text \"获得 军刀\" within 0.5");
}

TEST(OnFoot, HeWalksAndShootsByTouch) {
  plain().setInt("KeyCode_Num", kJoystick);
  startOnFoot();
  const Vec2 stick{180, 536};
  input::feed::pointer(0, stick, true);
  runFrames(2);
  input::feed::pointer(0, stick + Vec2{150, 0}, true);
  runSeconds(1);
  EXPECT_NEAR(Game::Player_Pos.x, 1.5f, 0.2f);

  input::feed::pointer(1, *ui::findButton("Skill"), true);
  runFrames(3);
  EXPECT_EQ(peekTagged(Tag::ApcHit).size(), 1u);  // before the finger is lifted
  runSeconds(2);
  input::feed::pointer(1, *ui::findButton("Skill"), false);
  runFrames(3);
  EXPECT_FALSE(Player_1::Firing);  // and not again then
}

TEST(OnFoot, TheKeyThatDroveTheTankMovesHimNotButAnotherDoes) {
  startInYard();
  const auto hold = [](const char* key, float seconds) {
    input::feed::key(Key(key), true);
    runSeconds(seconds);
    return Game::Player_Pos;
  };
  hold("W", 0.5f);
  Game::Tab_OffOn = true;
  const Vec2 out = hold("W", 0.2f);
  EXPECT_LT(distance(hold("W", 1), out), 0.1f);
  EXPECT_LT(hold("A", 1).x, out.x - 0.5f);
}

TEST(OnFoot, APadFightsWithoutAnySettingUnlessItsButtonWasGivenAway) {
  plain().setText("SetKey_LockTag_Cancel", "JoystickButton1");
  plain().setText("SetKey_NextSay", "JoystickButton2");  // that one is only read in a talk
  startOnFoot();
  play("key JoystickButton2 0.5");
  EXPECT_EQ(peekTagged(Tag::ApcHit).size(), 4u);
  play("key JoystickButton1\nwait 0.5");
  EXPECT_EQ(Game::Player_Pos, Vec2());
}

TEST(OnFoot, HeHangsOnWhatIsTooHeavyAndLeapsBackFromIt) {
  startOnFoot();
  spawn("{tag: Scene, body: {mass: 500}, collider: {circle: 0.5}, Scene_Catch_obj: {}}", {0, 0.85f});
  play("wait 0.5\nkey O\nwait 0.2\nkey S 0.5");
  ASSERT_TRUE(Game::IsScene_Catch_on && Game::IsScene_Catch_IsBeCatch);
  EXPECT_LT(length(Game::Player_Pos), 0.1f);
  play("key J\nwait 1.5");
  EXPECT_LT(Game::Player_Pos.y, -1);
}

TEST(OnFoot, HeCarriesAnAntSlowlyAndThrowsIt) {
  startOnFoot();
  Object& ant = spawn("Npc_ant_1", {0, 1});
  ASSERT_TRUE(runUntil([] { return bool(Game::IsScene_Catch_obj); }));
  play("wait 0.2\nkey O\nwait 0.3");
  ASSERT_TRUE(Game::IsScene_Catch_on);
  EXPECT_LE(Player_1::Human_MoveSpeed, 0.75f);

  play("key J\nwait 0.1");
  EXPECT_FALSE(Game::IsScene_Catch_on);
  EXPECT_EQ(ant.get<Bullet_ThrowHit>().AtkValue, toInt(ant.get<Body>().mass * 5 + 100));
}

TEST(OnFoot, ThePositioningFaxCarriesHimBackOnce) {
  startOnFoot();
  hunter().object().place({7, 8});
  Human_Weapon_all::SetAndGoFixedPointFax();
  play("expect text \"记录坐标\"\ntravel Scene_TestCellar OutDian_Test");
  Human_Weapon_all::SetAndGoFixedPointFax();
  ASSERT_TRUE(runUntil([] { return standsIn("Scene_TestYard"); }));
  EXPECT_EQ(Game::Player_Pos, (Vec2{7, 8}));
  EXPECT_EQ(plain().getText("Scene_FixedPointFax"), "");

  Human_Weapon_all::SetAndGoFixedPointFax();
  Human_Weapon_all::SetAndGoFixedPointFax();
  EXPECT_TRUE(shows("使用间隔中..[ "));
}

TEST(OnFoot, AShipNamesEveryReasonWhyThePartyCannotBoard) {
  startInHarbour(2);
  leaveTheTank();
  secure().setInt("Ship2_Have", 0);
  ship().Have = false;
  play("at 0.5 0");
  play("wait 0.2\nkey Tab\nwait 0.2\nexpect text \"没有使用权限\"\nkey Escape");

  ship().Have = true;
  Game_Team::Apc[1] = spawn("{RoleAttributes: {Name: 机器人, IsMechanics: true}}", {6, 0});
  Game_Team::Apc_ComeBack_Max = 1;
  play("wait 0.2\nkey Tab\nwait 0.2");
  for (const char* reason : {"：超过乘坐上限[2/1]", "机器人：无法乘载载具", "机器人：距离过远"})
    EXPECT_TRUE(shows(reason)) << reason;
  EXPECT_EQ(Game::User_Num, kHunter);
}
