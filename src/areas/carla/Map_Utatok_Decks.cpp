// What happens on the decks of the sand ship.
#include <utility>

#include "areas/carla/Map_Utatok.h"
#include "areas/objects/Fittings.h"
#include "areas/objects/Map_Apc_Open.h"
#include "combat/hit/Hit_Obj.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/view/ShakeCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/Npc_all.h"
#include "engine/sound.h"
#include "party/Game_Team.h"

namespace {

constexpr const char* kGangway = "OutDian_Scene_CarlaDesert4_To_Utatok1F";
constexpr float kPulseSeconds = 3, kDismountSeconds = 5;

enum Talk : int { kAmbush = 100260, kTheLeaderStops = 100261, kScolding = 100265, kDuelBegins = 100274, kDuelIsWon };

void reach(Map_Utatok::Stage next) { plain().setInt(Map_Utatok::kQuest, next); }

void permitFighting(bool permitted) {
  Game::Safe_on = !permitted;
  Game::HumanFight_on = permitted;
}

void summon(Ref<Object>& fighter, const UnitSlot& unit, const Object& post) {
  if (!fighter) fighter = instantiate(*unit, post.place(), post.angle());
}

// Somebody who still sits in his vehicle has to get out of it.
void throwOutOfVehicle() {
  const Ref<Object>& drawn = Game_Team::Apc[randomInt(1, int(Game_Team::Apc.size()))];
  if (const RoleAttributes* member = statsOf(drawn); member && member->IsMechanics)
    Game_Team::TankOffApcInFire(member->ID, drawn->place());
}

// A track of the ship, which stands still as long as the ship waits for the player.
class RunsWithTheShip : public Component {
 public:
  void lateFrame() override {
    const bool stands = Map_Utatok::isWaiting();
    object().get<Animator>().speed = stands ? 0 : 1;
    object().get<Sound>().mute = stands;
  }
};
COMPONENT(RunsWithTheShip);

}  // namespace

void Map_Utatok::deckFields(Fields& f) {
  f("Door_Device_obj1", Door_Device_obj1);
  f("Door_Device_obj2", Door_Device_obj2);
  f("Door_Device_obj3", Door_Device_obj3);
  f("Box_1F_obj", Box_1F_obj);
  f("Debuff_Emp_obj", Debuff_Emp_obj);
  f("Npc_Mesko_pos", Npc_Mesko_pos);
  f("Npc_Elon_pos", Npc_Elon_pos);
  f("Apc_Mesko_obj", Apc_Mesko_obj);
  f("Apc_Elon_obj", Apc_Elon_obj);
  f("Apc_Maga_obj", Apc_Maga_obj);
  f("Npc_Maga_pos", Npc_Maga_pos);
  f("Door_obj", Door_obj);
  f("Apc_all", Apc_all);
  f("Player_pos", Player_pos);
}

void Map_Utatok::validateDeck(Problems& problems) {
  if (Num == GroundFloor) {
    problems.require(Door_Device_obj1 && Door_Device_obj2 && Door_Device_obj3, "the ground floor needs three panels");
    problems.require(Npc_Mesko_pos && Npc_Elon_pos, "the ground floor needs places for the ambush");
    problems.require(Debuff_Emp_obj && Debuff_Emp_obj->find<Hit_Obj>(), "the ground floor needs a pulse");
  }
  if (Num == DuelDeck)
    problems.require(Npc_Maga_pos && Player_pos && !Door_obj.empty(), "the duel needs two places, and exits to close");
}

void Map_Utatok::enterDeck() {
  if (Num == GroundFloor) return enterGroundFloor();
  if (Num == ManagementRoom && stage() == CalledUpstairs) UI_NpcSay::Say(kScolding);
  if (Num == DuelDeck && stage() == Duel) beginDuel();
}

void Map_Utatok::watchDeck() {
  if (Num == GroundFloor) return watchGroundFloor();
  for (const Ref<Object>& friendly : {Apc_Mesko_obj, Apc_Elon_obj, Apc_Maga_obj}) showIfSet(friendly, Apc_Show);
  if (stage() == Duel && Npc_Maga_on && !Npc_Maga_obj) endDuel();
}

