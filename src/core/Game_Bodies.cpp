// Who is played: choosing the body, the ships of an area, getting in and out.
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Locations.h"
#include "core/PlayerInTown.h"
#include "hero/Player_1.h"
#include "hud/Steering.h"
#include "hud/UI_fire.h"
#include "party/Game_Pet.h"
#include "party/Game_Team.h"
#include "vehicles/Player_RentTank.h"
#include "vehicles/Player_Ship.h"

namespace {

const char* const kShipExit = "OutDian_Scene_Ship_OutPos";
const char* const kHold = "Scene_ShipInRoom";

Ref<Object> makeBody(const Ref<Object>& from) { return from ? &instantiate(*from, {}) : nullptr; }
bool isPresent(const Ref<Object>& body) { return body && body->isActive(); }
// Inside a building those of the land around it, where the map has the player too.
Vec2 coordinatesOnTheMap() { return storedCoordinates("save_"); }

void useDoor(const char* note) {
  UI_fire::Say_opendoor_on = true;
  Game::note(note, 1);
}

void callPetToHeel() {
  Game_Pet::User_Pet_State_Num = 0;
  Game_Pet::ReTurn = true;
  if (Game_Pet::InTank_on) Game_Pet::ReTurn_on = true;
}

void board(Player_Ship& ship) {
  const int boarder = Game::User_Num;
  Game::User_Num = kShip;
  ship.Bridge_state = Player_Ship::kComingUp;
  plain().setInt("User_ShipID", ship.ID);
  plain().setInt("save_Ship_PlayerIn", boarder);
  Location{Game::TagScene_ID, "OutDian_Scene_Ship_Pos"}.store("Ship");
  Parking::ofShip(ship.ID).storeArea(Game::TagScene_ID, "-");
  Game_Team::TankOffApc(boarder == kHunter ? "AllDown" : "AllUp");
  if (boarder != kHunter) {
    const Parking hold(locationNameOf(boarder));
    hold.storePose({}, 0);
    plain().setFloat(hold.key("PaotaiRot"), 0);
    hold.storeArea(kHold, "船内");
    hold.storeCoordinates({});
    Game::User_OnlyOne_State(true);
  }
  useDoor("上船");
}

const Ref<Object>& landBody(int number) {
  return number == kOwnTank      ? Game::Player_tank_obj_Tag
         : number == kRentedTank ? Game::Player_RentTank_obj_Tag
                                 : Game::Player_human_obj_Tag;
}

// One place for all that a ship has set ashore: whoever is played last stands at it.
void storeShipExit(Vec2 place) {
  plain().setFloat("save_Ship_OutPos_x", place.x);
  plain().setFloat("save_Ship_OutPos_y", place.y);
}

void enterTank(int body) {
  Game::User_Num = body;
  // A rental may have been delivered far from where it was ordered.
  if (body == kRentedTank && Location::stored("RentTank").area != Game::TagScene_ID)
    Location::stored("Human").store("RentTank");
  // The ship may have landed elsewhere since it set this tank ashore.
  if (Location::stored(locationNameOf(body)).arrival == kShipExit) storeShipExit(landBody(body)->place());
  Parking(locationNameOf(body)).storeArea("", "-");
  useDoor("上车");
}

// A fight may have pushed it there. Whoever got out would be gone at once, and might never get back to it. Nobody need
// get back to a wreck.
bool isInGate(const Object& tank) {
  bool found = false;
  if (Game::Scene_TagObj && tank.get<RoleAttributes>().Hp > 0)
    Game::Scene_TagObj->eachBelow<PlayerInTown>([&](const PlayerInTown& gate) { found |= gate.reaches(tank); });
  return found;
}

// The hunter, if the vehicle that he came with is gone.
int whoGoesAshore() {
  for (const int vehicle : {kOwnTank, kRentedTank})
    if (plain().getInt("save_Ship_PlayerIn") == vehicle && landBody(vehicle) &&
        Parking(locationNameOf(vehicle)).area() == kHold)
      return vehicle;
  return kHunter;
}

// Whoever boarded the ship stands at its exit again.
void land(int boarder, const Player_Ship& ship) {
  const Ref<Object>& body = landBody(boarder);
  const std::string_view name = locationNameOf(boarder);
  Location{Location::stored("Ship").area, kShipExit}.store(name);
  Game::User_Num = boarder;
  body->place(ship.OutPos);
  if (boarder == kHunter) return;

  plain().setText(Parking(name).key("mapName"), UI_fire::Town_name);
  if (ship.OutPos_obj) body->angle(ship.OutPos_obj->angle());
}

void leaveShip(Player_Ship& ship) {
  if (ship.OutPos == Vec2{}) return Game::note("无法乘降", 1);

  const Parking berth = Parking::ofShip(ship.ID);
  berth.storePose(ship.object().place(), ship.object().angle());
  berth.storePresentArea();
  berth.storeCoordinates(coordinatesOnTheMap());
  storeShipExit(ship.OutPos);

  land(whoGoesAshore(), ship);
  Game_Team::TankOffApc("AllUp");
  Game::User_OnlyOne_State(false);
  callPetToHeel();
  Game::OtherPosReTurn(ship.OutPos);
  ship.OutPos = {};
  useDoor("下船");
}

}  // namespace

