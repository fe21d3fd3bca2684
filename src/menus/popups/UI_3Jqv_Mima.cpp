#include "menus/popups/UI_3Jqv_Mima.h"

#include <algorithm>

#include "core/Game.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Game_Items.h"
#include "items/Game_TankWeapon.h"
#include "items/Items_Display_GetBox.h"
#include "items/Notices.h"

COMPONENT(UI_3Jqv_Mima);

namespace {

// The first codes give the second model of these kinds, the last one shells.
constexpr const char* kGiftKinds[] = {"Zhupao", "Fupao", "Se", "Cpu", "Power", "Chassis"};
constexpr std::size_t kGifts = std::size(kGiftKinds) + 1;

constexpr const char* kMarksKey = "Save_Password_Num";

std::vector<std::string> giftCodes() { return setting<std::vector<std::string>>("giftCodes"); }

const DataCheck check("gift codes", [](Problems& problems) {
  problems.require(giftCodes().size() == kGifts, join("there must be ", kGifts, " of them"));
});

class UI_3Jqv_Mima_InputButton : public Component {
 public:
  Ref<ui::TextInput> Input_Mima;

  void fields(Fields& f) override { f("Input_Mima", Input_Mima); }
  void enabled() override {
    Input_Mima->text.clear();
    Input_Mima->onSubmit = [this] { pressed(); };
  }

  void pressed() override {
    const std::string typed = std::exchange(Input_Mima->text, "");
    if (UI_3Jqv_Mima::TagObj)
      UI_3Jqv_Mima::TagObj->get<Items_Display_GetBox>().Password_Input = typed;
    else
      redeem(typed);
    UI_3Jqv_Mima::on = false;
    Game::Game_AllReTurn();
  }

 private:
  static void redeem(const std::string& typed) {
    const std::vector<std::string> codes = giftCodes();
    const auto code = std::ranges::find(codes, typed);
    if (code != codes.end()) return CheckPassWord(code - codes.begin() + 1);
    UI_fire::Say_error_on = true;
    UI_All::Tip("密码错误，还好像触发了什么");
    Game::Game_OpenADS(0);
  }

  // Character n of the stored marks says whether code n, counted from 1, has been redeemed.
  static void CheckPassWord(std::size_t n) {
    std::string SaveList = secure().getText(kMarksKey);
    if (SaveList.size() <= n) secure().setText(kMarksKey, SaveList.append(500, '0'));
    if (SaveList[n] != '0') return notice::warn("该密码已兑换");
    if (!grant(n)) return notice::warn("兑换失败，条件不足");
    SaveList[n] = '1';
    secure().setText(kMarksKey, SaveList);
    UI_All::Tip(UI_All::Color_Yellow + "兑换成功");
  }

  static bool grant(std::size_t n) {
    if (n >= kGifts) {
      Game_Items::Get_Items("Items_SpecialSkill_5", 10, true);
      return true;
    }
    const std::string kind = kGiftKinds[n - 1];
    return !Game_TankWeapon::CheckTypeFull(kind, true) && Game_TankWeapon::GetTagWeapon(kind + "2", 0);
  }
};
COMPONENT(UI_3Jqv_Mima_InputButton);

}  // namespace

void UI_3Jqv_Mima::lateFrame() {
  Panel_3Jqv_M->activate(on);
  if (on) {
    ui::write(object(), "Text", TagObj ? "箱子上了密码锁" : "输入兑换码，领取一份礼物");
    return;
  }
  // A chest that has not read its code yet lets go by itself.
  if (TagObj && TagObj->get<Items_Display_GetBox>().Password_Input.empty()) TagObj = nullptr;
}
