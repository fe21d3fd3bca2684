#include "hero/Items_Ejector.h"

#include "combat/Effects.h"
#include "combat/hit/RoleAttributes.h"
#include "engine/sound.h"
#include "hero/ZB_Player_1_SecondaryWeapon_1.h"
#include "hud/UI_fire.h"

COMPONENT(Items_Ejector);

void Items_Ejector::fields(Fields& f) {
  f("User_obj", User_obj);
  f("WaitTimer", WaitTimer);
  f("Timer", Timer);
  f("Speed", Speed);
  f("DestroyTimer", DestroyTimer);
  f("Baozha_obj", Baozha_obj);
  f("an_obj", an_obj);
}

void Items_Ejector::Input(Ref<Object> user, float wait, float seconds) {
  User_obj = user;
  WaitTimer = wait;
  Timer = seconds;
}

void Items_Ejector::contactStay(const Contact& contact) {
  if (!CanGet_on || !givesHold(contact.other)) return;
  CanGet_on = false;
  Tag_obj = contact.object;
  v3 = Tag_obj->toLocal(object().place());
  Rot_z = Tag_obj->angle() - object().angle();
  object().get<Body>().velocity = {};
  if (RoleAttributes* stats = statsOf(Tag_obj)) stats->noteStuck(object());
  UI_fire::Tip(UI_fire::Color_White, "抓取目标", object().place(), 2);
  sound::playAt("mine_set", object().place());
}

void Items_Ejector::step() {
  Body* load = Tag_obj && WaitTimer <= 0 ? dynamicBodyOf(*Tag_obj) : nullptr;
  if (load) load->addForce(object().up() * (Speed * clamp(Timer / TimerMax, 0, 1)));
}

void Items_Ejector::lateFrame() {
  if (CanGet_on) {
    if ((DestroyTimer -= frameTime()) > 0) return;
    UI_fire::Tip(UI_fire::Color_White, "未接触目标", object().place(), 2);
    return end();
  }
  if (!Tag_obj || !Tag_obj->isActive()) return end();

  object().pose(Tag_obj->toWorld(v3), Tag_obj->angle() - Rot_z);
  if (WaitTimer > 0) {
    WaitTimer -= frameTime();
    return;
  }
  an_obj->activate(true);
  if ((Timer -= frameTime()) <= 0 || IsDestroy) end();
}

void Items_Ejector::end() {
  spawnAt(Baozha_obj, object());
  destroy(object());
}
