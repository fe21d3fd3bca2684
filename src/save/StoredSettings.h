#pragma once
// The player's settings, for the scenes that run without the world's interface.

void applyStoredVolumes();
// Returns "Font_Num": 0 simplified, 1 traditional. Any other number leaves the glyphs as they are.
int applyStoredFont();
