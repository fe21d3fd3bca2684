#include "menus/ItemCounters.h"

#include "core/Game.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "items/Game_Items.h"
#include "menus/Figures.h"

COMPONENT(UI_2Jqv_TankItems);
COMPONENT(UI_2Jqv_HumanItems);

namespace {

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
  f("stock", stock.byArea);
  f("row", row);
}

void ItemCounter::validate(Problems& problems) { stock.check(problems, Game_Items::isItem); }

void ItemCounter::fillOnce(bool& isFilled) {
  if (std::exchange(isFilled, true)) return;
  const std::vector<std::string>& items = stock.here();
  const std::vector<Object*> rows = ui::rows(object(), *row, items.size());
  for (std::size_t i = 0; i < rows.size(); ++i) {
    const std::string& id = items[i];
    showWare(*rows[i], id, inGold(secure().getInt(id + "_buy")));
    rows[i]->get<UI_2Jqv_HumanItems_button>().ItemsName = id;
  }
}
