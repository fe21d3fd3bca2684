// Kalan, who is bored by everything that is further off than her blades reach.
#include <array>

#include "combat/Effects.h"
#include "combat/fields/Bullet_ToTip.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/hit/Hit_Obj.h"
#include "core/Game.h"
#include "core/randomOffset.h"
#include "party/companions/FootCompanion.h"
#include "party/companions/MotoCompanion.h"

namespace {

// Her two blades, which cut in turn.
struct Blades {
  std::array<Attack, 2> Hit_obj;
  Ref<Object> Hitdian;
  int Hit_Roll = 0;  // the one that cut last

  void fields(Fields& f) {
    f("Hit_obj", Hit_obj);
    f("Hitdian", Hitdian);
  }

  void cut(const Shooter& shooter, Animator& body) {
    Hit_Roll = 1 - Hit_Roll;
    body.play(join("Hit", Hit_Roll));
    Hit_obj.at(Hit_Roll).release(shooter, *Hitdian).parent(Hitdian.get());
  }

  static float headStart() { return float(randomInt(0, 25)) * 0.01f; }  // on the pause after a cut
};

}  // namespace

// She sprints in and cuts, whirls with both blades out, and now and then blinks round a small foe from blow to blow.
class Apc_Kalan : public FootCompanion {
 public:
  Blades blades;
  Attack whirl;  // a child of hers
  Attack LockHit_Hit_obj;
  Ref<Object> blinkFlash;

  void fields(Fields& f) override {
    FootCompanion::fields(f);
    blades.fields(f);
    f("whirl", whirl);
    f("LockHit_Hit_obj", LockHit_Hit_obj);
    f("blinkFlash", blinkFlash);
  }

  void validate(Problems& problems) override {
    FootCompanion::validate(problems);
    requireStates(problems, "Npc_an", Npc_an, {"Hit0", "Hit1", "Skill"});
  }

 private:
  void wasHit() override {
    if (Firing) return;
    pause();
    dart(sidestep(3));
  }

  void showHelpless() override {
    FootCompanion::showHelpless();
    standDown();
  }

  // She does not let herself be cornered.
  void timers() override {
    if (Firing || stats().State_Inaction || !stats().IsStay_SceneAndSceneBian_on) return;
    if (!Game::IsFire || Game::Safe_on) return;
    pause();
    leap(object().right() * float(randomInt(-5, 5)));
  }

  void atWork() override {
    standDown();
    FootCompanion::atWork();
  }

  void rest() override {
    standDown();
    FootCompanion::rest();
  }

  void standDown() {
    whirl.shots->activate(false);
    Npc_an->speed = 1;
  }

  void fight() override {
    closeIn();
    whirl.shots->activate(Skill_on);
    if (Skill_on)
      spin();
    else
      Skill_on = isDue(Skill_timer, 10, toTag_V3 <= 3);
    blinkOn();
  }

  void closeIn() {
    const float pace = isHeld() || hasOrder() || toTag_V3 < 2 ? 1 : toTag_V3 < 3 ? 2 : 3;
    Npc_an->speed = pace;
    if (pace > 1) stats().Canying_on = true;
    walkInFight(pace > 1 ? "Run" : "Move", pace);
  }

  void spin() {
    play("Skill");
    pause();
    turnPastPlayer(turnRate);
    advance(toTag_V3 >= 2 ? 2 * Speed : Speed);
    whirl.arm(shooter());
    if (!hasPassed(Skill_timer, 5) && toTag_V3 < 5) return;
    Skill_timer = 0;
    Skill_on = false;
    if (toTag_V3 >= 3) dart(object().up() * 4);
  }

  void blinkOn() {
    if (LockHit_value == 0) {
      if (hasPassed(LockHit_timer, 10)) LockHit_value = randomInt(3, 7);
      return;
    }
    if (!LockHit_objTag || Skill_on) return;
    stats().Canying_on = true;
    if (!hasPassed(LockHit_timer, 0.1f)) return;

    spawnAt(blinkFlash, object());
    const Vec2 mark = std::exchange(LockHit_objTag, nullptr)->place();
    object().place(mark + randomOffset(5) * 0.1f);
    Firing = false;
    if (--LockHit_value == 0) LockHit_timer = float(randomInt(0, 10));
  }

  void touching(Object& other) override {
    if (Skill_on || !canStrike(other)) return;
    pause(Blades::headStart());
    Skill_timer += 0.3f;
    blades.cut(shooter(), *Npc_an);
    if (oneIn(3)) dart(object().up() * 3);

    const RoleAttributes* foe = statsOf(other);
    if (LockHit_value == 0 || !foe || foe->BodySize > 2 || foe->IsInSky || foe->IsInWater) return;
    LockHit_objTag = other;
    LockHit_Hit_obj.release(shooter(), *blades.Hitdian);
  }

