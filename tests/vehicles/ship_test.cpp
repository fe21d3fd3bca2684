#include "areas/seas/Scene_Whart_SavePos.h"
#include "combat/shots/Bullet_Track.h"
#include "core/Game_EventTimer.h"
#include "core/Game_ToScene.h"
#include "dialogue/Apc_NpcSay.h"
#include "items/Game_Items.h"
#include "menus/popups/UI_3Jqv_ReName.h"
#include "menus/town.h"
#include "party/party.h"
#include "save/round_trip.h"
#include "vehicles/harbour.h"

namespace {

Object& tank() { return *Game::Player_tank_obj_Tag; }

// Each line must show in turn; one in brackets is a choice.
void hear(std::initializer_list<std::string> lines) {
  for (const std::string& line : lines)
    play(line.starts_with('[') ? join("wait 0.3\npress \"", line.substr(1, line.size() - 2), '"')
                               : join("until text \"", line, "\" within 3\nwait 1\nkey Space"));
  runSeconds(0.3f);
}

struct Model {
  int model;
  int health;
  float speed, turning;
  std::array<int, 3> shotsOfOnePress;  // 0: a held gun, or none
};
const Model kModels[] = {
    {kOwnShip, 720'000, 2, 60, {0, 2, 1}}, {1, 92'920, 3.6f, 84, {2, 1, 0}}, {2, 28'800, 5, 105, {0, 6, 0}},
    {3, 687'500, 2, 60, {0, 2, 2}},        {4, 1'264'800, 2, 30, {2, 2, 2}},
};

class EveryShip : public testing::TestWithParam<Model> {};
INSTANTIATE_TEST_SUITE_P(Ships, EveryShip, testing::ValuesIn(kModels),
                         [](const auto& ship) { return join("Model", ship.param.model); });

// An ant that swims, bears everything and never moves, so far from the ship.
RoleAttributes& anchorTarget(Vec2 away) {
  Object& target = spawn("Npc_ant_1", Game::Player_Pos + away);
  runFrames(2);
  RoleAttributes& prey = target.get<RoleAttributes>();
  prey.Hp = prey.Hp_max = 1'000'000;
  prey.IsInLandAndWater = true;
  prey.SetLayer(Layer::LandAndWater);
  target.get<Body>().kind = Body::Kind::Kinematic;
  prey.Debuff_Dizzy(100, false, true);
  runSeconds(2);
  return prey;
}

TEST_P(EveryShip, IsBoardedSailedFiredAndLeft) {
  const Model& model = GetParam();
  startInHarbour(model.model);
  leaveTheTank();
  const Vec2 berth = ship().object().place();
  goAboard();
  EXPECT_EQ(UI_fire::Player_Hp, model.health);
  EXPECT_FLOAT_EQ(ship().MoveRot_Speed, model.turning);
  play("key A 2");
  EXPECT_NEAR(berth.x - Game::Player_Pos.x, 2 * model.speed, 0.2);
  runSeconds(3);

  RoleAttributes& prey = anchorTarget({-8, 0});
  for (int slot = 0; slot < std::ssize(ship().guns); ++slot) {
    SCOPED_TRACE(slot);
    const int health = prey.Hp, shells = ship().Bullet_Weapon[slot];
    play(join("key ", "JKL"[slot], "\nwait 0.05"));
    if (model.shotsOfOnePress[slot] > 0) {
      EXPECT_EQ(std::ssize(findTagged(Tag::ApcHit)), model.shotsOfOnePress[slot]);
      EXPECT_EQ(ship().Bullet_Weapon[slot], shells - 1);
    } else {
      runSeconds(2);
      EXPECT_NEAR(shells - ship().Bullet_Weapon[slot], 2 / ship().Fire_Weapon_cd[slot], 1);
      ship().Fire_Weapon_on[slot] = false;
    }
    runSeconds(7);
    EXPECT_LT(prey.Hp, health);
    EXPECT_EQ(plain().getInt(join("Ship", ship().ID, "_Bullet_Weapon_", slot)), ship().Bullet_Weapon[slot]);
  }
  destroy(prey.object());

  play("key R\nwait 1.5");
  for (int second = 0; second < 8; ++second) play("key A 1");  // astern, until it lies against the quay
  goAshore();
  EXPECT_EQ(Game::User_Num, kHunter);
  EXPECT_GT(Game::Player_obj->place().x, 0.3f);
}

TEST(Ships, TheGunReachesWhatLiesAlongside) {
  startInHarbour();
  goAboard();
  play("key A 2");
  const RoleAttributes& prey = anchorTarget({1, -1.9f});
  play("key J\nwait 2");
  EXPECT_LT(prey.Hp, prey.Hp_max);
}

TEST(Ships, TheKeyBringsTheOwnShipToItsFactoryBerthAndItAsksForAName) {
  startInYard();
  auto& model = Game::Player_Ship_obj_all_Tag[1]->get<Player_Ship>();
  model.StartMap = kFirstBerth.area;
  model.StartPos = kFirstBerth.place;
  model.StartRot = kFirstBerth.angle;
  play("travel Scene_TestHarbour OutDian_TestHarbour\nwait 1.5");
  EXPECT_FALSE(Game::Player_Ship_all_Tag[1]);

  plain().setInt("FeederTask_00033_Save", 1);
  Game::Game_AllReTurn();
  play("wait 1\nat 1.6 0\nwait 0.5\nkey Tab\nuntil text \"没有使用权限\" within 1\nkey Return\nwait 0.5");
  secure().setInt("Items_ShipKey1", 1);
  play(
      "key Tab\nuntil text \"的启动权限\" within 1\nkey Return\nwait 0.5\ntype \"海鸥\"\npress \"确定\"\nuntil text "
      "\"海鸥……\" within 2");
  EXPECT_EQ(secure().getInt("Ship1_Have"), 1);
  EXPECT_EQ(secure().getText("Ship1_Name"), "海鸥");
  EXPECT_EQ(Berth::of(1).area, kFirstBerth.area);
  EXPECT_FALSE(UI_3Jqv_ReName::on);
}

TEST(Ships, AGangwayRefusesWaterAndSceneryAndTheTankRollsOffElsewhere) {
  startInHarbour();
  goAboard();
  for (const Vec2 place : {Vec2{-8, 0}, Vec2{-3.4f, 12}}) {
    ship().object().pose(place, 90);
    play("key Tab\nwait 0.8\nkey A 0.5");
    EXPECT_EQ(ship().object().place(), place) << "it moves with its gangway down";
    play("until text \"没有适合的升降处\" within 1\nwait 3");
    EXPECT_TRUE(Game::User_Num == kShip && !ship().Wait);
  }
  ship().object().pose({-3.4f, 20}, 90);
  goAshore();
  runSeconds(2);
  EXPECT_EQ(Game::Player_obj, tank());
  EXPECT_GT(tank().place().x, 2);
  EXPECT_EQ(Parking::ofShip(1).place(), Vec2(-3.4f, 20));
  play("key Tab\nuntil body Player_human within 1");  // and not back aboard
}

class EveryHarbour : public testing::TestWithParam<Location> {};
INSTANTIATE_TEST_SUITE_P(Ships, EveryHarbour,
                         testing::Values(Location{"Scene_Rock", "OutDian_Scene_RockSea1_To_Rock"},
                                         Location{"Scene_Fog", "OutDian_Scene_FogSea1_To_Fog"},
                                         Location{"Scene_MonaPort", "OutDian_Scene_MonaSea1_To_MonaPort"},
                                         Location{"Scene_LodiaSeaside2", "OutDian_Scene_MonaSea1_To_LodiaSeaside2"},
                                         Location{"Scene_BartIslands", "OutDian_Scene_BartSea1_To_BartIslands"}),
                         [](const auto& harbour) { return harbour.param.area; });

TEST_P(EveryHarbour, LeavesTanksAWayOffTheShipsInItsBerths) {
  startInHarbour();
  goAboard();
  play(join("travel ", GetParam().area, ' ', GetParam().arrival, "\nwait 1.5"));
  int berths = 0;
  Game::Scene_TagObj->eachBelow<Scene_Whart_SavePos>([&](const Scene_Whart_SavePos& berth) {
    SCOPED_TRACE(++berths);
    const Object& mark = berth.object().at("Mark");
    ship().object().pose(mark.place(), mark.angle());
    goAshore();
    const Vec2 ramp = tank().place(), inland = ramp - 3 * ship().object().up();
    play(join("wait 1.2\nstick toward ", inland.x, ' ', inland.y, " 1\nwait 1.5\nstick off"));
    EXPECT_LT(distance(tank().place(), inland), 1);
    play(join("at ", ramp.x, ' ', ramp.y, "\nwait 0.5\nkey Tab\nwait 1"));
  });
  EXPECT_GT(berths, 0);
}

TEST(Ships, NobodyBoardsAShipThatTheTideHasLeftOnTheSand) {
  startInHarbour();
  EXPECT_EQ(ship().Bridge_state, Player_Ship::kGoingDown);
  Berth ashore = kFirstBerth;
  ashore.place.x = 14;
  ashore.moor(1);
  play("travel Scene_Lado OutDian_Scene_Lado_To_Out\ntravel Scene_TestHarbour OutDian_TestHarbour\nwait 1.5");
  EXPECT_EQ(ship().object().place().x, 14);
  EXPECT_EQ(ship().Bridge_state, Player_Ship::kRaised);
}

// The harbour is no town; an islet would hold him for good.
TEST(Ships, ALandingIsNoTownToWakeInEvenIfAnOldSaveSaysSo) {
  startInHarbour();
  goAboard();
  goAshore();
  EXPECT_EQ(Location::lastTown().area, Game::kHomeArea);
  Location{"Scene_TestHarbour", "OutDian_Scene_Ship_OutPos"}.store("Now");
  EXPECT_EQ(Location::lastTown().area, Game::kHomeArea);
  Location{"Scene_Fog", "OutDian_Scene_Ship_OutPos"}.store("Now");
  EXPECT_EQ(Location::lastTown().area, "Scene_Fog") << "by its gate";
}

TEST(Ships, TheHunterLandsWhenTheVehicleThatBoardedIsGone) {
  startInHarbour();
  leaveTheTank();
  goAboard();
  plain().setInt("save_Ship_PlayerIn", kRentedTank);
  goAshore();
  EXPECT_EQ(Game::User_Num, kHunter);
}

TEST(Ships, AnotherRentedModelReplacesTheOneInTheBerthAndComesWhole) {
  plain().setInt("RentShipID_Before", 1);
  plain().setInt("Ship2_Hp", 500);
  startInHarbour(1);
  EXPECT_EQ(ship().stats().Hp, 500);
  plain().setInt("User_RentShipID", 3);
  for (int refresh = 0; refresh < 2; ++refresh) {
    Game::Game_AllReTurn();
    runFrames(3);
  }
  EXPECT_EQ(secure().getText("Ship2_Name"), "运输船1型");
  EXPECT_EQ(ship().stats().Hp, ship().Hp_max);
}

TEST(Ships, ABerthBecomesTheHomeOfTheShipThatLiesInIt) {
  startInHarbour();
  auto& berth = Game::Scene_TagObj->at("Berth").get<Scene_Whart_SavePos>();
  auto& taken = Game::Scene_TagObj->at("TakenBerth").get<Scene_Whart_SavePos>();
  goAboard();
  struct Case {
    Vec2 place;
    float angle;
    bool linedUp;
  };
  for (const Case& c : {Case{{-3.4f, 1.05f}, 90, false}, {{-3.4f, 0}, 111, false}, {{-3.4f, 0.9f}, 71, true}}) {
    ship().object().pose(c.place, c.angle);
    runFrames(3);
    EXPECT_EQ(berth.LightID == berth.kWelcome, c.linedUp);
  }
  ship().object().pose({-3.4f, -11}, 90);
  runFrames(3);
  EXPECT_EQ(taken.LightID, taken.kKeepOut);

  ship().object().pose({-3.4f, -0.5f}, 90);
  goAshore();
  play("wait 1.5\nat 2.4 3.4\nwait 0.5\nkey E");
  hear({"是否将灰鲸的返航系统位置设为 试验港 X-100.3 Y5.0？", "[设定]", "灰鲸的返航坐标设置成功！"});
  EXPECT_EQ(Berth::of(1).place, kFirstBerth.place);
  play("wait 1\nkey E");
  hear({"船舰 灰鲸 已停靠占用此管理点"});
  play("at 2.4 -8.6\nwait 1\nkey E");
  hear({"此管理点已被占用"});
}

TEST(Ships, TheKeySendsTheShipHomeInTheTimeThatItNames) {
  Berth{"Scene_TestSea", "试验海", {10, -6.6f}, 0, {-50, 1}}.assign(1);
  secure().setInt("Items_ShipKey1", 1);
  startInHarbour();
  Game_Items::UseItems("Items_ShipKey1");
  hear({"需要进行什么操作", "[自动返航]", "确定自动返回 试验海 X-249.0 Y4.3 吗？", "预计抵达所需时间 0时2分10秒",
        "[确定返航]", "好的，开始执行返航"});
  EXPECT_NEAR(Game_EventTimer::Ship_AutoBack_timer[1], 130, 2);
  play("wait 2.5");
  hear({"（灰鲸离开了）"});
  EXPECT_FALSE(Game::Player_Ship_all_Tag[1]);

  Game_EventTimer::Ship_AutoBack_timer[1] = 1;
  play("wait 4\ntravel Scene_TestSea OutDian_TestSea");
  EXPECT_EQ(ship().object().place(), Vec2(10, -6.6f));
  EXPECT_EQ(Berth::secondsHome(1), 30);
}

TEST(Ships, BelowDeckItMendsReportsAndSailsHome) {
  Berth{"Scene_TestSea", "试验海", {10, -6.6f}, 0, {-50, 1}}.assign(1);
  plain().setInt("Ship1_Hp", 180'000);
  plain().setInt("Ship1_Naijiu_Cpu", 40);
  startInHarbour();
  goAboard();
  goBelow();
  EXPECT_EQ(UI_fire::Town_name, "灰鲸内");
  EXPECT_EQ(tank().place(), Game::Scene_TagObj->at("Bays/First").place());
  EXPECT_TRUE(Game::Scene_TagObj->at("Alarm").isActive());
  const int hull = plain().getInt("Ship1_Hp");
  runSeconds(10);
  EXPECT_EQ(plain().getInt("Ship1_Hp"), hull + 7200);

  Game::Scene_TagObj->at("Mechanic").get<Apc_NpcSay>().pressed();
  hear({"将报告船舰状况", "位置1武器 30机关炮 耐久100%", "位置2武器", "位置3武器", "巡洋系统 耐久4", "蒸汽涡轮机",
        "%， 船舰装甲100.00%"});
  runSeconds(2);
  Game::Scene_TagObj->at("Helm").get<Apc_NpcSay>().pressed();
  hear({"需要进行什么操作", "[自动返航]", "确定自动返回", "0时2分10秒", "[确定返航]", "好的，开始执行返航"});
  play("until text \"自动返航中：0:02:0\" within 5");
  Game::Player_obj->place(Game::Scene_TagObj->at("Stairs").place());
  play("until text \"自动返航中，无法操作\" within 1\nkey Return");
  Game::Player_obj->place(Game::Scene_TagObj->at("Arrival").place());
  play("until text \"已抵达试验海\" within 140");
  EXPECT_NEAR(angleBetween(90, Game::Main_Camera_obj->angle()), 0, 1);
  hear({"已抵达试验海"});

  const int mended = plain().getInt("Ship1_Hp");
  Game::Player_obj->place(Game::Scene_TagObj->at("Stairs").place());
  ASSERT_TRUE(runUntil([] { return standsIn("Scene_TestSea"); }));
  EXPECT_EQ(Game::Player_obj->place(), Vec2(10, -6.6f));
  EXPECT_GE(ship().stats().Hp, mended);
  EXPECT_EQ(Game::Main_Camera_obj->angle(), 0);
  runSeconds(2);
  goAshore();
  EXPECT_EQ(Game::Player_obj, tank());
}

TEST(Ships, TheTeamWalksBelowDeckBesideItsLashedVehiclesAndDrivesAshore) {
  secure().setInt("Hunter_GaE", 50);
  hireByKeys({"Kalan", "Nina"});
  startInHarbour(4);
  Game::OtherPosReTurn({3.5f, 0});
  goAboard();
  EXPECT_FALSE(Game_Team::Apc[1]);
  goBelow();
  runSeconds(5);
  for (const auto& [slot, bay] : {std::pair{1, "Bays/Second"}, {2, "Bays/Third"}}) {
    EXPECT_FALSE(member(slot).IsMechanics);
    EXPECT_LT(lagOf(slot), 4);
    const Ref<Object> vehicle = Game_Team::Static_Team_ApcTank_obj[Game_Team::rowOf(member(slot).ID)];
    EXPECT_TRUE(vehicle->isActive());
    EXPECT_LT(distance(vehicle->place(), Game::Scene_TagObj->at(bay).place()), 0.1f);
  }
  goOnDeck();
  EXPECT_FALSE(Game_Team::Apc[1]);
  goAshore();
  runSeconds(3);
  for (const int slot : {1, 2}) EXPECT_TRUE(member(slot).IsMechanics && member(slot).object().place().x > 0);
}

TEST(Ships, AWaterGateOpensTheShopsOfTheHarbour) {
  const Location gate{"Scene_Rock", "OutDian_Scene_Rock_To_Rock_Down"};
  const StandIns town({gate});
  secure().setInt("Gold", 10'000'000);
  plain().setInt("Ship1_Bullet_Weapon_1", 0);
  plain().setInt("Ship1_Naijiu_Cpu", 0);
  startInHarbour();
  goAboard();
  spawn(join("{extends: gate, PlayerInTown: {User_Num: ", int(kShipsOnly), ", TownOrScene: ", int(kTown),
             ", TagScene_ID: ", gate.area, ", TagOutDian_ID: ", gate.arrival, "}}"),
        {-10, 0}, 90);
  play("wait 3\nstick 270 1\nuntil text \"船舰补给店\" within 5\nstick off\nwait 1");
  press("船舰补给店");
  press("全部补满");
  EXPECT_EQ(plain().getInt("Ship1_Bullet_Weapon_1"), ship().BulletMax_Weapon[1]);
  press("船舰修理店");
  ui::button(*widgetNamed("Mend").parent()->parent()->children()[3], "Mend").click();
  runFrames(3);
  EXPECT_EQ(plain().getInt("Ship1_Naijiu_Cpu"), 100);

  play("key Escape\nuntil area Scene_Rock within 5\nwait 3");
  EXPECT_EQ(Game::Player_obj, ship().object());
  EXPECT_EQ(Parking::ofShip(1).area(), gate.area);
  EXPECT_EQ(Location::stored("Now").arrival, gate.arrival);
}

TEST(Ships, WhoeverDiesAfterAWaterGateWakesAtTheLandGate) {
  Location{"Scene_Rock", "OutDian_Scene_Rock_To_Rock_Down"}.store("Now");
  EXPECT_EQ(Location::lastTown().arrival, "OutDian_Scene_Rock_To_Rock_Up");
}

TEST(Ships, ASaveMadeAboardTravels) {
  carrySave([] {
    startInHarbour(3);
    leaveTheTank();
    goAboard();
    play("key A 2\nwait 5");
  });
  EXPECT_NEAR(Game::Player_Pos.x, -8.2, 0.5);
  EXPECT_NEAR(Game::Player_obj->angle(), 90, 0.1);
  play("at -3.4 0\nwait 1");
  goAshore();
  EXPECT_EQ(Game::User_Num, kHunter) << "the tank was left on the quay";
}

TEST(Ships, AnImportedTankLeavesTheHoldWhoeverLastBoardedOnThisDevice) {
  plain().setInt("save_Ship_PlayerIn", kHunter);
  carrySave([] {
    startInHarbour();
    goAboard();
    runSeconds(4);
  });
  goAshore();
  EXPECT_EQ(Game::Player_obj, tank());
}

TEST(Ships, ASaveMadeBelowDeckTravels) {
  carrySave([] {
    plain().setInt("Ship2_Hp", 1000);
    plain().setInt("RentShipID_Before", 4);
    startInHarbour(4);
    goAboard();
    goBelow();
  });
  EXPECT_EQ(Game::Scene_TagObj->name, "Scene_Ship2_4_inRoom");
  EXPECT_LT(plain().getInt("Ship2_Hp"), 20'000);
  EXPECT_EQ(tank().place(), Game::Scene_TagObj->at("Bays/First").place());
  goOnDeck();
  goAshore();
  EXPECT_EQ(Game::Player_obj, tank());
}

TEST(Ships, ASaveMadeAfterALandingTravels) {
  carrySave([] {
    startInHarbour();
    goAboard();
    play("at -3.4 20");
    goAshore();
    runSeconds(2);
  });
  EXPECT_LT(distance(Game::Player_Pos, {1.3f, 20}), 1);
  EXPECT_EQ(ship().object().place(), Vec2(-3.4f, 20));
  play("wait 1\nkey Tab\nuntil body 灰鲸 within 1");
}

TEST(Ships, ALostCruiserCostsItsScoreAndLeavesASoundSave) {
  secure().setText("Name", "阿铁");
  secure().setInt("RentTank_RtScore", 1'000'000);
  startInHarbour(4);
  goAboard();
  ship().stats().Hp = 0;
  runSeconds(3);
  EXPECT_TRUE(Game::Dead);
  EXPECT_EQ(secure().getInt("RentTank_RtScore"), 90'000);
  EXPECT_EQ(Value::fromStores().flaw(), "");
}

TEST(Ships, ADeathBelowDeckEndsInTheTank) {
  secure().setText("Name", "阿铁");
  startInHarbour();
  goAboard();
  goBelow();
  statsOf(Game::Player_obj)->Hp = 0;
  play(
      "until plain Dead_save == 1 within 5\nuntil plain Dead_save == 0 within 130\nuntil area Scene_Lado within "
      "20\nwait 5");
  EXPECT_EQ(Game::Player_obj, tank());
  EXPECT_FALSE(tank().get<RoleAttributes>().Debuff_TankNoDown_on);
}

TEST(Ships, TheTankStaysAshoreAfterAVisitBelow) {
  startInHarbour();
  goAboard();
  goBelow();
  goOnDeck();
  goAshore();
  runSeconds(3);
  EXPECT_GT(Game::Player_Pos.x, 2);
}

}  // namespace
