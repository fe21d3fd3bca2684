// The world's start, its upkeep, and the handshakes with the HUD.
#include "combat/hit/RoleAttributes.h"
#include "core/Game_EventTimer.h"
#include "core/Game_MusicSet.h"
#include "core/InitializeAds.h"
#include "core/LateOnEnable.h"
#include "core/view/MainCamera.h"
#include "core/yard.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/platform.h"
#include "engine/sound.h"
#include "hud/UI_All.h"
#include "menus/counters/UI_2Jqv_Hotel.h"
#include "vehicles/harbour.h"

namespace {

Game& game() { return Game::Main_Camera_obj->get<Game>(); }
Sound& music() { return Game::Main_Camera_obj->get<Sound>(); }

void tickNow() {
  Game::ReTurn = true;
  runFrames(1);
}

void getInOrOut(Ref<Object> vehicle = nullptr) {
  Game::IsRideUse_obj = vehicle;
  Game::Tab_OffOn = true;
  runFrames(2);
}

}  // namespace

TEST(StartUp, TheCoverWaitsForTheAreaAndTheHudForTheCover) {
  play("start world");
  ASSERT_TRUE(runUntil([] { return bool(Game::Player_obj); }));
  UI_2Jqv_Hotel::Sleeping = true;  // holds the area back
  runSeconds(5);
  EXPECT_FALSE(Game::Scene_TagObj);
  EXPECT_FALSE(LateOnEnable::IsLoadOver);
  EXPECT_TRUE(shows("引擎预热中"));
  EXPECT_FALSE(shows("行进中"));  // it would shine through the picture when that fades

  UI_2Jqv_Hotel::Sleeping = false;
  ASSERT_TRUE(runUntil([] { return bool(Game::Scene_TagObj); }));
  runSeconds(0.9f);
  EXPECT_FALSE(LateOnEnable::IsLoadOver);
  runSeconds(0.2f);
  EXPECT_TRUE(LateOnEnable::IsLoadOver);
  EXPECT_TRUE(UI_fire::ToNextScene_heidi_on);
  runSeconds(0.6f);
  EXPECT_FALSE(UI_fire::ToNextScene_heidi_on);
}

TEST(StartUp, AnyPendingDeathIsSettledBeforeTheLocationIsRead) {
  plain().setInt("Dead_save", 7);
  plain().setInt("User_Num", kRentedTank);
  plain().setText("TagScene_ID_RentTank", "Scene_TestCellar");
  secure().setInt("Items_ShipKey2", 1);
  startInYard();
  EXPECT_EQ(plain().getInt("Dead_save", -1), 0);
  EXPECT_EQ(plain().getInt("User_Num"), kOwnTank);
  EXPECT_EQ(secure().getInt("Items_ShipKey2"), 0);
}

TEST(StartUp, StoredIdsThatNameNothingAreReset) {
  plain().setInt("User_ShipID", 400);
  plain().setInt("User_RentTankID", -3);
  plain().setInt("User_RentShipID", 9);
  secure().setText("AppVersionID", "0.0.10");
  startInYard();
  for (const char* key : {"User_ShipID", "User_RentTankID", "User_RentShipID"})
    EXPECT_EQ(plain().getInt(key), 0) << key;
  EXPECT_EQ(secure().getText("AppVersionID"), platform::version());
}

class StoredBody : public testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(StartUp, StoredBody, testing::Values(kFirstDreamer, kShip, kRentedTank, 77));

TEST_P(StoredBody, ThatIsNotThereGivesWayToTheTank) {
  secure().setInt("Town_Save_Lado", 1);
  plain().setInt("User_Num", GetParam());
  for (const char* of : {"Now", "Ship"}) {
    plain().setText(join("TagScene_ID_", of), "Scene_TestYard");
    plain().setText(join("TagOutDian_ID_", of), "OutDian_Test");
  }
  play("start world");
  ASSERT_TRUE(runUntil([] { return standsIn("Scene_TestYard"); }));
  EXPECT_EQ(Game::Player_obj, Game::Player_tank_obj_Tag);
  EXPECT_EQ(plain().getInt("User_Num"), kOwnTank);
  EXPECT_FALSE(Game::User_OnlyOne);
}

