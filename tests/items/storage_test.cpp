#include "items/workshop.h"

class Storage : public Workshop {
 protected:
  // Slot 0 of a kind counts as mounted, so the part under test goes into slot 1.
  static std::string spare(const std::string& model) {
    const std::string instance = parts::instanceKey(parts::kindOf(model), 1);
    while (parts::modelOf(instance).empty()) Game_TankWeapon::GetTagWeapon(model, 0);
    return instance;
  }
  static void equip(const std::string& instance, int mount = 0) {
    UI_All::TankWeaponListID = instance;
    Game_TankWeapon::UseWeapon(instance, mount, 2);
  }
};

TEST_F(Storage, ADropIsAPartOrElseMaterials) {
  Game_TankWeapon::GetWeapon("Zhupao", 1, 4, 100, 0);
  EXPECT_EQ(secure().getInt("TankWeaponList_Zhupao0_Bullet"), 62);
  EXPECT_EQ(secure().getInt("TankWeaponList_Zhupao0_Naijiu"), 100);
  Game_TankWeapon::GetWeapon("Zhupao", 1, 4, -1, 0);
  EXPECT_EQ(count("Items_zhupaoNeed"), 4);

  fillStorage("Zhupao2");
  EXPECT_EQ(parts::modelOf("TankWeaponList_Zhupao47"), "Zhupao2");
  EXPECT_EQ(parts::modelOf("TankWeaponList_Zhupao48"), "");
  told("");
  Game_TankWeapon::GetWeapon("Zhupao", 1, 4, 100, 0);
  EXPECT_TRUE(told("战车装备主炮仓库已满"));
  EXPECT_EQ(count("Items_zhupaoNeed"), 8);
}

TEST_F(Storage, AGiftWithoutRoomComesAsMaterials) {
  Game_TankWeapon::giveOrDismantle("Se6");
  EXPECT_EQ(parts::modelOf("TankWeaponList_Se0"), "Se6");
  fillStorage("Se1");
  Game_TankWeapon::giveOrDismantle("Se6");
  EXPECT_TRUE(told("战车装备S-E仓库已满"));
  EXPECT_EQ(count("Items_seNeed"), 15);
}

TEST_F(Storage, BuyingNeedsGoldAndRoom) {
  secure().setInt("Gold", 44999);
  Game_TankWeapon::TankWeapon_Buy("Se1");
  EXPECT_TRUE(told("条件不足\n缺少 1金币"));
  secure().setInt("Gold", 90000);
  Game_TankWeapon::TankWeapon_Buy("Se1");
  EXPECT_EQ(parts::modelOf("TankWeaponList_Se0"), "Se1");

  fillStorage("Se3");
  Game_TankWeapon::TankWeapon_Buy("Se1");
  EXPECT_TRUE(told("战车装备S-E仓库已满"));
  Game_TankWeapon::TankWeapon_Buy("Rubbish");
  EXPECT_EQ(gold(), 45000);
}

TEST_F(Storage, DismantlingYieldsByGradeAndLevel) {
  struct Case {
    const char* model;
    int level, yield;
  };
  for (const Case& c :
       {Case{"Zhupao1", 0, 3}, {"Zhupao4", 1, 10}, {"Zhupao6", 2, 36}, {"Zhupao1", 2'000'000'000, 24083}}) {
    const std::string gun = spare(c.model);
    secure().setInt(gun + "_Lv", c.level);
    secure().setInt("Items_zhupaoNeed", 0);
    Game_TankWeapon::RemoveWeaponList(gun);
    Game_TankWeapon::RemoveWeaponList(gun);
    EXPECT_EQ(count("Items_zhupaoNeed"), c.yield) << c.model;
    EXPECT_EQ(parts::modelOf(gun), "");
  }
}

TEST_F(Storage, AChassisLeavesItsExperienceOnAChip) {
  Game_TankWeapon::RemoveWeaponList(spare("Chassis1"));
  EXPECT_TRUE(told("没有可以备份的数据"));

  const std::string chassis = spare("Chassis1");
  secure().setInt(chassis + "_UseExp_Lv", 3);
  secure().setInt(chassis + "_UseExp_Exp", 100);
  Game_TankWeapon::RemoveWeaponList(chassis);
  EXPECT_EQ(secure().getInt("Items_TankUseData_UseExp"), 712);
  EXPECT_EQ(count("Items_TankUseData"), 1);
}

TEST_F(Storage, MountedAndLockedPartsStayWhole) {
  for (const char* model : {"Fupao1", "Power1"}) {
    spare(model);
    const std::string byDefault = parts::instanceKey(parts::kindOf(model), 0);
    Game_TankWeapon::RemoveWeaponList(byDefault);
    EXPECT_TRUE(told("使用中的装备无法拆解！"));
    EXPECT_EQ(parts::modelOf(byDefault), model);
  }
  const std::string gun = spare("Fupao1");
  equip(gun, 2);
  EXPECT_TRUE(parts::isMounted(gun));
  Game_TankWeapon::RelieveWeapon(gun, false);
  EXPECT_EQ(parts::weaponOn(2), "");
  plain().setInt(gun + "_Lock", 1);
  Game_TankWeapon::RemoveWeaponList(gun);
  EXPECT_TRUE(told("已被锁定的装备无法拆解！"));
}

TEST_F(Storage, OnlyAReformableChassisKeepsASoundMountCodeOfItsOwn) {
  struct Case {
    const char *model, *stored, *mounted;
  };
  const std::string chassis = spare("Chassis1");
  for (const Case& c : {Case{"Chassis1", "114", "114"},
                        {"Chassis12", "114", "332"},
                        {"Chassis1", "000", "123"},
                        {"Chassis1", "1", "123"},
                        {"Chassis1", "129", "123"}}) {
    secure().setText(chassis + "_Id", c.model);
    secure().setText(chassis + "_CanSetWeaponPos", c.stored);
    equip(chassis);
    EXPECT_EQ(secure().getText(chassis + "_CanSetWeaponPos"), c.mounted) << c.stored;
  }
  secure().setText(chassis + "_CanSetWeaponPos", "");
  Game_TankWeapon::SetChassis(2, 4);
  Game_TankWeapon::SetChassis(3, 1);
  EXPECT_EQ(parts::mountCode(chassis), "124");
}
