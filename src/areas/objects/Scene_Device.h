#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/draw/animator.h"
#include "items/UseTarget.h"

// A machine with a panel: a bank of switches or a code lock. It holds the state and moves what it is wired to; the
// panel only shows and changes its fields. Whoever changes one raises Check_on.
class Scene_Device : public UseTarget {
 public:
  enum Kind { kSwitches = 1, kCodeLock = 2 };
  static constexpr int kMostSwitches = 4;
  static constexpr std::size_t kMostDigits = 6;

  // Entry n belongs to switch n. Entry 0 has no row on the panel, but still moves its animator.
  struct Wiring {
    std::vector<bool> Button_state;
    std::vector<std::string> Button_Name;
    std::vector<Ref<Animator>> Device_An;  // they play "on" and "off"; a code lock moves all of them
  };

  int Type = kSwitches;
  std::string ThisName, Tip;
  bool Is_on = true;           // it has power
  bool On = false;             // it has been started
  std::string NeedItems_Name;  // what starting costs
  int NeedItems_Value = 0;
  bool CanSet = true;
  bool Check_on = true;                                         // request: apply the state again
  std::shared_ptr<Wiring> wiring = std::make_shared<Wiring>();  // one and the same with RelationObj's, once checked
  Ref<Scene_Device> RelationObj;                                // a second panel for the same machinery

  std::string PassWord, Input_PassWord;
  bool Check_PassWord = false;  // request: compare the two
  bool PassWord_on = false;     // the restriction is lifted

  // A switch that it does not have reads as off, and cannot be set.
  bool hasSwitch(int number) const { return number >= 0 && number < std::ssize(wiring->Button_state); }
  bool isSwitchedOn(int number) const { return hasSwitch(number) && wiring->Button_state[number]; }
  void setSwitch(int number, bool on);

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void enabled() override { Check_on = true; }
  void started() override { On = Is_on && NeedItems_Name.empty(); }
  void contactStay(const Contact& contact) override;
  void pressed() override;
  void lateFrame() override;

 protected:
  bool isFaced() const override;

 private:
  std::string Button_tip;  // the switches as of the last check
  Vec2 IsSeting_pos;       // where the operator stands

  void checkCode();
  void checkSwitches();
  void mirror(Scene_Device& other) const;
  void servePanel();
  std::string description() const;
  std::string condition() const;
};
