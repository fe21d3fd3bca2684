#include "events/Race.h"

#include <algorithm>

#include "combat/hit/RoleAttributes.h"
#include "core/ClockText.h"
#include "core/Game.h"
#include "dialogue/UI_NpcSay.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"

namespace {

constexpr int kMostWarnings = 2;

// At the first free place from one end of the list to the other. Nobody ends twice.
void enter(Race::BySlot<int>& list, int slot, int from, int to) {
  if (std::ranges::count(list, slot) > 0) return;
  const int way = from < to ? 1 : -1;
  for (int place = from; place != to + way; place += way)
    if (list[place] == 0) return void(list[place] = slot);
}

}  // namespace

void Race::ReTurn() {
  RaceCar_Ready = RaceCar_Start = RaceCar_Over = false;
  on_timer = 0;
  RaceCar_obj = {};
  RaceCar_Check_NowRun.fill(firstLap);
  End_List = {};
  OverTime_List = {};
  RaceCar_Check_MaxValue = Warning_List = Winner_List = ReWard_List = steps = {};
}

int Race::slotOf(const Object& car) const {
  for (int slot = 1; slot < kSlots; ++slot)
    if (RaceCar_obj[slot] == car) return slot;
  return 0;
}

int Race::playersSlot() const { return Game::Player_obj ? slotOf(*Game::Player_obj) : 0; }

// ---- the order on the track ----

float Race::progress(int slot) const {
  constexpr float kFinished = 1e6f;
  if (OverTime_List[slot] > 0) return kFinished - OverTime_List[slot];
  if (End_List[slot] || !RaceCar_obj[slot] || checkpoints.empty()) return -1;
  const Vec2 next = checkpoints[steps[slot] % Check_max()];
  return float(steps[slot]) + 1 / (1 + distance(RaceCar_obj[slot]->place(), next));
}

std::array<int, Race::kSlots - 1> Race::order() const {
  std::array<int, kSlots - 1> slots{1, 2, 3, 4, 5, 6, 7, 8};
  std::ranges::stable_sort(slots, std::greater(), [&](int slot) { return progress(slot); });
  return slots;
}

// ---- how it ends ----

void Race::finish(int slot) {
  End_List[slot] = true;
  OverTime_List[slot] = on_timer;
  UI_fire::Banner(join("第", slot, "号选手通过终点！时间为", clockText(toInt(on_timer), 2)));
  enter(Winner_List, slot, 1, kSlots - 1);
  CheckEnd();
  if (slot == playersSlot()) Game::BulletTime_on = true;
}

// The winner's place is never taken from the back.
void Race::dropOut(int slot) {
  End_List[slot] = true;
  enter(Winner_List, slot, kSlots - 1, 2);
  CheckEnd();
}

void Race::CheckEnd() {
  if (RaceCar_Over || std::count(End_List.begin() + 1, End_List.end(), false) > 0) return;
  RaceCar_Over = true;
  UI_fire::Banner("竞速大赛结束！");
  const std::string board = "竞速大赛结束！结果公布！\n------入榜名单------\n\n" + rankedList() + UI_All::Color_Grey +
                            "\n------淘汰名单------\n\n" + listOfTheRest();
  UI_NpcSay::SayOn("竞速大赛结束！结果公布！");
  UI_All::Tip(board);
}

bool Race::isRanked(int slot) const {
  const int fewest = toInt(float(Check_max() * RaceCar_FinishMax) * honestShare);
  return RaceCar_Check_MaxValue[slot] >= fewest && OverTime_List[slot] > 0 && Warning_List[slot] <= kMostWarnings;
}

std::string Race::rankedList() {
  std::string list;
  int place = 0;
  for (const int slot : Winner_List) {
    if (slot == 0 || !isRanked(slot)) continue;
    ReWard_List[++place] = slot;
    const std::string time = join(UI_All::Color_Green, " [时间：", stopwatchText(OverTime_List[slot]), "]");
    list += slot == playersSlot()
                ? join(UI_All::Color_Blue, "- No.", place, UI_All::Color_Blue, " 第", slot, "号选手", time,
                       UI_All::Color_Blue, " -\n")
                : join(UI_All::Color_Blue, "No.", place, UI_All::Color_Yellowish, " 第", slot, "号选手", time, "\n");
    record(place, slot);
  }
  return list.empty() ? UI_All::Color_Grey + "\n[无]\n" : list;
}

void Race::record(int place, int slot) const {
  const std::string keys = id + "_RaceCar_";
  const RoleAttributes* stats = statsOf(RaceCar_obj[slot]);
  const std::string name = join("第", slot, "号选手 ",
                                slot == playersSlot() ? Game::Player_Name
                                : stats               ? stats->Name
                                                      : "");
  const float time = OverTime_List[slot];
  if (time < plain().getFloat(keys + "BestTimer", 1e9f)) {
    plain().setFloat(keys + "BestTimer", time);
    plain().setText(keys + "BestName", name);
  }
  plain().setText(join(keys, "TopName_", place), name);
  plain().setFloat(join(keys, "TopTimer_", place), time);
}

std::string Race::listOfTheRest() const {
  std::string list;
  for (const int slot : Winner_List) {
    if (slot == 0 || isRanked(slot)) continue;
    const std::string mark = Warning_List[slot] > kMostWarnings ? UI_All::Color_Red + " [取消资格]"
                             : OverTime_List[slot] <= 0         ? UI_All::Color_Grey + " [退出比赛]"
                                                                : UI_All::Color_Purple + " [赛果存疑]";
    list += slot == playersSlot() ? join(UI_All::Color_Blue, "- 第", slot, "号选手", mark, UI_All::Color_Blue, " -\n")
                                  : join(UI_All::Color_Yellowish, "第", slot, "号选手", mark, "\n");
  }
  return list.empty() ? UI_All::Color_Grey + "\n[无]\n" : list;
}
