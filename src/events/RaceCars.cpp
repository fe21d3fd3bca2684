#include "events/RaceCars.h"

#include <algorithm>

#include "combat/aim/Find_TagObj.h"
#include "core/Game.h"
#include "core/randomOffset.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/machines/Mines.h"
#include "engine/sound.h"
#include "events/Map_Kharga_MechanicalTrack_RaceCar.h"
#include "events/Map_Kharga_RaceCar.h"
#include "hud/UI_fire.h"

COMPONENT(Npc_RaceCar);
COMPONENT(Npc_MechanicalTrack_RaceCar);

namespace {

constexpr float kRollsOutFor = 3;  // s after its race
constexpr float kBoostEvery = 10, kBoost = 10, kFlameSeconds = 2;
constexpr float kStuckSeconds = 30, kOutOfSight = 30;

void say(const Object& car, const std::string& text) { UI_fire::Tip(UI_fire::Color_White, text, car.place(), 2); }

}  // namespace

// A mine that whoever comes behind may drive over. Its car has armed the blast.
class RaceMine : public LandMine {
 protected:
  bool liesInWaitFor(const std::string& tag) const override { return isUnitTag(tag); }
  void blowUp() override { instantiate(*baozha, object().place(), object().angle()); }
};
COMPONENT(RaceMine);

void RaceCar::Blades::fields(Fields& f) {
  Attack::fields(f);
  f("on", on);
  f("off", off);
  f("headStart", headStart);
}

void RaceCar::fields(Fields& f) {
  Fighter::fields(f);
  f("turrets", turrets);
  f("gun", gun);
  f("blades", blades);
  f("Dilei_obj", Dilei_obj);
  f("Dilei_Hitdian", Dilei_Hitdian);
  f("mineLoad", mineLoad);
  f("Dilei_timer", Dilei_timer);
  f("Dilei_cd", Dilei_cd);
  f("Dilei_valueMax", Dilei_valueMax);
  f("Roll_Active", Roll_Active);
  f("Accuracy_Value", Accuracy_Value);
  f("Say_List", Say_List);
  f("icon_obj", icon_obj);
  f("icon_all", icon_all);
  f("Penshe_obj", Penshe_obj);
  f("Say_Penshe_obj", Say_Penshe_obj);
  f("engine", engine);
  f("Number", Number);
}

void RaceCar::validate(Problems& problems) {
  Fighter::validate(problems);
  problems.require(Penshe_obj && Say_Penshe_obj, "it needs a Penshe_obj and a Say_Penshe_obj");
  problems.require(!Dilei_obj || Dilei_obj->find<RaceMine>(), "its Dilei_obj is no RaceMine");
  problems.require(icon_obj.empty() || !icon_all.empty(), "it has places for stickers, but no stickers");
}

// ---- the set-up ----

void RaceCar::prepare() {
  ID = race.slotOf(object());
  Name = join(ID, "号选手");
  stats().Name = Name;
  if (Number) Number->text = join(ID);
  Penshe_timer = float(randomInt(0, 10));
  Penshe_obj->activate(false);
  for (const Ref<Sprite>& place : icon_obj) place->art = anyOf(icon_all);
  for (const Blades& part : blades)
    if (part.on > 0) part.shots->activate(false);
  if (Dilei_obj) Dilei_obj = ownTemplate(*Dilei_obj, *this);
}

void RaceCar::prepared() {
  stats().IsNeutral = stats().IsInvincible = true;
  ReTurnPos(Pos_List_1);
  UI_fire::Tip_otherPos(object(), Name, true, 999);
}

void RaceCar::ReTurnPos(const Course& course) {
  Pos_List = course;
  for (Vec2& waypoint : Pos_List) waypoint += jitter();
  if (Pos_Id < std::ssize(Pos_List)) Pos = Pos_List[Pos_Id];
  CheckPos_Timer = 0;
}

// ---- every frame ----

void RaceCar::refreshSpeed() {
  const float seconds = frameTime();
  const bool keepsItsLine = isWithinAngle(Auto_MoveSpeed_up, object().up(), 30) && !reversal.isStuck();
  Auto_MoveSpeed_value += (keepsItsLine ? 1.2f : -3) * seconds;
  Auto_MoveSpeed_value = clamp(Auto_MoveSpeed_value, 0.1f, Speed_temp);
  Auto_MoveSpeed_up = mix(Auto_MoveSpeed_up, object().up(), 0.2f * seconds);
  const float agility = Speed_temp * 0.5f;
  RotSpeed = (clamp(agility - Auto_MoveSpeed_value, -0.8f, agility) + 1) * 100;

  CheckFinish = race.RaceCar_Check_NowRun[ID];
  Speed =
      MoveSpeed_rate * (reversal.Speed_RD ? -agility : float(CheckFinish) * 0.5f + Speed_temp + Auto_MoveSpeed_value);
}

