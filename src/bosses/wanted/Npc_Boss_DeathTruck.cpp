#include "bosses/wanted/WantedBoss.h"
#include "core/Game_EventTimer.h"
#include "core/view/MainCamera.h"
#include "enemies/machines/Machine.h"
#include "engine/sound.h"

// The driverless truck of the old highway. It circles its prey at a distance, backs away from whoever comes close and
// fires once a second. Its forklifts share its anger, and live exactly as long as it does.
class Npc_Boss_DeathTruck : public WantedBoss {
 public:
  // For the forklifts. Both follow the truck's own, and begin anew with every truck.
  static inline bool Dead = false;
  static inline bool BeHit_InOut = false;  // a forklift that is hit sets it too

  Turret turret;
  Gun gun;

  void fields(Fields& f) override {
    WantedBoss::fields(f);
    f("turret", turret);
    f("gun", gun);
  }

 protected:
  void prepare() override {
    Dead = BeHit_InOut = false;
    WantedBoss::prepare();
  }

  void GetRoleAttributes() override {
    Enemy::BeHit_InOut = BeHit_InOut;
    WantedBoss::GetRoleAttributes();
  }

  void alive() override {
    WantedBoss::alive();
    BeHit_InOut = Enemy::BeHit_InOut;
  }

  void introduce() override {
    say(sighting);
    MainCamera::LookAtTag(object().place());
    showOverhead(load("Prefabs/Tip_Find_obj"));
  }

  void fight(Object&) override {
    Rot_z = headingTo(Tag_V3) + swerve();
    if (toTag_V3 <= float(See_Num / 3))
      reversal.Speed_RD = true;
    else if (toTag_V3 <= float(See_Num / 2) && !reversal.Speed_RD)
      Rot_z += aside(90);
    drive(turnRate);
    turret.aim(*this);
    gun.keepFiring(shooter());
  }

  void holdFire() override { gun.cease(); }

  void die() override {
    Dead = true;
    WantedBoss::die();
  }
};

// Shot to pieces, it stands for ten seconds and starts again as good as new.
class Npc_forklift1 : public ArmedCar {
 public:
  void validate(Problems& problems) override {
    ArmedCar::validate(problems);
    requireStates(problems, "Npc_an", Npc_an, {"Broken"});
  }

 protected:
  void prepared() override {
    ArmedCar::prepared();
    if (Game_EventTimer::Boss_DeathTruck_Timer > 0) destroy(object());
  }

  void GetRoleAttributes() override {
    BeHit_InOut = Npc_Boss_DeathTruck::BeHit_InOut;
    ArmedCar::GetRoleAttributes();
  }

  void wasHit() override { Npc_Boss_DeathTruck::BeHit_InOut = true; }

  void alive() override {
    ArmedCar::alive();
    if (Npc_Boss_DeathTruck::Dead) stats().Hp = 0;
  }

  void workGun() override {
    gun.warn(toTag_V3 <= float(See_Num));
    work(gun, Firing);
  }

  void die() override {
    if (!Npc_Boss_DeathTruck::Dead) return breakDown();
    UnDead_on = true;
    ArmedCar::die();
  }

  void whileDead() override {
    if (UnDead_on) return;
    if (Npc_Boss_DeathTruck::Dead) return die();
    object().tag(Tag::Npc);  // its stats would take it for a wreck
    if (hasPassed(UnDead_timer, kRestartSeconds)) restart();
  }

 private:
  static constexpr float kRestartSeconds = 10;

  void breakDown() {
    Dead = true;
    holdFire();
    play("Broken");
    report("回路损坏！", "part_broken");
  }

  void restart() {
    Dead = false;
    stats().Hp = stats().Hp_max;
    play("Wait");
    report("回路重新启动！", "forklift_restart");
  }

  void report(const std::string& text, const std::string& clip) const {
    shout(text, 1);
    sound::playAt(clip, object().place());
  }

  bool UnDead_on = false;  // it has gone with the truck
  float UnDead_timer = 0;
};

COMPONENT(Npc_Boss_DeathTruck);
COMPONENT(Npc_forklift1);
