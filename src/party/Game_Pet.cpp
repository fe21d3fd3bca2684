#include "party/Game_Pet.h"

#include "core/Game.h"
#include "core/Pacing.h"
#include "dialogue/Vocabulary.h"
#include "hud/UI_fire.h"
#include "menus/popups/UI_3Jqv_ReName.h"

COMPONENT(Game_Pet);

namespace {

constexpr int kTopLevel = 10;
constexpr const char* kConditions[] = {"虚弱", "低落", "一般", "不错", "兴奋"};
constexpr const char* kRareIdleLines[] = {"呼呼……", "望着你……", "警惕着什么"};

// What anybody may change, and every recompute saves.
struct Kept {
  const char* key;
  int& value;
  int atFirst = 0;
};
const Kept kKept[] = {
    {"Pet_State", Game_Pet::Pet_State, 3},
    {"Pet_Value_ActionPower", Game_Pet::Pet_Value_ActionPower, 100},
    {"Pet_Value_LikePower", Game_Pet::Pet_Value_LikePower, 50},
    {"Pet_Skin", Game_Pet::Pet_Skin},
    {"Pet_ZB_Head_Num", Game_Pet::Pet_ZB_Head_Num},
    {"Pet_ZB_Arms_Num", Game_Pet::Pet_ZB_Arms_Num},
    {"Pet_ZB_Body_Num", Game_Pet::Pet_ZB_Body_Num},
    {"Pet_ZB_Claw_Num", Game_Pet::Pet_ZB_Claw_Num},
};

void giveDog(const script::Call&) {
  Game_Pet::User_Pet_Num = 1;
  plain().setInt("User_Pet_Num", 1);
  Game_Pet::InTank_on = false;
  Game_Pet::ReTurn = Game_Pet::ReTurn_on = true;
}

const script::Effects effects{{"giveDog", {}, giveDog}};
const script::Questions questions{
    {"dogHasOrders", {}, [](const script::Call&) { return Game_Pet::User_Pet_State_Num != Game_Pet::kFollow; }}};

}  // namespace

void Game_Pet::fields(Fields& f) {
  f("Apc_Pet_1_obj", Apc_Pet_1_obj);
  f("Apc_Pet_1_SitTank_obj", Apc_Pet_1_SitTank_obj);
}

void Game_Pet::started() {
  User_Pet_Num = plain().getInt("User_Pet_Num");
  ReTurn = ReTurn_on = true;
  Apc_ComeBack_V3 = Game::Null_V3;
  if (User_Pet_Num == 0) return;
  load();
  InTank_on = plain().getInt("User_Num") != kHunter;
}

void Game_Pet::load() {
  isLoaded = ReTurn = true;
  Pet_Name = secure().getText("Pet_Name");
  Pet_iconName = "Npc_1001";
  Pet_See_Value = 40;
  Pet_Lv = plain().getInt("Pet_Lv", 1);
  Pet_Exp = plain().getInt("Pet_Exp");
  Pet_Dead = plain().getInt("Pet_Dead", 1);
  for (const Kept& kept : kKept) kept.value = plain().getInt(kept.key, kept.atFirst);
}

void Game_Pet::lateFrame() {
  const bool isOwned = User_Pet_Num != 0;
  if (isOwned && !isLoaded) load();  // it has just been given
  if (isOwned && Pet_Name.empty() && !UI_3Jqv_ReName::on) {
    UI_3Jqv_ReName::on = true;
    UI_3Jqv_ReName::Num = UI_3Jqv_ReName::kPet;
  }
  if (std::exchange(ReTurn_on, false)) makeBodies();
  if (!isOwned) return;

  if (hasPassed(timer, 3) || ReTurn) recompute();
  if (Game::User_Num == kHunter) return;
  Apc_ComeBack_V3 = Game::Null_V3;
  InTank_on = true;
}

void Game_Pet::recompute() {
  ReTurn = false;
  timer = 0;
  Pet_Lv = clamp(plain().getInt("Pet_Lv", 1), 1, kTopLevel);
  Pet_ExpNext = Pet_Lv * Pet_Lv * Pet_Lv * Pet_Lv * 150 + 1350;
  if (Pet_Exp >= Pet_ExpNext && Pet_Lv < kTopLevel) Save_Exp(0);

  Pet_State = clamp(Pet_State, 1, 5);
  Pet_StateString = kConditions[Pet_State - 1];
  const float form = float(Pet_State) / 5 + 1;
  Pet_Atk = toInt(form * float(Pet_Lv * 16 + 30));
  Pet_ArmsAtk = toInt(form * float(Pet_Lv * 5 + 10));
  Pet_Value_ActionPowerMax = toInt(form * float(Pet_Lv * 10 + 70));
  Pet_Speed = form;

  const bool isWorking = User_Pet_State_Num != kFollow && Game::User_Num == kHunter && Game::IsFire;
  const int gain = isWorking ? -1 : 1;
  Pet_Value_ActionPower = clamp(Pet_Value_ActionPower, -gain, Pet_Value_ActionPowerMax - gain) + gain;
  Pet_Value_LikePower = clamp(Pet_Value_LikePower, 0, 100);
  const int roll = randomInt(0, 10);
  Pet_Say = roll < std::ssize(kRareIdleLines) ? kRareIdleLines[roll] : "摇着尾巴";
  for (const Kept& kept : kKept) plain().setInt(kept.key, kept.value);
}

void Game_Pet::makeBodies() {
  destroy(std::exchange(Pet_obj_Tag, nullptr));
  destroy(std::exchange(Pet_Sit_obj_Tag, nullptr));
  plain().setInt("User_Pet_Num", User_Pet_Num);
  if (Game::User_OnlyOne && Game::User_Num != kShip) return;  // a ship always sails alone, but for the dog

  if (Game::inTank() || Game::User_Num == kShip) {
    User_Pet_State_Num = kFollow;
    Apc_ComeBack_V3 = Game::Null_V3;
  }
  if (User_Pet_Num == 0) return;
  if (Game::User_Num == kHunter && Game::Player_human_obj_Tag) {
    InTank_on = false;
    // Where the hunter is this very frame: he may just have climbed out of a tank.
    Pet_obj_Tag = instantiate(*Apc_Pet_1_obj, Game::Player_human_obj_Tag->place());
  }
  if (Pet_obj_Tag || Game::User_Num == kShip || Game::User_Num == kRentedTank)
    Pet_Sit_obj_Tag = instantiate(*Apc_Pet_1_SitTank_obj, Game::Null_V3);
}

bool Game_Pet::barksAt(const Object& listener) {
  if (!Game::Pet_UseSee_on) return false;
  UI_fire::Tip(UI_fire::Color_White, "？", listener.place(), 2);
  UI_fire::Tip(UI_fire::Color_White, "汪！", Pet_v3, 2);
  UI_fire::Say_Dog1_on = true;
  return true;
}

void Game_Pet::Save_Exp(int Value) {
  if (User_Pet_Num == 0) return;
  plain().add("Pet_Exp", Value);
  Pet_Exp = plain().getInt("Pet_Exp");
  if (Pet_Exp < Pet_ExpNext || Pet_Lv >= kTopLevel) return;
  // The threshold is that of the old level until the recompute, so a second kill in this frame must wait for it.
  if (Value != 0 && ReTurn) return;
  plain().setInt("Pet_Exp", Pet_Exp -= Pet_ExpNext);
  plain().setInt("Pet_Lv", ++Pet_Lv);
  ReTurn = true;
}
