#include "engine/ui/interface.h"

#include <algorithm>
#include <utility>

#include "engine/draw/screen.h"
#include "engine/input.h"
#include "engine/platform.h"
#include "engine/ui/scene.h"
#include "engine/ui/ui.h"
#include "engine/world.h"

namespace engine::ui {
namespace {

constexpr float kDragSlack = 12;  // pixels a finger may slip on a row before it drags the list
constexpr float kWheelStep = 60;
constexpr int kMenus = 50;  // the depth at which they begin; below lies the game

using Screen = std::vector<Placed>;

// The widget that a pointer went down on keeps it until it is lifted.
struct Grip {
  Ref<Widget> widget;
  Vec2 start;
};

struct Posted {
  Ref<Widget> sender;
  std::function<void()> handler;
};

// The last press on a button.
struct {
  Ref<Widget> button;
  int depth = 0;
  Vec2 place;
  double time = -1;
} lastPress;

std::vector<Grip> grips;
std::vector<Posted> posted;
Ref<Widget> hovered;
Vec2 lastPointerPlace;

const Placed* topmostAt(const Screen& placed, Vec2 point) {
  const auto found = std::find_if(placed.rbegin(), placed.rend(), [&](const Placed& p) { return p.catches(point); });
  return found == placed.rend() ? nullptr : &*found;
}

const Placed* entryOf(const Screen& placed, const Widget* widget) {
  const auto found = std::ranges::find(placed, widget, &Placed::widget);
  return found == placed.end() ? nullptr : &*found;
}

bool isStick(const Widget* widget) { return dynamic_cast<const Joystick*>(widget); }

// When a button has gone at the first press, an impatient second one still means it, and not the game there: the ground
// or, after a talk's last line, a gun's button. The thumb may take the stick at once.
bool repeatsPress(Vec2 point, const Placed* hit, const Screen& placed) {
  constexpr float kSamePlace = 40, kImpatience = 0.6f;
  if (hit && (hit->depth >= kMenus || lastPress.depth < kMenus || isStick(hit->widget))) return false;
  if (distance(point, lastPress.place) >= kSamePlace || realTime() - lastPress.time >= kImpatience) return false;
  const Placed* button = entryOf(placed, lastPress.button.get());
  return !button || !button->catches(lastPress.place);
}

void grab(Grip& grip, input::Pointer& pointer, const Screen& placed) {
  const Placed* hit = topmostAt(placed, pointer.place);
  if (hit && isStick(hit->widget) && std::ranges::find(grips, hit->widget, &Grip::widget) != grips.end())
    return;  // under the thumb: a second finger means what lies below
  if (TextInput* typing = TextInput::focused(); typing && (!hit || hit->widget != typing)) typing->blur();
  const bool isRepeat = repeatsPress(pointer.place, hit, placed);
  pointer.taken = hit || isRepeat;
  if (!hit || isRepeat) return;
  if (hit->widget->isControl() && !isStick(hit->widget))  // the other thumb takes that up meanwhile
    lastPress = {hit->widget, hit->depth, pointer.place, realTime()};
  grip = {hit->widget, pointer.place};
  hit->widget->pointerDown(hit->at, pointer.place);
}

bool dragsList(const Grip& grip, const Placed& held, Vec2 point) {
  return held.scroller && held.scroller->canScroll() && std::abs(point.y - grip.start.y) > kDragSlack;
}

void follow(Grip& grip, const input::Pointer& pointer, const Screen& placed) {
  const Placed* held = entryOf(placed, grip.widget.get());
  if (!held && pointer.down && isStick(grip.widget.get())) return;  // the thumb waits for it
  if (!held || !pointer.down) {
    const Placed* under = topmostAt(placed, pointer.place);
    grip.widget->pointerUp(pointer.wentUp && held && under == held);
    grip = {};
  } else if (dragsList(grip, *held, pointer.place)) {
    held->widget->pointerUp(false);
    grip.widget = held->scroller;
    held->scroller->pointerDown(entryOf(placed, held->scroller)->at, pointer.place);
  } else {
    held->widget->pointerHeld(held->at, pointer.place);
  }
}

// A thumb may wait where the stick is about to appear, or miss it and slide in.
bool restsOnStick(const input::Pointer& pointer, const Screen& placed) {
  const Placed* under = pointer.down ? topmostAt(placed, pointer.place) : nullptr;
  return under && isStick(under->widget);
}

void hoverAndWheel(const Screen& placed) {
  const Placed* under = topmostAt(placed, input::pointer().place);
  if (hovered) hovered->hover(false);
  hovered = under ? under->widget : nullptr;
  if (!under) return;
  hovered->hover(!platform::hasTouchScreen());  // a lifted finger is over nothing

  ScrollView* own = under->widget->object().find<ScrollView>();
  if (ScrollView* view = own ? own : under->scroller) view->scrollBy(-input::wheel() * kWheelStep);
}

bool anythingHappens() {
  const auto busy = [](const input::Pointer& pointer) { return pointer.down || pointer.wentDown || pointer.wentUp; };
  const bool moved = std::exchange(lastPointerPlace, input::pointer().place) != input::pointer().place;
  return moved || input::wheel() != 0 || TextInput::focused() || std::ranges::any_of(input::pointers(), busy) ||
         std::ranges::any_of(grips, [](const Grip& grip) { return bool(grip.widget); });
}

void handOutInput(const Screen& placed) {
  const std::span<input::Pointer> pointers = input::pointers();
  grips.resize(pointers.size());
  for (std::size_t i = 0; i < pointers.size(); ++i) {
    const bool isNew = pointers[i].wentDown && !pointers[i].taken;
    if (isNew || (!grips[i].widget && restsOnStick(pointers[i], placed))) grab(grips[i], pointers[i], placed);
    if (grips[i].widget) follow(grips[i], pointers[i], placed);
  }
  hoverAndWheel(placed);
  if (const Placed* typing = entryOf(placed, TextInput::focused())) TextInput::focused()->takeTyping(typing->at);
}

// A row has no caption of its own: the labels on it serve.
bool answersTo(Widget& control, const std::string& name) {
  if (control.object().name == name) return true;
  std::vector<std::string> texts;
  control.object().eachBelow<Widget>([&](const Widget& widget) {
    if (widget.isRunning()) widget.listTexts(texts);
  });
  return std::ranges::find(texts, name) != texts.end();
}

}  // namespace

void post(Widget& sender, std::function<void()> handler) { posted.push_back({sender, std::move(handler)}); }

void takeInput() {
  if (anythingHappens()) handOutInput(placeWidgets());
  Joystick::settle();
}

void deliverPresses() {
  for (const Posted& press : std::exchange(posted, {}))
    if (press.sender && press.sender->isRunning()) press.handler();
}

void advance() { Tween::advanceAll(realFrameTime()); }

void draw() {
  const Rect whole = screen::whole();
  Rect clip = whole;
  for (const Placed& placed : placeWidgets()) {
    if (!placed.isInSight()) continue;
    if (placed.at.clip != clip) {
      if (clip != whole) canvas::popClip();
      clip = placed.at.clip;
      if (clip != whole) canvas::pushClip(clip);
    }
    if (placed.overChildren)
      placed.widget->drawOverChildren(placed.at);
    else
      placed.widget->draw(placed.at);
  }
  if (clip != whole) canvas::popClip();
}

std::vector<std::string> visibleTexts() {
  std::vector<std::string> texts;
  for (const Placed& placed : placeWidgets())
    if (!placed.overChildren && placed.isInSight()) placed.widget->listTexts(texts);
  return texts;
}

std::vector<Rect> takenBoxes(int lowestDepth, int highestDepth) {
  std::vector<Rect> boxes;
  for (const Placed& placed : placeWidgets())
    if (placed.depth >= lowestDepth && placed.depth <= highestDepth && !placed.overChildren && placed.isInSight() &&
        !dynamic_cast<const Panel*>(placed.widget))
      boxes.push_back(placed.at.box);
  return boxes;
}

std::optional<Vec2> findButton(const std::string& captionOrName) {
  const Screen& all = placeWidgets(Cells::All);
  const auto found = std::find_if(all.rbegin(), all.rend(), [&](const Placed& placed) {
    return !placed.overChildren && placed.widget->isControl() && (placed.scroller || placed.isInSight()) &&
           answersTo(*placed.widget, captionOrName);
  });
  if (found == all.rend()) return std::nullopt;
  const Placed button = *found;
  if (button.at.clip.contains(button.at.box.centre()) || !button.scroller) return button.at.box.centre();

  button.scroller->scrollBy((button.at.box.centre().y - button.at.clip.centre().y) / button.at.scale);
  return entryOf(placeWidgets(Cells::All), button.widget)->at.box.centre();
}

}  // namespace engine::ui
