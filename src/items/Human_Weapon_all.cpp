#include "items/Human_Weapon_all.h"

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "core/Game_ToScene.h"
#include "core/Locations.h"
#include "hero/Player_1.h"
#include "hero/ZB_Player_1_SecondaryWeapon_1.h"
#include "hero/ZB_Player_1_Weapon_5.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Catalogue.h"
#include "items/Finds.h"
#include "items/Game_Items.h"
#include "menus/UI_2Jqv.h"
#include "party/Game_Team.h"

COMPONENT(Human_Weapon_all);

namespace {

constexpr int kGoldForSecondCopy = 10000;
const std::string kNotNow = "暂时无法使用";
const std::string kWasEmpty = "-";

std::string slotKey(int slot) { return join("HumanWeapon5_SetList_", slot); }
// What the slot held before the try-out; empty while it is unchanged.
std::string recordKey(int slot) { return slotKey(slot) + "_Temp"; }

bool canFax() { return Game::Sectorise_Pos == Game::Null_V3 && !Game::InShip_on; }

void refuseFax(const std::string& reason, const std::string& colour = "") {
  if (!UI_fire::UI_open) return Game::note(reason);
  UI_All::OpenOrClose_UI(UI_All::FixedPointFax, false);
  UI_All::Tip(colour + reason);
}

// By slot: Ami's four, and the blue source lens that she adds.
constexpr const char* kFirstLenses[] = {"Items_LensAtkLv1", "Items_LensScatterLv1", "Items_LensSizeLv1",
                                        "Items_LensConsumeLv1", "Items_LensBlueCrystal"};

// A lens that the player has set stays in its slot.
void fillEmptyLensSlots() {
  int slot = 1;
  for (const char* lens : kFirstLenses) {
    const std::string key = slotKey(slot++);
    if (plain().getText(key).empty()) plain().setText(key, lens);
  }
}

const DataCheck check("hunter weapons", [](Problems& problems) { Human_Weapon_all::catalogue().check(problems); });

}  // namespace

const Catalogue& Human_Weapon_all::catalogue() {
  using Column = Catalogue::Column;
  static const Catalogue weapons{"tables/hunter_weapons",
                                 "Human_Weapon_all_version",
                                 Catalogue::Gaps::LeftOut,
                                 {
                                     {.name = "Have", .isProtected = true},
                                     {"Name", Column::Text},
                                     {"Tip", Column::Text},
                                     {"AtkRate", Column::Float},
                                     {"Mp"},
                                     {"State", Column::Text},
                                     {"HitCD", Column::Float},
                                 }};
  return weapons;
}

void Human_Weapon_all::started() {
  catalogue().update(false, fillEmptyLensSlots);
  ReTurn = HumanWeapon5_SetList_Temp = true;  // the program may have ended in the middle of a try-out
}

void Human_Weapon_all::lateFrame() {
  if (HumanWeapon5_SetList_Temp && !UI_All::Panel_HumanWeapon5_Set_on) putLensesBack();
  if (std::exchange(ReTurn, false)) reload();
  if (Game_EventTimer::Boss_Apostle9_Timer > 0 &&
      plain().getText("Scene_FixedPointFax").starts_with("Scene_Apostle9_inRoom"))
    Clear_FixedPointFax();
}