void RaceCar::alive() {
  expire(Firing, Firing_timer, 2);
  if (Penshe_obj->ownActive() && hasPassed(Penshe_timer, kFlameSeconds)) Penshe_obj->activate(false);
  if (!Say_List.empty() && hasPassed(Say_timer, 30)) {
    Say_timer = float(randomInt(0, 20));
    say(object(), anyOf(Say_List));
  }
  hum();

  if (End) {
    End_Waittimer += frameTime();
    if (End_Waittimer < kRollsOutFor) return;
    stopBlades();  // it may have come to rest beside somebody
    return play("Wait");
  }
  if (race.Warning_List[ID] >= 3) leaveRace("……", {"刚才谁打我？！", "啧！！", "可恶啊！居然被发现了！"});
  if (race.OverTime_List[ID] != 0) {
    raceEnded();
    leaveRace("呼呼……", {"刚才谁打我？！", "过弯失误了！！", "可恶啊！还能再快点的！"});
    stats().IsInvincible = true;
  }
}

// It screams as it comes, and growls as it goes.
void RaceCar::hum() {
  if (!engine) return;
  const Vec2 toListener = normalized(MainCamera::MainCamera_Pos - object().place());
  const float coming = dot(object().up(), toListener) * std::max(Speed, 0.f);
  engine->pitch = (0.75f + 0.1f * std::max(Speed, 0.f)) * (1 + 0.04f * coming);
}

void RaceCar::leaveRace(const std::string& sigh, std::vector<std::string> remarks) {
  End = true;
  stats().IsNeutral = true;
  say(object(), sigh);
  stats().NpcSay_List = std::move(remarks);
  stats().NpcSay_NeedNear = true;
}

// One whose race is over already is not wrecked any more.
void RaceCar::die() {
  if (End) return;
  leaveRace("……", {"刚才谁打我？！", "我的车啊！！！", "……"});
  Fighter::die();
  Penshe_obj->activate(false);
  stopBlades();
  raceEnded();
  race.dropOut(ID);
  const std::string news = join("第", ID, "号选手战车损坏！已退出比赛！");
  UI_fire::Banner(news);
  // Whoever is racing himself has no time to listen, or to look.
  if (const int player = race.playersSlot(); player != 0 && !race.End_List[player]) return;
  UI_NpcSay::SayOn(news);
  MainCamera::LookAtTag(object().place());
}

void RaceCar::destroyed() {
  if (!closing()) say(object(), randomInt(0, 10) == 1 ? "走咯走咯" : "下次见吧");
}

// ---- every step ----

void RaceCar::act() {
  if (!race.RaceCar_Start || End_Waittimer >= kRollsOutFor || Pos_List.empty()) return;
  if (!End) stats().IsInvincible = false;

  chooseTarget();
  Tag_obj = prey;
  Shooter atEverybody = shooter();
  atEverybody.side = Side::All;
  if (Game::Dead || holdsFire()) {
    stats().IsNeutral = true;
    for (const Turret& turret : turrets) turret.rest(*this);
  } else {
    engage(atEverybody);
  }
  workBlades(atEverybody);
  surge();
  layMines(atEverybody);
  drive();
  boost();
}

void RaceCar::chooseTarget() {
  if (Ref<Object>& attacker = object().get<Find_TagObj>().Taunt_Tag_obj) {
    if (oneIn(3))
      prey = attacker;
    else
      attacker = nullptr;
    return provoked();
  }
  if (prey || Roll_Active == 0) return;
  if (Actice_on) {
    if (hasPassed(Roll_timer, 2)) scanForRival();
  } else if (hasPassed(Roll_timer, rollInterval())) {
    Actice_on = randomInt(Roll_Active, 11) == 10;
  }
}

void RaceCar::scanForRival() {
  float nearest = INFINITY;
  for (const Ref<Object>& other : race.RaceCar_obj) {
    if (!other || other == object()) continue;
    const float away = distance(object().place(), other->place());
    if (away >= nearest) continue;
    nearest = away;
    prey = other;
    Actice_on = false;
  }
}

void RaceCar::engage(const Shooter& shooter) {
  Tag_V3 = prey->place();
  toTag_V3 = distance(object().place(), Tag_V3);
  if (toTag_V3 > float(See_Num)) {
    for (const Turret& turret : turrets) turret.rest(*this);
    if (hasPassed(Roll_timer, 4)) prey = nullptr;
    return;
  }
  for (const Turret& turret : turrets)
    if (const Ref<Object>& mount = turret.Paotai_rot)
      turret.turn(*this, heading(mount->place(), Tag_V3, mount->angle()), turret.rate);
  Firing = true;
  gun.cool();
  if (!gun.isLoaded()) return;
  if (prey == Game::Player_obj && !End) stats().IsNeutral = false;  // now his companions may answer
  gun.fire(shooter);
}

void RaceCar::workBlades(const Shooter& shooter) {
  for (Blades& part : blades) {
    if (part.on > 0) {
      if (!hasPassed(part.timer, part.isOn ? part.on : part.off)) continue;
      part.timer = float(randomInt(0, part.headStart));
      part.isOn = !part.isOn;
      part.shots->activate(part.isOn);
      if (!part.isOn) continue;
    }
    part.arm(shooter);
  }
}

