#pragma once

#include <vector>

#include "engine/engine.h"

// What the five lenses of the laser gun add up to, within the limits of their colour.
struct LensValues {
  enum Colour { Red = 1, Blue, Yellow, Green, Black, Purple };

  int Color_value = Blue;
  int AtkLv_value = 1, ScatterLv_value = 1, SizeLv_value = 1, ConsumeLv_value = 1;

  static LensValues stored();
  int MpConsumeLv_value() const;  // the stamina that it costs
  void storeInCatalogue() const;  // as the weapon's cost and attack rate
};

// The fan of beams before the laser gun's muzzle. The hunter shows it while he fires.
class ZB_Player_1_Weapon_5 : public Component {
 public:
  static inline bool ReSet = false;  // request: the lenses have changed

  bool UI = false;  // request: open the lens set-up

  void fields(Fields& f) override;
  void started() override { rebuild(); }
  void enabled() override { AtkSet(); }  // he may have learnt a skill since he last fired
  void step() override;
  void lateFrame() override;

 private:
  void rebuild();
  void AtkSet();

  std::vector<Ref<Object>> laser_obj;  // a beam's template for each colour
  Ref<Object> Power_di_obj;            // the glow under the muzzle

  LensValues lenses;
  std::vector<Ref<Object>> laser_TagObj;
  int Atk = 0;  // of one beam
};
