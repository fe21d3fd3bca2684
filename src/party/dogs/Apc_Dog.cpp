#include "party/dogs/Apc_Dog.h"

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/randomOffset.h"
#include "core/view/MainCamera.h"
#include "hud/UI_fire.h"
#include "party/Footprints.h"
#include "party/Game_Pet.h"

COMPONENT(Apc_Dog);

namespace {

constexpr float Juli = 0.5f;  // so near, it has arrived

void woof(Vec2 place) { UI_fire::Tip(UI_fire::Color_White, "汪！", place, 1); }

}  // namespace

void Apc_Dog::fields(Fields& f) {
  f("Num", Num);
  f("See_Num", See_Num);
  f("Speed", Speed);
  f("Apc_an", Apc_an);
  f("Dog_say", Dog_say);
}

void Apc_Dog::validate(Problems& problems) {
  problems.require(Apc_an && Apc_an->has("Move") && Apc_an->has("Wait"), "Apc_an needs the states Move and Wait");
  problems.require(Dog_say && object().find<RoleAttributes>(), "it needs Dog_say and RoleAttributes");
}

void Apc_Dog::started() {
  Start_v3 = object().place();
  timer_temp = float(randomInt(3, 10));
  auto& stats = object().get<RoleAttributes>();
  stats.IsUseTip_On = true;
  stats.SetLayer(Layer::SmallUnit);
}

void Apc_Dog::lateFrame() {
  if (!Game::ActionStop && hasPassed(ReTurnCD, 1)) toPlayer_V3 = distance(object().place(), Game::Player_Pos);
}

void Apc_Dog::step() {
  if (Game::ActionStop) return;
  if (Num == kTownDog)
    keepHouse();
  else if (toPlayer_V3 <= See_Num)
    beg();
  else
    wander();
  if (std::exchange(object().get<RoleAttributes>().IsUseTip_Back, false)) answerTap();
}

void Apc_Dog::contactBegin(const Contact& contact) {
  if (Num != kTownDog || !contact.own.trigger() || contact.object.tag() != Tag::Scene) return;
  timer_run = 20;  // it thinks of somewhere else at once
  Apc_an->play("Wait");
}

void Apc_Dog::beg() {
  if (!hasArrived()) {
    trot(Game::Player_Pos);
  } else if (Apc_an->progress() >= 1) {
    Apc_an->play("Wait");
    Start_v3 = object().place();
  }
  if (isPeriodOver(Say_timer)) bark();
}

void Apc_Dog::keepHouse() {
  if (Come_on) {
    if (!hasArrived()) return trot(Game::Player_Pos, 300);
    Come_on = false;
    Start_v3 = object().place();
    return Apc_an->play("Wait");
  }

  if (toPlayer_V3 > 3)
    wander();
  else
    Apc_an->play("Wait");
  if (ApcCallCome_v3 == Vec2{} || ApcCallCome_v3 == Game::Null_V3) return;
  run_on_tag = ApcCallCome_v3;
  timer_run = 0;
  if (hasPassed(ApcCallCome_timer, 1)) ApcCallCome_v3 = Game::Null_V3;
}

// Nobody comes that near to the middle of a vehicle.
bool Apc_Dog::hasArrived() const {
  return toPlayer_V3 <= Juli || (Game::User_Num != kHunter && isAtPlayersSide(object()));
}

void Apc_Dog::wander() {
  if (distance(object().place(), run_on_tag) <= Juli)
    Apc_an->play("Wait");
  else
    trot(run_on_tag);
  if (isPeriodOver(timer_run)) run_on_tag = Start_v3 + randomOffset(3);
}

void Apc_Dog::trot(Vec2 goal, float turnRate) {
  Object& self = object();
  const float Rot_z = headingPastPlayer(self, goal);
  self.angle(std::isinf(turnRate) ? Rot_z : turnToward(self.angle(), Rot_z, turnRate * frameTime()));
  walk(self, self.up() * (Speed * frameTime()));
  Apc_an->play("Move");
}

bool Apc_Dog::isPeriodOver(float& timer) {
  if (!hasPassed(timer, timer_temp)) return false;
  timer_temp = float(randomInt(3, 10));
  return true;
}

void Apc_Dog::bark() {
  instantiate(*Dog_say, object().place(), object().angle());
  woof(object().place());
}

void Apc_Dog::answerTap() {
  if (Game::Pet_UseSee_on) {
    woof(object().place());
    woof(Game_Pet::Pet_v3);
    UI_fire::Say_Dog1_on = true;
  } else if (Game::IsFire) {
    Game::note("战斗中，不要分心", 1);
  } else {
    bark();
    Come_on = Num == kTownDog;
  }
  MainCamera::LookAtSpeaker(object());
}
