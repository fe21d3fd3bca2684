// What the two fighters, the mechanic and the artist do that the others do not.
#include "combat/aim/Find_TagObj.h"
#include "hud/buttons/UI_button_move.h"
#include "party/party.h"

namespace {

// Only objects at the root are looked at, so parts that hang under another object are not counted.
std::vector<Ref<Object>> named(std::string_view start) {
  std::vector<Ref<Object>> found;
  for (Object* each : rootObjects())
    if (each->name.starts_with(start)) found.emplace_back(*each);
  return found;
}

std::vector<Ref<Object>> turrets() { return named("luka_turret"); }
std::vector<Ref<Object>> drones() { return named("luka_drone"); }

TEST(Louis, EmptiesHerRailsInTurnAndReachesFlyers) {
  startWithTeam({"Louis"});
  RoleAttributes& foe = addTarget({5, 3}, kTough);
  // Set before the first launch, so the health lost below proves that her shots reach a flyer.
  foe.IsInSky = true;
  const std::vector<float> launches = watchBlows(20)[2000];
  ASSERT_EQ(launches.size(), 3u);
  EXPECT_NEAR(launches[1] - launches[0], 2, 0.1);
  EXPECT_NEAR(launches[2] - launches[1], 2, 0.1);
  EXPECT_TRUE(member().object().at("Rail1").isActive());
  EXPECT_FALSE(member().object().at("Rail2").isActive());
  EXPECT_GT(kTough - foe.Hp, 4000);
}

TEST(Louis, BombardsThePlaceThatThePlayerTaps) {
  startWithTeam({"Louis"});
  addTarget({5, 3}, kTough);
  // He stands 60 units from the origin, away from the foe she is fighting, so his losses come from
  // the tapped place.
  const RoleAttributes& bystander = addTarget({-60, 0}, kTough);
  callSkill();
  runSeconds(2);
  ASSERT_TRUE(UI_button_move::TagSkill_on);
  // Written directly in place of a tap. The impact times below count from here: the first after
  // about 3.4 seconds, the last after about 8.8.
  UI_button_move::TagSkill_v3 = bystander.object().place();
  const std::vector<float> impacts = watchBlows(11)[900];
  ASSERT_GT(impacts.size(), 15u);
  EXPECT_NEAR(impacts.front(), 3.4, 0.1);
  EXPECT_NEAR(impacts.back(), 8.8, 0.3);
  EXPECT_LT(bystander.Hp, kTough);
  EXPECT_FALSE(UI_button_move::TagSkill_on);

  // The two seconds that she waited are lacking the next time.
  companion().TeamSkill_cd = 0;
  callSkill();
  runSeconds(3.1f);
  play("expect text \"取消连接\"");
  EXPECT_TRUE(member().Skill_Ready);
}

TEST(Louis, WithdrawsHerCallWhateverEndsIt) {
  startWithTeam({"Louis"});
  // Her target is gone, the team is called back, or she is dismissed. Dismissal has to come last,
  // because callSkill needs her in the team.
  const std::function<void(RoleAttributes&)> endings[] = {
      [](RoleAttributes& foe) { destroy(foe.object()); },
      [](RoleAttributes&) { Game_Team::ReTurn = true; },
      [](RoleAttributes&) { Game_Team::RelieveApc("Louis", false); },
  };
  for (const auto& end : endings) {
    RoleAttributes& foe = addTarget({5, 3}, kTough);
    callSkill();
    runFrames(2);
    ASSERT_TRUE(UI_button_move::TagSkill_on);
    end(foe);
    EXPECT_TRUE(runUntil([] { return !UI_button_move::TagSkill_on; }, 4.5f));
    play("expect no text \"取消连接\"\nexpect no text \"跟上\"");
  }
}

TEST(Louis, CannotReachTheShipFromIndoors) {
  startWithTeam({"Louis"});
  addTarget({5, 3}, kTough);
  callSkill();
  // Set after the call was made, so it is the tapped place that is refused and not the call
  // itself.
  Game::InSide_on = true;
  UI_button_move::TagSkill_v3 = {5, 3};
  runFrames(3);
  play("expect text \"无法连接灰鲸号\"");
  EXPECT_FALSE(member().Skill_Ready);
  // A refusal costs no waiting time, and the tap is taken back to Zero_V3.
  EXPECT_EQ(companion().TeamSkill_cd, 0);
  EXPECT_EQ(UI_button_move::TagSkill_v3, Game::Zero_V3);
}

TEST(Kaluo, CutsShootsAndDashesFiveTimes) {
  startWithTeam({"Kaluo"}, true);
  RoleAttributes& foe = addTarget({5, 3}, kTough);
  foe.IsMechanics = foe.Immune_Debuff_Blood = false;
  std::map<int, std::vector<float>> blows = watchBlows(14);
  EXPECT_GT(blows[80].size(), 10u);
  ASSERT_EQ(blows[250].size(), 5u);
  // Five dashes have four gaps between them, so they come about a second apart.
  EXPECT_NEAR(blows[250].back() - blows[250].front(), 4, 0.1);
  ASSERT_GT(blows[120].size(), 2u);
  for (std::size_t cut = 1; cut < blows[120].size(); ++cut) EXPECT_GT(blows[120][cut] - blows[120][cut - 1], 0.45f);
  EXPECT_TRUE(foe.Debuff_Blood_on);
}

TEST(Kaluo, HasTwentyShockShellsForBothCannons) {
  startWithTeam({"Kaluo"});
  addTarget({5, 3}, kTough);
  callSkill();
  std::map<int, std::vector<float>> blows = watchBlows(15);
  ASSERT_EQ(blows[500].size(), 20u);
  ASSERT_FALSE(blows[300].empty());
  // The plain shells of 300 may return only when the twentieth shock shell is out.
  EXPECT_GE(blows[300].front(), blows[500].back());
}

TEST(Luka, BuildsTurretsThatKeepHisStrengthAndStayBehind) {
  startWithTeam({"Luka"}, true);
  // The boosts come before the turret and last eight seconds, and its shots are watched after
  // eight more, so it has to keep the strength it was built with. (200 + 40) x 1.5 gives 360, and
  // (100 + 40) x 1.5 gives 210.
  member().AtkUp(40, 8, "test");
  member().AtkRateUp(0.5f, 8, "test");
  addTarget({5, 3}, kTough);
  ASSERT_TRUE(runUntil([] { return turrets().size() == 1; }, 5));
  // Either kind of turret may be built, and its greatest health tells which attack to expect.
  const bool isHeavy = statsOf(turrets().front())->Hp_max == 3000;
  runSeconds(8);
  EXPECT_GE(watchBlows(3)[isHeavy ? 360 : 210].size(), 9u);
  // By now 8 + 3 + 1.8 = 12.8 seconds have passed since the first turret, and 13.2 after the next
  // step, so the second one is due at about 13.
  runSeconds(1.8f);
  EXPECT_EQ(turrets().size(), 1u);
  runSeconds(0.4f);
  EXPECT_EQ(turrets().size(), 2u);

  statsOf(turrets().front())->Hp = 0;
  EXPECT_TRUE(runUntil([] { return turrets().size() == 1; }, 1));
  play("travel Scene_TestCellar OutDian_Test");
  EXPECT_TRUE(turrets().empty());
}

TEST(Luka, DropsHisWorkAtTheTenthHit) {
  startWithTeam({"Luka"}, true);
  addTarget({5, 3}, kTough);
  ASSERT_TRUE(runUntil([] { return member().object().at("Bar").isActive(); }));
  for (int hit = 0; hit < 10; ++hit) {
    // The hit is a mere flag, so ten of them set within one frame would count as one. Two frames
    // let each be noticed.
    member().BeHit_On = true;
    runFrames(2);
  }
  // Work begins anew after the last hit, and the turret stands between 7.8 and 8.3 seconds later.
  runSeconds(7.8f);
  EXPECT_TRUE(turrets().empty());
  runSeconds(0.5f);
  EXPECT_EQ(turrets().size(), 1u);
}

TEST(Luka, WeldsThePlayersArmourUntilItIsWhole) {
  startWithTeam({"Luka", "Lina"});
  Game_Team::TankOffApcInFire("Lina", {2, 0});
  runSeconds(1);
  RoleAttributes& tank = *statsOf(Game::Player_obj);
  ASSERT_GT(tank.Sp_max, 60);
  tank.Sp = tank.Sp_max - 60;
  // slotOf turns her row into the slot that member() takes.
  member(Game_Team::slotOf(4)).Hp = 100;  // she is no machine
  EXPECT_TRUE(runUntil([] { return shows("维修完毕！"); }, 30));
  EXPECT_EQ(tank.Sp, tank.Sp_max);
}

TEST(Luka, DronesSpendTheirChargesOnAnyNumberOfPatientsAndComeHome) {
  startWithTeam({"Luka"});
  addTarget({5, 3}, kTough);
  std::vector<Ref<RoleAttributes>> patients;
  for (int n = 0; n < 14; ++n) {
    auto& patient =
        spawn("{tag: Apc, body: {kind: kinematic}, collider: {circle: 0.3}, RoleAttributes: {}}", {-9, float(n) - 7})
            .get<RoleAttributes>();
    patient.Input(UnitKind::Apc, "破车", "", 100'000, false, false, true, false, 2, 0, 0, 0, 0);
    // From 1 up to 100,000 there is more to mend than the drones can give, so their charges set
    // the total and not the patients' need.
    patient.Hp = 1;
    patients.push_back(patient);
  }
  runSeconds(1.5f);
  member().Debuff_Engine(100, false, true);  // only the drones get there
  callSkill();
  runFrames(2);
  ASSERT_EQ(drones().size(), 2u);
  EXPECT_TRUE(runUntil([] { return shows("回收成功"); }, 50));
  EXPECT_TRUE(runUntil([] { return drones().empty(); }, 8));
  int mended = 0;
  for (const Ref<RoleAttributes>& patient : patients) mended += patient->Hp - 1;
  // The 1 that each patient started with has been taken off. The sum has to lie between 1250 and
  // 1950.
  EXPECT_NEAR(mended, 40 * 40, 350);

  companion().TeamSkill_cd = 0;
  callSkill();
  runFrames(2);
  ASSERT_EQ(drones().size(), 2u);
  // Leaving the vehicle removes the drones within two frames, without their flight home.
  Game_Team::TankOffApcInFire("Luka", {1, 1});
  runFrames(2);
  EXPECT_TRUE(drones().empty());
}

TEST(Lina, ThrowsADollEverySixSecondsAndFiveAtHerSkill) {
  startWithTeam({"Lina"}, true);
  const RoleAttributes& foe = addTarget({3, 2}, kTough);
  // With six seconds between throws, this span has room for two but not for a third.
  const std::vector<float> bursts = watchBlows(10.5f)[600];
  ASSERT_EQ(bursts.size(), 2u);
  EXPECT_NEAR(bursts[1] - bursts[0], 6, 0.3);  // some have further to hop
  callSkill();
  EXPECT_EQ(watchBlows(7)[600].size(), 5u);
  EXPECT_GT(kTough - foe.Hp, 2400);
}

TEST(Lina, TendsTheWoundedOnceAndCallsForHelpWhenHit) {
  startWithTeam({"Kaluo", "Lina"}, true);
  RoleAttributes &kaluo = member(Game_Team::slotOf(2)), &lina = member(Game_Team::slotOf(4));
  kaluo.Hp = 1000;
  RoleAttributes& foe = addTarget({3, 2}, kTough);
  runSeconds(20);
  // One treatment of 6000 and 12 a second for 20 seconds make 7240. A second treatment would lie
  // far outside the range.
  EXPECT_NEAR(kaluo.Hp, 1000 + 6000 + 20 * 12, 350);
  EXPECT_EQ(kaluo.Buff_AtkUp_Value, 0);

  // The comma marks her as hit again at each poll and then looks at his boost, which the line
  // before found to be 0.
  EXPECT_TRUE(runUntil([&] { return lina.BeHit_On = true, kaluo.Buff_AtkUp_Value == 50; }, 4.5f));
  EXPECT_EQ(kaluo.object().get<Find_TagObj>().Taunt_Tag_obj, foe.object());
}

TEST(Lina, DancesIndoorsUntilSheIsHit) {
  startWithTeam({"Lina"}, true);
  const Object& song = member().object().at("Song");
  runSeconds(12);
  EXPECT_FALSE(song.isActive());
  Game::InSide_on = true;
  ASSERT_TRUE(runUntil([&] { return song.isActive(); }, 5));  // the time she spent walking up does not count as idle
  // Lowered once the song has begun, so the gain below is the song's 3 x 200 and 9 x 6, or 1654 in
  // the end.
  member().Hp = 1000;
  runSeconds(9.5f);
  EXPECT_TRUE(song.isActive());
  EXPECT_NEAR(member().Hp, 1000 + 3 * 200 + 9 * 6, 50);
  member().BeHit_On = true;
  // The first two polls are skipped, because the song may still be on before the hit is noticed.
  // She then stays silent for 59 seconds and starts within two more, about a minute in all.
  EXPECT_FALSE(runUntil([&, frames = 0]() mutable { return ++frames > 2 && song.isActive(); }, 59));
  EXPECT_TRUE(runUntil([&] { return song.isActive(); }, 2));
}

TEST(Lina, BlastsInFourThreeAndTwoAndSingsOnAfterAConfusion) {
  startWithTeam({"Lina"});
  RoleAttributes& foe = addTarget({5, 3}, kTough);
  foe.IsMechanics = false;
  const std::vector<float> beats = watchBlows(26)[300];
  ASSERT_EQ(beats.size(), 9u);
  for (std::size_t beat = 1; beat < beats.size(); ++beat)
    EXPECT_NEAR(beats[beat] - beats[beat - 1], beat == 4 || beat == 7 ? 1.2 : 0.2, 0.03);
  EXPECT_TRUE(foe.Debuff_Dizzy_on);

  const Object& show = member().object().at("Show");
  callSkill();
  runSeconds(20);
  statsOf(Game::Player_obj)->IsImmune_Hit = true;  // she will turn on him
  member().Debuff_Confusion(20, false, true);
  EXPECT_TRUE(runUntil([&] { return !show.isActive(); }, 1.5f));
  EXPECT_TRUE(runUntil([&] { return show.isActive(); }, 25));
  // Twenty seconds of the show were spent before the confusion, and 8 to 11 remain after it. It
  // goes on where it broke off and neither starts over nor runs out meanwhile.
  EXPECT_FALSE(runUntil([&] { return !show.isActive(); }, 8));
  EXPECT_TRUE(runUntil([&] { return !show.isActive(); }, 3));
}

}  // namespace