TEST(Death, LeadsThroughTheCellarBackToTheLastTown) {
  startInYard();
  plain().setText("TagScene_ID_Now", "Scene_TestCellar");
  plain().setText("TagOutDian_ID_Now", "OutDian_Test");
  plain().setInt("IsTankTrailer_timerMax", Game_EventTimer::IsTankTrailer_timer = 300);
  auto& stats = Game::Player_obj->get<RoleAttributes>();
  stats.Sp = stats.Hp = 0;
  runSeconds(3);
  EXPECT_EQ(plain().getInt("Dead_save"), 1);
  EXPECT_EQ(secure().getInt("GameOver_save"), 1);
  EXPECT_EQ(plain().getInt("IsTankTrailer_timer") + plain().getInt("IsTankTrailer_timerMax"), 0);
  EXPECT_EQ(music().clip, "BGM_Dead");

  ASSERT_TRUE(runUntil([] { return sceneName() == "relift"; }, 20));
  openScene("playing");
  ASSERT_TRUE(runUntil([] { return standsIn("Scene_TestCellar"); }));
  EXPECT_FALSE(Game::Dead);
  EXPECT_EQ(plain().getInt("Dead_save"), 0);
  EXPECT_EQ(UI_fire::Player_Hp, UI_fire::Player_HpMax);
}

TEST(Upkeep, AUseTargetIsPressedThroughTheHudAndDroppedWhenLeftBehind) {
  startInYard();
  Object& lever = spawn("{}", Game::Player_Pos + Vec2{4, 0});
  Game::IsUse_obj = lever;
  play("wait 1\nkey E\nwait 0.1");
  EXPECT_TRUE(Game::IsUse_IsByUse);

  lever.move({1.5f, 0});
  runFrames(1);
  EXPECT_FALSE(Game::IsUse_obj || Game::IsUse_IsByUse);
}

TEST(Upkeep, OnlyAnEmptyViewForgetsWhatWasAhead) {
  startInYard();
  const auto ahead = [](float way) { return Game::Player_Pos + Game::Player_obj->up() * way; };
  Object& device = spawn("{Scene_Device: {}, collider: {circle: 1}}", ahead(8));
  runFrames(2);
  EXPECT_EQ(Game::Player_HitInfo_Obj, device);

  Object& wall = spawn("{collider: {circle: 1}}", ahead(4));
  device.activate(false);
  runFrames(2);
  EXPECT_EQ(Game::Player_HitInfo_Obj, device);

  wall.activate(false);
  runFrames(2);
  EXPECT_EQ(Game::Player_HitInfo_Obj, game().Null_obj);
}

TEST(Upkeep, AConversationPausesTheWorldExceptDuringALook) {
  startInYard();
  Game::BulletTime_on = true;
  Game::BulletTime = 0.5f;
  UI_NpcSay::SayOn("-", "Npc_0", "……");
  runFrames(30);
  EXPECT_TRUE(Game::ActionStop);
  EXPECT_EQ(timeScale(), 0);

  MainCamera::LookAtTag({20, 0});
  runFrames(2);
  EXPECT_FALSE(Game::Stop);
  EXPECT_NEAR(timeScale(), 0.5f, 0.05f);  // the slow motion goes on where it was
}

TEST(Upkeep, EnemiesAreLeashedByTheHourAndTheFight) {
  startInYard();
  EXPECT_EQ(std::pair(Game::Npc_toStartMax, Game::Boss_toStartMax), std::pair(30, 30));
  Game_EventTimer::Game_DateTimer = 600;
  runSeconds(1.1f);
  EXPECT_EQ(std::pair(Game::Npc_toStartMax, Game::Boss_toStartMax), std::pair(50, 10000));
}

