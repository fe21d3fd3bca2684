#include "areas/objects/DeviceMemory.h"
#include "areas/objects/Scene_Catch_obj.h"
#include "areas/objects/Scene_Device.h"
#include "areas/objects/Scene_Use_obj.h"
#include "core/Game_ToScene.h"
#include "core/Locations.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/draw/camera.h"
#include "hero/on_foot.h"
#include "menus/popups/UI_Scene_Lift.h"
#include "menus/popups/UI_Scene_Transfer.h"
#include "party/allies/Apc_RwSister.h"

namespace {

Object& part(const char* path) { return Game::Scene_TagObj->at(path); }

void standAt(Vec2 place, float angle = 0) {
  Game::Player_obj->pose(place, angle);
  runSeconds(0.3f);
}

void enterWorks() {
  startOnFoot();
  play("travel Scene_TestWorks OutDian_TestWorks\nwait 2");
}

void operate(const char* device) {
  standAt(part(device).place() - Vec2{0, 1});
  play("key E\nuntil text \"是否进入操作？\" within 1");
  Game::Game_AllReTurn();
  play("wait 0.2\npress \"是的\"\nwait 0.3");
}

}  // namespace

TEST(Switches, OnFootOnlyTheOneAheadIsUsed) {
  startOnFoot();
  auto &ahead = spawn("lever", {0, 1}).get<Scene_Use_obj>(), &beside = spawn("lever", {1, 0}).get<Scene_Use_obj>();
  play("wait 1\nkey E\nwait 1");
  EXPECT_TRUE(ahead.on && !beside.on);

  standAt({}, -90);
  play("key E\nwait 1\nkey E\nwait 1\nkey E\nwait 1");
  EXPECT_TRUE(ahead.on && beside.on);
}

TEST(Switches, AClickOnTheSignPullsTheLeverAndSendsNobodyThere) {
  startOnFoot();
  for (const float way : {1, -1}) {  // north of it he stands under the sign himself
    standAt({}, way > 0 ? 0 : 180);
    const auto& lever = spawn("lever", {0, way}).get<Scene_Use_obj>();
    ASSERT_TRUE(runUntil([&] { return Game::IsUse_obj == lever.object(); }, 3));
    const Vec2 sign = Camera::main()->toScreen(lever.object().place() + Vec2{0, 1});
    play(join("tap ", sign.x, ' ', sign.y, "\nwait 0.1"));
    EXPECT_TRUE(lever.on);
    EXPECT_FALSE(Game::Running_OnClick);
  }
}

TEST(Grabbing, TheLightIsCarriedAndTheFixedIsClungTo) {
  startOnFoot();
  Object& crate = spawn("breakable_crate", {0, 0.75f});
  ASSERT_TRUE(runUntil([&] { return Game::IsScene_Catch_obj == crate; }, 3));
  standAt({}, 180);
  EXPECT_FALSE(Game::IsScene_Catch_obj) << "he looks away";
  standAt({});
  Game::IsScene_Catch_on = true;
  standAt({5, 5});
  EXPECT_LT(distance(crate.place(), Game::Player_Pos), 1);

  Game::IsScene_Catch_on = false;
  runFrames(1);
  Object& wreck = spawn("breakable_car", {10, 1.4f});
  standAt({10, 0});
  ASSERT_TRUE(runUntil([&] { return Game::IsScene_Catch_obj == wreck; }, 3));
  Game::IsScene_Catch_on = true;
  wreck.move({3, 0});
  runFrames(2);
  EXPECT_NEAR(Game::Player_Pos.x, 13, 0.1f);
  EXPECT_LT(distance(crate.place(), {5, 5}), 1.5f);
}

TEST(Grabbing, OnlyAnEnemyBreaksFree) {
  startOnFoot();
  Object& foe = spawn(
      "{tag: Apc, body: {mass: 1}, collider: {circle: 0.3}, Scene_Catch_obj: {}, RoleAttributes: {Hp: 9}}", {0, 0.7f});
  ASSERT_TRUE(runUntil([&] { return Game::IsScene_Catch_obj == foe; }, 3));
  Game::IsScene_Catch_on = true;
  EXPECT_FALSE(runUntil([] { return !Game::IsScene_Catch_on; }, 20));
  foe.tag(Tag::Npc);
  EXPECT_TRUE(runUntil([] { return !Game::IsScene_Catch_on; }, 60));
  EXPECT_FALSE(runUntil([] { return bool(Game::IsScene_Catch_obj); }, 0.9f));
}

TEST(Devices, APricedBankStartsOnceAndSharesItsSwitches) {
  enterWorks();
  auto &bank = part("Bank").get<Scene_Device>(), &twin = part("FarBank").get<Scene_Device>();
  secure().setInt("Items_NuclearBattery", 1);
  operate("Bank");
  play("expect text \"核能电池 ×2\"\npress \"启动\"\nuntil text \"条件不足\" within 1\nkey Escape\nwait 0.3");
  secure().setInt("Items_NuclearBattery", 5);
  play("press \"启动\"\nwait 0.3\nkey Escape\nwait 0.3\npress \"关闭\"\nwait 0.3\nexpect text \"光栅关闭\"");
  EXPECT_EQ(secure().getInt("Items_NuclearBattery"), 3);
  EXPECT_FALSE(part("Beams/Bar").isActive() || twin.isSwitchedOn(2));
  EXPECT_EQ(plain().getText("TestDoor_state"), "01000");

  bank.CanSet = false;
  play("press \"开启\"\nuntil text \"无法更改\" within 1");
  twin.setSwitch(2, true);
  runFrames(3);
  EXPECT_TRUE(bank.isSwitchedOn(2));
  EXPECT_FALSE(part("Beams/Bar").isActive()) << "nothing moves without a check";
}

