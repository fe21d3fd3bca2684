#include "menus/UI_2Jqv.h"

#include "hud/UI_All.h"

namespace {

const std::map<int, const char*> kPanelOfPage = {
    {0, "Panel_Items"},       {1, "Panel_Chuanzhen"}, {4, "Panel_TaskList"}, {5, "Panel_map"},
    {6, "Panel_Human"},       {7, "Panel_Pet"},       {8, "Panel_TeamMail"}, {10, "Panel_SetKeyCode"},
    {11, "Panel_WeaponList"}, {99, "Panel_AboutApp"},
};

}  // namespace

bool UI_2Jqv::open(int page) {
  const auto panel = kPanelOfPage.find(page);
  if (panel == kPanelOfPage.end() || !hasTemplate(panel->second) || !hasTemplate("Panel_2jqv")) {
    UI_All::TipNotOpenYet();
    return false;
  }
  Return = on = true;
  UI_2jqv_Num = page;
  return true;
}
