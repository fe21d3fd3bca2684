// Using an item from the bag. Many items are not used up by it.
#include <algorithm>
#include <functional>
#include <map>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/Npc_all.h"
#include "engine/draw/text.h"
#include "hero/Player_1.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "hud/buttons/UI_open.h"
#include "items/Game_Items.h"
#include "items/Human_Weapon_all.h"
#include "items/Medicine.h"
#include "items/Notices.h"
#include "menus/UI_2Jqv.h"
#include "menus/counters/UI_2Jqv_Hotel.h"
#include "menus/popups/UI_3Jqv_ItemsUse.h"
#include "menus/popups/UI_3Jqv_Repairkit.h"
#include "party/Game_Pet.h"
#include "party/Game_Team.h"
#include "vehicles/Berth.h"
#include "vehicles/Player.h"
#include "vehicles/Player_Ship.h"
#include "weapons/Player_SpecialWeapon.h"

namespace {

using Id = const std::string&;
using Use = std::function<void(Id)>;
using Notes = std::map<std::string, std::vector<std::string>>;

// In the order of Player::Tank_Color_ID.
constexpr std::array<std::string_view, 10> kPaints = {
    "Items_PaintRed",  "Items_PaintBlack", "Items_PaintWhite", "Items_PaintBlue",   "Items_PaintCamouflage",
    "Items_PaintGold", "Items_PaintGreen", "Items_PaintGrey",  "Items_PaintYellow", "Items_PaintIronGrey"};

constexpr int kSpecialSkills = 30;
constexpr int kKeyCardTalk = 100251, kCallShipTalk = 9085, kShipUnderWayTalk = 9086;

const Notes& notes() {
  static const auto pages = readTable<Notes>("tables/notes");
  return pages;
}

void useUp(Id id) { Game_Items::Get_Items(id, -1, false); }
void nothingHappens() { UI_All::Tip("什么也没发生"); }
std::string used(Id id) { return "使用了" + Game_Items::nameOf(id); }

// Refuses unless the player controls one of these.
bool requireBody(std::initializer_list<int> bodies) {
  if (std::ranges::find(bodies, Game::User_Num) != bodies.end()) return true;
  notice::refuse(notice::kCannotUse);
  return false;
}

void closeMenu() {
  UI_fire::UI_open = false;
  UI_2Jqv::on = false;
}

void useMap(Id) {
  if (!requireBody({kOwnTank, kHunter, kShip, kRentedTank})) return;
  UI_2Jqv::Return = true;
  if (Game::InSide_on || Game::NoMap_on) return notice::refuse("卫星连接丢失");
  UI_2Jqv::open(UI_2Jqv::kMap);
}

void useFaxBattery(Id) {
  if (!requireBody({kOwnTank, kRentedTank})) return;
  UI_2Jqv::open(UI_2Jqv::kFax);
  UI_3Jqv_ItemsUse::on = false;
}

void useDrivingData(Id) {
  if (requireBody({kOwnTank})) UI_All::OpenOrClose_UI(UI_All::TankUseData, true);
}

void usePositioningFax(Id) {
  if (UI_fire::UI_open)
    UI_All::OpenOrClose_UI(UI_All::FixedPointFax, true);
  else
    Human_Weapon_all::SetAndGoFixedPointFax();
}

// He himself counts as scenery while he sees through the dog's eyes.
bool hasRoomForTent() {
  const auto isInTheWay = [](const Collider* near) {
    return isSceneTag(near->object().tag()) || near->object().tag() == Tag::Water;
  };
  return std::ranges::none_of(overlapCircle(Game::Player_Pos, 1, {.ignore = Game::Player_obj.get()}), isInTheWay);
}

// Names everybody who is too far away to share the tent.
bool callTeamToTent() {
  bool allHere = true;
  for (std::size_t slot = 1; slot < Game_Team::Apc.size(); ++slot) {
    const Ref<Object>& member = Game_Team::Apc[slot];
    if (!member || distance(member->place(), Game::Player_Pos) <= 5) continue;
    notice::warn(member->get<RoleAttributes>().Name + "：距离过远");
    allHere = false;
  }
  return allHere;
}

void useTent(Id id) {
  if (!requireBody({kHunter})) return;
  if (Game::IsFire) return notice::warn(notice::kInFight);
  if (Game::InSide_on) return notice::warn("还是找个空旷的地方吧");
  if (!hasRoomForTent()) return notice::warn("这里杂物太多了……");
  if (!callTeamToTent()) return;
  useUp(id);
  UI_2Jqv_Hotel::CampingTent();
  closeMenu();
}

void useGameConsole(Id) {
  if (Game::IsFire) return notice::warn(notice::kInFight);
  UI_open::OpenGame_FrogRace_on = true;
  UI_2Jqv::on = false;
  UI_All::OpenOrClose_UI(UI_All::Everything, false);
  UI_NpcSay::NpcSay_on = false;
}

void useCamouflage(Id id) {
  if (!requireBody({kOwnTank, kHunter, kRentedTank})) return;
  RoleAttributes& stats = Game::Player_obj->get<RoleAttributes>();
  Game_Items::Get_Items(id, -1, true);
  UI_All::Tip(used(id) + " 进入伪装状态");
  stats.IsNeutral = true;
  stats.IsAlpha = true;
}

void feedDog(Id id) {
  if (Game_Pet::User_Pet_Num == 0) return nothingHappens();
  useUp(id);
  Game_Pet::Pet_Value_LikePower += 5;
  Game_Pet::ReTurn = true;
  UI_All::Tip(join(used(id), '\n', text::literal(Game_Pet::Pet_Name), "摇起了尾巴"));
  UI_fire::Say_Dog1_on = true;
}

void resetGoodAndEvil(Id id) {
  useUp(id);
  secure().setInt("Hunter_GaE", Player_1::Hunter_GaE = 0);
  UI_fire::Say_right_on = true;
  UI_All::Tip(join(used(id), "\n当前善恶值：", Player_1::Hunter_GaE));
}

void playFlute(Id) {
  UI_All::Tip("尝试着吹了起来……");
  closeMenu();
  instantiate(*Npc_all::Apc_EndWing, Game::Player_Pos);
}

void readNote(Id id) {
  Game_Items::TipList = notes().at(id);
  UI_All::NoteTip(Game_Items::TipList);
}

void refuelDevice(Id id) {
  Game_Items::Get_Items(id, -1, true);
  Player_SpecialWeapon::Use_AuxiliaryDevice_Power = 100;
  plain().setInt("Use_AuxiliaryDevice_Power", Player_SpecialWeapon::Use_AuxiliaryDevice_Power);
  UI_All::Tip("已补充辅助装置消耗值");
}

Use wallet(int gold) {
  return [gold](Id id) {
    Game::GetGold(gold);
    useUp(id);
    UI_All::Tip(join("获得 ", gold, "金币"));
  };
}

// What is in it is drawn at the end of the frame.
Use box(bool& request) {
  return [&request](Id id) {
    useUp(id);
    request = true;
    UI_fire::Say_right_on = true;
  };
}

std::map<std::string, Use> listUses() {
  using std::bind_front;
  std::map<std::string, Use> uses = {
      {"Items_hp1", bind_front(Game_Items::UseHpUp, 2000)},
      {"Items_hp2", bind_front(Game_Items::UseHpUp, 5000)},
      {"Items_hp3", bind_front(Game_Items::UseHpUp, 15000)},
      {"Items_hp4", bind_front(Game_Items::UseHpUp, 30000)},
      {"Items_hp5", bind_front(Game_Items::UseHpUp, 100000)},
      {"Items_ArmoredbagAll1", bind_front(Game_Items::UseSpUp_All, 500)},
      {"Items_ArmoredbagAll2", bind_front(Game_Items::UseSpUp_All, 1000)},
      {"Items_ArmoredbagAll3", bind_front(Game_Items::UseSpUp_All, 3000)},
      {"Items_ShipKey1", bind_front(Game_Items::ShipAutoBack, 1)},
      {"Items_ShipKey2", bind_front(Game_Items::ShipAutoBack, 2)},
      {"Items_Map", useMap},
      {"Items_chuanzhenNeed", useFaxBattery},
      {"Items_TankUseData", useDrivingData},
      {"Items_FixedPointFax", usePositioningFax},
      {"Items_CampingTent", useTent},
      {"Items_Game", useGameConsole},
      {"Items_Camouflage", useCamouflage},
      {"Items_TigerFood", feedDog},
      {"Items_ReturnGaE", resetGoodAndEvil},
      {"Items_wallet1", wallet(100)},
      {"Items_wallet2", wallet(1000)},
      {"Items_wallet3", wallet(10000)},
      {"Items_Coin", [](Id) { UI_All::Tip("叮……（抛了起来）"); }},
      {"Items_CaptainEagleFlute", playFlute},
      {"Items_UtatokID", [](Id) { UI_NpcSay::Say(kKeyCardTalk); }},
      {"Items_Goods", box(Game_Items::Goods_GetItems_on)},
      {"Items_SparePartsKit", box(Game_Items::GetReWard_on)},
  };
  for (const char* id : {"Items_Armoredbag1", "Items_Armoredbag2", "Items_Armoredbag3", "Items_PowerFuel"})
    uses[id] = Game_Items::UseTankItems;
  for (const auto& [id, medicine] : Medicine::all()) uses[id] = Game_Items::UseHumanItems;
  for (const char* id : {"Items_repairkit0", "Items_repairkit1", "Items_repairkit2"})
    uses[id] = [](Id) { Game_Items::SetRepairkit(); };
  for (const std::string_view id : kPaints) uses[std::string(id)] = Game_Items::SetTankPaint;
  for (int n = 1; n <= kSpecialSkills; ++n) uses[join("Items_SpecialSkill_", n)] = Game_Items::UseSpecialSkill;
  for (const auto& [id, pages] : notes()) uses[id] = readNote;
  return uses;
}

void use(Id id) {
  static const std::map<std::string, Use> uses = listUses();
  if (Game_Items::GetNum(id) < 1 || Game::Dead) return nothingHappens();
  if (const auto found = uses.find(id); found != uses.end()) return found->second(id);
  if (id == Player_SpecialWeapon::Use_AuxiliaryDevice_NeedID) return refuelDevice(id);
  nothingHappens();
}

// Puts the item into one of the tank's two special slots, or takes it out when it is there already.
void toggleSpecialSlot(Id id, const std::string& type, std::string& slot, const char* key) {
  const std::string what = type + "：" + Game_Items::nameOf(id);
  slot = slot == id ? "" : id;
  plain().setText(key, slot);
  UI_All::Tip(slot.empty() ? UI_All::Color_Red + "已解除" + what : UI_All::Color_Yellowish + " 已装备" + what);
}

// A ship that has never stored its berth has the one it was built for.
void rememberBerth(int shipId) {
  const auto& ships = Game::Player_Ship_obj_all_Tag;
  if (shipId < std::ssize(ships) && ships[shipId] && !Berth::of(shipId).isSet())
    ships[shipId]->get<Player_Ship>().SetStartPos();
}

bool isAboard(int shipId) {
  if (Game::User_Num == kShip && Game::Player_obj->get<Player_Ship>().ID == shipId) return true;
  return Game::InShip_on && plain().getInt("User_ShipID") == shipId;
}

const DataCheck check("item uses", [](Problems& problems) {
  for (const auto& [id, effect] : listUses()) problems.require(Game_Items::isItem(id), id + " is no item");
});

}  // namespace

