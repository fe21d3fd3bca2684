// The giant cannon north of Maca, with its power units, its gun pods and the turrets that guard it.
#include <algorithm>
#include <array>

#include "bosses/story/StoryBoss.h"
#include "combat/aim/Find_TagObj.h"
#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "core/view/MainCamera.h"
#include "core/view/ShakeCamera.h"
#include "dialogue/FeederTask_all.h"
#include "engine/draw/world_text.h"
#include "units/Battery.h"
#include "units/Turret.h"

namespace {

constexpr int kPowerUnits = 6;
constexpr int kHuntStage = 25;   // of the main quest: the hunter has been sent to silence it
constexpr int kPeaceStage = 30;  // from here on it leaves him alone until he attacks

int mainStage() { return plain().getInt(FeederTask_all::MainKey); }
bool isUnderRepair() { return Game_EventTimer::Boss_Artillery_Timer > 0; }

// It follows its target with four side guns that never pause, lights four lamps one after another, and then burns
// everything before its rails, its own power units too. It cannot be destroyed: an hour after its fall it restarts.
class Npc_Boss_Artillery : public StoryBoss {
 public:
  static inline Ref<Npc_Boss_Artillery> standing;  // the one in this area

  Turret turret;
  Battery sideGuns;
  Gun beam;
  Attack sparks;                  // they fly along the beam
  Ref<Object> Bullet_laser_wait;  // gathers at the muzzle before the beam
  std::array<Ref<Animator>, 4> Light_an;
  Ref<WorldText> Time_tip;    // counts the repair down
  std::vector<Line> warning;  // at its fall, for a hunter who was not sent to it

  std::array<bool, kPowerUnits> power_on{};  // that unit is down

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void prepare() override;
  void prepared() override;
  bool staysAway() const override { return false; }
  void wasHit() override;
  void alive() override;
  void fight(Object& target) override;
  void rest() override { beam.cease(); }
  void die() override;
  void pay() override;
  void whileDead() override;

 private:
  static constexpr float kChargeSeconds = 6, kGatherSeconds = 1.5f;  // both shortened by its rage
  static constexpr float kFiringSeconds = 5, kSparkSeconds = 0.2f;

  Shooter anybodysFoe() const;
  void charge();
  void burn();
  void endPhase();

