#pragma once
// Objects and the components that sit on them.
#include <concepts>
#include <string>
#include <string_view>
#include <vector>

#include "engine/fields.h"

namespace engine {

class Collider;
class Object;
class Problems;

struct Contact {
  Collider& own;  // on this object, or on a child of the same body
  Collider& other;
  Object& object;  // the one the other collider sits on

  bool solid() const;  // a collision: neither side is a trigger
  Vec2 point() const;  // the point of the other collider that is nearest to the own one's middle
};

class Component : public Thing {
 public:
  virtual void fields(Fields&) {}
  // Asked of every template by the data validator: report what the files lack.
  virtual void validate(Problems&) {}

  virtual void created() {}  // inside instantiate: own templates and subscriptions only
  virtual void enabled() {}
  virtual void started() {}  // once, before the first of the callbacks below; sees what the spawner wrote
  virtual void step() {}
  virtual void contactBegin(const Contact&) {}
  virtual void contactStay(const Contact&) {}
  virtual void contactEnd(const Contact&) {}
  virtual void frame() {}
  virtual void pressed() {}  // the pointer went down on one of the object's colliders
  virtual void lateFrame() {}
  virtual void disabled() {}
  virtual void destroyed() {}  // also when the scene closes or the program ends

  Object& object() const { return *object_; }
  const Type& type() const { return *type_; }
  bool isEnabled() const { return on_; }
  bool isRunning() const { return running_; }  // enabled, on an active object
  bool hasStarted() const { return started_; }
  void enable(bool on);

 private:
  friend class Object;
  friend class World;
  friend class Physics;
  Object* object_ = nullptr;
  const Type* type_ = nullptr;
  std::uint64_t since_ = 0;  // the phase in which it was last switched on
  bool on_ = true, running_ = false, created_ = false, listed_ = false, started_ = false, gone_ = false;
};

// What the engine knows of a class.
struct Type {
  enum Callback : unsigned {
    Step = 1,
    Frame = 2,
    LateFrame = 4,
    Begin = 8,
    Stay = 16,
    End = 32,
    Pressed = 64,
    Touch = Begin | Stay | End
  };

  Type(const std::type_info&, bool (*matches)(const Thing&));
  bool includes(const Component&) const;       // is that one of this class, or of one derived from it?
  static const Type* named(std::string_view);  // of the classes that data files can name

  std::string name;
  int index = 0;
  bool (*matches)(const Thing&) = nullptr;
  mutable Component* (*create)() = nullptr;
  mutable unsigned callbacks = 0;  // those it overrides: the others cost nothing
};

template <class T>
const Type& typeOf() {
  static const Type type(typeid(T), [](const Thing& thing) { return dynamic_cast<const T*>(&thing) != nullptr; });
  return type;
}

namespace detail {
template <class T>
const Type& creatable() {
  using Plain = void (Component::*)();
  using Touch = void (Component::*)(const Contact&);
  const Type& type = typeOf<T>();
  type.create = []() -> Component* { return new T; };
  // clang-format off
  type.callbacks = (requires { { &T::step } -> std::same_as<Plain>; } ? 0u : Type::Step) |
                   (requires { { &T::frame } -> std::same_as<Plain>; } ? 0u : Type::Frame) |
                   (requires { { &T::lateFrame } -> std::same_as<Plain>; } ? 0u : Type::LateFrame) |
                   (requires { { &T::pressed } -> std::same_as<Plain>; } ? 0u : Type::Pressed) |
                   (requires { { &T::contactBegin } -> std::same_as<Touch>; } ? 0u : Type::Begin) |
                   (requires { { &T::contactStay } -> std::same_as<Touch>; } ? 0u : Type::Stay) |
                   (requires { { &T::contactEnd } -> std::same_as<Touch>; } ? 0u : Type::End);
  // clang-format on
  return type;
}
}  // namespace detail

// Lets data files name a class; `COMPONENT(Npc_Mammoth);` is the short form.
struct ComponentName {
  ComponentName(const char* name, const Type&);
};
#define COMPONENT(T) static const ::engine::ComponentName nameOf##T(#T, ::engine::detail::creatable<T>())

struct Pose {
  Vec2 place;
  float angle = 0;
  Vec2 scale{1, 1};
};

class Object final : public Thing {
 public:
  std::string name;

  const std::string& tag() const { return tag_; }
  void tag(std::string_view);
  int layer() const { return layer_; }
  void layer(int);

