/*
 * Turns one trigger pull into missiles: fire copies the shooter's values and chooses the muzzles,
 * and fireFrom plays one muzzle's effects and releases its volleys.
 */
#include "vehicles/FittedGun.h"

#include "combat/shots/Bullet_Track.h"

void FittedGun::fields(Fields& f) {
  Attack::fields(f);
  f("held", held);
  f("needs", needs, {"nothing", "view", "sight"});
  f("volleys", volleys);
  f("heavy", heavy);
  f("Recoil", Recoil);
  f("Hitdian", Hitdian);
  f("FireAn", FireAn);
  f("Fire_obj", Fire_obj);
}

void FittedGun::validate(Problems& problems, const std::string& name) const {
  Attack::validate(problems, name);
  problems.require(!Hitdian.empty(), name + " needs a muzzle");
  for (const Ref<Animator>& animator : FireAn)
    problems.require(animator && animator->has("fire"), name + ": an animator lacks the state fire");
}

void FittedGun::fire(const Shooter& shooter) {
  Atk = shooter.attack;
  Crit = shooter.crit;
  ToSky = shooter.toSky;
  if (held) {
    // The step comes before the shot: with two muzzles the order is 1, 0, 1. An empty Hitdian
    // would divide by zero, hence the demand in validate.
    RollHitdian = (RollHitdian + 1) % int(Hitdian.size());
    return fireFrom(RollHitdian, shooter);
  }
  for (std::size_t muzzle = 0; muzzle < Hitdian.size(); ++muzzle) fireFrom(muzzle, shooter);
}

void FittedGun::fireFrom(std::size_t muzzle, const Shooter& shooter) {
  const Object& from = *Hitdian[muzzle];
  if (muzzle < FireAn.size()) FireAn[muzzle]->restart("fire");
  if (Fire_obj) instantiate(*Fire_obj, from.place(), from.angle());
  for (int volley = 0; volley < volleys; ++volley) {
    auto* missile = release(shooter, from).find<Bullet_Track>();
    // A single volley keeps the missile's own wait and ToSky.
    if (!missile || volleys == 1) continue;
    // All volleys are released in this one call and differ in their wait: of three, 0, 0.2 and 0.4
    // s.
    missile->Wait_Timer = 0.2f * float(volley);
    if (volley == 0) missile->ToSky = false;
  }
}
