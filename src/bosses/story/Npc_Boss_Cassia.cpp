// Cassia, who holds the raiders' high seat, and the five drones that she calls her babies. Whatever she cries out to
// them they do, and a plan on the ground shows it before they get there.
#include <array>

#include "bosses/story/RaiderOfficer.h"
#include "combat/Effects.h"
#include "combat/aim/Find_TagObj.h"
#include "combat/fields/Bullet_AThood.h"
#include "core/Game.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/machines/Npc_MarauderAerocraft.h"
#include "units/Npc_autoFire.h"

// It obeys four orders, the first of these that it has: to plant a turret, to hold a place in a formation, to attack as
// it likes, and to stay near her. A laser is ready every six seconds; a stronger one burns only on her word. In
// formation it carries a shield. It is no unit: nothing hurts it, and it falls with her.
class Npc_Boss_Cassia_UAV : public Component {
 public:
  // Her orders.
  Ref<Object> User_obj;  // Cassia
  int Team_ID = 0;       // its number
  bool IsFire = false;   // she is in a fight
  int State_ID = 0;      // the formation,
  Ref<Object> Pos_obj;   // and its place there; none: it attacks freely
  bool UseFire = false;  // the strong laser
  Vec2 Paotai_Pos;       // where a turret is wanted; (0, 0): nowhere

  Ref<Animator> an;
  Ref<Object> Rot_obj;  // the gun head
  Gun laser, strongLaser;
  Ref<Object> Skill_EffectObj2;    // while the strong one gathers strength
  Ref<Object> AThood_obj;          // the shield
  std::vector<Ref<Object>> lamps;  // by formation
  Ref<Object> Say_obj1, Say_obj2;  // templates: it is in its place; it has heard
  Ref<Object> Paotai_obj1;         // template: the turret
  Ref<Object> FixedEffect_obj;     // template: a turret is being planted
  Ref<Object> Baozha_obj;          // template: its end

  void fields(Fields& f) override {
    f("an", an);
    f("Rot_obj", Rot_obj);
    f("laser", laser);
    f("strongLaser", strongLaser);
    f("Skill_EffectObj2", Skill_EffectObj2);
    f("AThood_obj", AThood_obj);
    f("lamps", lamps);
    f("Say_obj1", Say_obj1);
    f("Say_obj2", Say_obj2);
    f("Paotai_obj1", Paotai_obj1);
    f("FixedEffect_obj", FixedEffect_obj);
    f("Baozha_obj", Baozha_obj);
  }

  void validate(Problems& problems) override {
    requireStates(problems, "an", an, {"ToFire", "ToWait"});
    problems.require(lamps.size() == 5, "it has a lamp for each formation and one for none");
    problems.require(AThood_obj && AThood_obj->find<Bullet_AThood>(), "AThood_obj needs a Bullet_AThood");
    problems.require(Paotai_obj1 && Paotai_obj1->find<Npc_autoFire>(), "Paotai_obj1 needs an Npc_autoFire");
    problems.require(Rot_obj && Skill_EffectObj2 && Say_obj1 && Say_obj2 && FixedEffect_obj && Baozha_obj,
                     "Rot_obj or one of its effects is not set");
  }

  void started() override {
    laser.Hit_cd = float(randomInt(-5, 0));
    auto& shield = AThood_obj->get<Bullet_AThood>();
    shield.User_obj = User_obj;
    shield.Name = Side::Npc;
    showOrder();
  }

  void step() override {
    if (Game::ActionStop) return;
    if (!User_obj || statsOf(User_obj)->Hp < 1) return explode();
    if (State_ID != State_ID_Now) hear();
    Tag_obj = User_obj->get<Find_TagObj>().Tag_obj;
    if (Tag_obj) Tag_V3 = Tag_obj->place();
    if (Tag_obj_now != Tag_obj) IsStay_on = false;

    if (Paotai_Pos != Vec2{})
      plantTurret();
    else if (Pos_obj)
      keepFormation();
    else
      attackFreely();
    AThood_obj->activate(IsStay_on);
    workLasers();
  }

 private:
  static constexpr float kSpeed = 1.5f, kFlightTurn = 300;
  static constexpr float kLeash = 20, kInPlace = 0.4f;
  static constexpr float kPlantsWithin = 1.5f, kPlantingSeconds = 3, kChargeSeconds = 2;

