#include "menus/counters/Stock.h"

#include "engine/ui/ui.h"
#include "hud/HudScreen.h"
#include "items/Catalogue.h"
#include "items/Game_Items.h"
#include "items/Game_TankWeapon.h"
#include "items/Notices.h"
#include "items/PartCatalogue.h"
#include "menus/Figures.h"
#include "menus/popups/UI_3Jqv_ViewTip_button.h"

namespace {

bool isItem(const std::string& id) { return id.starts_with("Items_"); }
std::string kindWord(const std::string& model) { return parts::word(parts::kindOf(model)); }

// On one line what an item is and its kind. What it needs is left to the view of it.
std::string inOneLine(const std::string& tip) {
  return replaceAll(tip.substr(0, tip.find('\n', tip.find('\n') + 1)), "\n", " ");
}

}  // namespace

bool isWare(const std::string& id) {
  if (isItem(id)) return Game_Items::isItem(id);
  return parts::kindOf(id) != parts::Kind::None && PartCatalogue::of(parts::kindOf(id)).has(id);
}

std::string nameOfWare(const std::string& id) { return isItem(id) ? Game_Items::nameOf(id) : parts::nameOf(id); }

void showWare(Object& row, const std::string& id, const std::string& price) {
  ui::image(row, "icon").art = isItem(id) ? itemArt(id) : partArt(id);
  ui::write(row, "label_name", nameOfWare(id));
  ui::write(row, "label_jiage", price);
  ui::write(row, "label_tip",
            isItem(id) ? inOneLine(plain().getText(id + "_tip")) : inTwoLines(plain().getText(id + "_Tip")));
  ui::widget<UI_3Jqv_ViewTip_button>(row, "ViewTip_obj").Input(id, isItem(id) ? "Items" : kindWord(id));
  if (Object* badge = row.child("Grade")) badge->get<ui::Image>().art = isItem(id) ? "" : gradeArt(id);
}

bool handOver(const std::string& id, int count) {
  if (!isItem(id)) return !Game_TankWeapon::CheckTypeFull(kindWord(id), true) && Game_TankWeapon::GetTagWeapon(id, 0);
  const bool fits = Game_Items::GetNum(id) <= Game_Items::capOf(id) - count;
  if (fits)
    Game_Items::Get_Items(id, count, true);
  else
    notice::refuse(Game_Items::nameOf(id) + "已经拿不下了");
  return fits;
}
