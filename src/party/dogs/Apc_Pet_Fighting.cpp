// The dog in a fight: at heel it only roams; attacking it bites five times, dashes past and comes round again;
// defending it circles. Under either order the guns on its back fire.
#include "party/Footprints.h"
#include "party/Game_Pet.h"
#include "party/dogs/Apc_Pet.h"

void Apc_Pet::fight() {
  const int order = Game_Pet::User_Pet_State_Num;
  const float toGoal = distance(object().place(), Tag_v3_move);
  if (order == Game_Pet::kFollow) toTag_V3 = toGoal;
  Rot_z = headingPastPlayer(object(), Tag_v3_move);
  if (order == Game_Pet::kDefend || Fire_Hit > Fire_HitMax) {
    const int veer = strafeAngle();
    Rot_z += aside(float(veer));
    if (veer == 60) Fire_Hit = 0;  // far enough for a new run
  }

  if (order == Game_Pet::kFollow) {
    if (toGoal > Near_value)
      run(turnRate, Speed);
    else
      settle();
    return turret.rest(*this);
  }
  const bool circles = (order == Game_Pet::kDefend && !Back_on) || Fire_Hit > Fire_HitMax;
  run(circles ? kCirclingRate : turnRate, Speed);
  if (!Skill1_on && !Firing && (hasPassed(Skill1_timer, 6) || Fire_Hit == Fire_HitMax)) dash();
  if (Tag_obj) shoot();
}

void Apc_Pet::dash() {
  ++Fire_Hit;
  leap(object().get<Body>().velocity + object().up() * 2);
  Skill1_obj->activate(Skill1_on = true);
  Skill1_timer = float(randomInt(0, 50)) / 10;
}

void Apc_Pet::shoot() {
  Tag_V3 = Tag_obj->place();
  turret.aim(*this);
  for (Gun& gun : guns)
    if (gun.bearsOn(Tag_V3 - object().place())) work(gun);
}

void Apc_Pet::snapAt(Object& other) {
  if (!Game::IsFire || Firing || Back_on || Game::Pet_UseSee_on) return;
  if (Game_Pet::User_Pet_State_Num != Game_Pet::kAttack || Tag_obj != other || other.tag() != Tag::Npc) return;
  if (!pointsAtTarget(object(), 30)) return;
  Firing = true;
  bite.release(shooter(), *Hitdian);
  ++Fire_Hit;
}

void Apc_Pet::runFightClocks() {
  expire(Firing, Firing_timer, 1.5f - 0.08f * float(Game_Pet::Pet_State));
  if (!Skill1_on || !hasPassed(Skill1_timer, 0.5f)) return;
  Skill1_obj->activate(Skill1_on = false);
  play("Wait");
}
