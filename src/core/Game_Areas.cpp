// Loading the area that is asked for, whenever there is none.
#include "core/Game.h"
#include "core/Game_Scene.h"
#include "core/Locations.h"
#include "core/view/MainCamera.h"
#include "dialogue/Script.h"
#include "engine/platform.h"
#include "engine/ui/controls.h"
#include "engine/upkeep.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "menus/counters/UI_2Jqv_Hotel.h"

namespace {

constexpr float kCoverSeconds = 0.5f;  // an area is never loaded sooner after the last one went

// "Ship1_inRoom" or "Ship2_<model>_inRoom"; other ships have no inside, and their names no template.
std::string shipInterior() {
  const int id = plain().getInt("User_ShipID");
  return id == Game::kRentedShipID ? join("Ship2_", plain().getInt("User_RentShipID"), "_inRoom")
                                   : join("Ship", id, "_inRoom");
}

std::string wantedAreaPath() {
  return areaPath(Game::TagScene_ID == "Scene_ShipInRoom" ? "Scene_" + shipInterior() : Game::TagScene_ID);
}

// The arrivals that are a place and no template.
std::optional<Vec2> placeOfSpecialArrival(const std::string& arrival) {
  static const std::map<std::string, const char*> storedUnder = {
      {"OutDian_FixedPointFax", "FixedPointFax_Csys_"},
      {"OutDian_Scene_Ship_OutPos", "save_Ship_OutPos_"},
      {"OutDian_Scene_Utatok1F_To_CarlaDesert4", "Utatok_Door_OutDian_"},
      {"OutDian_Scene_Apostle9_inRoom1F_To_UrDesert", "Apostle9_Door_V3_"},
  };
  static constexpr Vec2 quicksand[] = {
      {-8.1f, 29.9f}, {-33.7f, -7.4f}, {-22.4f, -23.5f}, {29.6f, 27.5f}, {11.9f, -16.5f}};

  if (const auto found = storedUnder.find(arrival); found != storedUnder.end()) return storedPlace(found->second);
  if (arrival == "OutDian_Scene_Ship_Pos") return Parking::ofShip(storedShipID()).place();
  if (arrival == "OutDian_Scene_UrDesert1_To_Quicksand") return anyOf(quicksand);
  if (arrival == "OutDian_Zero") return Vec2{};
  return std::nullopt;
}

}  // namespace

bool Location::exists() const {
  const bool aboard = area == "Scene_ShipInRoom";  // which one depends on the save
  return aboard ||
         (hasTemplate(areaPath(area)) && (hasTemplate(arrivalPath(arrival)) || placeOfSpecialArrival(arrival)));
}

void Game::ReScene() {
  InNight_alpha = 0;
  InSide_on = HumanFight_on = Safe_on = LimitOfVision = InShip_on = NoMap_on = User_Observer = false;
  TeamEmail_ApcCome = AirPollution_on = true;
  Tank_Or_Human = Weather_ID = 0;
}

void Game::awaitArea() {
  if (Scene_TagObj || InTown || UI_2Jqv_Hotel::Sleeping || TagScene_ID.empty() || TagOutDian_ID.empty()) return;
  if (PlayGame_on) {  // the player has walked on, and the cover hides the button that ends the game
    UI_fire::UI_open = PlayGame_on = false;
    UI_fire::ReTurn = true;
  }
  Scene_TagObj_PlayerOutdian = Null_V3;
  Scene_TagObj_Timer += frameTime();

  // The work is spread: the files are read in the background, the template is built in one frame, copied in another.
  const std::string path = wantedAreaPath();
  if (preparedArea != path) {
    if (hasTemplate(path) && !preload(path)) return;
    findTemplate(path);  // first: it may use the old one's files
    forgetTemplate(std::exchange(preparedArea, path));
  } else if (Scene_TagObj_Timer >= kCoverSeconds) {
    Scene_TagObj_Timer = 0;
    loadArea(findTemplate(path));
  }
}

void Game::loadArea(const Object* area) {
  GC_ReTurn();
  UI_fire::TownName_on = true;
  ReScene();
  applyWeather(true);
  decideTide();
  GetShip(TagScene_ID);
  Coordinates_X = Coordinates_Y = kNoCoordinates;

  const Game_Scene* settings = area ? area->find<Game_Scene>() : nullptr;
  const bool found = placeBody() && settings && !settings->Scene_Name.empty();
  if (found) {
    Scene_TagObj = instantiate(*area, {});
    setUpArea();
  } else if (TagScene_ID == kHomeArea && TagOutDian_ID == kHomeArrival) {
    endWithoutHome();
  } else {
    const std::string lost = "位置丢失！快呼叫信使！";
    note(lost);
    UI_All::Tip(UI_All::Color_Red + lost);
    RePos();
  }
  PlayGame_on = false;
  ui::Joystick::releaseOnExit = false;
}

bool Game::placeBody() {
  if (const std::optional<Vec2> place = placeOfSpecialArrival(TagOutDian_ID)) {
    // A stored place outside the world would lose the body again after every load.
    const bool reachable = *place == withinSquare(*place, {}, kWorldReach);
    if (reachable) OutDianByV3(*place);
    return reachable;
  }
  const bool aboard = TagOutDian_ID == "OutDian_Scene_ShipInRoom";
  const Object* arrival = findTemplate(arrivalPath(aboard ? "OutDian_" + shipInterior() + "_To_Out" : TagOutDian_ID));
  if (arrival) OutDian(*arrival);
  return arrival;
}

void Game::setUpArea() {
  Scene_TagObj->get<Game_Scene>().publish();
  TrainStation_ID = Transfer_ID = 0;
  applyWeather(false);
  MainCamera::LookAtTag(Null_V3);
  calmDown();
  IsSceneHit_on = false;
  UI_fire::KeyCode_ReTurn_on = true;
  Game_AllReTurn();
  if (!Dead) script::quests().arrival.run();

  if (BGM_ID != BGM_ID_Before)
    chooseAreaMusic();
  else
    rememberMusicPosition();
}

void Game::calmDown() {
  Player_Sniper = Boss_on = Noa_on = false;
  UI_fire::tip_on = true;
  UI_fire::tip_timer = 10;
  UI_fire::Tip_War_on = false;
}

// Every lost player is sent home; without one he would be lost for ever.
void Game::endWithoutHome() {
  reportFault(join("the home area ", kHomeArea, " or its arrival ", kHomeArrival,
                   " is missing from the data folder; the game cannot go on"));
  enable(false);
  platform::quit();
}
