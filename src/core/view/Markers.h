#pragma once

// Lines and signs that show the player where something is.

#include <string>
#include <vector>

#include "engine/engine.h"

// Stretches its line between two objects, or else through a list of them; in any other state it is hidden.
class Line_SetTag : public Component {
 public:
  Ref<Object> StartTag_obj, EndTag_obj;
  std::vector<Ref<Object>> List_obj;
  bool Material_Tag = false;                                          // the picture repeats once a unit
  bool Material_Tag_offset_X = false, Material_Tag_offset_Y = false;  // it scrolls along, across
  float Offset_speed = 5;                                             // of a line through a list
  float Material_Tag_V2_x = 0;                                        // the line's length

  void fields(Fields& f) override;
  void started() override;
  void lateFrame() override;

 private:
  void scroll(const std::string& name, float speed);

  float X = 0, Y = 0;  // how far the picture has scrolled
};

// A spot on the ground that the sniper aim has locked on; it lasts as long as that lock.
class Lock_tag : public Component {
 public:
  void started() override;
  void lateFrame() override;
};

// Names the text of the lock-on marker, into which Game writes the distance.
class Lock_tip : public Component {
 public:
  Ref<Object> Tip_Pos;

  void fields(Fields& f) override;
};

// A label that keeps to the edge of the view in the direction of something far away.
class OtherPos_tip : public Component {
 public:
  Ref<Object> OtherObj;
  std::string Tip;
  bool IsShowDistance = true;
  float DistanceMax = 999;
  bool NoDestroy = false;  // stays when its target has gone
  float Scale = 0.04f;     // these five grow with the zoom step
  float Min_X = -2, Max_X = 2, Min_Y = -1, Max_Y = 1;

  void fields(Fields& f) override;
  void lateFrame() override;

 private:
  float PlayerSize = 0;
};
