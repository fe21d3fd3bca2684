#include <algorithm>

#include "core/Game_EventTimer.h"
#include "core/InitializeAds.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/sound.h"
#include "hud/EquipmentView.h"
#include "hud/Popups.h"
#include "hud/UI_2Jqv_SetKeyCode.h"
#include "hud/bare_hud.h"
#include "hud/buttons/UI_button_ads.h"
#include "menus/UI_2Jqv.h"

namespace {

class Popups : public BareHud {
 protected:
  static void open(int id) {
    UI_All::OpenOrClose_UI(id, true);
    runSeconds(0.2f);
  }
  static void stock(const std::string& id, int price) {
    UI_All::ItemsName = id;
    plain().setText(id + "_name", "扳手");
    secure().setInt(id + "_buy", price);
    secure().setInt(id + "_sale", price / 2);
  }
};

}  // namespace

TEST_F(Popups, OneKeyPressClosesOnePanelTheTopmost) {
  strike("Escape");
  UI_All::Tip("a");
  open(UI_All::Volume);
  open(UI_All::ItemsBuy);
  EXPECT_GE(UI_All::Panel_DepthMax, 9000);

  for (const char* left : {"1110", "1100", "1000", "0000"}) {
    strike("Escape");
    EXPECT_EQ(join(int(UI_fire::UI_open), int(UI_All::Panel_SetVolume_on), int(UI_All::Panel_ItemsBuy_on),
                   int(UI_All::Panel_3Jqv_Tip_on)),
              left);
  }
  EXPECT_EQ(UI_All::Panel_DepthMax, 0);
}

TEST_F(Popups, WhateverIsOpenedCanBeLeftWithTheMenuKey) {
  for (const Popup& popup : allPopups()) {
    open(popup.id);
    EXPECT_TRUE(*popup.isOpen) << popup.id;
    strike("Escape");
    EXPECT_FALSE(*popup.isOpen || UI_All::Panel_3Jqv_Tip_on || UI_All::SetDevice_on || UI_fire::UI_open) << popup.id;
  }
}

TEST_F(Popups, AListBeginsAtItsTopEveryTime) {
  for (const float scrolled : {100.f, 0.f}) {
    UI_All::ShopMan_RentID = {1, 2, 3, 4, 5};
    open(UI_All::ShopManRent);
    ui::ScrollView* list = nullptr;
    for (Object* root : rootObjects())
      if (root->isActive() && root->child("InUse")) list = root->findBelow<ui::ScrollView>();
    ASSERT_TRUE(list);
    EXPECT_EQ(list->offset, 0);
    list->offset = scrolled;
    strike("Escape");
  }
}

TEST_F(Popups, BesideADeviceStandNoFiguresOfATankThatWasLeftOrFought) {
  UI_fire::ViewNpcStateTip("重甲坦克", "Npc_0", 17, 40, "Red", "", "");
  runSeconds(0.6f);
  EXPECT_TRUE(shows("重甲坦克") && shows("SP:"));
  stats->IsMechanics = false;
  timeScale(0);
  open(UI_All::SceneDevice);
  runSeconds(0.5f);
  EXPECT_FALSE(shows("重甲坦克") || shows("SP:")) << texts();
}

TEST_F(Popups, TipsGatherAndWaitForAScreen) {
  destroy(main);
  runFrames(1);
  UI_All::Tip("a");
  UI_All::Tip("b");
  spawn("{UI_All: {}}");
  runFrames(2);
  EXPECT_TRUE(shows("|a\nb|"));

  UI_All::OpenOrClose_UI(UI_All::Everything, true);
  runFrames(1);
  EXPECT_EQ(UI_All::Panel_3Jqv_Tip_text, "");
  EXPECT_FALSE(shows("提示"));
}

TEST_F(Popups, BuyingAsksForMoneyThePlayerLacksAndSaysSo) {
  stock("Items_Wrench", 100);
  secure().setInt("Gold", 299);
  open(UI_All::ItemsBuy);
  press("Fewer");
  press("More");
  EXPECT_TRUE(shows("买入价格：200 金币"));
  press("More");
  EXPECT_TRUE(shows("买入价格：缺少金币"));
  press("买入");
  EXPECT_TRUE(shows("缺少 1金币"));
  EXPECT_EQ(secure().getInt("Items_Wrench"), 0);

  press("确定");
  press("More");
  press("买入");
  EXPECT_EQ(secure().getInt("Items_Wrench"), 2);
  EXPECT_EQ(secure().getInt("Gold"), 99);
}

