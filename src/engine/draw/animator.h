#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/object.h"

namespace engine {

// What a state does to one object. Each list is spread evenly over the state's length;
// numbers are blended, `frames` and `shown` switch.
struct Motion {
  std::vector<float> x, y, angle;            // added to the object's own local pose
  std::vector<float> scale, scaleX, scaleY;  // factors on its own scale
  std::vector<float> alpha;                  // factor on its sprite's alpha
  std::vector<int> shown;                    // 0 hides the object, 1 shows it
  std::vector<std::string> frames;           // pictures of its sprite
  void fields(Fields& f);
};

// A moment of a state that the game is told of, in every pass.
struct AnimationEvent {
  std::string name;
  float at = 0;  // 0 is the state's beginning, 1 its end
  void fields(Fields& f);
};

struct AnimationState {
  float seconds = 0.5f;
  bool loop = true;                     // false: the last picture is held
  std::string then;                     // played once, then this state follows
  bool first = false;                   // the state to begin in; without one, "Wait" or the only state
  std::vector<std::string> frames;      // pictures of the animator's own sprite
  std::map<std::string, Motion> parts;  // by path below the animator's object; "." is that object
  std::vector<AnimationEvent> events;
  void fields(Fields& f);
};

// Plays named states. Whatever a state changed is put back when the next one begins.
class Animator : public Component {
 public:
  std::map<std::string, AnimationState> states;
  float speed = 1;
  std::function<void(const std::string& event)> listener;

  Animator() = default;
  Animator(const Animator&) = delete;
  ~Animator() override;
  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void enabled() override;
  void disabled() override;

  // Safe to call every frame: the running state goes on, an unknown name is ignored.
  void play(const std::string& name);
  void restart(const std::string& name);
  // Takes another's states in place of its own. It stays in the running state if that has a namesake among them.
  void takeStatesOf(const Animator& other);
  bool has(const std::string& name) const { return states.count(name) > 0; }
  const std::string& state() const { return state_; }
  float progress() const { return progress_; }  // 1 after one pass, and counts on

  static void advanceAll(float seconds);

 private:
  // An object in the hands of the running state, and how it was before.
  struct Moved {
    Ref<Object> object;
    const Motion* motion = nullptr;
    Vec2 shift, scale, scaleWritten;
    float turn = 0;
    bool active = true;
    std::string art;
  };
  void withdraw();
  void advance(float seconds);
  void raise(const std::vector<AnimationEvent>& events, float since, bool loops);
  void take(Object* part, const Motion& motion);
  void release();
  void pose(Moved& moved, float phase);
  std::string firstState() const;

  std::string state_;
  std::vector<Moved> moved_;
  Motion ownFrames_;
  float progress_ = 0;
  bool taken_ = false;  // `moved_` belongs to `state_`
  int slot_ = -1;
};

// For a `validate`: the animator in this field must be there and have all these states.
void requireStates(Problems&, const char* field, const Ref<Animator>&, std::initializer_list<const char*> states);

}  // namespace engine