  Vec2 place() const { return object().place(); }
  bool isBeaming() const { return laser.isBeaming() || strongLaser.isBeaming(); }
  float agility() const { return isBeaming() ? 0.5f : 1; }  // Rot_Speed
  bool isOnTarget(const Gun& gun) const { return gun.bearsOn(Tag_V3 - place()); }

  Shooter shooter() const {
    const RoleAttributes& cassia = *statsOf(User_obj);
    return {.user = User_obj, .side = cassia.HitTag, .name = cassia.Name, .target = Tag_obj};
  }

  void hear() {
    State_ID_Now = State_ID;
    spawnAt(Say_obj2, object());
    Clear();
    showOrder();
  }

  void showOrder() {
    for (std::size_t order = 0; order < lamps.size(); ++order) lamps[order]->activate(int(order) == State_ID);
  }

  void Clear() {
    IsStay_on = UseFire = false;
    Skill2_timer = 0;
    laser.cease();
    strongLaser.cease();
    destroy(charge);
  }

  void explode() {
    spawnAt(Baozha_obj, object());
    Clear();
    destroy(object());
  }

  // ---- flying ----

  void turnHead(float angle, float rate) { Rot_obj->angle(turnToward(Rot_obj->angle(), angle, rate * frameTime())); }

  void fly(float angle, float turnRate, float speed) {
    object().angle(turnToward(object().angle(), angle, turnRate * frameTime()));
    object().move(object().up() * (speed * frameTime()));
  }

  void flyTo(Vec2 point, float slowest) {
    const float Rot_z = heading(place(), point, object().angle());
    fly(Rot_z, kFlightTurn, clamp(distance(place(), point) * 0.3f, slowest, 5));
    object().place(mix(place(), point, clamp(0.3f * frameTime(), 0, 1)));
    turnHead(Rot_z, kFlightTurn);
  }

  // Each goes round its target on a course of its own.
  void attackFreely() {
    static constexpr std::array<float, 4> kCourses{10, -10, 20, -20};
    IsStay_on = false;
    CanFire = IsFire && Tag_obj && distance(place(), User_obj->place()) <= kLeash;
    float Rot_z = heading(place(), CanFire ? Tag_V3 : User_obj->place(), object().angle());
    turnHead(Rot_z, agility() * (CanFire ? 20.f : 100.f));
    if (CanFire) {
      const float toTag_V3 = distance(place(), Tag_V3);
      Rot_z += toTag_V3 < 3 ? 90 : toTag_V3 <= 6 ? 30 : 0;
      if (std::size_t(Team_ID) < kCourses.size()) Rot_z += kCourses[Team_ID];
    }
    fly(Rot_z, agility() * (CanFire ? 60.f : 100.f), kSpeed);
  }

  void keepFormation() {
    if (!IsStay_on && distance(place(), Pos_obj->place()) <= kInPlace) {
      IsStay_on = true;
      Tag_obj_now = Tag_obj;
      spawnAt(Say_obj1, object());
    }
    CanFire = IsStay_on;
    if (!IsStay_on) return flyTo(Pos_obj->place(), kSpeed);
    object().pose(Pos_obj->place(), Pos_obj->angle());
    Rot_obj->angle(Pos_obj->angle());
  }

  void plantTurret() {
    Clear();
    CanFire = false;
    if (distance(place(), Paotai_Pos) >= kPlantsWithin) return flyTo(Paotai_Pos, 1);
    if (!planting) planting = instantiate(*FixedEffect_obj, Paotai_Pos, Rot_obj->angle());
    if (!hasPassed(FixedEffect_timer, kPlantingSeconds)) return;
    applyStats(instantiate(*Paotai_obj1, Paotai_Pos, Rot_obj->angle()).get<RoleAttributes>());
    Paotai_Pos = {};
  }

  // ---- firing ----

  void workLasers() {
    if (CanFire && UseFire)
      gatherStrength();
    else if (CanFire && IsFire && !isBeaming())
      fireWhenReady();
    if (const bool isFiring = charge || isBeaming(); isFiring != std::exchange(Firing, isFiring))
      an->play(isFiring ? "ToFire" : "ToWait");
  }

  void fireWhenReady() {
    laser.cool();
    const bool bears = isOnTarget(laser);
    laser.warn(bears && laser.isNearlyLoaded());
    if (!bears || !laser.isLoaded()) return;
    laser.fire(shooter());
    laser.warn(false);
  }

