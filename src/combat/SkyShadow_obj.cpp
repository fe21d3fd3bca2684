#include "combat/SkyShadow_obj.h"

#include "combat/Effects.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"

COMPONENT(SkyShadow_obj);

void SkyShadow_obj::fields(Fields& f) {
  f("Tag_obj", Tag_obj);
  f("Shadow_obj", Shadow_obj);
  f("value", value);
}

void SkyShadow_obj::started() {
  const Object& flyer = Tag_obj->object();
  if (!Shadow_obj) {
    Shadow_obj = spawnPrefab("EarthquakeUp_Shadow_obj", flyer.place(), flyer.angle());
    Shadow_obj->localScale(flyer.scale());
    Shadow_obj->parent(&object());
  }
  Shadow_obj->get<Sprite>().colour = {0, 0, 0, 0.1f};
}

void SkyShadow_obj::lateFrame() {
  if (!Shadow_obj) return;
  if (!Tag_obj) return destroy(object());
  const Object& flyer = Tag_obj->object();
  Shadow_obj->get<Sprite>().showSameAs(*Tag_obj);
  Shadow_obj->pose(flyer.place() + Vec2{0, Game::InSide_on ? value / 2 : value}, flyer.angle());
  Shadow_obj->depth(1);
  if (const auto* stats = object().find<RoleAttributes>()) Shadow_obj->activate(stats->IsInSky);
}
