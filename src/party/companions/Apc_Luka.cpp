// Luka, the mechanic: he builds what fights for him, and mends what the others break.
#include <algorithm>
#include <array>
#include <vector>

#include "combat/Effects.h"
#include "combat/aim/Find_TagObj.h"
#include "combat/hit/Hit_Obj.h"
#include "core/Game.h"
#include "hud/UI_fire.h"
#include "party/Game_Team.h"
#include "party/companions/FootCompanion.h"
#include "party/companions/VehicleCompanion.h"

// A gun on a tripod. It stays until it is shot to pieces or the party leaves, and fires while it is still turning.
class Apc_autoFire : public Component {
 public:
  Gun gun;
  Ref<Object> Paotai_rot;
  float See_Num = 0, Rot_Speed = 100;

  void fields(Fields& f) override {
    f("gun", gun);
    f("Paotai_rot", Paotai_rot);
    f("See_Num", See_Num);
    f("Rot_Speed", Rot_Speed);
  }

  // It hunts whom its builder hunts, and keeps the strength that he has at this moment.
  void Input(const std::string& FindTag, const Shooter& builder) {
    gun.Atk = builder.strength(gun.Atk);
    gun.Hit_cd = randomFloat(0, gun.interval);
    applyStats(object().get<RoleAttributes>());
    auto& finder = object().get<Find_TagObj>();
    finder.Input(FindTag, See_Num);
    finder.See_Num = See_Num;
  }

  void lateFrame() override {
    if (Game::ActionStop) return;
    const auto& finder = object().get<Find_TagObj>();
    const bool Autoing = Game::IsFire && finder.Tag_obj && finder.ToTag_obj_distance <= See_Num;
    const float Paotai_rot_z = Autoing ? heading(object().place(), finder.Tag_obj->place()) : object().angle();
    Paotai_rot->angle(turnToward(Paotai_rot->angle(), Paotai_rot_z, Rot_Speed * frameTime()));
    if (!Autoing) return;
    gun.cool();
    if (gun.isLoaded()) gun.fire({.user = object(), .side = oppositeSide(finder.Tag_tagName)});
  }
};
COMPONENT(Apc_autoFire);

// He stays near the hunter and puts up one turret after another. Ten hits make him drop his work.
class Apc_Luka : public FootCompanion {
 public:
  Ref<Object> Hitdian;
  Ref<Object> Apc_Skill_obj1, Apc_Skill_obj2;  // templates: the light and the heavy turret
  Ref<Object> Effect_skill_obj;
  Ref<Object> Skill_Bar, Skill_BarTop;

  void fields(Fields& f) override {
    FootCompanion::fields(f);
    f("Hitdian", Hitdian);
    f("Apc_Skill_obj1", Apc_Skill_obj1);
    f("Apc_Skill_obj2", Apc_Skill_obj2);
    f("Effect_skill_obj", Effect_skill_obj);
    f("Skill_Bar", Skill_Bar);
    f("Skill_BarTop", Skill_BarTop);
  }

  void validate(Problems& problems) override {
    FootCompanion::validate(problems);
    requireStates(problems, "Npc_an", Npc_an, {"Hit"});
  }

 private:
  static constexpr float kRestSeconds = 10, kBuildSeconds = 3;

  void wasHit() override { ++Skill_stop; }
  bool isHeld() const override { return BeHitting || Skill_on; }

  void fight() override {
    roam();
    Skill_Bar->activate(Skill_on);
    if (Skill_on)
      build();
    else
      Skill_on = hasPassed(Skill_Cd, kRestSeconds);
    if (Skill_stop < 10) return;
    Skill_stop = 0;
    Skill_Timer = 0;
    stopBuilding(kRestSeconds / 2);
  }

  void build() {
    Skill_BarTop->localScale({std::min((Skill_Timer + 0.01f) / kBuildSeconds, 1.f), 1});
    play("Hit");
    if (hasPassed(Skill_on_timer, 0.3f)) spawnAt(Effect_skill_obj, *Hitdian);
    if (!hasPassed(Skill_Timer, kBuildSeconds)) return;
    Skill_on = false;
    say("去吧！");
    Object& built = *spawnAt(oneIn(4) ? Apc_Skill_obj2 : Apc_Skill_obj1, *Hitdian);
    built.get<Apc_autoFire>().Input(object().get<Find_TagObj>().Tag_tagName, shooter());
  }

  void stopBuilding(float rested) {
    Skill_on = false;
    Skill_Cd = rested;
    Skill_Bar->activate(false);
    roamAnew();
  }

  // The next fight finds him ready to build.
  void rest() override {
    if (Npc_an->state() == "Hit") play("Wait");
    stopBuilding(kRestSeconds);
    FootCompanion::rest();
  }

