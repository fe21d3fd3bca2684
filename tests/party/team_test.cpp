/*
 * Runs hired companions through the live game and checks them in three places that have to agree:
 * the slots and arrays of Game_Team, the member objects, and the keys in the plain store. A test
 * usually hires with startWithTeam, then writes fields, flags or stored keys directly, lets time
 * pass through runFrames, runSeconds, runUntil or a play script, and compares. The passing of time
 * matters, since much of what is checked happens in the game's own updates and not inside the
 * call. Tests on EitherForm run twice, with the companions on foot and in their vehicles.
 */
#include "areas/objects/Scene_JopUse_obj.h"
#include "combat/aim/Find_TagObj.h"
#include "core/Game_ToScene.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/draw/camera.h"
#include "party/Game_TeamEmail.h"
#include "party/party.h"
#include "save/round_trip.h"
#include "vehicles/harbour.h"

namespace {

// Builds the key with Game_Team's own function, so the tests look where the game itself writes,
// apart from the live object.
int stored(const char* id, const char* what) { return plain().getInt(Game_Team::key(id, what)); }

TEST(Team, TakesThreeAndADismissalMakesRoomAtOnce) {
  startWithTeam({"Leo"});
  // Leo is in the team already, so hiring him again is refused and must not use up a place: Nina
  // and Luka still fit, and Lina would be the fourth.
  EXPECT_FALSE(Game_Team::GetApc("Leo", true));
  EXPECT_TRUE(Game_Team::GetApc("Nina", true));
  EXPECT_TRUE(Game_Team::GetApc("Luka", true));
  EXPECT_FALSE(Game_Team::GetApc("Lina", true));
  EXPECT_EQ(stored("Lina", "on"), 0);
  runFrames(3);

  // No frame runs between this dismissal and the next three hirings, so the places must be free as
  // soon as the call returns.
  Game_Team::RelieveApc("All", false);
  for (const char* id : {"Nina", "Kalan", "Palu"}) EXPECT_TRUE(Game_Team::GetApc(id, true));
  for (int rebuilds = 0; rebuilds < 3; ++rebuilds) {
    runFrames(2);
    // Hired as Nina, Kalan, Palu, they must stand as Palu, Kalan, Nina, and the order must hold
    // again after ReTurn has been set.
    EXPECT_EQ(join(member(1).ID, member(2).ID, member(3).ID), "PaluKalanNina");
    EXPECT_EQ(member(1).Name, member(2).Name);  // strangers, and two all the same
    Game_Team::ReTurn = true;
  }
  // Slots count from 1, so entry 0 belongs to nobody; the 3 is Palu's, who stands in slot 1.
  EXPECT_EQ(Game_Team::Apc_TankSize, (std::array{0, 3, 1, 1}));
}

TEST(Team, MeetingOneLeavesTheOthersUnknown) {
  startInYard();
  Game_Team::IsKnow(22);
  // Entry 22 holds Leo's name and entry 46 Kalan's, which stays three question marks until the
  // task's key gives Kalan a feel of 50.
  EXPECT_EQ(Game_Team::Team_ApcName[22], "雷欧");
  EXPECT_EQ(Game_Team::Team_ApcName[46], "？？？");
  play("plain FeederTask_00060_Save 2\nuntil plain Apc_Kalan_feel == 50 within 2");
  EXPECT_EQ(Game_Team::Team_ApcName[46], "卡兰");
}

TEST(Team, GetsOutAndInAndKeepsItsWounds) {
  startWithTeam({"Leo"});
  // Hp belongs to the form he is in. The 20,000 is set on the vehicle, 32,000 is then expected on
  // foot, and about 20,000 must return when he gets in again, so the vehicle's health has to be
  // kept while he walks.
  member().Hp = 20'000;
  runSeconds(1.1f);
  Game_Team::TankOffApc("AllDown");
  runSeconds(2);
  EXPECT_FALSE(member().IsMechanics);
  EXPECT_EQ(member().Hp, 32'000);
  Game_Team::TankOffApcInFire("Leo", {3, 3});
  runSeconds(0.5f);
  ASSERT_TRUE(member().IsMechanics);
  EXPECT_NEAR(member().Hp, 20'000, 200);

  plain().setInt("Now_TankOrHuman", 1);  // the vehicles stand somewhere else
  // The call that put him into the vehicle above must now do nothing, which the TankOff of 0
  // shows. The key goes back to 0 afterwards for the steps that follow.
  Game_Team::TankOffApcInFire("Leo", {3, 3});
  EXPECT_EQ(stored("Leo", "TankOff"), 0);
  plain().setInt("Now_TankOrHuman", 0);

  Game_Team::TeamHpUp(0.5f);
  runSeconds(2);
  // Half of the present health would give only 20,000 + 10,000 = 30,000. Reaching about 43,000
  // means that the half is taken of a larger amount.
  EXPECT_NEAR(stored("Leo", "TankHp"), 43'000, 300);

  Game_Team::TankOver("Leo", {3, 3});
  // After TankOver the order to get in must be turned down with a message and leave him on foot.
  Game_Team::TankOffApc("AllUp");
  play("wait 0.2\nexpect text \"战车受损！\"");
  EXPECT_FALSE(member().IsMechanics);
}

TEST(Team, ADefeatDismissesEvenInsideAShip) {
  startWithTeam({"Leo"}, true);
  Game::InShip_on = true;
  Game_Team::RelieveApc("Leo", false);
  // Proves that the dismissal was refused aboard the ship. Without this check the empty slot below
  // could come from RelieveApc and not from the defeat.
  ASSERT_TRUE(Game_Team::Apc[1]);
  member().Hp = 0;
  runFrames(1);
  EXPECT_FALSE(Game_Team::Apc[1]);
  EXPECT_EQ(stored("Leo", "on"), 0);
  EXPECT_EQ(stored("Leo", "feel"), 55);
}

TEST(Team, AWreckLeavesHimOnFootOrSendsHimHome) {
  startWithTeam({"Leo"});
  int onFoot = 0;
  // A wreck can end in two ways, so a single round proves little. The checks in the loop hold for
  // either ending, and the last two demand that both turned up among the twelve.
  for (int round = 0; round < 12; ++round) {
    member().Hp = 0;
    runFrames(1);
    onFoot += Game_Team::isHired("Leo");
    // Slot and store must tell the same story: the slot is filled exactly while he is hired, and
    // TankOver is set exactly when "on" is. If he stays, he is out of the vehicle.
    EXPECT_EQ(bool(Game_Team::Apc[1]), Game_Team::isHired("Leo"));
    EXPECT_EQ(stored("Leo", "TankOver"), stored("Leo", "on"));
    EXPECT_FALSE(Game_Team::Apc[1] && member().IsMechanics);

    play("wait 1\nkey Space\nwait 0.5");
    // Sets up the next round the same way whichever ending came: he is dismissed even if he
    // stayed, the stored TankOff is cleared so that this round's exit does not carry over, and he
    // is hired anew.
    Game_Team::dismiss("Leo");
    plain().setInt("Apc_Leo_TankOff", 0);
    Game_Team::GetApc("Leo", true);
    runSeconds(0.5f);
  }
  EXPECT_EQ(stored("Leo", "feel"), 0);
  EXPECT_GT(onFoot, 0);
  EXPECT_LT(onFoot, 12);
}

// One row of the table below: the values stored before the wait, with wrecked going to TankOver
// and goodness to the secure Hunter_GaE, and the text that must follow Leo's name on the screen.
struct Mood {
  const char* name;
  int feel, goodness, wrecked;
  const char* outcome;
};

class Feelings : public testing::TestWithParam<Mood> {};

TEST_P(Feelings, ShowWithinMinutes) {
  const Mood mood = GetParam();
  startWithTeam({"Leo"});
  Game_TeamEmail::GetEmail("Leo");
  plain().setInt("Apc_Leo_feel", mood.feel);
  plain().setInt("Apc_Leo_TankOver", mood.wrecked);
  secure().setInt("Hunter_GaE", mood.goodness);
  play(join("until text \"雷欧", mood.outcome, "\" within 900"));
  // Only the row with a feel of 100 keeps him, and the same comparison, read as 1 or 0, is the
  // number of cigarettes expected. The farewell message belongs to the wrecked row alone.
  EXPECT_EQ(Game_Team::isHired("Leo"), mood.feel == 100);
  EXPECT_EQ(secure().getInt("Items_Cigarette"), mood.feel == 100);
  EXPECT_EQ(plain().getText("Email_Leo_Message_0") == "我回去啦……", mood.wrecked == 1);
}

// Unloved and Appalled reach the same text by different ways, one through a feel of 6, the other
// through a goodness of -20 with a feel of 60. The function at the end puts the row's name into
// the test's name, so a failure tells which row it was.
INSTANTIATE_TEST_SUITE_P(Team, Feelings,
                         testing::Values(Mood{"Unloved", 6, 50, 0, "不高兴地离开了"},
                                         Mood{"Appalled", 60, -20, 0, "不高兴地离开了"},
                                         Mood{"Fond", 100, 130, 0, "送给了你一个"},
                                         Mood{"Wrecked", 60, 50, 1, "载具受损！"}),
                         [](const auto& mood) { return mood.param.name; });

// As the Greys' captains do when the fortress is hunted.
TEST(Team, WhoIsOnlyLentStaysWithoutAffection) {
  startWithTeam({"Louis"});
  // A feel of 6 makes Leo leave in the table above. Here even 0 must not, because a Have of 0
  // marks him as lent.
  for (const char* what : {"Have", "feel"}) plain().setInt(Game_Team::key("Louis", what), 0);
  runSeconds(600);
  EXPECT_TRUE(Game_Team::isHired("Louis"));
}

TEST(Team, AffectionGoesByAliasesAndStaysInBounds) {
  startWithTeam({"Leo"});
  plain().setInt("Apc_Luka_Have", 1);
  Game_Team::Feel("Grey", 70);
  Game_Team::Feel("Verdict", -3);
  // Leo stops at 100 and the -3 must not reach him, or he would stand at 97. Luka is not in the
  // team but owned through Have, and both aliases reach him: 0 + 70 - 3 = 67. Nina is neither
  // hired nor owned and stays at 0.
  EXPECT_EQ(stored("Leo", "feel"), 100);
  EXPECT_EQ(stored("Luka", "feel"), 67);
  EXPECT_EQ(stored("Nina", "feel"), 0);
  // The message names the full +70 although the stored value stops at 100, and Luka's change
  // outside the team is not announced.
  play("wait 0.1\nexpect text \"雷欧 好感度 +70\"\nexpect no text \"卢卡 好感度\"");
}

TEST(Team, NamesAFollowerWithTwoToFourSyllables) {
  // One draw could be lucky, so there are 200, half of them for each value of the second argument.
  for (int draw = 0; draw < 200; ++draw) {
    Game_Team::Set_SlaveName("SlaveGirl", draw % 2);
    // Decoding first makes size() count characters instead of bytes. A character cut in the middle
    // would show up as U+FFFD.
    const std::u32string name = decodeUtf8(plain().getText("SlaveGirl_Name"));
    EXPECT_TRUE(name.size() >= 2 && name.size() <= 4 && name.find(U'\uFFFD') == name.npos);
  }
}

TEST(Team, TheButtonOrdersCallsAndAsksForTheSkill) {
  startWithTeam({"Leo"});
  play("key V\ntap 900 200\nwait 8");
  EXPECT_LT(distance(member().object().place(), member().MovePos), 0.2f);
  // The player is set 30 units away first, so a lag below 3 shows that the second press, 0.2
  // seconds after the first, called him back.
  play("at 0 -30\nwait 2\npress Companion1\nwait 0.2\npress Companion1\nuntil text \"跟上\" within 0.2\nwait 1.2");
  EXPECT_LT(lagOf(), 3);

  addTarget({5, -28}, 100'000'000);
  // One V must not release the skill, a second one 0.1 seconds later must. The pair after that
  // falls into the recovery time; the expected text stops after the first digit, so the exact rest
  // may vary.
  play("wait 3\nkey V\nwait 0.1\nexpect no text \"去吧！\"\nkey V\nuntil text \"去吧！\" within 0.2");
  play("wait 1\nkey V\nwait 0.1\nkey V\nuntil text \"技能未恢复 [5\" within 0.2");
}

class EitherForm : public testing::TestWithParam<bool> {};

TEST_P(EitherForm, FindsTheWayRoundAWall) {
  startWithTeam({"Leo"}, GetParam());
  // The wall reaches from x -7 to 7 at y 4. The player walks round its right end at x 9 while the
  // companion is dizzy, so the straight line between them is blocked when he can move again.
  spawn("{tag: Scene, layer: 6, collider: {box: [14, 1]}}", {0, 4});
  member().Debuff_Dizzy(8, false, true);
  // moveToward has to land exactly on the corner, since the loop ends only when the two points are
  // equal.
  for (const Vec2 corner : {Vec2{9, 1}, Vec2{9, 7}, Vec2{-3, 7}})
    while (Game::Player_obj->place() != corner) {
      Game::Player_obj->place(moveToward(Game::Player_obj->place(), corner, 0.1f));
      runFrames(1);
    }
  EXPECT_TRUE(runUntil([] { return lagOf() < 2.5f; }, 15));
}

// The hunter and his friend stand on either side of the tank, both nearer to the wall that it touches.
TEST_P(EitherForm, PassesAParkedTankWhereThereIsRoom) {
  startWithTeam({"Leo"}, GetParam());
  // Kept before Tab is pressed, because Player_obj is the hunter afterwards and the tank could no
  // longer be reached through it.
  const Ref<Object> tank = Game::Player_obj;
  play("key Tab\nuntil body Player_human within 2");
  // Covers x from -1.8 to -0.8 and runs far past both ends of the tank, so the way round on this
  // side is shut.
  spawn("{tag: Scene, layer: 6, collider: {box: [1, 40]}}", {-1.3f, 0});
  tank->pose({0, 0}, 90);
  Game::Player_obj->place({-0.3f, 4});
  member().object().pose({0, -3}, 0);
  EXPECT_TRUE(runUntil([] { return lagOf() < 2.5f; }, 15));
}

TEST_P(EitherForm, HoldsHisPostAndFiresFromThere) {
  startWithTeam({"Leo"}, GetParam());
  const RoleAttributes& target = addTarget({3, 6}, kTough);
  member().MovePos = {3, 0};
  runSeconds(6);
  // Read after six seconds, when he has had time to arrive, so that only damage done from the post
  // counts.
  int health = target.Hp;
  runSeconds(7);
  EXPECT_LT(distance(member().object().place(), {3, 0}), 1.2f);
  EXPECT_LT(target.Hp, health);

  // The rock covers x 2 to 4 and y -5 to -3, and the new post is its centre. He cannot reach it
  // and must still fire from where he stops.
  spawn("{tag: Scene, layer: 6, collider: {box: [2, 2]}}", {3, -4});
  member().MovePos = {3, -4};
  runSeconds(6);
  health = target.Hp;
  runSeconds(7);
  EXPECT_LT(target.Hp, health) << "before the rock into which he was sent";
}

TEST_P(EitherForm, NeitherShovesThePlayerNorStopsUpADoor) {
  startWithTeam({"Leo"}, GetParam());
  EXPECT_LT(length(Game::Player_Pos), 0.05f);  // though he was set down on top of him

  // The two walls end at x -1 and 1, which leaves a door two units wide. The companion is put into
  // it, and his post as well, so he stands there by order when the player comes.
  for (const float x : {-6.f, 6.f}) spawn("{tag: Scene, layer: 6, collider: {box: [10, 1]}}", {x, 4});
  member().object().place(member().MovePos = {0, 4});
  Game::Player_obj->angle(0);
  play("stick 0 1\nuntil near 0 8 1.5 within 8");
}

TEST_P(EitherForm, IsNeverSetDownBeyondAWall) {
  startWithTeam({"Leo", "Palu", "Nina"}, GetParam());
  spawn("{tag: Scene, layer: 6, collider: {box: [0.3, 30]}}", {1, 0});
  for (int arrival = 0; arrival < 20; ++arrival) {
    // The position is set and handed over in one expression, and the player's object is then put
    // at the same point, so all three agree.
    Game::OtherPosReTurn(Game::Player_Pos = {0, 0});
    Game::Player_obj->pose({0, 0}, 0);
    runSeconds(1);
    for (int slot = 1; slot <= 3; ++slot) EXPECT_LT(member(slot).object().place().x, 1);
  }
}

TEST_P(EitherForm, FightsWhomHeIsSentAtWhoeverElseIsLocked) {
  startWithTeam({"Leo"}, GetParam());
  RoleAttributes &locked = addTarget({5, 4}, kTough), &other = addTarget({-5, 4}, kTough);
  RoleAttributes& grazing = addTarget({0, 6}, kTough);
  grazing.IsNeutral = true;
  runSeconds(1.1f);
  // Taps are given in screen points, so the unit's place in the world is converted through the
  // camera at the moment of the tap.
  const auto tap = [](const RoleAttributes& unit) {
    const Vec2 point = Camera::main()->toScreen(unit.object().place());
    play(join("tap ", point.x, ' ', point.y));
  };
  const Find_TagObj& finder = member().object().get<Find_TagObj>();
  // Without V before it the tap locks a target for the player; after V it sends the companion. The
  // lock must survive the order, so the finder and TagLock_NpcObj end on different units.
  tap(locked);
  play("key V\nwait 0.1");
  tap(other);
  EXPECT_TRUE(runUntil([&] { return other.Hp < kTough; }, 15));
  EXPECT_EQ(Game::TagLock_NpcObj, locked.object());
  EXPECT_EQ(finder.Tag_obj, other.object());

  other.Hp = 0;
  runSeconds(0.5f);
  EXPECT_EQ(finder.Tag_obj, locked.object());
  // A zero MovePos means that he has no post. One left over would keep him at the fallen target
  // instead of with the player.
  EXPECT_EQ(member().MovePos, Vec2()) << "he does not stay where it fell";

  play("key V\nwait 0.1");
  tap(grazing);
  runSeconds(0.5f);
  EXPECT_LT(distance(member().MovePos, grazing.object().place()), 0.1f) << "to somebody peaceful he only goes";
}

TEST_P(EitherForm, GoesToTheSignOverAChestThatStaysShut) {
  startWithTeam({"Leo"}, GetParam());
  spawn("{extends: chest, Items_Display_GetBox: {This_Num: 1600, Items_Name: Gold, Items_GetNum: 300}}", {0, 1.4f});
  // The next steps read IsUse_obj, which is empty until the chest has noticed the player.
  ASSERT_TRUE(runUntil([] { return bool(Game::IsUse_obj); }, 3));
  play("key V\nwait 0.3");
  const Vec2 sign = Game::IsUse_obj->place() + Vec2{0, 1}, point = Camera::main()->toScreen(sign);
  play(join("tap ", point.x, ' ', point.y, "\nwait 0.5"));
  EXPECT_LT(distance(member().MovePos, sign), 0.2f);
  // While an order is open the tap on the sign is a place to go to, so the chest must stay shut
  // and its 300 gold unpaid.
  EXPECT_FALSE(Game::IsUse_IsByUse);
  EXPECT_EQ(secure().getInt("Gold"), 0);
}

INSTANTIATE_TEST_SUITE_P(Companion, EitherForm, testing::Bool(),
                         [](const auto& onFoot) { return onFoot.param ? "OnFoot" : "InTheVehicle"; });

TEST(Team, TravelsWithAnExportedGame) {
  carrySave([] {
    startWithTeam({"Palu", "Leo", "Nina"});
    Game_Team::TankOffApcInFire("Palu", {2, 2});
    play("travel Scene_Lado OutDian_Scene_Lado_To_Out\nwait 2");
  });
  // The order of the slots and who was on foot both have to come through the file: Palu got out
  // before the export, Leo did not.
  EXPECT_EQ(join(member(1).ID, member(2).ID, member(3).ID), "PaluLeoNina");
  EXPECT_FALSE(member(1).IsMechanics);
  EXPECT_TRUE(member(2).IsMechanics);
}

TEST(Team, HasItsOwnRowsInTheStatisticsAndThePicker) {
  startWithTeam({"Leo", "Palu"}, true);
  const RoleAttributes& target = addTarget({5, 3}, 100'000'000);
  runSeconds(12);
  destroy(target.object());
  // The third slot is empty, so its row must stay at 0 while the other two fill.
  EXPECT_TRUE(Game::Dps_atk[1] > 0 && Game::Dps_atk[2] > 0 && Game::Dps_atk[3] == 0);

  member(2).Hp = 1000;
  secure().setInt("Items_Human_Hp1", 1);
  UI_All::OpenSelectApc(0, "Items_Human_Hp1", 2);
  play("wait 0.4\nexpect text \"雷欧\"\npress Member2\nwait 0.1\nexpect protected Items_Human_Hp1 == 0");
  EXPECT_GT(member(2).Hp, 1200);
}

// Time stands still while somebody waits for his order, but not for the dead.
TEST(Team, AnOrderThatNobodyEndsDoesNotHoldUpTheDeathScreen) {
  startWithTeam({"Leo"});
  statsOf(Game::Player_obj)->Sp = statsOf(Game::Player_obj)->Hp = 0;
  play("wait 1\nkey V");
  // Without an open order the wait below would prove nothing.
  ASSERT_TRUE(Game_Team::SetMovePos_obj);
  EXPECT_TRUE(runUntil([] { return sceneName() == "relift"; }, 30));
}

TEST(Team, AnOrderThatNobodyEndsDoesNotHoldUpTheNextArea) {
  startWithTeam({"Leo"});
  Game_ToScene::ToScene("Scene_TestCellar", "OutDian_Test", kByLand, kArea);
  ASSERT_TRUE(runUntil([] { return Game::Scene_TagObj && Game::Scene_TagObj->name == "Scene_TestCellar"; }));
  // V has to be pressed while the change of area is still going on; later it would be an ordinary
  // order.
  ASSERT_TRUE(UI_fire::ToNextScene_heidi_on);
  play("key V\nwait 2");
  EXPECT_FALSE(Game::Stop);
}

TEST(Team, ThePlayersDeathSendsEverybodyHome) {
  startWithTeam({"Leo", "Palu", "Nina"});
  statsOf(Game::Player_obj)->Sp = statsOf(Game::Player_obj)->Hp = 0;
  play("until text \"啊……新鲜的尸体呀!\" within 40\nuntil plain Dead_save == 0 within 90\nwait 5");
  EXPECT_EQ(Game_Team::Apc_ComeBack_Max, 0);
  EXPECT_FALSE(Game_Team::Apc[1] || Game_Team::isHired("Nina"));
}

TEST(Team, SailsWithTheVehiclesThatFitTheHold) {
  secure().setInt("Hunter_GaE", 50);
  hireByKeys({"Palu", "Leo", "Nina"});
  startInHarbour();
  play("at 1.6 0\nwait 5\nkey Tab\nuntil text \"帕鲁：超过乘载上限\" within 1\nkey Space\nwait 0.5");
  Game_Team::RelieveApc("Palu", true);
  goAboard();
  // Aboard, the slots are empty although two companions are still hired. They come back below, on
  // foot, with their vehicles parked and found through ApcID.
  EXPECT_FALSE(Game_Team::Apc[1] || Game_Team::Apc[2] || Game_Team::Apc[3]);

  goBelow();
  EXPECT_FALSE(member(1).IsMechanics);
  const RoleAttributes& parked = *statsOf(Game_Team::Static_Team_ApcTank_obj[member(1).ApcID]);
  EXPECT_TRUE(parked.object().isActive());
  EXPECT_EQ(parked.NpcSay_Num, 9097);

  goOnDeck();
  goAshore();
  runSeconds(2);
  EXPECT_TRUE(member(1).IsMechanics && member(2).IsMechanics);
  EXPECT_LT(lagOf(1), 5);
}

TEST(Leo, KeepsThreeCarsAndLosesThemInASafeZone) {
  startWithTeam({"Leo"}, true);
  play("wait 45\nexpect units 遥控车 == 3");
  const Ref<RoleAttributes> target = addTarget({5, 3}, 100'000'000);
  EXPECT_TRUE(runUntil([&] { return target->BeHit_Atk > 1500; }, 9));
  // The damage comes from a car that is used up by it, so the count must drop right after the hit.
  // The target is then removed, and the cars must come back.
  play("until units 遥控车 < 3 within 0.2");
  destroy(target->object());
  play("until units 遥控车 > 0 within 11");
  Game::Safe_on = true;
  play("wait 0.2\nexpect units 遥控车 == 0");
}

class WorkSpot : public testing::Test {
 protected:
  static Scene_JopUse_obj& add(const char* job, const char* tip, Vec2 place) {
    Object& spot = spawn(
        join("{extends: work_spot, Scene_JopUse_obj: {ValueMax: 10, JobType: ", job, ", User_TipText: ", tip, "}}"),
        place);
    // The spot becomes a child of the current area's object, as part of the area and not beside
    // it.
    spot.parent(Game::Scene_TagObj.get());
    return spot.get<Scene_JopUse_obj>();
  }
  static void talk(const char* tip) {
    play(join("wait 1\nkey E\nuntil text \"", tip, "\" within 2\nwait 1\nkey Space\nwait 1"));
  }
  static void orderWork() {
    talk("坏了");
    play("key Space\nwait 1\npress \"好的\"\nuntil text \"进行中\" within 2");
  }
};

TEST_F(WorkSpot, IsDoneByTheRightTradeAndResumedAfterABreak) {
  startWithTeam({"Leo"});
  const Scene_JopUse_obj& machine = add("机械师", "坏了", {0, 2.2f});
  add("学者", "看不懂", {20, 2.2f});
  orderWork();
  play("until text \"进行中 40.0%\" within 5");
  Game_Team::TankOffApc("Leo");
  play("until text \"操作中断！\" within 0.2\nat 0 0");
  orderWork();
  // The break came at 40.0%, which is 4 of the ValueMax of 10. Standing at 5 just after the
  // restart shows that the work went on from there.
  EXPECT_EQ(machine.Value, 5);
  play("until text \"操作完毕！\" within 6");
  EXPECT_TRUE(machine.Finish);
  EXPECT_FALSE(member().IsUsing);

  play("at 20 0");
  talk("看不懂");
  // Leo lacks the second spot's trade, so the talk ends without the offer that orderWork accepts.
  EXPECT_FALSE(UI_NpcSay::NpcSay_on);
}

TEST_F(WorkSpot, FreesItsWorkerWhenItGoes) {
  startWithTeam({"Leo"});
  const Scene_JopUse_obj& machine = add("机械师", "坏了", {0, 2.2f});
  orderWork();
  // The reference machine must not be used after this line; the flags checked below live
  // elsewhere.
  destroy(machine.object());
  runFrames(2);
  EXPECT_FALSE(member().IsUsing || Scene_JopUse_obj::Using);
}

}  // namespace