TEST_F(Popups, HugeTotalsDoNotWrapRound) {
  stock("Items_Wrench", 3'000'000);
  secure().setInt("Gold", kMostCount);
  secure().setInt("Items_Wrench", 4000);
  open(UI_All::ItemsBuy);
  open(UI_All::ItemsSale);
  UI_All::SetNum = 5000;
  runFrames(1);
  EXPECT_EQ(UI_All::SetNum, 999);
  EXPECT_TRUE(shows("缺少金币"));
  EXPECT_EQ(UI_All::ItemsSale_Price, kMostCount);
}

TEST_F(Popups, AShopkeeperEndsTheTalkAndSellsOnlyWhatFits) {
  stock("Items_Wrench", 1);
  plain().setInt("Items_Wrench_max", 3);
  secure().setInt("Gold", 1000);
  UI_All::ShopMan_ItemsName = {"Items_Wrench"}, UI_All::ShopMan_ItemsValue = {2};
  UI_All::ShopMan_NeedItemsName = {"Gold"}, UI_All::ShopMan_NeedItemsValue = {300};
  UI_NpcSay::NpcSay_on = true;
  open(UI_All::ShopMan);
  EXPECT_FALSE(UI_NpcSay::NpcSay_on);

  for (const char* answer : {"失去 金币 × 300", "无法购买"}) {
    press("扳手 2 个");
    EXPECT_TRUE(shows(answer));
    strike("Escape");
  }
  EXPECT_EQ(secure().getInt("Gold"), 700);
  EXPECT_EQ(secure().getInt("Items_Wrench"), 2);
  strike("Escape");
  EXPECT_EQ(UI_All::ShopMan_ItemsName[0], "");
}

TEST_F(Popups, WhatAClerkOffersOutlastsARefreshDuringHisTalk) {
  UI_NpcSay::IsOpenShop = UI_NpcSay::IsOpenShop_Rent = true;
  UI_All::ShopMan_ItemsName = {"Items_Wrench"}, UI_All::ShopMan_RentID = {3};
  UI_All::ReTurn = true;
  runFrames(1);
  EXPECT_EQ(UI_All::ShopMan_ItemsName[0], "Items_Wrench");
  EXPECT_EQ(UI_All::ShopMan_RentID[0], 3);
}

TEST_F(Popups, TheMenuMutesTheWorldWithoutTouchingTheSettings) {
  UI_All::SetVolume("Set_Volume_Effect", -20);
  strike("Escape");
  EXPECT_EQ(sound::groupVolume(SoundGroup::Effect), -100);
  strike("Escape");
  EXPECT_EQ(sound::groupVolume(SoundGroup::Effect), -20);
  UI_All::SetVolume("Set_Volume_Effect", -90);
  EXPECT_EQ(plain().getFloat("Set_Volume_Effect"), -100);
  EXPECT_FALSE(plain().has("Set_Volume_Master"));
}

TEST_F(Popups, NotesAndStatistics) {
  UI_All::NoteTip({"一", "二"});
  UI_All::Panel_3Jqv_NoteTip_num = 2;
  runSeconds(0.2f);
  EXPECT_TRUE(shows("|二|"));
  press("上一页");
  EXPECT_TRUE(shows("|一|"));

  Game::Player_Name = "[00FF00]狼";
  Game::Dps_atk = {30, 0, 90, 0};
  open(UI_All::Dps);
  EXPECT_TRUE(shows("00FF00]狼|30|-|25.00%|"));
  EXPECT_EQ(Game::Dps_atk[2], 0) << "nobody is in that slot";
}

TEST_F(Popups, TheAdvertShopHasTwoTabsAndTheClerkARowForEachOffer) {
  secure().setInt("Ad_videoScore", 42);
  open(UI_All::ShopAds);
  press("装备");
  EXPECT_TRUE(shows("|42|") && shows("600 积分"));
  EXPECT_FALSE(shows("90 积分"));
  strike("Escape");

  UI_All::ShopMan_RentID = {3, 0, 7};
  open(UI_All::ShopManRent);
  EXPECT_EQ(std::ranges::count(ui::visibleTexts(), "租用"), 2);
  strike("Escape");
  EXPECT_EQ(UI_All::ShopMan_RentID[0], 0);
}

