// The ancient bat of the Bea peak, and the eleventh apostle that comes down to take it away.
#include <algorithm>
#include <array>

#include "bosses/story/StoryBoss.h"
#include "combat/Effects.h"
#include "combat/aim/Find_TagObj.h"
#include "combat/fields/Bullet_SpaceWarp.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/shots/Bullet_Box.h"
#include "combat/shots/Bullet_ElectricCurrent.h"
#include "core/Game.h"
#include "core/randomOffset.h"
#include "core/view/MainCamera.h"
#include "core/view/Markers.h"
#include "core/view/ShakeCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "hud/UI_fire.h"

namespace {

constexpr const char* kQuest = "FeederTask_00023_Save";
enum Stage { kLanded = 1, kSighted, kIntroduced, kAsked, kFights, kStopped, kLeaves, kGone };

int stage() { return plain().getInt(kQuest); }

// How the apostle comes and goes.
struct Passage {
  Ref<Object> Stone_obj, SphereEffect_obj;

  void fields(Fields& f) {
    f.required("Stone_obj", Stone_obj);
    f.required("SphereEffect_obj", SphereEffect_obj);
  }

  void show(Vec2 place) const {
    for (int stone = 0; stone < 10; ++stone) instantiate(*Stone_obj, place + randomOffset(30, 0.1f));
    instantiate(*SphereEffect_obj, place);
    ShakeCamera::quake();
  }
};

}  // namespace

// A pylon that the apostle drops beside its prey. It shocks whoever comes near, and feeds its owner along a line.
class Npc_Boss_Apostle11_SetDevic : public Fighter {
 public:
  Ref<Object> Bullet_obj;

  void fields(Fields& f) override {
    Fighter::fields(f);
    f("Bullet_obj", Bullet_obj);
  }

  void validate(Problems& problems) override {
    Fighter::validate(problems);
    problems.require(Bullet_obj && Bullet_obj->find<Bullet_ElectricCurrent>(), "Bullet_obj must be a current");
  }

 private:
  static constexpr int kReach = 4;

  void prepared() override { giveWay(0.2f); }
  void rest() override {}

  void chase(Object& target) override {
    HitCd += frameTime();
    if (HitCd < 2 || toTag_V3 > kReach) return;
    HitCd = 0;
    const RoleAttributes* victim = statsOf(target);
    spawnAt(Bullet_obj, object())
        ->get<Bullet_ElectricCurrent>()
        .Input(Side::Apc, kReach, 6, 500, victim && victim->IsInSky);
  }

  float HitCd = 0;
};
COMPONENT(Npc_Boss_Apostle11_SetDevic);

// It stands by, untouchable, and talks, unless the player defies it. Then it fights until a fifth of its health is
// gone, finds him worth studying, and leaves. It never dies.
class Npc_Boss_Apostle11 : public StoryBoss {
 public:
  struct Field {
    Ref<Object> effect;
    std::string call;
    void fields(Fields& f) {
      f.required("effect", effect);
      f.required("call", call);
    }
  };

  Ref<Animator> an_Top, an_Other, Skill_5_FindLine;  // the head, the six arms, the search light
  Skill salvo, field;
  Gun lasers;
  std::vector<Field> Skill_3_obj;
  Ref<Object> SetDevic_obj;
  Ref<Object> Skill_5_Hitdian, Skill_5_Line, Skill_5_Tip;  // where it holds a captive, its beam, the ring round him
  Color Skill_5_Blue, Skill_5_Red;                         // of that ring: for the living and for machines
  Attack Skill_6_HitObj;
  Ref<Object> Skill_6_obj, Skill_6_tip;  // the trail of its spin, and the ring that warns of it
  Ref<Object> specimen;                  // the bat in its jar
  Passage passage;

  // Holds him in the beam for twenty seconds from now.
  void seize(Object& captive) {
    Skill_5_obj = captive;
    Skill_5_timer = 0;
  }

