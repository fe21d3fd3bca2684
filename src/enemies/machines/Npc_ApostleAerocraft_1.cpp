#include <algorithm>

#include "combat/Effects.h"
#include "combat/aim/Find_TagObj.h"
#include "core/Game.h"
#include "core/randomOffset.h"
#include "core/view/MainCamera.h"
#include "core/view/Markers.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/Enemy.h"
#include "hud/UI_fire.h"
#include "units/Npc_autoFire.h"

// An examiner in a machine of its own. It looks on from afar and strengthens whoever fights its subject, until it finds
// one of the great machines: round that it closes like a shell, unfolds two guns, and falls with it. A subject that
// nobody fights bores it.
class Npc_ApostleAerocraft_1 : public Enemy {
 public:
  std::vector<std::string> AddTag_Name;  // whom it joins
  Ref<Object> Other_obj;                 // the shell
  Ref<Animator> Other_an;
  std::vector<Ref<Npc_autoFire>> Other_1_Weapon, Other_2_Weapon;  // it unfolds one pair of these
  Ref<Object> Baoqi_obj;                                          // the flash in which they join
  Ref<Object> Skill_1_buff_obj;
  Ref<Object> frame;       // holds the shell and its own body,
  Ref<Object> Npc_an_obj;  // which is this
  Ref<Line_SetTag> link;   // to whom it is about to join

  void fields(Fields& f) override {
    Enemy::fields(f);
    f("AddTag_Name", AddTag_Name);
    f("Other_obj", Other_obj);
    f("Other_an", Other_an);
    f("Other_1_Weapon", Other_1_Weapon);
    f("Other_2_Weapon", Other_2_Weapon);
    f("Baoqi_obj", Baoqi_obj);
    f("Skill_1_buff_obj", Skill_1_buff_obj);
    f("frame", frame);
    f("Npc_an_obj", Npc_an_obj);
    f("link", link);
  }

  void validate(Problems& problems) override {
    Enemy::validate(problems);
    problems.require(!Other_1_Weapon.empty() && Other_1_Weapon.size() == Other_2_Weapon.size(),
                     "its guns come in pairs");
    problems.require(frame && Other_obj && Npc_an_obj && link,
                     "it needs a frame, an Other_obj, a Npc_an_obj and a link");
    requireStates(problems, "Npc_an", Npc_an, {"Get", "On"});
    requireStates(problems, "Other_an", Other_an, {"other_all_open", "other_all_close"});
  }

 private:
  static constexpr float kScanSeconds = 3, kBoostSeconds = 30, kPatience = 60;
  static constexpr float kLeavingSeconds = 30, kStrollSeconds = 10, kThere = 0.2f, kJoinsWithin = 1;
  static constexpr float kForGood = 10000, kLowShadow = 0.1f;

  bool sees(const Object& unit) const { return distance(unit.place(), object().place()) < float(See_Num); }

  // Everybody else on its side in sight.
  void eachNearby(auto&& visit) const {
    for (const Ref<Object>& unit : Game::Npc_all)
      if (unit && unit != object() && sees(*unit)) visit(*unit);
  }

  void act() override {
    if (Game::Dead) return;
    if (isJoined) return cling();
    if (IsLeave) return advance(2 * Speed);
    Seeing ? study() : rest();
  }

  // It hunts nobody.
  void chase(Object&) override {}

  void rest() override {
    Leave_timer = 0;
    link->EndTag_obj = nullptr;
    if (hasPassed(timer_run, kStrollSeconds)) run_on_tag = object().place() + randomOffset(10);
    if (distance(run_on_tag, object().place()) <= kThere) return;
    Rot_z = headingTo(run_on_tag);
    fly();
  }

  void fly() {
    turn(turnRate);
    advance(Speed);
  }

  void study() {
    if (!std::exchange(NpcSay_on, true)) announce();
    Leave_timer += frameTime();
    if (Leave_timer >= kPatience && !IsHaveNpc) return leave();
    if (hasPassed(SeeNpc_timer, kScanSeconds)) {
      IsHaveNpc = false;
      eachNearby([&](Object&) { IsHaveNpc = true; });
    }

    if (!AddTag_Obj) {
      if (hasPassed(AddTag_timer, kScanSeconds)) findPartner();
      if (IsHaveNpc && hasPassed(Skill_1_timer, kBoostSeconds)) boost();
    } else if (partnerHealth() < 1) {
      AddTag_Obj = nullptr;
      shout("目标丢失！");
    }
    link->EndTag_obj = AddTag_Obj;
    AddTag_Obj ? approach() : keepAway();
  }