TEST_F(Popups, TheVideoOfferSaysWhyItCannotPlay) {
  strike("Escape");
  UI_button_ads::on = true;
  plain().setInt("GetReWard_temp", 4);
  runFrames(3);
  EXPECT_TRUE(shows("[没有广告资源]"));
  EXPECT_TRUE(shows("还有2次"));

  InitializeAds::IsInitialize = InitializeAds::IsReady = true;
  runFrames(1);
  EXPECT_TRUE(shows("[已加载广告资源]"));
  InitializeAds::GetTime(true);
  runFrames(1);
  EXPECT_TRUE(shows("[ 间隔....30 ]"));
  EXPECT_FALSE(ui::button(hud("Adverts"), "Watch").usable);
  Game_EventTimer::AdsWait_Finish = 20;
  Game_EventTimer::Save_AdsWait_timer = 100;
  runFrames(1);
  EXPECT_TRUE(shows("[广告冷却中...800]"));

  strike("Escape");
  EXPECT_FALSE(UI_button_ads::on);
  EXPECT_TRUE(UI_fire::UI_open);
}

TEST(PartSheet, AReformedGunIsWorkedOutExactly) {
  for (const auto& [key, value] : std::map<std::string, int>{{"Atk_Value", 105},
                                                             {"Def_Value", 10},
                                                             {"BulletMax_Value", 20},
                                                             {"Weight_Value", 125},
                                                             {"CanToLand", 1},
                                                             {"CanToSky", 2},
                                                             {"RepairkitLv", 1}})
    plain().setInt("Zhupao9_" + key, value);
  plain().setFloat("Zhupao9_HitCD", 1.5f);
  secure().setInt("gun_Lv", 3);
  secure().setInt("gun_Bullet", 7);
  secure().setInt("gun_Naijiu", 80);

  EXPECT_EQ(text::withoutTags(partSheet("Zhupao9", "gun")),
            "强化界限：3/10\n强度：1\n攻击力：136\n防御力：13\n弹药：7/26\n填装速度：1.5\n目标：地面、次-空中\n"
            "特殊弹支持：无\n重量：1.63T\n耐久：80/100\n修理要求：专业级");
  EXPECT_EQ(text::withoutTags(partSheet("Zhupao9")),
            "强度：1\n攻击力：105\n防御力：10\n弹药：20\n填装速度：1.5\n目标：地面、次-空中\n"
            "特殊弹支持：无\n重量：1.25T\n修理要求：专业级");
}

TEST(PartSheet, AChassisShowsItsDriver) {
  plain().setInt("Chassis9_HpMax_Value", 1019);
  plain().setText("Chassis9_CanSetWeaponPos", "143");
  secure().setText("hull_Id", "Chassis9");
  secure().setInt("hull_Lv", 3);
  secure().setInt("hull_UseExp_Lv", 2);
  secure().setFloat("hull_UseExp_Timer", 3725);
  EXPECT_EQ(text::withoutTags(partSheet("Chassis9", "hull")),
            "强化界限：3/10\n强度：1\n耐力值：2640\n配置：主:-:SE\n驾驶等级：2\n熟练度：0/620\n驾驶时间：01:02:05");
}

using KeyBindings = BareHud;

TEST_F(KeyBindings, AreLoadedWithTheWorldAndAnUnknownNameIsNone) {
  EXPECT_EQ(UI_2Jqv_SetKeyCode::Move_Up, Key("W"));
  EXPECT_EQ(UI_2Jqv_SetKeyCode::Key_list.size(), 30u);
  for (const char* name : {"escape", "F13", "Mouse0"}) {
    plain().setText("SetKey_UI", name);
    UI_2Jqv_SetKeyCode::StartGetKeyCode();
    EXPECT_FALSE(UI_2Jqv_SetKeyCode::UI);
    EXPECT_EQ(plain().getText("SetKey_UI"), "None");
  }
}

TEST_F(KeyBindings, ATakenKeyMovesAndNoRowWaitsBehindAClosedPage) {
  Object& page = spawn("{extends: Panel_SetKeyCode, panel: {depth: 100}}");
  runFrames(2);
  press("向上移动");
  press("向下移动");
  strike("J");
  EXPECT_EQ(plain().getText("SetKey_Move_Up"), "W") << "the click on another row is no key";
  EXPECT_EQ(UI_2Jqv_SetKeyCode::Move_Down, Key("J"));
  EXPECT_FALSE(UI_2Jqv_SetKeyCode::Skill_0);

  press("向左移动");
  page.activate(false);
  page.activate(true);
  strike("K");
  EXPECT_EQ(UI_2Jqv_SetKeyCode::Move_Left, Key("A"));

  press("向左移动");
  strike("Escape");
  EXPECT_EQ(UI_2Jqv_SetKeyCode::Move_Left, Key("A")) << "that key only leaves the row";
  EXPECT_EQ(UI_2Jqv_SetKeyCode::UI, Key("Escape"));

  press("重置键位");
  EXPECT_EQ(UI_2Jqv_SetKeyCode::Skill_0, Key("J"));
}
