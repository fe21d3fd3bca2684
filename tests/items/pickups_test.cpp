#include "core/yard.h"
#include "items/Items_Collection_GetBox.h"
#include "items/Items_Display_GetBox.h"
#include "items/Items_Hide_GetBox.h"
#include "items/workshop.h"
#include "menus/popups/UI_3Jqv_Mima.h"

class Pickups : public Workshop {
 protected:
  // A little way ahead of the player.
  template <class T>
  static Ref<T> place(const std::string& base, const std::string& settings) {
    const Ref<T> pickup =
        spawn(join("{extends: ", base, ", ", typeOf<T>().name, ": {", settings, "}}"), {0, 1.2f}).template get<T>();
    runFrames(3);
    return pickup;
  }
  static auto chest(const std::string& settings) { return place<Items_Display_GetBox>("chest", settings); }
  static auto cache(const std::string& settings) { return place<Items_Hide_GetBox>("cache", settings); }
  static auto spot(const std::string& settings) {
    return place<Items_Collection_GetBox>("spot_ore",
                                          "GetItems: Items_Rag, GetItems_max: 1, OtherGetItems: [], " + settings);
  }
  static void pressUse() {
    Game::IsUse_IsByUse = true;
    runFrames(2);
  }
};

TEST_F(Pickups, AChestOpensOnceWithinReachAndInPeace) {
  const auto box = chest("This_Num: 1600, Items_Name: Gold, Items_GetNum: 300");
  Game::IsFire = true;
  pressUse();
  Game::IsFire = false;
  standAt({9, 9});
  box->pressed();
  EXPECT_EQ(gold(), 0);
  EXPECT_FALSE(Game::IsUse_obj);

  standAt({0, 0});
  pressUse();
  pressUse();
  EXPECT_EQ(gold(), 300);
  EXPECT_TRUE(told("什么都没有了呢"));
  EXPECT_EQ(secure().getText("Save_Items_Display_Num"), std::string(1600, '0') + '1' + std::string(409, '0'));
  EXPECT_EQ(chest("This_Num: 1600")->Box_an->state(), "on");
}

TEST_F(Pickups, OnFootAChestMustBeFaced) {
  become(kHunter);
  chest("Items_Name: Human_SecondaryWeapon, Items_GetNum: 3");
  standAt({0, 0}, 40);
  EXPECT_FALSE(Game::IsUse_obj);
  standAt({0, 0}, -25);
  pressUse();
  EXPECT_EQ(secure().getInt("Human_SecondaryWeapon_3_Have"), 1);
  EXPECT_NEAR(angleBetween(player->object().angle(), 0), 0, 0.1f);
}

TEST_F(Pickups, APartStaysInItsChestUntilItCanBeStored) {
  const auto box = chest("Items_Name: Zhupao, Items_GetNum: 3");
  become(kHunter);
  pressUse();
  EXPECT_TRUE(told("发现 装甲破坏炮"));
  become(kOwnTank);
  fillStorage("Zhupao1");
  pressUse();
  EXPECT_TRUE(told("战车装备主炮仓库已满"));
  EXPECT_EQ(box->Box_an->state(), "off");

  secure().setText("TankWeaponList_Zhupao7_Id", "");
  pressUse();
  EXPECT_EQ(parts::modelOf("TankWeaponList_Zhupao7"), "Zhupao3");
}

TEST_F(Pickups, ALockedChestWantsItsCode) {
  const auto box = chest("NeedPassword: true, Items_Name: Items_Rose");
  const auto type = [&](const std::string& code) {
    box->pressed();
    ASSERT_EQ(UI_3Jqv_Mima::TagObj, box->object());
    box->Password_Input = code;
    runFrames(1);
  };
  type("0");
  EXPECT_TRUE(told("密码错误"));
  type("");
  standAt({9, 9});
  EXPECT_FALSE(UI_3Jqv_Mima::on || UI_3Jqv_Mima::TagObj);
  EXPECT_EQ(count("Items_Rose"), 0);

  standAt({0, 0});
  type(setting<std::string>("chestCode"));
  EXPECT_EQ(count("Items_Rose"), 1);
}

