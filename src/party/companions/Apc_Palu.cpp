// Palu, the gunner with the steel arm, and his two dogs.
#include <algorithm>
#include <array>

#include "combat/Effects.h"
#include "combat/aim/Find_TagObj.h"
#include "combat/shots/Bullet_AddForce.h"
#include "core/Game.h"
#include "hud/UI_fire.h"
#include "party/Game_Team.h"
#include "party/companions/FootCompanion.h"
#include "party/companions/VehicleCompanion.h"

namespace {

bool isPaluOnTheField() { return Game::Scene_TagObj && Game_Team::isHired("Palu"); }

}  // namespace

// It keeps to his heel and goes for whom he fights: ten seconds with its teeth, ten with the guns on its back.
// Nothing hurts it.
class Apc_Palu_Pet : public Fighter {
 public:
  Ref<Object> User_obj;  // its master
  Turret turret;
  Gun guns;
  Attack Hit_obj;  // its bite
  Ref<Object> Hitdian;

  void fields(Fields& f) override {
    Fighter::fields(f);
    f("turret", turret);
    f("guns", guns);
    f("Hit_obj", Hit_obj);
    f("Hitdian", Hitdian);
  }

  // Also while the world is paused.
  void frame() override {
    if (!User_obj || NowScene_obj != Game::Scene_TagObj || !isPaluOnTheField()) destroy(object());
  }

 private:
  static constexpr float kHeel = 0.8f, kFightingLeash = 12, kLeash = 15;

  float fromMaster() const { return User_obj ? distance(object().place(), User_obj->place()) : 0; }

  void prepared() override {
    NowScene_obj = Game::Scene_TagObj;
    RoleAttributes& own = stats();
    own.IsUseTip_On = own.IsImmune_Hit = own.IsNeutral = own.RemoveTeamHitInFiring = true;
  }

  void wasHit() override { leap(sidestep(3)); }

  void everySecond() override { See_Num = (Game::Boss_on ? 12 : 8) - (Game::Tank_Or_Human == 1 ? 2 : 0); }

  void alive() override {
    stats().IsNeutral = true;  // whatever an enemy has made of it
    if (fromMaster() > kLeash && !stats().State_Inaction) {
      UI_fire::Tip(UI_fire::Color_White, "跟上", User_obj->place(), 1);
      object().place(User_obj->place());
      bark();
    }
    expire(Firing, Firing_timer, 0.5f);
    if (!std::exchange(stats().IsUseTip_Back, false)) return;
    if (Game::IsFire)
      Game::note("战斗中，不要分心", 1);
    else
      bark();
  }

  void bark() const {
    UI_fire::Tip(UI_fire::Color_White, "汪！", object().place(), 1);
    UI_fire::Say_Dog1_on = true;
  }

  // It sees with his eyes: the distance to the target is his, too.
  void act() override {
    if (!User_obj) return;
    const auto& finder = User_obj->get<Find_TagObj>();
    Tag_obj = finder.Tag_obj;
    toTag_V3 = finder.ToTag_obj_distance;
    Fighter::act();
  }

  bool isEngaged() const override {
    return Game::IsFire && !Game::Safe_on && fromMaster() <= kFightingLeash && Fighter::isEngaged();
  }

  void chase(Object& target) override {
    Rot_z = headingTo(Tag_V3);
    if (!Skill_on && toTag_V3 <= float(See_Num / 2)) Rot_z += aside(toTag_V3 <= float(See_Num / 3) ? 80 : 40);
    run(turnRate, 1, Tag_V3);
    turret.aim(*this);

    if (Skill_on && toTag_V3 <= 8 && guns.bearsOn(Tag_V3 - turret.Paotai_rot->place())) guns.rattle(shooter());
    if (hasPassed(Skill_timer, 10)) {
      Skill_on = !Skill_on;
      if (Skill_on) dart(object().up() * 3);
    }
    if (Tag_objNow == target || Firing) return;
    Firing = true;
    Tag_objNow = target;
    bark();
    dart(object().up() * 3);
  }

  void rest() override {
    if (fromMaster() <= kHeel) {
      if (hasPassed(Wait_cd, 0.15f)) play("Wait");
    } else if (!Firing) {
      Rot_z = headingTo(User_obj->place());
      run(1000, std::min(fromMaster(), 5.f), User_obj->place());
    }
    turret.rest(*this);
  }

  void always() override { giveWay(); }

  void run(float rate, float pace, Vec2 goal) {
    Rot_z = headingPastPlayer(object(), Rot_z, distance(object().place(), goal));
    turn(rate);
    advance(Speed * pace);
    play("Run");
    Wait_cd = 0;
  }

  void touching(Object& other) override {
    if (Firing || !Game::IsFire || stats().State_Inaction) return;
    if (other.tag() != Tag::Npc || Tag_obj != other || !pointsAtTarget(object(), 30)) return;
    Firing = true;
    Hit_obj.release(shooter(), *Hitdian);
    if (oneIn(3)) leap(sidestep(3));
  }