  bool Hitting = false;  // the main gun gathers or burns
  int lightsOn = 0;
  float Hit_timer = 0;       // of the charge, which goes on while it fires
  float Hit_cd_zhupao = 0;   // of the firing
  float Hit_cd_zhupao2 = 0;  // toward the next spark
};
COMPONENT(Npc_Boss_Artillery);

void Npc_Boss_Artillery::fields(Fields& f) {
  StoryBoss::fields(f);
  f("turret", turret);
  f("sideGuns", sideGuns);
  f("beam", beam);
  f("sparks", sparks);
  f("Bullet_laser_wait", Bullet_laser_wait);
  f("Light_an", Light_an);
  f("Time_tip", Time_tip);
  f("warning", warning);
}

void Npc_Boss_Artillery::validate(Problems& problems) {
  StoryBoss::validate(problems);
  problems.require(Bullet_laser_wait && Time_tip, "it needs Bullet_laser_wait and Time_tip");
  for (const Ref<Animator>& light : Light_an)
    requireStates(problems, "Light_an", light, {"Artillery_light_ToOn", "Artillery_light_ToOff"});
}

void Npc_Boss_Artillery::prepare() {
  standing = *this;
  power_on = {};
  Seeing = BeHit_InOut = on = false;
  neutral = mainStage() >= kPeaceStage;
  stats().On = true;
  stats().IsNeutral = neutral;
  stats().Hp = stats().Hp_max;
  object().tag(Tag::Npc);
  Time_tip->text.clear();
  play("Wait");
}

void Npc_Boss_Artillery::prepared() {
  StoryBoss::prepared();
  Dead = isUnderRepair();
  if (Dead) whileDead();
}

void Npc_Boss_Artillery::wasHit() {
  StoryBoss::wasHit();
  Game::IsApcSkill_on = true;
}

void Npc_Boss_Artillery::alive() {
  Dead = isUnderRepair();
  if (BeHit_InOut) on = true;  // a power unit may have raised the alarm
  if (isPeaceful()) Seeing = false;
  StoryBoss::alive();
  if (std::ranges::count(power_on, true) == kPowerUnits) stats().Hp = 0;
}

void Npc_Boss_Artillery::fight(Object&) {
  turret.turn(*this, headingTo(Tag_V3), turret.rate * Rage_power / (Hitting ? 4 : 1));
  charge();
  sideGuns.work(anybodysFoe(), Rage_power);
  if (Hitting) burn();
}

Shooter Npc_Boss_Artillery::anybodysFoe() const {
  Shooter blind = shooter();
  blind.side = Side::All;
  return blind;
}

// A lamp each second, and a second after the last it fires.
void Npc_Boss_Artillery::charge() {
  const float pause = kChargeSeconds / Rage_power;
  while (lightsOn < std::ssize(Light_an) && Hit_timer >= pause + float(lightsOn + 1))
    Light_an[lightsOn++]->play("Artillery_light_ToOn");
  if (hasPassed(Hit_timer, pause + float(Light_an.size() + 1))) Hitting = true;
}

void Npc_Boss_Artillery::burn() {
  Object& muzzle = *beam.Hitdian.front();
  if (Hit_cd_zhupao == 0) instantiate(*Bullet_laser_wait, muzzle.place(), muzzle.angle()).parent(&muzzle);
  Hit_cd_zhupao += frameTime();
  ShakeCamera::quake();
  if (Hit_cd_zhupao < kGatherSeconds / Rage_power) return;
  if (!beam.isBeaming()) return beam.fire(anybodysFoe());

  if (hasPassed(Hit_cd_zhupao2, kSparkSeconds)) sparks.release(anybodysFoe(), muzzle);
  if (Hit_cd_zhupao >= kFiringSeconds) endPhase();
}

void Npc_Boss_Artillery::endPhase() {
  beam.cease();
  for (const Ref<Animator>& light : Light_an) light->play("Artillery_light_ToOff");
  lightsOn = 0;
  Hitting = false;
  Hit_cd_zhupao = 0;
}

void Npc_Boss_Artillery::die() {
  endPhase();
  Hit_timer = 0;
  MainCamera::LookAtTagObj(object());  // the last power unit stands out of sight of it
  StoryBoss::die();
}

void Npc_Boss_Artillery::pay() {
  if (mainStage() != kHuntStage) say(warning);
  StoryBoss::pay();
}

void Npc_Boss_Artillery::whileDead() {
  if (!isUnderRepair()) {
    setUp();
    return shout("系统重启成功！");
  }
  const int left = Game_EventTimer::Boss_Artillery_Timer;
  Time_tip->text = join("系统修复: ", padded(std::min(left / 60, 59), 2), ':', padded(left % 60, 2));
  object().tag(deathTag);
  stats().On = false;
  play("Dead");
}

// Each one that is destroyed costs the cannon a sixth of its health. They lie dark for as long as it does.
class Npc_Boss_Artillery_power : public Fighter {
 public:
  Ref<Npc_Boss_Artillery> TagObj;
  int Power_Num = 0;

  void fields(Fields& f) override {
    Fighter::fields(f);
    f("TagObj", TagObj);
    f("Power_Num", Power_Num);
  }
  void validate(Problems& problems) override {
    Fighter::validate(problems);
    problems.require(TagObj && Power_Num >= 1 && Power_Num <= kPowerUnits,
                     "it needs its cannon and a number from 1 to 6");
  }

 protected:
  void prepare() override {
    stats().Name = join("巨型炮电源-", Power_Num, "号");
    stats().On = true;
    stats().Hp = stats().Hp_max;
    stats().IsNeutral = plain().getInt("Boss_Artillery_Kill") == 1;
    object().tag(Tag::Npc);
    play("Wait");
  }
  void prepared() override { Dead = isUnderRepair(); }
  void wasHit() override { TagObj->BeHit_InOut = true; }
  void alive() override {
    if (TagObj->BeHit_InOut) stats().IsNeutral = false;
    Dead = isUnderRepair();
  }
  void chase(Object&) override {}
  void rest() override {}

