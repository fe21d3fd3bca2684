/*
 * Runs the gear race on top of RaceTrack, with two lanes, its own music and two hazards. Each
 * provokeTrack() raises two static levels, which step() turns into shorter waits between the locks
 * and into more and faster wheels, until ReTurn() sets them back. The checkpoints share the static
 * race state: they accept a car only at its next number, counted over all laps, and those from the
 * middle of the course on switch the locks on.
 */
#include "events/Map_Kharga_MechanicalTrack_RaceCar.h"

#include "combat/aim/Magazine.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/randomOffset.h"
#include "core/view/ShakeCamera.h"
#include "dialogue/Vocabulary.h"
#include "events/RaceCars.h"
#include "events/RaceCheckpoint.h"
#include "hud/UI_fire.h"

COMPONENT(Map_Kharga_MechanicalTrack_RaceCar);

namespace {

constexpr const char* kRaceMusic = "RaceCar";
constexpr std::size_t kWheelsOnFirstLane = 4;

const script::Flags flags{
    {"Kharga_MechanicalTrack_RaceCar_Ready", &Map_Kharga_MechanicalTrack_RaceCar::state.RaceCar_Ready}};

}  // namespace

void Map_Kharga_MechanicalTrack_RaceCar::fields(Fields& f) {
  RaceTrack::fields(f);
  f("Pos_List_1", Pos_List_1);
  f("Pos_List_2", Pos_List_2);
  f("specialRaceCar_all", specialRaceCar_all);
  f("hazards", hazards);
  f("Hit_Chilun_Hit_objStartPos", Hit_Chilun_Hit_objStartPos);
}

void Map_Kharga_MechanicalTrack_RaceCar::validate(Problems& problems) {
  RaceTrack::validate(problems);
  problems.require(!Pos_List_1.empty() && Pos_List_1.size() == Pos_List_2.size(), "its lanes need as many waypoints");
  problems.require(hazards && hazards->find<Magazine>() && hazards->child("Lock") && hazards->child("Wheel"),
                   "its hazards need a Magazine with a Lock and a Wheel");
  problems.require(bool(Hit_Chilun_Hit_objStartPos), "it needs a place from which the wheels come");
}

void Map_Kharga_MechanicalTrack_RaceCar::started() {
  magazine = Magazine::copyFor(*hazards, *this);
  magazine->arm({.side = Side::All, .crit = 30});
  RaceTrack::started();
}

// The hazard levels are static and outlive this object, so each new race must set them back here.
// The exchange empties a wheel's slot at once, although its body goes only at the end of the
// frame.
void Map_Kharga_MechanicalTrack_RaceCar::ReTurn() {
  RaceTrack::ReTurn();
  Hit_TrackLock_on = Hit_Chilun_on = false;
  Hit_TrackLock_Hit_objMax = 1;
  Hit_Chilun_Hit_objMax = 0;
  Hit_TrackLock_timer = Hit_Chilun_Hit_obj_Instantiate_timer = 0;
  for (Wheel& wheel : wheels) destroy(std::exchange(wheel, {}).body);
}

void Map_Kharga_MechanicalTrack_RaceCar::provokeTrack() {
  Hit_TrackLock_on = Hit_Chilun_on = true;
  ++Hit_TrackLock_Hit_objMax;
  ++Hit_Chilun_Hit_objMax;
}

// At most one special rival is met in a visit: once drawn, it blocks further draws, and ReTurn()
// does not clear it. Until then each draw has one chance in twenty.
const Object& Map_Kharga_MechanicalTrack_RaceCar::drawRival() {
  if (specialRaceCar_objTag_1 || specialRaceCar_all.empty() || !oneIn(20)) return RaceTrack::drawRival();
  specialRaceCar_objTag_1 = anyOf(specialRaceCar_all);
  return *specialRaceCar_objTag_1;
}

void Map_Kharga_MechanicalTrack_RaceCar::giveCourse(Object& rival) const {
  RaceCar& car = rival.get<RaceCar>();
  car.Pos_List_1 = Pos_List_1;
  car.Pos_List_2 = Pos_List_2;
}

