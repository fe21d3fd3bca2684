#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "engine/platform.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "save/Game_Save.h"

namespace {

constexpr const char* kNothingExported = "没有数据，需要先导出存档";

// One button of the save tools, or of the viewer of the exported pages.
class UI_3Jqv_SaveData_button : public Component {
 public:
  enum Kind { Export = 1, Import, OpenPages, PreviousPage, NextPage, CopyPage };

  Kind Num = Export;
  Ref<ui::Label> label_tip;  // where the file goes, or how the page begins and ends

  void fields(Fields& f) override {
    f("Num", Num);
    f("label_tip", label_tip);
  }

  void started() override {
    if (Num == Export)
      label_tip->text = join(UI_All::Color_Grey, "默认存档路径：", text::literal(Game_Save::JsonPath()));
  }

  void lateFrame() override {
    bool& usable = object().get<ui::Button>().usable;
    if (Num == PreviousPage) usable = Game_Save::CopyBuffer_Now >= 1;
    if (Num == NextPage) usable = Game_Save::CopyBuffer_Now < Game_Save::CopyBuffer_Max - 1;
    if (Num != CopyPage) return;
    usable = isExported();
    label_tip->text =
        usable ? join(UI_All::Color_White, Game_Save::pageHeader(), UI_All::Color_Grey, Game_Save::preview(page()))
               : UI_All::Color_Grey + kNothingExported;
  }

  void pressed() override {
    switch (Num) {
      case Export: return askForExport();
      case Import:
        return UI_All::Tip(UI_All::Color_Red + "该功能暂未实现...\n" + UI_All::Color_Grey + "导入存档请在标题画面进行");
      case OpenPages:
        if (!isExported()) return UI_All::Tip(UI_All::Color_Red + kNothingExported);
        return UI_All::OpenOrClose_UI(UI_All::SaveDataPages, true);
      case PreviousPage: return turnPage(-1);
      case NextPage: return turnPage(1);
      case CopyPage: return copyPage();
    }
  }

 private:
  static bool isExported() { return Game_Save::CopyBuffer_Length >= 1; }
  static const std::string& page() { return Game_Save::CopyBuffer_all.at(Game_Save::CopyBuffer_Now); }

  static void askForExport() {
    Game_EventTimer::EventTimer(0, true);
    flushStores();
    Game::Game_AllReTurn();
    Game_Save::SetSave = true;
  }

  static void turnPage(int by) {
    if (isExported())
      Game_Save::CopyBuffer_Now = clamp(Game_Save::CopyBuffer_Now + by, 0, Game_Save::CopyBuffer_Max - 1);
  }

  static void copyPage() {
    if (!isExported()) return;
    platform::clipboard(Game_Save::pageHeader() + page());
    UI_All::Tip(join(UI_All::Color_Yellowish, "已复制存档数据 [第", Game_Save::CopyBuffer_Now + 1, "页] 到剪贴板"));
  }
};
COMPONENT(UI_3Jqv_SaveData_button);

}  // namespace
