#include "hero/ZB_Player_1_SecondaryWeapon_1.h"

#include <algorithm>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "engine/sound.h"
#include "hero/HunterFigure.h"
#include "hero/Player_1.h"
#include "hud/UI_fire.h"

COMPONENT(ZB_Player_1_SecondaryWeapon_1);

bool givesHold(const Collider& thing) {
  const std::string& tag = thing.object().tag();
  return tag == Tag::Apc || tag == Tag::Npc || tag == Tag::Scene || (tag == Tag::SceneEdge && !thing.trigger());
}

void ZB_Player_1_SecondaryWeapon_1::StartGet(const Object& Hitdian) {
  if (WaitBack || CallBack) return;
  object().pose(Hitdian.place(), Hitdian.angle());
  CanGet_on = WaitBack = true;
  ReBack_Timer = 0;
}

void ZB_Player_1_SecondaryWeapon_1::ToObj(const Collider& other) {
  if (!CanGet_on || !givesHold(other)) return;
  CanGet_on = false;
  Tag_obj = other.object();
  v3 = Tag_obj->toLocal(object().place());
  UI_fire::Tip(UI_fire::Color_White, "抓取目标", object().place(), 2);
  sound::playAt("hit_metal", object().place());
}

void ZB_Player_1_SecondaryWeapon_1::lateFrame() {
  if (Game::User_Num != kHunter) return destroy(object());
  Object &hook = object(), &body = *Game::Player_obj;
  const float ToTag = distance(body.place(), hook.place());

  if (WaitBack && CanGet_on && !CallBack) {
    hook.move(hook.up() * (20 * frameTime()));
  } else if (Tag_obj && Tag_obj->isActive() && !CallBack) {
    pull(body, ToTag);
  } else {
    letGo();
    hook.place(mix(hook.place(), body.place(), frameTime() * 30));
    if (ToTag < 1) WaitBack = false;
  }
  if (ToTag >= 8) letGo();
  if (ToTag >= 9 || body.get<RoleAttributes>().IsImmuneCaught) WaitBack = false;

  if (!WaitBack) {
    Tag_obj = nullptr;
    CanGet_on = CallBack = false;
    hook.place(body.place());
  }
  hook.get<Collider>().enable(CanGet_on);
  an_obj->activate(WaitBack);
  if (!WaitBack) return;
  an_obj->angle(heading(body.place(), hook.place(), an_obj->angle()));
  an_obj->get<Line>().between(mix(body.place(), hook.place(), 0.4f / std::max(ToTag, 0.4f)), hook.place());
}

// A wounded hunter is pulled faster, and for less long.
void ZB_Player_1_SecondaryWeapon_1::pull(Object& body, float ToTag) {
  RoleAttributes& stats = body.get<RoleAttributes>();
  const float need = float(stats.Hp_max) / float(std::max(stats.Hp, 1));
  object().place(Tag_obj->toWorld(v3));
  walk(body, (object().place() - body.place()) * std::min(frameTime() * 5 * clamp(need, 1, 2), 1.f));
  if (!Player_1::Firing && ToTag > 0.3f) {
    body.get<Player_1>().figure().play("Fly");
    stats.Canying_on = true;
  }
  if (ToTag >= 1.3f && !hasPassed(ReBack_Timer, 1 / clamp(need, 1, 3))) return;
  letGo();
  body.get<Body>().velocity += object().up() * 2;
}

void ZB_Player_1_SecondaryWeapon_1::letGo() {
  Tag_obj = nullptr;
  CanGet_on = false;
  CallBack = true;
}
