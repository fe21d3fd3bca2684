#pragma once

#include <vector>

#include "combat/Effects.h"
#include "enemies/creatures/Burrow.h"
#include "units/Fighter.h"
#include "units/Turret.h"

// What the desert crocodile and the wanted one have in common. It circles its prey and fires the gun on its back; then
// it dives into the sand, where nothing reaches it, slips under walls and leaves a trail of mines.
template <class Base>
class Crocodile : public Base {
 public:
  Turret turret;
  Gun gun;
  Ref<Object> Behit_top;           // the gun and its mount
  Ref<Object> dilei;               // its mine
  Ref<Object> Effect_sand;         // thrown up where it dives and where it surfaces
  std::vector<Ref<Collider>> box;  // solid only on the surface

  bool Sneak_on = false;  // it dives
  float Skill_timer = 0;  // s on the surface, or under it

  void fields(Fields& f) override {
    Base::fields(f);
    f("turret", turret);
    f("gun", gun);
    f("Behit_top", Behit_top);
    f("dilei", dilei);
    f("Effect_sand", Effect_sand);
    f("box", box);
  }

  void validate(Problems& problems) override {
    Base::validate(problems);
    problems.require(Behit_top && dilei && !box.empty(), "it needs a Behit_top, a dilei and a box");
    requireStates(problems, "Npc_an", this->Npc_an, {"Sneak"});
  }

 protected:
  // A step of the fight. Rage divides its waits and speeds it on under the sand.
  void hunt(float rage) { Sneak_on ? sneak(rage) : circle(rage); }

  void act() override {
    Base::act();
    bury(Sneak_on);
    if (this->stats().IsInWater) Sneak_on = false;
  }

  void rest() override {
    Sneak_on = false;
    if (this->isHome()) return this->play("Wait");
    this->Rot_z = this->headingHome();
    crawl(kHomeTurnRate);
  }

  void holdFire() override { gun.cease(); }

  void alive() override {
    Base::alive();
    expire(Skill_on_return, Skill_on_return_timer, kContactSeconds);
  }

  void showHelpless() override {
    Base::showHelpless();
    Sneak_on = false;
  }

  void touching(Object& other) override { Skill_on_return |= other.tag() == Tag::Scene; }
  void bumped(Object& other) override { touching(other); }
  void parted(Object& other) override { Skill_on_return &= other.tag() != Tag::Scene; }

  void die() override {
    bury(false);
    Behit_top->activate(false);
    Base::die();
  }

 private:
  static constexpr float kSurfaceSeconds = 12, kDiveSeconds = 8, kMineSeconds = 3, kContactSeconds = 3;
  static constexpr float kSneakTurnRate = 80, kHomeTurnRate = 60;

  void crawl(float rate) {
    this->turn(rate);
    this->advance(this->Speed);
    if (!this->BeHitting) this->play("Run");
  }

  void circle(float rage) {
    this->strafe();
    crawl(this->turnRate);
    turret.aim(*this);
    gun.keepFiring(this->shooter(), rage);
    Sneak_on = hasPassed(Skill_timer, kSurfaceSeconds / rage);
  }

  // It feels for the player himself, whoever its target is, and does not come up under a rock.
  void sneak(float rage) {
    const float away = this->toPlayer_V3;
    const float offset = away <= float(this->See_Num / 3) ? 60 : away <= float(this->See_Num / 2) ? 30 : 0;
    this->Rot_z = this->headingTo(this->Tag_V3) + this->aside(offset);
    this->turn(kSneakTurnRate);
    this->advance(this->Speed * rage + 1);
    if (Skill_on_return) return;

    if (hasPassed(dilei_CD, kMineSeconds / rage)) spawnAt(dilei, this->object());
    if (!hasPassed(Skill_timer, kDiveSeconds)) return;
    Sneak_on = false;
    this->Rot_temp = 1 - this->Rot_temp;
  }

  void bury(bool under) {
    if (under == isBuried) return;
    isBuried = under;
    setBuried(this->stats(), under);
    for (const Ref<Collider>& collider : box) collider->trigger(under);
    Behit_top->activate(!under);
    this->play(under ? "Sneak" : "Run");
    spawnAt(Effect_sand, this->object());
  }

  bool isBuried = false;
  bool Skill_on_return = false;  // it touches scenery
  float Skill_on_return_timer = 0, dilei_CD = 0;
};
