#include <algorithm>

#include "engine/draw/screen.h"

#include "engine/draw/camera.h"
#include "engine/draw/gpu.h"
#include "engine/draw/sprite.h"
#include "engine/loop.h"
#include "hud/HudScreen.h"
#include "menus/menu_test.h"
#include "party/party.h"

namespace {

const Vec2 kWindows[] = {{1280, 720}, {1152, 720}, {1680, 720}, {960, 720}};

class Screen : public MenuTest {
 protected:
  void TearDown() override {
    screen::close();
    screen::simulateWindow(kWindows[0]);
  }
  static void useWindow(Vec2 pixels) { play(join("window ", toInt(pixels.x), ' ', toInt(pixels.y), "\nwait 0.1")); }
};

// Of all pixels, those that the interface changes at all.
float shareOfTheInterface() {
  screen::open(false);
  screen::draw({});
  const gpu::Image bare = gpu::readFrame();
  loop::draw();
  const gpu::Image whole = gpu::readFrame();
  int changed = 0;
  for (int y = 0; y < bare.height; ++y)
    for (int x = 0; x < bare.width; ++x) changed += !std::equal(bare.at(x, y), bare.at(x, y) + 3, whole.at(x, y));
  return float(changed) / float(bare.width * bare.height);
}

float shareWithEveryButtonOut() {
  const auto slider = [](const char* name) -> ui::Tween& { return ui::tween(UI_fire::Camera_Tag->root(), name); };
  UI_fire::ViewNpcStateTip("巨蚁", "Npc_0", 17, 40, "Red", "精英", "生物", true, true);
  runSeconds(0.3f);
  int column = 0;
  for (const char* fitting : {"Device", "Shell", "Use"}) slider(fitting).home.x = 507.8f - 120.f * float(column++);
  for (const char* comesAndGoes :
       {"QuickItem1", "QuickItem2", "Device", "Shell", "Use", "SatelliteMap", "Scope", "Locks/Board"})
    slider(comesAndGoes).jump(true);
  return shareOfTheInterface();
}

}  // namespace

TEST_F(Screen, InEveryWindowTheButtonsKeepTheirCornersAndTheViewItsSize) {
  const Vec2 menu = Vec2{1280, 0} - ui::findButton("Menu").value();
  const Vec2 gun = Vec2{1280, 720} - ui::findButton("Slot2").value();
  const float sizes[] = {5, 5.55f, 5, 6.67f};
  for (std::size_t i = 0; i < std::size(kWindows); ++i) {
    useWindow(kWindows[i]);
    const Vec2 corner = screen::size();
    EXPECT_EQ(screen::toLogical(kWindows[i]), corner);
    EXPECT_FLOAT_EQ(Camera::main()->size, sizes[i]);
    EXPECT_LT(distance(Camera::main()->toWorld(corner / 2), Game::Player_Pos), 0.01f);
    EXPECT_LT(distance(ui::findButton("Slot2").value(), corner - gun), 0.01f);
    EXPECT_LT(distance(ui::findButton("Menu").value(), Vec2{corner.x, 0} - menu), 0.01f);

    press("Menu");
    EXPECT_TRUE(UI_fire::UI_open);
    press("CloseMenu");
    EXPECT_FALSE(UI_fire::UI_open);
  }
}

TEST_F(Screen, TheHudOfAFightCoversAtMostATenth) {
  runSeconds(4);  // the area's name has gone
  EXPECT_TRUE(ui::part(UI_fire::Camera_Tag->root(), "MiniMap/Window").isActive());
  for (const Vec2 window : kWindows) {
    useWindow(window);
    const float share = shareWithEveryButtonOut();
    EXPECT_TRUE(share > 0.03f && share <= 0.1f) << share << " at " << window.x;
  }
}

TEST_F(Screen, TheJoystickFitsIntoThatTenth) {
  Game::KeyCode_Num = kJoystick;
  UI_fire::KeyCode_ReTurn_on = true;
  runSeconds(4);
  EXPECT_LE(shareWithEveryButtonOut(), 0.1f);
}

class ScreenWithAParty : public Screen {
  void SetUp() override {
    secure().setInt("Hunter_GaE", 50);
    hireByKeys({"Leo", "Nina", "Palu"});
    plain().setInt("User_Pet_Num", 1);
    secure().setText("Pet_Name", "波奇");
    Screen::SetUp();
  }
};

