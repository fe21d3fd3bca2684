#include "bosses/wanted/WantedBoss.h"
#include "core/randomOffset.h"
#include "enemies/Npc_all.h"

// The bandits' leader is back, at the wheel of a drill with two bits. The longer it has its prey ahead, the faster it
// charges and the worse it turns. It leaves pits behind that hold whoever drives into them, and patches itself up.
class Npc_Boss_BurstDrill : public WantedBoss {
 public:
  std::array<Attack, 2> bits;
  std::array<Ref<Animator>, 2> An_top;
  Attack pit;
  Ref<Object> Effect_track;  // dust
  Ref<Object> repairs;       // sparks, while it mends itself

  void fields(Fields& f) override {
    WantedBoss::fields(f);
    f("bits", bits);
    f("An_top", An_top);
    f("pit", pit);
    f("Effect_track", Effect_track);
    f("repairs", repairs);
  }

  void validate(Problems& problems) override {
    WantedBoss::validate(problems);
    for (const Ref<Animator>& drill : An_top) requireStates(problems, "An_top", drill, {"Wait", "Dead"});
    problems.require(Effect_track && repairs, "it needs Effect_track and repairs");
  }

 protected:
  // While its quest is open it comes back at any time.
  bool staysAway() const override { return plain().getInt(kQuest) < 1 && WantedBoss::staysAway(); }

  void prepared() override {
    WantedBoss::prepared();
    if (staysAway()) return;
    for (int tank = 0; tank < 2; ++tank) call(Npc_all::Npc_tank_10, randomOffset(200, 0.02f));
    for (int bandit = 0; bandit < 3; ++bandit)
      call(Npc_all::Npc_Bandit, {float(randomInt(-50, 50)) / 50, float(randomInt(-200, 200)) / 50});
  }

  void GetRoleAttributes() override {
    const int rage = toInt(Rage_power * 10);
    WantedBoss::GetRoleAttributes();
    AtkUp += rage;
  }

  bool losesSight() const override { return Enemy::losesSight(); }

  void refreshSpeed() override {
    Speed = MoveSpeed_rate * (reversal.Speed_RD ? -reversal.speed : Speed_temp * (1 + clamp(Skill_value / 3, 0, 6)));
  }

  void fight(Object&) override {
    Rot_z = headingTo(Tag_V3) + swerve();
    drive(turnRate * (1 + clamp(2 - Skill_value / 3, 0, 6)));
    Skill_value += pointsAtTarget(object(), 20) ? frameTime() : -frameTime();
    runDrills(true);
    Effect_track->activate(true);
    for (Attack& bit : bits) bit.arm(shooter());
    digPit();
    mend();
  }

  void rest() override {
    runDrills(false);
    Effect_track->activate(!isHome());
    WantedBoss::rest();
  }

  void holdFire() override { repairs->activate(false); }

  void die() override {
    runDrills(false);
    WantedBoss::die();
  }

  void pay() override {
    if (plain().getInt(kQuest) < 1) plain().setInt(kQuest, 2);
    WantedBoss::pay();
  }

 private:
  static constexpr const char* kQuest = "FeederTask_00022_Save";
  static constexpr float kPitSeconds = 10, kRepairsEvery = 30, kHealSeconds = 3;
  static constexpr int kMostHeals = 11;

  void call(const UnitSlot& unit, Vec2 offset) const {
    instantiate(*unit, object().place() + offset, object().angle());
  }

  void runDrills(bool running) {
    for (const Attack& bit : bits) bit.shots->activate(running);
    for (const Ref<Animator>& drill : An_top) drill->play(running ? "Wait" : "Dead");
  }

  void digPit() {
    if (!hasPassed(Skill_1_timer, kPitSeconds)) return;
    pit.release(shooter(), object());
    shout("猎物就乖乖的别动");
  }

  void mend() {
    if (!Skill_2_on) {
      if (!hasPassed(Skill_2_timer, kRepairsEvery)) return;
      shout("要坏了！要坏了！");
      Skill_2_on = true;
      Skill_2_max = 0;
    } else if (hasPassed(Skill_2_timer, kHealSeconds)) {
      const bool isDamaged = stats().Hp < stats().Hp_max;
      if (isDamaged) stats().HpUp(randomInt(300, 500));
      Skill_2_on = isDamaged && ++Skill_2_max < kMostHeals;
    }
    repairs->activate(Skill_2_on);
  }

  float Skill_value = 0;    // s with its prey ahead, less those without
  float Skill_1_timer = 0;  // toward the next pit
  bool Skill_2_on = false;  // it mends itself
  float Skill_2_timer = 0;  // toward the next repairs, or the next heal
  int Skill_2_max = 0;      // heals of these repairs
};
COMPONENT(Npc_Boss_BurstDrill);
