// Bartley's gift, which ends or begins the hunt for the giant scout.
#include <algorithm>

#include "combat/hit/RoleAttributes.h"
#include "core/yard.h"
#include "dialogue/UI_NpcSay.h"
#include "items/Game_TankWeapon.h"

namespace {

constexpr const char* kQuest = "FeederTask_00019_Save";

// He agrees to everything. The answer is the steps that were shown.
std::vector<int> hear(int conversation) {
  UI_NpcSay::Say(conversation);
  play("wait 0.2");
  std::vector<int> steps;
  while (UI_NpcSay::NpcSay_on && steps.size() < 20) {
    steps.push_back(UI_NpcSay::SayNum);
    play("wait 3");
    play(conversation == 100082 && steps.back() == 6 ? "press \"合作\"\nwait 0.2" : "key Space\nwait 0.2");
  }
  return steps;
}

bool ownsHisCannon() {
  for (int row = 0; row < 5; ++row)
    if (secure().getText(join("TankWeaponList_Zhupao", row, "_Id")) == "Zhupao9") return true;
  return false;
}

TEST(ScoutHunt, BartleyGivesOnlyToAVehicleAndTeasesOnlyOneWithoutFlak) {
  startInYard();
  play("key Escape\nwait 0.5");  // the list of the tank's first parts
  plain().setInt(kQuest, 3);
  play("key Tab\nwait 2");
  EXPECT_EQ(hear(100082).back(), 106);
  EXPECT_EQ(plain().getInt(kQuest), 3);
  EXPECT_FALSE(ownsHisCannon());

  play("key Tab\nwait 2");
  Game::Player_obj->get<RoleAttributes>().CanToSky = 1;
  EXPECT_EQ(hear(100082), (std::vector{0, 1, 2, 6, 106, 107}));
  EXPECT_EQ(plain().getInt(kQuest), 4);
  EXPECT_TRUE(ownsHisCannon());
}

TEST(ScoutHunt, HisPartingGiftEndsTheQuest) {
  startInYard();
  for (const auto& [stage, conversation] : {std::pair{6, 100084}, {7, 100085}}) {
    plain().setInt(kQuest, stage);
    hear(conversation);
    EXPECT_EQ(plain().getInt(kQuest), 9999);
    EXPECT_TRUE(ownsHisCannon());
  }
}

TEST(ScoutHunt, HeKeepsAllThreeGiftsWhileOneStorageIsFull) {
  startInYard();
  for (int gun = 0; gun < 200 && !Game_TankWeapon::CheckTypeFull("Se", false); ++gun)
    Game_TankWeapon::GetTagWeapon("Se1", 0);
  play("wait 0.5");
  UI_All::AllClose();
  plain().setInt(kQuest, 6);
  EXPECT_EQ(hear(100084).back(), 3);
  EXPECT_EQ(plain().getInt(kQuest), 6);
  EXPECT_FALSE(ownsHisCannon());
}

TEST(ScoutHunt, TheThreeHuntersStartUpOnThePlainAndStayThere) {
  startInYard();
  plain().setInt(kQuest, 4);
  play("travel Scene_AolaPlain1 OutDian_Scene_Aola_To_AolaPlain1\nwait 2");
  EXPECT_EQ(peekTagged(Tag::Apc).size(), 3u);
  play("travel Scene_Aola OutDian_Scene_Aola_To_Out\nwait 2");
  EXPECT_TRUE(std::ranges::none_of(peekTagged(Tag::Apc),
                                   [](const Object* ally) { return ally->name.starts_with("Apc_UfoHunter"); }));
}

}  // namespace
