#include "core/Game_ToScene.h"

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Locations.h"
#include "core/Pacing.h"
#include "engine/ui/controls.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "menus/UI_2Jqv.h"
#include "menus/popups/UI_3Jqv_Tab_OffOn.h"
#include "party/Game_Pet.h"
#include "party/Game_Team.h"
#include "vehicles/Player_Ship.h"
#include "vehicles/Player_Tow.h"

COMPONENT(Game_ToScene);

namespace {

std::string warningOnArrival;  // a floating text raised now would go with the old area

void flash() {
  if (Game_ToScene::OutDream_obj) instantiate(*Game_ToScene::OutDream_obj, {});
}

// A member without stats glows as wide as the one before it.
void surroundWithGlow(const Ref<Object>& member, int& size) {
  if (!member) return;
  if (auto* stats = member->find<RoleAttributes>()) {
    stats->ImmuneCaught(4);
    size = stats->BodySize;
    if (member == Game::Player_obj) stats->AirFall_SceneID.clear();
  }
  Object& glow = instantiate(*Game_ToScene::FixedEffect_obj, member->place(), member->angle());
  glow.localScale(float(size));
  glow.parent(member.get());
}

void beginTeleport() {
  int size = 1;
  for (const Ref<Object>& member : {Game::Player_obj, Game_Pet::Pet_obj_Tag, Game_Team::Apc[1], Game_Team::Apc[2],
                                    Game_Team::Apc[3], Game_Team::Apc_SlaveGirl, Game_Team::Apc_SlaveBoy})
    surroundWithGlow(member, size);
  size = 1;
  if (Game::Player_obj == Game::Player_tank_obj_Tag) surroundWithGlow(Player_Tow::Tank_Tow_obj, size);
}

// The hunter goes wherever he is driven; a vehicle only where it fits.
void storeTravellers(const Location& target, int passage) {
  const std::string_view body = locationNameOf(Game::User_Num);
  if (Game_ToScene::User_Num == kOnFootOnly && Game::User_Num == kHunter) target.store("Human");
  if (body.empty() || Game::IsInDream_on || (passage != kByLand && Game::User_Num != kShip)) return;

  target.store("Human");
  target.store(body);
  if (Game::inTank()) Parking(body).storePresentArea();
  if (Game::User_Num != kShip) return;
  // A voyage is resumed at the ship's stored place, which must lie in its stored area.
  const Parking spot = Parking::ofShip(storedShipID());
  spot.storePresentArea();
  if (const Object* arrival = findTemplate(arrivalPath(target.arrival)))
    spot.storePose(arrival->place(), arrival->angle());
}

// Refusing is the gates' business: here the change goes on all the same.
void warnOfWrongBody(const std::string& area) {
  warningOnArrival.clear();
  if (!Game::Player_obj) return;
  const auto* stats = Game::Player_obj->find<RoleAttributes>();
  if (Game_ToScene::User_Num == kOnFootOnly && Game::inTank() && stats && stats->IsMechanics)
    warningOnArrival = "请下车，否则无法进入";
  // A dream is entered as if by ship, so that no body's place is stored.
  if (Game_ToScene::User_Num == kShipsOnly && !Game::Player_obj->find<Player_Ship>() &&
      !area.starts_with("Scene_Dream"))
    warningOnArrival = "仅船舰通行，其他无法进入";
}

}  // namespace

void Game_ToScene::fields(Fields& f) {
  f("OutDream_obj_tag", OutDream_obj_tag);
  f("FixedEffect_obj_tag", FixedEffect_obj_tag);
}

void Game_ToScene::started() {
  IsFixed = false;
  warningOnArrival.clear();
  OutDream_obj = OutDream_obj_tag;
  FixedEffect_obj = FixedEffect_obj_tag;
}

bool Game_ToScene::isUnderWay() { return Game::InTown || UI_fire::ToNextScene_heidi_on; }

void Game_ToScene::ToScene(const std::string& scene, const std::string& arrival, int passage, int destination) {
  if (scene.empty() || arrival.empty()) return;
  TagScene_ID = scene;
  TagOutDian_ID = arrival;
  User_Num = passage;
  TownOrScene = destination;
  if (!IsFixed) {
    Wait_timer = 0;
    return GoScene(TagScene_ID, TagOutDian_ID, User_Num, TownOrScene);
  }
  if (Game::InTown) Wait_timer = 2;  // nobody sees the effect from a town's page
  beginTeleport();
}

void Game_ToScene::frame() {
  if (!warningOnArrival.empty() && !isUnderWay()) Game::note(std::exchange(warningOnArrival, {}));
  if (!IsFixed || Game::Dead || !hasPassed(Wait_timer, 1)) return;
  IsFixed = Game::User_Observer = false;
  if (TagScene_ID.empty()) return Game::note("坐标丢失，无法传送");

  // Behind a town's page the area is about to be entered anew, so even a spot in the same one needs its own arrival.
  if (!IsPointFax || Game::InTown || Game::TagScene_ID != TagScene_ID) {
    flash();
    GoScene(TagScene_ID, TagOutDian_ID, User_Num, TownOrScene);
  }
  if (std::exchange(IsPointFax, false)) {
    Game::Player_obj->place(storedPlace("FixedPointFax_Csys_"));
    Game::OtherPosReTurn(Game::Player_obj->place());
  }
}

void Game_ToScene::GoScene(const std::string& scene, const std::string& arrival, int passage, int destination) {
  const Location target{scene, arrival};
  Game::TagScene_ID = target.area;
  Game::TagOutDian_ID = target.arrival;
  Game::ReScene();
  if (destination == kTown) target.store("Now");
  storeTravellers(target, passage);
  warnOfWrongBody(target.area);

  if (TownOrScene != kTown && Game::TrainStation_ID == 0 && Game::Transfer_ID == 0) UI_fire::To_on = true;
  Game::InTown = UI_fire::ToNextScene_heidi_on = true;
  Game::calmDown();
  Game::IsFire = Game::RareFight_on = Game::EliteFight_on = Game::Running_OnClick = false;
  Game::BGM_specificID.clear();
  Game::SectorisePos(Game::Null_V3, 0, Game::Null_V3);
  Game::Collecton_obj = Game::IsScene_Catch_obj = nullptr;

  ui::Joystick::releaseOnExit = true;
  UI_2Jqv::on = UI_3Jqv_Tab_OffOn::on = false;
  Game::Game_AllReTurn();
}

void Game_ToScene::OutDream() {
  UI_All::OpenOrClose_UI(UI_All::OutDream, false);  // he may die or arrive while he is being asked
  flash();
  Game::User_Num = plain().getInt("User_Num");
  if (locationNameOf(Game::User_Num).empty()) Game::User_Num = kOwnTank;
  const Location bed = Location::stored(locationNameOf(Game::User_Num), Location::lastTown());
  ToScene(bed.area, bed.arrival, Game::inTank() ? kByLand : Game::User_Num == kShip ? kShipsOnly : kOnFootOnly, kArea);
}
