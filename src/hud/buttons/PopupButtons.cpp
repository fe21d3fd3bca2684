// The buttons of the small popups that need nothing but the popup's own state.
#include "core/Game.h"
#include "core/Game_ToScene.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "items/Game_Items.h"
#include "menus/UI_2Jqv_Items.h"

namespace {

// Confirms a trade or changes its quantity: by one for a click, and in growing strides while it is held.
class TradeButton : public Component {
 public:
  enum Role { kConfirm, kMore, kFewer };
  int Num = kConfirm;

  void fields(Fields& f) override { f("Num", Num); }
  void pressed() override {
    if (Num == kConfirm) return trade();
    const int step = object().get<ui::Button>().isHeld() ? stride(UI_All::SetNum) : 1;
    UI_All::SetNum += Num == kMore ? step : -step;
  }

 private:
  virtual void trade() = 0;
  virtual int stride(int quantity) const = 0;
};

class UI_3Jqv_ItemsBuy_button : public TradeButton {
  void trade() override { Game_Items::BuyItems(UI_All::ItemsName, UI_All::SetNum); }
  int stride(int quantity) const override { return quantity > 100 ? 10 : 1; }
};
COMPONENT(UI_3Jqv_ItemsBuy_button);

class UI_3Jqv_ItemsSale_button : public TradeButton {
 public:
  void lateFrame() override { object().get<ui::Button>().usable = Num != kConfirm || UI_All::SetNum >= 1; }

 private:
  void trade() override {
    Game_Items::SaleItems(UI_All::ItemsName, UI_All::SetNum);
    ++UI_2Jqv_Items::ReTurn_State;
  }
  int stride(int quantity) const override {
    return quantity > 10000 ? 1000 : quantity > 1000 ? 100 : quantity > 10 ? 10 : 1;
  }
};
COMPONENT(UI_3Jqv_ItemsSale_button);

// Turns a page of the notes.
class UI_3Jqv_NoteTip_button : public Component {
 public:
  int Num = 1;  // 1 back, 2 on

  void fields(Fields& f) override { f("Num", Num); }
  void pressed() override {
    UI_All::Panel_3Jqv_NoteTip_num = page();
    ui::widget<ui::ScrollView>(object().root(), "Scroll").toTop();
  }
  void lateFrame() override {
    object().get<ui::Button>().usable = page() >= 0 && page() < int(UI_All::Panel_3Jqv_NoteTip_text.size());
  }

 private:
  int page() const { return UI_All::Panel_3Jqv_NoteTip_num + (Num == 2 ? 1 : -1); }
};
COMPONENT(UI_3Jqv_NoteTip_button);

// Changes the volume whose key is the name of its row.
class UI_3Jqv_VolumeSet : public Component {
 public:
  float Value = 0;  // decibels

  void fields(Fields& f) override { f("Value", Value); }
  void pressed() override { UI_All::SetVolume(object().parent()->name, Value); }
};
COMPONENT(UI_3Jqv_VolumeSet);

// Starts the damage statistics anew.
class UI_3Jqv_Dps_button : public Component {
 public:
  void pressed() override {
    Game::Dps_atk = Game::Dps_behit = {};
    UI_All::OpenOrClose_UI(UI_All::Dps, false);
  }
};
COMPONENT(UI_3Jqv_Dps_button);

class UI_3Jqv_OutDream_button : public Component {
 public:
  void pressed() override { Game_ToScene::OutDream(); }
};
COMPONENT(UI_3Jqv_OutDream_button);

}  // namespace
