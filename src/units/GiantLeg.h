#pragma once

#include "engine/engine.h"

// How a body that walks on giant legs has moved in its last step.
struct Gait {
  void begin(const Object& body);
  void measure(const Object& body);  // every step, after all that moves it
  // Where a point of the body will be in so many seconds.
  Vec2 ahead(const Object& body, Vec2 point, float seconds) const;

 private:
  Vec2 lastPlace, velocity;
  float lastAngle = 0, angularVelocity = 0;
};

// A leg of something that drives over tanks, or might; its object is the shoulder. The foot stands where it came down
// while the body passes over it, and then swings to its next place.
class GiantLeg : public Component {
 public:
  float shoulder = 3, knee = 4.5f;  // their heights
  float limb = 3.98f;               // the length of thigh and shin in their pictures

  void fields(Fields& f) override;
  void started() override;
  void lateFrame() override;

  Vec2 home() const { return object().toWorld(stance); }  // of the foot, while the body rests
  Vec2 place() const { return footPlace; }
  bool isUp() const { return height > 0; }

  void swing(float share, Vec2 landing);
  void setDown() { height = 0; }
  void hold();  // whatever the body has done in this step, the foot stays

 private:
  Object& foot() const { return object().at("Foot"); }
  void stretch(Object& part, Vec2 from, Vec2 to) const;

  Vec2 stance;  // from the shoulder
  Vec2 footPlace, liftedAt;
  float height = 0;  // 1 at the top of a swing
};
