#include "dialogue/UI_NpcSay.h"
#include "engine/draw/draw.h"
#include "hud/FloatingText.h"
#include "hud/HudScreen.h"
#include "hud/bare_hud.h"
#include "menus/UI_2Jqv.h"

using HudFrame = BareHud;

TEST_F(HudFrame, ASceneChangeIsReleasedAfterASecondButNotBehindAnOpenMenu) {
  Game::InTown = UI_fire::UI_open = true;
  runSeconds(3);
  EXPECT_TRUE(Game::InTown);

  UI_fire::UI_open = false;
  Game::Scene_TagObj_PlayerOutdian = Game::Null_V3;
  runSeconds(0.9f);
  EXPECT_TRUE(Game::InTown);
  runSeconds(2);
  EXPECT_FALSE(Game::InTown);
  EXPECT_TRUE(UI_fire::ToNextScene_heidi_on) << "the body has not arrived yet";

  Game::Scene_TagObj_PlayerOutdian = {3, 4};
  runSeconds(0.4f);
  EXPECT_TRUE(UI_fire::ToNextScene_heidi_on);
  runSeconds(0.2f);
  EXPECT_FALSE(UI_fire::ToNextScene_heidi_on);
  EXPECT_TRUE(hud("playing_tank_skill").isActive());
}

TEST_F(HudFrame, TheControlsFollowTheZoneTheSchemeAndWhatIsOpen) {
  const auto controls = [] {
    UI_fire::KeyCode_ReTurn_on = true;
    runFrames(1);
    return join(ui::findButton("Slot0") ? "guns " : "", ui::findButton("Gear") ? "gear " : "",
                hud("Joystick").isActive() ? "stick " : "", ui::findButton("Up") ? "pad " : "");
  };
  EXPECT_EQ(controls(), "guns gear ");
  Game::KeyCode_Num = 1;
  Game::Safe_on = true;
  EXPECT_EQ(controls(), "gear stick ");
  Game::Player_Sniper = true;
  EXPECT_EQ(controls(), "gear ");
  UI_NpcSay::NpcSay_on = true;
  EXPECT_EQ(controls(), "");
  UI_NpcSay::NpcSay_on = false;
  Game::User_Observer = true;
  EXPECT_EQ(controls(), "pad ");
}

TEST_F(HudFrame, StatusLines) {
  UI_fire::Town_name = "拉多镇";
  Game::Game_date_hour = 7, Game::Game_date_minute = 5, Game::InNight_text = "白天";
  UI_fire::Player_Hp = 25, UI_fire::Player_HpMax = 100, UI_fire::Player_Sp = 12, UI_fire::Player_SpMax = 10;
  secure().setInt("Gold", 885);
  runSeconds(0.6f);
  for (const char* line : {"|地图:拉多镇 [07:05 白天]|", "|X:-  Y:-  FPS:60|", "|GOLD：885|"}) EXPECT_TRUE(shows(line));
  EXPECT_EQ(ui::label(hud("Body"), "Figures").text, "[FFFFFF]HP:25/100  SP:[FFC300]12[FFFFFF]/10");
  EXPECT_EQ(ui::bar(hud("Body"), "Bar").fillArt, "bar_sp_top");

  UI_fire::Player_Sp = 0;
  Game::Coordinates_X = 2, Game::Coordinates_Y = -1, Game::Player_Pos = {13, 4};
  timeScale(0.1f);
  runSeconds(6);
  EXPECT_TRUE(shows("|X:11.3 Y:-4.6  FPS:60|")) << "slow motion is no higher frame rate";
  EXPECT_NEAR(ui::bar(hud("Body"), "Bar").value, 0.25f, 0.001f);
  EXPECT_NEAR(hud("Pain").get<ui::Tween>().fade->y, 0.75f, 0.001f);
}

TEST_F(HudFrame, CooldownsRestInTheMenuAndOnlyTheHuntersOutlastADeath) {
  UI_fire::HPup_CD = UI_fire::Human_HPup_CD = 15;
  strike("Escape");
  runSeconds(5);
  EXPECT_EQ(UI_fire::HPup_CD, 15);
  strike("Escape");
  runSeconds(3.1f);
  EXPECT_EQ(UI_fire::HPup_CD, 12);

  destroy(main);
  runFrames(1);
  spawn("{UI_fire: {}}");
  runFrames(1);
  EXPECT_EQ(UI_fire::HPup_CD, 0);
  EXPECT_EQ(UI_fire::Human_HPup_CD, 12);
}

