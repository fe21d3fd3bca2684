// Putting the body somewhere, and remembering where the vehicles were left.
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "core/Game_ToScene.h"
#include "core/Locations.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/draw/text.h"
#include "hud/UI_fire.h"
#include "menus/counters/UI_2Jqv_TankTrailer.h"
#include "party/Game_Pet.h"
#include "party/Game_Team.h"
#include "vehicles/Berth.h"
#include "vehicles/Player_Ship.h"

namespace {

constexpr float kCellSize = 50;  // units of a cell of the world map

void parkTank(const Parking& parking, Vec2 place, const Object& hull, const Ref<Object>& turret) {
  parking.storePose(place, hull.angle());
  if (turret) plain().setFloat(parking.key("PaotaiRot"), turret->angle());
  parking.storePresentArea();
}

void storeKnownCoordinates(const Parking& parking) {
  if (Game::hasCoordinates()) parking.storeCoordinates({Game::Coordinates_X, Game::Coordinates_Y});
}

bool isShipID(int id) { return id >= 0 && id < Game::kShipSlots; }

}  // namespace

void Game::OutDian(const Object& arrival) {
  if (!Player_obj) return;
  const bool resumesVoyage = std::exchange(StartIsShip, false) && User_Num == kShip;
  if (resumesVoyage) {
    const Parking berth = Parking::ofShip(storedShipID());
    Player_obj->pose(berth.place(), plain().getFloat(berth.key("rot")));
  } else {
    if (const auto* ship = Player_obj->find<Player_Ship>())
      Parking::ofShip(ship->ID).storePose(arrival.place(), arrival.angle());
    Player_obj->pose(arrival.place(), arrival.angle());
    rollOff(arrival.angle());
  }
  arriveAt(arrival.place());
}

void Game::OutDianByV3(Vec2 place) {
  if (!Player_obj) return;
  StartIsShip = false;
  Player_obj->place(place);
  Move_TagPos = place;
  arriveAt(place);
}

void Game::arriveAt(Vec2 place) {
  if (auto* stats = Player_obj->find<RoleAttributes>()) stats->SavePos = place;
  Player_Pos = Player_obj->place();  // the new area starts before the next frame's upkeep
  Scene_TagObj_PlayerOutdian = place;
  OtherPosReTurn(place);
}

void Game::rollOff(float heading) {
  Running_ByOutDian_Rot = heading;
  Running_ByOutDian_timer = 1;
  BackUp = false;
  Running_OnClick = true;
  Move_TagPos = Null_V3;  // or it would drive on to a spot of before
}

void Game::OtherPosReTurn(Vec2 Pos) {
  GC_ReTurn_on = true;
  Game_Team::Apc_ComeBack_V3 = Pos;
  Game_Team::ReTurn = true;
  if (Game_Pet::User_Pet_Num == 0) return;
  Game_Pet::InTank_on = Game_Pet::ReTurn_on = true;
  Game_Pet::Apc_ComeBack_V3 = Pos;
}

void Game::SectorisePos(Vec2 centre, float distance, Vec2 returnPoint) {
  const bool leashed = centre != Null_V3;
  Sectorise_Pos = centre;
  Sectorise_Pos_Distance = leashed ? distance : 0;
  Sectorise_Pos_ReTurnCsys = leashed ? returnPoint : Null_V3;
  if (leashed && Player_obj) Player_obj->place(returnPoint);
}

void Game::ReTankPos_Save(Vec2 Pos) {
  if (Pos == Null_V3) return;
  const Parking parking("Tank");
  parkTank(parking, Pos, *Player_tank_obj_Tag, Player_tank_paotai_obj_Tag);
  storeKnownCoordinates(parking);
}

void Game::ReRentTankPos_Save(Vec2 Pos) {
  if (Pos == Null_V3 || !Player_RentTank_obj_Tag) return;  // it may have been given up since it was left
  parkTank(Parking("RentTank"), Pos, *Player_RentTank_obj_Tag, Player_RentTank_paotai_obj);
}

