#pragma once

#include "engine/engine.h"

// Keeps the coffin on the tank's tow rope, from area to area, for as long as its quest asks for that.
class Player_Tow : public Component {
 public:
  static inline bool ReTurn = false;           // asks whether there still is something to tow
  static inline Ref<Object> Tank_TowDian_obj;  // the tank's tow hook
  static inline Ref<Object> Tank_Tow_obj;      // what hangs on it

  // Ends the tow; with 1 the place is remembered for the tombstone.
  static void Tow_Over(int ID);
  void Tow_ByTank(Object& Obj);

  void fields(Fields& f) override;
  void started() override;
  void lateFrame() override;

 private:
  Ref<Object> NowScene_obj;
  Ref<Object> Tow_Coffin_obj;
};
