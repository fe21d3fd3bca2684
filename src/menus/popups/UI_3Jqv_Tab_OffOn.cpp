/*
 * Draws the button for boarding and leaving, and turns a press into a request. Aboard a ship the
 * press lowers the bridge; beside a ship it goes through IsShip(), which gathers every objection;
 * beside another vehicle it tests that vehicle; otherwise it asks to leave the tank. Except for
 * the bridge, the answer is left in Game::Tab_OffOn. Both the button's look and the press ask
 * isHatchFree(), so they agree on what blocks the hatch.
 */
#include "menus/popups/UI_3Jqv_Tab_OffOn.h"

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Game_ToScene.h"
#include "engine/draw/text.h"
#include "hud/UI_2Jqv_SetKeyCode.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "party/Game_Pet.h"
#include "party/Game_Team.h"
#include "party/allies/Apc_Slave.h"
#include "vehicles/Player.h"
#include "vehicles/Player_Ship.h"

COMPONENT(UI_3Jqv_Tab_OffOn);

namespace {

Player_Ship* shipInReach() { return Game::IsRideUse_obj ? Game::IsRideUse_obj->find<Player_Ship>() : nullptr; }

// Without stats for the player's body the hatch counts as blocked, which objectionsTo() relies on.
bool isHatchFree() {
  const RoleAttributes* body = statsOf(Game::Player_obj);
  return body && !body->Debuff_TankNoDown_on && !Game::Player_Sniper && !Game::ActionStop && !Game::Pet_UseSee_on &&
         !UI_fire::ToNextScene_heidi_on;
}

void refuse(const std::string& reason) { UI_All::Tip(UI_All::Color_Red + reason); }

// Every reason why the party cannot go aboard.
std::vector<std::string> objectionsTo(const Player_Ship& ship) {
  std::vector<std::string> reasons;
  const auto object = [&](bool holds, const std::string& name, const std::string& reason) {
    if (holds) reasons.push_back(text::literal(name) + "：" + reason);
  };
  // A missing object is never far, so empty slots raise no objection. A distance of exactly 5 is
  // still near enough.
  const auto isFar = [](const Ref<Object>& who) { return who && distance(who->place(), Game::Player_Pos) > 5; };
  const std::string& player = Game::Player_Name;

  // The player takes a seat too, hence the added 1: three companions make a party of 4, and a ship
  // with 3 seats refuses with [4/3].
  const int seats = ship.InSide_HumanMax, party = Game_Team::Apc_ComeBack_Max + 1;
  const int followers = bool(Game_Team::Apc_SlaveGirl) + bool(Game_Team::Apc_SlaveBoy);
  object(party > seats, player, join("超过乘坐上限[", party, "/", seats, "]"));
  // Followers are not added to the party above. They are refused only where there is one seat at
  // most: one follower and one seat give [2/1].
  object(followers > 0 && seats <= 1, player, join("超过额外乘坐上限[", followers + 1, "/", seats, "]"));

  // A hold smaller than 1 refuses any machine. Otherwise each vehicle is measured by itself and
  // not added to the others: a hold of 3 takes two vehicles of size 3 but none of size 4.
  const auto stow = [&](const RoleAttributes& body, const std::string& name, int vehicleSize) {
    if (ship.InSide_TankSize < 1)
      object(body.IsMechanics, name, "无法乘载载具");
    else
      object(vehicleSize > ship.InSide_TankSize, name, "超过乘载上限");
  };
  // pressed() has passed isHatchFree() before it comes here, so the stats exist.
  const RoleAttributes& own = *statsOf(Game::Player_obj);
  stow(own, player, own.BodySize);
  Game_Team::GetTankSize();
  for (int slot = 1; slot <= 3; ++slot)
    if (const auto* member = statsOf(Game_Team::Apc[slot])) stow(*member, member->Name, Game_Team::Apc_TankSize[slot]);

  for (const Ref<Object>& member : Game_Team::Apc)
    if (const auto* stats = statsOf(member)) object(isFar(member), stats->Name, "距离过远");
  // The pet has to be near only if the player is on foot and has one chosen.
  const bool walksDog = Game::User_Num == kHunter && Game_Pet::User_Pet_Num != 0;
  object(walksDog && isFar(Game_Pet::Pet_obj_Tag), Game_Pet::Pet_Name, "距离过远");
  // A follower who already rides in a tank need not be near. isFar() is asked first because it is
  // false for a missing follower, which guards the access behind it.
  for (const auto& [follower, key] :
       {std::pair{Game_Team::Apc_SlaveGirl, "SlaveGirl_Name"}, {Game_Team::Apc_SlaveBoy, "SlaveBoy_Name"}})
    object(isFar(follower) && !follower->get<Apc_Slave>().InTank_on, plain().getText(key), "距离过远");

  object(Game::User_Num == kOwnTank && Player::Tow_on, player, "牵引状态中");
  return reasons;
}

}  // namespace

Key UI_3Jqv_Tab_OffOn::key() const { return UI_2Jqv_SetKeyCode::Tank_Offon; }

void UI_3Jqv_Tab_OffOn::lateFrame() {
  const bool walks = Game::User_Num == kHunter, sails = Game::User_Num == kShip;
  slide(walks || sails || Game::inTank());

  ui::Button& face = button();
  // The arrow points up for a hunter on foot and for a tank beside a ship; it points down aboard a
  // ship and in a tank with no ship near.
  face.icon = walks || (!sails && shipInReach()) ? "Tip_Up" : "Tip_Down";
  const bool byGangway = sails || shipInReach();
  face.pictures.pressed = byGangway ? "Tip_DownCheck_button_on" : "Tip_Down_button_on";
  face.pictures.normal = face.pictures.hover = byGangway ? "Tip_DownCheck_button_off" : "Tip_Down_button_off";

  // On foot something must be in reach, aboard a ship it must not be waiting, and in both cases
  // the player must be able to act.
  const bool ready = walks   ? on && Game::IsRideUse_obj && !Game::Player_State_Inaction
                     : sails ? !Game::Player_State_Inaction && !Game::Player_obj->get<Player_Ship>().Wait
                             : Game::inTank();
  face.usable = ready && isHatchFree();
}

void UI_3Jqv_Tab_OffOn::pressed() {
  if (!isHatchFree() || UI_fire::To_on || Game_ToScene::IsFixed) return;
  if (Game::User_Num == kShip) {
    Game::Player_obj->get<Player_Ship>().Bridge_state = Player_Ship::kGoingDown;
  } else if (Player_Ship* ship = shipInReach()) {
    IsShip(*ship);
  } else if (const RoleAttributes* tank = statsOf(Game::IsRideUse_obj)) {
    // Only a hunter on foot can enter, and only a vehicle with Hp left.
    Game::Tab_OffOn = Game::User_Num == kHunter && tank->Hp > 0 && !tank->Debuff_TankNoDown_on;
  } else {
    Game::Tab_OffOn = Game::inTank();
  }
  Game::Game_AllReTurn();
}

void UI_3Jqv_Tab_OffOn::IsShip(Player_Ship& ship) {
  ship.GetHave();
  // Without the right of use the other reasons are not gathered. Past this point each reason gets
  // a tip of its own, and a single one is enough to refuse.
  if (!ship.Have) return refuse("没有使用权限");
  std::vector<std::string> reasons = objectionsTo(ship);
  if (plain().getInt(join("Ship", ship.ID, "_AutoBack_on")) == 1) reasons.push_back("已启动自动返航");
  for (const std::string& reason : reasons) refuse(reason);
  Game::Tab_OffOn = reasons.empty();
}
