// Rats, cattle and ducks, and Nina's feelings about them.
#include "dialogue/UI_NpcSay.h"
#include "enemies/Npc_all.h"
#include "enemies/arena.h"
#include "enemies/creatures/Creature.h"
#include "hero/on_foot.h"
#include "items/Game_Items.h"
#include "items/Items_Collection_GetBox.h"
#include "party/Game_Hunter.h"
#include "party/party.h"

namespace {

int ninasLiking() { return plain().getInt("Apc_Nina_feel"); }

// She is found by her displayed name among the units tagged Npc. The list is empty while she is
// away, and its size shows whether she came more than once.
std::vector<Vec2> angryNinas() {
  std::vector<Vec2> places;
  for (const Ref<Object>& unit : findTagged(Tag::Npc))
    if (statsOf(unit)->Name == "愤怒的尼娜") places.push_back(unit->place());
  return places;
}

// The points go through HpDown like a real hit, so the animal can react to them. slay sets the
// health to zero instead and needs a frame for the death to be dealt with.
void hurt(const Creature& animal, int points) { animal.stats().HpDown(points, 0, false, false, nullptr, 0); }

void slay(const Creature& animal) {
  UI_NpcSay::NpcSay_on = false;  // nobody is here to read what she shouts
  animal.stats().Hp = 0;
  runFrames(1);
}

struct Farm : testing::Test, Arena {
  Farm() {
    Npc_all::Npc_Nina_Fight = UnitSlot("Npc_Nina_Fight");
    // Fifty is well above the standing at which a duck pecks, so a test has to lower it on
    // purpose.
    Game_Hunter::Hunter_GaE = 50;
  }
};

TEST_F(Farm, ARatBitesOnlyOnceItIsHitAndThenTheWoundBleeds) {
  player().IsMechanics = false;  // or it would be crushed
  Creature& rat = add<Creature>("Npc_Mouse_1", {0, 1.2f});
  EXPECT_TRUE(watch(5).empty());
  EXPECT_TRUE(statsOf(rat).IsNeutral);
  hurt(rat, 1);
  // If no bite falls within the eight seconds, at throws and the test fails.
  EXPECT_EQ(watch(8).at(0).attack, 30);
  EXPECT_EQ(player().Debuff_Blood_value, 30);
  EXPECT_EQ(player().Buff_UserName.at(0), "老鼠Hit");
}

TEST_F(Farm, ACowFollowsGrassUntilItIsMilkedDryAndACalfNever) {
  // The cow follows whoever carries grass, so this one blade must be in the bag before she is
  // added.
  secure().setInt("Items_GreenGrass", 1);
  Creature& cow = add<Creature>("Npc_cow", {0, 8});
  runSeconds(15);
  EXPECT_LT(range(cow), 4.7f);

  // Zero stands for a cow that is milked dry. She must then stop following, grass or not.
  cow.object().get<Items_Collection_GetBox>().GetValueMax = 0;
  const Creature& calf = add<Creature>("Npc_CowMin", {20, 0});
  EXPECT_FALSE(calf.object().find<Items_Collection_GetBox>());
  runFrames(2);
  // The cow is made const here because both pointers in the list must have the same type.
  for (const Creature* stroller : {&std::as_const(cow), &calf}) EXPECT_LT(stroller->timer_run, 1);
}

TEST_F(Farm, ADuckPecksAtAnybodyOfPoorStandingAndKeepsItsEggs) {
  Game_Hunter::Hunter_GaE = 10;
  Creature& duck = add<Creature>("Npc_Duck", {0, 1.5f});
  const auto& nest = duck.object().get<Items_Collection_GetBox>();
  EXPECT_TRUE(watch(4).empty());
  EXPECT_TRUE(nest.CanGet);

  // Ten is still good enough and nine is not, so the limit lies between them.
  Game_Hunter::Hunter_GaE = 9;
  statsOf(duck).AtkUp(500, 60, "test");
  // Even with 500 added to its attack, the duck takes a single point.
  EXPECT_EQ(watch(8).at(0).attack, 1);
  EXPECT_FALSE(nest.CanGet);
  EXPECT_TRUE(statsOf(duck).IsNeutral);
}

TEST(FarmLife, TheHunterMilksACow) {
  startOnFoot();
  Object& cow = spawn("Npc_cow", Game::Player_Pos + Game::Player_obj->up() * 1.1f);
  // The use flag names no target, so the cow must be the chosen object before it is set.
  ASSERT_TRUE(runUntil([&] { return Game::IsUse_obj == cow; }));
  Game::IsUse_IsByUse = true;
  EXPECT_TRUE(runUntil([] { return Game_Items::GetNum("Items_CowMilk") > 0; }, 15));
}

TEST(FarmLife, CattleThatHaveJustAppearedStartNoFight) {
  startOnFoot();
  for (int frame = 0; frame < 40; ++frame) {
    spawn("Npc_cow", {3, 0});
    // The list is refreshed by hand so that a newborn cow is in it during her very first frame.
    // With a new cow in each of the 40 frames, that moment is tested again and again.
    Game::Npc_all = findTagged(Tag::Npc);
    runFrames(1);
    ASSERT_FALSE(Game::IsFire);
  }
}

TEST(FarmLife, ARatFrightensNinaOutOfTheTeam) {
  startWithTeam({"Nina"});
  Creature& rat = Arena::add<Creature>("Npc_Mouse_1", {0, 5});
  runSeconds(1);
  EXPECT_FALSE(UI_NpcSay::NpcSay_on);
  hurt(rat, 1);
  ASSERT_TRUE(runUntil([] { return UI_NpcSay::NpcSay_on; }));
  // Each tap closes at most one line of the talk. Six are the limit, and the check below fails if
  // she still speaks.
  for (int click = 0; click < 6 && UI_NpcSay::NpcSay_on; ++click) play("wait 1\ntap 640 620\nwait 0.2");
  runSeconds(1);
  EXPECT_FALSE(UI_NpcSay::NpcSay_on);
  EXPECT_FALSE(Game_Team::isHired("Nina"));
  EXPECT_EQ(ninasLiking(), 55);
}

TEST(FarmLife, NinaTurnsOnWhoeverHurtsHerAnimalsAndComesOnlyOnce) {
  startWithTeam({"Nina"});
  Creature& duck = Arena::add<Creature>("Npc_Duck", {0, 5});
  // She leaves the team as soon as the duck dies, so her place must be noted before that.
  const Vec2 herPlace = member().object().place();
  hurt(duck, 100'000);
  runFrames(2);
  EXPECT_TRUE(duck.Dead);
  EXPECT_FALSE(Game_Team::isHired("Nina"));
  EXPECT_EQ(ninasLiking(), 55);
  EXPECT_TRUE(shows("居然碰我的鸭子！"));
  // One hit must bring exactly one of her, even though two frames have passed.
  ASSERT_EQ(angryNinas().size(), 1u);
  EXPECT_LT(distance(angryNinas()[0], herPlace), 0.5f);
  EXPECT_EQ(secure().getInt("Hunter_GaE"), 49);
}

TEST_F(Farm, TheThirdDeadCowOrAnyDuckCallsNinaToHerFarm) {
  plain().setInt("Apc_Nina_Have", 1);
  plain().setInt("Apc_Nina_feel", 60);
  Game::TagScene_ID = "Scene_Fog_inRoom";
  std::vector<Ref<Creature>> herd;
  // Animals stand three units apart in the order of their index: 0 and 1 are ducks, 2 to 6 are
  // cows, and the newborn becomes 7.
  const auto breed = [&](const char* kind) { herd.push_back(add<Creature>(kind, {3 * float(herd.size()), 20})); };
  for (const char* kind : {"Npc_Duck", "Npc_Duck", "Npc_cow", "Npc_cow", "Npc_cow", "Npc_cow", "Npc_cow"}) breed(kind);

  // At 32 a dead duck calls nobody. From 33 on the deaths count, so the duck left at index 1 can
  // call her at the end.
  plain().setInt("Task_Main_ID", 32);
  slay(*herd[0]);
  plain().setInt("Task_Main_ID", 33);
  slay(*herd[2]);
  // Cow 2 is dead by now. Without the new start, cow 4 would already be the third, and the check
  // after it would fail.
  breed("Npc_cow");  // a newborn begins the count anew
  slay(*herd[3]);
  slay(*herd[4]);
  EXPECT_TRUE(angryNinas().empty());
  slay(*herd[5]);
  EXPECT_EQ(angryNinas(), (std::vector<Vec2>{{10.7f, -2.3f}}));
  // She is already here, and the death of another cow still goes through.
  slay(*herd[6]);
  EXPECT_EQ(ninasLiking(), 56);

  // The angry Nina came last and so stands at the end of the list, which the assertion below
  // confirms. With her gone, a single duck must be enough to call her back.
  destroy(findTagged(Tag::Npc).back());
  runFrames(1);
  ASSERT_TRUE(angryNinas().empty());
  slay(*herd[1]);
  EXPECT_EQ(angryNinas().size(), 1u);
}

}  // namespace
