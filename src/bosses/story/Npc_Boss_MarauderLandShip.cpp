#include "bosses/story/StoryBoss.h"
#include "combat/shots/Bullet_Track.h"
#include "core/Game.h"
#include "core/randomOffset.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/people/Crew.h"
#include "events/Map_TrainWar.h"
#include "hud/UI_fire.h"
#include "party/Game_Team.h"
#include "units/ChainBall.h"
#include "units/Npc_autoFire.h"

// The raiders' flagship grinds toward the train centre along a course of its own, whoever stands in its way. Its
// turrets fight by themselves; it adds swarms of missiles, soldiers from its stern, and a wrecking ball that its
// commander throws by hand and has to haul in again.
class Npc_Boss_MarauderLandShip : public StoryBoss {
 public:
  // Who stands on deck, and how hard that makes it.
  struct Command {
    Ref<Animator> figure;  // with the states Wait, Hit and Back
    Ref<Object> Ball_icon;
    int roster = -1;   // the row that gives name and portrait,
    std::string Name;  // or a name alone
    std::vector<std::string> greeting, farewell;
    Skill volley, bowling;
    int ballAtk = 0;

    void fields(Fields& f) {
      f("figure", figure);
      f("Ball_icon", Ball_icon);
      f("roster", roster);
      f("Name", Name);
      f("greeting", greeting);
      f("farewell", farewell);
      f("volley", volley);
      f("bowling", bowling);
      f("ballAtk", ballAtk);
    }
  };

  Command leader, deputy;           // until the siege has been broken once, and afterwards
  std::vector<Vec2> Move_csys_obj;  // its course
  std::vector<Ref<Npc_autoFire>> Paotai_rot;
  Crew crew;
  Gun missiles;
  Ref<Object> volleyLamps;  // blink before a volley
  ChainBall ball;
  Ref<Object> Skill2_ball_firedian;  // the winch, which turns with its chain
  Ref<Object> ballLane;

  void fields(Fields& f) override {
    StoryBoss::fields(f);
    f("leader", leader);
    f("deputy", deputy);
    f("Move_csys_obj", Move_csys_obj);
    f("Paotai_rot", Paotai_rot);
    f("crew", crew);
    f("missiles", missiles);
    f("volleyLamps", volleyLamps);
    f("ball", ball);
    f("Skill2_ball_firedian", Skill2_ball_firedian);
    f("ballLane", ballLane);
  }

  void validate(Problems& problems) override {
    StoryBoss::validate(problems);
    for (const Command* each : {&leader, &deputy}) {
      requireStates(problems, "a commander's figure", each->figure, {"Wait", "Hit", "Back"});
      problems.require(each->Ball_icon && each->roster < Game_Team::ListMax,
                       "a commander lacks Ball_icon or roster row");
    }
    problems.require(!Move_csys_obj.empty(), "it needs a course");
    problems.require(volleyLamps && Skill2_ball_firedian && ballLane, "it needs its lamps, its winch and a ballLane");
  }

  void destroyed() override { destroy(ball.shots); }

 private:
  enum class Ball { Home, Thrown, Hauled };

  static constexpr int kVolleySize = 48;
  static constexpr float kArrival = 0.6f, kWarningSeconds = 1.5f;
  static constexpr float kBallHurtsFor = 3, kBallLiesUntil = 7, kHaulSpeed = 5;
  static constexpr float kBallSolidBeyond = 6, kBallLiftedWithin = 7;  // so that it clears the ship's own hull

  Command& command() { return Boss_tab == 1 ? leader : deputy; }

  void faceAtRandom() override { object().angle(headingTo(Move_csys_obj.front())); }

  void prepare() override {
    BeHit_InOut = true;
    Boss_tab = plain().getInt("Event_TrainWar_Finish") == 0 ? 1 : 0;
    for (const Command* each : {&leader, &deputy}) {
      each->figure->object().activate(each == &command());
      each->Ball_icon->activate(each == &command());
    }
    ball.Atk = command().ballAtk;
    ball.letLoose();
    hangBall();
  }

  void everySecond() override {
    StoryBoss::everySecond();
    const int row = command().roster;
    if (row < 0) return;
    command().Name = Game_Team::Team_ApcName[row];
    stats().IconName = Game_Team::Team_ApcIconName[row];
  }

  void speak(const std::vector<std::string>& lines) { UI_NpcSay::SayListOn(command().Name, stats().IconName, lines); }

  void introduce() override {
    if (command().roster >= 0) Game_Team::IsKnow(command().roster);
    speak(command().greeting);
    StoryBoss::introduce();
  }

  // It drives on even when it has nobody to shoot at, and finishes what it has begun even when the hunter has fallen.
  void act() override {
    if (Seeing && !Game::Dead) {
      followCourse();
      for (const Ref<Npc_autoFire>& turret : Paotai_rot) turret->Stop = !isInRange() || stats().Debuff_Auto_on;
    }
    StoryBoss::act();
    if (command().volley.on) launch();
    tendBall();
  }

  bool isInRange() const { return toTag_V3 <= float(See_Num); }

