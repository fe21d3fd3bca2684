#pragma once
// Immediate drawing on the logical screen (screen::size), origin top left, y down.
// Only valid inside the overlay that screen::draw calls. Later calls lie on top.
#include <string>

#include "engine/draw/text.h"
#include "engine/numbers.h"

namespace engine {
class Camera;
}

namespace engine::canvas {

inline constexpr Color kWhite{1, 1, 1, 1};

enum class Fill { FromLeft, FromRight, FromBottom, FromTop, Clockwise, CounterClockwise };
enum class Anchor { Top, Middle, Bottom };

// The picture stretched over the box and turned about its middle, counter-clockwise.
void picture(const std::string& art, Rect box, Color colour = kWhite, float angle = 0, bool additive = false);
// The corners keep their size: `border` pixels of the picture's own canvas are as many on the screen.
void nineSlice(const std::string& art, Rect box, float border, Color colour = kWhite);
// The share `amount` (0 to 1) of the picture; the round fills begin at twelve o'clock.
void partial(const std::string& art, Rect box, Fill fill, float amount, Color colour = kWhite);
void rectangle(Rect box, Color colour);
void gradient(Rect box, Color top, Color bottom);
// Wrapped at the box's width; what is too long overflows.
void text(const std::string& text, Rect box, const TextStyle& style, Anchor anchor = Anchor::Middle);
// What the camera sees, as a window in the interface: the map, a race.
void view(const Camera& camera, Rect box);
// The same for a world that stands still: it is only drawn anew when asked, or when the box has moved. One at a time.
void stillView(const Camera& camera, Rect box, bool anew);

// Clips nest: each is cut to the one before it.
void pushClip(Rect box);
void popClip();

}  // namespace engine::canvas
