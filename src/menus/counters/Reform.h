#pragma once
// The reform shop's two counters: one raises a part's level, the other refits the weapon mounts of a chassis.

#include <array>
#include <string>

#include "engine/engine.h"

// What a piece of work costs.
struct Bill {
  std::string material;
  std::int64_t count = 0, gold = 0;

  bool canBePaid() const;
  void pay() const;

  // On a panel that extends reform_bill. Without a count it names the material only.
  void show(Object& panel) const;
  static void showNone(Object& panel, const std::string& remark);
};

class UI_2Jqv_TankReform : public Component {
 public:
  enum Tab : int { kFirstWeapon = 1, kCpu = 4, kEngine = 5, kChassis = 6 };
  static constexpr int kTopLevel = 10;

  static inline int Tab_Num = kFirstWeapon;  // the chosen part; it outlasts the page
  static inline bool Can_Reform = false;     // that part is the own tank's, and not at its top level

  // The step of this model from `level` to the next.
  static Bill stepPrice(const std::string& model, int level);
  static void Reform_on();

  void started() override { Tab_Num = kFirstWeapon; }
  void lateFrame() override;
};

class UI_2Jqv_TankReformChassis : public Component {
 public:
  static inline bool CanReform = false;            // the mounted model can be refitted
  static inline std::array<int, 3> ChassisType{};  // what each hole is: a digit of the mount code
  static inline std::array<int, 3> SetType{};      // what it is to become

  static int ChangeValue();  // holes for which the two differ
  static void ReformChassis_on();

  void enabled() override { readChassis(); }
  void lateFrame() override;

 private:
  static inline std::string chosenFor;  // the chassis that SetType was chosen for

  static void readChassis();
  void showHole(int hole, bool present);
};
