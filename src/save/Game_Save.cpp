#include "save/Game_Save.h"

#include <utility>

#include "hud/UI_All.h"
#include "save/UI_Start.h"

namespace {
std::string noImport() { return UI_All::Color_Yellow + "导入存档的功能尚未开放"; }
}  // namespace

COMPONENT(Game_Save);

void Game_Save::CopyBuffer_Input(const std::string&) { UI_Start::Show_Tip(noImport()); }

void Game_Save::lateFrame() {
  if (std::exchange(SetSave, false)) UI_All::TipNotOpenYet();
  if (std::exchange(IsRead, false)) UI_Start::Read_SaveTip = noImport();
  for (bool* request : {&IsReadByTagPath, &IsReadCopyBuffer, &IsReadJsonData})
    if (std::exchange(*request, false)) UI_Start::Show_Tip(noImport());
}
