#pragma once

#include <string>

#include "engine/engine.h"
#include "engine/ui/ui.h"

// One of the title's buttons.
class UI_Start_button : public Component {
 public:
  enum Kind {
    Start,
    ConfirmName,
    FoldPanel,
    OpenFileImport,
    CloseFileImport,
    SearchFile,
    ConfirmImport,
    WebPage,
    SwitchFont,
    OpenClipboardImport,
    CloseClipboardImport,
    PreviousPage,
    NextPage,
    Paste,
    ReadPages,
    ReadChosenFile,
    CloseTip,
    OpenDeleteData,
    CloseDeleteData,
  };

  Kind Num = Start;
  Ref<ui::TextInput> Input_name;
  Ref<ui::Label> label_PlayerTip;
  Ref<Object> UI_Show_obj;  // the panel that it folds away

  void fields(Fields& f) override;
  void started() override;
  void lateFrame() override;
  void pressed() override;

 private:
  void showStart();
  void showSearch(ui::Button& button);
  std::string typedName() const;

  bool on = false;  // it takes no more clicks
  float timer = 0;
  bool UI_Show = true;
  bool Wait_Read = false;  // the search begins in a moment
  float Wait_ReadTimer = 0;
};
