#include "menus/popups/UI_3Jqv_ReName.h"

#include "core/Game.h"
#include "dialogue/UI_NpcSay.h"
#include "dialogue/Vocabulary.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "party/Game_Pet.h"
#include "vehicles/Player.h"
#include "vehicles/Player_Ship.h"

COMPONENT(UI_3Jqv_ReName);

namespace {

// What is being named.
struct Bearer {
  std::string* name;  // where it holds its name while the game runs
  std::string key;
  int afterthought;  // the conversation that follows
};

std::optional<Bearer> bearer() {
  switch (UI_3Jqv_ReName::Num) {
    case UI_3Jqv_ReName::kPet: return Bearer{&Game_Pet::Pet_Name, "Pet_Name", 100157};
    case UI_3Jqv_ReName::kTank: return Bearer{&Player::own()->Name, "RwTankName", 100156};
    case UI_3Jqv_ReName::kSailedShip:
      if (auto* ship = Game::Player_obj->find<Player_Ship>(); ship && ship->Name.empty())
        return Bearer{&ship->Name, join("Ship", ship->ID, "_Name"), 100158};
  }
  return {};
}

const char* question() {
  if (UI_3Jqv_ReName::Num == UI_3Jqv_ReName::kPet) return "它歪着头，等你叫它";
  return UI_3Jqv_ReName::Num == UI_3Jqv_ReName::kSailedShip ? "没有名字的船，出不了海" : "这辆战车，叫什么来着……";
}

class UI_3Jqv_ReName_InputButton : public Component {
 public:
  Ref<ui::TextInput> Input_Name;

  void fields(Fields& f) override { f("Input_Name", Input_Name); }
  void enabled() override {
    Input_Name->text.clear();
    Input_Name->onSubmit = [this] { pressed(); };
  }

  // Wherever he clicks meanwhile: the world goes on, and the letters of the name would steer him.
  void lateFrame() override {
    if (!UI_All::Panel_3Jqv_Tip_on && !ui::TextInput::focused()) Input_Name->focus();
  }

  void pressed() override {
    const std::string typed = std::exchange(Input_Name->text, "");
    if (const auto named = bearer(); named && !typed.empty())
      christen(*named, typed);
    else
      UI_fire::Say_error_on = true;
    Game::Game_AllReTurn();
  }

 private:
  static void christen(const Bearer& named, const std::string& name) {
    *named.name = name;
    secure().setText(named.key, name);
    UI_3Jqv_ReName::on = false;
    UI_fire::Say_right_on = true;
    UI_All::Tip(join(UI_All::Color_Yellowish, "更名为：", UI_All::Color_Blue, text::literal(name)));
    UI_NpcSay::Say(named.afterthought);
  }
};
COMPONENT(UI_3Jqv_ReName_InputButton);

void askTankName(const script::Call&) {
  if (UI_3Jqv_ReName::on || !secure().getText("RwTankName").empty()) return;
  UI_3Jqv_ReName::on = true;
  UI_3Jqv_ReName::Num = UI_3Jqv_ReName::kTank;
}

std::string givenName(const std::string& key) { return text::literal(secure().getText(key)); }

const script::Effects effects{{"askTankName", {}, askTankName}};
const script::Questions questions{
    {"givenName", {script::Kind::Text}, [](const script::Call& c) { return givenName(c.text(0)); }},
    {"shipName",
     {},
     [](const script::Call&) { return givenName(join("Ship", plain().getInt("User_ShipID"), "_Name")); }},
};

}  // namespace

void UI_3Jqv_ReName::lateFrame() {
  if (on != Panel_3Jqv_ReName->ownActive()) UI_fire::KeyCode_ReTurn_on = true;  // the action buttons make way
  Panel_3Jqv_ReName->activate(on);
  if (on) ui::write(object(), "Text", question());
}
