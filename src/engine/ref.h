#pragma once
// References that read as none from the moment their object or component is removed.
#include <cstddef>
#include <cstdint>
#include <type_traits>
#include <typeinfo>

namespace engine {

class Thing;

namespace detail {
struct Slot {
  Thing* thing = nullptr;
  std::uint32_t generation = 0;
};
// Slot 0 is none; it exists before any static is initialised. The table grows, so it is indexed, never kept.
inline constinit Slot noSlot;
inline constinit Slot* slots = &noSlot;
}  // namespace detail

// Whatever a Ref can name: objects and components.
class Thing {
 public:
  Thing(const Thing&) = delete;
  Thing& operator=(const Thing&) = delete;
  virtual ~Thing();

 protected:
  Thing();

 private:
  friend class AnyRef;
  friend class Fields;
  friend class World;
  void forget();  // from now on every reference reads as none
  std::uint32_t slot_ = 0, generation_ = 0;
  mutable Thing* twin_ = nullptr;  // while its tree is being copied: the copy
};

// Ends the callback that used something that is not there, and reports it as a fault.
[[noreturn]] void readNone(const std::type_info& wanted);

class AnyRef {
 public:
  AnyRef() = default;
  explicit AnyRef(const Thing* thing) {
    if (thing) slot_ = thing->slot_, generation_ = thing->generation_;
  }
  Thing* thing() const {
    const detail::Slot& slot = detail::slots[slot_];
    return slot.generation == generation_ ? slot.thing : nullptr;
  }
  explicit operator bool() const { return thing() != nullptr; }
  // Identity, for map keys: does not change when the thing goes.
  std::uint64_t key() const { return std::uint64_t(generation_) << 32 | slot_; }

 private:
  std::uint32_t slot_ = 0, generation_ = 0;
};

template <class T>
class Ref : public AnyRef {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(const T* thing) : AnyRef(thing) {}
  Ref(const T& thing) : AnyRef(&thing) {}
  template <class U>
  requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other) : AnyRef(other) {}

  T* get() const { return static_cast<T*>(thing()); }
  T& operator*() const {
    if (T* found = get()) return *found;
    readNone(typeid(T));
  }
  T* operator->() const { return &**this; }

  // Equal when they read the same: two removed things are both none.
  friend bool operator==(const Ref& a, const Ref& b) { return a.thing() == b.thing(); }
  friend bool operator<(const Ref& a, const Ref& b) { return a.key() < b.key(); }
};

}  // namespace engine
