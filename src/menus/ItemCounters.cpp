#include "menus/ItemCounters.h"

#include "core/Game.h"
#include "hud/HudScreen.h"
#include "hud/UI_All.h"
#include "items/Game_Items.h"
#include "menus/UI_3Jqv_ViewTip_button.h"

COMPONENT(UI_2Jqv_TankItems);
COMPONENT(UI_2Jqv_HumanItems);

namespace {

const std::string kElsewhere = "elsewhere";

class UI_2Jqv_HumanItems_button : public Component {
 public:
  std::string ItemsName;

  void pressed() override {
    UI_All::ItemsName = ItemsName;
    UI_All::OpenOrClose_UI(UI_All::ItemsBuy, true);
  }
};
COMPONENT(UI_2Jqv_HumanItems_button);

// Goods for a tank are only sold to one.
class UI_2Jqv_TankItems_button : public UI_2Jqv_HumanItems_button {
 public:
  void pressed() override {
    if (!Game::inTank()) return UI_All::Tip("……你的车不见了吗？");
    UI_2Jqv_HumanItems_button::pressed();
  }
};
COMPONENT(UI_2Jqv_TankItems_button);

}  // namespace

void ItemCounter::fields(Fields& f) {
  f("stock", stock);
  f("row", row);
}

void ItemCounter::validate(Problems& problems) {
  problems.require(stock.contains(kElsewhere), "there is no stock for the other towns");
  for (const auto& [area, items] : stock)
    for (const std::string& id : items) problems.require(Game_Items::isItem(id), join(area, " sells the unknown ", id));
}

void ItemCounter::fillOnce(bool& isFilled) {
  if (std::exchange(isFilled, true)) return;
  const std::vector<std::string>& items = stock.at(stock.contains(Game::TagScene_ID) ? Game::TagScene_ID : kElsewhere);
  const std::vector<Object*> rows = ui::rows(object(), *row, items.size());
  for (std::size_t i = 0; i < rows.size(); ++i) {
    const std::string& id = items[i];
    ui::image(*rows[i], "icon").art = itemArt(id);
    ui::write(*rows[i], "label_name", Game_Items::nameOf(id));
    ui::write(*rows[i], "label_jiage", join(secure().getInt(id + "_buy"), " 金币"));
    ui::write(*rows[i], "label_tip", replaceAll(plain().getText(id + "_tip"), "\n", " "));
    ui::widget<UI_3Jqv_ViewTip_button>(*rows[i], "ViewTip_obj").Input(id, "Items");
    rows[i]->get<UI_2Jqv_HumanItems_button>().ItemsName = id;
  }
}
