/*
 * Keeps input in two snapshots: the feed functions write what the window reports into `next`,
 * feed::beginFrame copies that to `now`, and the queries read `now`, so reports that arrive during
 * a frame do not change its answers. A key is an index into one fixed list of names, which serves
 * both snapshots and the lookups by name and by SDL scancode. The typing flag stands outside the
 * snapshots: it takes effect at once and hides the keys that write characters.
 */
#include "engine/input.h"

#include <SDL.h>

#include <algorithm>
#include <array>
#include <utility>
#include <vector>

#include "engine/draw/screen.h"
#include "engine/texts.h"
#include "engine/window.h"

namespace engine {
namespace {

struct KeyName {
  std::string name;
  int scancode = SDL_SCANCODE_UNKNOWN;
  bool writes = false;  // a character, while somebody types
};

// A key's code is its position here, so "None" must stay first: code 0 means no key everywhere
// else.
std::vector<KeyName> listKeys() {
  std::vector<KeyName> keys{{"None"}};
  for (int i = 0; i < 26; ++i) keys.push_back({join(char('A' + i)), SDL_SCANCODE_A + i, true});
  // SDL orders the digits 1 to 9, then 0: i = 0 gives offset 9, the 0 key, and i = 1 gives offset
  // 0, the 1 key. The keypad has the same order.
  for (int i = 0; i < 10; ++i) keys.push_back({join("Alpha", i), SDL_SCANCODE_1 + (i + 9) % 10, true});
  for (int i = 0; i < 10; ++i) keys.push_back({join("Keypad", i), SDL_SCANCODE_KP_1 + (i + 9) % 10, true});
  for (int i = 0; i < 12; ++i) keys.push_back({join("F", i + 1), SDL_SCANCODE_F1 + i});
  // clang-format off
  keys.insert(keys.end(), {
      {"Numlock", SDL_SCANCODE_NUMLOCKCLEAR},             {"KeypadEnter", SDL_SCANCODE_KP_ENTER},
      {"KeypadPeriod", SDL_SCANCODE_KP_PERIOD, true},     {"KeypadDivide", SDL_SCANCODE_KP_DIVIDE, true},
      {"KeypadMultiply", SDL_SCANCODE_KP_MULTIPLY, true}, {"KeypadMinus", SDL_SCANCODE_KP_MINUS, true},
      {"KeypadPlus", SDL_SCANCODE_KP_PLUS, true},         {"KeypadEquals", SDL_SCANCODE_KP_EQUALS, true},
      {"Tab", SDL_SCANCODE_TAB},                          {"Space", SDL_SCANCODE_SPACE, true},
      {"Return", SDL_SCANCODE_RETURN},                    {"Escape", SDL_SCANCODE_ESCAPE},
      {"PageUp", SDL_SCANCODE_PAGEUP},                    {"PageDown", SDL_SCANCODE_PAGEDOWN},
      {"Home", SDL_SCANCODE_HOME},                        {"End", SDL_SCANCODE_END},
      {"CapsLock", SDL_SCANCODE_CAPSLOCK},                {"Backspace", SDL_SCANCODE_BACKSPACE},
      {"Backslash", SDL_SCANCODE_BACKSLASH, true},        {"Delete", SDL_SCANCODE_DELETE},
      {"Clear", SDL_SCANCODE_CLEAR},                      {"Insert", SDL_SCANCODE_INSERT},
      {"ScrollLock", SDL_SCANCODE_SCROLLLOCK},            {"DoubleQuote", SDL_SCANCODE_APOSTROPHE, true},
      {"Plus", SDL_SCANCODE_EQUALS, true},                {"Comma", SDL_SCANCODE_COMMA, true},
      {"Minus", SDL_SCANCODE_MINUS, true},                {"Period", SDL_SCANCODE_PERIOD, true},
      {"Slash", SDL_SCANCODE_SLASH, true},                {"Semicolon", SDL_SCANCODE_SEMICOLON, true},
      {"LeftShift", SDL_SCANCODE_LSHIFT},                 {"RightShift", SDL_SCANCODE_RSHIFT},
      {"LeftControl", SDL_SCANCODE_LCTRL},                {"RightControl", SDL_SCANCODE_RCTRL},
      {"LeftAlt", SDL_SCANCODE_LALT},                     {"RightAlt", SDL_SCANCODE_RALT},
      {"UpArrow", SDL_SCANCODE_UP},                       {"DownArrow", SDL_SCANCODE_DOWN},
      {"LeftArrow", SDL_SCANCODE_LEFT},                   {"RightArrow", SDL_SCANCODE_RIGHT}});
  // clang-format on
  for (int i = 0; i < 20; ++i) keys.push_back({join("JoystickButton", i)});
  // Pad and mouse buttons keep SDL_SCANCODE_UNKNOWN; a search for that value stops at "None"
  // before it gets to them.
  for (int i = 0; i < 3; ++i) keys.push_back({join("Mouse", i)});
  return keys;
}

const std::vector<KeyName>& keyNames() {
  static const std::vector<KeyName> names = listKeys();
  return names;
}

// A failed search and "None" share code 0, so an unknown name or scancode gives a key that tests
// false, not an error.
template <class Test>
int codeWhere(Test&& test) {
  const auto found = std::ranges::find_if(keyNames(), test);
  return found == keyNames().end() ? 0 : int(found - keyNames().begin());
}

struct State {
  struct Button {
    bool down = false, wentDown = false, wentUp = false;
  };
  // Indexed by key code. The list has 122 entries; this array must grow before the list passes
  // 128.
  std::array<Button, 128> keys;
  std::array<input::Pointer, 5> pointers{{{.place = {640, 360}}}};  // a mouse that never moved pushes at no edge
  float wheel = 0;
  Vec2 stick;
  std::string typed, composing;
};

State now, next;
bool typing = false;

// Serves keys and pointers alike. A report that repeats the present state sets no flag, so a held
// key that repeats is one press. A press and release between two frames set both flags.
void change(auto& button, bool down) {
  if (down != button.down) (down ? button.wentDown : button.wentUp) = true;
  button.down = down;
}

bool counts(Key key) { return key && !(typing && keyNames()[key.code()].writes); }

}  // namespace

Key::Key(std::string_view name) : code_(codeWhere([&](const KeyName& key) { return key.name == name; })) {}
const std::string& Key::name() const { return keyNames()[code_].name; }

Key keyOfScancode(int scancode) {
  return Key(keyNames()[codeWhere([&](const KeyName& key) { return key.scancode == scancode; })].name);
}

namespace input {

// A tap that ended before the frame began has `down` false already; `wentDown` makes it count as
// held for that one frame.
bool isDown(Key key) { return counts(key) && (now.keys[key.code()].down || now.keys[key.code()].wentDown); }
bool wentDown(Key key) { return counts(key) && now.keys[key.code()].wentDown; }
bool wentUp(Key key) { return counts(key) && now.keys[key.code()].wentUp; }
bool take(Key key) { return counts(key) && std::exchange(now.keys[key.code()].wentDown, false); }

Key anyWentDown() {
  // The lowest code wins when several went down, and the press is not used up.
  for (std::size_t code = 1; code < keyNames().size(); ++code)
    if (now.keys[code].wentDown)
      if (const Key key(keyNames()[code].name); counts(key)) return key;
  return {};
}

// Reads the letter's press directly, because `counts` would reject V while typing. The control
// keys write nothing, so isDown still works for them.
bool takePaste() {
  static const Key left("LeftControl"), right("RightControl"), letter("V");
  return (isDown(left) || isDown(right)) && std::exchange(now.keys[letter.code()].wentDown, false);
}

std::span<Pointer> pointers() { return now.pointers; }
Pointer& pointer() { return now.pointers[0]; }
float wheel() { return now.wheel; }
Vec2 stick() { return now.stick; }

// May be called repeatedly while the field moves. Without SDL video only the flag changes.
void startTyping(Rect field) {
  const bool isNew = !std::exchange(typing, true);
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
  const Vec2 origin = screen::toLogical({0, 0});
  // The logical width of one window pixel; it serves for y too. With origin.x = -10 and pixel =
  // 0.5, a field at x = 100 lies at window x = 220.
  const float pixel = screen::toLogical({1, 0}).x - origin.x;
  const SDL_Rect inWindow{toInt((field.x - origin.x) / pixel), toInt((field.y - origin.y) / pixel),
                          toInt(field.width / pixel), toInt(field.height / pixel)};
  static SDL_Rect known;
  // An unmoved field needs no call to SDL, but a fresh start must go on even when the rectangle is
  // the old one.
  if (!isNew && SDL_RectEquals(&inWindow, &known)) return;
  known = inWindow;
  SDL_SetTextInputRect(&inWindow);
  if (isNew) SDL_StartTextInput();
}

void stopTyping() {
  typing = false;
  // The current frame still shows the old composition; it is gone after the next beginFrame.
  next.composing.clear();
  if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_StopTextInput();
}

bool isTyping() { return typing; }
const std::string& typed() { return now.typed; }
const std::string& composing() { return now.composing; }

void feed::key(Key key, bool down) { change(next.keys[key.code()], down); }

// An index outside the array is ignored. Pointer 0 also works the "Mouse0" key, so both views of
// the first button agree.
void feed::pointer(int index, Vec2 place, bool down) {
  static const Key firstButton("Mouse0");
  if (index < 0 || index >= int(next.pointers.size())) return;
  next.pointers[index].place = place;
  change(next.pointers[index], down);
  if (index == 0) key(firstButton, down);
}

void feed::wheel(float notches) { next.wheel += notches; }
// Only tilts longer than 1 are shortened: (3, 4) becomes (0.6, 0.8), while (0.3, 0.4) stays.
void feed::stick(Vec2 tilt) { next.stick = squaredLength(tilt) > 1 ? normalized(tilt) : tilt; }

void feed::text(std::string_view text) {
  next.typed += text;
  next.composing.clear();
}

void feed::composition(std::string_view text) { next.composing = text; }

// Held keys get `wentUp`, but pointers only lose `down`, so a widget sees no release to click on.
void feed::letGo() {
  for (State::Button& key : next.keys) change(key, false);
  for (Pointer& pointer : next.pointers) pointer.down = false;
  next.stick = {};
}

void feed::beginFrame() {
  // Must run before `now` is overwritten, as widgets set `taken` there. It lasts through the frame
  // of the release, since the pointer was still down in the frame before, and a new press ends it.
  for (std::size_t i = 0; i < next.pointers.size(); ++i)
    next.pointers[i].taken = now.pointers[i].taken && now.pointers[i].down && !next.pointers[i].wentDown;
  now = next;
  // What happened once is cleared, while `down`, places, the stick and the composition carry over.
  for (auto& button : next.keys) button.wentDown = button.wentUp = false;
  for (Pointer& finger : next.pointers) finger.wentDown = finger.wentUp = false;
  next.wheel = 0;
  next.typed.clear();
}

}  // namespace input
}  // namespace engine
