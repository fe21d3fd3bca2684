// The ninth apostle: a fortress that walks the black desert, and the eyes at its heart.
#include <algorithm>
#include <utility>

#include "bosses/story/StoryBoss.h"
#include "combat/Effects.h"
#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "core/MainCamera.h"
#include "core/ShakeCamera.h"
#include "core/randomOffset.h"
#include "dialogue/FeederTask_all.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/Npc_all.h"
#include "enemies/people/Crew.h"
#include "engine/draw/draw.h"
#include "hud/UI_fire.h"
#include "party/Game_Team.h"

namespace {

constexpr int kQuest = 10;
constexpr int kMet = 1, kBlinded = 4, kHunted = 5;  // its stages
constexpr int kFriendsStage = 30;                   // of the main quest: Nina knows the hunter

int questStage() { return plain().getInt(FeederTask_all::sideKey(kQuest)); }
void setQuestStage(int stage) { plain().setInt(FeederTask_all::sideKey(kQuest), stage); }

// Its eyes are destroyed, and not yet back.
bool isBlind() { return Game_EventTimer::Boss_Apostle9_eyes_Timer >= 1; }

// Where something so high above the ground appears: the view looks straight down on its middle.
Vec2 seenAt(Vec2 place, float height) {
  const Vec2 aside = place - MainCamera::MainCamera_Pos;
  return place + aside * (0.015f * height * std::min(1.f, 15 / std::max(length(aside), 1.f)));
}

// Part of a tall thing: it leans away from the middle of the view, and lets whoever stands below it be seen.
class Storey : public Component {
 public:
  float height = 1;
  Ref<Collider> roof;  // the ground that the whole thing hides

  void fields(Fields& f) override {
    f("height", height);
    f("roof", roof);
  }

  void started() override { home = object().localPlace(); }

  void lateFrame() override {
    object().place(seenAt(object().parent()->toWorld(home), height));
    if (!roof) return;
    opacity = moveToward(opacity, roof->contains(Game::Player_Pos) ? 0.12f : 1, 2 * frameTime());
    object().eachBelow<Sprite>([&](Sprite& picture) { picture.fade = opacity; });
  }

 private:
  Vec2 home;
  float opacity = 1;
};
COMPONENT(Storey);

// A leg of the fortress; its object is the shoulder. The foot stands where it came down while the body passes over it,
// and then swings to its next place.
class FortressLeg : public Component {
 public:
  void started() override {
    stance = foot().localPlace();
    footPlace = home();
  }

  Vec2 home() const { return object().toWorld(stance); }  // of the foot, while the body rests
  Vec2 place() const { return footPlace; }
  bool isUp() const { return height > 0; }

  void swing(float share, Vec2 landing) {
    if (!isUp()) liftedAt = footPlace;
    footPlace = mix(liftedAt, landing, share * share * (3 - 2 * share));
    height = std::max(4 * share * (1 - share), 0.01f);
  }
  void setDown() { height = 0; }

  // Whatever the body has done in this step, the foot stays.
  void hold() {
    foot().place(footPlace);
    foot().get<Collider>().trigger(isUp());
  }

  void lateFrame() override {
    const Vec2 shoulder = seenAt(object().place(), 3), ankle = seenAt(footPlace, 2 * height);
    const Vec2 knee = seenAt(mix(object().place(), footPlace, 0.5f), 4.5f + height);
    stretch(object().at("Thigh"), shoulder, knee);
    stretch(object().at("Shin"), knee, ankle);
    object().at("Knee").place(knee);
    Object& shoe = foot().at("Shoe");
    shoe.place(ankle);
    shoe.localScale(1 + 0.15f * height);
    shoe.get<Sprite>().shadow = 0.1f + height;
  }

 private:
  Object& foot() const { return object().at("Foot"); }

  static void stretch(Object& limb, Vec2 from, Vec2 to) {
    constexpr float kLength = 3.98f;  // in its picture
    limb.pose(from, heading(from, to, 0));
    limb.localScale({1, distance(from, to) / kLength});
  }

