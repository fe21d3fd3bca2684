#include "items/Items_Collection_GetBox.h"

#include "core/Game.h"
#include "core/Pacing.h"
#include "engine/sound.h"
#include "hud/UI_fire.h"
#include "items/Game_Items.h"
#include "items/Notices.h"
#include "items/SavedMarks.h"

COMPONENT(Items_Collection_GetBox);

namespace {

SavedMarks stocked() { return {"Save_Items_Collection_Num", Items_Collection_GetBox::Save_Items_Collection_Num, 0}; }

bool lacks(const std::string& tool) { return !tool.empty() && Game_Items::GetNum(tool) < 1; }

void giveOneOf(const std::vector<std::string>& items, int least, int below) {
  if (items.empty()) return;
  const std::string& id = anyOf(items);
  Game_Items::Get_Items(id, randomInt(least, below), true);
}

void wearOut(const std::string& item, int chance) {
  if (!item.empty() && !lacks(item) && oneIn(chance)) Game_Items::Get_Items(item, -1, true);
}

}  // namespace

void Items_Collection_GetBox::fields(Fields& f) {
  f("Instantiate_ByValueMax", Instantiate_ByValueMax);
  f("GetValueMax", GetValueMax);
  f("GetValue_ReTurnTimer", GetValue_ReTurnTimer);
  f("DestroyByOver", DestroyByOver);
  f("SaveID", SaveID);
  f("TimeMax", TimeMax);
  f("Hide_obj", Hide_obj);
  f("CanGet", CanGet);
  f("GetItems", GetItems);
  f("GetItems_min", GetItems_min);
  f("GetItems_max", GetItems_max);
  f("OtherRoll", OtherRoll);
  f("OtherGetItems", OtherGetItems);
  f("OtherGetItems_min", OtherGetItems_min);
  f("OtherGetItems_max", OtherGetItems_max);
  f("NeedItems_1", NeedItems_1);
  f("NeedItems_2", NeedItems_2);
  f("DestroyRoll_1", DestroyRoll_1);
  f("DestroyRoll_2", DestroyRoll_2);
  f("DestroyIfHave", DestroyIfHave);
  f("NeedTimer", NeedTimer);
  f("FalseByFire", FalseByFire);
  f("User", User);
  f("NoNeedAngle", NoNeedAngle);
  f("StartTip", StartTip);
  f("FinishTip", FinishTip);
  f("Say", Say);
}

void Items_Collection_GetBox::validate(Problems& problems) {
  for (const auto& ids : {GetItems, OtherGetItems, {NeedItems_1, NeedItems_2, DestroyIfHave}})
    for (const std::string& id : ids) problems.require(id.empty() || Game_Items::isItem(id), id + " is no item");
  problems.require(!GetItems.empty(), "there is nothing to gather");
  problems.require(NeedTimer > 0, "NeedTimer must be above 0");
  problems.require(SavedMarks::isIndex(SaveID), "SaveID is out of range");
}

void Items_Collection_GetBox::started() {
  if (!oneIn(Instantiate_ByValueMax)) return destroy(object());
  if (SaveID != 0) GetValueMax = stocked().isSet(SaveID) ? 1 : 0;
  showStock();
}

void Items_Collection_GetBox::disabled() {
  UseTarget::disabled();
  if (Game::Collecton_obj == object()) Game::Collecton_obj = nullptr;
}

void Items_Collection_GetBox::lateFrame() {
  if (Game::ActionStop) return;
  if (isEmpty()) regrow();
  if (Game::Collecton_obj == object() && hasPassed(Check_timer, 1)) workASecond();
  offerUse();
  showStock();
}

void Items_Collection_GetBox::showStock() {
  if (Hide_obj) Hide_obj->enable(!isEmpty());
}

void Items_Collection_GetBox::regrow() {
  if (SaveID != 0 && hasPassed(timer, float(TimeMax)) && oneIn(2))
    SetValueMax(1);
  else if (GetValue_ReTurnTimer > 0 && hasPassed(GetValue_ReTurnTimer_timer, GetValue_ReTurnTimer))
    ++GetValueMax;
}

void Items_Collection_GetBox::SetValueMax(int value) {
  if (SaveID != 0) stocked().set(SaveID, true);
  GetValueMax = value;
}

void Items_Collection_GetBox::pressed() {
  if (Game::ActionStop || playerIsVehicle() || !CanGet) return;
  if (!IsStay_on) return Game::note(notice::kTooFar, 1);
  IsStart();
}

void Items_Collection_GetBox::IsStart() {
  if (Game::IsFire) return Game::note(notice::kInFight, 1);
  if (Game::Collecton_obj) return;
  Game::Collecton_obj = object();
  Check_timer = 1;  // the first second of work counts at once
  Game::note(isEmpty() ? FinishTip : StartTip);
}

void Items_Collection_GetBox::IsFalse() {
  Get_timer = 0;
  Game::Collecton_obj = nullptr;
  UI_fire::Banner("操作中断");
  Game::note("操作中断");
}

void Items_Collection_GetBox::workASecond() {
  if (stopIfHindered()) return;
  Get_timer += 1;
  if (auto* stroke = object().find<Sound>()) stroke->play();
  UI_fire::Banner(join("进行中 ", withDecimals(Get_timer / NeedTimer * 100, 1), '%'));
  if (!Say.empty() && oneIn(5)) Game::note(anyOf(Say));
  if (Get_timer >= NeedTimer) finish();
  if (!IsStay_on) IsFalse();
}

bool Items_Collection_GetBox::stopIfHindered() {
  std::string reason;
  if (lacks(NeedItems_1) || lacks(NeedItems_2))
    reason = "缺少 " + Game_Items::nameOf(lacks(NeedItems_1) ? NeedItems_1 : NeedItems_2);
  else if (User == 1 && playerIsVehicle())
    reason = "战车中无法操作";
  else if (FalseByFire && Game::IsFire)
    reason = notice::kInFight;
  else if (!isEmpty() && CanGet)
    return false;

  if (!reason.empty()) Game::note(reason);  // first: a third line would float behind the banner
  IsFalse();
  if (reason.empty() && isEmpty()) notice::floatAt(FinishTip, object().place());
  return true;
}

void Items_Collection_GetBox::finish() {
  Get_timer = 0;
  Game::Collecton_obj = nullptr;
  --GetValueMax;
  if (isEmpty() && DestroyByOver) destroy(object());
  if (SaveID != 0) stocked().set(SaveID, false);
  UI_fire::Banner(FinishTip);
  notice::floatAt(FinishTip, object().place());
  sound::playAt("pickup", object().place());

  giveOneOf(GetItems, GetItems_min, GetItems_max);
  if (oneIn(OtherRoll)) giveOneOf(OtherGetItems, OtherGetItems_min, OtherGetItems_max);
  wearOut(NeedItems_1, DestroyRoll_1);
  wearOut(NeedItems_2, DestroyRoll_2);
  wearOut(DestroyIfHave, 1);
}
