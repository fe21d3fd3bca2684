// Machines that nobody drives any more: they keep watch, and help each other.
#include "combat/fields/Bullet_DirectionalRepel.h"
#include "combat/shots/Bullet_Laser.h"
#include "core/Game.h"
#include "core/view/Markers.h"
#include "enemies/machines/Machine.h"
#include "engine/draw/line.h"
#include "engine/sound.h"
#include "units/ArmedTank.h"

// It sweeps its searchlight in circles, and minds nobody until the light has found them or they have hurt it. Then it
// creeps after them with two guns, and is at peace again as soon as it has lost them.
class Npc_AlarmRobot : public Machine {
 public:
  Gun gun2;
  Ref<Animator> An_top;  // its light, by "Watch" and "Alarm"
  bool on = false;       // it is alarmed

  void fields(Fields& f) override {
    Machine::fields(f);
    f("gun2", gun2);
    f("An_top", An_top);
    f("on", on);
  }

  void validate(Problems& problems) override {
    Machine::validate(problems);
    problems.require(bool(turret.Paotai_rot), "it needs a turret");
    requireStates(problems, "An_top", An_top, {"Watch", "Alarm"});
  }

 private:
  static constexpr float kSweepRate = 40, kBeamLength = 4, kBeamCone = 30;

  void prepare() override {
    stats().IsNeutral = !on;  // before the party's first look round
    Rot_temp = randomInt(0, 2);
    patience = float(randomInt(1, 3));
  }

  void GetRoleAttributes() override {
    on |= stats().IsKeepFight;
    Machine::GetRoleAttributes();
    stats().IsNeutral = !on;
  }

  void wasHit() override { on = true; }

  void everySecond() override {
    const bool wasFreeToDecide = !Seeing_on;
    Machine::everySecond();
    if (wasFreeToDecide && Seeing_on && !Seeing) on = false;
  }

  void alive() override {
    Machine::alive();
    An_top->play(on ? "Alarm" : "Watch");
    if (on && !Tip_on) {
      showOverhead(load("Prefabs/Tip_Find_obj"));
      sound::playAt("robot_alarm", object().place());
    }
    Tip_on = on;
    if (!RD_on || !hasPassed(RD_on_timer, patience)) return;
    RD_on = false;
    reversal.Speed_RD = true;
    patience = float(randomInt(1, 3));
  }

  bool isEngaged() const override { return on && Tag_obj && !Game::Dead; }

  void rest() override {
    Machine::rest();
    const Object& head = *turret.Paotai_rot;
    turret.turn(*this, head.angle() + 90, kSweepRate);
    if (Tag_obj && toTag_V3 <= kBeamLength && isWithinAngle(head.up(), Tag_obj->place() - head.place(), kBeamCone))
      on = true;
  }

  void steer() override {
    if (toTag_V3 > float(See_Num)) Firing = false;
    Machine::steer();
  }

  void workGun() override {
    work(gun, Firing);
    work(gun2, Firing);
  }

  // A second or two against something is enough for it to back off.
  static bool isObstacle(const Object& other) { return other.tag() == Tag::Scene || isUnitTag(other.tag()); }
  void bumped(Object& other) override {
    if (isObstacle(other)) Rot_temp = 1 - Rot_temp;
  }
  void touching(Object& other) override { RD_on |= isObstacle(other); }
  void parted(Object& other) override {
    if (!isObstacle(other)) return;
    RD_on = false;
    RD_on_timer = 0;
  }

  bool Tip_on = false;  // it has shown that it is alarmed
  bool RD_on = false;   // it is up against something
  float RD_on_timer = 0;
  float patience = 1;  // s until it backs off
};
COMPONENT(Npc_AlarmRobot);

// It strides round its target and fires a beam of light every few seconds. All its kind nearby stand still for that
// second and lend it their light: each makes the beam stronger, longer, thicker and harder to stand up to.
class Npc_PrismMecha : public Machine {
 public:
  Attack Bullet;         // its beam, a child that is switched on and off
  Ref<Object> Link_obj;  // the line through all that lend it their light

