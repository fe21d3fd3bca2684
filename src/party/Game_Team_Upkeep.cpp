// Keeps the team's bodies in step with its keys, and its members in the mood that the player has earned.
#include "combat/aim/Find_TagObj.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Locations.h"
#include "core/Pacing.h"
#include "core/randomOffset.h"
#include "hud/UI_fire.h"
#include "hud/buttons/UI_button_move.h"
#include "items/Game_Items.h"
#include "items/UseTarget.h"
#include "party/Footprints.h"
#include "party/Game_Team.h"
#include "party/Game_TeamEmail.h"
#include "party/allies/Apc_Slave.h"

namespace {

constexpr int kLouis = 1;
constexpr float kAutoSkillSeconds = 30, kAutoSkillReach = 10;

// Within so many tenths of a unit, and turned as the player is.
void putNear(const Ref<Object>& body, Vec2 point, int tenths) {
  if (!body) return;
  const Vec2 offset = randomOffset(tenths);
  body->pose(point + offset / 10, Game::Player_obj->angle());
}

bool isAppalled(const Game_Team::Hunter::Conscience& by) {
  const int goodness = secure().getInt("Hunter_GaE");
  return goodness + randomInt(by.from, by.below) < by.least || goodness - randomInt(by.from, by.below) > by.most;
}

void goHome(const RoleAttributes& member, const char* why) {
  Game::note(member.Name + why);
  UI_fire::Say_error_on = true;
  Game_Team::RelieveApc(member.ID, false);
}

}  // namespace

void Game_Team::created() {
  GetTeamApc_View();
  countMembers();
  FeelCheck_Timer = float(randomInt(0, 30));
  Apc_ComeBack_V3 = Game::Null_V3;
  Apc_ComeBack_Name.clear();
  SkillUse_ID = 0;
  ReTurn = true;
}

void Game_Team::lateFrame() {
  if (UI_fire::UI_open) {
    SetMovePos_obj = nullptr;  // or the world would stand still when the menu closes
    return;
  }
  if (Game::Player_obj) {
    returnToVehicles();
    if (std::exchange(ReTurn, false)) rebuild();
    placeTeam();
    placeNewcomer();
    Footprints::leave(Game::Player_obj->place());
  }
  // Chosen behind the curtain, he would hold up the next area.
  if (SetMovePos_obj &&
      (UI_fire::ToNextScene_heidi_on || !SetMovePos_obj->isActive() || SetMovePos_obj->place().x > 9999))
    SetMovePos_obj = nullptr;
  for (Ref<Object>& body : Apc)
    if (body && !body->isActive()) body = nullptr;
  callSkillByItself();
  if (hasPassed(ReTurnApcHave_Timer, 1)) unlockHunters();
  checkFeelings();
}

void Game_Team::returnToVehicles() {
  if (Game::Tank_Or_Human != 0 || plain().getInt("Now_TankOrHuman") != 1) return;
  if (!playerIsVehicle()) return;
  const int boarder = plain().getInt("save_Ship_PlayerIn");
  if (Game::User_Num == kShip && boarder != kOwnTank && boarder != kRentedTank) return;
  plain().setInt("Now_TankOrHuman", 0);
  Apc_ComeBack_V3 = Game::Player_Pos;
  ReTurn = true;
}

void Game_Team::rebuild() {
  ReadApcName();
  countMembers();
  Email_List = {};
  Email_ListMax = 0;
  const bool staysBehind = Game::IsInDream_on || Game::User_OnlyOne;
  for (int row = 0; row < ListMax; ++row) {
    // An old body keeps its slot for the new one, until the frame ends.
    destroy(std::exchange(Static_Team_Apc_obj[row], nullptr));
    destroy(std::exchange(Static_Team_ApcTank_obj[row], nullptr));
    const std::string& id = Team_ApcID[row];
    if (const Hunter* member = hunter(id); member && isHired(id) && !staysBehind) makeBodies(row, *member);
    if (Game_TeamEmail::isContact(id)) Email_List[Email_ListMax++] = id;
  }
  unlockHunters();
  Get_Slave();
  ReTurnCD = 1;
  Game::GC_ReTurn_on = true;
}

