// Leo, the mechanic who lets his gadgets do the fighting.
#include <algorithm>
#include <array>

#include "combat/Effects.h"
#include "combat/fields/Bullet_ToTip.h"
#include "core/Game.h"
#include "party/companions/FootCompanion.h"
#include "party/companions/VehicleCompanion.h"

// He circles his target with a rifle and a shoulder launcher, and keeps three toy cars that run into it and blow up.
class Apc_Leo : public FootCompanion {
 public:
  Gun rifle, missile;
  Attack car;
  Ref<Object> Skill_Car_Hitdian;

  void fields(Fields& f) override {
    FootCompanion::fields(f);
    f("rifle", rifle);
    f("missile", missile);
    f("car", car);
    f("Skill_Car_Hitdian", Skill_Car_Hitdian);
  }

  void validate(Problems& problems) override {
    FootCompanion::validate(problems);
    requireStates(problems, "Npc_an", Npc_an, {"Hit", "Skill"});
  }

 private:
  struct Car {
    Ref<Object> body;
    float Skill_Car_Miss_timer = 0;
  };

  void wasHit() override {
    if (Firing) return;
    pause();
    leap(sidestep(4));
  }

  void fight() override {
    if (!hasOrder()) Rot_z += aside(circlingAngle());
    walkInFight("Move");
    turret.aim(*this);
    if (work(rifle, !Firing) && isHeld()) play("Hit");  // on the move his feet go on
    if (!work(missile, !Firing)) return;
    pause();
    play("Hit");
  }

  void goAbout() override {
    FootCompanion::goAbout();
    if (isDue(Skill_Car_timer, 10, !Firing && !Game::Safe_on)) setDownCar();
  }

  void setDownCar() {
    const auto free = std::ranges::find(Skill_Car_objTag, Ref<Object>(), &Car::body);
    if (free == Skill_Car_objTag.end()) return;
    free->body = car.release(shooter(), *Skill_Car_Hitdian);
    applyStats(free->body->get<RoleAttributes>());
    pause(-1);
    stopWaiting();
    play("Skill");
  }

  void always() override {
    FootCompanion::always();
    if (Game::Safe_on) return cleanUp();
    for (Car& each : Skill_Car_objTag) {
      RoleAttributes* toy = statsOf(each.body);
      if (!toy || toy->State_Inaction || toy->Debuff_Engine_on) continue;
      if (isEngaged())
        sendAtTarget(*toy);
      else
        keepAtHeel(*toy, each.Skill_Car_Miss_timer);
    }
  }

  // By its distance less `gap`, but by no less than `least` and no more than 3.
  static void driveCar(const RoleAttributes& toy, Vec2 to, float gap, float least) {
    Object& body = toy.object();
    const float way = distance(body.place(), to);
    body.angle(turnToward(body.angle(), headingPastPlayer(body, to), 100 * frameTime()));
    const float pace = clamp(way - gap, least, 3);
    walk(body, body.up() * (1.5f * toy.MoveSpeed_rate * pace * frameTime()));
  }

  void sendAtTarget(RoleAttributes& toy) const {
    driveCar(toy, Tag_obj->place(), 0, 1);
    for (const Collider* near : overlapCircle(toy.object().place(), 1))
      if (Tag_obj == near->object()) toy.Hp = 0;
  }

  void keepAtHeel(RoleAttributes& toy, float& Skill_Car_Miss_timer) const {
    driveCar(toy, object().place(), 0.5f, 0);
    Skill_Car_Miss_timer += frameTime();
    if (Skill_Car_Miss_timer < 3 || !std::exchange(toy.BeHit_On, false)) return;
    Skill_Car_Miss_timer = float(randomInt(0, 25)) * 0.1f;
    toy.object().get<Body>().velocity = object().right() * float(randomInt(-3, 3));
    toy.Canying_on = true;
  }

  void cleanUp() override {
    for (Car& each : Skill_Car_objTag) destroy(std::exchange(each.body, nullptr));
  }

  std::array<Car, 3> Skill_Car_objTag;
  float Skill_Car_timer = 0;
};
COMPONENT(Apc_Leo);

// An assault gun with a missile pod. A drone flies between it and heavy shells; his team skill sends the drone, through
// whatever is in the way, to shield a damaged friend.
class Apc_LeoTank : public VehicleCompanion {
 public:
  Gun gun, pod;
  Attack ram;
  Ref<Object> AThood_obj, Bullet_ToTip_obj;  // templates: the drone, and its sense for shells