  void gatherStrength() {
    laser.cease();
    if (!charge) {
      charge = instantiate(*Skill_EffectObj2, strongLaser.Hitdian.front()->place());
      charge->parent(strongLaser.Hitdian.front().get());
    }
    strongLaser.warn(true);
    Skill2_timer += frameTime();
    if (Skill2_timer < kChargeSeconds || !(IsStay_on || isOnTarget(strongLaser))) return;
    strongLaser.fire(shooter());
    strongLaser.warn(false);
    destroy(charge);
    UseFire = false;
    Skill2_timer = laser.Hit_cd = 0;
  }

  int State_ID_Now = 0;
  bool IsStay_on = false;  // it holds its place
  bool CanFire = false;
  bool Firing = false;
  Ref<Object> Tag_obj, Tag_obj_now;  // Cassia's target, now and when it took its place
  Vec2 Tag_V3;
  float Skill2_timer = 0, FixedEffect_timer = 0;
  Ref<Object> charge, planting;
};
COMPONENT(Npc_Boss_Cassia_UAV);

// She keeps her distance, dodges every other blow, and leaves the work to her babies. Whoever hurts her badly makes her
// call them to her side. Beaten, she falls on her knees, and the raiders' helicopter comes for her.
class Npc_Boss_Cassia : public RaiderOfficer {
 public:
  Ref<Object> Uav_obj;                                  // template: the drone
  std::array<std::vector<Ref<Object>>, 4> Uav_PosList;  // the places of each formation, below the plan of it
  Ref<Object> Uav_PosListObj;                           // holds the plans

  void fields(Fields& f) override {
    RaiderOfficer::fields(f);
    f("Uav_obj", Uav_obj);
    f("Uav_PosList1", Uav_PosList[0]);
    f("Uav_PosList2", Uav_PosList[1]);
    f("Uav_PosList3", Uav_PosList[2]);
    f("Uav_PosList4", Uav_PosList[3]);
    f("Uav_PosListObj", Uav_PosListObj);
  }

  void validate(Problems& problems) override {
    RaiderOfficer::validate(problems);
    problems.require(Uav_obj && Uav_obj->find<Npc_Boss_Cassia_UAV>(), "Uav_obj is no drone of hers");
    problems.require(bool(Uav_PosListObj), "Uav_PosListObj is not set");
    for (const auto& places : Uav_PosList)
      problems.require(!places.empty() && places.size() == Uav_PosList[0].size(),
                       "every formation needs a place for each drone");
    requireStates(problems, "Npc_an", Npc_an, {"Move", "Back", "Hit"});
  }

 private:
  enum Formation { FreeAttack, Protect, Battle, Focus, FullFire, kFormations };
  static constexpr std::array<const char*, kFormations> kCries{
      "宝宝们！出击！", "宝宝们！保护我！", "宝宝们！战斗队形！", "宝宝们！集中攻击！", "宝宝们！火力全开！"};
  static constexpr float kTooNear = 4, kNear = 6;
  static constexpr float kMovesFor = 5, kWaitsFor = 2;
  static constexpr float kOrderSeconds = 20, kVolleySeconds = 20, kTurretSeconds = 30;

  void prepare() override {
    RaiderOfficer::prepare();
    for (const Ref<Object>& slot : Uav_PosList[0]) {
      auto& drone = instantiate(*Uav_obj, slot->place(), slot->angle()).get<Npc_Boss_Cassia_UAV>();
      drone.User_obj = object();
      drone.Team_ID = int(babies.size());
      babies.push_back(drone);
    }
  }

  void prepared() override {
    RaiderOfficer::prepared();
    Hp_Check = stats().Hp;
  }

  void wasHit() override {
    if (!Firing && !stats().State_Inaction && oneIn(2)) {
      beginFiring();
      Npc_an->restart("Back");
      dart(sidestep(3));
      if (oneIn(20)) nextFormation = Protect;
    }
    if (Hp_Check < stats().Hp + stats().Hp_max / 20) return;
    shout("啧！", 1);
    nextFormation = Protect;
    Hp_Check = stats().Hp;
  }

  void alive() override {
    RaiderOfficer::alive();
    if (hasPassed(Rot_timer, 5)) Rot_temp = 1 - Rot_temp;
    if (hasPassed(IsWait_timer, IsWait ? kWaitsFor : kMovesFor)) IsWait = !IsWait;
  }

  // ---- on her feet ----

  void fight(Object&) override {
    tellBabies(true);
    keepDistance();
    if (!Firing) walkOn();
    if (IsRun)
      turret.turn(*this, Rot_z, turret.rate);
    else
      turret.turn(*this, headingTo(Tag_V3), formation == FreeAttack ? turret.rate : 60);
    command();
  }

