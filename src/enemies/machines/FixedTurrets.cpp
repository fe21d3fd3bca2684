// Guns that never leave their place. The giant cannon's own stand in its file.
#include "combat/aim/Find_TagObj.h"
#include "core/Game.h"
#include "enemies/Enemy.h"
#include "units/Battery.h"
#include "units/Turret.h"

namespace {

// A launcher whose four tubes go off one after another. It answers only what it sees: a hit from further off does not
// wake it.
class Npc_paotai_1 : public Enemy {
 public:
  Turret turret;
  Battery tubes;

  void fields(Fields& f) override {
    Enemy::fields(f);
    f("turret", turret);
    f("tubes", tubes);
  }

 protected:
  void faceAtRandom() override {}
  void GetRoleAttributes() override { Fighter::GetRoleAttributes(); }
  void showHelpless() override { tubes.cease(); }
  void chase(Object&) override {
    turret.aim(*this);
    tubes.work(shooter());
    tubes.warn(tubes.secondsToNext() <= 1);
  }
  void rest() override { tubes.cease(); }
  void die() override {
    tubes.cease();
    Enemy::die();
  }
};
COMPONENT(Npc_paotai_1);

// A trap that cannot be destroyed. Its head sweeps to and fro, and stops to fire a burst, wherever it points, when
// somebody steps in front of its base.
class Npc_paotai_3 : public Component {
 public:
  Ref<Object> Paotai_rot;
  Gun gun;  // its `reach` and `cone` are those of the trap, along the `axis` of the base

  void fields(Fields& f) override {
    f("Paotai_rot", Paotai_rot);
    f("gun", gun);
  }
  void validate(Problems& problems) override {
    problems.require(Paotai_rot && object().find<Find_TagObj>(), "it needs the head Paotai_rot and a Find_TagObj");
  }

  void started() override {
    middle = Paotai_rot->angle();
    side = oneIn(2) ? 1 : -1;
    Paotai_rot->angle(sweepEnd());
  }

  void step() override {
    const Ref<Object> target = object().get<Find_TagObj>().Tag_obj;
    if (Game::ActionStop || Game::Dead || !target) return;
    if (gun.bearsOn(target->place() - object().place())) on = true;
    on ? burst() : sweep();
  }

 private:
  static constexpr float kBurstSeconds = 2, kHeatsIn = 6, kCoolsIn = 3;
  static constexpr float kSweepAngle = 60, kSweepRate = 10, kSweepSeconds = 12;

  float sweepEnd() const { return middle + kSweepAngle * side; }

  void burst() {
    gun.cool();
    if (gun.isLoaded() && !Hot_on) gun.fire({.user = object(), .side = Side::Npc});
    if (hasPassed(Hit_timer, kBurstSeconds)) on = false;
    if (hasPassed(Hot_timer, Hot_on ? kCoolsIn : kHeatsIn)) Hot_on = !Hot_on;
  }

  void sweep() {
    if (hasPassed(ToRot_timer, kSweepSeconds)) {
      ToRot_timer = float(randomInt(0, 10));
      side = -side;
    }
    Paotai_rot->angle(turnToward(Paotai_rot->angle(), sweepEnd(), kSweepRate * frameTime()));
  }

  bool on = false;      // a burst is running
  bool Hot_on = false;  // it is too hot to fire
  float middle = 0;     // of the sweep
  float side = 1;       // of the end that it turns to
  float Hit_timer = 0, Hot_timer = 0, ToRot_timer = kSweepSeconds;
};
COMPONENT(Npc_paotai_3);

}  // namespace
