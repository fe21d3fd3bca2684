#pragma once

#include "engine/engine.h"

// The train ride. No train runs yet: the counter sells no ticket while the train has no area.
class Map_InTrain : public Component {
 public:
  static inline int InTrain_ToTag_ID = 0;  // the ride, 1 to 4
  static inline bool InTrain_on = false;   // request: start it

  static void InTrain(int ID) {
    InTrain_on = true;
    InTrain_ToTag_ID = ID;
    plain().setInt("InTrain_ToTag_ID", ID);
  }
};

class Scene_Contrary_Obj : public Component {
 public:
  static inline bool Contrary = false;  // the train runs the other way
};
