#include <algorithm>
#include <array>

#include "bosses/story/StoryBoss.h"
#include "combat/Effects.h"
#include "core/Game.h"
#include "core/view/MainCamera.h"
#include "core/view/ShakeCamera.h"
#include "units/Turret.h"

// The gun in the sealed base stands in a ring of plates and lowers only those before the weapon at work: bullets to the
// front, missiles to the back, or two beams that sweep the hall. Then it cools down in a blast of cold, while its vents
// open now and then. Every vent that is shot to pieces costs the blast length and reach.
class Npc_Boss_DefenseDevicePaotai : public StoryBoss {
 public:
  enum State { Bullets, Missiles, Beams, ColdBlast, Asleep };

  struct Shield {
    Ref<Animator> Dun_obj;
    bool Dun_on = false;  // it is up
    void fields(Fields& f) { f.required("Dun_obj", Dun_obj); }
  };

  // It can be hurt only while it is open.
  struct Vent {
    Ref<Object> OtherDevice_obj;
    bool isOpen = false;
    float OtherDevice_penqi_cd = 0;

    void fields(Fields& f) { f.required("OtherDevice_obj", OtherDevice_obj); }
    RoleAttributes& stats() const { return OtherDevice_obj->get<RoleAttributes>(); }
    bool isWhole() const { return stats().Hp > 0; }
    void play(const char* state) const { OtherDevice_obj->get<Animator>().play(state); }
  };

  Turret turret;
  std::vector<Shield> shields;
  Gun Skill_1_obj, Skill_2_obj, Skill_3_obj;
  std::array<Attack, 4> Skill_4_obj;  // the blast, the strongest first
  Ref<Object> blastMark;              // a ring of radius 1
  std::vector<Vent> vents;
  Ref<Object> OtherDevice_baozha_obj, OtherDevice_penqi_obj;  // the end of a vent, and the steam of one that opens
  Ref<Object> Dead_obj;

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 private:
  struct Phase {
    float pause, leastPause;  // rage shortens the one down to the other
    float seconds;
    State next, lastNext;
  };
  static constexpr int kBlastSeconds = 20;
  static constexpr std::array<Phase, 4> kPhases{{{3, 1, 10, Bullets, Missiles},
                                                 {5, 3, 10, Bullets, Beams},
                                                 {5, 3, 15, Missiles, ColdBlast},
                                                 {5, 3, kBlastSeconds, Bullets, Missiles}}};
  static constexpr float kTurnRate = 20, kSweepRate = 25;
  static constexpr float kWakeReach = 12.5f;
  static constexpr float kWarningSeconds = 1.5f;

  void prepare() override;
  void prepared() override;
  void wasHit() override { Boss::wasHit(); }  // it neither wakes nor rouses it
  void GetRoleAttributes() override;
  void alive() override;
  void act() override;
  void fight(Object& target) override;
  void rest() override { endBlast(); }
  void holdFire() override;
  void die() override;

  void moveShields();
  bool covers(Vec2 side) const;
  void aim() const;
  void wait();
  void fire();
  void sweep();
  void warn(bool isDue);

  std::size_t blastIndex() const;
  void blast();
  void workVent(Vent& vent);
  void openVent(Vent& vent, bool opens) const;
  void breakVent(const Vent& vent) const;
  void endBlast();

  State state = Asleep;
  bool Skill_on = false;    // it fires; else it pauses
  float Skill_timer = 0;    // of either
  int Skill_3_RotTemp = 0;  // it sweeps to the left (0) or to the right (1)

  Ref<Object> Skill_4_obj_Tag;          // the blast
  float Skill_4_timer = kBlastSeconds;  // its length, and so the strength of the next
};
COMPONENT(Npc_Boss_DefenseDevicePaotai);

void Npc_Boss_DefenseDevicePaotai::fields(Fields& f) {
  StoryBoss::fields(f);
  f("turret", turret);
  f("shields", shields);
  f("Skill_1_obj", Skill_1_obj);
  f("Skill_2_obj", Skill_2_obj);
  f("Skill_3_obj", Skill_3_obj);
  f("Skill_4_obj", Skill_4_obj);
  f("blastMark", blastMark);
  f("vents", vents);
  f("OtherDevice_baozha_obj", OtherDevice_baozha_obj);
  f("OtherDevice_penqi_obj", OtherDevice_penqi_obj);
  f("Dead_obj", Dead_obj);
}

