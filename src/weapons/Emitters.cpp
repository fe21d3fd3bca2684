// Special equipment that gives off beams, jets, bolts or a field.
#include <algorithm>

#include "combat/hit/RoleAttributes.h"
#include "combat/shots/Bullet_Thunder.h"
#include "core/Pacing.h"
#include "core/view/ShakeCamera.h"
#include "vehicles/Player.h"
#include "weapons/Player_SeUse.h"

namespace {

// A laser from each muzzle, longer at higher levels; they shove the tank back while they burn.
class TwinBeam : public Player_SeUse {
  static constexpr float kTick = 0.2f;
  std::vector<Ref<Object>> beams;
  float se_5_cd = 0;

  void pattern() override {
    if (requested() && CanFire && Use_OK) launchAndPay();
    CanFire = beams.empty() || std::ranges::count(beams, nullptr) > 0;
    if (CanFire) return;
    for (std::size_t i = 0; i < beams.size(); ++i) {
      Shots->payload("Beam").arm(*beams[i], shooter());
      holdAt(*beams[i], *Hitdian[i]);
    }
    Player::Hitting = true;
    if (hasPassed(se_5_cd, kTick)) recoil(Recoil);
  }

  void launch() override {
    clearPattern();
    for (const Ref<Object>& muzzle : Hitdian) {
      beams.push_back(ignite("Beam", *muzzle, beamTicks() * kTick));
      Fire_Effect(*muzzle);
    }
  }

  void clearPattern() override {
    for (const Ref<Object>& beam : beams) destroy(beam);
    beams.clear();
  }
};
COMPONENT(TwinBeam);

// The rear jet lights first and pushes the tank on; then the stronger front jet drives it back.
class TwinJets : public Player_SeUse {
  Ref<Object> front, rear;
  float se_19_cd = 0;

  void pattern() override {
    if (requested() && CanFire && Use_OK) launchAndPay();
    CanFire = !front && !rear;
    if (!CanFire) Player::Hitting = true;

    if (rear) {
      holdAt(*rear, *Hitdian[1]);
      recoil(-0.03f);
      if (!front && hasPassed(se_19_cd, beamTicks() * 0.1f)) {
        front = ignite("Front", *Hitdian[0], beamTicks() * 0.2f);
        Fire_Effect(*Hitdian[0]);
        ShakeCamera::quake(100);
      }
    }
    if (front) {
      holdAt(*front, *Hitdian[0]);
      recoil(0.1f);
    }
  }

  void launch() override {
    se_19_cd = 0;
    rear = ignite("Rear", *Hitdian[1], beamTicks() * 0.3f);
    Fire_Effect(*Hitdian[1]);
  }

  void clearPattern() override {
    destroy(front);
    destroy(rear);
  }
};
COMPONENT(TwinJets);

// Equipment that runs for as long as its button is on.
class Switched : public Player_SeUse {
 public:
  void fields(Fields& f) override {
    Player_SeUse::fields(f);
    f("Running_obj", Running_obj);
  }

 protected:
  virtual void run() = 0;
  float timer = 1;  // toward its next pulse; a second of that has passed when it is switched on

  void pattern() override {
    CanFire = Use_OK;
    if (!Use_OK) requested() = false;
    if (!requested()) return clearPattern();
    Running_obj->activate(true);
    run();
  }

  void clearPattern() override {
    Running_obj->activate(false);
    timer = 1;
  }

 private:
  Ref<Object> Running_obj;  // seen while it runs
};

// Hastens everything that the tank does, and wears itself out doing so.
class TimeAccelerator : public Switched {
 public:
  void fields(Fields& f) override {
    Switched::fields(f);
    f("se_12_an", se_12_an);
  }

 private:
  Ref<Animator> se_12_an;  // its lamp

  void pattern() override {
    Switched::pattern();
    se_12_an->play(requested() ? "Se-12_Light_on" : "Se-12_Light_off");
  }

  void run() override {
    if (!hasPassed(timer, 1)) return;
    wear(randomInt(2, 5));
    constexpr float kSeconds = 1.5f;
    const std::string name = shooter().name;
    RoleAttributes& stats = tank().stats();
    stats.MoveSpeedUp(0.5f, kSeconds, name);
    stats.RotSpeedUp(0.5f, kSeconds, name);
    stats.WeaponCD(0.2f, kSeconds, name);
    stats.SpecialWeaponCD(0.2f, kSeconds, name);
    stats.AuxiliaryDeviceCD(0.2f, kSeconds, name);
  }
};
COMPONENT(TimeAccelerator);

// Strikes the target again and again, or whatever stands between.
class LightningEmitter : public Switched {
 public:
  void fields(Fields& f) override {
    Switched::fields(f);
    f("Bolt", Bolt);
    f("Period", Period);
  }

 private:
  Ref<Bullet_Thunder> Bolt;
  float Period = 2;

  void run() override {
    timer += frameTime();
    if (timer < Period * Cd_change || !hasTargetInRange()) return;
    timer = 0;
    refreshShot();
    arm();

    Object& emitter = *Hitdian.front();
    emitter.face(Tag_obj->place());
    const auto between = firstInLine(emitter, distance(emitter.place(), Tag_obj->place()));
    const Vec2 place = scattered(between ? between->point : Tag_obj->place(), 1);
    Bolt->Hit_obj = instantiate(Shots->piece("Hit"), place, object().angle());
    --shells();
  }
};
COMPONENT(LightningEmitter);

}  // namespace
