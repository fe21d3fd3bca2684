// What happens inside the sand ship, from the gangway to the card.
#include "areas/carla/Map_Utatok.h"
#include "combat/hit/RoleAttributes.h"
#include "dialogue/visiting.h"
#include "hero/on_foot.h"
#include "party/party.h"

namespace {

// kTown numbers a quest, for quest and setQuest; the other three number people, for talkTo and
// figure.
constexpr int kTown = 46, kMaga = 110, kMesko = 111, kElon = 112;

class UtatokDecks : public testing::Test {
 protected:
  void SetUp() override {
    secure().setInt("Hunter_GaE", 50);
    hireByKeys({"Palu"});
    startOnFoot();
  }

  static void go(const std::string& area, const std::string& from) {
    closeTips();
    // For "1F" from "CarlaDesert4" this travels to Scene_Utatok1F by
    // OutDian_Scene_CarlaDesert4_To_Utatok1F.
    play(join("travel Scene_Utatok", area, " OutDian_Scene_", from, "_To_Utatok", area, "\nwait 1.2"));
  }
  static void comeAboard() { go("1F", "CarlaDesert4"); }
  static void climbToTheRing() { go("2F", "Utatok1F"); }
  static void goToTheLeader() { go("4F_inRoom_BuildInRoom1", "Utatok4F"); }

  static Map_Utatok& deck() { return Game::Scene_TagObj->get<Map_Utatok>(); }
  // Gives null once the fighter is gone, which beat relies on to see that he has fallen.
  static Ref<Object> fighter(const std::string& name) {
    for (Object* unit : rootObjects())
      if (unit->name == name) return unit;
    return nullptr;
  }
  static void beat(const std::string& name) {
    ASSERT_TRUE(fighter(name)) << name;
    fighter(name)->get<RoleAttributes>().Hp = 0;
    // Time for the death to be noticed and the body taken away.
    runSeconds(0.5f);
    EXPECT_FALSE(fighter(name));
  }
  // Not the opposite of isPeaceful: both flags have to change, and with just one changed neither
  // holds.
  static bool isFoughtOver() { return !Game::Safe_on && Game::HumanFight_on; }
  static bool isPeaceful() { return Game::Safe_on && !Game::HumanFight_on; }
};

}  // namespace

TEST_F(UtatokDecks, WhoeverForcesTheGangwayIsAmbushedUntilTheLeaderComes) {
  setQuest(kTown, 9);
  // Coming down from the deck above moves the quest from 9 to 10 but starts no fight. The same
  // stage then brings the ambush when he enters by the gangway.
  go("1F", "Utatok2F");
  EXPECT_EQ(quest(kTown), 10);
  EXPECT_TRUE(isPeaceful() && !fighter("Npc_Mesko")) << "the ambush waits at the gangway";

  comeAboard();
  ASSERT_TRUE(isFoughtOver());
  EXPECT_FALSE(deck().Door_Device_obj2->On);
  // During the fight the door device is off with its switch 1 set; after the victory both are the
  // other way round.
  EXPECT_TRUE(deck().Door_Device_obj2->isSwitchedOn(1));
  readOn();
  ASSERT_TRUE(runUntil([] { return bool(fighter("deck_pulse")); }, 4));
  beat("Npc_Elon");
  // Stage 11 needs both of them beaten, so one death must leave the quest where it is.
  EXPECT_EQ(quest(kTown), 10) << "one of them is still there";
  beat("Npc_Mesko");
  ASSERT_EQ(quest(kTown), 11);
  EXPECT_TRUE(isPeaceful());
  EXPECT_FALSE(fighter("deck_pulse"));
  EXPECT_TRUE(deck().Door_Device_obj2->On);
  EXPECT_FALSE(deck().Door_Device_obj2->isSwitchedOn(1));

  readOn();
  talkTo(kMesko);
  talkTo(kElon);
  talkTo(kMaga);
  EXPECT_EQ(quest(kTown), 12);
  EXPECT_FALSE(figure(kMaga));
}

