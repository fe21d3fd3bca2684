#include <algorithm>
#include <array>
#include <utility>

#include "bosses/wanted/WantedBoss.h"
#include "combat/Effects.h"
#include "combat/aim/Find_TagObj.h"
#include "combat/shots/Bullet_Box.h"
#include "combat/shots/Bullet_Thunder.h"
#include "core/Game.h"
#include "core/randomOffset.h"
#include "core/view/MainCamera.h"
#include "core/view/ShakeCamera.h"
#include "engine/sound.h"
#include "party/Game_Hunter.h"

namespace {

constexpr int kCountry = 200;  // it drifts within so much on either axis
constexpr float kStandOff = 5, kGaze = 30, kReach = 20;
constexpr float kStrikeEvery = 0.5f, kWalkingHeadStart = 0.3f, kStrikeWarning = 0.7f;
constexpr int kWalkingStrikes = 10;
constexpr float kOrbSeconds = 10, kRingRadius = 10, kRingTurn = 10, kRingShrink = 0.1f;
constexpr float kFrostWarning = 1;
constexpr int kTooFaint = 10000;
constexpr float kScatterSeconds = 5, kAvatarTurn = 20;
constexpr float kCoverRadius = 4, kSeenThrough = 0.3f, kFadeRate = 3;

}  // namespace

// The storm over Lodia: a weather machine inside its own cloud. It drifts about in peace until it is hit, or takes a
// dislike to the hunter, the sooner the worse his name is. Then lightning walks over the ground or falls round its
// prey, gusts burst under it, orbs close in from all sides, and a beam of frost follows slowly. At half its health it
// comes apart into three smaller clouds that share its attacks. It falls with the last of them, and closes up again if
// it loses its prey.
class Npc_Boss_ThunderstormMeteorologicalCloud : public WantedBoss {
 public:
  enum Part { kLightning, kGusts, kFrost };  // each small cloud goes on with one of these

  Skill lightning, gusts, frost;
  Attack strike, gust, orb, orbBurst, beam;
  Ref<Object> strikeMark;                // shown where lightning is about to fall
  std::vector<Ref<Object>> Skill_1_obj;  // the bolts, used in turn
  Ref<Object> gustRing;                  // lies under whoever brings the gusts

  std::array<Ref<Object>, 3> avatar_obj;     // templates of the small clouds,
  std::array<Ref<Object>, 3> Effect_baozha;  // and of the explosions in which they end
  Ref<Object> parting, closing;              // effects of coming apart, and of each cloud that joins the others again
  Ref<Object> all_obj;                       // its own pictures,
  std::vector<Ref<Sprite>> seenThrough;      // of which these fade while the player is under them
  Ref<Animator> An_obj;                      // its eye, with the states ToOn and ToOff

  bool on = false;         // it has woken
  bool avatar_on = false;  // it has come apart

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void destroyed() override { destroy(ray); }

 protected:
  void prepare() override;
  void GetRoleAttributes() override;
  void wasHit() override;
  void everySecond() override;
  bool isEngaged() const override { return on && WantedBoss::isEngaged(); }
  void fight(Object& target) override;
  void standDown() override;
  void rest() override;
  void always() override;
  void die() override;

 private:
  struct Strike {
    Ref<Object> mark, bolt;
    Shooter by;
    float waited = 0;
  };

  bool notices(float share, int chance, const std::string& words) const;

  Object* bearer(Part part) const { return avatar_on ? avatars[part].get() : &object(); }
  const Object* preyOf(Part part) const;
  bool isInReach(Part part) const;
  Shooter shooterFor(Part part) const;

  void workLightning();
  void callStrike(Vec2 place);
  void fall(Strike& strike);
  void workGusts();
  void workOrbs();
  void refillOrbs();
  void workFrost();

  bool isHalfBeaten() const { return stats().Hp > kTooFaint && stats().Hp <= stats().Hp_max / 2; }
  void comeApart();
  void leadAvatars();
  void lead(Part part);
  void closeUp();
  void beWhole(bool isWhole);