  Vec2 stance;  // from the shoulder
  Vec2 footPlace, liftedAt;
  float height = 0;  // 1 at the top of a swing
};
COMPONENT(FortressLeg);

// A fortress on six legs that walks whether anybody looks or not. While its eyes live nothing harms it, and whoever
// wants to put them out climbs the rope at its tail. Blinded, it fights with everything it has.
class Npc_Boss_Apostle9 : public StoryBoss {
 public:
  Rect desert;                                        // where it roams
  std::vector<Ref<FortressLeg>> Jiaodian;             // in pairs from the front, the left one first
  std::vector<Ref<Object>> living;                    // what its death hides,
  Ref<Object> Dead_top_obj;                           // and what it shows
  Ref<Object> Door_obj, Door_fire_obj, Door_OutDian;  // the way in, while that burns, and where one comes out
  Ref<Object> Boss_AT_obj;                            // its shield, with the state "hit"

  Attack Chongji_obj;  // a foot comes down
  Ref<Object> tread;   // the same from afar
  Gun Jiqiang1, Jiqiang2;
  Skill shelling, shock, blast, reinforcements;
  std::vector<Ref<Animator>> Skill2_an;  // the mortars
  std::vector<Vec2> Skill2_v3;           // where their shells come down, as seen from it
  Attack Skill2_Bullet_obj, Skill3_Bullet_obj, Skill4_Bullet_obj;
  Ref<Object> Skill3_hitdian, Skill3_tip;
  Ref<Animator> Skill4_tip_an;
  Ref<Object> Skill5_hitdian;
  Ref<Object> burst;  // of its death

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void faceAtRandom() override;
  void prepare() override;
  void wasHit() override;
  void showHelpless() override {}
  void alive() override;
  void introduce() override;
  void act() override;
  void rest() override {}
  void always() override;
  void holdFire() override { Skill3_tip->activate(false); }
  void sensed(Object& other) override;
  void touching(Object& other) override;
  void parted(Object& other) override;
  void die() override;
  void whileDead() override;

 private:
  static constexpr float kStride = 5, kSwing = 1.7f;  // s from one footfall to the next, and of a foot in the air
  static constexpr float kWaySeconds = 30;

  void savePlace();
  void fightOn();
  void approach();
  void roam();
  void walkOn();
  void comeDown();
  std::vector<FortressLeg*> steppingLegs() const;
  Vec2 landingOf(const FortressLeg& leg) const;
  void shell();
  void electrify();
  void charge();
  void warnOfBlast();
  void callForHelp();
  Shooter anybodysFoe() const;
  void throwClear(const Ref<Object>& unit) const;

  float Save_timer = 1;
  bool NpcSay_on = false;  // it has been seen
  float Paoxiao_timer = 0;

  bool Waitting = true;  // it rests before its first way
  float Wait_cd = 0;
  Vec2 run_on_tag;  // the end of this way
  float timer_run = 0;
  bool inScene_on = false;  // it leans against something
  float inScene_timer = 0;

  std::vector<Ref<Collider>> soles;  // its body, where its feet are
  int Chongji_temp = 1;              // which three of its feet come down next
  float Chongji_CD = 0;              // s since the others did
  Vec2 lastPlace, velocity;
  float lastAngle = 0, angularVelocity = 0;

