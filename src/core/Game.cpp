// The start of a world, and the refresh that everybody asks for. The rest of Game stands in the files Game_*.cpp.
#include "core/Game.h"

#include "areas/objects/Map_Apc_Open.h"
#include "core/Locations.h"
#include "core/SpecificObject_all.h"
#include "core/Version.h"
#include "dialogue/FeederTask_all.h"
#include "engine/platform.h"
#include "engine/ui/containers.h"
#include "hero/Player_1.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Human_Weapon_all.h"
#include "items/Player_Chassis.h"
#include "items/Player_Cpu.h"
#include "items/Player_Power.h"
#include "menus/UI_2Jqv_Items.h"
#include "menus/counters/UI_2Jqv_Hunter.h"
#include "menus/popups/UI_3Jqv_HumanWeapon.h"
#include "menus/popups/UI_3Jqv_SkillList.h"
#include "party/Game_Hunter.h"
#include "party/Game_Pet.h"
#include "party/Game_Team.h"
#include "party/Game_TeamEmail.h"
#include "save/StoredSettings.h"
#include "vehicles/Player.h"
#include "vehicles/Player_RentTank.h"
#include "vehicles/Player_Replace.h"
#include "vehicles/Player_Tow.h"

COMPONENT(Game);

namespace {

void resetBlackboard() {
  Game::InTown = Game::Stop = Game::OnGrid = Game::BulletTime_on = Game::PlayGame_on = Game::Dead = false;
  Game::InSide_on = Game::Safe_on = Game::HumanFight_on = Game::InShip_on = false;
  Game::User_OnlyOne = Game::User_Observer = false;
  Game::Boss_on = Game::Noa_on = Game::RareFight_on = Game::EliteFight_on = false;
  Game::SectorisePos(Game::Null_V3, 0, Game::Null_V3);
  Game::Scene_TagObj_PlayerOutdian = Game::Null_V3;
  Game::InstantaneousReaction_PlayerValue = Game::kFullReaction;
  Game::SeeOut = 40;
  Game::ApcTeamSeeOut = 14;
  Game::Game_Def = 100;
  Game::Npc_DestroyTimer = 15;
}

void readSettings() {
  Game::RollValue = plain().getInt("Game_RollValue");
  Game::Player_Name = secure().getText("Name");
  Game::User_Num = plain().getInt("User_Num");
  Game::KeyCode_8Dir = plain().getInt("KeyCode_8Dir");

  const bool touch = platform::hasTouchScreen();
  const int stored = plain().getInt("KeyCode_Num", -1);
  Game::KeyCode_Num = stored >= kTapToMove && stored <= kKeyboard ? stored : touch ? kJoystick : kKeyboard;
  if (touch && Game::KeyCode_Num == kKeyboard) {  // the keyboard may be gone by now
    Game::KeyCode_Num = kTapToMove;
    plain().setInt("KeyCode_Num", kTapToMove);
  }
}

// Older releases could leave a tombstone in no area, and its hunter stranded. The first start of this one brings him
// home as after a death.
void repairVersion() {
  if (platform::version() != "5.0.133" || plain().getInt("VersionRepair_50133") != 0) return;
  plain().setInt("VersionRepair_50133", 1);
  plain().setInt("Dead_save", 1);
  plain().erase("Tombstone_FeederTask_00006_MapID");
}

void recoverFromDeath() {
  if (plain().getInt("Dead_save") == 0) return;
  plain().setInt("Dead_save", 0);
  Game::User_Num = kOwnTank;
  plain().setInt("User_Num", kOwnTank);
  plain().setInt("Hp", 99'999'999);  // the bodies cut these down to their maximum
  plain().setInt("Sp", 0);
  plain().setInt("Human_Hp", 9'999'999);
  Game_Team::RelieveApc("All", false);
  giveUpRentals();
}

// Puts the first model of a kind into that kind's first slot, and names the slot.
std::string giveStartingPart(const char* kind) {
  const std::string part = join("TankWeaponList_", kind, "0");
  secure().setText(part + "_Id", join(kind, "1"));
  secure().setInt(part + "_Lv", 0);
  plain().setText(join("Use_", kind, "_0"), part);
  return part;
}

void giveStartingKit() {
  const struct {
    const char* kind;
    int shells, layout;
  } weapons[] = {{"Zhupao", 3, 1}, {"Fupao", 560, 1}, {"Se", 1, 2}};
  for (int mount = 0; const auto& weapon : weapons) {
    const std::string part = giveStartingPart(weapon.kind);
    secure().setInt(part + "_Bullet", weapon.shells);
    secure().setInt(part + "_Naijiu", 100);
    plain().setText(join("Player_WeaponList_", mount), part);
    plain().setInt(join("Player_WeaponList_", mount++, "_SetPos"), weapon.layout);
  }
  for (const char* kind : {"Cpu", "Power"}) secure().setInt(giveStartingPart(kind) + "_Naijiu", 100);

  const std::string chassis = giveStartingPart("Chassis");
  secure().setInt(chassis + "_UseExp_Lv", 1);
  secure().setInt(chassis + "_UseExp_Timer", 0);
  secure().setText(chassis + "_CanSetWeaponPos", "123");
}

// Until the first town is known every start begins the prologue anew; this is its only refill.
void beginPrologue() {
  Game::TagScene_ID = "Scene_Start";
  Game::TagOutDian_ID = "OutDian_Scene_Start_To_Out";
  Game::User_Num = kOwnTank;
  giveStartingKit();
}

// The save remembers the newest version that has run on it.
void recordVersion() {
  const std::string& version = platform::version();
  const std::string stored = secure().getText("AppVersionID");
  if (!version.empty() && (stored.empty() || versionNumbers(version) > versionNumbers(stored)))
    secure().setText("AppVersionID", version);
}

}  // namespace

