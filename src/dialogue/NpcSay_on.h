#pragma once

#include <string>

#include "engine/engine.h"

// An invisible zone that opens a conversation, or shows a remark, when the player drives in and one of its gates is
// open. A zone without gates always speaks.
class NpcSay_on : public Component {
 public:
  int NpcSay_Num = 0;     // the conversation
  std::string Say;        // or, in a zone without gates and arrival point, this remark
  bool IsDestroy = true;  // it speaks once a visit

  int Task_ID = 0;               // gate: the main quest is at exactly this stage
  int FeederTask_ID = 0;         // gate: a side quest is at exactly this stage,
  std::string FeederTask_Save;   // and this is its key
  std::string DestroyByTagKill;  // gate: this counter is still 0

  Ref<Object> TagOutDian_Obj;  // the zone works only for one who came by this arrival point,
  std::string TagOutDian_ID;   // which may also be given by its id

  void IsDestroy_on();

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void contactBegin(const Contact& contact) override;

 private:
  bool isGated() const;
  bool hasOpenGate() const;
  void speak();
};
