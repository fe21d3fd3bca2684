#pragma once
// Bodies, colliders, layers and queries.
#include <optional>
#include <vector>

#include "engine/object.h"

class b2Body;

namespace engine {

// Whatever lies beyond this on either axis is parked: it touches nothing and nothing finds it.
inline constexpr float kParkedBeyond = 1e6f;

// Every field may be written at any time.
class Body final : public Component {
 public:
  enum class Kind { Dynamic, Kinematic, Static };

  Kind kind = Kind::Dynamic;
  float mass = 1;
  float drag = 0, angularDrag = 0.05f;  // v / (1 + t × drag)
  Vec2 velocity;
  float angularVelocity = 0;   // degrees a second
  bool freezeRotation = true;  // only code turns it
  bool freezePosition = false;

  void addImpulse(Vec2);
  void addForce(Vec2 force);  // acts for one step
  void addTorqueImpulse(float);

  void fields(Fields&) override;
  void enabled() override;
  void disabled() override;

 private:
  friend class Physics;
  b2Body* solid_ = nullptr;  // only while it has a solid collider
  Vec2 travel_;              // the way its velocity carried it in the last step
  float solverMass_ = 0;
  int index_ = -1;
};

// One shape, in the object's own units. It belongs to the nearest Body at or above its object.
class Collider final : public Component {
 public:
  float radius() const { return radius_; }
  Vec2 box() const { return box_; }
  Vec2 offset() const { return offset_; }
  bool trigger() const { return trigger_; }
  bool hearsPressAt(Vec2 point) const;  // a wide trigger may be somebody's reach, and the ground in it still ground
  const std::vector<Vec2>& polygon() const { return polygon_; }
  void radius(float);               // makes it a circle
  void box(Vec2 size);              // makes it a box of this whole width and height
  void polygon(std::vector<Vec2>);  // any outline that does not cross itself
  void wall(std::vector<Vec2> line, float thickness);
  void offset(Vec2);
  void trigger(bool);

  Body* body() const;
  Vec2 centre() const { return object().toWorld(offset_); }
  Rect bounds() const;  // in the world
  bool contains(Vec2 point) const;
  Vec2 nearestPoint(Vec2 to) const;

  void fields(Fields&) override;
  void validate(Problems&) override;
  void enabled() override;
  void disabled() override;

 private:
  friend class Physics;
  void reshape();
  float radius_ = 0, thickness_ = 1;
  Vec2 box_, offset_;
  std::vector<Vec2> polygon_, wall_;
  bool trigger_ = false;
  float pressRadius_ = 0;  // a press counts only so near the middle; 0: all over it
  int slot_ = -1;
};

// Displaces a walking unit. A step longer than its collider's radius stops at the first solid thing.
void walk(Object&, Vec2 by);

// data/layers.yaml says which layers ignore each other when a scene opens.
bool layersMeet(int a, int b);
void layersMeet(int a, int b, bool meet);

struct Query {
  std::uint32_t layers = ~0u;  // bit n: layer n
  bool triggers = true;
  bool startInside = false;        // does a collider that contains the ray's start count?
  const Object* ignore = nullptr;  // with all below it
};

struct RayHit {
  Collider* collider;
  Object* object;
  Vec2 point, normal;
  float distance;
};

std::optional<RayHit> castRay(Vec2 from, Vec2 to, const Query& = {});
std::vector<RayHit> castRayAll(Vec2 from, Vec2 to, const Query& = {});  // nearest first
// In the order in which they became active; a radius of 0 asks for a point.
std::vector<Collider*> overlapCircle(Vec2 centre, float radius, const Query& = {});

}  // namespace engine
