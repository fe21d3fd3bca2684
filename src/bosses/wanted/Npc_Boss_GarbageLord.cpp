#include <algorithm>
#include <utility>

#include "bosses/wanted/WantedBoss.h"
#include "combat/Effects.h"
#include "core/Game.h"
#include "core/view/ShakeCamera.h"
#include "engine/draw/draw.h"
#include "hud/UI_fire.h"

namespace {

constexpr int kPoses = 6;
constexpr float kSwingRate = 400;  // degrees a second from one pose to another
constexpr float kRestSeconds = 3, kFlameSeconds = 3, kSlamSeconds = 8;
constexpr float kSlamPeriod = 1.3f, kLeftSlamsAt = 1, kRightLiftsAt = 0.3f;
constexpr float kRubbleSeconds = 4;
constexpr int kRubbleReach = 15, kMostRubble = 101;

}  // namespace

// The machine that once sorted the landfill. Rooted behind a shield, it sprays, burns and pounds with two arms while
// refuse rains down. When both arms are shot off it loses the shield, and comes crawling with every burner lit.
class Npc_Boss_GarbageLord : public WantedBoss {
 public:
  enum class Task { RestA, Flame, RestB, Slams };

  struct Hand {
    Ref<Object> obj_hand;  // turns about the shoulder
    std::array<float, kPoses> poses{};
    Ref<Animator> arm_an;
    Gun gun;
    Ref<Object> Hitdian;  // where it comes down
    Ref<Object> mark;     // warns of that
    Ref<Object> stump;
    bool isDown = false;

    void fields(Fields& f);
    void validate(Problems& problems, const std::string& name) const;
    void swingTo(int pose) const;
  };

  // The arms set them.
  static inline bool Left_dead = false, Right_dead = false;

  Hand left, right;
  Attack blow;  // of a slam, and of falling rubble
  Ref<Object> Chongji_obj;
  std::vector<Ref<Object>> Skill4_obj;  // the pieces of rubble
  Ref<Object> fall;                     // shows one of them coming down, in its child "Piece"
  Attack flame, turretFlame;
  Ref<Object> Skill5_obj, Skill5_obj_hit_2;  // both burners, and the flame of the second
  Ref<Object> Skill_fire_obj;                // the turret's
  Ref<Object> flameLanes, shield, Paotai;

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void prepare() override;
  void alive() override;
  void act() override;
  void fight(Object&) override;
  void die() override;

 private:
  static bool isExposed() { return Left_dead && Right_dead; }

  void passTasks();
  void dropRubble();
  void crawl();
  void restHands();
  void sprayAndBurn();
  void pound();
  void pound(Hand& hand, bool comesDown, int pose);

  Task task = Task::RestA;
  float age = 0;  // s at this task
  int rot_temp = 0, nextPose = 0;
  bool Op_or_close_on = false;  // the hands have opened
  float Skill1_cd3 = 0;         // toward their next pose
  float Skill3_cd = 0;          // s into this round of slams
  bool Skill5_on = false;       // the burners are lit
  float Skill4_cd = 0;
  int Skill4_max = 0;  // pieces that lie about
  Ref<Object> falling, fallingPiece;
};

// An arm is a unit of its own, below the lord. He moves it; it only takes the hits.
class GarbageArm : public Component {
 public:
  Ref<Object> Effect_dead;

  void fields(Fields& f) override { f.required("Effect_dead", Effect_dead); }
  void started() override { applyStats(object().get<RoleAttributes>()); }

  void lateFrame() override {
    if (Game::ActionStop) return;
    RoleAttributes& stats = object().get<RoleAttributes>();
    stats.BeHit_On = false;
    if (stats.Hp >= 1) return;
    object().tag(Tag::Scene);
    instantiate(*Effect_dead, object().place(), Effect_dead->angle());
    ShakeCamera::quake();
    tellLord();
    destroy(object());
  }

 private:
  virtual void tellLord() const = 0;
};

class Npc_Boss_GarbageLord_left : public GarbageArm {
  void tellLord() const override { Npc_Boss_GarbageLord::Left_dead = true; }
};

class Npc_Boss_GarbageLord_right : public GarbageArm {
  void tellLord() const override { Npc_Boss_GarbageLord::Right_dead = true; }
};