// ---- the ground floor ----

void Map_Utatok::enterGroundFloor() {
  defend(false);
  if (stage() == Hunted) reach(Ambushed);
  if (stage() == Ambushed && Game::TagOutDian_ID == kGangway) ambush();
  if (stage() >= Unlocked) openBulkhead();  // he is a guest from now on
}

void Map_Utatok::ambush() {
  UI_NpcSay::Say(kAmbush);
  permitFighting(true);
  summon(Npc_Mesko_obj, Npc_all::Npc_Mesko, *Npc_Mesko_pos);
  summon(Npc_Elon_obj, Npc_all::Npc_Elon, *Npc_Elon_pos);
  isAmbushed = true;
  defend(true);
}

// No panel works while the deck is fought over.
void Map_Utatok::defend(bool on) const {
  for (const Ref<Scene_Device>& panel : {Door_Device_obj1, Door_Device_obj2, Door_Device_obj3}) panel->Is_on = !on;
  showIfSet(Box_1F_obj, on);
}

void Map_Utatok::openBulkhead() const {
  for (int number = 0; number <= Scene_Device::kMostSwitches; ++number) Door_Device_obj2->setSwitch(number, false);
  Door_Device_obj2->Check_on = true;
}

void Map_Utatok::watchGroundFloor() {
  if (stage() == CalledUpstairs && !std::exchange(Door_Device_obj2_autoOpen, true)) openBulkhead();
  if (stage() != Ambushed) return;
  pulse();
  if (isAmbushed && !Npc_Mesko_obj && !Npc_Elon_obj) endAmbush();
}

// While the field lasts, one companion after the other is thrown out of his vehicle.
void Map_Utatok::pulse() {
  if (Debuff_Emp_objTag) {
    if (!hasPassed(TeamTankOff_timer, kDismountSeconds)) return;
    TeamTankOff_timer = float(randomInt(0, 3));
    return throwOutOfVehicle();
  }
  if (!hasPassed(Debuff_Emp_UseTimer, kPulseSeconds)) return;
  Debuff_Emp_objTag = instantiate(*Debuff_Emp_obj, object().place(), object().angle());
  auto& field = Debuff_Emp_objTag->get<Hit_Obj>();
  field.Input({}, Side::All, {}, true, 0, 0, false, false, false, 0);
  field.Fixed_TimerMax = 3;
  field.Debuff_Emp_timer = 3;
  field.Debuff_Emp_IsAbs = true;
}

void Map_Utatok::endAmbush() {
  isAmbushed = false;
  reach(Unlocked);
  Map_Apc_Open::ReTurn = true;  // the leader is there when she is first heard
  permitFighting(false);
  UI_NpcSay::Say(kTheLeaderStops);
  ShakeCamera::tremble(30);
  defend(false);
  destroy(Debuff_Emp_objTag);
  openBulkhead();
}

// ---- the duel ----

void Map_Utatok::beginDuel() {
  UI_NpcSay::Say(kDuelBegins);
  showIfSet(Apc_all, false);
  Game::User_OnlyOne_State(true);
  permitFighting(true);
  summon(Npc_Maga_obj, Npc_all::Npc_Boss_Maga, *Npc_Maga_pos);
  Npc_Maga_on = true;
  closeExits(true);
}

void Map_Utatok::endDuel() {
  Npc_Maga_on = false;
  reach(DuelWon);
  if (Game::Player_obj) Game::Player_obj->pose(Player_pos->place(), Player_pos->angle());
  showIfSet(Apc_all, true);
  Game::User_OnlyOne_State(false);
  permitFighting(false);
  UI_NpcSay::Say(kDuelIsWon);
  closeExits(false);
}

void Map_Utatok::closeExits(bool closed) const {
  for (const Ref<PlayerInTown>& exit : Door_obj) exit->IsClose = closed;
}

// However the player has left the deck, his party may come back to him.
void Map_Utatok::leaveDeck() {
  if (std::exchange(Npc_Maga_on, false)) Game::User_OnlyOne_State(false);
}
