// What the party and its allies fire at a foe that stands still hits it. A new one joins the table.
#include "combat/shots/Shots.h"
#include "party/party.h"

namespace {

struct EveryShooter : testing::TestWithParam<const char*> {
  struct Tally {
    int fired = 0, hits = 0;
  };

  // By their attack, since no two guns of a body are as strong.
  static std::map<int, Tally> shoot(const Object& shooter, const Object& foe, float seconds) {
    std::map<int, Tally> tallies;
    std::set<Ref<Object>> fired, hits;
    for (int frame = 0; frame < int(seconds * 60); ++frame) {
      runFrames(1);
      for (const Object* shot : rootObjects()) {
        const auto* carrier = shot->find<Hit_Obj>();
        if (!carrier || !strengthOf(*shot) || carrier->User_obj != shooter) continue;
        Tally& tally = tallies[carrier->Atk_Value];
        tally.fired += fired.insert(shot).second;
        tally.hits += !carrier->ToSky && carrier->TagValue.has(foe) && hits.insert(shot).second;
      }
    }
    return tallies;
  }
};

TEST_P(EveryShooter, HitsWhatStandsStill) {
  const std::string who = GetParam();
  const bool isAlly = who.starts_with("Apc_"), onFoot = who.ends_with("OnFoot");
  const std::string id = who.substr(0, who.find("OnFoot"));
  if (isAlly)
    startInYard();
  else
    startWithTeam({id.c_str()}, onFoot);
  const Object& foe = addTarget({0, 8}, kTough).object();
  const Object& shooter = isAlly ? spawn(who, {0, 2}) : member().object();
  for (const auto& [attack, tally] : shoot(shooter, foe, 60))
    EXPECT_GE(tally.hits * 3, tally.fired) << "with its attack of " << attack;
  EXPECT_FALSE(shoot(shooter, foe, 30).empty()) << "it has drawn back for good";
}

INSTANTIATE_TEST_SUITE_P(Party, EveryShooter,
                         testing::Values("Leo", "LeoOnFoot", "Louis", "LouisOnFoot", "Kaluo", "Lina", "LinaOnFoot",
                                         "Nina", "Palu", "PaluOnFoot", "Apc_TrainWar_Tank", "Apc_Dream_Tank_1",
                                         "Apc_UfoHunter_Tank", "Apc_autoTank_1", "Apc_autoTank_2", "Apc_ElvisTank_1",
                                         "Apc_MalinTank_1", "Apc_SarkTank_1", "Apc_VodovuTank_1", "Apc_BethTank_1",
                                         "Apc_AmperaTank_1", "Apc_BarzelTank_1", "Apc_BergTank_1", "Apc_BornzTank_1",
                                         "Apc_BennettTank_1", "Apc_JeffTank_1", "Apc_RaniTank_1", "Apc_MeskoTank_1",
                                         "Apc_ElonTank_1"),
                         [](const auto& row) { return row.param; });

}  // namespace
