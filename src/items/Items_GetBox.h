#pragma once

#include <set>

#include "engine/engine.h"

// A first-aid pack on the ground. It heals the hunter who steps on it; vehicles roll past.
class Items_GetBox : public Component {
 public:
  static constexpr int kHeals = 1;

  int Num = 0;             // its kind; only kHeals does anything
  Ref<Object> Effect_obj;  // template: what is seen when it is taken

  void DestroyThis();

  void fields(Fields& f) override;
  void contactBegin(const Contact& contact) override;

 private:
  std::set<Ref<Object>> TagValue;  // who has touched it
};
