#include "menus/popups/UI_3Jqv_HumanWeapon.h"

#include "core/Game.h"
#include "engine/ui/ui.h"
#include "hero/Player_1.h"
#include "hud/UI_All.h"

COMPONENT(UI_3Jqv_HumanWeapon);

namespace {

struct Rack {
  const char* Type;
  const char* title;
  int count;
  int& chosen;

  std::string id(int number) const { return join(Type, "_", number); }
};

const Rack& rackOf(int tab) {
  static const Rack main{"Human_Weapon", "主武器列表", Player_1::kWeapons, Player_1::Human_Weapon_Num};
  static const Rack secondary{"Human_SecondaryWeapon", "副武器列表", Player_1::kSecondaryWeapons,
                              Player_1::Human_SecondaryWeapon_Num};
  return tab == 2 ? secondary : main;
}

class UI_3Jqv_HumanWeapon_button : public Component {
 public:
  static constexpr int kOpeners = 10000;  // and the tab that they open

  int Num = 0;  // 0: a row
  int ID = 0;   // the weapon of a row

  void fields(Fields& f) override { f("Num", Num); }

  void lateFrame() override {
    if (Num == 0) return;
    const Rack& rack = rackOf(Num - kOpeners);
    object().get<ui::Button>().icon = ui::artOr(rack.id(rack.chosen), "Items_0");
  }

  void pressed() override {
    if (Num != 0) {
      UI_3Jqv_HumanWeapon::on = true;
      UI_3Jqv_HumanWeapon::TabNum = Num - kOpeners;
    } else if (Game::IsFire) {
      UI_All::Tip("战斗中，不可更换装备");
    } else {
      const Rack& rack = rackOf(UI_3Jqv_HumanWeapon::TabNum);
      plain().setInt(join(rack.Type, "_Num"), rack.chosen = ID);
    }
    Game::Game_AllReTurn();
  }
};
COMPONENT(UI_3Jqv_HumanWeapon_button);

void fillRow(Object& row, const Rack& rack, int number) {
  const std::string id = rack.id(number);
  const float rate = plain().getFloat(id + "_AtkRate");
  ui::image(row, "Icon").art = ui::artOr(id, "Items_0");
  ui::write(row, "Name", UI_All::Color_Yellow + plain().getText(id + "_Name"));
  ui::write(row, "Tip", UI_All::Color_Grey + plain().getText(id + "_Tip"));
  ui::write(row, "Attack", rate == 0 ? "-" : join(toInt(rate * float(Player_1::Human_Atk))));

  const bool inUse = number == rack.chosen;
  Object& button = ui::part(row, "Choose");
  button.get<ui::Button>().usable = !inUse;
  button.get<UI_3Jqv_HumanWeapon_button>().ID = number;
  ui::write(button, "Caption", inUse ? UI_All::Color_Yellowish + "使用中" : UI_All::Color_White + "装备");
}

}  // namespace

void UI_3Jqv_HumanWeapon::lateFrame() {
  if (!std::exchange(ReTurn, false)) return;
  Object& panel = object().at("Popup");
  if (on && !panel.ownActive()) ui::widget<ui::ScrollView>(panel, "List").toTop();
  panel.activate(on);
  if (!on) return;

  const Rack& rack = rackOf(TabNum);
  ui::write(panel, "Title", rack.title);
  std::vector<int> owned;
  for (int number = 1; number <= rack.count; ++number)
    if (secure().getInt(rack.id(number) + "_Have") == 1) owned.push_back(number);
  const std::vector<Object*> rows = ui::rows(ui::part(panel, "List"), load("hand_weapon_row"), owned.size());
  for (std::size_t i = 0; i < rows.size(); ++i) fillRow(*rows[i], rack, owned[i]);
}
