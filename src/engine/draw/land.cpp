/*
 * Paints what a region is made of: coats of ground over its surface, and pictures strewn across it
 * or along its lines. A surface samples the region's depth and a cloud value at the corners of
 * grid cells, then hands the same cells to each coat in turn, so later coats cover earlier ones. A
 * scatter looks up its pictures and works out its row places at the first paint, and keeps them.
 * Everything else about a strewn thing is drawn anew in each frame from hashes of its grid
 * position, so it comes out the same without being stored.
 */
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
  // Right below left and top below bottom: a loop over untouched defaults runs zero times.
  int left = 0, bottom = 0, right = -1, top = -1;

  // A box may be negative by up to twice the margin, because widening it on both sides brings it
  // back to zero or more.
  Cells(Rect box, float size, float margin) {
    if (box.width < -2 * margin || box.height < -2 * margin) return;
    // Written as a negated "in range", so that a NaN also ends here, before anything is turned
    // into an int. The area limit stands for about 100,000 cells, margin not counted.
    if (!(std::abs(box.x) + std::abs(box.y) < kParkedBeyond && box.width * box.height < 1e5f * size * size)) return;
    left = toInt(std::floor((box.x - margin) / size));
    bottom = toInt(std::floor((box.y - margin) / size));
    right = toInt(std::floor((box.x + box.width + margin) / size));
    top = toInt(std::floor((box.y + box.height + margin) / size));
  }
};

// The corners go round the cell from the lower left: right, up, left. A quad wants them in that
// order.
struct Cell {
  struct Corner {
    Vec2 place;
    float depth, cloud;
  } corners[4];
  float least = 1e9f, most = -1e9f;  // of the depths
};

// Between -1 and 1, changing over a few units.
float cloudAt(int x, int y) {
  // A corner value every 4 units, 32 to a side, blended in between: column 6 lies halfway between
  // corners 1 and 2. The corner index wraps at 32, so column 127 blends toward corner 0 and the
  // table repeats without a seam.
  constexpr int kSide = 128, kCloud = 4;
  static const std::vector<float> table = [] {
    std::vector<float> clouds;
    const auto corner = [](int i, int j) { return 2 * hashed(i % (kSide / kCloud), j % (kSide / kCloud), 0) - 1; };
    for (int row = 0; row < kSide; ++row)
      for (int column = 0; column < kSide; ++column) {
        const int i = column / kCloud, j = row / kCloud;
        const float across = float(column % kCloud) / kCloud, up = float(row % kCloud) / kCloud;
        clouds.push_back(
            mix(mix(corner(i, j), corner(i + 1, j), across), mix(corner(i, j + 1), corner(i + 1, j + 1), across), up));
      }
    return clouds;
  }();
  // The mask wraps negative places too (-1 becomes 127), which needs kSide to be a power of two.
  return table[(y & (kSide - 1)) * kSide + (x & (kSide - 1))];
}

// How far to either side of its edge a coat is neither wholly there nor wholly absent.
float frayOf(const Coat& coat) { return coat.rough + coat.soft + 0.15f; }

// How deep a place lies in the region as it is seen from the top of a cliff.
float liftedDepth(Region& region, Vec2 place, float depth, float lift) {
  // The smaller of the two depths counts, so a lifted coat ends where either the place itself or
  // the ground `lift` south of it leaves the region.
  return lift > 0 ? std::min(depth, region.depthAt(place - Vec2{0, lift})) : depth;
}

