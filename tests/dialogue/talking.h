#pragma once
// The conversation panel and the quest log without a world around them.
#include <string>

#include "dialogue/FeederTask_all.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/ui/ui.h"
#include "hud/UI_fire.h"
#include "support/testing.h"

class Talking : public testing::Test {
 protected:
  Ref<Object> panel;

  void SetUp() override {
    UI_fire::ToNextScene_heidi_on = false;  // nobody else lifts the cover here
    spawn("{Game_Team: {}, FeederTask_all: {}}");
    panel = spawn("Panel_NpcSay");
    runFrames(2);
  }

  void click(const char* button = "Next") {
    ASSERT_TRUE(shows(button)) << button << " at \"" << line() << '"';
    ui::button(*panel, button).click();
    runFrames(3);
  }

  void say(int conversation) {
    UI_NpcSay::Say(conversation);
    runFrames(1);
  }

  bool shows(const char* part) { return ui::part(*panel, part).isActive(); }
  std::string line() { return shows("Line") ? ui::label(*panel, "Line").text : "closed"; }
  std::string speaker() { return shows("Speaker") ? ui::label(*panel, "Name").text : ""; }
  static int stage() { return plain().getInt(FeederTask_all::MainKey); }
  static void stage(int value) { plain().setInt(FeederTask_all::MainKey, value); }
};