  Ref<Object> NowScene_obj;  // the area that it came into
  Ref<Object> Tag_objNow;    // whom it last barked at
  bool Firing = false;       // it has just bitten or barked
  float Firing_timer = 0;
  bool Skill_on = false;  // it is the guns' turn
  float Skill_timer = 0;
  float Wait_cd = 0;
};
COMPONENT(Apc_Palu_Pet);

// He circles his target, the wider the nearer it is. His gun arm spins up in every burst, ever faster and wilder, and
// between times he throws a handful of stun grenades.
class Apc_Palu : public FootCompanion {
 public:
  Gun gun, grenade;
  std::array<Ref<Object>, 2> Pet_obj;  // templates

  void fields(Fields& f) override {
    FootCompanion::fields(f);
    f("gun", gun);
    f("grenade", grenade);
    f("Pet_obj", Pet_obj);
  }

  void validate(Problems& problems) override {
    FootCompanion::validate(problems);
    requireStates(problems, "Npc_an", Npc_an, {"Hit", "Skill"});
  }

 private:
  static constexpr float kBurstSeconds = 5;

  bool isHeldFollowing() const override { return BeHitting; }

  void wasHit() override {
    if (Firing) return;
    pause();
    dart(sidestep(4));
  }

  void timers() override {
    for (int side = 0; side < 2; ++side) {
      if (Pet_objTag[side] || !isPaluOnTheField()) continue;
      Pet_objTag[side] = spawnAt(Pet_obj[side], object());
      auto& dog = Pet_objTag[side]->get<Apc_Palu_Pet>();
      dog.User_obj = object();
      dog.Rot_temp = side;
    }
  }

  void cleanUp() override {
    for (Ref<Object>& dog : Pet_objTag) destroy(std::exchange(dog, nullptr));
  }

  void fight() override {
    circle();
    turret.aim(*this);
    if (Hit_on)
      fireBurst();
    else
      Hit_on = isDue(Hit_timer, kBurstSeconds, toTag_V3 <= gun.reach);
    workGrenades();
  }

  void circle() {
    if (toTag_V3 > 0.01f) Rot_z += aside(100 / toTag_V3);
    const bool changesStep = !isHeld() && !hasOrder() && hasPassed(Move_timer, 1);
    walkInFight("Run", !changesStep ? 1 : toTag_V3 >= 3 ? 1.5f : -1);
  }

  void fireBurst() {
    gun.cool();
    if (canFire(gun)) {
      pause();
      play("Hit");
      turret.Paotai_rot->turn(randomFloat(-Hit_timer, Hit_timer));
      gun.fire(shooter());
      gun.Hit_cd = Hit_timer * 0.04f;
    }
    if (!hasPassed(Hit_timer, kBurstSeconds) && toTag_V3 < 12) return;
    Hit_timer = 0;
    Hit_on = false;
  }

  void workGrenades() {
    grenade.cool();
    if (Skill_value > 0) {
      if (grenade.Hit_cd >= 1) throwGrenade();
    } else if (grenade.isLoaded() && toTag_V3 <= grenade.reach) {
      grenade.Hit_cd = 0;
      Skill_value = randomInt(3, 6);
    }
  }

  void throwGrenade() {
    --Skill_value;
    turret.Paotai_rot->angle(Rot_z = headingTo(Tag_V3));
    pause();
    Npc_an->restart("Skill");
    grenade.arm(shooter()).get<Bullet_AddForce>().Speed = clamp(toTag_V3, 0.1f, 10);
    grenade.fire(shooter());
    grenade.Hit_cd = float(randomInt(0, 8)) * 0.1f;
    leap(sidestep(4));
  }

  std::array<Ref<Object>, 2> Pet_objTag;  // his dogs
  bool Hit_on = false;                    // a burst is running
  float Hit_timer = 0;                    // s of the burst, or of the pause before it
  int Skill_value = 0;                    // grenades in his hand
  float Move_timer = 0;
};
COMPONENT(Apc_Palu);

// A battery of guns that never stops, between two missile racks. His team skill empties them five times in a row.
class Apc_PaluTank : public VehicleCompanion {
 public:
  Gun guns, racks;

  void fields(Fields& f) override {
    VehicleCompanion::fields(f);
    f("guns", guns);
    f("racks", racks);
  }

 private:
  void teamSkill() override {
    Skill_value = 5;
    racks.Hit_cd = racks.interval;
  }

  void steer() override {
    if (isCircling()) Rot_z += aside(60);
  }

  void fight() override {
    if (guns.bearsOn(Tag_V3 - object().place())) guns.rattle(shooter());
    racks.cool();
    if (!racks.isLoaded()) return;
    emptyPod(racks);
    Skill_value = std::max(Skill_value - 1, 0);
    if (Skill_value > 0) racks.Hit_cd = racks.interval - 1;
  }

  int Skill_value = 0;  // salvos that his team skill has loaded
};
COMPONENT(Apc_PaluTank);
