#include "bosses/story/StoryBoss.h"
#include "combat/fields/Bullet_Imprisonment.h"
#include "core/view/Markers.h"
#include "party/Game_Hunter.h"
#include "units/Turret.h"

// The lord of the raiders' yard hunts in a war car. Its two hooks nail their catch to the ground and are reeled in
// again without it; two machine guns and weaving missiles see to the rest. Beaten, he clears off in his own smoke.
class Npc_Boss_Nilotes : public StoryBoss {
 public:
  // One side's winch. Its hook lies on the car until it is thrown.
  struct Winch {
    Ref<Object> Hitdian;  // with the chain
    Ref<Object> Sprite;   // the hook at rest
    Ref<Animator> an;
    Ref<Object> aimLine;
    float timer = 0;  // since it was last thrown, or reeled in

    Ref<Object> hook;  // while it is out

    void fields(Fields& f) {
      f("Hitdian", Hitdian);
      f("Sprite", Sprite);
      f("an", an);
      f("aimLine", aimLine);
      f("timer", timer);
    }
  };

  Turret turret;
  Attack hook;
  std::vector<Winch> winches;
  Ref<Object> Smoke_obj;
  Gun guns, missiles, lateMissiles;
  std::vector<Line> praise;  // his last words to somebody after his own heart

  void fields(Fields& f) override {
    StoryBoss::fields(f);
    f("turret", turret);
    f("hook", hook);
    f("winches", winches);
    f("Smoke_obj", Smoke_obj);
    f("guns", guns);
    f("missiles", missiles);
    f("lateMissiles", lateMissiles);
    f("praise", praise);
  }

  void validate(Problems& problems) override {
    StoryBoss::validate(problems);
    problems.require(turret.Paotai_rot && Smoke_obj, "it needs a turret and a Smoke_obj");
    for (const Winch& winch : winches) {
      problems.require(winch.Hitdian && winch.Hitdian->find<Line_SetTag>(), "a winch's Hitdian needs a Line_SetTag");
      problems.require(winch.Sprite && winch.aimLine, "a winch needs a Sprite and an aimLine");
      requireStates(problems, "a winch's an", winch.an, {"fire"});
    }
  }

  void destroyed() override {
    for (const Winch& winch : winches) destroy(winch.hook);
  }

 private:
  static constexpr float kHookCone = 20, kReach = 10, kHoldSeconds = 3;
  static constexpr float kSmokeSeconds = 20, kClearSeconds = 30;
  static constexpr int kWickedness = -50;

  void fight(Object&) override {
    steer();
    drive(turnRate);
    turret.aim(*this);
    for (Winch& winch : winches) workWinch(winch);
    if (hasPassed(Skill_2_timer, Skill_2_on ? kSmokeSeconds : kClearSeconds)) Skill_2_on = !Skill_2_on;
    Smoke_obj->activate(Skill_2_on);

    const bool bears = guns.bearsOn(Tag_V3 - object().place());
    guns.warn(bears);
    missiles.warn(bears && missiles.Hit_cd >= wait() - 1);
    if (!bears) return;
    work(guns);
    missiles.cool();
    if (missiles.Hit_cd < wait()) return;
    missiles.fire(shooter());
    lateMissiles.fire(shooter());
  }

  float wait() const { return 8 - Rage_power; }  // for a throw, and for a volley

  void steer() {
    Rot_z = headingTo(Tag_V3) + swerve();
    if (reversal.Speed_RD || toTag_V3 > float(See_Num / 2)) return;
    if (toTag_V3 > float(See_Num / 4))
      Rot_z += aside(toTag_V3 > float(See_Num / 3) ? 10 : 15);
    else
      reversal.request();
  }

  void workWinch(Winch& winch) {
    winch.timer += frameTime();
    if (winch.hook)
      reelIn(winch);
    else
      aim(winch);
    winch.Sprite->activate(!winch.hook);
  }

  void aim(Winch& winch) {
    const bool bears =
        toTag_V3 < kReach && isWithinAngle(object().up(), Tag_V3 - turret.Paotai_rot->place(), kHookCone);
    winch.aimLine->activate(bears && winch.timer >= wait() - 1);
    if (!bears || winch.timer < wait()) return;
    winch.timer = 0;
    winch.aimLine->activate(false);
    winch.an->play("fire");
    winch.hook = hook.release(shooter(), *winch.Hitdian);
    winch.Hitdian->get<Line_SetTag>().EndTag_obj = winch.hook;
  }

  void reelIn(Winch& winch) {
    if (winch.timer < Rage_power + kHoldSeconds) return;
    if (auto* grip = winch.hook->find<Bullet_Imprisonment>()) return destroy(*grip);  // it lets go first
    const Vec2 home = winch.Hitdian->place(), way = home - winch.hook->place();
    winch.hook->move(way * clamp(20 * frameTime(), 0, 1));
    if (distance(winch.hook->place(), home) > 1) return;
    winch.timer = float(randomInt(0, 5));
    destroy(winch.hook);
  }

  void holdFire() override {
    guns.cease();
    missiles.cease();
    for (const Winch& winch : winches) winch.aimLine->activate(false);
  }

  void standDown() override {
    for (const Winch& winch : winches) {
      destroy(winch.hook);
      winch.Sprite->activate(true);
    }
  }

  void die() override {
    if (Game_Hunter::Hunter_GaE <= kWickedness) lastWords = praise;
    StoryBoss::die();
  }

  bool Skill_2_on = false;  // he drives in smoke
  float Skill_2_timer = 0;
};
COMPONENT(Npc_Boss_Nilotes);
