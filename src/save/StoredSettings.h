#pragma once
// The player's settings, for the scenes that run without the world's interface.
#include <string>

void applyStoredVolumes();
// Returns "Font_Num": 0 simplified, 1 traditional. Any other number leaves the glyphs as they are.
int applyStoredFont();

// Four sizes of the window, then the full screen.
inline constexpr const char* kScreenModeKey = "ScreenTab_state";
inline constexpr int kFirstScreenMode = 1;  // the size at which the window opens
// The one in force: Alt+Enter changes it without storing it.
std::string screenModeName();
void applyStoredScreenMode();

// Opens the web page that this setting names. False when it names none; the player is then told kNoAddress.
bool openLink(const char* address);
inline constexpr const char* kNoAddress = "该链接尚未开放";
