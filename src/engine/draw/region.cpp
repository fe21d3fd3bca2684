/*
 * Answers how deep a place lies inside a region made of outlines, paths and circles. lines()
 * shapes the points once and places them in the world; created() builds walls from them, and
 * overlap() and measure() take their extent and distances from them. Depths are computed in chunks
 * of 8 by 8 whole-numbered corners on first demand, and depthAt() blends the four corners round a
 * place. Shapes, bounds, seed and chunks are all cached, so later changes to the fields or the
 * object's pose do not reach what is already computed.
 */
#include "engine/draw/region.h"

#include <algorithm>

#include "engine/physics.h"

namespace engine {
namespace {

const ComponentName name("region", detail::creatable<Region>());

constexpr float kDeepest = 12;  // nobody asks for more
constexpr float kWallThickness = 0.6f;

float distanceToSegment(Vec2 place, Vec2 from, Vec2 to) {
  const float whole = squaredLength(to - from);
  // Two equal points make a segment without length, which would divide by zero.
  return distance(place, whole > 0 ? mix(from, to, dot(place - from, to - from) / whole) : from);
}

}  // namespace

int areaSeed(Object& object) {
  int seed = 0;
  // The remainder keeps the product far inside an int. For a root named "ab" it goes 97, then 97 *
  // 31 + 98 = 3105. Unsigned letters keep it from going negative.
  for (const unsigned char letter : object.root().name) seed = (seed * 31 + letter) % 999983;
  return seed;
}

float hashed(int x, int y, int seed) {
  // Unsigned arithmetic wraps without undefined behaviour, so negative coordinates are fine too.
  std::uint32_t bits =
      std::uint32_t(x) * 0x8da6b343u ^ std::uint32_t(y) * 0xd8163841u ^ std::uint32_t(seed) * 0xcb1ab31fu;
  bits = (bits ^ bits >> 16) * 0x7feb352du;
  bits = (bits ^ bits >> 15) * 0x846ca68bu;
  // The upper 24 bits are just what a float holds exactly, so the result can be 0 but never
  // reaches 1.
  return float((bits ^ bits >> 16) >> 8) / float(1 << 24);
}

float noise(Vec2 place, int seed) {
  const int x = toInt(std::floor(place.x)), y = toInt(std::floor(place.y));
  // The slope is 0 at both ends, so neighbouring cells meet without a crease; a quarter of the way
  // becomes about 0.16.
  const auto eased = [](float share) { return share * share * (3 - 2 * share); };
  const float across = eased(place.x - float(x)), up = eased(place.y - float(y));
  return mix(mix(hashed(x, y, seed), hashed(x + 1, y, seed), across),
             mix(hashed(x, y + 1, seed), hashed(x + 1, y + 1, seed), across), up);
}

void Region::Circle::fields(Fields& f) {
  f("x", centre.x);
  f("y", centre.y);
  f("radius", radius);
}

void Region::fields(Fields& f) {
  f("outlines", outlines);
  f("paths", paths);
  f("circles", circles);
  f("width", width);
  f("rounding", rounding);
  f("ragged", ragged);
  f("outside", outside);
  f("patches", patches);
  f("share", share);
  f("seed", seed);
  f("without", without);
  f("margin", margin);
  f("solid", solid);
}

void Region::created() {
  if (!solid) return;
  for (std::size_t i = 0; i < lines().size(); ++i) {
    Points own;
    // lines() holds places in the world, so each point goes back into the object's frame for its
    // collider. Circles get no wall.
    for (const Vec2 point : lines_[i]) own.push_back(object().toLocal(point));
    object().add<Collider>().wall(std::move(own), i < outlines.size() ? kWallThickness : width);
  }
}

int Region::localSeed() {
  if (!localSeed_) localSeed_ = seed + areaSeed(object());
  return *localSeed_;
}

Region::Points Region::shaped(Points points, bool closed, Dice& dice) const {
  constexpr float kLongestRaggedEdge = 5;
  if (points.empty()) return points;
  // Repeating the first point makes the closing edge an ordinary one for all that follows.
  if (closed) points.push_back(points.front());
  if (ragged > 0) {
    Points strayed{points.front()};
    for (std::size_t i = 1; i < points.size(); ++i) {
      const Vec2 way = points[i] - points[i - 1], side = normalized({-way.y, way.x});
      // An edge 12 long falls into 3 pieces, so two points are added, at 4 and 8, and moved
      // sideways. The given points stay where they are.
      const int pieces = 1 + toInt(length(way) / kLongestRaggedEdge);
      for (int piece = 1; piece < pieces; ++piece)
        strayed.push_back(points[i - 1] + way * (float(piece) / float(pieces)) + side * dice.between(-ragged, ragged));
      strayed.push_back(points[i]);
    }
    points = std::move(strayed);
  }
  // Each pass replaces an edge by its points at one and three quarters. A closed square of 5
  // points, the first repeated, becomes 8 and the repeated one; an open path keeps its two ends.
  for (int pass = 0; pass < rounding && points.size() > 2; ++pass) {
    Points cut;
    if (!closed) cut.push_back(points.front());
    for (std::size_t i = 1; i < points.size(); ++i)
      for (const float share : {0.25f, 0.75f}) cut.push_back(mix(points[i - 1], points[i], share));
    cut.push_back(closed ? cut.front() : points.back());
    points = std::move(cut);
  }
  for (Vec2& point : points) point = object().toWorld(point);
  return points;
}

const std::vector<Region::Points>& Region::lines() {
  if (lines_.empty()) {
    // Seeded by `seed` alone, so the shapes are the same in each area. One generator serves all
    // lines in turn, so with ragged edges a change to one line alters those after it. Even an
    // empty outline gets its entry, since others tell outlines from paths by index.
    Dice dice(std::uint64_t(seed) + 1);
    for (const Points& outline : outlines) lines_.push_back(shaped(outline, true, dice));
    for (const Points& path : paths) lines_.push_back(shaped(path, false, dice));
  }
  return lines_;
}

Rect Region::overlap(Rect box, float reach) {
  if (outside) return box;
  if (!bounds_) {
    // Starts inside out, so the first point sets both corners, and without shapes the size stays
    // negative.
    Vec2 least{kParkedBeyond, kParkedBeyond}, most = -least;
    const auto include = [&](Vec2 place, float radius) {
      least = {std::min(least.x, place.x - radius), std::min(least.y, place.y - radius)};
      most = {std::max(most.x, place.x + radius), std::max(most.y, place.y + radius)};
    };
    for (const Points& line : lines())
      for (const Vec2 point : line) include(point, width / 2);
    for (const Circle& circle : circles) include(object().toWorld(circle.centre), circle.radius);
    bounds_ = {least.x, least.y, most.x - least.x, most.y - least.y};
  }
  // `reach` is added at each call and kept out of the cached bounds. A box from 0 to 10 and bounds
  // from 20 to 30 with reach 2 give 10 - 18 = -8.
  const float left = std::max(box.x, bounds_->x - reach), bottom = std::max(box.y, bounds_->y - reach);
  return {left, bottom, std::min(box.x + box.width, bounds_->x + bounds_->width + reach) - left,
          std::min(box.y + box.height, bounds_->y + bounds_->height + reach) - bottom};
}

void Region::measure(Chunk& chunk, int left, int bottom) {
  const auto placeOf = [&](int i) { return Vec2{float(left + i % kChunk), float(bottom + i / kChunk)}; };
  const Vec2 middle = placeOf(0) + Vec2{kChunk, kChunk} / 2;
  chunk.fill(-kDeepest);

  for (std::size_t index = 0; index < lines().size(); ++index) {
    const Points& line = lines_[index];
    const bool closed = index < outlines.size();
    Chunk nearest;
    nearest.fill(kDeepest + width);
    std::array<bool, kChunk * kChunk> inside{};
    for (std::size_t edge = 1; edge < line.size(); ++edge) {
      const Vec2 from = line[edge - 1], to = line[edge];
      // A corner is less than 6 from the middle, so the allowance of 8 misses no edge that matters
      // to one.
      const bool near = distanceToSegment(middle, from, to) < kDeepest + width + kChunk;
      // An edge far off to the side still counts for inside or outside, so it is judged by height
      // alone.
      const bool level =
          closed && std::max(from.y, to.y) >= float(bottom) && std::min(from.y, to.y) <= float(bottom + kChunk);
      for (int i = 0; (near || level) && i < kChunk * kChunk; ++i) {
        const Vec2 place = placeOf(i);
        if (near) nearest[i] = std::min(nearest[i], distanceToSegment(place, from, to));
        // Even-odd rule: each edge that passes the place's height on one chosen side flips the
        // answer. The uneven comparison counts a point shared by two edges only once.
        if (level && (from.y > place.y) != (to.y > place.y) && (cross(to - from, place - from) > 0) == (to.y > from.y))
          inside[i] = !inside[i];
      }
    }
    for (int i = 0; i < kChunk * kChunk; ++i)
      chunk[i] = std::max(chunk[i], !closed ? width / 2 - nearest[i] : inside[i] ? nearest[i] : -nearest[i]);
  }

  for (int i = 0; i < kChunk * kChunk; ++i) {
    const Vec2 place = placeOf(i);
    float& depth = chunk[i];
    for (const Circle& circle : circles)
      depth = std::max(depth, circle.radius - distance(place, object().toWorld(circle.centre)));
    // Must follow the union and precede the limits below, which would otherwise be turned round as
    // well. Without shapes the depth of -12 becomes 12 everywhere.
    if (outside) depth = -depth;
    if (patches > 0) {
      const Vec2 slanted = Vec2{place.x * 0.8f + place.y * 0.6f, place.y * 0.8f - place.x * 0.6f} / patches;
      const float blotch = 0.7f * noise(slanted, localSeed()) + 0.3f * noise(place * (2.3f / patches), localSeed() + 1);
      // `share` shifts the threshold: at 0.5 the edge lies at noise 0.5, at 0.8 at 0.335. The
      // factor turns noise roughly into units, so 0.6 with patches of 10 and share 0.5 is 1.4
      // deep.
      depth = std::min(depth, (blotch - 0.5f + (share - 0.5f) * 0.55f) * patches * 1.4f);
    }
    for (const Ref<Region>& other : without)
      if (other) depth = std::min(depth, -other->depthAtCorner(left + i % kChunk, bottom + i / kChunk) - margin);
  }
}

float Region::depthAtCorner(int x, int y) {
  // Rounds down to a multiple of 8 for negative numbers too: -3 gives -8, and the column is 5.
  const int left = x & -kChunk, bottom = y & -kChunk;
  const std::int64_t key = std::int64_t(left) * (std::int64_t(1) << 32) + bottom;
  if (!last_ || key != lastKey_) {
    const auto [entry, isNew] = chunks_.try_emplace(key);
    if (isNew) measure(entry->second, left, bottom);
    // Elements of an unordered_map stay put when it grows, so the pointer remains valid and spares
    // neighbouring queries the lookup.
    last_ = &entry->second;
    lastKey_ = key;
  }
  return (*last_)[(y - bottom) * kChunk + x - left];
}

bool Region::excludes(Vec2 place) const {
  return std::ranges::any_of(without, [&](const Ref<Region>& other) { return other && other->depthAt(place) > 0; });
}

float Region::depthAt(Vec2 place) {
  const int x = toInt(std::floor(place.x)), y = toInt(std::floor(place.y));
  const float across = place.x - float(x);
  return mix(mix(depthAtCorner(x, y), depthAtCorner(x + 1, y), across),
             mix(depthAtCorner(x, y + 1), depthAtCorner(x + 1, y + 1), across), place.y - float(y));
}

}  // namespace engine
