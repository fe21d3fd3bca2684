#include "items/workshop.h"
#include "menus/popups/UI_3Jqv_ItemsUse.h"
#include "party/Game_Hunter.h"

using Bag = Workshop;

namespace {
std::string entry(int index) { return plain().getText(Game_Items::listKey(index)); }
}  // namespace

TEST_F(Bag, ListsWhatIsHeldAndReusesFreedEntries) {
  Game_Items::Get_Items("Items_Rag", 2, true);
  EXPECT_EQ(entry(0) + entry(1) + entry(2), "Items_MapItems_GoodsItems_Rag");

  Game_Items::Get_Items("Items_Goods", -99, true);
  EXPECT_TRUE(told("物资箱[FF0000] × 99"));
  EXPECT_EQ(count("Items_Goods"), 0);
  EXPECT_EQ(entry(1), "");

  Game_Items::Get_Items("Items_Rag", 1, false);
  Game_Items::Get_Items("Items_Coin", 1, false);
  EXPECT_EQ(entry(1) + entry(2) + entry(3), "Items_CoinItems_Rag");
}

TEST_F(Bag, KeepsCapsAndIgnoresUnknownItems) {
  for (const char* id : {"Items_Map", "Items_Rag", "Items_Rag", "Items_SpecialSkill_28", "Gold"})
    Game_Items::Get_Items(id, 2'000'000'000, false);
  EXPECT_EQ(count("Items_Map"), 1);
  EXPECT_EQ(count("Items_Rag"), kMostCount);
  EXPECT_EQ(count("Items_SpecialSkill_28"), 0);
  EXPECT_EQ(gold(), 0);
}

TEST_F(Bag, BuysOnlyWhatCanBePaidAndCarried) {
  struct Case {
    const char* id;
    int wanted, goldAfter, countAfter;
    const char* tip;
  };
  secure().setInt("Gold", 1150);
  for (const Case& c : {Case{"Items_GodSadBracelet", 3, 1000, 1, "× 1"},
                        {"Items_GodSadBracelet", 1, 1000, 1, "无法购买"},
                        {"Items_ShipKey1", 1, 1000, 0, "无法购买"},
                        {"Items_Armoredbag1", -1, 1000, 0, "无法购买"},
                        {"Items_Armoredbag1", 3, 1000, 0, "条件不足\n缺少 500金币"},
                        {"Items_BigMammothIvory", 10000, 1000, 0, "缺少 2999999000金币"},
                        {"Items_Armoredbag1", 2, 0, 2, "× 2"}}) {
    Game_Items::BuyItems(c.id, c.wanted);
    EXPECT_TRUE(told(c.tip)) << c.id;
    EXPECT_EQ(gold(), c.goldAfter) << c.id;
    EXPECT_EQ(count(c.id), c.countAfter) << c.id;
  }
}

TEST_F(Bag, Sells) {
  for (const char* id : {"Items_ReturnGaE", "Items_Lead", "Items_wallet2"}) {
    secure().setInt(id, 2);
    Game_Items::SaleItems(id, id == std::string("Items_wallet2") ? 3 : 1);
    EXPECT_TRUE(told("无法卖出")) << id;
    EXPECT_EQ(count(id), 2);
  }
  UI_3Jqv_ItemsUse::on = true;
  Game_Items::SaleItems("Items_wallet2", 2);
  EXPECT_EQ(gold(), 2000);
  EXPECT_FALSE(UI_3Jqv_ItemsUse::on);

  secure().setInt("Items_IntactAntEggs", 50000);
  Game_Items::SaleItems("Items_IntactAntEggs", 50000);
  EXPECT_EQ(gold(), kMostCount);
}

TEST_F(Bag, DropsFollowTheirRateAndTheLootSkill) {
  for (int kill = 0; kill < 500; ++kill) Game_Items::NpcItemsList("Items_Rag", 2, 5);
  EXPECT_NEAR(count("Items_Rag"), 200, 50);
  Game_Hunter::Skill_AssistItemsGetNum = 2;
  for (int kill = 0; kill < 200; ++kill) Game_Items::NpcItemsList("Items_Coin", 1, 1);
  EXPECT_NEAR(count("Items_Coin"), 300, 25);
}

TEST_F(Bag, EverySixthAdvertGivesAPartsBox) {
  for (int advert = 1; advert <= 6; ++advert) {
    EXPECT_EQ(count("Items_SparePartsKit"), 0);
    Game_Items::Ad_GetItems_on = true;
    runFrames(1);
  }
  EXPECT_EQ(count("Items_SparePartsKit"), 1);
  EXPECT_EQ(plain().getInt("GetReWard_temp"), 0);
  EXPECT_EQ(secure().getInt("Ad_videoScore"), 6);

  Game_Items::UseItems("Items_SparePartsKit");
  runFrames(1);
  EXPECT_TRUE(told(" × 1"));
  EXPECT_EQ(count("Items_SparePartsKit"), 0);
}

TEST_F(Bag, ACrateOpenedWithAnAdvertStillPays) {
  plain().setInt("GetReWard_temp", 5);
  Game_Items::Ad_GetItems_on = true;
  Game_Items::UseItems("Items_Goods");
  runFrames(1);
  EXPECT_EQ(entry(2), "Items_SparePartsKit");
  EXPECT_NE(entry(3), "");
  EXPECT_EQ(secure().getInt("Ad_videoScore"), 1);
}

TEST_F(Bag, CratesDrawTierRowAndAmountInThatOrder) {
  int checked = 0;
  for (int seed = 1; seed <= 300; ++seed) {
    seedRandom(seed);
    const int tier = randomInt(0, 100), row = randomInt(0, 30), amount = randomInt(0, 100);
    if (row != 7 && row != 29) continue;
    const int rank = tier <= 10 ? 0 : tier <= 50 ? 1 : 2;
    const bool coins = row == 29 && randomInt(0, 2) == 1;
    const std::string id = coins      ? "Items_GameCoin"
                           : row == 7 ? std::array{"Items_hp5", "Items_PaintRed", "Items_SpecialSkill_4"}[rank]
                                      : join("Items_wallet", 3 - rank);
    int expected = 1;
    for (const int below : {61, 41, 21, 11, 6, 3}) expected += amount < below;
    if (coins) expected = randomInt(std::array{6, 4, 2}[rank], std::array{12, 6, 4}[rank]);

    secure().setInt(id, 0);
    seedRandom(seed);
    main->get<Game_Items>().AD_GetItems(false);
    EXPECT_EQ(count(id), expected) << id;
    ++checked;
  }
  EXPECT_GT(checked, 10);
}
