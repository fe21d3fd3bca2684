#pragma once
// The HUD over a world that does nothing by itself, with the cover down and a tank whose figures the test writes.
#include <string>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/LateOnEnable.h"
#include "engine/input.h"
#include "engine/ui/interface.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "support/testing.h"
#include "vehicles/Player.h"

class BareHud : public testing::Test {
 protected:
  Ref<Object> main;
  Ref<Player> tank;
  Ref<RoleAttributes> stats;

  void SetUp() override {
    Object& body = spawn("{RoleAttributes: {enabled: false}, Player: {enabled: false}}");
    tank = body.get<Player>();
    stats = body.get<RoleAttributes>();
    stats->IsMechanics = true;
    Game::Player_obj = Game::Player_tank_obj_Tag = body;
    Game::Scene_TagObj = createObject("Area");
    Game::Scene_TagObj_PlayerOutdian = {};
    Game::KeyCode_Num = 2;
    LateOnEnable::IsLoadOver = true;
    main = spawn("{camera: {}, UI_All: {}, UI_fire: {}}");
    runSeconds(1.5f);
  }

  static Object& hud(std::string_view name) { return ui::part(UI_fire::Camera_Tag->root(), name); }

  // All texts of the interface, each between bars.
  static std::string texts() {
    std::string all = "|";
    for (const std::string& text : ui::visibleTexts()) all += text + "|";
    return all;
  }
  static testing::AssertionResult shows(const std::string& text) {
    return testing::AssertionResult(texts().find(text) != std::string::npos) << "on the screen: " << texts();
  }

  static void strike(const char* key) {
    for (const bool down : {true, false}) {
      input::feed::key(Key(key), down);
      runFrames(1);
    }
  }
  static void tap(Vec2 pixel) {
    for (const bool down : {true, false}) {
      input::feed::pointer(0, pixel, down);
      runFrames(1);
    }
    runFrames(1);
  }
  static void press(const std::string& button) { tap(ui::findButton(button).value()); }
};
