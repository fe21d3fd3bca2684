// From the burial to the day on which the dog lets itself be taken along.
#include "dialogue/visiting.h"

namespace {

void sleepInRock() {
  play(R"(at 15 -4
stick 0 1
until text "旅馆" within 5
stick off
wait 0.5
press "旅馆"
wait 0.3
tap 1126 311
wait 4
until area Scene_Rock within 12
wait 4)");
  closeTips();
}

TEST(TheMourningDog, IsWornOutAfterSomeNightsAndComesAlong) {
  startInYard();
  setQuest(6, 9999);
  setQuest(9, 1);
  play(R"(protected Gold 1000000
plain Tombstone_FeederTask_00006_MapID "Scene_Rock"
plain Tombstone_FeederTask_00006_X 15.0
plain Tombstone_FeederTask_00006_Y -10.0
travel Scene_Rock OutDian_Scene_Rock_To_Rock_Up
wait 4)");
  for (int night = 0; night < 60 && quest(9) == 1 && !HasFailure(); ++night) sleepInRock();
  ASSERT_EQ(quest(9), 2);

  play("at 17 -10\nwait 0.5\nkey E\nuntil text \"愚蠢……\" within 1");
  readOn();
  EXPECT_EQ(quest(9), 3);
}

}  // namespace
