#include <set>

#include "core/Game_EventTimer.h"
#include "items/Game_TankWeapon.h"
#include "menus/counters/Reform.h"
#include "menus/counters/UI_2Jqv_Hotel.h"
#include "menus/town.h"
#include "party/Game_Team.h"
#include "party/party.h"
#include "units/Fighter.h"

namespace {

class Counters : public MenuTest {
 protected:
  static void visit(const char* town, const char* counter, int withGold, const char* arrival = "OutDian_Any") {
    secure().setInt("Gold", withGold);
    arrive(town, arrival);
    press(counter);
  }
  static void getOut() { play("key Tab\nuntil body Player_human within 2\nwait 0.5"); }
  static void hearClerkOut() { play("press \"自动\"\nuntil no text \"自动\" within 15"); }
  static void clickInRow(const char* list, int row) {
    ui::button(*widgetNamed(list).children()[row], "Buy").click();
    runSeconds(0.2f);
  }
  static void fillStorage(const std::string& model) {
    while (Game_TankWeapon::GetTagWeapon(model, 0)) {
    }
    UI_All::OpenOrClose_UI(UI_All::GeneralTip, false);
  }
  static std::string stored(const char* instance) { return parts::modelOf(join("TankWeaponList_", instance)); }
};

}  // namespace

TEST_F(Counters, TheWeaponShopSellsThisTownsPartsForTheirPrice) {
  const int price = plain().getInt("Zhupao3_Buy");
  visit("Scene_Beaubourg", "战车装备店", price - 1);
  clickInRow("List", 0);
  expectTip("缺少 1金币");
  secure().setInt("Gold", price);
  clickInRow("List", 0);
  expectTip("获得");
  EXPECT_EQ(stored("Zhupao1"), "Zhupao3");
  EXPECT_EQ(gold(), 0);

  plain().setInt("Fupao3_Buy", 0);
  clickInRow("List", 1);
  expectTip("无法购买");

  visit("Scene_MonaPort", "战车装备店", 0, "OutDian_Scene_MonaPort_To_MonaPort_Up");
  EXPECT_EQ(shownChildren(widgetNamed("List")).size(), 7u);
}

TEST_F(Counters, VouchersAreTakenOnlyForAPrizeThatIsHandedOver) {
  Game_Items::Get_Items("Items_GameExchange", 100, false);
  fillStorage("Zhupao1");
  visit("Scene_Aola", "游戏商店", 0);
  clickInRow("List", 2);
  expectTip("战车装备主炮仓库已满");
  clickInRow("List", 3);
  expectTip("失去");
  EXPECT_EQ(stored("Fupao1"), "Fupao7");
  clickInRow("List", 3);
  expectTip("奖品兑换券不足");
  clickInRow("List", 1);
  EXPECT_TRUE(UI_All::Panel_ItemsBuy_on && UI_All::ItemsName == "Items_GameCoin");
}

TEST_F(Counters, AdvertPointsBuyOnlyWhatFits) {
  const std::tuple<int, int, int, int> cases[] = {
      {89, 0, 89, 0}, {90, 0, 0, 100}, {90, kMostCount - 99, 90, kMostCount - 99}};
  openPage(UI_2Jqv::kSettings);
  press("积分商店");
  for (const auto& [points, coins, pointsAfter, coinsAfter] : cases) {
    secure().setInt("Ad_videoScore", points);
    secure().setInt("Items_GameCoin", coins);
    clickInRow("Tab0", 0);
    press("确定");
    EXPECT_EQ(secure().getInt("Ad_videoScore"), pointsAfter);
    EXPECT_EQ(secure().getInt("Items_GameCoin"), coinsAfter);
  }
}

TEST_F(Counters, AnAchievementIsTakenOnceAndWaitsForRoom) {
  secure().setInt("Contribution_Ads_Value", 200);
  fillStorage("Fupao1");
  UI_All::OpenOrClose_UI(UI_All::Contribution, true);
  runSeconds(0.3f);
  const std::pair<const char*, const char*> presses[] = {
      {"Award1", "感谢你的支持！"}, {"Award1", "已获得奖励"}, {"Award4", "副炮仓库已满"}, {"Award5", "到达500"}};
  for (const auto& [award, tip] : presses) {
    press(award);
    expectTip(tip);
  }
  EXPECT_EQ(secure().getInt("Items_Goods"), 110);
  EXPECT_FALSE(secure().has("Contribution_Get_4"));
}