void Npc_Boss_DefenseDevicePaotai::validate(Problems& problems) {
  StoryBoss::validate(problems);
  problems.require(turret.Paotai_rot && blastMark && Dead_obj, "it needs a turret, a blastMark and a Dead_obj");
  requireStates(problems, "Npc_an", Npc_an, {"On"});
  for (const Shield& shield : shields) requireStates(problems, "a shield", shield.Dun_obj, {"toon", "tooff"});
  for (const Vent& vent : vents) {
    problems.require(vent.OtherDevice_obj->find<RoleAttributes>(), "a vent needs RoleAttributes");
    requireStates(problems, "a vent", vent.OtherDevice_obj->find<Animator>(), {"off", "toon", "tooff", "on"});
  }
}

// ---- waking and sleeping ----

void Npc_Boss_DefenseDevicePaotai::prepare() {
  for (const Vent& vent : vents) {
    applyStats(vent.stats());
    vent.stats().IsImmune_Hit = vent.stats().IsNeutral = true;
  }
}

void Npc_Boss_DefenseDevicePaotai::prepared() {
  StoryBoss::prepared();
  if (staysAway()) spawnAt(Dead_obj, object());
}

void Npc_Boss_DefenseDevicePaotai::GetRoleAttributes() {
  StoryBoss::GetRoleAttributes();
  BeHit_InOut = false;
}

void Npc_Boss_DefenseDevicePaotai::alive() {
  StoryBoss::alive();
  if (stats().IsNeutral) Seeing = false;
  if (on && state == Asleep) state = Bullets;
  if (!on) state = Asleep;
  if (!stats().State_Inaction) play(on ? "On" : "Wait");
}

void Npc_Boss_DefenseDevicePaotai::act() {
  stats().IsImmune_Hit = !on;
  moveShields();
  if (toTag_V3 > kWakeReach) on = false;
  StoryBoss::act();
}

void Npc_Boss_DefenseDevicePaotai::moveShields() {
  for (Shield& shield : shields) {
    const bool isUp = !on || covers(shield.Dun_obj->object().up());
    if (std::exchange(shield.Dun_on, isUp) != isUp) shield.Dun_obj->play(isUp ? "toon" : "tooff");
  }
}

bool Npc_Boss_DefenseDevicePaotai::covers(Vec2 side) const {
  const Object& gun = *turret.Paotai_rot;
  const float opening = Skill_on ? 80 : 60;
  if (state == Bullets) return !isWithinAngle(gun.up(), side, opening);
  if (state == Missiles) return !isWithinAngle(-gun.up(), side, opening);
  return state != Beams || isWithinAngle(gun.right(), side, 35) || isWithinAngle(-gun.right(), side, 35);
}

// ---- the fight ----

void Npc_Boss_DefenseDevicePaotai::fight(Object&) {
  aim();
  state == Asleep ? holdFire() : Skill_on ? fire() : wait();
  if (state != ColdBlast || !Skill_on) endBlast();
}

void Npc_Boss_DefenseDevicePaotai::aim() const {
  if (state == ColdBlast) return;
  if (state != Beams) return turret.turn(*this, headingTo(Tag_V3), kTurnRate);
  turret.turn(*this, turret.Paotai_rot->angle() + (Skill_3_RotTemp == 0 ? 90.f : -90.f), kSweepRate);
}

void Npc_Boss_DefenseDevicePaotai::wait() {
  const Phase& phase = kPhases[state];
  const float pause = clamp(phase.pause - Rage_power, phase.leastPause, phase.pause);
  Skill_on = hasPassed(Skill_timer, pause);
  if (Skill_on && state == Beams) Skill_3_RotTemp = randomInt(0, 2);
  warn(!Skill_on && Skill_timer >= pause - kWarningSeconds);
}

