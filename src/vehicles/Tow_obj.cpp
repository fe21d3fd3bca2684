#include "vehicles/Tow_obj.h"

#include "core/Game.h"

COMPONENT(Tow_obj);

void Tow_obj::fields(Fields& f) {
  f("User_obj", User_obj);
  f("TowDian_obj", TowDian_obj);
  f("Effect_move_obj", Effect_move_obj);
}

void Tow_obj::step() {
  if (Game::ActionStop) return;
  Object& load = object();
  if (!TowDian_obj || load.place().x >= 1000) return destroy(load);

  const Vec2 hook = TowDian_obj->place();
  const float way = distance(load.place(), hook);
  const bool dragged = !IsStay_on && way > 0;
  if (Effect_move_obj) Effect_move_obj->activate(dragged);
  if (!dragged) return;

  load.angle(turnToward(load.angle(), heading(load.place(), hook), 1000 * frameTime()));
  if (way < 5)
    load.place(mix(load.place(), hook, frameTime() * (way * way * way * way + 1)));
  else
    load.place(User_obj->place() + (hook - User_obj->place()) * 3);
}

void Tow_obj::contactBegin(const Contact& other) { contactStay(other); }

void Tow_obj::contactStay(const Contact& other) {
  if (touchesTank(other)) IsStay_on = true;
}

void Tow_obj::contactEnd(const Contact& other) {
  if (touchesTank(other)) IsStay_on = false;
}

// With its first collider; a second one is the reach within which it can be spoken to.
bool Tow_obj::touchesTank(const Contact& contact) const {
  return User_obj == contact.object && &contact.own == &object().get<Collider>();
}