void Game_Items::UseItems(const std::string& UseItemsName) {
  use(std::string(UseItemsName));  // a copy: the caller's text may be one that the use changes
  Game::Game_AllReTurn();
}

void Game_Items::SetRepairkit() {
  if (requireBody({kOwnTank, kRentedTank})) UI_3Jqv_Repairkit::on = true;
}

void Game_Items::SetTankPaint(const std::string& UseItemsName) {
  const auto paint = std::ranges::find(kPaints, UseItemsName);
  if (paint == kPaints.end() || !requireBody({kOwnTank})) return;
  Player::Tank_Color_ID = int(paint - kPaints.begin());
  UI_All::Tip(used(UseItemsName));
  useUp(UseItemsName);
  UI_fire::Say_right_on = true;
  Player::ReTurn = true;
}

void Game_Items::UseSpecialSkill(const std::string& UseItemsName) {
  if (!requireBody({kOwnTank})) return;
  UI_fire::Say_closedoor_on = true;
  const std::string type = plain().getText(UseItemsName + "_Type");
  if (type == "特殊弹")
    toggleSpecialSlot(UseItemsName, type, Player_SpecialWeapon::SpecialWeaponID, "Skill_SpecialWeaponID");
  else if (type == "辅助装置")
    toggleSpecialSlot(UseItemsName, type, Player_SpecialWeapon::AuxiliaryDeviceID, "Skill_AuxiliaryDeviceID");
}

void Game_Items::ShipAutoBack(int ID, const std::string& UseItemsName) {
  if (secure().getInt(join("Ship", ID, "_Have")) != 1) return notice::warn("未获得使用权限");
  if (ID != Game::kRentedShipID) rememberBerth(ID);
  if (isAboard(ID)) return UI_All::Tip(nameOf(UseItemsName) + UI_All::Color_Red + " 正在使用");

  Game::ShipCallBackID = ID;
  UI_fire::UI_open = false;
  Game::Game_AllReTurn();
  UI_NpcSay::Say(plain().getInt(join("Ship", ID, "_AutoBack_on")) != 0 ? kShipUnderWayTalk : kCallShipTalk);
}
