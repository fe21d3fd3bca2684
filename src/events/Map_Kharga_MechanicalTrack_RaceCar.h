#pragma once

#include <optional>

#include "events/RaceTrack.h"

class Magazine;

// The gear race of Kharga: no referees, checkpoints in strict order, and a track that strikes back the harder, the more
// of the rivals are home or wrecked.
class Map_Kharga_MechanicalTrack_RaceCar : public RaceTrack {
 public:
  static inline Race state{"Kharga_MechanicalTrack", /*firstLap*/ 1, /*honestShare*/ 1};
  static inline bool Hit_TrackLock_on = false;     // locks close on the cars,
  static inline int Hit_TrackLock_Hit_objMax = 1;  // the more often, the higher this is
  static inline bool Hit_Chilun_on = false;        // gear wheels roll against the course,
  static inline int Hit_Chilun_Hit_objMax = 0;     // so many, and the faster

  std::vector<Vec2> Pos_List_1, Pos_List_2;     // the two lanes, waypoint beside waypoint
  std::vector<Ref<Object>> specialRaceCar_all;  // rivals whom one seldom meets
  Ref<Object> hazards;                          // a Magazine with a Lock and a Wheel
  Ref<Object> Hit_Chilun_Hit_objStartPos;

  Map_Kharga_MechanicalTrack_RaceCar() : RaceTrack(state) {}
  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void frame() override;
  void step() override;
  void destroyed() override;

  static void provokeTrack();  // by a rival's end

 protected:
  void ReTurn() override;
  const Object& drawRival() override;
  void giveCourse(Object& rival) const override;

 private:
  struct Wheel {
    Ref<Object> body;
    std::vector<Vec2> way;
    std::size_t goal = 0;
    std::optional<Vec2> reached;
    float timer = 0;  // s since then
  };

  void closeLocks();
  void rollWheels();
  void release(std::size_t number);
  void roll(Wheel& wheel, float level);

  Ref<Magazine> magazine;
  Ref<Object> specialRaceCar_objTag_1;  // the one met during this visit
  float Hit_TrackLock_timer = 0;
  Race::BySlot<Wheel> wheels;
  float Hit_Chilun_Hit_obj_Instantiate_timer = 0;  // since the last wheel
};
