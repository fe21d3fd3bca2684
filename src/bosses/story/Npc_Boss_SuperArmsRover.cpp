#include <algorithm>

#include "bosses/Mortar.h"
#include "bosses/story/WarTurtle.h"
#include "core/view/Markers.h"
#include "core/view/ShakeCamera.h"

// A rare turtle that has put on every weapon it ever found. It plods after its target behind machine guns, and throws
// salvoes of missiles and of heavy shells at marked ground. When its reel glows it is about to call the wrecks round it
// by name: for five seconds they slide toward the target on charged tethers, and then they blow up.
class Npc_Boss_SuperArmsRover : public WarTurtle {
 public:
  // Three salvoes at a time, thrown as long as the target is ahead.
  struct Barrage {
    Skill wait;
    Mortar launchers;
    int salvoes = 0;  // still to come

    void fields(Fields& f) {
      f("wait", wait);
      f("launchers", launchers);
    }
  };

  Gun Skill_1;               // the machine guns
  Barrage Skill_2, Skill_3;  // missiles, and shells

  Skill Skill_4;                             // the tethers
  Ref<Object> Skill_4_Bullet_Scene_obj;      // such wrecks come when they are called
  Ref<Object> Skill_4_Center_obj;            // the reel while it runs, with the line through them all
  Ref<Object> reelGlow;                      // shows that it is about to
  Attack Skill_4_Hit_obj, aura, wreckBlast;  // round itself, round every wreck, and at their end

  void fields(Fields& f) override {
    WarTurtle::fields(f);
    f("Skill_1", Skill_1);
    f("Skill_2", Skill_2);
    f("Skill_3", Skill_3);
    f("Skill_4", Skill_4);
    f("Skill_4_Bullet_Scene_obj", Skill_4_Bullet_Scene_obj);
    f("Skill_4_Center_obj", Skill_4_Center_obj);
    f("reelGlow", reelGlow);
    f("Skill_4_Hit_obj", Skill_4_Hit_obj);
    f("aura", aura);
    f("wreckBlast", wreckBlast);
  }

  void validate(Problems& problems) override {
    WarTurtle::validate(problems);
    problems.require(Skill_4_Bullet_Scene_obj && reelGlow, "it needs Skill_4_Bullet_Scene_obj and reelGlow");
    problems.require(Skill_4_Center_obj && Skill_4_Center_obj->find<Line_SetTag>(),
                     "Skill_4_Center_obj needs a Line_SetTag");
    requireStates(problems, "Npc_an", Npc_an, {"Skill"});
  }

 private:
  static constexpr int kSalvoes = 3, kMostWrecks = 30, kShellAtk = 2000, kShellAtkByRage = 200;
  static constexpr float kGunsFrom = 3, kSpread = 3, kCallReach = 30, kGlowSeconds = 2;
  static constexpr float kPull = 0.5f;  // of the way that is left, a second

  void fight(Object&) override {
    Rot_z = headingTo(Tag_V3);
    reelGlow->activate(!Skill_4.on && Skill_4.timer >= Skill_4.wait(Rage_power) - kGlowSeconds);
    Skill_2.launchers.cool();
    prepare(Skill_2);  // also while the reel runs
    if (Skill_4.on) return drag();

    play("Run");
    plod();
    rattle();
    work(Skill_2);
    Skill_3.launchers.cool();
    Skill_3.launchers.Atk = kShellAtk + int(Rage_power) * kShellAtkByRage;
    prepare(Skill_3);
    work(Skill_3);
    if (begins(Skill_4)) callWrecks();
  }

  // Half of its shots follow at once.
  void rattle() {
    Skill_1.cool();
    if (toTag_V3 <= kGunsFrom || !Skill_1.isLoaded() || !pointsAtTarget(object(), kCone)) return;
    Skill_1.fire(shooter());
    if (oneIn(2)) Skill_1.Hit_cd = Skill_1.interval;
  }

  void prepare(Barrage& barrage) {
    if (!begins(barrage.wait)) return;
    barrage.wait.on = true;
    barrage.salvoes = kSalvoes;
    barrage.launchers.Hit_cd = 0;
  }

  // It reloads after the last salvo too, before the next wait begins.
  void work(Barrage& barrage) {
    Mortar& launchers = barrage.launchers;
    if (!barrage.wait.on || !launchers.isLoaded() || !pointsAtTarget(object(), launchers.cone)) return;
    barrage.wait.on = barrage.salvoes-- > 0;
    if (!barrage.wait.on) return;
    for (std::size_t muzzle = 0; muzzle < launchers.Hitdian.size(); ++muzzle)
      launchers.lob(shooter(), muzzle, scattered(Tag_V3, kSpread));
  }

  void callWrecks() {
    shutIn(true, 5000);
    object().get<Body>().freezePosition = true;  // or its own wrecks would shove it along
    stats().SuperCrit_resist = 100;
    Skill_4_Center_obj->activate(true);
    Skill_4_Hit_obj.arm(shooter()).activate(true);
    for (Object* thing : peekTagged(Tag::Scene)) {
      if (wrecks.size() == kMostWrecks) break;
      if (thing->name != Skill_4_Bullet_Scene_obj->name || distance(thing->place(), object().place()) > kCallReach)
        continue;
      thing->name += "_on";  // it comes only once
      wrecks.push_back(*thing);
      charges.push_back(aura.release(shooter(), *thing));
      charges.back()->parent(thing);
    }
  }

  void drag() {
    play("Skill");
    auto& tethers = Skill_4_Center_obj->get<Line_SetTag>().List_obj;
    tethers.assign(1, Skill_4_Center_obj);
    for (const Ref<Object>& wreck : wrecks) {
      tethers.push_back(wreck ? wreck : Skill_4_Center_obj);
      if (wreck) wreck->move((Tag_V3 - wreck->place()) * std::min(kPull * frameTime(), 1.f));
    }
    if (!Skill_4.ends()) return;
    for (const Ref<Object>& wreck : wrecks) {
      if (!wreck) continue;
      wreckBlast.release(shooter(), *wreck);
      wreck->get<RoleAttributes>().Hp = 0;
    }
    ShakeCamera::quake();
    letGo();
  }

  // Whatever is still on a tether stays where it is, and is harmless again.
  void letGo() {
    Skill_4.on = false;
    for (const Ref<Object>& field : charges) destroy(field);
    charges.clear();
    wrecks.clear();
    Skill_4_Center_obj->activate(false);
    Skill_4_Hit_obj.shots->activate(false);
    shutIn(false, 1000);
    object().get<Body>().freezePosition = false;
    stats().SuperCrit_resist = 50;
  }

  void holdFire() override {
    reelGlow->activate(false);
    letGo();
  }

  std::vector<Ref<Object>> wrecks, charges;  // on the tethers, and the charge round each
};
COMPONENT(Npc_Boss_SuperArmsRover);