TEST_F(Counters, ReformPricesGrowWithLevelAndGrade) {
  const std::tuple<const char*, int, int, int, int> cases[] = {
      {"Zhupao1", 1, 0, 2000, 4}, {"Zhupao1", 1, 9, 164000, 58},  {"Zhupao1", 2, 1, 5333, 12},
      {"Power1", 2, 0, 2933, 6},  {"Chassis1", 1, 6, 170200, 40}, {"Fupao1", 1, 0, 1500, 4}};
  for (const auto& [model, grade, level, price, materials] : cases) {
    plain().setInt(join(model, "_Slv"), grade);
    const Bill bill = UI_2Jqv_TankReform::stepPrice(model, level);
    EXPECT_EQ(std::pair(bill.gold, bill.count), std::pair(std::int64_t(price), std::int64_t(materials))) << model;
  }
}

TEST_F(Counters, WhatAReformPromisesIsWhatThePartBecomes) {
  for (const parts::Kind kind : parts::Kinds) secure().setInt(parts::material(kind), 4);
  visit("Scene_Lado", "战车改造店", 15100);
  const auto column = [](const char* name) {
    Names figures;
    for (Object* row : widgetNamed("Before").parent()->parent()->children())
      if (row->ownActive()) figures.push_back(ui::label(*row, name).text);
    return figures;
  };
  for (const char* tab : {"Weapon1", "Weapon2", "Weapon3", "Cpu", "Engine", "Chassis"}) {
    press(tab);
    const Names before = column("Before"), promised = column("After");
    press("Reform");
    EXPECT_EQ(column("Before")[0], promised[0]) << tab;
    EXPECT_EQ(column("Before")[1], promised[1]) << tab;
    EXPECT_NE(before[0], promised[0]) << tab;
    EXPECT_FALSE(buttonNamed("Reform").usable);
  }
  EXPECT_EQ(gold(), 0);
}

TEST_F(Counters, AReformedGunFiresHarderShells) {
  plain().setInt("Zhupao1_Atk_Value", 1000);
  secure().setInt(parts::weaponOn(0) + "_Lv", 0);
  secure().setInt("Items_zhupaoNeed", 4);
  visit("Scene_Lado", "战车改造店", 2000);
  press("Reform");
  arrive("Scene_TestYard", "OutDian_Test");
  play("key Escape\nwait 5\nkey J");
  EXPECT_TRUE(watchBlows(2).contains(1100));
}

TEST_F(Counters, TwoClicksInAFramePayTwoPricesAndTheTopLevelEndsIt) {
  secure().setInt("Items_zhupaoNeed", 999);
  secure().setInt(parts::weaponOn(0) + "_Lv", 8);
  visit("Scene_Lado", "战车改造店", 1'000'000);
  for (int click = 0; click < 3; ++click) UI_2Jqv_TankReform::Reform_on();
  runSeconds(0.2f);
  expectTip("条件不足");
  EXPECT_EQ(gold(), 1'000'000 - 130000 - 164000);
  EXPECT_TRUE(shows("10/10") && shows("Max") && shows("无法改造"));
}

