#pragma once
// The test harbour, with a ship in its first berth and the tank on the quay before the gangway.
#include <algorithm>

#include "combat/hit/RoleAttributes.h"
#include "core/Locations.h"
#include "core/yard.h"
#include "vehicles/Berth.h"
#include "vehicles/Player_Ship.h"

inline const Berth kFirstBerth{"Scene_TestHarbour", "试验港", {-3.4f, 0}, 90, {-20, 1}};
constexpr int kOwnShip = 0;  // in place of a rented model

inline Player_Ship& ship() {
  const auto& ships = Game::Player_Ship_all_Tag;
  return (ships[Game::kRentedShipID] ? ships[Game::kRentedShipID] : ships[1])->get<Player_Ship>();
}

inline void startInHarbour(int model = kOwnShip, const std::string& name = "灰鲸") {
  const int id = model == kOwnShip ? 1 : Game::kRentedShipID;
  secure().setInt(join("Ship", id, "_Have"), 1);
  secure().setText("Ship1_Name", name);
  plain().setInt("User_RentShipID", model);
  Berth berth = kFirstBerth;
  if (model == 1 || model == 2) berth.place.x = -2.2f;  // a boat is shorter
  berth.moor(id);
  startInYard();
  play("travel Scene_TestHarbour OutDian_TestHarbour\nwait 1.5");
}

inline void leaveTheTank() { play("at 8 0\nkey Tab\nuntil body Player_human within 1\nwait 0.2"); }

inline void goAboard() {
  play(join("at ", Game::inTank() ? 1.6f : std::max(ship().OutPos_obj->place().x, 0.5f),
            " 0\nwait 0.5\nkey Tab\nwait 1"));
  ASSERT_EQ(Game::User_Num, kShip);
}

inline void goBelow() {
  play("key Escape\nwait 0.5\npress \"船舱\"\nwait 0.5");
  ASSERT_TRUE(runUntil([] { return Game::InShip_on && !UI_fire::ToNextScene_heidi_on; }));
  runSeconds(1.5f);
}

inline void goOnDeck() {
  play("key Escape\nwait 0.5\npress \"外部\"\nwait 0.5");
  ASSERT_TRUE(runUntil([] { return standsIn(Game::TagScene_ID); }));
  runSeconds(2);
  ASSERT_EQ(Game::User_Num, kShip);
}

inline void goAshore() {
  play("key Tab");
  ASSERT_TRUE(runUntil([] { return Game::User_Num != kShip; }, 3));
}
