// Random rewards: for an advert, a supply crate or a parts box.
#include "core/Game.h"
#include "hud/UI_All.h"
#include "items/Game_Items.h"
#include "items/TankParts.h"
#include "menus/UI_2Jqv_Items.h"

namespace {

struct Reward {
  std::string item;
  int count = 1;
};

// See data/tables/rewards.yaml.
struct RewardTable {
  struct Tier {
    int below = 0;
    std::vector<std::string> items;
    std::string wallet;
    std::array<int, 2> coins{};

    void fields(Fields& f) {
      f.required("below", below);
      f.required("items", items);
      f.required("wallet", wallet);
      f.required("coins", coins);
    }
  };
  struct Amount {
    int below = 0, count = 1;

    void fields(Fields& f) {
      f.required("below", below);
      f.required("count", count);
    }
  };

  int rows = 0;
  std::vector<Tier> tiers;
  std::vector<Amount> amounts;

  void fields(Fields& f) {
    f.required("rows", rows);
    f.required("tiers", tiers);
    f.required("amounts", amounts);
  }
};

const RewardTable& rewards() {
  static const auto table = readTable<RewardTable>("tables/rewards");
  return table;
}

template <class Entry>
const Entry& entryFor(const std::vector<Entry>& entries, int roll) {
  for (const Entry& entry : entries)
    if (roll < entry.below) return entry;
  return entries.back();
}

Reward drawReward() {
  const RewardTable::Tier& tier = entryFor(rewards().tiers, randomInt(0, 100));
  const int row = randomInt(0, rewards().rows);
  const int count = entryFor(rewards().amounts, randomInt(0, 100)).count;
  if (row < std::ssize(tier.items)) return {tier.items[row], count};
  if (randomInt(0, 2) == 0) return {tier.wallet, count};
  return {"Items_GameCoin", randomInt(tier.coins[0], tier.coins[1] + 1)};
}

void give(const Reward& reward) {
  Game_Items::Get_Items(reward.item, reward.count, true);
  UI_2Jqv_Items::ReTurn = true;
  Game::Game_AllReTurn();
}

const DataCheck check("rewards", [](Problems& problems) {
  problems.require(!rewards().tiers.empty() && !rewards().amounts.empty(), "there is nothing to draw");
  for (const RewardTable::Tier& tier : rewards().tiers) {
    for (const std::string& id : tier.items) problems.require(Game_Items::isItem(id), id + " is no item");
    problems.require(Game_Items::isItem(tier.wallet), tier.wallet + " is no item");
  }
});

}  // namespace

void Game_Items::lateFrame() {
  if (Ad_GetItems_on) AD_GetItems(true);
  if (Goods_GetItems_on) AD_GetItems(false);
  if (GetReWard_on) GetReWard();
}

void Game_Items::AD_GetItems(bool IsAds) {
  const char* advertsWatched = "GetReWard_temp";  // since the last parts box
  if (IsAds) {
    plain().add(advertsWatched, 1);
    secure().add("Contribution_Ads_Value", 1);
    SetAd_videoScore(1);
  }
  (IsAds ? Ad_GetItems_on : Goods_GetItems_on) = false;

  Reward reward = GetReWard_temp < GetReWard_temp_Tag ? drawReward() : Reward{};
  if (plain().getInt(advertsWatched) >= GetReWard_temp_Tag) {
    plain().setInt(advertsWatched, 0);
    reward = {"Items_SparePartsKit"};
  }
  UI_All::OpenOrClose_UI(UI_All::GeneralTip, false);
  UI_All::Panel_3Jqv_Tip_text.clear();
  give(reward);
}

void Game_Items::GetReWard() {
  GetReWard_on = false;
  give({parts::material(anyOf(parts::Kinds))});
}

void Game_Items::SetAd_videoScore(int Value) { secure().add("Ad_videoScore", Value); }
