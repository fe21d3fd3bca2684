// The bag: counts, the list that the warehouse shows, trade and drops.
#include "items/Game_Items.h"

#include <algorithm>

#include "core/Game.h"
#include "engine/ui/containers.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Notices.h"
#include "menus/UI_2Jqv_Items.h"
#include "menus/popups/UI_3Jqv_ItemsUse.h"
#include "party/Game_Hunter.h"

COMPONENT(Game_Items);

namespace {

// Frees the entries of what has run out, and gives `id` the first free one unless it was listed.
void updateList(const std::string& id) {
  bool listed = false;
  int firstFree = -1;
  for (int entry = 0; entry < Game_Items::ListMax; ++entry) {
    const std::string key = Game_Items::listKey(entry);
    const std::string held = plain().getText(key);
    listed |= held == id;
    if (!held.empty()) {
      if (Game_Items::GetNum(held) > 0) continue;
      plain().setText(key, "");
    }
    if (firstFree < 0) firstFree = entry;
  }
  if (!listed && firstFree >= 0) plain().setText(Game_Items::listKey(firstFree), id);
}

void announce(const std::string& id, const std::string& name, int change, bool inPopup) {
  if (change > 0) {
    UI_fire::Say_right_on = true;
    if (inPopup)
      UI_All::Tip(join(UI_All::Color_White, "获得 ", UI_All::Color_Yellow, name, UI_All::Color_White, " × ", change));
    else
      UI_fire::GetItemsTip(id, join(UI_All::Color_White, "获得 ", name, " × ", change));
  } else if (change < 0 && inPopup) {
    notice::refuse(join("失去 ", UI_All::Color_Yellow, name, UI_All::Color_Red, " × ", -std::int64_t(change)));
  }
}

void closeTrade(UI_All::PanelId popup) {
  UI_All::SetNum = 1;
  UI_All::OpenOrClose_UI(popup, false);
  UI_fire::Say_right_on = true;
  if (UI_2Jqv_Items::Grid_Tag2) UI_2Jqv_Items::Grid_Tag2->enable(true);
  Game::Game_AllReTurn();
}

}  // namespace

void Game_Items::started() {
  SaveView();
  giveStartingItems();
}

void Game_Items::giveStartingItems() {
  if (plain().getInt("ItemsAll_Initialization") >= 1) return;
  plain().setInt("ItemsAll_Initialization", 1);
  for (const auto& [id, count] : {std::pair{"Items_Map", 1}, {"Items_Goods", 10}}) {
    secure().setInt(id, count);
    Get_Items(id, 0, false);
  }
}

int Game_Items::GetNum(const std::string& Name, int /*Value*/) { return secure().getInt(Name); }
std::string Game_Items::nameOf(const std::string& id) { return plain().getText(id + "_name"); }
std::string Game_Items::listKey(int entry) { return join("ItemsList_", entry, "_Id"); }

int Game_Items::capOf(const std::string& id) {
  const int cap = plain().getInt(id + "_max");
  return cap != 0 ? cap : kMostCount;
}

void Game_Items::Get_Items(const std::string& Get_ItemsName, int Num, bool IsView) {
  const std::string& id = Get_ItemsName;
  const std::string name = nameOf(id);
  if (id.empty()) return;
  if (name.empty()) return warnOnce(join("the bag has not taken ", id, ": the catalogue gives it no name"));
  secure().setInt(id, int(clamp(std::int64_t(GetNum(id)) + Num, 0, capOf(id))));
  updateList(id);
  announce(id, name, Num, IsView);
}

void Game_Items::BuyItems(const std::string& BuyItemsName, int Num) {
  const std::string& id = BuyItemsName;
  const int price = secure().getInt(id + "_buy");
  // Nobody pays for more than he can carry.
  const int count = std::min(Num, capOf(id) - clampCount(GetNum(id)));
  if (price < 1 || count < 1 || nameOf(id).empty()) return notice::refuse("无法购买");

  const std::int64_t total = std::int64_t(price) * count;
  const int gold = secure().getInt("Gold");
  if (gold < total) return notice::lacksGold(total - gold);
  Game::GetGold(-int(total));
  Get_Items(id, count, true);
  closeTrade(UI_All::ItemsBuy);
}

void Game_Items::SaleItems(const std::string& SaleItemsName, int Num) {
  const std::string& id = SaleItemsName;
  const int price = secure().getInt(id + "_sale");
  if (Num < 0 || GetNum(id) < Num || price < 1 || price > secure().getInt(id + "_buy") || nameOf(id).empty()) {
    notice::refuse("无法卖出");
  } else {
    const int gold = clampCount(std::int64_t(price) * Num);
    Game::GetGold(gold);
    Get_Items(id, -Num, true);
    UI_All::Tip(join(UI_All::Color_Yellow, "获得 ", gold, "金币"));
    closeTrade(UI_All::ItemsSale);
  }
  if (GetNum(id) < 1) UI_3Jqv_ItemsUse::on = false;
}

void Game_Items::NpcItemsList(const std::string& ItemsName, int Value, int Rate) {
  const int amount = randomInt(Value, Value + Game_Hunter::Skill_AssistItemsGetNum);
  if (oneIn(Rate)) Get_Items(ItemsName, amount, false);
}
