// A whole frame of a big fight against what bare Box2D needs to step the same 1,500 bodies, frames taken in turn.
// `continuous:0` is like for like: Box2D without its continuous collision.
#include <benchmark/benchmark.h>
#include <box2d/box2d.h>

#include <algorithm>
#include <chrono>

#include "engine/loop.h"
#include "support/stage.h"

namespace {

constexpr int kUnits = 200, kWalls = 300, kShots = 1000, kFiredEachFrame = 16, kFrames = 600;
constexpr float kField = 30, kShotSpeed = 10, kWalk = 0.02f;
long sidesBegun = 0;

// Looks for the nearest foe twice a second and walks up to him.
class BenchUnit : public Component {
 public:
  std::string foes;
  int health = 1'000'000'000;

  void started() override { wait_ = randomInt(0, 30); }
  void step() override {
    if (wait_-- == 0) findTarget();
    if (!target_) return;
    object().angle(turnToward(object().angle(), heading(object().place(), target_->place()), 5));
    walk(object(), object().up() * kWalk);
  }
  void contactBegin(const Contact&) override { ++sidesBegun; }

 private:
  void findTarget() {
    wait_ = 30;
    target_ = *std::ranges::min_element(peekTagged(foes), {},
                                        [&](Object* foe) { return squaredLength(foe->place() - object().place()); });
  }
  Ref<Object> target_;
  int wait_ = 0;
};
COMPONENT(BenchUnit);

class BenchShot : public Component {
 public:
  int damage = 0;

  void fields(Fields& f) override { f("damage", damage); }
  void started() override { object().get<Body>().velocity = object().up() * kShotSpeed; }
  void contactBegin(const Contact& contact) override {
    ++sidesBegun;
    if (auto* unit = contact.object.find<BenchUnit>()) unit->health -= damage;
  }
};
COMPONENT(BenchShot);

class BenchWall : public Component {
 public:
  void contactBegin(const Contact&) override { ++sidesBegun; }
};
COMPONENT(BenchWall);

Vec2 somewhere(Dice& dice) { return {dice.between(-kField, kField), dice.between(-kField, kField)}; }
Vec2 wallSize(Dice& dice) { return {dice.between(0.6f, 4), dice.between(0.6f, 4)}; }
bool hasLeft(Vec2 place) { return std::abs(place.x) > kField || std::abs(place.y) > kField; }

class OurFight {
 public:
  OurFight() {
    const Object& unit = templateFromYaml("{body: {drag: 3}, collider: {circle: 0.4}, BenchUnit: {}}");
    Object& wall = templateFromYaml("{collider: {box: 1}, BenchWall: {}}");
    for (int i = 0; i < kUnits; ++i) {
      Object& made = instantiate(unit, somewhere(dice_));
      made.tag(i % 2 ? "Red" : "Blue");
      made.get<BenchUnit>().foes = i % 2 ? "Blue" : "Red";
    }
    for (int i = 0; i < kWalls; ++i) {
      wall.get<Collider>().box(wallSize(dice_));
      instantiate(wall, somewhere(dice_));
    }
    for (int i = 0; i < kShots; ++i) shots_.push_back(&fire(somewhere(dice_)));
  }
  ~OurFight() { loop::shutDown(); }

  void frame(int number) {
    for (Object* shot : shots_)
      if (hasLeft(shot->place())) shot->place(shot->place() * -0.99f);
    for (int i = 0; i < kFiredEachFrame; ++i) {
      Object*& shot = shots_[(number * kFiredEachFrame + i) % kShots];
      destroy(*shot);
      shot = &fire(shot->place());
    }
    runFrames(1);
  }

 private:
  Object& fire(Vec2 place) {
    shot_.get<BenchShot>().damage = 1;
    return instantiate(shot_, place, dice_.between(0, 360));
  }
  Dice dice_;
  Object& shot_ = templateFromYaml("{layer: 16, body: {}, collider: {circle: 0.1, trigger: true}, BenchShot: {}}");
  std::vector<Object*> shots_;
};

class BareFight : b2ContactListener {
 public:
  long begun = 0;