  void rest() override {}

  void followCourse() {
    const Vec2 Move_csys = Move_csys_obj[Move_temp];
    if (distance(object().place(), Move_csys) > kArrival) {
      Rot_z = headingTo(Move_csys);
      drive(turnRate);
    } else if (Move_temp + 1 < Move_csys_obj.size()) {
      ++Move_temp;
    } else {
      play("Wait");
    }
  }

  void refreshSpeed() override { Speed = Speed_temp; }

  void fight(Object&) override {
    if (!isInRange()) return holdFire();
    Skill &volley = command().volley, &bowling = command().bowling;
    if (begins(volley)) volley.on = true;
    volleyLamps->activate(volley.on || isAlmostDue(volley));

    if (ballIs != Ball::Thrown && begins(bowling, ballIs == Ball::Home)) throwBall();
    ballLane->activate(ballIs == Ball::Home && isAlmostDue(bowling) && toTag_V3 <= bowling.reach + 1);
    ballLane->angle(heading(ballLane->place(), Tag_V3, ballLane->angle()));
    crew.work(object());
  }

  bool isAlmostDue(const Skill& skill) const { return skill.timer >= skill.wait(Rage_power) - kWarningSeconds; }

  void holdFire() override {
    volleyLamps->activate(false);
    ballLane->activate(false);
  }

  void launch() {
    missiles.cool();
    if (!missiles.isLoaded()) return;
    missiles.Hit_cd = 0;
    auto& missile = missiles.release(shooter(), *missiles.Hitdian.front()).get<Bullet_Track>();
    missile.speed_Start = float(randomInt(0, 2));
    missile.Rot_temp = randomInt(0, 2);
    missiles.fire_an.front()->restart("fire");
    if (++Skill1_temp < kVolleySize) return;
    Skill1_temp = 0;
    command().volley.on = false;
  }

  // ---- the wrecking ball ----

  void throwBall() {
    ballIs = Ball::Thrown;
    Skill2_on_back_timer = 0;
    UI_fire::Say_Gay1_on = true;
    shout("接我一球！", 1);
    command().figure->play("Hit");
    ball.hurl(shooter(), heading(ball.shots->place(), Tag_V3, object().angle()));
  }

  void tendBall() {
    if (ballIs == Ball::Home) return hangBall();
    Object& winch = *Skill2_ball_firedian;
    winch.angle(heading(winch.place(), ball.shots->place(), winch.angle()));
    if (ballIs == Ball::Hauled) return haul();

    ball.beSolid(ball.away() > kBallSolidBeyond);
    if (hasPassed(Skill2_on_back_timer, kBallLiesUntil)) ballIs = Ball::Hauled;
    if (Skill2_on_back_timer >= kBallHurtsFor) dropBall();
  }

  // A pull of a second, and a gasp for breath.
  void haul() {
    if (ball.away() <= 1) return hangBall();
    if (ball.away() <= kBallLiftedWithin) ball.stop();
    command().figure->play("Back");
    if (hasPassed(Skill2_on_back_cd2, 0.8f)) UI_fire::Say_Gay2_on = true;
    if (hasPassed(Skill2_on_back_cd1, 1.8f) || Skill2_on_back_cd1 <= 0.8f) return;
    Object& iron = *ball.shots;
    iron.angle(heading(iron.place(), ball.Hitdian->place(), iron.angle()));
    iron.move(iron.up() * (kHaulSpeed * frameTime()));
  }

  void dropBall() const {
    ball.disarm();
    ball.shots->tag(Tag::Scene);
  }

  void hangBall() {
    ballIs = Ball::Home;
    ball.hang();
    ball.shots->tag(Tag::SceneEdge);
    Skill2_ball_firedian->localAngle(0);
    command().figure->play("Wait");
  }

  // ---- its end ----

  void die() override {
    for (const Ref<Npc_autoFire>& turret : Paotai_rot) turret->Stop = true;
    Map_TrainWar::Finish = true;
    speak(command().farewell);
    dropBall();
    ball.beSolid(true);
    ball.shots->get<Body>().kind = Body::Kind::Dynamic;
    ball.chain->activate(false);
    StoryBoss::die();
  }

  // For three seconds its magazines go off.
  void whileDead() override {
    Dead_on_timer += frameTime();
    if (Dead_on_timer >= 3 || !hasPassed(Dead_on_cd, 0.5f)) return;
    Dead_on_cd = float(randomInt(0, 4)) / 10;
    instantiate(*Effect_dead, object().place() + randomOffset(20) / 10, 0);
  }

  int Boss_tab = 0;           // 1: the leader commands
  std::size_t Move_temp = 0;  // the point of its course that it steers for
  int Skill1_temp = 0;        // missiles of this volley
  Ball ballIs = Ball::Home;
  float Skill2_on_back_timer = 0, Skill2_on_back_cd1 = 0, Skill2_on_back_cd2 = 0;
  float Dead_on_timer = 0, Dead_on_cd = 0;
};
COMPONENT(Npc_Boss_MarauderLandShip);
