#include "combat/shots/Bullet_Throw.h"
#include "combat/shots/Bullet_Track.h"
#include "enemies/Enemy.h"

namespace {
constexpr float kBurstSeconds = 10, kSeedSeconds = 0.4f, kWarningSeconds = 0.8f;
constexpr int kSeedsInBurst = 3, kLongestHeadStart = 6;
}  // namespace

// A man-eating flower. Rooted to its place, it swells and spits three seeds that drift after their target: poison, or a
// pod of pollen that stuns. What it cannot see it does not answer.
class Npc_Chomper : public Enemy {
 public:
  Attack Bullet_1, Bullet_2;  // the pod and the poison seed
  Ref<Object> Hitdian;

  void fields(Fields& f) override {
    Enemy::fields(f);
    f("Bullet_1", Bullet_1);
    f("Bullet_2", Bullet_2);
    f("Hitdian", Hitdian);
  }

  void validate(Problems& problems) override {
    Enemy::validate(problems);
    problems.require(bool(Hitdian), "it needs a Hitdian");
    requireStates(problems, "Npc_an", Npc_an, {"Swell", "Hit"});
  }

 protected:
  void prepare() override { beginWaiting(); }

  void GetRoleAttributes() override {
    Enemy::GetRoleAttributes();
    BeHit_InOut = false;
  }

  void chase(Object&) override {
    Rot_z = headingTo(Tag_V3);
    turn(turnRate);
    Hit_timer += frameTime();
    if (Npc_an->state() != "Hit") play(Hit_timer >= kBurstSeconds - kWarningSeconds ? "Swell" : "Wait");
    if (Hit_timer < kBurstSeconds || !hasPassed(Hit_cd, kSeedSeconds)) return;
    spit();
    if (++Hit_Max >= kSeedsInBurst) beginWaiting();
  }

  void rest() override { play("Wait"); }

 private:
  void beginWaiting() {
    Hit_Max = 0;
    Hit_timer = float(randomInt(0, kLongestHeadStart + 1));
  }

  void spit() {
    Npc_an->restart("Hit");
    HalfAngle spread = HalfAngle::of(Hitdian->angle());
    spread.z += float(randomInt(-50, 50)) / 100;
    Object& seed = (oneIn(3) ? Bullet_1 : Bullet_2).release(shooter(), *Hitdian);
    seed.angle(spread.angle());

    Bullet_Track& flight = seed.get<Bullet_Track>();
    flight.Speed = float(randomInt(2, 4));
    flight.Dead_timer = float(randomInt(20, 50)) / 10;
    if (auto* lob = seed.find<Bullet_Throw>()) {
      lob->speed = float(randomInt(3, 6));
      lob->Dead_timer = float(randomInt(5, 30)) / 10;
    }
  }

  float Hit_timer = 0;  // toward the next burst
  float Hit_cd = 0;     // toward its next seed
  int Hit_Max = 0;      // seeds of this burst so far
};

COMPONENT(Npc_Chomper);