  float Skill2_Cd = 0, Skill3_Cd = 0, Skill4_Cd = 0, Skill5_Cd = 0;
  bool Dead_on = false;  // its magazines go off
  float Dead_timer = 0, Dead_on_cd = 0;
};
COMPONENT(Npc_Boss_Apostle9);

void Npc_Boss_Apostle9::fields(Fields& f) {
  StoryBoss::fields(f);
  f("desert", desert);
  f("Jiaodian", Jiaodian);
  f("living", living);
  f("Dead_top_obj", Dead_top_obj);
  f("Door_obj", Door_obj);
  f("Door_fire_obj", Door_fire_obj);
  f("Door_OutDian", Door_OutDian);
  f("Boss_AT_obj", Boss_AT_obj);
  f("Chongji_obj", Chongji_obj);
  f("tread", tread);
  f("Jiqiang1", Jiqiang1);
  f("Jiqiang2", Jiqiang2);
  f("shelling", shelling);
  f("shock", shock);
  f("blast", blast);
  f("reinforcements", reinforcements);
  f("Skill2_an", Skill2_an);
  f("Skill2_v3", Skill2_v3);
  f("Skill2_Bullet_obj", Skill2_Bullet_obj);
  f("Skill3_Bullet_obj", Skill3_Bullet_obj);
  f("Skill4_Bullet_obj", Skill4_Bullet_obj);
  f("Skill3_hitdian", Skill3_hitdian);
  f("Skill3_tip", Skill3_tip);
  f("Skill4_tip_an", Skill4_tip_an);
  f("Skill5_hitdian", Skill5_hitdian);
  f("burst", burst);
}

void Npc_Boss_Apostle9::validate(Problems& problems) {
  StoryBoss::validate(problems);
  problems.require(Jiaodian.size() == 6 && desert.width > 0, "it needs six legs and a desert");
  problems.require(Dead_top_obj && Door_obj && Door_fire_obj && Door_OutDian, "it needs its wreck and its door");
  problems.require(tread && burst && Skill3_hitdian && Skill3_tip && Skill5_hitdian, "it lacks an effect or a place");
  problems.require(!Skill2_v3.empty() && !Skill2_an.empty(), "it needs mortars, and points for their shells");
  Chongji_obj.validate(problems, "Chongji_obj");
  Jiqiang1.validate(problems, "Jiqiang1");
  Jiqiang2.validate(problems, "Jiqiang2");
  Skill2_Bullet_obj.validate(problems, "Skill2_Bullet_obj");
  Skill3_Bullet_obj.validate(problems, "Skill3_Bullet_obj");
  Skill4_Bullet_obj.validate(problems, "Skill4_Bullet_obj");
  requireStates(problems, "Npc_an", Npc_an, {"Jiao_Move", "Jiao_Wait"});
  requireStates(problems, "Boss_AT_obj", Boss_AT_obj ? Boss_AT_obj->find<Animator>() : nullptr, {"hit"});
  requireStates(problems, "Skill4_tip_an", Skill4_tip_an, {"tip_on"});
  for (const Ref<Animator>& mortar : Skill2_an) requireStates(problems, "Skill2_an", mortar, {"on"});
}

// It goes on from where it was last seen.
void Npc_Boss_Apostle9::faceAtRandom() {
  const auto stored = [](const char* what, float first) { return plain().getFloat(join("Apostle9_V3_", what), first); };
  object().pose({stored("x", -58.1f), stored("y", -52.6f)}, stored("rotZ", 57.74102f));
}

void Npc_Boss_Apostle9::prepare() {
  lastPlace = object().place();
  lastAngle = object().angle();
  Paoxiao_timer = float(randomInt(0, 25));
  Wait_cd = float(randomInt(0, 9));
  timer_run = kWaySeconds;
  while (soles.size() < Jiaodian.size()) {
    Collider& sole = *soles.emplace_back(object().add<Collider>());
    sole.radius(1.2f);
    sole.trigger(true);
  }
}

void Npc_Boss_Apostle9::savePlace() {
  if (!hasPassed(Save_timer, 1)) return;
  const Vec2 place = object().place(), door = Door_OutDian->place();
  plain().setFloat("Apostle9_V3_x", place.x);
  plain().setFloat("Apostle9_V3_y", place.y);
  plain().setFloat("Apostle9_V3_rotZ", object().angle());
  plain().setFloat("Apostle9_Door_V3_x", door.x);
  plain().setFloat("Apostle9_Door_V3_y", door.y);
}

// ---- every frame ----

// It raises no alarm.
void Npc_Boss_Apostle9::wasHit() {
  if (!BeHit_InOut) timer = 1;
}

void Npc_Boss_Apostle9::alive() {
  StoryBoss::alive();
  savePlace();
  if (hasPassed(Paoxiao_timer, 30)) {
    UI_fire::Say_Long2_on = true;
    UI_fire::Tip(UI_fire::Color_White, "搜寻目标", object().place(), 1);
  }
  stats().IsInvincible = !isBlind();
  Boss_AT_obj->activate(!isBlind());
  Door_obj->activate(!isBlind() && Game::User_Num == kHunter);
  Door_fire_obj->activate(isBlind());
}

// Once its eyes are out, three captains of the Greys have been waiting for the hunter. They want nobody else along.
void Npc_Boss_Apostle9::introduce() {
  if (questStage() != kBlinded) {
    setQuestStage(std::max(questStage(), kMet));
    Game_Team::IsKnow(roster);
    return StoryBoss::introduce();
  }
  UI_NpcSay::Say(plain().getInt(FeederTask_all::MainKey) < kFriendsStage ? 100017 : 100016);
  setQuestStage(kHunted);
  for (const Game_Team::Hunter& hunter : Game_Team::hunters())
    if (Game_Team::isHired(hunter.id)) Game_Team::RelieveApc(hunter.id, false);
  for (const char* captain : {"Nina", "Louis", "Kaluo"}) Game_Team::GetApc(captain, true);
  plain().setInt("Now_TankOrHuman", 0);
  Game_Team::ReTurn = true;
  Game_Team::Apc_ComeBack_V3 = Game::Player_Pos;
  showOverhead(load("Prefabs/Tip_Find_obj"));
}

// ---- every step ----

void Npc_Boss_Apostle9::act() {
  const bool isWatching = Seeing && !Game::Dead;
  if (isWatching) {
    Game::Noa_on = true;
    if (!std::exchange(NpcSay_on, true)) introduce();
  }
  if (stats().IsInvincible)
    roam();
  else if (isWatching)
    fightOn();
  else
    holdFire();

  if (!inScene_on || !hasPassed(inScene_timer, 3)) return;
  inScene_on = false;
  timer_run = kWaySeconds;
}

void Npc_Boss_Apostle9::always() {
  velocity = (object().place() - lastPlace) / frameTime();
  angularVelocity = angleBetween(lastAngle, object().angle()) / frameTime();
  lastPlace = object().place();
  lastAngle = object().angle();
  for (std::size_t i = 0; i < soles.size(); ++i) {
    Jiaodian[i]->hold();
    soles[i]->offset(object().toLocal(Jiaodian[i]->place()));
  }
}

void Npc_Boss_Apostle9::roam() {
  holdFire();
  if (Waitting) {
    play("Jiao_Wait");
    if (hasPassed(Wait_cd, 10)) Waitting = false;
    return;
  }
  if (UI_NpcSay::NpcSay_on) return play("Jiao_Wait");

  if (hasPassed(timer_run, kWaySeconds)) {
    Chongji_CD = 0;
    run_on_tag = {float(randomInt(toInt(desert.x), toInt(desert.x + desert.width))),
                  float(randomInt(toInt(desert.y), toInt(desert.y + desert.height)))};
  }
  if (distance(object().place(), run_on_tag) <= 0.5f) return play("Jiao_Wait");
  Rot_z = headingTo(run_on_tag);
  turn(turnRate);
  advance(0.8f);
  walkOn();
}

void Npc_Boss_Apostle9::touching(Object& other) { inScene_on = inScene_on || other.tag() == Tag::Scene; }

void Npc_Boss_Apostle9::parted(Object& other) { inScene_on = inScene_on && other.tag() != Tag::Scene; }

void Npc_Boss_Apostle9::sensed(Object& other) {
  if (stats().IsInvincible && other.tag() == Tag::ApcHit) Boss_AT_obj->get<Animator>().play("hit");
}

// ---- walking ----

// Three feet stand while the other three swing.
std::vector<FortressLeg*> Npc_Boss_Apostle9::steppingLegs() const {
  std::vector<FortressLeg*> stepping;
  for (const int number : Chongji_temp == 1 ? std::array{1, 4, 5} : std::array{2, 3, 6})
    stepping.push_back(Jiaodian[number - 1].get());
  return stepping;
}

// So far ahead that the body is right above the foot half way through the time for which it will stand.
Vec2 Npc_Boss_Apostle9::landingOf(const FortressLeg& leg) const {
  const Vec2 place = object().place();
  constexpr float kAhead = kStride - kSwing / 2;
  return place + velocity * kAhead + rotated(leg.home() - place, angularVelocity * kAhead);
}

void Npc_Boss_Apostle9::walkOn() {
  play("Jiao_Move");
  const bool comesDown = hasPassed(Chongji_CD, kStride);
  const float share = comesDown ? 1 : (Chongji_CD - kStride + kSwing) / kSwing;
  for (FortressLeg* leg : steppingLegs()) share > 0 ? leg->swing(share, landingOf(*leg)) : leg->setDown();
  if (comesDown) comeDown();
}

void Npc_Boss_Apostle9::comeDown() {
  const bool isFar = stats().IsInvincible && toPlayer_V3 > 30;
  for (FortressLeg* leg : steppingLegs()) {
    leg->setDown();
    instantiate(isFar ? *tread : Chongji_obj.arm(anybodysFoe()), leg->place());
  }
  if (!isFar) ShakeCamera::SetZhendong(true, 6, 1);
  Chongji_temp = 3 - Chongji_temp;
}

// ---- fighting ----

Shooter Npc_Boss_Apostle9::anybodysFoe() const {
  Shooter blind = shooter();
  blind.side = Side::All;
  return blind;
}

void Npc_Boss_Apostle9::fightOn() {
  if (Tag_obj) approach();
  walkOn();
  Jiqiang1.keepFiring(anybodysFoe());
  Jiqiang2.keepFiring(anybodysFoe());
  shell();
  electrify();
  charge();
  callForHelp();
}

void Npc_Boss_Apostle9::approach() {
  Tag_V3 = Tag_obj->place();
  Rot_z = headingTo(Tag_V3);
  if (!shock.on) turn(Rage_power + 4);
  if (toTag_V3 < 10 && !std::exchange(reversal.Speed_RD, true)) {
    reversal.seconds = float(3 - randomInt(0, 2));
    blast.timer += 3;
  }
  advance(Speed);
  const Vec2 place = object().place();
  object().place(
      {clamp(place.x, desert.x, desert.x + desert.width), clamp(place.y, desert.y, desert.y + desert.height)});
}

void Npc_Boss_Apostle9::shell() {
  begins(shelling);
  if (!shelling.on) return;
  if (hasPassed(Skill2_Cd, 0.3f)) {
    Skill2_Cd = randomFloat(0, 0.3f);
    anyOf(Skill2_an)->restart("on");
    ShakeCamera::SetZhendong(false, 6, 1);
    instantiate(Skill2_Bullet_obj.arm(anybodysFoe()), object().toWorld(anyOf(Skill2_v3)));
  }
  shelling.ends();
}

void Npc_Boss_Apostle9::electrify() {
  begins(shock);
  Skill3_tip->activate(shock.on || shock.timer > shock.wait(Rage_power) - 1.5f);
  if (!shock.on) return;
  if (hasPassed(Skill3_Cd, 0.4f)) {
    ShakeCamera::SetZhendong(false, 6, 1);
    Skill3_Bullet_obj.release(anybodysFoe(), *Skill3_hitdian);
  }
  shock.ends();
}

void Npc_Boss_Apostle9::charge() {
  if (hearsAlarm() && !blast.on && oneIn(2)) blast.timer += 100;
  begins(blast);
  if (!blast.on) return;
  Game::IsSceneHit_on = true;
  warnOfBlast();
  if (!blast.ends()) return;
  Skill4_Cd = 0;
  ShakeCamera::SetZhendong(false, 6, 1);
  Skill4_Bullet_obj.release(anybodysFoe(), object());
}

void Npc_Boss_Apostle9::warnOfBlast() {
  Skill4_Cd += frameTime();
  if (Skill4_Cd < 0) return;
  Skill4_Cd = -1;
  UI_fire::Say_Chongdian1_on = true;
  Skill4_tip_an->play("tip_on");
}

void Npc_Boss_Apostle9::callForHelp() {
  begins(reinforcements);
  if (!reinforcements.on || inScene_on) return;
  if (hasPassed(Skill5_Cd, 3)) {
    const UnitSlot& unit = oneIn(5) ? Npc_all::Npc_DesertCrocodile : Npc_all::Npc_AlarmRobot;
    if (unit) sendIntoFight(*unit, Skill5_hitdian->place());
  }
  reinforcements.ends();
}

// ---- its end ----

void Npc_Boss_Apostle9::die() {
  Dead_on = true;
  for (const Ref<Object>& part : living) part->activate(false);
  Dead_top_obj->activate(true);
  object().get<Body>().kind = Body::Kind::Static;
  throwClear(Game::Player_obj);
  for (const Ref<Object>& companion : Game_Team::Apc) throwClear(companion);
  StoryBoss::die();
}

// Whoever was under it as it came down lies beside it.
void Npc_Boss_Apostle9::throwClear(const Ref<Object>& unit) const {
  if (!unit || !object().get<Collider>().contains(unit->place())) return;
  const Vec2 below = object().toLocal(unit->place());
  unit->place(object().toWorld({below.x < 0 ? -5.4f : 5.4f, below.y}));
}

void Npc_Boss_Apostle9::whileDead() {
  savePlace();
  if (!Dead_on) return;
  warnOfBlast();
  if (hasPassed(Dead_on_cd, 0.3f)) {
    Dead_on_cd = float(randomInt(0, 2)) / 10;
    instantiate(*burst, object().place() + randomOffset(60, 0.1f), 0);
    ShakeCamera::SetZhendong(false, 6, 1);
  }
  if (!hasPassed(Dead_timer, 4)) return;
  Dead_on = false;
  Skill4_Bullet_obj.Penetrate = true;
  Skill4_Bullet_obj.release(anybodysFoe(), object());
}

// The eyes of the fortress, rooted in its core. They look slowly from side to side, shoot where they look, and blow
// away whoever crowds them. The room burns once they are close to death, and for as long as they are out.
class Npc_Boss_Apostle9_eyes : public StoryBoss {
 public:
  static inline Ref<Npc_Boss_Apostle9_eyes> standing;  // the ones in this area

