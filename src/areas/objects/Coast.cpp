// Where land meets water: the ground zones on both sides, and the waves that run in.
#include <algorithm>

#include "engine/draw/land.h"
#include "engine/engine.h"

namespace {

using Points = Region::Points;

// The outline without its closing point, clockwise, beginning in the far west.
Points asHole(Points outline) {
  outline.pop_back();
  float turning = 0;
  for (std::size_t i = 0; i < outline.size(); ++i) turning += cross(outline[i], outline[(i + 1) % outline.size()]);
  if (turning > 0) std::ranges::reverse(outline);
  std::ranges::rotate(outline, std::ranges::min_element(outline, {}, &Vec2::x));
  return outline;
}

// Takes the hole into the ring, through a cut from its first point to the nearest edge in the west.
void cutOut(Points& ring, const Points& hole) {
  const Vec2 start = hole.front();
  Vec2 cut{-kParkedBeyond, start.y};
  std::size_t before = 0;
  for (std::size_t i = 0; i < ring.size(); ++i) {
    const Vec2 from = ring[i], to = ring[(i + 1) % ring.size()];
    if (from.y <= start.y || to.y > start.y) continue;
    const float x = mix(from.x, to.x, (from.y - start.y) / (from.y - to.y));
    if (x > start.x || x < cut.x) continue;
    cut.x = x;
    before = i + 1;
  }
  Points detour{cut};
  detour.insert(detour.end(), hole.begin(), hole.end());
  detour.insert(detour.end(), {start, cut});
  ring.insert(ring.begin() + std::ptrdiff_t(before), detour.begin(), detour.end());
}

void addZone(Object& ground, Points outline) {
  auto& zone = ground.add<Collider>();
  zone.trigger(true);
  zone.polygon(std::move(outline));
}

// Lays land on its region, water on all the rest, and a shore between them. The outlines must not touch each other.
class Coast : public Component {
 public:
  Ref<Object> Land, Water, Shore;

  void fields(Fields& f) override {
    f("Land", Land);
    f("Water", Water);
    f("Shore", Shore);
  }

  void validate(Problems& problems) override {
    const auto* region = object().find<Region>();
    problems.require(Land && Water && Shore, "needs Land, Water and Shore");
    problems.require(region && !region->outlines.empty() && region->paths.empty() && region->circles.empty(),
                     "needs a region made of outlines only");
  }

  void created() override {
    Region& region = object().get<Region>();
    Object &inside = region.outside ? *Water : *Land, &around = region.outside ? *Land : *Water;
    std::vector<Points> holes;
    for (Points outline : region.lines()) {
      for (Vec2& point : outline) point = object().toLocal(point);
      Shore->add<Collider>().wall(outline, kShoreThickness);
      holes.push_back(asHole(std::move(outline)));
      addZone(inside, holes.back());
    }
    std::ranges::sort(holes, {}, [](const Points& hole) { return hole.front().x; });
    Points rest = surroundings();
    for (const Points& hole : holes) cutOut(rest, hole);
    addZone(around, std::move(rest));
  }

 private:
  static constexpr float kShoreThickness = 0.4f;  // a gangway reaches over it

  // Round everything that the area has, against the clock.
  Points surroundings() {
    Vec2 least, most;
    object().root().eachBelow<Collider>([&](const Collider& collider) {
      const Rect box = collider.bounds();
      least = {std::min(least.x, box.x - 1), std::min(least.y, box.y - 1)};
      most = {std::max(most.x, box.x + box.width + 1), std::max(most.y, box.y + box.height + 1)};
    });
    Points corners{least, {most.x, least.y}, most, {least.x, most.y}};
    for (Vec2& corner : corners) corner = object().toLocal(corner);
    return corners;
  }
};
COMPONENT(Coast);

// Ground of its object's tag, such as ice, on every outline of its region.
class GroundZone : public Component {
 public:
  void validate(Problems& problems) override {
    const auto* region = object().find<Region>();
    problems.require(region && !region->outside, "needs a region with outlines");
  }

  void created() override {
    for (Points outline : object().get<Region>().lines()) {
      for (Vec2& point : outline) point = object().toLocal(point);
      addZone(object(), asHole(std::move(outline)));
    }
  }
};
COMPONENT(GroundZone);

// Each coat of its surface is a wave. One after the other they run from one inset to another, appear and fade.
class Surf : public Component {
 public:
  float from = -3, to = 0;
  float seconds = 6;
  bool ebbs = false;  // they run back again

  void fields(Fields& f) override {
    f("from", from);
    f("to", to);
    f("seconds", seconds);
    f("ebbs", ebbs);
  }

  void validate(Problems& problems) override {
    problems.require(object().find<Surface>() && seconds > 0, "needs a surface and its seconds");
  }

  void created() override {
    for (const Coat& wave : object().get<Surface>().coats) strengths.push_back(wave.colour.a);
  }

  void lateFrame() override {
    std::vector<Coat>& waves = object().get<Surface>().coats;
    for (std::size_t i = 0; i < waves.size(); ++i) {
      const auto age = float(std::fmod(gameTime() / seconds + double(i) / double(waves.size()), 1));
      const float height = 4 * age * (1 - age);
      waves[i].inset = mix(from, to, ebbs ? height : age);
      waves[i].colour.a = strengths[i] * (ebbs ? 1 - age * age : std::min(1.f, 3 * age * height));
    }
  }

 private:
  std::vector<float> strengths;
};
COMPONENT(Surf);

}  // namespace
