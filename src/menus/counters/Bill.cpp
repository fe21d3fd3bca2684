#include "core/Game.h"
#include "engine/ui/ui.h"
#include "hud/HudScreen.h"
#include "items/Game_Items.h"
#include "menus/Figures.h"
#include "menus/counters/Reform.h"

bool Bill::canBePaid() const { return Game_Items::GetNum(material) >= count && secure().getInt("Gold") >= gold; }

void Bill::pay() const {
  Game_Items::Get_Items(material, -int(count), false);
  Game::GetGold(-int(gold));
}

void Bill::show(Object& panel) const {
  const int held = Game_Items::GetNum(material);
  ui::image(panel, "Material").art = itemArt(material);
  ui::Label& need = ui::label(panel, "label_need");
  need.text = join(Game_Items::nameOf(material), " ", count > 0 ? join(count) : "-", "个/拥有 ", held, "个");
  need.colour = held >= count ? ui::kTextColour : kLackColour;
  showCost(ui::part(panel, "label_gold"), gold);
}

void Bill::showNone(Object& panel, const std::string& remark) {
  ui::image(panel, "Material").art.clear();
  for (const char* label : {"label_need", "label_gold"}) showPrice(ui::part(panel, label), remark, false);
}
