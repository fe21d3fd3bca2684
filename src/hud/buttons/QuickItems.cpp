#include "hud/buttons/QuickItems.h"

#include <algorithm>

#include "core/Game.h"
#include "hud/UI_fire.h"

namespace {

const QuickItems kQuickItems[] = {
    {{"Items_Armoredbag1", "Items_Armoredbag2", "Items_Armoredbag3"},
     QuickItems::Machines,
     &UI_fire::SPup_CD,
     &UI_fire::HpSp_UseCD},
    {{"Items_ArmoredbagAll1", "Items_ArmoredbagAll2", "Items_ArmoredbagAll3"},
     QuickItems::Both,
     &UI_fire::SPup_CD,
     &UI_fire::HpSp_UseCD},
    {{"Items_hp1", "Items_hp2", "Items_hp3", "Items_hp4", "Items_hp5"},
     QuickItems::Machines,
     &UI_fire::HPup_CD,
     &UI_fire::HpSp_UseCD},
    {{"Items_PowerFuel"}, QuickItems::Machines, &UI_fire::TankBuff_CD, &UI_fire::TankBuff_UseCD},
    {{"Items_repairkit0", "Items_repairkit1", "Items_repairkit2"},
     QuickItems::Machines,
     &UI_fire::Repairkit_CD,
     &UI_fire::HpSp_UseCD},
    {{"Items_Human_Hp1", "Items_Human_Hp2", "Items_Human_Hp3", "Items_Human_Hp4", "Items_Milk", "Items_Beer",
      "Items_RedWine", "Items_CowMilk", "Items_MoonCake"},
     QuickItems::TheLiving,
     &UI_fire::Human_HPup_CD,
     &UI_fire::Human_HPup_UseCD},
    {{"Items_Human_Power"}, QuickItems::TheLiving, &UI_fire::Human_Power_CD, &UI_fire::Human_Power_UseCD},
    {{"Items_FixedPointFax"}, QuickItems::Both, &UI_fire::Human_Items_CD, &UI_fire::Human_Items_UseCD},
};

}  // namespace

const QuickItems* QuickItems::familyOf(const std::string& id) {
  for (const QuickItems& family : kQuickItems)
    if (std::ranges::count(family.ids, id)) return &family;
  return nullptr;
}

std::string QuickItems::bindingKey(int number) {
  const bool inTank = Game::User_Num == kOwnTank || Game::User_Num == kRentedTank;
  if (!inTank && Game::User_Num != kHunter) return "";
  return join("QuickKey_", number, inTank ? "_Tank" : "_Human");
}