TEST_F(HudFrame, TheNumbersOfOneFrameDoNotOverlap) {
  for (const char* number : {"-18", "暴击 -1113", "-237", "-231", "-9", "EXP 48 GOLD 8"})
    UI_fire::Tip("White", number, {}, 0);
  runFrames(1);

  std::vector<Rect> boxes;
  hud("World").eachBelow<WorldText>([&](WorldText& label) {
    const float size = label.size * label.object().scale().y;
    const Rect box = Rect::around(label.object().place(), {text::measure(label.text, {.size = size}).x, size});
    for (const Rect& other : boxes)
      EXPECT_FALSE(Rect::around(other.centre(), other.size() + box.size()).contains(box.centre())) << label.text;
    boxes.push_back(box);
  });
  EXPECT_EQ(boxes.size(), 6u);
}

TEST_F(HudFrame, TheNumbersOfABurstDoNotPrintOverEachOther) {
  UI_fire::Tip("White", "战斗中，不要分心", {}, 2);
  for (int frame = 0; frame < 60; ++frame) {
    if (frame % 4 == 0) UI_fire::Tip("White", join("暴击 -", 1113 + frame), {}, 0);
    runFrames(1);
    std::vector<Rect> boxes;
    hud("World").eachBelow<WorldText>([&](WorldText& label) {
      if (!label.isRunning()) return;
      const float size = label.size * label.object().scale().y * 0.9f;  // the air above and below the letters
      const Rect box = Rect::around(label.object().place(), {text::measure(label.text, {.size = size}).x, size});
      for (const Rect& other : boxes) EXPECT_FALSE(overlap(box, other)) << label.text << " in frame " << frame;
      boxes.push_back(box);
    });
    EXPECT_GT(boxes.size(), 1u);
  }
}

TEST_F(HudFrame, FloatingTextsStackAndKeepWhatTheyAreNotTold) {
  UI_fire::Tip_Pos_Y_temp = 0;
  UI_fire::Tip("Green", "甲", {}, 1);
  for (int i = 0; i < 4; ++i) UI_fire::Tip("yellow", "乙", {}, 3);

  std::vector<int> heights;
  hud("World").eachBelow<FloatingText>([&](FloatingText& life) {
    heights.push_back(int(std::lround(life.object().place().y * 10)));
    EXPECT_EQ(life.timer, 1);
    EXPECT_EQ(life.object().findBelow<WorldText>()->colour, (Color{0, 1, 0}));
  });
  EXPECT_EQ(heights, (std::vector{2, 4, 6, 0, 2}));
  runSeconds(1.1f);
  play("expect no text \"乙\"");

  // A text that is used again keeps nothing of its last time.
  UI_fire::Tip("Red", "丙", {}, 2);
  runSeconds(1.9f);
  play("expect text \"丙\"\nwait 0.2\nexpect no text \"丙\"");
}

TEST_F(HudFrame, ElevenNoticesShowTheTenthFirstAndLoseTheLast) {
  for (char name = 'a'; name <= 'k'; ++name) UI_fire::GetItemsTip("Items_hp1", join(name));
  std::string order;
  for (int frame = 0; frame < 12 * 60; ++frame) {
    runFrames(1);
    const std::string& text = ui::label(hud("Notices"), "Item/Text").text;
    if (hud("Notices/Item").isActive() && !order.ends_with(text)) order += text;
  }
  EXPECT_EQ(order, "jabcdefghi");
  EXPECT_FALSE(hud("Notices/Item").isActive());
}

TEST_F(HudFrame, TheTargetBarStaysFiveSeconds) {
  UI_fire::ViewNpcStateTip("[FF0000]蚁", "Npc_0", 1, 3, "Red", "精英", "", true);
  runSeconds(4.9f);
  EXPECT_TRUE(shows("FF0000]蚁|精英|33.36%|"));
  EXPECT_EQ(hud("Debuffs").children().at(0)->get<ui::Image>().art, "debuff_Def");
  runSeconds(0.2f);
  EXPECT_FALSE(shows("精英"));
}