  void fields(Fields& f) override {
    Machine::fields(f);
    f("Bullet", Bullet);
    f("Link_obj", Link_obj);
  }

  void validate(Problems& problems) override {
    Machine::validate(problems);
    const Object* beam = Bullet.shots.get();
    problems.require(beam && beam->find<Bullet_Laser>() && beam->find<Bullet_DirectionalRepel>(),
                     "its Bullet needs a Bullet_Laser and a Bullet_DirectionalRepel");
    problems.require(Link_obj && Link_obj->find<Line_SetTag>(), "it needs a Link_obj with a Line_SetTag");
    requireStates(problems, "Npc_an", Npc_an, {"Hit"});
  }

 private:
  static constexpr float kInterval = 5, kBeamSeconds = 1;
  static constexpr std::size_t kLongestChain = 10;

  void wasHit() override { Rot_temp = randomInt(0, 2); }

  void alive() override {
    Machine::alive();
    if (Firing && hasPassed(Firing_timer, kBeamSeconds)) {
      Firing = false;
      Rot_temp = randomInt(0, 2);
    }
    if (!Firing || stats().State_Inaction) douse();
  }

  void chase(Object&) override {
    strafe();
    Firing ? play("Hit") : drive(turnRate);
    turret.aim(*this);
    Hit_cd += frameTime();
    gun.warn(!Firing && Hit_cd >= kInterval - 1);
    if (Hit_cd >= kInterval && !Firing) fire();
  }

  void rest() override { Firing ? play("Hit") : Machine::rest(); }

  void fire() override {
    Hit_cd = float(randomInt(-4, 0));
    const int helpers = gatherLight();

    Shooter gunner = shooter();
    gunner.attackRateUp = (gunner.attackRateUp + 1) * float(helpers + 1) - 1;
    Object& beam = Bullet.arm(gunner);
    beam.get<Bullet_Laser>().Range = float(See_Num + 5 * helpers);
    beam.get<Bullet_DirectionalRepel>().Name = HitTag;
    beam.get<Bullet_DirectionalRepel>().Speed = float(3 * helpers + 3);
    const float width = clamp(0.1f * float(helpers + 1), 0.1f, 0.5f);
    beam.get<Bullet_Laser>().Effect_obj->get<Line>().width = width;
    beam.get<Collider>().box({width, 0.1f});
    beam.activate(true);

    Firing = true;
    object().get<Body>().velocity -= object().up() * float(helpers + 1);
  }

  // Answers with the number of those who help; a very long chain is not drawn to its end.
  int gatherLight() {
    std::vector<Ref<Object>> chain{object()};
    int helpers = 0;
    for (const Ref<Object>& unit : Game::Npc_all) {
      auto* other = unit ? unit->find<Npc_PrismMecha>() : nullptr;
      if (!other || !canHelp(*other)) continue;
      other->Firing = true;
      other->Hit_cd = 0;
      ++helpers;
      if (chain.size() < kLongestChain) chain.push_back(unit);
    }
    if (helpers > 0) Link_obj->get<Line_SetTag>().List_obj = chain;
    return helpers;
  }

  bool canHelp(const Npc_PrismMecha& other) const {
    const RoleAttributes& theirs = other.stats();
    return &other != this && !other.Firing && !theirs.State_Inaction && theirs.Hp >= 1 && theirs.Name == stats().Name &&
           theirs.GroupingTeamID == stats().GroupingTeamID &&
           distance(other.object().place(), object().place()) <= float(See_Num);
  }

  void douse() {
    Bullet.shots->activate(false);
    Link_obj->get<Line_SetTag>().List_obj.clear();
  }

  void die() override {
    douse();
    Machine::die();
  }

  float Hit_cd = 0;
  float Firing_timer = 0;
};
COMPONENT(Npc_PrismMecha);

// A guard with the guns, turret or legs that its file gives it. Its masters are gone, so nothing is paid for its wreck.
class Npc_autoTank : public ArmedTank {};
COMPONENT(Npc_autoTank);
