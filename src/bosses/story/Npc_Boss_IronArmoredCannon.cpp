// The iron turtle of the Alpha forest, which minds its own business until it is hit. Then it turns its nearer end to
// the target: the front fires its cannon, and with the back it lets the recoil ram him. From time to time it shuts
// itself in.
#include "bosses/story/WarTurtle.h"
#include "combat/Effects.h"
#include "core/Game.h"

class Npc_Boss_IronArmoredCannon : public WarTurtle {
 public:
  void fields(Fields& f) override {
    WarTurtle::fields(f);
    f("Skill_1_obj", Skill_1_obj);
    f("Skill_2_obj", Skill_2_obj);
    f("slamLane", slamLane);
    f("FY_obj", FY_obj);
  }

  void validate(Problems& problems) override {
    WarTurtle::validate(problems);
    problems.require(slamLane && FY_obj, "it needs slamLane and FY_obj");
    requireStates(problems, "Npc_an", Npc_an, {"ToHit", "Hit", "ToFY", "FyToWait"});
  }

 private:
  void events(Events& answer) override {
    answer("UpView", [&] { setShell(true); });
    answer("ReView", [&] { setShell(false); });
  }

  void alive() override {
    WarTurtle::alive();
    if (!Firing) Skill_2_obj.shots->activate(false);
  }

  void fight(Object&) override {
    Rot_z = headingTo(Tag_V3);
    if (Skill_on) {
      aim();
    } else {
      if (!Firing && !FY_on) {
        show("Run");
        plod();
      }
      Skill_timer += frameTime();
      Skill_on = Skill_timer >= 5 && !FY_on;
      if (Skill_on) Skill_timer = 0;
    }
    workShell();
    if (!startles()) return;
    stats().SuperArmor_value = 3;
    if (!FY_on) FY_timer += 100;
  }

  void rest() override {
    setShell(false);
    WarTurtle::rest();
  }

  void holdFire() override {
    Skill_1_obj.cease();
    for (const Ref<Object>& part : {Skill_2_obj.shots, slamLane, FY_obj}) part->activate(false);
  }

  // The shell opens to its end, since only that takes its defence away.
  void show(const std::string& state) {
    if (Npc_an->state() != "FyToWait") play(state);
  }

  void aim() {
    show("ToHit");
    const bool isAhead = pointsAtTarget(object(), 90);
    if (!isAhead) Rot_z += 180;
    turn(turnRate);
    Skill_timer += frameTime();
    const Vec2 nearerEnd = isAhead ? object().up() : -object().up();
    Skill_on = Skill_timer < 3 || !isWithinAngle(nearerEnd, Tag_V3 - object().place(), kCone);
    Skill_1_obj.warn(Skill_on && isAhead);
    slamLane->activate(Skill_on && !isAhead);
    if (Skill_on) return;

    Skill_timer = 0;
    beginFiring();
    Skill_1_obj.fire(shooter());
    if (!isAhead) return slam();
    play("Hit");
    object().get<Body>().velocity = object().up() * -0.5f;
  }

  void slam() {
    Skill_2_obj.arm(shooter()).activate(true);
    leap(object().up() * -5);
    withdraw(randomInt(10, 18));
  }

  void withdraw(int headStart) {
    FY_on = true;
    FY_timer = float(headStart);
    spawnPrefab("baozha3D_FeiChen_M", object().place(), object().angle());
  }

  void workShell() {
    FY_timer += frameTime();
    if (FY_on && FY_timer >= 20) {
      FY_on = false;
      FY_timer = float(randomInt(0, 20));
      play("FyToWait");
    } else if (!FY_on && FY_timer >= 60 && !Skill_on) {
      withdraw(0);
    }
    FY_obj->activate(FY_on);
    if (FY_on) play("ToFY");
  }

  void setShell(bool isShut) { shutIn(isShut, isShut ? 5000 : 3000); }

  Gun Skill_1_obj;
  Attack Skill_2_obj;  // its hind end
  Ref<Object> slamLane;
  bool Skill_on = false;  // it aims
  float Skill_timer = 0;

  Ref<Object> FY_obj;  // the plates that it lets down
  bool FY_on = false;  // it has withdrawn
  float FY_timer = 0;
};
COMPONENT(Npc_Boss_IronArmoredCannon);
