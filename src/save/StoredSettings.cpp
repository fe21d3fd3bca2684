#include "save/StoredSettings.h"

#include "engine/draw/screen.h"
#include "engine/draw/text.h"
#include "hud/UI_All.h"

namespace {

struct ScreenMode {
  const char* name;
  Vec2 size;  // none: the full screen
};

const ScreenMode& storedScreenMode() {
  static constexpr ScreenMode kModes[] = {{"1136×640", {1136, 640}},
                                          {"1280×720", {1280, 720}},
                                          {"1600×900", {1600, 900}},
                                          {"1920×1080", {1920, 1080}},
                                          {"全屏模式", {}}};
  const int mode = plain().getInt(kScreenModeKey, kFirstScreenMode);
  return kModes[mode >= 0 && mode < std::ssize(kModes) ? mode : 0];
}

}  // namespace

const char* storedScreenModeName() { return storedScreenMode().name; }

void applyStoredScreenMode() {
  const Vec2 size = storedScreenMode().size;
  screen::fullScreen(size == Vec2{});
  if (size != Vec2{}) screen::resize(size);
}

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
