#include "menus/town.h"
#include "menus/popups/UI_3Jqv_Repairkit.h"

namespace {

class Town : public MenuTest {
 protected:
  static Object& page() { return *widgetNamed("Label_town_name").parent(); }

  static void visit(const std::string& counter, int withGold) {
    secure().setInt("Gold", withGold);
    arrive("Scene_Lado");
    press(counter);
  }
  static std::string tabs() {
    std::string captions;
    for (const Object* tab : page().at("Tabs").children()) captions += tab->get<ui::Button>().text + "|";
    return captions;
  }
  static void mend(int row) {
    ui::button(*widgetNamed("Mend").parent()->parent()->children()[row], "Mend").click();
    runSeconds(0.2f);
  }
};

}  // namespace

TEST_F(Town, OffersWhatThePlaceAndTheWayInSay) {
  const std::tuple<const char*, const char*, const char*, bool> cases[] = {
      {"Scene_MacaVillage", "OutDian_Any", "勇士中心|战车补给店|拖车屋||||||", false},
      {"Scene_Rock", "OutDian_Scene_Rock_To_Rock_Down", "勇士中心|船舰补给店|船舰修理店||||||", true},
      {"Scene_Rock", "OutDian_Scene_Rock_To_Rock_Up",
       "勇士中心|战车补给店|战车修理店|战车改造店|战车道具店|旅馆|拖车屋|战车底盘改造店|", true},
      {"Scene_Rock", "OutDian_Elsewhere", "||||||||", true},
      {"Scene_Nowhere", "OutDian_Any", "||||||||", false},
  };
  for (const auto& [area, arrival, captions, hasDoor] : cases) {
    arrive(area, arrival);
    EXPECT_EQ(tabs(), captions);
    EXPECT_EQ(shows("进入城镇"), hasDoor) << area;
  }
  Game::TrainStation_ID = 1;
  arrive("Scene_Lado");
  EXPECT_EQ(tabs(), "列车站点||||||||");
  EXPECT_TRUE(shows("货运列车") && !shows("进入城镇") && shows("暂时不支持载具运输呢"));
}

TEST_F(Town, EachTabShowsOneClerkAndOneCounter) {
  arrive("Scene_Lado");
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"战车补给店", "罗德拉", "Panel_TankSupply"},
      {"战车改造店", "哈德卡", "Panel_TankReform"},
      {"战车修理店", "斯达克", "Panel_TankRepair"},
      {"战车道具店", "塔塔", "Panel_TankItems"},
      {"旅馆", "阿芝莎", "Panel_Hotel"},
      {"拖车屋", "巴顿", "Panel_TankTrailer"},
  };
  for (const auto& [tab, clerk, counter] : cases) {
    press(tab);
    EXPECT_EQ(labelNamed("Npc_name"), clerk);
    EXPECT_EQ(shownChildren(page().at("Counter")), Names{counter});
  }
}

TEST_F(Town, ADoorToNowhereChangesNothing) {
  arrive("Scene_Sun");
  Game::InTown = false;
  Game::InShip_on = true;  // in a cabin whose berth was never stored
  buttonNamed("InTown_button_obj").click();
  EXPECT_TRUE(Game::InShip_on && Game::User_Num != kShip && UI_All::Panel_3Jqv_Tip_on);
}

