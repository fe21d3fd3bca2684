#include "items/Game_TankWeapon.h"

#include <optional>

#include "core/Game.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Game_Items.h"
#include "items/Notices.h"
#include "party/Game_Hunter.h"
#include "vehicles/Player.h"

COMPONENT(Game_TankWeapon);

namespace {

using parts::Kind;

constexpr float kSalvagedShare = 0.8f;  // of the materials and the experience in a dismantled part

struct Storage {
  bool& isFull;
  const char* fullTip;
};

Storage storageOf(Kind kind) {
  switch (kind) {
    case Kind::Zhupao: return {Game_TankWeapon::WeaponList_ZhupaoIsFull, "战车装备主炮仓库已满"};
    case Kind::Fupao: return {Game_TankWeapon::WeaponList_FupaoIsFull, "战车装备副炮仓库已满"};
    case Kind::Se: return {Game_TankWeapon::WeaponList_SeIsFull, "战车装备S-E仓库已满"};
    case Kind::Cpu: return {Game_TankWeapon::WeaponList_CpuIsFull, "战车装备C装置仓库已满"};
    case Kind::Power: return {Game_TankWeapon::WeaponList_PowerIsFull, "战车装备引擎仓库已满"};
    default: return {Game_TankWeapon::WeaponList_ChassisIsFull, "战车装备底盘仓库已满"};
  }
}

enum class Slot { Free, Taken };

std::optional<std::string> firstSlot(Kind kind, Slot wanted) {
  if (kind == Kind::None) return {};
  for (int slot = 0; slot < Game_TankWeapon::ListMax; ++slot) {
    std::string instance = parts::instanceKey(kind, slot);
    if (parts::modelOf(instance).empty() == (wanted == Slot::Free)) return instance;
  }
  return {};
}

// What a slot holds; as constructed, nothing.
struct Record {
  std::string model;
  int bullets = 0, durability = 0, drivingLevel = 0, skin = 0, luck = 0;
  std::string mountCode = parts::NoMountCode;

  void writeTo(const std::string& instance) const {
    secure().setText(instance + "_Id", model);
    secure().setInt(instance + "_Lv", 0);
    secure().setInt(instance + "_Bullet", bullets);
    secure().setInt(instance + "_Naijiu", durability);
    secure().setInt(instance + "_UseExp_Lv", drivingLevel);
    secure().setInt(instance + "_UseExp_Exp", 0);
    secure().setFloat(instance + "_UseExp_Timer", 0);
    secure().setInt(instance + "_Skin", skin);
    secure().setInt(instance + "_LvUpRate", luck);
    secure().setText(instance + "_CanSetWeaponPos", mountCode);
  }
};

void storeNewPart(const std::string& instance, const std::string& model, int skin, const std::string& mountCode) {
  const Record part{.model = model,
                    .bullets = plain().getInt(model + "_BulletMax_Value"),
                    .durability = 100,
                    .drivingLevel = 1,
                    .skin = skin,
                    .luck = randomInt(0, 5),
                    .mountCode = mountCode};
  part.writeTo(instance);
  UI_fire::Say_right_on = true;
  UI_All::Tip(join(UI_All::Color_White, "获得 ", UI_All::Color_Yellow, parts::nameOf(model)));
}

bool isMount(int mount) { return mount >= 0 && mount < parts::MountCount; }

void setMount(int mount, const std::string& instance, int placement) {
  plain().setText(parts::mountKey(mount), instance);
  plain().setInt(parts::mountKey(mount) + "_SetPos", placement);
}

void refreshTank() {
  if (Player* tank = Player::own()) tank->GetWeaponSet();
}

void resetCpuSettings() {
  for (const char* link : {"CpuSet_ZhupaoLink", "CpuSet_FupaoLink", "CpuSet_SeLink"}) plain().setInt(link, 0);
  plain().setInt("CpuSet_Intercept", 1);
  plain().setInt("CpuSet_ReactionTime", 1);
}

int materialYield(const std::string& model, int reformLevel) {
  const int grade = plain().getInt(model + "_Slv", 1);
  int builtIn = grade * grade + 3;
  for (int level = 0; level < reformLevel; ++level) builtIn += 2 * grade + 2 + 6 * level;
  return toInt(float(builtIn) * kSalvagedShare);
}

// Most of what was learnt with a chassis goes onto the driving data chip.
void backUpExperience(const std::string& chassis) {
  std::int64_t total = clampCount(secure().getInt(chassis + "_UseExp_Exp"));
  for (int level = parts::drivingLevel(chassis) - 2; level >= 0; --level) total += parts::experienceToLeave(level);
  if (total < 1) return UI_All::Tip(UI_All::Color_Grey + "没有可以备份的数据");

  const std::string chip = "Items_TankUseData";
  const int saved = toInt(float(total) * kSalvagedShare);
  Game_Items::Get_Items(chip, 1, false);
  secure().setInt(chip + "_UseExp", clampCount(std::int64_t(secure().getInt(chip + "_UseExp")) + saved));
  UI_All::Tip(join(UI_All::Color_White, "获得 ", UI_All::Color_Yellow, Game_Items::nameOf(chip), UI_All::Color_Blue,
                   " [ ", saved, " ]"));
}

}  // namespace

