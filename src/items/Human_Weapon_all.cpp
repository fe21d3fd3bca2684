#include "items/Human_Weapon_all.h"

#include "core/Game.h"
#include "hero/Player_1.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Catalogue.h"
#include "items/Finds.h"

COMPONENT(Human_Weapon_all);

namespace {

constexpr int kGoldForSecondCopy = 10000;

// A lens that the player has set stays in its slot.
void fillEmptyLensSlots() {
  int slot = 1;
  for (const char* lens : {"Items_LensAtkLv1", "Items_LensScatterLv1", "Items_LensSizeLv1", "Items_LensConsumeLv1",
                           "Items_LensBlueCrystal"}) {
    const std::string key = join("HumanWeapon5_SetList_", slot++);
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
  ReTurn = true;
}

void Human_Weapon_all::lateFrame() {
  if (!std::exchange(ReTurn, false)) return;
  Player_1::An_state = plain().getText(join("Human_Weapon_", Player_1::Human_Weapon_Num, "_State"));
}

void Human_Weapon_all::GetWeapon(const std::string& ID) {
  if (secure().getInt(ID + "_Have") != 0) return finds::giveGoldInstead(kGoldForSecondCopy);
  secure().setInt(ID + "_Have", 1);
  UI_fire::Say_right_on = true;
  UI_All::Tip("获得 " + plain().getText(ID + "_Name"));
}

void Human_Weapon_all::SetAndGoFixedPointFax() { Game::note("暂时无法使用"); }
