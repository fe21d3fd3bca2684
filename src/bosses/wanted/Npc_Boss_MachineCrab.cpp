#include "bosses/wanted/WantedBoss.h"
#include "combat/Effects.h"
#include "enemies/creatures/Brood.h"
#include "units/Turret.h"

namespace {
constexpr int kMostCrabs = 3;
constexpr float kCallSeconds = 10;
}  // namespace

// It never leaves its place in the canal. In turn it fires, rests and hides in its foam, and its young go ashore for
// it. Its turret is slow enough to be outrun.
class Npc_Boss_MachineCrab : public WantedBoss {
 public:
  Turret turret;
  Gun gun;
  Ref<Object> LittleCrab_obj;
  std::vector<Ref<Object>> Csys_obj;  // where its young appear
  Ref<Object> Effect_call;

  void fields(Fields& f) override {
    WantedBoss::fields(f);
    f("turret", turret);
    f("gun", gun);
    f("LittleCrab_obj", LittleCrab_obj);
    f("Csys_obj", Csys_obj);
    f("Effect_call", Effect_call);
  }

  void validate(Problems& problems) override {
    WantedBoss::validate(problems);
    problems.require(phases.has_value(), "it needs phases");
    problems.require(LittleCrab_obj && !Csys_obj.empty() && object().find<Brood>(),
                     "its young need a LittleCrab_obj, Csys_obj and a Brood");
  }

 protected:
  void fight(Object&) override {
    turret.aim(*this);
    if (phases->Firing_state) gun.keepFiring(shooter(), Rage_power);
    gun.warn(phases->Firing_state || (phases->FYing_state && phases->FYing_timer >= phases->state_timer - 1));

    auto& brood = object().get<Brood>();
    if (brood.LittleCrab_max < kMostCrabs && hasPassed(LittleCrab_cd, kCallSeconds))
      spawnAt(Effect_call, brood.call(*LittleCrab_obj, *anyOf(Csys_obj)));
  }

  void holdFire() override { gun.cease(); }

 private:
  float LittleCrab_cd = 0;
};

COMPONENT(Npc_Boss_MachineCrab);
