/*
 * Keeps the tree of objects, their poses and their components, and the identity of everything that
 * can be referred to. Each object stores a local and a world pose; setting either one updates the
 * other and then the poses of all objects below. Changes to activity, tag, layer or parent are
 * passed on to the world or the physics, which keep their own records. Components are found by
 * class through a table of remembered answers.
 */
#include "engine/object.h"

#include <algorithm>
#include <cctype>

#include "engine/physics_state.h"
#include "engine/texts.h"
#include "engine/world_state.h"

namespace engine {
namespace {

// Slot 0 is there from the start and never handed out, so a slot number of 0 can mean none.
struct SlotTable {
  std::vector<detail::Slot> slots{1};
  std::vector<std::uint32_t> free;
};

// Never destroyed, so a Thing that goes at the very end of the program can still give its slot
// back.
SlotTable& slotTable() {
  static SlotTable& table = *new SlotTable;
  return table;
}

TextMap<const Type*>& namedTypes() {
  static auto& types = *new TextMap<const Type*>;
  return types;
}

// Dividing by a scale of 0 would poison the pose for good.
Vec2 unscaled(Vec2 v, Vec2 by) { return {by.x == 0 ? 0 : v.x / by.x, by.y == 0 ? 0 : v.y / by.y}; }

}  // namespace

Thing::Thing() {
  SlotTable& table = slotTable();
  if (table.free.empty()) {
    table.free.push_back(table.slots.size());
    table.slots.emplace_back();
    // Growing the vector may move it, so the shared pointer has to be set again.
    detail::slots = table.slots.data();
  }
  slot_ = table.free.back();
  table.free.pop_back();
  table.slots[slot_].thing = this;
  generation_ = table.slots[slot_].generation;
}

Thing::~Thing() { forget(); }

// The destructor calls this again after an explicit call. The zeroed slot number makes the second
// call do nothing; otherwise the slot would be free twice and go to two Things.
void Thing::forget() {
  if (!slot_) return;
  SlotTable& table = slotTable();
  // The raised generation tells the next Thing in this slot from the old one, for whoever kept
  // both numbers.
  table.slots[slot_] = {nullptr, generation_ + 1};
  table.free.push_back(slot_);
  slot_ = generation_ = 0;
}

Type::Type(const std::type_info& info, bool (*test)(const Thing&)) : name(readableName(info.name())), matches(test) {
  static int count = 0;
  index = count++;
  // Keeps only what follows the last scope: `engine::ui::Label` becomes `Label`.
  if (const std::size_t scope = name.rfind("::"); scope != name.npos) name.erase(0, scope + 2);
}

namespace {

// Which classes derive from one class: one dynamic_cast for each pair, ever.
class Kinship {
 public:
  // The reference lasts only until a class with a higher index makes the vector grow, so it must
  // not be stored.
  static Kinship& of(const Type& type) {
    static auto& all = *new std::vector<Kinship>;
    if (int(all.size()) <= type.index) all.resize(type.index + 1);
    return all[type.index];
  }

  bool includes(const Type& type, const Component& component) {
    const std::size_t own = component.type().index;
    // The answer depends only on the component's exact class, so the first component of that class
    // settles it for all later ones.
    if (own >= answers.size() || answers[own] == Unknown) learn(own, type.matches(component));
    return answers[own] == Yes;
  }

 private:
  enum Answer : char { Unknown, Yes, No };

  [[gnu::noinline]] void learn(std::size_t own, bool derives) {
    // New entries are zero, which is Unknown, so classes skipped by the growth are still asked
    // about later.
    answers.resize(std::max(answers.size(), own + 1));
    answers[own] = derives ? Yes : No;
  }