  explicit BareFight(bool continuous) {
    world_.SetContactListener(this);
    world_.SetContinuousPhysics(continuous);
    b2CircleShape circle;
    circle.m_radius = 0.4f;
    for (int i = 0; i < kUnits; ++i) units_.push_back(add(b2_dynamicBody, somewhere(dice_), circle, false));
    for (b2Body* unit : units_) unit->SetLinearDamping(3);
    for (int i = 0; i < kWalls; ++i) {
      const Vec2 half = wallSize(dice_) / 2;
      b2PolygonShape box;
      box.SetAsBox(half.x, half.y);
      add(b2_staticBody, somewhere(dice_), box, false);
    }
    for (int i = 0; i < kShots; ++i) shots_.push_back(fire(somewhere(dice_)));
  }

  // Not timed: only the solver's own step counts against us.
  void prepare(int number) {
    for (b2Body* unit : units_)
      unit->SetTransform(unit->GetPosition() + b2Vec2(walker_.between(-kWalk, kWalk), walker_.between(-kWalk, kWalk)),
                         0);
    for (b2Body* shot : shots_)
      if (hasLeft(placeOf(shot))) shot->SetTransform(-0.99f * shot->GetPosition(), 0);
    for (int i = 0; i < kFiredEachFrame; ++i) {
      b2Body*& shot = shots_[(number * kFiredEachFrame + i) % kShots];
      world_.DestroyBody(std::exchange(shot, fire(placeOf(shot))));
    }
  }
  void step() { world_.Step(kStepTime, 8, 3); }

 private:
  static Vec2 placeOf(const b2Body* body) { return {body->GetPosition().x, body->GetPosition().y}; }
  void BeginContact(b2Contact*) override { ++begun; }

  b2Body* add(b2BodyType type, Vec2 place, const b2Shape& shape, bool sensor) {
    b2BodyDef where;
    where.type = type;
    where.position = {place.x, place.y};
    b2Body* body = world_.CreateBody(&where);
    body->CreateFixture(&shape, 1)->SetSensor(sensor);
    return body;
  }

  b2Body* fire(Vec2 place) {
    b2CircleShape circle;
    circle.m_radius = 0.1f;
    b2Body* shot = add(b2_dynamicBody, place, circle, true);
    const Vec2 velocity = direction(dice_.between(0, 360)) * kShotSpeed;
    shot->SetLinearVelocity({velocity.x, velocity.y});
    return shot;
  }

  b2World world_{{0, 0}};
  Dice dice_, walker_{2};
  std::vector<b2Body*> units_, shots_;
};

double secondsOf(auto&& work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

double median(std::vector<double> values) {
  std::ranges::sort(values);
  return values[values.size() / 2];
}

void FightAgainstBareBox2D(benchmark::State& state) {
  for (auto _ : state) {
    loop::shutDown();
    sidesBegun = 0;
    OurFight ours;
    BareFight bare(state.range(0));
    std::vector<double> ourTimes, bareTimes;
    for (int frame = 0; frame < kFrames; ++frame) {
      ourTimes.push_back(secondsOf([&] { ours.frame(frame); }));
      bare.prepare(frame);
      bareTimes.push_back(secondsOf([&] { bare.step(); }));
    }
    state.SetIterationTime(median(ourTimes));
    state.counters["ratio"] = median(ourTimes) / median(bareTimes);
    state.counters["begins"] = sidesBegun / 2.0 / bare.begun;
    if (std::abs(state.counters["begins"] - 1) > 0.05) state.SkipWithError("the two fights are not alike");
  }
}

}  // namespace

BENCHMARK(FightAgainstBareBox2D)
    ->ArgName("continuous")
    ->DenseRange(0, 1)
    ->Iterations(1)
    ->Repetitions(9)
    ->ReportAggregatesOnly()
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);