void Human_Weapon_all::reload() {
  using Hero = Player_1;
  // What he is about goes on: even a draught asks for this. He breaks off by himself when he is given another weapon.
  const bool hasHook = Game::User_Num == kHunter && Hero::Human_SecondaryWeapon_Num == Hero::kHook;
  if (!hasHook) destroy(std::exchange(Human_SecondaryWeapon_1, nullptr));
  if (!Human_SecondaryWeapon_1) ZB_Player_1_SecondaryWeapon_1::WaitBack = false;
  if (hasHook && !Human_SecondaryWeapon_1 && Human_SecondaryWeapon_1_obj)
    Human_SecondaryWeapon_1 = instantiate(*Human_SecondaryWeapon_1_obj, Game::Player_Pos);

  const int weapon = Hero::Human_Weapon_Num;
  Hero::Skill_IsAutoRot = weapon != Hero::kHammer && weapon != Hero::kSword;
  Hero::Skill_IsLoop = weapon == Hero::kLaser || weapon == Hero::kMachineGun;
  Hero::Skill_IsLoop_SpeedUp = weapon == Hero::kMachineGun;
  Hero::Skill_IsEnergyStorage = weapon >= Hero::kHammer && weapon != Hero::kMachineGun;
  Hero::Weapon_CanToSky = weapon == Hero::kFalcon || weapon == Hero::kBow;

  Weapon5_SetReView();
  const std::string main = join("Human_Weapon_", weapon);
  Hero::An_state = plain().getText(main + "_State", "Pao");
  Hero::Skill_AtkRate = plain().getFloat(main + "_AtkRate");
  Hero::Skill_Mp = plain().getInt(main + "_Mp");
  Hero::Skill_HitCD = plain().getFloat(main + "_HitCD");
  const std::string secondary = join("Human_SecondaryWeapon_", Hero::Human_SecondaryWeapon_Num);
  Hero::SW_AtkRate = plain().getFloat(secondary + "_AtkRate");
  Hero::SecondaryWeapon_Mp = plain().getInt(secondary + "_Mp");
}

void Human_Weapon_all::GetWeapon(const std::string& ID) {
  if (secure().getInt(ID + "_Have") != 0) return finds::giveGoldInstead(kGoldForSecondCopy);
  secure().setInt(ID + "_Have", 1);
  UI_fire::Say_right_on = true;
  UI_All::Tip("获得 " + plain().getText(ID + "_Name"));
}

std::string Human_Weapon_all::lensIn(int slot) { return plain().getText(slotKey(slot)); }

bool Human_Weapon_all::lensFits(const std::string& id, int slot) {
  if (slot < 1 || slot > kLensSlots || plain().getInt(id + "_IsLens") != 1) return false;
  return (plain().getText(id + "_LensType") == "源镜") == (slot == kLensSlots);
}

void Human_Weapon_all::Weapon5_Set(const std::string& Items_ID, int TabNum) {
  if (!lensFits(Items_ID, TabNum)) return;
  const std::string old = lensIn(TabNum);
  if (plain().getText(recordKey(TabNum)).empty()) plain().setText(recordKey(TabNum), old.empty() ? kWasEmpty : old);
  plain().setText(slotKey(TabNum), Items_ID);
  Game_Items::Get_Items(Items_ID, -1, false);
  Game_Items::Get_Items(old, 1, false);
  HumanWeapon5_SetList_Temp = UI_All::Panel_HumanWeapon5_Set_ReTurn = true;
  Weapon5_SetReView();
}

void Human_Weapon_all::keepLenses() {
  for (int slot = 1; slot <= kLensSlots; ++slot)
    if (plain().has(recordKey(slot))) plain().setText(recordKey(slot), "");
  HumanWeapon5_SetList_Temp = false;
  ReTurn = ZB_Player_1_Weapon_5::ReSet = true;
}

// Whoever had such a gun already gets back what was mounted in it.
void Human_Weapon_all::assembleLaser() {
  const bool hadOne = secure().getInt("Human_Weapon_5_Have") != 0;
  GetWeapon("Human_Weapon_5");
  int slot = 1;
  for (const std::string lens : kFirstLenses) {
    const std::string old = lensIn(slot);
    const bool isHers = slot == kLensSlots;
    if (!isHers) Game_Items::Get_Items(lens, -1, false);
    if (hadOne && !(isHers && old == lens)) Game_Items::Get_Items(old, 1, false);
    plain().setText(slotKey(slot++), lens);
  }
  Weapon5_SetReView();
  ZB_Player_1_Weapon_5::ReSet = true;
}