  void fields(Fields& f) override {
    StoryBoss::fields(f);
    f("an_Top", an_Top);
    f("an_Other", an_Other);
    f("Skill_5_FindLine", Skill_5_FindLine);
    f("salvo", salvo);
    f("field", field);
    f("lasers", lasers);
    f("Skill_3_obj", Skill_3_obj);
    f("SetDevic_obj", SetDevic_obj);
    f("Skill_5_Hitdian", Skill_5_Hitdian);
    f("Skill_5_Line", Skill_5_Line);
    f("Skill_5_Tip", Skill_5_Tip);
    f("Skill_5_Blue", Skill_5_Blue);
    f("Skill_5_Red", Skill_5_Red);
    f("Skill_6_HitObj", Skill_6_HitObj);
    f("Skill_6_obj", Skill_6_obj);
    f("Skill_6_tip", Skill_6_tip);
    f("specimen", specimen);
    f("passage", passage);
  }

  void validate(Problems& problems) override {
    StoryBoss::validate(problems);
    problems.require(SetDevic_obj && Skill_5_Hitdian && Skill_5_Line && Skill_5_Tip && Skill_6_tip && specimen,
                     "a part of its devices, beam or spin is not set");
    problems.require(Skill_3_obj.size() > kWarpField, "Skill_3_obj lacks the warp field");
    requireStates(problems, "an_Top", an_Top, {"top_Wait", "top_Firing", "top_Xuanzhuan"});
    requireStates(problems, "an_Other", an_Other, {"Wait", "Fire", "Xuanzhuan"});
    requireStates(problems, "Skill_5_FindLine", Skill_5_FindLine, {"Skill_5_FindLine"});
  }

 private:
  static constexpr int kRecognisesTalk = 100089, kHaltTalk = 100090, kSampleTalk = 100091, kStopTalk = 100092;
  static constexpr std::size_t kWarpField = 1;
  static constexpr float kCaptureReach = 10, kSpinSeconds = 5;

  struct Device {
    Ref<Object> SetDevic;
    float timer = 0;
  };

  // ---- its part in the quest ----

  void prepare() override {
    for (Device& device : devices) device.timer = float(randomInt(0, 60));
  }

  void prepared() override {
    StoryBoss::prepared();
    giveWay();  // it may have landed on him
  }

  void GetRoleAttributes() override {
    StoryBoss::GetRoleAttributes();
    AtkRateUp += (Rage_power - 1) / 10;
  }

  // No hit rouses it.
  void wasHit() override {
    Boss::wasHit();
    protest();
  }

  // While nothing can hurt it, no shot counts as a hit.
  void sensed(Object& other) override {
    if (other.tag() == Tag::ApcHit) protest();
  }

  void protest() const {
    if (!on) shout("请停止攻击");
  }

  void alive() override {
    StoryBoss::alive();
    if (stage() == kFights) on = true;
    stats().IsInvincible = stats().IsNeutral = !on;
    // The tap that speaks to it must not begin a fight, in which nobody may talk.
    if (!on && Game::TagLock_NpcObj == object()) Game::TagLock_NpcObj = nullptr;
    hold();
    if (const int spared = toInt(float(stats().Hp_max) * 0.8f); on && stats().Hp <= spared) breakOff(spared);
    if (stage() == kLeaves) leave();
    chooseTalk();
  }

  void die() override {}

  void breakOff(int health) {
    on = false;
    plain().setInt(kQuest, kStopped);
    plain().setInt("FeederTask_00024_Save", 1);
    MainCamera::LookAtTag(object().place());
    UI_NpcSay::Say(kStopTalk);
    stats().ClearBuff();
    stats().IsInvincible = stats().IsNeutral = true;
    stats().Hp = health;
    stats().NpcView();
    if (Skill_5_obj) letGo();
    for (const Device& device : devices)
      if (RoleAttributes* pylon = statsOf(device.SetDevic)) pylon->Hp = 0;
    hold();
    rest();
  }

  void leave() {
    UI_NpcSay::SayOn(stats().Name + "离开了");
    passage.show(object().place());
    plain().setInt(kQuest, kGone);
    destroy(object());
  }

  // A question that was left unanswered is asked again.
  void chooseTalk() {
    int& talk = stats().NpcSay_Num;
    if (stage() == kSighted) talk = plain().getInt("Boss_Apostle9_Kill") == 1 ? kRecognisesTalk : kHaltTalk;
    if (stage() == kIntroduced || stage() == kAsked) talk = kSampleTalk;
    if (stage() == kFights) talk = 0;
    if (stage() == kStopped) talk = kStopTalk;
  }

  void introduce() override {
    if (stage() == kLanded) {
      plain().setInt(kQuest, kSighted);
      say(sighting);
      MainCamera::LookAtTagObj(object());
    }
    showOverhead(load("Prefabs/Tip_Find_obj"));
  }

