// The menu's first page: the vehicle, its figures and its six parts.
#include "combat/hit/RoleAttributes.h"
#include "core/ClockText.h"
#include "core/Game.h"
#include "engine/platform.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "items/Player_Chassis.h"
#include "menus/Figures.h"
#include "menus/VehicleView.h"
#include "vehicles/Player.h"
#include "vehicles/Player_RentTank.h"
#include "vehicles/Player_Ship.h"

namespace {

std::string tons(int hundredths) { return withDecimals(hundredths / 100.0, 2) + "T"; }

class UI_qv_tank : public Component {
 public:
  void enabled() override { System_TimeCheck = kNever; }
  void lateFrame() override;

 private:
  static constexpr int kNever = 1'000'000'000;

  int System_TimeCheck = kNever;  // the clock's second at the last redraw
  std::string Ship_InSizeTip;     // the crew class last shown

  void write(std::string_view label, std::string text) { ui::write(object(), label, std::move(text)); }
  void showExtraButtons();
  void showStatus(const Vehicle& vehicle);
  void showService(const Vehicle& vehicle);
  void showWeapon(Object& row, const Vehicle& vehicle, int slot);
  void showParts(Vehicle& vehicle);
};
COMPONENT(UI_qv_tank);

void UI_qv_tank::lateFrame() {
  const int second = platform::now().second;
  if (std::exchange(System_TimeCheck, second) == second) return;

  showExtraButtons();
  Vehicle* vehicle = Game::User_Num == kHunter ? Player::own() : drivenVehicle();
  if (!vehicle) return;
  // The live picture is of the controlled body, and the figures beside it are not the hunter's.
  ui::show(object(), "Picture", Game::User_Num != kHunter);
  ui::show(object(), "Parked", Game::User_Num == kHunter);
  ui::image(object(), "Parked/Hull").art = partArt(vehicle->Id_Chassis);
  showStatus(*vehicle);
  showService(*vehicle);
  showParts(*vehicle);
}

void UI_qv_tank::showExtraButtons() {
  const auto* ship = dynamic_cast<const Player_Ship*>(drivenVehicle());
  const bool inCabin = Game::User_Num == kHunter && Game::InShip_on;
  ui::show(object(), "ButtonFax_obj", Game::inTank());
  ui::show(object(), "ButtonRep_obj", Game::inTank());
  ui::show(object(), "ShipInRoom_button_obj", inCabin || (ship && ship->Have_InRoom));
  ui::button(object(), "ShipInRoom_button_obj").text = inCabin ? "外部" : "船舱";
}

void UI_qv_tank::showStatus(const Vehicle& vehicle) {
  constexpr int kMostArmour = 9'999'999;
  const RoleAttributes& stats = vehicle.stats();
  write("label_Name", text::literal(&vehicle == Player::own() ? Game::Player_Name : vehicle.Name));
  showGauge(ui::part(object(), "label_Hp"), stats.Hp, stats.Hp_max);
  showGauge(ui::part(object(), "label_Sp"), clamp(stats.Sp, 0, kMostArmour), clamp(stats.Sp_max, 0, kMostArmour));
  write("label_Def", join(stats.Def_view));
  write("label_Crit", join(vehicle.Crit, "%"));
  write("label_RotSpeed", withDecimals(vehicle.Rot_Speed, 0));
  write("label_Speed", withDecimals(vehicle.Move_Speed * 100, 0));
  write("label_Nw", tons(vehicle.T_Nw));
  write("label_Max", tons(vehicle.Max_Power));
  write("label_Di", tons(vehicle.T_Di));
}

// What the vehicle has been through; each kind keeps other records.
void UI_qv_tank::showService(const Vehicle& vehicle) {
  const auto row = [this](const char* name, const char* caption, std::string value) {
    write(join(name, "/Caption"), caption);
    write(name, std::move(value));
  };
  const auto kills = [this](const char* key) { write("label_Kill", join(secure().getInt(key))); };

  if (const auto* ship = dynamic_cast<const Player_Ship*>(&vehicle)) {
    if (ship->InSide_HumanMax >= 1 && ship->InSide_HumanMax <= 4) Ship_InSizeTip = "ABCD"[ship->InSide_HumanMax - 1];
    kills("Ship_KillNum");
    row("label_UseLv", "乘载能力", join(Ship_InSizeTip, ship->InSide_TankSize, "级"));
    row("label_UseExp", "航海里程", withDecimals(ship->NauticalMileValue, 2) + " NM");
    row("label_UseTime", "航海时间", clockText(toInt(ship->Use_timer)));
  } else if (const auto* rented = dynamic_cast<const Player_RentTank*>(&vehicle)) {
    kills("RentTank_Kill_Num");
    row("label_UseLv", "驾驶等级", "-");
    row("label_UseExp", "熟练度", "无法提升");
    row("label_UseTime", "驾驶时间", clockText(toInt(rented->UseExp_timer)));
  } else {
    using Chassis = Player_Chassis;
    kills("Kill_Num");
    row("label_UseLv", "驾驶等级", join(Chassis::UseExp_Lv));
    row("label_UseExp", "熟练度",
        Chassis::UseExp_Lv < 100 ? join(Chassis::UseExp_exp, "/", Chassis::UseExp_expNext) : "Max");
    row("label_UseTime", "驾驶时间", clockText(toInt(Chassis::UseExp_timer)));
  }
}

void UI_qv_tank::showWeapon(Object& row, const Vehicle& v, int slot) {
  const auto figure = [&](const char* label, const std::string& value) {
    ui::write(row, label, v.Id_Weapon[slot].empty() ? "-" : value);
  };
  figure("Atk", v.Fire_Weapon_atkUse[slot] < 1 ? "-" : join(v.Fire_Weapon_atkUse[slot]));
  figure("Bullet", v.BulletMax_Weapon[slot] < 1 ? "-/-" : join(v.Bullet_Weapon[slot], "/", v.BulletMax_Weapon[slot]));
  figure("Def", join(v.Def_Weapon[slot]));
  figure("Weight", tons(v.Weight_Weapon[slot]));
}

void UI_qv_tank::showParts(Vehicle& v) {
  const std::vector<Object*>& rows = ui::part(object(), "Parts").children();
  for (int row = 0; row < WearingPart::kRows; ++row) WearingPart::of(&v, row).show(*rows[row]);
  for (int slot = 0; slot < Vehicle::kSlots; ++slot) showWeapon(*rows[slot], v, slot);

  write("Cpu/RotSpeed", withDecimals(v.Rot_SpeedValue, 0));
  write("Cpu/Def", join(v.Def_Cpu));
  write("Cpu/Weight", tons(v.Weight_Cpu));

  write("Power/MoveSpeed", withDecimals(v.Move_SpeedValue * 100, 0));
  write("Power/Def", join(v.Def_Power));
  write("Power/Weight", tons(v.Weight_Power));

  ui::image(object(), "Chassis/icon").art = partArt(v.Id_Chassis);
  write("Chassis/label_name", UI_All::Color_Yellowish + v.Name_Chassis);
  write("Chassis/label_Naijiu", join(v.HpMax_ChassisValue));
  write("Chassis/TankType", v.Chassis_TankType);
  write("Chassis/WeaponType", v.Chassis_WeaponType);
  write("Chassis/Def", join(v.Def_Chassis));
  write("Chassis/Weight", tons(v.Weight_Chassis));
}

}  // namespace
