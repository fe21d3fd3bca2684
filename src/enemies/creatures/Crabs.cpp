#include <optional>

#include "enemies/creatures/Brood.h"
#include "enemies/creatures/Creature.h"
#include "enemies/creatures/Waterline.h"

namespace {
constexpr float kLockSeconds = 3;
constexpr float kRunningCone = 10;
}  // namespace

class Crab : public Creature {
 public:
  void validate(Problems& problems) override {
    Creature::validate(problems);
    requireStates(problems, "Npc_an", Npc_an, {"Hit"});
  }

 protected:
  void bite() override {
    Creature::bite();
    Npc_an->restart("Hit");
  }
};

// One of the machine crab's brood. It follows its prey into the water, and is worth nothing.
class Npc_LittleCrab : public Crab {
 public:
  Waterline waterline;
  Ref<Brood> owner;

  void fields(Fields& f) override {
    Crab::fields(f);
    f("waterline", waterline);
  }

 protected:
  void alive() override {
    Crab::alive();
    showDepth();
  }

  void whileDead() override { showDepth(); }

  void die() override {
    if (stats().IsInWater) Effect_dead = nullptr;
    if (owner) --owner->LittleCrab_max;
    Crab::die();
  }

  void pay() override { recordKill(); }

 private:
  void showDepth() const {
    waterline.show(stats().IsInWater ? Waterline::Depth::Awash : Waterline::Depth::Dry, stats());
  }
};
COMPONENT(Npc_LittleCrab);

COMPONENT(Brood);

Object& Brood::call(const Object& crab, const Object& point) {
  Object& called = instantiate(crab, point.place(), point.angle());
  called.get<Npc_LittleCrab>().owner = *this;
  ++LittleCrab_max;
  return called;
}

// It minds its own business, though it pinches whoever stands in its way. Once hit, it runs in straight lines at the
// spot where it last saw its target.
class Npc_SwampCrab : public Crab {
 protected:
  void prepared() override {
    Crab::prepared();
    for (ShotDebuff& poison : teeth.payload.debuffs) poison.points = teeth.Atk;
  }

  bool isPeaceful() const override { return false; }
  bool isEngaged() const override { return on && Crab::isEngaged(); }

  void chase(Object&) override {
    if (hasPassed(timer_run, kLockSeconds) || !spot) {
      timer_run = 0;
      spot = Tag_V3;
    }
    scuttle(*spot, turnRate, Speed);
  }

  void rest() override {
    if (distance(object().place(), run_on_tag) <= stroll.arrival)
      timer_run = kStrollSeconds;
    else
      scuttle(run_on_tag, stroll.turnRate, stroll.speed * Speed);
    if (hasPassed(timer_run, kStrollSeconds)) choosePoint();
  }

  void bite() override {
    Crab::bite();
    spot.reset();
  }

 private:
  // It turns on the spot until it faces the point.
  void scuttle(Vec2 point, float rate, float speed) {
    Rot_z = headingTo(point);
    turn(rate);
    if (Firing || !isWithinAngle(object().up(), point - object().place(), kRunningCone)) return;
    play("Run");
    advance(speed);
  }

  std::optional<Vec2> spot;
};
COMPONENT(Npc_SwampCrab);
