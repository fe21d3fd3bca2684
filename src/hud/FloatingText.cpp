#include "hud/FloatingText.h"

#include "core/Game.h"
#include "core/Pacing.h"
#include "engine/draw/world_text.h"

COMPONENT(FloatingText);

namespace {

std::vector<Ref<Object>> hidden;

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

void FloatingText::frame() {
  if (!hasPassed(age, timer) && !Game::InTown) return;
  age = 0;
  object().activate(false);
  hidden.push_back(object());
}
