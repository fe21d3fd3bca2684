#pragma once

#include <optional>
#include <string>

#include "party/Footprints.h"
#include "units/ArmedTank.h"

// A tank that somebody else drives on the player's side. It takes no orders, and is out of the fight for good once it
// is wrecked.
class AlliedTank : public ArmedTank {
 public:
  // It turns aside within R1 of its target, and away within R2.
  struct Circling {
    float R1 = 0, R2 = 0;
    void fields(Fields& f);
  };

  std::optional<float> attacksWithin;  // none: its sight
  std::optional<Circling> circling;  // none: it closes in and circles as the enemy's tanks do. With it, it always fires
  std::string lastWords = "撤退！";
  bool amongWalls = false;  // it minds only what no rock hides, and comes after the player by his footprints

  void fields(Fields& f) override;

 protected:
  void act() override;
  float pursuesWithin() const override { return attacksWithin.value_or(float(See_Num)); }
  bool isEngaged() const override { return Fighter::isEngaged(); }
  void steer() override;
  void die() override;
  Vec2 wayTo(const Object& leader) override;

  void call(const std::string& words, int level) const;

 private:
  Footprints::Reader footprints;
  float sinceLook = 1;
  bool isTargetHidden = false;
};
