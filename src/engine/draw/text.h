#pragma once
// Fonts and the layout of texts. Measuring needs no window, so play scripts may do it.
#include <string>

#include "engine/numbers.h"

namespace engine {

enum class Align { Left, Centre, Right };

struct TextStyle {
  float size = 22;  // height of a Chinese character, in the units of whatever it is drawn on
  Color colour{1, 1, 1, 1};
  float outline = 0;  // width of the rim round every glyph
  Color outlineColour{0.1f, 0.07f, 0.05f, 1};
  bool bold = false;
  Align align = Align::Left;
  float lineHeight = 1.3f;  // in sizes
  bool wrap = true;         // break lines at the width given; "\n" always breaks
  bool tags = true;         // "[RRGGBB]" and "[RRGGBBAA]" colour what follows
  float leastLight = 0;     // a tag's colour is paled until it is this light: for dark backgrounds
};

namespace text {

// Texts are stored in simplified characters and turned when they are laid out.
void useTraditional(bool on);
bool usesTraditional();

// Width of the longest line and height of all lines. A width of 0 never wraps.
Vec2 measure(const std::string& text, const TextStyle& style, float width = 0);

std::string withoutTags(const std::string& text);
// For what a player typed: the same to the eye, but nothing in it counts as a colour tag.
std::string literal(const std::string& text);

}  // namespace text
}  // namespace engine
