#include "menus/VehicleView.h"

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "items/TankParts.h"
#include "menus/Figures.h"
#include "vehicles/Player.h"

namespace {

std::string whyEmpty(const Vehicle& vehicle, int slot) {
  const auto* own = dynamic_cast<const Player*>(&vehicle);
  switch (parts::checkedMountCode(own ? own->Chassis_CanSetWeaponPos : "")[slot]) {
    case parts::ZhupaoMount: return UI_All::Color_Blue + "缺少主炮类型武器";
    case parts::FupaoMount: return UI_All::Color_Blue + "缺少副炮类型武器";
    case parts::SeMount: return UI_All::Color_Blue + "缺少S-E类型武器";
    default: return UI_All::Color_Grey + "未开启";
  }
}

}  // namespace

Vehicle* drivenVehicle() {
  if (Game::User_Num == kOwnTank) return Player::own();
  const bool aboard = Game::User_Num == kShip || Game::User_Num == kRentedTank;
  return aboard && Game::Player_obj ? Game::Player_obj->find<Vehicle>() : nullptr;
}

bool isOnFoot() {
  const RoleAttributes* body = statsOf(Game::Player_obj);
  return body && !body->IsMechanics;
}

bool isShipAway(int id) {
  if (secure().getInt(join("Ship", id, "_Have")) != 1 || secure().getText(join("Ship", id, "_Name")).empty())
    return false;
  if (id == Game::kRentedShipID && plain().getInt("User_RentShipID") == 0) return false;
  return Game::User_Num != kShip || plain().getInt("User_ShipID") != id;
}

bool isShipSailingHome(int id) { return plain().getInt(join("Ship", id, "_AutoBack_on")) != 0; }

WearingPart WearingPart::of(Vehicle* vehicle, int row) {
  if (!vehicle) return {};
  Vehicle& v = *vehicle;
  if (row == Vehicle::kSlots)
    return {v.Id_Cpu, UI_All::Color_Yellowish + v.Name_Cpu, &v.Naijiu_Cpu, v.RepairkitLv_Cpu, v.Repair_Cpu};
  if (row > Vehicle::kSlots)
    return {v.Id_Power, UI_All::Color_Yellowish + v.Name_Power, &v.Naijiu_Power, v.RepairkitLv_Power, v.Repair_Power};
  if (v.Id_Weapon[row].empty()) return {.caption = whyEmpty(v, row)};
  return {v.Id_Weapon[row], UI_All::Color_Yellowish + v.Name_Weapon[row], &v.Naijiu_Weapon[row],
          v.RepairkitLv_Weapon[row], v.Repair_Weapon[row]};
}

void WearingPart::show(Object& row) const {
  ui::image(row, "icon").art = partArt(model);
  ui::write(row, "label_name", caption);
  ui::write(row, "label_Naijiu", durability ? join(*durability, "/100") : "-");

  const int left = durability ? *durability : 0;
  ui::Bar& gauge = ui::bar(row, "Gauge");
  gauge.value = clamp(float(left) / kIntact, 0, 1);
  gauge.colour = Color::rgb(left > 60 ? 0x8FC46A : left > 25 ? 0xF0B95E : 0xE8553A);
}
