// The main guns that do more than send a shell.
#include "combat/fields/Bullet_AThood.h"
#include "combat/hit/Hit_Obj.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/view/Markers.h"
#include "vehicles/Player.h"
#include "weapons/Player_ZhupaoUse.h"

namespace {

// A laser that burns on for a while, longer at higher levels, and shoves the tank back at each of its ticks.
class BeamCannon : public Player_ZhupaoUse {
 public:
  void fields(Fields& f) override {
    Player_ZhupaoUse::fields(f);
    f("BeamRecoil", BeamRecoil);
  }

 protected:
  void pattern() override {
    const bool burning = holdBeam();
    Player_ZhupaoUse::pattern();
    CanFire = !burning;
  }

  void shoot() override {
    if (!beam) beam = ignite("Beam", *Hitdian.front(), beamTicks() * tick());
  }

  void clearPattern() override { destroy(beam); }

  bool holdBeam() {
    if (!beam) return false;
    Shots->payload("Beam").arm(*beam, shooter());
    holdAt(*beam, *Hitdian.front());
    Player::Hitting = true;
    if (hasPassed(tickTimer, tick())) recoil(BeamRecoil);
    return true;
  }

 private:
  float BeamRecoil = 0;
  Ref<Object> beam;
  float tickTimer = 0;

  float tick() const { return Shots->piece("Beam").get<Hit_Obj>().Fixed_TimerMax; }
};
COMPONENT(BeamCannon);

// A gun that gathers its strength first: the press costs the shell, and the shot follows by itself.
template <class Gun>
class Charged : public Gun {
 protected:
  bool isCharging() const { return bool(glow); }

  // False when the button has not been pressed.
  bool takePress() {
    if (!this->isGateOpen()) return false;
    if (!this->firesSpecialShell()) {
      Object& muzzle = *this->Hitdian.front();
      if (!glow) glow = this->Shots->release("Charge", muzzle, &muzzle);
      --this->shells();
    }
    this->endRequest();
    return true;
  }

  void shootAfter(float seconds) {
    if (!hasPassed(timer, seconds)) return;
    endCharge();
    this->beginShot();
    this->arm();
    this->shoot();
  }

  void clearPattern() override {
    Gun::clearPattern();
    endCharge();
  }

 private:
  Ref<Object> glow;  // at the muzzle
  float timer = 0;

  void endCharge() {
    destroy(std::exchange(glow, nullptr));
    timer = 0;
  }
};

// The beam comes a second and a half after the press; the tank can hardly move meanwhile.
class ChargedBeamCannon : public Charged<BeamCannon> {
  void pattern() override {
    CanFire = !holdBeam();
    if (CanFire && isCharging()) {
      Player::Hit_Waitting = true;
      shootAfter(1.5f);
    }
    takePress();
  }
};
COMPONENT(ChargedBeamCannon);

// Its slow shell leaves a second after the press.
class ChargedCannon : public Charged<Player_ZhupaoUse> {
  void pattern() override {
    CanFire = !isCharging();
    if (isCharging()) shootAfter(1);
    if (takePress()) Fire_Effect(*Hitdian.front());
  }
};
COMPONENT(ChargedCannon);

// Works for as long as its button is on, and uses no shells. The turning bit also wards off shots.
class Drill : public Player_ZhupaoUse {
 public:
  void fields(Fields& f) override {
    Player_ZhupaoUse::fields(f);
    f("Bit_obj", Bit_obj);
    f("Bit_an", Bit_an);
    f("Bite", Bite);
  }

 private:
  Ref<Object> Bit_obj;  // what hurts
  Ref<Animator> Bit_an;
  Payload Bite;

  void pattern() override {
    CanFire = true;
    if (!isGateOpen()) return clearPattern();
    Bit_obj->get<Bullet_AThood>().User_obj = User_Obj;
    Bite.arm(*Bit_obj, shooter());
    Bit_obj->activate(true);
    Bit_an->play("Wait");
  }

  void clearPattern() override {
    Bit_obj->activate(false);
    Bit_an->play("Dead");
  }
};
COMPONENT(Drill);

// Its dart is likelier to strike a weak spot, most of all from a standing tank.
class StunCannon : public Player_ZhupaoUse {
  void pattern() override {
    SuperCrit_Value = Game::Player_Sniper ? 40 : 20;
    Player_ZhupaoUse::pattern();
  }
};
COMPONENT(StunCannon);

// Hits at once whatever is first in line. Three charges ride along with it and go off one after the other.
class SniperCannon : public Player_ZhupaoUse {
  void shoot() override {
    if (const auto hit = firstInLine(*Hitdian.front(), range())) ZhupaoUse14(hit->point, *hit->object);
  }

  void ZhupaoUse14(Vec2 place, Object& Parent) {
    for (const char* name : {"First", "Second", "Third"}) {
      Object& mark = instantiate(Shots->piece(name), place, Hitdian.front()->angle());
      mark.parent(&Parent);
      if (Line_SetTag* tracer = mark.find<Line_SetTag>()) tracer->EndTag_obj = Hitdian.front();
    }
  }
};
COMPONENT(SniperCannon);

}  // namespace