TEST_F(Town, SupplySellsWholePacksAndWhatIsMissing) {
  visit("战车补给店", 0);
  const int armour = tank().stats().Sp_max;
  const struct {
    const char* button;
    int gold, shells, armour, goldAfter, shellsAfter, armourAfter;
  } cases[] = {
      {"Pack1", 900, 3, armour, 840, 7, armour},
      {"Pack1", 900, 61, armour, 840, 62, armour},
      {"Pack1", 59, 61, armour, 59, 61, armour},
      {"Pack1", 900, 62, armour, 900, 62, armour},
      {"Fill1", 884, 3, armour, 884, 3, armour},
      {"PackArmour", 9, 3, armour - 25, 8, 3, armour - 15},
      {"PackArmour", 9, 3, armour - 5, 8, 3, armour},
      {"FillArmour", 9, 3, armour - 25, 7, 3, armour},
      {"FillArmour", 9, 3, armour + 50, 9, 3, armour + 50},
  };
  for (const auto& c : cases) {
    secure().setInt("Gold", c.gold);
    tank().SupplyValue_Weapon[0] = 4;  // at 15 a shell
    tank().Bullet_Weapon[0] = c.shells;
    tank().stats().Sp = c.armour;
    runFrames(2);
    press(c.button);
    EXPECT_EQ(std::tuple(gold(), tank().Bullet_Weapon[0], tank().stats().Sp),
              std::tuple(c.goldAfter, c.shellsAfter, c.armourAfter))
        << c.button << " with " << c.gold;
  }

  secure().setInt("Gold", 100'000);
  tank().stats().Sp = 0;
  runFrames(2);
  const std::string total = labelNamed("Total");
  press("全部补满");
  EXPECT_EQ(join(100'000 - gold(), " 金币"), total);
  EXPECT_EQ(tank().Bullet_Weapon, tank().BulletMax_Weapon);
  EXPECT_EQ(tank().stats().Sp, armour);
  EXPECT_EQ(labelNamed("Total"), "已满载");
}

TEST_F(Town, RepairsCostByLevelAndDamage) {
  visit("战车修理店", 0);
  const struct {
    int price, level, gold;
    const char* quote;
    int goldAfter, durability;
  } cases[] = {
      {3, 0, 200, "180金币", 20, 100},
      {3, 1, 360, "360金币", 0, 100},
      {3, 1, 359, "360金币", 359, 40},
      {3, 2, 9000, "修理等级不足", 9000, 40},
      {kMostCount, 1, kMostCount, "119999999880金币", kMostCount, 40},
  };
  for (const auto& c : cases) {
    secure().setInt("Gold", c.gold);
    tank().Naijiu_Power = 40;
    tank().Repair_Power = c.price;
    tank().RepairkitLv_Power = c.level;
    runFrames(1);
    EXPECT_TRUE(shows(c.quote)) << c.quote;
    mend(4);
    EXPECT_EQ(std::pair(gold(), secure().getInt("TankWeaponList_Power0_Naijiu")), std::pair(c.goldAfter, c.durability));
  }
}

TEST_F(Town, AKitRepairTakesTheCheapestKitAndThenHasToWait) {
  secure().setInt("Items_repairkit0", 0);
  secure().setInt("Items_repairkit1", 1);
  secure().setInt("Items_repairkit2", 2);
  tank().Naijiu_Weapon[0] = tank().Naijiu_Cpu = 10;
  play("key Escape");
  press("修理箱");
  mend(0);
  expectTip("修理完毕");
  EXPECT_FALSE(UI_3Jqv_Repairkit::on);
  EXPECT_EQ(tank().Naijiu_Weapon[0], 100);
  EXPECT_EQ(secure().getInt("Items_repairkit1"), 0);

  runSeconds(20);  // the wait does not pass in the menu
  press("修理箱");
  EXPECT_TRUE(shows("1个/拥有 2个"));
  mend(3);
  expectTip("修理间隔中..[ 15 ]");
  EXPECT_EQ(tank().Naijiu_Cpu, 10);
  EXPECT_EQ(secure().getInt("Items_repairkit2"), 2);
}

TEST_F(Town, TheShopSellsThisTownsStock) {
  const int bags = Game_Items::GetNum("Items_Armoredbag1");
  visit("战车道具店", 1200);
  press(Game_Items::nameOf("Items_Armoredbag1"));
  press("More");
  press("买入");
  EXPECT_EQ(std::pair(gold(), Game_Items::GetNum("Items_Armoredbag1")), std::pair(200, bags + 2));

  UI_All::OpenOrClose_UI(UI_All::Everything, false);
  arrive("Scene_Sun");
  press("战车道具店");
  EXPECT_TRUE(shows(Game_Items::nameOf("Items_PowerFuel")));
  EXPECT_FALSE(shows(Game_Items::nameOf("Items_chuanzhenNeed")));
  press("人类道具店");
  EXPECT_TRUE(shows(Game_Items::nameOf("Items_CampingTent")));
}

TEST_F(Town, AHunterOnFootIsTurnedAway) {
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"战车补给店", "Fill1", "这可是好几吨重的……"},
      {"战车修理店", "Mend", "你的战车在哪？"},
      {"战车道具店", "tank_shop_row", "……你的车不见了吗？"},
  };
  tank().Naijiu_Weapon[0] = 90;
  for (const auto& [counter, button, answer] : cases) {
    visit(counter, 5000);
    Game::User_Num = kHunter;
    buttonNamed(button).click();
    Game::User_Num = kOwnTank;
    runFrames(3);
    expectTip(answer);
    EXPECT_TRUE(gold() == 5000 && !UI_All::Panel_ItemsBuy_on) << counter;
  }
}
