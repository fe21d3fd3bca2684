#include "units/DefenceWall.h"

#include "combat/AThood_obj.h"
#include "combat/Sides.h"

void DefenceWall::keepUp(const Object& owner) {
  if (AThood_obj) return;
  AThood_obj = instantiate(load("Prefabs/AThood_obj1"), owner.place(), owner.angle());
  auto& ring = AThood_obj->get<::AThood_obj>();
  ring.User_obj = owner;
  ring.UserName = Side::Npc;
  ring.HpMax = HpMax;
  ring.Rate = 80;
  ring.Reflex_BodySize = 3;
  ring.Bullet_Hp = 20;
  ring.ReTurn_CD = 30;
}
