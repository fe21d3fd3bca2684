// The panel of a device in the world: a start button, and either switches or a keypad.
#include "areas/objects/Scene_Device.h"
#include "core/Game.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/ui/ui.h"
#include "hud/Popups.h"
#include "hud/UI_All.h"
#include "items/Game_Items.h"

namespace {

// Null when the panel is not open, its object is gone or that object carries no device. The
// callers then leave the device alone.
Scene_Device* openDevice() {
  return UI_All::Scene_Device_on && UI_All::Scene_Device_obj ? UI_All::Scene_Device_obj->find<Scene_Device>() : nullptr;
}

void fill(Object& panel) {
  ui::write(panel, "label_Scene_Device_Tip", UI_All::Scene_Device_Tip);
  ui::write(panel, "label_Scene_Device_NeedTip", UI_All::Scene_Device_NeedTip);
  ui::show(panel, "Switches", UI_All::Scene_Device_Type == Scene_Device::kSwitches);
  ui::show(panel, "Keypad", UI_All::Scene_Device_Type == Scene_Device::kCodeLock);

  const Scene_Device* device = openDevice();
  for (int number = 1; number <= Scene_Device::kMostSwitches; ++number) {
    Object& row = ui::part(panel, join("Switch", number));
    row.activate(device && device->hasSwitch(number));
    // A row is active only if there is a device with this switch, so `device` is not null below.
    if (!row.ownActive()) continue;
    const std::vector<std::string>& names = device->wiring->Button_Name;
    // The names are indexed by the switch number itself, so entry 0 belongs to no switch. With
    // three entries switch 2 takes the last, and switch 3 shows its number.
    ui::write(row, "Name", number < std::ssize(names) ? names[number] : join(number));
  }
}

// The device is named while it asks whether to open, so it must outlast a refresh during that question.
void forget() {
  if (!UI_NpcSay::NpcSay_on) UI_All::Scene_Device_obj = nullptr;
}

const JoinPopup popup({.id = UI_All::SceneDevice, .fill = fill, .forget = forget});

class UI_Scene_Device_button : public Component {
 public:
  // Switch 3 is 13 for off and 23 for on, and digit 7 is 37. The handlers get the switch back with
  // Num % 10.
  enum Role { kStart = 1, kSwitchOff = 10, kSwitchOn = 20, kDigit = 30, kErase = 40, kConfirm = 41 };
  int Num = 0;  // the three in the middle have the switch or the digit added

  void fields(Fields& f) override { f("Num", Num); }

  void lateFrame() override {
    const Scene_Device* device = openDevice();
    if (!device) return;
    ui::Button& button = object().get<ui::Button>();
    // The start button works until the device runs, the others only while it runs.
    button.usable = Num == kStart ? device->Is_on && !device->On : device->On;
    // Each switch has two buttons, and the lamp plays forward on the one that matches its state:
    // on 13 while switch 3 is off, on 23 while it is on.
    if (Num > kSwitchOff && Num < kDigit)
      ui::tween(object(), "Lamp").play(device->isSwitchedOn(Num % 10) == (Num > kSwitchOn));
  }

  void pressed() override {
    if (Scene_Device* device = openDevice()) {
      work(*device);
      // Raised after work(), so the new switches or digits are in place by then. A refused press
      // raises it too.
      device->Check_on = true;
    }
    Game::Game_AllReTurn();
  }

 private:
  // Starting, confirming and erasing are decided before CanSet is asked, so a device that cannot
  // be changed refuses only switches and digits.
  void work(Scene_Device& device) const {
    if (Num == kStart) return start(device);
    if (Num == kConfirm) {
      device.Check_PassWord = true;
    } else if (Num == kErase) {
      // Removing a character from an empty string is undefined, hence the test.
      if (!device.Input_PassWord.empty()) device.Input_PassWord.pop_back();
    } else if (!device.CanSet) {
      UI_All::Tip(UI_All::Color_Red + "无法更改");
    } else if (device.On && Num >= kDigit) {
      device.Input_PassWord += join(Num - kDigit);
    } else if (device.On) {
      device.setSwitch(Num % 10, Num > kSwitchOn);
    }
  }

  static void start(Scene_Device& device) {
    // A running device returns before the payment, so a second press costs nothing.
    if (device.On || !device.Is_on) return;
    // A need of 0 passes even if none of the item is held.
    if (secure().getInt(device.NeedItems_Name) < device.NeedItems_Value)
      return UI_All::Tip(UI_All::Color_Red + "条件不足");
    Game_Items::Get_Items(device.NeedItems_Name, -device.NeedItems_Value, true);
    device.On = true;
  }
};
COMPONENT(UI_Scene_Device_button);

}  // namespace
