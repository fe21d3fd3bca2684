#pragma once

#include "menus/counters/Haul.h"

// The towing service fetches the own tank to the town in which it was ordered. An order lives in the plain store: it
// travels while its timer runs, then waits until the player comes to that town without the tank.
class UI_2Jqv_TankTrailer : public Component {
 public:
  static inline bool TankTrailer_Over = false;  // the towed tank has arrived; the event timers raise it

  // Forgets the order, whatever has become of it.
  static void clearOrder();

  void lateFrame() override;

 private:
  Haul haul;

  void deliver();
};
