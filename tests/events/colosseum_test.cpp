// The tournament of Mona port, watched from the stands.
#include <algorithm>

#include "combat/aim/Find_TagObj.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game_EventTimer.h"
#include "core/yard.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/Npc_all.h"
#include "events/Map_MonaPort_Colosseum.h"

namespace {

using Colosseum = Map_MonaPort_Colosseum;

Colosseum& arena() { return *Colosseum::present(); }
const char* const kComeIn =
    "travel Scene_MonaPort_Colosseum OutDian_Scene_MonaPort_inRoom_To_MonaPort_Colosseum\nwait 3";

void comeIn() {
  startInYard();
  play(kComeIn);
}

// Lets the announcer talk himself out meanwhile.
bool watchUntil(auto holds, float seconds) {
  for (int frame = 0; frame < int(seconds * 60) && !holds(); ++frame) {
    runFrames(1);
    if (UI_NpcSay::NpcSay_on && frame % 20 == 0) play("key Space");
  }
  return holds();
}

int healthOf(const std::vector<Ref<Object>>& fighters) {
  int sum = 0;
  for (const Ref<Object>& fighter : fighters)
    if (const RoleAttributes* stats = statsOf(fighter)) sum += std::max(stats->Hp, 0);
  return sum;
}

void openMachine() {
  play("at -1.4 -9.2\nwait 0.2\nkey E\nwait 0.3\npress \"设置\"\nwait 0.3");
  ASSERT_TRUE(shows("商会投注机"));
}

TEST(Colosseum, BetsPayOnlyWhenAllOfThemAreRight) {
  Bracket bracket;
  Stakes stakes;
  stakes[1] = Stakes::Red;
  stakes[3] = Stakes::Blue;
  EXPECT_EQ(stakes.prize(), 800'000);
  bracket.decide(1, true);
  EXPECT_EQ(stakes.outcome(bracket), Stakes::Outcome::Open);
  bracket.decide(2, false);
  Bracket other = bracket;
  bracket.decide(3, false);
  EXPECT_EQ(stakes.outcome(bracket), Stakes::Outcome::Won);
  stakes[8] = Stakes::Red;
  other.decide(3, true);
  EXPECT_EQ(stakes.outcome(other), Stakes::Outcome::Lost) << "whatever is still to come";

  for (int match = 4; match <= Bracket::kMatches; ++match) bracket.decide(match, match % 2 == 0);
  EXPECT_EQ(Bracket::letter(bracket.groupAt(Bracket::match(8).red)), "D") << "won the semi-final as blue";
  EXPECT_EQ(Bracket::letter(bracket.groupAt(Bracket::match(7).red)), "A");
  EXPECT_EQ(Bracket::letter(bracket.groupAt(Bracket::match(7).blue)), "G");
  EXPECT_EQ(stakes.outcome(bracket), Stakes::Outcome::Won);
  for (int match = 1; match <= Bracket::kMatches; ++match) stakes[match] = Stakes::Red;
  EXPECT_EQ(stakes.prize(), 204'800'000);
}

// By his own inputs: he bets on the red side of every match, and collects whenever he was right.
TEST(Colosseum, ATournamentIsWatchedToItsEndAndPaidOut) {
  secure().setInt("Gold", 1'000'000);
  comeIn();
  int won = 0, lost = 0, gold = 1'000'000;
  for (int match = 1; match <= Bracket::kMatches; ++match) {
    ASSERT_EQ(arena().Colosseum_VS_TeamID, match);
    openMachine();
    play(join("press Choice", Bracket::match(match).red, "\npress BetAndCollect\nwait 0.2"));
    ASSERT_TRUE(shows("已押1注")) << match;
    play(join("expect protected Gold == ", gold -= Stakes::kPrice, "\nkey Escape\nwait 0.2\nkey Escape\nwait 0.2"));

    ASSERT_TRUE(watchUntil([] { return arena().Colosseum_Start; }, 65)) << match;
    ASSERT_TRUE(watchUntil([] { return !arena().Colosseum_Start; }, 600)) << match << " has no end";
    watchUntil([] { return !UI_NpcSay::NpcSay_on; }, 10);
    if (!arena().bracket.redWon(match)) {
      ++lost;
      play("expect plain Email_Shop_Message_0 == \"你的投注已结算，可惜没有获得奖励！\"");
      continue;
    }
    ++won;
    play("expect plain Email_Shop_Message_0 == \"你的投注已结算，请前往商会投注机领取奖励！\"");
    openMachine();
    play(join("expect text \"获得奖金200000金币\"\npress \"领取奖励\"\nexpect protected Gold == ", gold += 200'000,
              "\nexpect protected Colosseum_StakeReWard == 0\nwait 0.2\nkey Escape\nwait 0.2\nkey Escape\nwait 0.2"));
  }
  EXPECT_TRUE(won > 0 && lost > 0) << won << " won";
  EXPECT_EQ(arena().Colosseum_VS_TeamID, 0);
  EXPECT_GT(Game_EventTimer::Save_MonaPortColosseum_timer, 150);
  ASSERT_TRUE(watchUntil([] { return arena().Colosseum_VS_TeamID == 1; }, 185)) << "no new tournament is drawn";
}

TEST(Colosseum, WhoeverLeavesLosesHisBetsAndIsOnHisOwnAgain) {
  secure().setInt("Gold", 299'999);
  comeIn();
  openMachine();
  play(R"(
    press Choice1
    press Choice4
    press Choice13
    press BetAndCollect
    expect text "缺少 1金币"
    key Escape
    wait 0.2
    key Escape
    wait 0.2)");
  openMachine();
  play(R"(
    expect text "选择0/8注"
    press Choice1
    press Choice4
    press BetAndCollect
    expect protected Gold == 99999
    wait 0.2
    key Escape
    wait 0.2
    key Escape
    wait 0.2)");

  // The tank stays between the seats, and he goes on foot.
  const Ref<Object> tank = Game::Player_obj;
  play("key Tab\nwait 0.5");
  ASSERT_NE(Game::Player_obj, tank);
  EXPECT_TRUE(tank->get<RoleAttributes>().IsImmune_Hit && Game::Player_obj->get<RoleAttributes>().IsImmune_Hit);
  ASSERT_TRUE(watchUntil([] { return Game::BGM_specificID == "Colosseum"; }, 65));
  play("travel Scene_MonaPort_inRoom OutDian_Scene_MonaPort_Colosseum_To_MonaPort_inRoom\nwait 1");
  EXPECT_FALSE(tank->get<RoleAttributes>().IsImmune_Hit || Game::Player_obj->get<RoleAttributes>().IsImmune_Hit);
  EXPECT_TRUE(Game::BGM_specificID.empty());
  play("expect plain Email_Shop_Message_0 == \"你的投注已失效，请保持关注赛事，不要离开场地\"");

  play(kComeIn);
  EXPECT_EQ(arena().Colosseum_VS_TeamID, 0) << "the ring rests";
  ASSERT_TRUE(watchUntil([] { return arena().Colosseum_VS_TeamID == 1; }, 185));
  EXPECT_TRUE(arena().Colosseum_StakeList.isEmpty());
}

// Every kind of the roster against its own, with the player in the farthest corner. He has locked one of them, but they
// are not his to command.
TEST(Colosseum, FightersFindEachOther) {
  comeIn();
  play("at 16 -13");
  for (const Node& row : dataFile("tables/colosseum").items) {
    const int slot = *parseInt(row.items.front().text);
    SCOPED_TRACE(Npc_all::nameOf(slot));
    Game_EventTimer::Save_MonaPortColosseum_timer = 0;
    ASSERT_TRUE(watchUntil([] { return arena().Wait_timer > 0 && arena().Colosseum_VS_TeamID > 0; }, 2));
    const Bracket::Match& match = Bracket::match(arena().Colosseum_VS_TeamID);
    for (const int place : {match.red, match.blue}) arena().groups[arena().bracket.groupAt(place)] = {{slot, 2}};
    arena().Wait_timer = 0;
    ASSERT_TRUE(watchUntil([] { return arena().ATeam.standing() + arena().BTeam.standing() == 4; }, 1));
    const Ref<Object> locked = arena().ATeam.obj.front(), mate = arena().ATeam.obj.back();
    Game::TagLock_NpcObj = locked;
    runSeconds(1);
    EXPECT_NE(mate->get<Find_TagObj>().Tag_obj, locked);
    EXPECT_FALSE(Game::Player_obj->get<Find_TagObj>().Tag_obj) << "his drones and clouds would join in";
    const std::vector<Ref<Object>> fighters = findTagged(Tag::Npc);
    const int fresh = healthOf(fighters);
    EXPECT_TRUE(watchUntil([&] { return healthOf(fighters) < fresh / 100 * 98; }, 60));

    for (const Ref<Object>& fighter : fighters)
      if (RoleAttributes* stats = statsOf(fighter); stats && stats->GroupingTeamID == 2) stats->Hp = 0;
    ASSERT_TRUE(watchUntil([] { return !arena().Colosseum_Start; }, 4));
  }
}

}  // namespace
