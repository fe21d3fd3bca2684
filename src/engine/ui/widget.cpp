#include "engine/ui/widget.h"

#include <algorithm>

#include "engine/draw/art.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/ui/scene.h"
#include "engine/world.h"

namespace engine::ui {
namespace {

const ComponentName panelName("panel", detail::creatable<Panel>());
const ComponentName imageName("image", detail::creatable<Image>());
const ComponentName labelName("label", detail::creatable<Label>());
const ComponentName barName("bar", detail::creatable<Bar>());
const ComponentName cameraViewName("cameraView", detail::creatable<CameraView>());

std::vector<Ref<Panel>> runningPanels;

}  // namespace

void Widget::fields(Fields& f) {
  f("size", size);
  f("pivot", pivot);
  f("stretch", stretch);
  f("colour", colour);
  f("blocks", blocks);
}

Rect Widget::bounds() const {
  const Vec2 full = stretch == Vec2{} ? size : size + scaled(screen::margin() * 2, stretch);
  return {-full.x * pivot.x, -full.y * pivot.y, full.x, full.y};
}

int Panel::shownDepth() const {
  const Panel* outer = object().parent() ? object().parent()->findAbove<Panel>() : nullptr;
  return depth == 0 && outer ? outer->shownDepth() : depth;
}

void Panel::fields(Fields& f) {
  Widget::fields(f);
  f("depth", depth);
  f("alpha", alpha);
  f("shade", shade);
  f("clips", clips);
  f("covers", covers);
  f("hold", hold);
  f("fills", fills);
}

void Panel::enabled() { runningPanels.emplace_back(this); }

void Panel::disabled() { std::erase(runningPanels, Ref<Panel>(this)); }

void Panel::draw(const Placement& at) {
  if (shade > 0) canvas::rectangle(screen::whole(), at.faded({0.03f, 0.02f, 0.01f, shade}));
}

const std::vector<Ref<Panel>>& Panel::running() { return runningPanels; }

void Image::fields(Fields& f) {
  Widget::fields(f);
  f("art", art);
  f("border", border);
  f("amount", amount);
  f("late", late);
  f("fill", fill, {"fromLeft", "fromRight", "fromBottom", "fromTop", "clockwise", "counterClockwise"});
}

void Image::validate(Problems& problems) { requireArt(problems, art); }

void Image::draw(const Placement& at) {
  const Color tint = at.faded(colour);
  if (art.empty() || tint.a <= 0 || amount <= 0) return;
  std::optional<Art::Hurry> hurry;
  if (late) hurry.emplace();
  if (amount < 1)
    canvas::partial(art, at.box, canvas::Fill(fill), amount, tint);
  else if (art == "square" && at.angle == 0)
    canvas::rectangle(at.box, tint);
  else if (border > 0)
    drawPicture(art, at.box, border, tint);
  else
    canvas::picture(art, at.box, tint, at.angle);
}

Label::Label() {
  size = {300, 32};
  colour = kTextColour;
}

void Label::fields(Fields& f) {
  f("text", text);
  Widget::fields(f);
  f("font", font);
  f("align", align, {"left", "centre", "right"});
  f("anchor", anchor, {"top", "middle", "bottom"});
  f("bold", bold);
  f("outline", outline);
  f("lineHeight", lineHeight);
}

TextStyle Label::style() const {
  return {.size = font,
          .colour = colour,
          .outline = outline,
          .bold = bold,
          .align = align,
          .lineHeight = lineHeight,
          .leastLight = outline > 0 ? 0 : kLegibleOnTheSkin};
}

Rect Label::bounds() const {
  if (size.y > 0) return Widget::bounds();
  const float height = text::measure(text, style(), size.x).y;
  return {-size.x * pivot.x, -height, size.x, height};
}

void Label::draw(const Placement& at) {
  TextStyle shown = style();
  shown.size *= at.scale;
  shown.colour = at.faded(colour);
  drawFitted(text, at.box, shown, canvas::Anchor(anchor));
}

void Label::listTexts(std::vector<std::string>& texts) const {
  if (!text.empty() && colour.a > 0) texts.push_back(text::withoutTags(text));
}

void Bar::fields(Fields& f) {
  Widget::fields(f);
  f("value", value);
  f("art", art);
  f("fillArt", fillArt);
  f("inset", inset);
  f("glides", glides);
}

void Bar::validate(Problems& problems) {
  requireArt(problems, art);
  requireArt(problems, fillArt);
}

void Bar::draw(const Placement& at) {
  constexpr float kGlideSpeed = 0.8f;  // whole bars a second
  const float share = clamp(value, 0, 1);
  const float sinceDrawn = float(realTime() - std::exchange(drawnAt_, realTime()));
  shown_ = glides && shown_ >= 0 ? moveToward(shown_, share, kGlideSpeed * sinceDrawn) : share;

  const Rect inner = Rect::around(at.box.centre(), at.box.size() - Vec2{2, 2} * (inset * at.scale));
  const auto upTo = [&](float part) { return Rect{inner.x, inner.y, inner.width * part, inner.height}; };
  drawPicture(art, at.box, 5, at.faded({}));
  if (shown_ > share) canvas::rectangle(upTo(shown_), at.faded(kTextColour.withAlpha(0.7f)));
  if (const float filled = std::min(shown_, share); filled > 0) drawPicture(fillArt, upTo(filled), 3, at.faded(colour));
}

void CameraView::fields(Fields& f) {
  Widget::fields(f);
  f("camera", camera);
  f("still", still);
}

void CameraView::draw(const Placement& at) {
  if (!camera || !camera->isActive()) return;
  if (!still) return canvas::view(camera->get<Camera>(), at.box);
  const Vec2 eye = camera->place();
  canvas::stillView(camera->get<Camera>(), at.box, std::exchange(takenFrom_, eye) != eye);
}

}  // namespace engine::ui
