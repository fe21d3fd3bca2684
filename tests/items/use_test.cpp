#include "core/yard.h"
#include "dialogue/UI_NpcSay.h"
#include "items/Catalogue.h"
#include "items/workshop.h"
#include "menus/UI_2Jqv.h"
#include "party/Game_Team.h"
#include "vehicles/Player.h"
#include "weapons/Player_SpecialWeapon.h"

class ItemUse : public Workshop {
 protected:
  void SetUp() override {
    Workshop::SetUp();
    UI_fire::UI_open = true;
    UI_fire::HpSp_UseCD = UI_fire::Human_HPup_UseCD = 3;
  }
  // Uses one of two; true when it is gone.
  static bool usedUp(const std::string& id) {
    secure().setInt(id, 2);
    Game_Items::UseItems(id);
    return count(id) == 1;
  }
  static RoleAttributes& companion(int slot, bool isVehicle, int health) {
    RoleAttributes& stats = unit(isVehicle, health, 1000);
    stats.Name = join("伙伴", slot);
    Game_Team::Apc[slot] = UI_All::SelectApc_obj[slot] = stats.object();
    return stats;
  }
};

TEST_F(ItemUse, AnswersAndKeepsOrSpendsTheItem) {
  struct Case {
    int body;
    const char* id;
    bool spent;
    const char* tip;
  };
  for (const Case& c : {Case{kOwnTank, "Items_Rag", false, "什么也没发生"},
                        {kOwnTank, "Items_TigerFood", false, "什么也没发生"},
                        {kOwnTank, "Items_Coin", false, "叮……（抛了起来）"},
                        {kOwnTank, "Items_wallet3", true, "获得 10000金币"},
                        {kOwnTank, "Items_PaintGrey", true, "使用了土灰色喷漆"},
                        {kHunter, "Items_PaintGold", false, "无法使用"},
                        {kShip, "Items_repairkit0", false, "无法使用"},
                        {kOwnTank, "Items_Camouflage", true, "使用了迷彩条 进入伪装状态"},
                        {kOwnTank, "Items_ShipKey1", false, "未获得使用权限"},
                        {kOwnTank, "Items_CampingTent", false, "无法使用"},
                        {kHunter, "Items_hp1", false, "无法使用"},
                        {kOwnTank, "Items_Milk", false, "无法使用"},
                        {kShip, "Items_ArmoredbagAll1", false, "条件不足"},
                        {kOwnTank, "Items_PowerFuel", true, "使用了动力燃油"},
                        {kHunter, "Items_Human_Power", true, "体力得到极大强化"}}) {
    become(c.body);
    EXPECT_EQ(usedUp(c.id), c.spent) << c.id;
    EXPECT_TRUE(told(c.tip)) << c.id;
  }
  EXPECT_EQ(gold(), 10000);
  EXPECT_EQ(Player::Tank_Color_ID, 7);
}

TEST_F(ItemUse, TheDeadUseNothing) {
  Game::Dead = true;
  for (const std::string& id : Game_Items::catalogue().ids()) EXPECT_FALSE(usedUp(id)) << id;
}

TEST_F(ItemUse, TheMapNeedsTheSkyAndNotesOpenTheirPages) {
  Game::InSide_on = true;
  Game_Items::UseItems("Items_Map");
  EXPECT_TRUE(told("卫星连接丢失"));
  EXPECT_FALSE(UI_2Jqv::on);
  EXPECT_FALSE(usedUp("Items_BenoliResearchNote1"));
  EXPECT_EQ(UI_All::Panel_3Jqv_NoteTip_text.size(), 4u);
}

TEST_F(ItemUse, SpecialSlotsToggleAndDevicesRefuel) {
  usedUp("Items_SpecialSkill_1");
  usedUp("Items_SpecialSkill_5");
  EXPECT_FALSE(usedUp("Items_SpecialSkill_2"));
  EXPECT_TRUE(told(" 已装备特殊弹：燃烧弹"));
  EXPECT_EQ(plain().getText("Skill_SpecialWeaponID"), "Items_SpecialSkill_2");

  Game_Items::UseItems(Player_SpecialWeapon::AuxiliaryDeviceID);
  EXPECT_TRUE(told("已解除辅助装置：撞击板"));
  EXPECT_EQ(plain().getText("Skill_AuxiliaryDeviceID", "absent"), "");

  Player_SpecialWeapon::Use_AuxiliaryDevice_NeedID = "Items_Gasoline";
  EXPECT_TRUE(usedUp("Items_Gasoline"));
  EXPECT_EQ(plain().getInt("Use_AuxiliaryDevice_Power"), 100);
}

