// Louis, who keeps her distance and has the Grey Whale's missiles on call.
#include <array>

#include "core/Game.h"
#include "core/behaviours/Lifetimes.h"
#include "core/randomOffset.h"
#include "engine/draw/draw.h"
#include "hud/buttons/UI_button_move.h"
#include "party/companions/FootCompanion.h"
#include "party/companions/VehicleCompanion.h"

// She circles her target with a quick rifle, hops aside every few seconds, and now and then fires a charged shot.
class Apc_Louis : public FootCompanion {
 public:
  Gun rifle, chargedShot;

  void fields(Fields& f) override {
    FootCompanion::fields(f);
    f("rifle", rifle);
    f("chargedShot", chargedShot);
  }

  void validate(Problems& problems) override {
    FootCompanion::validate(problems);
    requireStates(problems, "Npc_an", Npc_an, {"Hit1", "Skill1"});
  }

 private:
  bool isHeldFollowing() const override { return BeHitting; }

  void fight() override {
    if (!hasOrder()) {
      Rot_z += aside(circlingAngle());
      if (isWithinSightBy(4)) RD_on = true;
      if (toTag_V3 > rifle.reach) RD_on = false;
    }
    walkInFight("Move", RD_on && !hasOrder() ? -1 : 1);
    turret.aim(*this);
    work(rifle, !Firing);
    if (isDue(Skill2_cd, 5, !Firing)) dodge();
    if (!work(chargedShot, !Firing)) return;
    pause();
    play("Hit1");
  }

  void dodge() {
    Skill2_cd = float(randomInt(0, 3));
    pause();
    play("Skill1");
    leap(sidestep(4));
  }

  bool RD_on = false;  // it has come too near: she fights walking backwards until it is out of her reach
  float Skill2_cd = 0;
};
COMPONENT(Apc_Louis);

// Her missile strike: first a marker that counts down, then the bombardment.
class Apc_LouisTank_Skill_obj : public Component {
 public:
  enum Role { Marker = 1, Bombardment };

  int Num = 0;
  std::string HitTag;
  int Atk = 0;
  Ref<WorldText> Text_obj;
  Ref<Object> Apc_LouisTank_Skill_obj_2;    // template: the bombardment
  Ref<Object> Apc_LouisTank_Skill_obj_2_1;  // template: a falling missile, which leaves its blast

  void fields(Fields& f) override {
    f("Num", Num);
    f("Text_obj", Text_obj);
    f("Apc_LouisTank_Skill_obj_2", Apc_LouisTank_Skill_obj_2);
    f("Apc_LouisTank_Skill_obj_2_1", Apc_LouisTank_Skill_obj_2_1);
  }

  static void callDown(const Object& strike, Vec2 place, const std::string& side, int attack) {
    auto& copy = instantiate(strike, place).get<Apc_LouisTank_Skill_obj>();
    copy.HitTag = side;
    copy.Atk = attack;
  }

  // The clocks are those of the impacts; a missile is seen falling so much earlier.
  void started() override {
    if (Num == Bombardment) Cd2 = timer2 = Apc_LouisTank_Skill_obj_2_1->get<DestroyAdd2>().timer;
  }

  void frame() override {
    if (Num == Marker) countDown();
    if (Num == Bombardment) bombard();
  }

 private:
  void countDown() {
    timer1 -= frameTime();
    Text_obj->text = std::to_string(clamp(toInt(timer1), 0, 3));
    if (timer1 > 0) return;
    callDown(*Apc_LouisTank_Skill_obj_2, object().place(), HitTag, Atk);
    destroy(object());
  }

  void bombard() {
    if (hasPassed(Cd2, 0.4f)) {
      Cd2 = float(randomInt(0, 40)) / 100;
      const Vec2 offset = randomOffset(100);
      const Object& missile = instantiate(*Apc_LouisTank_Skill_obj_2_1, object().place() + offset / 24);
      Payload().arm(*missile.get<DestroyAdd2>().Add_obj, {.user = object(), .side = HitTag, .attack = Atk, .crit = 30});
    }
    if (hasPassed(timer2, 6)) destroy(object());
  }

  float timer1 = 3, timer2 = 0, Cd2 = 0;
};
COMPONENT(Apc_LouisTank_Skill_obj);

// A missile carrier without a turret: three rails that fire in turn, and twin guns in the bow.
class Apc_LouisTank : public VehicleCompanion {
 public:
  std::array<Gun, 3> pods;  // a pod's muzzle shows the missile that lies ready in it
  Gun twinGuns;
  Ref<Object> TeamSkill_obj;
  Ref<Object> uplink;  // shown while she waits for the player to name a place

  void fields(Fields& f) override {
    VehicleCompanion::fields(f);
    f("pods", pods);
    f("twinGuns", twinGuns);
    f("TeamSkill_obj", TeamSkill_obj);
    f("uplink", uplink);
  }

  void validate(Problems& problems) override {
    VehicleCompanion::validate(problems);
    problems.require(TeamSkill_obj && uplink, "it needs TeamSkill_obj and uplink");
  }

 private:
  static constexpr float kReadyBeforeLaunch = 6;  // s that a missile lies on its rail
  static constexpr float kLongestWait = 5;        // for a place; what one call has used up, the next one lacks

  void prepare() override {
    VehicleCompanion::prepare();
    for (const Gun& pod : pods) pod.Hitdian.front()->activate(true);
  }

  void steer() override {
    if (!isCircling()) return;
    reversal.Speed_RD = isWithinSightBy(3);
    Rot_z += aside(reversal.Speed_RD ? 80 : 60);
  }

  void fight() override {
    const RoleAttributes* target = statsOf(Tag_obj);
    for (Gun& pod : pods) {
      Object& rail = *pod.Hitdian.front();
      pod.ToSky = target && target->IsInSky;
      if (work(pod)) {
        Firing = true;
        rail.activate(false);
      } else if (pod.Hit_cd >= pod.interval - kReadyBeforeLaunch) {
        rail.activate(true);
      }
    }
    work(twinGuns);
  }

  // A call must not outlast its fight: it would swallow the player's taps, and its place would serve the next one.
  void alive() override {
    const bool hasCall = UI_button_move::TagSkill_on || UI_button_move::TagSkill_v3 != Game::Zero_V3;
    if (hasCall && (!Game::IsFire || Game::Safe_on || !stats().Skill_Use)) hangUp();
    VehicleCompanion::alive();
    uplink->activate(UI_button_move::TagSkill_on);
  }

  bool showsReady() const override { return TeamSkill_cd <= 0 && !Game::InSide_on; }

  void answerCall() override {
    if (showsReady()) return awaitPlace();
    hangUp();
    if (Game::InSide_on)
      say("无法连接灰鲸号");
    else
      refuseSkill();
  }

  void awaitPlace() {
    UI_button_move::TagSkill_on = true;
    if (UI_button_move::TagSkill_v3 != Game::Zero_V3) useSkill();
    if (!hasPassed(TeamSkill_timer, kLongestWait)) return;
    hangUp();
    say("取消连接");
  }

  void teamSkill() override {
    Apc_LouisTank_Skill_obj::callDown(*TeamSkill_obj, UI_button_move::TagSkill_v3, HitTag, shooter().strength(900));
    hangUp();
  }

  void hangUp() {
    stats().Skill_Use = UI_button_move::TagSkill_on = false;
    UI_button_move::TagSkill_v3 = Game::Zero_V3;
  }

  void cleanUp() override { hangUp(); }

  float TeamSkill_timer = 0;
};
COMPONENT(Apc_LouisTank);
