#include <algorithm>
#include <set>

#include "support/testing.h"

namespace {

constexpr float kCell = 0.5f, kTankRadius = 0.7f;

// Everywhere a tank can get to from one place, on a grid.
class Reach {
 public:
  explicit Reach(Vec2 start) {
    std::vector<Cell> open{cellOf(start)};
    std::set<Cell> tried{open.front()};
    while (!open.empty()) {
      const auto [x, y] = open.back();
      open.pop_back();
      const Vec2 place = Vec2{float(x), float(y)} * kCell;
      if (!overlapCircle(place, kTankRadius, {.triggers = false}).empty()) continue;
      cells_.insert({x, y});
      if (!isOnLand(place)) {
        ADD_FAILURE() << "a tank gets to " << place.x << ", " << place.y << ", where there is no land";
        return;
      }
      for (const Cell& next : {Cell{x + 1, y}, {x - 1, y}, {x, y + 1}, {x, y - 1}})
        if (tried.insert(next).second) open.push_back(next);
    }
  }

  bool includes(Vec2 place) const { return cells_.contains(cellOf(place)); }
  bool touches(const Collider& trigger) const {
    const Rect near = Rect::around(trigger.bounds().centre(), trigger.bounds().size() + Vec2{2, 2});
    for (float x = near.x; x < near.x + near.width; x += kCell)
      for (float y = near.y; y < near.y + near.height; y += kCell)
        if (includes({x, y}) && distance(trigger.nearestPoint({x, y}), {x, y}) < kTankRadius) return true;
    return false;
  }

 private:
  using Cell = std::pair<int, int>;
  static Cell cellOf(Vec2 place) { return {int(std::lround(place.x / kCell)), int(std::lround(place.y / kCell))}; }
  static bool isOnLand(Vec2 place) {
    return std::ranges::any_of(overlapCircle(place, 0), [](Collider* zone) { return zone->object().tag() == "Land"; });
  }
  std::set<Cell> cells_;
};

bool has(const Object& object, const char* component) { return object.find(*Type::named(component)) != nullptr; }

void expectAllInReach(Object& object, const Reach& reach) {
  const std::string where = join(object.name, " at ", object.place().x, ", ", object.place().y);
  if (has(object, "Npc_Instantiate")) {
    EXPECT_TRUE(reach.includes(object.place())) << where;
  }
  for (const char* kind :
       {"PlayerInTown", "NpcSay_on", "Apc_NpcSay", "Items_Display_GetBox", "Items_Collection_GetBox"})
    if (has(object, kind) && object.isActive()) {
      EXPECT_TRUE(reach.touches(object.get<Collider>())) << where;
    }
  for (Object* child : object.children()) expectAllInReach(*child, reach);
}

void expectSoundLand(const std::string& area, const std::vector<std::string>& arrivals) {
  Object& root = spawn(area);
  if (Object* boulder = root.child("Boulder")) boulder->activate(false);
  const Reach reach(load("Scene/OutDian_all/OutDian_Scene_" + arrivals.front()).place());
  expectAllInReach(root, reach);
  for (const std::string& name : arrivals) {
    const Object& arrival = load("Scene/OutDian_all/OutDian_Scene_" + name);
    for (float rolled = 0; rolled <= 8; rolled += kCell)
      EXPECT_TRUE(reach.includes(arrival.place() + arrival.up() * rolled)) << name << " after " << rolled;
  }
}

TEST(Land, Battlefield) { expectSoundLand("Scene_Start", {"Start_To_Out"}); }
TEST(Land, Lado) {
  expectSoundLand("Scene_Lado", {"Lado_To_Out", "Start_To_Lado", "Lado_AntB1F_To_Lado", "Lado_North1_To_Lado",
                                 "Lado_ForestPath_To_Lado", "Lado_MountainRange1_To_Lado"});
}
TEST(Land, InsideLado) { expectSoundLand("Scene_Lado_inRoom", {"Lado_To_Lado_inRoom"}); }
TEST(Land, UpperCave) { expectSoundLand("Scene_Lado_AntB1F", {"Lado_To_Lado_AntB1F", "Lado_AntB2F_To_Lado_AntB1F"}); }
TEST(Land, LowerCave) { expectSoundLand("Scene_Lado_AntB2F", {"Lado_AntB1F_To_Lado_AntB2F"}); }
TEST(Land, North) { expectSoundLand("Scene_Lado_North1", {"Lado_To_Lado_North1"}); }

TEST(Land, TheBoulderSealsTheWayDown) {
  Object& cave = spawn("Scene_Lado_AntB1F");
  EXPECT_FALSE(Reach({-38, 30}).touches(cave.at("Gates/Down").get<Collider>()));
}

TEST(Land, NoWayLeadsRoundATalkThatTheStoryNeeds) {
  const struct {
    const char *area, *zones;
    Vec2 start, beyond;
  } cases[] = {{"Scene_Start", "Talks", {-50, 0}, {42, 0}}, {"Scene_Lado_North1", "Talk", {0, -67}, {0, -30}}};
  for (const auto& each : cases) {
    Object& area = spawn(each.area);
    area.at(each.zones).eachBelow<Collider>([&](Collider& zone) {
      zone.trigger(false);
      EXPECT_FALSE(Reach(each.start).includes(each.beyond)) << each.area << " at " << zone.centre().x;
      zone.trigger(true);
    });
    area.activate(false);
  }
}

}  // namespace
