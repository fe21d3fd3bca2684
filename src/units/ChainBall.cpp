#include "units/ChainBall.h"

#include "combat/hit/Hit_Obj.h"

void ChainBall::fields(Fields& f) {
  Attack::fields(f);
  f("Hitdian", Hitdian);
  f("chain", chain);
  f("throwSpeed", throwSpeed);
}

void ChainBall::validate(Problems& problems, const std::string& name) const {
  Attack::validate(problems, name);
  problems.require(Hitdian && chain, name + " needs a Hitdian and a chain");
}

void ChainBall::letLoose() const {
  shots->parent(nullptr);
  hang();
}

void ChainBall::hang() const {
  disarm();
  stop();
  shots->place(Hitdian->place());
  chain->activate(false);
}

void ChainBall::hurl(const Shooter& shooter, float heading) {
  Object& ball = arm(shooter);
  ball.angle(heading);
  ball.get<Hit_Obj>().TagValue.clear();  // it is the same ball every time
  ball.get<Hit_Obj>().enable(true);
  ball.get<Body>().kind = Body::Kind::Dynamic;
  ball.get<Body>().velocity = ball.up() * throwSpeed;
  chain->activate(true);
}

void ChainBall::beSolid(bool isSolid) const { shots->get<Collider>().trigger(!isSolid); }

void ChainBall::disarm() const { shots->get<Hit_Obj>().enable(false); }

void ChainBall::stop() const {
  beSolid(false);
  shots->get<Body>().kind = Body::Kind::Kinematic;
  shots->get<Body>().velocity = {};
}
