#pragma once

#include "engine/engine.h"

// Something dragged behind the tank: it turns toward the tow point, eases after it and rests when the tank is near.
class Tow_obj : public Component {
 public:
  Ref<Object> User_obj;         // the towing tank
  Ref<Object> TowDian_obj;      // its tow point
  Ref<Object> Effect_move_obj;  // dust while it is dragged
  bool IsStay_on = false;       // the tank touches it

  void fields(Fields& f) override;
  void step() override;
  void contactBegin(const Contact& other) override;
  void contactStay(const Contact& other) override;
  void contactEnd(const Contact& other) override;

 private:
  bool touchesTank(const Contact& contact) const;
};
