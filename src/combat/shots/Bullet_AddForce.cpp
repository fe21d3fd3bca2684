#include "combat/shots/Bullet_AddForce.h"

#include "combat/aim/Sides.h"
#include "combat/shots/Shots.h"

COMPONENT(Bullet_AddForce);

void Bullet_AddForce::fields(Fields& f) {
  f("Speed", Speed);
  f("LayerID", LayerID);
}

void Bullet_AddForce::SetLayer(int ID) {
  object().layer(ID);
  for (Object* child : object().children())
    if (child->layer() == Layer::Default) child->layer(ID);
}

void Bullet_AddForce::started() {
  SetLayer(LayerID == 0 ? Layer::SmallUnit : LayerID);
  launch(object(), Speed);
}