  bool isActive() const { return live_; }  // itself and all its parents
  bool ownActive() const { return active_; }
  void activate(bool);
  bool inWorld() const { return inWorld_; }  // false: a template
  bool isDoomed() const;                     // destroyed, and goes at the end of this frame

  Object* parent() const { return parent_; }
  void parent(Object*);  // keeps the pose in the world
  Object& root();
  const std::vector<Object*>& children() const { return children_; }  // copy it before a loop that adds some
  Object* child(std::string_view path) const;                         // "Gun/Muzzle"
  Object& at(std::string_view path) const;                            // a child that must be there

  // In the world.
  const Pose& pose() const { return world_; }
  Vec2 place() const { return world_.place; }
  float angle() const { return world_.angle; }
  Vec2 scale() const { return world_.scale; }
  float depth() const { return parent_ ? parent_->depth() + depth_ : depth_; }  // smaller is nearer
  void pose(Vec2 place, float angle);
  void place(Vec2 place) { pose(place, world_.angle); }
  void angle(float angle) { pose(world_.place, angle); }
  void depth(float depth) { depth_ = parent_ ? depth - parent_->depth() : depth; }
  void move(Vec2 by) { place(world_.place + by); }
  void turn(float by) { angle(world_.angle + by); }
  void face(Vec2 target) { angle(heading(world_.place, target, world_.angle)); }
  Vec2 up() const { return direction(world_.angle); }
  Vec2 right() const { return direction(world_.angle - 90); }
  Vec2 toWorld(Vec2 local) const;
  Vec2 toLocal(Vec2 world) const;

  // As its parent sees it.
  const Pose& local() const { return local_; }
  Vec2 localPlace() const { return local_.place; }
  float localAngle() const { return local_.angle; }
  Vec2 localScale() const { return local_.scale; }
  float localDepth() const { return depth_; }
  void local(const Pose&);
  void localPlace(Vec2 place) { local({place, local_.angle, local_.scale}); }
  void localAngle(float angle) { local({local_.place, angle, local_.scale}); }
  void localScale(Vec2 scale) { local({local_.place, local_.angle, scale}); }
  void localScale(float scale) { localScale(Vec2{scale, scale}); }
  void localDepth(float depth) { depth_ = depth; }

  // Where to draw it: between its last two poses in slow motion, otherwise its pose.
  Pose drawnPose() const;

  const std::vector<Component*>& components() const { return components_; }
  Component* find(const Type&) const;
  Component& add(const Type&);

  template <class T>
  T* find() const {
    return static_cast<T*>(find(typeOf<T>()));
  }
  template <class T>
  T& get() const {  // a component that must be there
    if (T* found = find<T>()) return *found;
    readNone(typeid(T));
  }
  template <class T>
  T* findAbove() const {  // on itself or the nearest parent
    T* found = find<T>();
    return found || !parent_ ? found : parent_->findAbove<T>();
  }
  template <class T>
  T* findBelow() const {  // on itself or the first descendant, active or not
    T* found = find<T>();
    for (std::size_t i = 0; !found && i < children_.size(); ++i) found = children_[i]->findBelow<T>();
    return found;
  }
  template <class T, class Call>
  void eachBelow(Call&& call) const {  // every such component on itself and its descendants, active or not
    for (std::size_t i = 0; i < components_.size(); ++i)
      if (typeOf<T>().includes(*components_[i])) call(static_cast<T&>(*components_[i]));
    for (std::size_t i = 0; i < children_.size(); ++i) children_[i]->eachBelow<T>(call);
  }
  template <class T>
  T& add() {
    return static_cast<T&>(add(detail::creatable<T>()));
  }

 private:
  friend class Component;
  friend class Physics;
  friend class World;
  Object() = default;
  ~Object() override;
  void derivePose();  // the world pose from the local one, down the tree
  void attach(Component&, const Type&);

  Pose local_, world_;
  float depth_ = 0;
  int layer_ = 0;
  Object* parent_ = nullptr;
  bool active_ = true, live_ = false, inWorld_ = false, removing_ = false;
  unsigned hears_ = 0;               // the callbacks that its components override
  int firstProxy_ = -1;              // of its running colliders
  std::uint64_t lastPhase_ = ~0ull;  // the last one that still reaches it
  std::vector<Object*> children_;
  std::vector<Component*> components_;
  std::string tag_ = "Untagged";
  std::uint64_t order_ = 0;
  double removeAt_ = -1;  // game time; negative while nobody wants it gone
  Vec2 stepWay_;          // how the last step moved it; kept in slow motion only
  float stepTurn_ = 0;
  std::uint64_t stepNumber_ = 0;
};

}  // namespace engine
