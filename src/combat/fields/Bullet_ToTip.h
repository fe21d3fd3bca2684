#pragma once
#include <string>

#include "engine/engine.h"

// A sixth sense around a unit: it warns of a heavy shot, so that the unit can dodge or block.
class Bullet_ToTip : public Component {
 public:
  Ref<Object> User_obj;      // whom it follows
  std::string Tag_UserType;  // its Side
  int Type = 0;              // 0: from anywhere; 1: only shots that lie behind it
  int TagHp_min = 10;        // the weakest shot worth a warning
  bool Tip_on = false;       // cleared by the owner
  Ref<Object> Tip_obj;       // the shot

  void fields(Fields& f) override;
  void frame() override;
  void contactBegin(const Contact& contact) override;
  void contactStay(const Contact& contact) override;
};
