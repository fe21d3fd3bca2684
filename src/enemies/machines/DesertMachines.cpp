// The machines of the great desert. They know no home: whoever has lost the player roams about the place where he is.
#include "combat/fields/ShotGuard.h"
#include "core/randomOffset.h"
#include "enemies/machines/Machine.h"
#include "engine/draw/line.h"

namespace {

constexpr float kRoamSeconds = 10;
constexpr int kRoamReach = 5;

class Roamer : public Machine {
 public:
  Vec2 run_on_tag;  // where it is going: at first toward the middle of the land

 protected:
  void rest() override {
    if (distance(object().place(), run_on_tag) <= 1) {
      timer_run = kRoamSeconds;
    } else {
      Rot_z = headingTo(run_on_tag) + swerve();
      drive(turnRate);
      turret.rest(*this);
    }
    if (hasPassed(timer_run, kRoamSeconds)) run_on_tag = object().place() + randomOffset(kRoamReach);
  }

 private:
  float timer_run = 0;
};

// Keeps as far away as it can see. Every so often it backs off for three seconds with a red line on whatever is in its
// sights, and then that is hit.
class Npc_SnipeTank : public Roamer {
 public:
  Attack strike;
  Ref<Object> LineTag_obj;  // the end of its line of sight, which is drawn from the muzzle
  Ref<Object> Hitdian;
  Ref<Animator> fire_an;

  void fields(Fields& f) override {
    Roamer::fields(f);
    f("strike", strike);
    f("LineTag_obj", LineTag_obj);
    f("Hitdian", Hitdian);
    f("fire_an", fire_an);
  }

  void validate(Problems& problems) override {
    Roamer::validate(problems);
    problems.require(Hitdian && LineTag_obj && LineTag_obj->find<Line>(),
                     "it needs Hitdian, and LineTag_obj with a line");
    requireStates(problems, "fire_an", fire_an, {"fire"});
  }

 protected:
  void refreshSpeed() override {
    const bool isBackingOff = reversal.Speed_RD || (Firing && isEngaged());
    Speed = MoveSpeed_rate * (isBackingOff ? -reversal.speed : Speed_temp);
  }

  void steer() override {
    const int circling = reversal.Speed_RD ? 0 : strafeAngle();
    Rot_z = headingTo(Tag_V3) + swerve() + aside(float(circling == 90 ? 110 : circling));
  }

  void workGun() override {
    if (!Firing) Firing = hasPassed(HitWait_cd, kWaitSeconds);
    if (!Firing) return;
    lookAlong();
    if (!hasPassed(Hit_cd, kAimSeconds)) return;
    Firing = false;
    HitWait_cd = float(randomInt(0, 5));
    LineTag_obj->activate(false);
    if (SkillTag_obj) shoot();
  }

  void holdFire() override { LineTag_obj->activate(false); }

 private:
  static constexpr float kWaitSeconds = 10, kAimSeconds = 3, kReach = 60;

  Ref<Object> SkillTag_obj;  // what is in its sights
  float HitWait_cd = 0;      // s toward the next aim
  float Hit_cd = 0;          // s of this one

  // Past whatever flies, and past its own shield.
  bool isInTheWay(const Object& thing) const {
    if (thing.tag() == Tag::Scene) return true;
    const auto* guard = thing.find<ShotGuard>();
    const Object* unit = guard ? guard->User_obj.get() : &thing;
    const RoleAttributes* stats = unit && unit != &object() ? unit->find<RoleAttributes>() : nullptr;
    return stats && !stats->IsInSky;
  }

  void lookAlong() {
    const Vec2 eye = Hitdian->place();
    Vec2 end = eye + Hitdian->up() * kReach;
    SkillTag_obj = nullptr;
    for (const RayHit& hit : castRayAll(eye, end, {.ignore = &object()})) {
      if (!isInTheWay(*hit.object)) continue;
      SkillTag_obj = *hit.object;
      end = hit.point;
      break;
    }
    LineTag_obj->activate(true);
    LineTag_obj->place(end);
    LineTag_obj->get<Line>().between(eye, end);
  }

  // The blow goes along with what it was meant for.
  void shoot() {
    fire_an->play("fire");
    object().get<Body>().velocity -= turret.Paotai_rot->up();
    strike.release(shooter(), *LineTag_obj).parent(SkillTag_obj.get());
  }
};
COMPONENT(Npc_SnipeTank);

// Twice as fast as its weight would let one believe. It lunges at its prey, leaps aside now and then when it is hit,
// and is thrown back by its own gun.
class Npc_DesertTiger : public Roamer {
 public:
  ShellRack rack{.fewest = 3, .most = 9, .tries = 3};

 protected:
  void prepare() override { rack.Bullet_temp = randomInt(5, 12); }

  void wasHit() override {
    if (stats().State_Inaction || stats().Debuff_Engine_on || !oneIn(10)) return;
    if (hasPassed(Miss_timer, 3)) leap(object().right() * float(randomInt(-3, 3)));
  }

  void chase(Object& target) override {
    Roamer::chase(target);
    if (!stats().Debuff_Engine_on && hasPassed(Fly_timer, 3) && oneIn(3)) leap(object().up() * float(randomInt(2, 5)));
  }

  void fire() override {
    if (rack.take(object())) {
      Roamer::fire();
      Body& body = object().get<Body>();
      body.velocity -= turret.Paotai_rot->up() * (3 * clamp(100 / body.mass, 0.3f, 1));
    }
    gun.Hit_cd = float(randomInt(0, 3));
  }

 private:
  float Miss_timer = 0;  // grows only in the frames of such hits
  float Fly_timer = 0;
};
COMPONENT(Npc_DesertTiger);

}  // namespace
