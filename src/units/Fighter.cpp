#include "units/Fighter.h"

#include <algorithm>

#include "combat/Effects.h"
#include "combat/aim/Find_FollowTagObj.h"
#include "combat/aim/Find_TagObj.h"
#include "combat/shots/Bullet_Laser.h"
#include "core/Game.h"
#include "core/view/ShakeCamera.h"
#include "engine/sound.h"
#include "hud/UI_fire.h"

namespace {

constexpr float kFollowingDistance = 2, kElbowRoom = 0.3f, kHeadStart = 0.5f;

template <class T>
T& findOrAdd(Object& unit) {
  T* found = unit.find<T>();
  return found ? *found : unit.add<T>();
}

// Each solid thing counts once, however many triggers it carries. What a beam touches, the unit does not.
bool feelsSolid(const Object& unit, const Contact& contact) {
  if (!contact.own.trigger() || contact.other.trigger()) return false;
  const Object& part = contact.own.object();
  return &part == &unit || !part.find<Bullet_Laser>();
}

// From hull to hull: large ones touch while their middles are still far apart.
float roomBetween(const Object& unit, const Object& other) {
  const Collider *own = unit.find<Collider>(), *hull = other.find<Collider>();
  if (!own || !hull) return INFINITY;
  const Vec2 edge = hull->nearestPoint(unit.place());
  return distance(edge, own->nearestPoint(edge));
}

// For a unit that has been set down on top of him: to the side nearest to `outward` that no wall closes.
void stepOffPlayer(Object& unit, const Collider& hull, Vec2 outward, float room) {
  const Vec2 middle = hull.centre();
  for (const float turned : {0.f, 45.f, -45.f, 90.f, -90.f, 135.f, -135.f, 180.f}) {
    const Vec2 side = rotated(outward, turned);
    const Vec2 spot = hull.nearestPoint(middle + side * 20) + side * room;
    if (!castRay(middle, spot + side * room, wallsFor(unit))) return unit.place(spot);
  }
}

}  // namespace

void applyStats(RoleAttributes& own) {
  own.Input(own.UserType, own.Name, own.IconName, own.Hp_max, own.IsInvincible, own.IsBoss, own.IsMechanics,
            own.IsInSky, own.BodySize, own.Def_value, own.Miss_value, own.BeHit_Down_value, own.Debuff_resist_value,
            own.Immune_Debuff_Def, own.Immune_Debuff_Engine, own.Immune_Debuff_Move, own.Immune_Debuff_Auto,
            own.Immune_Debuff_Dizzy, own.Immune_Debuff_Corrosion, own.Immune_Debuff_Poison, own.Immune_Debuff_Blood,
            own.Immune_Debuff_Ice, own.Immune_Debuff_Emp);
}

Query wallsFor(const Object& unit) {
  Query walls{.layers = 0, .triggers = false, .ignore = &unit};
  for (const int layer : {Layer::Default, Layer::Scenery, Layer::AreaEdge, Layer::Effect, Layer::Shore, Layer::Gap})
    if (layersMeet(layer, unit.layer())) walls.layers |= 1u << layer;
  return walls;
}

void keepWithinWalls(Object& unit, Vec2 home) {
  if (const auto wall = castRay(home, unit.place(), wallsFor(unit))) unit.place(mix(home, wall->point, 0.8f));
}

void Fighter::fields(Fields& f) {
  f("hunts", hunts);
  f("view", view);
  f("See_Num", See_Num);
  f("Speed_temp", Speed_temp);
  f("turnRate", turnRate);
  f("reversal", reversal);
  f("stagger", stagger);
  f("inactionFirst", inactionFirst);
  f("setsUpWhenShown", setsUpWhenShown);
  f("Light_obj", Light_obj);
  f("Npc_an", Npc_an);
  f("movingState", movingState);
  f("helplessState", helplessState);
  f("deathTag", deathTag);
  f("deathCry", deathCry);
  f("deathShake", deathShake);
  f("Effect_dead", Effect_dead);
  f("deathEffectTurns", deathEffectTurns);
  f("removal", removal, {"later", "atOnce", "never"});
  f("corpseSeconds", corpseSeconds);
}