  // ---- the fight ----

  // It has music of its own, and none while it only looks on.
  void chase(Object& target) override {
    if (!std::exchange(hasSighted, true)) introduce();
    if (!on) return;
    Game::Noa_on = true;
    Rot_z = headingTo(Tag_V3);
    stride();
    workLasers();
    workField();
    if (!Skill_5_obj) workDevices(target);
    if (!Skill_5_obj && !Skill_6_on) search();
    Skill_6_on ? spin() : windUp();
    if (startles() && !Skill_6_on) {
      Skill_6_timer += 100;
      stats().SuperArmor_value = 3;
    }
  }

  void rest() override {
    play("Wait");
    if (Skill_6_on) endSpin();
    Skill_6_tip->activate(false);
    ReView();
    Clear();
    field.on = false;
    destroy(Skill_3_Tag);
  }

  void Clear() {
    salvo.on = false;
    lasers.cease();
    an_Other->play("Wait");
  }

  void ReView() { harden(false); }
  void UpView() { harden(true); }

  void announce(const std::string& call) const { shout(stats().Name + call); }

  // Its lasers and blades spare nobody.
  Shooter againstAll() const {
    Shooter own = shooter();
    own.side = Side::All;
    return own;
  }

  float rangeOf(const Object& other) const { return distance(object().place(), other.place()); }

  // The player and his friends, as far as they stand within 20 degrees of straight ahead.
  std::vector<Ref<Object>> thoseAhead() const {
    std::vector<Ref<Object>> found{Game::Player_obj};
    std::ranges::copy(object().get<Find_TagObj>().Tag_obj_all(), std::back_inserter(found));
    std::erase_if(found, [&](const Ref<Object>& other) {
      return !other || !isWithinAngle(object().up(), other->place() - object().place(), 20);
    });
    return found;
  }

  void stride() {
    if (salvo.on || Skill_6_on) return play("Wait");
    if (toTag_V3 < 6 && !std::exchange(reversal.Speed_RD, true)) reversal.seconds = float(3 - randomInt(0, 2));
    drive(turnRate);
  }

  void workLasers() {
    const auto isFar = [&](const Ref<Object>& other) { return rangeOf(*other) > kCaptureReach; };
    if (begins(salvo, !Skill_6_on && salvo.timer >= salvo.seconds && std::ranges::any_of(thoseAhead(), isFar)))
      an_Other->restart("Fire");
    if (!salvo.on) return;
    lasers.warn(salvo.age <= 1);
    if (salvo.age > 1 && !lasers.isBeaming()) lasers.fire(againstAll());
    if (salvo.ends()) Clear();
  }

  // Against somebody who shoots from afar it always bends the air.
  void workField() {
    if (field.ends()) destroy(Skill_3_Tag);
    if (!begins(field, !Skill_6_on)) return;
    const Field& kind = toPlayer_V3 > 20 ? Skill_3_obj[kWarpField] : anyOf(Skill_3_obj);
    Skill_3_Tag = instantiate(*kind.effect, object().place());
    Skill_3_Tag->parent(&object());
    if (auto* warp = Skill_3_Tag->find<Bullet_SpaceWarp>()) warp->User_obj = object();
    announce(kind.call);
  }

  void workDevices(const Object& target) {
    for (auto& [SetDevic, seconds] : devices) {
      if (!hasPassed(seconds, 60)) continue;
      seconds = float(randomInt(0, 60));
      if (!SetDevic) {
        SetDevic = spawnAt(SetDevic_obj, target);
        SetDevic->get<Line_SetTag>().EndTag_obj = object();
        return ShakeCamera::quake();
      }
      stats().HpUp(100);
      if (rangeOf(*SetDevic) < 30) return;
      UI_fire::Tip(UI_fire::Color_White, "断开连接！", SetDevic->place(), 2);
      statsOf(SetDevic)->Hp = 0;
      return;
    }
  }

  // ---- the capture beam ----

  void search() {
    if (Skill_5_timer >= 4) Skill_5_FindLine->play("Skill_5_FindLine");
    if (!hasPassed(Skill_5_timer, 5)) return;
    Skill_5_FindLine->play("Wait");
    announce("：搜索目标！");
    float Skill_5_Near = kCaptureReach;
    for (const Ref<Object>& other : thoseAhead()) {
      if (rangeOf(*other) > Skill_5_Near) continue;
      Skill_5_Near = rangeOf(*other);
      seize(*other);
    }
    if (Skill_5_obj && Skill_5_obj == Skill_5_AgainObj) announce("：强化电流！");
  }

