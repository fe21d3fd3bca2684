#include "menus/VehicleView.h"

#include "core/Game.h"
#include "hud/HudScreen.h"
#include "hud/UI_All.h"
#include "vehicles/Player.h"

Vehicle* drivenVehicle() {
  if (Game::User_Num == kOwnTank) return Player::own();
  const bool aboard = Game::User_Num == kShip || Game::User_Num == kRentedTank;
  return aboard && Game::Player_obj ? Game::Player_obj->find<Vehicle>() : nullptr;
}

bool isShipAway(int id) {
  if (secure().getInt(join("Ship", id, "_Have")) != 1 || secure().getText(join("Ship", id, "_Name")).empty())
    return false;
  if (id == Game::kRentedShipID && plain().getInt("User_RentShipID") == 0) return false;
  return Game::User_Num != kShip || plain().getInt("User_ShipID") != id;
}

bool isShipSailingHome(int id) { return plain().getInt(join("Ship", id, "_AutoBack_on")) != 0; }

std::string slotCaption(const Vehicle& vehicle, int slot) {
  if (!vehicle.Id_Weapon[slot].empty()) return UI_All::Color_Yellowish + vehicle.Name_Weapon[slot];

  const auto* own = dynamic_cast<const Player*>(&vehicle);
  switch (own && slot < std::ssize(own->Chassis_CanSetWeaponPos) ? own->Chassis_CanSetWeaponPos[slot] : '0') {
    case '1': return UI_All::Color_Blue + "缺少主炮类型武器";
    case '2': return UI_All::Color_Blue + "缺少副炮类型武器";
    case '3': return UI_All::Color_Blue + "缺少S-E类型武器";
    default: return UI_All::Color_Grey + "未开启";
  }
}

std::string partArt(const std::string& model) { return itemArt("Items_" + model); }

std::string clockText(int seconds, int hourDigits) {
  seconds = std::max(seconds, 0);
  return join(padded(seconds / 3600, hourDigits), ":", padded(seconds / 60 % 60, 2), ":", padded(seconds % 60, 2));
}

WearingPart WearingPart::of(Vehicle* vehicle, int row) {
  if (!vehicle) return {};
  Vehicle& v = *vehicle;
  if (row == Vehicle::kSlots)
    return {v.Id_Cpu, UI_All::Color_Yellowish + v.Name_Cpu, &v.Naijiu_Cpu, v.RepairkitLv_Cpu, v.Repair_Cpu};
  if (row > Vehicle::kSlots)
    return {v.Id_Power, UI_All::Color_Yellowish + v.Name_Power, &v.Naijiu_Power, v.RepairkitLv_Power, v.Repair_Power};
  if (v.Id_Weapon[row].empty()) return {.caption = slotCaption(v, row)};
  return {v.Id_Weapon[row], slotCaption(v, row), &v.Naijiu_Weapon[row], v.RepairkitLv_Weapon[row],
          v.Repair_Weapon[row]};
}

void WearingPart::show(Object& row) const {
  ui::image(row, "icon").art = partArt(model);
  ui::label(row, "label_name").text = caption;
  ui::label(row, "label_Naijiu").text = durability ? join(*durability, "/100") : "-";
  showCondition(ui::part(row, "Gauge"), durability ? *durability : 0);
}

void showCondition(Object& bar, int durability) {
  auto& gauge = bar.get<ui::Bar>();
  gauge.value = clamp(float(durability) / WearingPart::kIntact, 0, 1);
  gauge.colour = Color::rgb(durability > 60 ? 0x8FC46A : durability > 25 ? 0xF0B95E : 0xE8553A);
}