TEST_F(Pickups, ACacheIsTakenThroughTheScopeOnly) {
  const auto hidden = cache("This_Num: 71, Items_Num: 17, Items_GetNum: 2");
  hidden->pressed();
  EXPECT_EQ(count("Items_hp3"), 0);
  Game::Player_Sniper = true;
  runSeconds(1.1f);
  EXPECT_EQ(hidden->Box_an->state(), "on");
  hidden->pressed();
  hidden->pressed();
  runFrames(1);
  EXPECT_EQ(count("Items_hp3"), 2);
  EXPECT_FALSE(hidden);
}

TEST_F(Pickups, StoryCachesWaitForTheirQuest) {
  const auto exists = [](int kind) {
    const Ref<Object> hidden = spawn(join("{extends: cache, Items_Hide_GetBox: {Items_Num: ", kind, "}}"));
    runFrames(2);
    return bool(hidden);
  };
  plain().setInt("FeederTask_00023_Save", 10);
  for (const int kind : {94, 95, 1004}) EXPECT_FALSE(exists(kind)) << kind;

  Game::Player_Sniper = true;
  plain().setInt("FeederTask_00002_Save", 1);
  cache("This_Num: 1, Items_Num: 94")->pressed();
  cache("This_Num: 2, Items_Num: 94")->pressed();
  EXPECT_EQ(count("Items_SilverBracelet"), 1);
  EXPECT_EQ(count("Items_Human_Hp1"), 1);

  plain().setInt("FeederTask_00023_Save", 11);
  const auto loot = cache("This_Num: 3, Items_Num: 1004");
  become(kRentedTank);
  loot->pressed();
  EXPECT_TRUE(told("发现 极限爆射炮"));
  become(kOwnTank);
  loot->pressed();
  EXPECT_EQ(plain().getInt("FeederTask_00023_Save"), 12);
}

TEST_F(Pickups, FirstAidWaitsForSomebodyOnFoot) {
  const Ref<Object> pack = spawn("heal_drop");
  runFrames(3);
  ASSERT_TRUE(pack);
  become(kHunter);
  EXPECT_FALSE(pack);
  EXPECT_GT(player->Hp, 100);
}

TEST_F(Pickups, GatheringTakesItsTimeAndWearsTheTool) {
  become(kHunter);
  const auto heap = spot("NeedTimer: 4, GetValueMax: 2, NeedItems_1: Items_Wrench, DestroyByOver: true");
  pressUse();
  EXPECT_EQ(UI_fire::Tip_War_text, "操作中断");

  secure().setInt("Items_Wrench", 2);
  pressUse();
  EXPECT_EQ(UI_fire::Tip_War_text, "进行中 25.0%");
  standAt({9, 9});
  runSeconds(1.1f);
  EXPECT_EQ(UI_fire::Tip_War_text, "操作中断");

  standAt({0, 0});
  for (int gathered = 0; gathered < 2; ++gathered) {
    pressUse();
    runSeconds(2.8f);
    EXPECT_EQ(count("Items_Rag"), gathered);
    runSeconds(0.4f);
  }
  EXPECT_EQ(count("Items_Rag"), 2);
  EXPECT_EQ(count("Items_Wrench"), 0);
  EXPECT_FALSE(heap);
}

TEST_F(Pickups, ASavedSpotGrowsBackAndRemembers) {
  const auto vein = spot("SaveID: 5, TimeMax: 1, NeedTimer: 1");
  EXPECT_FALSE(vein->Hide_obj->isEnabled());
  runSeconds(15);
  EXPECT_TRUE(vein->Hide_obj->isEnabled());
  EXPECT_FALSE(Game::IsUse_obj) << "not from a vehicle";

  become(kHunter);
  EXPECT_EQ(secure().getText("Save_Items_Collection_Num")[5], '1');
  pressUse();
  EXPECT_EQ(count("Items_Rag"), 1);
  EXPECT_EQ(spot("SaveID: 5")->GetValueMax, 0);
}

TEST(PickupsInTheWorld, ALockedChestOpensByTheCodePanel) {
  startInYard();
  UI_All::OpenOrClose_UI(UI_All::GeneralTip, false);
  spawn("{extends: chest_locked, Items_Display_GetBox: {Password: '4711', Items_Name: Gold, Items_GetNum: 90}}",
        Game::Player_Pos + Vec2{2, 0});
  play(R"(wait 0.5
          key E
          until text "输入密码" within 1
          type "123456"
          press "确定"
          until text "密码错误" within 1
          key Escape
          wait 0.5
          key E
          until text "输入密码" within 1
          type "4711"
          press "确定"
          until protected Gold == 90 within 1)");
}
