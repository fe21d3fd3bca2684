// The rat that has grown fat on the base's cables. Nearly blind, it bites or scurries about its basin; it digs in while
// healing crawls to it out of the drains; and it throws off a ring of sparks, after which the channel runs over.
#include "bosses/story/StoryBoss.h"
#include "combat/Effects.h"
#include "combat/hit/Hit_Obj.h"
#include "combat/shots/Bullet_Track.h"
#include "core/Game.h"
#include "core/view/ShakeCamera.h"
#include "enemies/creatures/NinasFright.h"
#include "party/Game_Team.h"

namespace {

constexpr int kChasing = 0;
constexpr int kRingShots = 9;
constexpr float kBiteCone = 30;
constexpr float kBurrowSoonerByHit = 0.4f;

}  // namespace

class Npc_Boss_Mouse : public StoryBoss {
 public:
  void fields(Fields& f) override {
    StoryBoss::fields(f);
    f("scurry", scurry);
    f("Hit_obj", Hit_obj);
    f("Hitdian", Hitdian);
    f("burrow", burrow);
    f("Skill1_box", Skill1_box);
    f("Skill1_csys", Skill1_csys);
    f("Skill1_bullet", Skill1_bullet);
    f("Skill1_effect", Skill1_effect);
    f("ring", ring);
    f("Skill2_bullet", Skill2_bullet);
    f("flood", flood);
    f("Skill3_Sewer2F_hitBOx", Skill3_Sewer2F_hitBOx);
    f("lair", lair);
    f("channel", channel);
  }

  void validate(Problems& problems) override {
    StoryBoss::validate(problems);
    problems.require(Hitdian && Skill1_box && lair && channel, "it needs Hitdian, Skill1_box, lair and channel");
    problems.require(!Skill1_csys.empty(), "Skill1_csys needs a point for the orbs to start from");
    problems.require(!Skill1_bullet.shots || Skill1_bullet.shots->find<Bullet_Track>(), "Skill1_bullet must home");
    requireStates(problems, "Npc_an", Npc_an, {"Skill"});
    requireStates(problems, "channel", channel, {"Wait", "Rising", "Flood"});
  }

  void destroyed() override { destroy(lair); }

 protected:
  void prepared() override {
    StoryBoss::prepared();
    lair->parent(object().parent());
    lair->angle(0);
    chooseGait();
  }

  // It can never be locked: not in the open, and not while it passes for scenery.
  void GetRoleAttributes() override {
    StoryBoss::GetRoleAttributes();
    object().tag(burrow.on ? Tag::Scene : Tag::Npc);
    stats().IsInvincible = stats().CanLock = burrow.on;
  }

  void wasHit() override {
    StoryBoss::wasHit();
    burrow.timer += kBurrowSoonerByHit;
  }

  void introduce() override {
    if (frightenNina(object())) return showOverhead(load("Prefabs/Tip_Find_obj"));
    if (Game_Team::isHired("Nina")) lookWithin = 0;
    StoryBoss::introduce();
  }

  void fight(Object&) override {
    if (burrow.on) stayBuried();
    if (ring.on) windUp();
    if (flood.on) surge();
    channel->play(flood.on ? "Flood" : ring.on ? "Rising" : "Wait");
    if (isBusy()) return;

    begins(burrow);
    begins(ring);
    if (Skill0_temp != kChasing) {
      scurry.speed = Speed + 1;
      return roam(scurry, Start_v3);
    }
    Rot_z = headingTo(Tag_V3);
    turn(turnRate);
    if (Firing) return;
    play("Run");
    advance(Speed);
  }

  void holdFire() override {
    Skill1_box->activate(false);
    channel->play("Wait");
  }

  void bumped(Object& other) override {
    if (other.tag() == Tag::Scene) scurry.giveUp();
  }

  void touching(Object& other) override {
    if (Game::Dead || stats().State_Inaction) return;
    if (other.tag() == Tag::Scene) scurry.pass(Start_v3);
    if (Tag_obj != other || Skill0_temp != kChasing || Firing || BeHitting || isBusy()) return;
    if (!pointsAtTarget(object(), kBiteCone)) return;
    beginFiring();
    Hit_obj.release(shooter(), *Hitdian);
  }

 private:
  bool isBusy() const { return burrow.on || ring.on; }
  void chooseGait() { Skill0_temp = randomInt(0, 3); }

  void stayBuried() {
    Skill1_box->activate(true);
    play("Skill");
    if (hasPassed(Skill1_bullet_cd1, 0.5f)) callOrb();
    if (hasPassed(Skill1_bullet_cd2, 0.5f)) spawnAt(Skill1_effect, object());
    if (!burrow.ends()) return;
    Skill1_box->activate(false);
    play("Wait");
    chooseGait();
  }

  void callOrb() {
    Shooter caller = shooter();
    caller.target = object();
    Object& orb = Skill1_bullet.arm(caller);
    Hit_Obj& carrier = orb.get<Hit_Obj>();
    carrier.User_obj = nullptr;  // a carrier passes through its owner
    carrier.Buff_HpUp_value = carrier.Atk_Value / 10;
    carrier.Buff_Tag = object();
    instantiate(orb, anyOf(Skill1_csys)->place(), object().angle());
  }

  void windUp() {
    play("Skill");
    if (hasPassed(Skill2_bullet_cd1, 0.3f)) spawnAt(Skill1_effect, object());
    if (!ring.ends()) return;
    ShakeCamera::quake();
    const Object& spark = Skill2_bullet.arm(shooter());
    for (int shot = 0; shot < kRingShots; ++shot) instantiate(spark, object().place(), float(shot * 360 / kRingShots));
    play("Wait");
    chooseGait();
    flood.begin();
  }

  void surge() {
    if (hasPassed(Skill3_bullet_cd1, 0.2f)) {
      Shooter water = shooter();
      water.side = Side::All;
      Skill3_Sewer2F_hitBOx.release(water, channel->object());
    }
    flood.ends();
  }

  Wander scurry;
  int Skill0_temp = kChasing;  // else it scurries round its home
  Attack Hit_obj;
  Ref<Object> Hitdian;

  Skill burrow, ring, flood;
  Ref<Object> Skill1_box;                // the heap under which it lies
  std::vector<Ref<Object>> Skill1_csys;  // the drains
  Attack Skill1_bullet, Skill2_bullet, Skill3_Sewer2F_hitBOx;
  Ref<Object> Skill1_effect;
  float Skill1_bullet_cd1 = 0, Skill1_bullet_cd2 = 0, Skill2_bullet_cd1 = 0, Skill3_bullet_cd1 = 0;

  Ref<Object> lair;       // drains and channel: they stay where it began
  Ref<Animator> channel;  // shows the flood, and warns of it
};
COMPONENT(Npc_Boss_Mouse);