TEST_F(ItemUse, TheTentNeedsRoomAndTheWholeTeam) {
  become(kHunter);
  Object& rock = spawn("{tag: Scene, collider: {circle: 0.3}}", {1.2f, 0});
  runFrames(1);
  EXPECT_FALSE(usedUp("Items_CampingTent"));
  EXPECT_TRUE(told("这里杂物太多了……"));
  rock.activate(false);

  Object& straggler = companion(2, false, 10).object();
  straggler.place({0, 5.1f});
  EXPECT_FALSE(usedUp("Items_CampingTent"));
  EXPECT_TRUE(told("伙伴2：距离过远"));
  straggler.place({0, 5});
  EXPECT_TRUE(usedUp("Items_CampingTent"));
}

TEST_F(ItemUse, EachFamilyHasItsOwnCooldown) {
  EXPECT_TRUE(usedUp("Items_Armoredbag2"));
  EXPECT_EQ(player->Sp, 1000);
  EXPECT_FALSE(usedUp("Items_ArmoredbagAll1"));
  EXPECT_TRUE(told("使用间隔中..[ 3 ]"));

  EXPECT_TRUE(usedUp("Items_hp1"));
  EXPECT_EQ(player->Hp, player->Hp_max);
  UI_fire::HPup_CD = 0;
  EXPECT_FALSE(usedUp("Items_hp1"));
  EXPECT_TRUE(told("已达到耐久值上限，无法补给"));
  EXPECT_EQ(UI_fire::HPup_CD, 0);
}

TEST_F(ItemUse, ATeamPackIsSpentOnlyWhenSomebodyGains) {
  become(kHunter);
  RoleAttributes& tank = companion(1, true, 1000);
  RoleAttributes& wreck = companion(3, true, 0);
  EXPECT_FALSE(usedUp("Items_ArmoredbagAll1"));
  tank.Hp = 700;
  EXPECT_TRUE(usedUp("Items_ArmoredbagAll1"));
  EXPECT_TRUE(told("伙伴1 增加500装甲片"));
  EXPECT_EQ(tank.Hp, 1000);
  EXPECT_EQ(wreck.Hp, 0);
}

TEST_F(ItemUse, MedicineGoesToThePickedRow) {
  become(kHunter);
  EXPECT_TRUE(usedUp("Items_Human_Hp1"));
  EXPECT_EQ(player->Hp, 223);

  UI_fire::Human_HPup_CD = 0;
  companion(1, true, 10);
  RoleAttributes& nurse = companion(2, false, 1000);
  for (const int row : {1, 2, 3, -1, 99}) {
    UI_All::SelectApc_TagID = row;
    EXPECT_FALSE(usedUp("Items_MoonCake")) << row;
  }
  nurse.Hp = 900;
  UI_All::SelectApc_TagID = 2;
  EXPECT_TRUE(usedUp("Items_MoonCake"));
  EXPECT_TRUE(told("恢复200生命值"));
  EXPECT_EQ(nurse.Hp, 1000);
}

TEST(ItemsInTheWorld, FoodAndDrinkStrengthen) {
  startInYard();
  struct Case {
    const char* id;
    int attack, defence;
    float defenceRate, speedRate;
  };
  for (const Case& c : {Case{"Items_MoonCake", 0, 100, 0.3f, 0},
                        {"Items_Milk", 0, 0, 0.2f, 0},
                        {"Items_RedWine", 100, 0, 0, 0.2f},
                        {"Items_Human_Power", 60, 100, 0, 1}}) {
    const Ref<RoleAttributes> person =
        spawn("{RoleAttributes: {Hp: 50, Hp_max: 100}, body: {}}", Game::Player_Pos).get<RoleAttributes>();
    runSeconds(1.1f);
    person->Hp = 50;
    Game_Items::UseHumanItems_ToTagObj(person->object(), c.id);
    runSeconds(1.1f);
    EXPECT_EQ(person->Buff_AtkUp_Value, c.attack) << c.id;
    EXPECT_EQ(person->Buff_DefUp_Value, c.defence) << c.id;
    EXPECT_FLOAT_EQ(person->Buff_DefRateUp_Value, c.defenceRate) << c.id;
    EXPECT_FLOAT_EQ(person->Buff_MoveSpeed_rateUp, c.speedRate) << c.id;
  }
}

TEST(ItemsInTheWorld, NoneLeavesTheGameStuck) {
  startInYard();
  secure().setInt("Ship1_Have", 1);
  for (const std::string& id : Game_Items::catalogue().ids()) {
    secure().setInt(id, 1);
    Game_Items::UseItems(id);
    runFrames(3);
    UI_NpcSay::NpcSay_on = false;  // a talk is left by its own choices, not by the key below
    for (int press = 0; press < 5 && (Game::ActionStop || UI_All::Panel_3Jqv_Tip_on); ++press)
      play("wait 0.5\nkey Escape\nwait 0.1");
    ASSERT_FALSE(Game::ActionStop) << id;
  }
}
