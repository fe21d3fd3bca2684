#pragma once
#include <string>
#include <vector>

#include "engine/draw/drawable.h"

namespace engine {

// Smoke, sparks, rain. Plays from the moment it is switched on; the object's scale scales it.
// It draws on a generator of its own, so an effect never changes the course of a fight.
class Particles : public Drawable {
 public:
  std::string art = "soft";
  int burst = 0;      // at once, after the delay
  float rate = 0;     // a second
  float perUnit = 0;  // for each unit the object travels
  float delay = 0;
  float seconds = 0;  // how long the rate lasts; 0: for ever
  bool warm = false;  // begins as if it had long been running
  bool emitting = true;

  Vec2 life{0.5f, 1};  // least and most
  Vec2 speed{0, 1};    // least and most
  float spread = 360;  // degrees about the object's up
  float radius = 0;    // born within this circle,
  Vec2 box;            // or this box
  float drag = 0;
  Vec2 wind;             // units a second, in the world
  float spin = 0;        // degrees a second at most, either way
  bool aligned = false;  // the picture's up points along the flight; else it is turned at random
  float stretch = 1;     // height over width
  bool local = false;    // moves with the object

  Vec2 size{0.5f, 0.5f};  // at birth and at death
  float variety = 0.3f;   // share by which sizes differ
  Color colour{1, 1, 1, 1};
  Color endColour{1, 1, 1, -1};  // negative alpha: `colour`, faded out
  float fadeIn = 0;              // share of the life
  bool additive = false;

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void enabled() override;
  bool inView(const Painter&) const override { return !particles_.empty(); }
  void paint(Painter& painter) override;
  void advance(float elapsed) override;

  void play();  // from the beginning, burst included
  void stop() { emitting = false; }
  void clear() { particles_.clear(); }
  void emit(int count);
  int alive() const { return int(particles_.size()); }

 private:
  struct Particle {
    Vec2 origin, velocity;
    float born, life, scale, angle, spin;
  };
  bool advances() const override { return true; }
  void bear(Vec2 place, float age);

  std::vector<Particle> particles_;
  Vec2 lastPlace_;
  float clock_ = 0, playedAt_ = 0, owed_ = 0;
  bool burstDue_ = true, fresh_ = true;
  Dice dice_;
};

}  // namespace engine
