// Bartley's crew, who hunt the giant scout over the plain of Aola.
#include "combat/hit/Hit_Obj.h"
#include "combat/shots/Bullet_Track.h"
#include "dialogue/UI_NpcSay.h"
#include "party/allies/AlliedTank.h"

// They part from the player once the scout has fallen and Bartley has said goodbye.
class ScoutHunter : public AlliedTank {
 protected:
  void everySecond() override {
    AlliedTank::everySecond();
    if (plain().getInt("FeederTask_00019_Save") == kHuntIsOver && !UI_NpcSay::NpcSay_on) destroy(object());
  }

 private:
  static constexpr int kHuntIsOver = 5;
};

// Bartley's own tank. Against whatever flies he calls in a heavy missile from Eugene, far off, until the raging scout
// finds Eugene.
class Apc_UfoHunter_Tank : public ScoutHunter {
 public:
  Attack strike;
  Vec2 Skill_v3;  // where Eugene stands

  void fields(Fields& f) override {
    AlliedTank::fields(f);
    f("strike", strike);
    f("Skill_v3", Skill_v3);
  }

 private:
  static constexpr float kStrikeSeconds = 15;

  void restTurret() override { turret.turn(*this, Rot_z, turret.restRate); }

  void workGuns() override {
    if (!Firing) return;
    const RoleAttributes* target = statsOf(Tag_obj);
    const bool Tag_IsInSky = target && target->IsInSky;
    for (Gun& gun : guns) gun.ToSky = Tag_IsInSky;
    AlliedTank::workGuns();

    Skill_timer += frameTime();
    if (Skill_timer < kStrikeSeconds || Skill_over || !Tag_IsInSky) return;
    if (target->Name == "巨大侦察者" && target->Rage_power >= 2 && oneIn(2)) return loseEugene();
    callStrike();
  }

  void callStrike() {
    call("锁定目标！攻击！", 2);
    Skill_timer = 0;
    Object& missile = strike.arm(shooter());
    missile.get<Hit_Obj>().Tag_Obj = missile.get<Bullet_Track>().Effect_baozha->get<Hit_Obj>().Tag_Obj = Tag_obj;
    instantiate(missile, Skill_v3, object().angle());
  }

  void loseEugene() {
    Skill_over = true;
    UI_NpcSay::SayUnasked(stats().Name, stats().IconName, "尤金？尤金？！");
    call("失去联系！", 2);
  }

  float Skill_timer = 0;
  bool Skill_over = false;
};
COMPONENT(Apc_UfoHunter_Tank);

// Dana's and Camilla's launchers. The two racks fire in turn, and the next is seen loaded for half the wait.
class Apc_UfoHunter_ToSkyTank : public ScoutHunter {
 public:
  int Num = 0;  // 1 Dana, 2 Camilla
  Gun racks;    // its muzzles are the missiles that lie on them

  void fields(Fields& f) override {
    AlliedTank::fields(f);
    f("Num", Num);
    f("racks", racks);
  }

  void validate(Problems& problems) override {
    AlliedTank::validate(problems);
    problems.require(racks.Hitdian.size() == 2, "racks needs two missiles as its Hitdian");
  }

 private:
  static constexpr int kDanasRow = 38;

  void prepare() override {
    if (Num == 1 || Num == 2) stats().ApcID = kDanasRow + Num - 1;
  }

  void workGuns() override {
    Object& missile = *racks.Hitdian[Bullet_temp];
    racks.cool();
    if (racks.Hit_cd >= racks.interval / 2) missile.activate(true);
    if (!racks.isLoaded()) return;
    racks.Hit_cd = 0;
    racks.release(shooter(), missile);
    missile.activate(false);
    Bullet_temp = 1 - Bullet_temp;
  }

  int Bullet_temp = 0;  // the rack that fires next
};
COMPONENT(Apc_UfoHunter_ToSkyTank);
