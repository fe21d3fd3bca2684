// The end of the raiders' story, as it is played: out of the ladder's door, and through four fights at a time.
#include <algorithm>

#include "areas/newcomer.h"
#include "combat/shots/Bullet_AddForce.h"
#include "hero/on_foot.h"
#include "party/party.h"

namespace {

constexpr const char *kQuest = "FeederTask_00037_Save", *kCard = "Items_MaraudersIDCassia";

// He circles whoever is nearest, runs from bombs and from the edge, and steps inside Cassia's ring of shields. When he
// is hurt he drinks.
class RoofStormer : public Newcomer {
 public:
  void fightUntilSheIsFetched() {
    for (const float end = seconds + 900; seconds < end && !Game::Dead; pass(0.1f)) {
      if (UI_NpcSay::NpcSay_on) play("key Space");
      const std::vector<Object*> foes = enemies();
      if (foes.empty() && isOver()) break;
      input::feed::stick(foes.empty() ? Vec2{} : normalized(courseAround(*foes.front())));
      if (stats().Hp < stats().Hp_max / 2) play("key 1");
      play(stats().Mp >= Player_1::Skill_Mp && !Player_1::Firing ? "key K" : "key J 0.05");
    }
    input::feed::stick({});
    ASSERT_TRUE(isOver()) << report("they still hold the roof");
  }

 private:
  static constexpr float kArmsLength = 4, kInsideTheRing = 2.2f;

  static bool isOver() {
    return plain().getInt(kQuest) == 5 &&
           peekTagged(Tag::SceneEdge).end() ==
               std::ranges::find(peekTagged(Tag::SceneEdge), "Npc_Boss_Cassia", &Object::name);
  }

  void pass(float time) {
    runFrames(int(time * 60));
    seconds += time;
  }

  Vec2 courseAround(const Object& foe) const {
    const Vec2 place = Game::Player_Pos, way = foe.place() - place;
    if (std::abs(place.x) > 14 || place.y > 13.5f || place.y < -9) return -place;
    for (const Object* bomb : rootObjects())
      if (bomb->find<Bullet_AddForce>() && distance(bomb->place(), place) < 1.8f) return place - bomb->place();
    const float reach = foe.name == "Npc_Boss_Cassia" ? kInsideTheRing : kArmsLength;
    const float side = toInt(seconds / 5) % 2 == 0 ? 90 : -90;
    return rotated(normalized(way), side) + normalized(way) * (length(way) - reach);
  }
};

struct HighSeatPlayed : testing::Test, RoofStormer {};

TEST_F(HighSeatPlayed, AHunterAndHisFriendsDriveTheFourOffTheirRoof) {
  for (const char* id : {"Louis", "Palu", "Kaluo"}) {
    hireByKeys({id});
    plain().setInt(Game_Team::key(id, "TankOff"), 1);
  }
  secure().setInt("Hunter_GaE", 50);
  secure().setInt("Hunter_Lv", 10);
  secure().setInt("Items_Human_Hp3", 40);
  plain().setText("QuickKey_1_Human", "Items_Human_Hp3");
  plain().setInt(kQuest, 4);
  plain().setText("LodiaPredatorDoor_state", "00100");  // the ladder's machine has fallen
  play("seed 2");
  startOnFoot();
  arm(Player_1::kRevolver);
  play("travel Scene_LodiaPredator_RotateLadder OutDian_Scene_LodiaPredator_Top_To_LodiaPredator_RotateLadder");
  stats().Hp = stats().Hp_max;

  runSeconds(3);  // until the door is awake
  input::feed::stick({-0.5f, 0.87f});
  ASSERT_TRUE(runUntil([] { return standsIn("Scene_LodiaPredator_Top"); }));
  input::feed::stick({});
  const int gold = secure().getInt("Gold");
  fightUntilSheIsFetched();
  EXPECT_EQ(secure().getInt(kCard), 1);
  EXPECT_GE(secure().getInt("Gold") - gold, 10000 + 13000 + 13000 + 12000);
}

}  // namespace
