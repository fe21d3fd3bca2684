#pragma once
// The player's settings, for the scenes that run without the world's interface.

void applyStoredVolumes();
// Returns "Font_Num": 0 simplified, 1 traditional. Any other number leaves the glyphs as they are.
int applyStoredFont();

// Four sizes of the window, then the full screen.
inline constexpr const char* kScreenModeKey = "ScreenTab_state";
inline constexpr int kFirstScreenMode = 1;  // the size at which the window opens
const char* storedScreenModeName();
void applyStoredScreenMode();
