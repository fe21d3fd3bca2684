/*
 * Turns presses of the pointer into clicks and draws the button to match. pointerDown() starts a
 * hold, pointerHeld() counts its frames and pointerUp() ends it; the clicks and press notices that
 * arise on the way are posted instead of called on the spot. The same held and hovered flags
 * choose the picture in picture().
 */
#include "engine/ui/button.h"

#include <algorithm>
#include <utility>

#include "engine/sound.h"
#include "engine/ui/scene.h"

namespace engine::ui {
namespace {

const ComponentName buttonName("button", detail::creatable<Button>());

constexpr int kFramesBeforeRepeat = 10;
constexpr float kPadding = 12;  // between the rim and the icon or caption
constexpr Color kGreyed{0.5f, 0.5f, 0.5f, 0.8f};

float indentOf(const Button& button) { return button.icon.empty() ? 0 : button.iconSize + 6; }
float captionWidth(const Button& button) { return button.size.x - 2 * kPadding - indentOf(button); }

// A caption in the middle takes its icon along.
Rect iconBox(const Button& button, const Placement& at) {
  float x = button.text.empty() ? 0 : kPadding + (button.iconSize - button.size.x) / 2;
  // Adds half the room the caption leaves. On a button 200 wide with an icon of 36 and a caption
  // of 60, x goes from -70 to -33: the icon spans -51 to -15 and the caption -9 to 51, centred
  // together.
  if (button.align == Align::Centre && !button.text.empty() && !button.icon.empty())
    x += std::max(captionWidth(button) - text::measure(button.text, {.size = button.font}).x, 0.f) / 2;
  return at.part({x, 0}, {button.iconSize, button.iconSize});
}

}  // namespace

void Button::Pictures::fields(Fields& f) {
  f("normal", normal);
  f("hover", hover);
  f("pressed", pressed);
  f("disabled", disabled);
}

void Button::fields(Fields& f) {
  f("text", text);
  Widget::fields(f);
  f("usable", usable);
  f("selected", selected);
  f("repeats", repeats);
  f("skin", skin);
  f("pictures", pictures);
  f("border", border);
  f("font", font);
  f("textColour", textColour);
  f("align", align, {"left", "centre", "right"});
  f("icon", icon);
  f("iconSize", iconSize);
  f("keyHint", keyHint);
  f("sound", sound);
}

void Button::validate(Problems& problems) {
  if (!skin.empty()) requireArt(problems, skin + "_normal");
  for (const std::string* art : {&pictures.normal, &pictures.hover, &pictures.pressed, &pictures.disabled, &icon})
    requireArt(problems, *art);
}

void Button::click() {
  if (!usable) return;
  // Repeats start at frame 11, and only that first one is heard. A plain click comes with the
  // count back at 0.
  if (!sound.empty() && heldFrames_ <= kFramesBeforeRepeat + 1) sound::play(sound, SoundGroup::Button);
  // A copy, since a handler may well give its button another.
  if (const auto handler = onClick) handler();
  // The size is read anew in each round, since a listener may add or remove components.
  for (std::size_t i = 0; i < object().components().size(); ++i)
    if (Component* listener = object().components()[i]; listener->isEnabled()) listener->pressed();
}

void Button::disabled() {
  hovered_ = false;
  heldFrames_ = 0;
  // A button switched off while held still reports its release, directly and not by post().
  // Clearing held_ first makes a later pointerUp() do nothing.
  if (std::exchange(held_, false) && onPress) onPress(false);
}

void Button::pointerDown(const Placement&, Vec2) {
  // held_ stays false, so the held frames and the release of this press are ignored too.
  if (!usable) return;
  held_ = true;
  heldFrames_ = 0;
  report(true);
}

void Button::pointerHeld(const Placement&, Vec2) {
  if (held_ && ++heldFrames_ > kFramesBeforeRepeat && repeats) post(*this, [this] { click(); });
}

void Button::pointerUp(bool inside) {
  if (!std::exchange(held_, false)) return;
  // Must be read before the count is reset. A button that has repeated does not click once more on
  // release.
  const bool repeated = repeats && heldFrames_ > kFramesBeforeRepeat;
  heldFrames_ = 0;
  report(false);
  if (inside && !repeated) post(*this, [this] { click(); });
}

void Button::report(bool down) {
  if (onPress) post(*this, [this, down] { onPress(down); });
}

// The state's own picture wins, then the skin's, then pictures.normal. With the skin "tab" and no
// hover picture, hovering shows "tab_hover".
std::string Button::picture() const {
  const auto choose = [&](const std::string& own, const char* state) {
    if (!own.empty()) return own;
    return skin.empty() ? pictures.normal : skin + state;
  };
  // Being selected goes before every other state, but only a skin has a picture for it.
  if (selected && !skin.empty()) return skin + "_selected";
  if (!usable) return choose(pictures.disabled, "_disabled");
  if (held_) return choose(pictures.pressed, "_pressed");
  return hovered_ ? choose(pictures.hover, "_hover") : choose(pictures.normal, "_normal");
}

void Button::draw(const Placement& at) {
  drawPicture(picture(), at.box, border, at.faded(colour));

  const Color state = usable || selected ? Color{} : kGreyed;
  Placement face = at;
  // Only the icon and caption shift while held; the picture behind them is already drawn.
  if (held_) face.box.y += 1;
  drawPicture(icon, iconBox(*this, face), 0, at.faded(state));

  // The icon takes its room from the left, so the caption's middle moves right by half of it.
  const Rect caption = face.part({indentOf(*this) / 2, 0}, {captionWidth(*this), size.y - kPadding});
  drawFitted(text, caption,
             {.size = font * at.scale,
              .colour = at.faded(textColour * state),
              .align = align,
              .leastLight = kLegibleOnTheSkin});
}

void Button::drawOverChildren(const Placement& at) {
  if (keyHint.empty()) return;
  const TextStyle style{.size = 13, .colour = at.faded(Color::rgb(0x2A2016)), .bold = true, .align = Align::Centre};
  // A single letter gets a square cap of 18; longer names widen it.
  const float width = std::max(18.f, text::measure(keyHint, style).x + 8);
  const Rect cap{at.box.x, at.box.y, width, 18};
  drawPicture("ui_key", cap, 7, at.faded({}));
  canvas::text(keyHint, {cap.x, cap.y - 1, cap.width, cap.height}, style);
}

void Button::listTexts(std::vector<std::string>& texts) const {
  if (!text.empty()) texts.push_back(text::withoutTags(text));
}

}  // namespace engine::ui
