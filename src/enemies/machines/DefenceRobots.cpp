// The machines that Cassia built to guard the turning ladder of her stronghold.
#include <algorithm>

#include "areas/lodia/Map_LodiaPredator_RotateLadder.h"
#include "core/Game.h"
#include "core/behaviours/Rotators.h"
#include "core/view/MainCamera.h"
#include "core/view/ShakeCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/machines/Machine.h"

// It closes in on two tracks and rattles at whoever stands before its turret, a few seconds at a time. Whoever comes
// too close makes it back away.
class Npc_DefenseRobot1 : public Machine {
 private:
  static constexpr float kBurst = 5, kPause = 3;
  static constexpr float kTooClose = 3, kClose = 4, kNear = 6;

  void steer() override {
    const float ahead = headingTo(Tag_V3);
    if (reversal.Speed_RD)
      Rot_z = ahead + swerve();
    else if (toTag_V3 <= kTooClose)
      reversal.Speed_RD = true;
    else
      Rot_z = ahead + aside(toTag_V3 <= kClose ? 70 : toTag_V3 <= kNear ? 30 : 0);
  }

  void workGun() override {
    if (Firing && gun.bearsOn(Tag_V3 - turret.Paotai_rot->place())) gun.rattle(shooter(), 2, 0.1f);
    if (!hasPassed(Hit_timer, Firing ? kBurst : kPause)) return;
    Firing = !Firing;
    Hit_timer = float(Firing ? randomInt(-5, 2) : randomInt(0, 2));
  }

  void rest() override {
    Machine::rest();
    if (isHome()) turret.rest(*this);
  }

  float Hit_timer = 0;  // since the burst or the pause began
};
COMPONENT(Npc_DefenseRobot1);

// The machine in the well of the ladder. An arm that screws itself up the spindle carries it after the player, from far
// below; the lamps on the arm run the way it turns. Within a quarter turn of him it fires outward, wherever the arm may
// point, and every ten seconds two rays sweep the lane. It can be hit only where it can hit.
class Npc_RotateLadderDefenseRobot : public Enemy {
 public:
  Gun gun1, gun2, gun3, laser;
  Ref<Object> Rot_obj;  // the arm: a part of its file, which carries it as soon as it is there
  float reach = 2.2f;   // from the arm's axis
  Ref<Object> Beacon;   // seen from its own level and from those above
  Ref<Animator> Course;
  std::vector<Ref<RotAte>> Chilun1_obj, Chilun2_obj;  // the cogs on the arm

  void fields(Fields& f) override {
    Enemy::fields(f);
    f("gun1", gun1);
    f("gun2", gun2);
    f("gun3", gun3);
    f("laser", laser);
    f("Rot_obj", Rot_obj);
    f("reach", reach);
    f("Beacon", Beacon);
    f("Course", Course);
    f("Chilun1_obj", Chilun1_obj);
    f("Chilun2_obj", Chilun2_obj);
  }

  void validate(Problems& problems) override {
    Enemy::validate(problems);
    problems.require(Rot_obj && Beacon, "it needs its arm and a beacon");
    problems.require(Chilun1_obj.size() == 2 && Chilun2_obj.size() == 2, "it needs two pairs of cogs");
    requireStates(problems, "Course", Course, {"Wait", "Left", "Right"});
  }

  void frame() override {
    const auto* ladder = Game::Scene_TagObj ? Game::Scene_TagObj->find<Map_LodiaPredator_RotateLadder>() : nullptr;
    if (!ladder || !isCarried) return;
    Tag_Ladder_value = ladder->LadderNum_value;
    countSteps();
    climb(*ladder);
  }

  void destroyed() override {
    if (isCarried) destroy(Rot_obj);
  }

 private:
  static constexpr int kLowestStep = -8;
  static constexpr int kChase = 3, kWayIsFree = 4;  // of Cassia's quest

  void faceAtRandom() override {}

  void prepared() override {
    Enemy::prepared();
    Rot_obj->parent(object().parent());
    object().parent(Rot_obj.get());
    object().localPlace({0, reach});
    isCarried = true;
  }

  // ---- its climb ----

  bool isNear() const { return std::abs(Ladder_value - Tag_Ladder_value) <= 1; }

  void countSteps() {
    const int before = Ladder_Quadrant;
    Ladder_Quadrant = spiral::quadrantAt(Rot_obj->place(), object().place(), before);
    if (before != 0) Ladder_value += spiral::stepsBetween(before, Ladder_Quadrant);
    Ladder_value = clamp(Ladder_value, kLowestStep, Map_LodiaPredator_RotateLadder::kTopStep);
  }

