#pragma once

#include <vector>

#include "engine/engine.h"

// How somebody on legs keeps his distance in a gunfight: he stands to shoot and then moves on, slantwise while his
// target is in the outermost ring and backwards once it is nearer. Beyond all rings he runs straight at it.
struct Footwork {
  std::vector<int> bands;                     // the rings, outermost first; none: his sight, a half, a third, a quarter
  std::vector<float> angles{30, 60, 100, 0};  // off the line to the target, in each ring
  float movesEvery = 3;                       // s, counted on while he moves
  float backSpeed = 1.5f;

  bool Firing = false;  // his target has come within the rings; only leaving them ends that
  bool Move = false;    // he is on the move, and holds his fire
  bool RD_on = false;   // he walks backwards

  void fields(Fields& f);
  void validate(Problems& problems) const;

  void begin();              // at a random point of the round, so that a gang does not move in step
  void pass(int& Rot_temp);  // every frame; he changes sides every five seconds
  // A step of the fight: chooses between standing and moving, and answers with the angle of the ring.
  float keepDistance(float toTarget, int sight);

  bool walks() const { return !Firing || Move; }
  bool isAboutToShoot() const;

 private:
  float Move_timer = 0;   // s of this move
  float Move_timer2 = 0;  // s toward the next
  float Rot_timer = 0;
};
