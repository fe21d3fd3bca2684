#include "dialogue/NpcSay_on.h"

#include "combat/aim/Sides.h"
#include "core/Game.h"
#include "dialogue/FeederTask_all.h"
#include "dialogue/Script.h"
#include "dialogue/UI_NpcSay.h"

COMPONENT(NpcSay_on);

void NpcSay_on::fields(Fields& f) {
  f("NpcSay_Num", NpcSay_Num);
  f("Task_ID", Task_ID);
  f("FeederTask_ID", FeederTask_ID);
  f("FeederTask_Save", FeederTask_Save);
  f("DestroyByTagKill", DestroyByTagKill);
  f("TagOutDian_Obj", TagOutDian_Obj);
  f("TagOutDian_ID", TagOutDian_ID);
  f("Say", Say);
  f("IsDestroy", IsDestroy);
}

void NpcSay_on::validate(Problems& problems) {
  problems.require(NpcSay_Num == 0 || script::conversations().contains(NpcSay_Num),
                   join("there is no conversation ", NpcSay_Num));
  problems.require(FeederTask_ID == 0 || !FeederTask_Save.empty(), "FeederTask_ID needs FeederTask_Save");
}

void NpcSay_on::contactBegin(const Contact& contact) {
  if (Game::ActionStop) return;
  if (TagOutDian_Obj && TagOutDian_ID.empty()) TagOutDian_ID = TagOutDian_Obj->name;
  if (contact.object.tag() != Tag::Player) return;

  const bool cameTheRightWay = TagOutDian_ID.empty() || TagOutDian_ID == Game::TagOutDian_ID;
  if (cameTheRightWay && (!isGated() || hasOpenGate())) speak();
  FeederTask_all::ReTurn = true;
}

bool NpcSay_on::isGated() const { return Task_ID != 0 || FeederTask_ID != 0 || !DestroyByTagKill.empty(); }

bool NpcSay_on::hasOpenGate() const {
  return (Task_ID != 0 && plain().getInt(FeederTask_all::MainKey) == Task_ID) ||
         (FeederTask_ID != 0 && plain().getInt(FeederTask_Save) == FeederTask_ID) ||
         (!DestroyByTagKill.empty() && plain().getInt(DestroyByTagKill) == 0);
}

void NpcSay_on::speak() {
  if (!isGated() && TagOutDian_ID.empty() && !Say.empty())
    UI_NpcSay::SayOn(Say);
  else
    UI_NpcSay::SayInTurn(NpcSay_Num);  // he may drive in while somebody is speaking to him from afar
  IsDestroy_on();
}

void NpcSay_on::IsDestroy_on() {
  if (IsDestroy) destroy(object());
}