  void climb(const Map_LodiaPredator_RotateLadder& ladder) {
    const int level = ladder.LadderNum_Now;
    Ladder_Num = isNear() ? level : spiral::levelAfter(Ladder_Num, Ladder_value);
    const Object& floor = Ladder_Num < 0 ? *ladder.Ladder_OtherObj[-1 - Ladder_Num] : *ladder.Ladder_obj[Ladder_Num];
    const bool isAbove = Ladder_Num > level;
    const float size = 1 + 0.13f * float(Ladder_Num - level);
    const float change = isSeen ? 0.3f * frameTime() : 1;
    isSeen = true;
    Rot_obj->place(isAbove ? ladder.Scene_obj->place() : floor.place());
    Rot_obj->localScale(moveToward(Rot_obj->localScale().x, std::max(size, 0.3f), change));
    Rot_obj->depth(isAbove ? -6 : 2.8f);
    Beacon->activate(!isAbove && !Dead);

    const bool isWithinReach = Ladder_Num == level;
    object().get<Collider>().enable(isWithinReach);
    stats().IsNeutral = !isWithinReach;
  }

  // ---- its machinery ----

  void alive() override {
    Enemy::alive();
    if (!On) {
      if (hasPassed(Wait_timer, 10)) wake();
      return;
    }
    play(movingState);
    if (Ladder_value != Tag_Ladder_value)
      run(15, 300, 200);
    else if (laser.isBeaming())
      run(6, 50, 20);
    else
      run(10, 200, 100);
  }

  void wake() {
    On = true;
    MainCamera::LookAtTagObj(object());
    UI_NpcSay::SayOn("轰隆隆……");
  }

  void run(float turnRate, float cogs, float pinions) {
    Rot_Speed = MoveSpeed_rate * turnRate;
    spin(Chilun1_obj, cogs);
    spin(Chilun2_obj, -pinions);
  }

  static void spin(const std::vector<Ref<RotAte>>& pair, float speed) {
    pair[0]->Speed = speed;
    pair[1]->Speed = -speed;
  }

  // It goes by the count, not by what it sees.
  void chase(Object&) override {}
  void rest() override {}
  void act() override {
    if (!On || !Game::Player_obj) return;
    turnArm();
    if (isNear()) {
      gun1.rattle(shooter(), 19, 0.1f);
      gun2.rattle(shooter(), 2, 0.1f);
      gun3.rattle(shooter(), 2, 0.1f);
    }
    workLaser();
  }

  void turnArm() {
    const float angle = Rot_obj->angle(), most = Rot_Speed * frameTime();
    float turn = Ladder_value < Tag_Ladder_value ? most : -most;
    if (Ladder_value == Tag_Ladder_value) {
      const float way = angleBetween(angle, heading(Rot_obj->place(), Game::Player_Pos, angle));
      turn = stats().Debuff_Auto_on ? 0 : clamp(way, -most, most);
    }
    Rot_obj->angle(angle + turn);
    Course->play(turn == 0 ? "Wait" : turn > 0 ? "Left" : "Right");
  }

  // Near its prey it loads twice as fast.
  void workLaser() {
    if (isNear() && !laser.isBeaming()) Hit_cd_4 += frameTime();
    if (!isCharging && Hit_cd_4 > 10) {
      isCharging = true;
      Hit_cd_4 = 0;
    }
    if (isCharging && (Hit_cd_4 += frameTime()) > 2) {
      isCharging = false;
      Hit_cd_4 = 0;
      ShakeCamera::quake(20);
      laser.fire(shooter());
    }
    laser.warn(isCharging);
  }

  void holdFire() override {
    isCharging = false;
    laser.cease();
  }

  void die() override {
    run(0, 0, 0);
    Course->play("Wait");
    if (plain().getInt("FeederTask_00037_Save") == kChase) plain().setInt("FeederTask_00037_Save", kWayIsFree);
    MainCamera::LookAtTagObj(object());
    Enemy::die();
  }

  bool isCarried = false, isSeen = false;
  bool On = false;
  float Wait_timer = 0;                                                  // s until it wakes
  int Ladder_Num = -2, Ladder_Quadrant = 0, Ladder_value = kLowestStep;  // its level, quadrant and step,
  int Tag_Ladder_value = 0;                                              // and the player's step
  float Rot_Speed = 0;                                                   // of the arm, degrees a second
  bool isCharging = false;
  float Hit_cd_4 = 0;  // toward the laser's next charge, and then toward its rays
};
COMPONENT(Npc_RotateLadderDefenseRobot);
