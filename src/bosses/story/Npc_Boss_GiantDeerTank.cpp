// The giant deer tank of the Bea ridge.
#include <algorithm>

#include "bosses/story/StoryBoss.h"
#include "combat/shots/Bullet_Track.h"
#include "core/Game.h"
#include "core/randomOffset.h"
#include "core/view/ShakeCamera.h"

// It circles its prey, and stands to use one weapon at a time: the guns in its antlers, the lasers on its back or its
// freezing breath. In between it backs off a step and charges.
class Npc_Boss_GiantDeerTank : public StoryBoss {
 public:
  struct Shell {
    Attack direct, lobbed;
    int blast = 0, blastPerRage = 0;
    void fields(Fields& f) {
      f("direct", direct);
      f("lobbed", lobbed);
      f("blast", blast);
      f("blastPerRage", blastPerRage);
    }
  };

  Skill battery, sweep, spray, ram;
  std::vector<Shell> shells;  // a volley is all of one kind
  std::vector<Ref<Object>> Skill_1_Hitdian;
  Ref<Object> Skill_1_obj_ThrowTip;
  Gun lasers, frost;
  Ref<Object> Skill_3_obj;  // the jet at its mouth
  Attack Skill_4_obj;
  Ref<Object> antlerGlow, lane;  // warn of the volley and of the charge

  void fields(Fields& f) override {
    StoryBoss::fields(f);
    f("battery", battery);
    f("sweep", sweep);
    f("spray", spray);
    f("ram", ram);
    f("shells", shells);
    f("Skill_1_Hitdian", Skill_1_Hitdian);
    f("Skill_1_obj_ThrowTip", Skill_1_obj_ThrowTip);
    f("lasers", lasers);
    f("frost", frost);
    f("Skill_3_obj", Skill_3_obj);
    f("Skill_4_obj", Skill_4_obj);
    f("antlerGlow", antlerGlow);
    f("lane", lane);
  }

  void validate(Problems& problems) override {
    StoryBoss::validate(problems);
    problems.require(!shells.empty() && !Skill_1_Hitdian.empty(), "the battery needs shells and Skill_1_Hitdian");
    problems.require(Skill_1_obj_ThrowTip && Skill_3_obj && antlerGlow && lane, "a warning or the jet is not set");
    requireStates(problems, "Npc_an", Npc_an, {"Hit", "Paw"});
  }

 private:
  void refreshSpeed() override {
    StoryBoss::refreshSpeed();
    if (!reversal.Speed_RD) Speed += Rage_power * 0.2f;
  }

  void alive() override {
    StoryBoss::alive();
    if (!Firing || std::exchange(hasRammed, false)) Skill_4_obj.shots->activate(false);
  }

  void showHelpless() override {
    standDown();
    StoryBoss::showHelpless();
  }

  void standDown() override {
    lasers.cease();
    frost.cease();
    for (const Ref<Object>& part : {Skill_3_obj, Skill_4_obj.shots, antlerGlow, lane}) part->activate(false);
  }

  void die() override {
    standDown();
    StoryBoss::die();
  }

  void fight(Object&) override {
    steer();
    workBattery();
    workSweep();
    workSpray();
    workRam();
    if (!startles()) return;
    stats().SuperArmor_value = 3;
    if (!sweep.on) sweep.timer += 5;
    if (!spray.on) spray.timer += 10;
  }

  bool isFree() const { return !Firing && !battery.on && !sweep.on && !spray.on; }
  bool isCharging() const { return Skill_4_obj.shots->isActive(); }

  bool isImminent(const Skill& skill) const {
    return !skill.on && skill.timer > skill.wait(Rage_power) - 1 && toTag_V3 <= skill.reach + 1;
  }

  void steer() {
    Rot_z = headingTo(Tag_V3);
    if (reversal.Speed_RD)
      Rot_z += aside(20);
    else if (isFree() && !ram.on && toTag_V3 <= float(See_Num / 2))
      Rot_z += aside((toTag_V3 > float(See_Num / 3) ? 40 : 60) + 5 * Rage_power);
    if (stats().Debuff_Engine_on || isCharging()) return;
    Firing ? turn(100) : drive(turnRate);
  }

