#include "save/UI_Start_button.h"

#include "core/ClockText.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "engine/platform.h"
#include "hud/UI_All.h"
#include "save/Game_Save.h"
#include "save/SaveRules.h"
#include "save/StoredSettings.h"
#include "save/UI_Start.h"

namespace {

constexpr float kOutOfSight = 100000;

void showPicture(ui::Button& button, const std::string& art) { button.pictures = {art, art, art, art}; }

bool hasNextPage() {
  const int now = Game_Save::CopyBufferInput_Now;
  const std::optional<std::string>& page = Game_Save::CopyBufferInput_all.at(now);
  return now < Game_Save::CopyBufferInput_Max - 1 && page && !page->empty();
}

void turnPage(int by) {
  Game_Save::CopyBufferInput_Now = clamp(Game_Save::CopyBufferInput_Now + by, 0, Game_Save::CopyBufferInput_Max - 1);
}

}  // namespace

COMPONENT(UI_Start_button);

void UI_Start_button::fields(Fields& f) {
  f("Num", Num);
  f("Input_name", Input_name);
  f("label_PlayerTip", label_PlayerTip);
  f("UI_Show_obj", UI_Show_obj);
}

void UI_Start_button::started() {
  if (Num != ConfirmName) return;
  Input_name->onSubmit = [this] { typedName().empty() ? Input_name->focus() : object().get<ui::Button>().click(); };
}

void UI_Start_button::lateFrame() {
  ui::Button& button = object().get<ui::Button>();
  timer += frameTime();
  switch (Num) {
    case Start: return showStart();
    case ConfirmName: button.usable = !typedName().empty(); return;
    case FoldPanel: return showPicture(button, UI_Show ? "on" : "off");
    case SearchFile: return showSearch(button);
    case ConfirmImport:
      button.usable = UI_Start::IsCanRead && !Game_Save::IsReading;
      button.text = (button.usable ? UI_All::Color_Yellow : UI_All::Color_Grey) + "确定读取";
      return object().get<ui::Tween>().play(UI_Start::IsCanRead);
    case SwitchFont:
      if (UI_Start::Font_Num == 0) showPicture(button, "UI_button_fanti");
      if (UI_Start::Font_Num == 1) showPicture(button, "UI_button_jianti");
      return;
    case PreviousPage: button.usable = Game_Save::CopyBufferInput_Now >= 1; return;
    case NextPage: button.usable = hasNextPage(); return;
    default: return;
  }
}

void UI_Start_button::showStart() {
  const std::string name = secure().getText("Name");
  label_PlayerTip->text = name.empty()
                              ? "--"
                              : join(UI_All::Color_Yellow, "[ ", text::literal(name), " ]    ", UI_All::Color_Blue,
                                     "游戏时间：", clockText(secure().getInt("Game_timer")));
  object().localPlace({object().localPlace().x, UI_Start::GameStart_Can ? -200 : -kOutOfSight});
}

void UI_Start_button::showSearch(ui::Button& button) {
  if (Wait_Read && hasPassed(Wait_ReadTimer, 0.5f)) {
    Wait_Read = false;
    Game_Save::IsRead = true;
  }
  if (timer >= 1) on = false;
  button.usable = !on;
  button.text = (on ? UI_All::Color_Grey : UI_All::Color_White) + "搜索存档";
  object().get<ui::Tween>().play(!UI_Start::IsCanRead);
}

std::string UI_Start_button::typedName() const { return tidyName(Input_name->text); }

void UI_Start_button::pressed() {
  if (on || UI_Start::GameStart) return;
  const bool idle = !Game_Save::IsReading;
  switch (Num) {
    case Start:
      if (idle && UI_Start::GameStart_Can) UI_Start::GameStart = on = true;
      break;
    case ConfirmName:
      if (!idle || typedName().empty()) break;
      Game::Player_Name = typedName();
      secure().setText("Name", Game::Player_Name);
      on = true;
      break;
    case FoldPanel:
      if (!idle) break;
      UI_Show = !UI_Show;
      UI_Show_obj->place({UI_Show_obj->place().x, UI_Show ? 0 : kOutOfSight});
      break;
    case OpenFileImport:
      if (idle) UI_Start::Panel_Read_on = true;
      break;
    case CloseFileImport: UI_Start::Panel_Read_on = false; break;
    case SearchFile:
      on = Wait_Read = true;
      timer = 0;
      UI_Start::Read_SaveTip = UI_All::Color_Blue + "搜索中……";
      UI_Start::IsCanRead = false;
      break;
    case ConfirmImport:
      if (!idle || !UI_Start::IsCanRead) break;
      UI_Start::Panel_Read_on = false;
      Game_Save::IsReadJsonData = true;
      break;
    case WebPage:
      if (!openLink("videoChannel")) UI_Start::Show_Tip(kNoAddress);
      break;
    case SwitchFont: plain().setInt("Font_Num", UI_Start::Font_Num == 0 ? 1 : 0); break;
    case OpenClipboardImport:
      if (idle) UI_Start::Panel_Read_CopyBuffer_on = true;
      break;
    case CloseClipboardImport: UI_Start::Panel_Read_CopyBuffer_on = false; break;
    case PreviousPage: return turnPage(-1);
    case NextPage: return turnPage(1);
    case Paste: return Game_Save::CopyBuffer_Input(platform::clipboard());
    case ReadPages: Game_Save::IsReadCopyBuffer = true; break;
    case ReadChosenFile: Game_Save::IsReadByTagPath = true; break;
    case CloseTip: UI_Start::Panel_Tip_on = false; break;
    case OpenDeleteData:
      if (secure().getText("Name").empty()) return UI_Start::Show_Tip(UI_All::Color_Red + "没有本地数据");
      UI_Start::Panel_DeleteData_on = true;
      break;
    case CloseDeleteData: UI_Start::Panel_DeleteData_on = false; break;
  }
}
