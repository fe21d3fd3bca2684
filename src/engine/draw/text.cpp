/*
 * Turns a string into rows of letters and the rows into textured quads. Layout converts the
 * script, strips colour tags and breaks rows; layoutOf() keeps the results, and both
 * text::measure() and font::paint() read them, so what is measured is what is drawn. Colours are
 * worked out while painting and are no part of the kept layout, apart from the tags. The kept
 * layouts and conversions are static and have no lock, so these functions belong on one thread.
 */
#include "engine/draw/text.h"

#include <opencc/opencc.h>

#include <algorithm>
#include <map>
#include <optional>
#include <string_view>
#include <tuple>
#include <unordered_map>

#include "engine/data.h"
#include "engine/draw/font.h"
#include "engine/world.h"

namespace engine {
namespace {

// Invisible; after a bracket it keeps a tag from being one.
constexpr std::string_view kJoiner = "\u2060";
constexpr std::u32string_view kNeverFirst = U"，。、！？；：）》」』】”’…～,.!?;:)]%";
constexpr std::u32string_view kNeverLast = U"（《「『【“‘([";
constexpr float kAscent = 0.88f;
constexpr int kLargestGlyph = 192;

// Part of the key in layoutOf(), so switching needs no clearing of kept layouts.
bool traditional = false;

void correct(std::string& converted) {
  static const auto mistakes = readTable<std::map<std::string, std::string>>("traditional");
  // The search goes on behind the replacement, so a right form that contains the wrong one isn't
  // replaced again without end.
  for (const auto& [wrong, right] : mistakes)
    for (std::size_t at = 0; (at = converted.find(wrong, at)) != converted.npos; at += right.size())
      converted.replace(at, wrong.size(), right);
}

const std::string& inCurrentScript(const std::string& text) {
  if (!traditional) return text;
  static const opencc_t converter = opencc_open("s2tw.json");
  if (converter == reinterpret_cast<opencc_t>(-1)) {
    warnOnce("OpenCC's tables are missing: texts stay in simplified characters");
    return text;
  }
  static std::unordered_map<std::string, std::string> known;
  // Clearing comes before the insertion, since the caller gets a reference into this map.
  if (known.size() > 4000) known.clear();
  // The entry starts as the text itself, so a failed conversion leaves the simplified form and
  // isn't tried again while the entry is kept.
  const auto [entry, isNew] = known.try_emplace(text, text);
  if (char* turned = isNew ? opencc_convert_utf8(converter, text.data(), text.size()) : nullptr) {
    entry->second = turned;
    opencc_convert_utf8_free(turned);
    correct(entry->second);
  }
  return entry->second;
}

// The length of the colour tag that `text` begins with; 0 when there is none.
std::size_t readTag(std::string_view text, Color& colour) {
  // The text must not be empty. "[ff0000]" has its bracket at index 7 and yields 8; anything that
  // doesn't parse as a colour stays ordinary text.
  if (text.front() != '[') return 0;
  for (const std::size_t digits : {6, 8})
    if (text.size() > digits + 1 && text[digits + 1] == ']' && Color::parse(text.substr(1, digits), colour))
      return digits + 2;
  return 0;
}

// Decodes one UTF-8 character and removes it from a text that must not be empty. The bytes e4 bd
// a0 give 4, then 0x13d, then 0x4f60. A stray or cut-off sequence costs one byte and gives a
// question mark, so the caller's loop still moves on.
char32_t takeCharacter(std::string_view& text) {
  const unsigned char lead = text.front();
  const std::size_t size = lead >= 0xf0 ? 4 : lead >= 0xe0 ? 3 : lead >= 0xc0 ? 2 : 1;
  if (size > text.size() || (size == 1 && lead >= 0x80)) {
    text.remove_prefix(1);
    return U'?';
  }
  char32_t character = size == 1 ? lead : lead & (0x7f >> size);
  for (std::size_t i = 1; i < size; ++i) character = character << 6 | (text[i] & 0x3f);
  text.remove_prefix(size);
  return character;
}

// A break comes after a space and not before it, so spaces stay at the end of the upper row. "ab"
// holds together, while characters from 0x2e80 on may part without a space unless the punctuation
// lists forbid it.
bool mayBreakBetween(char32_t before, char32_t after) {
  if (after == ' ' || kNeverFirst.find(after) != kNeverFirst.npos || kNeverLast.find(before) != kNeverLast.npos)
    return false;
  return before == ' ' || before >= 0x2e80 || after >= 0x2e80;
}

struct Layout {
  struct Letter {
    char32_t character;
    float advance;
    std::optional<Color> tagged;
  };
  struct Row {
    std::size_t begin, end;
    float width;
  };
  std::vector<Letter> letters;
  std::vector<Row> rows;

