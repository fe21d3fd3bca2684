#include "vehicles/Player_SetPetSit.h"

#include "core/Game.h"
#include "party/Game_Pet.h"

COMPONENT(Player_SetPetSit);

namespace {

void putSeatAway() {
  Object* seat = Game_Pet::Pet_Sit_obj_Tag.get();
  if (!seat || !seat->ownActive()) return;
  seat->activate(false);
  seat->place(Game::Null_V3);
}

}  // namespace

void Player_SetPetSit::frame() {
  Object* seat = Game_Pet::Pet_Sit_obj_Tag.get();
  if (!seat) return;
  const bool hasBoarded = Game_Pet::InTank_on && !Game_Pet::Pet_obj_Tag;
  const bool rides = Game::User_Num == kShip || (Game::User_Num == kRentedTank && hasBoarded);
  if (Game_Pet::User_Pet_Num == 0 || Game::Player_obj != UserObj || !rides) {
    if (seat->place() == object().place()) putSeatAway();  // anywhere else it is another vehicle's
    return;
  }
  seat->pose(object().place(), object().angle());
  seat->localScale(object().scale());  // where there is little room, it makes itself small
  seat->activate(true);
}

void Player_SetPetSit::disabled() { putSeatAway(); }