void Game::GetPlayerObj() {
  if (Dead) return;
  IsInDream_on = IsReactionTime_on = InstantaneousReaction_Useing = IsFire = Player_Sniper = false;

  if (const int id = storedTemplateID("User_RentTankID", Player_RentTank_all_Tag); id && !Player_RentTank_obj_Tag)
    Player_RentTank_obj_Tag = makeBody(Player_RentTank_all_Tag[id]);
  chooseShip();
  for (Ref<Object>* dreamer : {&Player_human_Young_objTag, &Player_human_Young2_objTag, &Player_human_Young3_objTag})
    destroy(std::exchange(*dreamer, nullptr));

  switch (User_Num) {
    case kOwnTank: Player_obj = Player_tank_obj; break;
    case kHunter: Player_obj = Player_human_objTag; break;
    case kRentedTank: Player_obj = Player_RentTank_obj_Tag; break;
    case kFirstDreamer: Player_obj = Player_human_Young_objTag = makeBody(Player_human_Young_obj); break;
    case kSecondDreamer: Player_obj = Player_human_Young2_objTag = makeBody(Player_human_Young2_obj); break;
    case kThirdDreamer: Player_obj = Player_human_Young3_objTag = makeBody(Player_human_Young3_obj); break;
    case kShip:
      if (!Player_Ship_obj_Tag) {
        User_Num = kOwnTank;
        break;
      }
      User_OnlyOne_State(true);
      Player_obj = Player_Ship_obj_Tag;
      break;
    default:
      if (!Player_null_objTag) Player_null_objTag = makeBody(Player_null_obj);
      Player_obj = Player_null_objTag;
      return;
  }
  // A dreamer is never stored: after a restart the sleeper is awake.
  IsInDream_on = locationNameOf(User_Num).empty();
  if (!IsInDream_on) plain().setInt("User_Num", User_Num);
}

void Game::chooseShip() {
  const int id = storedShipID();
  if (id == 0) return;
  if (!Player_Ship_all[id])
    Player_Ship_all[id] = makeBody(id == kRentedShipID ? Player_RentShip_all_Tag[plain().getInt("User_RentShipID")]
                                                       : Player_Ship_obj_all_Tag[id]);
  Player_Ship_obj_Tag = Player_Ship_all[id];
}

void Game::GetShip(const std::string& Ship_Scene_ID) {
  for (int id = 0; id < kRentedShipID; ++id) {
    const Ref<Object> model = Player_Ship_obj_all_Tag[id];
    if (!model || Player_Ship_all[id]) continue;
    const Parking berth = Parking::ofShip(id);
    std::string area = berth.area();
    if (!Player_Ship_CheckByStart && !area.empty() && !(isAreaID(area) && hasTemplate(areaPath(area)))) {
      area.clear();
      plain().setText(berth.key("mapID"), "");
    }
    if (area.empty()) area = model->get<Player_Ship>().StartMap;
    if (area == Ship_Scene_ID) Player_Ship_all[id] = makeBody(model);
  }
  Player_Ship_CheckByStart = true;

  const int rented = storedTemplateID("User_RentShipID", Player_RentShip_all_Tag);
  if (rented == 0 || Player_Ship_all[kRentedShipID]) return;
  if (Parking::ofShip(kRentedShipID).area() == Ship_Scene_ID)
    Player_Ship_all[kRentedShipID] = makeBody(Player_RentShip_all_Tag[rented]);
  // The rented ship has no template of its own: those who look for one get the ship itself.
  Player_Ship_obj_all_Tag[kRentedShipID] = Player_Ship_all[kRentedShipID];
}

