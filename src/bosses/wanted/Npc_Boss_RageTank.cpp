#include "bosses/wanted/WantedBoss.h"
#include "hud/UI_fire.h"
#include "units/Turret.h"

namespace {
constexpr float kGunSeconds = 8, kOverheatSeconds = 0.5f, kRepairSeconds = 10;
constexpr float kDashSpeed = 10;
}  // namespace

// A tank whose old computer knows one program, and shows on its screen where in it it is: machine guns, twin cannon, a
// carpet of blasts and a dash. That overheats it, and it mends itself on the spot behind a ring of fire.
class Npc_Boss_RageTank : public WantedBoss {
 public:
  enum class Program { Barrage, Cannon, Overheat, Repair };

  // Three barrels on one side of the turret, which fire light or heavy rounds.
  struct Cluster {
    std::array<Gun, 2> rounds;
    void fields(Fields& f) { f.whole(rounds); }
  };

  Turret turret;
  std::array<Cluster, 2> clusters;
  Gun cannon;
  Attack carpet, ring;
  Ref<Object> Skill5_Bullet;  // the burning ring
  Ref<Object> dashLane, ringMark;
  Ref<Animator> screen_an;

  void fields(Fields& f) override {
    WantedBoss::fields(f);
    f("turret", turret);
    f("clusters", clusters);
    f("cannon", cannon);
    f("carpet", carpet);
    f("ring", ring);
    f("Skill5_Bullet", Skill5_Bullet);
    f("dashLane", dashLane);
    f("ringMark", ringMark);
    f("screen_an", screen_an);
  }

  void validate(Problems& problems) override {
    WantedBoss::validate(problems);
    problems.require(Skill5_Bullet && dashLane && ringMark, "it needs Skill5_Bullet, dashLane and ringMark");
    requireStates(problems, "screen_an", screen_an, {"Barrage", "Cannon", "Overheat", "Repair", "Dead"});
  }

 protected:
  // A part of the program that ends hands over within the same step.
  void fight(Object& target) override {
    steer();
    if (program == Program::Barrage) barrage();
    if (program == Program::Cannon) shell(target);
    if (program == Program::Overheat) overheat();
    if (program == Program::Repair) repair();
  }

  void standDown() override { anchor(false); }
  void holdFire() override {
    cannon.cease();
    dashLane->activate(false);
    ringMark->activate(false);
  }

  void die() override {
    anchor(false);
    screen_an->play("Dead");
    WantedBoss::die();
  }

 private:
  void steer() {
    const int circling = program == Program::Cannon || reversal.Speed_RD ? 0 : strafeAngle();
    Rot_z = headingTo(Tag_V3) + swerve() + aside(float(circling == 90 ? 100 : circling));
    if (program == Program::Barrage || program == Program::Cannon)
      drive(turnRate);
    else
      play("Wait");
    if (program != Program::Repair) turret.aim(*this);
  }

  void barrage() {
    screen_an->play("Barrage");
    for (Cluster& cluster : clusters) work(cluster.rounds[Skill1_temp]);
    if (hasPassed(age, kGunSeconds)) program = Program::Cannon;
  }

  void shell(const Object& target) {
    screen_an->play("Cannon");
    cannon.keepFiring(shooter());
    dashLane->activate(age >= kGunSeconds - 1);
    if (!hasPassed(age, kGunSeconds)) return;
    holdFire();
    if (toTag_V3 <= float(See_Num)) carpet.release(shooter(), target);
    leap(object().up() * kDashSpeed);
    program = Program::Overheat;
  }

  void overheat() {
    screen_an->play("Overheat");
    ringMark->activate(true);
    if (!hasPassed(age, kOverheatSeconds)) return;
    ringMark->activate(false);
    shout("系统过热");
    program = Program::Repair;
  }

  void repair() {
    screen_an->play("Repair");
    anchor(true);
    ring.arm(shooter());
    if (!hasPassed(age, kRepairSeconds / Rage_power)) return;
    anchor(false);
    UI_fire::Tip(UI_fire::Color_Green, "系统修复", object().place(), 2);
    stats().HpUp(toInt(float(stats().Hp_max) * Rage_power / 20));
    Skill1_temp = randomInt(0, 2);
    program = Program::Barrage;
  }

  void anchor(bool isAnchored) {
    Body& body = object().get<Body>();
    body.freezePosition = isAnchored;
    body.velocity = {};
    Skill5_Bullet->activate(isAnchored);
  }

  Program program = Program::Barrage;
  float age = 0;        // s of fighting in this part of the program
  int Skill1_temp = 0;  // the barrage is of light (0) or of heavy (1) rounds
};

COMPONENT(Npc_Boss_RageTank);
