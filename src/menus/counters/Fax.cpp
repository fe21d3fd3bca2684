// The tank's fax, which sends it to any town it has been to, and the buttons of the hunter's fixed-point fax.
#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "core/Game_ToScene.h"
#include "core/Locations.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Game_Items.h"
#include "items/Human_Weapon_all.h"
#include "items/Notices.h"
#include "menus/UI_2Jqv.h"

namespace {

const std::string kBattery = "Items_chuanzhenNeed";
constexpr int kFullReserve = 1000;

int& reserve = Game_EventTimer::ChuanzhenNeedReserve_timer;

bool hasBattery() { return Game_Items::GetNum(kBattery) > 0; }
bool hasPower() { return hasBattery() || reserve >= kFullReserve; }

void drawPower() {
  if (hasBattery()) return Game_Items::Get_Items(kBattery, -1, false);
  reserve = 0;
  plain().setInt("ChuanzhenNeedReserve_timer", 0);
}

class UI_2Jqv_Chuanzhen_button : public Component {
 public:
  const KnownTown* town = nullptr;

  bool TagSave() const { return secure().getInt(town->key) == 1; }

  void pressed() override {
    if (!TagSave() || !hasPower()) return refuse();
    drawPower();
    Game::TrainStation_ID = Game::Transfer_ID = 0;
    Game_ToScene::IsFixed = true;
    Game_ToScene::IsPointFax = UI_fire::UI_open = UI_2Jqv::on = false;
    Game_ToScene::ToScene(town->gate.area, town->gate.arrival, kByLand, kTown);
    // The change comes a second later. Who leaves the game before that has arrived all the same.
    for (const std::string_view who : {locationNameOf(Game::User_Num), {"Human"}}) town->gate.store(who);
    UI_fire::Say_Transport_on = true;
    Game::Game_AllReTurn();
  }

 private:
  static void refuse() {
    if (hasBattery()) return notice::refuse(reserve < kFullReserve ? "备用电源充能中" : "条件不足");
    UI_fire::Say_error_on = true;
    UI_All::Tip(UI_All::Color_Yellowish + "缺少" + Game_Items::nameOf(kBattery));
  }
};
COMPONENT(UI_2Jqv_Chuanzhen_button);

class FaxPage : public Component {
 public:
  void fields(Fields& f) override { f("entry", entry); }

  void enabled() override {
    const std::vector<Object*> entries = ui::rows(ui::part(object(), "Towns"), *entry, knownTowns().size());
    for (std::size_t i = 0; i < entries.size(); ++i) {
      auto& choice = entries[i]->get<UI_2Jqv_Chuanzhen_button>();
      choice.town = &knownTowns()[i];
      auto& button = entries[i]->get<ui::Button>();
      button.text = choice.TagSave() ? choice.town->name : "";
      button.usable = choice.TagSave() && hasPower();
      ui::show(*entries[i], "NoSignal", !choice.TagSave());
    }
    showPower();
  }

 private:
  Ref<Object> entry;

  void showPower() {
    const std::string &White = UI_All::Color_White, &Blue = UI_All::Color_Blue;
    ui::write(object(), "label_need",
              join(White, Game_Items::nameOf(kBattery), " （", Blue, Game_Items::GetNum(kBattery), White, "）"));
    const std::string charge = reserve < kFullReserve ? join("充能中..", float(reserve) / 10, "%") : "已准备";
    ui::write(object(), "label_needreserve", join(White, "备用电源 （", Blue, charge, White, "）"));
    ui::bar(object(), "Reserve").value = clamp(float(reserve) / kFullReserve, 0, 1);
  }
};
COMPONENT(FaxPage);

class UI_3jqv_FixedPointFax_button : public Component {
 public:
  enum Role { kGo, kRecord };
  int Num = kGo;

  void fields(Fields& f) override { f("Num", Num); }

  void lateFrame() override {
    const std::string recorded = plain().getText("FixedPointFax_mapName");
    object().get<ui::Button>().usable = Num == kRecord || (!recorded.empty() && recorded != "-");
  }

  void pressed() override {
    if (Num == kRecord) Human_Weapon_all::SetFixedPointFax();
    if (Num == kGo) Human_Weapon_all::GoFixedPointFax();
  }
};
COMPONENT(UI_3jqv_FixedPointFax_button);

}  // namespace
