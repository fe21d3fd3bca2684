#pragma once

#include <string>
#include <vector>

#include "areas/objects/DeviceMemory.h"
#include "areas/objects/Scene_Device.h"

// A part of the raiders' stronghold at Lodia. Its locks are worked from panels in the two wings and in the command
// hall; other panels show how they stand. On the roof Cassia and those of her lieutenants who still live wait for the
// player.
class Map_LodiaPredator : public Component {
 public:
  enum Lock : int { LeftWing, RightWing, Ladder };  // '1' in the stored text: it is released

  static inline bool Check_Door = false;  // request: read the locks again

  // From outside the panels, by the chase and by those who flee.
  static void release(int lock, bool released);

  Ref<Scene_Device> Device_Obj_1F_Left, Device_Obj_1F_Right, Device_Obj_2F_Centre;  // switch 1 of each works a lock,
  Ref<Scene_Device> Device_Obj_1F_Centre_Left, Device_Obj_1F_Centre_Right;          // these only show it
  Ref<Scene_Device> Device_Obj_2F_RotateLadder_0, Device_Obj_2F_RotateLadder_6;

  bool IsLodiaPredator_1F_Left = false, IsLodiaPredator_Top = false;
  std::vector<Ref<Object>> Task_Npc_Pos;  // where Cassia, Lolotte, Clara and Greg stand on the roof
  Ref<Object> Tank_obj;                   // gone once its chassis has been taken
  Ref<Animator> Flight;                   // Greg and Cassia, as far as their quest has come

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void lateFrame() override;
  void destroyed() override;

 private:
  std::string LodiaPredatorDoor_state = "00000";  // as last read
  bool Task_Npc_on = false;                       // the roof is set up for this visit

  void Check();
  void show(const Ref<Scene_Device>& panel, Lock lock) const;
  void heed(const Ref<Scene_Device>& panel, Lock lock);
  void letThemFlee() const;
  void confront() const;
};