void Game::refreshShips() {
  if (!std::exchange(Player_Ship_ReTurn, false)) return;
  GetShip(TagScene_ID);
  for (const Ref<Object>& ship : Player_Ship_all)
    if (ship) ship->get<Player_Ship>().ReTurn = true;
}

void Game::User_OnlyOne_State(bool State) {
  User_OnlyOne = State;
  Game_Team::ReTurn = Game_Pet::ReTurn = Game_Pet::ReTurn_on = true;
  if (!State && Player_obj) OtherPosReTurn(Player_obj->place());
}

void Game::leaveTank() {
  if (!isPresent(Player_human_obj_Tag)) return;
  const std::string_view vehicle = locationNameOf(User_Num);
  if (User_Num == kOwnTank) {
    if (Player_tank_obj_Tag->get<RoleAttributes>().Hp < 1) return;
    ReTankPos_Save(Player_tank_obj_Tag->place());
    Location::stored(vehicle, Location::home()).store("Human");
  } else {
    if (Player_RentTank_obj_Tag) ReRentTankPos_Save(Player_RentTank_obj_Tag->place());
    Location::stored(vehicle).store("Human");
  }
  Parking(vehicle).storeCoordinates(coordinatesOnTheMap());
  User_Num = kHunter;
  Player_1::own()->climbOutOf(*Player_obj);
  callPetToHeel();
  useDoor("下车");
}

void Game::getInOrOut() {
  if (!std::exchange(Tab_OffOn, false)) return;
  if (User_Num == kShip) {
    leaveShip(Player_obj->get<Player_Ship>());
    noticeBodyChange();  // which would stop a tank that is rolling down the ramp
    if (inTank()) rollOff(Player_obj->angle());
    return;
  }
  if (!inTank() && User_Num != kHunter) return;

  if (!IsRideUse_obj) {
    if (!inTank()) return;
    return isInGate(*Player_obj) ? note("无法乘降", 1) : leaveTank();
  }
  if (User_Num == kHunter) Game_Pet::User_Pet_State_Num = 0;
  if (auto* ship = IsRideUse_obj->find<Player_Ship>())
    board(*ship);
  else if (User_Num == kHunter && IsRideUse_obj == Player_tank_obj)
    enterTank(kOwnTank);
  else if (User_Num == kHunter && IsRideUse_obj->find<Player_RentTank>())
    enterTank(kRentedTank);
}

// A body that has vanished is looked for again; when that fails, or the area is none, the tank is at the last town.
void Game::recoverBody() {
  if (Player_Pos.x > kOutOfWorld || !isPresent(Player_obj)) {
    GetPlayerObj();
    Scene_TagObj = nullptr;
  }
  if (InShip_on) User_Num = kHunter;
  if (isPresent(Player_obj) && isAreaID(TagScene_ID) && !TagOutDian_ID.empty()) return;

  const Location town = Location::lastTown();
  User_Num = kOwnTank;
  TagScene_ID = town.area;
  TagOutDian_ID = town.arrival;
  town.store("Human");
  town.store("Tank");
  Parking::ofShip(storedShipID()).storeArea("", "-");
  GetPlayerObj();
  Scene_TagObj = nullptr;
}

void Game::noticeBodyChange() {
  static bool sawThroughPet = false;
  const bool changesEyes = std::exchange(sawThroughPet, Pet_UseSee_on) != Pet_UseSee_on;
  if (changesEyes) Running_OnClick = false;
  followGrip(changesEyes || User_Num != User_NumBefore);
  if (User_Num != User_NumBefore) {
    User_NumBefore = User_Num;
    IsRideUse_obj = TagLock_NpcObj = IsScene_Catch_obj = IsUse_obj = nullptr;
    User_Observer = BackUp = Running_OnClick = false;
    Running_ByOutDian_timer = 0;
    GetPlayerObj();
    Game_AllReTurn();
  }
  if (User_Num == kShip && !User_OnlyOne) User_OnlyOne_State(true);
}
