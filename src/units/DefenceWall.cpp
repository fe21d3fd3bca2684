#include "units/DefenceWall.h"

#include "combat/aim/Sides.h"
#include "combat/fields/AThood_obj.h"

void DefenceWall::fields(Fields& f) {
  f("HpMax", HpMax);
  f("ring", ring);
}

void DefenceWall::keepUp(const Object& owner) {
  if (AThood_obj) return;
  AThood_obj = instantiate(ring ? *ring : load("Prefabs/AThood_obj1"), owner.place(), owner.angle());
  auto& shields = AThood_obj->get<::AThood_obj>();
  shields.User_obj = owner;
  shields.UserName = Side::Npc;
  shields.HpMax = HpMax;
  shields.Rate = 80;
  shields.Reflex_BodySize = 3;
  shields.Bullet_Hp = 20;
  shields.ReTurn_CD = 30;
}