  bool isFollowing = false;  // it drifts toward the player

  std::array<Ref<Object>, 3> avatars;
  float scattering = 0;  // s for which they still fly apart

  float Skill_1_cd = 0;
  std::size_t nextBolt = 0;
  bool isWalking = false;  // the strikes follow a line from here on
  Vec2 Skill_1_TagPos, stride;
  int strides = 0;
  std::vector<Strike> strikes;  // that have been announced

  float Skill_2_cd = 0;

  std::array<Ref<Object>, 6> orbs;
  float Skill_3_timer = 0;
  bool isRing = false;  // they circle the prey, instead of making for it
  float ringAngle = 0, ringRadius = 0;

  Ref<Object> ray;
};
COMPONENT(Npc_Boss_ThunderstormMeteorologicalCloud);

void Npc_Boss_ThunderstormMeteorologicalCloud::fields(Fields& f) {
  WantedBoss::fields(f);
  f("lightning", lightning);
  f("gusts", gusts);
  f("frost", frost);
  f("strike", strike);
  f("gust", gust);
  f("orb", orb);
  f("orbBurst", orbBurst);
  f("beam", beam);
  f("strikeMark", strikeMark);
  f("Skill_1_obj", Skill_1_obj);
  f("gustRing", gustRing);
  f("avatar_obj", avatar_obj);
  f("Effect_baozha", Effect_baozha);
  f("parting", parting);
  f("closing", closing);
  f("all_obj", all_obj);
  f("seenThrough", seenThrough);
  f("An_obj", An_obj);
}

void Npc_Boss_ThunderstormMeteorologicalCloud::validate(Problems& problems) {
  WantedBoss::validate(problems);
  problems.require(strikeMark && gustRing && parting && closing && all_obj && wander,
                   "a part or a template is not set");
  problems.require(!Skill_1_obj.empty(), "it has no bolts");
  for (const Ref<Object>& bolt : Skill_1_obj)
    problems.require(bolt && bolt->find<Bullet_Thunder>(), "each of Skill_1_obj needs a Bullet_Thunder");
  for (const Ref<Object>& small : avatar_obj)
    problems.require(small && small->find<RoleAttributes>() && small->find<Find_TagObj>(),
                     "each avatar needs RoleAttributes and a Find_TagObj");
  problems.require(!orb.shots || orb.shots->find<Bullet_Box>(), "an orb needs a Bullet_Box");
  problems.require(!beam.shots || beam.shots->find<Animator>(), "the beam needs an animator");
  requireStates(problems, "An_obj", An_obj, {"ToOn", "ToOff"});
}

void Npc_Boss_ThunderstormMeteorologicalCloud::prepare() {
  WantedBoss::prepare();
  object().place(randomOffset(kCountry));
}

// ---- every frame ----

void Npc_Boss_ThunderstormMeteorologicalCloud::GetRoleAttributes() {
  WantedBoss::GetRoleAttributes();
  stats().IsNeutral = !on;
  if (!avatar_on) stats().CanLock = on;
}

void Npc_Boss_ThunderstormMeteorologicalCloud::wasHit() {
  WantedBoss::wasHit();
  on = true;
}

void Npc_Boss_ThunderstormMeteorologicalCloud::everySecond() {
  WantedBoss::everySecond();
  const int goodness = Game_Hunter::Hunter_GaE;
  const int patience = clamp(toInt(float(goodness) * 0.1f + 10), 0, 10);  // with the wicked
  isFollowing = goodness < 0 && oneIn(patience);
  wander->reach = isFollowing ? 10 : 5;
  if (!on)
    on = goodness < 0 ? notices(1, patience, "发现受污染的目标！") : notices(0.5f, goodness + 50, "发现异常目标！");
}

// Within this share of its sight, one time in so many.
bool Npc_Boss_ThunderstormMeteorologicalCloud::notices(float share, int chance, const std::string& words) const {
  if (toPlayer_V3 > share * float(See_Num) || !oneIn(chance)) return false;
  shout(words);
  return true;
}

