#include "items/Catalogue.h"
#include "items/PartCatalogue.h"
#include "items/workshop.h"

using Catalogues = Workshop;

TEST_F(Catalogues, HoldEveryItemAndModel) {
  int grouped = 0, unique = 0;
  for (const std::string& id : Game_Items::catalogue().ids()) {
    EXPECT_TRUE(plain().has(id + "_name") && plain().has(id + "_tip")) << id;
    grouped += plain().has(id + "_list");
    unique += Game_Items::capOf(id) == 1;
  }
  EXPECT_EQ(Game_Items::catalogue().ids().size(), 228u);
  EXPECT_EQ(grouped, 169);
  EXPECT_EQ(unique, 44);

  std::vector<std::size_t> models;
  for (const parts::Kind kind : parts::Kinds) models.push_back(PartCatalogue::of(kind).ids().size());
  EXPECT_EQ(models, (std::vector<std::size_t>{22, 21, 26, 18, 20, 26}));
}

TEST_F(Catalogues, CellsHaveTheirStoreAndType) {
  EXPECT_EQ(secure().getInt("Items_hp1_buy"), 200);
  EXPECT_FALSE(plain().has("Items_hp1_buy") || secure().has("Items_Gold_buy"));
  EXPECT_EQ(plain().getInt("Zhupao101_Buy"), 1320000);
  EXPECT_EQ(plain().getFloat("Fupao14_Supply_Weapon"), 0.035f);
  EXPECT_EQ(plain().getText("Chassis12_CanSetWeaponPos"), "332");
  EXPECT_EQ(plain().getInt("Zhupao11_SupplyValue_Weapon", 1), 0) << "a gap must not read as the default";
  EXPECT_FALSE(plain().has("Zhupao1_DeadTimer"));
  EXPECT_EQ(plain().getInt("Items_LensSizeLv4_IsLens"), 1);
  EXPECT_EQ(secure().getInt("Human_Weapon_8_Have"), 1);
  EXPECT_FALSE(secure().has("Human_Weapon_2_Have"));
}

TEST_F(Catalogues, ARewriteDescribesTheGameAsItStands) {
  EXPECT_EQ(plain().getText("Items_ShipKey2_tip"), "租贷船舰[]-启动钥匙");
  secure().setText("Ship1_Name", "灰鲸");
  plain().setInt("FeederTask_00046_Save", 20);
  plain().setInt("Items_BulletZhupao", 3);
  plain().setText("HumanWeapon5_SetList_1", "Items_LensAtkLv3");
  plain().setText("HumanWeapon5_SetList_2", "");
  plain().setText("Human_Weapon_all_version", "older");
  spawn("{Game_Items: {SaveData: true}, Human_Weapon_all: {}}");
  runFrames(1);

  EXPECT_EQ(Game_Items::nameOf("Items_ShipKey1"), "灰鲸-启动钥匙");
  EXPECT_TRUE(plain().getText("Items_SancheilRecorder_tip").ends_with("已损坏"));
  EXPECT_EQ(gold(), 5400);
  EXPECT_FALSE(plain().has("Items_BulletZhupao"));
  EXPECT_EQ(plain().getText("HumanWeapon5_SetList_1"), "Items_LensAtkLv3");
  EXPECT_EQ(plain().getText("HumanWeapon5_SetList_2"), "Items_LensScatterLv1");
}

TEST(Catalogue, RecordsItsVersionLast) {
  Game_Items::catalogue().update(false, [] {
    EXPECT_TRUE(plain().has("Items_LensSizeLv4_name"));
    EXPECT_FALSE(plain().has("Game_Items_version"));
  });
  EXPECT_FALSE(Game_Items::catalogue().update());
}
