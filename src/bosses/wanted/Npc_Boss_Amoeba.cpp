// The bloodthirsty amoeba, the girl it poses as, and the pieces that it buds off.
#include <utility>

#include "bosses/wanted/WantedBoss.h"
#include "combat/Effects.h"
#include "combat/hit/Hit_Obj.h"
#include "core/Game.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "dialogue/Vocabulary.h"
#include "enemies/Npc_all.h"
#include "hud/UI_fire.h"

namespace {

constexpr float kBudSeconds = 3, kChaseSeconds = 30, kStanceSeconds = 20, kBiteCone = 30;
constexpr float kCallSeconds = 3, kChangeSeconds = 1;
constexpr int kCryForHelp = 9029, kRescue = 9030;
constexpr int kWidestView = 3;
constexpr float kLifeSeconds = 10, kAgility = 4, kAilmentSeconds = 5;

bool wasKilledBefore() { return plain().getInt("Boss_Amoeba_Kill") != 0; }

}  // namespace

// It creeps after its prey and sucks it dry, budding all the while. Every half minute it takes root and grows a cannon.
class Npc_Boss_Amoeba : public WantedBoss {
 public:
  static inline bool NpcSay_on = false;  // it has been announced, by its lines or by the girl

  Attack bite;
  Ref<Object> HitDian;
  Gun cannon;
  Ref<Object> Little_Amoeba_obj;
  std::vector<Ref<Object>> budPoints;
  Ref<Object> Come_obj, Dead_obj;  // as it throws off its disguise, and what is left of it

  void fields(Fields& f) override {
    WantedBoss::fields(f);
    f("bite", bite);
    f("HitDian", HitDian);
    f("cannon", cannon);
    f("Little_Amoeba_obj", Little_Amoeba_obj);
    f("budPoints", budPoints);
    f("Come_obj", Come_obj);
    f("Dead_obj", Dead_obj);
  }

  void validate(Problems& problems) override {
    WantedBoss::validate(problems);
    problems.require(HitDian && Little_Amoeba_obj && !budPoints.empty(),
                     "it needs a HitDian, a Little_Amoeba_obj and budPoints");
    requireStates(problems, "Npc_an", Npc_an, {"Hit_Wait", "Hit"});
  }

 protected:
  void prepared() override {
    WantedBoss::prepared();
    if (wasKilledBefore() || !stats().Reward_on) return;
    shout("哈哈！别跑啊", 1);
    spawnAt(Come_obj, object());
  }

  void introduce() override {
    if (!std::exchange(NpcSay_on, true)) WantedBoss::introduce();
  }

  void fight(Object&) override {
    Rot_z = headingTo(Tag_V3);
    if (hasPassed(Skill1_CD, kBudSeconds / Rage_power))
      keepWithinWalls(*spawnAt(Little_Amoeba_obj, *anyOf(budPoints)), object().place());
    takeRoot(Skill2_on);
    Skill2_on ? bombard() : creep();
  }

  void standDown() override { takeRoot(false); }
  void holdFire() override { cannon.cease(); }

  void touching(Object& other) override {
    if (Tag_obj != other || Firing || BeHitting || Skill2_on || Game::Dead || stats().State_Inaction) return;
    if (!pointsAtTarget(object(), kBiteCone)) return;
    beginFiring();
    bite.release(shooter(), *HitDian);
  }

  void die() override {
    spawnAt(Dead_obj, object());
    WantedBoss::die();
  }

 private:
  void creep() {
    run(turnRate);
    if (!hasPassed(Skill2_timer, kChaseSeconds)) return;
    shout("我要吃了你哟！", 1);
    Skill2_on = true;
    stats().SuperArmor_value = 3;
  }

  void bombard() {
    turn(turnRate);
    if (Npc_an->state() != "Hit") play("Hit_Wait");
    cannon.warn(cannon.isNearlyLoaded(Rage_power));
    if (hasPassed(cannon.Hit_cd, cannon.interval / Rage_power)) {
      cannon.fire(shooter());
      Npc_an->restart("Hit");
      shout("生化大炮！", 1);
    }
    if (!hasPassed(Skill2_timer, kStanceSeconds)) return;
    shout("别跑啊！", 1);
    Skill2_on = false;
    cannon.cease();
  }

