#pragma once

#include <string>

#include "engine/draw/animator.h"
#include "engine/engine.h"

// A hidden cache. It shows only in a tank's sniper scope, and is taken by pressing on it from any distance.
class Items_Hide_GetBox : public Component {
 public:
  static inline std::string Save_Items_Hide_Num;  // "1" for every cache that has been taken

  int This_Num = 0;      // its place in that text; no two caches of the world share one
  std::string Items_ID;  // the item it holds, or else
  int Items_Num = 0;     // a kind of data/tables/caches.yaml; any other is gold
  int Items_GetNum = 1;
  Ref<Animator> Box_an;  // "off" is hidden, "on" seen

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void pressed() override;
  void lateFrame() override;

 private:
  bool isKind(int kind) const { return Items_ID.empty() && Items_Num == kind; }
  bool isThere() const;
  void refresh();
  bool giveContent();

  float timer = 0;        // s towards the next look through the scope
  bool Check_on = false;  // the raiders who guard it have appeared
};
