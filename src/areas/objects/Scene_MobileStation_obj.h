#pragma once

#include <array>
#include <vector>

#include "areas/objects/Scene_Use_obj.h"
#include "engine/draw/animator.h"
#include "engine/sound.h"

// A platform that carries whoever stands on it along a shaft. The player works it with five levers. It keeps its load
// aboard until it stands exactly at a dock: only there does the way off open.
//
// The same class is on the platform, on the feelers round its rim, on the mark that has to meet a dock, and on the
// docks.
class Scene_MobileStation_obj : public Component {
 public:
  // The platform.
  bool IsMobileStation_obj = false;
  std::vector<Ref<Scene_Use_obj>> Set_obj;           // its levers: a quarter turn, up, down, left, right
  Ref<Object> Scene_obj;                             // its floor
  Ref<Object> Door_obj;                              // shut while the load has to stay aboard,
  float Min_X = 0, Min_Y = 0, Max_X = 0, Max_Y = 0;  // which is kept in here
  float MoveSpeed = 1;
  Ref<Object> Say_Stop_obj;    // the clank of starting and stopping
  Ref<Sound> Say_Running_obj;  // and the hum in between
  bool Running = false;
  bool IsUse = false;  // it has run since it was last docked

  // What sits on it.
  Ref<Scene_MobileStation_obj> MobileStation_obj;
  bool IsCheck_Up_obj = false, IsCheck_Down_obj = false, IsCheck_Left_obj = false, IsCheck_Right_obj = false;
  bool IsOutdian_obj = false;  // the mark

  // A dock.
  bool IsOutdianStay_obj = false;
  Ref<Object> Box_obj;    // its barrier
  Ref<Animator> Stay_an;  // "toon" opens it, "tooff" shuts it

  void ToObj(Object& body);  // takes it aboard
  void Clear();              // lets everybody go; an empty platform goes itself

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void frame() override;
  void lateFrame() override;
  void contactBegin(const Contact& contact) override { contactStay(contact); }
  void contactStay(const Contact& contact) override;
  void contactEnd(const Contact& contact) override;

 private:
  enum Lever { kTurn, kUp, kDown, kLeft, kRight, kLevers, kNone };

  Lever engaged = kNone;
  std::array<bool, kLevers> blocked{};  // something is in the way on that side
  float After_Rot = 0;                  // the heading at the end of the turn
  float ReTurn_CD = 0;
  std::vector<Ref<Object>> Obj;  // its load
  Ref<Object> NowScene_obj;
  bool Stay_Ok_Tip = false;  // a dock has complained of this stop

  void steer();
  void move();
  void turn();
  void stopLever();
  void holdLoad();
  void keepAboard(Object& body) const;
  bool isOverTheRail(const Object& body) const;
  void setRunning(bool running);
  void saveParkedTanks();
  void release(Object& body);
  bool carries(const Object& body) const { return body.parent() == &object(); }

  Lever watchedSide() const;
  void receive(const Object& mark);
  void openBarrier(bool open);
};
