#pragma once

#include "engine/engine.h"
#include "engine/ui/ui.h"

// The popup of the settings page that offers a rewarded video, and its buttons.
class UI_button_ads : public Component {
 public:
  enum Role { kPopup, kWatch, kCancel, kClose };

  static inline bool on = false;  // the popup is open

  int Num = kPopup;
  Ref<Object> Panel_3Jqv_Tip_ads;
  Ref<ui::Label> Label_tip, label_tip2;  // the network, and the reward
  Ref<ui::Label> label_text2;            // why the watch button works or does not

  void fields(Fields& f) override;
  void lateFrame() override;
  void pressed() override;

 private:
  void fillPopup();
  void showReadiness();
};
