#include "engine/window.h"

#include <SDL.h>

#include <algorithm>
#include <array>
#include <optional>

#include "engine/draw/screen.h"
#include "engine/texts.h"

namespace engine {
namespace {

namespace feed = input::feed;
constexpr float kStickDeadZone = 0.2f;

bool mouseDown = false;
std::array<std::optional<SDL_FingerID>, 5> fingers;
Vec2 tilt;

void onKey(const SDL_KeyboardEvent& event) {
  const bool down = event.state == SDL_PRESSED;
  if (event.keysym.scancode == SDL_SCANCODE_RETURN && event.keysym.mod & KMOD_ALT && down) {
    if (!event.repeat) screen::fullScreen(!screen::isFullScreen());
    return;
  }
  const Key key = keyOfScancode(event.keysym.scancode);
  if (event.repeat && input::isTyping()) feed::key(key, false);  // a held backspace goes on erasing
  feed::key(key, down);
}

// The mouse and the first finger are one pointer; whichever holds something keeps it.
void onMouse(int x, int y, bool down) {
  if (!fingers[0]) feed::pointer(0, screen::toLogical({float(x), float(y)}), mouseDown = down);
}

void onMouseButton(const SDL_MouseButtonEvent& event) {
  const bool down = event.state == SDL_PRESSED;
  if (event.button == SDL_BUTTON_LEFT) onMouse(event.x, event.y, down);
  if (event.button == SDL_BUTTON_RIGHT) feed::key(Key("Mouse1"), down);
  if (event.button == SDL_BUTTON_MIDDLE) feed::key(Key("Mouse2"), down);
}

void onFinger(const SDL_TouchFingerEvent& event) {
  auto slot = std::ranges::find(fingers, std::optional(event.fingerId));
  if (event.type == SDL_FINGERDOWN) slot = std::find(fingers.begin() + mouseDown, fingers.end(), std::nullopt);
  if (slot == fingers.end()) return;
  const bool down = event.type != SDL_FINGERUP;
  *slot = down ? std::optional(event.fingerId) : std::nullopt;
  feed::pointer(int(slot - fingers.begin()), scaled(screen::size(), {event.x, event.y}), down);
}

void onAxis(const SDL_ControllerAxisEvent& event) {
  if (event.axis == SDL_CONTROLLER_AXIS_LEFTX) tilt.x = event.value / 32767.f;
  if (event.axis == SDL_CONTROLLER_AXIS_LEFTY) tilt.y = -event.value / 32767.f;
  feed::stick(length(tilt) < kStickDeadZone ? Vec2{} : tilt);
}

// What is lifted over another window is reported to nobody.
void onFocusLost() {
  mouseDown = false;
  fingers = {};
  tilt = {};
  feed::letGo();
}

}  // namespace

bool readWindowEvents() {
  for (SDL_Event event; SDL_PollEvent(&event);) switch (event.type) {
      case SDL_QUIT: return false;
      case SDL_WINDOWEVENT:
        screen::followWindow();
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) onFocusLost();
        break;
      case SDL_KEYDOWN:
      case SDL_KEYUP: onKey(event.key); break;
      case SDL_TEXTINPUT: feed::text(event.text.text); break;
      case SDL_TEXTEDITING: feed::composition(event.edit.text); break;
      case SDL_MOUSEMOTION: onMouse(event.motion.x, event.motion.y, mouseDown); break;
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP:
        onMouseButton(event.button);
        return true;  // the rest waits: in a slow frame the pointer's later way would move the click
      case SDL_MOUSEWHEEL: feed::wheel(event.wheel.preciseY); break;
      case SDL_FINGERDOWN:
      case SDL_FINGERMOTION:
      case SDL_FINGERUP: onFinger(event.tfinger); break;
      case SDL_CONTROLLERDEVICEADDED: SDL_GameControllerOpen(event.cdevice.which); break;
      case SDL_CONTROLLERDEVICEREMOVED:
        SDL_GameControllerClose(SDL_GameControllerFromInstanceID(event.cdevice.which));
        feed::stick(tilt = {});
        break;
      case SDL_CONTROLLERAXISMOTION: onAxis(event.caxis); break;
      case SDL_CONTROLLERBUTTONDOWN:
      case SDL_CONTROLLERBUTTONUP:
        feed::key(Key(join("JoystickButton", event.cbutton.button)), event.cbutton.state == SDL_PRESSED);
        break;
    }
  return true;
}

}  // namespace engine
