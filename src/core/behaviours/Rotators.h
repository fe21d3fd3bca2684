#pragma once

// Small behaviours that turn their object, or tie it to another.

#include <string>

#include "engine/engine.h"

// Spins.
class RotAte : public Component {
 public:
  float Speed = 0;           // degrees a second, or the torque
  bool Is3DRot = false;      // tumbles head over heels as well
  bool IsAddTorque = false;  // gets one twist of its body instead

  void fields(Fields& f) override;
  void started() override;
  void lateFrame() override;

 private:
  float tumble = 0;  // degrees about its own x axis
  float fullHeight = 1;
};

// Sits on Pos_Tag and swings to and fro. Limits and speed are z components of a rotation quaternion.
class RotOther : public Component {
 public:
  float Rot_min = 0, Rot_max = 0;
  float Rot_Tag = 0;  // the side it is swinging to
  float Rot_Speed = 0;
  Ref<Object> Pos_Tag;

  void fields(Fields& f) override;
  void started() override;
  void lateFrame() override;
};

// Never turns with its parent: it stays upright, as it began, or level with the camera.
class RotZero : public Component {
 public:
  bool RotByStartRot = false;
  bool RotByMianCameraRot = false;

  void Set();

  void fields(Fields& f) override;
  void created() override;
  void enabled() override { Set(); }
  void started() override { Set(); }
  void frame() override { Set(); }
  void lateFrame() override { Set(); }

 private:
  float RotStart = 0;
};

// Copies the pose of Tag.
class V3_Rot_toTag : public Component {
 public:
  enum Copy { kPlaceAndAngle = 0, kAngle = 1, kPlace = 2 };

  Ref<Object> Tag;
  int Num = kPlaceAndAngle;
  bool IsUpdate = false;          // in the frame rather than after it
  bool ByTagNull_Destroy = true;  // goes when Tag has gone

  void fields(Fields& f) override;
  void frame() override;
  void lateFrame() override;

 private:
  void copyPose();
};

// Remembers the nearest opponent that its trigger has touched.
class V3_Rot_toTagPointer : public Component {
 public:
  static constexpr float kNobody = 999999;

  std::string Name;  // its own side, "Apc" or "Npc"
  Ref<Object> Tag_obj;
  float Tag_distance = kNobody;

  void fields(Fields& f) override;
  void started() override { Tag_distance = kNobody; }
  void lateFrame() override;
  void contactStay(const Contact& other) override;

 private:
  float ReTurnCD = 1;
};

// Is put back, once a second, when it has strayed from Pos.
class Sectorise_Pos : public Component {
 public:
  Vec2 Pos;
  float Pos_Distance = 0;
  Vec2 Pos_ReTurnCsys;

  void fields(Fields& f) override;
  void frame() override;

 private:
  float ReTurnCD = 0;
};
