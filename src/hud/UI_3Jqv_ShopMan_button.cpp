#include "core/Game.h"
#include "hud/HudScreen.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Game_Items.h"
#include "items/Notices.h"
#include "menus/popups/UI_3Jqv_ViewTip_button.h"
#include "party/Game_Hunter.h"

namespace {

const std::string kGold = "Gold";

// One row of a shopkeeper's offer: goods for gold, gold for goods, or one item for another.
class UI_3Jqv_ShopMan_button : public Component {
 public:
  int Num = 0;  // its row of the offer
  Ref<ui::Image> icon;
  Ref<ui::Label> label_name, label_price;
  Ref<UI_3Jqv_ViewTip_button> ViewTip_obj;

  void fields(Fields& f) override {
    f("Num", Num);
    f("icon", icon);
    f("label_name", label_name);
    f("label_price", label_price);
    f("ViewTip_obj", ViewTip_obj);
  }

  void lateFrame() override {
    icon->art = goods() == kGold ? "glyph_coin" : itemArt(goods());
    label_name->text = goods() == kGold ? join(quantity(), " 金币")
                                        : join(Game_Items::nameOf(goods()), UI_All::Color_Grey, " ", quantity(), " 个");
    ViewTip_obj->Input(goods(), "Items");

    const bool inGold = payment() == kGold, bargain = Game_Hunter::Skill_AssistPriceDown > 0;
    label_price->text =
        join(UI_All::Color_Yellowish, inGold ? "" : Game_Items::nameOf(payment()), " ",
             bargain ? UI_All::Color_Blue : "", price(), UI_All::Color_Yellowish, inGold ? " 金币" : " 个");
  }

  void pressed() override {
    if (UI_All::ShopMan_Type != 0) return;
    if (secure().getInt(payment()) < price() || (goods() == kGold && payment() == kGold))
      return notice::warn("条件不足");
    if (quantity() > Game_Items::capOf(goods()) - secure().getInt(goods())) return notice::refuse("无法购买");
    handOver();
    pay();
  }

 private:
  const std::string& goods() const { return UI_All::ShopMan_ItemsName.at(Num); }
  const std::string& payment() const { return UI_All::ShopMan_NeedItemsName.at(Num); }
  int quantity() const { return UI_All::ShopMan_ItemsValue.at(Num); }
  int price() const {
    const float asked = float(UI_All::ShopMan_NeedItemsValue.at(Num));
    return clamp(toInt((1 - Game_Hunter::Skill_AssistPriceDown) * asked), 1, kMostCount);
  }

  void handOver() const {
    if (goods() != kGold) return Game_Items::Get_Items(goods(), quantity(), true);
    Game::GetGold(quantity());
    UI_fire::Say_right_on = true;
    UI_All::Tip(join(UI_All::Color_White, "获得 金币 × ", quantity()));
  }

  void pay() const {
    if (payment() != kGold) return Game_Items::Get_Items(payment(), -price(), true);
    Game::GetGold(-price());
    notice::refuse(join("失去 ", UI_All::Color_Yellow, "金币", UI_All::Color_Red, " × ", price()));
  }
};
COMPONENT(UI_3Jqv_ShopMan_button);

}  // namespace
