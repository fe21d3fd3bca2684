#include "bosses/wanted/Npc_Boss_UFO_Aola.h"

#include "combat/Effects.h"
#include "combat/aim/Find_TagObj.h"
#include "combat/fields/Bullet_Imprisonment.h"
#include "combat/shots/Bullet_SkyTrack.h"
#include "core/Game.h"
#include "core/behaviours/Lifetimes.h"
#include "core/randomOffset.h"
#include "core/view/MainCamera.h"
#include "core/view/ShakeCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/machines/Flyers.h"
#include "enemies/machines/Npc_GroundMecha.h"
#include "engine/draw/line.h"
#include "hud/UI_fire.h"
#include "party/Game_Team.h"

namespace {

constexpr float kScratched = 0.75f, kWounded = 0.5f, kCrippled = 0.3f;  // shares of its health
constexpr float kHighSpeed = 5, kHighSeconds = 10, kLowSeconds = 30;
constexpr float kHurryAfter = 20, kHurriedSpeed = 10;
constexpr float kAttackReach = 20, kHittingSeconds = 2;
constexpr float kEscortSeconds = 15, kMechaReach = 14, kCageReach = 10;
constexpr int kMostCages = 3, kWreckPieces = 10;
constexpr float kCoverLow = 2.4f, kCoverHigh = 3.6f, kSeenThrough = 0.3f, kFadeRate = 3;
constexpr Color kTrailColours[] = {{1, 0, 0, 1}, {1, 0, 1, 1}, {0, 0.8f, 1, 1}, {0, 1, 0, 1}, {1, 0.9f, 0, 1}};

// The scout hunt.
const std::string kQuest = "FeederTask_00019_Save";
enum Stage { kWarned = 1, kSpotted = 2, kJointHunt = 4, kFelledTogether, kFelledUnasked, kFelledAlone };
constexpr int kBartley = 37, kVictoryTalk = 100083;
constexpr float kWatchReach = 10;

}  // namespace

COMPONENT(Npc_Boss_UFO_Aola);

void Npc_Boss_UFO_Aola::fields(Fields& f) {
  WantedBoss::fields(f);
  f("unreachable", unreachable);
  f("Task_v3", Task_v3);
  f("volley", volley);
  f("bursts", bursts);
  f("skyStrike", skyStrike);
  f("groundFire", groundFire);
  f("caging", caging);
  f("missiles", missiles);
  f("fierceMissiles", fierceMissiles);
  f("bolts", bolts);
  f("fierceBolts", fierceBolts);
  f("ray", ray);
  f("fierceRay", fierceRay);
  f("sweepingRay", sweepingRay);
  f("wreckage", wreckage);
  f("fireRings", fireRings);
  f("ringRadii", ringRadii);
  f("Skill_4_obj", Skill_4_obj);
  f("rayLine", rayLine);
  f("Skill_6_obj", Skill_6_obj);
  f("Npc_GroundMecha", Npc_GroundMecha_obj);
  f("Npc_Ufo_1_obj", Npc_Ufo_1_obj);
  f("Npc_Ufo_2_obj", Npc_Ufo_2_obj);
  f("altitude", altitude);
  f("seenThrough", seenThrough);
  f("UFO_di1", UFO_di1);
  f("UFO_di2", UFO_di2);
  f("UFO_Light_Effect", UFO_Light_Effect);
  f("UFO_Fire_Effect", UFO_Fire_Effect);
  f("Baoqi_obj", Baoqi_obj);
  f("Baoqi_obj2", Baoqi_obj2);
}

void Npc_Boss_UFO_Aola::validate(Problems& problems) {
  WantedBoss::validate(problems);
  problems.require(Skill_4_obj && rayLine && Skill_6_obj && Npc_GroundMecha_obj && Npc_Ufo_1_obj && Npc_Ufo_2_obj &&
                       UFO_Light_Effect && UFO_Fire_Effect,
                   "a part or a template is not set");
  problems.require(ringRadii.size() == fireRings.size(), "each of the fireRings needs one of the ringRadii");
  problems.require(wander.has_value() && !sighting.empty(), "it needs a wander and a sighting");
  requireStates(problems, "altitude", altitude, {"High", "Low"});
  requireStates(problems, "UFO_di1", UFO_di1, {"Ufo_di1", "Ufo_light_di1"});
  requireStates(problems, "UFO_di2", UFO_di2, {"Ufo_di", "Ufo_light_di"});
}

void Npc_Boss_UFO_Aola::ReTurnSkill() {
  bursts.on = skyStrike.on = groundFire.on = false;
  destroy(spot);
  rayLine->object().activate(false);
}

// ---- every frame ----

void Npc_Boss_UFO_Aola::GetRoleAttributes() {
  WantedBoss::GetRoleAttributes();
  beTarget(!Sky_on);
  object().get<Collider>().enable(!Sky_on);
}

