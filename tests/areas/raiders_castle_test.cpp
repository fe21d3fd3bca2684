// The raiders' castle: who sets off its alarm, who answers it, and what silences it.
#include "areas/ur/Map_UrPredator.h"
#include "combat/RoleAttributes.h"
#include "core/Game_EventTimer.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/arena.h"
#include "enemies/people/Crew.h"

namespace {

int& shutDown = Game_EventTimer::Event_UrPredator_Find_Timer;

// One of its places without its inhabitants, and a dummy for the player.
struct RaidersCastle : testing::Test, Arena {
  RaidersCastle() {
    player().IsMechanics = false;
    Game::TagScene_ID = "Scene_UrPredator";
  }

  Object& enter(const std::string& area, const std::string& arrival = "") {
    Game::TagOutDian_ID = arrival;
    Object& place = spawn(area);
    destroy(place.at("Spawns"));
    place.at("Spawns").activate(false);
    return place;
  }

  // The dummy never reads on.
  static void pass(float seconds) {
    for (int frame = 0; frame < int(seconds * 60); ++frame) {
      UI_NpcSay::NpcSay_on = false;
      runFrames(1);
    }
  }

  static std::vector<Ref<Object>> soldiers() {
    std::vector<Ref<Object>> found = findTagged(Tag::Npc);
    std::erase_if(found, [](const Ref<Object>& unit) { return !unit->get<RoleAttributes>().IsKeepFight; });
    return found;
  }
};

TEST_F(RaidersCastle, TheMastSeesMachinesWithinTheYellowLine) {
  enter("Scene_UrPredator");
  movePlayer({5, 10});
  pass(7);
  EXPECT_FALSE(Map_UrPredator::IsFind) << "a man on foot";
  player().IsMechanics = true;
  movePlayer({0, 36});
  pass(4);
  EXPECT_FALSE(Map_UrPredator::IsFind) << "beyond the line";
  movePlayer({0, 33});
  pass(4);
  EXPECT_TRUE(Map_UrPredator::IsFind);
}

}  // namespace
