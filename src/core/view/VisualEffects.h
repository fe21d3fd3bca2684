#pragma once

#include <string>

#include "engine/engine.h"

// Drains the colour from its camera's picture within a second of the player's death.
class BlackWhite_Shader : public Component {
 public:
  float grayScaleAmount = 0;

  void fields(Fields& f) override;
  void lateFrame() override;
  void disabled() override;
};

// A shock ring that widens and is gone within a second.
class Effect_Chongji : public Component {
 public:
  float TagValue = 0;  // its final scale; 0 means 10
  float Speed = 15;

  void fields(Fields& f) override;
  void step() override;
};

// Grows or shrinks an object to a bound.
class ScaleSet : public Component {
 public:
  Ref<Object> Tag_obj;  // its own object when none
  float min_Scale = 0, max_Scale = 0;
  bool MinToMax = true;
  float Speed = 2;

  void fields(Fields& f) override;
  void started() override;
  void lateFrame() override;
};

// Scrolls a picture: flowing water, a conveyor belt.
class Effect_Material : public Component {
 public:
  std::string Material;  // every sprite and line that names it moves
  float Offset_x_Speed = 0, Offset_y_Speed = 0;

  void fields(Fields& f) override;
  void lateFrame() override;

 private:
  float x = 0, y = 0;
};

// A lamp: lit at night and indoors.
class Effect_NightLight : public Component {
 public:
  bool On = false;

  void frame() override;
};