  void die() override {
    Fighter::die();
    shout("破坏", 0);
    RoleAttributes& cannon = TagObj->stats();
    cannon.Hp = std::max(cannon.Hp - cannon.Hp_max / kPowerUnits, 0);
    isDown() = true;
  }

  void whileDead() override {
    if (!TagObj->Dead && !isDown()) return setUp();  // the cannon has restarted
    object().tag(deathTag);
    stats().On = false;
    play("Dead");
  }

 private:
  bool& isDown() const { return TagObj->power_on.at(Power_Num - 1); }
};
COMPONENT(Npc_Boss_Artillery_power);

// The two pods of the side guns slide out when the cannon first engages, and back when it falls.
class Npc_Boss_Artillery_Box : public Component {
 public:
  Ref<Object> box1, box2;
  Ref<Object> box1_csys, box2_csys;  // where they slide to

  void fields(Fields& f) override {
    f("box1", box1);
    f("box2", box2);
    f("box1_csys", box1_csys);
    f("box2_csys", box2_csys);
  }
  void validate(Problems& problems) override {
    problems.require(box1 && box2 && box1_csys && box2_csys, "it needs two boxes and their marks");
  }

  void started() override {
    box1_startV3 = box1->localPlace();
    box2_startV3 = box2->localPlace();
  }

  void lateFrame() override {
    const Ref<Npc_Boss_Artillery> cannon = Npc_Boss_Artillery::standing;
    if (Game::ActionStop || !cannon) return;
    Firing = !cannon->Dead && (Firing || cannon->Seeing);
    slide(*box1, box1_startV3, *box1_csys);
    slide(*box2, box2_startV3, *box2_csys);
  }

 private:
  void slide(Object& box, Vec2 start, const Object& mark) const {
    const float x =
        moveToward(box.localPlace().x, Firing ? mark.localPlace().x : start.x, (Firing ? 5 : 10) * frameTime());
    box.localPlace({x, start.y});
    box.activate(x != start.x);
  }

  bool Firing = false;
  Vec2 box1_startV3, box2_startV3;
};
COMPONENT(Npc_Boss_Artillery_Box);

// A turret that nothing can harm. While the cannon is awake it lobs missiles at the party, wherever that is.
class Npc_paotai_2 : public Component {
 public:
  Ref<Object> Paotai_rot;
  Battery tubes;
  Ref<Object> lamp;  // lit while it is awake

  void fields(Fields& f) override {
    f("Paotai_rot", Paotai_rot);
    f("tubes", tubes);
    f("lamp", lamp);
  }
  void validate(Problems& problems) override {
    problems.require(Paotai_rot && lamp && object().find<Find_TagObj>(), "it needs Paotai_rot, lamp and a Find_TagObj");
  }

  void step() override {
    if (Game::ActionStop) return;
    const bool awake = isAwake();
    lamp->activate(awake);
    const Ref<Object> target = object().get<Find_TagObj>().Tag_obj;
    if (!awake || !target) return;
    const float Paotai_rot_z = heading(object().place(), target->place(), Paotai_rot->angle());
    Paotai_rot->angle(turnToward(Paotai_rot->angle(), Paotai_rot_z, kTurnRate * frameTime()));
    tubes.work({.user = object(), .side = Side::Npc, .target = target});
  }

 private:
  static constexpr float kTurnRate = 300;

  static bool isAwake() {
    const Ref<Npc_Boss_Artillery> cannon = Npc_Boss_Artillery::standing;
    if (isUnderRepair() || (cannon && cannon->stats().IsNeutral)) return false;
    return (cannon && cannon->Seeing) || mainStage() < kPeaceStage;
  }
};
COMPONENT(Npc_paotai_2);

}  // namespace
