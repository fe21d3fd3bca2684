// Two who attach themselves to the hunter in Beaubourg, unasked.
#include <algorithm>

#include "core/Game.h"
#include "core/randomOffset.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "dialogue/Vocabulary.h"
#include "engine/sound.h"
#include "hud/UI_fire.h"
#include "party/Footprints.h"
#include "units/Fighter.h"
#include "units/Turret.h"

namespace {

// A patrol car. It greets whoever comes near its post, drives after him, and joins his fights with its siren on.
class Apc_Police1 : public Fighter {
 public:
  static inline bool Apc_No = false;  // he has sent them all away

  void fields(Fields& f) override {
    Fighter::fields(f);
    f("turret", turret);
    f("guns", guns);
    f("Light", Light);
  }

  void validate(Problems& problems) override {
    Fighter::validate(problems);
    requireStates(problems, "Light", Light, {"Wait", "Alarm", "Dead_light"});
  }

  void frame() override {
    // Whoever comes out of the town has been seen before.
    if (!UI_fire::UI_open && Game::TagOutDian_ID == "OutDian_Scene_Beaubourg_To_Out") Apc_Say_on = true;
    Light->object().get<Sound>().mute = Game::ActionStop || Light->state() != "Alarm";
  }

 private:
  static constexpr float kEscortRange = 30, kGreetingRange = 10, kBeside = 2, kAtPost = 1;

  void prepare() override {
    Start_v3 = object().place();
    if (NowScene_obj != Game::Scene_TagObj) Apc_No = false;  // the others of this area know what he has said
    NowScene_obj = Game::Scene_TagObj;
  }

  void everySecond() override {
    Fighter::everySecond();
    toPlayer_V3 = distance(object().place(), Game::Player_Pos);
    toStart_V3 = distance(object().place(), Start_v3);
  }

  void act() override {
    if (toPlayer_V3 > kEscortRange || Apc_No) return cruise(Start_v3, toStart_V3 > kAtPost);
    const bool hasTime = !Game::IsFire && !UI_NpcSay::NpcSay_on;
    if (hasTime && toPlayer_V3 <= kGreetingRange && !std::exchange(Apc_Say_on, true)) greet();
    Fighter::act();
  }

  void greet() {
    UI_NpcSay::Say(stats().NpcSay_Num);
    MainCamera::LookAtSpeaker(object());
  }

  bool isEngaged() const override { return Game::IsFire && Fighter::isEngaged(); }

  void chase(Object&) override {
    Light->play("Alarm");
    const bool circles = strafe();
    Firing = !reversal.Speed_RD && (Firing || circles);
    drive(turnRate);
    turret.aim(*this);
    for (Gun& gun : guns) work(gun, Firing && toTag_V3 < float(See_Num));
  }

  void rest() override { cruise(footprints.next(object(), Game::Player_Pos), toPlayer_V3 > kBeside); }

  void cruise(Vec2 goal, bool isFar) {
    Light->play("Wait");
    if (!isFar) return play("Wait");
    Rot_z = headingPastPlayer(object(), goal) + swerve();
    drive(turnRate);
    turret.turn(*this, Rot_z, turret.rate);
  }

  void always() override { giveWay(); }

  void die() override {
    Fighter::die();
    UI_fire::Tip(UI_fire::Color_White, "撤退！", object().place(), 1);
    Light->play("Dead_light");
  }

  Turret turret;
  std::array<Gun, 2> guns;
  Ref<Animator> Light;  // the siren, with its sound

  Footprints::Reader footprints;

  static inline Ref<Object> NowScene_obj;  // the area that they patrol
  Vec2 Start_v3;                           // its post
  float toStart_V3 = 0, toPlayer_V3 = 1e9f;
  bool Apc_Say_on = false;  // no greeting is due
  bool Firing = false;      // it has come close enough to open fire
};
COMPONENT(Apc_Police1);

const script::Flags flags{{"Apc_No", &Apc_Police1::Apc_No}};

// A pickpocket with a heart. He sneaks up on the hunter, robs him or, if he finds him poor, slips him something, and
// is gone.
class Apc_Thief : public Component {
 public:
  void fields(Fields& f) override { f("Npc_an", Npc_an); }

  void validate(Problems& problems) override {
    requireStates(problems, "Npc_an", Npc_an, {"Wait", "Move"});
    problems.require(object().find<RoleAttributes>(), "it needs RoleAttributes");
  }

  void lateFrame() override {
    if (!Game::ActionStop && hasPassed(ReTurnCD, 1)) toPlayer_V3 = distance(object().place(), Game::Player_Pos);
  }

  void step() override {
    if (Game::ActionStop) return;
    if (Waitting) {
      Npc_an->play("Wait");
      return expire(Waitting, Wait_cd, 3);
    }
    if (hasPassed(timer_run, kPlanSeconds)) plan();

    Object& self = object();
    if (distance(self.place(), run_on_tag) > 0.5f) {
      self.face(run_on_tag);
      Npc_an->play("Move");
      return walk(self, self.up() * ((Get_on ? 1 : 0.1f) * frameTime()));
    }
    Npc_an->play("Wait");
    if (!Get_on) return;
    say("不见了");
    destroy(self);
  }

  void contactBegin(const Contact& contact) override {
    if (!contact.own.trigger() || contact.other.trigger()) return;
    if (contact.object.tag() == Tag::Scene) {
      timer_run = kPlanSeconds;
      Waitting = true;
    } else if (contact.object.tag() == Tag::Player && hasPrey()) {
      if (!oneIn(3)) return backOff();
      pickPocket();
      Get_on = true;
      timer_run = kPlanSeconds;
      Npc_an->speed = 4;  // no more tiptoeing
    }
  }

 private:
  static constexpr float kPlanSeconds = 10;

  bool hasPrey() const { return !Get_on && Game::User_Num == kHunter && !Game::Pet_UseSee_on; }
  void say(const std::string& text) const { UI_fire::Tip(UI_fire::Color_White, text, object().place(), 2); }

  void plan() {
    const Vec2 aside = randomOffset(3);
    run_on_tag = toPlayer_V3 < 10 && hasPrey() ? Game::Player_Pos + aside / 10 : object().place() + aside;
  }

  // For another try, or he would cling to whoever stands still.
  void backOff() {
    run_on_tag = object().place() + (object().place() - Game::Player_Pos) * 2;
    timer_run = 0;
  }

  void pickPocket() const {
    constexpr int kPoor = 10000, kAlms = 2000, kMostLoot = 10000;
    const int gold = secure().getInt("Gold");
    if (gold < kPoor) {
      Game::GetGold(kAlms);
      say(join("塞了 ", kAlms, " 金币给你，并拍你肩膀表示同情"));
      UI_fire::Say_right_on = true;
      return;
    }
    const int loot = std::min(gold / 100, kMostLoot);
    Game::GetGold(-loot);
    say(join("感觉掉了什么，丢失 ", loot, "金币"));
    UI_fire::Say_error_on = true;
  }

  Ref<Animator> Npc_an;

  float ReTurnCD = 1, toPlayer_V3 = 0;
  Vec2 run_on_tag;        // where he is going; at first, the middle of the town
  float timer_run = 0;    // s since he chose it
  bool Waitting = false;  // he has bumped into something and pauses
  float Wait_cd = 0;
  bool Get_on = false;  // he has had his hand in the hunter's pocket
};
COMPONENT(Apc_Thief);

}  // namespace