  Layout(const std::string& text, const TextStyle& style, float width) {
    read(inCurrentScript(text), style);
    // Without letters there are no rows either, so an empty text measures 0 by 0.
    if (!letters.empty()) breakRows(style.wrap ? width : 0);
  }

  void read(std::string_view text, const TextStyle& style) {
    letters.reserve(text.size());
    std::optional<Color> colour;
    while (!text.empty()) {
      Color tagged;
      if (const std::size_t tag = style.tags ? readTag(text, tagged) : 0) {
        colour = tagged;
        text.remove_prefix(tag);
      } else if (text.starts_with(kJoiner)) {
        text.remove_prefix(kJoiner.size());
      } else if (const char32_t character = takeCharacter(text); character >= ' ') {
        letters.push_back({character, font::advance({traditional, style.bold}, character) * style.size, colour});
      } else if (character == '\n') {
        // The newline stays as a letter without width for breakRows() to find; other control
        // characters are dropped.
        letters.push_back({character, 0, colour});
      }
    }
  }

  // Fills rows greedily and falls back to the last possible break. With width 5 and letters 1
  // wide, "ab cde" overflows at "e": the row "ab " is stored, and "cd" moves down with its width 5
  // - 3 = 2 before "e" joins it. A width of 0 breaks at newlines alone.
  void breakRows(float width) {
    Row row{0, 0, 0}, fitting = row;  // `fitting`: the row up to its last possible break
    for (std::size_t i = 0; i < letters.size(); ++i) {
      const Letter& letter = letters[i];
      if (letter.character == '\n') {
        rows.push_back(row);
        row = fitting = {i + 1, i + 1, 0};
        continue;
      }
      if (i > row.begin && mayBreakBetween(letters[i - 1].character, letter.character)) fitting = row;
      // A space may hang over the edge, and the small surplus absorbs rounding. The test against
      // row.begin leaves at least one letter in a row, however narrow the width.
      if (width > 0 && i > row.begin && letter.character != ' ' && row.width + letter.advance > width + 0.01f) {
        // A row without a possible break is cut right before this letter.
        if (fitting.end == fitting.begin) fitting = row;
        rows.push_back(fitting);
        row = {fitting.end, i, row.width - fitting.width};
        fitting = {row.begin, row.begin, 0};
      }
      row.end = i + 1;
      row.width += letter.advance;
    }
    // After a final newline this row is empty, but it still counts in the height.
    rows.push_back(row);
  }
};

// A text is laid out once, whatever colour it is drawn in. Valid until the next call.
const Layout& layoutOf(const std::string& text, const TextStyle& style, float width) {
  using Manner = std::tuple<float, float, bool, bool, bool>;
  constexpr std::size_t kMostKept = 4000;  // countdowns and damage numbers never stop coming
  static std::unordered_map<std::string, std::map<Manner, Layout>> known;
  static std::size_t kept = 0;
  // Emptied before the insertion, so that the reference returned below stays valid. The count is
  // of layouts, as one text may have several.
  if (kept >= kMostKept) {
    known.clear();
    kept = 0;
  }
  // Holds just what changes letters or rows. Alignment, line height, outline and colours are
  // applied later, and without wrapping one layout serves whatever width is asked for.
  const Manner manner{style.size, style.wrap ? width : 0, style.bold, style.tags, traditional};
  const auto [entry, isNew] = known[text].try_emplace(manner, text, style, width);
  kept += isNew;
  return entry->second;
}

Color colourOf(const Layout::Letter& letter, const TextStyle& style) {
  if (!letter.tagged) return style.colour;
  const Color own = *letter.tagged;
  const float light = 0.3f * own.r + 0.59f * own.g + 0.11f * own.b;
  // The share lifts the light exactly to the least: from 0.2 to 0.4 it is 0.2 / 0.8 = 0.25, and
  // 0.2 + 0.25 * 0.8 = 0.4.
  const Color shown = light < style.leastLight ? mix(own, Color{}, (style.leastLight - light) / (1 - light)) : own;
  return shown.withAlpha(own.a * style.colour.a);
}

}  // namespace

void text::useTraditional(bool on) { traditional = on; }
bool text::usesTraditional() { return traditional; }

Vec2 text::measure(const std::string& text, const TextStyle& style, float width) {
  const Layout& layout = layoutOf(text, style, width);
  Vec2 size{0, float(layout.rows.size()) * style.size * style.lineHeight};
  for (const Layout::Row& row : layout.rows) size.x = std::max(size.x, row.width);
  return size;
}

std::string text::withoutTags(const std::string& text) {
  std::string plain;
  Color ignored;
  for (std::string_view rest = text; !rest.empty();) {
    const std::size_t hidden = rest.starts_with(kJoiner) ? kJoiner.size() : readTag(rest, ignored);
    if (hidden == 0) plain += rest.front();
    rest.remove_prefix(std::max<std::size_t>(hidden, 1));
  }
  return plain;
}

// The joiner after the bracket stops readTag() from finding digits there, and read() drops it
// again, so the width doesn't change.
std::string text::literal(const std::string& text) {
  std::string safe;
  for (const char byte : text) {
    safe += byte;
    if (byte == '[') safe += kJoiner;
  }
  return safe;
}

void font::paint(Painter& painter, const std::string& text, const TextStyle& style, float width, Vec2 corner,
                 Vec2 right, Vec2 down, bool crisp) {
  const float pixelsPerUnit = length(painter.wayInPixels(down)), exact = style.size * pixelsPerUnit;
  // Written as a negation so that a size that is not a number ends here too.
  if (!(exact >= 2) || style.colour.a <= 0) return;
  // Text that grows and shrinks makes do with a few sizes.
  crisp = crisp && exact <= kLargestGlyph;
  // Rounds up to the next half power of two, so glyphs are scaled down, not up, until the largest
  // size is reached: 50 pixels use glyphs of 64, and 40 use 45.
  const float rounded = crisp ? exact : std::exp2(std::ceil(2 * std::log2(exact)) / 2);
  const int pixels = std::min(kLargestGlyph, toInt(std::round(rounded)));
  const float glyphScale = crisp ? 1 / pixelsPerUnit : style.size / float(pixels);
  const Vec2 origin = painter.toPixels(corner), x = painter.wayInPixels(right), y = painter.wayInPixels(down);

  const Layout& layout = layoutOf(text, style, width);
  const auto pass = [&](float rim) {
    float baseline = style.size * ((style.lineHeight - 1) / 2 + kAscent);
    for (const Layout::Row& row : layout.rows) {
      // The alignment counts as 0, 1 or 2 halves of the spare width. With a width of 0, a centred
      // row starts half its length to the left of the corner.
      float pen = (width - row.width) * float(style.align) / 2;
      for (std::size_t i = row.begin; i < row.end; pen += layout.letters[i++].advance) {
        const Layout::Letter& letter = layout.letters[i];
        Vec2 place = origin + x * pen + y * baseline;
        if (crisp) {
          const Rect clip = gpu::clip();
          // Leaves the rest of the row, not just this letter, which suits crisp text whose rows
          // run level.
          if (place.y + exact < clip.y || place.y - 2 * exact > clip.y + clip.height) break;
          place = {std::round(place.x), std::round(place.y)};
        }
        const Glyph& shape = glyph({traditional, style.bold}, letter.character, pixels, rim);
        // The loop header moves the pen, so a glyph without a picture still takes up its space.
        if (!shape.region.texture) continue;
        const Color colour = colourOf(letter, style);
        const gpu::Tint tint =
            gpu::tint(rim > 0 ? style.outlineColour.withAlpha(style.outlineColour.a * colour.a) : colour);
        gpu::Vertex* vertex = gpu::quad(shape.region.texture);
        for (const Vec2 share : {Vec2{0, 0}, {1, 0}, {1, 1}, {0, 1}}) {
          const Vec2 way = (Vec2{shape.box.x, shape.box.y} + scaled(shape.box.size(), share)) * glyphScale;
          *vertex++ = {place + x * way.x + y * way.y, shape.region.at(share), tint};
        }
      }
      baseline += style.size * style.lineHeight;
    }
  };
  // The rims of the whole text come first, or a letter's rim would cover the face of its
  // neighbour. The division turns units into glyph pixels.
  if (style.outline > 0) pass(style.outline / glyphScale);
  pass(0);
}

}  // namespace engine
