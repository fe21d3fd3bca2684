#include "hud/FloatingText.h"

#include <algorithm>
#include <array>

#include "core/Game.h"
#include "core/Pacing.h"
#include "engine/draw/world_text.h"
#include "hud/HudScreen.h"

COMPONENT(FloatingText);

namespace {

constexpr float kPopScale = 1.3f;                 // a text appears enlarged,
constexpr float kFlashRise = 0.3f, kRise = 0.5f;  // and drifts up: a little if it lives for a moment only
constexpr float kFarthestAside = 3;  // in its own heights: any farther, and it would seem to be somebody else's

std::vector<Ref<Object>> hidden;
std::array<Ref<FloatingText>, 16> latest;
std::size_t shownSoFar = 0;

Object* takeHidden() {
  Object* text = nullptr;
  for (; !text && !hidden.empty(); hidden.pop_back()) text = hidden.back().get();  // they go with the HUD
  return text;
}

}  // namespace

void FloatingText::fields(Fields& f) { f("timer", timer); }

Object& FloatingText::show(const Object& model, Vec2 place, float angle, Object* parent) {
  Object* text = takeHidden();
  if (!text) return instantiate(model, place, angle, parent);

  const WorldText& wanted = *model.findBelow<WorldText>();
  WorldText& label = *text->findBelow<WorldText>();
  label.text = wanted.text;
  label.colour = wanted.colour;
  text->get<FloatingText>().timer = model.get<FloatingText>().timer;
  text->parent(parent);
  text->pose(place, angle);
  text->activate(true);
  return *text;
}

void FloatingText::makeRoom() {
  const WorldText& label = *object().findBelow<WorldText>();
  const float scale = object().scale().y, height = label.size * scale * kPopScale, gap = height / 4;
  const float rise = scale * (timer < 0.5f ? kFlashRise : kRise);
  room = Rect::around(object().place() + Vec2{0, rise / 2},
                      {text::measure(label.text, {.size = height, .bold = true}).x, height + rise});

  std::ranges::replace(latest, Ref<FloatingText>(this), Ref<FloatingText>());
  const auto isInTheWay = [](const Ref<FloatingText>& other, Rect box) {
    return other && other->object().ownActive() && overlap(other->room, box);
  };
  const auto wayOut = [&](Vec2 towards) {
    Rect box = room;
    for (std::size_t steps = 0; steps < latest.size(); ++steps) {
      const auto met = std::ranges::find_if(latest, [&](const auto& other) { return isInTheWay(other, box); });
      if (met == latest.end()) break;
      const Rect& taken = (*met)->room;
      if (towards.x > 0) box.x = taken.x + taken.width + gap;
      if (towards.x < 0) box.x = taken.x - box.width - gap;
      if (towards.y > 0) box.y = taken.y + taken.height + gap / 4;
    }
    return Vec2{box.x - room.x, box.y - room.y};
  };
  const Vec2 right = wayOut({1, 0}), left = wayOut({-1, 0});
  Vec2 way = right.x <= -left.x ? right : left;
  if (std::abs(way.x) > kFarthestAside * height) way = wayOut({0, 1});
  room = Rect::around(room.centre() + way, room.size());
  object().move(way);
  latest[shownSoFar++ % latest.size()] = this;
}

void FloatingText::frame() {
  if (!hasPassed(age, timer) && !Game::InTown) return;
  age = 0;
  object().activate(false);
  hidden.push_back(object());
}
