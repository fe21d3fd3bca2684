#include "party/dogs/Apc_Pet.h"

#include <algorithm>

#include "core/view/MainCamera.h"
#include "hud/UI_fire.h"
#include "party/Game_Pet.h"

COMPONENT(Apc_Pet);

namespace {

constexpr float kLeash = 10;       // in a fight it turns back beyond this
constexpr float kLeftBehind = 50;  // and in peace it catches up at once

bool isOnFoot() { return Game::User_Num == kHunter; }

}  // namespace

void Apc_Pet::fields(Fields& f) {
  Fighter::fields(f);
  f("turret", turret);
  f("guns", guns);
  f("bite", bite);
  f("Hitdian", Hitdian);
  f("Skill1_obj", Skill1_obj);
  f("Water_obj", Water_obj);
  f("Tip_map_player", Tip_map_player);
  f("Tip_map_pet", Tip_map_pet);
}

void Apc_Pet::prepare() {
  RoleAttributes& own = stats();
  own.Name = Game_Pet::Pet_Name;
  own.IsUseTip_On = own.IsImmune_Hit = own.IsNeutral = own.RemoveTeamHitInFiring = true;
}

// ---- every frame ----

void Apc_Pet::GetRoleAttributes() {
  Fighter::GetRoleAttributes();
  Game_Pet::Pet_v3 = object().place();
  stats().IsNeutral = true;  // an enemy that picks a fight takes this away
  if (Game::Pet_UseSee_on) Game::Player_State_Inaction = stats().State_Inaction;
}

void Apc_Pet::everySecond() {
  toPlayer_V3 = distance(object().place(), Game::Player_Pos);
  See_Num = (Game::Tank_Or_Human == 1 ? 6 : 8) + (Game::Boss_on ? 4 : 0);
  stats().Name = Game_Pet::Pet_Name;  // it is here before it is named
  bite.Atk = Game_Pet::Pet_Atk;
  for (Gun& gun : guns) {
    gun.Atk = Game_Pet::Pet_ArmsAtk;
    gun.interval = Game_Pet::gunInterval();
  }
}

// After a vehicle it runs until they touch.
void Apc_Pet::refreshSpeed() {
  Speed = MoveSpeed_rate * (!isOnFoot() ? 2 : Game::Safe_on ? 1 : Game_Pet::Pet_Speed);
  Near_value = !isOnFoot() ? 0 : Game::Safe_on ? 0.8f : 0.7f;
}

void Apc_Pet::alive() {
  const bool isStunned = stats().State_Inaction;
  if (isOnFoot() && Game::Pet_UseSee_on) endFinishedWalk();

  if (!Game::IsFire && toPlayer_V3 >= kLeftBehind && !isStunned) {
    Game::note("跟上", 1);
    appearAt(Game::Player_Pos);
  }
  if (Game_Pet::Apc_ComeBack_V3 != Game::Null_V3 && !Game_Pet::InTank_on && !Game_Pet::ReTurn_on)
    appearAt(std::exchange(Game_Pet::Apc_ComeBack_V3, Game::Null_V3));

  runFightClocks();
  if (Game_Pet::Pet_Value_ActionPower < 1 && Game_Pet::User_Pet_State_Num != Game_Pet::kFollow && !isStunned) {
    Game_Pet::User_Pet_State_Num = Game_Pet::kFollow;
    bark("汪！呜呜……");
  }
  if (std::exchange(stats().IsUseTip_Back, false)) answerTap();
}

void Apc_Pet::bark(const char* text) {
  UI_fire::Tip(UI_fire::Color_White, text, object().place(), 1);
  UI_fire::Say_Dog1_on = true;
}

void Apc_Pet::appearAt(Vec2 place) {
  object().place(place + Vec2{0.1f, 0.1f});
  toPlayer_V3 = 0;
  bark();
}

