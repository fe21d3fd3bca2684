#pragma once

#include <vector>

#include "engine/draw/animator.h"
#include "engine/engine.h"

// A hatch that lets out defenders while the player's side is near. The script of its base switches it on and arms it.
class Scene_DefenseDevice_obj : public Component {
 public:
  bool on = false;
  bool isFire = false;                // armed
  Ref<Object> light_red, light_blue;  // armed, and standing by
  Ref<Animator> an_door;
  int Npc_ID = 0;       // a unit slot, of which there may be any number
  Ref<Object> Npc_obj;  // a template, of which at most Npc_Max live at once
  int Npc_Max = 5;
  float CD = 20;  // s between releases

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void step() override;

 private:
  std::vector<Ref<Object>> Npc_List;
  float timer = 0;
  bool open = false;

  void release();
  void moveHatch(bool opened);
};
