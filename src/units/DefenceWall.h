#pragma once

#include "engine/engine.h"

// A ring of shields that a machine carries about, and raises anew whenever it is gone. In a file its strength is
// enough:
//   wall: 300
struct DefenceWall {
  int HpMax = 0;
  Ref<Object> ring;  // in place of the common one

  void fields(Fields& f);
  void keepUp(const Object& owner);  // every frame of its owner's life

 private:
  Ref<Object> AThood_obj;
};
