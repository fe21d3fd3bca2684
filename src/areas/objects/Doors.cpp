#include "areas/objects/Doors.h"

#include "areas/objects/Fittings.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "engine/sound.h"
#include "hud/UI_fire.h"

COMPONENT(Scene_door);
COMPONENT(Scene_door_ByTagObj);

namespace {

bool isSensed(const Contact& contact) {
  const std::string& tag = contact.object.tag();
  return isPartyTag(tag) || (tag == Tag::Npc && Game::IsFire);
}

bool playerMayUnlock() { return plain().getInt("FeederTask_00011_Save") != 0 || secure().getInt("Items_Key1") >= 1; }

// Tells the player that there is no way out here, at most once in 6 s.
class Scene_door_close : public Component {
 public:
  std::string Text;

  void fields(Fields& f) override { f("Text", Text); }
  void validate(Problems& problems) override { requireTrigger(problems, object()); }

  void contactBegin(const Contact& contact) override {
    if (on || !isPlayer(contact)) return;
    Game::note(Text.empty() ? "无法脱离" : Text);
    on = true;
  }

  void lateFrame() override {
    if (on && hasPassed(timer, 6)) on = false;
  }

 private:
  bool on = false;
  float timer = 0;
};
COMPONENT(Scene_door_close);

// A railing that only people pass. When the hunter does, his party leaves its vehicles and follows.
class Scene_langan : public Component {
 public:
  void validate(Problems& problems) override { problems.require(object().find<Collider>(), "needs a collider"); }

  void started() override {
    object().layer(Layer::Default);
    object().tag(Tag::OnlyHuman);
    object().get<Collider>().trigger(true);
  }

  void contactStay(const Contact& contact) override {
    if (!isPlayer(contact) || Game::Tank_Or_Human != 0 || Game::User_Num != kHunter) return;
    if (plain().getInt("Now_TankOrHuman") != 0) return;
    plain().setInt("Now_TankOrHuman", 1);
    Game::OtherPosReTurn(Game::Player_obj->place());
  }
};
COMPONENT(Scene_langan);

}  // namespace

void Scene_door::fields(Fields& f) {
  f("Need_Num", Need_Num);
  f("door_obj", door_obj);
}

void Scene_door::validate(Problems& problems) {
  requireTrigger(problems, object());
  problems.require(door_obj && object().find<Sprite>(), "needs a door_obj to block the way, and a sprite");
}

void Scene_door::Open() {
  show(true);
  UI_fire::Say_opendoor_on = true;
}

void Scene_door::Close() {
  show(false);
  UI_fire::Say_closedoor_on = true;
}

void Scene_door::show(bool open) {
  if (auto* leaves = object().find<Animator>(); leaves && open != door_obj->trigger())
    leaves->play(open ? "open" : "close");
  door_obj->trigger(open);
  object().get<Sprite>().colour = {1, 1, 1, open ? 0.f : 1.f};
}

void Scene_door::contactBegin(const Contact& contact) {
  const bool player = isPlayer(contact), unlocks = Need_Num == kKey && player && playerMayUnlock();
  // The first to come decides, but whoever has the key need not wait until his companions have gone away.
  if (!isSensed(contact) || (on && (!unlocks || door_obj->trigger()))) return;
  on = Stay = true;
  if (Need_Num == kNone || unlocks) return Open();
  if (Need_Num != kForGood && !(Need_Num == kKey && player)) return;
  Close();
  if (player) Game::note("门锁住了");
}

void Scene_door::contactStay(const Contact& contact) {
  if (!isSensed(contact)) return;
  Stay = true;
  on_timer = 0;
}

void Scene_door::contactEnd(const Contact& contact) {
  if (isUnitTag(contact.object.tag())) Stay = false;
}

void Scene_door::lateFrame() {
  if (Game::ActionStop || !on || Stay || !hasPassed(on_timer, 2)) return;
  on = false;
  Close();
}

void Scene_door_ByTagObj::fields(Fields& f) {
  f("on_TagName", on_TagName);
  f("on_TagName_2", on_TagName_2);
  f("off_TagName", off_TagName);
  f("Door_obj_1", Door_obj_1);
  f("Door_obj_1_Y_on", Door_obj_1_Y_on);
  f("Door_obj_1_Y_off", Door_obj_1_Y_off);
  f("Door_obj_2", Door_obj_2);
  f("Door_obj_2_Y_on", Door_obj_2_Y_on);
  f("Door_obj_2_Y_off", Door_obj_2_Y_off);
  f("Door_obj_all_1", Door_obj_all_1);
  f("Door_obj_all_1_Y_on", Door_obj_all_1_Y_on);
  f("Door_obj_all_1_Y_off", Door_obj_all_1_Y_off);
  f("Door_obj_all_2", Door_obj_all_2);
  f("Door_obj_all_2_Y_on", Door_obj_all_2_Y_on);
  f("Door_obj_all_2_Y_off", Door_obj_all_2_Y_off);
  f("Speed", Speed);
}

void Scene_door_ByTagObj::validate(Problems& problems) {
  requireTrigger(problems, object());
  problems.require(!on_TagName.empty() && !off_TagName.empty() && Speed > 0,
                   "needs on_TagName, off_TagName and a Speed");
}

void Scene_door_ByTagObj::started() { object().layer(Layer::Effect); }

void Scene_door_ByTagObj::ToObj(Collider& other) {
  const std::string& tag = other.object().tag();
  if (tag == on_TagName || tag == on_TagName_2) on_TagName_on = true;
  if (tag != off_TagName) return;
  const RoleAttributes* stats = statsOf(other.object());
  if (!stats || !stats->IsNeutral) off_TagName_on = true;
}

void Scene_door_ByTagObj::lateFrame() {
  if (hasPassed(ReCheck_timer, 3)) on_TagName_on = off_TagName_on = false;
  on = on_TagName_on && off_TagName_on;

  bool moving = slide(Door_obj_1, Door_obj_1_Y_on, Door_obj_1_Y_off);
  moving |= slide(Door_obj_2, Door_obj_2_Y_on, Door_obj_2_Y_off);
  for (const Ref<Object>& panel : Door_obj_all_1) moving |= slide(panel, Door_obj_all_1_Y_on, Door_obj_all_1_Y_off);
  for (const Ref<Object>& panel : Door_obj_all_2) moving |= slide(panel, Door_obj_all_2_Y_on, Door_obj_all_2_Y_off);
  if (auto* motor = object().find<Sound>()) motor->mute = !moving;
}

// True while it has far to go: the twitch at the end of each window makes no noise.
bool Scene_door_ByTagObj::slide(const Ref<Object>& panel, float heightOn, float heightOff) const {
  if (!panel) return false;
  const Vec2 place = panel->localPlace();
  const float goal = on ? heightOn : heightOff;
  if (place.y == goal) return false;
  panel->localPlace({place.x, moveToward(place.y, goal, (on ? Speed : Speed / 3) * frameTime())});
  return frameTime() > 0 && std::abs(place.y - goal) > 0.1f && std::abs(place.y - heightOn) > 0.1f;
}
