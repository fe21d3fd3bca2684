#pragma once

#include <optional>
#include <string>
#include <vector>

#include "units/Fighter.h"
#include "units/Turret.h"

// A tank that somebody else drives on the player's side. It takes no orders: it goes for what it sees, follows whom its
// Find_FollowTagObj names, and is out of the fight for good once it is wrecked.
class AlliedTank : public Fighter {
 public:
  // It turns aside within R1 of its target, and away within R2.
  struct Circling {
    float R1 = 0, R2 = 0;
    void fields(Fields& f);
  };

  Turret turret;
  std::vector<Gun> guns;
  std::optional<float> attacksWithin;  // none: its sight
  std::optional<Circling> circling;    // none: it closes in and circles as the enemy's tanks do
  std::string lastWords = "撤退！";

  bool Firing = false;  // it has been near its target; only backing off ends that. One that is `circling` always fires

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  bool isEngaged() const override;
  void showHelpless() override;
  void chase(Object& target) override;
  void rest() override;
  void die() override;

  virtual void workGuns();  // a step of them all, after hull and turret have moved
  virtual void restTurret() { turret.rest(*this); }

  void call(const std::string& words, int level) const;

 private:
  void steer();
  void ceaseFire();
};
