#include "core/Game_Scene.h"

#include "areas/objects/Map_NewGrey_Lift.h"
#include "areas/seas/Map_ShipInRoom.h"
#include "combat/aim/Sides.h"
#include "core/behaviours/Lifetimes.h"
#include "engine/draw/text.h"
#include "hud/UI_fire.h"
#include "menus/popups/UI_Scene_Lift.h"

COMPONENT(Game_Scene);

namespace {

// Inside a walking fortress the view is turned like the fortress.
float cameraRoll(const std::string& area) {
  if (area.starts_with("Scene_Apostle9_inRoom")) return 180 - plain().getFloat("Apostle9_V3_rotZ", 57.74102f);
  if (area.starts_with("Scene_Utatok")) return 180 - plain().getFloat("Utatok_Rot_z", 70);
  return 0;
}

void sortScenery(Object& object) {
  if (!object.isActive()) return;
  const int layer = object.layer();
  if (layer != Layer::Effect && layer != Layer::Gap) {
    if (object.tag() == Tag::Scene) object.layer(Layer::Scenery);
    if (object.tag() == Tag::SceneEdge && layer != Layer::Shore) object.layer(Layer::AreaEdge);
  }
  for (Object* child : object.children()) sortScenery(*child);
}

}  // namespace

void Game_Scene::fields(Fields& f) {
  f("Scene_Name", Scene_Name);
  f("InSide_on", InSide_on);
  f("Safe_on", Safe_on);
  f("HumanFight_on", HumanFight_on);
  f("Tank_Or_Human", Tank_Or_Human);
  f("Coordinates_X", Coordinates_X);
  f("Coordinates_Y", Coordinates_Y);
  f("BGM_ID", BGM_ID);
  f("LimitOfVision", LimitOfVision);
  f("AirPollution_on", AirPollution_on);
  f("NoMap_on", NoMap_on);
  f("Set_LiftFnum", Set_LiftFnum);
  f("IsInDream_on", IsInDream_on);
  f("InNight_alpha", InNight_alpha);
  f("InShip_on", InShip_on);
  f("TeamEmail_ApcCome", TeamEmail_ApcCome);
  f("Weather_ID", Weather_ID);
}

void Game_Scene::validate(Problems& problems) {
  problems.require(!Scene_Name.empty(), "an area without a Scene_Name counts as missing");
  problems.require(object().find<DestroyByInTown>(), "an area without a DestroyByInTown is never unloaded");
}

void Game_Scene::publish() const {
  Game::InSide_on = InSide_on;
  Game::Safe_on = Safe_on;
  Game::HumanFight_on = HumanFight_on;
  Game::Tank_Or_Human = Tank_Or_Human;
  Game::InShip_on = InShip_on;
  Game::BGM_ID = BGM_ID;
  Game::LimitOfVision = LimitOfVision;
  Game::AirPollution_on = AirPollution_on;
  Game::NoMap_on = NoMap_on;
  Game::IsInDream_on = IsInDream_on;
  Game::InNight_alpha = InNight_alpha;
  Game::TeamEmail_ApcCome = TeamEmail_ApcCome;
  Game::Weather_ID = Weather_ID;
  Game::Coordinates_X = Coordinates_X;
  Game::Coordinates_Y = Coordinates_Y;
  if (Set_LiftFnum != 0) UI_Scene_Lift::Set_F_Num(Set_LiftFnum);
}

void Game_Scene::started() {
  UI_fire::TownName_on = true;
  UI_fire::Town_name = Scene_Name;
  publish();
  if (Game::hasCoordinates()) {
    plain().setFloat("save_Coordinates_X", Coordinates_X);
    plain().setFloat("save_Coordinates_Y", Coordinates_Y);
  }

  const std::string& area = object().name;
  if (Game::Main_Camera_obj) Game::Main_Camera_obj->angle(cameraRoll(area));
  if (area == "Scene_NewGrey_inRoom") Game::BGM_ID = plain().getInt("Apc_Lina_on") == 0 ? 4 : 3;
  if (area == "Scene_BartMilitaryBase_Lift" && plain().getInt("FeederTask_00034_Save") <= 8)
    if (auto* lift = object().find<Map_NewGrey_Lift>()) lift->CanUser = false;
  if (object().find<Map_ShipInRoom>()) {
    const std::string ship = secure().getText(join("Ship", plain().getInt("User_ShipID"), "_Name"));
    UI_fire::Town_name = (ship.empty() ? "船" : text::literal(ship)) + "内";
  }

  sortScenery(object());
  // Only under a roof do walls reach as high as a flyer.
  for (const int layer : {Layer::Scenery, Layer::Effect}) layersMeet(Layer::Sky, layer, InSide_on);
}
