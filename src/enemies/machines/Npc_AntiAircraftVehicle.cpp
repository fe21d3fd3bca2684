#include <algorithm>

#include "enemies/machines/Machine.h"
#include "engine/sound.h"

// Its ammunition lies on its back for all to see. It circles while the rack fills, then stops, turns to its target and
// empties it. `Firing` is that second half of its round.
class Npc_AntiAircraftVehicle : public Machine {
 public:
  std::vector<Ref<Object>> Bullet_obj;  // the rack, in the order of launch; what is shown is loaded
  float reloadSeconds = 3;              // for each

  void fields(Fields& f) override {
    Machine::fields(f);
    f("Bullet_obj", Bullet_obj);
    f("reloadSeconds", reloadSeconds);
  }

 private:
  void chase(Object& target) override {
    steer();
    if (Firing)
      standAndTurn();
    else
      drive(turnRate);

    const RoleAttributes* other = statsOf(target);
    gun.ToSky = other && other->IsInSky;
    gun.cool();
    gun.warn(Firing);
    Firing ? launch() : reload();
  }

  void steer() override {
    Rot_z = headingTo(Tag_V3);
    if (Firing) return;
    if (reversal.Speed_RD)
      Rot_z += swerve();
    else if (toTag_V3 <= float(See_Num))
      Rot_z += aside(toTag_V3 <= float(See_Num / 3) ? 90 : 60);
  }

  void standAndTurn() {
    play("Wait");
    if (!stats().Debuff_Engine_on) turn(turnRate);
  }

  Object* firstOnRack(bool loaded) const {
    const auto found =
        std::ranges::find(Bullet_obj, loaded, [](const Ref<Object>& place) { return place->ownActive(); });
    return found == Bullet_obj.end() ? nullptr : found->get();
  }

  void launch() {
    if (!canFire(gun)) return;
    gun.Hit_cd = 0;
    Object* missile = firstOnRack(true);
    Firing = missile != nullptr;
    if (!missile) return;
    gun.release(shooter(), *missile);
    missile->activate(false);
  }

  void reload() {
    if (gun.Hit_cd < reloadSeconds) return;
    gun.Hit_cd = 0;
    Object* gap = firstOnRack(false);
    Firing = !gap;
    if (gap) gap->activate(true);
    sound::playAt(gap ? "reload" : "missile_warning", object().place());
  }
};
COMPONENT(Npc_AntiAircraftVehicle);
