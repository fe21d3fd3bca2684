/*
 * Plants feet in the world and lets them step after anchors that move with the body. lateFrame()
 * drives it all: plant() only sets the goal in JiaoNowPos, stride() moves the foot and its
 * collider there in one jump, and draw() lets just the Shoe picture swing over. Both stride() and
 * tidyUp() choose when a foot is planted, and share RePos_Id for whose turn comes next.
 */
#include "units/Legs.h"

#include <algorithm>

#include "combat/aim/Sides.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "engine/draw/line.h"

COMPONENT(Legs);

namespace {

constexpr float kSmallestStep = 0.5f, kSwingSeconds = 0.16f;

}  // namespace

void Legs::fields(Fields& f) {
  f("Jiao_obj", Jiao_obj);
  f("JiaoPos_obj", JiaoPos_obj);
  f("Jiao_Effect_obj", Jiao_Effect_obj);
}

void Legs::validate(Problems& problems) {
  problems.require(!Jiao_obj.empty() && JiaoPos_obj.size() == Jiao_obj.size(), "it needs feet, and an anchor for each");
  for (const Ref<Object>& foot : Jiao_obj)
    problems.require(foot && foot->find<Collider>() && foot->find<Line>() && foot->child("Shoe"),
                     "a foot needs a collider, a line and the child Shoe");
}

void Legs::started() {
  for (std::size_t leg = 0; leg < Jiao_obj.size(); ++leg) {
    stances.push_back({.JiaoDistanceMax = distance(JiaoPos_obj[leg]->place(), object().place())});
    // As a sibling of the body the foot no longer moves with it. It isn't switched or destroyed
    // with it either, so showFeet() and destroyed() do that.
    Jiao_obj[leg]->parent(object().parent());
    carry(leg);
  }
}

void Legs::lateFrame() {
  const bool away = object().place() == Game::Null_V3;
  const bool walks = !away && object().get<RoleAttributes>().Hp > 0;
  if (walks && hasPassed(RePos_Cd, 0.3f)) tidyUp();
  const bool strides = walks && hasPassed(Jiao_timer, 0.05f);
  for (std::size_t leg = 0; leg < stances.size(); ++leg) {
    if (!Jiao_obj[leg]) continue;
    // A body that was put somewhere else brings its feet along.
    if (away || drift(leg) > 4 * stances[leg].JiaoDistanceMax) carry(leg);
    if (strides) stride(leg);
    if (object().tag() == Tag::Apc) letPlayerPass(*Jiao_obj[leg]);
    draw(leg);
  }
}

float Legs::drift(std::size_t leg) const { return distance(stances[leg].JiaoNowPos, JiaoPos_obj[leg]->place()); }

void Legs::plant(std::size_t leg) {
  stances[leg].JiaoNowPos = JiaoPos_obj[leg]->place();
  stances[leg].JiaoNowRot = JiaoPos_obj[leg]->angle();
  Jiao_obj[leg]->get<Collider>().trigger(false);
}

// One leg has its turn every 0.3 seconds, so a body that stops gets its feet back under it one
// after the other. The modulo relies on the feet that validate() demands.
void Legs::tidyUp() {
  if (Jiao_obj[RePos_Id] && drift(RePos_Id) > kSmallestStep) plant(RePos_Id);
  RePos_Id = (RePos_Id + 1) % stances.size();
}

void Legs::stride(std::size_t leg) {
  Stance& stance = stances[leg];
  if (drift(leg) > stance.JiaoDistanceMax) {
    plant(leg);
    // The leg after the one that just stepped is the next to be tidied.
    RePos_Id = (leg + 1) % stances.size();
  }
  Object& foot = *Jiao_obj[leg];
  // The foot still stands at its old place here, whether stride() or tidyUp() planted it. A gap of
  // 0.5 or less is closed without footfall or swing.
  if (distance(foot.place(), stance.JiaoNowPos) > kSmallestStep) {
    if (Jiao_Effect_obj) instantiate(*Jiao_Effect_obj, stance.JiaoNowPos, stance.JiaoNowRot);
    stance.liftedAt = foot.place();
    stance.swung = 0;
  }
  foot.pose(stance.JiaoNowPos, stance.JiaoNowRot);
}

void Legs::carry(std::size_t leg) {
  Stance& stance = stances[leg];
  stance.JiaoNowPos = JiaoPos_obj[leg]->place();
  stance.JiaoNowRot = JiaoPos_obj[leg]->angle();
  // A finished swing, so that draw() doesn't let the shoe slide after a body that was moved far
  // away.
  stance.swung = 1;
  Jiao_obj[leg]->pose(stance.JiaoNowPos, stance.JiaoNowRot);
  Jiao_obj[leg]->get<Collider>().trigger(true);
}

// Or a friend who follows him would stop up the way back. The foot is solid again after its next step.
void Legs::letPlayerPass(const Object& foot) const {
  const Collider* hull = Game::Player_obj ? Game::Player_obj->find<Collider>() : nullptr;
  Collider& sole = foot.get<Collider>();
  constexpr float kAlmostTouching = 0.1f;
  // With a sole of radius 0.5 the foot gives way as soon as the hull is nearer than 0.6 to its
  // middle.
  if (hull && distance(hull->nearestPoint(foot.place()), foot.place()) < sole.radius() + kAlmostTouching)
    sole.trigger(true);
}

void Legs::draw(std::size_t leg) {
  Stance& stance = stances[leg];
  stance.swung = std::min(stance.swung + frameTime() / kSwingSeconds, 1.f);
  Object &foot = *Jiao_obj[leg], &shoe = foot.at("Shoe");
  shoe.place(stance.swung < 1 ? mix(stance.liftedAt, foot.place(), stance.swung) : foot.place());
  // Halfway, at 0.5, the scale is 1 + 1.2 * 0.25 = 1.3; at both ends it is 1.
  shoe.localScale(1 + 1.2f * stance.swung * (1 - stance.swung));  // nearer to the eye at the top of its arc
  foot.get<Line>().between(object().place(), shoe.place());
}

// Only feet of this machine are changed. One that is made passable here stays so until plant()
// makes it solid again.
void Legs::contactStay(const Contact& contact) {
  if (!contact.other.trigger() && std::ranges::count(Jiao_obj, Ref<Object>(contact.object)) > 0)
    contact.object.get<Collider>().trigger(true);
}

void Legs::showFeet(bool shown) const {
  for (const Ref<Object>& foot : Jiao_obj)
    if (foot) foot->activate(shown);
}

void Legs::destroyed() {
  for (const Ref<Object>& foot : Jiao_obj) destroy(foot);
}