void Game::ReShipPos_Save(int User_ShipID, Vec2 Pos) {
  if (Pos == Null_V3 || !isShipID(User_ShipID) || !Player_Ship_all_Tag[User_ShipID]) return;
  const Object& ship = *Player_Ship_all_Tag[User_ShipID];
  const Parking berth = Parking::ofShip(User_ShipID);
  berth.storePose(ship.place(), ship.angle());
  berth.storePresentArea();
  storeKnownCoordinates(berth);
}

void Game::ShipAutoBack(int ID) {
  if (!isShipID(ID)) return;
  const int seconds = Berth::secondsHome(ID);
  Game_EventTimer::Ship_AutoBack_timer[ID] = seconds;
  plain().setInt(join("Ship", ID, "_AutoBack_timer"), seconds);
  plain().setInt(join("Ship", ID, "_AutoBack_on"), 1);
  Player_Ship_ReTurn = true;
}

void Game::bringShipsHome() {
  for (int id = 1; id < kShipSlots; ++id) {
    const std::string ship = join("Ship", id, "_");
    if (Game_EventTimer::Ship_AutoBack_timer[id] >= 1 || plain().getInt(ship + "AutoBack_on") != 1) continue;
    plain().setInt(ship + "AutoBack_on", 0);
    const Berth berth = Berth::of(id);
    berth.moor(id);
    GetShip(TagScene_ID);

    if (berth.area == TagScene_ID && !UI_NpcSay::NpcSay_on && distance(Player_Pos, object().place()) <= 10) {
      announceShip(id);
      MainCamera::LookAtTag(berth.place);
    }
    if (InShip_on && plain().getInt("User_ShipID") == id) {
      UI_NpcSay::Say(9083);
      UI_fire::Tip_War_text = "已抵达目标地点";
    }
  }
}

void Game::announceShip(int id) {
  const Player_Ship* ship = Player_Ship_all[id] ? Player_Ship_all[id]->find<Player_Ship>() : nullptr;
  const std::string name =
      text::literal(ship && !ship->Name.empty() ? ship->Name : secure().getText(join("Ship", id, "_Name")));
  IsFire ? UI_fire::Tip(UI_fire::Color_White, name + "抵达了", object().place(), 2)
         : UI_NpcSay::SayOn("（" + name + "抵达了）");
}

void Game::RePos() {
  User_Num = kOwnTank;
  plain().setInt("User_Num", kOwnTank);
  User_OnlyOne_State(false);
  for (int id = 0; id < kRentedShipID; ++id) {
    if (const Berth home = Berth::of(id); home.isSet())
      home.moor(id);
    else
      plain().setText(Parking::ofShip(id).key("mapID"), "");
  }
  giveUpRentals();
  UI_2Jqv_TankTrailer::clearOrder();  // he has his tank
  Game_ToScene::ToScene(kHomeArea, kHomeArrival, kByLand, kTown);
  UI_fire::UI_open = false;
}

// One character a cell, with a spare one at either end. A row that is too short counts as unexplored.
std::string Game::exploredRow(int row) {
  const std::string cells = plain().getText(join("OpenMap_Coordinates_List", row));
  return cells.size() > kMapColumns ? cells : std::string(kMapColumns + 2, '0');
}

void Game::Set_OpenMapCoordinates() {
  if (InSide_on || !hasCoordinates()) return;
  const int row = clamp(toInt(Coordinates_Y + 61 + Player_Pos.y / kCellSize), 1, kMapRows);
  const int column = clamp(toInt(Coordinates_X + 81 + Player_Pos.x / kCellSize), 1, kMapColumns);
  std::string& cells = OpenMap_Coordinates_List[row] = exploredRow(row);
  cells[column] = '1';
  plain().setText(join("OpenMap_Coordinates_List", row), cells);
}

// The engine frees what is removed by itself; all that is left to do is to have the debris remove itself.
void Game::GC_ReTurn() { GC_ReTurn_on = true; }
