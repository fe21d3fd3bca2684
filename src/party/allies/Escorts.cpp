#include "party/allies/Escorts.h"

#include "areas/objects/Scene_Catch_obj.h"
#include "core/Game.h"
#include "core/view/MainCamera.h"
#include "dialogue/FeederTask_all.h"
#include "dialogue/UI_NpcSay.h"
#include "hud/UI_fire.h"
#include "units/Turret.h"

namespace {
constexpr const char* kGroan = "啊……";
}

COMPONENT(Escort);

void Escort::fields(Fields& f) {
  Fighter::fields(f);
  f("BeCatchSay", BeCatchSay);
}

void Escort::everySecond() {
  Fighter::everySecond();
  toPlayer_V3 = distance(object().place(), Game::Player_Pos);
  if (auto* handle = object().find<Scene_Catch_obj>(); handle && !stats().State_Inaction)
    handle->BeCatchSay = BeCatchSay;
}

void Escort::showHelpless() {
  Fighter::showHelpless();
  Wait_on = false;  // or she would not get up again where she stands
}

void Escort::stride(const std::string& state, float pace) {
  if (!canWalk()) return;
  Wait_on = false;
  turn(turnRate);
  advance(Speed * pace);
  play(state);
}

void Escort::idle(const std::string& pose) {
  if (Wait_on || !hasPassed(Wait_cd, 1)) return;
  Wait_on = true;
  play(pose);
}

int Escort::sightInFight() {
  const bool onFoot = Game::Tank_Or_Human == 1;
  return Game::IsSceneHit_on ? 0 : Game::Boss_on ? (onFoot ? 16 : 18) : (onFoot ? 12 : 16);
}

void Escort::sayGroan() const { UI_NpcSay::SayUnasked(stats().Name, stats().IconName, kGroan); }

void Escort::sink() {
  MainCamera::LookAtSpeaker(object());
  UI_fire::Tip(UI_fire::Color_White, kGroan, object().place(), 2);
  Fighter::die();
}

COMPONENT(Apc_Melica_1);

void Apc_Melica_1::rest() {
  if (!Tag_obj || distance(object().place(), Tag_obj->place()) <= 2.5f) return play("Wait");
  Rot_z = headingTo(Tag_obj->place());
  stride();
}

namespace {

// A scholar in a protective suit. She keeps behind the player, runs from whatever he fights, and lies where she falls.
class Apc_Melissa_1 : public Escort {
  void prepare() override {
    timer = 0;
    stats().Immune_Debuff_Poison = true;
    stats().IsNeutral = false;
  }

  void alive() override {
    RoleAttributes& own = stats();
    if (!own.Immune_Debuff_Poison || float(own.Hp) >= 0.3f * float(own.Hp_max)) return;
    own.Immune_Debuff_Poison = false;
    UI_fire::Tip(UI_fire::Color_White, "啊！防护服！", object().place(), 2);
  }

  bool isEngaged() const override { return Game::IsFire && Tag_obj; }

  void chase(Object&) override {
    if (toTag_V3 > float(See_Num)) return idle();
    Rot_z = headingTo(Tag_V3) - 180;
    stride();
  }

  void rest() override {
    if (toPlayer_V3 <= 2) return idle();
    Rot_z = headingTo(Game::Player_Pos);
    stride();
  }

  void die() override {
    sink();
    stats().IsNeutral = true;
  }
};
COMPONENT(Apc_Melissa_1);

class GoneAfterTalk : public Component {
  void frame() override {
    if (!UI_NpcSay::NpcSay_on) destroy(object());
  }
};
COMPONENT(GoneAfterTalk);

// The huntress, on foot in the sewer under her village. She circles her foe and now and then empties a magazine at it,
// faster and wilder with every shot. When the water ghost is dead she takes her leave.
class Apc_Elia_1 : public Escort {
 public:
  void fields(Fields& f) override {
    Escort::fields(f);
    f("turret", turret);
    f("gun", gun);
    f("Dead_obj", Dead_obj);
  }

  void validate(Problems& problems) override {
    Escort::validate(problems);
    requireStates(problems, "Npc_an", Npc_an, {"Hit"});
    problems.require(turret.Paotai_rot && Dead_obj, "needs a turret and Dead_obj");
  }

 private:
  static constexpr int kQuest = 43, kGhostIsDead = 10, kFarewell = 100226;
  static constexpr float kBurstSeconds = 5, kBurstEndsBeyond = 10;

  void everySecond() override {
    Escort::everySecond();
    See_Num = sightInFight();
  }

  void wasHit() override {
    stats().Canying_on = true;
    if (!oneIn(3)) return;
    dart(object().right() * -aside(1));
    Rot_temp = 1 - Rot_temp;
  }

  void alive() override { expire(Firing, Firing_timer, 0.5f); }
  bool canWalk() const override { return Escort::canWalk() && !Firing; }

  void act() override {
    if (plain().getInt(FeederTask_all::sideKey(kQuest)) == kGhostIsDead) return takeLeave();
    Escort::act();
  }

  // She is out of the fight at once; only her picture stays to say goodbye.
  void takeLeave() {
    MainCamera::LookAtTag(object().place());
    UI_NpcSay::Say(kFarewell);
    turret.Paotai_rot->parent(nullptr);
    turret.Paotai_rot->add<GoneAfterTalk>();
    destroy(object());
  }

  bool isEngaged() const override { return Game::IsFire && Escort::isEngaged() && toPlayer_V3 <= float(See_Num); }

  void chase(Object&) override {
    Wait_on = false;
    Rot_z = headingTo(Tag_V3) + aside(toTag_V3 <= 2 ? 120 : toTag_V3 <= 4 ? 60 : 0);
    stride();
    turret.aim(*this);
    if (Skill_1_on) return burst();

    Skill_1_timer += frameTime();
    if (Skill_1_timer < kBurstSeconds || toTag_V3 > gun.reach) return;
    Skill_1_timer = 0;
    Skill_1_on = true;
  }

  void burst() {
    gun.cool();
    if (canFire(gun)) shoot();
    Skill_1_timer += frameTime();
    if (Skill_1_timer < kBurstSeconds && toTag_V3 <= kBurstEndsBeyond) return;
    Skill_1_timer = 0;
    Skill_1_on = false;
  }

  void shoot() {
    Firing = true;
    Npc_an->restart("Hit");
    Object& shoulders = *turret.Paotai_rot;
    shoulders.angle(shoulders.angle() + randomFloat(-Skill_1_timer, Skill_1_timer));
    gun.fire(shooter());
    gun.Hit_cd = gun.interval * Skill_1_timer / kBurstSeconds;
  }

  void rest() override {
    if (distance(object().place(), Game::Player_Pos) <= 1) return idle();
    Rot_z = headingTo(Game::Player_Pos);
    stride();
    turret.turn(*this, Rot_z, turret.rate);
  }

  void die() override {
    sayGroan();
    instantiate(*Dead_obj, object().place(), object().angle());
    sink();
  }

  Turret turret;
  Gun gun;
  Ref<Object> Dead_obj;

  bool Skill_1_on = false;  // a burst
  float Skill_1_timer = 0;  // s into it, or since the last
  bool Firing = false;      // she stands to shoot
  float Firing_timer = 0;
};
COMPONENT(Apc_Elia_1);

}  // namespace