TEST_F(HudFrame, TagsFollowAUnitUntilItIsGone) {
  Object& unit = spawn("{RoleAttributes: {enabled: false}}", {2, 0});
  unit.get<RoleAttributes>().Name = "卡洛";
  unit.get<RoleAttributes>().UserType = "Apc";
  UI_fire::Tip_otherTagHp(unit);
  UI_fire::Tip_otherPos(unit, "", true, 20);
  for (const int setting : {0, 1, 2, 3, 4}) {
    UI_fire::Tip_TagHp_on = setting;
    runFrames(3);
    EXPECT_EQ(bool(shows("卡洛")), setting == 1 || setting == 3) << setting;
  }

  unit.place({12.34f, 0});
  runFrames(6);
  EXPECT_TRUE(shows("|卡洛12.3m|"));
  unit.place({21, 0});
  runFrames(3);
  EXPECT_FALSE(shows("卡洛"));

  destroy(unit);
  runFrames(2);
  EXPECT_EQ(hud("Markers").children().size(), 2u);
}

TEST_F(HudFrame, MarkersLearnAStrangersNameAndHideDuringATalk) {
  std::vector<RoleAttributes*> patrol;
  for (const float x : {30.f, -20.f}) {
    Object& car = spawn("{RoleAttributes: {enabled: false, Name: ？？？}}", {x, 0});
    patrol.push_back(&car.get<RoleAttributes>());
    UI_fire::Tip_otherPos(car, "", true, 999);
  }
  runFrames(9);
  for (RoleAttributes* car : patrol) car->Name = "波布警察";
  runFrames(9);
  EXPECT_TRUE(shows("波布警察20.0m"));
  EXPECT_TRUE(shows("波布警察30.0m"));

  UI_NpcSay::NpcSay_on = true;
  runFrames(3);
  EXPECT_FALSE(shows("20.0m"));
}

TEST_F(HudFrame, ATapThatNoWidgetTakesSendsTheBodyThere) {
  press("ZoomOut");
  EXPECT_EQ(plain().getInt("MC_Tank"), 1);
  EXPECT_FALSE(Game::Running_OnClick);

  Game::KeyCode_Num = 1;
  tap({712, 288});
  EXPECT_FALSE(Game::Running_OnClick);

  Game::KeyCode_Num = 0;
  tap({712, 288});
  EXPECT_TRUE(Game::Running_OnClick);
  EXPECT_LT(distance(Game::Move_TagPos, {1, 1}), 0.01f);

  Object& enemy = spawn(
      "{tag: Npc, body: {kind: static}, collider: {circle: 0.3}, RoleAttributes: {Hp: 9, Hp_max: 9}, "
      "children: {Field: {collider: {circle: 5, trigger: true}}}}",
      {-1, 1});
  for (const bool hidden : {false, true}) {
    Game::Running_OnClick = false;
    enemy.get<RoleAttributes>().IsHide = hidden;
    tap({568, 288});
    EXPECT_EQ(Game::Running_OnClick, hidden) << "who taps an enemy aims at it";
  }
  enemy.get<RoleAttributes>().IsHide = Game::Running_OnClick = false;
  tap({712, 288});
  EXPECT_TRUE(Game::Running_OnClick && Game::TagLock_NpcObj == enemy) << "a field round it is no part of it";
}

TEST_F(HudFrame, TheMapNeedsItsItemAndASky) {
  Game::InSide_on = true;
  strike("M");
  EXPECT_FALSE(UI_All::Panel_3Jqv_Tip_on);
  secure().setInt("Items_Map", 1);
  runSeconds(1);
  strike("M");
  EXPECT_TRUE(shows("卫星连接丢失"));
  EXPECT_FALSE(UI_2Jqv::on);
}

TEST_F(HudFrame, OfTwoQuickClicksTheFirstClosesATipAndTheSecondGoesToTheGround) {
  UI_All::Tip("完成任务");
  runSeconds(0.4f);
  tap({712, 288});
  EXPECT_FALSE(UI_All::Panel_3Jqv_Tip_on || Game::Running_OnClick);
  tap({712, 288});
  EXPECT_TRUE(Game::Running_OnClick);
}

TEST(DeathScreen, LeadsToTheReviveSceneOnce) {
  play("start world\nuntil text \"560\" within 10");
  Player::own()->stats().Sp = Player::own()->stats().Hp = 0;
  const double died = gameTime();
  play("wait 5\nkey Escape");
  for (int frame = 0; frame < 20 * 60 && sceneName() == "playing"; ++frame) runFrames(1);
  ASSERT_EQ(sceneName(), "relift");
  EXPECT_NEAR(gameTime() - died, 18, 0.2);
  play("until plain Dead_save == 0 within 90\nwait 20");
  EXPECT_EQ(sceneName(), "playing");
  EXPECT_EQ(secure().getInt("GameOver_save"), 1);
}