TEST_F(Counters, ARefittedHoleDropsItsWeaponAndChoicesStayWithTheirChassis) {
  secure().setInt("Items_chassisNeed", 12);
  visit("Scene_Rock", "战车底盘改造店", 143'999, "OutDian_Scene_Rock_To_Rock_Up");
  const auto step = [](int hole, const char* way) {
    ui::button(*widgetNamed("Back").parent()->parent()->children()[hole], way).click();
    runSeconds(0.1f);
  };
  step(0, "Back");
  step(1, "Back");
  press("Reform");
  expectTip("条件不足");
  secure().setInt("Gold", 144'000);
  press("Reform");
  expectTip("整体防御力提高50%");
  EXPECT_EQ(tank().Chassis_CanSetWeaponPos, "413");
  EXPECT_TRUE(tank().Id_Weapon[0].empty() && tank().Id_Weapon[1].empty() && !tank().Id_Weapon[2].empty());
  EXPECT_EQ(gold() + secure().getInt("Items_chassisNeed"), 0);

  step(2, "Next");
  Game_TankWeapon::GetTagWeapon("Chassis3", 0);
  Game_TankWeapon::UseWeapon("TankWeaponList_Chassis1", 0, 0);
  runFrames(2);
  EXPECT_EQ(UI_2Jqv_TankReformChassis::ChangeValue(), 0);
}

TEST_F(Counters, TheBoardListsThoseAtLargeFirstAndTheSaucerCanBeShared) {
  for (const char* key : {"Boss_StarAnt_Kill", "Boss_StarAnt_WantedSave", "Boss_Ufo_Kill"}) plain().setInt(key, 1);
  plain().setInt("FeederTask_00019_Save", 5);
  plain().setFloat("Boss_StarAnt_KillTimerBest", 0);
  Game_EventTimer::Boss_StarAnt_Timer = 100;
  secure().setInt("Gold", 0);
  arrive("Scene_Lado");
  const Names board = shownChildren(widgetNamed("Board"));
  EXPECT_EQ(Names(board.end() - 3, board.end()), (Names{"ThunderstormMeteorologicalCloud", "StarAnt", "Ufo"}));
  EXPECT_TRUE(shows("通缉中 16") && shows("12,000G") && !shows("领奖金"));

  buttonNamed("StarAnt").click();
  runFrames(2);
  EXPECT_TRUE(shows("重生时间: 00:01:") && shows("最高纪录 瞬间击杀") && shows("击杀时间 --:--:--"));
  buttonNamed("Ufo").click();
  runFrames(2);
  press("领奖金");
  expectTip("和巴特莱");
  EXPECT_EQ(gold(), 52500);
  EXPECT_EQ(plain().getInt("FeederTask_00019_Save"), 9999);
}

TEST_F(Counters, TheStrangeBedBringsADreamThatIsUnlocked) {
  std::set<int> dreamt;
  const auto sleepOften = [&] {
    for (int night = 0; night < 30; ++night) {
      UI_2Jqv_Hotel::Hotel(5);
      dreamt.insert(UI_2Jqv_Hotel::Dream_ID);
    }
  };
  arrive("Scene_Lado", Game::kHomeArrival);
  sleepOften();
  EXPECT_EQ(dreamt, std::set{0});
  secure().setInt("Town_Save_Aola", 1);
  sleepOften();
  EXPECT_EQ(dreamt, (std::set{0, 3001}));

  UI_2Jqv_Hotel::Dream_ID = 3001;
  ASSERT_TRUE(runUntil([] { return !UI_2Jqv_Hotel::Sleeping; }, 8.2f));
  EXPECT_EQ(Game::TagScene_ID, "Scene_Dream_RwSister1");
  EXPECT_EQ(Game::User_Num, kSecondDreamer);
}

TEST_F(Counters, TheTentHoldsItsSleeperUnlessSomethingComesNear) {
  getOut();
  play("at 12 -9\nwait 0.5");
  const int clock = Game_EventTimer::Game_DateTimer;
  UI_2Jqv_Hotel::CampingTent();
  play("wait 14\nexpect area Scene_TestYard\nexpect near 12 -9 0.3");
  EXPECT_NEAR(Game_EventTimer::Game_DateTimer - clock, 914, 3);

  play("spawn 1 6 0\nwait 2.5");
  UI_2Jqv_Hotel::CampingTent();
  runFrames(2);
  EXPECT_FALSE(UI_2Jqv_Hotel::CampingTent_Sleeping);
}

TEST_F(Counters, TheTrainTakesPeopleOnFootForAFareAHead) {
  const StandIns line{{"Scene_InTrain", "OutDian_Scene_InTrain_To_Down"},
                      {"Scene_Alpha", "OutDian_Scene_AlphaStation1_To_Alpha"}};
  const auto book = [] {
    widgetNamed("Book").parent()->parent()->children().back()->findBelow<ui::Button>()->click();
    runFrames(2);
  };
  getOut();
  visit("Scene_Garbage", "列车站点", 2099);
  Game_Team::Apc_ComeBack_Max = 2;
  book();
  EXPECT_TRUE(shows("金币不足") && shows("2100 金币"));
  secure().setInt("Gold", 2100);
  book();
  EXPECT_EQ(gold(), 0);
  EXPECT_EQ(plain().getInt("InTrain_ToTag_ID"), 4);
}

TEST_F(Counters, TheFaxForPeopleTakesNoTank) {
  const StandIns hall{{"Scene_Alpha_CoC2F", "OutDian_HumanTransport_Pos1"}};
  visit("Scene_Vine", "人用传真机", 1000);
  hearClerkOut();
  press("传送");
  expectTip("战车");

  arrive("Scene_TestYard", "OutDian_Test");
  play("key Escape\nwait 5");
  getOut();
  visit("Scene_Vine", "人用传真机", 1000);
  press("传送");
  EXPECT_EQ(gold(), 0);
  play("until area Scene_Alpha_CoC2F within 10");
}

TEST_F(Counters, TheFaxUsesABatteryBeforeTheReserveAndArrivesEvenIfTheGameEnds) {
  int& reserve = Game_EventTimer::ChuanzhenNeedReserve_timer;
  openPage(UI_2Jqv::kFax);
  EXPECT_TRUE(shows("拉多镇") && shows("充能中..") && !shows("波布镇"));
  EXPECT_FALSE(widgetNamed("NoSignal").parent()->get<ui::Button>().usable);

  reserve = 1000;
  Game_Items::Get_Items("Items_chuanzhenNeed", 1, false);
  for (const int left : {1000, 0}) {
    openPage(UI_2Jqv::kFax);
    press("拉多镇");
    EXPECT_NEAR(reserve, left, 1);
    EXPECT_EQ(secure().getInt("Items_chuanzhenNeed"), 0);
    EXPECT_EQ(Location::stored("Tank").area, "Scene_Lado");
    play("wait 2\nuntil area Scene_Lado within 10\nwait 2");
  }
}

TEST_F(Counters, TowingCostsByDistanceAlsoWhenItIsRedirected) {
  getOut();
  plain().setFloat("save_Tank_Coordinates_X", Game::Coordinates_X = 0);
  plain().setFloat("save_Tank_Coordinates_Y", (Game::Coordinates_Y = 0) + 30);
  plain().setInt("IsTankTrailer_timerMax", 50);
  plain().setText("TankTrailer_TagTownName", "别处");
  visit("Scene_Lado", "拖车屋", 5999);
  EXPECT_TRUE(shows("6000 金币") && shows("00:02:10") && shows("转移回收"));
  EXPECT_FALSE(buttonNamed("Order").usable);
  secure().setInt("Gold", 6000);
  runFrames(1);
  press("转移回收");
  EXPECT_EQ(gold(), 0);
  EXPECT_EQ(plain().getInt("IsTankTrailer_timerMax"), 130);
}

TEST_F(Counters, TheTrailerHasRoomBeforeItsBayInEveryTown) {
  for (const KnownTown& town : knownTowns()) {
    if (town.trailerSpot == 0) continue;
    play(join("travel ", town.gate.area, ' ', town.gate.arrival, "\nwait 1"));
    const Vec2 bay = load(arrivalPath(join("OutDian_TankTrailer", town.trailerSpot))).place();
    EXPECT_FALSE(castRay(bay, bay + Vec2{0, 3.2f}, wallsFor(*Game::Player_tank_obj_Tag))) << town.name;
  }
}

TEST_F(Counters, ThePositioningFaxSendsOnlyToARecordedSpot) {
  getOut();
  play("at 12 -9\nwait 0.2");
  UI_All::OpenOrClose_UI(UI_All::FixedPointFax, true);
  runSeconds(0.3f);
  EXPECT_FALSE(buttonNamed("Confirm").usable);
  press("记录位置");
  play("at -6 4\nwait 0.2");
  press("传送");
  play("until near 12 -9 0.5 within 3");
}