  bool Skill_on = false;  // he is building
  float Skill_Cd = kRestSeconds, Skill_Timer = 0, Skill_on_timer = 0;
  int Skill_stop = 0;  // hits that he has taken
};
COMPONENT(Apc_Luka);

namespace {

// What the wrecker and its drones share: every ten seconds they look for a damaged machine, and weld it once a second.
class Welder {
 public:
  Ref<Object> Hit_obj;  // the child that carries the repair; it is shown for a moment at each pulse
  Ref<Object> Tag_obj;  // the patient

  void reset() {
    Repair_timer = 10;
    Hit_obj->activate(false);
  }

  void coolDown() {
    if (Hit_obj->ownActive() && hasPassed(Fire_timer, 0.3f)) Hit_obj->activate(false);
  }

  void scan(const Object& wrecker) {
    if (!hasPassed(Repair_timer, 10) || Tag_obj) return;
    std::vector<Ref<Object>> Repair_obj;
    for (const Ref<Object>& ally : Game::Apc_all)
      if (ally != wrecker && needsRepair(ally)) Repair_obj.push_back(ally);
    if (needsRepair(Game::Player_obj)) Repair_obj.push_back(Game::Player_obj);
    if (!Repair_obj.empty()) Tag_obj = anyOf(Repair_obj);
  }

  bool isPulseDue() { return hasPassed(Hit_cd, 1); }

  void pulse(Object& user, int value) const {
    Hit_obj->activate(true);
    auto& carrier = Hit_obj->get<Hit_Obj>();
    carrier.Clear();
    carrier.Input(user, Side::Apc, Tag_obj, false, 0, 30, false, false, true, 0);
    carrier.InputBuff_HpUp(value);
  }

  void releaseIfWhole(const Object& user) {
    if (needsRepair(Tag_obj)) return;
    if (isPartyTag(Tag_obj->tag()) && isWithinReach(*Tag_obj))
      UI_fire::Tip(UI_fire::Color_White, "维修完毕！", user.place(), 2);
    Tag_obj = nullptr;
  }

 private:
  // Whom the player has left behind must do without.
  static bool isWithinReach(const Object& unit) { return distance(unit.place(), Game::Player_Pos) <= 20; }

  // Of the player's vehicle it is the armour that is mended.
  static bool needsRepair(const Ref<Object>& unit) {
    const RoleAttributes* machine = statsOf(unit);
    if (!machine || !machine->IsMechanics || !unit->isActive() || !isWithinReach(*unit)) return false;
    if (unit->tag() == Tag::Player) return unit == Game::Player_obj && machine->Sp < machine->Sp_max;
    return unit->tag() == Tag::Apc && machine->Hp < machine->Hp_max;
  }

  float Repair_timer = 10, Hit_cd = 0, Fire_timer = 0;
};

}  // namespace

// A repair drone. It welds until its charges are spent, and flies home.
class Apc_LukaTank_Skill_obj : public Component {
 public:
  int Value = 0;  // charges

  void fields(Fields& f) override { f("Hit_obj", welder.Hit_obj); }

  void recharge(Object& owner, int charges) {
    MySelf_obj = owner;
    Value = charges;
    welder.Hit_obj->activate(false);
  }

  void started() override { NowScene_obj = Game::Scene_TagObj; }

  void lateFrame() override {
    if (Game::ActionStop) return;
    welder.coolDown();
    if (isRecalled()) destroy(object());
  }

  void step() override {
    if (Game::ActionStop || !MySelf_obj) return;
    if (Value < 1 || !welder.Tag_obj) flyHome();
    if (Value < 1) return;
    welder.scan(*MySelf_obj);
    if (!welder.Tag_obj) return;
    if (flyTo(*welder.Tag_obj, 2.5f) && welder.isPulseDue()) {
      --Value;
      welder.pulse(object(), Game::IsFire ? randomInt(20, 60) : randomInt(10, 40));
    }
    welder.releaseIfWhole(object());
  }

 private:
  static constexpr float Near_value = 0.3f, Rot_Speed = 500;

  bool isRecalled() const {
    if (!NowScene_obj || NowScene_obj != Game::Scene_TagObj || !MySelf_obj || !MySelf_obj->isActive()) return true;
    return !Game_Team::isHired("Luka") || plain().getInt("Apc_Luka_TankOff") == 1 || Game::Tank_Or_Human == 1 ||
           plain().getInt("Now_TankOrHuman") == 1;
  }

