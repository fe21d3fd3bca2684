#include "items/Finds.h"

#include "core/Game.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Catalogue.h"
#include "items/Game_TankWeapon.h"
#include "items/Human_Weapon_all.h"
#include "items/Notices.h"
#include "items/PartCatalogue.h"

namespace finds {

void giveGold(int amount) {
  Game::GetGold(amount);
  UI_fire::Say_right_on = true;
  UI_All::Tip(notice::goldGained(amount));
}

void giveGoldInstead(int amount) {
  Game::GetGold(amount);
  UI_fire::Say_right_on = true;
  UI_All::Tip(join("获得 金币 × ", amount));
}

void disappoint(const std::string& text) {
  UI_fire::Say_error_on = true;
  UI_All::Tip(text);
}

bool givePart(const std::string& model, bool canHaul) {
  const bool isFull = Game_TankWeapon::CheckTypeFull(parts::word(parts::kindOf(model)), true);
  if (!isFull && canHaul) return Game_TankWeapon::GetTagWeapon(model, 0);
  disappoint("发现 " + parts::nameOf(model));
  return false;
}

bool isHunterWeapon(const std::string& id) { return Human_Weapon_all::catalogue().has(id); }

bool isPartModel(const std::string& id) {
  const parts::Kind kind = parts::kindOf(id);
  return kind != parts::Kind::None && PartCatalogue::of(kind).has(id);
}

}  // namespace finds