void Npc_Boss_UFO_Aola::wasHit() {
  ++Leave_timer;
  WantedBoss::wasHit();
}

void Npc_Boss_UFO_Aola::everySecond() {
  WantedBoss::everySecond();
  keepWatch();
}

void Npc_Boss_UFO_Aola::keepWatch() {
  if (toPlayer_V3 > kWatchReach || distance(object().place(), Task_v3) > kWatchReach) return;
  if (plain().getInt(kQuest) != kWarned) return;
  UI_NpcSay::SayOn(Game_Team::Team_ApcName[kBartley], Game_Team::Team_ApcIconName[kBartley], "被发现了！！快跑！");
  UI_fire::Say_error_on = true;
  MainCamera::LookAtTag(Task_v3);
  plain().setInt(kQuest, kSpotted);
}

void Npc_Boss_UFO_Aola::refreshSpeed() { Speed = Sky_on ? kHighSpeed : Speed_temp; }

void Npc_Boss_UFO_Aola::alive() {
  const bool isUnhurt = !isBelow(1);
  if (Leave_on && !Sky_on && !bursts.on && !skyStrike.on && !groundFire.on) jump(isUnhurt ? 1 : 0.2f);

  const bool wasLatched = Seeing_on;
  WantedBoss::alive();
  if (wasLatched && !Seeing_on) Rot_temp = randomInt(0, 2);

  expire(Hitting, Hitting_timer, kHittingSeconds);
  keepAltitude();
  if (!Leave_on) Leave_on = hasPassed(Leave_timer, isUnhurt ? 400 : 100);
  if (hasPassed(Fly_timer, kHurryAfter)) wander->speed = kHurriedSpeed;
}

void Npc_Boss_UFO_Aola::jump(float Leave_on_value) {
  spawnAt(Baoqi_obj, object());
  if (isBelow(kWounded)) {
    spawnAt(Baoqi_obj2, object());
    ShakeCamera::quake();
  }
  ReTurnSkill();
  object().place(object().place() + randomOffset(60, Leave_on_value));
  if (MainCamera::Tag_obj == object()) MainCamera::LookAtTagObj(nullptr);  // or the view would go after it
  Sky_on = true;
  Leave_on = false;
  Skill_5_timer = kEscortSeconds;
}

void Npc_Boss_UFO_Aola::keepAltitude() {
  if (Sky_on) {
    Sky_on = !hasPassed(Sky_timer, kHighSeconds);
  } else if (!isBelow(kCrippled) && hasPassed(Sky_timer, kLowSeconds)) {
    Sky_on = true;
    ReTurnSkill();
  }
}

void Npc_Boss_UFO_Aola::die() {
  ReTurnSkill();
  spawnAt(Baoqi_obj2, object());
  WantedBoss::die();
  endHunt();
  for (int piece = 0; piece < kWreckPieces; ++piece) {
    Shooter anybodys = shooter();
    anybodys.side = Side::All;
    Object& falling = instantiate(wreckage.arm(anybodys), object().place() + randomOffset(100, 0.1f));
    const float seconds = float(randomInt(50, 200)) / 100;
    falling.get<DestroyAdd2>().timer = seconds;
    falling.eachBelow<Animator>([&](Animator& fall) { fall.speed = 1 / seconds; });
  }
}

void Npc_Boss_UFO_Aola::endHunt() {
  const int stage = plain().getInt(kQuest);
  if (stage > kJointHunt) return;
  plain().setInt(kQuest, stage == kJointHunt ? kFelledTogether : stage < kSpotted ? kFelledUnasked : kFelledAlone);
  if (stage == kJointHunt) UI_NpcSay::Say(kVictoryTalk);
}

// ---- every step ----

void Npc_Boss_UFO_Aola::introduce() {
  if (const auto* player = statsOf(Game::Player_obj); !player || player->CanToSky != 1)
    sighting.insert(sighting.end() - 1, unreachable);
  Sky_on = false;
  WantedBoss::introduce();
}

void Npc_Boss_UFO_Aola::rest() { roam(*wander, {}); }

void Npc_Boss_UFO_Aola::fight(Object&) {
  Rot_z = headingTo(Tag_V3) + aside(toTag_V3 <= float(See_Num / 3) ? 60 : toTag_V3 <= float(See_Num / 2) ? 30 : 0);
  turn(turnRate);
  if (!groundFire.on) advance(Speed);
  if (Sky_on || toTag_V3 > kAttackReach) return;

  attack();
  if (Hitting) return;
  reload();
  if (!isBelow(kWounded)) return;
  sendEscort();
  if (begins(caging)) putUpCages();
}

