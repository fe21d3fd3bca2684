/*
 * Lays children out in a grid and scrolls a view over content taller than itself. Both rest on
 * reachOf(), which walks a tree to find how far its widgets extend up and down, and which
 * repositions any grid it meets before measuring it. Grids and measuring thus call each other,
 * from the innermost grid outwards.
 */
#include "engine/ui/containers.h"

#include <algorithm>
#include <ranges>

#include "engine/ui/scene.h"
#include "engine/world.h"

namespace engine::ui {
namespace {

const ComponentName gridName("grid", detail::creatable<Grid>());
const ComponentName scrollViewName("scrollView", detail::creatable<ScrollView>());

// How far the widgets of a tree reach above and below its root's place.
struct Reach {
  float top = 0, bottom = 0;

  // Both ends start at 0, so a reach always contains the root's own place.
  void include(Reach other, float at) {
    top = std::max(top, other.top + at);
    bottom = std::min(bottom, other.bottom + at);
  }
};

Reach reachOf(Object& object);

Reach reachOfChildren(Object& object) {
  Reach reach;
  const auto include = [&](Object* child) { reach.include(reachOf(*child), child->localPlace().y); };
  auto shown = object.children() | std::views::filter(&Object::ownActive);
  // Cells of one height reach as far as the first and the last.
  if (const Grid* grid = object.find<Grid>(); grid && grid->cell.y > 0 && !shown.empty()) {
    include(shown.front());
    include(shown.back());
  } else {
    std::ranges::for_each(shown, include);
  }
  return reach;
}

Reach reachOf(Object& object) {
  // Must come first, because the children's places are part of what is measured.
  if (Grid* grid = object.find<Grid>()) grid->reposition();
  // What a scroll view contains does not count, however long it is; its own box does.
  Reach reach = object.find<ScrollView>() ? Reach{} : reachOfChildren(object);
  for (Component* component : object.components()) {
    if (!typeOf<Widget>().includes(*component) || typeOf<Panel>().includes(*component)) continue;
    const Rect box = static_cast<Widget*>(component)->bounds();
    reach.include({box.y + box.height, box.y}, 0);
  }
  return reach;
}

}  // namespace

void Grid::fields(Fields& f) {
  f("cell", cell);
  f("gap", gap);
  f("columns", columns);
  f("pivot", pivot);
}

void Grid::reposition() {
  std::vector<Object*> shown;
  std::ranges::copy_if(object().children(), std::back_inserter(shown), &Object::ownActive);
  if (shown.empty()) return;

  const std::size_t perRow = columns > 0 ? std::size_t(columns) : shown.size();
  // Rounds up: 7 children in rows of 3 need 3 rows. With a cell height of 0, each row instead
  // grows to fit its children.
  std::vector<Reach> rows((shown.size() + perRow - 1) / perRow, Reach{cell.y / 2, -cell.y / 2});
  if (cell.y == 0)
    for (std::size_t i = 0; i < shown.size(); ++i) rows[i / perRow].include(reachOf(*shown[i]), 0);

  // Starts one gap short, as there is one gap fewer than cells: 3 columns of 100 with a gap of 10
  // make 320.
  Vec2 block{float(perRow) * (cell.x + gap.x) - gap.x, -gap.y};
  for (const Reach& row : rows) block.y += row.top - row.bottom + gap.y;

  // The centre of the first column: with that width and a pivot of 0.5 it is -110, and the others
  // follow at 0 and 110.
  const float left = cell.x / 2 - block.x * pivot.x;
  float top = block.y * (1 - pivot.y);
  for (std::size_t i = 0; i < shown.size(); ++i) {
    const Reach& row = rows[i / perRow];
    const Vec2 place{left + float(i % perRow) * (cell.x + gap.x), top - row.top};
    if (shown[i]->localPlace() != place) shown[i]->localPlace(place);
    if (i % perRow == perRow - 1) top -= row.top - row.bottom + gap.y;
  }
}

void ScrollView::fields(Fields& f) {
  Widget::fields(f);
  f("thumb", thumb);
}

void ScrollView::scrollBy(float pixels) { offset = clamp(offset + pixels, 0, range_); }

void ScrollView::measure() {
  // Content reaching down to -500 in a view 300 high leaves 200 to scroll.
  range_ = std::max(-reachOfChildren(object()).bottom - size.y, 0.f);
  // Pulls the offset back into range if the content has shrunk.
  scrollBy(0);
}

// A flung list rolls on and comes to rest.
void ScrollView::lateFrame() {
  constexpr float kDrag = 5, kRestingSpeed = 10;
  if (held_ || std::abs(speed_) < kRestingSpeed) return;
  scrollBy(speed_ * realFrameTime());
  speed_ /= 1 + kDrag * realFrameTime();
}

void ScrollView::drawOverChildren(const Placement& at) {
  if (!canScroll()) return;
  // The thumb is to the view as the view is to the content: 300 of 500 gives 180.
  const float height = std::max(size.y * size.y / (size.y + range_), 32.f);
  const Vec2 centre{size.x / 2 - 4, (size.y - height) * (0.5f - offset / range_)};
  drawPicture(thumb, at.part(centre, {8, height}), 4, at.faded(colour));
}

void ScrollView::pointerDown(const Placement&, Vec2 point) {
  held_ = true;
  speed_ = 0;
  fingerY_ = point.y;
}

void ScrollView::pointerHeld(const Placement& at, Vec2 point) {
  // Dividing by the scale makes the content keep pace with the finger at any size.
  const float way = (fingerY_ - point.y) / at.scale;
  fingerY_ = point.y;
  scrollBy(way);
  // Averaging with the earlier speed evens out jerky frames; a frame of no length would divide by
  // zero.
  if (realFrameTime() > 0) speed_ = mix(speed_, way / realFrameTime(), 0.5f);
}

}  // namespace engine::ui