Game::Game() {
  for (const auto& [name, track] : kTracks) this->*track = name;
}

void Game::fields(Fields& f) {
  f("Main_Camera_objTag", Main_Camera_objTag);
  f("Player_tank_obj", Player_tank_obj);
  f("Player_tank_paotai_obj", Player_tank_paotai_obj);
  f("Player_human_obj", Player_human_obj);
  f("Player_null_obj", Player_null_obj);
  f("Player_human_Young_obj", Player_human_Young_obj);
  f("Player_human_Young2_obj", Player_human_Young2_obj);
  f("Player_human_Young3_obj", Player_human_Young3_obj);
  f("Player_RentTank_obj", Player_RentTank_obj);
  f("Player_Ship_obj", Player_Ship_obj);
  f("Player_RentShip_all", Player_RentShip_all);
  f("Zhupao_obj", Zhupao_obj);
  f("Fupao_obj", Fupao_obj);
  f("Se_obj", Se_obj);
  f("SeeValue_obj", SeeValue_obj);
  f("Sniper_line_obj", Sniper_line_obj);
  f("Sniper_LockTag_obj", Sniper_LockTag_obj);
  f("Sniper_MySelf_obj", Sniper_MySelf_obj);
  f("Time_RadialBlur_obj", Time_RadialBlur_obj);
  f("LimitOfVision_Tank_obj", LimitOfVision_Tank_obj);
  f("LimitOfVision_Human_obj", LimitOfVision_Human_obj);
  f("Null_obj", Null_obj);
  f("InNight_heidi", InNight_heidi);
  f("Weather_obj", Weather_obj);
  f("User_Observer_Camera_Pos", User_Observer_Camera_Pos);
  for (const auto& [name, track] : kTracks) f(name, this->*track);
  f("BGM_MapWorldNight", BGM_MapWorldNight);
}

void Game::started() {
  resetBlackboard();
  if (Main_Camera_objTag) Main_Camera_obj = Main_Camera_objTag;
  readSettings();
  takeBodies();
  repairVersion();
  recoverFromDeath();
  readLocation();
  for (int row = 1; row <= kMapRows; ++row) OpenMap_Coordinates_List[row] = exploredRow(row);
  if (secure().getInt("Town_Save_Lado") == 0) beginPrologue();
  GetPlayerObj();
  ReTurn = true;
  recordVersion();
  platform::verticalSync(false);
  platform::keepScreenAwake(true);
  platform::frameRateTarget(60);

  if (!Location::home().exists()) endWithoutHome();
}

// The next scene must not inherit a pause.
void Game::destroyed() { timeScale(1); }

void Game::takeBodies() {
  if (Player_tank_obj) {
    Player_tank_obj_Tag = Player_tank_obj;
    Player_tank_obj->activate(true);  // it starts after all main components, and finds its parts written
  }
  if (Player_tank_paotai_obj) Player_tank_paotai_obj_Tag = Player_tank_paotai_obj;
  Player_human_obj_Tag = Player_human_objTag = instantiate(*Player_human_obj, {});
  Player_RentTank_all_Tag = Player_RentTank_obj;
  Player_RentShip_all_Tag = Player_RentShip_all;
  Player_Ship_obj_all_Tag = Player_Ship_obj;
  Player_Ship_obj_all_Tag.resize(kShipSlots);
  Player_Ship_all.assign(kShipSlots, nullptr);
  Zhupao_obj_Tag = Zhupao_obj;
  Fupao_obj_Tag = Fupao_obj;
  Se_obj_Tag = Se_obj;
}

void Game::readLocation() {
  const std::string_view body = locationNameOf(User_Num);
  if (body.empty()) return;
  const Location location = Location::stored(body, Location::home());
  TagScene_ID = location.area;
  TagOutDian_ID = location.arrival;
  StartIsShip = User_Num == kShip;
  if (User_Num != kHunter) Game_Pet::InTank_on = true;
}

void Game::Game_AllReTurn() {
  ReTurn = Player_Ship_ReTurn = UI_fire::ReTurn = FeederTask_all::ReTurn = true;
  Player::ReTurn = Player_Cpu::ReTurn = Player_Power::ReTurn = Player_Chassis::ReTurn = Player_Replace::ReTurn = true;
  Player_1::ReTurn = Player_RentTank::ReTurn = Player_Tow::ReTurn = true;
  Game_Hunter::ReTurn = Game_TeamEmail::ReTurn = Human_Weapon_all::ReTurn = true;
  Map_Apc_Open::ReTurn = SpecificObject_all::ReTurn = true;
  UI_3Jqv_HumanWeapon::ReTurn = UI_2Jqv_Hunter::ReTurn = UI_3Jqv_SkillList::ReTurn = UI_All::ReTurn = true;
  UI_2Jqv_Items::ReTurn_State += 1;
  if (UI_2Jqv_Items::Grid_Tag2) UI_2Jqv_Items::Grid_Tag2->enable(true);
  if (!IsFire) Boss_on = Noa_on = false;
  UI_All::Panel_DepthMax = 0;
}

void Game::ScreenTab() { applyStoredScreenMode(); }

void Game::note(const std::string& text, int level) { UI_fire::Tip(UI_fire::Color_White, text, Player_Pos, level); }
