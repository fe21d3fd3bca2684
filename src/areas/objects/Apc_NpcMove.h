#pragma once

#include <string>
#include <vector>

#include "engine/engine.h"

// Walks its object along waypoints while the main story is within a range of steps. Before that it is parked; after
// it, or at the last waypoint, it is gone.
class Apc_NpcMove : public Component {
 public:
  int minTask_Num = 0, maxTask_Num = 0;
  std::vector<Ref<Object>> Move_dian;  // the waypoints; a script may swap them
  int temp = 0;                        // the next of them
  float Speed = 0, RotSpeed = 0;       // 0 stands for 1.2 and 300
  Ref<Object> Effect_track;            // template of the marks it leaves
  std::string TagOutDian_ID;           // it is there only for those who came by this arrival
  Ref<Object> TagOutDian_obj;
  Ref<Object> SetActiveFalse_ByTagObj;  // it is gone as soon as this shows
  bool No_SetActiveFalse = false;       // it stays at the end
  bool IsLoop = false;
  bool IsToMax = false;  // it stands at the last waypoint
  bool Camera_LookByToMax = false;
  std::string FeederTask_Save;  // the stage that its going sets
  int FeederTask_Save_Num = 0;
  bool on = false;  // it is out

  int max() const { return int(Move_dian.size()); }

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void lateFrame() override;

 private:
  float ReTurn_CD = 1;
  int TagID = 0;  // the main story's step, read once a second
  Vec2 Start_v3;
  float Track_timer = 0;

  void finish();
  void walkOn();
};
