// What conversations, towns, events and the companions themselves ask of the team.
#include <algorithm>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "enemies/Npc_all.h"
#include "hud/UI_fire.h"
#include "party/Game_Pet.h"
#include "party/Game_Team.h"
#include "party/Game_TeamEmail.h"
#include "party/companions/Companion.h"

namespace {

constexpr int kNoVehicle = 999;

int stored(const std::string& id, const char* what) { return plain().getInt(Game_Team::key(id, what)); }
void store(const std::string& id, const char* what, int value) { plain().setInt(Game_Team::key(id, what), value); }

bool vehiclesAreAway() { return plain().getInt("Now_TankOrHuman") != 0; }

void restoreBodies(const std::string& id) {
  store(id, "Hp", Game_Team::kFullHealth);
  store(id, "TankHp", Game_Team::kFullHealth);
  store(id, "TankOver", 0);
}

// A wreck cannot be boarded, which is said at that place.
bool board(const std::string& id, Vec2 place) {
  if (stored(id, "TankOver") != 0) {
    UI_fire::Tip(UI_fire::Color_White, "战车受损！", place, 2);
    return false;
  }
  store(id, "TankOff", 0);
  return true;
}

void missVehicles() {
  if (Game_Team::Apc_ComeBack_Max > 0) Game::note("战车并不在这里");
}

void orderAll(bool aboard) {
  for (const Ref<Object>& body : Game_Team::Apc) {
    const RoleAttributes* member = statsOf(body);
    if (!member) continue;
    if (aboard) {
      board(member->ID, body->place());
    } else {
      store(member->ID, "TankOff", 1);
      UI_fire::Tip(UI_fire::Color_White, "下车", body->place(), 2);
    }
  }
  Game::note(aboard ? "全体上车" : "全体下车");
}

struct Syllables {
  std::string anybody, women;

  void fields(Fields& f) {
    f.required("anybody", anybody);
    f.required("women", women);
  }
};

}  // namespace

void Game_Team::countMembers() { Apc_ComeBack_Max = int(std::ranges::count_if(hunters(), isHired, &Hunter::id)); }

void Game_Team::gatherAtPlayer() {
  if (Apc_ComeBack_V3 == Game::Null_V3) Apc_ComeBack_V3 = Game::Player_Pos;
}

bool Game_Team::GetApc(const std::string& Name, bool IsNear) {
  countMembers();
  if (Name.empty() || Game::InShip_on || stored(Name, "on") != 0 || Apc_ComeBack_Max >= kMostMembers) return false;
  store(Name, "on", 1);
  restoreBodies(Name);
  countMembers();
  if (stored(Name, "Have") == 1) Game_TeamEmail::GetEmail(Name);
  UI_fire::Say_inTeam_on = ReTurn = true;
  Apc_ComeBack_Name = Name;
  Apc_ComeBack_Name_IsNear = IsNear;
  return true;
}

void Game_Team::RelieveApc(const std::string& Name, bool ComeBack) {
  if (Name.empty() || Game::InShip_on) return;
  if (Name == "All") {
    for (const std::string& id : Team_ApcID) RelieveApc(id, false);
    return;
  }
  dismiss(Name);
  if (!ComeBack) return;
  ReTurn = true;
  Apc_ComeBack_V3 = Game::Player_Pos;
}

void Game_Team::dismiss(const std::string& Name) {
  store(Name, "on", 0);
  restoreBodies(Name);
  countMembers();
  if (Apc_ComeBack_Name == Name) Apc_ComeBack_Name.clear();
  const int slot = slotOf(rowOf(Name));
  if (slot == 0) return;
  const Ref<Object> body = std::exchange(Apc[slot], nullptr);
  body->place(Game::Null_V3);
  body->activate(false);
  GetTankSize();
  ReTurnCD = 1;
}

void Game_Team::TankOffApc(const std::string& Name) {
  if (Name.empty()) return;
  if (vehiclesAreAway()) {
    missVehicles();
  } else if (Name == "AllUp" || Name == "AllDown") {
    orderAll(Name == "AllUp");
  } else if (stored(Name, "TankOff") != 0) {
    board(Name, Game::Player_Pos);
  } else {
    store(Name, "TankOff", 1);
  }
  UI_fire::Say_closedoor_on = ReTurn = true;
  gatherAtPlayer();
}

void Game_Team::changeForm(const std::string& Name, bool onFoot, Vec2 Pos) {
  UI_fire::Say_closedoor_on = true;
  const int row = rowOf(Name);
  if (row < 0 || !isHired(Name)) return;
  Ref<Object> from = Static_Team_Apc_obj[row], to = Static_Team_ApcTank_obj[row];
  if (onFoot) std::swap(from, to);
  if (from) from->activate(false);
  if (!to) return;
  to->place(Pos);
  to->activate(true);
  SetTeam(*to, false);
}