void RaceCar::stopBlades() const {
  for (const Blades& part : blades) part.shots->get<Collider>().enable(false);
}

void RaceCar::layMines(Shooter shooter) {
  if (!Dilei_obj || reversal.isStuck()) return;
  Dilei_timer_temp += frameTime();
  if (Dilei_timer_temp < Dilei_timer || !hasPassed(Dilei_cd_temp, Dilei_cd)) return;
  const Object& hatch = Dilei_Hitdian ? *Dilei_Hitdian : object();
  shooter.name.clear();  // the mines of a model slow nobody twice
  mineLoad.arm(*Dilei_obj->get<RaceMine>().baozha, shooter);
  instantiate(*Dilei_obj, hatch.place(), hatch.angle());
  if (++Dilei_value < Dilei_valueMax) return;
  Dilei_timer_temp = 0;
  Dilei_value = 0;
}

void RaceCar::drive() {
  if (distance(object().place(), Pos) <= manners.arrival) {
    CheckPos_Timer = 0;
    Pos_Before = Pos;
    if (++Pos_Id >= std::ssize(Pos_List)) {
      Pos_Id = 0;
      ReTurnPos(nextCourse());
    }
    Pos = Pos_List[Pos_Id];
    return;
  }

  Rot_z = headingTo(Pos) + swerve();
  Fighter::drive(RotSpeed);
  CheckPos_Timer += frameTime();
  // The player never sees it jump.
  if (CheckPos_Timer >= kStuckSeconds && Pos_Before && distance(object().place(), Game::Player_Pos) >= kOutOfSight) {
    CheckPos_Timer = 0;
    object().place(*Pos_Before);
  }
  steered();
}

void RaceCar::boost() {
  if (Penshe_obj->ownActive()) return;
  Penshe_timer += frameTime();
  const float off = std::abs(angleBetween(object().angle(), headingTo(Pos)));
  if (Penshe_timer < kBoostEvery || off <= manners.boostsFrom || off > 20) return;
  Penshe_timer = float(randomInt(-3, 3));
  dart(object().up() * kBoost);
  Penshe_obj->activate(true);
  instantiate(*Say_Penshe_obj, object().place());
}

// ---- the street race ----

Npc_RaceCar::Npc_RaceCar() : RaceCar(Map_Kharga_RaceCar::state, {.arrival = 6, .boostsFrom = 10}) {}

void Npc_RaceCar::provoked() { Map_Kharga_RaceCar::Warning_PlayerFiring = true; }

const RaceCar::Course& Npc_RaceCar::nextCourse() {
  if (std::exchange(ReTurnPos_on, true)) return Pos_List_1;
  return oneIn(2) ? Pos_List_2 : Pos_List_3;
}

Vec2 Npc_RaceCar::jitter() const {
  const float most = Accuracy_Value / 10;
  return {randomFloat(-most, most), randomFloat(-most, most)};
}

void Npc_RaceCar::wasHit() {
  if (oneIn(5)) say(object(), "！！");
}

void Npc_RaceCar::alive() {
  expire(IsInLook, IsInLook_timer, 3);
  RaceCar::alive();
}

// ---- the gear race ----

Npc_MechanicalTrack_RaceCar::Npc_MechanicalTrack_RaceCar()
    : RaceCar(Map_Kharga_MechanicalTrack_RaceCar::state, {.arrival = 5, .boostsFrom = 5}) {}

void Npc_MechanicalTrack_RaceCar::fields(Fields& f) {
  RaceCar::fields(f);
  f("surges", surges);
}

void Npc_MechanicalTrack_RaceCar::prepared() {
  RaceCar::prepared();
  Actice_on = true;
  Penshe_timer = surges ? 999 : float(randomInt(10 - ID, 10));
  ReTurnPos(nextCourse());
}

const RaceCar::Course& Npc_MechanicalTrack_RaceCar::nextCourse() { return lane(randomInt(0, 2)); }

Vec2 Npc_MechanicalTrack_RaceCar::jitter() const { return randomOffset(5, 0.1f); }

void Npc_MechanicalTrack_RaceCar::wasHit() {
  if (oneIn(3)) dart(object().right() * float(randomInt(-2, 2)));
}

void Npc_MechanicalTrack_RaceCar::surge() {
  if (!surges || !hasPassed(NpcID7_Buff_timer, 0)) return;
  NpcID7_Buff_timer = float(randomInt(-30, -15));
  stats().MoveSpeedUp(1, 5, "NpcID7");
  Penshe_timer += 999;
}

void Npc_MechanicalTrack_RaceCar::steered() {
  if (!hasPassed(PosTab_timer, 1)) return;
  const float first = distance(object().place(), Pos_List_1[Pos_Id]);
  const float second = distance(object().place(), Pos_List_2[Pos_Id]);
  if (PosNow == 0 ? first > second : first < second) ReTurnPos(lane(1 - PosNow));
}

void Npc_MechanicalTrack_RaceCar::raceEnded() { Map_Kharga_MechanicalTrack_RaceCar::provokeTrack(); }
