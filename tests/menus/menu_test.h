#pragma once
// A new game's tank and bag in the test yard, and ways to read and press the menu.
#include <ranges>

#include "combat/hit/RoleAttributes.h"
#include "core/yard.h"
#include "engine/ui/interface.h"
#include "engine/ui/ui.h"
#include "items/Game_Items.h"
#include "menus/UI_2Jqv.h"
#include "vehicles/Player.h"

using Names = std::vector<std::string>;

class MenuTest : public testing::Test {
 protected:
  void SetUp() override {
    plain().setInt("Task_Main_ID", 9999);
    play("start world\nuntil area Scene_Start within 10");
    startInYard();
  }

  static Player& tank() { return *Player::own(); }
  static int gold() { return secure().getInt("Gold"); }
};

inline void openPage(int page) {
  UI_All::AllClose();
  UI_All::Panel_3Jqv_Tip_text.clear();
  UI_fire::UI_open = true;
  UI_fire::UI_Num = 0;
  Game::Game_AllReTurn();
  runFrames(2);
  UI_2Jqv::open(page);
  runSeconds(0.3f);
}

inline void press(const std::string& button) { play("press \"" + button + "\"\nwait 0.2"); }

// Reads the general tip and closes it.
inline void expectTip(const std::string& text) {
  EXPECT_TRUE(UI_All::Panel_3Jqv_Tip_on && shows(text)) << text << " is not in: " << UI_All::Panel_3Jqv_Tip_text;
  press("确定");
}

inline Object& widgetNamed(const std::string& path) {
  const std::string first = path.substr(0, path.find('/'));
  for (const Ref<ui::Panel>& panel : ui::Panel::running() | std::views::reverse) {  // the newest first
    bool holds = false;
    panel->object().eachBelow<ui::Widget>([&](const ui::Widget& part) { holds |= part.object().name == first; });
    if (holds) return ui::part(panel->object(), path);
  }
  throw std::runtime_error(path + " is not on the screen");
}

inline ui::Button& buttonNamed(const std::string& path) { return widgetNamed(path).get<ui::Button>(); }
inline std::string labelNamed(const std::string& path) { return widgetNamed(path).get<ui::Label>().text; }

inline Names shownChildren(const Object& list) {
  Names names;
  for (const Object* child : list.children())
    if (child->isActive()) names.push_back(child->name);
  return names;
}
