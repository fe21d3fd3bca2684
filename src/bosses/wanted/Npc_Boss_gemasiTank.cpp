#include "bosses/wanted/WantedBoss.h"
#include "units/Turret.h"

namespace {
constexpr int kSalvos = 4;
constexpr float kSalvoSeconds = 0.5f;
}  // namespace

// Gomez's war chariot. It closes in and circles with its gun hammering; from there it also mortars the spot where its
// prey stands, and empties its missile racks. Whoever keeps his distance is only chased, the faster the angrier it is.
class Npc_Boss_gemasiTank : public WantedBoss {
 public:
  Turret turret;
  Gun gun;
  Skill strike, volley;
  Attack mortarShell;
  Ref<Animator> mortar_an;
  std::array<Attack, 2> missiles;  // one swerves to the left first, the other to the right
  Ref<Object> skill2_hitdian;
  Ref<Animator> skill2_an;

  void fields(Fields& f) override {
    WantedBoss::fields(f);
    f("turret", turret);
    f("gun", gun);
    f("strike", strike);
    f("volley", volley);
    f("mortarShell", mortarShell);
    f("mortar_an", mortar_an);
    f("missiles", missiles);
    f("skill2_hitdian", skill2_hitdian);
    f("skill2_an", skill2_an);
  }

  void validate(Problems& problems) override {
    WantedBoss::validate(problems);
    if (!skill2_hitdian) problems.add("its missiles need a skill2_hitdian");
    requireStates(problems, "mortar_an", mortar_an, {"fire"});
    requireStates(problems, "skill2_an", skill2_an, {"fire"});
  }

 protected:
  void refreshSpeed() override {
    WantedBoss::refreshSpeed();
    Speed *= Rage_power;
  }

  void fight(Object&) override {
    if (strafe()) Firing = true;
    if (reversal.Speed_RD) Firing = false;
    drive(turnRate);
    turret.aim(*this);
    gun.warn(toTag_V3 <= float(See_Num / 2 + 2));
    if (work(gun, Firing)) Firing = false;
    if (begins(strike, Firing)) callStrike();
    workRacks();
  }

  void holdFire() override { gun.cease(); }

 private:
  void callStrike() {
    Firing = false;
    mortar_an->restart("fire");
    instantiate(mortarShell.arm(shooter()), Tag_V3);
  }

  void workRacks() {
    if (salvosLeft == 0 && begins(volley, Firing)) salvosLeft = kSalvos;
    if (salvosLeft == 0 || !hasPassed(skill2_CD, kSalvoSeconds)) return;
    --salvosLeft;
    for (Attack& missile : missiles) missile.release(shooter(), *skill2_hitdian);
    skill2_an->restart("fire");
  }

  int salvosLeft = 0;
  float skill2_CD = 0;
};

COMPONENT(Npc_Boss_gemasiTank);
