#include "weapons/ZB_Player_Cpu14.h"

#include "combat/Bullet_Thunder.h"
#include "combat/Find_TagObj.h"
#include "combat/Hit_Obj.h"
#include "combat/Magazine.h"
#include "combat/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "vehicles/Player.h"

COMPONENT(ZB_Player_Cpu14);

void ZB_Player_Cpu14::fields(Fields& f) {
  f("ThunderEffect_obj", ThunderEffect_obj);
  f("Hit_obj", Hit_obj);
}

void ZB_Player_Cpu14::started() {
  Hit_cd.resize(ThunderEffect_obj.size());
  NowScene_obj = Game::Scene_TagObj;
}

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
  thunder(*finder.Tag_obj);
  driftTo(finder.Tag_obj->place(), finder.ToTag_obj_distance, 1.5f);
}

void ZB_Player_Cpu14::thunder(const Object& target) {
  const Player& tank = User_obj->get<Player>();
  const float Hit_cd_Max = std::max(5 - 0.2f * float(tank.Lv_Cpu), 0.2f);
  for (std::size_t i = 0; i < Hit_cd.size(); ++i) {
    if (!hasPassed(Hit_cd[i], Hit_cd_Max)) continue;
    Hit_cd[i] = randomFloat(-Hit_cd_Max, 0);  // the bolts fall out of step
    ThunderEffect_obj[i]->localPlace(scattered({}, 0.5f));
    if (distance(object().place(), target.place()) > 10) continue;

    Object& strike = instantiate(*Hit_obj, scattered(target.place(), 1), object().angle());
    Hit_Obj& hit = strike.get<Hit_Obj>();
    hit.Input(User_obj, tank.stats().HitTag, nullptr, true, tank.Lv_Cpu * 50 + 500, 30, false, false, false, 0);
    hit.Debuff_Dizzy_timer = 1;
    ThunderEffect_obj[i]->get<Bullet_Thunder>().Hit_obj = strike;
  }
}

void ZB_Player_Cpu14::driftTo(Vec2 place, float distance, float speed) {
  Object& cloud = object();
  const float Rot_z = heading(cloud.place(), place, cloud.angle());
  if (distance > 1) cloud.angle(turnToward(cloud.angle(), Rot_z, 100 * frameTime()));
  if (distance > 2) cloud.move(cloud.up() * (speed * frameTime()));
}