// A lens may have wandered from one slot to another, so the bag is settled by the sum.
void Human_Weapon_all::putLensesBack() {
  std::map<std::string, int> toBag;
  for (int slot = 1; slot <= kLensSlots; ++slot) {
    const std::string old = plain().getText(recordKey(slot));
    if (old.empty()) continue;
    ++toBag[lensIn(slot)];
    --toBag[old];
    plain().setText(slotKey(slot), old == kWasEmpty ? "" : old);
  }
  for (const auto& [lens, count] : toBag)
    if (count != 0) Game_Items::Get_Items(lens, count, false);
  keepLenses();
}

// A lens counts as often as the number of its slot.
void Human_Weapon_all::Weapon5_SetReView() {
  for (const char* grade : {"AtkLv", "ScatterLv", "SizeLv", "ConsumeLv"}) {
    int sum = 0;
    for (int slot = 1; slot < kLensSlots; ++slot) sum += slot * plain().getInt(join(lensIn(slot), "_Lens", grade));
    plain().setInt(join("HumanWeapon5_", grade, "_value"), sum);
  }
  plain().setInt("HumanWeapon5_Color_value", plain().getInt(lensIn(kLensSlots) + "_LensColor"));
  LensValues::stored().storeInCatalogue();
}

void Human_Weapon_all::SetFixedPointFax() {
  const RoleAttributes* body = statsOf(Game::Player_obj);
  if (!body) return;
  if (!canFax() || Game::IsInDream_on || Game::TagScene_ID == "Scene_Start" || Game::TagScene_ID == "Scene_InTrain" ||
      UI_All::SetDevice_on || body->IsInMobileStation)
    return refuseFax(kNotNow);

  plain().setText("FixedPointFax_mapName", UI_fire::Town_name);
  plain().setText("Scene_FixedPointFax", Game::TagScene_ID);
  plain().setFloat("FixedPointFax_Csys_x", Game::Player_obj->place().x);
  plain().setFloat("FixedPointFax_Csys_y", Game::Player_obj->place().y);
  if (!UI_fire::UI_open) Game::note("记录坐标");
}

void Human_Weapon_all::GoFixedPointFax() {
  if (UI_fire::Human_Items_CD > 0) {
    UI_fire::Say_error_on = true;
    return refuseFax(join("使用间隔中..[ ", UI_fire::Human_Items_CD, " ]"), UI_All::Color_Red);
  }
  const std::string area = plain().getText("Scene_FixedPointFax");
  if (Game::User_Num != kHunter || area.empty() || !canFax()) return refuseFax(kNotNow);

  plain().setInt("Now_TankOrHuman", 1);
  Game_Team::TankOffApc("AllDown");
  Game::TrainStation_ID = Game::Transfer_ID = 0;
  Game_ToScene::IsFixed = Game_ToScene::IsPointFax = true;
  const Location spot{area, "OutDian_FixedPointFax"};
  Game_ToScene::ToScene(spot.area, spot.arrival, kOnFootOnly, kArea);
  // The record is gone now and the change comes a second later. Who leaves the game between the two has arrived.
  if (area != Game::TagScene_ID) spot.store("Human");
  Clear_FixedPointFax();
  if (!UI_fire::UI_open) Game::note("前往记录坐标");
  UI_fire::UI_open = UI_2Jqv::on = false;
  UI_All::OpenOrClose_UI(UI_All::FixedPointFax, false);
  UI_fire::Human_Items_CD = UI_fire::Human_Items_UseCD;
}

void Human_Weapon_all::SetAndGoFixedPointFax() {
  if (Game::User_Num != kHunter) return Game::note(kNotNow);
  plain().getText("Scene_FixedPointFax").empty() ? SetFixedPointFax() : GoFixedPointFax();
}

void Human_Weapon_all::Clear_FixedPointFax() {
  plain().setText("FixedPointFax_mapName", "");
  plain().setText("Scene_FixedPointFax", "");
}
