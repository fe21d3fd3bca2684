#include "save/StoredSettings.h"

#include "engine/draw/text.h"
#include "hud/UI_All.h"

void applyStoredVolumes() {
  for (const char* name : {"Set_Volume_Master", "Set_Volume_BGM", "Set_Volume_Effect", "Set_Volume_Background_Effect",
                           "Set_Volume_Button"})
    UI_All::SetVolume(name, 0);
}

int applyStoredFont() {
  const int font = plain().getInt("Font_Num");
  if ((font == 0 || font == 1) && text::usesTraditional() != (font == 1)) text::useTraditional(font == 1);
  return font;
}
