#include "areas/reach.h"
#include "engine/draw/region.h"

// Islands side by side, pools in the land, and a quay with square corners.
TEST(Coast, EveryPlaceIsLandOrWaterAsItIsPainted) {
  const std::pair<const char*, const char*> coasts[] = {
      {"Scene_RockSeaside2", "Banks"}, {"Scene_RockSeasideB1F", "Floor"}, {"Scene_Rock", "Coast"}};
  for (const auto& [name, child] : coasts) {
    Object& area = spawn(name);
    Region& coast = area.child(child)->get<Region>();
    for (float x = -27.3f; x < 28; x += 0.7f)
      for (float y = -15.3f; y < 16; y += 0.7f) {
        const float inland = coast.depthAt({x, y});
        if (std::abs(inland) < 0.4f) continue;
        const std::set<std::string> ground = groundAt({x, y});
        ASSERT_EQ(ground.contains(Tag::Land), inland > 0) << name << " at " << x << ", " << y;
        ASSERT_EQ(ground.contains(Tag::Water), inland < 0) << name << " at " << x << ", " << y;
      }
    area.activate(false);
  }
}
