#include "areas/objects/Scene_Catch_obj.h"

#include <utility>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "hud/UI_fire.h"

COMPONENT(Scene_Catch_obj);

namespace {

bool isPlayersReach(const Contact& contact) { return Game::Player_obj == contact.object && !contact.solid(); }

}  // namespace

bool Scene_Catch_obj::isCandidate() const { return Game::IsScene_Catch_obj == object(); }

void Scene_Catch_obj::contactStay(const Contact& contact) {
  if (!isPlayersReach(contact) || Game::IsScene_Catch_on || on) return;
  if (Game::Player_HitInfo_Obj != object()) return letGo();
  if (!isCandidate() && CanCatchCD <= 0) offer(contact.object);
  if (!Add_Pos_obj) return;

  if (Game::IsScene_Catch_IsBeCatch)
    Add_Pos_obj->place(contact.object.place());
  else
    Add_Pos_obj->angle(contact.object.angle());
}

void Scene_Catch_obj::contactEnd(const Contact& contact) {
  if (isPlayersReach(contact) && !Game::IsScene_Catch_on && !on) letGo();
}

void Scene_Catch_obj::offer(Object& hunter) {
  letGo();
  const Body *load = dynamicBodyOf(object()), *bearer = hunter.find<Body>();
  const bool carried = load && bearer && load->mass <= bearer->mass;
  Game::IsScene_Catch_obj = object();
  Game::IsScene_Catch_IsBeCatch = !carried;
  Object &holder = carried ? hunter : object(), &held = carried ? object() : hunter;
  Add_Pos_obj = instantiate(engine::load("Prefabs/Add_Pos_obj"), held.place(), held.angle(), &holder);
}

void Scene_Catch_obj::lateFrame() {
  if (CanCatchCD > 0) CanCatchCD -= frameTime();
  if (!Add_Pos_obj) return;
  if (!isCandidate()) return letGo();  // thrown, or dropped by the world

  if (Game::IsScene_Catch_on) hold();
  if (on && !Game::IsScene_Catch_on) return letGo();
  if (!std::exchange(Delete_on, false)) return;
  letGo();
  destroy(*this);
}

void Scene_Catch_obj::hold() {
  on = true;
  if (!Game::IsScene_Catch_IsBeCatch) {
    object().pose(Add_Pos_obj->place(), Add_Pos_obj->angle());
    complain();
  } else if (Game::Player_obj) {
    Game::Player_obj->pose(Add_Pos_obj->place(), Add_Pos_obj->angle());
  }
  struggle();
}

void Scene_Catch_obj::complain() {
  if (BeCatchSay.empty() || !hasPassed(BeCatchSay_cd, 5)) return;
  BeCatchSay_cd = float(randomInt(-5, 0));
  if (const std::string& line = anyOf(BeCatchSay); !line.empty())
    UI_fire::Tip(UI_fire::Color_White, line, object().place(), 2);
}

void Scene_Catch_obj::struggle() {
  const RoleAttributes *own = statsOf(object()), *hunter = statsOf(Game::Player_obj);
  if (!own) return;
  if (Game::IsFire && object().tag() == Tag::Npc && hasPassed(CatchOut, 2) && oneIn(3)) {
    CanCatchCD = 1;
    return breakFree();
  }
  if (hunter &&
      (own->IsInLand != hunter->IsInLand || own->IsInSky != hunter->IsInSky || own->IsInWater != hunter->IsInWater))
    breakFree();
}

void Scene_Catch_obj::breakFree() {
  Game::IsScene_Catch_on = false;
  UI_fire::Tip(UI_fire::Color_White, "挣脱！", object().place(), 2);
}

void Scene_Catch_obj::letGo() {
  destroy(std::exchange(Add_Pos_obj, nullptr));
  if (isCandidate()) Game::IsScene_Catch_obj = nullptr;
  on = false;
}
