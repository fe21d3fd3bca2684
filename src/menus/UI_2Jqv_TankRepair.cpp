// The repair shop: mends a part for gold, unless it is too fine a piece of work for a town's mechanic.
#include "core/Game.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "menus/Figures.h"
#include "menus/VehicleView.h"

namespace {

constexpr int kBestShopLevel = 1;
const std::string kBeyondTheShop = "修理等级不足";

std::int64_t costOf(const WearingPart& part) {
  // Grows with the missing points and the repair level: 20 points at 3 gold each on level 1 cost 3
  // * 2 * 20 = 120. The cast comes first so that the whole product is worked out in 64 bits.
  return std::int64_t(part.pricePerPoint) * (part.repairLevel + 1) * (WearingPart::kIntact - part.condition());
}

bool isOnOffer(const WearingPart& part) {
  return part.repairLevel <= kBestShopLevel && costOf(part) >= 1 && secure().getInt("Gold") >= costOf(part);
}

class UI_2Jqv_TankRepair : public Component {
 public:
  void lateFrame() override {
    Vehicle* vehicle = drivenVehicle();
    for (int i = 0; i < WearingPart::kRows; ++i) {
      Object& row = *object().children()[i];
      // Called even when nothing is driven, so WearingPart::of() has to accept a null vehicle.
      const WearingPart part = WearingPart::of(vehicle, i);
      part.show(row);
      showPrice(ui::part(row, "label_Repair"), vehicle ? quote(part) : "-", costOf(part) > 0, isOnOffer(part));
      row.findBelow<ui::Button>()->usable = isOnOffer(part);
    }
  }

 private:
  static std::string quote(const WearingPart& part) {
    // Tested before the level, so an intact part reads as undamaged even if the shop could not
    // mend it.
    if (costOf(part) < 1) return "无损坏";
    return part.repairLevel <= kBestShopLevel ? join(costOf(part), "金币") : kBeyondTheShop;
  }
};
COMPONENT(UI_2Jqv_TankRepair);

class UI_2Jqv_TankRepair_button : public Component {
 public:
  int Num = 1;  // its row, from 1

  void fields(Fields& f) override { f("Num", Num); }

  void pressed() override {
    Vehicle* vehicle = drivenVehicle();
    if (!vehicle) return UI_All::Tip(Game::User_Num == kHunter ? "你的战车在哪？" : "？？？");
    const WearingPart part = WearingPart::of(vehicle, Num - 1);
    if (part.repairLevel > kBestShopLevel) return UI_All::Tip(kBeyondTheShop);
    // The press checks again, as the button's state dates from the last lateFrame().
    if (!isOnOffer(part)) return;

    // Paid before the durability is restored, while the damage still sets the price. The cost is
    // at most the gold held, so it fits an int.
    Game::GetGold(-int(costOf(part)));
    *part.durability = WearingPart::kIntact;
    Game::Game_AllReTurn();
  }
};
COMPONENT(UI_2Jqv_TankRepair_button);

}  // namespace
