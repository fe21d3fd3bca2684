#pragma once

#include <set>
#include <vector>

#include "engine/draw/world_text.h"
#include "engine/engine.h"

class UnitSlot;

// A climb round a centre, against the clock, counted in quarter turns. The floor is flat: only the count tells how high
// somebody is.
namespace spiral {

inline constexpr int kLevels = 7;

// 1 upper right, 2 upper left, 3 lower left, 4 lower right; on the line between two the one before still counts.
int quadrantAt(Vec2 centre, Vec2 place, int before);
int stepsBetween(int quadrant, int next);  // 1 or -1 for a quarter turn; right across is none
int levelAfter(int level, int steps);      // a level up or down at a time, from 2 below the ladder's foot to its top

}  // namespace spiral

// The turning ladder between the command hall and the roof of the raiders' stronghold: seven levels of a spiral, drawn
// one below the other. Whoever is more than a quarter turn away is out of sight, and comes after the player slowly.
// While Cassia is being chased its doors are shut, its machine wakes, and two squads close in from both ends.
class Map_LodiaPredator_RotateLadder : public Component {
 public:
  static constexpr int kTopStep = 22;

  // Of the area's file.
  Ref<Object> Scene_obj;                             // the centre
  std::vector<Ref<Object>> Ladder_obj;               // the levels' floors
  std::vector<Ref<Object>> Ladder_OtherObj;          // the two below the lowest
  Ref<Object> Door0_obj, Door6_obj;                  // what stands at either end,
  Ref<Object> Door0_Outdian_obj, Door6_Outdian_obj;  // and the arrivals there
  Ref<Object> Land_Rot;                              // goes round with the player,
  Ref<WorldText> Gauge;                              // and shows his level;
  Ref<Object> Npc_PosFront, Npc_PosBehind;           // and these a quarter turn ahead of him and behind

  // Where the player is.
  int TagQuadrant_Now = 0;  // 0 until the first frame
  int LadderNum_value = 0;  // steps of a quarter turn, up to the top one
  int LadderNum_Now = 0;    // level

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void frame() override;
  void lateFrame() override;
  void contactStay(const Contact& contact) override;
  void destroyed() override;

 private:
  struct Climber {
    Ref<Object> unit;
    int step = 0, quadrant = 0;
  };

  std::vector<Climber> climbers;
  std::set<Ref<Object>> TagObj_List;  // all that were ever taken for one
  int LadderNum_Before = -1;          // the level last drawn

  float Npc_LadderValue_timer = 0;
  float Npc_Instantiate_cd = 0;
  int Npc_Instantiate_max = 5;  // marauders still to come in this visit

  bool Task_IsOpenDoor = false;  // the chase is on
  float Task_Npc_timer = 0;
  int Task_FrontValue = kTopStep, Task_BehindValue = 0;  // where the squads are
  bool Task_NpcFront_on = false, Task_NpcBehind_on = false;
  bool Task_Npc_Lolotte = false, Task_Npc_Clara = false;
  Ref<Object> machine;

  void countSteps();
  void drawLevel();

  bool climbs(const Object& unit) const;
  void ToObj(Object& unit);
  void place(Climber& climber) const;
  void hideTheFar();
  void bringTheHidden();

  void sendMarauders();
  void chase();
  void closeIn();
  bool hasReachedPlayer(int& step) const;
  void sendSquad(const Object& from);
  void send(const UnitSlot& unit, const Object& from);
};
