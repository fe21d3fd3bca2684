#include "menus/UI_2Jqv.h"

#include "core/Game.h"
#include "hud/UI_All.h"
#include "hud/buttons/HudButton.h"
#include "menus/popups/UI_3Jqv_HumanWeapon.h"
#include "menus/popups/UI_3Jqv_Mima.h"
#include "menus/popups/UI_3Jqv_ReName.h"
#include "menus/popups/UI_3Jqv_Repairkit.h"
#include "menus/popups/UI_3Jqv_SkillList.h"
#include "menus/popups/UI_3Jqv_Tab_OffOn.h"

COMPONENT(UI_2Jqv);

namespace {

struct PageEntry {
  const char* title;
  const char* panel;
};

std::map<int, PageEntry>& knownPages() {
  static std::map<int, PageEntry> pages = {
      {UI_2Jqv::kWarehouse, {"物品仓库", "Panel_Items"}},
      {UI_2Jqv::kFax, {"传真系统", "Panel_Chuanzhen"}},
      {UI_2Jqv::kTaskList, {"冒险日志", "Panel_TaskList"}},
      {UI_2Jqv::kMap, {"卫星地图", "Panel_map"}},
      {UI_2Jqv::kHunterPage, {"角色属性", "Panel_Human"}},
      {UI_2Jqv::kPetPage, {"战宠属性", "Panel_Pet"}},
      {UI_2Jqv::kMail, {"邮箱", "Panel_TeamMail"}},
      {UI_2Jqv::kKeys, {"按键设置", "Panel_SetKeyCode"}},
      {UI_2Jqv::kEquipment, {"战车装备列表", "Panel_WeaponList"}},
      {UI_2Jqv::kSettings, {"关于游戏", "Panel_AboutApp"}},
  };
  return pages;
}

const DataCheck check("menu pages", [](Problems& problems) {
  for (const auto& [number, page] : knownPages())
    problems.require(hasTemplate(page.panel), join("page ", number, " has no panel ", page.panel));
});

constexpr int kNone = -1;
int openedFrom = kNone;  // the page that led to the one shown

void closeLevel(bool* isOpen) {
  if (isOpen) *isOpen = false;
  UI_All::Panel_DepthMax = 0;
  Game::Game_AllReTurn();
}

class UI_2Jqv_close : public CloseKey {
 public:
  void pressed() override {
    closeLevel(&UI_2Jqv::on);
    if (openedFrom != kNone) UI_2Jqv::open(openedFrom);
  }
};
COMPONENT(UI_2Jqv_close);

// Closes one of the popups that keep their own flag.
class UI_3Jqv_close : public CloseKey {
 public:
  int Num = 0;

  void fields(Fields& f) override { f("Num", Num); }
  void pressed() override {
    static const std::map<int, bool*> kFlags = {
        {0, &UI_All::Panel_3Jqv_Tip_on}, {1, &UI_3Jqv_Mima::on},   {2, &UI_3Jqv_Repairkit::on},
        {3, &UI_3Jqv_Tab_OffOn::on},     {5, &UI_3Jqv_ReName::on}, {6, &UI_3Jqv_SkillList::on},
        {7, &UI_3Jqv_HumanWeapon::on},
    };
    closeLevel(kFlags.contains(Num) ? kFlags.at(Num) : nullptr);
  }

 private:
  bool listens() const override { return true; }
};
COMPONENT(UI_3Jqv_close);

}  // namespace

JoinPage::JoinPage(int page, const char* title, const char* panel) { knownPages()[page] = {title, panel}; }

bool UI_2Jqv::hasPage(int number) { return knownPages().contains(number); }

void UI_2Jqv::open(int page) {
  openedFrom = on && UI_2jqv_Num != page ? UI_2jqv_Num : kNone;
  Return = on = true;
  UI_2jqv_Num = page;
}

void UI_2Jqv::fields(Fields& f) {
  f("Panel_2jqv", Panel_2jqv);
  f("label_2jqv_name", label_2jqv_name);
  f("sheet", sheet);
}

void UI_2Jqv::lateFrame() {
  const bool afresh = std::exchange(Return, false);
  for (const auto& [number, page] : pages)
    if (afresh || !shows(number)) page->activate(false);
  Panel_2jqv->activate(on);

  if (!on) return;
  const PageEntry& entry = knownPages().at(UI_2jqv_Num);
  label_2jqv_name->text = entry.title;
  Ref<Object>& page = pages[UI_2jqv_Num];
  if (!page) page = instantiateIn(load(entry.panel), *sheet);
  page->activate(true);
}
