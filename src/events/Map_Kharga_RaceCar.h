#pragma once

#include "events/RaceTrack.h"

// The street race of Kharga: through the dunes, past referees who want no shooting. Whoever leaves out a checkpoint on
// a short cut now and then is still ranked.
class Map_Kharga_RaceCar : public RaceTrack {
 public:
  static inline Race state{"Kharga", /*firstLap*/ 0, /*honestShare*/ 0.8f};
  static inline std::vector<Race::BySlot<int>> RaceCar_Check_Value;  // how often each checkpoint has counted
  static inline bool Warning_PlayerFiring = false;                   // his side has just hit a rival

  std::vector<Vec2> Pos_List, PosShortCut_List_1, PosShortCut_List_2;  // the course, and the two ways across

  Map_Kharga_RaceCar() : RaceTrack(state) {}
  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void ReTurn() override;
  void giveCourse(Object& rival) const override;
  void racing() override;
  void playerWins(int place) override;

 private:
  float Warning_PlayerFiring_timer = 0;
};