  void takeRoot(bool isRooted) const {
    Body& body = object().get<Body>();
    body.freezePosition = isRooted;
    if (isRooted) body.velocity = {};
  }

  float Skill1_CD = 0;     // toward the next bud
  bool Skill2_on = false;  // it has taken root
  float Skill2_timer = 0;  // s since it did, or since it last let go
};
COMPONENT(Npc_Boss_Amoeba);

// She cries for help until somebody comes to save her. Whoever has seen through her once is spared the show.
class Npc_Boss_Amoeba_Girl : public Component {
 public:
  static inline bool On = false;  // she has dropped her mask

  Ref<Animator> Apn_an;

  void fields(Fields& f) override { f("Apn_an", Apn_an); }

  void validate(Problems& problems) override {
    requireStates(problems, "Apn_an", Apn_an, {"Wait", "ToEffect"});
    problems.require(object().find<RoleAttributes>(), "she needs RoleAttributes to be spoken to");
  }

  void started() override {
    On = false;
    auto& stats = object().get<RoleAttributes>();
    stats.NpcSay_Num = kRescue;
    stats.NpcSay_NeedNear = true;
    if (wasKilledBefore()) return;
    MainCamera::LookAtTag(object().place());
    UI_NpcSay::Say(kCryForHelp);
  }

  void lateFrame() override {
    if (Game::ActionStop) return;
    if (wasKilledBefore()) return becomeBoss(false);
    if (hasPassed(timer, kCallSeconds)) UI_fire::Tip(UI_fire::Color_White, "救救我！", object().place(), 2);
    if (!On) return;
    Apn_an->play("ToEffect");
    if (!hasPassed(Boss_timer, kChangeSeconds)) return;
    On = false;
    becomeBoss(true);
    MainCamera::MC_Set(kWidestView);
  }

 private:
  void becomeBoss(bool isAnnounced) const {
    instantiate(*Npc_all::Npc_Boss_Amoeba, object().place());
    Npc_Boss_Amoeba::NpcSay_on = isAnnounced;
    destroy(object());
  }

  float timer = 0, Boss_timer = 0;
};
COMPONENT(Npc_Boss_Amoeba_Girl);

static const script::Flags flags{{"Amoeba_Girl_On", &Npc_Boss_Amoeba_Girl::On}};

// It steers badly at first and better the longer it lives. It bursts on its prey, or by itself after ten seconds.
class Npc_Boss_Amoeba_Little : public Enemy {
 public:
  Attack burst;

  void fields(Fields& f) override {
    Enemy::fields(f);
    f("burst", burst);
  }

 protected:
  void prepare() override { Speed_temp *= float(randomInt(600, 1300)) / 1000; }
  void wasHit() override { timer = 1; }

  void act() override {
    Dead_timer += frameTime();
    if (Dead_timer >= kLifeSeconds) stats().Hp = 0;
    Enemy::act();
  }

  void chase(Object&) override { creepTo(Tag_V3, Speed); }
  void rest() override { isHome() ? play("Wait") : creepTo(Start_v3, Speed * MoveSpeed_rate); }

  void touching(Object& other) override {
    if (Tag_obj != other || BeHitting || Game::Dead || stats().State_Inaction || stats().Hp < 1) return;
    auto& hit = burst.release(shooter(), object()).get<Hit_Obj>();
    switch (randomInt(0, 10)) {
      case 0: hit.Debuff_Engine_timer = kAilmentSeconds; break;
      case 1: hit.Debuff_Auto_timer = kAilmentSeconds; break;
      case 2: hit.InputDeBuff_Def(kAilmentSeconds, 0.5f, stats().Name); break;
    }
    stats().Hp = 0;
  }

 private:
  void creepTo(Vec2 point, float speed) {
    Rot_z = headingTo(point);
    turn(turnRate + kAgility * Dead_timer);
    if (BeHitting) return;
    play("Run");
    advance(speed);
  }

  float Dead_timer = 0;  // s that it has lived
};
COMPONENT(Npc_Boss_Amoeba_Little);
