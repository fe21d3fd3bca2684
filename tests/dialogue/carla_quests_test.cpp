// The laser gun of Carla and its coloured lenses, from the first word to the reward.
#include "dialogue/visiting.h"
#include "hero/on_foot.h"
#include "hud/UI_All.h"
#include "items/Human_Weapon_all.h"
#include "items/Items_Collection_GetBox.h"
#include "items/Items_Display_GetBox.h"

namespace {

constexpr int kAmi = 98, kRyan = 99, kVov = 100;

class CarlaQuests : public testing::Test {
 protected:
  void SetUp() override {
    plain().setInt("FeederTask_00040_Save", 2);  // the nest is closed, and the arsenal open
    startOnFoot();
  }

  static void go(const std::string& area, const std::string& arrival) {
    closeTips();
    play(join("travel Scene_Carla_", area, " OutDian_Scene_Carla_", arrival, "\nwait 1.2"));
  }
  static void goToDoctorsRooms() { go("ArsenalDoctor", "ArsenalB2F_To_Carla_ArsenalDoctor"); }
  static void goUp() { go("Arsenal1F", "ArsenalB2F_To_Carla_Arsenal1F"); }
  static void goDown() { go("ArsenalB2F", "Arsenal1F_To_Carla_ArsenalB2F"); }

  static int count(const std::string& item) { return secure().getInt(item); }

  // Handful after handful.
  static void pickPebbles(int wanted) {
    while (count("Items_Pebble") < wanted) {
      const int before = count("Items_Pebble");
      for (const Ref<Object>& spot : present<Items_Collection_GetBox>(
               [](const auto& one) { return one.GetItems.front() == "Items_Pebble" && one.GetValueMax > 0; })) {
        ASSERT_TRUE(stepUpTo(spot));
        play("key E\nwait 5.5");
        closeTips();
      }
      ASSERT_GT(count("Items_Pebble"), before);
      runSeconds(100);
    }
  }
};

TEST_F(CarlaQuests, FourLensesARoseAndTwoLettersMakeALaserGun) {
  goToDoctorsRooms();
  EXPECT_EQ(quest(41), 1) << "the back way opens the rooms";
  ASSERT_TRUE(stepUpTo(present<Items_Display_GetBox>([](const auto& one) { return one.This_Num == 901; }).front()));
  play("key E\nwait 1.5");
  ASSERT_EQ(count("Items_Rose"), 1);

  goUp();
  pickPebbles(150);
  talkTo(kAmi);  // they introduce themselves first
  talkTo(kAmi);
  talkTo(kRyan);
  talkTo(kRyan);
  talkTo(kRyan);
  EXPECT_EQ(quest(41), 4);

  goDown();
  talkTo(kVov);
  talkTo(kVov, "是");
  talkTo(kVov);
  EXPECT_EQ(count("Items_Rose"), 0);
  EXPECT_EQ(count("Items_SancheilNote"), 1);

  goUp();
  talkTo(kRyan, "是");
  talkTo(kRyan);
  talkTo(kRyan);
  talkTo(kRyan, "有的");
  talkTo(kRyan);
  EXPECT_EQ(quest(41), 11);
  EXPECT_LT(count("Items_Pebble"), 50);

  goDown();
  talkTo(kVov);
  talkTo(kVov);

  goUp();
  talkTo(kAmi);
  EXPECT_EQ(count("Human_Weapon_5_Have"), 1);
  for (const char* lens : {"Items_LensAtkLv1", "Items_LensScatterLv1", "Items_LensSizeLv1", "Items_LensConsumeLv1"})
    EXPECT_EQ(count(lens), 0) << lens;
  talkTo(kAmi);
  EXPECT_EQ(quest(41), 15);

  // From now on his bench is open.
  closeTips();
  ASSERT_TRUE(stepUpTo(figure(kAmi)));
  play("key E\nwait 0.3");
  for (int line = 0; line < 40 && !UI_All::Panel_HumanWeapon5_Set_on; ++line) {
    if (!runScript("press \"是的\"").empty()) play("key Space");
    runSeconds(0.2f);
  }
  EXPECT_TRUE(UI_All::Panel_HumanWeapon5_Set_on);
}

TEST_F(CarlaQuests, RyanReplacesLensesThatWereOnceSold) {
  for (const char* known : {"Team_ApcIsKnow_153", "Team_ApcIsKnow_154"}) plain().setInt(known, 1);
  setQuest(41, 13);
  secure().setInt("Items_LensSizeLv1", 1);
  goUp();
  talkTo(kAmi);
  EXPECT_EQ(count("Human_Weapon_5_Have"), 0);
  for (int talk = 0; talk < 2; ++talk) talkTo(kRyan);
  for (const char* lens : {"Items_LensAtkLv1", "Items_LensScatterLv1", "Items_LensSizeLv1", "Items_LensConsumeLv1"})
    EXPECT_EQ(count(lens), 1) << lens;
  talkTo(kAmi);
  EXPECT_EQ(count("Human_Weapon_5_Have"), 1);
}

// Blue comes with the gun, so that its quest needs one who has taken that lens out and lost it.
TEST_F(CarlaQuests, RyanMakesALensOfEveryColour) {
  struct Colour {
    int quest;
    const char* name;
  };
  secure().setInt("Human_Weapon_5_Have", 1);
  plain().setInt("Team_ApcIsKnow_154", 1);
  plain().setInt("FeederTask_00041_Save", 15);
  goUp();
  for (const Colour colour : {Colour{47, "RedCrystal"}, {48, "BlueCrystal"}, {52, "PurpleCrystal"}}) {
    SCOPED_TRACE(colour.name);
    const std::string crystal = join("Items_", colour.name), lens = join("Items_Lens", colour.name);
    plain().setText("HumanWeapon5_SetList_5", "");
    secure().setInt(crystal, 29);
    secure().setInt("Items_Pebble", 50);
    talkTo(kRyan);
    EXPECT_EQ(quest(colour.quest), 1);
    talkTo(kRyan, "接受");
    EXPECT_EQ(quest(colour.quest), 2);
    talkTo(kRyan);
    EXPECT_EQ(count(lens), 0) << "one crystal is missing";

    secure().setInt(crystal, 30);
    talkTo(kRyan);
    EXPECT_EQ(count(lens), 1);
    EXPECT_EQ(quest(colour.quest), 0);
    EXPECT_EQ(count(crystal) + count("Items_Pebble"), 0);
  }
}

TEST_F(CarlaQuests, WhatWasMountedComesBackWhenASecondGunIsBuilt) {
  secure().setInt("Human_Weapon_5_Have", 1);
  secure().setInt("Items_LensAtkLv1", 1);
  plain().setText("HumanWeapon5_SetList_1", "Items_LensSizeLv4");
  plain().setText("HumanWeapon5_SetList_5", "Items_LensRedCrystal");
  Human_Weapon_all::assembleLaser();
  EXPECT_EQ(count("Items_LensSizeLv4"), 1);
  EXPECT_EQ(count("Items_LensRedCrystal"), 1);
  EXPECT_EQ(Human_Weapon_all::lensIn(1), "Items_LensAtkLv1");
  EXPECT_EQ(Human_Weapon_all::lensIn(5), "Items_LensBlueCrystal");
}

}  // namespace
