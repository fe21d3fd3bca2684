#pragma once

#include <map>
#include <string>
#include <vector>

#include "events/Race.h"

// What a place on the podium wins: money, a thing, a part for the tank, or a follower.
struct RacePrize {
  int digit = 0;  // it is won when this one is drawn; 0: whenever no other prize of the place is
  int gold = 0;
  std::string item, part;
  int count = 1;         // of the item
  std::string follower;  // "SlaveGirl" or "SlaveBoy"
  std::string sort, label;
  Ref<Object> display;  // what stands beside the place's sign
  Ref<Object> remains;  // of a follower whom nobody has freed

  void fields(Fields& f);
  void validate(Problems& problems) const;

  // "战车装备 底盘[...]", or without the gap.
  std::string name(const char* gap) const;
  std::string followersName() const { return plain().getText(follower + "_Name"); }
};

// The track of a race: it sets up the grid, counts down, keeps the time, and gives out the prizes. Whoever has paid at
// the desk starts it by the race's RaceCar_Ready; whoever leaves before the end has lost.
class RaceTrack : public Component {
 public:
  Race& race;

  // Their children are the checkpoints on the way round, the places on the grid, the place to which the player comes
  // back and the three of the podium, and the three signs that tell what can be won.
  Ref<Object> Check_obj, WaitPos_List, RewardPos_List, RaceCar_ReWard_obj;
  std::vector<Ref<Object>> RaceCar_all;  // templates of the rivals
  std::map<int, std::vector<RacePrize>> prizes;
  Ref<Object> Effect_Start_obj, Effect_Over_obj;  // the lights over the grid, and the cheering once somebody is home

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void frame() override;
  void destroyed() override;

 protected:
  explicit RaceTrack(Race& race) : race(race) {}

  virtual void ReTurn();
  virtual const Object& drawRival() { return *anyOf(RaceCar_all); }
  virtual void giveCourse(Object& rival) const = 0;
  virtual void racing() {}
  virtual void playerWins(int /*place*/) {}

 private:
  void countDown();
  void fillGrid();
  void holdOnGrid();
  void showGrid();
  void start();
  void keepTime();
  void noticeLostMount();
  void wrapUp();
  void spare(bool isHome) const;
  void awardPrizes();
  void put(Object& car, int spot) const;
  void give(const RacePrize& won) const;
  void leaveToRival(const RacePrize& won, int place, Object& car) const;
  void destroyRivals(int podium) const;
  void redrawPrizes();
  void showPrizes();
  const RacePrize& prizeOf(int place) const;
  void note(const char* what, const std::string& text) const;  // about the prize, for the desk

  std::string RaceCar_ReWard = "1111";  // the digits drawn for the places, from its second character
  std::array<Ref<Object>, 4> RaceCar_ReWard_Show_objTag;
  float Ready_timer = 0;
  int LookID = 0;            // the second of the countdown that has been shown
  bool ReWard_Wait = false;  // the prizes have been given
  float ReWard_Waittimer = 0;
  bool Check_ReTurn = false;  // the next race has been seen to be some time away
  bool hasLostMount = false;  // the race goes on without the player
};
