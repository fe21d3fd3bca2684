#include "items/Items_GetBox.h"

#include "combat/hit/RoleAttributes.h"

COMPONENT(Items_GetBox);

void Items_GetBox::fields(Fields& f) {
  f("Num", Num);
  f("Effect_obj", Effect_obj);
}

void Items_GetBox::contactBegin(const Contact& contact) {
  if (contact.object.tag() != Tag::Player || !TagValue.insert(contact.object).second) return;
  RoleAttributes* stats = contact.object.find<RoleAttributes>();
  if (Num != kHeals || !stats || stats->IsMechanics) return;
  stats->HpUp(stats->Hp_max / 30);
  DestroyThis();
}

void Items_GetBox::DestroyThis() {
  if (Effect_obj) instantiate(*Effect_obj, object().place(), object().angle());
  destroy(object());
}
