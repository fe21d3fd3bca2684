// The two counters of the town page that hand out tank parts: for gold, and for vouchers.
#include "core/Game.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Game_Items.h"
#include "items/Game_TankWeapon.h"
#include "menus/Figures.h"
#include "menus/counters/Stock.h"

namespace {

const std::string kVoucher = "Items_GameExchange";

std::vector<Object*> freshRows(Object& counter, const Object& row, std::size_t count) {
  Object& list = ui::part(counter, "List");
  list.get<ui::ScrollView>().toTop();
  return ui::rows(list, row, count);
}

class UI_2Jqv_TankWeapon_button : public Component {
 public:
  std::string TankWeaponID;

  void pressed() override {
    if (Game::User_Num == kOwnTank) Game_TankWeapon::TankWeapon_Buy(TankWeaponID);
    if (Game::User_Num == kHunter) UI_All::Tip("……你的车不见了吗？");
    if (Game::User_Num == kRentedTank) UI_All::Tip("不是你的车吧……");
  }
};
COMPONENT(UI_2Jqv_TankWeapon_button);

class UI_2Jqv_TankWeapon : public Component {
 public:
  void fields(Fields& f) override {
    f("stock", stock.byArea);
    f("Items_button_obj", Items_button_obj);
  }

  void validate(Problems& problems) override { stock.check(problems, isWare); }

  void enabled() override {
    const std::vector<std::string>& models = stock.here();
    const std::vector<Object*> rows = freshRows(object(), *Items_button_obj, models.size());
    for (std::size_t i = 0; i < rows.size(); ++i) {
      showWare(*rows[i], models[i], inGold(plain().getInt(models[i] + "_Buy")));
      rows[i]->findBelow<UI_2Jqv_TankWeapon_button>()->TankWeaponID = models[i];
    }
  }

 private:
  Stock<std::string> stock;
  Ref<Object> Items_button_obj;  // template of a row
};
COMPONENT(UI_2Jqv_TankWeapon);

struct Prize {
  std::string id;             // an item or a part model
  int BuyByGameExchange = 0;  // in vouchers; an item costs none, but gold

  void fields(Fields& f) {
    f.required("id", id);
    f("vouchers", BuyByGameExchange);
  }
};

class UI_2Jqv_GameExchange_button : public Component {
 public:
  Prize prize;

  void pressed() override {
    if (prize.BuyByGameExchange > 0) return exchange();
    UI_All::ItemsName = prize.id;
    UI_All::OpenOrClose_UI(UI_All::ItemsBuy, true);
  }

 private:
  void exchange() const {
    if (Game::User_Num != kOwnTank)
      return UI_All::Tip(Game::User_Num == kRentedTank ? "商会的车啊…" : "找不到战车的话可以去求助哦…");
    if (Game_Items::GetNum(kVoucher) < prize.BuyByGameExchange) {
      UI_fire::Say_error_on = true;
      return UI_All::Tip("奖品兑换券不足");
    }
    if (handOver(prize.id)) Game_Items::Get_Items(kVoucher, -prize.BuyByGameExchange, true);
    Game::Game_AllReTurn();
  }
};
COMPONENT(UI_2Jqv_GameExchange_button);

class UI_2Jqv_GameExchange : public Component {
 public:
  void fields(Fields& f) override {
    f("stock", stock.byArea);
    f("row", row);
  }

  void validate(Problems& problems) override {
    stock.check(problems, [](const Prize& prize) { return isWare(prize.id); });
  }

  void enabled() override {
    const std::vector<Prize>& prizes = stock.here();
    const std::vector<Object*> rows = freshRows(object(), *row, prizes.size());
    for (std::size_t i = 0; i < rows.size(); ++i) {
      const auto& [id, vouchers] = prizes[i];
      showWare(*rows[i], id,
               vouchers > 0 ? join(vouchers, " ", Game_Items::nameOf(kVoucher)) : inGold(secure().getInt(id + "_buy")));
      ui::button(*rows[i], "Buy").text = vouchers > 0 ? "兑换" : "购买";
      rows[i]->findBelow<UI_2Jqv_GameExchange_button>()->prize = prizes[i];
    }
  }

  void lateFrame() override {
    ui::write(object(), "Vouchers", join(Game_Items::nameOf(kVoucher), " × ", Game_Items::GetNum(kVoucher)));
  }

 private:
  Stock<Prize> stock;
  Ref<Object> row;
};
COMPONENT(UI_2Jqv_GameExchange);

}  // namespace