void Game_Team::TankOffApcInFire(const std::string& Name, Vec2 Pos) {
  if (Name.empty()) return;
  SetMovePos_obj = nullptr;
  if (vehiclesAreAway()) {
    missVehicles();
  } else if (stored(Name, "TankOff") == 0) {
    store(Name, "TankOff", 1);
    changeForm(Name, true, Pos);
  } else if (board(Name, Game::Player_Pos)) {
    changeForm(Name, false, Pos);
  }
}

void Game_Team::TankOver(const std::string& Name, Vec2 Pos) {
  if (Name.empty() || stored(Name, "TankOff") != 0) return;
  store(Name, "TankOff", 1);
  store(Name, "TankOver", 1);
  store(Name, "TankHp", kFullHealth);
  changeForm(Name, true, Pos);
}

void Game_Team::SetTeam(Object& Obj, bool ComeBack) {
  auto& member = Obj.get<RoleAttributes>();
  // The first free slot, unless his own comes before it: the team closes up behind one who has left.
  const int own = slotOf(member.ApcID);
  if (own != 0) Apc[own] = nullptr;
  if (const auto free = std::find(Apc.begin() + 1, Apc.end(), nullptr); free != Apc.end()) {
    *free = Obj;
    member.ClearBuff();
  }
  GetTankSize();
  if (ComeBack) gatherAtPlayer();
  ReTurnCD = 1;
}

void Game_Team::GetTankSize() {
  for (int slot = 1; slot <= kMostMembers; ++slot) {
    const RoleAttributes* member = statsOf(Apc[slot]);
    const RoleAttributes* vehicle = member ? statsOf(Static_Team_ApcTank_obj.at(member->ApcID)) : nullptr;
    Apc_TankSize[slot] = vehicle ? vehicle->BodySize : kNoVehicle;
  }
}

void Game_Team::Feel(const std::string& Name, int Value) {
  if (Name == "Verdict") return Feel("Luka", Value);
  if (Name == "Grey")
    for (const Hunter& each : hunters()) Feel(each.id, Value);

  const Hunter* who = hunter(Name);
  if (!who || Value == 0 || stored(Name, "Have") != 1) return;
  if (isHired(Name))
    UI_fire::Tip(Value > 0 ? UI_fire::Color_Green : UI_fire::Color_Red,
                 join(who->name, " 好感度 ", Value > 0 ? "+" : "", Value), Game::Player_Pos, 1);
  store(Name, "feel", int(clamp(std::int64_t(stored(Name, "feel")) + Value, 0, 100)));
}

void Game_Team::TeamHpUp(float RateValue) {
  const auto share = [&](const RoleAttributes& of) { return toInt(float(of.Hp_max) * RateValue); };
  for (const Ref<Object>& body : Apc) {
    RoleAttributes* member = statsOf(body);
    if (!member) continue;
    member->ClearBuff();
    member->Hp = std::min(member->Hp + share(*member), member->Hp_max);
    store(member->ID, member->IsMechanics ? "TankHp" : "Hp", member->Hp);
  }
  for (const Ref<Object>& body : {Apc_SlaveGirl, Apc_SlaveBoy}) {
    RoleAttributes* follower = statsOf(body);
    if (!follower) continue;
    follower->ClearBuff();
    follower->HpUp(share(*follower));
  }
}

void Game_Team::SetTeam_IsImmune_Hit(bool on) {
  for (const Ref<Object>& body :
       {Game::Player_obj, Game_Pet::Pet_obj_Tag, Apc[1], Apc[2], Apc[3], Apc_SlaveGirl, Apc_SlaveBoy}) {
    RoleAttributes* stats = statsOf(body);
    if (!stats) continue;
    stats->IsImmune_Hit = on;
    if (auto* companion = body->find<Companion>()) companion->isProtected = on;
  }
}

void Game_Team::Set_SlaveName(const std::string& ID, int Sex) {
  constexpr int kBytes = 3;  // of a syllable
  static const auto table = readTable<Syllables>("tables/follower_names");
  const std::string syllables = Sex == 0 ? table.anybody + table.women : table.anybody;
  std::string name;
  for (int left = randomInt(2, 5); left > 0; --left)
    name += syllables.substr(kBytes * randomInt(0, int(syllables.size()) / kBytes), kBytes);
  plain().setText(ID + "_Name", name);
  store(ID, "Hp", kMostCount);
}

void Game_Team::Get_Slave() {
  const auto bring = [](const std::string& id, const UnitSlot& unit, Ref<Object>& body) {
    if (body || plain().getInt(id + "_Have") != 1 || plain().getText(id + "_Name").empty()) return;
    body = instantiate(*unit, Game::Null_V3);
  };
  bring("SlaveGirl", Npc_all::Apc_SlaveGirl, Apc_SlaveGirl);
  bring("SlaveBoy", Npc_all::Apc_SlaveBoy, Apc_SlaveBoy);
}