  std::vector<Answer> answers;  // by the index of the other class
};

}  // namespace

bool Type::includes(const Component& component) const { return Kinship::of(*this).includes(*this, component); }

const Type* Type::named(std::string_view name) {
  auto found = namedTypes().find(name);
  if (found == namedTypes().end() && !name.empty())  // `body:` is the class Body
    found = namedTypes().find(join(char(std::toupper(static_cast<unsigned char>(name[0]))), name.substr(1)));
  return found == namedTypes().end() ? nullptr : found->second;
}

ComponentName::ComponentName(const char* name, const Type& type) {
  const Type*& entry = namedTypes()[name];
  // A clash is reported and the later class takes the name. Registering the same class again under
  // its name is fine.
  if (entry && entry != &type) reportFault(join("two classes are named ", name));
  entry = &type;
}

// Switching on needs a component that is created and an object that is live. Before that only the
// flag changes, and `add` reads it once created() has run.
void Component::enable(bool on) {
  if (on == on_) return;
  on_ = on;
  if (!on && running_) World::get().switchOff(*this);
  if (on && created_ && object_->live_) World::get().switchOn(*this);
}

Object::~Object() {
  for (Component* component : components_) delete component;
}

void Object::tag(std::string_view tag) {
  if (tag == tag_) return;
  // Taken out of the index while the old tag is still set, then put back under the new one.
  if (live_) World::get().indexTag(*this, false);
  tag_ = tag;
  if (live_) World::get().indexTag(*this, true);
}

void Object::layer(int layer) {
  if (layer == layer_) return;
  if (layer < 0 || layer > 31) return reportFault(join("there is no layer ", layer, " for \"", name, '"'));
  layer_ = layer;
  Physics::get().renew(*this);
}

void Object::activate(bool on) {
  if (on == active_) return;
  active_ = on;
  World::get().wakeOrSleep(*this);
}

// All bits set means that no last phase has been given.
bool Object::isDoomed() const { return lastPhase_ != ~0ull; }

void Object::parent(Object* parent) {
  if (parent == parent_ || removing_) return;  // a tree that is being removed goes as one
  // The walk up starts at the new parent itself, so an object can go neither below itself nor
  // below its own descendants. Both sides must also agree on being in the world.
  for (const Object* above = parent; above; above = above->parent_)
    if (above == this || above->inWorld_ != inWorld_)
      return reportFault(join('"', name, "\" cannot go below \"", parent->name, '"'));

  World& world = World::get();
  // Joining a parent that is being removed means being removed too.
  if (parent && parent->removing_) return world.destroy(*this, 0);
  std::erase(parent_ ? parent_->children_ : world.roots, this);
  // Read while the old parent still counts and set again below, so the depth survives the move.
  const float worldDepth = depth();
  parent_ = parent;
  // An object outside the world and without a parent is in no list.
  if (parent || inWorld_) (parent ? parent->children_ : world.roots).push_back(this);
  depth(worldDepth);
  // The world scale stays and the local one is derived: 2 below a parent of 4 becomes 0.5.
  local_.scale = parent ? unscaled(world_.scale, parent->world_.scale) : world_.scale;
  // The world pose does not change, so this call only works out the local place and angle under
  // the new parent and then returns early.
  pose(world_.place, world_.angle);
  if (!inWorld_) return;

  world.inheritDoom(*this);
  Physics::get().renewBelow(*this);
  world.wakeOrSleep(*this);
}

Object& Object::root() { return parent_ ? parent_->root() : *this; }

Object* Object::child(std::string_view path) const {
  const std::size_t slash = path.find('/');
  // Only the first child with a matching name is followed. If the rest of the path is missing
  // there, later children of the same name are not tried.
  for (Object* candidate : children_)
    if (candidate->name == path.substr(0, slash))
      return slash == path.npos ? candidate : candidate->child(path.substr(slash + 1));
  return nullptr;
}

Object& Object::at(std::string_view path) const {
  if (Object* found = child(path)) return *found;
  throw NoneError(join('"', name, "\" has no child \"", path, '"'));
}

// Scales, turns, then moves; toLocal undoes this in reverse. At place (10, 0), angle 90 and scale
// 2, local (0, 1) becomes (0, 2), then (-2, 0), then (8, 0).
Vec2 Object::toWorld(Vec2 local) const {
  return local == Vec2{} ? world_.place : world_.place + rotated(scaled(local, world_.scale), world_.angle);
}

Vec2 Object::toLocal(Vec2 world) const { return unscaled(rotated(world - world_.place, -world_.angle), world_.scale); }

void Object::pose(Vec2 place, float angle) {
  angle = wrapAngle(angle);
  // The local pose is set before the early return, because a change of parent alters it while the
  // world pose stays the same.
  local_.place = parent_ ? parent_->toLocal(place) : place;
  local_.angle = parent_ ? wrapAngle(angle - parent_->world_.angle) : angle;
  if (place == world_.place && angle == world_.angle) return;
  world_.place = place;
  world_.angle = angle;
  if (firstProxy_ >= 0) Physics::get().moved(*this);
  for (Object* below : children_) below->derivePose();
}

void Object::local(const Pose& pose) {
  local_ = {pose.place, wrapAngle(pose.angle), pose.scale};
  derivePose();
}

void Object::derivePose() {
  world_ = !parent_ ? local_
                    : Pose{parent_->toWorld(local_.place), wrapAngle(parent_->world_.angle + local_.angle),
                           scaled(parent_->world_.scale, local_.scale)};
  if (firstProxy_ >= 0) Physics::get().moved(*this);
  for (Object* below : children_) below->derivePose();
}

Pose Object::drawnPose() const {
  const World& world = World::get();
  // Without movement in the latest step there is nothing to smooth, and the true pose is drawn.
  if (!stepNumber_ || stepNumber_ != world.stepCount) return world_;
  // The share of the step still to be shown. With a quarter of a step unspent it is 0.75, so an
  // object that moved 4 to reach 10 is drawn at 7.
  const float ahead = 1 - float(world.unspent / kStepTime);
  return {world_.place - stepWay_ * ahead, wrapAngle(world_.angle - stepTurn_ * ahead), world_.scale};
}

// Returns the first match in the order of attachment, derived classes included, or null.
Component* Object::find(const Type& type) const {
  Kinship& kin = Kinship::of(type);
  for (Component* component : components_)
    if (kin.includes(type, *component)) return component;
  return nullptr;
}

void Object::attach(Component& component, const Type& type) {
  component.object_ = this;
  component.type_ = &type;
  components_.push_back(&component);
  // Collects the callbacks of all attached classes, so one look at the object tells whether any
  // component may want a call.
  hears_ |= type.callbacks;
}

Component& Object::add(const Type& type) {
  Component& made = *type.create();
  attach(made, type);
  // On an object that is not live, created() is not called here and `created_` stays false.
  if (!live_) return made;
  if (type.callbacks & Type::Touch) Physics::get().renewBelow(*this);
  // Set before the call, so that enable() works in full from inside created().
  made.created_ = true;
  guarded(&made, [&] { made.created(); });
  // Asked only now, since created() may have disabled the component or ended the object's time in
  // the world.
  if (made.on_ && live_) World::get().switchOn(made);
  return made;
}

}  // namespace engine