  // Also in peace: that is how it takes the bat.
  void hold() {
    if (Skill_5_obj && hasPassed(Skill_5_timer, 20)) letGo();
    const bool holds = bool(Skill_5_obj);
    an_Top->play(holds ? "top_Firing" : Skill_6_on ? "top_Xuanzhuan" : "top_Wait");
    Skill_5_Line->get<Line_SetTag>().EndTag_obj = Skill_5_obj;
    Skill_5_Tip->activate(holds);
    specimen->activate(on || !holds);
    if (!holds) return;

    Skill_5_obj->place(mix(Skill_5_obj->place(), Skill_5_Hitdian->place(), clamp(5 * frameTime(), 0, 1)));
    Skill_5_Tip->place(Skill_5_obj->place());
    RoleAttributes* captive = statsOf(Skill_5_obj);
    if (!captive) return;
    Skill_5_Tip->localScale(0.2f * float(captive->BodySize));
    Skill_5_Tip->get<Sprite>().colour = captive->IsMechanics ? Skill_5_Red : Skill_5_Blue;
    if (!captive->IsInvincible) shock(*captive);
  }

  // Whoever is caught twice running gets the stronger current.
  void shock(RoleAttributes& captive) {
    if (captive.IsMechanics) {
      captive.Debuff_TankNoDown(3);
      captive.Debuff_Confusion(2, false, true);
    } else {
      captive.Debuff_Dizzy(2, false, true);
    }
    const bool again = Skill_5_obj == Skill_5_AgainObj;
    if (hasPassed(Skill_HitCd, again ? 0.3f : 0.5f))
      captive.HpDown(shooter().strength(again ? 350 : 150), 30, false, false, object(), 0);
  }

  // The stun is renewed so often that sleep always comes of it. Both end here, or he would lie in its blades.
  void letGo() {
    if (RoleAttributes* captive = statsOf(Skill_5_obj)) {
      captive->Debuff_TankNoDown_timer = captive->Debuff_Confusion_timer = 0;
      captive->Debuff_Dizzy_timer = captive->Debuff_Sleep_timer = 0;
    }
    Skill_5_AgainObj = std::exchange(Skill_5_obj, nullptr);
  }

  // ---- the spin, for whoever stays close ----

  void windUp() {
    if (toTag_V3 > 5) Skill_6_timer = 0;
    Skill_6_timer += frameTime();
    const bool isFree = !salvo.on && !Skill_5_obj;
    Skill_6_tip->activate(isFree && Skill_6_timer > kSpinSeconds - 2);
    if (!isFree || Skill_6_timer < kSpinSeconds) return;

    Skill_6_on = true;
    Skill_6_timer = 0;
    announce("：退下吧！！");
    an_Other->restart("Xuanzhuan");
    Skill_5_FindLine->play("Wait");
    UpView();
    object().get<Body>().kind = Body::Kind::Kinematic;
    object().get<Body>().velocity = {};
    Skill_6_HitObj.arm(againstAll()).activate(true);
  }

  void spin() {
    ShakeCamera::quake();
    Game::IsSceneHit_on = true;
    object().turn(160 * Skill_6_timer * frameTime());
    if (hasPassed(Skill_6_cd, 0.3f)) spawnAt(Skill_6_obj, object());
    if (hasPassed(Skill_6_timer, kSpinSeconds)) endSpin();
  }

  void endSpin() {
    Skill_6_on = false;
    Skill_6_timer = Skill_5_timer = 0;
    Skill_6_HitObj.shots->activate(false);
    ReView();
    an_Other->play("Wait");
    spawnAt(Skill_6_obj, object());
    object().angle(Rot_z);
    object().get<Body>().kind = Body::Kind::Dynamic;
  }

  bool hasSighted = false;
  Ref<Object> Skill_3_Tag;  // the field that is up
  std::array<Device, 5> devices;
  Ref<Object> Skill_5_obj, Skill_5_AgainObj;  // its captive, and the last one
  float Skill_5_timer = 0;                    // s of searching, or of holding
  float Skill_HitCd = 0;
  bool Skill_6_on = false;
  float Skill_6_timer = 0;  // s for which its target has been close, or of spinning
  float Skill_6_cd = 0;
};
COMPONENT(Npc_Boss_Apostle11);

