#pragma once

#include <map>
#include <string>

#include "engine/engine.h"

class Player_ChassisUse;

// The look of the own tank: its paint and the hull of the mounted chassis, whose outline, lamps and tracks it takes
// over. Each chassis is a template named like its model.
class Player_Replace : public Component {
 public:
  static inline bool ReTurn = false;  // asks for the look to be rebuilt

  // The name of a paint in animation states; none for a number that is no paint.
  static const char* paintName(int id);

  std::string Color_Name = "Default";
  std::string After_ChassisID;  // the model that is shown
  Ref<Object> Hit_Pos;          // the hull's nose
  Ref<Object> Light_Obj;        // headlights
  bool TopLight_On = false;     // it has a beacon
  Ref<Object> Tank_Track2;      // tread marks and dust

  // Runs the special powers of the chassis. Weapons call it before they fire, so that a burst counts for that shot.
  void GetState();
  // Marks that have been made stay on the ground.
  void showTracks(bool shown);

  void fields(Fields& f) override;
  void lateFrame() override;

 private:
  Ref<Collider> Tag_Collider, Tag_ColliderTrigger;
  std::map<std::string, Ref<Player_ChassisUse>> Replace_Chassis_Di_obj;  // every chassis shown so far
  Ref<Player_ChassisUse> chassis;

  void rebuild();
  void showChassis(const std::string& model);
  void takeOver();
};
