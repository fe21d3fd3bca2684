#include "areas/reach.h"
#include "core/Game.h"
#include "engine/sound.h"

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

TEST(Land, ASetPieceDiffersFromPlaceToPlaceButNotFromVisitToVisit) {
  const auto looksAt = [](Vec2 place) {
    std::string looks;
    int shown = 0;
    for (const Object* variant : spawn("any_wreck", place).children()) {
      shown += variant->isActive();
      for (const Object* member : variant->children())
        if (member->isActive()) looks += join(member->name, " ", toInt(member->angle()), ", ");
    }
    EXPECT_EQ(shown, 1);
    return looks;
  };
  std::set<std::string> seen;
  for (float x = 0; x < 80; x += 10) seen.insert(looksAt({x, 0}));
  EXPECT_EQ(seen.size(), 8u);
  EXPECT_TRUE(seen.contains(looksAt({30, 0})));
}

TEST(Land, TheCricketsTakeOverFromTheBirdsAtDusk) {
  Game::Game_date_hour = 18;
  Object& country = spawn("ambience_country");
  const auto volumeOf = [&](const char* part) { return country.at(part).get<Sound>().volume; };
  runSeconds(0.1f);
  EXPECT_EQ(volumeOf("Night"), 0);
  for (const int hour : {19, 2}) {
    Game::Game_date_hour = hour;
    runSeconds(7);
    EXPECT_EQ(volumeOf("Day"), 0);
    EXPECT_GT(volumeOf("Night"), 0);
  }
}

}  // namespace
