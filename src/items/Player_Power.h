#pragma once

#include <string>

#include "items/PartCatalogue.h"

class Player;

// The engine of the own tank: its drive features, and the shaking and shedding of armour when the
// ancient machine (Power6) runs overloaded.
class Player_Power : public PartCatalogue {
 public:
  static inline bool ReTurn = true;          // run Set on the next frame
  static inline std::string Use_WeaponList;  // the mounted instance

  std::string Use_ID;  // its model; empty when there is none

  void Set();         // hands the mounted model's features to the tank
  void CloseOther();  // removes the smoke of overloaded running

  void fields(Fields& f) override;
  void started() override;
  void frame() override;

 private:
  Ref<Object> Power6_Effect, Power6_Effect_Tag;  // the smoke: template and copy
  float ReTurnCD = 1;                            // s towards the next overload tick
  int Power6_SpValue = 0;                        // armour plates shed last

  void publishFeatures() const;
  void strain(Player& tank);  // one second of overloaded running
};
