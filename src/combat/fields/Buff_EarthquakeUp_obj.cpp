/*
 * Throws bodies up by giving them a Buff_EarthquakeUp, on entry and, if IsFixed, again at
 * intervals while they stay. step runs the countdown that contactStay waits for, and both ways end
 * in throwUp.
 */
#include "combat/fields/Buff_EarthquakeUp_obj.h"

#include <algorithm>

#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/hit/Hit_Obj.h"
#include "combat/hit/RoleAttributes.h"

COMPONENT(Buff_EarthquakeUp_obj);

void Buff_EarthquakeUp_obj::fields(Fields& f) {
  f("Name", Name);
  f("User_obj", User_obj);
  f("rateMax", rateMax);
  f("timerMax", timerMax);
  f("massValue", massValue);
  f("V3_lock_on", V3_lock_on);
  f("Rot_lock_on", Rot_lock_on);
  f("IsStartMax", IsStartMax);
  f("IsFixed", IsFixed);
  f("Fixed_TimerMax", Fixed_TimerMax);
}

void Buff_EarthquakeUp_obj::started() {
  // A Hit_Obj on the same object overrules the IsFixed from the file, so throws repeat only where
  // hits do.
  if (const auto* carrier = object().find<Hit_Obj>()) IsFixed = carrier->IsFixed;
}

// The countdown rests at 0 for one step, in which everybody inside is thrown again.
void Buff_EarthquakeUp_obj::step() {
  if (IsFixed) Fixed_Timer = Fixed_Timer > 0 ? Fixed_Timer - frameTime() : Fixed_TimerMax;
}

void Buff_EarthquakeUp_obj::contactBegin(const Contact& contact) { throwUp(contact.object); }

void Buff_EarthquakeUp_obj::contactStay(const Contact& contact) {
  if (IsFixed && Fixed_Timer <= 0) throwUp(contact.object);
}

void Buff_EarthquakeUp_obj::throwUp(Object& target) {
  if (!isMovedByField(Name, target.tag()) || User_obj == target || !dynamicBodyOf(target)) return;
  // A target that is already airborne gets no second buff. The larger values win, so a weak quake
  // never cuts a strong throw short.
  if (auto* airborne = target.find<Buff_EarthquakeUp>()) {
    airborne->rateMax = std::max(airborne->rateMax, rateMax);
    airborne->timerMax = std::max(airborne->timerMax, timerMax);
    // A throw that has run its time goes back to the halfway point: timerMax 2 sets timer to 1.
    if (airborne->timer >= airborne->timerMax) airborne->timer = airborne->timerMax / 2;
    return;
  }
  const auto* stats = target.find<RoleAttributes>();
  // Things without stats pass this test and are thrown.
  if (stats && (stats->IsImmune_Hit || stats->IsInSky || stats->PosOnlyInWater)) return;
  target.add<Buff_EarthquakeUp>().Input({.peak = rateMax,
                                         .rise = timerMax,
                                         .keepsPlace = V3_lock_on,
                                         .keepsHeading = Rot_lock_on,
                                         .startsAtPeak = IsStartMax,
                                         .mass = massValue});
}
