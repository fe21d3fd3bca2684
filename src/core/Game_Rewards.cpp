// What a kill pays, and what is written down about it.
#include "core/Game.h"
#include "core/InitializeAds.h"
#include "core/SteamAchi.h"
#include "dialogue/FeederTask_all.h"
#include "engine/platform.h"
#include "hero/Player_1.h"
#include "hud/UI_fire.h"
#include "items/Game_Items.h"
#include "items/Player_Chassis.h"
#include "party/Game_Pet.h"
#include "vehicles/Player_RentTank.h"
#include "vehicles/Player_Ship.h"

namespace {

constexpr int kRegistrySlots = 1000;

// The renter's half and the player's are each cut to whole gold on their own. Returns what the tip says of it.
std::string shareWithRenter(int gold, float rate) {
  const int share = toInt(rate * float(gold));
  Game::GetGold(toInt((1 - rate) * float(gold)));
  secure().add("RentTank_RtScore", share);
  return share >= 1 ? join("（-", share, "）") : "";
}

const char* killCounterOf(int body) {
  switch (body) {
    case kOwnTank: return "Kill_Num";
    case kHunter: return "Hunter_KillNum";
    case kShip: return "Ship_KillNum";
    case kRentedTank: return "RentTank_Kill_Num";
    default: return nullptr;
  }
}

void registerKills(const std::string& name, int kills) {
  for (int slot = 0; slot < kRegistrySlots; ++slot) {
    const std::string key = join("Kill_NpcName_", slot);
    const std::string held = plain().getText(key);
    if (!held.empty() && held != name) continue;
    plain().setText(key, name);
    plain().setInt(join("Kill_NpcName_Value_", slot), kills);
    return;
  }
}

}  // namespace

void Game::Reward(int Exp, int Gold, Vec2 Pos) {
  std::string tip = join("EXP ", Exp, " GOLD ", Gold);
  switch (User_Num) {
    case kOwnTank:
      Player_Chassis::Save_Exp(Exp);
      GetGold(Gold);
      break;
    case kHunter:
      Player_1::Save_Exp(Exp);
      Game_Pet::Save_Exp(Exp);
      GetGold(Gold);
      break;
    case kShip:
      if (const auto& ship = Player_obj->get<Player_Ship>(); ship.ID == kRentedShipID) {
        tip += shareWithRenter(Gold, ship.Rate);
      } else {
        GetGold(Gold);
        tip = join("GOLD ", Gold);
      }
      break;
    case kRentedTank: tip += shareWithRenter(Gold, Player_RentTank_obj_Tag->get<Player_RentTank>().Rate); break;
    default: return;
  }
  UI_fire::Tip(UI_fire::Color_White, tip, Pos, 1);
}

void Game::GetGold(int Value) { secure().add("Gold", Value); }

void Game::SaveNpcDead(const std::string& NpcName, bool IsBoss) {
  if (const char* counter = killCounterOf(User_Num)) secure().add(counter, 1);
  registerKills(NpcName, plain().add("Kill_" + NpcName, 1));
  plain().add("TaskKill_" + NpcName, 1);
  if (IsBoss) {
    secure().add("Kill_Boss_All", 1);
    plain().add("TaskKill_Boss_All", 1);
    if (!platform::hasTouchScreen()) secure().setInt("Contribution_Steam_on", 1);  // an award for the desktop's players
    SteamAchi::Achievements(NpcName);
  }
  FeederTask_all::ReTurn = true;
}

void Game::Boss_SetKillTimer(const std::string& Name, int Boss_KillTimer) {
  const float seconds = float(Boss_KillTimer);
  const float best = plain().getFloat(Name + "_KillTimerBest");
  plain().setFloat(Name + "_KillTimerNow", seconds);
  if (seconds <= best || best == 0) plain().setFloat(Name + "_KillTimerBest", seconds);
}

void Game::Roll() {
  FeederTask_all::Temp_Value();
  RollValue = randomInt(0, 100);
  plain().setInt("Game_RollValue", RollValue);
}

void Game::Game_OpenADS(int /*Ads*/) {
  if (platform::isOnline()) InitializeAds::on = true;
}

void Game::Game_AdsGetReWard() { Game_Items::Ad_GetItems_on = true; }
