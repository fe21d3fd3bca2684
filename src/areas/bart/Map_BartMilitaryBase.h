#pragma once

#include <vector>

#include "engine/draw/animator.h"
#include "engine/engine.h"

class Scene_DefenseDevice_obj;
class Scene_Device;
class Scene_door_ByTagObj;
class Scene_JopUse_obj;

// The military base under the ice. Every floor has one of these, and gives it what there is on that floor: the charges
// before the sealed passage, the broken power units, whatever wakes when the power is back, and the two guardians.
class Map_BartMilitaryBase : public Component {
 public:
  // Stages of the base's quest.
  enum Stage { kBlasting = 5, kOpen = 6, kFirstUnit = 7, kSecondUnit = 8, kPowered = 9 };
  static inline int Task_value = 0;

  int F_ID = 0;  // the floor; 1 to 4 are dark until there is power

  // 1F
  Ref<Object> Obj_1F_DoorOpen, Obj_1F_DoorClose;
  Ref<Object> Effect_Baozha_obj;
  std::vector<Ref<Object>> Effect_Baozha_pos_obj;  // the charges, in the order in which they go off

  // What comes on with the power.
  std::vector<Ref<Scene_DefenseDevice_obj>> DefenseDevice_obj;
  std::vector<Ref<Animator>> Light_Lift;      // "lift_on" and "lift_off"
  std::vector<Ref<Animator>> Light_Power_5F;  // "on" and "off"

  // -3F: the defence machine wakes while the gate of its hall stands open.
  Ref<Object> Boss_DefenseDevicePaotai_pos;
  Ref<Scene_door_ByTagObj> DoorByTagObj_obj;

  // -4F: two power units, and the work that each needs before its switches do anything; entry 0 is not used.
  Ref<Scene_Device> Device_obj_1_4F, Device_obj_2_4F;
  std::vector<Ref<Scene_JopUse_obj>> DeviceJobUse_obj_1_4F, DeviceJobUse_obj_2_4F;

  // -6F and -7F: each platform waits where the player comes in.
  Ref<Object> MobileStation_obj_6F, MobileStation_obj_7F;

  // The bottom: four switches bring up the last guardian on a platform of its own.
  Ref<Scene_Device> Device_obj;
  Ref<Object> Boss_pos;
  Ref<Object> Boss_MobileStation_obj;
  bool On_8F = false;

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void lateFrame() override { check(); }

 private:
  struct PowerUnit {
    Scene_Device& panel;
    const std::vector<Ref<Scene_JopUse_obj>>& repairs;
    int ownStage, otherStage;  // once it runs alone, and once the other does
  };

  float Baozha_cd = 0;
  float timer_4F = 1;  // toward the next look at the power units; the first comes at once
  float Boss_timer = 0;
  Ref<Object> Boss_DefenseDevicePaotai_obj, Boss_obj;
  bool On_over_8F = false;

  void check();
  void watchCharges();
  void blast();
  void openPassage();
  void arm(Scene_DefenseDevice_obj& hatch) const;
  void watch(const PowerUnit& unit);
  void wakeMachine() const;
  void prepareGuardian();
  void raiseGuardian();
};