  Ref<Object> All_rot;      // what turns
  Ref<Object> Boss_AT_obj;  // shown while they fight
  std::vector<Attack> Skill1;
  std::vector<Ref<Object>> HitDian;
  Ref<Object> glare;  // before a shot
  Attack Chongji_obj, Scene_Fire_obj, Baozha_InRoom;

  void fields(Fields& f) override {
    StoryBoss::fields(f);
    f("All_rot", All_rot);
    f("Boss_AT_obj", Boss_AT_obj);
    f("Skill1", Skill1);
    f("HitDian", HitDian);
    f("glare", glare);
    f("Chongji_obj", Chongji_obj);
    f("Scene_Fire_obj", Scene_Fire_obj);
    f("Baozha_InRoom", Baozha_InRoom);
  }

  void validate(Problems& problems) override {
    StoryBoss::validate(problems);
    problems.require(All_rot && Boss_AT_obj && glare, "they need All_rot, Boss_AT_obj and glare");
    problems.require(Skill1.size() == 3 && HitDian.size() == 3, "they need three kinds of shots and three muzzles");
    for (const Attack& kind : Skill1) kind.validate(problems, "Skill1");
    Chongji_obj.validate(problems, "Chongji_obj");
    Scene_Fire_obj.validate(problems, "Scene_Fire_obj");
    Baozha_InRoom.validate(problems, "Baozha_InRoom");
  }