  // Yes when it is there.
  bool flyTo(const Object& goal, float speed) const {
    Object& self = object();
    self.angle(turnToward(self.angle(), heading(self.place(), goal.place(), self.angle()), Rot_Speed * frameTime()));
    if (distance(self.place(), goal.place()) <= Near_value) return true;
    self.move(self.up() * (speed * frameTime()));
    return false;
  }

  void flyHome() const {
    if (!flyTo(*MySelf_obj, 1) || Value > 0) return;
    UI_fire::Tip(UI_fire::Color_White, "回收成功", object().place(), 2);
    destroy(object());
  }

  Welder welder;
  Ref<Object> MySelf_obj;  // the wrecker
  Ref<Object> NowScene_obj;
};
COMPONENT(Apc_LukaTank_Skill_obj);

// A wrecker without a weapon. It drives up to a damaged friend and welds him; in a fight without one it keeps moving
// round the hunter. His team skill sends two drones to do the same.
class Apc_LukaTank : public VehicleCompanion {
 public:
  Ref<Animator> top_an;       // of the boom
  Ref<Object> TeamSkill_obj;  // template: a drone

  void fields(Fields& f) override {
    VehicleCompanion::fields(f);
    f("Hit_obj", welder.Hit_obj);
    f("top_an", top_an);
    f("TeamSkill_obj", TeamSkill_obj);
  }

  void validate(Problems& problems) override {
    VehicleCompanion::validate(problems);
    requireStates(problems, "top_an", top_an, {"on_loop", "off_loop"});
  }

 private:
  void prepare() override {
    VehicleCompanion::prepare();
    welder.reset();
  }

  void timers() override { welder.coolDown(); }

  // He keeps up with a patient who drives on, as the others do with the one ahead.
  void refreshSpeed() override {
    VehicleCompanion::refreshSpeed();
    if (!welder.Tag_obj || Game::IsFire || hasOrder() || reversal.Speed_RD) return;
    Speed *= clamp(distance(object().place(), welder.Tag_obj->place()) - 2, 1, 3);
  }

  bool goesAlong() const override {
    return VehicleCompanion::goesAlong() && (!welder.Tag_obj || welder.Tag_obj == Game::Player_obj);
  }

  void atWork() override { stowBoom(); }

  void goAbout() override {
    welder.scan(object());
    if (welder.Tag_obj) return repair();
    stowBoom();
    if (Game::IsFire && !Game::Safe_on)
      roam();
    else
      rest();
  }

  void stowBoom() {
    IsNearToTag = false;
    top_an->play("off_loop");
    turret.rest(*this);
  }

  void roam() {
    MovePos = hasOrder() ? stats().MovePos : roamingPoint(8);
    const bool isThere = distance(object().place(), MovePos) <= 0.5f;
    if (isThere || hasOrder()) roamAnew();
    if (isThere || stats().Debuff_Engine_on) return;
    Rot_z = headingTo(MovePos);
    turnPastPlayer(1000);
    advance(MoveSpeed_rate * 2);
  }

  void repair() {
    top_an->play("on_loop");
    Tag_V3 = welder.Tag_obj->place();
    MovePos = hasOrder() ? stats().MovePos : Tag_V3;
    Rot_z = headingTo(hasOrder() ? MovePos : footprints.next(object(), MovePos)) + swerve();
    if (hasOrder() ? distance(object().place(), MovePos) >= 0.1f : !IsNearToTag) driveInFight();

    if (IsNearToTag && !stats().Debuff_Confusion_on && welder.isPulseDue()) {
      IsNearToTag = false;
      welder.pulse(object(), boosted(Game::IsFire ? randomInt(10, 40) : randomInt(5, 20)));
    }
    if (IsNearToTag)
      turret.aim(*this);
    else
      turret.rest(*this);
    welder.releaseIfWhole(object());
  }

  void touching(Object& other) override {
    if (welder.Tag_obj == other) IsNearToTag = true;
  }

  // What makes the others hit harder makes him weld better.
  int boosted(int value) const { return toInt((1 + AtkRateUp) * float(value + AtkUp / 20)); }

  bool mayUseSkill() const override { return VehicleCompanion::mayUseSkill() && !stats().Debuff_Confusion_on; }

  void teamSkill() override {
    float side = -90;
    for (Ref<Object>& drone : TeamSkill) {
      if (!drone) {
        drone = instantiate(*TeamSkill_obj, object().place(), object().angle() + side);
        drone->at("Orbit").localAngle(side);  // or both would be seen in one spot over the same patient
      }
      drone->get<Apc_LukaTank_Skill_obj>().recharge(object(), boosted(20));
      side = -side;
    }
  }

  Welder welder;
  bool IsNearToTag = false;  // it has touched its patient since the last pulse
  std::array<Ref<Object>, 2> TeamSkill;
};
COMPONENT(Apc_LukaTank);
