#pragma once

#include <array>

#include "core/Game.h"
#include "party/Footprints.h"
#include "units/Fighter.h"
#include "units/Turret.h"

// The combat dog on foot. It keeps to the hunter's heel, bites and shoots as he orders, jumps into whatever he drives,
// and lets him look through its eyes. Nothing hurts it. It is made anew at every change of place: what lasts is
// Game_Pet's.
class Apc_Pet : public Fighter {
 public:
  Turret turret;
  std::array<Gun, 2> guns;
  Attack bite;
  Ref<Object> Hitdian;                      // its mouth
  Ref<Object> Skill1_obj;                   // the trail of a dash
  Ref<Object> Water_obj;                    // what it leaves at a stop
  Ref<Object> Tip_map_player, Tip_map_pet;  // on the map, with and without the linked view

  void fields(Fields& f) override;
  void frame() override;

 private:
  static constexpr int Fire_HitMax = 5;
  static constexpr float kCirclingRate = 60;

  void prepare() override;
  void GetRoleAttributes() override;
  void everySecond() override;
  void refreshSpeed() override;
  void alive() override;
  void act() override;
  float pursuesWithin() const override { return 0; }
  bool isEngaged() const override;
  void chase(Object&) override {}  // `act` fights, also with nobody to chase
  void rest() override;
  void always() override;
  void touching(Object& other) override;

  // Apc_Pet.cpp
  void bark(const char* text = "汪！");
  void appearAt(Vec2 place);
  void answerTap();
  void chooseGoal();
  void heel();
  void mark();
  void run(float rate, float speed);
  void settle();
  void board();

  // Apc_Pet_Fighting.cpp
  void fight();
  void dash();
  void shoot();
  void snapAt(Object& other);
  void runFightClocks();

  // Apc_Pet_LinkedView.cpp
  bool isSteered() const;
  void stayLinked();
  void steerByKeys();
  void stride(float throttle);
  void endFinishedWalk();

  float toPlayer_V3 = 0;  // as of the last second
  float Near_value = 0;   // so near, it has arrived
  Vec2 Tag_v3_move = Game::Null_V3;
  Footprints::Reader footprints;
  bool Wait_on = false;  // it has settled
  float Wait_cd = 0;
  bool Back_on = false;  // it has strayed too far in a fight, and returns
  float Back_timer = 0;
  bool Water_on = false;  // it stops to mark the place
  float Water_timer = 0;
  float RollMove_timer = 0, Rot_temp_timer = 0, inTank_timer = 0;

  int Fire_Hit = 0;     // bites and dashes: at Fire_HitMax it dashes, above that it circles
  bool Firing = false;  // it has just bitten
  float Firing_timer = 0;
  bool Skill1_on = false;  // it dashes
  float Skill1_timer = 0;  // of the dash, or toward the next

  bool Running_Joystick = false;  // stick or keys steer it
  float UseSee_timer = 0;
};
