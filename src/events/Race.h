#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/engine.h"

// A race as everybody on the track sees it: the track itself, its checkpoints and referees, and the cars. An entrant is
// known by the number of his slot, 1 to 8; entry 0 of every list stays empty.
class Race {
 public:
  static constexpr int kSlots = 9;
  template <class T>
  using BySlot = std::array<T, kSlots>;

  const std::string id;     // names its keys: "Kharga", "Kharga_MechanicalTrack"
  const int firstLap;       // the lap count of a car on the grid
  const float honestShare;  // of all checkpoints: whoever has passed fewer is not ranked

  bool RaceCar_Ready = false;  // request: begin the countdown; set while it runs
  bool RaceCar_Start = false;  // the cars are racing
  bool RaceCar_Over = false;   // the results are out
  int RaceCar_FinishMax = 3;   // laps
  float on_timer = 0;          // s since the start

  BySlot<Ref<Object>> RaceCar_obj;
  BySlot<int> RaceCar_Check_MaxValue{};  // checkpoints that counted
  BySlot<int> RaceCar_Check_NowRun{};    // laps
  BySlot<int> Warning_List{};            // by the referees
  BySlot<bool> End_List{};               // his race has ended, one way or another
  BySlot<float> OverTime_List{};         // when he finished; 0: he has not
  BySlot<int> Winner_List{};             // slots: who finished from the front, who dropped out from the back
  BySlot<int> ReWard_List{};             // slots of those who are ranked, by place
  BySlot<int> steps{};                   // checkpoints behind him on the course, those that he left out too
  std::vector<Vec2> checkpoints;

  Race(std::string id, int firstLap, float honestShare)
      : id(std::move(id)), firstLap(firstLap), honestShare(honestShare) {}

  void ReTurn();
  int Check_max() const { return int(checkpoints.size()); }
  bool isOn() const { return RaceCar_Ready || RaceCar_Start || RaceCar_Over; }
  bool isRunning() const { return RaceCar_Start && !RaceCar_Over; }
  int slotOf(const Object& car) const;  // 0 for one that takes no part
  int playersSlot() const;
  std::array<int, kSlots - 1> order() const;  // the slots as they lie in the race now

  void finish(int slot);   // he has crossed the line for the last time
  void dropOut(int slot);  // he is wrecked or disqualified
  void CheckEnd();         // once everybody's race has ended, the results are published

 private:
  float progress(int slot) const;
  bool isRanked(int slot) const;
  std::string rankedList();
  std::string listOfTheRest() const;
  void record(int place, int slot) const;
};