  void brace() {
    beginFiring();
    play("Hit");
  }

  // A step of the sweep or the spray. Its one clock counts the wait and then the use.
  bool keepsUp(Skill& skill, float range) {
    if (!skill.on) return false;
    brace();
    skill.on = !hasPassed(skill.timer, skill.lasts) && toTag_V3 <= range;
    return skill.on;
  }

  void workBattery() {
    if (begins(battery, isFree())) Skill_1_Roll = randomInt(0, int(shells.size()));
    antlerGlow->activate(battery.on || isImminent(battery));
    if (!battery.on) return;
    brace();
    if (!hasPassed(Skill_1_cd, 0.1f)) return;
    fireShell(shells[Skill_1_Roll], *Skill_1_Hitdian[Skill_1_hit]);
    object().get<Body>().velocity -= object().up() * 0.1f;
    Skill_1_hit = (Skill_1_hit + 1) % Skill_1_Hitdian.size();
    battery.on = Skill_1_hit != 0;
  }

  bool isBehindCover() const {
    return std::ranges::any_of(castRayAll(object().place(), Tag_V3, {.ignore = &object()}),
                               [](const RayHit& hit) { return hit.object->tag() == Tag::Scene; });
  }

  void fireShell(Shell& shell, const Object& muzzle) {
    shell.direct.Atk = shell.lobbed.Atk = shell.blast + toInt(Rage_power * float(shell.blastPerRage));
    if (Game::InSide_on || !isBehindCover()) {
      shell.direct.release(shooter(), muzzle);
      return;
    }
    Shooter thrower = shooter();
    thrower.target = instantiate(*Skill_1_obj_ThrowTip, Tag_V3 + randomOffset(3));
    thrower.range = distance(muzzle.place(), thrower.target->place());
    const float speed = shell.lobbed.release(thrower, muzzle).get<Bullet_Track>().Speed;
    destroy(*thrower.target, *thrower.range / speed + 0.1f);
  }

  // Each beam follows a little faster than the one before it.
  void workSweep() {
    begins(sweep, isFree());
    if (!keepsUp(sweep, 18)) {
      lasers.cease();
      lasers.warn(isImminent(sweep));
      for (const Ref<Object>& emitter : lasers.Hitdian) emitter->localAngle(0);
      return;
    }
    lasers.warn(false);
    if (!lasers.isBeaming()) lasers.fire(shooter());
    float rate = 5;
    for (const Ref<Object>& emitter : lasers.Hitdian) {
      const float angle = emitter->angle();
      emitter->angle(turnToward(angle, heading(emitter->place(), Tag_V3, angle), rate * frameTime()));
      rate += 3;
    }
  }

  // No buff makes its breath any colder.
  void workSpray() {
    begins(spray, isFree());
    frost.warn(isImminent(spray));
    Skill_3_obj->activate(keepsUp(spray, 10));
    if (!spray.on || !hasPassed(frost.Hit_cd, frost.interval)) return;
    Shooter unbuffed = shooter();
    unbuffed.attackUp = 0;
    unbuffed.attackRateUp = 0;
    frost.fire(unbuffed);
  }

  void workRam() {
    begins(ram, isFree());
    const bool windsUp = ram.on && !stats().Debuff_Engine_on;
    lane->activate(windsUp);
    if (!windsUp) return;
    beginFiring();
    play("Paw");
    turn(200);
    advance(-0.5f * Speed);
    if (!ram.ends()) return;
    play("Hit");
    Skill_4_obj.arm(shooter()).activate(true);
    dart(object().up() * 20);
  }

  // A charge that lands is soon followed by another.
  void bumped(Object& other) override {
    if (!isCharging() || Tag_obj != other || std::exchange(hasRammed, true)) return;
    for (Skill* skill : {&battery, &sweep, &spray}) skill->timer -= 2;
    ram.timer = 10;
    ShakeCamera::tremble(30);
    object().get<Body>().velocity = {};
  }

  int Skill_1_Roll = 0;         // the kind of this volley
  std::size_t Skill_1_hit = 0;  // the muzzle that fires next
  float Skill_1_cd = 0;
  bool hasRammed = false;  // the antlers do their harm before they are put away
};
COMPONENT(Npc_Boss_GiantDeerTank);
