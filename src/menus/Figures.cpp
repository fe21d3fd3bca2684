#include "menus/Figures.h"

#include "engine/ui/ui.h"
#include "hud/HudScreen.h"
#include "items/TankParts.h"

std::string partArt(const std::string& model) { return itemArt(parts::iconOf(model)); }

std::string artOfInstance(const std::string& instance) {
  const std::string model = parts::modelOf(instance);
  return model.empty() ? "" : partArt(model);
}

std::string gradeArt(const std::string& model) {
  return ui::artOr(join("Weapon_Slv", plain().getInt(model + "_Slv", 1)), "");
}

std::string inTwoLines(const std::string& tip) {
  const std::size_t end = tip.find('\n');
  return end == tip.npos ? tip : tip.substr(0, end + 1) + replaceAll(tip.substr(end + 1), "\n", "  ");
}

void showGauge(Object& label, int value, int most) {
  label.get<ui::Label>().text = join(value, "/", most);
  label.findBelow<ui::Bar>()->value = most > 0 ? clamp(float(value) / float(most), 0, 1) : 0;
}

void showPrice(Object& label, std::string text, bool isDue, bool canPay) {
  auto& price = label.get<ui::Label>();
  price.text = std::move(text);
  price.colour = !isDue ? Color::rgb(0x8F8268) : canPay ? Color::rgb(0xF0C060) : kLackColour;
}

void showCost(Object& label, std::int64_t gold) {
  showPrice(label, gold > 0 ? inGold(gold) : "- 金币", gold > 0, secure().getInt("Gold") >= gold);
}