void Npc_Boss_UFO_Aola::attack() {
  if (bursts.on) work(isBelow(kWounded) ? fierceBolts : bolts);
  bursts.ends();
  Hitting |= skyStrike.on || groundFire.on;
  if (skyStrike.ends()) ReTurnSkill();
  if (groundFire.on) burnRings();
}

void Npc_Boss_UFO_Aola::reload() {
  if (begins(volley)) fireVolley();
  begins(bursts);
  if (begins(skyStrike)) shine(isBelow(kScratched) ? fierceRay : ray);
  if (!isBelow(kScratched) || !begins(groundFire, !skyStrike.on)) return;
  Skill_4_value = 0;
  shine(sweepingRay);
  spot->parent(Skill_4_obj.get());
}

void Npc_Boss_UFO_Aola::fireVolley() {
  if (!isBelow(kWounded)) return missiles.fire(shooter());
  for (const Ref<Object>& muzzle : fierceMissiles.Hitdian) {
    const auto colour = std::size_t(randomInt(0, 6));  // the sixth is that of the missile before
    if (colour < std::size(kTrailColours)) fierceMissiles.arm(shooter()).get<Trail>().colour = kTrailColours[colour];
    fierceMissiles.release(shooter(), *muzzle);
  }
}

void Npc_Boss_UFO_Aola::shine(Attack& which) {
  spot = which.release(shooter(), object());
  spot->get<Bullet_SkyTrack>().UFO = object();
  rayLine->object().activate(true);
}

// The ray draws a circle in a second, and the circle catches fire.
void Npc_Boss_UFO_Aola::burnRings() {
  ShakeCamera::quake();
  const bool isDrawing = Skill_4_value < fireRings.size();
  if (isDrawing && spot) spot->localPlace({0, ringRadii[Skill_4_value]});
  if (!hasPassed(Skill_4_cd, 1)) return;
  if (!isDrawing) return ReTurnSkill();
  fireRings[Skill_4_value++].release(shooter(), *Skill_4_obj);
}

void Npc_Boss_UFO_Aola::sendEscort() {
  Skill_5_timer += frameTime();
  if (Skill_5_timer < kEscortSeconds) return;
  std::size_t slot = toTag_V3 <= kMechaReach ? 0 : 2;
  while (slot < escorts.size() && escorts[slot]) ++slot;
  if (slot == escorts.size()) return;

  const Object& kind = slot < 2 ? *Npc_GroundMecha_obj : slot < 4 ? *Npc_Ufo_1_obj : *Npc_Ufo_2_obj;
  Object& escort = instantiate(kind, object().place() + randomOffset(150, 0.01f), object().angle());
  if (auto* mecha = escort.find<Npc_GroundMecha>()) mecha->LockTag_obj = Tag_obj;
  if (auto* saucer = escort.find<Npc_Ufo_1>()) saucer->FollowTagObj = object();
  escorts[slot] = escort;
  Skill_5_timer = 0;
  UI_fire::Say_closedoor_on = true;
}

void Npc_Boss_UFO_Aola::putUpCages() {
  int Skill_6_TagObjMax = 0;
  const auto cage = [&](const Ref<Object>& unit) {
    if (Skill_6_TagObjMax == kMostCages || !unit || !unit->isActive()) return;
    if (distance(unit->place(), object().place()) > kCageReach) return;
    spawnAt(Skill_6_obj, *unit)->get<Bullet_Imprisonment>().Tag_obj = unit;
    ++Skill_6_TagObjMax;
  };
  cage(Game::Player_obj);
  for (const Ref<Object>& unit : object().get<Find_TagObj>().Tag_obj_all()) cage(unit);
}

void Npc_Boss_UFO_Aola::always() {
  if (isBelow(kCrippled)) {
    Sky_on = false;
    if (hasPassed(HpUp_timer, 1)) stats().HpUp(randomInt(15, 30));
  }
  altitude->play(Sky_on ? "High" : "Low");
  if (spot) rayLine->between(object().place(), spot->place());
  showWounds();
  uncoverPlayer();
}

// It spends much of a fight right over him.
void Npc_Boss_UFO_Aola::uncoverPlayer() {
  const bool covers = distance(object().place(), Game::Player_Pos) < (Sky_on ? kCoverHigh : kCoverLow);
  for (const Ref<Sprite>& part : seenThrough)
    part->fade = moveToward(part->fade, covers ? kSeenThrough : 1, kFadeRate * frameTime());
}

void Npc_Boss_UFO_Aola::showWounds() {
  const bool isWounded = isBelow(kWounded);
  if (isWounded && !UFO_Light_Effect->isActive()) spawnAt(Baoqi_obj2, object());
  UFO_di1->play(isWounded ? "Ufo_light_di1" : "Ufo_di1");
  UFO_di2->play(isWounded ? "Ufo_light_di" : "Ufo_di");
  UFO_Light_Effect->activate(isWounded);
  UFO_Fire_Effect->activate(isBelow(kCrippled));
}
