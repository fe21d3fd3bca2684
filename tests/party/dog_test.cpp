#include "combat/hit/Hit_Obj.h"
#include "engine/input.h"
#include "hero/on_foot.h"
#include "items/Game_Items.h"
#include "menus/popups/UI_3Jqv_ReName.h"
#include "party/Game_Pet.h"
#include "party/dogs/Apc_Dog.h"
#include "party/party.h"
#include "save/round_trip.h"
#include "vehicles/harbour.h"

namespace {

using Pet = Game_Pet;

Object& dog() { return *Pet::Pet_obj_Tag; }
float lag() { return distance(dog().place(), Game::Player_Pos); }

void ownDog() {
  plain().setInt("User_Pet_Num", 1);
  plain().setInt("Pet_Value_LikePower", 100);
  secure().setText("Pet_Name", "波奇");
}

// The dog stands at the hunter's heel.
void walkTheDog() {
  ownDog();
  startOnFoot();
  Game::OtherPosReTurn({});
  runSeconds(2);
}

// As the nurse does it.
void receiveDog() {
  Pet::User_Pet_Num = 1;
  Pet::ReTurn = Pet::ReTurn_on = true;
  play("wait 0.5\ntype \"波奇\"\nwait 0.1\npress \"确定\"\nuntil text \"以后就叫你波奇吧\" within 3");
}

// How many of the dog's blows of this strength appear in so many seconds.
int countBlows(int attack, float seconds) {
  std::set<Ref<Object>> seen;
  for (int frame = 0; frame < int(seconds * 60); ++frame) {
    runFrames(1);
    for (Object* blow : peekTagged(Tag::ApcHit))
      if (blow->get<Hit_Obj>().Atk_Value == attack) seen.insert(blow);
  }
  return int(seen.size());
}

TEST(Dog, ANewOneIsNamedAndBeginsWithItsDefaultsBesideTheHunter) {
  startOnFoot();
  play("at 8 8\nwait 0.1");
  receiveDog();
  EXPECT_FALSE(UI_3Jqv_ReName::on);
  EXPECT_LT(lag(), 1);
  play("expect plain User_Pet_Num == 1\nexpect plain Pet_State == 3\nexpect plain Pet_Value_LikePower == 50");
  play("expect plain Pet_Value_ActionPower >= 100");
  EXPECT_EQ(std::tuple(Pet::Pet_Atk, Pet::Pet_ArmsAtk, Pet::Pet_Value_ActionPowerMax), std::tuple(73, 24, 128));
}

TEST(Dog, ItRisesALevelAtATimeAndPaysForEach) {
  walkTheDog();
  Pet::Save_Exp(5000);
  Pet::Save_Exp(1);
  runFrames(3);
  EXPECT_EQ(std::pair(Pet::Pet_Lv, Pet::Pet_Exp), std::pair(2, 3501));

  Pet::Pet_State = 9;
  Pet::Save_Exp(100'000'000);
  runFrames(20);
  EXPECT_EQ(plain().getInt("Pet_Lv"), 10);
  EXPECT_EQ(std::tuple(Pet::Pet_Atk, Pet::Pet_ArmsAtk, Pet::Pet_Value_ActionPowerMax), std::tuple(380, 120, 340));
}

TEST(Dog, ItFightsAsItIsOrdered) {
  walkTheDog();
  for (const auto& [order, shoots, bites] :
       {std::tuple{Pet::kFollow, false, false}, {Pet::kAttack, true, true}, {Pet::kDefend, true, false}}) {
    Pet::User_Pet_State_Num = order;
    dog().pose({1, 0}, 0);
    RoleAttributes& target = addTarget({0, 4}, 1'000'000);
    EXPECT_EQ(countBlows(Pet::Pet_Atk, 6) > 0, bites) << order;
    const int shots = countBlows(Pet::Pet_ArmsAtk, 6);
    EXPECT_EQ(shots > 6, shoots) << order;
    EXPECT_LE(shots, 21) << "two guns, each every 0.62 s";
    EXPECT_EQ(target.Hp < target.Hp_max, shoots) << order;
    destroy(target.object());
    runSeconds(2);
  }
}

TEST(Dog, FightingTiresItUntilItComesToHeel) {
  walkTheDog();
  addTarget({0, 4}, 1'000'000);
  runSeconds(1);
  Pet::Pet_Value_ActionPower = 2;
  Pet::User_Pet_State_Num = Pet::kAttack;
  play("until text \"汪！呜呜……\" within 7");
  EXPECT_EQ(Pet::User_Pet_State_Num, Pet::kFollow);
}

TEST(Dog, OrdersAreLockedForASecondAndRefusedWithoutAffection) {
  walkTheDog();
  play("key P\nwait 0.3\nkey P\nwait 1\nexpect text \"进攻\"");
  Pet::Pet_Value_LikePower = 0;
  play("key P\nuntil text \"呜呜\" within 0.5");
  EXPECT_EQ(Pet::User_Pet_State_Num, Pet::kAttack);
}

TEST(Dog, TheLinkedViewSteersItByKeysTapAndStick) {
  walkTheDog();
  dog().place({0, 0.7f});
  play("key U\nwait 0.1\nkey W 2");
  EXPECT_NEAR(dog().place().y, 3.9f, 0.4f);

  play("wait 1\ntap 784 360\nwait 2");
  EXPECT_NEAR(dog().place().x, Game::Move_TagPos.x, 0.15f);
  EXPECT_GT(dog().place().x, 1);
  EXPECT_FALSE(Game::Running_OnClick);

  play("stick 270 1\nwait 3\nstick off");
  EXPECT_LT(dog().place().x, -1);
  EXPECT_LT(length(Game::Player_Pos), 0.3f) << "the hunter waits";
}

TEST(Dog, TheLinkedViewSteersItByTheStickOnTheScreen) {
  walkTheDog();
  dog().place({0, 0.7f});
  play("key U\nwait 0.1");
  Game::KeyCode_Num = kJoystick;
  Game::Game_AllReTurn();
  UI_fire::KeyCode_ReTurn_on = true;
  runSeconds(1);
  const Vec2 stick{180, 536}, start = dog().place(), hunterAt = Game::Player_Pos;
  input::feed::pointer(0, stick, true);
  runFrames(2);
  input::feed::pointer(0, stick + Vec2{150, 0}, true);
  runSeconds(2);
  input::feed::pointer(0, stick, false);
  runSeconds(1);
  EXPECT_LT(distance(dog().place(), start + Vec2{2 * Pet::Pet_Speed, 0}), 0.3f);
  EXPECT_EQ(dog().get<Animator>().state(), "Wait");
  EXPECT_LT(distance(Game::Player_Pos, hunterAt), 0.01f) << "the hunter waits";
}

TEST(Dog, ItNeitherShovesTheHunterNorStandsInHisWay) {
  walkTheDog();
  hunter().object().pose({}, 0);
  dog().pose({0, -1}, 0);
  play("key U\nwait 0.1\nkey W 2\nkey U\nwait 1");
  EXPECT_LT(length(Game::Player_Pos), 0.03f) << "it was steered straight at him";

  const auto walkPast = [](Vec2 dogAt) {
    hunter().object().pose({}, 0);
    dog().place(dogAt);
    play("key W 2\nwait 0.5");
    return Game::Player_Pos;
  };
  const Vec2 unhindered = walkPast({0, -3});
  EXPECT_LT(distance(walkPast({0, 0.7f}), unhindered), 0.05f);
}

TEST(Dog, TheLinkBreaksWithDistanceOrAStunAndMustBeEarnedAgain) {
  walkTheDog();
  play("key U\nwait 0.1");
  dog().place({0, 35});
  play("until text \"接近视野临界点！\" within 4");
  dog().place({0, 41});
  const Vec2 hunterAt = Game::Player_Pos;
  play("stick 0 1\nuntil text \"解除链接视野！\" within 2\nwait 2");
  EXPECT_LT(distance(Game::Player_Pos, hunterAt), 0.05f) << "he follows the stick that steered it";
  play("stick 90 1\nwait 0.5\nstick off");
  EXPECT_GT(distance(Game::Player_Pos, hunterAt), 0.5f) << "whoever turns it means him";
  play("key U\nuntil text \"需重新链接\" within 1\nkey Return");

  dog().place({0, 55});
  play("until text \"跟上\" within 2\nwait 2\nkey U\nwait 0.1");
  ASSERT_TRUE(Game::Pet_UseSee_on);
  dog().get<RoleAttributes>().Debuff_Dizzy(2, false, true);
  runSeconds(1.2f);
  EXPECT_FALSE(Game::Pet_UseSee_on);
  runSeconds(3);
  EXPECT_FALSE(Game::Player_State_Inaction);
}

TEST(Dog, ItRunsAfterTheTankJumpsInAndGetsOutWithTheHunter) {
  ownDog();
  startInYard();
  EXPECT_FALSE(Pet::Pet_obj_Tag);
  Game::Game_AllReTurn();
  play("wait 0.5\nkey Tab\nuntil units 波奇 == 1 within 1\nwait 1");
  EXPECT_LT(lag(), 1);
  dog().place(Game::Player_Pos + Vec2{4, 0});
  play("key Tab\nwait 0.3");
  EXPECT_TRUE(Pet::Pet_obj_Tag);
  play("until text \"汪汪！\" within 5\nwait 0.1");
  EXPECT_FALSE(Pet::Pet_obj_Tag || Pet::Pet_Sit_obj_Tag) << "the own tank has no seat";
}

TEST(Dog, OnAShipItSitsOnDeckShootsAndBarksAtHits) {
  ownDog();
  startInHarbour();
  goAboard();
  Game::OtherPosReTurn(Game::Player_Pos);
  runSeconds(1);
  ASSERT_TRUE(Pet::Pet_Sit_obj_Tag && !Pet::Pet_obj_Tag);
  EXPECT_LT(distance(Pet::Pet_Sit_obj_Tag->place(), Game::Player_Pos), 3);

  Object& target = addTarget(Game::Player_Pos + Vec2{0, 6}, 100'000'000).object();
  runSeconds(2);
  EXPECT_NEAR(countBlows(Pet::Pet_ArmsAtk, 6.2f), 20, 2);
  spawn("hit_area", Game::Player_Pos)
      .get<Hit_Obj>()
      .Input(nullptr, Side::Npc, nullptr, false, 500, 0, false, false, false, 0);
  play("until text \"汪！\" within 1");

  destroy(target);
  runSeconds(2);
  goAshore();
  runSeconds(2);
  leaveTheTank();
  EXPECT_LT(lag(), 1);
  EXPECT_FALSE(Pet::Pet_Sit_obj_Tag->isActive());
}

TEST(Dog, ItTravelsWithAnExportedSave) {
  carrySave([] {
    startOnFoot();
    receiveDog();
    Pet::Save_Exp(1600);
    Game_Items::Get_Items("Items_TigerFood", 1, false);
    Game_Items::UseItems("Items_TigerFood");
    runFrames(3);
  });
  EXPECT_EQ(Pet::Pet_Name, "波奇");
  EXPECT_EQ(std::tuple(Pet::Pet_Lv, Pet::Pet_Exp, Pet::Pet_Value_LikePower), std::tuple(2, 100, 55));
  runSeconds(2);
  EXPECT_LT(lag(), 1.5f);
}

TEST(TownDogs, AStrayRunsUpAndBarksButShovesNobody) {
  startOnFoot();
  const Object& stray = spawn("stray_dog", {2, 0});
  play("until text \"汪！\" within 10\nwait 3");
  EXPECT_LT(distance(stray.place(), Game::Player_Pos), 0.7f);
  EXPECT_LT(length(Game::Player_Pos), 0.3f);
}

TEST(TownDogs, FromTheTankASignIsReadPastAStrayWhichWearsNoHintMeanwhile) {
  startInYard();
  const Object& sign = spawn("fig_signpost", Game::Player_Pos + Vec2{0, 1.4f});
  const RoleAttributes& stray = spawn("stray_dog", Game::Player_Pos + Vec2{1.3f, 0}).get<RoleAttributes>();
  ASSERT_TRUE(runUntil([&] { return stray.IsStay_on; }));
  play("key E\nwait 0.3");
  EXPECT_EQ(Game::IsUse_obj, sign);
  EXPECT_FALSE(stray.Tip_Use_obj && stray.Tip_Use_obj->isActive());
}

TEST(TownDogs, TheyComeToACallAndToATap) {
  startOnFoot();
  const Object& dog = spawn("town_dog", {9, 0});
  Apc_Dog::ApcCallCome_v3 = {9, 3};
  runSeconds(3);
  EXPECT_LT(distance(dog.place(), {9, 3}), 0.7f);
  EXPECT_EQ(Apc_Dog::ApcCallCome_v3, Game::Null_V3);

  dog.get<RoleAttributes>().pressed();
  runSeconds(12);
  EXPECT_LT(distance(dog.place(), Game::Player_Pos), 0.7f);
}

TEST(Scope, TwoQuickSwitchesThenAWaitAndNoneOnFoot) {
  startInYard();
  for (const bool aiming : {true, false, false}) {
    play("key T\nwait 0.2");
    EXPECT_EQ(Game::Player_Sniper, aiming);
  }
  play("wait 2\nkey Tab\nuntil body Player_human within 1\nwait 1\nkey T\nwait 0.2");
  EXPECT_FALSE(Game::Player_Sniper);
}

}  // namespace
