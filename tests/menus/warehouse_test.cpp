#include "items/Player_Chassis.h"
#include "menus/UI_2Jqv_Items.h"
#include "menus/menu_test.h"
#include "menus/popups/UI_3Jqv_ItemsUse.h"
#include "party/Game_Team.h"

namespace {

class Warehouse : public MenuTest {
 protected:
  void SetUp() override {
    MenuTest::SetUp();
    give("Items_Map", -1);
    give("Items_Goods", -10);
  }
  static void give(const std::string& id, int count = 1) { Game_Items::Get_Items(id, count, false); }
  static void open() { openPage(UI_2Jqv::kWarehouse); }
  static Names listed() { return shownChildren(*UI_2Jqv_Items::Grid_Tag); }
};

TEST_F(Warehouse, ListsByGroupAndLaterFindsAtTheEnd) {
  const std::pair<const char*, int> kGroups[] = {
      {"Items_Rose", 0}, {"Items_Coin", 1}, {"Items_hp1", 5}, {"Items_hp2", -1}, {"Items_hp3", 1}};
  for (const auto& [id, group] : kGroups) {
    plain().setInt(join(id, "_list"), group);
    give(id);
  }
  open();
  EXPECT_EQ(listed(), (Names{"Items_hp1", "Items_Coin", "Items_hp3", "Items_Rose"}));

  give("Items_Map");
  open();
  EXPECT_EQ(listed(), (Names{"Items_hp1", "Items_Coin", "Items_hp3", "Items_Rose", "Items_Map"}));
}

TEST_F(Warehouse, AnEntryThatChangedHandsShowsItsNewItem) {
  give("Items_hp1");
  open();
  UI_All::AllClose();
  runFrames(2);
  give("Items_hp1", -1);
  give("Items_Rose");  // takes the entry
  give("Items_hp1");
  open();
  EXPECT_EQ(listed(), (Names{"Items_hp1", "Items_Rose"}));
}

TEST_F(Warehouse, ButtonsShowCountCooldownAndRestriction) {
  give("Items_hp1", 2);
  give("Items_Rose");
  give("Items_CampingTent");
  give("Items_Map");
  secure().setInt("Items_Map", Game_Items::capOf("Items_Map") + 1);
  open();
  UI_fire::HPup_CD = 7.6f;
  Game::Game_AllReTurn();
  runFrames(1);

  EXPECT_EQ(labelNamed("Items_hp1/Count"), "2");
  EXPECT_EQ(labelNamed("Items_hp1/Countdown"), "7");
  EXPECT_NEAR(widgetNamed("Items_hp1/Cover").get<ui::Image>().amount, 7.6f / UI_fire::HpSp_UseCD, 0.01);
  EXPECT_EQ(labelNamed("Items_Rose/Count"), "");
  EXPECT_EQ(Game_Items::GetNum("Items_Map"), Game_Items::capOf("Items_Map"));
  EXPECT_EQ(labelNamed("Items_CampingTent/Count"), "限制");
  press("Items_CampingTent");
  EXPECT_FALSE(UI_3Jqv_ItemsUse::on);
}

TEST_F(Warehouse, UsingOrSellingTheLastOneRemovesItsButton) {
  give("Items_wallet1");
  give("Items_hp1");
  const int purse = gold();
  open();
  press("Items_wallet1");
  EXPECT_FALSE(shows("快捷键1"));
  press("使用");
  expectTip("获得 100金币");
  EXPECT_EQ(listed(), Names{"Items_hp1"});

  press("Items_hp1");
  EXPECT_TRUE(shows("售出价格：15 金币"));
  press("出售");
  press("卖出");
  EXPECT_EQ(gold(), purse + 115);
  EXPECT_FALSE(UI_3Jqv_ItemsUse::on);
  EXPECT_EQ(listed(), Names{});
}

TEST_F(Warehouse, TheMenuKeyClosesThePopupAndUsesNothing) {
  give("Items_wallet1");
  open();
  press("Items_wallet1");
  play("key Escape\nwait 0.2");
  EXPECT_FALSE(UI_3Jqv_ItemsUse::on);
  EXPECT_TRUE(UI_2Jqv::on);
  EXPECT_EQ(Game_Items::GetNum("Items_wallet1"), 1);
}

TEST_F(Warehouse, AQuickKeyTogglesAndMoves) {
  const auto keys = [] { return Names{plain().getText("QuickKey_1_Tank"), plain().getText("QuickKey_2_Tank")}; };
  give("Items_hp1");
  open();
  press("Items_hp1");
  press("QuickKey1");
  EXPECT_EQ(keys(), (Names{"Items_hp1", ""}));
  press("QuickKey2");
  EXPECT_EQ(keys(), (Names{"", "Items_hp1"}));
  press("QuickKey2");
  EXPECT_EQ(keys(), (Names{"", ""}));

  press("QuickKey1");
  give("Items_hp1", -1);
  press("QuickKey2");
  expectTip("条件不足");
  EXPECT_EQ(keys(), (Names{"", ""}));
}

TEST_F(Warehouse, ThePickerOffersOnlyThoseWhomTheItemSuits) {
  give("Items_Armoredbag1");
  give("Items_Human_Hp1");
  open();
  auto& companion = createObject("Companion").add<RoleAttributes>();
  companion.enable(false);
  companion.Hp_max = 1000;
  companion.Hp = 500;
  Game_Team::Apc[2] = companion.object();
  const auto offered = [] {
    std::string rows;
    for (int row = 0; row < 4; ++row) rows += buttonNamed(join("Member", row)).usable ? 'x' : '-';
    return rows;
  };

  const int plates = Game::Player_obj->get<RoleAttributes>().Sp;
  press("Items_Armoredbag1");
  press("使用");
  EXPECT_EQ(offered(), "x---");
  press("Member0");
  expectTip("增加500装甲片");
  EXPECT_EQ(plain().getInt("Sp"), plates + 500);
  press("Close");

  press("Items_Human_Hp1");
  press("使用");
  EXPECT_EQ(offered(), "--x-");
  press("Member2");
  EXPECT_EQ(companion.Hp, 600);
}

TEST_F(Warehouse, OneChipImportsAllDrivingDataAndTheNextIsKept) {
  secure().setInt("Items_TankUseData_UseExp", 100);
  for (const bool holdsData : {true, false}) {
    give("Items_TankUseData");
    open();
    const int before = Player_Chassis::UseExp_exp;
    press("Items_TankUseData");
    press("使用");
    press("确定");
    expectTip(holdsData ? "使用了" : "条件不足");
    EXPECT_EQ(Player_Chassis::UseExp_exp - before, holdsData ? 100 : 0);
    EXPECT_EQ(Game_Items::GetNum("Items_TankUseData"), holdsData ? 0 : 1);
  }
}

}  // namespace
