#include "areas/reach.h"

namespace {

TEST(Land, TheBoulderSealsTheWayDown) {
  Object& cave = spawn("Scene_Lado_AntB1F");
  EXPECT_FALSE(Reach({-22, 18}).touches(cave.at("Gates/Down").get<Collider>()));
}

TEST(Land, NoWayLeadsRoundATalkThatTheStoryNeeds) {
  const struct {
    const char *area, *zones;
    Vec2 start, beyond;
  } cases[] = {{"Scene_Start", "Talks", {-26, 0}, {25, 0}}, {"Scene_Lado_North1", "Talk", {0, -32}, {0, -20}}};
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
