#pragma once

#include "combat/aim/Gun.h"
#include "combat/hit/RoleAttributes.h"

// Under the sand a unit is nobody's target, and nothing reaches it.
inline void setBuried(RoleAttributes& unit, bool under) {
  unit.object().tag(under ? Tag::SceneEdge : Tag::Npc);
  unit.IsHide = unit.IsImmune_Hit = unit.IsImmune_Debuff = under;
  unit.CanLock = !under;
}

// A worm's two ways of being: a ridge that travels through the sand, or a head that stands out of a hole.
struct Burrow {
  Attack eruption;             // where it breaks through
  Ref<Object> Sneak_obj_temp;  // its hole and its coils, which stay as they lie while the head turns
  Ref<Object> ring;            // shows how far an eruption is about to reach
  Ref<Collider> box;           // solid only on the surface

  bool Sneak_on = false;  // it is under the sand
  float Sneak_obj_temp_Rot_z = 0;

  void fields(Fields& f) {
    f("eruption", eruption);
    f("Sneak_obj_temp", Sneak_obj_temp);
    f("ring", ring);
    f("box", box);
  }

  void validate(Problems& problems) const {
    problems.require(Sneak_obj_temp && ring && box, "its burrow needs a Sneak_obj_temp, a ring and a box");
  }

  void set(RoleAttributes& worm, bool under) {
    Sneak_on = under;
    setBuried(worm, under);
    box->trigger(under);
    Sneak_obj_temp->activate(!under);
    Sneak_obj_temp_Rot_z = worm.object().angle();
    ring->activate(false);
    holdCoils();
  }

  void erupt(const Shooter& worm) { eruption.release(worm, *worm.user); }
  void holdCoils() const { Sneak_obj_temp->angle(Sneak_obj_temp_Rot_z); }
};
