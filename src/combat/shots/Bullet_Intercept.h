#pragma once
#include <string>

#include "engine/engine.h"

// A launcher that sends interceptors after the missiles aimed at its user.
class Bullet_Intercept : public Component {
 public:
  std::string Tag_UserType;  // its Side
  Ref<Object> Tag_UserObj;   // whom it protects
  int Range = 0;             // 0 stands for 50
  float Find_CD = 2;         // s between salvoes
  float timer = 0;
  int InterceptMax = 0;  // interceptors in one salvo
  Ref<Object> Bullet_obj;
  int Bullet_Hp = 20;           // their strength
  Ref<Object> LockBullet_Tip;   // template of the mark on a hunted missile
  bool State_Inaction = false;  // it sat out the last salvo

  void fields(Fields& f) override;
  void started() override;
  void lateFrame() override;

 private:
  bool isIdle() const;
  bool isThreat(const Object& shot) const;
  void launchAt(Object& missile);
};