  // Their wreck repeats itself.
  void pressed() override {
    if (Dead && !Game::ActionStop && !Game::IsFire && !Game::Player_State_Inaction) UI_NpcSay::Say(9036);
  }

 private:
  static constexpr int kPatience = 99;  // crowding that they put up with

  void prepare() override {
    standing = *this;
    if (!isBlind()) return;
    Dead = true;
    stats().On = false;
    object().tag(deathTag);
    All_rot->localAngle(plain().getFloat("Save_All_rot_z"));
    Npc_an->play("Dead");
    burnRoom();
  }

  bool losesSight() const override { return false; }

  void wasHit() override { Chongji_temp += randomInt(1, 3); }

  void everySecond() override {
    StoryBoss::everySecond();
    if (Rage_power >= 3) burnRoom();
  }

  void burnRoom() {
    if (!std::exchange(Scene_Effect_on, true)) Scene_Fire_obj.release(shooter(), object());
  }

  void holdFire() override {
    Boss_AT_obj->activate(false);
    glare->activate(false);
  }

  void fight(Object&) override {
    Boss_AT_obj->activate(true);
    look();
    repel();
    shoot();
  }

  void look() {
    if (hasPassed(All_rot_timer, 3)) {
      All_rot_timer = float(randomInt(0, 2));
      All_rot_z = oneIn(2) ? 70 : -70;
    }
    const float angle = angleBetween(0, All_rot->localAngle());
    All_rot->localAngle(moveToward(angle, All_rot_z, 10 * MoveSpeed_rate * frameTime()));
  }