void Npc_Boss_ThunderstormMeteorologicalCloud::die() {
  if (!avatar_on) spawnAt(parting, object());
  for (const Strike& announced : strikes) destroy(announced.mark);
  for (const Ref<Object>& each : orbs) destroy(each);
  WantedBoss::die();
}

// ---- every step ----

void Npc_Boss_ThunderstormMeteorologicalCloud::fight(Object&) {
  Rot_z = headingTo(Tag_V3);
  turn(turnRate);
  advance(toTag_V3 > kStandOff ? Speed : -0.5f * Speed);
  An_obj->play(isWithinAngle(object().up(), Tag_V3 - object().place(), kGaze) ? "ToOn" : "ToOff");

  workLightning();
  workGusts();
  workOrbs();
  workFrost();
  if (avatar_on)
    leadAvatars();
  else if (isHalfBeaten())
    comeApart();
}

void Npc_Boss_ThunderstormMeteorologicalCloud::standDown() {
  An_obj->play("ToOff");
  gustRing->activate(false);
  if (ray) ray->activate(false);
}

void Npc_Boss_ThunderstormMeteorologicalCloud::rest() {
  if (avatar_on) return closeUp();
  roam(*wander, isFollowing ? Game::Player_Pos : object().place());
}

void Npc_Boss_ThunderstormMeteorologicalCloud::always() {
  for (Strike& announced : strikes)
    if (hasPassed(announced.waited, kStrikeWarning)) fall(announced);
  std::erase_if(strikes, [](const Strike& one) { return !one.mark; });

  const bool covers = distance(object().place(), Game::Player_Pos) < kCoverRadius;
  for (const Ref<Sprite>& picture : seenThrough)
    picture->fade = moveToward(picture->fade, covers ? kSeenThrough : 1, kFadeRate * frameTime());
}

// ---- its attacks ----

const Object* Npc_Boss_ThunderstormMeteorologicalCloud::preyOf(Part part) const {
  const Object* cloud = bearer(part);
  return cloud ? cloud->get<Find_TagObj>().Tag_obj.get() : nullptr;
}

bool Npc_Boss_ThunderstormMeteorologicalCloud::isInReach(Part part) const {
  const Object* prey = preyOf(part);
  return prey && distance(bearer(part)->place(), prey->place()) <= kReach;
}

Shooter Npc_Boss_ThunderstormMeteorologicalCloud::shooterFor(Part part) const {
  Shooter by = shooter();
  by.user = *bearer(part);
  by.side = bearer(part)->get<RoleAttributes>().HitTag;
  return by;
}

void Npc_Boss_ThunderstormMeteorologicalCloud::workLightning() {
  const Object* prey = preyOf(kLightning);
  if (begins(lightning, isInReach(kLightning))) {
    strides = 0;
    stride = randomOffset(5, 0.2f);
    isWalking = oneIn(2);
    Skill_1_TagPos = prey->place() + randomOffset(20, 0.1f);
  }
  if (!lightning.on) return;

  if (hasPassed(Skill_1_cd, kStrikeEvery) && prey) {
    if (isWalking) {
      Skill_1_cd = kWalkingHeadStart;
      ShakeCamera::quake(100);
      callStrike(Skill_1_TagPos + stride * float(++strides));
    } else {
      callStrike(prey->place() + randomOffset(20, 0.1f));
    }
  }
  if (lightning.ends() || strides == kWalkingStrikes) lightning.on = false;
}

// The ground glows before the bolt comes down.
void Npc_Boss_ThunderstormMeteorologicalCloud::callStrike(Vec2 place) {
  nextBolt = (nextBolt + 1) % Skill_1_obj.size();
  const Ref<Object>& bolt = Skill_1_obj[nextBolt];
  bolt->place(bearer(kLightning)->place() + randomOffset(100, 0.05f));
  strikes.push_back({.mark = instantiate(*strikeMark, place), .bolt = bolt, .by = shooterFor(kLightning)});
}

