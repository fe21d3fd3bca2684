#pragma once

#include <optional>
#include <string>
#include <vector>

#include "combat/aim/Magazine.h"
#include "engine/draw/sprite.h"
#include "engine/draw/world_text.h"
#include "events/Race.h"
#include "units/Fighter.h"
#include "units/Turret.h"

namespace engine {
class Sound;
}

// A rival in a race. It drives its own line through the course: the longer it keeps it, the faster it goes and the
// worse it turns. Now and then it picks a fight with whoever is nearest, and it may give back what the player gives it.
class RaceCar : public Fighter {
 public:
  using Course = std::vector<Vec2>;

  // A part of the car that hurts whoever touches it, all the time or by turns.
  struct Blades : Attack {
    float on = 0, off = 0;  // s of each turn; 0: always
    int headStart = 0;      // a turn may be shorter by up to so many seconds
    bool isOn = false;
    float timer = 0;

    void fields(Fields& f);
  };

  // Given by the track before the car starts.
  Course Pos_List_1, Pos_List_2, Pos_List_3;

  // The model.
  std::vector<Turret> turrets;
  Gun gun;
  std::vector<Blades> blades;
  Ref<Object> Dilei_obj, Dilei_Hitdian;  // a mine, and where it is dropped
  Payload mineLoad;
  float Dilei_timer = 30, Dilei_cd = 1;  // s between batches, and between the mines of one
  int Dilei_valueMax = 1;                // mines in a batch
  int Roll_Active = 0;                   // how ready it is to pick a fight, up to 10; 0: it never does
  float Accuracy_Value = 0;              // how far its line may lie beside the others', in tenths of a unit
  std::vector<std::string> Say_List;
  std::vector<Ref<Sprite>> icon_obj;  // places for stickers,
  std::vector<std::string> icon_all;  // which are drawn from these; an empty one leaves the place bare
  Ref<Object> Penshe_obj;             // the jet flame
  Ref<Object> Say_Penshe_obj;         // the bang with which it comes
  Ref<Sound> engine;
  Ref<WorldText> Number;  // on its roof

  int ID = 0;
  std::string Name;
  bool End = false;     // its race is over
  bool Firing = false;  // it has a target before its guns, or had one a moment ago

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  // In what the two races differ.
  struct Manners {
    float arrival;     // a waypoint is reached at this distance
    float boostsFrom;  // it boosts while it points past its waypoint by more than so many degrees
  };

  RaceCar(Race& race, const Manners& manners) : race(race), manners(manners) {}

  Race& race;
  const Manners manners;

  virtual float rollInterval() const = 0;
  virtual void provoked() {}
  virtual bool holdsFire() const { return !prey; }
  virtual const Course& nextCourse() = 0;  // at the end of the last one
  virtual Vec2 jitter() const = 0;
  virtual void surge() {}
  virtual void steered() {}
  virtual void raceEnded() {}  // for this car: it is home or wrecked

  void ReTurnPos(const Course& course);

  void prepare() override;
  void prepared() override;
  void refreshSpeed() override;
  void alive() override;
  void die() override;
  void act() override;
  void chase(Object&) override {}
  void rest() override {}
  void destroyed() override;

  int CheckFinish = 0;  // laps, as the race counts them
  int Pos_Id = 0;       // the waypoint it makes for
  float Penshe_timer = 0;
  bool Actice_on = false;  // it is looking for a victim

 private:
  void chooseTarget();
  void scanForRival();
  void engage(const Shooter& shooter);
  void workBlades(const Shooter& shooter);
  void stopBlades() const;
  void layMines(Shooter shooter);
  void drive();
  void boost();
  void leaveRace(const std::string& sigh, std::vector<std::string> remarks);
  void hum();

  Course Pos_List;  // its own line
  Vec2 Pos;
  std::optional<Vec2> Pos_Before;  // the last waypoint reached
  float CheckPos_Timer = 0;        // s since then
  float RotSpeed = 0;
  float Auto_MoveSpeed_value = 0.1f;
  Vec2 Auto_MoveSpeed_up;  // where it has been heading lately
  float End_Waittimer = 0;
  Ref<Object> prey;
  float Roll_timer = 0;
  float Firing_timer = 0;
  float Dilei_timer_temp = 0, Dilei_cd_temp = 0;
  int Dilei_value = 0;  // mines of this batch that have been dropped
  float Say_timer = 0;
};

// One of the street race. Its first lap is the plain course, its second leads over a short cut, and it does not shoot
// while a referee looks.
class Npc_RaceCar : public RaceCar {
 public:
  bool IsInLook = false;  // a referee sees it

  Npc_RaceCar();

 protected:
  float rollInterval() const override { return float(4 - CheckFinish) * 6; }
  void provoked() override;
  bool holdsFire() const override { return IsInLook || RaceCar::holdsFire(); }
  const Course& nextCourse() override;
  Vec2 jitter() const override;
  void wasHit() override;
  void alive() override;

 private:
  bool ReTurnPos_on = false;  // it has taken its short cut
  float IsInLook_timer = 0;
};

// One of the gear race. It keeps to the nearer of two lanes, and its end makes the track angrier.
class Npc_MechanicalTrack_RaceCar : public RaceCar {
 public:
  bool surges = false;  // now and then it is twice as fast

  Npc_MechanicalTrack_RaceCar();
  void fields(Fields& f) override;

 protected:
  float rollInterval() const override { return float(clamp(race.RaceCar_FinishMax - CheckFinish, 1, 3)) * 3; }
  const Course& nextCourse() override;
  Vec2 jitter() const override;
  void steered() override;
  void raceEnded() override;
  void prepared() override;
  void wasHit() override;
  void surge() override;

 private:
  const Course& lane(int Now) {
    PosNow = Now;
    return Now != 0 ? Pos_List_2 : Pos_List_1;
  }

  int PosNow = 0;
  float PosTab_timer = 0;
  float NpcID7_Buff_timer = 0;  // up to 0, when it surges
};
