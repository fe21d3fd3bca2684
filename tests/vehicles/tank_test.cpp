#include <algorithm>

#include "combat/hit/Hit_Obj.h"
#include "core/yard.h"
#include "engine/draw/draw.h"
#include "engine/input.h"
#include "engine/sound.h"
#include "items/Player_Chassis.h"
#include "party/Game_Pet.h"
#include "vehicles/Berth.h"
#include "vehicles/Player_SetPetSit.h"
#include "vehicles/Player_Tow.h"
#include "vehicles/proving_ground.h"

namespace {

class Tank : public testing::Test {
  void SetUp() override { startOnProvingGround(); }
};

void rebuild() {
  Player::ReTurn = true;
  runFrames(2);
}

TEST_F(Tank, HealthGrowsWithReformAndDriving) {
  secure().setInt("TankWeaponList_Chassis0_Lv", 2);
  secure().setInt("TankWeaponList_Chassis0_UseExp_Lv", 3);
  rebuild();
  EXPECT_EQ(tank().Hp_max, 1500 + 2 * 300 + 3 * (300 + 150 * 3));
  EXPECT_EQ(tank().stats().Hp, 1950);
}

TEST_F(Tank, WeaponsThatDoNotFitTheirMountComeOff) {
  secure().setText("TankWeaponList_Chassis0_CanSetWeaponPos", "142");
  tank().GetWeaponSet();
  runFrames(2);
  EXPECT_EQ(tank().Id_Weapon, (PerSlot<std::string>{"Zhupao1", "", ""}));
  EXPECT_EQ(tank().Chassis_WeaponType, "主:-:副");
  EXPECT_EQ(tank().Def_ChassisUpRate, 0.5f);
  EXPECT_EQ(tank().Paotai_rot->child("Fupao1"), nullptr);
  EXPECT_FALSE(secure().has("_Bullet"));
}

TEST_F(Tank, ADamagedSaveDoesNotBreakIt) {
  secure().setText("TankWeaponList_Chassis0_CanSetWeaponPos", "9");
  secure().setInt("TankWeaponList_Zhupao0_Lv", 2'000'000'000);
  secure().setText("TankWeaponList_Fupao0_Id", "Player_tank");
  plain().setInt("Player_WeaponList_0_SetPos", 77);
  plain().setInt("Sp", 2'000'000'000);
  tank().GetWeaponSet();
  rebuild();
  EXPECT_EQ(tank().Chassis_CanSetWeaponPos, "123");
  EXPECT_EQ(tank().Lv_Weapon[0], 100);
  EXPECT_FLOAT_EQ(tank().SpOverload, 0.1f);
}

TEST_F(Tank, WearAndShellsStayWithTheirOwnPart) {
  tank().Bullet_Weapon[0] = 7;
  tank().Naijiu_Power = 40;
  stock("TankWeaponList_Power5", "Power1");
  plain().setText("Use_Power_0", "TankWeaponList_Power5");
  mount("Zhupao2");
  EXPECT_EQ(secure().getInt("TankWeaponList_Zhupao0_Bullet"), 7);
  EXPECT_EQ(secure().getInt("TankWeaponList_Power0_Naijiu"), 40);
  EXPECT_EQ(tank().Bullet_Weapon[0], 62);
  EXPECT_EQ(tank().Naijiu_Power, 100);

  plain().setText("Use_Power_0", "TankWeaponList_Power0");  // and without a word to the tank
  rebuild();
  EXPECT_EQ(tank().Naijiu_Power, 40);
  EXPECT_EQ(secure().getInt("TankWeaponList_Power5_Naijiu", 100), 100);
}

TEST_F(Tank, ABrokenPartIsAnnouncedAndSlowsItDown) {
  const float speed = tank().Move_Speed, turret = tank().Rot_Speed;
  tank().DamageOn(1, "Cpu");
  EXPECT_FALSE(shows("受损"));
  tank().DamageOn(200, "Cpu");
  tank().DamageOn(200, "Power");
  runFrames(2);
  EXPECT_TRUE(shows(tank().Name_Power + "已损坏"));
  EXPECT_EQ(tank().Naijiu_Power, 0);
  EXPECT_FLOAT_EQ(tank().Move_Speed, speed / 2);
  EXPECT_FLOAT_EQ(tank().Rot_Speed, turret / 2);
}

TEST_F(Tank, KeysChooseOneOfEightHeadings) {
  for (const auto& [first, second, angle] :
       {std::tuple{"W", "A", 45}, {"D", "S", 215}, {"W", "S", 180}, {"D", "D", 270}}) {
    for (const bool down : {true, false}) {
      input::feed::key(Key(first), down);
      input::feed::key(Key(second), down);
      runSeconds(down ? 1.5f : 0.1f);
    }
    EXPECT_NEAR(tank().object().angle(), angle, 0.01);
  }
}

TEST_F(Tank, ItReachesATappedSpotBesideIt) {
  Game::KeyCode_Num = 0;
  Game::Move_TagPos = {0.6f, 0};  // inside its turning circle
  Game::Running_OnClick = true;
  ASSERT_TRUE(runUntil([] { return !Game::Running_OnClick; }, 6));
  EXPECT_LT(distance(tank().object().place(), {0.6f, 0}), 0.1);
}

TEST_F(Tank, AChangeOfGearBrakesFirstAndReversesAtHalfSpeed) {
  play("stick 0 1\nwait 2\nkey R\nwait 0.1");
  const float shiftedAt = tank().object().place().y;
  EXPECT_TRUE(shows("换挡"));
  runSeconds(0.3f);
  EXPECT_GT(tank().object().place().y, shiftedAt);
  runSeconds(6);
  const float before = tank().object().place().y;
  runSeconds(1);
  EXPECT_NEAR(tank().object().place().y - before, -0.6, 0.02);
}

TEST_F(Tank, ItsEngineIsHeardInReverseToo) {
  const Sound& engine = tank().object().get<Sound>();
  for (const int mode : {2, 1}) {
    Game::KeyCode_Num = mode;
    Game::Game_AllReTurn();
    Game::BackUp = true;
    play("wait 1\nstick 0 1\nwait 1");
    EXPECT_FALSE(engine.mute) << mode;
    play("stick off\nwait 0.1");
    EXPECT_TRUE(engine.mute) << mode;
  }
}

TEST_F(Tank, AGangwayOffersItsShip) {
  secure().setInt("Ship1_Have", 1);
  Berth{Game::TagScene_ID = "Scene_TestYard", "", {0, 7.6f}}.moor(1);
  spawn("{extends: zone_water, collider: {box: [20, 6]}}", {0, 7.6f});
  Object& ship = spawn("Player_Ship_1");
  play("stick 0 1");
  EXPECT_TRUE(runUntil([&] { return Game::IsRideUse_obj == ship; }, 3));
}

TEST_F(Tank, ItCannotDriveThroughAWall) {
  spawn("{tag: Scene, layer: 6, collider: {box: [20, 0.4]}}", {0, 2});
  play("stick 0 1\nwait 6");
  EXPECT_LT(tank().object().place().y, 1.2);
  play("stick 180 1\nwait 4");
  EXPECT_LT(tank().object().place().y, -1);
}

TEST_F(Tank, TheTurretTakesItsTimeAndHardlyTurnsInRecoil) {
  RoleAttributes& target = dummy({0, 6});
  target.object().place({0.01f, -6});
  runSeconds(0.25f);
  const float turned = 360 - tank().Paotai_rot->angle();
  EXPECT_NEAR(turned, tank().Rot_Speed * 0.25f, 3);
  tank().Fire_Weapon_on[0] = true;
  runSeconds(0.5f);
  EXPECT_LT(360 - tank().Paotai_rot->angle(), turned * 1.3f);
}

TEST_F(Tank, ASniperStandsStillOnItsSupportsAndSeesFarther) {
  mount("Power3");  // an overloaded tank cannot snipe
  mount("Chassis5");
  const float view = Game::SeeValue;
  Game::Player_Sniper = true;
  Game::Game_AllReTurn();
  play("stick 0 1\nwait 1");
  EXPECT_EQ(tank().object().place(), Vec2{});
  EXPECT_FLOAT_EQ(Game::SeeValue, view * 18 / 16);
  EXPECT_EQ(tank().object().at("Chassis5/Supports").get<Animator>().state(), "Chassis-5-oning");
}

TEST_F(Tank, EngineFeaturesRaiseItsSpeed) {
  const float base = tank().Move_Speed;
  Player::MoveSpeed_StartAcceleration_on = true;
  play("wait 1.1\nstick 0 1\nwait 0.5");
  EXPECT_FLOAT_EQ(tank().Move_Speed, 3 * base);
  runSeconds(3);
  EXPECT_FLOAT_EQ(tank().Move_Speed, base);

  Player::Auto_MoveSpeed_on = true;
  runSeconds(8);
  EXPECT_FLOAT_EQ(tank().Move_Speed, 2 * base);
  play("stick off\nwait 1.5");
  Player::Auto_MoveSpeed_on = Player::MoveSpeed_StartAcceleration_on = false;

  Player::SpeedStart = 0.7f;
  Player::SpeedMax = 1.3f;
  play("wait 1\nstick 0 1\nwait 10");
  EXPECT_NEAR(tank().Move_Speed, base, 0.01);

  Player::MoveSpeed_min = 0.3f;
  tank().stats().Debuff_Engine(5, false, true);
  play("until text \"启动辅助引擎\" within 1");
  EXPECT_NEAR(tank().Move_Speed, 0.3f * base, 0.02);
}

TEST_F(Tank, ASharpTurnAtSpeedDriftsAndTheNextMustBeEarned) {
  mount("Power2", 10);
  Player::PerfectDrift_on = true;
  play("stick 0 1\nwait 1\nstick 180 1\nwait 0.05");
  EXPECT_TRUE(tank().PerfectDrift_ing);
  ASSERT_TRUE(runUntil([] { return !tank().PerfectDrift_ing; }));
  const Vec2 from = tank().object().place();
  ASSERT_TRUE(runUntil([] { return tank().PerfectDrift_can; }));
  EXPECT_NEAR(distance(from, tank().object().place()), 8, 0.4);
}

TEST_F(Tank, ItMendsItselfOnlyOutOfAFightAndDiesWithoutHealth) {
  tank().stats().Hp = 1000;
  runSeconds(5);
  EXPECT_EQ(tank().stats().Hp, 1005);
  dummy({0, 6});
  const int health = tank().stats().Hp;
  runSeconds(3);
  EXPECT_EQ(tank().stats().Hp, health);
  tank().stats().Hp = 0;
  runFrames(2);
  EXPECT_TRUE(Game::Dead);
}

TEST_F(Tank, ItStaysWhereItWasLeftAndDrivesOnFromThere) {
  tank().object().pose({3, 4}, 30);
  runFrames(1);
  getOut();
  openScene("playing");
  runSeconds(5);
  ASSERT_FALSE(tank().isDriven());
  EXPECT_EQ(tank().object().place(), (Vec2{3, 4}));
  EXPECT_NEAR(tank().object().angle(), 30, 0.01);
  EXPECT_EQ(tank().object().tag(), Tag::Scene);

  for (const char* area : {"Scene_TestCellar", "Scene_TestYard"}) {
    plain().setText("save_Tank_mapID", area);
    rebuild();
    EXPECT_EQ(tank().object().place() == Game::Null_V3, area != Game::TagScene_ID);
  }

  Game::IsRideUse_obj = tank().object();
  Game::Tab_OffOn = true;
  play("wait 0.5\nstick 0 1\nwait 2");
  EXPECT_EQ(tank().object().tag(), Tag::Player);
  EXPECT_GT(tank().object().place().y, 6);
}

TEST_F(Tank, EveryChassisHasItsHullAndThePaintCoversTheFirst) {
  for (int n = 22; n >= 1; --n) {
    mount(join("Chassis", n));
    EXPECT_TRUE(tank().stats().Sprite_Shadow->art.starts_with(join("hull_", n)));
  }
  for (const int paint : {9, 12}) {
    Player::Tank_Color_ID = paint;
    Game::Game_AllReTurn();
    runFrames(2);
    EXPECT_EQ(tank().stats().Sprite_Shadow->art, "hull_1_IronGrey");
  }
}

TEST_F(Tank, PaintCoversEveryChassisAndItsSkinAndLeavesTheSecondaryGunOn) {
  const auto hullIn = [&](int paint) {
    Player::Tank_Color_ID = paint;
    Game::Game_AllReTurn();
    runFrames(2);
    return tank().stats().Sprite_Shadow->art;
  };
  for (int n = 2; n <= 22; ++n) {
    mount(join("Chassis", n));
    EXPECT_EQ(hullIn(3), join("hull_", n, "+Blue"));
    EXPECT_EQ(hullIn(0), join("hull_", n));
  }
  mount("Chassis5");
  hullIn(5);
  secure().setInt(Player_Chassis::Use_WeaponList + "_Skin", 3);
  tank().Fire_Weapon_on[1] = true;
  EXPECT_EQ(hullIn(4), "hull_5+Camouflage");
  EXPECT_EQ(hullIn(0), "hull_5+Tiger");
  EXPECT_TRUE(tank().Fire_Weapon_on[1]);
}

TEST_F(Tank, TheWarGodsBurstCountsForTheShotThatStartsIt) {
  mount("Chassis6");
  const int attack = tank().Fire_Weapon_atkUse[0];
  tank().Fire_Weapon_on[0] = true;
  runFrames(1);
  int strongest = 0;
  for (Object* object : rootObjects())
    if (const Hit_Obj* hit = object->find<Hit_Obj>()) strongest = std::max(strongest, hit->Atk_Value);
  EXPECT_EQ(strongest, 2 * attack);
  runSeconds(5);
  EXPECT_EQ(tank().stats().Buff_AtkRateUp_Value, 0);
}

TEST_F(Tank, TheLivingChassisRagesAtOnceAndThenRests) {
  mount("Chassis9");
  dummy({0, 6});
  EXPECT_EQ(tank().stats().Buff_AtkUp_Value, 50);
  runSeconds(35);
  EXPECT_EQ(tank().stats().Buff_AtkUp_Value, 0);
  runSeconds(6);
  EXPECT_EQ(tank().stats().Buff_AtkUp_Value, 50);
}

TEST_F(Tank, TheCoffinFollowsIntoTheNextAreaAndIsSetDown) {
  plain().setInt("FeederTask_00006_Save", 2);
  for (int asked = 0; asked < 2; ++asked) {
    Player_Tow::ReTurn = true;
    runFrames(2);
    EXPECT_TRUE(Player::Tow_on);
  }
  play("stick 0 1\nwait 2");
  play("at 0 37\nuntil area Scene_TestCellar within 10\nstick off\nwait 5");
  ASSERT_TRUE(Player_Tow::Tank_Tow_obj);
  EXPECT_LT(distance(Player_Tow::Tank_Tow_obj->place(), tank().object().place()), 5);

  Player_Tow::Tow_Over(1);
  plain().setInt("FeederTask_00006_Save", 3);
  runFrames(2);
  EXPECT_FALSE(Player_Tow::Tank_Tow_obj);
  EXPECT_EQ(plain().getText("Tombstone_FeederTask_00006_MapID"), "Scene_TestCellar");
}

TEST(ChassisSkin, TakesWhatItLacksFromTheFirst) {
  Object& chassis = spawn(R"(
    Player_ChassisUse: {Skin_Use: [./Hull], Skin_0: [hull_2], Skin_1: [hull_3],
                        Skin_UseAnimator: [./Hull], Skin_Animator_0: [./Plain], Skin_Animator_3: [./Fancy]}
    children:
      Hull: {sprite: {art: hull_4}, states: {Wait: {parts: {.: {angle: [0, 9]}}}}}
      Plain: {states: {Rest: {}}}
      Fancy: {states: {Dance: {}}})");
  for (const auto& [skin, art, state] :
       {std::tuple{1, "hull_3", "Rest"}, {7, "hull_3", "Rest"}, {3, "hull_2", "Dance"}}) {
    Player_Chassis::Use_Skin = skin;
    runFrames(2);
    EXPECT_EQ(chassis.at("Hull").get<Sprite>().art, art) << skin;
    EXPECT_EQ(chassis.at("Hull").get<Animator>().state(), state) << skin;
  }
}

TEST(PetSeat, BelongsToTheVehicleThatIsDriven) {
  Object& ship = spawn("{Player_SetPetSit: {UserObj: .}}", {3, 0});
  spawn("{Player_SetPetSit: {UserObj: .}}", {9, 0});
  Object& seat = createObject("Seat");
  seat.activate(false);
  Game_Pet::Pet_Sit_obj_Tag = seat;
  Game_Pet::User_Pet_Num = 1;
  Game::Player_obj = ship;
  Game::User_Num = kShip;
  runFrames(3);
  EXPECT_TRUE(seat.isActive());
  EXPECT_EQ(seat.place(), ship.place());
  Game::User_Num = kRentedTank;  // where the dog rides only when it is told to
  runFrames(1);
  EXPECT_FALSE(seat.isActive());
}

}  // namespace
