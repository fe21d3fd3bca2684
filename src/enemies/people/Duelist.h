#pragma once

#include "enemies/Enemy.h"
#include "engine/draw/line.h"

// A champion of the arena of Sun. He greets the challenger and fights until one of them lies in the sand; then he
// writes down who has won, and a victor is led to the gate.
class Duelist : public Enemy {
 public:
  int roster = 0;          // the row whose name and portrait he bears
  int greeting = 0;        // a conversation
  int stage = 0;           // of the tournament, once he is beaten
  int quest = 0;           // a side quest that the first victory over him opens
  std::string concession;  // what he says when he is beaten,
  std::string triumph;     // and when he is not
  Ref<Trail> trail;        // behind his fast moves

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void frame() final;
  void destroyed() final;

 protected:
  void prepare() override;
  void GetRoleAttributes() override;
  void everySecond() override;
  void alive() override;
  void chase(Object& target) final;
  void rest() override;
  void die() final;
  void whileDead() final;

  virtual void fight() {}       // every step
  virtual void recover() {}     // he stands free again after an attack
  virtual void standStill() {}  // the fight is over

  void attack(const std::string& state);  // plays it, and holds him for a second
  void rush(Vec2 gain);                   // a sudden move that leaves images of him behind
  void showTrail(bool isShown);
  bool isFree() const { return !Firing && !stats().State_Inaction; }
  bool reaches(const Object& other) const;  // he can strike at what he touches

  float Rage_power = 1;  // 1 to 4
  bool Firing = false;   // he is busy with an attack

 private:
  void lose();

  bool NpcSay_on = false;   // he has greeted
  bool playerLies = false;  // as of the last frame
  bool isOver = false;      // the ring is free again
  float Fire_timer = 0;
  float Out_timer = 0;  // until the victor is led out
};
