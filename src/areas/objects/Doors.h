#pragma once

#include <string>
#include <vector>

#include "engine/engine.h"

// Opens for whoever walks up to it, and shuts 2 s after the last has left. The first to come decides.
class Scene_door : public Component {
 public:
  enum Lock { kNone = 0, kKey = 1, kForGood = 2 };

  int Need_Num = kNone;
  Ref<Collider> door_obj;  // what blocks the way
  bool on = false;         // it has answered an arrival
  bool Stay = false;       // somebody is near; each of them says so again in every step

  void Open();
  void Close();

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override { show(false); }
  void contactBegin(const Contact& contact) override;
  void contactStay(const Contact& contact) override;
  void contactEnd(const Contact& contact) override;
  void lateFrame() override;

 private:
  float on_timer = 0;

  void show(bool open);
};

// A gate whose panels slide while two kinds of body are both near, say the player and his enemies. It looks round
// anew every 3 s, and returns at a third of its speed.
class Scene_door_ByTagObj : public Component {
 public:
  std::string on_TagName, on_TagName_2;  // either is the first kind
  std::string off_TagName;               // the second; neutral units do not count
  bool on = false;
  Ref<Object> Door_obj_1, Door_obj_2;
  std::vector<Ref<Object>> Door_obj_all_1, Door_obj_all_2;
  float Door_obj_1_Y_on = 0, Door_obj_1_Y_off = 0, Door_obj_2_Y_on = 0, Door_obj_2_Y_off = 0;
  float Door_obj_all_1_Y_on = 0, Door_obj_all_1_Y_off = 0, Door_obj_all_2_Y_on = 0, Door_obj_all_2_Y_off = 0;
  float Speed = 0;

  void ToObj(Collider& other);

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void contactBegin(const Contact& contact) override { ToObj(contact.other); }
  void contactStay(const Contact& contact) override { ToObj(contact.other); }
  void lateFrame() override;

 private:
  bool on_TagName_on = false, off_TagName_on = false;  // seen in this window
  float ReCheck_timer = 0;

  bool slide(const Ref<Object>& panel, float heightOn, float heightOff) const;
};
