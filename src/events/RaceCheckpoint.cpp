#include "events/RaceCheckpoint.h"

#include "combat/hit/RoleAttributes.h"
#include "hud/UI_fire.h"

namespace {
constexpr float kPassedSeconds = 1;
constexpr float kMarkerReach = 60;
constexpr float kDrivenOn = 6;  // nearer, a car may only be rolling to and fro
}  // namespace

void RaceCheckpoint::fields(Fields& f) {
  f("ID", ID);
  f("icon", icon);
  f("Wait", Wait);
  f("Pass", Pass);
  f("Number", Number);
}

void RaceCheckpoint::validate(Problems& problems) {
  problems.require(object().find<RoleAttributes>(), "without RoleAttributes the HUD cannot point to it");
}

void RaceCheckpoint::started() {
  show(Wait);
  if (Number) Number->text = join(shownNumber());
  UI_fire::Tip_otherPos(object(), join(shownNumber(), "号检查站"), true, kMarkerReach);
}

void RaceCheckpoint::show(const std::string& art) {
  for (const Ref<Sprite>& lamp : icon) lamp->art = art;
}

void RaceCheckpoint::frame() {
  const int player = race.playersSlot();
  const bool isNext = race.steps[player] % race.Check_max() == shownNumber() - 1;
  object().get<RoleAttributes>().CanLock = race.RaceCar_Start && player != 0 && !race.End_List[player] && isNext;

  for (Ref<Object>& car : TagObj)
    if (car && distance(car->place(), object().place()) > kDrivenOn) car = nullptr;
  if (Timer <= 0) return;
  Timer -= frameTime();
  if (Timer <= 0) show(Wait);
}

void RaceCheckpoint::contactBegin(const Contact& contact) {
  const int slot = race.slotOf(contact.object);
  if (slot == 0 || TagObj[slot] || race.End_List[slot] || !race.RaceCar_Start || !counts(slot)) return;

  TagObj[slot] = contact.object;
  Timer = kPassedSeconds;
  show(Pass);
  ++race.RaceCar_Check_MaxValue[slot];
  pass(slot);
  UI_fire::Tip(UI_fire::Color_White, passText(slot), object().place(), 2);
}

std::string RaceCheckpoint::passText(int slot) const {
  return join("第", slot, "号选手通过", shownNumber(), "号检查站！");
}