  void announce() {
    UI_NpcSay::SayOn("（未知的飞行器出现了）");
    shout("发现目标：" + Game::Player_Name + "！");
    UI_fire::Say_error_on = true;
    MainCamera::LookAtTagObj(object());
  }

  void leave() {
    IsLeave = true;
    shout("该目标没有研究价值！");
    destroy(object(), kLeavingSeconds);
  }

  void findPartner() {
    eachNearby([&](Object& unit) {
      const auto* stats = unit.find<RoleAttributes>();
      if (!stats || !std::ranges::count(AddTag_Name, stats->Name)) return;
      AddTag_Obj = unit;
      shout("发现可结合的目标！");
    });
  }

  void boost() {
    eachNearby([&](Object& unit) {
      auto* stats = unit.find<RoleAttributes>();
      if (!stats) return;
      strengthen(*stats, 50, 10);
      if (!stats->IsMechanics) stats->HpUp(500);
    });
    shout("提高测试难度！");
    spawnAt(Skill_1_buff_obj, object());
  }

  void strengthen(RoleAttributes& unit, int attack, float seconds) const {
    unit.MoveSpeedUp(0.5f, seconds, stats().Name);
    unit.DefRateUp(0.5f, seconds, stats().Name);
    unit.AtkUp(attack, seconds, stats().Name);
  }

  void keepAway() {
    play("Wait");
    if (!Tag_obj) return;
    Rot_z = headingTo(Tag_obj->place()) + (toTag_V3 < float(See_Num) / 2 ? 180 : 0);
    fly();
  }

  void approach() {
    play("Get");
    Rot_z = headingTo(AddTag_Obj->place());
    fly();
    if (distance(AddTag_Obj->place(), object().place()) <= kJoinsWithin) join();
  }

  // ---- joined ----

  int partnerHealth() const {
    const RoleAttributes* partner = statsOf(AddTag_Obj);
    return partner ? partner->Hp : 0;
  }

  void join() {
    isJoined = true;
    shout("结合的目标！");
    RoleAttributes& partner = *statsOf(AddTag_Obj);
    partner.Hp_max += stats().Hp_max;
    partner.HpUp(partner.Hp_max / 2);
    strengthen(partner, 300, kForGood);
    spawnAt(Baoqi_obj, object());

    const int pair = randomInt(0, int(Other_1_Weapon.size()));
    for (const Ref<Npc_autoFire>& gun : {Other_1_Weapon[pair], Other_2_Weapon[pair]}) {
      gun->User_obj = AddTag_Obj;
      gun->object().activate(true);
    }

    // From now on it is a part of its partner, and nobody's target: shots at a flyer would pass over both.
    object().tag(Tag::SceneEdge);
    stats().On = stats().CanLock = false;
    for (const Ref<Sprite>& picture : stats().Sprite_all) picture->shadow = kLowShadow;
    object().get<Collider>().enable(false);
    object().get<Find_TagObj>().enable(false);
    link->EndTag_obj = nullptr;
    Other_obj->activate(true);
    play("On");
  }

  void cling() {
    if (partnerHealth() <= 0) {
      stats().Hp = 0;
      return;
    }
    const RoleAttributes& partner = *statsOf(AddTag_Obj);
    object().pose(AddTag_Obj->place(), AddTag_Obj->angle());
    frame->depth((partner.Sprite_all.empty() ? *AddTag_Obj : partner.Sprite_all.front()->object()).depth() - 1);
    Npc_an_obj->activate(!partner.IsHide);
    Other_an->play(partner.IsHide ? "other_all_close" : "other_all_open");
  }

  void recordKill() override { Game::SaveNpcDead(Kill, true); }

  bool NpcSay_on = false;
  bool IsHaveNpc = false;  // others of its side are near
  float SeeNpc_timer = 0;
  bool IsLeave = false;
  float Leave_timer = 0;
  float Skill_1_timer = 0;
  Ref<Object> AddTag_Obj;  // its partner
  float AddTag_timer = 0;
  bool isJoined = false;
  Vec2 run_on_tag;
  float timer_run = kStrollSeconds;
};
COMPONENT(Npc_ApostleAerocraft_1);