void Game_Team::makeBodies(int row, const Hunter& hunter) {
  const Object *foot = findTemplate(hunter.Team_Apc_obj), *vehicle = findTemplate(hunter.Team_ApcTank_obj);
  if (!foot || !vehicle) return;
  Static_Team_Apc_obj[row] = instantiate(*foot, Game::Player_Pos);
  Static_Team_ApcTank_obj[row] = instantiate(*vehicle, Game::Player_Pos);

  const bool vehiclesAreAway = Game::Tank_Or_Human != 0 || plain().getInt("Now_TankOrHuman") != 0;
  if (vehiclesAreAway) plain().setInt("Now_TankOrHuman", 1);
  const bool onFoot = vehiclesAreAway || plain().getInt(key(hunter.id, "TankOff")) != 0 ||
                      plain().getInt(key(hunter.id, "TankOver")) != 0;
  (onFoot ? Static_Team_ApcTank_obj : Static_Team_Apc_obj)[row]->activate(false);
  SetTeam(*(onFoot ? Static_Team_Apc_obj : Static_Team_ApcTank_obj)[row], true);
}

void Game_Team::unlockHunters() {
  for (const Hunter& each : hunters()) {
    if (plain().getInt(key(each.id, "Have")) != 0 || plain().getInt(each.unlockedBy) < each.unlockedAt) continue;
    plain().setInt(key(each.id, "Have"), 1);
    plain().setInt(key(each.id, "feel"), each.feel);
    ReadApcName();
  }
}

void Game_Team::placeTeam() {
  if (Apc_ComeBack_V3 == Game::Null_V3) return;
  const Vec2 point = std::exchange(Apc_ComeBack_V3, Game::Null_V3);
  for (const Ref<Object>& body : {Apc[1], Apc[2], Apc[3]}) putNear(body, point, 5);
  for (const Ref<Object>& body : {Apc_SlaveGirl, Apc_SlaveBoy})
    if (body && !body->get<Apc_Slave>().IsDisable) putNear(body, point, 5);
  Footprints::wipe();
}

void Game_Team::placeNewcomer() {
  if (Apc_ComeBack_Name.empty()) return;
  const Ref<Object>& body = Apc[slotOf(rowOf(Apc_ComeBack_Name))];
  if (!body) return;
  const Object* entrance = Apc_ComeBack_Name_IsNear ? nullptr : findTemplate(arrivalPath(Game::TagOutDian_ID));
  if (entrance) body->place(entrance->place());
  // From there he would not find his way round a wall.
  if (!entrance || !isWayFree(*body, Game::Player_Pos)) putNear(body, Game::Player_Pos, 3);
  Apc_ComeBack_Name.clear();
  Apc_ComeBack_Name_IsNear = false;
}

void Game_Team::callSkillByItself() {
  if (!Game::IsFire || Game::Safe_on || !hasPassed(Auto_Skill_timer, kAutoSkillSeconds)) return;
  for (const Ref<Object>& body : Apc) {
    RoleAttributes* member = statsOf(body);
    const auto* finder = member ? body->find<Find_TagObj>() : nullptr;
    if (!finder || !member->Skill_Ready || finder->ToTag_obj_distance > kAutoSkillReach) continue;
    member->Skill_Use = true;
    // Nobody taps a place for her missile strike.
    if (member->ApcID == kLouis && member->IsMechanics && !Game::InSide_on && finder->Tag_obj)
      UI_button_move::TagSkill_v3 = finder->Tag_obj->place();
    return;
  }
}

// About once a minute one of them thinks it over: he leaves, has a present, or takes his wreck home.
void Game_Team::checkFeelings() {
  if (Game::IsInDream_on || Game::ActionStop || Game::User_OnlyOne || Game::InShip_on) return;
  if (Game::IsFire) {
    FeelCheck_Timer = 0;
    return;
  }
  if (!hasPassed(FeelCheck_Timer, 60)) return;
  FeelCheck_Timer = float(randomInt(-10, 10));

  const RoleAttributes* member = statsOf(Apc[randomInt(1, kMostMembers + 1)]);
  const Hunter* who = member ? hunter(member->ID) : nullptr;
  if (!who || member->State_Inaction || member->IsUsing || !isHired(who->id)) return;

  // One who has only come along for a single fight does not know the hunter yet, and stays for it.
  const bool isAcquainted = plain().getInt(key(who->id, "Have")) != 0;
  const int feel = plain().getInt(key(who->id, "feel"));
  if (isAcquainted && (feel <= 100 - randomInt(80, 95) || isAppalled(who->conscience))) {
    if (!Game::InSide_on) goHome(*member, "不高兴地离开了");
    return;
  }
  if (feel > 99 - randomInt(0, 20)) {
    Game_Items::Get_Items(who->gift, 1, false);
    Game::note(join(member->Name, "送给了你一个", Game_Items::nameOf(who->gift)));
  }
  if (plain().getInt(key(who->id, "TankOver")) != 1) return;
  goHome(*member, "载具受损！");
  if (Game_TeamEmail::isContact(who->id))
    Game_TeamEmail::SendMessage(who->id, Game_TeamEmail::kReceived, who->farewell);
}
