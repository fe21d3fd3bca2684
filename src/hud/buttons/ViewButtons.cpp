// The buttons that change what the player sees of the world: zoom, map, scope and the observer's pad.
#include "core/Game.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "hud/UI_2Jqv_SetKeyCode.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "hud/buttons/HudButton.h"
#include "menus/UI_2Jqv.h"

namespace {

// Zooms by one step, for the present kind of body. The camera keeps the step within its limits.
class UI_MC_button : public HudButton {
 public:
  int Num = 0;  // 1 out, 0 in

  void fields(Fields& f) override { f("Num", Num); }
  void pressed() override {
    const char* step = MainCamera::stepKey();
    plain().setInt(step, plain().getInt(step) + (Num == 1 ? 1 : -1));
    MainCamera::ReTurn_on = true;
  }

 private:
  Key key() const override { return Num == 1 ? UI_2Jqv_SetKeyCode::Map_Up : UI_2Jqv_SetKeyCode::Map_Down; }
  bool hearsKey() const override { return !UI_fire::UI_open && keysAreFree(); }
};
COMPONENT(UI_MC_button);

// Opens the satellite map for whoever owns one; on that screen it switches between the area and the world.
class UI_button_map : public HudButton {
 public:
  enum Role { kOpenMap, kWorldSwitch };
  int Num = kOpenMap;

  void fields(Fields& f) override { f("Num", Num); }

  void pressed() override {
    if (Num == kWorldSwitch) return plain().setInt("map_WorldMap_on", !showsWorld());
    if (Game::ActionStop || UI_NpcSay::NpcSay_on) return;
    if (ownsMap()) openMap();
    Game::Game_AllReTurn();
  }

  void lateFrame() override {
    if (Num == kWorldSwitch)
      button().pictures = {showsWorld() ? "world_on" : "world_off"};
    else
      slide(ownsMap() && !UI_fire::UI_open && !Game::IsInDream_on && !Game::User_Observer);
  }

 private:
  Key key() const override { return Num == kOpenMap ? UI_2Jqv_SetKeyCode::Map : Key(); }
  bool hearsKey() const override { return isSlidIn() && keysAreFree(); }

  static bool ownsMap() { return secure().getInt("Items_Map") > 0; }
  static bool showsWorld() { return plain().getInt("map_WorldMap_on") != 0; }

  static void openMap() {
    constexpr int kMapPage = 5;
    if (Game::Player_State_Inaction) {
      UI_All::Tip(UI_All::Color_Red + "暂时无法使用");
    } else if (Game::InSide_on || Game::NoMap_on) {
      UI_All::Tip(UI_All::Color_Red + "卫星连接丢失");
      UI_fire::Say_error_on = true;
    } else {
      UI_2Jqv::open(kMapPage);
    }
  }
};
COMPONENT(UI_button_map);

// Switches the sniper aim of whatever vehicle is driven. The overload notice slides it away; on foot its parent goes.
class UI_button_Sniper : public HudButton {
 public:
  float timer = 1;  // s until a lock may end
  bool on = false;  // locked
  Ref<ui::Image> icon_off, icon_over;
  Ref<Object> Tip_Sniper_obj;

  void fields(Fields& f) override {
    f("icon_off", icon_off);
    f("icon_over", icon_over);
    f("Tip_Sniper_obj", Tip_Sniper_obj);
  }

  void pressed() override {
    if (Game::ActionStop || !isOffered()) return;
    if (Game::Player_State_Inaction) return UI_fire::Tip(UI_fire::Color_Red, "暂时无法行动", Game::Player_Pos, 1);
    if (!std::exchange(on, true)) {
      Game::Player_Sniper = !Game::Player_Sniper;
      if (Game::Player_Sniper) instantiate(*Tip_Sniper_obj, Game::Player_Pos);
    }
    UI_fire::KeyCode_ReTurn_on = true;
    Game::Game_AllReTurn();
  }

  void lateFrame() override {
    object().parent()->get<ui::Tween>().play(isOffered());
    if (timer > 0) timer -= frameTime();
    if (on) {
      on = timer > 0;
      button().usable = !on;
      if (!on) timer = 1;
    }
    const Color shown{1, 1, 1, 1}, hidden{0, 0, 0, 0};
    icon_off->colour = Game::Player_Sniper ? shown : hidden;
    icon_over->colour = !Game::Player_Sniper && !button().usable ? shown : hidden;
  }

 private:
  Key key() const override { return UI_2Jqv_SetKeyCode::Tank_Sniper; }
  bool hearsKey() const override { return !Game::Stop && isOffered() && isSlidIn(); }

  static bool isOffered() { return (Game::inTank() || Game::User_Num == kShip) && !Game::User_Observer; }
};
COMPONENT(UI_button_Sniper);

// Pans the observer's camera while it is held.
class UI_button_observer : public HudButton {
 public:
  int Num = 1;  // 1 up, 2 down, 3 left, 4 right

  void fields(Fields& f) override { f("Num", Num); }
  void started() override {
    // A release always counts, or the camera would drift on.
    button().onPress = [&panning = direction()](bool down) {
      panning = down && Game::User_Observer && !Game::ActionStop;
    };
  }

 private:
  bool& direction() const {
    if (Num == 1) return Game::User_Observer_Camera_Pos_Up;
    if (Num == 2) return Game::User_Observer_Camera_Pos_Down;
    return Num == 3 ? Game::User_Observer_Camera_Pos_Left : Game::User_Observer_Camera_Pos_Right;
  }
};
COMPONENT(UI_button_observer);

}  // namespace
