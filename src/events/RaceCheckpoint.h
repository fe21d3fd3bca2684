#pragma once

#include <string>
#include <vector>

#include "engine/draw/sprite.h"
#include "engine/draw/world_text.h"
#include "events/Race.h"

// A gate across the course. Its lamps change for a moment when a car has passed that it counts, and it points the
// player the way while it is the next that he has to reach.
class RaceCheckpoint : public Component {
 public:
  int ID = 0;
  std::vector<Ref<Sprite>> icon;  // the lamps
  std::string Wait, Pass;         // their pictures
  Ref<WorldText> Number;          // on the road

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void frame() override;
  void contactBegin(const Contact& contact) override;

 protected:
  explicit RaceCheckpoint(Race& race) : race(race) {}

  Race& race;

  virtual int shownNumber() const = 0;      // as the player reads it, from 1
  virtual bool counts(int slot) const = 0;  // does this pass?
  virtual void pass(int slot) = 0;          // it does: laps, charges and the finish
  virtual std::string passText(int slot) const;

 private:
  void show(const std::string& art);

  float Timer = 0;                   // s until the lamps go back
  Race::BySlot<Ref<Object>> TagObj;  // the cars that have been counted and are still about
};
