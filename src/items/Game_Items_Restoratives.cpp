// Packs and fuel for vehicles; medicine, food and drink for people.
#include <map>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "engine/draw/text.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Game_Items.h"
#include "items/Medicine.h"
#include "items/Notices.h"
#include "party/Game_Team.h"

namespace {

using Id = const std::string&;

const std::string kFuel = "Items_PowerFuel";
const std::string kArmourIsFull = "已达到装甲片上限，无法补给";
const std::string kWrongBody = "条件不足";

const std::map<std::string, int> kArmourPlates = {
    {"Items_Armoredbag1", 500}, {"Items_Armoredbag2", 1000}, {"Items_Armoredbag3", 3000}};

// With the menu open the world cannot be seen, so messages go to the popup.
void report(const std::string& text, Vec2 place, const std::string& colour = {}) {
  if (UI_fire::UI_open)
    UI_All::Tip(colour + text);
  else
    notice::floatAt(text, place);
}

void refuse(const std::string& text, Vec2 place = Game::Player_Pos) {
  UI_fire::Say_error_on = true;
  report(text, place, UI_All::Color_Red);
}

void refuseAsFull(const std::string& text, Vec2 place) {
  UI_fire::Say_error_on = true;
  report(text, place);
}

// The wait that all items of a family share.
struct Cooldown {
  float& left;
  const float& length;

  static Cooldown ofDurability() { return {UI_fire::HPup_CD, UI_fire::HpSp_UseCD}; }
  static Cooldown ofArmour() { return {UI_fire::SPup_CD, UI_fire::HpSp_UseCD}; }
  static Cooldown ofTankItem(Id id) {
    return id == kFuel ? Cooldown{UI_fire::TankBuff_CD, UI_fire::TankBuff_UseCD} : ofArmour();
  }
  static Cooldown of(const Medicine& medicine) {
    if (medicine.awakens) return {UI_fire::Human_Power_CD, UI_fire::Human_Power_UseCD};
    return {UI_fire::Human_HPup_CD, UI_fire::Human_HPup_UseCD};
  }
};

// Says why, when the item is not at hand.
bool isReady(Id id, Cooldown cooldown) {
  if (Game_Items::GetNum(id) < 1)
    refuse("缺少" + Game_Items::nameOf(id));
  else if (cooldown.left > 0)
    refuse(join("使用间隔中..[ ", cooldown.left, " ]"));
  else
    return true;
  return false;
}

void useUp(Id id, Cooldown cooldown) {
  UI_fire::Say_right_on = true;
  Game_Items::Get_Items(id, -1, false);
  cooldown.left = cooldown.length;
}

RoleAttributes* playerVehicle() {
  RoleAttributes* stats = statsOf(Game::Player_obj);
  return stats && stats->IsMechanics ? stats : nullptr;
}

void restoreHealth(RoleAttributes& unit, int amount) {
  unit.Hp = int(clamp(std::int64_t(unit.Hp) + amount, 0, unit.Hp_max));
}

// The player's vehicle wears its plates on top of its health; a companion's has only the one figure.
bool addArmour(RoleAttributes& vehicle, int plates) {
  if (Game::Player_obj == vehicle.object())
    vehicle.Sp = clampCount(std::int64_t(vehicle.Sp) + plates);
  else if (vehicle.Hp < vehicle.Hp_max)
    restoreHealth(vehicle, plates);
  else
    return false;
  return true;
}

// One vehicle's share of a pack for the whole team.
bool shareArmour(RoleAttributes* vehicle, const std::string& name, Vec2 place, int plates) {
  if (!vehicle) {
    refuse(name + " " + notice::kCannotUse, place);
  } else if (!addArmour(*vehicle, plates)) {
    refuseAsFull(name + " " + kArmourIsFull, place);
  } else {
    report(join(name, " 增加", plates, "装甲片"), place);
    return true;
  }
  return false;
}

enum class Patient { Vehicle, Person };

bool isLiving(const RoleAttributes& unit, Patient kind) {
  return unit.Hp > 0 && unit.IsMechanics == (kind == Patient::Vehicle);
}

// Whom the companion picker names, if he can take the item; `own` is the player's body, if that can.
Ref<Object> pickedTarget(Patient kind, Ref<Object> own) {
  const std::size_t row = UI_All::SelectApc_TagID;
  const Ref<Object> target = row == 0 ? own : row < UI_All::SelectApc_obj.size() ? UI_All::SelectApc_obj[row] : nullptr;
  if (!target) refuse(notice::kCannotUse);
  const RoleAttributes* stats = statsOf(target);
  if (!stats) return nullptr;
  if (row == 0) return target;

  if (!isLiving(*stats, kind))
    refuse(notice::kCannotUse, target->place());
  else if (kind == Patient::Vehicle && stats->Hp >= stats->Hp_max)
    refuseAsFull(kArmourIsFull, target->place());
  else
    return target;
  return nullptr;
}

void strengthen(RoleAttributes& person, const Medicine& medicine, Id id) {
  if (medicine.awakens) {
    person.SuperArmor_value = 3;
    person.PowerTimer(medicine.seconds);
  }
  if (medicine.defence > 0) person.DefUp(medicine.defence, medicine.seconds, id);
  if (medicine.defenceRate > 0) person.DefRateUp(medicine.defenceRate, medicine.seconds, id);
  if (medicine.attack > 0) person.AtkUp(medicine.attack, medicine.seconds, id);
  if (medicine.speedRate > 0) person.MoveSpeedUp(medicine.speedRate, medicine.seconds, id);
}

void swallow(RoleAttributes& person, const Medicine& medicine, Id id) {
  const Vec2 place = person.object().place();
  if (medicine.heal > 0) {
    const int amount = toInt(medicine.heal * float(person.Hp_max));
    restoreHealth(person, amount);
    report(join("恢复", amount, "生命值"), place);
  }
  if (medicine.stamina > 0) {
    person.Mp += medicine.stamina;
    report(join("恢复", medicine.stamina, "气力"), place);
  }
  if (medicine.stupor > 0 && oneIn(2)) {
    person.Debuff_Dizzy(3, false, true);
    person.Debuff_Sleep(medicine.stupor, false, true);
  }
  strengthen(person, medicine, id);
  if (medicine.awakens)
    report(join(text::literal(person.Name), "使用了", Game_Items::nameOf(id), "，体力得到极大强化"), place);
}

const Medicine* findMedicine(Id id) { return Medicine::all().contains(id) ? &Medicine::all().at(id) : nullptr; }

}  // namespace

