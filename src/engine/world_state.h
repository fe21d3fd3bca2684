#pragma once
// The engine's own side of the world. Nothing outside src/engine includes it.
#include <optional>
#include <span>
#include <stdexcept>
#include <unordered_map>

#include "engine/world.h"

namespace engine {

// A callback used something that is not there.
struct NoneError : std::logic_error {
  using logic_error::logic_error;
};

const Node* templateFile(std::string_view path);
std::string readableName(const char* mangled);
void reportSlip(const Component*, const std::exception&);

// Runs a callback; a slip in it ends that callback only.
template <class Call>
bool guarded(const Component* culprit, Call&& call) {
  try {
    call();
    return true;
  } catch (const std::logic_error& error) {
    reportSlip(culprit, error);
  } catch (const std::bad_optional_access& error) {
    reportSlip(culprit, error);
  }
  return false;
}

// Lets a map with texts for keys be asked with a view.
struct TextHash : std::hash<std::string_view> {
  using is_transparent = void;
};
template <class T>
using TextMap = std::unordered_map<std::string, T, TextHash, std::equal_to<>>;

class World {
 public:
  static World& get() {
    static World& world = *new World;
    return world;
  }

  // Making.
  Object& create(std::string_view name, Object* parent);
  Object& instantiate(const Object& source, Object* parent, const Pose* inWorld);
  Object& ownTemplate(const Object& source, const Component& owner);
  static void buildTemplate(const Node& file, const std::string& name, Object*& result);
  void discardTemplate(Object& made, const Node& file);

  // Switching.
  void wake(Object&);
  void sleep(Object&);
  void wakeOrSleep(Object&);  // as its own flag and its parent say
  void switchOn(Component&);
  void switchOff(Component&);
  void indexTag(Object&, bool in);
  std::vector<Object*>& tagged(std::string_view tag);

  // A frame, phase by phase.
  void beginFrame(float realSeconds);
  void runSteps();
  void runFrame() { run(frames_, &Component::frame); }
  void runLateFrame() { run(lateFrames_, &Component::lateFrame); }
  void beginPhase();
  void press(Vec2 place);
  bool reaches(const Object& object) const { return object.lastPhase_ >= phase_; }

  // Removing.
  void destroy(Object&, float after);
  void destroy(Component& component) { leavingComponents_.push_back(component); }
  void closeArea(Object&);
  void inheritDoom(Object&);
  void removals();
  void closeScene();

  std::vector<Object*> roots;
  bool closing = false, inStep = false;
  bool inRealTime = false;  // false in tests and scripts, where nothing may depend on the machine's speed
  float frameTime = 0, realFrameTime = 0, timeScale = 1, framesPerSecond = 60;
  double time = 0, realTime = 0, unspent = 0;
  std::uint64_t frameCount = 0, stepCount = 0;
  std::string scene;
  std::optional<std::string> nextScene;

 private:
  class Loader;
  struct Lent {
    Ref<Component> owner;
    Object* copy;
    double until = -1;
  };

  Object& enter(Object&, Object* parent);
  Object* copyTree(const Object&, bool inWorld);
  static void copyFields(const Object&, Fields&);
  static void clearTwins(const Object&);
  static void collectTree(Object&, std::vector<Object*>&);
  void markLive(Object&);
  template <class Call>
  void eachChild(Object&, Call);
  void run(std::vector<Component*>&, void (Component::*)());
  void stepMeasured();
  void step();
  void condemn(Object&, std::uint64_t lastPhase);
  void takeDue();
  void removeComponents();
  void remove(std::span<Object* const> tops);
  void tellDestroyed(Object&);
  void bury(Object& top);
  void sweep();

  std::uint64_t phase_ = 1, order_ = 0;
  std::vector<Component*> steps_, frames_, lateFrames_;
  std::vector<Ref<Component>> waiting_, leavingComponents_;
  std::vector<Ref<Object>> leaving_, closingAreas_;
  std::vector<Object*> dead_;
  std::vector<Component*> deadComponents_;
  // Working lists, kept for their memory. The first two are stacks: callbacks wake and put to sleep in their turn.
  std::vector<Component*> waking_;
  std::vector<Object*> visiting_, tops_;
  std::vector<Ref<Object>> due_;
  std::vector<Lent> lent_;
  TextMap<std::vector<Object*>> tags_;
};

}  // namespace engine