void Fighter::validate(Problems& problems) {
  const RoleAttributes* own = object().find<RoleAttributes>();
  problems.require(own && own->Hp_max > 0 && !own->UserType.empty(),
                   "it needs RoleAttributes with UserType and Hp_max");
  problems.require(deathCry.empty() || sound::exists(deathCry), "there is no clip " + deathCry);
  if (Npc_an) requireStates(problems, "Npc_an", Npc_an, {"Wait", movingState.c_str(), "Dead", helplessState.c_str()});

  object().eachBelow<Animator>([&](const Animator& animator) {
    for (const auto& [name, state] : animator.states)
      for (const AnimationEvent& event : state.events) {
        Events on{.raised = event.name, .onlyAsks = true};
        events(on);
        problems.require(on.isKnown, join("the state ", name, " raises ", event.name, ", which it does not answer"));
      }
  });
}

// ---- the set-up ----

void Fighter::started() {
  stats_ = findOrAdd<RoleAttributes>(object());
  finder_ = findOrAdd<Find_TagObj>(object());
  if (hunts.empty()) hunts = stats().UserType == UnitKind::Npc ? Side::Apc : Side::Npc;
  listenToAnimators();
  setUp();
}

void Fighter::enabled() {
  if (setsUpWhenShown && stats_) setUp();
}

void Fighter::listenToAnimators() {
  object().eachBelow<Animator>([unit = Ref<Fighter>(*this)](Animator& animator) {
    animator.listener = [unit](const std::string& event) {
      Events on{.raised = event};
      if (unit) unit->events(on);
    };
  });
}

void Fighter::setUp() {
  if (Dead) object().tag(livingTag);
  Dead = BeHitting = false;
  timer = 1;
  reversal.reset();
  faceAtRandom();
  if (reversal.when != Reversal::When::Never) Rot_temp = randomInt(0, 2);
  prepare();
  applyStats(stats());
  finder_->Input(hunts, view);
  prepared();
}

// ---- every frame ----

void Fighter::lateFrame() {
  if (Game::ActionStop) {
    if (Npc_an && Npc_an->state() == movingState) play("Wait");  // or it would run on the spot
    return;
  }
  if (Dead) return whileDead();

  GetRoleAttributes();
  if (hasPassed(timer, 1)) everySecond();
  refreshSpeed();
  expire(BeHitting, BeHitting_timer, stagger);
  reversal.pass();
  alive();
  if (stats().Hp < 1) die();
}

void Fighter::GetRoleAttributes() {
  RoleAttributes& own = stats();
  MoveSpeed_rate = own.MoveSpeed_rate;
  AtkUp = own.Buff_AtkUp_Value;
  AtkRateUp = own.Buff_AtkRateUp_Value;
  HitTag = own.HitTag;
  if (feelsHit()) {
    own.BeHit_On = false;
    wasHit();
    BeHitting = stagger > 0;
  }
  if (!own.State_Inaction) return;
  holdFire();
  showHelpless();
}

void Fighter::everySecond() {
  if (Light_obj) Light_obj->activate(!Game::InShip_on && (Game::InNight_on || Game::InSide_on));
}

void Fighter::die() {
  Dead = true;
  livingTag = object().tag();
  object().tag(deathTag);
  holdFire();
  play("Dead");
  if (Light_obj) Light_obj->activate(false);
  object().eachBelow<Bullet_Laser>([](const Bullet_Laser& beam) { destroy(beam.object()); });

  if (Effect_dead) instantiate(*Effect_dead, object().place(), (deathEffectTurns ? object() : *Effect_dead).angle());
  if (!deathCry.empty()) sound::playAt(deathCry, object().place());
  if (deathShake > 0) ShakeCamera::quake(deathShake);
  remove();
}

void Fighter::remove() {
  if (removal == Removal::AtOnce) destroy(object());
  if (removal == Removal::Later) destroy(object(), corpseSeconds > 0 ? corpseSeconds : float(Game::Npc_DestroyTimer));
}

// ---- every step ----

void Fighter::step() {
  if (Game::ActionStop || Dead) return;
  if (!stats().State_Inaction) {
    Tag_obj = finder_->Tag_obj;
    toTag_V3 = finder_->ToTag_obj_distance;
    finder_->See_Num = pursuesWithin();
    act();
  }
  always();
}

void Fighter::act() {
  if (!isEngaged()) {
    holdFire();
    return rest();
  }
  Tag_V3 = Tag_obj->place();
  chase(*Tag_obj);
}

void Fighter::contactBegin(const Contact& contact) {
  if (!Dead && contact.other.trigger()) sensed(contact.object);
  if (Dead || !feelsSolid(object(), contact)) return;
  if (reversal.isBlockedBy(contact.object)) {
    Rot_temp = 1 - Rot_temp;
    reversal.bumped();
  }
  bumped(contact.object);
}

void Fighter::contactStay(const Contact& contact) {
  if (Dead || Game::ActionStop || !feelsSolid(object(), contact)) return;
  if (reversal.isBlockedBy(contact.object)) reversal.pushing();
  touching(contact.object);
}

