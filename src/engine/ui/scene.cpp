#include "engine/ui/scene.h"

#include <algorithm>

#include "engine/data.h"
#include "engine/draw/screen.h"

namespace engine::ui {
namespace {

// What an object hands down to its children.
struct Space {
  Vec2 origin = screen::size() / 2;
  Rect clip = screen::whole();
  float scale = 1, angle = 0, alpha = 1;
  int depth = 0;
  ScrollView* scroller = nullptr;
  Cells cells = Cells::InSight;

  Vec2 toScreen(Vec2 local) const { return origin + Vec2{local.x, -local.y} * scale; }
  Rect toScreen(Rect local) const { return Rect::around(toScreen(local.centre()), local.size() * scale); }
};

Rect overlap(Rect a, Rect b) {
  const float left = std::max(a.x, b.x), top = std::max(a.y, b.y);
  const float right = std::min(a.x + a.width, b.x + b.width), bottom = std::min(a.y + a.height, b.y + b.height);
  return {left, top, std::max(right - left, 0.f), std::max(bottom - top, 0.f)};
}

template <class T>
T* runningOn(const Object& object) {
  T* found = object.find<T>();
  return found && found->isEnabled() ? found : nullptr;
}

void suitScreen(const Panel& panel, Space& space) {
  if (panel.hold != Vec2{}) space.origin += scaled(screen::margin(), {panel.hold.x, -panel.hold.y});
  if (panel.fills) space.scale *= std::max(screen::size().x / screen::kWidth, screen::size().y / screen::kHeight);
}

void place(Object& object, Space space, std::vector<Placed>& placed) {
  const Panel* panel = object.find<Panel>();
  if (panel) suitScreen(*panel, space);
  space.origin = space.toScreen(object.localPlace());
  space.scale *= object.localScale().x;
  space.angle += object.localAngle();
  if (panel) {
    space.alpha *= panel->alpha;
    if (!panel->isEnabled() || space.alpha <= 0) return;
    if (panel->depth != 0) space.depth = panel->depth;
    if (panel->clips) space.clip = overlap(space.clip, space.toScreen(panel->bounds()));
  }

  const std::size_t first = placed.size();
  for (Component* component : object.components()) {
    if (!component->isEnabled() || !typeOf<Widget>().includes(*component)) continue;
    auto* widget = static_cast<Widget*>(component);
    const Placement at{space.toScreen(widget->bounds()), space.clip, space.scale, space.angle, space.alpha};
    placed.push_back({widget, at, space.depth, space.scroller, false});
  }
  const std::size_t last = placed.size();

  Grid* grid = runningOn<Grid>(object);
  if (grid) grid->reposition();
  if (ScrollView* view = runningOn<ScrollView>(object)) {
    view->measure();
    const Rect box = space.toScreen(view->bounds());
    space.clip = overlap(space.clip, box);
    space.origin = {box.centre().x, box.y - std::round(view->offset) * space.scale};
    space.scroller = view;
  }
  // A long list costs only what is seen of it. A cell's widgets may stand out of it by half its height.
  const bool skips = grid && grid->cell.y > 0 && space.scroller && space.cells == Cells::InSight;
  const float middle = (space.origin.y - space.clip.centre().y) / space.scale;
  const float sight = skips ? space.clip.height / 2 / space.scale + grid->cell.y : 0;
  for (Object* child : object.children())
    if (child->ownActive() && (!skips || std::abs(child->localPlace().y - middle) < sight))
      place(*child, space, placed);

  for (std::size_t i = first; i < last; ++i) {
    Placed again = placed[i];
    again.overChildren = true;
    placed.push_back(again);
  }
}

}  // namespace

bool Placed::isInSight() const {
  const Rect seen = overlap(at.box, at.clip);
  return seen.width > 0 && seen.height > 0;
}

const std::vector<Placed>& placeWidgets(Cells cells) {
  static std::vector<Placed> placed;
  placed.clear();
  int floor = 0;
  for (const Ref<Panel>& panel : Panel::running()) {
    if (panel->covers) floor = std::max(floor, panel->shownDepth());
    const Object* parent = panel->object().parent();
    if (!parent || !parent->findAbove<Panel>()) place(panel->object(), {.cells = cells}, placed);
  }
  if (floor > 0) std::erase_if(placed, [&](const Placed& p) { return p.depth < floor; });
  const auto lower = [](const Placed& a, const Placed& b) { return a.depth < b.depth; };
  if (!std::ranges::is_sorted(placed, lower)) std::ranges::stable_sort(placed, lower);
  return placed;
}

void drawPicture(const std::string& art, Rect box, float border, Color colour) {
  if (art.empty() || colour.a <= 0) return;
  if (border > 0)
    canvas::nineSlice(art, box, std::min({border, box.width / 2, box.height / 2}), colour);
  else
    canvas::picture(art, box, colour);
}

void drawFitted(const std::string& text, Rect box, TextStyle style, canvas::Anchor anchor) {
  if (text.empty() || style.colour.a <= 0) return;
  // The air above the first line and below the last may stand out of the box.
  const auto fits = [&] {
    const float air = (style.lineHeight - 1) * style.size;
    return text::measure(text, style, box.width).y - air <= box.height + 1;
  };
  const float smallest = style.size * 0.6f;
  while (style.size - 1 >= smallest && !fits()) style.size -= 1;
  canvas::text(text, box, style, anchor);
}

void requireArt(Problems& problems, const std::string& art) {
  problems.require(art.empty() || screen::hasArt(art), "there is no picture \"" + art + "\"");
}

}  // namespace engine::ui