TEST_F(UtatokDecks, TheLeaderIsFoughtAloneAndGivesTheCard) {
  // Waits for the companion to appear, or his absence in the ring would prove nothing.
  ASSERT_TRUE(runUntil([] { return bool(Game_Team::Apc[1]); }, 5));
  setQuest(kTown, 12);
  goToTheLeader();
  readOn();
  ASSERT_EQ(quest(kTown), 13);
  talkTo(kElon);
  while (quest(kTown) < 19) {
    const int before = quest(kTown);
    talkTo(kMaga, "走吧");
    // Six talks lead from 13 to 19, one stage each. The check also ends the loop if a talk changes
    // nothing.
    ASSERT_EQ(quest(kTown), before + 1);
  }
  EXPECT_FALSE(figure(kMaga)) << "she waits in the ring";

  // Entered twice without a victory: the second visit has to set up the same fight, with him alone
  // and the exits shut.
  for (int attempt = 0; attempt < 2; ++attempt) {
    climbToTheRing();
    readOn();
    ASSERT_TRUE(fighter("Npc_Boss_Maga"));
    EXPECT_TRUE(isFoughtOver() && Game::User_OnlyOne && !Game_Team::Apc[1]);
    for (const Ref<PlayerInTown>& exit : deck().Door_obj) EXPECT_TRUE(exit->IsClose);
  }
  beat("Npc_Boss_Maga");
  ASSERT_EQ(quest(kTown), 20);
  // Set from the victory until the talk after it has been read, when the party may come back.
  EXPECT_TRUE(Map_Utatok::Apc_Show);
  readOn();
  EXPECT_TRUE(isPeaceful() && !Map_Utatok::Apc_Show);
  EXPECT_TRUE(runUntil([] { return bool(Game_Team::Apc[1]); }, 5)) << "his party stays away";
  for (const Ref<PlayerInTown>& exit : deck().Door_obj) EXPECT_FALSE(exit->IsClose);

  // Has to be in hand before the last two talks, which lead from 20 to 22 and give the card.
  secure().setInt("Items_SancheilRecorder", 1);
  goToTheLeader();
  talkTo(kMaga);
  talkTo(kMaga);
  EXPECT_EQ(quest(kTown), 22);
  EXPECT_EQ(secure().getInt("Items_UtatokID"), 1);
}

TEST_F(UtatokDecks, TheShipsHealerMendsTheWholePartyForAThousand) {
  // Enough for one treatment: the first visit leaves 500, and the second must leave it untouched.
  secure().setInt("Gold", 1500);
  go("4F_inRoom_BuildInRoom5", "Utatok4F");
  ASSERT_TRUE(runUntil([] { return bool(Game_Team::Apc[1]); }, 5));
  hunter().stats().Hp = member().Hp = 10;
  const auto healers = present<Apc_NpcSay>([](const Apc_NpcSay& one) { return one.thisSay_Num == 1000289; });
  for (int visit = 0; visit < 2; ++visit) {
    ASSERT_TRUE(stepUpTo(healers.front()));
    play("key E\nwait 0.3");
    readOn("治疗");
    EXPECT_EQ(secure().getInt("Gold"), 500) << "who cannot pay is not charged";
  }
  EXPECT_EQ(hunter().stats().Hp, hunter().stats().Hp_max);
  EXPECT_EQ(member().Hp, member().Hp_max);
}

// By whatever way he has left the ring: his party comes back to him.
TEST_F(UtatokDecks, TheRingIsLeftWithTheWholeParty) {
  setQuest(kTown, 19);
  // The fight starts at stage 19 and is not won here, so leaving alone must bring the party back.
  climbToTheRing();
  ASSERT_TRUE(Game::User_OnlyOne);
  readOn();
  go("3F", "Utatok2F");
  EXPECT_FALSE(Game::User_OnlyOne);
}
