#pragma once

#include <array>

#include "engine/engine.h"

// Below the deck of the ship in use. The party's vehicles stand lashed in the hold, the ship mends itself, and the view
// swings with it while it sails home.
class Map_ShipInRoom : public Component {
 public:
  // For the mechanic's report.
  static inline int Temp_ShipHp = 0, Temp_ShipHpMax = 0, Temp_ShipSp = 0, Temp_ShipSpMax = 0;
  static inline std::array<std::string, 3> Name_Weapon;
  static inline std::string Name_Cpu, Name_Power;

  // Back to the helm, unless the ship steers itself.
  static void goOnDeck();

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void enabled() override { releaseVehicles(); }
  void frame() override;
  void destroyed() override;

 private:
  std::string key(std::string_view property) const { return join("Ship", ID, '_', property); }
  void readShip();
  void stowVehicle();
  void fetchTeamVehicles();
  void lashVehicles() const;
  void releaseVehicles() const;
  void mendHull() const;
  void AutoRepair() const;
  void showDamage(bool aSecondHasPassed) const;
  void sailHome();
  void setCourse(int secondsLeft);

  int ID = 0;
  Ref<Object> Outdian;
  bool Outdian_on = false;
  std::vector<Ref<Object>> TankPos;  // the first for the vehicle that came aboard, then the companions'
  std::array<Ref<Object>, 4> TeamTank_obj;
  Ref<Object> Warning_obj, Baozha_obj;
  std::vector<Ref<Object>> hitdian;  // where things blow up in a ship that is nearly lost
  float SpHpUp_timer = 0;

  float AutoBack_ChenkTiemr = 0;
  float AutoBack_RotCD = 5;  // at 5 it takes a new course
  float AutoBack_Rot = 0, AutoBack_RotSpeed = 0;
  float StartRot_z = 0;  // the ship's heading when the hunter went below
  float Rot_z = 0;       // the roll of the view
};