bool Game_TankWeapon::CheckTypeFull(const std::string& Type, bool Tip) {
  const Kind kind = parts::kindNamed(Type);
  if (kind == Kind::None) return true;
  const Storage storage = storageOf(kind);
  storage.isFull = !firstSlot(kind, Slot::Free);
  if (storage.isFull && Tip) notice::warn(storage.fullTip);
  return storage.isFull;
}

void Game_TankWeapon::GetWeapon(const std::string& Type, int ID, int GetItems, int Rate, int SkinID) {
  const int chance = Rate * (Game_Hunter::Skill_AssistItemsGetNum + 1);
  if (randomInt(0, 100) > chance || CheckTypeFull(Type, true)) return Get_Need(Type, GetItems);
  const std::string model = join(Type, ID);
  storeNewPart(*firstSlot(parts::kindNamed(Type), Slot::Free), model, SkinID,
               plain().getText(model + "_CanSetWeaponPos", parts::NoMountCode));
}

bool Game_TankWeapon::GetTagWeapon(const std::string& WeaponID, int SkinID) {
  const auto slot = firstSlot(parts::kindOf(WeaponID), Slot::Free);
  if (slot) storeNewPart(*slot, WeaponID, SkinID, parts::NoMountCode);
  return slot.has_value();
}

void Game_TankWeapon::giveOrDismantle(const std::string& WeaponID) {
  const std::string type = parts::word(parts::kindOf(WeaponID));
  if (CheckTypeFull(type, true)) return Get_Need(type, materialYield(WeaponID, 0));
  GetTagWeapon(WeaponID, 0);
}

void Game_TankWeapon::TankWeapon_Buy(const std::string& WeaponID) {
  if (CheckTypeFull(parts::word(parts::kindOf(WeaponID)), true)) return;
  const int price = plain().getInt(WeaponID + "_Buy");
  if (price < 1) return notice::refuse("无法购买");
  const int gold = secure().getInt("Gold");
  if (gold < price) return notice::lacksGold(std::int64_t(price) - gold);
  Game::GetGold(-price);
  GetTagWeapon(WeaponID, 0);
}

void Game_TankWeapon::Get_Need(const std::string& Type, int Num) {
  if (Num > 0) Game_Items::Get_Items(parts::material(parts::kindNamed(Type)), Num, true);
}

void Game_TankWeapon::UseWeapon(const std::string& WeaponList, int Pos, int SetPos) {
  const std::string model = parts::modelOf(WeaponList);
  const Kind kind = parts::kindOf(model);
  if (kind == Kind::None) return;

  if (parts::isWeapon(kind)) {
    if (!isMount(Pos)) return;
    setMount(Pos, WeaponList, SetPos);
  } else {
    if (kind == Kind::Cpu) resetCpuSettings();
    if (kind == Kind::Chassis) secure().setText(WeaponList + "_CanSetWeaponPos", parts::mountCode(WeaponList));
    plain().setText(parts::inUseKey(kind), WeaponList);
  }
  UI_All::Tip(UI_All::Color_Yellowish + parts::nameOf(model) + " 已装备");
  UI_fire::Say_closedoor_on = true;
  refreshTank();
}

void Game_TankWeapon::RelieveWeapon(const std::string& WeaponList, bool Tip) {
  if (Tip) {
    UI_All::Tip(UI_All::Color_Yellowish + parts::nameOf(parts::modelOf(WeaponList)) + " 已卸下");
    UI_All::OpenOrClose_UI(UI_All::WeaponView, false);
    UI_fire::Say_closedoor_on = true;
  }
  for (int mount = 0; mount < parts::MountCount; ++mount)
    if (parts::weaponOn(mount) == WeaponList) setMount(mount, "", 0);
  refreshTank();
}

void Game_TankWeapon::RelieveWeaponPos(int Pos) {
  setMount(Pos, "", 0);
  refreshTank();
}

void Game_TankWeapon::RemoveWeaponList(const std::string& WeaponList) {
  const std::string model = parts::modelOf(WeaponList);
  if (model.empty()) return;
  if (parts::isLocked(WeaponList)) return notice::warn("已被锁定的装备无法拆解！");
  if (parts::isMounted(WeaponList)) return notice::warn("使用中的装备无法拆解！");

  const Kind kind = parts::kindOf(model);
  UI_All::OpenOrClose_UI(UI_All::WeaponView, false);
  notice::warn("成功拆解 " + parts::nameOf(model));
  Get_Need(parts::word(kind), materialYield(model, parts::reformLevel(WeaponList)));
  if (kind == Kind::Chassis) backUpExperience(WeaponList);
  Record{}.writeTo(WeaponList);
}

void Game_TankWeapon::SetChassis(int Pos, int Type) {
  if (!isMount(Pos) || Type < 0 || Type > parts::ArmourMount - '0') return;
  const std::string chassis = parts::inUse(Kind::Chassis);
  std::string code = parts::mountCode(chassis);
  code[Pos] = char('0' + Type);
  secure().setText(chassis + "_CanSetWeaponPos", code);
  UI_fire::Say_closedoor_on = true;
  refreshTank();
}

void Game_TankWeapon::findReplacement(Kind kind) {
  if (!Game::Player_tank_obj_Tag) return;
  if (const auto stored = firstSlot(kind, Slot::Taken))
    plain().setText(parts::inUseKey(kind), *stored);
  else
    GetTagWeapon(parts::word(kind) + "1", 0);
}