void Npc_Boss_DefenseDevicePaotai::warn(bool isDue) {
  Skill_1_obj.warn(isDue && state == Bullets);
  Skill_2_obj.warn(isDue && state == Missiles);
  Skill_3_obj.warn(isDue && state == Beams);
  blastMark->activate(isDue && state == ColdBlast && Skill_4_timer >= 5);
  if (blastMark->isActive()) blastMark->localScale(Skill_4_obj[blastIndex()].shots->get<Collider>().radius());
}

void Npc_Boss_DefenseDevicePaotai::fire() {
  if (state == Bullets) {
    Shooter own = shooter();
    own.side = Side::Npc;
    Skill_1_obj.rattle(own, 2, 0.1f);
  }
  if (state == Missiles) Skill_2_obj.rattle(shooter(), 4, 0.1f);
  if (state == Beams) sweep();
  if (state == ColdBlast) blast();

  const Phase& phase = kPhases[state];
  if (!hasPassed(Skill_timer, state == ColdBlast ? Skill_4_timer : phase.seconds)) return;
  Skill_on = false;
  Skill_3_obj.cease();
  state = State(randomInt(phase.next, phase.lastNext + 1));
}

void Npc_Boss_DefenseDevicePaotai::sweep() {
  Game::IsSceneHit_on = true;
  ShakeCamera::quake(12);
  if (!Skill_3_obj.isBeaming()) Skill_3_obj.fire(shooter());
}

void Npc_Boss_DefenseDevicePaotai::holdFire() {
  warn(false);
  Skill_3_obj.cease();
}

// ---- the cold blast ----

std::size_t Npc_Boss_DefenseDevicePaotai::blastIndex() const {
  return std::size_t(std::clamp(4 - toInt(Skill_4_timer) / 5, 0, 3));
}

void Npc_Boss_DefenseDevicePaotai::blast() {
  if (!Skill_4_obj_Tag) {
    if (Skill_4_timer < 5) {
      Skill_timer = kBlastSeconds;
      return shout("散热装置受损！无法启动！");
    }
    Skill_4_obj_Tag = Skill_4_obj[blastIndex()].release(shooter(), object());
  }
  Skill_4_timer = kBlastSeconds;
  for (Vent& vent : vents) workVent(vent);
}

void Npc_Boss_DefenseDevicePaotai::workVent(Vent& vent) {
  if (!vent.isWhole()) {
    Skill_4_timer -= float(kBlastSeconds / int(vents.size()));
    if (!vent.stats().On) return;
    MainCamera::LookAtTagObj(*vent.OtherDevice_obj);
    return breakVent(vent);
  }
  vent.OtherDevice_penqi_cd += frameTime();
  if (vent.OtherDevice_penqi_cd <= 5) return;
  vent.OtherDevice_penqi_cd = float(randomInt(-5, 0));
  openVent(vent, !vent.isOpen);
  if (vent.isOpen) spawnAt(OtherDevice_penqi_obj, *vent.OtherDevice_obj);
}

void Npc_Boss_DefenseDevicePaotai::openVent(Vent& vent, bool opens) const {
  vent.isOpen = opens;
  vent.stats().IsNeutral = vent.stats().IsImmune_Hit = !opens;
  vent.play(opens ? "toon" : "tooff");
}

void Npc_Boss_DefenseDevicePaotai::breakVent(const Vent& vent) const {
  vent.stats().On = false;
  vent.OtherDevice_obj->tag(Tag::Scene);
  vent.play("on");
  spawnAt(OtherDevice_baozha_obj, *vent.OtherDevice_obj);
}

// It blows over in three seconds.
void Npc_Boss_DefenseDevicePaotai::endBlast() {
  destroy(Skill_4_obj_Tag, 3);
  for (Vent& vent : vents)
    if (vent.isOpen && vent.isWhole()) openVent(vent, false);
}

void Npc_Boss_DefenseDevicePaotai::die() {
  destroy(Skill_4_obj_Tag);
  for (const Vent& vent : vents)
    if (vent.isWhole()) breakVent(vent);
  MainCamera::LookAtTagObj(*spawnAt(Dead_obj, object()));
  StoryBoss::die();
}
