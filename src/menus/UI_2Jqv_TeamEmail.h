#pragma once

#include "engine/engine.h"

// The mailbox: the contacts, the last messages of the chosen one, and a line to write in.
class UI_2Jqv_TeamEmail : public Component {
 public:
  static inline bool ReTurn_Button = true;  // request: list the contacts again
  static inline bool ReTurn_Tip = true;     // request: show the messages again

  void fields(Fields& f) override;
  void enabled() override { ReTurn_Button = ReTurn_Tip = true; }
  void lateFrame() override;

 private:
  Ref<Object> TagName_Button_obj, Label_Tip_obj;  // templates of a contact and of a line

  void listContacts();
  void showMessages();
};
