#include "areas/seas/Map_ShipInRoom.h"

#include <algorithm>

#include "combat/hit/RoleAttributes.h"
#include "core/ClockText.h"
#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "core/Game_ToScene.h"
#include "core/Locations.h"
#include "core/Pacing.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Notices.h"
#include "menus/VehicleView.h"
#include "party/Game_Team.h"

COMPONENT(Map_ShipInRoom);

namespace {

// Marks the way out.
class Map_ShipOut : public Component {};
COMPONENT(Map_ShipOut);

class CabinStairs : public Component {
 public:
  void contactBegin(const Contact& contact) override {
    if (Game::Player_obj == contact.object && Game::InShip_on && !Game::InTown) Map_ShipInRoom::goOnDeck();
  }
};
COMPONENT(CabinStairs);

bool hasDriverInTeam() {
  return std::ranges::any_of(Game_Team::Apc, [](const Ref<Object>& member) {
    const RoleAttributes* stats = statsOf(member);
    return stats && stats->IsMechanics;
  });
}

}  // namespace

void Map_ShipInRoom::goOnDeck() {
  const int ship = plain().getInt("User_ShipID");
  const Location deck{Parking::ofShip(ship).area(), "OutDian_Scene_Ship_Pos"};
  if (isShipSailingHome(ship)) return notice::warn("自动返航中，无法操作");
  if (!deck.exists()) return UI_All::Tip("地图未开放，请等待后续更新");
  Game::InShip_on = UI_fire::UI_open = false;
  Game::User_Num = kShip;
  Game::User_OnlyOne_State(true);
  Game_ToScene::ToScene(deck.area, deck.arrival, kByLand, kArea);
}

void Map_ShipInRoom::fields(Fields& f) {
  f("Outdian", Outdian);
  f("TankPos", TankPos);
  f("Warning_obj", Warning_obj);
  f("Baozha_obj", Baozha_obj);
  f("hitdian", hitdian);
}

void Map_ShipInRoom::validate(Problems& problems) {
  problems.require(bool(Outdian), "a cabin needs its Outdian");
  problems.require(!TankPos.empty() && TankPos.size() <= TeamTank_obj.size(), "a hold has one to four spots");
}

void Map_ShipInRoom::started() {
  ID = storedShipID();
  readShip();
  Game::User_OnlyOne_State(false);
  StartRot_z = plain().getFloat(Parking::ofShip(ID).key("rot"));
  object().angle(StartRot_z);
  if (hasDriverInTeam()) Game_Team::TankOffApc("AllDown");
  stowVehicle();
}

void Map_ShipInRoom::readShip() {
  Temp_ShipHpMax = plain().getInt(key("HpMax"), kMostCount);
  Temp_ShipSpMax = plain().getInt(key("SpMax"), kMostCount);
  Temp_ShipHp = std::min(plain().getInt(key("Hp"), kMostCount), Temp_ShipHpMax);
  Temp_ShipSp = std::min(plain().getInt(key("Sp"), kMostCount), Temp_ShipSpMax);

  const auto nameOf = [&](std::string_view part) { return plain().getText(plain().getText(key(part)) + "_Name"); };
  for (int slot = 0; slot < std::ssize(Name_Weapon); ++slot) Name_Weapon[slot] = nameOf(join("Id_Weapon", slot));
  Name_Cpu = nameOf("Id_Cpu");
  Name_Power = nameOf("Id_Power");
}

void Map_ShipInRoom::stowVehicle() {
  for (const int body : {kOwnTank, kRentedTank}) {
    const Parking hold(locationNameOf(body));
    if (Game::User_Num != body && hold.area() != Game::TagScene_ID) continue;
    Game::User_Num = kHunter;
    TeamTank_obj[0] = body == kOwnTank ? Game::Player_tank_obj_Tag : Game::Player_RentTank_obj_Tag;
    hold.storePose(TankPos[0]->place(), TankPos[0]->angle());
    plain().setFloat(hold.key("PaotaiRot"), TankPos[0]->angle());
    hold.storePresentArea();
    return;
  }
}

void Map_ShipInRoom::frame() {
  if (!Game::InShip_on) return;  // he is on the stairs, and the ship keeps its own books again
  if (!Outdian_on && Game::Player_obj) {
    Outdian_on = true;
    Game::Player_obj->pose(Outdian->place(), Outdian->angle());
    Game::Running_ByOutDian_Rot = Outdian->angle();
    Game::OtherPosReTurn(Outdian->place());
  }
  fetchTeamVehicles();
  lashVehicles();

  const bool ticks = hasPassed(SpHpUp_timer, 1);
  if (ticks) {
    mendHull();
    AutoRepair();
  }
  showDamage(ticks);
  if (isShipSailingHome(ID)) sailHome();
}

