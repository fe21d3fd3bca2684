// What the two riders and the man with the dogs do that the others do not.
#include "combat/aim/Find_TagObj.h"
#include "combat/hit/Hit_Obj.h"
#include "party/companions/Companion.h"
#include "party/party.h"

namespace {

// The dogs carry the Apc tag as companions do, so their names tell them apart. The result holds
// Refs, which turn empty once a dog is destroyed, and a later test relies on that.
std::vector<Ref<Object>> dogs() {
  std::vector<Ref<Object>> found = findTagged(Tag::Apc);
  std::erase_if(found, [](const Ref<Object>& unit) { return !unit->name.starts_with("palu_"); });
  return found;
}

TEST(Kalan, WhirlsInPlaceOfCuttingAndMakesHerFoeBleed) {
  startWithTeam({"Kalan"}, true);
  RoleAttributes& foe = addTarget({5, 3}, kTough);
  // The size keeps her from blinking round this foe, so no blow of 800 may appear further down.
  foe.BodySize = 3;
  foe.IsMechanics = foe.Immune_Debuff_Blood = false;
  const Object& whirl = member().object().at("Whirl");
  ASSERT_TRUE(runUntil([&] { return whirl.isActive(); }, 12));
  EXPECT_TRUE(foe.Debuff_Blood_on);

  runSeconds(0.5f);
  const int before = foe.Hp;
  // A blow object is counted once per call, however often it hits, and one that is already there
  // counts too. The repeated cuts therefore show only in the lost health, which is more than ten
  // times 300.
  EXPECT_EQ(watchBlows(4)[300].size(), 1u);  // the whirl itself
  EXPECT_GT(before - foe.Hp, 3000);
  EXPECT_TRUE(runUntil([&] { return !whirl.isActive(); }, 1));
  EXPECT_FALSE(watchBlows(30).contains(800));  // too big to blink round

  ASSERT_TRUE(runUntil([&] { return whirl.isActive(); }, 12));
  // Without a foe the whirl has to break off within 0.2 seconds and not run its full time.
  destroy(foe.object());
  EXPECT_TRUE(runUntil([&] { return !whirl.isActive(); }, 0.2f));
}

TEST(Kalan, BlinksRoundASmallFoe) {
  startWithTeam({"Kalan"}, true);
  addTarget({5, 3}, kTough);
  const std::vector<float> heavy = watchBlows(25)[800];
  ASSERT_GE(heavy.size(), 3u);
  // The times count from the start of watching, so the first blink comes ten seconds into it or
  // later.
  EXPECT_GE(heavy.front(), 10);
}

TEST(Kalan, RamsThreeTimesWhenCalled) {
  startWithTeam({"Kalan"});
  EXPECT_FALSE(member().Skill_Ready);  // with nobody in sight
  addTarget({5, 3}, kTough);
  // callSkill waits for a fight and a ready skill, so the target has to be there first.
  callSkill();
  EXPECT_EQ(watchBlows(22)[1000].size(), 3u);
}

TEST(Kalan, EveryWideSlashCutsTheSameFoeAgain) {
  startWithTeam({"Kalan"});
  RoleAttributes& foe = addTarget({5, 3}, kTough);
  const Object& slash = member().object().at("Slash");
  // The second round matters most: a slash that still remembered whom it had cut would spare him.
  for (int round = 0; round < 2; ++round) {
    int before = 0;
    for (int frame = 0; frame < 15 * 60 && !slash.isActive(); ++frame) {
      // Read before the frame runs, so the last value is the health just before the slash appeared
      // and its first cut is included.
      before = foe.Hp;
      runFrames(1);
    }
    ASSERT_TRUE(runUntil([&] { return !slash.isActive(); }, 4));
    EXPECT_GT(before - foe.Hp, 1700) << round;
  }
}

TEST(Motorbike, SwervesOutOfAnAimLineAndIsUntouchableMeanwhile) {
  startWithTeam({"Nina"});
  addTarget({8, 5}, kTough);
  runSeconds(2);
  ASSERT_FALSE(member().IsImmune_Hit);
  spawn("aim_line", member().object().place() - Vec2{0, 3}).activate(true);
  EXPECT_TRUE(runUntil([] { return member().IsImmune_Hit; }, 0.2f));
  EXPECT_TRUE(runUntil([] { return !member().IsImmune_Hit; }, 0.3f));

  // Immunity given to the team has to last a full second, longer than the 0.3 of a swerve, so the
  // end of a swerve must not take it away.
  Game_Team::SetTeam_IsImmune_Hit(true);
  runSeconds(1);
  EXPECT_TRUE(member().IsImmune_Hit);

  member().On = false;
  runFrames(2);
  EXPECT_FALSE(member().object().at("Rider").isActive());
}

TEST(Nina, OnePunchInTenStuns) {
  startWithTeam({"Nina"}, true);
  addTarget({5, 3}, kTough).IsMechanics = false;
  // Not const, because operator[] on a map adds an empty list for an attack that never came.
  // Chance decides the share, so the ranges are wide: 120 to 200 plain punches and 4 to 36
  // stunning ones.
  auto punches = watchBlows(44);
  EXPECT_NEAR(double(punches[100].size()), 160, 40);
  EXPECT_NEAR(double(punches[400].size()), 20, 16);
}

TEST(Nina, TauntsWhoIsNearAndFiresFourTimesAsOften) {
  startWithTeam({"Nina"});
  const Vec2 bike = member().object().place();
  // Targets come without a Find_TagObj, and the taunt is written into one, so both get theirs
  // here. The near foe is about 5.8 away, the far one 25.
  auto& near = addTarget(bike + Vec2{5, 3}, kTough).object().add<Find_TagObj>();
  auto& far = addTarget(bike + Vec2{-25, 0}, kTough).object().add<Find_TagObj>();
  runSeconds(1.5f);
  callSkill();
  runFrames(1);
  EXPECT_EQ(near.Taunt_Tag_obj, member().object());
  EXPECT_TRUE(near.object().get<RoleAttributes>().BeHit_On);
  EXPECT_FALSE(far.Taunt_Tag_obj);
  EXPECT_TRUE(shows("被嘲讽"));

  // Eighteen shots are three full volleys.
  EXPECT_GE(watchBlows(15)[300].size(), 18u);  // six to a volley
  runSeconds(0.5f);
  EXPECT_LE(std::abs(companion().Speed), 2.5f);
}

TEST(Palu, HisBurstQuickensAndHisGrenadesLandOnTheFoe) {
  startWithTeam({"Palu"}, true);
  RoleAttributes& foe = addTarget({7, 4}, kTough);
  foe.IsMechanics = false;
  // The dogs' bites have an attack of 100 too and would be counted among his shots.
  for (const Ref<Object>& dog : dogs()) dog->activate(false);
  const std::vector<float> shots = watchBlows(12)[100];  // the fight may take a second to begin
  ASSERT_GT(shots.size(), 40u);
  // The gap shrinks from about twelve frames to about two. The very first gap is left out.
  EXPECT_NEAR(shots[2] - shots[1], 0.2, 0.03);
  EXPECT_LT(shots.back() - shots[shots.size() - 2], 0.05);
  EXPECT_TRUE(runUntil([&] { return foe.Debuff_Dizzy_on; }, 7));
}

TEST(Palu, HisReloadIsFiveSalvosASecondApart) {
  startWithTeam({"Palu"});
  addTarget({9, 5}, kTough);
  callSkill();
  const std::vector<float> missiles = watchBlows(15)[500];
  // Five salvos of six make 30, and five salvos have four gaps of a second between them, hence the
  // 4 below.
  ASSERT_EQ(missiles.size(), 30u);
  EXPECT_NEAR(missiles.back() - missiles.front(), 4, 0.2);
}

TEST(PalusDogs, BiteThenShootAndCannotBeHurt) {
  startWithTeam({"Palu"}, true);
  ASSERT_EQ(dogs().size(), 2u);
  RoleAttributes& dog = *statsOf(dogs().front());
  EXPECT_TRUE(dog.IsImmune_Hit && dog.IsNeutral);
  const Vec2 post = member().object().place();
  addTarget(post + Vec2{6, 0}, kTough);
  companion().Speed_temp = 0;  // when he is close, they only circle
  EXPECT_TRUE(runUntil([] { return shows("汪！"); }, 3));
  // Does what the use key would do to the dog. The second that follows is there to let the notice
  // appear, and its blows are not looked at.
  dog.IsUseTip_Back = true;
  auto blows = watchBlows(1);
  EXPECT_TRUE(shows("战斗中，不要分心"));
  blows = watchBlows(3);
  EXPECT_FALSE(blows[100].empty());  // before Palu's first burst
  EXPECT_FALSE(blows.contains(80));
  EXPECT_GT(watchBlows(14)[80].size(), 20u);
}

TEST(PalusDogs, LikeKalansBikeDoNotShoveTheHunter) {
  startWithTeam({"Palu", "Kalan"});
  // The dogs are about only while he is on foot, so he has to leave his vehicle first.
  Game_Team::TankOffApcInFire("Palu", {-3, 0});
  play("key Tab\nwait 2");
  ASSERT_FALSE(statsOf(Game::Player_obj)->IsMechanics);
  const Vec2 stand = Game::Player_Pos;
  // So close a foe draws the dogs and the bike around the standing player for half a minute.
  addTarget(stand + Vec2{1.2f, 1.2f}, kTough);
  runSeconds(30);
  EXPECT_LT(distance(Game::Player_Pos, stand), 0.3f);
}

TEST(PalusDogs, AreWhereHeWalksAndNowhereElse) {
  startWithTeam({"Palu"}, true);
  const std::vector<Ref<Object>> first = dogs();
  // Far from its master, a dog is set down beside him again within three frames. It is the same
  // object, as the comparison with the first list shows.
  first.front()->place({0, -18});
  runFrames(3);
  EXPECT_LT(distance(first.front()->place(), member().object().place()), 1);
  EXPECT_TRUE(shows("跟上"));
  EXPECT_EQ(dogs(), first);

  play("travel Scene_TestCellar OutDian_Test\nwait 2");
  EXPECT_FALSE(first.front() || first.back());
  EXPECT_EQ(dogs().size(), 2u);

  // The call switches between vehicle and foot: this one puts him in and the dogs go, the next one
  // takes him out and they return.
  Game_Team::TankOffApcInFire("Palu", Game::Player_Pos + Vec2{3, 0});
  runFrames(2);
  EXPECT_TRUE(dogs().empty());
  Game_Team::TankOffApcInFire("Palu", Game::Player_Pos + Vec2{3, 0});
  runFrames(3);
  EXPECT_EQ(dogs().size(), 2u);

  Game_Team::RelieveApc("Palu", false);
  runFrames(2);
  EXPECT_TRUE(dogs().empty());
}

}  // namespace
