#include "areas/objects/Fittings.h"
#include "areas/objects/Scene_Device.h"
#include "areas/objects/Scene_JopUse_obj.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/behaviours/Rotators.h"
#include "dialogue/Apc_NpcSay.h"
#include "dialogue/UI_NpcSay.h"
#include "hud/UI_fire.h"

// The observation tower, dead for a hundred years. Once companions have mended all that is broken in its cellar, four
// switches start the power, and the panel becomes the console that turns the great aerial on and off. Every floor, and
// the tower as seen from outside, has one of these and shows as much of it as there is to see.
class Map_SpaceObservationTower : public Component {
 public:
  Ref<Object> Effect_RadioWaves;
  Ref<Object> Device_obj;                      // first a Scene_Device, then an Apc_NpcSay
  std::vector<Ref<Object>> DeviceJobUse_obj;   // the broken machines; entry 0 is not used
  Ref<Object> Light_on_obj, Light_off_obj;     // while the aerial sends, and while it is silent
  Ref<Object> Light_on_obj_1, Light_on_obj_2;  // lamps that turn while it sends
  Ref<Object> Power_on_obj, Power_off_obj;     // once there is power, and before

  void fields(Fields& f) override {
    f("Effect_RadioWaves", Effect_RadioWaves);
    f("Device_obj", Device_obj);
    f("DeviceJobUse_obj", DeviceJobUse_obj);
    f("Light_on_obj", Light_on_obj);
    f("Light_off_obj", Light_off_obj);
    f("Light_on_obj_1", Light_on_obj_1);
    f("Light_on_obj_2", Light_on_obj_2);
    f("Power_on_obj", Power_on_obj);
    f("Power_off_obj", Power_off_obj);
  }

  void validate(Problems& problems) override {
    for (const Ref<Object>& lamp : {Light_on_obj_1, Light_on_obj_2})
      problems.require(!lamp || lamp->find<RotAte>(), "Light_on_obj_1 and Light_on_obj_2 need a RotAte");
    for (std::size_t i = 1; i < DeviceJobUse_obj.size(); ++i)
      problems.require(DeviceJobUse_obj[i] && DeviceJobUse_obj[i]->find<Scene_JopUse_obj>(),
                       join("DeviceJobUse_obj: entry ", i, " is no work spot"));
    if (!Device_obj) return;
    const auto* device = Device_obj->find<Scene_Device>();
    problems.require(device && device->hasSwitch(kSwitches), "Device_obj needs a Scene_Device with four switches");
    problems.require(Device_obj->find<Apc_NpcSay>(), "Device_obj needs an Apc_NpcSay");
  }

  void started() override {
    showLights();
    if (!Device_obj || !hasPower()) return;
    auto& device = Device_obj->get<Scene_Device>();
    for (std::size_t i = 1; i < DeviceJobUse_obj.size(); ++i) {
      DeviceJobUse_obj[i]->get<Scene_JopUse_obj>().Finish = true;
      device.setSwitch(int(i), true);
    }
    device.Is_on = device.Check_on = true;
    device.CanSet = false;
  }

  void lateFrame() override {
    if (Device_obj) {
      auto& panel = Device_obj->get<Scene_Device>();
      const bool isConsole = hasPower() && !panel.Check_on;  // not before its switches have reached the generators
      panel.enable(!isConsole);
      Device_obj->get<Apc_NpcSay>().enable(isConsole);
    }
    if (!hasPassed(timer, 1)) return;
    if (Device_obj && !hasPower()) startPower();
    showLights();
  }

 private:
  static constexpr int kSwitches = 4;

  static bool hasPower() { return plain().getInt("SpaceObservationTower_Finish") == 1; }

  void startPower() {
    auto& device = Device_obj->get<Scene_Device>();
    if (!device.Is_on) device.Is_on = isMended();
    for (int number = 1; number <= kSwitches; ++number)
      if (!device.isSwitchedOn(number)) return;
    device.CanSet = false;
    plain().setInt("SpaceObservationTower_Finish", 1);
    UI_NpcSay::SayOn("（成功启动电源！）");
    UI_fire::Say_Chongdian1_on = true;
  }

  bool isMended() const {
    if (DeviceJobUse_obj.size() < 2) return false;
    for (std::size_t i = 1; i < DeviceJobUse_obj.size(); ++i)
      if (!DeviceJobUse_obj[i]->get<Scene_JopUse_obj>().Finish) return false;
    return true;
  }

  void showLights() const {
    const bool isSending = plain().getInt("SpaceObservationTower_on") == 1;
    showIfSet(Effect_RadioWaves, isSending);
    showIfSet(Light_on_obj, isSending);
    showIfSet(Light_off_obj, !isSending);
    showIfSet(Power_on_obj, hasPower());
    showIfSet(Power_off_obj, !hasPower());
    for (const Ref<Object>& lamp : {Light_on_obj_1, Light_on_obj_2})
      if (lamp) lamp->get<RotAte>().enable(isSending);
  }

  float timer = 0;
};
COMPONENT(Map_SpaceObservationTower);
