#include "items/Items_Hide_GetBox.h"

#include <map>

#include "core/Game.h"
#include "core/Pacing.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/Npc_all.h"
#include "engine/sound.h"
#include "items/Finds.h"
#include "items/Game_Items.h"
#include "items/Human_Weapon_all.h"
#include "items/SavedMarks.h"

COMPONENT(Items_Hide_GetBox);

namespace {

constexpr int kGold = 0;

// The caches of the story.
constexpr int kBracelet = 94, kPhoto = 95, kRaidersLoot = 1004;
constexpr const char* kBraceletQuest = "FeederTask_00002_Save";
constexpr const char* kLootQuest = "FeederTask_00023_Save";
constexpr int kQuestDone = 9999, kLootTracked = 11, kLootTaken = 12;

const std::map<int, std::string>& contents() {
  static const auto table = readTable<std::map<int, std::string>>("tables/caches");
  return table;
}

SavedMarks taken() { return {"Save_Items_Hide_Num", Items_Hide_GetBox::Save_Items_Hide_Num, 1010}; }

bool scopeIsOn() { return Game::Player_Sniper && Game::inTank(); }

const DataCheck check("caches", [](Problems& problems) {
  for (const auto& [kind, id] : contents())
    problems.require(Game_Items::isItem(id) || finds::isPartModel(id) || finds::isHunterWeapon(id),
                     "a cache cannot hold " + id);
});

}  // namespace

void Items_Hide_GetBox::fields(Fields& f) {
  f("This_Num", This_Num);
  f("Items_ID", Items_ID);
  f("Items_Num", Items_Num);
  f("Items_GetNum", Items_GetNum);
  f("Box_an", Box_an);
}

void Items_Hide_GetBox::validate(Problems& problems) {
  problems.require(Items_ID.empty() || Game_Items::isItem(Items_ID), Items_ID + " is no item");
  problems.require(SavedMarks::isIndex(This_Num), "This_Num is out of range");
  problems.require(Box_an && Box_an->has("on") && Box_an->has("off"), "Box_an needs the states on and off");
}

void Items_Hide_GetBox::started() {
  Items_GetNum = clamp(Items_GetNum, 1, 999);
  object().depth(-1);
  object().angle(0);
  refresh();
}

bool Items_Hide_GetBox::isThere() const {
  if (taken().isSet(This_Num)) return false;
  if (isKind(kRaidersLoot)) return plain().getInt(kLootQuest) >= kLootTracked;
  if (isKind(kPhoto)) return plain().getInt("Boss_Amoeba_Kill") > 0;
  return !isKind(kBracelet) || plain().getInt(kBraceletQuest) > 0;
}

void Items_Hide_GetBox::refresh() {
  if (!isThere()) return destroy(object());
  if (!isKind(kRaidersLoot) || plain().getInt(kLootQuest) != kLootTracked || Check_on) return;
  Check_on = true;
  for (const int raider : {11, 11, 17}) Npc_all::Npc_Instantiate(raider, object().place(), 0);
}

void Items_Hide_GetBox::lateFrame() {
  if (Game::ActionStop || !hasPassed(timer, 1)) return;
  Box_an->play(scopeIsOn() ? "on" : "off");
  if (scopeIsOn()) refresh();
}

void Items_Hide_GetBox::pressed() {
  if (Game::ActionStop || !scopeIsOn() || !isThere() || !giveContent()) return;
  if (isKind(kRaidersLoot)) {
    plain().setInt(kLootQuest, kLootTaken);
    UI_NpcSay::SayOn("……看来有些东西被他们拿走了");
  }
  sound::playAt("pickup", object().place());
  taken().set(This_Num, true);
  destroy(object());
}

bool Items_Hide_GetBox::giveContent() {
  std::string id = Items_ID;
  if (id.empty() && contents().contains(Items_Num)) id = contents().at(Items_Num);
  // Once nobody is looking for the bracelet any more, a medicine lies in its place.
  if (isKind(kBracelet) && (plain().getInt(kBraceletQuest) >= kQuestDone || Game_Items::GetNum(id) > 0))
    id = "Items_Human_Hp1";

  if (finds::isPartModel(id)) return finds::givePart(id, Game::User_Num == kOwnTank);
  if (finds::isHunterWeapon(id))
    Human_Weapon_all::GetWeapon(id);
  else if (!id.empty())
    Game_Items::Get_Items(id, Items_GetNum, true);
  else if (Items_Num == kGold)
    finds::giveGold(Items_GetNum);
  else
    finds::giveGoldInstead(Items_GetNum);
  return true;
}
