#pragma once
// What the devices of a place remember: one stored text with a character for each switch or lock.

#include <string>
#include <vector>

#include "engine/engine.h"

struct DeviceStates {
  std::string key;
  int length = 0;

  // Always `length` characters of '0' and '1', whatever was stored.
  std::string read() const;
  // A position that the text does not have reads as '0', and cannot be written.
  bool isSet(int position) const;
  void set(int position, bool one) const;
};

// Keeps the device on its object across visits. '1' is a switch that is off, or a code lock that is lifted.
class DeviceMemory : public Component {
 public:
  DeviceStates states;
  std::vector<int> at;  // the positions of switch 1, 2 and so on, or the one of the lock

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void lateFrame() override;

 private:
  std::vector<bool> kept;  // for each of `at`: what the text says
};
