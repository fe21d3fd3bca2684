/*
 * Lists the stored tank parts of one kind, with those in use at the top. A tab button only changes
 * Tab_Num; the page's lateFrame() sees that it differs from Tab_Now, or that ReTurn is set, and
 * calls refresh(). That adds the mounted parts first and then every slot from bestFirst(), while
 * the TankWeaponList map keeps a part from getting a second row. Rows from earlier listings are
 * reused and filled anew. Pressing a row passes its instance to the weapon view.
 */
#include "menus/UI_2Jqv_TankWeaponList.h"

#include <algorithm>

#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "items/Game_TankWeapon.h"
#include "menus/Figures.h"

COMPONENT(UI_2Jqv_TankWeaponList);

namespace {

using parts::Kind;
using Page = UI_2Jqv_TankWeaponList;

// A model with no stored grade counts as grade 1, so its score in bestFirst() does not collapse to
// 0.
int gradeOf(const std::string& model) { return plain().getInt(model + "_Slv", 1); }

// Red with a fifth left, yellowish with half.
std::string lowMark(int left, int full, const char* mark) {
  // With 100 as full, 51 and more give no mark, 21 to 50 a yellowish one, and 20 or less a red
  // one. A full value of 0 gives none, which is how parts without a magazine stay unmarked.
  if (full < 1 || left > full / 2) return "";
  return (left <= full / 5 ? UI_All::Color_Red : UI_All::Color_Yellowish) + mark;
}

std::string warningsOf(const std::string& instance, const std::string& model) {
  const Kind kind = parts::kindOf(model);
  if (kind == Kind::Chassis) return "";
  // Parts that are not weapons get a magazine of 0, so only their durability, measured against
  // 100, can raise a warning.
  const int magazine = parts::isWeapon(kind) ? plain().getInt(model + "_BulletMax_Value") : 0;
  return lowMark(secure().getInt(instance + "_Bullet"), magazine, "弹") +
         lowMark(secure().getInt(instance + "_Naijiu"), 100, "耐");
}

// A tab of the page, or without `SetTab` one of its rows.
class UI_2Jqv_TankWeaponList_button : public Component {
 public:
  std::string SetTab;
  std::string WeaponList_Save;  // the row's instance

  // Rows are reused for other instances, so every label and icon is set each time, also to empty;
  // otherwise the last instance's marks would remain.
  void show(const std::string& instance) {
    object().name = WeaponList_Save = instance;
    const std::string ID = parts::modelOf(instance);
    const int Lv = parts::reformLevel(instance);
    const bool mounted = parts::isMounted(instance);

    icon->art = partArt(ID);
    icon->colour = mounted ? Color{0.4f, 0.4f, 0.4f} : Color{};
    icon_slv->art = ui::artOr(join("Weapon_Slv", gradeOf(ID)), "");
    label_name->text = parts::nameOf(ID);
    label_lv->text = Lv == 0 ? "" : join(UI_All::Color_Yellowish, "+", Lv);
    label_use->text = mounted ? UI_All::Color_Yellowish + "使用中" : "";
    label_tip->text = mounted ? "" : warningsOf(instance, ID);
    lock_tip->activate(parts::isLocked(instance));
    object().get<ui::Button>().selected = mounted;
  }

  void fields(Fields& f) override {
    f("SetTab", SetTab);
    f("icon", icon);
    f("icon_slv", icon_slv);
    f("label_name", label_name);
    f("label_lv", label_lv);
    f("label_use", label_use);
    f("label_tip", label_tip);
    f("lock_tip", lock_tip);
  }

  void lateFrame() override {
    // Rows have no SetTab, and show() alone decides how they look.
    if (SetTab.empty()) return;
    auto& tab = object().get<ui::Button>();
    tab.selected = SetTab == Page::Tab_Num;
    // The tab already shown can't be pressed again.
    tab.usable = !tab.selected;
  }

  void pressed() override {
    if (SetTab.empty()) {
      UI_All::TankWeaponListID = WeaponList_Save;
      UI_All::OpenOrClose_UI(UI_All::WeaponView, true);
    } else {
      Page::Tab_Num = SetTab;
    }
  }

 private:
  Ref<ui::Image> icon, icon_slv;
  Ref<ui::Label> label_name, label_lv, label_use, label_tip;
  Ref<Object> lock_tip;
};
COMPONENT(UI_2Jqv_TankWeaponList_button);

// Every slot of a kind, by the product of grade and level; equal ones in their own order.
std::vector<std::string> bestFirst(Kind kind) {
  // A multimap keeps equal keys in order of insertion, which gives ties their slot order. Grade 3
  // at level 2 scores 3 * 3 = 9 and comes before grade 4 at level 0, which scores 4. Free slots
  // are listed as well; AddButton() drops them.
  std::multimap<int, std::string, std::greater<>> byScore;
  for (int slot = 0; slot < Game_TankWeapon::ListMax; ++slot) {
    const std::string instance = parts::instanceKey(kind, slot);
    byScore.emplace(gradeOf(parts::modelOf(instance)) * (parts::reformLevel(instance) + 1), instance);
  }
  std::vector<std::string> instances;
  for (const auto& [score, instance] : byScore) instances.push_back(instance);
  return instances;
}

}  // namespace

void UI_2Jqv_TankWeaponList::AddButton(const std::string& WeaponList_Save) {
  if (parts::modelOf(WeaponList_Save).empty() || !TankWeaponList.emplace(WeaponList_Save, 1).second) return;
  // The map already contains the new instance, so its size less one is the row to use. A row is
  // created only when the earlier listings left too few.
  const std::size_t index = TankWeaponList.size() - 1;
  if (index == Grid_Tag_obj->children().size()) instantiateIn(*TankWeaponList_button, *Grid_Tag_obj);
  Grid_Tag_obj->children()[index]->get<UI_2Jqv_TankWeaponList_button>().show(WeaponList_Save);
}

void UI_2Jqv_TankWeaponList::fields(Fields& f) {
  f("Grid_Tag_obj", Grid_Tag_obj);
  f("TankWeaponList_button", TankWeaponList_button);
  f("ScrollView_obj", ScrollView_obj);
}

void UI_2Jqv_TankWeaponList::lateFrame() {
  if (ReTurn || Tab_Now != Tab_Num) refresh();
}

void UI_2Jqv_TankWeaponList::refresh() {
  ReTurn = false;
  ++ReTurn_State;
  Tab_Now = Tab_Num;
  // Must be cleared before the first AddButton(), which takes the row number from the map's size.
  TankWeaponList.clear();

  const Kind kind = parts::kindNamed(Tab_Num);
  // A kind that is not a weapon has a single part in use; weapons are gathered mount by mount
  // instead.
  if (!parts::isWeapon(kind)) AddButton(parts::inUse(kind));
  for (int mount = 0; mount < parts::MountCount; ++mount)
    if (const std::string weapon = parts::weaponOn(mount); parts::kindOf(weapon) == kind) AddButton(weapon);
  for (const std::string& instance : bestFirst(kind)) AddButton(instance);

  // A longer listing before this one may have left more rows than are filled now, so the helper is
  // given the number in use.
  ui::rows(*Grid_Tag_obj, *TankWeaponList_button, TankWeaponList.size());
  ScrollView_obj->toTop();
}
