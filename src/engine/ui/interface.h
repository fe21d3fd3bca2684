#pragma once
// The interface as the loop and the play scripts see it. Only draw() needs a screen.
#include <optional>
#include <string>
#include <vector>

#include "engine/numbers.h"

namespace engine::ui {

// At the start of a frame: hands pointers, wheel and typing to the widgets, topmost first, and uses them up.
void takeInput();
// In the press phase: runs the handlers of what was clicked, held or changed.
void deliverPresses();
// After the late frame: moves tweens on.
void advance();
void draw();

// What stands on the screen now, from the bottom up, without colour tags.
std::vector<std::string> visibleTexts();
// What is taken on the logical screen by the widgets of panels in these depths.
std::vector<Rect> takenBoxes(int lowestDepth, int highestDepth);
// Where to press the topmost visible button that has this caption or object name. Scrolls it into view.
std::optional<Vec2> findButton(const std::string& captionOrName);

}  // namespace engine::ui