void Map_Kharga_MechanicalTrack_RaceCar::frame() {
  // Taken before the base runs, so that the end of a race is seen as a change. The music is then
  // cleared once, and not in every frame without a race.
  const bool wasOn = race.isOn();
  RaceTrack::frame();
  if (race.isOn())
    Game::BGM_specificID = kRaceMusic;
  else if (wasOn)
    Game::BGM_specificID.clear();
}

void Map_Kharga_MechanicalTrack_RaceCar::destroyed() {
  // No further frame() will notice the end of a race that is still on, so its music is cleared
  // here.
  if (race.isOn()) Game::BGM_specificID.clear();
  RaceTrack::destroyed();
}

// ---- the hazards ----

void Map_Kharga_MechanicalTrack_RaceCar::step() {
  if (Game::ActionStop || !race.RaceCar_Start) return;
  // The division is in whole numbers: level 1 waits 9 s, level 2 waits 4, level 3 waits 3, and
  // from level 5 on it is 1 s. The clamp also catches levels above 9, where the quotient is 0.
  if (Hit_TrackLock_on && hasPassed(Hit_TrackLock_timer, float(clamp(9 / Hit_TrackLock_Hit_objMax, 1, 9))))
    closeLocks();
  if (Hit_Chilun_on) rollWheels();
}

// On one car in three; the others drive into theirs unless they swerve.
void Map_Kharga_MechanicalTrack_RaceCar::closeLocks() {
  for (int slot = 1; slot < Race::kSlots; ++slot) {
    const Ref<Object>& car = race.RaceCar_obj[slot];
    const RoleAttributes* stats = statsOf(car);
    // Wrecked cars and those that are home get no lock.
    if (!stats || stats->Hp < 1 || race.End_List[slot]) continue;
    const Vec2 off = oneIn(3) ? randomOffset(5, 0.1f) : car->up() * (1.5f * float(randomInt(1, 3)));
    instantiate(magazine->piece("Lock"), car->place() + off, car->angle());
  }
}

// The level is both the number of wheels and their speed. One timer serves all slots and release()
// sets it to 0, so wheels come at least 5 s apart. It runs on while all are rolling, so a slot
// that a higher level opens later may be filled at once. A wheel whose body is gone is replaced in
// the same way.
void Map_Kharga_MechanicalTrack_RaceCar::rollWheels() {
  Hit_Chilun_Hit_obj_Instantiate_timer += frameTime();
  Hit_Chilun_Hit_objMax = clamp(Hit_Chilun_Hit_objMax, 1, Race::kSlots);
  for (std::size_t number = 0; number < std::size_t(Hit_Chilun_Hit_objMax); ++number) {
    if (wheels[number].body)
      roll(wheels[number], float(Hit_Chilun_Hit_objMax));
    else if (Hit_Chilun_Hit_obj_Instantiate_timer >= 5)
      release(number);
  }
}

void Map_Kharga_MechanicalTrack_RaceCar::release(std::size_t number) {
  Hit_Chilun_Hit_obj_Instantiate_timer = 0;
  // Clears what the slot's last wheel left behind; an old reached point would otherwise be a place
  // to jump back to.
  Wheel& wheel = wheels[number] = {};
  wheel.body = magazine->release("Wheel", *Hit_Chilun_Hit_objStartPos);
  wheel.way = number < kWheelsOnFirstLane ? Pos_List_1 : Pos_List_2;
  // The way is a copy, so each wheel gets a slightly different course and the lanes stay as they
  // are.
  for (Vec2& point : wheel.way) point += randomOffset(5, 0.4f);
  // Starting from the last waypoint makes it roll against the cars. The lanes must not be empty,
  // which validate() demands.
  wheel.goal = wheel.way.size() - 1;
  ShakeCamera::tremble(50);
  UI_fire::Banner("齿轮系统启动！");
}

