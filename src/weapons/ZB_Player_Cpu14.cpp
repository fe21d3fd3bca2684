#include "weapons/ZB_Player_Cpu14.h"

#include <algorithm>

#include "combat/aim/Find_TagObj.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "vehicles/Player.h"

COMPONENT(ZB_Player_Cpu14);

void ZB_Player_Cpu14::started() { NowScene_obj = Game::Scene_TagObj; }

void ZB_Player_Cpu14::lateFrame() {
  if (Game::ActionStop) return;
  if (!User_obj || !Game::Scene_TagObj || Game::Scene_TagObj != NowScene_obj || Game::User_Num != kOwnTank)
    return destroy(object());
  if (distance(object().place(), User_obj->place()) >= 40) object().place(User_obj->place());
}

void ZB_Player_Cpu14::step() {
  if (Game::ActionStop || !User_obj) return;
  const Find_TagObj& finder = User_obj->get<Find_TagObj>();
  if (!finder.Tag_obj) return driftTo(User_obj->place(), distance(object().place(), User_obj->place()), 0.8f);
  strike(*finder.Tag_obj);
  driftTo(finder.Tag_obj->place(), finder.ToTag_obj_distance, 1.5f);
}

void ZB_Player_Cpu14::strike(const Object& target) {
  const Player& tank = User_obj->get<Player>();
  thunder({.side = tank.stats().HitTag,
           .attack = tank.Lv_Cpu * 50 + 500,
           .interval = std::max(5 - 0.2f * float(tank.Lv_Cpu), 0.2f),
           .scatter = 10,
           .target = &target,
           .reach = 10});
}

void ZB_Player_Cpu14::driftTo(Vec2 place, float distance, float speed) {
  Object& cloud = object();
  const float Rot_z = heading(cloud.place(), place, cloud.angle());
  if (distance > 1) cloud.angle(turnToward(cloud.angle(), Rot_z, 100 * frameTime()));
  if (distance > 2) cloud.move(cloud.up() * (speed * frameTime()));
}
