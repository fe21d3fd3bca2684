// What both first pages of the menu carry: the buttons that lead to the second level, and the purse.
#include "core/Game.h"
#include "hud/UI_All.h"
#include "items/Notices.h"
#include "menus/UI_2Jqv.h"
#include "menus/UI_2Jqv_Items.h"
#include "menus/popups/UI_3Jqv_Repairkit.h"

namespace {

class UI_qv_tank_button : public Component {
 public:
  static constexpr int kRepairKits = 9;  // a popup, not a page

  int Num_2Jqv = 0;  // the page it opens
  Ref<Object> Tip;   // the mark of new mail

  void fields(Fields& f) override {
    f("Num_2Jqv", Num_2Jqv);
    f("Tip", Tip);
  }

  void validate(Problems& problems) override {
    problems.require(Num_2Jqv == kRepairKits || UI_2Jqv::hasPage(Num_2Jqv), join("there is no page ", Num_2Jqv));
  }

  void enabled() override {
    if (Tip) Tip->activate(plain().getInt("Email_GetNew") == 1);
    if (Num_2Jqv != UI_2Jqv::kEquipment) return;
    auto& button = object().get<ui::Button>();
    button.usable = Game::User_Num == kOwnTank;
    button.text = Game::User_Num == kShip ? "船舰装备" : "战车装备";
  }

  void pressed() override {
    UI_2Jqv::Return = true;
    if (const char* reason = refusal()) return notice::warn(reason);
    if (Game::User_Num == kThirdDreamer) return;
    if (Num_2Jqv == kRepairKits) {
      UI_3Jqv_Repairkit::on = true;
      return;
    }
    if (Tip) Tip->activate(false);
    if (Num_2Jqv == UI_2Jqv::kMail) plain().setInt("Email_GetNew", 0);
    UI_2Jqv_Items::ReTurn = true;
    UI_2Jqv::open(Num_2Jqv);
  }

 private:
  const char* refusal() const {
    const int body = Game::User_Num;
    const bool needsTank = Num_2Jqv == UI_2Jqv::kFax || Num_2Jqv == kRepairKits || Num_2Jqv == UI_2Jqv::kEquipment;
    if (Game::Player_State_Inaction) return "暂时无法行动";
    if (body == kFirstDreamer || body == kSecondDreamer) return "不要放弃你的梦！继续睡";
    if ((body == kHunter || body == kShip) && needsTank) return "战车功能，目前无法使用";
    if (body == kRentedTank && Num_2Jqv == UI_2Jqv::kEquipment) return "无法更改配置";
    return nullptr;
  }
};
COMPONENT(UI_qv_tank_button);

class GoldLabel : public Component {
 public:
  void lateFrame() override { object().get<ui::Label>().text = join(secure().getInt("Gold"), "金币"); }
};
COMPONENT(GoldLabel);

}  // namespace
