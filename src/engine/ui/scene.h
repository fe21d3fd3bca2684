#pragma once
// Inside the toolkit: the list of what stands on the screen, and what the widgets share.
#include <functional>
#include <string>
#include <vector>

#include "engine/draw/canvas.h"
#include "engine/ui/containers.h"

namespace engine::ui {

struct Placed {
  Widget* widget;
  Placement at;
  int depth;
  ScrollView* scroller;  // the one it is scrolled by, if any
  bool overChildren;     // the second entry of a widget, after those of its children

  bool isInSight() const;
  bool catches(Vec2 point) const { return !overChildren && at.clip.contains(point) && widget->catches(at, point); }
};

enum class Cells { InSight, All };  // of a grid that is scrolled

// Every running widget in the order of drawing. Valid until the next call, and until any object is removed.
const std::vector<Placed>& placeWidgets(Cells = Cells::InSight);

// Runs in the press phase of this frame, if the widget still does.
void post(Widget& sender, std::function<void()> handler);

void drawPicture(const std::string& art, Rect box, float border, Color colour);
// Sets the text smaller if it does not fit.
void drawFitted(const std::string& text, Rect box, TextStyle style, canvas::Anchor anchor = canvas::Anchor::Middle);
void requireArt(Problems& problems, const std::string& art);

}  // namespace engine::ui
