#pragma once
// Keys, pointers, the pad's stick and typing, as they stand in this frame.
#include <span>
#include <string>
#include <string_view>

#include "engine/numbers.h"

namespace engine {

// A key or button by its name: "W", "Alpha1", "Space", "UpArrow", "Mouse0", "JoystickButton3".
class Key {
 public:
  Key() = default;                      // "None"
  explicit Key(std::string_view name);  // none when no key has that name
  explicit operator bool() const { return code_ != 0; }
  const std::string& name() const;
  int code() const { return code_; }
  friend bool operator==(Key, Key) = default;

 private:
  int code_ = 0;
};

namespace input {

bool isDown(Key);
bool wentDown(Key);  // in this frame, and nobody has used it up
bool wentUp(Key);
bool take(Key);  // as wentDown, and uses the press up
Key anyWentDown();
bool takePaste();  // Ctrl+V, while typing too

// The mouse, or a finger. Places are on the logical screen (screen::size), from the top left.
struct Pointer {
  Vec2 place;
  bool down = false, wentDown = false, wentUp = false;  // one that was let go never went up: it clicks nothing
  bool taken = false;                                   // a widget has it, until it is lifted: the world must not react
};
std::span<Pointer> pointers();  // each keeps its index while it is down
Pointer& pointer();             // the mouse, or the first finger
float wheel();                  // notches in this frame, positive away from the user

Vec2 stick();  // the pad's left stick: y up, at most 1 long

// While typing is on, the input method is open and keys that write letters do not count as keys.
void startTyping(Rect field);  // again when the field has moved
void stopTyping();
bool isTyping();
const std::string& typed();      // finished in this frame
const std::string& composing();  // still in the input method

// What the window, or a play script, reports; it shows from the next frame on.
namespace feed {
void key(Key, bool down);
void pointer(int index, Vec2 place, bool down);
void wheel(float notches);
void stick(Vec2);
void text(std::string_view);
void composition(std::string_view);
void letGo();  // of all that is held: its release will not be heard
void beginFrame();
}  // namespace feed

}  // namespace input
}  // namespace engine
