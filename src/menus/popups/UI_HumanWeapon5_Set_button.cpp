// Ami's bench, where the lenses of the laser gun are tried out.
#include "core/Game.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/ui/ui.h"
#include "hud/HudScreen.h"
#include "hud/Popups.h"
#include "hud/UI_All.h"
#include "items/Game_Items.h"
#include "items/Human_Weapon_all.h"
#include "menus/popups/UI_3Jqv_ItemsUse.h"
#include "party/Game_Team.h"

namespace {

using Kit = Human_Weapon_all;

// Indexes both the names and the icons of the team.
constexpr int kAmi = 153;  // in the roster
constexpr const char* kQualities[] = {"Atk", "Scatter", "Size", "Consume"};

void closeWith(const std::string& remark) {
  UI_All::OpenOrClose_UI(UI_All::LensSetup, false);
  UI_NpcSay::SayOn(Game_Team::Team_ApcName[kAmi], Game_Team::Team_ApcIconName[kAmi], remark);
}

// Serves every button and lens cell of the bench, told apart by Num. showLens() writes the lens
// into the cell whenever it is drawn, so a press acts on the lens that the cell shows at that
// moment.
class UI_HumanWeapon5_Set_button : public Component {
 public:
  // The first three are 0, 1 and 2. A tab or slot adds its position to its base, so 103 is the
  // third tab and 1002 the second slot.
  enum Role { kRow, kConfirm, kCancel, kTabs = 100, kSlots = 1000 };  // tabs and slots: and their position

  int Num = kRow;
  std::string Items_Name;  // the lens that it shows

  void fields(Fields& f) override { f("Num", Num); }

  void pressed() override {
    if (Num == kRow) {
      UI_All::ItemsName = Items_Name;
      UI_3Jqv_ItemsUse::on = true;
    } else if (Num == kConfirm) {
      // Only confirming keeps the lenses; cancelling closes the bench without this call.
      Kit::keepLenses();
      closeWith("调整好了！赶紧试试吧！");
    } else if (Num == kCancel) {
      // The comparisons run upwards, so whatever is left below kSlots after this one is a tab.
      closeWith("怎么，不调整了吗？");
    } else if (Num < kSlots) {
      UI_All::Panel_HumanWeapon5_Set_tabNum = Num - kTabs;
    } else if (!Items_Name.empty()) {
      // A slot without a lens has no card to open, and its press only asks for a refresh.
      UI_All::ViewTipID = Items_Name;
      UI_All::ViewTipType = "Items";
      UI_All::OpenOrClose_UI(UI_All::ViewTip, true);
    }
    Game::Game_AllReTurn();
  }
};
COMPONENT(UI_HumanWeapon5_Set_button);

std::string markOf(const std::string& lens) {
  static const std::map<std::string, const char*> kKinds = {
      {"强透镜", "Atk"}, {"棱镜", "Scatter"}, {"会聚透镜", "Size"}, {"高透镜", "Consume"}};
  constexpr const char* kColours[] = {"Red", "Blue", "Yellow", "Green", "Black", "Purple"};
  const std::string type = plain().getText(lens + "_LensType");
  const int colour = plain().getInt(lens + "_LensColor");
  // The type 源镜 takes its mark from its colour, counted from 1: colour 3 gives
  // "Weapon5_icon_LensColor_Yellow". With a colour outside 1 to 6 it gets no mark, since kKinds
  // does not list it.
  if (type == "源镜" && colour >= 1 && colour <= 6) return join("Weapon5_icon_LensColor_", kColours[colour - 1]);
  return kKinds.contains(type) ? join("Weapon5_icon_Lens", kKinds.at(type)) : "";
}

std::string gradeOf(const std::string& lens) {
  constexpr const char* kGrades[] = {"D级", "C级", "B级", "A级", "S级", "SS级", "SSS级"};
  // The first quality with a grade other than 0 decides, in the order of kQualities. Grade 3 reads
  // "B级", and anything above 7 reads as the highest.
  for (const char* quality : kQualities)
    if (const int grade = plain().getInt(join(lens, "_Lens", quality, "Lv"))) return kGrades[clamp(grade, 1, 7) - 1];
  return "";
}

// The figure is the number held for a lens in the bag, but the grade for one in a slot.
void showLens(Object& cell, const std::string& lens, std::string figure) {
  cell.get<UI_HumanWeapon5_Set_button>().Items_Name = lens;
  ui::image(cell, "Icon").art = itemArt(lens);
  ui::image(cell, "Mark").art = markOf(lens);
  ui::write(cell, "Figure", std::move(figure));
}

void listLenses(Object& panel, int slot) {
  std::vector<std::string> lenses;
  for (int entry = 0; entry < Game_Items::ListMax; ++entry) {
    const std::string id = plain().getText(Game_Items::listKey(entry));
    // The list may name items that are used up, so the count is checked as well as the fit.
    if (Kit::lensFits(id, slot) && Game_Items::GetNum(id) > 0) lenses.push_back(id);
  }
  const std::vector<Object*> cells = ui::rows(ui::part(panel, "Bag"), load("lens_cell"), lenses.size());
  for (std::size_t i = 0; i < cells.size(); ++i) {
    // A single lens shows no number.
    const int count = Game_Items::GetNum(lenses[i]);
    showLens(*cells[i], lenses[i], count > 1 ? join(count) : "");
  }
  ui::show(panel, "Nothing", lenses.empty());
}

void fillBench(Object& panel) {
  int& chosen = UI_All::Panel_HumanWeapon5_Set_tabNum;
  // `chosen` is a reference, so the clamp also corrects the shared tab number before it is used in
  // a part's name.
  chosen = clamp(chosen, 1, Kit::kLensSlots);
  const bool changed = std::exchange(UI_All::Panel_HumanWeapon5_Set_ReTurn, false);
  // The chosen tab is made unusable by each redraw. If it is still usable here, the player has
  // just switched to it, and the bench is redrawn even without a request.
  if (!changed && !ui::button(panel, join("Tab", chosen)).usable) return;

  for (const char* quality : kQualities) {
    const int value = plain().getInt(join("HumanWeapon5_", quality, "Lv_value"));
    ui::write(panel, quality, join(value));
    // A value of 30 fills the gauge and 15 fills half. Only the gauge is limited; the number
    // beside it shows the full value.
    ui::bar(panel, join(quality, "/Gauge")).value = clamp(float(value) / 30, 0, 1);
  }
  for (int slot = 1; slot <= Kit::kLensSlots; ++slot) {
    showLens(ui::part(panel, join("Slot", slot)), Kit::lensIn(slot), gradeOf(Kit::lensIn(slot)));
    ui::Button& tab = ui::button(panel, join("Tab", slot));
    const char* look = slot == chosen ? "TankSetWeapon_button_Pos_on2" : "TankSetWeapon_button_Pos_off2";
    // All four states get the same picture, so hovering or disabling does not change the tab's
    // look.
    tab.pictures = {look, look, look, look};
    tab.selected = slot == chosen;
    tab.usable = !tab.selected;
  }
  ui::write(panel, "Position", join("位置 ", chosen));
  listLenses(panel, chosen);
}

void openBench(Object&) {
  Kit::Weapon5_SetReView();
  // Needed on opening, because the chosen tab may still be unusable from the last time, and
  // fillBench() would then draw nothing.
  UI_All::Panel_HumanWeapon5_Set_ReTurn = true;
}

const JoinPopup bench({.id = UI_All::LensSetup, .appear = openBench, .fill = fillBench});

}  // namespace