TEST_F(ScreenWithAParty, ThreeCompanionsAndTheDogFitIntoThatTenthToo) {
  runSeconds(6);
  EXPECT_TRUE(ui::findButton("Companion3") && ui::findButton("DogOrder"));
  for (const auto scheme : {Game::KeyCode_Num, int(kJoystick)}) {
    Game::KeyCode_Num = scheme;
    UI_fire::KeyCode_ReTurn_on = true;
    for (const Vec2 window : kWindows) {
      useWindow(window);
      EXPECT_LE(shareWithEveryButtonOut(), 0.1f) << "scheme " << scheme << " at " << window.x;
    }
  }
}

TEST_F(ScreenWithAParty, AMarkerNeverLiesUnderTheHud) {
  runSeconds(6);
  Object& stray = spawn("{RoleAttributes: {enabled: false, Name: 掉队的人}}");
  UI_fire::Tip_otherPos(stray, "", true, 999);
  for (const Vec2 window : kWindows) {
    useWindow(window);
    for (int heading = 0; heading < 360; heading += 5) {
      stray.place(Game::Player_Pos + direction(float(heading)) * 40);
      runSeconds(0.1f);
      Rect marker;
      ui::part(UI_fire::Camera_Tag->root(), "Markers").eachBelow<ui::Label>([&](const ui::Label& label) {
        if (!label.text.starts_with("掉队的人")) return;
        const float width = text::measure(label.text, {.size = label.font}).x;
        const Vec2 place = label.object().place();
        marker = {screen::size().x / 2 + place.x - label.pivot.x * width, screen::size().y / 2 - place.y - 8, width,
                  16};
      });
      ASSERT_GT(marker.width, 0) << heading;
      for (const Rect& taken : ui::takenBoxes(2, 29))
        EXPECT_FALSE(overlap(marker, taken)) << window.x << " wide, heading " << heading << ", over " << taken.x << ' '
                                             << taken.y << ' ' << taken.width << ' ' << taken.height;
    }
  }
}

TEST_F(Screen, ABurstLightsItsVictimUpOnce) {
  RoleAttributes& victim = *statsOf(Game::Player_obj);
  const auto flashesInBurst = [&] {
    int flashes = 0;
    bool wasLit = false;
    for (int frame = 0; frame < 120; ++frame) {
      if (frame % 9 == 0) victim.HpDown(20, 0, false, false, nullptr, 0);
      runFrames(1);
      const bool lit = victim.Sprite_all[0]->colour.r > 1;
      flashes += lit && !wasLit;
      wasLit = lit;
    }
    return flashes;
  };
  EXPECT_EQ(flashesInBurst(), 1);
  runSeconds(0.5f);
  EXPECT_EQ(flashesInBurst(), 1);
}

TEST_F(Screen, ATipOfOneLineKeepsToTheUpperThirdAndClosesInManyWays) {
  useWindow({960, 720});
  for (const char* way : {"key Space", "key Return", "key Escape", "tap 640 900", "press \"确定\""}) {
    UI_All::Tip("完成任务");
    runSeconds(0.6f);
    EXPECT_LT(ui::findButton("确定").value().y + 40, screen::size().y / 3);
    EXPECT_GT(UI_All::Panel_DepthMax, 8999);
    play(way);
    EXPECT_FALSE(UI_All::Panel_3Jqv_Tip_on || UI_fire::UI_open) << way;
  }

  UI_All::Tip("获得");
  UI_All::Tip("装甲包");
  play("wait 0.2\ntap 640 900");
  EXPECT_GT(ui::findButton("确定").value().y, screen::size().y / 2) << "two lines are a window, and stay";
}

TEST_F(Screen, ATipOfOneLineOutlastsAHastyClickAndKeepsItFromThePageButNoLaterOne) {
  openPage(UI_2Jqv::kSettings);
  UI_All::Tip("完成任务");
  runSeconds(0.15f);
  for (const bool later : {false, true}) {  // a quarter of a second apart
    press("按键设置");
    EXPECT_EQ(UI_2Jqv::shows(UI_2Jqv::kKeys), later);
    EXPECT_EQ(UI_All::Panel_3Jqv_Tip_on, !later);
  }
}

TEST_F(Screen, TheSettingsNameTheModeInForceAndOwnUpToALinkWithoutAnAddress) {
  openPage(UI_2Jqv::kSettings);
  for (const int stored : {1, 4})
    for (const bool full : {true, false}) {
      plain().setInt("ScreenTab_state", stored);
      screen::fullScreen(full);
      runFrames(1);
      EXPECT_EQ(labelNamed("button_SetIsFullScreen_obj/Value"), full ? "全屏模式" : "1280×720");
    }
  press("维基百科");
  expectTip("该链接尚未开放");
}
