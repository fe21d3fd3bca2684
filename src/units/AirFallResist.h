#pragma once

class Fighter;
class RoleAttributes;

// The unit has no ground of any kind under it.
bool isOverDrop(const RoleAttributes& unit);

// Somebody on foot who has got over a drop in a fight jumps back onto firm ground.
class AirFallResist {
 public:
  explicit AirFallResist(float cooldown = 2) : cooldown_(cooldown) {}
  bool jumps(Fighter& unit, float toward);  // a step of the fight; yes when he does

 private:
  float cooldown_;
  float AirFallResist_cd = 0;
};
