#pragma once

#include <vector>

#include "engine/engine.h"

// Brings the world scene up behind the loading picture: some objects, then all the main components in one frame and
// in a fixed order, then some more objects. The picture fades once the first area stands.
class LateOnEnable : public Component {
 public:
  static inline bool IsLoadOver = false;  // the world is up and the picture gone

  Ref<Object> Mian_obj;  // carries the main components
  std::vector<Ref<Object>> List_BeforeMianScript, List_AfterMianScript;
  Ref<Object> Start_obj_1, Start_obj_2;  // the cover in the world and on the screen

  void fields(Fields& f) override;
  void created() override;
  void frame() override;

 private:
  void Set(bool state, int ListID);  // switches the main components from this id on
  void paintCover();
  void fadeCover();

  float Start_a = 1;  // the cover's opacity
  float Timer = 0;
  bool on = false;  // the first second has passed
  bool List_BeforeMianScript_LoadOver = false, MianScript_LoadOver = false, List_AfterMianScript_LoadOver = false;
  size_t List_BeforeMianScript_num = 0, List_AfterMianScript_num = 0;
};
