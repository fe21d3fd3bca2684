#pragma once
#include "engine/engine.h"

// A damage number or a remark in the world. A battle shows hundreds a second, so one whose time is up is only hidden,
// and shown again as a later one.
class FloatingText : public Component {
 public:
  float timer = 2;  // s it is shown

  // One with the text, colour and time that the template has now.
  static Object& show(const Object& model, Vec2 place, float angle, Object* parent);

  // Steps aside from the texts that are still shown where it stands, or above them.
  void makeRoom();

  void fields(Fields& f) override;
  void frame() override;

 private:
  float age = 0;
  Rect room;  // what it takes up in its life
};
