#include <algorithm>

#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/shots/Bullet_Track.h"
#include "core/Game_ToScene.h"
#include "hero/Player_1.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "menus/town.h"
#include "party/Game_Pet.h"
#include "save/round_trip.h"
#include "units/Legs.h"
#include "vehicles/Player_RentTank.h"
#include "vehicles/harbour.h"
#include "vehicles/proving_ground.h"

namespace {

Player_RentTank& rental() { return Game::Player_RentTank_obj_Tag->get<Player_RentTank>(); }

void visitClerk(int type, int offer, Vec2 spot, const std::string& area = Game::TagScene_ID) {
  UI_All::ShopMan_Rent_Type = type;
  UI_All::ShopMan_RentID = {offer};
  UI_All::ShopMan_Rent_TagSceneID = area;
  UI_All::ShopMan_Rent_TownName = "试车场";
  UI_All::ShopMan_Rent_Pos_x = spot.x;
  UI_All::ShopMan_Rent_Pos_y = spot.y;
  UI_All::OpenOrClose_UI(UI_All::ShopManRent, true);
  runSeconds(0.5f);
}

void walkUpAndMount() {
  Player_1::own()->climbOutOf(rental().object());
  play("key D 0.4\nkey Tab\nwait 0.6");
  ASSERT_EQ(Game::Player_obj, rental().object());
}

// The hunter leaves his tank at the origin, hires this model, waits for the truck and gets in.
void hire(int model) {
  plain().setInt("KeyCode_Num", kKeyboard);
  startOnProvingGround();
  getOut();
  visitClerk(1, model, {8, -8});
  press("租用");
  expectTip("已使至试车场 X0.8 Y-0.8");
  runSeconds(5.5f);
  walkUpAndMount();
}

int missilesInFlight() {
  return int(std::ranges::count_if(rootObjects(), [](const Object* shot) { return shot->find<Bullet_Track>(); }));
}

struct Model {
  int id;
  std::vector<int> shots;  // by slot: what one press or one turn of the gun sends out
};

class EveryRental : public testing::TestWithParam<Model> {};

TEST_P(EveryRental, IsRentedDrivenFiredAndReturned) {
  hire(GetParam().id);
  Player_RentTank& own = rental();
  EXPECT_EQ(own.stats().Hp, own.Hp_max);
  EXPECT_GT(own.Hp_max, 1000);

  const Vec2 start = own.object().place();
  EXPECT_NEAR(start.y, -5.5f, 0.1f);
  play("key W 2");
  EXPECT_NEAR(own.object().place().y - start.y, 2 * own.Move_SpeedValue, 0.4f);

  const RoleAttributes& target = dummy(own.object().place() + Vec2{2, 5});
  for (int slot = 0; slot < std::ssize(GetParam().shots); ++slot) {
    SCOPED_TRACE(join("slot ", slot));
    const int before = damageTo(target), shells = own.Bullet_Weapon[slot];
    press(join("Slot", slot));
    if (own.guns[slot].held) {
      runSeconds(2);
      press(join("Slot", slot));
      EXPECT_NEAR(shells - own.Bullet_Weapon[slot], 2.2f / own.Fire_Weapon_cd[slot], 1.5f);
    } else {
      EXPECT_EQ(shells - own.Bullet_Weapon[slot], 1);
      EXPECT_EQ(missilesInFlight(), GetParam().shots[slot] > 1 ? GetParam().shots[slot] : 0);
    }
    EXPECT_FALSE(own.Fire_Weapon_on[slot]);
    runSeconds(3.5f);
    EXPECT_GT(damageTo(target), before);
    EXPECT_EQ(plain().getInt(join("RentTank_Bullet_Weapon_", slot)), own.Bullet_Weapon[slot]);
  }

  destroy(target.object());
  const Ref<Object> body = own.object(), area = Game::Scene_TagObj;
  const Vec2 place = body->place();
  spawn("{extends: gate}", place).parent(area.get());  // where it stands while a town's page is open
  visitClerk(1, GetParam().id, {});
  EXPECT_TRUE(shows("使用中"));
  press("归还");
  expectTip("已归还");
  EXPECT_FALSE(body);
  EXPECT_EQ(plain().getInt("User_RentTankID"), 0);
  EXPECT_EQ(plain().getInt("User_Num"), kHunter);
  EXPECT_LT(distance(Game::Player_Pos, place), 2);
  EXPECT_EQ(Game::Scene_TagObj, area);
}

TEST_P(EveryRental, CarriesTheDogWhichShootsFromItsSeat) {
  plain().setInt("User_Pet_Num", 1);
  secure().setText("Pet_Name", "波奇");
  hire(GetParam().id);
  const Ref<Object>&walking = Game_Pet::Pet_obj_Tag, &seated = Game_Pet::Pet_Sit_obj_Tag;
  ASSERT_TRUE(runUntil([&] { return seated && seated->isActive() && seated->place() != Game::Null_V3; }));
  EXPECT_FALSE(walking) << "there is one dog";
  play("key W 2");
  EXPECT_LT(distance(seated->place(), Game::Player_Pos), 1.1f);

  const RoleAttributes& target = dummy(Game::Player_Pos + Vec2{4, 2});
  EXPECT_TRUE(runUntil([&] { return damageTo(target) > 0; }, 3));
  destroy(target.object());

  play("wait 2\nkey Tab\nwait 2");
  ASSERT_TRUE(walking);
  EXPECT_LT(distance(walking->place(), Game::Player_Pos), 1);
  EXPECT_FALSE(seated->isActive());
}

INSTANTIATE_TEST_SUITE_P(Models, EveryRental,
                         testing::Values(Model{1, {1}}, Model{2, {1, 6}}, Model{3, {1, 1, 1}}, Model{4, {1, 1}},
                                         Model{5, {1, 6}}, Model{6, {1, 1, 1}}, Model{7, {1, 1, 6}}, Model{8, {1}},
                                         Model{9, {1}}),
                         [](const auto& row) { return join(row.param.id); });

// In both of the ways that are not the keys. The spot lies inside the turning circle of every ship.
void steerByTapAndStick() {
  Game::KeyCode_Num = 0;
  const Vec2 spot = Game::Player_Pos + Game::Player_obj->right() * 3;
  Game::Move_TagPos = spot;
  Game::Running_OnClick = true;
  EXPECT_TRUE(runUntil([] { return !Game::Running_OnClick; }, 30));
  runSeconds(2);
  EXPECT_LT(distance(Game::Player_Pos, spot), 0.3f);

  plain().setInt("KeyCode_Num", Game::KeyCode_Num = kJoystick);
  Game::Game_AllReTurn();
  play("wait 1\nstick 0 0.5\nwait 7");
  const Vec2 start = Game::Player_Pos;
  runSeconds(1);
  EXPECT_NEAR(angleBetween(0, Game::Player_obj->angle()), 0, 1);
  EXPECT_NEAR(Game::Player_Pos.y - start.y, Game::Player_obj->get<Vehicle>().Move_Speed / 2, 0.1f);
}

// A weapon hits a flier or a diver if its description says so, and only then.
void fireAt(const RoleAttributes& target) {
  auto& own = Game::Player_obj->get<FittedVehicle>();
  const bool flies = target.IsInSky;
  for (int slot = 0; slot < std::ssize(own.guns); ++slot) {
    const int before = damageTo(target);
    press(join("Slot", slot));
    runSeconds(1);
    runSeconds(1);
    own.Fire_Weapon_on[slot] = false;
    runSeconds(6);
    EXPECT_EQ(damageTo(target) > before, (flies ? own.CanToSky : own.CanToInWater)[slot] != 0)
        << own.Id_Weapon[slot] << (flies ? " at a flier" : " at a diver");
  }
}

RoleAttributes& flierAhead() {
  RoleAttributes& flier = dummy(Game::Player_Pos + Game::Player_obj->up() * 7, /*flies*/ true);
  flier.object().get<Body>().kind = Body::Kind::Kinematic;
  return flier;
}

TEST_P(EveryRental, FiresAtFliersAndIsSteeredByTapAndStick) {
  hire(GetParam().id);
  const RoleAttributes& target = flierAhead();
  fireAt(target);
  destroy(target.object());
  steerByTapAndStick();
}

class EveryHelm : public testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(Ships, EveryHelm, testing::Range(kOwnShip, 5));

TEST_P(EveryHelm, FiresAtFliersAndDiversAndIsSteeredByTapAndStick) {
  startInHarbour(GetParam());
  leaveTheTank();
  goAboard();
  play("travel Scene_TestSea OutDian_TestSea\nwait 2\nat 0 20\nwait 1");
  RoleAttributes& target = flierAhead();
  fireAt(target);
  target.IsInSky = false;
  target.IsHide = target.IsHideInWater = target.PosOnlyInWater = true;
  target.SetLayer(Layer::WaterUnit);
  runSeconds(1);
  fireAt(target);
  destroy(target.object());
  steerByTapAndStick();
}

TEST(Rental, TheMechaCarriesMoreAndItsFeetStayPlantedBetweenSteps) {
  hire(7);
  EXPECT_EQ(rental().stats().Sp, 6345);
  EXPECT_EQ(rental().Sp_max, 12845);

  const Legs& legs = rental().object().get<Legs>();
  const Ref<Object> foot = legs.Jiao_obj[0];
  int steps = 0;
  play("stick 0 1");
  for (int frame = 0; frame < 300; ++frame) {
    const Vec2 before = foot->place();
    runFrames(1);
    steps += foot->place() != before;
    ASSERT_LT(distance(foot->place(), legs.JiaoPos_obj[0]->place()), 1.5f);
  }
  EXPECT_NEAR(steps, 6, 2);

  Player_RentTank::clearRental();
  runFrames(3);
  EXPECT_FALSE(foot);
}

TEST(Rental, AMountJumpsAndLeavesItsRiderWhenItIsBeaten) {
  hire(8);
  play("stick 0 1\nwait 0.3\npress \"Device\"\nwait 0.1\nstick off");
  EXPECT_TRUE(rental().object().find<Buff_EarthquakeUp>());
  EXPECT_GT(rental().object().get<Body>().velocity.y, 2);
  runSeconds(2);
  for (int hit = 0; hit < 50; ++hit) rental().DamageOn(1, "");
  EXPECT_EQ(rental().Naijiu_Cpu + rental().Naijiu_Power, 200);

  secure().setInt("RentTank_RtScore", 100);
  rental().stats().Hp = 0;
  play("until text \"（装甲迅猛龙抛下你离开了）\" within 1\nwait 3");
  EXPECT_EQ(Game::User_Num, kHunter);
  EXPECT_FALSE(Game::Dead);
  EXPECT_EQ(plain().getInt("User_RentTankID"), 0);
  EXPECT_EQ(secure().getInt("RentTank_RtScore"), 0);
}

void wreck() {
  secure().setInt("RentTank_RtScore", 300'000);
  rental().stats().Hp = 0;
  play("until text \"爆炸倒计时：3\" within 1");
}

TEST(Rental, WhoGetsOutOfAWreckInTimeLivesAndHasASoundSave) {
  carrySave([] {
    hire(7);
    // Neither ice nor a flight keeps the hatch of a wreck shut.
    rental().stats().Debuff_Freeze(10);
    rental().object().add<Buff_EarthquakeUp>().Input({.peak = 1.3f, .rise = 0.5f});
    runSeconds(0.2f);
    wreck();
    play("until text \"爆炸倒计时：2\" within 9\nwait 0.3\nkey Tab");
    play("until text \"爆炸倒计时：1\" within 9\nuntil plain User_RentTankID == 0 within 9\nwait 1");
    EXPECT_FALSE(Game::Dead);
  });
  EXPECT_EQ(Game::User_Num, kHunter);
  EXPECT_FALSE(Game::Player_RentTank_obj_Tag);
  EXPECT_EQ(secure().getInt("RentTank_RtScore"), 65'000);
}

TEST(Rental, TheReformShopShowsTheirFiguresAndNamesNoPrice) {
  hire(1);
  for (const parts::Kind kind : parts::Kinds) secure().setInt(parts::material(kind), 99);
  secure().setInt("Gold", 1'000'000);
  arrive("Scene_Lado");
  press("战车改造店");
  play("until text \"商会的车可不给别人改造\" within 2\npress \"自动\"\nuntil no text \"自动\" within 15");
  const std::pair<const char*, int> tabs[] = {{"Weapon1", rental().Fire_Weapon_atkUse[0]},
                                              {"Cpu", int(rental().Rot_SpeedValue)},
                                              {"Chassis", rental().HpMax_Chassis}};
  for (const auto& [tab, figure] : tabs) {
    press(tab);
    EXPECT_EQ(labelNamed("Before"), join(figure)) << tab;
    EXPECT_GT(std::stoi(labelNamed("After")), figure) << tab;
    EXPECT_TRUE(shows("无法改造") && !buttonNamed("Reform").usable) << tab;
  }
}

TEST(Rental, AWreckThatIsLeftBehindEndsTheRental) {
  hire(1);
  wreck();
  play("key Tab\nuntil body Player_human within 1\ntravel Scene_TestHarbour OutDian_TestHarbour\nwait 5");
  EXPECT_FALSE(Game::Dead);
  EXPECT_EQ(plain().getInt("User_RentTankID"), 0);
}

TEST(Rental, InASafeZoneTheKeysWorkUnderATipAndAPadClosesIt) {
  carrySave([] { hire(1); });  // so that the tip's panel comes after the buttons
  Game::Safe_on = UI_fire::KeyCode_ReTurn_on = true;
  runSeconds(0.5f);
  UI_All::Tip("到站了");
  play("wait 0.5\nkey R\nwait 0.1");
  EXPECT_TRUE(Game::BackUp);
  play("key JoystickButton0\nwait 0.1");
  EXPECT_FALSE(UI_All::Panel_3Jqv_Tip_on);
}

TEST(Rental, TravelsInAnExportedSave) {
  carrySave([] {
    hire(2);
    press("Slot0");
    rental().Naijiu_Power = 40;
    rental().stats().Sp = 77;
    runFrames(2);
  });
  ASSERT_EQ(Game::Player_obj, rental().object());
  EXPECT_EQ(rental().ID, 2);
  EXPECT_EQ(rental().Bullet_Weapon[0], rental().BulletMax_Weapon[0] - 1);
  EXPECT_EQ(rental().Naijiu_Power, 40);
  EXPECT_NEAR(rental().stats().Sp, 77, 5);
}

TEST(Rental, TheCounterTakesOneModelBackAndDeliversAnother) {
  hire(3);
  rental().Bullet_Weapon[0] = 1;
  Game_ToScene::ToScene("Scene_Train", "OutDian_Scene_Train_To_Out", kByLand, kTown);
  arrive("Scene_Train", "OutDian_Scene_Train_To_Out");
  press("战车租贷");
  EXPECT_EQ(labelNamed("List/label_name"), "重甲2型");
  EXPECT_EQ(labelNamed("List/label_jiage"), "20%");
  ui::part(*widgetNamed("List").children()[1], "Buy").get<ui::Button>().click();
  runSeconds(0.3f);
  expectTip("重甲2型 已归还");

  play("until area Scene_Train within 5\nwait 2.5");
  EXPECT_EQ(Game::User_Num, kHunter);
  EXPECT_TRUE(rental().stats().Debuff_TankNoDown_on);
  runSeconds(5.5f);
  EXPECT_EQ(rental().ID, 1);
  EXPECT_EQ(rental().Bullet_Weapon[0], rental().BulletMax_Weapon[0]);
  EXPECT_EQ(Parking("RentTank").place(), rental().object().place());
  walkUpAndMount();
}

TEST(Rental, TheClerkRentsOneShipAtATimeAndOnlyToAFreeBerth) {
  startInHarbour();
  leaveTheTank();
  visitClerk(2, 1, kFirstBerth.place);
  press("租用");
  expectTip("暂时无法租贷");
  EXPECT_EQ(plain().getInt("User_RentShipID"), 0);

  const Vec2 berth{-9, 6};
  for (const auto& [model, name] : {std::pair{1, "巡航艇1型"}, {3, "运输船1型"}}) {
    visitClerk(2, model, berth);
    press("租用");
    expectTip("已出航至试车场");
    EXPECT_EQ(ship().Name, name);
    EXPECT_TRUE(ship().Have);
    EXPECT_EQ(ship().stats().Hp, ship().Hp_max);
    EXPECT_EQ(ship().object().place(), berth);
    EXPECT_EQ(Berth::of(Game::kRentedShipID).place, berth);
    EXPECT_EQ(secure().getInt("Items_ShipKey2"), 1);
  }

  visitClerk(2, 1, berth);
  press("归还");
  expectTip("[运输船1型] 已归还");
  EXPECT_FALSE(Game::Player_Ship_all_Tag[Game::kRentedShipID]);
  EXPECT_EQ(secure().getInt("Items_ShipKey2") + secure().getInt("Ship2_Have"), 0);
  secure().setText("Name", "阿铁");
  secure().add("Game_timer", 1);
  EXPECT_EQ(Value::fromStores().flaw(), "");
}

TEST(Rental, AShipIsNotReturnedFromItsHelm) {
  startInHarbour(3);
  goAboard();
  visitClerk(2, 1, kFirstBerth.place);
  press("归还");
  expectTip("请先下船");
  EXPECT_EQ(Game::Player_obj, ship().object());
}

TEST(Rental, DrivesAboardAShipAndOffAgain) {
  startInHarbour();
  leaveTheTank();
  plain().setInt("KeyCode_Num", Game::KeyCode_Num = kKeyboard);
  visitClerk(1, 7, {5, -3});
  press("租用");
  expectTip("先驱1型");
  runSeconds(5.5f);
  walkUpAndMount();
  goAboard();
  EXPECT_EQ(rental().object().place(), Game::Null_V3);
  goAshore();
  runSeconds(2);
  EXPECT_EQ(Game::Player_obj, rental().object());
  EXPECT_LT(distance(rental().object().get<Legs>().Jiao_obj[0]->place(), Game::Player_Pos), 3);
}

}  // namespace
