#include "core/ClockText.h"
#include "engine/engine.h"
#include "engine/platform.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"

namespace {

// Wipes the save, once the player has had ten seconds to think it over.
class UI_3Jqv_DeleteAll_button : public Component {
 public:
  Ref<ui::Label> label_tip;

  void fields(Fields& f) override { f("label_tip", label_tip); }

  void enabled() override {
    SafeTimer = 10;
    System_TimeCheck_temp = platform::now().second;
    lateFrame();
  }

  void lateFrame() override {
    const int second = platform::now().second;
    if (std::exchange(System_TimeCheck_temp, second) != second && SafeTimer > 0) --SafeTimer;

    auto& button = object().get<ui::Button>();
    button.usable = SafeTimer == 0;
    button.text = button.usable ? "确定" : join("确定[", SafeTimer, "]");
    label_tip->text = question();
  }

  // The world is closed before the stores are emptied, so nothing of it is written back.
  void pressed() override {
    if (!std::exchange(On, true)) platform::startAfresh();
  }

 private:
  bool On = false;                // the wipe has begun
  int SafeTimer = 0;              // seconds until it may
  int System_TimeCheck_temp = 0;  // the clock's second when it was last counted

  std::string question() const {
    const std::string name = secure().getText("Name");
    if (On || name.empty()) return UI_All::Color_Red + "删除本地存档中";
    return join(UI_All::Color_Red, "是否删除本地存档\n", UI_All::Color_Yellow, "[ ", text::literal(name), " ]\n",
                UI_All::Color_Blue, "游戏时间：", clockText(secure().getInt("Game_timer"), 2));
  }
};
COMPONENT(UI_3Jqv_DeleteAll_button);

}  // namespace
