#include "core/Game.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/people/Gunman.h"

// The leader of the desert's bandits. He fights like his men, steps aside when he is hit, and every twenty seconds
// plants his feet and empties a whole belt into the air before him. When he falls he is gone, and not for good.
class Npc_BanditLeader : public Gunman {
 public:
  Gun storm;
  Ref<Object> stormMark;  // shown from a second before the storm to its end

  void fields(Fields& f) override {
    Gunman::fields(f);
    f("storm", storm);
    f("stormMark", stormMark);
  }

  void validate(Problems& problems) override {
    Gunman::validate(problems);
    problems.require(stormMark && !storm.Hitdian.empty(), "it needs stormMark, and a storm with a muzzle");
  }

 protected:
  void prepared() override {
    Gunman::prepared();
    if (plain().getInt(kQuest) > 0) destroy(object());
  }

  void wasHit() override {
    if (Skill_1_on || stats().State_Inaction || !oneIn(2)) return;
    object().get<Body>().velocity += object().right() * float(randomInt(-3, 3));
  }

  void chase(Object& target) override {
    Game::Boss_on = IsFire = true;
    if (!std::exchange(NpcSay_on, true)) greet();
    Gunman::chase(target);
  }

  void rest() override {
    if (std::exchange(IsFire, false)) Game::Boss_on = false;
    Skill_1_on = false;  // or he would stand rooted there
    Gunman::rest();
  }

  bool walks() const override { return !Skill_1_on && Gunman::walks(); }

  void workGun() override {
    if (Skill_1_on) return rage();
    Skill_1_on = hasPassed(Skill_1_timer, kCalmSeconds);
    stormMark->activate(Skill_1_on || Skill_1_timer >= kCalmSeconds - 1);
    Gunman::workGun();
  }

  void holdFire() override { stormMark->activate(false); }

  void recordKill() override { Game::SaveNpcDead(Kill, false); }

  void pay() override {
    Gunman::pay();
    UI_NpcSay::SayOn(stats().Name, stats().IconName, "混蛋！你等着！");
    MainCamera::LookAtTag(object().place());
    plain().setInt(kQuest, 1);
  }

 private:
  static constexpr const char* kQuest = "FeederTask_00022_Save";
  static constexpr float kCalmSeconds = 20, kStormSeconds = 5;
  static constexpr int kSpread = 17;  // degrees to either side

  void greet() {
    UI_NpcSay::SayListOn(stats().Name, stats().IconName, {"嗯？哪来的苍蝇？", "小子们快来！猎物送上门了！"});
    MainCamera::LookAtTagObj(object());
    showOverhead(load("Prefabs/Tip_Find_obj"));
  }

  void rage() {
    storm.Hitdian.front()->localAngle(float(randomInt(-kSpread, kSpread + 1)));
    if (work(storm)) Npc_an->restart("Hit");
    if (!hasPassed(Skill_1_timer, kStormSeconds)) return;
    Skill_1_on = false;
    stormMark->activate(false);
  }

  bool Skill_1_on = false;  // the storm rages
  float Skill_1_timer = 0;  // s of fighting toward the next, or of this one
  bool IsFire = false;      // he has called for a boss's music
  bool NpcSay_on = false;   // he has greeted somebody
};
COMPONENT(Npc_BanditLeader);