void Npc_Boss_ThunderstormMeteorologicalCloud::fall(Strike& announced) {
  announced.bolt->get<Bullet_Thunder>().Hit_obj = strike.release(announced.by, *announced.mark);
  destroy(std::exchange(announced.mark, nullptr));
}

void Npc_Boss_ThunderstormMeteorologicalCloud::workGusts() {
  begins(gusts);
  const Object* cloud = bearer(kGusts);
  gustRing->activate(gusts.on && cloud);
  if (!gusts.on) return;

  if (cloud) gustRing->place(cloud->place());
  if (hasPassed(Skill_2_cd, 1)) {
    Skill_2_cd = float(randomInt(0, 5)) * 0.1f;
    ShakeCamera::quake(100);
    if (isInReach(kGusts)) gust.release(shooterFor(kGusts), *cloud).place(cloud->place() + randomOffset(10, 0.3f));
  }
  gusts.ends();
}

void Npc_Boss_ThunderstormMeteorologicalCloud::workOrbs() {
  if (hasPassed(Skill_3_timer, kOrbSeconds)) refillOrbs();
  for (std::size_t i = 0; i < orbs.size(); ++i) {
    if (!orbs[i]) continue;
    Vec2 goal = Tag_V3;
    float share = 0.1f + 0.02f * float(i);
    if (isRing) {
      ringAngle += kRingTurn * frameTime();
      ringRadius -= kRingShrink * frameTime();
      goal += rotated({ringRadius, 0}, ringAngle + 60 * float(i));
      share = 0.3f;
      isRing = ringRadius > 0;
    }
    orbs[i]->place(mix(orbs[i]->place(), goal, share * frameTime()));
  }
}

// Whoever touches one sets it off, and it asks nobody whose side he is on.
void Npc_Boss_ThunderstormMeteorologicalCloud::refillOrbs() {
  isRing = !isRing;
  ringRadius = kRingRadius;
  Shooter anybodys = shooter();
  anybodys.side = Side::All;
  orb.arm(shooter()).get<Bullet_Box>().Effect_baozha = orbBurst.arm(anybodys);
  for (Ref<Object>& each : orbs) {
    if (each) continue;
    each = orb.release(shooter(), object());
    each->pose(object().place() + randomOffset(10, 0.3f), 0);
  }
}

// Whoever is frozen through has had enough of it: under the beam he would never thaw.
void Npc_Boss_ThunderstormMeteorologicalCloud::workFrost() {
  if (begins(frost) && !ray) ray = beam.release(shooter(), object());
  frost.ends();
  if (!ray) return;
  const Object* cloud = bearer(kFrost);
  const Object* prey = preyOf(kFrost);
  const bool isFrozen = prey && prey->get<RoleAttributes>().Debuff_Freeze_on;
  ray->activate(frost.on && cloud && !isFrozen);
  if (!ray->ownActive()) return;

  const bool isCold = frost.age > kFrostWarning;
  ray->get<Animator>().play(isCold ? "Freeze" : "Aim");
  ray->get<Collider>().enable(isCold);
  beam.rearm(*ray, shooter());
  ray->pose(cloud->place(), cloud->angle());
  const float away = prey ? distance(cloud->place(), prey->place()) : INFINITY;
  ray->localScale({1, clamp(0.1f * away, 0.3f, 1.5f)});
}

// ---- three clouds ----

void Npc_Boss_ThunderstormMeteorologicalCloud::beWhole(bool isWhole) {
  avatar_on = !isWhole;
  all_obj->activate(isWhole);
  object().get<Collider>().enable(isWhole);
  beTarget(isWhole);
  stats().IsImmune_Hit = !isWhole;
  stats().IsImmune_Hit_Tip = isWhole;
}

