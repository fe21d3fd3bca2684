/*
 * Runs a wall on one pool of Hp that its segments drain. Each Bullet_AThood leaves the strength of
 * a swallowed shot in its Bullet_Hp, and payForBlows collects that every frame. Once Hp falls
 * below 1 the wall is hidden and ReTurn_on starts the recharge, after which raise restores it to
 * HpMax. lateFrame keeps it on its owner, mends it slowly and destroys it when the owner is gone
 * or inactive.
 */
#include "combat/fields/AThood_obj.h"

#include "combat/Effects.h"
#include "combat/fields/Bullet_AThood.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "engine/sound.h"
#include "hud/UI_fire.h"

COMPONENT(AThood_obj);

void AThood_obj::fields(Fields& f) {
  f("User_obj", User_obj);
  f("UserName", UserName);
  f("Rate", Rate);
  f("Reflex_BodySize", Reflex_BodySize);
  f("Bullet_Hp", Bullet_Hp);
  f("HpMax", HpMax);
  f("ReTurn_CD", ReTurn_CD);
  f("AT_all", AT_all);
  f("AT_all_an", AT_all_an);
  f("Other_an", Other_an);
  f("Other_AThood_obj", Other_AThood_obj);
}

void AThood_obj::started() {
  if (ReTurn_CD < 1) ReTurn_CD = 30;
  raise();
  if (!User_obj) return;
  for (const Ref<Object>& part : Other_AThood_obj) {
    auto* segment = part ? part->find<Bullet_AThood>() : nullptr;
    if (!segment) continue;
    segment->User_obj = User_obj;
    segment->Name = UserName;
    segment->Rate = Rate;
    segment->Reflex_BodySize = Reflex_BodySize;
  }
}

void AThood_obj::raise() {
  ReTurn_on = false;
  Hp = HpMax;
  if (Hp < 1) return;
  if (AT_all) AT_all->activate(true);
  UI_fire::Tip(UI_fire::Color_Blue, "防御力墙已启动", object().place(), 2);
  sound::playAt("shield_up", object().place());
  playState(AT_all_an, "AThood_all");
  for (const Ref<Animator>& segment : Other_an) playState(segment, "AThood");
}

void AThood_obj::frame() {
  const auto* owner = statsOf(User_obj);
  // A dead owner brings the wall down; otherwise the clamp lifts an overdrawn Hp back to 0.
  Hp = owner && owner->Hp < 1 ? 0 : clamp(Hp, 0, HpMax);
  if (AT_all) AT_all->activate(Hp >= 1);
  if (Hp < 1) ReTurn_on = true;
  if (ReTurn_on && hasPassed(ReTurn_timer, float(ReTurn_CD))) raise();
  // Comes last, so a wall worn out here is hidden and begins to recharge in the next frame.
  payForBlows();
}

void AThood_obj::payForBlows() {
  for (const Ref<Object>& part : Other_AThood_obj) {
    if (Hp <= 0) return;
    auto* segment = part ? part->find<Bullet_AThood>() : nullptr;
    if (!segment) continue;
    segment->User_obj = User_obj;
    if (segment->Bullet_Hp <= 0) continue;
    // Taking and clearing in one go charges a blow once: Hp 50 and a blow of 20 leave 30.
    Hp -= std::exchange(segment->Bullet_Hp, 0);
    report();
  }
}

void AThood_obj::report() {
  if (Hp < 1) {
    UI_fire::Tip(UI_fire::Color_Red, "防御力墙失效", object().place(), 1);
  } else if (User_obj && User_obj == Game::Player_obj) {
    UI_fire::Tip(UI_fire::Color_Blue, join("防御力墙耐久 ", Hp), object().place(), 1);
  } else {
    UI_fire::ViewNpcStateTip("防御力墙", "Npc_0", Hp, HpMax, UI_fire::Color_Yellow, "", "");
  }
}

void AThood_obj::lateFrame() {
  if (!User_obj || !User_obj->isActive()) return destroy(object());
  object().pose(User_obj->place(), User_obj->angle());
  // Mends 1 Hp every 1.5 s, so 10 Hp take about 15 s; a collapsed wall waits for raise instead.
  if (!ReTurn_on && hasPassed(HpUptimer, 1.5f) && Hp > 0 && Hp < HpMax) ++Hp;
}