  bool Skill_on = false;  // she whirls
  float Skill_timer = 0;  // toward the whirl, and then toward its end
  int LockHit_value = 0;  // blinks left
  float LockHit_timer = 0;
  Ref<Object> LockHit_objTag;  // whom the next blink goes to
};
COMPONENT(Apc_Kalan);

// The bike is the weapon: it leaps at a distant foe, and she cuts from the saddle. Her team skill is three rams.
class Apc_KalanMoto : public MotoCompanion {
 public:
  Blades blades;
  Attack slash;  // a child of the bike
  Attack ram;
  Ref<Bullet_ToTip> detector;
  Ref<Object> Jump_obj;     // the afterburner: while it burns there is no other leap
  Ref<Object> Feichen_obj;  // template: the dust of a leap

  void fields(Fields& f) override {
    MotoCompanion::fields(f);
    blades.fields(f);
    f("slash", slash);
    f("ram", ram);
    f("Bullet_ToTip", detector);
    f("Jump_obj", Jump_obj);
    f("Feichen_obj", Feichen_obj);
  }

  void validate(Problems& problems) override {
    MotoCompanion::validate(problems);
    requireStates(problems, "Npc_an", Npc_an, {"Hit0", "Hit1", "Skill", "Ram"});
  }

 private:
  static constexpr float kRamInterval = 1.5f, kFreeRamInterval = 30;

  void prepare() override {
    MotoCompanion::prepare();
    Jump_obj->activate(false);
  }

  void teamSkill() override {
    Skill_on = false;
    TeamSkill_value = 3;
    TeamSkill_timer = kRamInterval;
  }

  void timers() override {
    if (Jump_obj->ownActive() && hasPassed(Jump_timer, 2)) Jump_obj->activate(false);
  }

  void always() override {
    MotoCompanion::always();
    if (!Firing || stats().IsUsing || !isEngaged()) slash.shots->activate(false);
  }

  void drove() override { play("Wait"); }
  void stood() override {
    if (!Firing) play("Wait");
  }

  void driveInFight() override {
    turnRate = 300 / (toTag_V3 + 1) + 300;
    MotoCompanion::driveInFight();
    if (Firing || isAtPost() || stats().Debuff_Engine_on || toTag_V3 <= 5 || !pointsAtTarget(object(), 10)) return;
    pause();
    dart(object().up() * 5);
    takeOff();
  }

  void takeOff() {
    if (Jump_obj->ownActive() || object().find<Buff_EarthquakeUp>()) return;
    auto& air = object().add<Buff_EarthquakeUp>();
    air.Input({.peak = 1.2f, .rise = 0.2f});
    air.IsJump = true;
    spawnAt(Feichen_obj, object());
    Jump_obj->activate(true);
  }

  void fight() override {
    if (std::exchange(Skill_on, false))
      slashWide();
    else
      Skill_on = isDue(Skill_timer, 10, toTag_V3 <= 5);
    workRams();
    if (Firing) return;

    if (std::exchange(detector->Tip_on, false)) {
      if (detector->Tip_obj) object().angle(Rot_z = headingTo(detector->Tip_obj->place()));
      wantDodge();
    }
    if (!dodge(3)) return;
    skid();
    takeOff();
  }

  void slashWide() {
    play("Skill");
    pause(-1);
    object().angle(Rot_z);
    slash.arm(shooter()).activate(true);
    slash.shots->get<Hit_Obj>().TagValue.clear();  // whom the last one cut, this one cuts too
    if (Jump_obj->ownActive()) return;
    dart(object().up() * (toTag_V3 + 5));
    Jump_obj->activate(true);
  }

  void workRams() {
    if (TeamSkill_value == 0) {
      if (hasPassed(TeamSkill_timer, kFreeRamInterval)) TeamSkill_value = 1;
      return;
    }
    if (toTag_V3 > 3 || !hasPassed(TeamSkill_timer, kRamInterval)) return;
    --TeamSkill_value;
    object().angle(Rot_z);
    say("借过一下！");
    play("Ram");
    stats().SuperArmor_value = 6;
    ram.release(shooter(), object()).parent(&object());
    skid();
    dart(object().up() * 5);
    pause(-1);
  }

  // The tail breaks out to either side.
  void skid() {
    Body& body = object().get<Body>();
    body.freezeRotation = body.freezePosition = false;
    body.addTorqueImpulse(HalfAngle::of(object().angle()).z + (oneIn(2) ? -10 : 10));
  }

  void touching(Object& other) override {
    if (Skill_on || !canStrike(other)) return;
    pause(Blades::headStart());
    Skill_timer += 1;
    blades.cut(shooter(), *Npc_an);
    if (!oneIn(2)) return;
    object().turn(float(randomInt(-30, 30)));
    pause(-0.5f);
    dart(object().up() * 5);
  }

  bool Skill_on = false;  // the wide slash comes in the next step
  float Skill_timer = 0;
  int TeamSkill_value = 0;  // rams left
  float TeamSkill_timer = 0;
  float Jump_timer = 0;
};
COMPONENT(Apc_KalanMoto);
