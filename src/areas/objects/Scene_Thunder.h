#pragma once

#include "combat/shots/Lightning.h"

// A field of lightning. It hurts everybody, unless it has an owner.
class Scene_Thunder : public Lightning {
 public:
  Ref<Object> Tag_obj;   // it strikes round this, or else round itself
  float Hit_cd_Max = 0;  // s between the strikes of one bolt; 0 stands for 5
  int Distance = 0;      // its reach in tenths of a unit; 0 stands for 100
  int Atk = 0;           // 0 stands for 1500

  void fields(Fields& f) override;
  void started() override;
  void step() override;
};
