#include "core/Game_EventTimer.h"
#include "hero/on_foot.h"
#include "items/Game_Items.h"
#include "items/Items_Collection_GetBox.h"

namespace {

constexpr const char* kPlots = "Save_FogGame_PlantNum";

void visit(const std::string& plots, int pool) {
  plain().setText(kPlots, plots);
  Game_EventTimer::Save_FogGame_PlantTemp = pool;
  Game_EventTimer::Save_FogGame_Plant_timer = 500;
  play("travel Scene_Fog_Plant OutDian_Scene_Fog_To_Fog_Plant");
}

int plantsShown() {
  int count = 0;
  Game::Scene_TagObj->eachBelow<Items_Collection_GetBox>([&](const auto&) { ++count; });
  return count;
}

TEST(FogPlanting, ThePoolBoundsHowFarTheFieldGrows) {
  const struct {
    std::string stored;
    int pool, plants, left;
  } cases[] = {{"", 1, 0, 1}, {"", 2, 1, 1}, {"111111", 10, 7, 8}, {"1", 500, 81, 0}};
  for (const auto& c : cases) {
    plain().setText(kPlots, c.stored);
    Game_EventTimer::Save_FogGame_PlantTemp = c.pool;
    Game::Scene_TagObj = spawn("Scene_Fog_Plant");
    runFrames(2);
    const std::string plots = plain().getText(kPlots);
    EXPECT_EQ(plots.size(), 103u);
    EXPECT_EQ(plots.find('0'), std::size_t(c.plants + 1)) << plots;
    EXPECT_EQ(plantsShown(), c.plants);
    EXPECT_EQ(Game_EventTimer::Save_FogGame_PlantTemp, c.left);
    destroy(Game::Scene_TagObj);
    runFrames(2);
  }
}

TEST(FogPlanting, APulledPlantEmptiesItsBedAndLeavingEmptiesNone) {
  startOnFoot();
  visit("12000310", 0);
  play("wait 2\nat 0 -6.5\nwait 0.5");
  Game::IsUse_IsByUse = true;
  runSeconds(6);
  EXPECT_GT(Game_Items::GetNum("Items_Plant_3"), 0);
  EXPECT_EQ(plantsShown(), 2);

  play("travel Scene_Fog OutDian_Scene_Fog_Plant_To_Fog\nwait 4");
  EXPECT_EQ(plain().getText(kPlots), "1200001" + std::string(96, '0'));
}

}  // namespace
