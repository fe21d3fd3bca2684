#include <algorithm>

#include "core/Game.h"
#include "core/Pacing.h"
#include "engine/platform.h"
#include "hud/UI_2Jqv_SetKeyCode.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "hud/buttons/HudButton.h"
#include "party/Game_Pet.h"

namespace {

constexpr const char* kOrderNames[] = {"跟随", "进攻", "防御"};

// The dog's two buttons. One gives it the next order, which it obeys as far as it likes the hunter; the other links
// the player's view to it.
class UI_button_PetUse : public HudButton {
 public:
  enum Role { kOrder, kViewLink };
  int Num = kOrder;
  Ref<ui::Label> label_text;
  Ref<ui::Bar> icon_PetBar;
  Ref<Object> icon_on, icon_off;

  void fields(Fields& f) override {
    f("Num", Num);
    f("label_text", label_text);
    f("icon_PetBar", icon_PetBar);
    f("icon_on", icon_on);
    f("icon_off", icon_off);
  }

  void pressed() override {
    if (Game::ActionStop || Game::Player_State_Inaction || Game_Pet::User_Pet_Num == 0) return;
    if (Num == kOrder)
      giveOrder();
    else
      switchLink();
    refresh();
    Game::Game_AllReTurn();
  }

  void lateFrame() override {
    if (Game::Player_State_Inaction) on = true;
    if (on) {
      on = !hasPassed(timer, 1);
      button().usable = !on;
    }
    // A change of body cannot wait for the clock: the scope's button takes the same place.
    const int second = platform::now().second;
    if (second != System_TimeCheck || Game::User_Num != shownBody) refresh();
    System_TimeCheck = second;
    shownBody = Game::User_Num;
  }

 private:
  // At a wheel its keys rest, and the button shows none.
  Key key() const override {
    if (Game::User_Num != kHunter) return Key();
    return Num == kOrder ? UI_2Jqv_SetKeyCode::Pet_Use : UI_2Jqv_SetKeyCode::Pet_See;
  }
  bool hearsKey() const override { return !UI_fire::UI_open && keysAreFree() && isSlidIn(); }

  void giveOrder() {
    if (std::exchange(on, true)) return;
    const bool obeys = Game_Pet::Pet_Value_LikePower >= randomInt(0, 100);
    if (obeys) Game_Pet::User_Pet_State_Num = (Game_Pet::User_Pet_State_Num + 1) % int(std::size(kOrderNames));
    (obeys ? UI_fire::Say_Dog1_on : UI_fire::Say_Dog2_on) = true;
    // A dog that rides answers from the vehicle.
    UI_fire::Tip(UI_fire::Color_White, obeys ? "汪！" : "呜呜",
                 Game_Pet::Pet_obj_Tag ? Game_Pet::Pet_v3 : Game::Player_Pos, 1);
  }

  void switchLink() {
    if (Game::IsFire) {
      UI_fire::Say_error_on = true;
      return Game::note("战斗中，不要分心", 1);
    }
    const bool links = !Game::Pet_UseSee_on;
    if (links && !Game::Pet_UseSee_can) return UI_All::Tip("需重新链接");
    if (on || (links && Game::User_Num != kHunter)) return;
    on = true;
    Game::Pet_UseSee_on = links;
    Game::Pet_UseSee_can = false;
    Game::note(links ? "进行链接视野！" : "解除链接视野！", 1);
    (links ? UI_fire::Say_right_on : UI_fire::Say_error_on) = true;
  }

  void refresh() {
    const bool isOwned = Game_Pet::User_Pet_Num != 0;
    if (Num == kViewLink) return showLink(isOwned);
    if (!isOwned) return;
    const float most = float(std::max(Game_Pet::Pet_Value_ActionPowerMax, 1));
    icon_PetBar->value = clamp(float(Game_Pet::Pet_Value_ActionPower) / most, 0, 1);
    label_text->text = kOrderNames[Game_Pet::User_Pet_State_Num];
  }

  // It stands below the satellite map's button, or in its place.
  void showLink(bool isOwned) {
    slide(isOwned && Game::User_Num == kHunter && !Game::User_OnlyOne && !Game::User_Observer);
    object().parent()->localPlace({0, secure().getInt("Items_Map") >= 1 ? 103.f : 180.f});
    icon_on->activate(Game::Pet_UseSee_on);
    icon_off->activate(!Game::Pet_UseSee_on);
  }

  bool on = true;   // locked
  float timer = 0;  // s of the lock so far
  int System_TimeCheck = -1, shownBody = -1;
};
COMPONENT(UI_button_PetUse);

}  // namespace
