#pragma once

#include "engine/engine.h"

// A ring of shields that a machine carries about, and raises anew whenever it is gone. In a file its strength is
// enough:
//   wall: 300
struct DefenceWall {
  int HpMax = 0;

  void fields(Fields& f) { f("HpMax", HpMax); }
  void keepUp(const Object& owner);  // every frame of its owner's life

 private:
  Ref<Object> AThood_obj;
};
