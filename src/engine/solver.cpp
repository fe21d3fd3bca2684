// Motion. Only bodies with a solid collider are known to Box2D, and it learns of changes just before a step.
#include <algorithm>

#include <box2d/box2d.h>

#include "engine/physics_state.h"
#include "engine/world.h"

namespace engine {
namespace {

constexpr float kContinuousAbove = 15;  // units a second: continuous collision doubles the cost of a step

b2Vec2 toBox2d(Vec2 v) { return {v.x, v.y}; }

// Box2D asks this for pairs of fixtures that come near each other. A fixture's user data holds the
// slot of its proxy, put there by makeSolid(), so a slot must stay valid for as long as its
// fixtures exist.
class LayerFilter final : public b2ContactFilter {
  bool ShouldCollide(b2Fixture* a, b2Fixture* b) override {
    const Physics& physics = Physics::get();
    const auto layer = [&](b2Fixture* fixture) { return physics.proxy(int(fixture->GetUserData().pointer)).layer; };
    return physics.meet(layer(a), layer(b));
  }
};

// Leaves room for rounding: 0.001 units and 0.01 degrees. A pose relative to a turning root is
// computed anew each time, and exact comparison would rebuild the fixtures over noise.
bool nearlyEqual(const Pose& a, const Pose& b) {
  return squaredLength(a.place - b.place) < 1e-6f && std::abs(angleBetween(a.angle, b.angle)) < 0.01f &&
         a.scale == b.scale;
}

// Box2D ends the program over a polygon without area.
bool isSliver(std::span<const b2Vec2> corners) {
  for (std::size_t i = 0; i < corners.size(); ++i) {
    const b2Vec2 edge = corners[(i + 1) % corners.size()] - corners[i];
    const float size = edge.Length();
    // The cross product divided by the edge's length is the height of the next corner above that
    // edge, which must exceed 0.005. The negated test also counts NaN as a sliver.
    if (!(size > 0.01f && std::abs(b2Cross(edge, corners[(i + 2) % corners.size()] - corners[i])) > 0.005f * size))
      return true;
  }
  return false;
}

}  // namespace

Physics::Physics() : solver_(new b2World({0, 0})) {
  // Box2D keeps only the pointer, so the filter has to live as long as the world.
  solver_->SetContactFilter(new LayerFilter);
  solver_->SetAllowSleeping(false);  // a sleeping body that code moves would walk into the wall
  resetLayers();
}

void Physics::add(Body& body) {
  body.index_ = int(bodies_.size());
  bodies_.push_back(&body);
  renewBelow(body.object());
}

void Physics::remove(Body& body) {
  renewBelow(body.object());
  body.travel_ = {};
  // The last body fills the gap, so removal takes no search: with four bodies, removing index 1
  // moves the body at 3 there. The order of bodies_ is therefore not stable.
  bodies_.back()->index_ = body.index_;
  bodies_[body.index_] = bodies_.back();
  bodies_.pop_back();
}

// With a body the pose is relative to the root, so it stays the same while the whole tree moves
// and makeSolid() can keep the fixtures. Without one it is the pose in the world, and a move does
// mean a rebuild.
Pose Physics::relativePose(const Proxy& proxy) {
  const Object &object = proxy.collider->object(), &root = *proxy.root;
  if (!proxy.body) return object.pose();
  if (&object == &root) return {{}, 0, object.scale()};
  return {rotated(object.place() - root.place(), -root.angle()), object.angle() - root.angle(), object.scale()};
}

void Physics::dropSolid(Proxy& proxy) {
  if (proxy.fixtures.empty()) return;
  b2Body* solid = proxy.fixtures.front()->GetBody();
  // Without a body the solid belongs to this proxy alone, and its fixtures go with it. Otherwise
  // colliders of the same body share it, and the last to leave destroys it.
  if (!proxy.body) {
    solver_->DestroyBody(solid);
  } else {
    for (b2Fixture* fixture : proxy.fixtures) solid->DestroyFixture(fixture);
    // Destroying a fixture makes Box2D recompute the mass. Zero never equals the mass toSolver()
    // wants, which is at least 0.0001, so it is set again.
    proxy.body->solverMass_ = 0;
    if (!solid->GetFixtureList()) solver_->DestroyBody(std::exchange(proxy.body->solid_, nullptr));
  }
  proxy.fixtures.clear();
}

void Physics::makeSolid(int slot) {
  Proxy& proxy = proxies_[slot];
  proxy.solidDue = false;
  if (!proxy.id || proxy.trigger || proxy.parked) return dropSolid(proxy);
  const Pose pose = relativePose(proxy);
  if (!proxy.fixtures.empty() && nearlyEqual(pose, proxy.solidPose)) return;
  dropSolid(proxy);
  proxy.solidPose = pose;

  b2BodyDef where;
  where.position = toBox2d(proxy.root->place());
  where.angle = proxy.root->angle() * kRadiansPerDegree;
  // A collider without a body gets a solid of its own, static by Box2D's default.
  b2Body* solid = proxy.body && proxy.body->solid_ ? proxy.body->solid_ : solver_->CreateBody(&where);
  if (proxy.body) proxy.body->solid_ = solid;

  // Pieces are in world coordinates; b2MulT with this frame turns them into the solid's own.
  // toSolver() brings an older solid to the root's pose before the step.
  const b2Transform frame(where.position, b2Rot(where.angle));
  const auto addShape = [&](const b2Shape& shape) {
    b2FixtureDef fixture;
    fixture.shape = &shape;
    fixture.friction = 0;  // units slide along walls and each other
    fixture.userData.pointer = slot;
    proxy.fixtures.push_back(solid->CreateFixture(&fixture));
  };
  const auto addCircle = [&](Vec2 centre, float radius) {
    b2CircleShape circle;
    circle.m_p = b2MulT(frame, toBox2d(centre));
    circle.m_radius = std::max(radius, 0.001f);
    addShape(circle);
  };
  const auto addPolygon = [&](std::span<const Vec2> outline) {
    std::vector<b2Vec2> corners;
    for (const Vec2 corner : outline) corners.push_back(b2MulT(frame, toBox2d(corner)));
    if (isSliver(corners)) return addCircle(outline.front(), 0);
    b2PolygonShape polygon;
    polygon.Set(corners.data(), int(corners.size()));
    addShape(polygon);
  };
  for (const Piece& piece : proxy.pieces) {
    const Vec2 a = piece.corners[0], b = piece.corners[1];
    if (piece.count > 2) {
      addPolygon(std::span(piece.corners).first(piece.count));
      continue;
    }
    addCircle(a, piece.radius);
    if (piece.count == 1) continue;
    // A stretch from (0,0) to (4,0) with radius 1 gives the side (0,1) and the corners (0,-1),
    // (4,-1), (4,1), (0,1), with the circles rounding the ends.
    const Vec2 side = rotated(normalized(b - a), 90) * piece.radius;
    addPolygon(std::array{a - side, b - side, b + side, a + side});
    // Only the last piece closes its far end; the others count on the next piece beginning there
    // with its own circle.
    if (&piece == &proxy.pieces.back()) addCircle(b, piece.radius);
  }
}

void Physics::moveFreely(Body& body) {
  body.travel_ = body.velocity * kStepTime;
  if (body.travel_ == Vec2{} && body.angularVelocity == 0) return;
  Object& object = body.object();
  object.pose(object.place() + body.travel_, object.angle() + body.angularVelocity * kStepTime);
}

void Physics::toSolver(Body& body) {
  b2Body& solid = *body.solid_;
  const Object& object = body.object();
  const b2BodyType type = body.kind == Body::Kind::Static                             ? b2_staticBody
                          : body.kind == Body::Kind::Kinematic || body.freezePosition ? b2_kinematicBody
                                                                                      : b2_dynamicBody;
  // Box2D would take a mass of zero for 1. NaN fails the comparison too and gets the floor.
  const float mass = body.mass > 1e-4f ? body.mass : 1e-4f;
  if (type != solid.GetType() || body.freezeRotation != solid.IsFixedRotation() || mass != body.solverMass_) {
    // SetType and SetFixedRotation both make Box2D recompute the mass from the fixtures, so
    // SetMassData has to come last.
    solid.SetType(type);
    solid.SetFixedRotation(body.freezeRotation);
    const b2MassData data{mass, {0, 0}, mass / 2};
    solid.SetMassData(&data);
    body.solverMass_ = mass;
  }
  const float angle = object.angle() * kRadiansPerDegree;
  if (solid.GetPosition() != toBox2d(object.place()) || solid.GetAngle() != angle)
    solid.SetTransform(toBox2d(object.place()), angle);
  solid.SetLinearVelocity(toBox2d(body.velocity));
  solid.SetAngularVelocity(body.angularVelocity * kRadiansPerDegree);
  // Until fromSolver() runs, travel_ holds the place where the step began, not a distance.
  body.travel_ = object.place();
}

void Physics::fromSolver(Body& body) {
  const b2Body& solid = *body.solid_;
  Object& object = body.object();
  // If a body began at (2,0), the solver took it to (3,0) and its parent has meanwhile carried it
  // to (2,5), the way (1,0) is added to give (3,5).
  const Vec2 way = Vec2{solid.GetPosition().x, solid.GetPosition().y} - body.travel_;
  const bool carried = object.place() != body.travel_;  // by a parent that has moved in this step
  body.travel_ = way;
  body.velocity = {solid.GetLinearVelocity().x, solid.GetLinearVelocity().y};
  body.angularVelocity = solid.GetAngularVelocity() / kRadiansPerDegree;
  if (way == Vec2{} && body.angularVelocity == 0) return;
  object.pose(carried ? object.place() + way : Vec2{solid.GetPosition().x, solid.GetPosition().y},
              body.freezeRotation ? object.angle() : solid.GetAngle() / kRadiansPerDegree);
}

// The order matters: fixtures are renewed first, then every solid gets its object's state, and
// only after the step are the results written back.
void Physics::move() {
  refresh();
  for (const int slot : solidDue_) makeSolid(slot);
  solidDue_.clear();

  bool fast = false;
  for (Body* body : bodies_) {
    if (body->kind == Body::Kind::Dynamic) {
      // Dividing by 1 + time * drag slows a body without ever reversing it, however large the
      // drag.
      body->velocity *= 1 / (1 + kStepTime * body->drag);
      body->angularVelocity /= 1 + kStepTime * body->angularDrag;
    }
    const bool fixed = body->kind == Body::Kind::Static;
    const float speed = squaredLength(body->velocity);
    // The speed here is squared, so anything up to 0.00001 units a second becomes a true zero,
    // which lets a resting body skip its pose update. NaN and infinity fail the test as well.
    if (fixed || body->freezePosition || !(speed > 1e-10f && speed < INFINITY)) body->velocity = {};
    if (fixed || body->freezeRotation || !std::isnormal(body->angularVelocity)) body->angularVelocity = 0;
    if (!body->solid_) continue;
    toSolver(*body);
    fast |= speed > kContinuousAbove * kContinuousAbove;
  }
  // One fast solid switches continuous collision on for the whole world in this step.
  solver_->SetContinuousPhysics(fast);
  solver_->Step(kStepTime, 8, 3);
  for (Body* body : bodies_) body->solid_ ? fromSolver(*body) : moveFreely(*body);
}

}  // namespace engine
