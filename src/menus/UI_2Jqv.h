#pragma once

#include <map>

#include "engine/engine.h"
#include "engine/ui/ui.h"

// The frame in which the second-level pages of the field menu open, one at a time. It does not need the menu: the
// satellite map opens from the HUD.
class UI_2Jqv : public Component {
 public:
  enum Page : int {
    kWarehouse = 0,
    kFax = 1,
    kTaskList = 4,
    kMap = 5,
    kHunterPage = 6,
    kPetPage = 7,
    kMail = 8,
    kKeys = 10,
    kEquipment = 11,
    kSettings = 99,
  };

  static inline bool on = false;      // the frame is open, and the world stands still
  static inline int UI_2jqv_Num = 0;  // the Page shown
  static inline bool Return = false;  // request: hide the page and show it afresh

  static void open(int page);
  static bool hasPage(int number);
  static bool shows(int page) { return on && UI_2jqv_Num == page; }

  void fields(Fields& f) override;
  void created() override { Return = true; }
  void lateFrame() override;
  void destroyed() override { on = false; }

 private:
  Ref<Object> Panel_2jqv;
  Ref<ui::Label> label_2jqv_name;
  Ref<Object> sheet;                 // the pages stand in it
  std::map<int, Ref<Object>> pages;  // each made when it is first shown
};

// A page joins the frame from its owner's source file: `const JoinPage page(12, "图鉴", "Panel_Bestiary");`.
struct JoinPage {
  JoinPage(int page, const char* title, const char* panel);
};
