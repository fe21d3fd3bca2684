// What older versions of the game stored, moved to where this one looks for it.
#include "items/Game_Items.h"
#include "items/Game_TankWeapon.h"
#include "items/SavedMarks.h"
#include "save/Game_Save.h"
#include "save/SaveMembers.h"

namespace {

constexpr int kOldModels = 14, kMarks = 1010;

// Then each model was owned once or not at all.
std::string ownedKey(parts::Kind kind, int model) { return join(parts::word(kind), model, "_Have"); }

std::optional<std::string> freeInstance(parts::Kind kind, int wishedSlot) {
  if (const std::string wished = parts::instanceKey(kind, wishedSlot); parts::modelOf(wished).empty()) return wished;
  for (int slot = 0; slot < Game_TankWeapon::ListMax; ++slot)
    if (const std::string other = parts::instanceKey(kind, slot); parts::modelOf(other).empty()) return other;
  return std::nullopt;
}

// With a full storage it waits for the next time.
void moveIntoStorage(parts::Kind kind, int number) {
  const std::optional<std::string> instance = freeInstance(kind, number - 1);
  if (!instance) return;
  const std::string model = join(parts::word(kind), number);
  const auto carry = [&](const char* property, const std::string& oldKey) {
    secure().setInt(*instance + property, plain().getInt(oldKey));
  };
  plain().erase(ownedKey(kind, number));
  secure().setText(*instance + "_Id", model);
  carry("_Lv", model + "_Lv");
  if (parts::isWeapon(kind)) carry("_Bullet", model + "_Bullet");
  if (kind != parts::Kind::Chassis) return carry("_Naijiu", model + "_Naijiu");
  carry("_UseExp_Lv", join("USEexp", number, "_Lv"));
  carry("_UseExp_Exp", join("USEexp", number, "_exp"));
  secure().setFloat(*instance + "_UseExp_Timer", plain().getFloat(join("USEtimer", number, "_Num")));
}

}  // namespace

void Game_Save::Revision() {
  std::string marks;
  SavedMarks caches("Save_Items_Hide_Num", marks, kMarks), chests("Save_Items_Display_Num", marks, kMarks),
      codes("Save_Password_Num", marks, kMarks);

  if (plain().getInt("Se3_Have") == 1)
    for (const int cache : {219, 220}) caches.set(cache, true);
  for (int code = 1; const parts::Kind kind : parts::Kinds) {
    codes.set(code, codes.isSet(code) || plain().getInt(ownedKey(kind, 2)) == 1);
    ++code;
  }
  for (int model = 1; model <= kOldModels; ++model)
    for (const parts::Kind kind : parts::Kinds)
      if (plain().getInt(ownedKey(kind, model)) == 1) moveIntoStorage(kind, model);

  // What these chests and caches hold was once known by their marks alone. No others may have their numbers.
  if (chests.isSet(8)) secure().setInt("Human_Weapon_2_Have", 1);
  if (chests.isSet(9)) secure().setInt("Human_Weapon_3_Have", 1);
  if (caches.isSet(281) || caches.isSet(282)) secure().setInt("Human_Weapon_4_Have", 1);
  if (const int kits = plain().getInt("Items_repairkit"); kits >= 1) {
    secure().add("Items_repairkit0", kits);
    plain().erase("Items_repairkit");
  }
  ShowItems();
}

void Game_Save::ShowItems() {
  std::set<std::string> listed;
  std::vector<std::string> freeKeys;
  for (int entry = 0; entry < Game_Items::ListMax; ++entry) {
    const std::string key = Game_Items::listKey(entry), id = plain().getText(key);
    if (Game_Items::GetNum(id) > 0) {
      listed.insert(id);
      continue;
    }
    if (!id.empty()) plain().setText(key, "");
    freeKeys.push_back(key);
  }
  for (auto key = freeKeys.begin(); const std::string& id : savedItems())
    if (key != freeKeys.end() && Game_Items::GetNum(id) > 0 && !listed.contains(id)) plain().setText(*key++, id);
}