  void fields(Fields& f) override {
    VehicleCompanion::fields(f);
    f("gun", gun);
    f("pod", pod);
    f("ram", ram);
    f("AThood_obj", AThood_obj);
    f("Bullet_ToTip_obj", Bullet_ToTip_obj);
  }

 private:
  static constexpr float kAidReach = 20, kLongestAid = 40, kDroneRange = 40;

  void prepare() override {
    VehicleCompanion::prepare();
    AThood_User_obj = object();
  }

  void steer() override {
    if (!isCircling()) return;
    if (isWithinSightBy(4))
      reversal.Speed_RD = true;
    else
      Rot_z += aside(60);
  }

  void fight() override {
    work(gun);
    pod.cool();
    if (pod.isLoaded()) emptyPod(pod);
  }

  // To the last machine that is damaged, the player's being the very last; with all of them whole, to the last.
  void teamSkill() override {
    Skill_EmergencyAid_Buff_on = true;
    bool foundDamage = false;
    const auto consider = [&](const Ref<Object>& unit) {
      const RoleAttributes* other = statsOf(unit);
      if (!other || unit == object() || !other->IsMechanics) return;
      if (distance(unit->place(), object().place()) > kAidReach) return;
      const bool isDamaged = other->Hp < other->Hp_max || other->Sp < other->Sp_max;
      if (foundDamage && !isDamaged) return;
      foundDamage = isDamaged;
      AThood_User_obj = unit;
    };
    for (const Ref<Object>& unit : findTagged(HitTag)) consider(unit);
    consider(Game::Player_obj);
  }

  void always() override {
    VehicleCompanion::always();
    if (!stats().On) return cleanUp();
    if (!AThood_objTag) AThood_objTag = spawnAt(AThood_obj, object());
    if (!Bullet_ToTip_Tag) Bullet_ToTip_Tag = spawnAt(Bullet_ToTip_obj, object())->get<Bullet_ToTip>();
    if (AThood_User_obj != object() && isDroneDueBack()) {
      Skill_EmergencyAid_Cd = 0;
      Skill_EmergencyAid_Buff_on = true;
      AThood_User_obj = object();
    }
    Bullet_ToTip_Tag->User_obj = AThood_User_obj;
    flyDrone(*AThood_objTag, *AThood_User_obj);
  }

  bool isDroneDueBack() {
    return !AThood_User_obj || !AThood_User_obj->isActive() || hasPassed(Skill_EmergencyAid_Cd, kLongestAid) ||
           distance(AThood_objTag->place(), object().place()) >= kDroneRange;
  }

  void flyDrone(Object& drone, const Object& charge) {
    Bullet_ToTip& detector = *Bullet_ToTip_Tag;
    if (!detector.Tip_obj) detector.Tip_on = false;
    float AThood_Rot_z = detector.Tip_on ? heading(charge.place(), detector.Tip_obj->place()) : charge.angle();
    const Vec2 AThood_Pos = charge.place() + direction(AThood_Rot_z) * (isEngaged() ? 2 : 1.5f);
    const float way = distance(drone.place(), AThood_Pos);
    drone.place(mix(drone.place(), AThood_Pos, frameTime() * (way * 1.5f + 3)));

    if (way <= 2) {
      if (std::exchange(Skill_EmergencyAid_Buff_on, false)) shield(charge.get<RoleAttributes>());
    } else {
      AThood_Rot_z = heading(drone.place(), charge.place(), drone.angle());
      if (Skill_EmergencyAid_Buff_on && !AThood_Fly_objTag && distance(drone.place(), charge.place()) >= 4) {
        AThood_Fly_objTag = ram.release(shooter(), drone);
        AThood_Fly_objTag->parent(&drone);
      }
    }
    drone.angle(turnToward(drone.angle(), AThood_Rot_z, 600 * frameTime()));
  }

  void shield(RoleAttributes& charge) const {
    charge.AThood(10000, 30);
    charge.DefUp(500, 30, stats().Name);
    charge.DefRateUp(0.5f, 30, stats().Name);
  }

  void cleanUp() override {
    destroy(std::exchange(AThood_objTag, nullptr));
    if (Bullet_ToTip_Tag) destroy(std::exchange(Bullet_ToTip_Tag, nullptr)->object());
  }

  Ref<Object> AThood_objTag, AThood_Fly_objTag;  // the drone and its ram field
  Ref<Object> AThood_User_obj;                   // whom it guards
  Ref<Bullet_ToTip> Bullet_ToTip_Tag;
  float Skill_EmergencyAid_Cd = 0;          // s that it has been away
  bool Skill_EmergencyAid_Buff_on = false;  // it lays a shield when it arrives
};
COMPONENT(Apc_LeoTank);
