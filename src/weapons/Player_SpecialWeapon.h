#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>

#include "combat/aim/Magazine.h"
#include "engine/engine.h"

class Player;
class SpecialShell;

// The tank's two slots that are filled from the bag: one kind of special shell and one auxiliary device.
class Player_SpecialWeapon : public Component {
 public:
  static inline std::string SpecialWeaponID, AuxiliaryDeviceID;             // item ids; empty for none
  static inline bool SpecialWeapon_On = false, AuxiliaryDevice_On = false;  // the button was pressed
  static inline float SpecialWeaponCD = 6, AuxiliaryDeviceCD = 6;           // seconds that it then waits

  static inline bool Use_SpecialWeapon_ReCheck = false;            // asks for the following to be worked out anew
  static inline int Use_SpecialWeapon_SelectNum = -1;              // the slot whose gun fires the shell; -1 for none
  static inline int Use_SpecialWeapon_Need = 0;                    // 1: the shell needs a main gun
  static inline std::array<bool, 3> Use_SpecialWeapon_CheckCan{};  // the slots that could fire it
  static inline int Use_SpecialWeapon_Atk = 0;
  static inline bool Use_SpecialWeapon_Can = false;  // it can be fired now

  static inline std::string Use_AuxiliaryDevice_NeedID;  // the device's fuel; empty when it needs none
  static inline int Use_AuxiliaryDevice_Power = 0;       // what is left of the opened unit, 0 to 100

  // Can the chosen shell be fired, and from which guns?
  void Check_SpecialWeapon();
  // Works out its attack.
  void Check_Fire_SpecialWeapon();
  // Shows the equipped device and gives it its fuel.
  void Check_AuxiliaryDevice();
  void Check_AuxiliaryDevice_Need(const std::string& NeedID);
  // Burns so much; an emptied unit of fuel is replaced at once.
  void Check_AuxiliaryDevice_Power(int Value);
  // The device breaks. Another of its kind takes its place after three seconds.
  void Over_AuxiliaryDevice(Vec2 Pos);
  // Stops whatever a device is doing.
  void CloseOther_AuxiliaryDevice();

  void fields(Fields& f) override;
  void started() override;
  void step() override;
  void frame() override;
  void lateFrame() override;

 private:
  std::optional<std::string> SpecialWeaponID_Now, AuxiliaryDeviceID_Now;  // as last seen
  std::string AuxiliaryDeviceID_WaitReUse;                                // the device that has just broken
  float AuxiliaryDeviceID_WaitReUse_timer = 0;
  float ReTurnCD = 1;
  Ref<Object> NowScene_obj;
  std::map<std::string, Ref<SpecialShell>> shells;  // its own copies, by item

  // The ram: plate, hit area and plume on the tank; the templates of a boosted dash's trail.
  Ref<Object> Ts_SpecialSkill_5_obj, Ts_SpecialSkill_5_hit, Ts_SpecialSkill_5_penqi;
  Ref<Object> Ts_SpecialSkill_5_fire, Ts_SpecialSkill_5_boom_obj, Effect_dead_fire;
  bool Ts_SpecialSkill_5_on = false, Ts_SpecialSkill_5_boom_on = false;
  float Ts_SpecialSkill_5_timer = 0, Ts_SpecialSkill_5_boom_timer = 0;
  // The jet.
  Ref<Object> Ts_SpecialSkill_14_obj, Ts_SpecialSkill_14_penqi;
  float Ts_SpecialSkill_14_timer = 0;
  bool Ts_SpecialSkill_14_temp = false;  // the next burst is the second of a pair
  // The turbo.
  Ref<Object> Ts_SpecialSkill_16_obj, Ts_SpecialSkill_16_penqi;
  bool Ts_SpecialSkill_16_on = false;
  float Ts_SpecialSkill_16_timer = 0;
  // Templates: the horn's sound, the support missile's mark and blast, the robot, the bounce's dust.
  Ref<Object> Ts_SpecialSkill_12, Ts_SpecialSkill_26, Ts_SpecialSkill_26_hit, Ts_SpecialSkill_27,
      Ts_SpecialSkill_29_obj;
  Ref<Object> Ts_SpecialSkill_27_tag;  // the robot that is out

  Player& tank() const;
  Shooter shooter(int attack) const;
  void say(const std::string& text) const;

  // Shells (Player_SpecialWeapon.cpp).
  SpecialShell* chosenShell();
  void fireShell();

  // Devices (Player_SpecialWeapon_Devices.cpp).
  struct Device;
  static const Device* equippedDevice();
  void stepDevice();
  void openFuel();
  void replaceBrokenDevice();
  bool breaks(const Object& part);
  float thrust() const;
  void push(float speed);
  void ram();
  void runRam();
  void honk();
  void jet();
  void turbo();
  void runTurbo();
  void bounce();
  void callMissile();
  void releaseRobot();
  void raiseShield();
};
