#include "areas/reach.h"
#include "core/yard.h"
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

// Birds would keep a party that cannot hit them from boarding.
TEST(Coast, NoGullFightsWhoeverStandsByHisShip) {
  const std::tuple<const char*, const char*, Vec2> berths[] = {
      {"Scene_MonaPort", "OutDian_Scene_LodiaSeaside1_To_MonaPort", {16.6f, 8}},
      {"Scene_LodiaSeaside2", "OutDian_Scene_LodiaPlateau1_To_LodiaSeaside2", {13, -19.6f}},
      {"Scene_BartIslands", "OutDian_Scene_BartIceField1_To_BartIslands", {-18, -27}},
      {"Scene_Fog", "OutDian_Scene_NewGrey_Top_To_Fog", {11, 50}}};
  for (const auto& [area, arrival, berth] : berths) {
    startInYard();
    play(join("travel ", area, ' ', arrival));
    for (int second = 0; second < 60; ++second) {
      Game::Player_obj->place(berth);
      runSeconds(1);
      ASSERT_FALSE(Game::IsFire) << area << " after " << second << " s";
    }
  }
}