TEST(Devices, ALockTakesSixDigitsAndTurnsOverWithEachRightCode) {
  enterWorks();
  auto& lock = part("Lock").get<Scene_Device>();
  lock.pressed();
  play("until text \"距离太远\" within 1");
  operate("Lock");
  play("press \"删除\"");
  for (int digit = 1; digit <= 7; ++digit) play(join("press \"", digit, "\""));
  runFrames(1);
  EXPECT_EQ(lock.Input_PassWord, "123456");

  for (const char* state : {"off", "on"}) {
    lock.Input_PassWord = "2049";
    lock.Check_PassWord = lock.Check_on = true;
    runFrames(1);
    EXPECT_EQ(part("Vault").get<Animator>().state(), state);
  }
}

TEST(Devices, WhateverWasStoredIsReadSafely) {
  const DeviceStates states{"Doors", 5};
  for (const auto& [stored, read] : {std::pair{"", "00000"}, {"1", "10000"}, {"0x11111", "00111"}}) {
    plain().setText("Doors", stored);
    EXPECT_EQ(states.read(), read);
  }
  states.set(5, false);
  states.set(0, true);
  EXPECT_EQ(plain().getText("Doors"), "10111");
  EXPECT_FALSE(states.isSet(-1) || states.isSet(5));
}

TEST(Lift, ACabinAtAFloorItDoesNotServeStillLetsHimOut) {
  startOnFoot();
  UI_Scene_Lift::Set_F_Num(2);
  play("travel Scene_TestLift OutDian_Zero\nwait 1\npress \"离开电梯\"\nuntil area Scene_TestWorks within 5");
}

TEST(Teleporter, TheCountdownBeginsAnewAfterEveryStop) {
  using Transfer = UI_Scene_Transfer;
  enterWorks();
  Transfer::UseTransferID = 6;
  Transfer::TagScene_ID = "Scene_TestLoft";
  Transfer::TagOutDian_ID = "OutDian_Zero";
  play("at -20 0\nuntil text \"避免部分传送失败\" within 3.2\ntravel Scene_TestYard OutDian_Test\nwait 1");
  EXPECT_FALSE(Transfer::StartTransfer_on);

  play(R"(travel Scene_TestWorks OutDian_TestWorks
          wait 2
          at -20 0
          until text "乘客请站好指定位置" within 1.2
          wait 3.7
          expect no text "开始传送"
          until text "开始传送" within 0.5
          until area Scene_TestLoft within 6)");
  EXPECT_EQ(Transfer::UseTransferID, 0);
}

TEST(Teleporter, ATownThatIsNotThereGivesNoSignal) {
  startOnFoot();
  play("travel Scene_Alpha_CoC2F OutDian_HumanTransport_Pos1\nwait 2");
  for (const auto& [x, town] : {std::pair{-5.8f, "Scene_Vine"}, {3.6f, "Scene_Kharga"}, {7.6f, "Scene_BartIslands"}}) {
    play(join("at ", x, " 0\nkey W 0.3\nkey E\nwait 1.5\npress \"设置\"\nwait 0.5"));
    play(join("expect text \"", hasTemplate(areaPath(town)) ? "已连接" : "无信号", "\"\nkey Escape\nwait 1"));
  }
}

TEST(Dreams, TheHidingPlaceCountsOnlyWithTheSister) {
  startInYard();
  Apc_RwSister::ToPlayer = 5.1f;
  UI_NpcSay::Say(100103);
  play("until text \"伊芙？\" within 1\nkey Space\nwait 0.5");
  EXPECT_FALSE(UI_NpcSay::NpcSay_on || secure().getInt("Items_MemoryFragments") > 0);

  Apc_RwSister::ToPlayer = 5;
  UI_NpcSay::Say(100103);
  play("wait 0.5\nkey Space\nwait 0.5");
  const int fragments = secure().getInt("Items_MemoryFragments");
  EXPECT_TRUE(fragments >= 5 && fragments <= 9) << fragments;
  UI_All::AllClose();
  play("wait 0.5\nkey Space\nwait 0.2");
  EXPECT_TRUE(Game::InTown) << "he wakes";
}

TEST(Dreams, TheyEndOnTheClickAfterTheirLastLine) {
  startInYard();
  struct Talk {
    int id, lines;
    bool wakes;
  };
  for (const auto& [id, lines, wakes] :
       {Talk{100046, 2, false}, {100048, 5, false}, {100047, 2, true}, {100102, 2, true}}) {
    UI_NpcSay::Say(id);
    for (int line = 0; line < lines; ++line) {
      runSeconds(0.5f);
      UI_All::AllClose();
      runSeconds(0.3f);
      ASSERT_TRUE(UI_NpcSay::NpcSay_on && !Game::InTown) << id;
      play("key Space\nwait 0.1");
    }
    EXPECT_FALSE(UI_NpcSay::NpcSay_on) << id;
    EXPECT_EQ(Game::InTown, wakes) << id;
    runSeconds(5);
  }
  EXPECT_GE(secure().getInt("Items_MemoryFragments"), 5);
}
