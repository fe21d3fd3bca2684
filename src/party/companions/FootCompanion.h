#pragma once

#include <string>
#include <vector>

#include "party/companions/Companion.h"
#include "units/AirFallResist.h"

// A companion on foot. His file extends `companion_on_foot`, his class fills in `fight`. Beaten, he leaves the party.
class FootCompanion : public Companion {
 public:
  float safeSpeed = 0.8f;                 // in a safe zone; elsewhere Speed_temp
  float sideSeconds = 0;                  // he changes the side he circles to (Rot_temp) so often; 0: never
  std::vector<std::string> carriedLines;  // while the hunter carries him

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  virtual void fight() {}  // every step of a fight, his walking included
  virtual std::string idlePose() const;

  void atWork() override { play("Stand"); }
  void keepUp(float way) override;
  void wait() override;
  void chase(Object& target) final;
  void showHelpless() override;
  void everySecond() override;
  void refreshSpeed() override;
  void alive() override;
  void always() override;
  void die() override;

  // Unless he is held: turns to Rot_z, plays the state and goes on by `pace` times his speed.
  void walkInFight(const std::string& state, float pace = 1);
  float circlingAngle() const;  // off his target: the wider the nearer it is, and none when it is upon him
  void roam();                  // a step of running about near the player
  void stopWaiting();           // the idle pose is a second away again

  bool Wait_on = false;  // he stands in his idle pose
  float Wait_cd = 0;

 private:
  std::string healthKey() const final;
  float followingDistance() const final { return 1; }

  float Rot_timer = 0;
  AirFallResist footing{0.15f};
};