COMPONENT(Npc_Boss_GarbageLord);
COMPONENT(Npc_Boss_GarbageLord_left);
COMPONENT(Npc_Boss_GarbageLord_right);

void Npc_Boss_GarbageLord::Hand::fields(Fields& f) {
  f("obj_hand", obj_hand);
  f("poses", poses);
  f("arm_an", arm_an);
  f("gun", gun);
  f("Hitdian", Hitdian);
  f("mark", mark);
  f("stump", stump);
}

void Npc_Boss_GarbageLord::Hand::validate(Problems& problems, const std::string& name) const {
  problems.require(obj_hand && Hitdian && mark && stump, name + " needs obj_hand, Hitdian, mark and stump");
  requireStates(problems, "arm_an", arm_an, {"Wait", "Spray", "Guard", "Raised", "Down"});
}

void Npc_Boss_GarbageLord::Hand::swingTo(int pose) const {
  obj_hand->localAngle(turnToward(obj_hand->localAngle(), poses[pose], kSwingRate * frameTime()));
}

void Npc_Boss_GarbageLord::fields(Fields& f) {
  WantedBoss::fields(f);
  f("left", left);
  f("right", right);
  f("blow", blow);
  f("Chongji_obj", Chongji_obj);
  f("Skill4_obj", Skill4_obj);
  f("fall", fall);
  f("flame", flame);
  f("turretFlame", turretFlame);
  f("Skill5_obj", Skill5_obj);
  f("Skill5_obj_hit_2", Skill5_obj_hit_2);
  f("Skill_fire_obj", Skill_fire_obj);
  f("flameLanes", flameLanes);
  f("shield", shield);
  f("Paotai", Paotai);
}

void Npc_Boss_GarbageLord::validate(Problems& problems) {
  WantedBoss::validate(problems);
  problems.require(!Skill4_obj.empty() && fall && fall->child("Piece"),
                   "rubble needs Skill4_obj, and a fall with a Piece");
  problems.require(Skill5_obj && Skill5_obj_hit_2 && Skill_fire_obj && flameLanes && shield && Paotai,
                   "it needs Skill5_obj, Skill5_obj_hit_2, Skill_fire_obj, flameLanes, shield and Paotai");
}

void Npc_Boss_GarbageLord::prepare() {
  WantedBoss::prepare();
  Left_dead = Right_dead = false;
  BeHit_InOut = true;
}

void Npc_Boss_GarbageLord::alive() {
  WantedBoss::alive();
  beTarget(isExposed());
  stats().On = isExposed();
  stats().IsInvincible = !isExposed();
  shield->activate(!isExposed());
  left.stump->activate(Left_dead);
  right.stump->activate(Right_dead);

  const bool burns = Skill5_on && !UI_fire::UI_open;
  Skill5_obj->activate(burns);
  Skill_fire_obj->activate(burns && isExposed());
  flameLanes->activate(task == Task::Flame && !Skill5_on && !isExposed());
  if (!burns) return;
  flame.arm(shooter());
  flame.rearm(*Skill5_obj_hit_2, shooter());
  if (isExposed()) turretFlame.arm(shooter());
}

// It goes about its work whether anybody is there or not.
void Npc_Boss_GarbageLord::act() {
  if (!isExposed()) passTasks();
  if (isExposed() || Game::Dead)
    destroy(falling);
  else
    dropRubble();
  WantedBoss::act();
}

void Npc_Boss_GarbageLord::passTasks() {
  if (task == Task::RestA && hasPassed(age, kRestSeconds / Rage_power)) task = Task::Flame;
  if (task == Task::Flame && hasPassed(age, kFlameSeconds)) task = Task::RestB;
  if (task == Task::RestB && hasPassed(age, kRestSeconds / Rage_power)) task = Task::Slams;
  if (task == Task::Slams && hasPassed(age, kSlamSeconds)) task = Task::RestA;
}

