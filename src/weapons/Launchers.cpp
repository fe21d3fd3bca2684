// Special equipment that launches, throws or calls down something in a way of its own.
#include <algorithm>

#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/hit/Hit_Obj.h"
#include "combat/hit/RoleAttributes.h"
#include "combat/shots/Bullet_Track.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/behaviours/Lifetimes.h"
#include "core/view/ShakeCamera.h"
#include "vehicles/Player.h"
#include "weapons/Player_SeUse.h"

namespace {

// Marks the target, wherever the turret points; the mark turns into the strike. Under a roof it uses the piece
// "Indoors", if it has one.
class MarkedStrike : public Player_SeUse {
  bool isReady() const override { return hasTargetInRange(); }

  void launch() override {
    Object& mark = Shots->release("Mark", *Tag_obj);
    Object* indoors = Shots->object().child("Indoors");
    if (!indoors) return;
    if (Game::InSide_on)
      mark.get<DestroyAdd2>().Add_obj = indoors;
    else
      ShakeCamera::quake(30);
  }
};
COMPONENT(MarkedStrike);

// Lobs a bomb in an arc that ends where the target stands now.
class BombLauncher : public Player_SeUse {
 protected:
  Bullet_Track& lob() {
    Fire_Effect(*Hitdian.front());
    Object& bomb = Shots->release("Fly", *Hitdian.front());
    if (Game::InSide_on) destroy(bomb.get<Buff_EarthquakeUp>());  // under a roof it flies flat
    return bomb.get<Bullet_Track>();
  }

  void launch() override {
    Bullet_Track& bomb = lob();
    if (!Game::InSide_on) bomb.Dead_Range = distance(object().place(), Tag_obj->place());
  }
};
COMPONENT(BombLauncher);

// Its slow ball goes for a mark on the ground, not for the target.
class BallThrower : public BombLauncher {
  void launch() override {
    Object& mark = instantiate(load("Prefabs/ThrowTagPos_obj"), Tag_obj->place(), object().angle());
    Bullet_Track& ball = lob();
    ball.Tag_obj = mark;
    ball.Dead_Range = distance(Hitdian.front()->place(), mark.place());
    mark.get<DestroyByInTown>().StartTag_obj = ball.object();
    destroy(mark, Use_DeadTimer);
  }
};
COMPONENT(BallThrower);

// On the next three a muzzle shows the missile that is ready in it, and is hidden while it is empty.

// Two rails that fire in turn and share one loader.
class RailLauncher : public Player_SeUse {
  int se_9_temp = 0;  // the next rail
  float se_9_cd = 2;

  bool isLoaded(int rail) const { return Hitdian[rail]->ownActive(); }
  bool isReady() const override { return Player_SeUse::isReady() && (isLoaded(0) || isLoaded(1)); }

  void launch() override {
    if (!isLoaded(se_9_temp)) se_9_temp = 1 - se_9_temp;
    Object& missile = Shots->release("Fly", *Hitdian[se_9_temp]);
    if (statsOf(Tag_obj)) missile.get<Hit_Obj>().Tag_Obj = Tag_obj;  // at a mere spot it hits whoever is there
    Hitdian[se_9_temp]->activate(false);
    se_9_temp = 1 - se_9_temp;
  }

  void pattern() override {
    Player_SeUse::pattern();
    for (const int rail : {1, 0}) {
      if (shells() < 1) Hitdian[rail]->activate(false);
      const int inStore = shells() - int(isLoaded(1 - rail));
      if (!isLoaded(rail) && inStore > 0 && hasPassed(se_9_cd, Cd_Max)) Hitdian[rail]->activate(true);
    }
  }
};
COMPONENT(RailLauncher);

// Empties its tubes straight ahead for one shell, rests, and fills them again one by one.
class RocketSalvo : public Player_SeUse {
  std::size_t se_11_temp = 0;  // the next tube
  bool se_11_wait = false;     // it is reloading
  float se_11_waitCd = 0, se_11_cd = 0;

  void pattern() override {
    CanFire = Use_OK && !se_11_wait;
    if (requested() && !se_11_wait)
      fireSalvo();
    else if (se_11_wait && shells() > 0)
      reload();
  }

  void fireSalvo() {
    if (!CanFire || se_11_temp >= Hitdian.size()) {
      se_11_temp = Hitdian.size();
      se_11_wait = true;
      return payForLaunch();
    }
    if (!hasPassed(se_11_cd, 0.2f * Cd_change)) return;
    beginShot();
    arm();
    Shots->release("Fly", *Hitdian[se_11_temp]);
    recoil(Recoil);
    Hitdian[se_11_temp++]->activate(false);
  }

