#pragma once

#include <string>
#include <string_view>

#include "combat/aim/Gun.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Pacing.h"
#include "engine/draw/animator.h"
#include "engine/engine.h"
#include "units/Reversal.h"

class Find_TagObj;

// Whatever fights, on any side: it keeps a target, turns, walks, strikes and dies. Its side, name and health stand
// under RoleAttributes in its file. The engine's callbacks end here; a kind replaces the steps in which it differs, and
// calls its base's step unless it means to do without it.
class Fighter : public Component {
 public:
  enum class Removal { Later, AtOnce, Never };

  // The kind.
  std::string hunts;             // the side it goes for; empty: the other one
  float view = 40;               // of its finder
  int See_Num = 0;               // how far it sees
  float Speed_temp = 1;          // its speed while nothing helps or hinders it
  float turnRate = 300;          // degrees a second
  Reversal reversal;             // when it is stuck
  float stagger = 0;             // s for which a hit stops it; 0: none does
  bool inactionFirst = false;    // a hit that it takes while helpless is answered only afterwards
  bool setsUpWhenShown = false;  // it begins anew whenever its object is switched on again
  Ref<Object> Light_obj;         // headlights, for the night and indoors
  Ref<Animator> Npc_an;          // with the states Wait, Run and Dead
  std::string movingState = "Run";
  std::string helplessState = "Dead";

  // Its death.
  std::string deathTag = Tag::Scene;
  std::string deathCry;  // a clip
  float deathShake = 0;  // of the camera
  Ref<Object> Effect_dead;
  bool deathEffectTurns = false;  // as the body is turned
  Removal removal = Removal::Later;
  float corpseSeconds = 0;  // how much later; 0: as long as the world says

  // How it stands.
  bool Dead = false;
  bool BeHitting = false;  // it staggers
  Ref<Object> Tag_obj;     // the target
  Vec2 Tag_V3;
  float toTag_V3 = 0;
  float Rot_z = 0;   // the heading it turns to
  int Rot_temp = 0;  // it swerves to the left (0) or to the right (1)
  float Speed = 0;

  RoleAttributes& stats() const { return *stats_; }
  virtual float pursuesWithin() const { return float(See_Num); }  // how near a target must be; 0: it heeds any lock
  virtual bool isEngaged() const { return Tag_obj && toTag_V3 <= pursuesWithin(); }  // it goes for its target
  void shout(const std::string& words, int lifetime = 2) const;  // 0: for a moment, 1: for a second, 2: for two

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void enabled() final;
  void started() final;
  void lateFrame() final;
  void step() final;
  void contactBegin(const Contact& contact) final;
  void contactStay(const Contact& contact) final;
  void contactEnd(const Contact& contact) final;

 protected:
  // A class lists the events of its animations that it answers: on("UpView", [&] { closeShell(); });
  struct Events {
    std::string_view raised;
    bool onlyAsks = false;
    bool isKnown = false;

    void operator()(std::string_view name, auto&& answer) {
      if (name != raised) return;
      isKnown = true;
      if (!onlyAsks) answer();
    }
  };
  virtual void events(Events& /*on*/) {}

  // The set-up.
  void setUp();
  virtual void faceAtRandom() {}
  virtual void prepare() {}   // before its stats count
  virtual void prepared() {}  // after

  // Every frame, in this order. Like all that follows, they rest while the world is paused.
  virtual void GetRoleAttributes();
  virtual void wasHit() {}
  virtual void showHelpless() { play(helplessState); }
  virtual void everySecond();
  virtual void refreshSpeed() { Speed = MoveSpeed_rate * (reversal.Speed_RD ? -reversal.speed : Speed_temp); }
  virtual void alive() {}  // its own clocks
  virtual void die();
  virtual void whileDead() {}  // in place of all these

  // Every step of its life.
  virtual void act();  // unless it is helpless: chases or rests
  virtual void chase(Object& target) = 0;
  virtual void rest() = 0;
  virtual void always() {}  // after that, helpless or not

  virtual void holdFire() {}  // it rests, is helpless or dies: its beams and warnings go out

  virtual void bumped(Object&) {}    // its trigger has met something solid
  virtual void touching(Object&) {}  // and every step while they touch
  virtual void parted(Object&) {}
  virtual void sensed(Object&) {}  // it has met a trigger, such as the warning ahead of a shell

  // Moving, a step at a time.
  float headingTo(Vec2 point) const { return heading(object().place(), point, Rot_z); }
  float aside(float degrees) const { return Rot_temp == 0 ? degrees : -degrees; }
  float swerve() const { return reversal.Speed_RD ? aside(reversal.swerve) : 0; }
  int strafeAngle() const;  // 60 within half its sight of the target, 90 within a third, else 0
  bool strafe();            // sets Rot_z to close in, to circle or to back off; yes while it circles
  void turn(float rate);    // toward Rot_z
  void advance(float speed);
  void drive(float rate);  // both, unless its engine has failed
  void follow();           // drives after whom its Find_FollowTagObj names, or waits
  virtual Vec2 wayTo(const Object& leader) { return leader.place(); }  // the next point on it
  void giveWay(float gap = 0);                                         // to the player; its first collider is a circle
  void leap(Vec2 velocity);
  void dart(Vec2 gain) { leap(object().get<Body>().velocity + gain); }
  Vec2 sidestep(int most) const;  // a velocity: to either side by up to so much, or backwards

  // Fighting.
  Shooter shooter() const;
  bool pointsAtTarget(const Object& part, float degrees) const;  // as seen from the unit's middle
  bool canFire(const Gun& gun) const { return gun.isLoaded() && gun.bearsOn(Tag_V3 - object().place()); }
  bool work(Gun& gun, bool wanted = true);  // a step of its clock, and a shot if it is wanted and can fire
  bool feelsHit() const { return stats().BeHit_On && !(inactionFirst && stats().State_Inaction); }

  // Showing.
  void play(const std::string& state);
  void showOverhead(const Object& marker);

  float timer = 1;  // toward `everySecond`; the first comes at once
  std::string HitTag;
  float MoveSpeed_rate = 1;
  int AtkUp = 0;
  float AtkRateUp = 0;

 private:
  void listenToAnimators();
  void remove();

  Ref<RoleAttributes> stats_;
  Ref<Find_TagObj> finder_;
  std::string livingTag;
  float BeHitting_timer = 0;
};

// Makes the numbers that a file gives under RoleAttributes count.
void applyStats(RoleAttributes& stats);

// Asks for the scenery that this unit cannot pass.
Query wallsFor(const Object& unit);

// For a unit that appears far from its own: beyond the edge of the area it would never get to them.
void keepWithinWalls(Object& unit, Vec2 home);
