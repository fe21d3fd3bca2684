#include "engine/draw/land.h"

#include <algorithm>

#include "engine/data.h"
#include "engine/draw/camera.h"
#include "engine/draw/painter.h"
#include "engine/physics.h"
#include "engine/world.h"

namespace engine {
namespace {

const ComponentName surfaceName("surface", detail::creatable<Surface>());
const ComponentName scatterName("scatter", detail::creatable<Scatter>());

// The cells of a grid that a box touches; none when it is empty, or the camera is parked or sees absurdly far.
struct Cells {
  int left = 0, bottom = 0, right = -1, top = -1;

  Cells(Rect box, float size, float margin) {
    if (box.width < -2 * margin || box.height < -2 * margin) return;
    if (!(std::abs(box.x) + std::abs(box.y) < kParkedBeyond && box.width * box.height < 1e5f * size * size)) return;
    left = toInt(std::floor((box.x - margin) / size));
    bottom = toInt(std::floor((box.y - margin) / size));
    right = toInt(std::floor((box.x + box.width + margin) / size));
    top = toInt(std::floor((box.y + box.height + margin) / size));
  }
};

}  // namespace

void Coat::fields(Fields& f) {
  f("art", art);
  f("colour", colour);
  f("inset", inset);
  f("width", width);
  f("rough", rough);
  f("grain", grain);
  f("soft", soft);
  f("mottle", mottle);
  f("slope", slope);
  f("rim", rim);
  f("shift", shift);
  f("drift", drift);
}

void Surface::fields(Fields& f) { f.whole(coats); }

void Surface::validate(Problems& problems) {
  problems.require(object().findAbove<Region>(), "a surface needs a region");
  for (const Coat& coat : coats) Art::require(problems, coat.art);
}

void Surface::created() {
  if (!screen::isOpen()) return;
  for (const Coat& coat : coats) Art::named(coat.art).prepareRepeating();
}

void Surface::paint(Painter& painter) {
  Region* region = object().findAbove<Region>();
  if (!region) return;
  // Maps take coarser cells.
  int step = 1;
  while (float(step) * painter.scale() < 4 && step < 64) step *= 2;
  const float size = float(step);

  struct Cell {
    Vec2 corner;
    float depths[4], least, most;
  };
  static std::vector<Cell> cells;
  static constexpr Vec2 kCorners[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
  float reach = 0, outermost = 1e9f;
  for (const Coat& coat : coats) {
    reach = std::max(reach, length(coat.shift));
    outermost = std::min(outermost, coat.inset - coat.rough - coat.soft);
  }
  cells.clear();
  const Cells seen(region->overlap(painter.bounds(), std::max(0.f, -outermost)), size, reach);
  for (int y = seen.bottom; y <= seen.top; ++y)
    for (int x = seen.left; x <= seen.right; ++x) {
      Cell cell{Vec2{float(x), float(y)} * size, {}, 0, 0};
      for (int i = 0; i < 4; ++i)
        cell.depths[i] = region->depthAtCorner((x + int(kCorners[i].x)) * step, (y + int(kCorners[i].y)) * step);
      cell.least = std::ranges::min(cell.depths);
      cell.most = std::ranges::max(cell.depths);
      if (cell.most > outermost - 0.1f) cells.push_back(cell);
    }

  for (std::size_t index = 0; index < coats.size(); ++index) {
    const Coat& coat = coats[index];
    // Where a later coat covers everything, this one is left out.
    float hiddenFrom = coat.width > 0 ? coat.inset + coat.width + coat.rough + coat.soft : 1e9f;
    for (const Coat& later : std::span(coats).subspan(index + 1))
      if (later.colour.a >= 1 && later.width == 0 && later.drift == Vec2{})
        hiddenFrom = std::min(hiddenFrom, later.inset + later.rough + later.soft + length(coat.shift));

    gpu::Texture texture = 0;
    for (const Cell& cell : cells) {
      if (cell.most < coat.inset - coat.rough - coat.soft - 0.1f || cell.least > hiddenFrom + 0.1f) continue;
      if (!texture) {
        Art& art = Art::named(coat.art);
        const Vec2 tile = art.size() * kUnitsPerArtPixel;
        const auto drifted = [](float speed, float side) { return float(std::fmod(gameTime() * speed, side)); };
        texture = art.repeating(painter.scale() * kUnitsPerArtPixel);
        gpu::beginCoat({coat.colour,
                        coat.rim,
                        tile,
                        {drifted(coat.drift.x, tile.x), drifted(coat.drift.y, tile.y)},
                        coat.width,
                        coat.rough,
                        coat.grain,
                        coat.soft,
                        coat.mottle,
                        coat.slope,
                        1 / painter.scale()});
      }
      gpu::Vertex* vertex = gpu::quad(texture);
      for (int i = 0; i < 4; ++i) {
        const Vec2 place = cell.corner + kCorners[i] * size;
        vertex[i] = {painter.toPixels(place + coat.shift), place, {cell.depths[i] - coat.inset, 0, 0, 0}};
      }
    }
    if (texture) gpu::endCoat();
  }
}

void Growth::fields(Fields& f) {
  f.required("art", art);
  f("every", every);
  f("chance", chance);
  f("row", row);
  f("side", side);
  f("stray", stray);
  f("within", within);
  f("clumps", clumps);
  f("scale", scale);
  f("turn", turn);
  f("colour", colour);
  f("shade", shade);
  f("shadow", shadow);
  f("sway", sway);
  f("additive", additive);
}

void Scatter::fields(Fields& f) { f.whole(growths); }

void Scatter::validate(Problems& problems) {
  problems.require(object().findAbove<Region>(), "a scatter needs a region");
  for (const Growth& growth : growths) {
    problems.require(growth.every >= 0.1f, "`every` must be 0.1 or more");
    for (const std::string& art : growth.art) Art::require(problems, art);
  }
}

void Scatter::prepare(Region& region) {
  for (const Growth& growth : growths) {
    Prepared& prepared = prepared_.emplace_back();
    for (const std::string& name : growth.art) {
      prepared.pictures.push_back(&Art::named(name));
      const Vec2 size = prepared.pictures.back()->size() * (kUnitsPerArtPixel * growth.scale.y);
      prepared.largest = std::max({prepared.largest, size.x, size.y});
    }
    if (!growth.row || growth.every < 0.1f) continue;
    for (const Region::Points& line : region.lines()) {
      float next = growth.every / 2;
      for (std::size_t i = 1; i < line.size(); ++i) {
        const Vec2 ahead = normalized(line[i] - line[i - 1]);
        const float whole = distance(line[i - 1], line[i]);
        for (; next < whole; next += growth.every) {
          const Vec2 place = line[i - 1] + ahead * next + Vec2{-ahead.y, ahead.x} * growth.side;
          if (!region.excludes(place))
            prepared.row.push_back({place, heading({}, ahead) + 90, toInt(place.x * 20), toInt(place.y * 20)});
        }
        next -= whole;
      }
    }
  }
}

void Scatter::paint(Painter& painter) {
  Region* region = object().findAbove<Region>();
  if (!region) return;
  if (prepared_.empty()) prepare(*region);
  for (std::size_t i = 0; i < prepared_.size(); ++i)
    if (!prepared_[i].pictures.empty() && prepared_[i].largest >= painter.camera().smallest)
      paintGrowth(painter, *region, i);
}

void Scatter::paintGrowth(Painter& painter, Region& region, std::size_t index) {
  const Growth& growth = growths[index];
  const Prepared& prepared = prepared_[index];
  // Seeded by name, so that adding one kind moves no other.
  int seed = region.seed + toInt(growth.every * 100);
  for (const char letter : growth.art.front()) seed = (seed * 31 + letter) % 1000003;
  const float reach = prepared.largest * 0.71f + growth.shadow + growth.stray;

  const auto draw = [&](int x, int y, int what) { return hashed(x, y, seed * 16 + what); };
  const auto stamp = [&](const Spot& spot) {
    const auto share = [&](int what) { return draw(spot.x, spot.y, what); };
    Art& art = *prepared.pictures[std::size_t(share(3) * float(prepared.pictures.size())) % prepared.pictures.size()];
    float angle = spot.angle + growth.turn * (2 * share(4) - 1);
    if (growth.sway > 0) angle += growth.sway * float(std::sin(gameTime() * 1.9 + spot.place.x * 0.6 + share(5) * 2));
    const Vec2 place = spot.place + Vec2{2 * share(1) - 1, 2 * share(2) - 1} * growth.stray;
    const Frame frame =
        Frame::of(place, art.size() * (kUnitsPerArtPixel * mix(growth.scale.x, growth.scale.y, share(6))), angle);
    const float light = 1 - growth.shade * share(7);
    if (growth.shadow > 0) painter.shadow(art, frame, growth.shadow, growth.colour.a);
    painter.picture(art, frame, growth.colour * Color{light, light, light, 1}, growth.additive);
  };

  if (growth.row) {
    for (const Spot& spot : prepared.row)
      if (painter.sees(spot.place, reach) && draw(spot.x, spot.y, 0) < growth.chance) stamp(spot);
    return;
  }
  const Cells cells(region.overlap(painter.bounds(), std::max(0.f, -growth.within.x)), growth.every, reach);
  for (int y = cells.top; y >= cells.bottom; --y)
    for (int x = cells.left; x <= cells.right; ++x) {
      const Vec2 place =
          Vec2{float(x) + 0.1f + 0.8f * draw(x, y, 8), float(y) + 0.1f + 0.8f * draw(x, y, 9)} * growth.every;
      const float gathered = growth.clumps > 0 ? (noise(place * (2 / growth.clumps), seed) - 0.62f) * 7 : 1;
      if (draw(x, y, 0) >= growth.chance * std::min(gathered, 1.f) || !painter.sees(place, reach)) continue;
      const float depth = region.depthAt(place);
      if (depth >= growth.within.x && depth <= growth.within.y && !region.excludes(place)) stamp({place, 0, x, y});
    }
}

}  // namespace engine