// Only cells on the edge need the costly shader; the inner ones are plain quads.
void paintCoat(Painter& painter, Region& region, const Coat& coat, const std::vector<Cell>& cells, float hiddenFrom) {
  const auto shows = [&](const Cell& cell) { return cell.most > coat.inset - frayOf(coat) && cell.least < hiddenFrom; };
  // A band is never inner, since its far edge needs the shader as well. For the rest, all four
  // corners must lie beyond fray, slope and cliff: with inset 0, fray 0.15 and nothing else, a
  // cell whose least depth is 0.2 is inner, one with 0.1 is not.
  const auto isInner = [&](const Cell& cell) {
    return coat.width == 0 && cell.least > coat.inset + coat.slope + coat.height + coat.lift + frayOf(coat);
  };
  if (std::ranges::none_of(cells, shows)) return;

  Art& art = Art::named(coat.art);
  const gpu::Texture texture = art.repeating(painter.scale() * kUnitsPerArtPixel * coat.scale);
  const Vec2 tile = art.size() * (kUnitsPerArtPixel * coat.scale);
  // Wrapped before it becomes a float, which would lose the fractions of a long game time.
  const Vec2 drift = coat.drift * float(std::fmod(gameTime(), 3600));
  bool hasEdge = false;
  // Inner cells go first, as plain quads; edge cells are merely noted, because their vertices mean
  // something else and must wait for beginCoat.
  for (const Cell& cell : cells) {
    if (!shows(cell)) continue;
    if (!isInner(cell)) {
      hasEdge = true;
      continue;
    }
    gpu::Vertex* vertex = gpu::quad(texture);
    for (const auto& [place, depth, cloud] : cell.corners) {
      // Cloud runs from -1 to 1, so a mottle of 0.1 gives a brightness of 0.9 to 1.1. The shift
      // moves the painted place alone; the texture is still taken from the unshifted one, with v
      // turned round because images have their top row first.
      const float light = 1 + coat.mottle * cloud;
      *vertex++ = {painter.toPixels(place + coat.shift),
                   {(place.x - drift.x) / tile.x, (drift.y - place.y) / tile.y},
                   gpu::tint(coat.colour * Color{light, light, light, 1})};
    }
  }
  if (!hasEdge) return;

  // Filled by position: the values must stay in the order of CoatStyle's fields.
  gpu::beginCoat({coat.colour, coat.rim, tile, drift, coat.width, coat.rough, coat.grain, coat.soft, coat.slope,
                  coat.height, 1 / painter.scale()});
  for (const Cell& cell : cells) {
    if (!shows(cell) || isInner(cell)) continue;
    gpu::Vertex* vertex = gpu::quad(texture);
    for (const auto& [place, depth, cloud] : cell.corners) {
      // Measured from the coat's own edge: at depth 3 with inset 1, the shader gets 2.
      const float own = liftedDepth(region, place, depth, coat.lift) - coat.inset;
      const float below = coat.height > 0 ? region.depthAt(place - Vec2{0, coat.lift + coat.height}) - coat.inset : 0;
      *vertex++ = {painter.toPixels(place + coat.shift), place, {own, 1 + coat.mottle * cloud, below, 0}};
    }
  }
  gpu::endCoat();
}

}  // namespace

