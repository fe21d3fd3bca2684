// The digging crew's tunnel through the mountains of Lado, and what they dig up.
#include "combat/Effects.h"
#include "core/Game.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/Enemy.h"
#include "enemies/Npc_all.h"
#include "hud/UI_fire.h"

namespace {

// Shows how far the diggers have come. Where the ground gave way under one of them, something else comes out of it.
class Map_Kushatlo : public Component {
 public:
  Ref<Object> Scene_Lado_MountainRange1_Task_obj1;  // before the black rock is broken
  Ref<Object> Scene_Lado_MountainRange1_Task_obj2;  // while they dig on behind it
  Ref<Object> Apc_Swallowed_1_Pos;

  void fields(Fields& f) override {
    f("Scene_Lado_MountainRange1_Task_obj1", Scene_Lado_MountainRange1_Task_obj1);
    f("Scene_Lado_MountainRange1_Task_obj2", Scene_Lado_MountainRange1_Task_obj2);
    f("Apc_Swallowed_1_Pos", Apc_Swallowed_1_Pos);
  }

  void started() override { showProgress(0); }

  void step() override {
    if (Game::ActionStop || !hasPassed(timer, 3)) return;
    showProgress(kOutOfSight);
    if (Apc_Swallowed_1_Pos && stage() == kThrough - 1 && isWithin(kHoleReach, *Apc_Swallowed_1_Pos)) letOut();
  }

 private:
  static constexpr const char* kQuest = "FeederTask_00042_Save";
  static constexpr int kBroken = 4, kThrough = 7, kSomethingRanPast = 100182;
  static constexpr float kHoleReach = 6, kOutOfSight = 12;

  static int stage() { return plain().getInt(kQuest); }
  static bool isWithin(float reach, const Object& thing) { return distance(Game::Player_Pos, thing.place()) <= reach; }

  // The work of a night is done where nobody is looking.
  void showProgress(float unseenBeyond) {
    const auto show = [&](const Ref<Object>& part, bool shown) {
      if (part && (unseenBeyond == 0 || !isWithin(unseenBeyond, *part))) part->activate(shown);
    };
    show(Scene_Lado_MountainRange1_Task_obj1, stage() < kBroken);
    show(Scene_Lado_MountainRange1_Task_obj2, stage() >= kBroken && stage() < kThrough);
  }

  void letOut() {
    const Vec2 hole = Apc_Swallowed_1_Pos->place();
    plain().setInt(kQuest, kThrough);
    UI_NpcSay::Say(kSomethingRanPast);
    MainCamera::LookAtTag(hole);
    instantiate(*Npc_all::Apc_Swallowed_1, hole);
  }

  float timer = 0;
};
COMPONENT(Map_Kushatlo);

// Nobody knows what it is. It can hardly be hit, runs squeaking from whoever comes near, and is under the ground again
// after half a minute.
class Apc_Swallowed_1 : public Enemy {
 public:
  Ref<Object> Say_obj;  // its squeak

  void fields(Fields& f) override {
    Enemy::fields(f);
    f("Say_obj", Say_obj);
  }

 protected:
  void prepared() override {
    Enemy::prepared();
    stats().IsKeepFight = stats().IsImmune_Debuff = true;
  }

  void everySecond() override {
    Enemy::everySecond();
    Rot_value = float(randomInt(-40, 40));
  }

  void alive() override {
    Enemy::alive();
    stats().InSmoke_tiemr = 100;
  }

  void chase(Object&) override {
    Rot_z = headingTo(Tag_V3) + Rot_value + 180;
    turn(turnRate);
    if (!BeHitting) {
      play(movingState);
      advance(Speed);
      stats().Canying_on = true;
    }
    Say_timer += frameTime();
    if (Say_timer >= 3) squeak();
    if (hasPassed(Out_timer, 30)) die();
  }

  void rest() override { play("Wait"); }

 private:
  void squeak() {
    Say_timer = float(randomInt(0, 2));
    UI_fire::Tip(UI_fire::Color_White, "叽！", object().place(), 2);
    spawnAt(Say_obj, object());
    object().get<Body>().velocity += object().right() * float(randomInt(-4, 4));
  }

  float Rot_value = 0;  // it runs in a wavy line
  float Say_timer = 0, Out_timer = 0;
};
COMPONENT(Apc_Swallowed_1);

}  // namespace
