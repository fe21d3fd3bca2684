#pragma once
// Glyphs, and texts set in them; text.h is what the game uses.
#include <string>

#include "engine/draw/painter.h"
#include "engine/draw/text.h"

namespace engine::font {

struct Face {
  bool traditional = false, bold = false;
};

float advance(Face, char32_t character);  // in sizes
bool has(char32_t character);             // a picture of its own; others show as a crossed box

struct Glyph {
  atlas::Region region;  // without a texture when there is nothing to see
  Rect box;              // in pixels from its place on the baseline, y down
};
// `rim`: grown by so many pixels all round.
const Glyph& glyph(Face, char32_t character, int pixels, float rim);

// The lines of `text` from `corner` on, within `width`. `right` and `down` are one unit of the style's size.
// Text that does not move is `crisp`: set on whole pixels.
void paint(Painter&, const std::string& text, const TextStyle&, float width, Vec2 corner, Vec2 right, Vec2 down,
           bool crisp);

}  // namespace engine::font
