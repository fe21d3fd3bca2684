#pragma once

#include <string>
#include <vector>

#include "engine/draw/draw.h"
#include "engine/engine.h"

// The picture behind the title: the camp turns from night to day and back, and whoever travels with the player sits
// by the tank. Each night picture fades over its day picture, so that nothing solid is ever seen through.
class TitleCamp : public Component {
 public:
  struct Figure {
    Ref<Object> object;
    std::vector<std::string> keys;  // it is there while all of these are 1
    bool lightsFire = false;
    void fields(Fields& f);
  };

  std::vector<Figure> figures;
  Ref<Object> Gouhuo_day;  // the campfire
  Ref<Particles> Gouhuo_fire;
  Ref<Particles> Guangshu_1, Guangshu_2;  // sunbeams
  Ref<Sprite> Noa, Noa_di;                // the tower on the horizon, and its glow
  std::vector<Ref<Animator>> Star;        // shooting stars

  bool Gouhuo_on = false;  // somebody has lit the fire
  float BG_timer = 0;      // 0 night, 1 day

  void fields(Fields& f) override;
  void started() override;
  void lateFrame() override;

 private:
  void light(float day);

  std::vector<Ref<Sprite>> byDay, byNight;  // of the objects tagged "Day" and "Night"
  int timer_Return = 0;                     // 0 dawn, 1 dusk
  float Star_cd = 0;
};