  void touching(Object& other) override {
    if (isPartyTag(other.tag())) Chongji_temp += 10;
  }

  void repel() {
    if ((toTag_V3 > 3.5f && Chongji_temp <= kPatience) || !hasPassed(Chongji_timer, 2)) return;
    Chongji_temp = randomInt(0, 50);
    Chongji_obj.release(shooter(), object());
    announce("驱逐目标！");
  }

  void shoot() {
    const float wait = 9 / Rage_power;
    const bool isDue = hasPassed(Skill1_CD, wait);
    glare->activate(!isDue && Skill1_CD > wait - 1);
    if (!isDue) return;
    // The first kind and the middle eye come up twice as often as the others.
    const std::size_t kind = std::size_t(randomInt(0, 4)) % 3, eye = std::size_t(randomInt(0, 4)) % 3;
    Skill1[kind].release(shooter(), *HitDian[eye]);
    announce("攻击目标！");
  }

  void announce(const std::string& text) { UI_fire::Tip(UI_fire::Color_White, text, object().place(), 1); }

  void die() override {
    plain().setFloat("Save_All_rot_z", All_rot->localAngle());
    announce("上传入侵者信息！");
    burnRoom();
    Dead_on = true;
    StoryBoss::die();
  }

  void whileDead() override {
    if (!Dead_on) return;
    if (hasPassed(Dead_on_cd, 0.3f)) {
      Dead_on_cd = float(randomInt(0, 2)) / 10;
      Shooter blind = shooter();
      blind.side = Side::All;
      instantiate(Baozha_InRoom.arm(blind), object().place() + randomOffset(300, 0.01f));
      ShakeCamera::SetZhendong(false, 6, 1);
    }
    if (hasPassed(Dead_timer, 4)) Dead_on = false;
  }

