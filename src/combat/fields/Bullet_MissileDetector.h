#pragma once
#include <array>

#include "combat/hit/MetList.h"
#include "engine/engine.h"

class Bullet_Track;

// Watches for missiles aimed at its user and points out the nearest that is still coming, for the guns to shoot down.
class Bullet_MissileDetector : public Component {
 public:
  Ref<Object> User_obj;
  std::array<Ref<Object>, 30> Tag_obj;  // the missiles it knows of
  Ref<Object> Near_Tag_obj;             // the one to shoot at

  void fields(Fields& f) override;
  void lateFrame() override;
  void contactBegin(const Contact& contact) override;

 private:
  float timer = 0;  // s since it last chose
  MetList TagValue;
  Ref<Object> NowScene_obj;

  bool isComing(const Object& missile) const;
  void choose();
};
