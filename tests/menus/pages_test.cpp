#include "dialogue/FeederTask_all.h"
#include "dialogue/UI_NpcSay.h"
#include "hud/Popups.h"
#include "items/Game_TankWeapon.h"
#include "items/Items_Display_GetBox.h"
#include "menus/UI_2Jqv_TaskList.h"
#include "menus/UI_2Jqv_TeamEmail.h"
#include "menus/menu_test.h"
#include "menus/popups/UI_3Jqv_Mima.h"
#include "party/Game_Pet.h"
#include "party/Game_Team.h"
#include "party/Game_TeamEmail.h"

namespace {

class Pages : public MenuTest {
 protected:
  static void enterCode(const std::string& code) {
    runSeconds(0.3f);
    play("type \"" + code + "\"");
    press("确定");
  }
  static void redeem(int number) {
    press("兑换码");
    enterCode(setting<std::vector<std::string>>("giftCodes")[number - 1]);
  }
};

}  // namespace

TEST(Joining, ANewPopupAndANewPageComeFromTheirOwnersFile) {
  static bool isOpen = false;
  const JoinPopup popup({.id = 9001, .isOpen = &isOpen, .panel = "popup_question", .fill = [](Object& panel) {
                           ui::write(panel, "Text", "新的问题");
                         }});
  const JoinPage page(99, "新的一页", "Panel_TaskList");
  startInYard();
  UI_All::OpenOrClose_UI(9001, true);
  play("until text \"新的问题\" within 1");
  openPage(99);
  EXPECT_TRUE(shows("新的一页") && !shows("新的问题") && !isOpen);
}

TEST_F(Pages, TheVehiclePageOpensTheDamageStatistics) {
  Game::Dps_atk[0] = 4321;
  play("key Escape");
  press("统计");
  EXPECT_TRUE(shows("伤害统计") && shows("4321"));
  play("key Escape");
  EXPECT_TRUE(UI_fire::UI_open && !shows("伤害统计"));
}

TEST_F(Pages, EachButtonOpensItsPageAloneAndTheKeyClosesOneLevel) {
  play("key Escape");
  for (const char* button : {"物品仓库", "战车装备", "冒险日志", "角色属性", "战宠属性", "邮箱", "游戏设置"}) {
    press(button);
    EXPECT_EQ(shownChildren(widgetNamed("ClosePage").parent()->at("Sheet")).size(), 1u) << button;
    EXPECT_FALSE(shows("目前载重")) << button;
    play("key Escape");
    EXPECT_TRUE(UI_fire::UI_open && !UI_2Jqv::on) << button;
  }
  press("游戏设置");
  press("按键设置");
  EXPECT_TRUE(shows("重置键位") && !shows("重置位置"));
  play("key Escape\nwait 0.1");
  EXPECT_TRUE(shows("重置位置")) << "back in the settings";
  play("key Escape\nkey Escape\nwait 0.1");
  EXPECT_FALSE(Game::Stop);
}

TEST_F(Pages, NothingOpensOverAConversation) {
  secure().setInt("Items_Map", 1);
  UI_NpcSay::Say(100122);  // the view is on the speakers, and the world runs on meanwhile
  runSeconds(1);
  for (const char* button : {"Menu", "SatelliteMap"}) {
    press(button);
    EXPECT_FALSE(UI_fire::UI_open || UI_2Jqv::on) << button;
  }
  UI_NpcSay::NpcSay_on = false;
  press("Menu");
  EXPECT_TRUE(UI_fire::UI_open);
}

TEST_F(Pages, AHelplessTankOpensNothing) {
  play("key Escape\nwait 0.3");
  Game::Player_State_Inaction = true;
  buttonNamed("ButtonRep_obj").click();
  runFrames(10);
  expectTip("暂时无法行动");
  EXPECT_FALSE(shows("无损坏"));
}

TEST_F(Pages, TheVehiclePageShowsTypedNamesEmptySlotsAndEmptyGauges) {
  Game_TankWeapon::RelieveWeaponPos(1);
  Game::Game_AllReTurn();
  play("key Escape\nwait 1.1");
  EXPECT_EQ(labelNamed("Zhupao/Bullet"), "3/62");
  EXPECT_EQ(labelNamed("Fupao/label_name"), UI_All::Color_Blue + "缺少副炮类型武器");
  EXPECT_EQ(labelNamed("Fupao/Weight"), "-");

  Game::Player_Name = "[FF0000]红";
  tank().enable(false);
  tank().stats().Sp = tank().stats().Sp_max = 0;
  runSeconds(1.1f);
  EXPECT_TRUE(shows("[FF0000]红"));
  EXPECT_EQ(widgetNamed("label_Sp/Gauge").get<ui::Bar>().value, 0);
}

TEST_F(Pages, TheLogPrefersASideQuestAndDropsAFinishedOne) {
  plain().setInt("Task_Main_ID", 2);
  plain().setInt(FeederTask_all::sideKey(8), 1);
  openPage(UI_2Jqv::kTaskList);
  EXPECT_EQ(UI_2Jqv_TaskList::Num_ID, 8);
  EXPECT_TRUE(shows("支线"));
  press("清理蚁患");
  EXPECT_TRUE(shows("击杀巨蚁 0/10"));

  UI_2Jqv_TaskList::Num_ID = 8;
  plain().setInt(FeederTask_all::sideKey(8), FeederTask_all::Finished);
  openPage(UI_2Jqv::kTaskList);
  EXPECT_TRUE(shows("击杀巨蚁 0/10"));
}

