#include "engine/world.h"

#include <algorithm>

#include "engine/data.h"
#include "engine/physics_state.h"
#include "engine/world_state.h"

namespace engine {

constexpr double kOwnTemplatesOutlive = 60;
constexpr double kRounding = 1e-6;  // of sums of frame times

// ---- making ----

Object& World::enter(Object& made, Object* parent) {
  made.parent_ = parent;
  if (parent || made.inWorld_) (parent ? parent->children_ : roots).push_back(&made);
  if (parent && parent->isDoomed()) condemn(made, parent->lastPhase_);
  if (closing && made.inWorld_ && !parent) destroy(made, 0);
  made.derivePose();
  return made;
}

Object& World::create(std::string_view name, Object* parent) {
  Object& made = *new Object;
  made.name = name;
  made.inWorld_ = !parent || parent->inWorld_;
  made.order_ = ++order_;
  wakeOrSleep(enter(made, parent));
  return made;
}

Object* World::copyTree(const Object& from, bool inWorld) {
  auto* to = new Object;
  from.twin_ = to;
  to->name = from.name;
  to->tag_ = from.tag_;
  to->layer_ = from.layer_;
  to->depth_ = from.depth_;
  to->local_ = from.local_;
  to->active_ = from.active_;
  to->inWorld_ = inWorld;
  to->order_ = ++order_;
  to->components_.reserve(from.components_.size());
  for (Component* component : from.components_) {
    Component* copy = component->type_->create();
    to->attach(*copy, *component->type_);
    copy->on_ = component->on_;
    component->twin_ = copy;
  }
  to->children_.reserve(from.children_.size());
  for (const Object* child : from.children_) to->children_.emplace_back(copyTree(*child, inWorld))->parent_ = to;
  return to;
}

void World::copyFields(const Object& from, Fields& fields) {
  for (Component* component : from.components_) {
    fields.mode_ = Fields::Mode::Collect;
    fields.sources_.clear();
    component->fields(fields);
    fields.mode_ = Fields::Mode::Copy;
    fields.next_ = 0;
    static_cast<Component*>(component->twin_)->fields(fields);
  }
  for (const Object* child : from.children_) copyFields(*child, fields);
}

void World::clearTwins(const Object& from) {
  from.twin_ = nullptr;
  for (Component* component : from.components_) component->twin_ = nullptr;
  for (const Object* child : from.children_) clearTwins(*child);
}

void World::collectTree(Object& top, std::vector<Object*>& all) {
  all.push_back(&top);
  for (Object* child : top.children_) collectTree(*child, all);
}

Object& World::instantiate(const Object& source, Object* parent, const Pose* inWorld) {
  static Fields& fields = *new Fields(Fields::Mode::Copy);
  Object& made = *copyTree(source, !parent || parent->inWorld_);
  copyFields(source, fields);
  clearTwins(source);
  made.active_ = true;
  if (inWorld && !parent) made.local_ = {inWorld->place, wrapAngle(inWorld->angle), made.local_.scale};
  enter(made, parent);
  if (inWorld && parent) made.pose(inWorld->place, inWorld->angle);
  wakeOrSleep(made);
  return made;
}

Object& World::ownTemplate(const Object& source, const Component& owner) {
  std::vector<const Object*> sources{&source}, linked;
  Fields search(Fields::Mode::Remap);
  search.linked_ = &linked;
  for (std::size_t i = 0; i < sources.size(); ++i) {
    linked.clear();
    sources[i]->eachBelow<Component>([&](Component& component) { component.fields(search); });
    for (const Object* other : linked)
      if (other != &const_cast<Object&>(source).root() && std::ranges::find(sources, other) == sources.end())
        sources.push_back(other);
  }

  const std::size_t first = lent_.size();
  for (const Object* from : sources) lent_.push_back({owner, &enter(*copyTree(*from, false), nullptr)});
  Fields fields(Fields::Mode::Copy);
  for (const Object* from : sources) copyFields(*from, fields);
  for (const Object* from : sources) clearTwins(*from);
  return *lent_[first].copy;
}

// ---- switching on and off ----

// Those it has now and still has at their turn: a callback may add a child or set one free.
template <class Call>
void World::eachChild(Object& parent, Call call) {
  const std::size_t first = visiting_.size();
  visiting_.insert(visiting_.end(), parent.children_.begin(), parent.children_.end());
  for (std::size_t i = first; i < visiting_.size(); ++i)
    if (visiting_[i]->parent_ == &parent) call(*visiting_[i]);
  visiting_.resize(first);
}

void World::markLive(Object& top) {
  top.live_ = true;
  indexTag(top, true);
  waking_.insert(waking_.end(), top.components_.begin(), top.components_.end());
  for (Object* child : top.children_)
    if (child->active_ && !child->live_ && !child->removing_) markLive(*child);
}

void World::wake(Object& top) {
  const std::size_t first = waking_.size();
  if (!top.live_) markLive(top);
  for (std::size_t i = first; i < waking_.size(); ++i) {
    Component* component = waking_[i];
    if (component->created_ || !component->object_->live_) continue;
    component->created_ = true;
    guarded(component, [&] { component->created(); });
  }
  for (std::size_t i = first; i < waking_.size(); ++i)
    if (waking_[i]->on_ && waking_[i]->object_->live_) switchOn(*waking_[i]);
  waking_.resize(first);
}

void World::sleep(Object& top) {
  const auto hush = [&](bool live) {
    for (std::size_t i = 0; i < top.components_.size(); ++i)
      if (top.live_ == live && top.components_[i]->running_) switchOff(*top.components_[i]);
    eachChild(top, [&](Object& child) {
      if (top.live_ == live && child.live_) sleep(child);
      if (!live || child.parent_ != &top) wakeOrSleep(child);  // its `disabled` may have moved it, or woken the top
    });
  };
  hush(true);  // it still reads as active
  if (!top.live_) return;
  indexTag(top, false);
  top.live_ = false;
  hush(false);  // whatever those callbacks have switched on or created below it
}

void World::wakeOrSleep(Object& object) {
  const auto due = [&] { return object.active_ && object.inWorld_ && (!object.parent_ || object.parent_->live_); };
  if (object.live_ && !due()) sleep(object);
  if (!object.live_ && due() && !object.removing_) wake(object);  // also when its `disabled` asked for it back
}

void World::switchOn(Component& component) {
  if (component.running_ || component.gone_) return;
  component.running_ = true;
  component.since_ = phase_;
  if (!std::exchange(component.listed_, true)) {
    const unsigned wanted = component.type_->callbacks;
    if (wanted & Type::Step) steps_.push_back(&component);
    if (wanted & Type::Frame) frames_.push_back(&component);
    if (wanted & Type::LateFrame) lateFrames_.push_back(&component);
  }
  if (!component.started_) waiting_.push_back(component);
  guarded(&component, [&] { component.enabled(); });
}

void World::switchOff(Component& component) {
  component.running_ = false;
  guarded(&component, [&] { component.disabled(); });
}

std::vector<Object*>& World::tagged(std::string_view tag) {
  const auto found = tags_.find(tag);
  return found != tags_.end() ? found->second : tags_[std::string(tag)];
}

void World::indexTag(Object& object, bool in) {
  if (object.tag_ == std::string_view("Untagged")) return;
  std::vector<Object*>& list = tagged(object.tag_);
  const auto at = std::ranges::lower_bound(list, object.order_, {}, &Object::order_);
  if (in)
    list.insert(at, &object);
  else if (at != list.end() && *at == &object)
    list.erase(at);
}

// ---- a frame ----

void World::beginPhase() {
  ++phase_;
  for (std::size_t i = 0; i < waiting_.size(); ++i) {  // grows while they start
    Component* component = waiting_[i].get();
    if (!component || component->started_ || !component->running_ || !reaches(*component->object_)) continue;
    component->started_ = true;
    if (!guarded(component, [&] { component->started(); }))
      component->enable(false);
    else if (component->type_->callbacks & Type::Begin)
      Physics::get().greet(*component);
  }
  waiting_.clear();
  ++phase_;
}

void World::run(std::vector<Component*>& components, void (Component::*callback)()) {
  beginPhase();
  for (std::size_t i = 0; i < components.size(); ++i) {
    Component* component = components[i];
    if (component->running_ && component->since_ < phase_ && component->started_ && reaches(*component->object_))
      guarded(component, [&] { (component->*callback)(); });
  }
}

void World::beginFrame(float realSeconds) {
  realFrameTime = std::min(realSeconds, 0.1f);
  if (std::abs(realFrameTime - kStepTime) < 0.003f) realFrameTime = kStepTime;  // jitter would give 0 and 2 steps
  frameTime = realFrameTime * timeScale;
  realTime += realFrameTime;
  time += frameTime;
  ++frameCount;
}

void World::runSteps() {
  for (unspent += frameTime; unspent >= kStepTime - kRounding; unspent -= kStepTime) {
    ++stepCount;
    timeScale < 1 ? stepMeasured() : step();
  }
}

void World::step() {
  inStep = true;
  run(steps_, &Component::step);
  Physics::get().move();
  beginPhase();
  Physics::get().contacts();
  inStep = false;
}

// In slow motion a step's way is spread over the frames until the next one.
void World::stepMeasured() {
  std::vector<Object*> all;
  for (Object* root : roots) collectTree(*root, all);
  for (Object* object : all) object->stepWay_ = object->place(), object->stepTurn_ = object->angle();
  step();
  for (Object* object : all) {
    object->stepWay_ = object->place() - object->stepWay_;
    object->stepTurn_ = angleBetween(object->stepTurn_, object->angle());
    if (squaredLength(object->stepWay_) <= 1) object->stepNumber_ = stepCount;
  }
}

void World::press(Vec2 place) {
  Object* nearest = nullptr;
  for (Collider* collider : overlapCircle(place, 0)) {
    if (!collider->hearsPressAt(place)) continue;
    Object* object = &collider->object();
    if (!(object->hears_ & Type::Pressed) && collider->body() && !collider->trigger())
      object = &collider->body()->object();
    if (!(object->hears_ & Type::Pressed) || !reaches(*object)) continue;
    const auto rank = [&](Object* candidate) {
      return std::pair(candidate->depth(), distance(candidate->place(), place));
    };
    if (!nearest || rank(object) < rank(nearest)) nearest = object;
  }
  if (!nearest) return;
  for (Component* component : std::vector(nearest->components_))
    if (component->running_ && component->started_) guarded(component, [&] { component->pressed(); });
}

// ---- removing ----

void World::condemn(Object& top, std::uint64_t lastPhase) {
  top.lastPhase_ = std::min(top.lastPhase_, lastPhase);
  top.removing_ |= top.parent_ && top.parent_->removing_;
  for (Object* child : top.children_) condemn(*child, lastPhase);
}

// Whoever leaves a doomed parent in time is saved.
void World::inheritDoom(Object& object) {
  if (object.removeAt_ == 0) return;
  for (Component* component : object.components_)  // the doomed are passed over at the start
    if (object.isDoomed() && component->running_ && !component->started_) waiting_.push_back(component);
  object.lastPhase_ = object.parent_ ? object.parent_->lastPhase_ : ~0ull;
  if (closing && !object.parent_) return destroy(object, 0);
  for (Object* child : object.children_) inheritDoom(*child);
}

void World::destroy(Object& object, float after) {
  if (!object.inWorld_) return reportFault("the template \"" + object.name + "\" cannot be destroyed");
  const double at = after > 0 ? time + after : 0;
  if (object.removeAt_ < 0) leaving_.push_back(object);
  if (object.removeAt_ < 0 || at < object.removeAt_) object.removeAt_ = at;
  if (at == 0) condemn(object, phase_);
}

void World::closeArea(Object& root) {
  destroy(root, 0);
  closingAreas_.push_back(root);
}

void World::takeDue() {
  closing |= !closingAreas_.empty();
  due_ = closingAreas_;
  closingAreas_.clear();
  std::erase_if(leaving_, [&](Ref<Object> object) {
    if (object && object->removeAt_ > time + kRounding) return false;
    if (object) due_.push_back(object);
    return true;
  });
}

void World::removeComponents() {
  const std::vector<Ref<Component>> leaving = std::exchange(leavingComponents_, {});
  for (const Ref<Component>& component : leaving)
    if (component) component->gone_ = true;
  Physics::get().endContactsOfLeaving();
  for (const Ref<Component>& ref : leaving) {
    Component* component = ref.get();
    if (!component) continue;
    if (component->running_) switchOff(*component);
    if (component->created_) guarded(component, [&] { component->destroyed(); });
    std::erase(component->object_->components_, component);
    component->forget();
    deadComponents_.push_back(component);
  }
}

void World::tellDestroyed(Object& object) {
  for (std::size_t i = 0; i < object.components_.size(); ++i)
    if (Component* component = object.components_[i]; component->created_)
      guarded(component, [&] { component->destroyed(); });
  eachChild(object, [this](Object& child) { tellDestroyed(child); });
}

void World::bury(Object& top) {
  if (top.parent_) std::erase(top.parent_->children_, &top);
  const std::size_t first = dead_.size();
  collectTree(top, dead_);
  for (Object* object : std::span(dead_).subspan(first)) {
    for (Component* component : object->components_) component->gone_ = true, component->forget();
    object->forget();
  }
}

// They go as one: each can still read the others.
void World::remove(std::span<Object* const> tops) {
  for (Object* top : tops)
    if (top->live_) sleep(*top);
  for (Object* top : tops) tellDestroyed(*top);
  for (Object* top : tops)
    if (Ref<Object>(top)) bury(*top);
}

void World::removals() {
  ++phase_;
  const bool closingScene = closing;
  for (;;) {
    if (!leavingComponents_.empty()) removeComponents();
    takeDue();
    tops_.clear();
    for (const Ref<Object>& due : due_) {
      if (!due || due->removing_) continue;
      due->removeAt_ = 0;
      due->removing_ = true;
      condemn(*due, 0);
      tops_.push_back(due.get());
    }
    if (tops_.empty() && leavingComponents_.empty()) break;
    Physics::get().endContactsOfLeaving();
    if (closingScene) {
      std::erase_if(tops_, [](Object* top) { return top->parent_ && top->parent_->removing_; });
      remove(tops_);
      continue;
    }
    for (Object* top : tops_)
      if (Ref<Object>(top)) remove({&top, 1});
  }
  closing = false;
  // In one pass: a battle removes dozens of shots a frame from a list of thousands.
  if (!dead_.empty()) std::erase_if(roots, [](const Object* root) { return !Ref<Object>(root); });
  sweep();
}

void World::sweep() {
  std::erase_if(lent_, [&](Lent& lent) {
    if (lent.owner) return false;
    if (lent.until < 0) lent.until = time + kOwnTemplatesOutlive;
    if (lent.until > time) return false;
    collectTree(*lent.copy, dead_);
    return true;
  });
  if (dead_.empty() && deadComponents_.empty()) return;
  for (auto* list : {&steps_, &frames_, &lateFrames_})
    std::erase_if(*list, [](Component* component) { return component->gone_; });
  for (Component* component : std::exchange(deadComponents_, {})) delete component;
  for (Object* object : dead_) delete object;
  dead_.clear();
}

void World::closeScene() {
  closing = true;
  for (Object* root : roots) destroy(*root, 0);
  removals();
  unspent = 0;
  scene.clear();
}

// ---- what behaviours call ----

Object& createObject(std::string_view name, Object* parent) { return World::get().create(name, parent); }

Object& instantiate(const Object& source, Vec2 place, float angle, Object* parent) {
  const Pose pose{place, angle};
  return World::get().instantiate(source, parent, &pose);
}

Object& instantiateIn(const Object& source, Object& parent) {
  return World::get().instantiate(source, &parent, nullptr);
}

Object& ownTemplate(const Object& source, const Component& owner) { return World::get().ownTemplate(source, owner); }

void destroy(Object& object, float after) { World::get().destroy(object, after); }
void destroy(const Ref<Object>& object, float after) {
  if (object) destroy(*object, after);
}
void destroy(Component& component) { World::get().destroy(component); }
void closeArea(Object& root) { World::get().closeArea(root); }
bool closing() { return World::get().closing; }

std::vector<Ref<Object>> findTagged(std::string_view tag) {
  const std::vector<Object*>& found = peekTagged(tag);
  return {found.begin(), found.end()};
}
const std::vector<Object*>& peekTagged(std::string_view tag) { return World::get().tagged(tag); }
const std::vector<Object*>& rootObjects() { return World::get().roots; }

float frameTime() { return World::get().inStep ? kStepTime : World::get().frameTime; }
float realFrameTime() { return World::get().realFrameTime; }
double gameTime() { return World::get().time; }
double realTime() { return World::get().realTime; }
std::uint64_t frameCount() { return World::get().frameCount; }
float timeScale() { return World::get().timeScale; }
void timeScale(float scale) { World::get().timeScale = scale > 0 ? std::min(scale, 100.f) : 0; }
float framesPerSecond() { return World::get().framesPerSecond; }

void openScene(std::string_view name) { World::get().nextScene = name; }
const std::string& sceneName() { return World::get().scene; }

}  // namespace engine