void Fighter::contactEnd(const Contact& contact) {
  if (Dead || !feelsSolid(object(), contact)) return;
  if (reversal.isBlockedBy(contact.object)) reversal.parted();
  parted(contact.object);
}

// ---- moving ----

int Fighter::strafeAngle() const {
  return toTag_V3 <= float(See_Num / 3) ? 90 : toTag_V3 <= float(See_Num / 2) ? 60 : 0;
}

bool Fighter::strafe() {
  const int angle = reversal.Speed_RD ? 0 : strafeAngle();
  Rot_z = headingTo(Tag_V3) + aside(float(angle)) + swerve();
  return angle != 0;
}

void Fighter::turn(float rate) { object().angle(turnToward(object().angle(), Rot_z, rate * frameTime())); }

void Fighter::advance(float speed) { walk(object(), object().up() * (speed * frameTime())); }

void Fighter::drive(float rate) {
  if (stats().Debuff_Engine_on) return play("Wait");
  play(movingState);
  turn(rate);
  advance(Speed);
}

// Having caught up, it lets a slower leader get ahead a little, or it would stop and start in every step.
void Fighter::follow() {
  const auto* finder = object().find<Find_FollowTagObj>();
  const Object* leader = finder ? finder->FollowTagObj.get() : nullptr;
  const float lead = Npc_an && Npc_an->state() == movingState ? 0 : kHeadStart;
  if (!leader || distance(object().place(), leader->place()) <= kFollowingDistance + lead ||
      roomBetween(object(), *leader) <= kElbowRoom + lead)
    return play("Wait");
  Rot_z = headingTo(wayTo(*leader));
  drive(turnRate);
}

void Fighter::leap(Vec2 velocity) {
  object().get<Body>().velocity = velocity;
  stats().Canying_on = true;
}

Vec2 Fighter::sidestep(int most) const {
  return oneIn(2) ? object().right() * float(randomInt(-most, most)) : object().up() * -3;
}

// Where a friend and the player would overlap, the friend steps aside: he neither shoves him nor stops up a door.
void Fighter::giveWay(float gap) {
  const Object* player = Game::Player_obj.get();
  const Collider* hull = player ? player->find<Collider>() : nullptr;
  if (!hull || !layersMeet(object().layer(), player->layer())) return;
  if (!stats().On || stats().IsUsing || (Game::IsScene_Catch_on && Game::IsScene_Catch_obj == object())) return;

  // A dash glances off him.
  Vec2& velocity = object().get<Body>().velocity;
  const Vec2 next = object().place() + velocity * frameTime(), nearest = hull->nearestPoint(next);
  if (distance(next, nearest) < object().get<Collider>().radius() + 0.05f) {
    const Vec2 inward = normalized(nearest - object().place());
    velocity -= inward * std::max(dot(velocity, inward), 0.f);
  }

  const float room = object().get<Collider>().radius() + gap;
  const Vec2 place = object().place();
  const float overlap = room - distance(place, hull->nearestPoint(place));
  if (overlap < 1e-3f && !hull->contains(place)) return;
  Vec2 outward = place == player->place() ? player->right() : normalized(place - player->place());
  if (hull->contains(place)) return stepOffPlayer(object(), *hull, outward, room);
  if (dot(outward, player->up()) > 0.5f) outward += player->right() * (dot(outward, player->right()) < 0 ? -1 : 1);
  if (!castRay(place, place + outward * (overlap + room / 2), wallsFor(object()))) object().move(outward * overlap);
}

// ---- fighting ----

Shooter Fighter::shooter() const {
  return {.user = object(),
          .side = HitTag,
          .name = stats().Name,
          .attackUp = AtkUp,
          .attackRateUp = AtkRateUp,
          .target = Tag_obj};
}

bool Fighter::pointsAtTarget(const Object& part, float degrees) const {
  return isWithinAngle(part.up(), Tag_obj->place() - object().place(), degrees);
}

bool Fighter::work(Gun& gun, bool wanted) {
  gun.cool();
  if (!wanted || !canFire(gun)) return false;
  gun.fire(shooter());
  return true;
}

// ---- showing ----

void Fighter::play(const std::string& state) { playState(Npc_an, state); }

void Fighter::shout(const std::string& words, int lifetime) const {
  UI_fire::Tip(UI_fire::Color_White, words, object().place(), lifetime);
}

void Fighter::showOverhead(const Object& marker) { instantiate(marker, object().place()).parent(&object()); }