void Coat::fields(Fields& f) {
  f("art", art);
  f("colour", colour);
  f("scale", scale);
  f("inset", inset);
  f("width", width);
  f("rough", rough);
  f("grain", grain);
  f("soft", soft);
  f("mottle", mottle);
  f("slope", slope);
  f("height", height);
  f("lift", lift);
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

void Surface::destroyed() {
  if (closing()) screen::forgetPictures();
}

// The cell size doubles until a cell covers 4 pixels or measures 64 units: at half a pixel to the
// unit it becomes 8.
void Surface::paint(Painter& painter) {
  Region* region = object().findAbove<Region>();
  if (!region) return;
  // Maps take coarser cells.
  int step = 1;
  while (float(step) * painter.scale() < 4 && step < 64) step *= 2;

  // `reach` is the longest shift, by which cells outside the view can still be painted into it.
  // `outermost` is the least depth at which some coat begins: inset -1 with rough 0.5 gives -1.65,
  // so the search must go 1.65 beyond the region.
  float reach = 0, outermost = 1e9f;
  for (const Coat& coat : coats) {
    reach = std::max(reach, length(coat.shift));
    outermost = std::min(outermost, coat.inset - frayOf(coat));
  }
  // Shared by all surfaces to keep its memory from frame to frame, so one surface's paint must not
  // run inside another's.
  static std::vector<Cell> cells;
  cells.clear();
  const Cells seen(region->overlap(painter.bounds(), std::max(0.f, -outermost)), float(step), reach);
  for (int y = seen.bottom; y <= seen.top; ++y)
    for (int x = seen.left; x <= seen.right; ++x) {
      Cell cell;
      for (int i = 0; i < 4; ++i) {
        const int cornerX = (x + (i == 1 || i == 2)) * step, cornerY = (y + (i >= 2)) * step;
        cell.corners[i] = {
            {float(cornerX), float(cornerY)}, region->depthAtCorner(cornerX, cornerY), cloudAt(cornerX, cornerY)};
        cell.least = std::min(cell.least, cell.corners[i].depth);
        cell.most = std::max(cell.most, cell.corners[i].depth);
      }
      if (cell.most > outermost) cells.push_back(cell);
    }

  for (std::size_t index = 0; index < coats.size(); ++index) {
    const Coat& coat = coats[index];
    // Where a later coat covers everything, this one is left out.
    float hiddenFrom = coat.width > 0 ? coat.inset + coat.width + frayOf(coat) : 1e9f;
    // A coat hides this one if it is opaque, has no inner end and does not drift. With its inset
    // at 2 and a fray of 0.15, cells at least 2.15 deep are left out here; this coat's own shift
    // is added because its paint lands that far from where the depth was measured.
    for (const Coat& later : std::span(coats).subspan(index + 1))
      if (later.colour.a >= 1 && later.width == 0 && later.drift == Vec2{})
        hiddenFrom = std::min(hiddenFrom, later.inset + later.lift + frayOf(later) + length(coat.shift));
    paintCoat(painter, *region, coat, cells, hiddenFrom);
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
  f("lift", lift);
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

// Adds one entry for each growth, in the same order, since paintGrowth uses one index for both
// lists. They are built once, so growths must not be added, removed or reordered after the first
// paint.
void Scatter::prepare(Region& region) {
  for (const Growth& growth : growths) {
    Prepared& prepared = prepared_.emplace_back();
    for (const std::string& name : growth.art) {
      prepared.pictures.push_back(&Art::named(name));
      const Vec2 size = prepared.pictures.back()->size() * (kUnitsPerArtPixel * growth.scale.y);
      prepared.largest = std::max({prepared.largest, size.x, size.y});
    }
    // The entry already exists, so skipping keeps the indices matched. An `every` of zero would
    // never get to the end of the loop below.
    if (!growth.row || growth.every < 0.1f) continue;
    for (const Region::Points& line : region.lines()) {
      // The remainder is carried over corners: with `every` 3 and a first stretch of 10, things
      // stand at 1.5, 4.5 and 7.5, and the next one 0.5 into the following stretch.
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
  // Kinds whose largest picture is below the camera's smallest are skipped whole. The check for
  // pictures also protects paintGrowth, which takes the first art name and divides by their
  // number.
  for (std::size_t i = 0; i < prepared_.size(); ++i)
    if (!prepared_[i].pictures.empty() && prepared_[i].largest >= painter.camera().smallest)
      paintGrowth(painter, *region, i);
}

void Scatter::paintGrowth(Painter& painter, Region& region, std::size_t index) {
  const Growth& growth = growths[index];
  const Prepared& prepared = prepared_[index];
  // Seeded by name, so that adding one kind moves no other.
  int seed = region.localSeed() + toInt(growth.every * 100);
  // The remainder keeps the seed small enough for the multiplications by 31 and 16 to fit an int.
  for (const char letter : growth.art.front()) seed = (seed * 31 + letter) % 1000003;
  // 0.71 of a side is half the diagonal of a square, so a turned picture is still counted.
  const float reach = prepared.largest * 0.71f + growth.shadow + growth.stray;

  // Each spot has 16 separate draws, of which 0 to 9 are taken. A new property needs a free
  // number; changing a used one alters the looks of existing places.
  const auto draw = [&](int x, int y, int what) { return hashed(x, y, seed * 16 + what); };
  const auto stamp = [&](const Spot& spot) {
    const auto share = [&](int what) { return draw(spot.x, spot.y, what); };
    // The remainder keeps the index in range should the product round up to the number of
    // pictures.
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
  // From north to south, so that nearer things overlap those behind them.
  for (int y = cells.top; y >= cells.bottom; --y)
    for (int x = cells.left; x <= cells.right; ++x) {
      // Staying between 0.1 and 0.9 of the cell keeps neighbours a fifth of `every` apart, before
      // any stray.
      const Vec2 place =
          Vec2{float(x) + 0.1f + 0.8f * draw(x, y, 8), float(y) + 0.1f + 0.8f * draw(x, y, 9)} * growth.every;
      // Noise below 0.62 leaves a place bare, and from about 0.76 the full chance holds.
      const float gathered = growth.clumps > 0 ? (noise(place * (2 / growth.clumps), seed) - 0.62f) * 7 : 1;
      // These cheap tests come first because the depth lookup below costs more.
      if (draw(x, y, 0) >= growth.chance * std::min(gathered, 1.f) || !painter.sees(place, reach)) continue;
      const float depth = liftedDepth(region, place, region.depthAt(place), growth.lift);
      if (depth >= growth.within.x && depth <= growth.within.y && !region.excludes(place)) stamp({place, 0, x, y});
    }
}

}  // namespace engine
