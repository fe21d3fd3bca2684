#pragma once

#include <string>

#include "engine/engine.h"

// Scenery that can be shot to pieces.
class Scene_CanHit_obj : public Component {
 public:
  std::string UserType, Name, IconName = "Npc_0";
  int Hp = 0;  // 0 stands for 1000
  int Def = 0;
  int BodySize = 0;  // 0 stands for 5
  bool IsInLandAndWater = false;

  // When it breaks.
  Ref<Object> Effect_obj, Add_obj;  // templates: the explosion, and what is left
  Ref<Object> SetActive_obj;        // hidden until then
  std::string ItemsName, ItemsName_2, ItemsName_3;
  int ItemsRollMax = 10, ItemsRollMax_2 = 10, ItemsRollMax_3 = 10;  // each is found one time in so many
  int Npc_ID = 0, NpcRollMax = 10;                                  // and so is who was hiding in it
  std::string Say;
  std::string TaskID;  // a key that is raised to Task_Value
  int Task_Value = 0;

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void lateFrame() override;

 private:
  void breakUp();
};
