// Nina, who shouts first and thinks later.
#include <vector>

#include "combat/Effects.h"
#include "combat/aim/Find_TagObj.h"
#include "combat/shots/Bullet_Track.h"
#include "core/Game.h"
#include "hud/UI_fire.h"
#include "party/companions/FootCompanion.h"
#include "party/companions/MotoCompanion.h"

// She runs straight at her target and pummels it. One punch in ten fires the coil of her gauntlet, and stuns.
class Apc_Nina : public FootCompanion {
 public:
  Attack Hit_obj, Hit_obj2;  // a punch, and one that stuns
  Ref<Object> Hitdian;

  void fields(Fields& f) override {
    FootCompanion::fields(f);
    f("Hit_obj", Hit_obj);
    f("Hit_obj2", Hit_obj2);
    f("Hitdian", Hitdian);
  }

  void validate(Problems& problems) override {
    FootCompanion::validate(problems);
    requireStates(problems, "Npc_an", Npc_an, {"Hit"});
  }

 private:
  void timers() override {
    if (!Skill1_on || !hasPassed(Skill1_timer, 0.5f)) return;
    Skill1_on = false;
    play("Wait");
  }

  void fight() override {
    walkInFight("Run");
    if (Skill1_on || Firing || !hasPassed(Skill1_timer, 6)) return;
    Skill1_on = true;
    play("Run");
    dart(object().up() * 2);
  }

  void touching(Object& other) override {
    if (!canStrike(other)) return;
    pause();
    play("Hit");
    (oneIn(10) ? Hit_obj2 : Hit_obj).release(shooter(), *Hitdian);
  }

  bool Skill1_on = false;  // she lunges
  float Skill1_timer = 0;  // toward a lunge, and then toward its end
};
COMPONENT(Apc_Nina);

// It comes in with all four guns, wheels away and comes again, with a flock of missiles now and then. Her team skill
// turns every enemy near her on herself, and she outruns them at double pace.
class Apc_NinaMoto : public MotoCompanion {
 public:
  std::vector<Gun> guns;
  Gun missiles;
  Ref<Object> TeamSkill_obj;  // template: the taunt
  Ref<Object> booster;        // burns at double pace

  void fields(Fields& f) override {
    MotoCompanion::fields(f);
    f("guns", guns);
    f("missiles", missiles);
    f("TeamSkill_obj", TeamSkill_obj);
    f("booster", booster);
  }

  void validate(Problems& problems) override {
    MotoCompanion::validate(problems);
    requireStates(problems, "Npc_an", Npc_an, {"left_top", "right_top", "Wait_top"});
  }

 private:
  static constexpr float kTauntReach = 10, kTurnRate = 120;

  float pace() const { return TeamSkill_timer > 0 ? 2 : 1; }

  void prepare() override {
    MotoCompanion::prepare();
    Hitting = RunAndHit = false;
  }

  void wasHit() override {
    Moto_Behit = true;
    MotoCompanion::wasHit();
  }

  void everySecond() override {
    MotoCompanion::everySecond();
    if (!Game::IsSceneHit_on) ShanXian_value = Game::Boss_on ? float(randomInt(3, 6)) : 3;
  }

  void refreshSpeed() override {
    MotoCompanion::refreshSpeed();
    Speed *= pace();
    turnRate = kTurnRate * pace();
  }

  void teamSkill() override {
    TeamSkill_timer = 15;
    missiles.Hit_cd = missiles.interval;
    spawnAt(TeamSkill_obj, object())->parent(&object());
    if (HitTag != Side::Apc) return;
    for (const Ref<Object>& enemy : object().get<Find_TagObj>().Tag_obj_all())
      if (enemy && distance(enemy->place(), object().place()) <= kTauntReach) taunt(*enemy);
  }

  void taunt(Object& enemy) {
    auto* finder = enemy.find<Find_TagObj>();
    if (!finder) return;
    finder->Taunt_Tag_obj = object();
    if (RoleAttributes* angered = statsOf(enemy)) angered->BeHit_On = true;  // so that even a calm one goes for her
    UI_fire::Tip(UI_fire::Color_Red, "被嘲讽", enemy.place(), 2);
    spawnPrefab("Tip_Find_obj", enemy.place()).parent(&enemy);
  }

  void timers() override {
    expire(Hitting, Hitting_timer, 0.5f);
    expire(Moto_Behit, Moto_Behit_timer, 0.5f);
    if (TeamSkill_timer > 0) TeamSkill_timer -= frameTime();
    booster->activate(pace() > 1);

    const bool isPassOver = hasPassed(RunAndHit_timer, float(RunAndHit_timer_temp));
    if (!isPassOver && (RunAndHit || toTag_V3 <= 10)) return;
    RunAndHit = !RunAndHit;
    RunAndHit_timer = 0;
    RunAndHit_timer_temp = RunAndHit ? randomInt(3, 6) : 2;
  }

  // Stuck, she would rather shoot than turn away.
  void touching(Object&) override {
    if (reversal.isStuck() && reversal.secondsStuck() == 0) RunAndHit = true;
  }

  bool isHeld() const override { return Hitting; }

  void steer() override {
    if (isCircling() && Moto_Fire_timer > 1) {
      Moto_Fire_timer = 0;
      Rot_z += aside(isWithinSightBy(3) ? 20 : 10);
    }
    if (!RunAndHit && !hasOrder()) Rot_z += aside(160);
  }

  void fight() override {
    Moto_Fire_timer += frameTime();
    Firing = RunAndHit && !Moto_Behit && !reversal.Speed_RD;
    const bool isInRange = toTag_V3 <= float(See_Num) / 1.5f;
    if (Firing && isInRange && pointsAtTarget(object(), 20))
      for (Gun& gun : guns) work(gun);

    missiles.cool();
    const bool isLoaded = missiles.Hit_cd >= missiles.interval / (pace() * pace());
    if (isLoaded && isInRange && pointsAtTarget(object(), 60)) launchMissiles();
    if (!Hitting && dodge(ShanXian_value)) play(Rot_temp == 1 ? "left_top" : "right_top");
  }

  void launchMissiles() {
    Hitting = true;
    for (int wave = 0; wave < 3; ++wave) {
      missiles.arm(shooter()).get<Bullet_Track>().Wait_Timer = 0.2f * float(wave);
      missiles.fire(shooter());
    }
  }

  // She leans into every bend, and stands on the foot of the last one.
  void drove() override {
    const float bend = angleBetween(object().angle(), Rot_z);
    if (std::abs(bend) <= 20) return play("Wait_top");
    LeftOrRight = bend > 0 ? 0 : 1;
    stood();
  }
  void stood() override { play(LeftOrRight == 1 ? "right_top" : "left_top"); }

  bool RunAndHit = false;  // she comes in; otherwise she wheels away
  float RunAndHit_timer = 0;
  int RunAndHit_timer_temp = 0;  // s that this pass lasts
  bool Hitting = false;          // she stops to launch her missiles
  float Hitting_timer = 0;
  bool Moto_Behit = false;  // a hit spoils her aim
  float Moto_Behit_timer = 0;
  float Moto_Fire_timer = 0;  // toward the next weave
  float ShanXian_value = 3;   // the speed of a dodge
  float TeamSkill_timer = 0;  // s of double pace left
  int LeftOrRight = 0;
};
COMPONENT(Apc_NinaMoto);
