// Bodies and colliders as behaviours see them, and the queries.
#include "engine/physics.h"

#include <algorithm>

#include "engine/data.h"
#include "engine/physics_state.h"
#include "engine/world.h"

namespace engine {

COMPONENT(Body);
COMPONENT(Collider);

void Body::fields(Fields& f) {
  f("kind", kind, {"dynamic", "kinematic", "static"});
  f("mass", mass);
  f("drag", drag);
  f("angularDrag", angularDrag);
  f("velocity", velocity);
  f("angularVelocity", angularVelocity);
  f("freezeRotation", freezeRotation);
  f("freezePosition", freezePosition);
}

void Body::enabled() { Physics::get().add(*this); }
void Body::disabled() { Physics::get().remove(*this); }

void Body::addImpulse(Vec2 impulse) {
  if (kind == Kind::Dynamic && mass > 0) velocity += impulse / mass;
}

void Body::addForce(Vec2 force) { addImpulse(force * kStepTime); }

void Body::addTorqueImpulse(float impulse) {  // every body turns like a disc of radius 1
  if (kind == Kind::Dynamic && mass > 0) angularVelocity += impulse / (mass / 2) / kRadiansPerDegree;
}

void Collider::fields(Fields& f) {
  // A file that gives another shape replaces that of its base.
  if (const Node* file = f.source();
      file && (file->find("circle") || file->find("box") || file->find("polygon") || file->find("wall")))
    radius_ = 0, box_ = {}, polygon_.clear(), wall_.clear();
  f("circle", radius_);
  f("box", box_);
  f("polygon", polygon_);
  f("wall", wall_);
  f("thickness", thickness_);
  f("offset", offset_);
  f("trigger", trigger_);
  f("pressRadius", pressRadius_);
}

void Collider::validate(Problems& problems) {
  const int shapes = (radius_ > 0) + (box_.x > 0 && box_.y > 0) + !polygon_.empty() + (wall_.size() > 1);
  problems.require(shapes == 1, "needs one of circle, box, polygon and wall");
  problems.require(polygon_.empty() || !triangulate(polygon_).empty(), "the polygon crosses itself");
  problems.require(wall_.empty() || trigger_ || thickness_ >= 0.4f, "a wall is at least 0.4 thick");
}

bool Collider::hearsPressAt(Vec2 point) const {
  return pressRadius_ <= 0 || distance(offset_, object().toLocal(point)) <= pressRadius_;
}

void Collider::enabled() { Physics::get().add(*this); }
void Collider::disabled() { Physics::get().remove(*this); }
void Collider::reshape() { Physics::get().renew(*this); }

void Collider::radius(float radius) {
  if (radius == radius_ && radius > 0) return;
  radius_ = radius, box_ = {}, polygon_.clear(), wall_.clear();
  reshape();
}

void Collider::box(Vec2 size) {
  if (size == box_) return;
  radius(0);
  box_ = size;
}

void Collider::polygon(std::vector<Vec2> outline) {
  radius(0);
  polygon_ = std::move(outline);
}

void Collider::wall(std::vector<Vec2> line, float thickness) {
  radius(0);
  wall_ = std::move(line), thickness_ = thickness;
}

void Collider::offset(Vec2 offset) {
  if (std::exchange(offset_, offset) != offset) reshape();
}

void Collider::trigger(bool on) {
  if (std::exchange(trigger_, on) != on) reshape();
}

Body* Collider::body() const {
  for (const Object* above = &object(); above; above = above->parent())
    if (Body* found = above->find<Body>(); found && (found->isRunning() || (!isRunning() && found->isEnabled())))
      return found;
  return nullptr;
}

Rect Collider::bounds() const {
  const std::vector<Piece>& pieces = Physics::get().piecesOf(*this);
  Box all = pieces.front().box;
  for (const Piece& piece : pieces) all = all.joined(piece.box);
  return {all.left, all.bottom, all.right - all.left, all.top - all.bottom};
}

bool Collider::contains(Vec2 point) const {
  return std::ranges::any_of(Physics::get().piecesOf(*this), [&](const Piece& piece) {
    return piece.box.meets(Box::around(point, 0)) && piece.nearestPoint(point) == point;
  });
}

Vec2 Collider::nearestPoint(Vec2 to) const {
  Vec2 best;
  float nearest = INFINITY;
  for (const Piece& piece : Physics::get().piecesOf(*this)) {
    const Vec2 point = piece.nearestPoint(to);
    if (const float away = squaredLength(point - to); away < nearest) nearest = away, best = point;
  }
  return best;
}

bool Contact::solid() const { return !own.trigger() && !other.trigger(); }
Vec2 Contact::point() const { return other.nearestPoint(own.centre()); }

static bool isLayer(int number) { return number >= 0 && number < 32; }
bool layersMeet(int a, int b) { return isLayer(a) && isLayer(b) && Physics::get().meet(a, b); }
void layersMeet(int a, int b, bool meet) {
  if (isLayer(a) && isLayer(b)) Physics::get().meet(a, b, meet);
}

static std::optional<Piece::Hit> firstHit(const Physics::Proxy& proxy, Vec2 from, Vec2 way, float reach) {
  const Box swept = Box::around(from, reach).swept(way);
  std::optional<Piece::Hit> first;
  for (const Piece& piece : proxy.pieces)
    if (piece.box.meets(swept))
      if (const auto hit = piece.cast(from, way, reach); hit && (!first || hit->share < first->share)) first = hit;
  return first;
}

std::vector<RayHit> castRayAll(Vec2 from, Vec2 to, const Query& query) {
  std::vector<RayHit> hits;
  const Vec2 way = to - from;
  for (const Physics::Proxy* proxy : Physics::get().near(Box::around(from, 0).swept(way), query)) {
    Collider* collider = proxy->collider;
    if (collider->contains(from)) {
      if (query.startInside) hits.push_back({collider, &collider->object(), from, -normalized(way), 0});
    } else if (const auto hit = firstHit(*proxy, from, way, 0)) {
      hits.push_back({collider, &collider->object(), from + way * hit->share, hit->normal, length(way) * hit->share});
    }
  }
  std::ranges::stable_sort(hits, {}, &RayHit::distance);
  return hits;
}

std::optional<RayHit> castRay(Vec2 from, Vec2 to, const Query& query) {
  const std::vector<RayHit> hits = castRayAll(from, to, query);
  return hits.empty() ? std::nullopt : std::optional(hits.front());
}

std::vector<Collider*> overlapCircle(Vec2 centre, float radius, const Query& query) {
  const Piece circle({centre}, radius);
  std::vector<Collider*> found;
  for (const Physics::Proxy* proxy : Physics::get().near(circle.box, query))
    if (std::ranges::any_of(proxy->pieces,
                            [&](const Piece& p) { return p.box.meets(circle.box) && circle.touches(p); }))
      found.push_back(proxy->collider);
  return found;
}

void walk(Object& walker, Vec2 by) {
  const Collider* own = walker.find<Collider>();
  if (!own || !own->isRunning() || own->trigger()) return walker.move(by);
  const float size = own->radius() > 0 ? own->radius() : std::min(own->box().x, own->box().y) / 2;
  const float radius = size * std::abs(walker.scale().x);
  if (squaredLength(by) <= radius * radius) return walker.move(by);

  const Vec2 from = own->centre();
  const Query solids{.triggers = false, .ignore = &walker};
  float share = 1;
  for (const Physics::Proxy* other : Physics::get().near(Box::around(from, radius).swept(by), solids)) {
    if (!layersMeet(walker.layer(), other->layer)) continue;
    // A little less than its radius, so that it slides along what it touches; its middle, in case it is deeper in.
    for (const float reach : {radius * 0.9f, 0.f})
      if (const auto hit = firstHit(*other, from, by, reach)) share = std::min(share, hit->share);
  }
  walker.move(by * share);
}

}  // namespace engine
