#pragma once

#include "engine/engine.h"

// The ride on the freight train: half a minute on its wagons, longer while somebody attacks it.
class Map_InTrain : public Component {
 public:
  static inline int InTrain_ToTag_ID = 0;  // the ride, 1 to 4
  static inline bool InTrain_on = false;   // request: start it
  static inline bool ToTagScene = false;   // it has arrived

  static void InTrain(int ID);

  Ref<Object> Camera_obj;  // rolls as the line bends

  void fields(Fields& f) override { f("Camera_obj", Camera_obj); }
  void started() override;
  void lateFrame() override;

 private:
  void depart();
  void keepTime();
  void sway();
  void arrive();

  float ToTag_timer = 0;  // s ridden
  float TagRot_z = 0, Rot_z = 0;
};

// Stands half a turn round while the train runs the other way.
class Scene_Contrary_Obj : public Component {
 public:
  static inline bool Contrary = false;  // the train runs toward -y

  void lateFrame() override { object().localAngle(Contrary ? 180 : 0); }
};
