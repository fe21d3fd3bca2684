/*
 * Finds the Noto CJK faces through SDL_ttf, measures characters and turns them into pictures in
 * the atlas. `glyph` answers from a cache and calls `render` only for a new mix of character,
 * size, rim and face; `advance` measures once at a fixed size and answers in shares of it. Both go
 * through `fontAt`, which holds one open font for each face and changes its size on demand.
 */
#include "engine/draw/font.h"

#include <SDL_ttf.h>

#include <algorithm>
#include <cstring>
#include <stdexcept>
#include <unordered_map>
#include <vector>

namespace engine::font {
namespace {

// Fonts are opened at this size too, which is why fontAt starts its record of the size with it.
constexpr int kMeasuringSize = 200;

// The collections hold one face for each language; they are told apart by name.
TTF_Font* openFace(Face face) {
  if (!TTF_WasInit()) TTF_Init();
  const std::string file = face.bold ? "NotoSansCJK-Bold.ttc" : "NotoSansCJK-Regular.ttc";
  const char* family = face.traditional ? "Noto Sans CJK TC" : "Noto Sans CJK SC";
  // The index climbs until the file has no further face or cannot be opened, then the next folder
  // is tried. Faces of another family are closed again; the one that fits stays open.
  for (const std::string folder : {"/usr/share/fonts/opentype/noto/", "/usr/share/fonts/noto-cjk/", "/system/fonts/"})
    for (long index = 0; TTF_Font* font = TTF_OpenFontIndex((folder + file).c_str(), kMeasuringSize, index); ++index) {
      const char* found = TTF_FontFaceFamilyName(font);
      if (found && std::strcmp(found, family) == 0) {
        TTF_SetFontHinting(font, TTF_HINTING_LIGHT);
        return font;
      }
      TTF_CloseFont(font);
    }
  throw std::runtime_error("The font " + file + " is missing; install the package fonts-noto-cjk.");
}

// From 0 to 3, which fits the two lowest bits of the key in `glyph`.
int indexOf(Face face) { return 2 * face.traditional + face.bold; }

TTF_Font* fontAt(Face face, int pixels) {
  static struct {
    TTF_Font* font = nullptr;
    int pixels = kMeasuringSize;
  } fonts[4];
  auto& open = fonts[indexOf(face)];
  if (!open.font) open.font = openFace(face);
  if (open.pixels != pixels) TTF_SetFontSize(open.font, open.pixels = pixels);
  return open.font;
}

// Rasterises the character, finds the box of its covered pixels and stamps them into an image with
// room for the rim. A character with nothing to see, such as a space, gives a glyph without a
// texture.
Glyph render(Face face, char32_t character, int pixels, float rim) {
  TTF_Font* font = fontAt(face, pixels);
  SDL_Surface* surface = TTF_RenderGlyph32_Blended(font, character, {255, 255, 255, 255});
  if (!surface) return {};
  // A blended surface has 32 bits a pixel with the alpha on top; the pitch is in bytes, hence the
  // division.
  const auto coverage = [&](int x, int y) {
    return static_cast<const std::uint32_t*>(surface->pixels)[y * surface->pitch / 4 + x] >> 24;
  };
  // Starts inside out, so that right stays below left if no pixel is covered.
  int left = surface->w, right = -1, top = surface->h, bottom = -1;
  for (int y = 0; y < surface->h; ++y)
    for (int x = 0; x < surface->w; ++x)
      if (coverage(x, y)) left = std::min(left, x), right = std::max(right, x), top = std::min(top, y), bottom = y;

  Glyph glyph;
  if (right >= left) {
    // Every covered pixel stamps a disc as wide as the rim; one among covered neighbours would add nothing to theirs.
    const int reach = toInt(std::ceil(rim)), margin = reach + 1;
    std::vector<float> weights;
    // With a rim of 2 a pixel straight to the side at distance 2 still weighs fully, while the
    // corner (2, 2) gets about 0.17 times 1.4. Without a rim the table is a single 1, which copies
    // the coverage as it is.
    for (int dy = -reach; dy <= reach; ++dy)
      for (int dx = -reach; dx <= reach; ++dx)
        weights.push_back(clamp(rim + 1 - length({float(dx), float(dy)}), 0, 1) * (rim > 0 ? 1.4f : 1));
    // The bounds are tested first, so the neighbours are always within the surface.
    const auto isInner = [&](int x, int y) {
      return x > left && x < right && y > top && y < bottom && coverage(x, y) == 255 && coverage(x - 1, y) == 255 &&
             coverage(x + 1, y) == 255 && coverage(x, y - 1) == 255 && coverage(x, y + 1) == 255;
    };
    // The margin is one pixel more than the stamps reach, so a clear border stays around the
    // glyph: 10 covered columns with a rim of 2 make 16.
    gpu::Image image(right - left + 1 + 2 * margin, bottom - top + 1 + 2 * margin);
    for (int y = top; y <= bottom; ++y)
      for (int x = left; x <= right; ++x) {
        const auto covered = float(coverage(x, y));
        if (covered == 0) continue;
        const int own = rim >= 1 && isInner(x, y) ? 0 : reach;
        for (int dy = -own; dy <= own; ++dy) {
          const float* weight = &weights[std::size_t((dy + reach) * (2 * reach + 1) + reach - own)];
          std::uint8_t* pixel = image.at(x - left + margin - own, y - top + margin + dy);
          for (int dx = -own; dx <= own; ++dx, pixel += 4) {
            const auto value = std::uint8_t(std::min(255.f, covered * *weight++));
            // The strongest stamp wins, so overlaps do not add up. Equal values in all four bytes
            // are white already multiplied by its alpha, as gpu blends it.
            if (value > *pixel) std::fill_n(pixel, 4, value);
          }
        }
      }
    int overhang = 0;
    TTF_GlyphMetrics32(font, character, &overhang, nullptr, nullptr, nullptr, nullptr);
    // An overhang of -3 moves the box 3 pixels to the left of the glyph's place; taking off the
    // ascent counts the top from the baseline.
    glyph = {atlas::add(image),
             {float(left - margin + std::min(0, overhang)), float(top - margin - TTF_FontAscent(font)),
              float(image.width), float(image.height)}};
  }
  SDL_FreeSurface(surface);
  return glyph;
}

}  // namespace

float advance(Face face, char32_t character) {
  // These characters count as a full square, without asking the font.
  if (character >= 0x3000 && character <= 0x9fff) return 1;
  static std::unordered_map<char32_t, float> known[4];
  const auto [entry, isNew] = known[indexOf(face)].try_emplace(character, 0.f);
  if (isNew) {
    int pixels = 0;
    TTF_GlyphMetrics32(fontAt(face, kMeasuringSize), character, nullptr, nullptr, nullptr, nullptr, &pixels);
    entry->second = float(pixels) / kMeasuringSize;
  }
  return entry->second;
}

bool has(char32_t character) { return TTF_GlyphIsProvided32(fontAt({}, kMeasuringSize), character) != 0; }

const Glyph& glyph(Face face, char32_t character, int pixels, float rim) {
  static std::unordered_map<std::uint64_t, Glyph> known;
  static int generation = 0;
  // The regions belong to one generation of the atlas, so a new one empties the cache. References
  // handed out earlier end with it.
  if (generation != atlas::generation()) known.clear();
  generation = atlas::generation();

  // Rounded up to half pixels, which keeps the number of variants small, and held to 12 pixels:
  // 1.3 becomes 3 halves, drawn as 1.5.
  const int halves = clamp(toInt(std::ceil(rim * 2)), 0, 24);
  // The character fills the upper half of the key; below it lie the size from bit 8, the halves
  // from bit 2 and the face. Size 20, 3 halves and face 1 give 5120 + 12 + 1.
  const auto [entry, isNew] =
      known.try_emplace(std::uint64_t(character) << 32 | unsigned(pixels << 8 | halves << 2 | indexOf(face)));
  if (isNew) entry->second = render(face, character, pixels, float(halves) / 2);
  return entry->second;
}

}  // namespace engine::font