void Map_Kharga_MechanicalTrack_RaceCar::roll(Wheel& wheel, float level) {
  Object& body = *wheel.body;
  const Vec2 goal = wheel.way[wheel.goal];
  if (distance(body.place(), goal) <= 5) {
    wheel.reached = goal;
    wheel.timer = 0;
    // Counts down and wraps: with 6 waypoints, 3 is followed by 2, and 0 by 5.
    wheel.goal = (wheel.goal == 0 ? wheel.way.size() : wheel.goal) - 1;
    return;
  }
  // At level 2 it turns by up to 70 a second and rolls 2.1 units a second.
  const float turning = (level * 5 + 60) * frameTime();
  body.angle(turnToward(body.angle(), heading(body.place(), goal, body.angle()), turning));
  body.move(body.up() * ((level * 0.3f + 1.5f) * frameTime()));

  // The player never sees it jump.
  wheel.timer += frameTime();
  // A wheel that has reached nothing for 30 s is taken for stuck and goes back to its last
  // waypoint. If the player is near, the timer stays over the limit, and it jumps as soon as he is
  // far enough away. Before its first waypoint it has nowhere to go back to.
  if (wheel.timer < 30 || !wheel.reached || distance(body.place(), Game::Player_Pos) < 30) return;
  wheel.timer = 0;
  body.place(*wheel.reached);
}

// ---- the checkpoints ----

// They are passed in the order of the course. While nobody comes it gathers a charge, and hands that to the next car.
class Map_Kharga_MechanicalTrack_RaceCar_CheckObj : public RaceCheckpoint {
 public:
  Ref<Object> Effect_obj;  // shows that somebody has got it
  int Buff_value = 0;      // up to 10

  Map_Kharga_MechanicalTrack_RaceCar_CheckObj() : RaceCheckpoint(Map_Kharga_MechanicalTrack_RaceCar::state) {}

  void fields(Fields& f) override {
    RaceCheckpoint::fields(f);
    f("Effect_obj", Effect_obj);
  }

  void started() override {
    RaceCheckpoint::started();
    if (Effect_obj) Effect_obj->activate(false);
  }

  void step() override {
    // The charge grows by one a second up to 10 and stands still while the action is stopped.
    if (!Game::ActionStop && hasPassed(ReTurnCD, 1) && Buff_value < 10) ++Buff_value;
    if (Effect_obj && Effect_obj->ownActive() && hasPassed(Effect_timer, 3)) Effect_obj->activate(false);
  }

 protected:
  int shownNumber() const override { return ID; }
  bool counts(int slot) const override {
    // Numbers start at 1 and run on over the laps: with 6 checkpoints, number 3 in lap 2 is the
    // 9th, and counts only for a car whose value is 8.
    return ID + race.Check_max() * (race.RaceCar_Check_NowRun[slot] - 1) == race.RaceCar_Check_MaxValue[slot] + 1;
  }
  std::string passText(int slot) const override {
    return join(RaceCheckpoint::passText(slot), race.RaceCar_Check_NowRun[slot], "次");
  }

  void pass(int slot) override {
    const int passes = race.RaceCar_Check_MaxValue[slot];
    race.steps[slot] = passes;
    // The flag belongs to the whole track, so the first car to get this far brings the locks down
    // on everyone.
    if (ID >= race.Check_max() / 2) Map_Kharga_MechanicalTrack_RaceCar::Hit_TrackLock_on = true;
    charge(race.RaceCar_obj[slot]->get<RoleAttributes>());
    if (passes >= race.Check_max() * race.RaceCar_FinishMax) return race.finish(slot);
    int& lap = race.RaceCar_Check_NowRun[slot];
    // The lap must go up with the last checkpoint, or counts() would refuse the first one of the
    // next lap. With 6 checkpoints, 6 passes lead from lap 1 to lap 2, and the banner below names
    // the new lap.
    if (passes >= lap * race.Check_max()) ++lap;
    UI_fire::Banner(passText(slot));
  }

 private:
  void charge(RoleAttributes& car) {
    // Emptied as it is handed over, so the next car gets only what gathers from now on. A charge
    // of 5 gives 1000 to AThood, 500 to DefUp and 0.25 to each of the two rates, for 10 s.
    const int value = std::exchange(Buff_value, 0);
    if (value == 0) return;
    constexpr float kSeconds = 10;
    constexpr const char* kSource = "RaceCar";
    car.AThood(value * 200, kSeconds);
    car.MoveSpeedUp(float(value) * 0.05f, kSeconds, kSource);
    car.DefUp(value * 100, kSeconds, kSource);
    car.DefRateUp(float(value) * 0.05f, kSeconds, kSource);
    if (Effect_obj) Effect_obj->activate(true);
  }

  float ReTurnCD = 0, Effect_timer = 0;
};
COMPONENT(Map_Kharga_MechanicalTrack_RaceCar_CheckObj);
