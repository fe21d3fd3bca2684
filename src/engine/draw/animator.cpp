/*
 * Plays named states that move, scale, fade, show and redraw an object and its parts. Enabled
 * animators stand in one shared list, which `advanceAll` goes through. Starting a state only sets
 * its name and progress; the next `advance` gives back the parts of the former state, takes those
 * of the new one and poses them. What is taken points into the states, so it must be given back
 * before the states are replaced. Events are told last, when the pose is complete.
 */
#include "engine/draw/animator.h"

#include <algorithm>

#include "engine/data.h"
#include "engine/draw/art.h"
#include "engine/draw/sprite.h"
#include "engine/texts.h"

namespace engine {
namespace {

const ComponentName name("animator", detail::creatable<Animator>());

// Never destroyed: components may outlive the statics.
std::vector<Animator*>& animators = *new std::vector<Animator*>;

// The values are spread evenly over the phase, which must lie within 0 to 1: for 0, 10 and 20 a
// phase of 0.75 is place 1.5 and gives 15. At phase 1 the last value is its own neighbour.
float blended(const std::vector<float>& values, float phase, float otherwise) {
  if (values.empty()) return otherwise;
  const float place = phase * float(values.size() - 1);
  const std::size_t before = std::size_t(place);
  return mix(values[before], values[std::min(before + 1, values.size() - 1)], place - float(before));
}

// Each value holds for an equal part of the phase: of four, 0.5 picks the third. Phase 1 would
// point behind the end and is held at the last. The list must not be empty.
template <class T>
const T& switched(const std::vector<T>& values, float phase) {
  return values[std::min(std::size_t(phase * float(values.size())), values.size() - 1)];
}

bool scales(const Motion& motion) { return !motion.scale.empty() || !motion.scaleX.empty() || !motion.scaleY.empty(); }

// How often a state that has come so far has passed this moment.
float passes(const AnimationEvent& event, float progress, bool loops) {
  // No progress counts as not yet passed, so an event at 0 is still told in the first step.
  // Looping, an event at 0.25 has been passed three times at progress 2.5.
  if (progress <= 0 || progress < event.at) return 0;
  return loops ? std::floor(progress - event.at) + 1 : 1;
}

Object* partOf(Object& owner, const std::string& path) { return path == "." ? &owner : owner.child(path); }

}  // namespace

void Motion::fields(Fields& f) {
  f("x", x);
  f("y", y);
  f("angle", angle);
  f("scale", scale);
  f("scaleX", scaleX);
  f("scaleY", scaleY);
  f("alpha", alpha);
  f("shown", shown);
  f("frames", frames);
}

void AnimationEvent::fields(Fields& f) {
  f.required("name", name);
  f("at", at);
}

void AnimationState::fields(Fields& f) {
  f("seconds", seconds);
  f("loop", loop);
  f("then", then);
  f("first", first);
  f("frames", frames);
  f("parts", parts);
  f("events", events);
}

Animator::~Animator() { withdraw(); }

void Animator::fields(Fields& f) {
  f("states", states);
  f("speed", speed);
}

void Animator::validate(Problems& problems) {
  for (const auto& [name, state] : states) {
    const std::string subject = "the state \"" + name + "\"";
    problems.require(state.then.empty() || has(state.then), subject + " is followed by one that does not exist");
    for (const std::string& art : state.frames) Art::require(problems, art);
    for (const AnimationEvent& event : state.events)
      problems.require(event.at >= 0 && event.at <= 1, subject + " has an event outside 0 to 1");
    for (const auto& [path, motion] : state.parts) {
      problems.require(partOf(object(), path), subject + " moves \"" + path + "\", which does not exist");
      for (const std::string& art : motion.frames) Art::require(problems, art);
    }
  }
}

std::string Animator::firstState() const {
  // A state marked as first goes before "Wait", and that before the only one there is. Otherwise
  // the name is empty and nothing plays.
  for (const auto& [name, state] : states)
    if (state.first) return name;
  return has("Wait") ? "Wait" : states.size() == 1 ? states.begin()->first : "";
}

void Animator::enabled() {
  slot_ = int(animators.size());
  animators.push_back(this);
  if (state_.empty()) restart(firstState());
}

void Animator::disabled() {
  withdraw();
  // When the object itself went off, the state is forgotten and `enabled` begins with the first
  // one again.
  if (!isEnabled()) return;  // only the animator is off: it goes on where it was
  state_.clear();
  taken_ = false;
}

void Animator::withdraw() {
  if (slot_ < 0) return;
  // The last animator fills the gap, so the order of the list is not kept. The own slot is cleared
  // at the end because this may be the last one itself, and a second call then does nothing.
  animators[slot_] = animators.back();
  animators.back()->slot_ = slot_;
  animators.pop_back();
  slot_ = -1;
}

void Animator::play(const std::string& name) {
  if (name != state_) restart(name);
}

void Animator::restart(const std::string& name) {
  if (!has(name)) return;
  // Beginning the same state again keeps its parts taken; only a change makes the next step give
  // them back.
  taken_ = taken_ && name == state_;
  state_ = name;
  progress_ = 0;
}

void Animator::takeStatesOf(const Animator& other) {
  // The taken parts point to motions inside `states`, so they are given back before the assignment
  // replaces these.
  release();
  taken_ = false;
  states = other.states;
  restart(has(state_) ? state_ : firstState());
}

void Animator::advanceAll(float seconds) {
  // A state may show and hide objects that have animators of their own.
  static std::vector<Ref<Animator>> due;
  // A copy of weak references, because the list may change while it is walked. Animators withdrawn
  // meanwhile are skipped, and new ones wait for the next call.
  due.assign(animators.begin(), animators.end());
  for (const Ref<Animator>& animator : due)
    if (animator && animator->slot_ >= 0) animator->advance(seconds);
}

void Animator::advance(float seconds) {
  auto running = states.find(state_);
  // The following state starts in the step after this one was completed, so its end is seen first.
  // Time beyond the end is not carried over.
  if (running != states.end() && progress_ >= 1 && has(running->second.then)) {
    restart(running->second.then);
    running = states.find(state_);
  }
  // Stands before the return so that parts are given back even when no state runs.
  if (!taken_) release();
  if (running == states.end()) return;

  const AnimationState& state = running->second;
  if (!taken_) {
    // The state's own frames are treated as a motion of the object itself.
    ownFrames_.frames = state.frames;
    if (!state.frames.empty()) take(&object(), ownFrames_);
    for (const auto& [path, motion] : state.parts) take(partOf(object(), path), motion);
    taken_ = true;
  }
  // The picture is that of the frame's beginning, so the first one of a state is always seen.
  const bool loops = state.loop && state.then.empty();
  const float before = progress_;
  // Progress counts runs of the state: a step of 0.1 in a state of 0.5 seconds adds 0.2. The lower
  // limit keeps a state without length from dividing by zero.
  progress_ += seconds * speed / std::max(state.seconds, 0.001f);
  // A loop at 2.3 shows phase 0.3, while any other state stays at its end.
  const float phase = clamp(loops ? before - std::floor(before) : before, 0, 1);
  // A phase that is not a number must not become an index in `blended`.
  for (Moved& moved : moved_) pose(moved, std::isfinite(phase) ? phase : 0);
  if (listener) raise(state.events, before, loops);
}

// Chosen first and told then: the listener may play another state.
void Animator::raise(const std::vector<AnimationEvent>& events, float since, bool loops) {
  // The names are copied, as a listener may replace the states that hold the events.
  std::vector<std::string> due;
  // A step that passes an event several times still tells it once.
  for (const AnimationEvent& event : events)
    if (passes(event, progress_, loops) > passes(event, since, loops)) due.push_back(event.name);
  for (const std::string& event : due) listener(event);
}

void Animator::take(Object* part, const Motion& motion) {
  if (!part) return;
  const Sprite* sprite = motion.frames.empty() ? nullptr : part->find<Sprite>();
  // Remembers what `release` puts back: scale, visibility and, if the motion has frames, the
  // picture.
  moved_.push_back({part,
                    &motion,
                    {},
                    part->localScale(),
                    part->localScale(),
                    0,
                    part->ownActive(),
                    sprite ? sprite->art : std::string()});
}

// Only differences are written, so that code may move the same object meanwhile.
void Animator::pose(Moved& moved, float phase) {
  Object* part = moved.object.get();
  if (!part) return;
  const Motion& motion = *moved.motion;
  const Vec2 shift{blended(motion.x, phase, 0), blended(motion.y, phase, 0)};
  const float turn = blended(motion.angle, phase, 0);
  Pose pose = part->local();
  if (scales(motion)) {
    // A scale that differs from the one last written was set by other code and becomes the new
    // base. With a factor of 2, a base of 1 is written as 2; if code then sets 3, the next pose
    // writes 6.
    if (pose.scale != moved.scaleWritten) moved.scale = pose.scale;
    const Vec2 factor{blended(motion.scaleX, phase, 1), blended(motion.scaleY, phase, 1)};
    pose.scale = moved.scaleWritten = scaled(moved.scale, factor) * blended(motion.scale, phase, 1);
  }
  // Going from a shift of 2 to one of 5 adds 3 to wherever the part now stands.
  if (shift != moved.shift || turn != moved.turn || pose.scale != part->localScale())
    part->local({pose.place + (shift - moved.shift), pose.angle + (turn - moved.turn), pose.scale});
  moved.shift = shift;
  moved.turn = turn;

  if (Sprite* sprite = motion.alpha.empty() && motion.frames.empty() ? nullptr : part->find<Sprite>()) {
    if (!motion.alpha.empty()) sprite->fade = blended(motion.alpha, phase, 1);
    if (!motion.frames.empty()) sprite->art = switched(motion.frames, phase);
  }
  if (!motion.shown.empty()) part->activate(switched(motion.shown, phase) != 0);
}

void Animator::release() {
  for (const Moved& moved : moved_) {
    Object* part = moved.object.get();
    if (!part) continue;
    const Motion& motion = *moved.motion;
    const Pose pose = part->local();
    // The old scale returns only if nobody has changed it since the last pose.
    const Vec2 scale = scales(motion) && pose.scale == moved.scaleWritten ? moved.scale : pose.scale;
    if (moved.shift != Vec2{} || moved.turn != 0 || scale != pose.scale)
      part->local({pose.place - moved.shift, pose.angle - moved.turn, scale});
    if (Sprite* sprite = part->find<Sprite>()) {
      // The fade returns to 1, not to an earlier value.
      if (!motion.alpha.empty()) sprite->fade = 1;
      if (!motion.frames.empty()) sprite->art = moved.art;
    }
    if (!motion.shown.empty()) part->activate(moved.active);
  }
  moved_.clear();
}

void requireStates(Problems& problems, const char* field, const Ref<Animator>& animator,
                   std::initializer_list<const char*> states) {
  // An animator that is not set lacks every state.
  for (const char* state : states)
    problems.require(animator && animator->has(state), join(field, " lacks the state ", state));
}

}  // namespace engine