// On the ground it bites and screams. Then it takes off, hops round its prey in a trail of gas and drops on him. On
// its own peak nobody gets to finish it: at half its health the apostle comes.
class Npc_Boss_AncientBat : public StoryBoss {
 public:
  Attack Fly_Hit, Hit_obj;  // the gas and the bite
  Ref<Object> Hitdian, Baoqi_obj;
  Ref<Object> figure;  // what rises above the trees
  Skill salvo;
  Gun screams;
  Ref<Object> Apostle11_obj;
  std::vector<Vec2> NearPos_All;  // where the apostle may land

  void fields(Fields& f) override {
    StoryBoss::fields(f);
    f("Fly_Hit", Fly_Hit);
    f("Hit_obj", Hit_obj);
    f("Hitdian", Hitdian);
    f("Baoqi_obj", Baoqi_obj);
    f("figure", figure);
    f("salvo", salvo);
    f("screams", screams);
    f("Apostle11_obj", Apostle11_obj);
    f("NearPos_All", NearPos_All);
  }

  void validate(Problems& problems) override {
    StoryBoss::validate(problems);
    problems.require(Hitdian && figure, "it needs Hitdian and figure");
    problems.require(Apostle11_obj && !NearPos_All.empty(), "it needs Apostle11_obj and NearPos_All");
    requireStates(problems, "Npc_an", Npc_an, {"Fly", "Skill", "Hit", "Caught"});
  }

 private:
  static inline bool isAnnounced = false;  // once for a whole flock

  void prepare() override { isAnnounced = false; }

  void introduce() override {
    if (!std::exchange(isAnnounced, true)) StoryBoss::introduce();
  }

  void wasHit() override {
    StoryBoss::wasHit();
    Fly_timer += 0.2f;
  }

  void showHelpless() override {
    screams.cease();
    play(Task_on ? "Caught" : helplessState);
  }

  void alive() override {
    StoryBoss::alive();
    if (!Task_on && isWanted()) callApostle();
    if (Task_on) return beTaken();
    if (!Fly && !stats().IsInLand) takeOff(randomInt(1, 6));
    showHeight(Fly);
  }

  void die() override {
    if (stats().IsInSky) removal = Removal::AtOnce;
    screams.cease();
    showHeight(false);
    StoryBoss::die();
  }

  void act() override {
    if (!Task_on) StoryBoss::act();
  }

  void rest() override {
    screams.cease();
    if (isHome() && stats().IsInLand) Fly = false;
    StoryBoss::rest();
  }

  void fight(Object&) override {
    if (stats().IsInWater) flyClear();
    Fly ? fly() : stand();
  }

  void touching(Object& other) override {
    if (Game::Dead || stats().State_Inaction || Task_on) return;
    if (isSceneTag(other.tag()) || other.tag() == Tag::Water) flyClear();
    if (Tag_obj != other || Firing || BeHitting || !pointsAtTarget(object(), 30)) return;
    beginFiring();
    Fly_timer += 0.3f;
    Npc_an->restart("Hit");
    Hit_obj.release(shooter(), *Hitdian);
  }

  // ---- on the ground ----

  void stand() {
    Rot_z = headingTo(Tag_V3);
    if (!BeHitting && !Firing) {
      turn(turnRate);
      play(Skill_1_value > 0 ? "Skill" : "Wait");
    }
    const bool isAtEase = toTag_V3 >= 3 && toTag_V3 <= 6;
    if (hasPassed(Fly_timer, 15 / Rage_power + 10, frameTime() * (isAtEase ? 1 : 2))) {
      takeOff(randomInt(1, 6));
      burst();
      spawnAt(Baoqi_obj, object());
    } else if (Skill_1_value > 0) {
      if (work(screams)) --Skill_1_value;
    } else {
      if (begins(salvo)) Skill_1_value = randomInt(3, 5);
      screams.warn(salvo.timer > salvo.wait(Rage_power) - 1);
    }
  }

  // ---- in the air ----

  void takeOff(int hops) {
    Fly = true;
    Fly_value = hops;
    Fly_timer = 0;
    Fly_V3.reset();
  }

  void flyClear() {
    Fly = true;
    Fly_value = 3;
  }

