// The words with which ships, their mechanics and the harbours' berths speak.
#include "areas/seas/Map_ShipInRoom.h"
#include "areas/seas/Scene_Whart_SavePos.h"
#include "core/Game_EventTimer.h"
#include "dialogue/Vocabulary.h"
#include "engine/draw/text.h"
#include "hud/UI_fire.h"
#include "vehicles/Berth.h"

namespace {

using script::Kind;
using C = const script::Call&;
using Cabin = Map_ShipInRoom;
using Wharf = Scene_Whart_SavePos;

int UseShip_ID = 0;  // the ship that the open conversation is about
std::string UseShip_Name;

void useShip(int id) {
  UseShip_ID = clamp(id, 0, Game::kShipSlots - 1);
  UseShip_Name = secure().getText(join("Ship", UseShip_ID, "_Name"));
}

Berth thisBerth() {
  const bool onTheMap = !Game::InSide_on && Game::hasCoordinates();
  return {Game::TagScene_ID,
          UI_fire::Town_name,
          {Wharf::Pos_X, Wharf::Pos_Y},
          Wharf::Rot_Z,
          onTheMap ? Vec2{Game::Coordinates_X, Game::Coordinates_Y} : Berth::kOffTheMap};
}

void makeThisBerthHome(C) {
  thisBerth().assign(Wharf::Ship_ID);
  thisBerth().moor(Wharf::Ship_ID);
  Wharf::ReTurn = Wharf::ReTurn == 0;
}

std::string duration(int seconds) { return join(seconds / 3600, "时", seconds / 60 % 60, "分", seconds % 60, "秒"); }

std::string partReport(const std::string& name, std::string_view part) {
  return join(name, " 耐久", plain().getInt(join("Ship", UseShip_ID, "_Naijiu_", part)), '%');
}

std::string weaponReport(C call) {
  const int slot = call.whole(0);
  const std::string& name = Cabin::Name_Weapon.at(slot);
  return name.empty() ? join("缺少位置", slot + 1, "装备")
                      : partReport(join("位置", slot + 1, "武器 ", name), join("Weapon_", slot));
}

std::string percent(int value, int most) { return withDecimals(most > 0 ? 100.0 * value / most : 0, 2) + "%"; }

const script::Questions questions{
    {"calledShip", {}, [](C) { return Game::ShipCallBackID; }},
    {"useShipName", {}, [](C) { return text::literal(UseShip_Name); }},
    {"shipHome", {}, [](C) { return Berth::of(UseShip_ID).address(); }},
    {"timeHome", {}, [](C) { return duration(Berth::secondsHome(UseShip_ID)); }},
    {"timeLeftHome", {}, [](C) { return duration(Game_EventTimer::Ship_AutoBack_timer[UseShip_ID]); }},
    {"shipWeapon", {Kind::Number}, weaponReport},
    {"shipCpu", {}, [](C) { return partReport(Cabin::Name_Cpu, "Cpu"); }},
    {"shipEngine", {}, [](C) { return partReport(Cabin::Name_Power, "Power"); }},
    {"shipHull", {}, [](C) { return percent(Cabin::Temp_ShipHp, Cabin::Temp_ShipHpMax); }},
    {"shipArmour", {}, [](C) { return percent(Cabin::Temp_ShipSp, Cabin::Temp_ShipSpMax); }},
    {"berthShip", {}, [](C) { return text::literal(Wharf::Ship_Name); }},
    {"thisBerth", {}, [](C) { return thisBerth().address(); }},
};

const script::Effects effects{
    {"useShip", {Kind::Number}, [](C c) { useShip(c.whole(0)); }},
    {"sailHome", {}, [](C) { Game::ShipAutoBack(UseShip_ID); }},
    {"moorAtHome", {}, [](C) { Berth::of(UseShip_ID).moor(UseShip_ID); }},
    {"makeThisBerthHome", {}, makeThisBerthHome},
};

}  // namespace