void Map_ShipInRoom::fetchTeamVehicles() {
  for (std::size_t slot = 1; slot < TankPos.size(); ++slot) {
    const RoleAttributes* member = TeamTank_obj[slot] ? nullptr : statsOf(Game_Team::Apc[slot]);
    if (const int row = member ? Game_Team::rowOf(member->ID) : -1; row >= 0)
      TeamTank_obj[slot] = Game_Team::Static_Team_ApcTank_obj[row];
  }
}

void Map_ShipInRoom::lashVehicles() const {
  for (std::size_t spot = 0; spot < TankPos.size(); ++spot) {
    RoleAttributes* stats = statsOf(TeamTank_obj[spot]);
    if (!stats) continue;
    Object& vehicle = stats->object();
    vehicle.activate(true);
    vehicle.pose(TankPos[spot]->place(), TankPos[spot]->angle());
    vehicle.get<Body>().kind = Body::Kind::Kinematic;
    stats->SavePos = vehicle.place();
    stats->Debuff_TankNoDown_on = true;
    stats->On = false;
  }
}

void Map_ShipInRoom::releaseVehicles() const {
  for (const Ref<Object>& vehicle : TeamTank_obj) {
    RoleAttributes* stats = statsOf(vehicle);
    if (!stats) continue;
    stats->On = true;
    stats->Debuff_TankNoDown_on = false;
    vehicle->get<Body>().kind = Body::Kind::Dynamic;
  }
}

void Map_ShipInRoom::destroyed() {
  releaseVehicles();
  if (Game::Main_Camera_obj) Game::Main_Camera_obj->angle(0);
}

// What is whole is not written, and so neither is a value that was never stored.
void Map_ShipInRoom::mendHull() const {
  const auto mend = [&](int& value, int by, int most, const char* property) {
    if (value >= most) return;
    value = clamp(value + by, 0, most);
    plain().setInt(key(property), value);
  };
  mend(Temp_ShipHp, Temp_ShipHpMax / 1000, Temp_ShipHpMax, "Hp");
  if (Temp_ShipHp >= Temp_ShipHpMax) mend(Temp_ShipSp, randomInt(1, 5), Temp_ShipSpMax, "Sp");
}

void Map_ShipInRoom::AutoRepair() const {
  const auto mend = [&](std::string_view part) {
    const std::string durability = key(join("Naijiu_", part));
    plain().setInt(durability, clamp(plain().getInt(durability, 100), -1, 99) + 1);
  };
  for (int slot = 0; slot < std::ssize(Name_Weapon) && oneIn(5); ++slot) mend(join("Weapon_", slot));
  if (oneIn(5)) mend("Cpu");
  if (oneIn(5)) mend("Power");
}

void Map_ShipInRoom::showDamage(bool aSecondHasPassed) const {
  if (aSecondHasPassed && Baozha_obj && Temp_ShipHp < Temp_ShipHpMax / 20 && !hitdian.empty() && oneIn(3))
    instantiate(*Baozha_obj, anyOf(hitdian)->place());
  const double half = Temp_ShipHpMax * 0.5;
  if (Warning_obj && Temp_ShipHp != half) Warning_obj->activate(Temp_ShipHp < half);
}

void Map_ShipInRoom::sailHome() {
  AutoBack_RotCD += frameTime();
  Rot_z = turnToward(Rot_z, StartRot_z - AutoBack_Rot, AutoBack_RotSpeed * frameTime());
  if (Game::Main_Camera_obj) Game::Main_Camera_obj->angle(Rot_z);
  if (!hasPassed(AutoBack_ChenkTiemr, 1)) return;

  UI_fire::Tip_War_on = true;
  const int secondsLeft = Game_EventTimer::Ship_AutoBack_timer[ID];
  if (secondsLeft < 1) return;
  UI_fire::Tip_War_text = "自动返航中：" + clockText(secondsLeft);
  setCourse(secondsLeft);
}

// It wanders on the open sea, and swings into its berth in the last half minute.
void Map_ShipInRoom::setCourse(int secondsLeft) {
  if (secondsLeft < 30) {
    AutoBack_Rot = plain().getFloat(key("StartRot_z"));
    AutoBack_RotSpeed = float(30 - secondsLeft) * 0.25f + 3;
    return;
  }
  AutoBack_RotSpeed = 1.5f;
  if (AutoBack_RotCD < 5) return;
  AutoBack_Rot = StartRot_z + float(randomInt(-180, 180));
  AutoBack_RotCD = float(randomInt(-5, 2));
}