TEST(Calendar, TellsDateAndDarkness) {
  startInYard();
  UI_fire::UI_open = true;  // holds the clock
  const struct {
    int minutes;
    bool safe;
    const char* date;
    float darkness;
  } cases[] = {
      {0, false, "111年07月23日  09:52[00D1EE] [白天]", 0},
      {608, false, "23日  20:00[00D1EE] [夜晚]", 1 / 6.f},
      {608, true, "23日  20:00", 0},
      {848, false, "07月24日  00:00", 0.5f},
      {1028, true, "24日  03:00", 0.25f},
      {1208, false, "24日  06:00[00D1EE] [白天]", 0},
  };
  for (const auto& [minutes, safe, date, darkness] : cases) {
    Game_EventTimer::Game_DateTimer = minutes;
    Game::Safe_on = safe;
    runFrames(1);
    EXPECT_NE(Game::Game_date.find(date), std::string::npos) << Game::Game_date;
    EXPECT_FLOAT_EQ(Game::InNight_alpha, darkness) << date;
    EXPECT_EQ(plain().has("Game_RollValue"), minutes == 848) << date;  // drawn once a night
    plain().erase("Game_RollValue");
  }
}

TEST(Music, FollowsTheFightAndTheBossMusicLingers) {
  startInYard();
  EXPECT_EQ(music().clip, "BGM_MapWorld");
  const auto fightTick = [] {
    UI_fire::tip_on = false;
    UI_fire::tip_timer = 0;
    tickNow();
    return music().clip;
  };
  Game::Boss_on = true;
  for (int tick = 0; tick < 5; ++tick) EXPECT_EQ(fightTick(), "BGM_BossFight");
  EXPECT_EQ(fightTick(), "BGM_Fight");
  Game::EliteFight_on = true;
  EXPECT_EQ(fightTick(), "BGM_EliteFight");
  Game::BGM_specificID = "Polka";
  EXPECT_EQ(fightTick(), "BGM_EliteFight");
  EXPECT_EQ(Game::BGM_specificID, "");
}

TEST(Music, OpenCountryHasItsNightTuneForWhoeverArrivesAfterDark) {
  plain().setInt("Game_DateTimer", 1190);  // 05:42
  startInYard();
  EXPECT_EQ(music().clip, "BGM_MapWorldNight");
  ASSERT_TRUE(runUntil([] { return !Game::InNight_on; }, 20));
  tickNow();
  EXPECT_EQ(music().clip, "BGM_MapWorldNight");  // only an arrival changes an area's music
}

TEST(Music, ThePlayersOwnWorldTrackPlaysAtNightToo) {
  const std::string folder = platform::persistentFolder() + "/Gearfall_MusicMod";
  platform::createFolder(folder);
  platform::writeFile(folder + "/BGM_MapWorld.ogg", *platform::readFile(dataFolder() + "/../tests/data/beep.ogg"));
  plain().setInt("Game_DateTimer", 848);
  startInYard();
  EXPECT_EQ(music().clip, "own_BGM_MapWorld");
}

TEST(Music, ResumesAfterTheMenu) {
  startInYard();
  const float position = music().position();
  ASSERT_GT(position, 2);  // no tick has restarted it
  UI_fire::UI_open = true;
  runSeconds(8);
  EXPECT_EQ(music().clip, "BGM_MapTown");
  UI_fire::UI_open = false;
  tickNow();
  EXPECT_EQ(music().clip, "BGM_MapWorld");
  EXPECT_NEAR(music().position(), position, 0.1f);
}

