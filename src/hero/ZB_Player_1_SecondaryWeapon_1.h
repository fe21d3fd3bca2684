#pragma once

#include "engine/engine.h"

// The hunter's hook and rope. It flies eight units, pulls him to whatever it catches, and comes home.
class ZB_Player_1_SecondaryWeapon_1 : public Component {
 public:
  static inline bool WaitBack = false;  // the hook is out; clearing it brings the hook home at once

  Ref<Object> Tag_obj;    // what it holds
  bool CallBack = false;  // it is coming back

  void StartGet(const Object& Hitdian);

  void fields(Fields& f) override { f("an_obj", an_obj); }
  void contactBegin(const Contact& contact) override { ToObj(contact.other); }
  void contactStay(const Contact& contact) override { ToObj(contact.other); }
  void lateFrame() override;

 private:
  void ToObj(const Collider& other);
  void pull(Object& body, float ToTag);
  void letGo();

  Ref<Object> an_obj;      // hook and rope as they are seen
  Vec2 v3;                 // its place on what it holds
  bool CanGet_on = false;  // it has caught nothing since the launch
  float ReBack_Timer = 0;  // s of pulling
};

// Units and solid scenery give a hook or a thruster a hold.
bool givesHold(const Collider& thing);
