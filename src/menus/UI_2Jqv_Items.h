#pragma once

#include "engine/engine.h"

namespace engine::ui {
class Grid;
}  // namespace engine::ui

// The warehouse: one button for every item in the bag.
class UI_2Jqv_Items : public Component {
 public:
  static inline bool ReTurn = false;              // request: add buttons for items not yet listed
  static inline int ReTurn_State = 0;             // raised by one to make every button redraw
  static inline Ref<engine::ui::Grid> Grid_Tag2;  // switching it on lays the buttons out again
};
