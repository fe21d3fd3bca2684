// Kaluo on the beach, who fights only a man who comes on foot and alone. He cuts, shoots and dashes as he will later at
// the player's side, the more often the angrier he is. Beaten, he keeps his feet and talks.
#include "bosses/story/StoryBoss.h"
#include "core/Game.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "hud/UI_All.h"
#include "party/Game_Team.h"

class Npc_Kaluo : public StoryBoss {
 public:
  void fields(Fields& f) override {
    StoryBoss::fields(f);
    f("Hit_obj", Hit_obj);
    f("Bullet_obj", Bullet_obj);
    f("Skill3_obj", Skill3_obj);
    f("dashLane", dashLane);
  }

  void validate(Problems& problems) override {
    StoryBoss::validate(problems);
    problems.require(bool(dashLane), "dashLane is not set");
    requireStates(problems, "Npc_an", Npc_an, {"Hit1", "Hit2", "Hit3"});
  }

 private:
  static constexpr int kChallenge = 100010, kBeatenLate = 100011, kGetOut = 100013, kBeatenEarly = 100014;
  static constexpr int kComeAlone = 100021;
  static constexpr int kDashes = 5;
  static constexpr float kGunReach = 10;

  // He may still be with the hunter from the hunt for the ninth apostle.
  void prepare() override {
    if (!isAwaited() || !Game_Team::isHired("Kaluo")) return;
    Game_Team::RelieveApc("Kaluo", false);
    UI_All::Tip("卡洛离开了");
  }

  static bool isAwaited() { return plain().getInt("FeederTask_00004_Save") == 1; }
  bool staysAway() const override { return !isAwaited() || Game_Team::isHired("Kaluo"); }

  void GetRoleAttributes() override {
    checkTerms();
    if (On) StoryBoss::GetRoleAttributes();
  }

  void whileDead() override { checkTerms(); }
  void wasHit() override {}

  void checkTerms() {
    if (staysAway()) destroy(object());
    const bool hasCompany = Game_Team::Apc_ComeBack_Max > 0;
    On = Game::User_Num == kHunter && !hasCompany;
    RoleAttributes& own = stats();
    own.IsNeutral = own.IsInvincible = !On;
    own.CanLock = On;
    own.NpcSay_NeedNear = true;
    if (On) return;
    own.NpcSay_Num = Game::User_Num == kHunter ? kComeAlone : kGetOut;
    Skill1_on = Skill2_on = Skill3_on = false;
    holdFire();
    play("Wait");
  }

  void everySecond() override {
    if (On) StoryBoss::everySecond();
  }

  float burstWait() const { return 4 - Rage_power; }
  float dashWait() const { return 12 - 2 * Rage_power; }

  void alive() override {
    if (!On) return;
    StoryBoss::alive();
    if (Skill1_on) Skill2_on = false;
    expire(Skill1_on, Skill1_timer, 0.5f);
    if (Skill1_on || Skill3_on) return;
    if (!Skill2_on) Skill2_on = hasPassed(Skill2_timer, burstWait());
    expire(Skill2_on, Skill2_timer, 6 - Rage_power);
    Skill3_on = hasPassed(Skill3_timer, dashWait());
    if (Skill3_on) Skill2_on = false;
  }

  void act() override {
    if (On) StoryBoss::act();
  }

  void introduce() override {
    UI_NpcSay::Say(kChallenge);
    MainCamera::LookAtTagObj(object());
  }

  void fight(Object&) override {
    Rot_z = headingTo(Tag_V3);
    if (!(Skill1_on || Skill2_on || Skill3_on) || toTag_V3 > kGunReach) {
      advance(Speed);
      play("Run");
    } else if (Npc_an->state() == "Run") {
      play("Wait");
    }

    const bool isInRange = toPlayer_V3 <= kGunReach;
    Bullet_obj.warn(isInRange && !Skill3_on && (Skill2_on || Skill2_timer >= burstWait() - 0.7f));
    if (Skill2_on && isInRange && work(Bullet_obj)) play("Hit2");
    dashLane->activate(Skill3_on && Skill3_cd > 0.4f);
    if (Skill3_on && hasPassed(Skill3_cd, 1)) dash();
    turn(turnRate);
  }

  void dash() {
    dart(object().up() * 12);
    play("Hit3");
    Skill3_obj.release(shooter(), object()).parent(&object());
    Skill3_hit = (Skill3_hit + 1) % kDashes;
    Skill3_on = Skill3_hit != 0;
  }

  void standDown() override { Game::Boss_on = false; }

  void holdFire() override {
    Bullet_obj.cease();
    dashLane->activate(false);
  }

  void touching(Object& other) override {
    if (!On || Tag_obj != other || Skill1_on || Game::Dead || stats().State_Inaction || !pointsAtTarget(object(), 30))
      return;
    Skill1_on = true;
    Hit_obj.fire(shooter());
    play("Hit1");
  }

  void die() override {
    Game::Boss_on = false;
    Game::BulletTime_on = true;
    MainCamera::LookAtTagObj(object());
    UI_NpcSay::Say(plain().getInt("Task_Main_ID") > 32 ? kBeatenLate : kBeatenEarly);
    Fighter::die();
    play("Wait");
  }

  Gun Hit_obj, Bullet_obj;  // the cut, with a swing from either side, and his gun
  Attack Skill3_obj;
  Ref<Object> dashLane;

  bool On = false;                                               // his terms are met
  bool Skill1_on = false, Skill2_on = false, Skill3_on = false;  // cut, burst, dashes
  float Skill1_timer = 0, Skill2_timer = 0, Skill3_timer = 0, Skill3_cd = 0;
  int Skill3_hit = 0;
};
COMPONENT(Npc_Kaluo);