void Npc_Boss_ThunderstormMeteorologicalCloud::comeApart() {
  spawnAt(parting, object());
  ShakeCamera::quake(30);
  scattering = kScatterSeconds;
  for (std::size_t i = 0; i < avatars.size(); ++i) {
    Object& small = instantiate(*avatar_obj[i], object().place(), object().angle() + 120 * float(i));
    auto& theirs = small.get<RoleAttributes>();
    theirs.Hp_max = stats().Hp / 3;
    applyStats(theirs);
    small.get<Find_TagObj>().Input(hunts, view);
    avatars[i] = small;
  }
  beWhole(false);
}

void Npc_Boss_ThunderstormMeteorologicalCloud::leadAvatars() {
  scattering -= frameTime();
  if (scattering > 0) ShakeCamera::quake(100);
  for (const Part part : {kLightning, kGusts, kFrost})
    if (avatars[part]) lead(part);
  if (std::ranges::none_of(avatars, [](const Ref<Object>& small) { return bool(small); })) stats().Hp = 0;
}

// The cloud itself rides along, unseen, with the last of them.
void Npc_Boss_ThunderstormMeteorologicalCloud::lead(Part part) {
  Object& small = *avatars[part];
  float speed = 0;
  if (scattering > 0) {
    speed = 3 * Speed;
  } else if (const Object* prey = preyOf(part)) {
    const Vec2 place = small.place();
    small.angle(turnToward(small.angle(), heading(place, prey->place(), small.angle()), kAvatarTurn * frameTime()));
    speed = distance(place, prey->place()) > kStandOff ? 2 * Speed : -Speed;
  }
  walk(small, small.up() * (speed * frameTime()));
  object().pose(small.place(), small.angle());
  if (small.get<RoleAttributes>().Hp >= 1) return;

  spawnAt(Effect_baozha[part], small);
  ShakeCamera::quake();
  destroy(std::exchange(avatars[part], nullptr));
}

void Npc_Boss_ThunderstormMeteorologicalCloud::closeUp() {
  int left = 0;
  for (Ref<Object>& small : avatars) {
    if (!small) continue;
    left += std::max(small->get<RoleAttributes>().Hp, 0);
    spawnAt(closing, *small)->get<Bullet_Thunder>().Hit_obj = object();
    destroy(std::exchange(small, nullptr));
  }
  stats().Hp = left;
  beWhole(true);
}

namespace {

// How a storm shows from afar: lightning behind the edge of the view, on its side, and thunder that comes the later and
// the fainter the farther off it is.
class FarStorm : public Component {
 public:
  Ref<Object> flash;
  std::string thunder;  // a clip

  void fields(Fields& f) override {
    f("flash", flash);
    f("thunder", thunder);
  }

  void validate(Problems& problems) override {
    problems.require(flash && flash->find<Sprite>(), "needs the template of a flash");
    problems.require(sound::exists(thunder), "there is no clip " + thunder);
  }

  void lateFrame() override {
    if (Game::ActionStop) return;
    if (rollsIn > 0 && (rollsIn -= frameTime()) <= 0) sound::play(thunder, SoundGroup::Effect, strength);
    const Vec2 way = object().place() - MainCamera::MainCamera_Pos;
    if (length(way) < kInView || !hasPassed(timer, wait)) return;

    wait = randomFloat(3, 9);
    strength = clamp(1.1f - length(way) / kHorizon, 0.25f, 1);
    rollsIn = length(way) / kThunderSpeed;
    const float shortened =
        std::min(kHalfView.x / std::max(std::abs(way.x), 0.1f), kHalfView.y / std::max(std::abs(way.y), 0.1f));
    instantiate(*flash, MainCamera::MainCamera_Pos + way * shortened).get<Sprite>().colour.a *= strength;
  }

 private:
  static constexpr float kInView = 12, kHorizon = 300, kThunderSpeed = 50;
  static constexpr Vec2 kHalfView{9.5f, 5.5f};

  float timer = 0, wait = 3;
  float rollsIn = 0, strength = 0;  // of the thunder that is under way
};
COMPONENT(FarStorm);

}  // namespace