  float All_rot_z = 70, All_rot_timer = 0;
  int Chongji_temp = 0;  // how crowded they feel
  float Chongji_timer = 0;
  float Skill1_CD = 0;
  bool Scene_Effect_on = false;  // the room burns
  bool Dead_on = false;
  float Dead_timer = 0, Dead_on_cd = 0;
};
COMPONENT(Npc_Boss_Apostle9_eyes);

// The bulkhead behind whoever has come before the eyes. It stays shut until they are out.
class Npc_Boss_Apostle9_eyes_Box : public Component {
 public:
  Ref<Object> Box, Box_csys;  // and the mark that it slides to

  void fields(Fields& f) override {
    f.required("Box", Box);
    f.required("Box_csys", Box_csys);
  }

  void lateFrame() override {
    if (Game::ActionStop) return;
    const Ref<Npc_Boss_Apostle9_eyes> eyes = Npc_Boss_Apostle9_eyes::standing;
    const bool Firing = eyes && eyes->Seeing && !eyes->Dead;
    Box->activate(Firing);
    if (!Firing) return;
    const Vec2 place = Box->localPlace();
    Box->localPlace({place.x, moveToward(place.y, Box_csys->localPlace().y, 2 * frameTime())});
  }
};
COMPONENT(Npc_Boss_Apostle9_eyes_Box);

}  // namespace
