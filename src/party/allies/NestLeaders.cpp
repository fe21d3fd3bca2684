// The three commanders whose parties fight their way down the ant queen's nest.
#include <algorithm>

#include "combat/Effects.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/shots/Bullet_Track.h"
#include "core/Game.h"
#include "hud/UI_fire.h"
#include "party/allies/AlliedTank.h"

namespace {

// A gun whose crew is sometimes quicker: after a shot, up to `mostTicks` ticks of the wait are over already.
class UnevenGun : public Gun {
 public:
  int mostTicks = 0;
  float tick = 0.01f;

  void fields(Fields& f) {
    Gun::fields(f);
    f("mostTicks", mostTicks);
    f("tick", tick);
  }

  void hurry() { Hit_cd = tick * float(randomInt(0, mostTicks + 1)); }
};

}  // namespace

// They fire whatever bears, each weapon in its own time.
class NestLeader : public AlliedTank {
 public:
  std::vector<UnevenGun> arms;

  void fields(Fields& f) override {
    AlliedTank::fields(f);
    f("arms", arms);
  }

 protected:
  void workGuns() override {
    AlliedTank::workGuns();
    for (UnevenGun& gun : arms) fire(gun);
  }

  bool fire(UnevenGun& gun) {
    if (!work(gun)) return false;
    gun.hurry();
    return true;
  }
};

// Malin's red tank. It hops away on its boosters when an ant comes close, and stuns whole nests with its missile.
class Apc_MalinTank_1 : public NestLeader {
 public:
  UnevenGun stunMissile;
  Ref<Object> Jump_obj, Jump_Front_obj, Jump_Behind_obj;  // dust under it, and the jets for either way

  void fields(Fields& f) override {
    NestLeader::fields(f);
    f("stunMissile", stunMissile);
    f("Jump_obj", Jump_obj);
    f("Jump_Front_obj", Jump_Front_obj);
    f("Jump_Behind_obj", Jump_Behind_obj);
  }

  void validate(Problems& problems) override {
    NestLeader::validate(problems);
    problems.require(Jump_obj && Jump_Front_obj && Jump_Behind_obj, "it needs the effects of its boosters");
  }

 private:
  static constexpr float kTooClose = 5, kRoomToHop = 3, kHop = 7;

  void workGuns() override {
    NestLeader::workGuns();
    stunMissile.lobbed = !Game::InSide_on;  // under a roof it flies low, until it hits
    fire(stunMissile);
    Jump_timer += frameTime();
    if (Jump_timer < 5 || toTag_V3 > kTooClose) return;
    Jump_timer = float(randomInt(0, 3));
    hop();
  }

  void hop() {
    if (isFree(object().up()))
      hop(Jump_Front_obj, object().up());
    else if (isFree(-object().up()))
      hop(Jump_Behind_obj, -object().up());
  }

  bool isFree(Vec2 way) const {
    return !castRay(object().place(), object().place() + way * kRoomToHop, wallsFor(object()));
  }

  void hop(const Ref<Object>& jets, Vec2 way) {
    UI_fire::Say_penqi_on = true;
    spawnAt(Jump_obj, object());
    spawnAt(jets, object())->parent(&object());
    dart(way * kHop);
    if (object().find<Buff_EarthquakeUp>()) return;
    auto& air = object().add<Buff_EarthquakeUp>();
    air.Input({.peak = 1.2f, .rise = 0.5f, .keepsHeading = true});
    air.IsJump = true;
  }

  float Jump_timer = 0;
};
COMPONENT(Apc_MalinTank_1);

// A commander with a heavy beam to each emitter. While they burn, they push the tank back and the turret hardly turns.
// They burn out by themselves, even over a wreck.
class BeamTank : public NestLeader {
 public:
  UnevenGun beams;

  void fields(Fields& f) override {
    NestLeader::fields(f);
    f("beams", beams);
  }

 protected:
  void workGuns() override {
    NestLeader::workGuns();
    if (isBeaming()) return;
    beams.cool();
    if (!canFire(beams)) return;
    beams.hurry();
    lit.clear();
    for (const Ref<Object>& emitter : beams.Hitdian) lit.push_back(beams.release(shooter(), *emitter));
  }

  void alive() override {
    NestLeader::alive();
    expire(Hitting, Hit_timer, 1);
    turret.rate = Hitting ? 30 : 300;
  }

  void always() override { carryBeams(); }
  void whileDead() override { carryBeams(); }

  void recoil(float speed) { object().get<Body>().velocity -= object().up() * speed; }

 private:
  std::vector<Ref<Object>> lit;  // by emitter
  bool Hitting = false;
  float Hit_timer = 0;

  bool isBeaming() const {
    return std::ranges::any_of(lit, [](const Ref<Object>& beam) { return bool(beam); });
  }

  void carryBeams() {
    for (std::size_t i = 0; i < lit.size(); ++i) {
      if (!lit[i]) continue;
      Hitting = true;
      lit[i]->place(beams.Hitdian[i]->place());
      lit[i]->angle(beams.Hitdian[i]->angle());
      recoil(0.01f);
    }
  }
};

// Elvis's fortress on tracks. Its salvo leaves the tubes one after the other, and what it hits can neither drive nor
// aim.
class Apc_ElvisTank_1 : public BeamTank {
 public:
  UnevenGun salvo;

  void fields(Fields& f) override {
    BeamTank::fields(f);
    f("salvo", salvo);
  }

 private:
  void workGuns() override {
    BeamTank::workGuns();
    salvo.cool();
    if (!canFire(salvo)) return;
    salvo.hurry();
    for (const Ref<Animator>& tube : salvo.fire_an)
      if (tube) tube->play("fire");
    float wait = 0;
    for (const Ref<Object>& tube : salvo.Hitdian) {
      Object& missile = salvo.release(shooter(), *tube);
      missile.get<Bullet_Track>().Wait_Timer = wait;
      destroy(missile.at("Glow"), wait + 0.5f);
      wait += 0.15f;
    }
    recoil(2);
  }
};
COMPONENT(Apc_ElvisTank_1);

class Apc_SarkTank_1 : public BeamTank {};  // the merchants' walker, which sweeps the galleries with two beams
COMPONENT(Apc_SarkTank_1);
