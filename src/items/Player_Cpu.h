#pragma once

#include <string>

#include "items/PartCatalogue.h"

// The control system of the own tank: its bonuses, the charge cycle of the eclipse array (Cpu9)
// and the devices that some models send out beside the tank.
class Player_Cpu : public PartCatalogue {
 public:
  static inline bool ReTurn = true;          // run Set on the next frame
  static inline std::string Use_WeaponList;  // the mounted instance

  std::string Use_ID;          // its model; empty when there is none
  bool Cpu_obj_ReTurn = true;  // the devices are to be shown or hidden
  bool Cpu9_StateOn = false;   // charged
  int Cpu9_Power = 0;          // charge, 0 to 100

  void Set();          // hands the mounted model's bonuses to the tank
  void CloseOther();   // removes the glow of the charged state
  void Cpu9_ReTurn();  // one second of the charge cycle

  void fields(Fields& f) override;
  void started() override;
  void frame() override;
  void lateFrame() override;

 private:
  Ref<Object> Player_Cpu6_obj, Player_Cpu7_obj, Player_Cpu14_obj;  // templates of the devices
  Ref<Object> Player_Cpu6, Player_Cpu7, Player_Cpu14;              // made once, then kept
  Ref<Object> Cpu9_Effect, Cpu9_Effect_Tag;                        // the glow: template and copy
  float ReTurnCD = 1;                                              // s towards the next charge tick
  int Cpu9_StateOn_timer = 0;                                      // s charged and out of a fight

  void publishBonuses() const;
  void updateCharge();
  void refreshDevice(const char* model, const Ref<Object>& source, Ref<Object>& device);
};