  void showHeight(bool isUp) {
    if (std::exchange(stats().IsInSky, isUp) != isUp) stats().SetLayer(isUp ? Layer::Sky : Layer::LargeUnit);
    figure->localDepth(isUp ? -5 : 0);
    auto* height = object().find<Buff_EarthquakeUp>();
    if (!isUp) {
      if (height) height->timerMax = 0;
      return;
    }
    stats().SavePos = Game::Null_V3;
    if (height) return;
    height = &object().add<Buff_EarthquakeUp>();
    height->Rot_lock_on = false;
    height->timerMax = 10;
  }

  // The last hop ends on its target.
  void fly() {
    Skill_1_value = 0;
    screams.cease();
    if (!Fly_V3) Fly_V3 = --Fly_value < 1 ? Tag_V3 : Tag_V3 + randomOffset(5);
    if (distance(object().place(), *Fly_V3) > 1) {
      hop();
    } else {
      Fly_V3.reset();
      Fly = Fly_value > 0;
      if (!Fly) burst();
    }
    if (hasPassed(Fly_HitCd, 0.3f)) Fly_Hit.release(shooter(), object());
  }

  void hop() {
    const Vec2 place = object().place();
    Rot_z = headingTo(*Fly_V3);
    play("Fly");
    if (Game::InSide_on && !isLineClear(place, place + object().up() * 2))
      Fly_V3 = (place.x < Fly_V3->x ? place - *Fly_V3 : *Fly_V3 - place) + randomOffset(3);
    object().angle(Rot_z);
    advance(Speed * (Rage_power / 3 + 1));
    if (!hasPassed(Fly_V3_ReTimer, 6)) return;
    Fly_V3.reset();
    ++Fly_value;
  }

  void burst() {
    for (int angle = 0; angle < 360; angle += 40) {
      Object& cloud = instantiate(Fly_Hit.arm(shooter()), object().place(), float(angle));
      cloud.get<Body>().velocity = cloud.up() * 2;
      cloud.get<Bullet_Box>().Dead_timer = 7;
    }
  }

  // ---- the apostle's sample ----

  bool isWanted() const {
    const auto isTwin = [&](const Object* other) {
      const auto* theirs = other->find<RoleAttributes>();
      return other != &object() && theirs && theirs->Name == stats().Name;
    };
    return isEngaged() && stats().Hp <= stats().Hp_max / 2 && stage() < kLanded &&
           Game::TagScene_ID == "Scene_BeaForest_MountainRange3" && std::ranges::none_of(peekTagged(Tag::Npc), isTwin);
  }

  void callApostle() {
    Task_on = true;
    plain().setInt(kQuest, kLanded);
    const Vec2 place = object().place();
    const Vec2 NearPos = std::ranges::min(NearPos_All, {}, [&](Vec2 point) { return distance(point, place); });
    Apostle11_TagObj = instantiate(*Apostle11_obj, NearPos, heading(NearPos, place, 0)).get<Npc_Boss_Apostle11>();
    statsOf(Apostle11_TagObj->object())->BeHit_On = true;
    Apostle11_TagObj->passage.show(NearPos);

    // The beam lifts it over the stones, and alone decides its size.
    showHeight(true);
    destroy(object().get<Buff_EarthquakeUp>());
  }

  void beTaken() {
    RoleAttributes& own = stats();
    Task_on = own.IsInvincible = own.IsNeutral = own.State_Inaction = bool(Apostle11_TagObj);
    if (!Task_on) return object().localScale(1);

    own.Hp = std::max(own.Hp, 1);  // it is wanted alive
    Apostle11_TagObj->seize(object());
    if (distance(object().place(), Apostle11_TagObj->object().place()) > 4) return;
    MainCamera::LookAtTag(object().place());
    if (hasPassed(Task_timer, 3)) return destroy(object());
    object().localScale(clamp(3 - Task_timer, 0.1f, 1));
  }

  bool Fly = false;
  int Fly_value = 0;           // hops to come
  std::optional<Vec2> Fly_V3;  // where this one ends
  float Fly_timer = 100;       // toward the take-off; the first comes at once
  float Fly_V3_ReTimer = 0, Fly_HitCd = 0;
  int Skill_1_value = 0;  // screams to come
  bool Task_on = false;   // it hangs in the apostle's beam
  float Task_timer = 0;
  Ref<Npc_Boss_Apostle11> Apostle11_TagObj;
};
COMPONENT(Npc_Boss_AncientBat);
