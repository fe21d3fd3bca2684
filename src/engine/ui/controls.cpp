#include "engine/ui/controls.h"

#include <algorithm>

#include "engine/draw/font.h"
#include "engine/input.h"
#include "engine/platform.h"
#include "engine/texts.h"
#include "engine/ui/scene.h"
#include "engine/world.h"

namespace engine::ui {
namespace {

const ComponentName textInputName("textInput", detail::creatable<TextInput>());
const ComponentName joystickName("joystick", detail::creatable<Joystick>());

Ref<TextInput> focusedInput;

struct {
  Ref<Joystick> shown;
  Vec2 value;
  bool released = false;
} stick;

Vec2 atMostOne(Vec2 v) { return length(v) > 1 ? normalized(v) : v; }

}  // namespace

void TextInput::fields(Fields& f) {
  f("text", text);
  Widget::fields(f);
  f("placeholder", placeholder);
  f("limit", limit);
  f("font", font);
  f("art", art);
  f("autoFocus", autoFocus);
}

void TextInput::enabled() {
  if (autoFocus) focus();
}

void TextInput::focus() { focusedInput = this; }

void TextInput::blur() {
  if (focused() != this) return;
  focusedInput = nullptr;
  input::stopTyping();
}

TextInput* TextInput::focused() { return focusedInput.get(); }

void TextInput::takeTyping(const Placement& at) {
  input::startTyping(at.box);
  insert(input::typed());
  if (!input::composing().empty()) return;  // the keys belong to the input method

  if (input::takePaste()) insert(platform::clipboard());
  if (erasing() && !text.empty()) text = firstCharacters(text, characterCount(text) - 1);
  if (input::take(Key("Return")) || input::take(Key("KeypadEnter"))) {
    blur();
    if (onSubmit) post(*this, [this] { onSubmit(); });
  }
}

void TextInput::insert(const std::string& typed) {
  if (typed.empty()) return;
  const std::size_t mostBytes = 4 * std::size_t(limit);  // a clipboard can hold a library
  std::u32string characters = decodeUtf8(std::string_view(typed).substr(0, mostBytes));
  std::erase_if(characters, [](char32_t c) { return c < U' ' || c == 0x7F || !font::has(c); });
  text = firstCharacters(text + encodeUtf8(characters), std::size_t(limit));
}

bool TextInput::erasing() {
  constexpr float kFirstRepeat = 0.4f, kRepeat = 0.05f;
  const Key backspace("Backspace");
  if (input::take(backspace)) {
    eraseIn_ = kFirstRepeat;
    return true;
  }
  if (!input::isDown(backspace) || (eraseIn_ -= realFrameTime()) > 0) return false;
  eraseIn_ = kRepeat;
  return true;
}

void TextInput::draw(const Placement& at) {
  drawPicture(art, at.box, 10, at.faded(colour));
  const bool typing = focused() == this;
  const std::string shown = typing ? text + input::composing() : text;
  TextStyle style{.size = font * at.scale, .colour = at.faded(kTextColour), .wrap = false, .tags = false};

  // A long text slides to the left, so that its end stays in sight.
  const Rect field = at.part({}, {size.x - 28, size.y});
  const float width = text::measure(shown, style).x;
  const float end = field.x + std::min(width, field.width - 2);
  canvas::pushClip(field);
  if (shown.empty()) style.colour.a *= 0.35f;
  canvas::text(shown.empty() ? placeholder : shown, {end - width, field.y, field.width, field.height}, style);
  if (typing && std::fmod(realTime(), 1) < 0.6)
    canvas::rectangle({end, field.centre().y - style.size * 0.6f, 2, style.size * 1.2f}, at.faded(kTextColour));
  canvas::popClip();
}

void TextInput::listTexts(std::vector<std::string>& texts) const { texts.push_back(text.empty() ? placeholder : text); }

Vec2 Joystick::value() { return stick.value; }
bool Joystick::isMoving() { return stick.value != Vec2{}; }
bool Joystick::justReleased() { return stick.released; }

void Joystick::settle() {
  const bool wasMoving = isMoving();
  stick.value = {};
  if (stick.shown && !stick.shown->held_)
    stick.value = input::stick();
  else if (stick.shown && length(stick.shown->pushed_) * layout.zoneRadius > layout.deadZone)
    stick.value = atMostOne(stick.shown->pushed_);
  stick.released = wasMoving && !isMoving();
}

void Joystick::fields(Fields& f) {
  Widget::fields(f);
  f("art", art);
  f("knob", knob);
}

void Joystick::enabled() { stick.shown = this; }

void Joystick::disabled() { stick.shown = nullptr; }

Rect Joystick::bounds() const { return Rect::around(layout.offset, Vec2{2, 2} * layout.zoneRadius); }

void Joystick::draw(const Placement& at) {
  const Vec2 pushed = held_ ? atMostOne(pushed_) : stick.value;
  const Vec2 knobPlace = pushed * (layout.zoneRadius - layout.touchSize / 2);
  drawPicture(art, at.box, 0, at.faded(colour));
  drawPicture(knob, at.part(knobPlace, Vec2{2, 2} * layout.touchSize), 0, at.faded(colour));
}

void Joystick::pointerDown(const Placement& at, Vec2 point) {
  held_ = true;
  pointerHeld(at, point);
}

void Joystick::pointerHeld(const Placement& at, Vec2 point) {
  const Vec2 way = (point - at.box.centre()) / (at.box.width / 2);
  pushed_ = {way.x, -way.y};
  if (releaseOnExit && length(pushed_) > 1) held_ = false;
}

}  // namespace engine::ui