void Apc_Pet::answerTap() {
  if (Game::IsFire) return Game::note("战斗中，不要分心", 1);
  bark();
  MainCamera::LookAtSpeaker(object());
}

// ---- every step ----

void Apc_Pet::act() {
  if (Game::Pet_UseSee_on) return;
  chooseGoal();
  if (isEngaged())
    fight();
  else
    rest();
}

void Apc_Pet::always() {
  Tip_map_player->activate(Game::Pet_UseSee_on);
  Tip_map_pet->activate(!Game::Pet_UseSee_on);
  if (Game::Pet_UseSee_on) stayLinked();
  giveWay();
}

void Apc_Pet::chooseGoal() {
  if (Game_Pet::User_Pet_State_Num == Game_Pet::kFollow) {
    if (!Game::IsFire || !isOnFoot()) {
      Tag_v3_move = Game::Player_Pos;
    } else if (hasPassed(RollMove_timer, 5)) {
      const float room = clamp(15 - toPlayer_V3, 0, 15);
      Tag_v3_move = Game::Player_Pos + Vec2{randomFloat(0, room), randomFloat(0, room)};
    }
    return;
  }

  if (Back_on)
    Tag_v3_move = Game::Player_Pos;
  else if (Tag_obj)
    Tag_v3_move = Tag_obj->place();
  if ((toPlayer_V3 > kLeash) != Back_on && hasPassed(Back_timer, 2)) Back_on = !Back_on;
  if (hasPassed(Rot_temp_timer, 5)) {
    Rot_temp_timer = float(randomInt(0, 40)) / 10;
    Rot_temp = randomInt(0, 2);
  }
}

bool Apc_Pet::isEngaged() const { return Game::IsFire && Tag_v3_move != Game::Null_V3 && !Game::Safe_on; }

void Apc_Pet::rest() {
  if (Water_on)
    mark();
  else
    heel();
  turret.rest(*this);
}

void Apc_Pet::heel() {
  const float away = distance(object().place(), Game::Player_Pos);
  if (away > Near_value) {
    Rot_z = headingPastPlayer(object(), footprints.next(object(), Game::Player_Pos));
    if (!Firing) run(turnRate, Speed * std::min(away, 1.f));
  } else if (!Wait_on) {
    Game::Pet_UseSee_can = true;
    settle();
  }
  Water_on = hasPassed(Water_timer, 30);
}

void Apc_Pet::mark() {
  play("Mark");
  if (!hasPassed(Water_timer, 2)) return;
  play("Wait");
  Water_on = false;
  Water_timer = float(randomInt(-30, 0));
  bark();
  instantiate(*Water_obj, object().place(), object().angle());
}

void Apc_Pet::run(float rate, float speed) {
  turn(rate);
  advance(speed);
  play("Move");
  Wait_on = false;
}

void Apc_Pet::settle() {
  if (Wait_on || !hasPassed(Wait_cd, 1)) return;
  Wait_on = true;
  play("Wait");
}

// ---- contacts ----

void Apc_Pet::touching(Object& other) {
  if (stats().State_Inaction) return;
  snapAt(other);
  if (isOnFoot() && other.tag() == Tag::Player) Game::Pet_UseSee_can = true;

  const RoleAttributes* touched = other.find<RoleAttributes>();
  if (!touched || Game::Pet_UseSee_on) return;
  if (Game::Player_obj == other) {
    if (touched->IsMechanics && hasPassed(inTank_timer, 0.2f)) board();
  } else if (touched->IsCanRideUse && other.get<Collider>().contains(object().place())) {
    object().place(Game::Player_Pos);  // they have arrived just where the tank is parked
  }
}

void Apc_Pet::board() {
  Game::Pet_UseSee_can = true;
  bark("汪汪！");
  Game_Pet::User_Pet_State_Num = Game_Pet::kFollow;
  Game_Pet::ReTurn = Game_Pet::InTank_on = Game_Pet::ReTurn_on = true;
}