  void keepDistance() {
    Rot_z = headingTo(Tag_V3);
    RD_on = toTag_V3 <= kTooNear;
    IsRun = toTag_V3 > kNear;
    if (RD_on || IsRun) return;
    IsWait_timer += frameTime();  // she stops sooner
    Rot_z += aside(60);
  }

  void walkOn() {
    turn(turnRate);
    if (IsWait) return play("Wait");
    advance(Speed * (RD_on ? -0.2f : IsRun ? 1 : 0.5f));
    play(IsRun ? "Run" : "Move");
  }

  void rest() override {
    Uav_PosListObj->place(object().place());
    RaiderOfficer::rest();
  }

  void standDown() override { tellBabies(false); }

  void walkHome() override {
    Rot_z = headingTo(Start_v3);
    RD_on = false;
    if (Firing) return;
    turn(turnRate);
    advance(Speed);
    play(IsRun ? "Run" : "Move");
  }

  // ---- her orders ----

  void tellBabies(bool isFight) {
    for (const auto& baby : babies)
      if (baby) baby->IsFire = isFight;
  }

  void command() {
    // Not both at once: on their way to a new formation they forget the volley.
    if (hasPassed(Uav_state_timer, kOrderSeconds) || nextFormation != FreeAttack)
      callFormation();
    else if (hasPassed(Uav_fire_timer, kVolleySeconds))
      callVolley();
    Uav_PosListObj->place(formation == Focus ? Tag_V3 : object().place());
    callTurret();
  }

  void callFormation() {
    Uav_state_timer = float(randomInt(0, 10));
    formation = nextFormation != FreeAttack ? nextFormation : Formation(randomInt(0, kFormations));
    nextFormation = FreeAttack;
    for (std::size_t i = 0; i < babies.size(); ++i) {
      if (!babies[i]) continue;
      babies[i]->State_ID = formation;
      babies[i]->Pos_obj = formation == FreeAttack ? nullptr : Uav_PosList[formation - 1][i];
    }
    for (int plan = Protect; plan < kFormations; ++plan)
      Uav_PosList[plan - 1].front()->parent()->activate(plan == formation);
    shout(kCries[formation], 1);
  }

  void callVolley() {
    beginFiring();
    IsWait = true;
    Npc_an->restart("Hit");
    shout("激光准备！", 1);
    for (const auto& baby : babies)
      if (baby) baby->UseFire = true;
  }

  // Where she stood a moment ago, one of them plants a turret.
  void callTurret() {
    if (hasPassed(Paotai_SetPos_GetCd, 5)) Paotai_SetPos = object().place();
    Paotai_SetPos_Timer += frameTime();
    if (Paotai_SetPos_Timer < kTurretSeconds || Paotai_SetPos == Vec2{}) return;
    Paotai_SetPos_Timer = 0;
    if (const auto& baby = babies[randomInt(0, int(babies.size()))]) baby->Paotai_Pos = Paotai_SetPos;
  }

  // ---- her escape ----

  // Once the quest is over, nobody comes for her.
  void die() override {
    const bool isStory = stats().Reward_on && plain().getInt("FeederTask_00037_Save") <= 4;
    const bool hasFallen = !stats().AirFall_SceneID.empty();
    removal = isStory && !hasFallen ? Removal::Never : Removal::AtOnce;
    RaiderOfficer::die();
    if (!isStory) return;
    if (hasFallen) return UI_NpcSay::SayOn(stats().Name, stats().IconName, "啊……");
    Body& body = object().get<Body>();
    body.kind = Body::Kind::Kinematic;
    body.velocity = {};
    Npc_MarauderAerocraft::sendFor(object(), object().angle());
  }

  std::vector<Ref<Npc_Boss_Cassia_UAV>> babies;
  Formation formation = FreeAttack, nextFormation = FreeAttack;  // the next one is called at once; free attack: none is
  float Uav_state_timer = 0, Uav_fire_timer = 0;
  Vec2 Paotai_SetPos;
  float Paotai_SetPos_GetCd = 0, Paotai_SetPos_Timer = 0;
  int Hp_Check = 0;  // her health when she last cried out in pain
  bool RD_on = false, IsRun = false, IsWait = false;
  float IsWait_timer = 0, Rot_timer = 0;
};
COMPONENT(Npc_Boss_Cassia);
