/*
 * Recolours a drawing's SVG text and blends the repainted pictures into one patterned picture.
 * Livery::named() finds a livery in a table that is read once, on first use. Livery::cover() then
 * rasterises the drawing once for each colour, with the listed paint tones replaced in the text,
 * and lays the later pictures over the first by noise. Shading survives because each tone keeps
 * its relative distance in brightness from the plain one.
 */
#include "engine/draw/livery.h"

#include <algorithm>

#include "engine/data.h"
#include "engine/draw/region.h"
#include "engine/texts.h"

namespace engine {
namespace {

constexpr Color kSunlight = Color::rgb(0xfff3d6), kShade = Color::rgb(0x1c120d);
constexpr std::size_t kDigits = 6;

float brightness(Color c) { return 0.3f * c.r + 0.59f * c.g + 0.11f * c.b; }

// As much lighter or darker than `paint` as `tone` is than `plain`.
std::string repainted(Color tone, Color plain, Color paint) {
  const Color towards = brightness(tone) > brightness(plain) ? kSunlight : kShade;
  const float room = brightness(towards) - brightness(plain);
  // How far the tone has gone from the plain brightness towards that of sunlight or shade. With
  // plain #746c8a (0.45) and tone #c5bcc0 (0.75) it is 0.30 / 0.51, about 0.6, so the new paint
  // also goes 0.6 of the way to sunlight. The plain tone itself gives 0, which is the paint
  // unchanged.
  const float share = room == 0 ? 0 : clamp((brightness(tone) - brightness(plain)) / room, 0, 1);
  const auto channel = [&](float Color::*of) {
    return toInt(255 * clamp(std::lerp(paint.*of, towards.*of, share), 0, 1));
  };
  char digits[kDigits + 1];
  std::snprintf(digits, sizeof digits, "%02hhx%02hhx%02hhx", channel(&Color::r), channel(&Color::g),
                channel(&Color::b));
  return digits;
}

std::string repainted(std::string svg, Color paint) {
  constexpr std::string_view kMark = "data-paint=\"#";
  const std::size_t mark = svg.find(kMark);
  if (mark == svg.npos) return svg;
  const std::size_t begin = mark + kMark.size(), end = svg.find('"', begin);
  const std::vector<std::string> paintwork = split(replaceAll(svg.substr(begin, end - begin), " ", ""), '#');
  Color plain, tone;
  if (paintwork.empty() || !Color::parse(paintwork.front(), plain)) return svg;

  // Six digits replace six, so `at` stays valid, and starting behind the list leaves the list
  // untouched. Digits match only if they are spelled as in the list, upper and lower case
  // included.
  for (std::size_t at = end; (at = svg.find('#', at)) != svg.npos;) {
    const std::string digits = svg.substr(++at, kDigits);
    if (std::ranges::count(paintwork, digits) > 0 && Color::parse(digits, tone))
      svg.replace(at, kDigits, repainted(tone, plain, paint));
  }
  return svg;
}

// How much of a pattern's colour lies at a place of the canvas.
float coverage(Livery::Pattern pattern, int colour, Vec2 place) {
  constexpr float kEdge = 14;
  const float wave = pattern == Livery::Pattern::Blotches
                         ? noise(place / 15, colour) - 0.58f
                         : noise({place.x / 36, (place.y + place.x * 0.45f) / 6}, colour) - 0.6f;
  // Only noise within about 0.036 of the threshold gives a soft edge: for blotches 0.58 yields one
  // half, 0.62 already the whole.
  return clamp(wave * kEdge + 0.5f, 0, 1);
}

const std::map<std::string, Livery>& liveries() {
  static const auto table = readTable<std::map<std::string, Livery>>("art/liveries");
  return table;
}

const DataCheck check("liveries", [](Problems& problems) {
  for (const auto& [name, livery] : liveries()) problems.require(!livery.colours.empty(), name + " has no colour");
});

}  // namespace

void Livery::fields(Fields& f) {
  f.required("colours", colours);
  f("pattern", pattern, {"blotches", "stripes"});
}

const Livery* Livery::named(const std::string& name) {
  const auto found = liveries().find(name);
  // cover() takes the first colour without asking, so a livery that has none counts as unknown.
  return found == liveries().end() || found->second.colours.empty() ? nullptr : &found->second;
}

// The pictures in the several colours differ in their paintwork only, so the pattern needs no mask.
gpu::Image Livery::cover(const std::string& svg, float scale,
                         const std::function<gpu::Image(const std::string&)>& rasterise) const {
  gpu::Image image = rasterise(repainted(svg, colours.front()));
  for (int colour = 1; colour < std::ssize(colours); ++colour) {
    const gpu::Image patch = rasterise(repainted(svg, colours[colour]));
    for (int y = 0; y < image.height; ++y)
      for (int x = 0; x < image.width; ++x) {
        // Dividing by the scale ties the pattern to the canvas instead of the pixels: pixel 30 at
        // scale 2 lies at 15, as does pixel 15 at scale 1.
        const float share = coverage(pattern, colour, Vec2{float(x), float(y)} / scale);
        for (int channel = 0; channel < 3; ++channel)
          image.at(x, y)[channel] = std::uint8_t(std::lerp(image.at(x, y)[channel], patch.at(x, y)[channel], share));
      }
  }
  return image;
}

}  // namespace engine
