#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "engine/engine.h"

namespace engine::ui {
class Bar;
class Button;
class Image;
class Label;
}  // namespace engine::ui

// The conversation panel. Anybody opens a conversation by setting the static cursor through one of the three entry
// points; the controller (Num 0) shows it after all updates, and the panel's buttons (the other Nums) move it on.
class UI_NpcSay : public Component {
 public:
  static inline bool NpcSay_on = false;  // a conversation is open; the world stands still
  static inline bool SayNext = false;    // the current step has been entered
  static inline int NpcSay_Num = 0;      // the scripted conversation; 0 when closed
  static inline int SayNum = 0;          // the current step
  static inline int Say_Type = 0;        // what a passer-by speaks: 0 a remark, 1 a list of lines

  static inline std::string PasserbyName;  // speaker of a remark, "-" for none; empty: the script speaks
  static inline std::string PasserbyIcon;
  static inline std::string PasserbySay;
  static inline std::vector<std::string> PasserbySay_NameID;  // for each line of a list: speaker ("-" for none),
  static inline std::vector<std::string> PasserbySay_IconID;  // portrait,
  static inline std::vector<std::string> PasserbySay_List;    // text
  static inline std::vector<int> PasserbySay_SayObjID;        // and effect (index into Say_obj)

  static inline bool IsOpenShop = false;       // the open remark leads to a shopkeeper's goods
  static inline bool IsOpenShop_Rent = false;  // the open remark leads to a rental offer

  static constexpr const char* Nobody = "-";
  static constexpr const char* BlankIcon = "Npc_0";
  static constexpr const char* Silence = "……";

  // Opens a conversation of the script, in place of one that is open.
  static void Say(int Num);
  // The same, but lets whoever is speaking finish.
  static void SayInTurn(int Num);
  // What a ship clerk says when the berth is not free for a rented ship.
  static std::optional<std::string> dockRefusal();
  // Opens a one-line remark; dropped while a conversation is open.
  static void SayOn(const std::string& Name, const std::string& Icon, const std::string& Say);
  // The same for one that nobody has asked for. In a fight, when the player has no time to listen, it floats by.
  static void SayUnasked(const std::string& Name, const std::string& Icon, const std::string& Say);
  // What nobody in particular says.
  static void SayOn(const std::string& Say) { SayOn(Nobody, BlankIcon, Say); }
  static void SayUnasked(const std::string& Say) { SayUnasked(Nobody, BlankIcon, Say); }
  // Opens a list of lines, as long as SayList; dropped while a conversation is open.
  static void SayListOn(const std::vector<std::string>& Name, const std::vector<std::string>& Icon,
                        const std::vector<std::string>& SayList, int SayList_Length, const std::vector<int>& SayObjID);
  // The same for lines of one speaker.
  static void SayListOn(const std::string& Name, const std::string& Icon, const std::vector<std::string>& SayList,
                        const std::vector<int>& SayObjID = {});

  static UI_NpcSay& controller() { return *controller_; }

  enum Role { Controller = 0, Next = 1, FirstChoice = 2, LastChoice = 5, AutoToggle = 10 };
  int Num = Controller;

  // The controller's; all begin anew with every opening of the panel.
  bool SayEnd = false;   // the next click closes
  bool GetOn = false;    // the gift or payment has been made
  bool Obj_on = false;   // the effect has been spawned
  int Say_temp = 0;      // 0 to 99: small talk picks its line by it
  int Feel_value = 999;  // the speaking companion's affection; 999: none to show

  std::vector<Ref<Object>> Say_obj;  // templates of the sounds that lines describe

  void OnClick();
  void GetFeel_Tip();
  void spawnEffectOnce(int index);

  void fields(Fields& f) override;
  void created() override;
  void enabled() override;
  void frame() override;
  void pressed() override { OnClick(); }
  void lateFrame() override;

 private:
  static inline Ref<UI_NpcSay> controller_;

  static void open();
  static void reset();

  // The controller.
  void clearPanel();
  void enterStep();
  void runScript();
  void runRemark();
  void runList();
  void offerTrade();
  void acceptTrade();
  void speak(const std::string& name, const std::string& portrait, const std::string& line);
  void spawnEffect(int index);
  void showStep();

  Ref<Object> Panel_NpcSay, icon_obj, bar_feel_obj;
  Ref<engine::ui::Label> label_name, label_text, label_feel;
  Ref<engine::ui::Image> icon;
  Ref<engine::ui::Bar> bar_feel;
  Ref<Object> Button_Next;
  std::array<Ref<engine::ui::Button>, 4> Button;
  std::array<std::string, 4> Button_text;  // of the choices; an empty one is not offered
  std::string speakerIcon;
  bool ReTurn = false;     // the reset after closing has been done
  bool KeyReTurn = false;  // the HUD has been told of this opening

  // The buttons.
  void runButton();
  void advanceByItself(bool automatic);

  bool on = false;           // clicked in this frame
  int System_TimeCheck = 0;  // the clock's second when it was last counted
  int Next_timer = 0;        // seconds counted toward the automatic click
};
