// Kaluo, who goes straight at it.
#include <array>

#include "combat/Effects.h"
#include "party/companions/FootCompanion.h"
#include "party/companions/VehicleCompanion.h"

// He runs at his target and cuts it when they touch. In between he stands and empties his gun, and every eight seconds
// he dashes through it five times. A cut interrupts a volley and holds back the dashes; their clocks keep their time.
class Apc_Kaluo : public FootCompanion {
 public:
  Gun cut, gun;  // the cut's two muzzles are one point, with a swing from either side
  Attack dash;

  void fields(Fields& f) override {
    FootCompanion::fields(f);
    f("cut", cut);
    f("gun", gun);
    f("dash", dash);
  }

  void validate(Problems& problems) override {
    FootCompanion::validate(problems);
    requireStates(problems, "Npc_an", Npc_an, {"Hit1", "Hit2", "Hit3"});
  }

 private:
  static constexpr int kDashes = 5;

  void prepare() override {
    FootCompanion::prepare();
    Skill1_on = Skill2_on = Skill3_on = false;
  }

  void timers() override {
    if (Skill1_on) Skill2_on = false;
    expire(Skill1_on, Skill1_timer, 0.5f);
    if (Skill1_on || Skill3_on) return;
    if (!Skill2_on) Skill2_on = hasPassed(Skill2_timer, 3);
    expire(Skill2_on, Skill2_timer, 4);
    Skill3_on = !isAtPost() && hasPassed(Skill3_timer, 8);
    if (Skill3_on) Skill2_on = false;
  }

  bool isHeld() const override { return BeHitting || ((Skill1_on || Skill2_on || Skill3_on) && isWithinSightBy(2)); }
  bool isHeldFollowing() const override { return BeHitting; }

  void fight() override {
    if (isHeld()) {
      turn(turnRate);
      if (Npc_an->state() == "Run") play("Wait");
    }
    walkInFight("Run");
    if (Skill2_on && toTag_V3 <= gun.reach && work(gun) && isHeld()) play("Hit2");
    if (Skill3_on && hasPassed(Skill3_cd, 1)) dashOn();
  }

  void dashOn() {
    dart(object().up() * 12);
    play("Hit3");
    dash.release(shooter(), object()).parent(&object());
    Skill3_hit = (Skill3_hit + 1) % kDashes;
    Skill3_on = Skill3_hit != 0;
  }

  void touching(Object& other) override {
    if (Skill1_on || BeHitting || !canStrike(other)) return;
    Skill1_on = true;
    cut.fire(shooter());
    play("Hit1");
  }

  bool Skill1_on = false, Skill2_on = false, Skill3_on = false;  // cut, volley, dashes
  float Skill1_timer = 0, Skill2_timer = 0, Skill3_timer = 0;
  float Skill3_cd = 0;
  int Skill3_hit = 0;
};
COMPONENT(Apc_Kaluo);

// Two machine guns in the hull and two cannons in the turret. His team skill loads twenty shells that stun.
class Apc_KaluoTank : public VehicleCompanion {
 public:
  std::array<Gun, 2> hullGuns, cannons;
  Attack shockShell;
  Ref<Object> charge;  // crackles round the cannons while they have such shells
  int TeamSkill_bullet_value = 0;

  void fields(Fields& f) override {
    VehicleCompanion::fields(f);
    f("hullGuns", hullGuns);
    f("cannons", cannons);
    f("shockShell", shockShell);
    f("charge", charge);
  }

 private:
  void steer() override {
    Firing = true;  // the guns are silent until he has once driven forward in a fight
    if (isCircling()) Rot_z += aside(60);
  }

  void fight() override {
    if (!Firing) return;
    if (pointsAtTarget(object(), 30))
      for (Gun& gun : hullGuns) work(gun);
    for (Gun& cannon : cannons) {
      work(cannon, TeamSkill_bullet_value < 1);
      if (canFire(cannon)) fireShockShell(cannon);
    }
  }

  void fireShockShell(Gun& cannon) {
    --TeamSkill_bullet_value;
    cannon.Hit_cd = 0;
    shockShell.release(shooter(), *cannon.Hitdian.front());
    playState(cannon.fire_an.front(), "fire");
  }

  void teamSkill() override { TeamSkill_bullet_value = 20; }
  void timers() override { charge->activate(TeamSkill_bullet_value > 0); }
};
COMPONENT(Apc_KaluoTank);
