#pragma once
// What a unit hurts with. Both are members of its class and stand in its file:
//   gun: {shots: shell_enemy, Atk: 600, interval: 7, cone: 10, Hitdian: ./Gun/Muzzle, debuffs: [[engine, 5]]}
#include <optional>
#include <vector>

#include "combat/aim/Magazine.h"
#include "engine/draw/animator.h"

// A bite, a shot, a blast or a part of the body that hurts. It works on a copy of its own, so two units that name the
// same shell never get each other's strength or debuffs.
class Attack {
 public:
  // A template, armed together with the blast that it leaves; or a Magazine, whose piece "Fly" is released; or a child
  // of the unit, which is armed where it is.
  Ref<Object> shots;
  int Atk = 0, Crit = 30;
  bool ToSky = false, Penetrate = false;
  Payload payload;  // `IsFixed`, `debuffs` and `suffix`; the pieces of a Magazine have their own

  // In place of what the shot's own file says.
  std::optional<int> Bullet_Hp;
  std::optional<float> Speed, Range;
  std::optional<bool> Boom_ByHit;

  void fields(Fields& f);
  void validate(Problems& problems, const std::string& name) const;

  // Gives the unit's own shot the strength of this moment.
  Object& arm(const Shooter& shooter);
  // One armed copy of it, at the place and heading of the muzzle.
  Object& release(const Shooter& shooter, const Object& muzzle);
  // For a copy that is out already and stays, such as a beam.
  void rearm(Object& shot, const Shooter& shooter) const;

 private:
  void load(const Object& user);
  Shooter withNumbers(Shooter shooter) const;

  Ref<Object> own;  // made at the first use
};

// An attack with muzzles and a clock. Its shots fly straight, home, burn as beams or are thrown, as their files say.
class Gun : public Attack {
 public:
  enum class Volley {
    All,  // every muzzle fires
    InTurn,
    AtRandom,   // one of them
    Scattered,  // as many shots as there are muzzles, each from one drawn anew, and the next firing comes early
  };

  std::vector<Ref<Object>> Hitdian;    // the muzzles; none: the unit has no such gun
  std::vector<Ref<Animator>> fire_an;  // play "fire", each with the muzzle of its number
  Volley volley = Volley::All;
  float interval = 1;      // s from one firing to the next
  float cone = 180;        // degrees by which it may point past its target
  Ref<Object> axis;        // the part that points; none: the first muzzle
  float reach = INFINITY;  // it holds its fire at a target further off
  bool lobbed = false;     // the flight ends where the target stands now
  float beamSeconds = 0;   // 0: a beam burns until `cease`
  Ref<Object> aimLine;     // warns of a shot
  float Hit_cd = 0;        // s since it last fired

  void fields(Fields& f);
  void validate(Problems& problems, const std::string& name) const;

  void cool() { Hit_cd += frameTime(); }
  bool isLoaded() const { return Hit_cd >= interval; }
  bool isNearlyLoaded(float rage = 1) const { return Hit_cd >= interval / rage - 1; }  // time for a warning
  bool bearsOn(Vec2 toTarget) const;                                                   // within its reach and its cone
  void fire(const Shooter& shooter);                                                   // now, loaded or not
  // A step of fire in which each muzzle keeps its own time, and now and then shortens its wait by a few ticks.
  void rattle(const Shooter& shooter, int mostTicks = 19, float tick = 0.01f);
  void keepFiring(const Shooter& shooter, float rage = 1);  // a step of fire at any range; rage divides the interval
  bool isBeaming() const;
  void cease();  // puts out its beams and its warning
  void warn(bool shotIsNear);

 private:
  void scatter(const Shooter& shooter);
  void fireFrom(std::size_t muzzle, const Shooter& shooter) { fireFrom(muzzle, muzzle, shooter); }
  void fireFrom(std::size_t muzzle, std::size_t animator, const Shooter& shooter);

  std::size_t nextMuzzle = 0;
  std::vector<Ref<Object>> beams;  // by muzzle
  std::vector<float> muzzleClocks;
};
