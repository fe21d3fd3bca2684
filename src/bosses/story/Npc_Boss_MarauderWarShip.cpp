#include <algorithm>
#include <array>

#include "bosses/Mortar.h"
#include "bosses/story/SeaGiant.h"
#include "core/view/ShakeCamera.h"
#include "units/Npc_autoFire.h"

// The raiders' battleship keeps its distance and lets its turrets speak. By the clock it adds missiles, torpedoes, a
// barrage round its own hull, one slow and enormous bomb, and motor boats.
class Npc_Boss_MarauderWarShip : public SeaGiant {
 public:
  std::vector<Ref<Npc_autoFire>> Paotai_obj;
  int turretAtk = 0;
  Gun torpedoes;
  Skill barrage, bombing, launching;
  Mortar mortar, bombard;
  Ref<Object> boat;
  std::vector<Ref<Object>> slipways;  // one boat leaves from each; inside the hull it would be stuck

  void fields(Fields& f) override {
    SeaGiant::fields(f);
    f("Rot_temp", Rot_temp);
    f("Paotai_obj", Paotai_obj);
    f("turretAtk", turretAtk);
    f("torpedoes", torpedoes);
    f("barrage", barrage);
    f("bombing", bombing);
    f("launching", launching);
    f("mortar", mortar);
    f("bombard", bombard);
    f("boat", boat);
    f("slipways", slipways);
  }

  void validate(Problems& problems) override {
    SeaGiant::validate(problems);
    problems.require(boat && !slipways.empty(), "it needs a boat and slipways");
  }

 private:
  static constexpr int kBarrageShells = 6;
  static constexpr float kStartledSeconds = 40;

  void fight(Object&) override {
    Rot_z = headingTo(Tag_V3) + sheer();
    if (Firing)
      play("Wait");
    else
      drive(turnRate);

    for (const Ref<Npc_autoFire>& turret : Paotai_obj) {
      turret->Stop = false;
      turret->Atk_Value = shooter().strength(turretAtk);
    }
    workSalvo(shooter(), true);
    torpedoes.keepFiring(shooter());
    workBarrage();
    if (begins(bombing)) throwBomb();
    if (begins(launching)) launchBoats();
    if (startles()) bombing.timer += kStartledSeconds;
  }

  // How far it steers off its target.
  float sheer() const {
    if (toTag_V3 <= 10) return 180;
    if (toTag_V3 > 30 || (Rot_temp != 0 && Rot_temp != 1)) return 0;
    return aside(toTag_V3 > 20 ? 60 : 90);
  }

  void workBarrage() {
    if (begins(barrage)) barrage.on = true;
    if (!barrage.on) return;
    beginFiring();
    mortar.cool();
    if (!mortar.isLoaded()) return;
    mortar.lob(shooter(), 0, pointNear(object().place(), 7));
    shellsFired = (shellsFired + 1) % kBarrageShells;
    barrage.on = shellsFired > 0;
  }

  void throwBomb() {
    beginFiring();
    ShakeCamera::tremble(12);
    bombard.lob(shooter(), 0, pointNear(Tag_V3, 5));
  }

  void launchBoats() {
    for (const Ref<Object>& slipway : slipways) {
      const auto free = std::ranges::find_if(escorts, [](const Ref<Object>& escort) { return !escort; });
      if (free != escorts.end()) *free = instantiate(*boat, slipway->place(), slipway->angle());
    }
  }

  void holdFire() override {
    SeaGiant::holdFire();
    torpedoes.cease();
    for (const Ref<Npc_autoFire>& turret : Paotai_obj) turret->Stop = true;
  }

  void whileDead() override {
    if (!hasPassed(Dead_cd, 0.4f)) return;
    Dead_cd = float(randomInt(0, 2)) / 10;
    burst();
    ShakeCamera::quake();
  }

  int shellsFired = 0;
  std::array<Ref<Object>, 5> escorts;
  float Dead_cd = 0;
};
COMPONENT(Npc_Boss_MarauderWarShip);
