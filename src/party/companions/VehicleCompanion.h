#pragma once

#include <string>

#include "party/companions/Companion.h"

// A companion in his own vehicle. Its file extends `companion_vehicle`, its class fills in `steer`, `fight` and
// `teamSkill`. When it is wrecked he goes on on foot, or leaves the party.
class VehicleCompanion : public Companion {
 public:
  int mannedTalk = 0, inertTalk = 0;  // conversations; it is inert while parked in a ship's hold
  float followTurn = 60;              // degrees a second for each unit that it lags; in a fight: turnRate
  float followCreep = 0.2f;           // the least share of its speed at which it closes up
  int skillArmour = 3;                // pulses of super armour at its team skill
  bool untouchableInBlur = false;     // nothing hits it while it leaves after-images
  bool firesBeforeAiming = false;     // its guns find the turret as the last step left it
  bool closesIn = false;              // it has to touch its target, and so drives round the player
  Ref<Object> Effect_track;           // dust and noise while it drives
  Ref<Object> Say_Skill_obj;          // template: the cue of its team skill

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  // A step of a fight, in this order; the turret is aimed before `fight`.
  virtual void steer() {}  // unless it reverses: adds to Rot_z
  virtual void driveInFight();
  virtual void fight() {}  // guns and skills

  // For a rider's poses: after every step in which it has driven, or has not.
  virtual void drove() {}
  virtual void stood() {}
  virtual float followingSwerve() const { return swerve(); }

  void atWork() override { wait(); }
  bool isHeld() const override { return Firing && firingPause > 0; }
  void keepUp(float way) override;
  void wait() override;
  void chase(Object& target) override;
  void prepare() override;
  void alive() override;
  void die() override;

  void showTracks(bool shown) const;
  bool isCircling() const { return !hasOrder() && isWithinSightBy(2); }
  void emptyPod(Gun& pod);  // it stops and fires a homing missile from every tube

 private:
  std::string healthKey() const final;
  float followingDistance() const final { return 2; }
  void announceSkill() final;
  void willComeBack() final;
};
