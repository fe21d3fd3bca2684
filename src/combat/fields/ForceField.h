#pragma once
#include <optional>
#include <string>

#include "engine/engine.h"

class RoleAttributes;

// What the fields that push and pull have in common: whom they take hold of, and how weight resists them.
class ForceField : public Component {
 public:
  std::string Name;  // its Side; without one it moves everybody
  float Speed = 4;   // its strength

  void fields(Fields& f) override;

 protected:
  struct Grip {
    Body& body;
    RoleAttributes& stats;
    float strength;  // Speed, less for a heavy body
  };

  // The hold it has on that object, if any.
  std::optional<Grip> gripOn(Object& target) const;
  // Adds to the velocity, unless the body already moves in quite another way.
  void push(const Grip& grip, Vec2 direction) const;
};
