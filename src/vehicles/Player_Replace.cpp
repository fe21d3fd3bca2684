#include "vehicles/Player_Replace.h"

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "engine/draw/draw.h"
#include "items/Player_Chassis.h"
#include "vehicles/Player.h"
#include "vehicles/Player_ChassisUse.h"

COMPONENT(Player_Replace);

const char* Player_Replace::paintName(int id) {
  static constexpr const char* names[] = {"Default", "Black", "White", "Blue",   "Camouflage",
                                          "Gold",    "Green", "Grey",  "Yellow", "IronGrey"};
  return id >= 0 && id < std::ssize(names) ? names[id] : nullptr;
}

void Player_Replace::fields(Fields& f) { f("Hit_Pos", Hit_Pos); }

void Player_Replace::lateFrame() {
  if (ReTurn || Player_Chassis::Use_ID != After_ChassisID) rebuild();
  GetState();
}

void Player_Replace::GetState() {
  if (chassis) chassis->runSpecial(object().get<Player>());
}

void Player_Replace::showTracks(bool shown) {
  if (Tank_Track2) Tank_Track2->eachBelow<Particles>([&](Particles& marks) { marks.emitting = shown; });
}

void Player_Replace::rebuild() {
  ReTurn = false;
  if (Player_Chassis::Use_ID != After_ChassisID) showChassis(Player_Chassis::Use_ID);
  if (const char* name = paintName(Player::Tank_Color_ID)) Color_Name = name;
  if (!chassis) return;
  chassis->paint(Color_Name);
  chassis->deploy(object().get<Player>());
}

void Player_Replace::showChassis(const std::string& model) {
  After_ChassisID = model;
  Ref<Player_ChassisUse>& wanted = Replace_Chassis_Di_obj[model];
  if (!wanted) {
    const Object* source = findTemplate(model);
    if (!source || !source->find<Player_ChassisUse>()) return;
    wanted = instantiateIn(*source, object()).get<Player_ChassisUse>();
    wanted->Top_obj->parent(object().get<Player>().Paotai_rot.get());
    wanted->Top_obj->localAngle(0);
    wanted->Top_obj->localDepth(0);
  }
  if (chassis) chassis->show(false);
  chassis = wanted;
  chassis->show(true);
  takeOver();
}

void Player_Replace::takeOver() {
  for (Component* component : object().components())
    if (auto* collider = dynamic_cast<Collider*>(component))
      (collider->trigger() ? Tag_ColliderTrigger : Tag_Collider) = collider;

  std::vector<Vec2> reach = chassis->outline();
  Tag_Collider->polygon(reach);
  for (Vec2& corner : reach) corner *= 1.1f;
  Tag_ColliderTrigger->polygon(reach);
  Hit_Pos->localPlace({0, chassis->Size.y / 2});

  RoleAttributes& stats = object().get<RoleAttributes>();
  stats.Sprite_Shadow = chassis->Di_obj->get<Sprite>();
  stats.Sprite_Set(chassis->Di_obj->get<Sprite>());
  stats.Sprite_Set(chassis->Top_obj->get<Sprite>());

  Light_Obj = chassis->Light_obj;
  TopLight_On = chassis->TopLight_on;
  Tank_Track2 = chassis->Track_obj;
}