// A piece is seen to fall for the last second of the wait.
void Npc_Boss_GarbageLord::dropRubble() {
  if (!falling && Skill4_cd >= kRubbleSeconds - 1) {
    Vec2 Skill4_v3 = object().place();
    Skill4_v3.x += float(randomInt(-kRubbleReach, kRubbleReach));
    Skill4_v3.y += float(randomInt(-kRubbleReach, kRubbleReach));
    fallingPiece = Skill4_obj[randomInt(0, int(Skill4_obj.size()))];
    falling = instantiate(*fall, Skill4_v3);
    falling->at("Piece").get<Sprite>().art = fallingPiece->get<Sprite>().art;
  }
  if (!hasPassed(Skill4_cd, kRubbleSeconds)) return;
  Skill4_cd = float(randomInt(0, 3));
  blow.release(shooter(), *falling);
  spawnAt(Chongji_obj, *falling);
  if (Skill4_max < kMostRubble) {
    ++Skill4_max;
    spawnAt(fallingPiece, *falling);
  }
  destroy(falling);
}

void Npc_Boss_GarbageLord::fight(Object&) {
  Rot_z = headingTo(Tag_V3);
  if (isExposed()) return crawl();
  object().place(Start_v3);
  if (task == Task::Flame) return sprayAndBurn();
  Skill5_on = false;
  if (task == Task::Slams) return pound();
  turn(60);
  restHands();
}

void Npc_Boss_GarbageLord::crawl() {
  Body& body = object().get<Body>();
  body.kind = Body::Kind::Dynamic;
  body.drag = 1;
  Skill5_on = true;
  play("Run");
  turn(30);
  Paotai->turn(60 * Rage_power * frameTime());
  advance(1.3f * Rage_power);
}

void Npc_Boss_GarbageLord::restHands() {
  Op_or_close_on = false;
  rot_temp = 0;
  Skill3_cd = 0;
  const bool slamIsNear = task == Task::RestB && age >= kRestSeconds / Rage_power - 1;
  for (Hand* hand : {&left, &right}) {
    hand->isDown = false;
    if (!hand->arm_an) continue;
    hand->swingTo(rot_temp);
    hand->arm_an->play("Wait");
    hand->mark->activate(slamIsNear && hand == &right);
  }
}

// The hands fan out, firing, to make room for the burners, and close again over the flames.
void Npc_Boss_GarbageLord::sprayAndBurn() {
  if (!Op_or_close_on) {
    if (hasPassed(Skill1_cd3, 0.15f)) Op_or_close_on = ++rot_temp >= kPoses - 1;
  } else if (age >= 1) {
    Skill5_on = true;
    if (hasPassed(Skill1_cd3, 0.1f)) --rot_temp;
  }
  rot_temp = std::clamp(rot_temp, 0, kPoses - 1);
  for (Hand* hand : {&left, &right}) {
    if (!hand->arm_an) continue;
    hand->swingTo(rot_temp);
    hand->arm_an->play(Op_or_close_on ? "Guard" : "Spray");
    if (!Op_or_close_on) work(hand->gun);
  }
}

// The right hand strikes as a round begins, so it goes to that round's pose while it is still in the air.
void Npc_Boss_GarbageLord::pound() {
  if (Skill3_cd == 0) nextPose = randomInt(0, kPoses);
  Skill3_cd += frameTime();
  const bool rightIsDown = Skill3_cd <= kRightLiftsAt;
  pound(left, Skill3_cd > kLeftSlamsAt, rot_temp);
  pound(right, rightIsDown, rightIsDown ? rot_temp : nextPose);
  if (Skill3_cd <= kSlamPeriod) return;
  Skill3_cd = 0;
  rot_temp = nextPose;
}

void Npc_Boss_GarbageLord::pound(Hand& hand, bool comesDown, int pose) {
  if (!hand.arm_an) return;
  hand.swingTo(pose);
  hand.arm_an->play(comesDown ? "Down" : "Raised");
  hand.mark->activate(!comesDown);
  if (std::exchange(hand.isDown, comesDown) || !comesDown) return;
  blow.release(shooter(), *hand.Hitdian);
  if (!oneIn(10)) return;
  ShakeCamera::quake();
  spawnAt(Chongji_obj, *hand.Hitdian);
}

void Npc_Boss_GarbageLord::die() {
  for (const Ref<Object>& part : {Skill5_obj, Skill_fire_obj, flameLanes}) part->activate(false);
  WantedBoss::die();
}
