#pragma once

#include "engine/engine.h"

// Nights at the hotel and in the tent. Nobody can sleep yet.
class UI_2Jqv_Hotel : public Component {
 public:
  static inline bool on = false;                    // the hotel page is filled
  static inline bool Sleeping = false;              // a night at the hotel is running
  static inline bool CampingTent_Sleeping = false;  // a night in the tent is running

  // Starts a night in the tent where the player stands.
  static void CampingTent() {}
  // Enters the dream of that number.
  static void InDream(int /*Scene_ID*/) {}
};