void Game_Items::UseHpUp(int Value, const std::string& UseItemsName) {
  if (!Game::inTank()) return notice::refuse(notice::kCannotUse);
  if (!isReady(UseItemsName, Cooldown::ofDurability())) return;
  RoleAttributes* tank = playerVehicle();
  if (!tank) return refuse(kWrongBody);
  if (tank->Hp >= tank->Hp_max) return refuseAsFull("已达到耐久值上限，无法补给", Game::Player_Pos);

  restoreHealth(*tank, Value);
  useUp(UseItemsName, Cooldown::ofDurability());
  report(join("增加", Value, "耐久值"), Game::Player_Pos);
}

void Game_Items::UseSpUp_All(int Value, const std::string& UseItemsName) {
  if (!isReady(UseItemsName, Cooldown::ofArmour())) return;
  if (Game::User_Num == kShip) return refuse(kWrongBody);

  bool used = shareArmour(playerVehicle(), text::literal(Game::Player_Name), Game::Player_Pos, Value);
  for (std::size_t slot = 1; slot < Game_Team::Apc.size(); ++slot) {
    RoleAttributes* member = statsOf(Game_Team::Apc[slot]);
    if (!member) continue;
    RoleAttributes* vehicle = isLiving(*member, Patient::Vehicle) ? member : nullptr;
    used |= shareArmour(vehicle, member->Name, member->object().place(), Value);
  }
  if (used) useUp(UseItemsName, Cooldown::ofArmour());
}

void Game_Items::UseTankItems(const std::string& UseItemsName) {
  if (!isReady(UseItemsName, Cooldown::ofTankItem(UseItemsName))) return;
  const Ref<Object> own = Game::inTank() && playerVehicle() ? Game::Player_obj : nullptr;
  UseTankItems_ToTagObj(pickedTarget(Patient::Vehicle, own), UseItemsName);
}

void Game_Items::UseTankItems_ToTagObj(Ref<Object> TagObj, const std::string& UseItemsName) {
  RoleAttributes* vehicle = statsOf(TagObj);
  if (!vehicle) return;

  if (const auto pack = kArmourPlates.find(UseItemsName); pack != kArmourPlates.end()) {
    if (!addArmour(*vehicle, pack->second)) return refuseAsFull(kArmourIsFull, TagObj->place());
    report(join("增加", pack->second, "装甲片"), TagObj->place());
  } else if (UseItemsName == kFuel) {
    vehicle->MoveSpeedUp(0.5f, 60, UseItemsName);
    report("使用了" + nameOf(UseItemsName), TagObj->place());
  } else {
    return;
  }
  useUp(UseItemsName, Cooldown::ofTankItem(UseItemsName));
}

void Game_Items::UseHumanItems(const std::string& UseItemsName) {
  const Medicine* medicine = findMedicine(UseItemsName);
  if (!medicine || !isReady(UseItemsName, Cooldown::of(*medicine))) return;
  const Ref<Object> own = Game::User_Num == kHunter ? Game::Player_human_obj_Tag : nullptr;
  UseHumanItems_ToTagObj(pickedTarget(Patient::Person, own), UseItemsName);
}

void Game_Items::UseHumanItems_ToTagObj(Ref<Object> TagObj, const std::string& UseItemsName) {
  RoleAttributes* person = statsOf(TagObj);
  const Medicine* medicine = findMedicine(UseItemsName);
  if (!person || !medicine) return;
  if (medicine->heal > 0 && person->Hp >= person->Hp_max)
    return refuseAsFull("已达到生命值上限，无法使用", TagObj->place());

  swallow(*person, *medicine, UseItemsName);
  useUp(UseItemsName, Cooldown::of(*medicine));
}
