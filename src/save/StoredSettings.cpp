#include "save/StoredSettings.h"

#include "engine/draw/screen.h"
#include "engine/draw/text.h"
#include "engine/platform.h"
#include "hud/UI_All.h"

namespace {

// None: the full screen.
Vec2 storedScreenSize() {
  static constexpr Vec2 kModes[] = {{1136, 640}, {1280, 720}, {1600, 900}, {1920, 1080}, {}};
  const int mode = plain().getInt(kScreenModeKey, kFirstScreenMode);
  return kModes[mode >= 0 && mode < std::ssize(kModes) ? mode : 0];
}

}  // namespace

std::string screenModeName() {
  if (screen::isFullScreen()) return "全屏模式";
  const Vec2 size = storedScreenSize() == Vec2{} ? screen::windowSize() : storedScreenSize();
  return join(toInt(size.x), "×", toInt(size.y));
}

void applyStoredScreenMode() {
  const Vec2 size = storedScreenSize();
  screen::fullScreen(size == Vec2{});
  if (size != Vec2{}) screen::resize(size);
}

bool openLink(const char* address) {
  const auto page = setting<std::string>(address);
  if (!page.empty()) platform::openWebAddress(page);
  return !page.empty();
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
