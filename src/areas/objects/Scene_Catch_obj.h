#pragma once

#include <string>
#include <vector>

#include "engine/engine.h"

// Where the hunter can take hold. He carries what is loose and no heavier than he is, and clings to everything else.
class Scene_Catch_obj : public Component {
 public:
  bool on = false;                      // it is held
  bool Delete_on = false;               // request: let go and remove itself
  float CanCatchCD = 0;                 // s until it can be grabbed again
  std::vector<std::string> BeCatchSay;  // what it says while it is carried

  void fields(Fields& f) override { f("BeCatchSay", BeCatchSay); }
  void contactStay(const Contact& contact) override;
  void contactEnd(const Contact& contact) override;
  void lateFrame() override;
  void disabled() override { letGo(); }

 private:
  Ref<Object> Add_Pos_obj;  // rides on the one who holds, and marks the place of the other
  float CatchOut = 0;       // s toward the next try to break free
  float BeCatchSay_cd = 0;

  bool isCandidate() const;
  void offer(Object& hunter);
  void hold();
  void complain();
  void struggle();
  void breakFree();
  void letGo();
};
