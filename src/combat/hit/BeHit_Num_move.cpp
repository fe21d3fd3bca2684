#include "combat/hit/BeHit_Num_move.h"

#include "engine/draw/world_text.h"

COMPONENT(BeHit_Num_move);

void BeHit_Num_move::fields(Fields& f) { f("Num", Num); }

void BeHit_Num_move::started() {
  Y_max = object().localPlace().y + 1;
  leftORright = randomInt(0, 2);
}

void BeHit_Num_move::step() {
  const float time = frameTime();
  Vec2 place = object().localPlace();
  if (Num == 0) place = {place.x - float(leftORright) * time, moveToward(place.y, Y_max - 0.5f, 2 * time)};
  if (Num == 1) place.y = moveToward(place.y, Y_max, time);
  object().localPlace(place);
  timer += time;
  if (auto* label = object().findBelow<WorldText>()) label->colour.a = clamp(1 - timer, 0, 1);
}
