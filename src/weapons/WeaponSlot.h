#pragma once

#include <optional>
#include <string>
#include <vector>

#include "combat/aim/Magazine.h"
#include "engine/draw/draw.h"
#include "engine/engine.h"

class Player;

// A weapon on one of the own tank's three turret slots. Each model is a template named like it; the class on that
// template is its way of firing. Shells, durability and the button's request belong to the tank. In every step the
// weapon looks at the tank's target, says whether it is ready, and runs its pattern.
class WeaponSlot : public Component {
 public:
  // Written by the tank.
  std::string WeaponID;
  int PosID = 0;
  Ref<Object> User_Obj;

  Ref<Object> WeaponUse_obj;  // all that is seen of it
  std::string Color_Name = "Default";
  float Use_Range = 0;
  float Use_DeadTimer = 0;  // s that its missiles fly

  // As of this step.
  Ref<Object> Tag_obj;  // stays when the tank has lost it
  float Tag_BodySize = 0;
  bool Tag_IsInSky = false;
  float Sniper_Distance = 0;
  bool InSee = false, InSeeRot = false, InDistance = false;  // the target is in sight, ahead, in range
  float Fire_Range_temp = 0;                                 // extra range against bosses and while sniping
  bool Use_OK = false;                                       // it is whole and loaded
  bool CanFire = false;
  bool CanToSky = false;  // this shot goes for a flier
  int Atk = 0, Crit = 0, Use_Lv = 0;
  std::string HitTag;
  float AssistDebuff = 1;
  float Cd_change = 1;  // what skills and buffs make of a cooldown
  float Cd_Max = 0;

  // A flier, or a unit at the top of a throw or a jump.
  static bool isAirborne(const Object& unit);
  static bool isThrownUp(const Object& unit);
  // Does the point lie within 20 degrees of that heading?
  static bool isAhead(Vec2 from, float angle, Vec2 point);

  // Stops firing, and removes the beams, charges and drones that it has out.
  void Clear();
  void GetRoleAttributes();
  // Flash, smoke and bang.
  void Fire_Effect(const Object& muzzle);
  virtual Shooter shooter() const;

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void created() override;
  void started() override { setUp(); }
  void step() override;
  void lateFrame() override;
  void disabled() override { Clear(); }
  void destroyed() override { destroy(WeaponUse_obj); }

 protected:
  std::vector<Ref<Object>> Hitdian;  // its muzzles
  Ref<Magazine> Shots;
  float Recoil = 0;

  virtual void pattern() {}
  virtual void clearPattern() {}
  virtual float cooldownSkill() const = 0;
  virtual bool isUsable() const;
  virtual bool takesPaint() const { return true; }  // a new paint sets it up anew, which switches it off
  virtual bool needsShells() const { return true; }
  virtual const Object& sightsFrom() const { return object(); }

  Player& tank() const;
  bool& requested() const;
  int& shells() const;
  bool hasShells() const;  // or needs none
  float range() const { return Use_Range + Fire_Range_temp; }
  float beamTicks() const { return float(Use_Lv / 10 * 6 + 6); }

  void beginShot();    // the tank braces itself, and then as refreshShot
  void refreshShot();  // the chassis has its say, and the attack is worked out anew
  void arm() const { Shots->arm(shooter()); }
  void recoil(float strength) const;
  void wear(int points) const;
  // A beam or a jet that burns for so many seconds.
  Object& ignite(const char* piece, const Object& muzzle, float seconds) const;
  // Keeps a beam or a jet on its muzzle.
  static void holdAt(Object& beam, const Object& muzzle) { beam.pose(muzzle.place(), muzzle.angle()); }
  // The first unit, shield or wall that a straight ray from the muzzle stops at.
  std::optional<RayHit> firstInLine(const Object& muzzle, float length) const;

 private:
  Ref<Object> Fire_obj;                 // template of the flash
  Ref<Animator> Fire_an;                // lets the barrel spring back,
  std::string Fire_state = "fire";      // with this state
  std::vector<Ref<Animator>> Paint_an;  // pieces in the tank's paint: they play Paint_state and its name
  std::string Paint_state;
  int Tank_Color_ID = 0;
  bool halved = false;  // it is not made for this flier

  void setUp();
  void watchTarget();
  void chooseLayer();
};