  void reload() {
    requested() = false;
    se_11_waitCd += frameTime();
    if (se_11_waitCd < Cd_Max * 0.5f) return;
    if (se_11_temp == 0) {
      se_11_waitCd = 0;
      se_11_wait = false;
    } else if (hasPassed(se_11_cd, 0.2f * Cd_change)) {
      Hitdian[--se_11_temp]->activate(true);
    }
  }
};
COMPONENT(RocketSalvo);

// Fires as fast as the button is pressed, from a magazine that refills by one missile in six seconds.
class MagazineLauncher : public Player_SeUse {
  static constexpr float kReload = 6;
  int se_18_temp = 0;  // missiles in the magazine
  float se_18_cd = kReload;

  bool isReady() const override { return Player_SeUse::isReady() && se_18_temp > 0; }
  void clearPattern() override { se_18_temp = int(Hitdian.size()); }

  void launch() override {
    const Object& tube = *Hitdian[--se_18_temp];
    Fire_Effect(tube);
    Shots->release("Fly", tube);
    if (se_18_temp == 0) tank().Fire_Weapon_WaitCd[PosID] = kReload * Cd_change - se_18_cd;
  }

  void pattern() override {
    Player_SeUse::pattern();
    if (se_18_temp < std::ssize(Hitdian) && hasPassed(se_18_cd, kReload * Cd_change)) ++se_18_temp;
    se_18_temp = std::min(se_18_temp, shells());
    for (int i = 0; i < std::ssize(Hitdian); ++i) Hitdian[i]->activate(i < se_18_temp);
  }
};
COMPONENT(MagazineLauncher);

// A ragged volley of twelve rockets round the target. It costs its shell even when it is cut short.
class MeteorVolley : public Player_SeUse {
  static constexpr int kRockets = 12;
  int se_16_temp = 0;          // fired so far
  std::size_t se_16_roll = 0;  // the next tube
  float se_16_cd = 0;

  void pattern() override {
    CanFire = hasTargetInRange();
    if (CanFire && requested() && hasPassed(se_16_cd, 0.2f * Cd_change)) {
      se_16_cd = Cd_change * 0.02f * float(randomInt(0, 10));
      beginShot();
      arm();
      Shots->release("Fly", *Hitdian[se_16_roll]);
      se_16_roll = (se_16_roll + 1) % Hitdian.size();
      ++se_16_temp;
    }
    if (se_16_temp < kRockets && (CanFire || se_16_temp == 0)) return;
    se_16_temp = 0;
    payForLaunch();
  }
};
COMPONENT(MeteorVolley);

// Five seconds from the press to the launch, and nothing stops the countdown. The warhead comes down on the spot where
// the target stood at the press.
class WarheadSilo : public Player_SeUse {
 public:
  void fields(Fields& f) override {
    Player_SeUse::fields(f);
    f("se_20_an", se_20_an);
    f("Bullet_se_20_obj", Bullet_se_20_obj);
  }

 private:
  Ref<Animator> se_20_an;
  Ref<Object> Bullet_se_20_obj;  // steam and glare of the countdown
  Vec2 Bullet_se_20_TagPos;
  bool se_20_on = false, se_20_wait = false;  // counting down; cooling off
  float se_20_cd = 0, se_20_waitCd = 0;

  void pattern() override {
    CanFire = Use_OK && Tag_obj && InSee && !se_20_wait;
    if (!se_20_on && CanFire && requested()) {
      se_20_on = true;
      se_20_cd = 0;
      Bullet_se_20_TagPos = Tag_obj->place();
      se_20_an->play("ToOff");
    }
    if (se_20_on) countDown();
    if (requested()) return;
    if (se_20_wait && hasPassed(se_20_waitCd, Cd_Max * Cd_change)) se_20_wait = false;
    se_20_an->play(shells() >= 1 && !se_20_wait ? "On" : "Off");
  }

  void countDown() {
    Player::Hit_Waitting = true;
    if (se_20_cd >= 1) {
      Bullet_se_20_obj->activate(true);
      ShakeCamera::tremble(100);
    }
    if (hasPassed(se_20_cd, 5)) launchAndPay();
  }

  void launch() override {
    clearPattern();
    se_20_wait = Game::IsApcSkill_on = true;
    Fire_Effect(*Hitdian.front());
    instantiate(Shots->piece("Warhead"), Bullet_se_20_TagPos, Hitdian.front()->angle());
    ShakeCamera::quake(30);
  }

  void clearPattern() override {
    Bullet_se_20_obj->activate(false);
    se_20_on = false;
  }
};
COMPONENT(WarheadSilo);

}  // namespace
