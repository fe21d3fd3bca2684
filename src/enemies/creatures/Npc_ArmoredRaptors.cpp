#include "combat/Effects.h"
#include "enemies/Enemy.h"
#include "units/Footwork.h"
#include "units/Turret.h"

namespace {
constexpr int kSight = 14, kCamouflagedSight = 18;
constexpr float kCamouflagedSpeed = 2.5f;
constexpr float kVisibleSeconds = 20, kCamouflagedSeconds = 30, kProtectedSeconds = 3;
constexpr int kHitsThatReveal = 30, kHealthThatReveals = 500;
}  // namespace

// A raptor with twin guns on its back. It keeps its distance, stands for a burst and moves on. Now and then it fades
// from sight, and sends missiles out of thin air until its time is up or stray fire finds it.
class Npc_ArmoredRaptors : public Enemy {
 public:
  Turret turret;
  Gun Bullet_1, Bullet_2;  // bullets and missiles
  Ref<Object> shimmer;     // where it fades and where it comes back

  void fields(Fields& f) override {
    Enemy::fields(f);
    f("turret", turret);
    f("Bullet_1", Bullet_1);
    f("Bullet_2", Bullet_2);
    f("shimmer", shimmer);
  }

  void validate(Problems& problems) override {
    Enemy::validate(problems);
    requireStates(problems, "Npc_an", Npc_an, {"Hit", "Camouflage_on"});
  }

 protected:
  void prepared() override {
    Enemy::prepared();
    footwork.begin();
    Hit_cd = float(randomInt(0, 3));
    Camouflage_timer = float(randomInt(0, 15));
  }

  void wasHit() override {
    if (!Camouflage_on || Protect_on) return;
    const bool isHurt = stats().Hp < Camouflage_Cancel_BeforeHp - kHealthThatReveals;
    if (++Camouflage_Cancel_temp < kHitsThatReveal && !isHurt) return;
    camouflage(false, 0);
    announce("出现了");
  }

  void showHelpless() override {
    Bullet_1.cease();
    Enemy::showHelpless();
  }

  void refreshSpeed() override {
    Speed = MoveSpeed_rate * (Camouflage_on ? kCamouflagedSpeed : Speed_temp) * (footwork.RD_on ? -1.f : 1.f);
  }

  void alive() override {
    Enemy::alive();
    See_Num = Camouflage_on ? kCamouflagedSight : kSight;
    footwork.pass(Rot_temp);
    if (Camouflage_on && hasPassed(Camouflage_timer, kCamouflagedSeconds)) camouflage(false, randomInt(0, 10));
    expire(Protect_on, Protect_timer, kProtectedSeconds);
  }

  void chase(Object&) override {
    Rot_z = headingTo(Tag_V3) + aside(footwork.keepDistance(toTag_V3, See_Num));
    if (footwork.walks())
      stride();
    else if (Npc_an->state() != "Hit")
      show("Wait");

    turret.aim(*this);
    Bullet_1.warn(footwork.Firing && !Camouflage_on);
    if (Protect_on) return;
    if (Camouflage_on) return launchMissiles();
    if (!footwork.walks()) fireGuns();
    if (hasPassed(Camouflage_timer, kVisibleSeconds)) vanish();
  }

  void rest() override {
    Bullet_1.cease();
    turret.rest(*this);
    if (isHome()) return show("Wait");
    Rot_z = headingTo(Start_v3);
    footwork.RD_on = false;
    if (!footwork.walks()) return show("Wait");
    stride();
  }

  void die() override {
    Bullet_1.cease();
    Enemy::die();
  }

 private:
  void show(const char* state) { play(Camouflage_on ? "Camouflage_on" : state); }
  void announce(const char* what) const { shout(stats().Name + what); }

  void stride() {
    turn(turnRate);
    advance(Speed);
    show("Run");
  }

  void fireGuns() {
    if (!hasPassed(Hit_cd, Bullet_1.interval)) return;
    Bullet_1.fire(shooter());
    play("Hit");
  }

  void launchMissiles() {
    if (!hasPassed(Hit_cd, Bullet_2.interval)) return;
    Bullet_2.fire(shooter());
    Hit_cd = float(randomInt(0, 3));
  }

  void vanish() {
    camouflage(true, randomInt(0, 10));
    Protect_on = true;
    Camouflage_Cancel_temp = 0;
    Camouflage_Cancel_BeforeHp = stats().Hp;
    announce("消失了");
  }

  // Nobody aims at scenery, but it stops shots.
  void camouflage(bool hidden, int headStart) {
    Camouflage_on = hidden;
    Camouflage_timer = float(headStart);
    object().tag(hidden ? Tag::Scene : Tag::Npc);
    stats().CanLock = !hidden;
    spawnAt(shimmer, object());
    show("Wait");
  }

  Footwork footwork;
  float Hit_cd = 0;  // of guns and missiles alike
  bool Camouflage_on = false;
  bool Protect_on = false;  // it has only just vanished: it neither fires nor can be found
  float Camouflage_timer = 0, Protect_timer = 0;
  int Camouflage_Cancel_temp = 0;  // hits since then
  int Camouflage_Cancel_BeforeHp = 0;
};
COMPONENT(Npc_ArmoredRaptors);