TEST_F(Pages, TheWorldMapCountsCellsOnceEachShowing) {
  plain().setInt("map_WorldMap_on", 1);
  openPage(UI_2Jqv::kMap);
  const std::string rate = labelNamed("label_OpenMap_Rate");
  Game::OpenMap_Coordinates_List.fill(std::string(Game::kMapColumns + 2, '1'));
  runFrames(5);
  EXPECT_EQ(labelNamed("label_OpenMap_Rate"), rate);
  UI_2Jqv::Return = true;
  runFrames(1);
  EXPECT_TRUE(shows("[ 098.57% ]"));
}

TEST_F(Pages, TheDogHasAPageOnceThereIsOne) {
  openPage(UI_2Jqv::kPetPage);
  EXPECT_TRUE(shows("还没有战宠"));
  Game_Pet::User_Pet_Num = 1;
  plain().setInt("Pet_Lv", 10);
  runFrames(2);
  EXPECT_EQ(labelNamed("Label_Pet_exp"), "-/-");
  EXPECT_FALSE(shows("还没有战宠"));
}

TEST_F(Pages, MailIsShownAsTypedAndNotSentWhileBlocked) {
  const std::string contact = "Shop";
  plain().setInt("Email_" + contact, 1);
  Game_TeamEmail::SendMessage(contact, Game_TeamEmail::kReceived, "欢迎");
  Game_TeamEmail::SendMessage(contact, Game_TeamEmail::kSent, "[FF0000]你好");
  openPage(UI_2Jqv::kMail);
  EXPECT_EQ(Game_TeamEmail::TagName, contact);
  EXPECT_TRUE(shows("欢迎") && shows("[FF0000]你好"));

  press("接收邮件");
  expectTip("已屏蔽邮箱系统");
  play("press \"Message\"\ntype \"在吗\"\nwait 0.1");
  press("发送");
  expectTip("未开启邮箱系统");
  EXPECT_FALSE(shows("在吗"));

  press("删除联系人");
  EXPECT_TRUE(shows("还没有联系人"));
}

TEST_F(Pages, EverySwitchGoesRoundAndIsStored) {
  openPage(UI_2Jqv::kSettings);
  const std::tuple<const char*, const char*, std::vector<int>> cases[] = {
      {"移动方式", "KeyCode_8Dir", {1, 0}},         {"震动", "ZhenDong_Open", {1, 0}},
      {"画面特效", "PostProcessing_on", {1, 0}},    {"浮动血条", "Tip_TagHp_on", {1, 2, 3, 0}},
      {"窗口", "ScreenTab_state", {2, 3, 4, 0, 1}},
  };
  for (const auto& [button, key, values] : cases)
    for (const int value : values) {
      press(button);
      EXPECT_EQ(plain().getInt(key, -1), value) << key;
    }
  press("简体");
  EXPECT_TRUE(text::usesTraditional());
}

TEST_F(Pages, TheSettingsSayWhereTheShipsLie) {
  for (const int ship : {1, 2, 3}) {
    secure().setInt(join("Ship", ship, "_Have"), 1);
    secure().setText(join("Ship", ship, "_Name"), join("船", ship));
  }
  plain().setText("save_Ship1_mapName", "洛克码头");
  plain().setFloat("save_Ship1_Coordinates_X", -12);
  plain().setFloat("save_Ship1_x", 10);
  openPage(UI_2Jqv::kSettings);
  plain().setInt("Ship3_AutoBack_on", 1);
  runFrames(1);
  EXPECT_TRUE(shows("船1位置：洛克码头  [-59.0:0.0]") && shows("船3位置：自动返航中"));
  EXPECT_FALSE(shows("船2"));  // the rented one, which has been returned
}

TEST_F(Pages, ALostPlayerIsSentHomeWithEveryLevelClosed) {
  openPage(UI_2Jqv::kSettings);
  press("重置位置");
  ASSERT_TRUE(runUntil([] { return standsIn("Scene_Lado"); }));
  expectTip("又卡图了吗……");
  EXPECT_FALSE(UI_fire::UI_open || UI_2Jqv::on || Game::Stop || shows("物品仓库"));
}

TEST_F(Pages, AGiftCodeCountsOnceAndOnlyWhenTheGiftFits) {
  openPage(UI_2Jqv::kSettings);
  redeem(3);
  expectTip("兑换成功");
  EXPECT_EQ(secure().getText("TankWeaponList_Se1_Id"), "Se2");
  redeem(3);
  expectTip("该密码已兑换");

  while (Game_TankWeapon::GetTagWeapon("Zhupao1", 0)) continue;
  openPage(UI_2Jqv::kSettings);
  redeem(1);
  expectTip("兑换失败，条件不足");
  redeem(7);
  expectTip("兑换成功");
  EXPECT_EQ(Game_Items::GetNum("Items_SpecialSkill_5"), 10);
  EXPECT_EQ(secure().getText("Save_Password_Num"), "00010001" + std::string(492, '0'));

  press("兑换码");
  enterCode("1");
  EXPECT_TRUE(shows("密码错误，还好像触发了什么"));
}

TEST_F(Pages, ALockedChestReadsTheCodeBeforeThePopupForgetsIt) {
  auto& chest = spawn(
                    "{extends: chest_locked, Items_Display_GetBox: {This_Num: 9, Items_Name: Gold, Items_GetNum: 77, "
                    "Password: '4711'}}",
                    Game::Player_Pos + Vec2{1.2f, 0})
                    .get<Items_Display_GetBox>();
  const int purse = gold();
  runSeconds(1);
  chest.pressed();
  ASSERT_TRUE(UI_3Jqv_Mima::on);
  enterCode("4711");
  EXPECT_EQ(gold(), purse + 77);
  EXPECT_FALSE(UI_3Jqv_Mima::on || UI_3Jqv_Mima::TagObj);
}