TEST(Music, ThePlayersOwnFilesReplaceTracksUnlessTheyAreBroken) {
  const std::string folder = platform::persistentFolder() + "/Gearfall_MusicMod";
  platform::createFolder(folder);
  platform::writeFile(folder + "/BGM_MapWorld.ogg", "not music");
  platform::writeFile(folder + "/BGM_Fight.ogg", *platform::readFile(dataFolder() + "/../tests/data/beep.ogg"));
  startInYard();
  EXPECT_TRUE(runUntil([] { return game().BGM_Fight != "BGM_Fight"; }, 60));
  EXPECT_EQ(music().clip, "BGM_MapWorld");
  EXPECT_FALSE(platform::fileExists(folder + "/Music_List.txt"));

  spawn("{sound: {clip: BGM_Start}, Game_MusicSet: {IsStartScene: true}}");
  runFrames(1);
  EXPECT_EQ(characterCount(platform::readFile(folder + "/Music_List.txt").value_or("")), 385u);
}

TEST(Bodies, TheHunterGetsOutAndInAgain) {
  startInYard();
  const Vec2 place = Game::Player_Pos;
  getInOrOut();
  EXPECT_EQ(Game::Player_obj, Game::Player_human_obj_Tag);
  EXPECT_LT(distance(Game::Player_Pos, place), 1.5f);
  EXPECT_EQ(plain().getText("TagScene_ID_Human"), "Scene_TestYard");
  EXPECT_EQ(plain().getText("save_Tank_mapName"), "试车场");
  EXPECT_EQ(plain().getFloat("save_Tank_x"), place.x);
  EXPECT_EQ(plain().getFloat("save_Tank_Coordinates_Y"), -3);

  getInOrOut(Game::Player_tank_obj_Tag);
  EXPECT_EQ(Game::Player_obj, Game::Player_tank_obj_Tag);
  EXPECT_EQ(plain().getText("save_Tank_mapID", "?"), "");
}

TEST(Bodies, TheTankBoardsAShipAndLandsAtItsExit) {
  startInHarbour();
  Player_Ship& ship = ::ship();
  getInOrOut(ship.object());
  EXPECT_EQ(Game::Player_obj, ship.object());
  EXPECT_TRUE(Game::User_OnlyOne);
  EXPECT_EQ(plain().getText("save_Tank_mapID"), "Scene_ShipInRoom");

  getInOrOut();
  EXPECT_TRUE(shows("无法乘降"));

  ship.OutPos = {25, 5};
  getInOrOut();
  EXPECT_EQ(Game::Player_obj, Game::Player_tank_obj_Tag);
  EXPECT_LT(distance(Game::Player_Pos, {25, 5}), 0.5f);
  EXPECT_FALSE(Game::User_OnlyOne);
  EXPECT_EQ(plain().getFloat("save_Ship1_x"), kFirstBerth.place.x);
  EXPECT_EQ(plain().getText("TagOutDian_ID_Tank"), "OutDian_Scene_Ship_OutPos");
}

TEST(Adverts, OnlyAClipWatchedToTheEndPays) {
  startInYard();
  const auto ask = [] {
    UI_All::AllClose();
    Game::Game_OpenADS(0);
    runFrames(3);
    return adverts::isShowing();
  };
  EXPECT_FALSE(ask());  // the first request only finds a placement
  EXPECT_TRUE(shows("没有广告资源T_T"));
  EXPECT_EQ(InitializeAds::myPlacementId, "Rewarded_Android_Bidding");

  ASSERT_TRUE(ask());
  EXPECT_TRUE(Game::Stop);
  play("press \"跳过\"\nwait 0.2\nexpect no text \"跳过\"");
  EXPECT_EQ(Game_EventTimer::AdsWait_Finish, 0);

  Game_EventTimer::AdsWait_Finish = 18;
  for (const int watched : {19, 20}) {
    ASSERT_TRUE(ask());
    runSeconds(adverts::kClipSeconds + 1);
    EXPECT_EQ(Game_EventTimer::AdsWait_Finish, watched);
    EXPECT_FALSE(ask());  // too soon
    runSeconds(30);
  }
  EXPECT_FALSE(ask());  // the window is used up
}
