#pragma once

#include <string>

#include "core/Locations.h"

// On an arrival, for what its name does not tell. "OutDian_Scene_A_To_B" lies in Scene_B, as do "…_To_B_Up" and
// "…_To_B_Down" where those are no areas; "OutDian_Scene_A_To_Out" lies in Scene_A.
class Arrival : public Component {
 public:
  std::string area;
  bool apart = false;  // no way inside the area leads from here to its other arrivals

  // Empty when neither the name nor the file says.
  static std::string areaOf(const std::string& arrival);
  // For the validator: why nobody can be sent there, or nothing.
  static std::string faultOf(const Location& target);

  void fields(Fields& f) override;
};
