#pragma once

#include "bosses/story/StoryBoss.h"

// Marks the way that somebody is about to dash: the picture of one of nine units, stretched. From one point to the same
// it keeps the `old` heading.
Object& showWay(const Object& lane, Vec2 from, Vec2 to, float old = 0);

// One of the ant queen's three generals. It runs rings round its prey, and heals while it fights. One that she has
// called to her side comes wounded: it bleeds instead, never lets go, and leaves nothing.
class AntGeneral : public StoryBoss {
 public:
  struct Ring {
    float reach = 0;  // so near to its target
    float angle = 0;  // it heads so many degrees past it
    void fields(Fields& f);
  };

  std::vector<Ring> rings;  // the widest first
  int healing = 0;          // health a second
  std::vector<Line> servantsLastWords;
  Ref<Object> Hitdian;    // its mouth
  Ref<Object> Jump_obj;   // template: the dust of a jump
  Ref<Object> State_obj;  // the mark of one that was called

  bool State_on = false;  // the queen has called it

  // She calls one of this kind to the place that she keeps for it.
  static AntGeneral& callIn(const Object& general, const Object& post);

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void everySecond() override;
  void introduce() override;
  void holdFire() override { CloseSkill(); }
  void die() override;
  void pay() override;

  virtual void CloseSkill() = 0;  // whatever it is doing is broken off

  void orbit();  // Rot_z past its target
  void stride();
  void puff() const;
  void hop();
  void bound(float speed);  // forward, or back
  bool dodgesDanger();
  void setSolid(bool solid) const;  // its body, with its feelers

 private:
  Vec2 orbitedFrom;  // where it was a second ago
  float orbitTimer = 0;
};
