// Where the colliders stand, and who touches whom.
//
// Every collider has a proxy: its shape in the world, and what else the pass asks for, side by side in memory. What
// moves only marks its proxy stale; `refresh` makes it anew before anybody looks. A proxy that has not moved for a
// while settles into the tree of `still_` things, which is built again only when something settles; the others are
// `loose_`. In each step only the loose ones look for contacts: in that tree, and among one another in a tree built for
// the step. Whatever is fast is tested along its way, not only where it has arrived. The pairs come out sorted by the
// age of their colliders, as those of the step before are, so one walk over both lists tells who begins to touch, stays
// and parts, in the same order in every run of the game.
#include <algorithm>

#include "engine/data.h"
#include "engine/physics_state.h"
#include "engine/world_state.h"

namespace engine {

constexpr float kSolidGap = 0.02f;  // the solver keeps solid things a hair apart; they touch all the same
// This is both how long a proxy must rest and how often `settle` runs. One that last moved in pass
// 5 stays loose at pass 32, since 5 + 32 is still ahead, and settles at pass 64.
constexpr std::uint64_t kPassesToSettle = 32;

// ---- colliders coming, changing and going ----

void Physics::add(Collider& collider) {
  if (free_.empty()) {
    free_.push_back(int(proxies_.size()));
    proxies_.emplace_back();
  }
  // Colliders remember a slot, not an address, because the list of proxies may move when it grows.
  collider.slot_ = free_.back();
  free_.pop_back();
  Proxy& proxy = proxies_[collider.slot_];
  // Ids rise, so the lower of two belongs to the older collider. A slot that is taken again gets a
  // new id, by which `isCurrent` tells its new owner from the former one.
  proxy.id = nextId_++;
  proxy.collider = &collider;
  proxy.next = std::exchange(collider.object().firstProxy_, collider.slot_);
  renew(collider);
}

// The slot may still stand in `stale_`, `loose_` or the tree. Id 0 makes all of them pass over it,
// and the flags it keeps stop a later owner from being listed twice.
void Physics::remove(Collider& collider) {
  Proxy& proxy = proxies_[collider.slot_];
  dropSolid(proxy);
  // Walking over the links rather than the slots lets the first proxy be taken out like any other.
  // The loop has no end test, so the collider must still be in the list of its object.
  int* link = &collider.object().firstProxy_;
  while (*link != collider.slot_) link = &proxies_[*link].next;
  *link = proxy.next;
  proxy.id = 0;
  proxy.body = nullptr;
  free_.push_back(std::exchange(collider.slot_, -1));
}

void Physics::markStale(int slot) {
  if (!std::exchange(proxies_[slot].stale, true)) stale_.push_back(slot);
}

void Physics::moved(const Object& object) {
  for (int slot = object.firstProxy_; slot >= 0; slot = proxies_[slot].next) markStale(slot);
}

// For changes beyond place and shape: body, layer, trigger and polygon are read again at the next
// refresh. A collider without a proxy has nothing to renew.
void Physics::renew(const Collider& collider) {
  if (collider.slot_ < 0) return;
  Proxy& proxy = proxies_[collider.slot_];
  dropSolid(proxy);
  proxy.renew = true;
  markStale(collider.slot_);
}

void Physics::renew(const Object& object) {
  for (int slot = object.firstProxy_; slot >= 0; slot = proxies_[slot].next) renew(*proxies_[slot].collider);
}

void Physics::renewBelow(const Object& object) {
  renew(object);
  for (const Object* child : object.children_) renewBelow(*child);
}

// Each layer has a mask of 32 bits, and the masks mirror each other. Flipping is right only
// because of the early return, and a layer paired with itself must be flipped once, as a second
// flip would undo the first.
void Physics::meet(int a, int b, bool on) {
  if (meet(a, b) == on) return;
  meets_[a] ^= 1u << b;
  if (a != b) meets_[b] ^= 1u << a;
  for (Proxy& proxy : proxies_)
    if (proxy.id && (proxy.layer == a || proxy.layer == b)) renew(*proxy.collider);
}

void Physics::resetLayers() {
  struct Layers {
    std::vector<std::array<int, 2>> apart;
    void fields(Fields& f) { f("apart", apart); }
  };
  meets_.fill(~0u);
  for (const auto [a, b] : readTable<Layers>("layers").apart) meet(a & 31, b & 31, false);
}

// Builds the pieces in world coordinates from box, triangles and wall. The circle is used only
// when these give nothing, so there is always at least one piece, on which `refresh` relies.
void Physics::shapeOf(const Collider& collider, const std::vector<std::array<int, 3>>& triangles,
                      std::vector<Piece>& pieces) {
  const Object& object = collider.object();
  const auto at = [&](Vec2 local) { return object.toWorld(collider.offset_ + local); };
  // Circles and walls stay round under uneven scaling and take the larger factor: a scale of 2 by
  // -3 gives 3.
  const float scale = std::max(std::abs(object.scale().x), std::abs(object.scale().y));
  pieces.clear();
  // A box without area, by its size or by the scale, is left out.
  if (const Vec2 half = collider.box_ / 2; half.x * half.y * object.scale().x * object.scale().y != 0) {
    const Vec2 middle = at({}), up = object.up();
    const Vec2 x = Vec2{up.y, -up.x} * (half.x * object.scale().x), y = up * (half.y * object.scale().y);
    pieces.push_back({{middle - x - y, middle + x - y, middle + x + y, middle - x + y}, 0});
  }
  for (const auto [a, b, c] : triangles)
    pieces.push_back({{at(collider.polygon_[a]), at(collider.polygon_[b]), at(collider.polygon_[c])}, 0});
  // Equal neighbours would make a segment without length and are skipped. Counting from 1 also
  // covers an empty wall and a single point.
  for (std::size_t i = 1; i < collider.wall_.size(); ++i)
    if (collider.wall_[i - 1] != collider.wall_[i])
      pieces.push_back({{at(collider.wall_[i - 1]), at(collider.wall_[i])}, collider.thickness_ / 2 * scale});
  if (pieces.empty()) pieces.emplace_back(at({}), collider.radius_ * scale);
}

// The result is borrowed. For a collider without a proxy it lies in one shared buffer, which the
// next such call overwrites.
const std::vector<Piece>& Physics::piecesOf(const Collider& collider) {
  if (collider.slot_ >= 0) {
    refresh();
    return proxies_[collider.slot_].pieces;
  }
  static std::vector<Piece> pieces;
  shapeOf(collider, triangulate(collider.polygon_), pieces);
  return pieces;
}

void Physics::refresh() {
  for (const int slot : stale_) refresh(slot);
  stale_.clear();
}

void Physics::refresh(int slot) {
  Proxy& proxy = proxies_[slot];
  proxy.stale = false;
  // The slot was freed after it had been marked.
  if (!proxy.id) return;
  const Collider& collider = *proxy.collider;
  // Only a renewed proxy pays for this part. The triangles are indices into the polygon, so they
  // outlast any movement.
  if (std::exchange(proxy.renew, false)) {
    Object& object = collider.object();
    proxy.body = collider.body();
    // The root stands for the whole body: colliders that share one are never tested against each
    // other.
    proxy.root = proxy.body ? &proxy.body->object() : &object;
    proxy.hears = (object.hears_ | proxy.root->hears_) & Type::Touch;
    proxy.layer = object.layer_;
    proxy.trigger = collider.trigger_;
    proxy.triangles = triangulate(collider.polygon_);
  }
  shapeOf(collider, proxy.triangles, proxy.pieces);
  proxy.box = proxy.pieces.front().box;
  for (const Piece& piece : std::span(proxy.pieces).subspan(1)) proxy.box = proxy.box.joined(piece.box);
  // Each solid box gives half of the gap, so two of them meet while up to 0.02 apart.
  if (!proxy.trigger) proxy.box = proxy.box.grown(kSolidGap / 2);
  // Written as a negation so that a coordinate that is not a number also counts as parked, since
  // every comparison with it fails.
  proxy.parked = !(std::abs(proxy.box.left) < kParkedBeyond && std::abs(proxy.box.bottom) < kParkedBeyond);
  proxy.lastMoved = pass_;
  // The tree of still things may go on holding the old box of this slot. The flag tells every
  // search to ignore that entry until the tree is built again.
  proxy.loose = true;
  if (!std::exchange(proxy.inLooseList, true)) loose_.push_back(slot);
  if (!proxy.trigger && !std::exchange(proxy.solidDue, true)) solidDue_.push_back(slot);
}

void Physics::settle() {
  bool changed = false;
  std::erase_if(loose_, [&](int slot) {
    Proxy& proxy = proxies_[slot];
    if (proxy.id && proxy.lastMoved + kPassesToSettle > pass_) return false;
    // Freed slots leave the list too, but are no reason to build the tree again: its searches
    // check the id.
    changed |= proxy.id != 0;
    proxy.loose = proxy.inLooseList = false;
    proxy.sweep = {};
    return true;
  });
  if (!changed) return;
  // Parked proxies go into neither tree, so nothing finds them until they move back.
  still_.clear();
  for (int slot = 0; slot < int(proxies_.size()); ++slot)
    if (const Proxy& proxy = proxies_[slot]; proxy.id && !proxy.loose && !proxy.parked) still_.add(slot, proxy.box);
  still_.build();
}

// The order by id keeps the result independent of how the tree is laid out. What the query ignores
// is left out together with everything below it, which is why `offer` climbs from the collider's
// object through its parents.
std::vector<const Physics::Proxy*> Physics::near(const Box& box, const Query& query) {
  refresh();
  std::vector<const Proxy*> found;
  const auto offer = [&](const Proxy& proxy) {
    if (!proxy.id || proxy.parked || !(query.layers >> proxy.layer & 1) || (proxy.trigger && !query.triggers)) return;
    for (const Object* above = &proxy.collider->object(); query.ignore && above; above = above->parent_)
      if (above == query.ignore) return;
    found.push_back(&proxy);
  };
  still_.each(box, [&](int slot) {
    if (!proxies_[slot].loose) offer(proxies_[slot]);
  });
  for (const int slot : loose_)
    if (proxies_[slot].box.meets(box)) offer(proxies_[slot]);
  std::ranges::sort(found, {}, &Proxy::id);
  return found;
}

// ---- the contact pass ----

bool Physics::isCurrent(const Found& found) const {
  // The older id fills the upper half of the key and the younger the lower. A freed slot has id 0
  // and a reused one a new id, so neither matches.
  return proxies_[found.slots[0]].id == found.key >> 32 && proxies_[found.slots[1]].id == std::uint32_t(found.key);
}

void Physics::test(int first, int second) {
  const Proxy &a = proxies_[first], &b = proxies_[second];
  if (!(a.hears || b.hears) || a.root == b.root || !meet(a.layer, b.layer)) return;
  // The second is treated as standing still while the first makes the whole relative way: sweeps
  // of 3 and 1 to the right leave 2.
  const Vec2 way = a.sweep - b.sweep;
  const float slack = a.trigger || b.trigger ? 0 : kSolidGap;
  // The part of the way covered at the first touch. 2 means none, and 1 a touch at the place of
  // arrival.
  float share = 2;
  for (const Piece& one : a.pieces) {
    // Boxes stand where the movement ended, so the reach extends backwards to where it began.
    const Box reach = one.box.swept(-way).grown(slack);
    for (const Piece& other : b.pieces) {
      if (!reach.meets(other.box)) continue;
      if (way != Vec2{}) share = std::min(share, one.firstTouch(way, other).value_or(2));
      if (share > 1 && one.touches(other, slack)) share = 1;
    }
  }
  if (share > 1) return;
  // With the older one first, a pair has the same key whichever side found it.
  if (a.id > b.id) std::swap(first, second);
  found_.push_back({std::uint64_t(proxies_[first].id) << 32 | proxies_[second].id, {first, second}, share});
}

void Physics::findContacts() {
  refresh();
  // Boxes must be fresh before this, because settling copies them into the tree.
  if (++pass_ % kPassesToSettle == 0) settle();

  found_.clear();
  moving_.clear();
  for (const int slot : loose_) {
    Proxy& proxy = proxies_[slot];
    proxy.sweep = {};
    if (!proxy.id || proxy.parked) continue;
    // Half of the shorter side decides who is fast: a box of 1 by 0.4 is swept once its body has
    // travelled more than 0.2.
    const float radius = std::min(proxy.box.right - proxy.box.left, proxy.box.top - proxy.box.bottom) / 2;
    if (proxy.body && squaredLength(proxy.body->travel_) > radius * radius) proxy.sweep = proxy.body->travel_;
    const Box reach = proxy.box.swept(-proxy.sweep);
    moving_.add(slot, reach);
    // Loose entries are skipped here, as the tree of moving things pairs them below with their
    // present boxes.
    still_.each(reach, [&](int other) {
      if (proxies_[other].id && !proxies_[other].loose) test(slot, other);
    });
  }
  moving_.build();
  moving_.eachPair([&](int a, int b) { test(a, b); });
  for (const Pair& pair : touching_)  // between two that rest nothing can have changed
    if (const Found& old = pair.found; isCurrent(old) && !proxies_[old.slots[0]].loose && !proxies_[old.slots[1]].loose)
      found_.push_back(old);
  // The walk in `contacts` needs both lists in rising order of keys.
  std::ranges::sort(found_, {}, &Found::key);
}

void Physics::contacts() {
  findContacts();

  ended_.clear();
  begun_.clear();
  stayed_.clear();
  before_.swap(touching_);
  touching_.clear();
  auto old = before_.begin();
  const auto sideOf = [&](int slot) {
    const Proxy& proxy = proxies_[slot];
    newestTouched_ = std::max({newestTouched_, proxy.collider->object().order_, proxy.root->order_});
    return Side{proxy.collider, proxy.root};
  };
  // With keys 1, 3 and 5 before and 3 and 4 now, 1 ends, 3 stays, 4 begins, and the 5 left over
  // ends after the loop.
  for (const Found& found : found_) {
    while (old != before_.end() && old->found.key < found.key) ended_.push_back(*old++);
    const bool stays = old != before_.end() && old->found.key == found.key;
    (stays ? stayed_ : begun_).push_back(touching_.size());
    // A pair that stays is taken over whole, because its sides remember who was told of the
    // beginning.
    touching_.push_back(stays ? *old++ : Pair{found, {sideOf(found.slots[0]), sideOf(found.slots[1])}});
  }
  ended_.insert(ended_.end(), old, before_.end());
  // What was touched earlier on the way is told first; equal shares keep the order of age.
  std::ranges::sort(begun_, {}, [&](std::size_t i) { return std::pair(touching_[i].found.share, i); });

  for (Pair& pair : ended_) tell(pair, Type::End);
  for (const std::size_t i : begun_) tell(touching_[i], Type::Begin);
  const auto listens = [&](int slot) {
    return ((proxies_[slot].collider->object().hears_ | proxies_[slot].root->hears_) & Type::Stay) != 0;
  };
  // Callbacks may have removed colliders by now, so `isCurrent` must come before `listens`, which
  // follows the pointer in the proxy.
  for (const std::size_t i : stayed_)
    if (const Found& found = touching_[i].found;
        isCurrent(found) && (listens(found.slots[0]) || listens(found.slots[1])))
      tell(touching_[i], Type::Stay);
}

void Physics::tell(Pair& pair, Type::Callback what) {
  Collider* colliders[] = {pair.sides[0].collider.get(), pair.sides[1].collider.get()};
  if (!colliders[0] || !colliders[1]) return;
  const World& world = World::get();
  // An ending skips this test, so that objects that no longer take part still hear of it.
  if (what != Type::End &&
      !(isCurrent(pair.found) && world.reaches(colliders[0]->object()) && world.reaches(colliders[1]->object())))
    return;
  for (const int i : {0, 1}) {
    Side& side = pair.sides[i];
    Object& object = colliders[i]->object();
    // Only a side that was live at the beginning hears of the later stay and end.
    if (what == Type::Begin) side.told = object.live_;
    if (!side.told || (what == Type::Stay && !object.live_)) continue;
    const Contact contact{*colliders[i], *colliders[1 - i], colliders[1 - i]->object()};
    tell(object, contact, what);
    // The body's object hears as well, but not twice when it carries the collider itself.
    if (Object* root = side.root.get(); root && root != &object) tell(*root, contact, what);
  }
}

void Physics::tell(Object& object, const Contact& contact, Type::Callback what) {
  if (!(object.hears_ & what)) return;
  const auto callback = what == Type::Begin  ? &Component::contactBegin
                        : what == Type::Stay ? &Component::contactStay
                                             : &Component::contactEnd;
  // Counted by index with the size read each time, as a callback may change the list.
  for (std::size_t i = 0; i < object.components_.size(); ++i)
    if (Component* component = object.components_[i]; component->started_ && component->type_->callbacks & what)
      guarded(component, [&] { (component->*callback)(contact); });
}

// A component that starts where something touches already hears of it now.
void Physics::greet(Component& component) {
  Object& object = component.object();
  // `sideOf` records the highest order among all that touched, so a newer object cannot be in any
  // pair.
  if (object.order_ > newestTouched_) return;  // every fresh shot
  for (const Pair& pair : touching_)
    for (const int i : {0, 1}) {
      Collider *own = pair.sides[i].collider.get(), *other = pair.sides[1 - i].collider.get();
      if (own && other && pair.sides[i].told && (&own->object() == &object || pair.sides[i].root == object))
        guarded(&component, [&] { component.contactBegin({*own, *other, other->object()}); });
    }
}

// Must run while the colliders still exist, since `tell` gives up when either is gone. The pairs
// leave `touching_` before anyone is told, so the next pass does not end them again.
void Physics::endContactsOfLeaving() {
  ended_.clear();
  const auto leaves = [](const Side& side) {
    const Collider* collider = side.collider.get();
    return !collider || collider->gone_ || collider->object().removing_;
  };
  std::erase_if(touching_, [&](const Pair& pair) {
    if (!leaves(pair.sides[0]) && !leaves(pair.sides[1])) return false;
    ended_.push_back(pair);
    return true;
  });
  for (Pair& pair : ended_) tell(pair, Type::End);
}

}  // namespace engine
