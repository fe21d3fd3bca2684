#pragma once

#include <initializer_list>
#include <string>
#include <vector>

#include "combat/RoleAttributes.h"
#include "core/Pacing.h"
#include "engine/draw/animator.h"
#include "engine/engine.h"

class Find_TagObj;
class Hit_Obj;

// What creatures, machines and bosses have in common: they look for the player once a second, hunt the nearest of his
// side, go home when they have lost him, and pay when they die. A kind takes its numbers from its file, where its
// stats stand under RoleAttributes, and replaces the steps in which it differs.
class Enemy : public Component {
 public:
  enum class Leash { None, Common, Boss };  // which of the world's two distances holds it near its home

  struct Drop {
    std::string item;
    int count = 1;
    int rate = 1;         // one time in so many
    bool bySize = false;  // likelier from a big specimen
    void fields(Fields& f);
  };

  // A shot that flies straight.
  struct Shot {
    Ref<Object> Bullet;
    int Atk = 0, Crit = 50;
    int Bullet_Hp = 20;
    float Speed = 15, Range = 30;
    void fields(Fields& f);
  };

  // The kind.
  std::string Kill;  // names its kill counters
  int Exp = 0, Gold = 0;
  std::vector<Drop> drops;
  int See_Num = 0;  // how far it sees the player's body
  Leash leash = Leash::Common;
  float leashExtra = 0;
  float Speed_temp = 1;        // its speed while nothing helps or hinders it
  float turnRate = 300;        // degrees a second
  float aggression = 5;        // s for which a hit keeps it fighting, counted from the first
  float stagger = 0;           // s for which a hit stops it; 0: none does
  bool inactionFirst = false;  // a hit that it takes while helpless is answered only afterwards
  bool heedsKeepFight = false;
  bool alwaysPays = false;  // even when it was called in without rewards
  bool deathShakes = false;
  std::string deathTag = Tag::Scene;
  std::string huntCry, deathCry;  // clips
  Ref<Object> huntMark;           // shown over it when it takes up the hunt
  Ref<Object> Effect_dead;
  Ref<Animator> Npc_an;

  // How it stands.
  bool Dead = false;
  bool Seeing = false;       // it hunts
  bool BeHit_InOut = false;  // it is angry
  bool BeHitting = false;    // it staggers
  Vec2 Start_v3;             // home
  Ref<Object> Tag_obj;       // the target
  Vec2 Tag_V3;
  float toTag_V3 = 0;
  float toPlayer_V3 = 0, toStart_V3 = 0, toStart_V3_max = 0;  // as of the last look round
  float Rot_z = 0;                                            // the heading it turns to
  int Rot_temp = 0;                                           // it swerves to the left (0) or to the right (1)
  float Speed = 0;

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() final;
  void lateFrame() final;
  void step() final;
  void contactBegin(const Contact& contact) final;
  void contactStay(const Contact& contact) final;
  void contactEnd(const Contact& contact) final;

 protected:
  // Its life, step by step.
  virtual void faceAtRandom();
  virtual void prepare() {}  // before its stats count
  virtual void GetRoleAttributes();
  virtual void wasHit() {}  // before the hit makes it angry
  virtual void showHelpless();
  virtual bool losesSight() const;
  virtual void everySecond() {}
  virtual void refreshSpeed() { Speed = MoveSpeed_rate * Speed_temp; }
  virtual void alive() {}  // every frame: its own clocks
  virtual bool isEngaged() const;
  virtual void chase(Object& target) = 0;  // every step while it is engaged
  virtual void rest() = 0;                 // every other step
  virtual void bumped(Object&) {}          // its trigger has met something solid
  virtual void touching(Object&) {}        // and every step while they touch
  virtual void parted(Object&) {}
  virtual void die();
  virtual void pay();

  RoleAttributes& stats() const { return *stats_; }
  void play(const std::string& state);

  // Moving.
  float headingTo(Vec2 point) const { return heading(object().place(), point, Rot_z); }
  void turn(float rate);  // toward Rot_z
  void advance(float speed);
  bool isHome() const { return toStart_V3 <= 0.5f; }
  float aside(float degrees) const { return Rot_temp == 0 ? degrees : -degrees; }
  int strafeAngle() const;  // 60 within half its sight of the target, 90 within a third, else 0
  void leap(Vec2 velocity);

  // Fighting.
  bool pointsAtTarget(const Object& part, float degrees) const;  // as seen from the unit's middle
  void aim(Object& turret, float rate);
  Hit_Obj& arm(Object& carrier, int base, int crit, bool isFixed = false);
  void shoot(const Shot& shot, const Object& muzzle, Animator& gun);
  void showOverhead(const Object& marker);

  // Clears the flag when it has been set for so long.
  static void expire(bool& flag, float& clock, float limit);

  static void requireStates(Problems& problems, const Ref<Animator>& animator,
                            std::initializer_list<const char*> states);

  float timer = 1;  // toward the next look round; the first comes at once
  std::string HitTag;
  float MoveSpeed_rate = 1;
  int AtkUp = 0;
  float AtkRateUp = 0;

 private:
  void lookRound();
  void takeUpHunt();

  Ref<RoleAttributes> stats_;
  Ref<Find_TagObj> finder_;
  bool Seeing_on = false;  // it has just made up its mind
  float Seeing_timer = 0, BeHit_InOut_timer = 0, BeHitting_timer = 0;
  bool hunting = false;
};
