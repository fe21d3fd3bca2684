/*
 * Takes the followers through real play: one is won in a race, travels, fights, rides in the tank,
 * rests and is let go, while later tests cover a death, the use key and a voyage. Those later
 * tests write the Have and Name keys into the plain save before the yard or harbour starts,
 * because the follower is made from them. The first test earns her through winHer instead and
 * carries its state from stage to stage. The helpers look her up again on each call, so no
 * reference is kept across a change of scene.
 */
#include <algorithm>

#include "events/Map_Kharga_RaceCar.h"
#include "events/racer.h"
#include "party/allies/Apc_Slave.h"
#include "party/party.h"
#include "vehicles/harbour.h"

namespace {

Apc_Slave& follower() { return Game_Team::Apc_SlaveGirl->get<Apc_Slave>(); }
float lag() { return distance(follower().object().place(), Game::Player_Pos); }
int health() { return plain().getInt("Apc_SlaveGirl_Hp"); }

// Until the use key is meant for her, and then through the talk; `choices` are given in their order.
void talkToHer(std::initializer_list<const char*> choices) {
  UI_All::AllClose();
  ASSERT_TRUE(runUntil(
      [] {
        // The stick is aimed again at each poll, since she may walk while the player comes nearer.
        input::feed::stick(normalized(follower().object().place() - Game::Player_Pos));
        return Game::IsUse_obj == follower().object();
      },
      9));
  play("stick off\nkey E\nwait 0.3\nkey Space");
  // runScript returns a text while the choice cannot be pressed yet, so a failed try moves the
  // talk on by one line and tries again.
  for (const char* choice : choices) {
    while (!runScript(join("press \"", choice, "\"")).empty()) play("key Space\nwait 0.2");
    runSeconds(0.3f);
  }
  while (UI_NpcSay::NpcSay_on) play("key Space\nwait 0.3");
}

// She is second prize. The player lets one rival pass just before the line.
void winHer() {
  plain().setText("Kharga_RaceCar_ReWard", "1131");
  secure().setInt("Gold", 100'000);
  startRacer(4.2f);
  Race& race = Map_Kharga_RaceCar::state;
  Racer player(race, "Scene_Kharga_RaceCar");
  player.askAtDesk();
  player.askAtDesk();
  runSeconds(10.5f);
  // With 5 checks and 3 rounds, for example, all is 15, and he stops driving at 14, one check
  // short of the end.
  const int slot = race.playersSlot(), all = race.Check_max() * race.RaceCar_FinishMax;
  while (!player.isHome() && race.RaceCar_Check_MaxValue[slot] < all - 1) player.drive(0.2f);
  // He stands still until a winner is entered and then drives the rest. order() counts from 0, so
  // index 1 is second place.
  ASSERT_TRUE(runUntil([&] { return race.Winner_List[1] != 0; }, 200));
  player.drive();
  EXPECT_EQ(race.order()[1], slot);
  player.awaitPrizes();
}

TEST(Followers, OneIsWonInTheRaceTravelsFightsRidesRestsAndGoesFree) {
  winHer();
  play("expect plain SlaveGirl_Have == 1");
  const std::string name = plain().getText("SlaveGirl_Name");
  ASSERT_FALSE(name.empty());

  play("travel Scene_Kharga OutDian_Scene_Kharga_RaceCar_To_Kharga\nwait 1");
  play("expect units \"" + name + "\" == 1");
  EXPECT_LT(lag(), 3);

  play("travel Scene_TestYard OutDian_Test\nat 0 0\nwait 1");
  RoleAttributes& target = addTarget({0, 7}, kTough);
  const auto blows = watchBlows(20);
  EXPECT_TRUE(blows.contains(100) && blows.contains(200)) << "a blow, and now and then a heavy one";
  // The player counts as fighting while he sees a target, so it has to go before the talk.
  destroy(target.object());
  runSeconds(12);

  talkToHer({"允许乘载"});
  ASSERT_TRUE(runUntil([] { return follower().InTank_on; }, 4));
  play("travel Scene_Kharga OutDian_Scene_Kharga_RaceCar_To_Kharga\nwait 1");
  // A riding follower is not switched off but put at Null_V3, so her place shows that she is
  // aboard. Tab then brings her back beside him.
  EXPECT_EQ(follower().object().place(), Game::Null_V3);
  play("key Tab\nwait 1");
  EXPECT_LT(lag(), 2);

  // Starting at 5000 means that the 8000 below has to be gained on the way. health() reads the
  // save, so the gain must have been stored as well.
  follower().stats().Hp = 5000;
  secure().setInt("Gold", 3500);
  play("travel Scene_Lado OutDian_Scene_Lado_To_Out\nwait 3\nstick 0 1\nuntil text \"旅馆\" within 9\nstick off");
  play("press \"旅馆\"\nwait 0.5\ntap 1123 230\nwait 12");
  EXPECT_GE(health(), 8000);

  play("wait 3");
  talkToHer({"你走吧", "是的"});
  play("expect plain SlaveGirl_Name == \"\"\nexpect plain SlaveGirl_Have == 0\nexpect protected Hunter_GaE == 30");
  // The save changes at once, but her object is given a little longer to leave.
  runSeconds(1.2f);
  play("expect units \"" + name + "\" == 0");
}

TEST(Followers, WhoeverFallsIsGoneAndRemembered) {
  plain().setInt("SlaveBoy_Have", 1);
  plain().setText("SlaveBoy_Name", "石头");
  startInYard();
  play("expect units \"石头\" == 1");
  // No blow is needed: a health of 0 is noticed within three frames, which bring the notice, the
  // cleared save and the remains.
  Game_Team::Apc_SlaveBoy->get<RoleAttributes>().Hp = 0;
  runFrames(3);
  EXPECT_TRUE(shows("失去了 石头"));
  play("expect plain SlaveBoy_Have == 0\nexpect plain Apc_SlaveBoy_Hp == 0");
  const auto lieHere = [] {
    return std::ranges::any_of(rootObjects(), [](const Object* one) { return one->name == "debtor_man_remains"; });
  };
  EXPECT_TRUE(lieHere());
  play("travel Scene_TestCellar OutDian_Test\nexpect units \"石头\" == 0");
  EXPECT_FALSE(lieHere()) << "his remains follow the player";
}

// She is always about, and would keep the use button to herself.
TEST(Followers, FromTheTankASignIsReadPastThem) {
  plain().setInt("SlaveGirl_Have", 1);
  plain().setText("SlaveGirl_Name", "小雨");
  startInYard();
  ASSERT_TRUE(runUntil([] {
    input::feed::stick(normalized(follower().object().place() - Game::Player_Pos));
    return Game::IsUse_obj == follower().object();
  }));
  play("stick off");
  // She already holds the use key when the sign appears, so the sign has to take it from her and
  // does not win by being first.
  const Object& sign = spawn("fig_signpost", Game::Player_Pos + Vec2{0, 1.4f});
  runSeconds(0.5f);
  EXPECT_EQ(Game::IsUse_obj, sign);
}

// On deck she keeps out of the way; in the cabin she stands beside him.
TEST(Followers, OneGoesToSeaWithHim) {
  plain().setInt("SlaveGirl_Have", 1);
  plain().setText("SlaveGirl_Name", "小雨");
  startInHarbour();
  EXPECT_LT(lag(), 3);
  goAboard();
  runSeconds(1);
  // The same Null_V3 as in the tank. She has to leave it in the cabin and go back to it on deck.
  EXPECT_EQ(follower().object().place(), Game::Null_V3);
  goBelow();
  EXPECT_LT(lag(), 3);
  goOnDeck();
  EXPECT_EQ(follower().object().place(), Game::Null_V3);
  goAshore();
  runSeconds(1);
  EXPECT_LT(lag(), 3);
}

}  // namespace
