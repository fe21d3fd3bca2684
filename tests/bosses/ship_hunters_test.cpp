// Mesko, Elon and Maga of the sand ship, on foot.
#include <algorithm>

#include "enemies/arena.h"
#include "hero/challenger.h"

namespace {

// ---- what they do ----

struct ShipHunters : testing::TestWithParam<std::string>, Arena {
  static bool isThere(const std::string& name) {
    return std::ranges::any_of(rootObjects(), [&](const Object* object) { return object->name == name; });
  }

  template <class Condition>
  static bool waitFor(float seconds, Condition holds) {
    for (int frame = 0; frame < int(seconds * 60) && !holds(); ++frame) runFrames(1);
    return holds();
  }
};

TEST_P(ShipHunters, HuntsWhoeverIsInTheLeashRollsAwayAndLeavesNothing) {
  const std::string name = GetParam();
  const Ref<Enemy> hunter = add(name, {0, 32});
  runSeconds(4);
  EXPECT_LT(range(*hunter), 31) << "however far he is";

  RoleAttributes& stats = statsOf(*hunter);
  ASSERT_TRUE(waitFor(10, [&] {
    stats.BeHit_On = true;
    return stats.Miss_value == 80;
  }));
  runSeconds(0.6f);
  EXPECT_EQ(stats.Miss_value, 30);

  stats.Reward_on = false;
  stats.Hp = 0;
  runFrames(1);
  EXPECT_FALSE(hunter);
  EXPECT_EQ(plain().getInt("Kill_" + name.substr(name.rfind('_') + 1)), 1);
  EXPECT_EQ(secure().getInt("Kill_Boss_All"), 0);
  EXPECT_EQ(secure().getInt("Gold"), 0);
}

INSTANTIATE_TEST_SUITE_P(Each, ShipHunters, testing::Values("Npc_Mesko", "Npc_Elon", "Npc_Boss_Maga"),
                         [](const auto& hunter) { return hunter.param; });

using Maga = ShipHunters;

TEST_F(Maga, StrikesOnlyAtABack) {
  const Enemy& maga = add("Npc_Boss_Maga", {0, 5});
  const auto turnBy = [&](float degrees) {
    Game::Player_obj->angle(heading({}, maga.object().place(), 0) + degrees);
    return isThere("maga_strike");
  };
  EXPECT_FALSE(waitFor(60, [&] { return turnBy(0); }));
  EXPECT_TRUE(waitFor(60, [&] { return turnBy(180); }));
}

// ---- the fights ----

// A hunter of that part of the road, with his skills, the sword that he began with and good medicine.
struct DuelOnTheShip : testing::Test {
  DuelOnTheShip() {
    secure().setText("Name", "阿铁");
    secure().setInt("Hunter_Lv", 9);
    for (const char* skill : {"HumanCrit", "HumanCritValue", "HumanAtkValue", "HumanMissValue", "AssistUseItemsCD"})
      plain().setInt(join("Skill_", skill, "_Lv"), 3);
    plain().setInt("Skill_Points", 3);
    secure().setInt("Items_Human_Hp4", 20);
    plain().setText("QuickKey_1_Human", "Items_Human_Hp4");
    startOnFoot();
    plain().setInt("Human_Weapon_Num", Player_1::kSword);
    arm(Player_1::kSword);
    hunter().stats().Hp = hunter().Human_HpMax;
  }

  static void comeAboard(int stage, const std::string& deck, const std::string& from) {
    setQuest(46, stage);
    play(join("travel Scene_Utatok", deck, " OutDian_Scene_", from, "_To_Utatok", deck, "\nwait 1.2"));
    readOn();
  }
  static Ref<Enemy> opponent(const std::string& name) {
    for (const Object* unit : rootObjects())
      if (unit->name == name) return unit->find<Enemy>();
    return nullptr;
  }
};

TEST_F(DuelOnTheShip, MeskoAndElonLoseEvenTogether) {
  comeAboard(9, "1F", "CarlaDesert4");
  const Ref<Enemy> mesko = opponent("Npc_Mesko"), elon = opponent("Npc_Elon");
  ASSERT_TRUE(mesko && elon);
  EXPECT_TRUE(Challenger(elon).wins());
  EXPECT_TRUE(Challenger(mesko).wins());
  runSeconds(0.5f);
  EXPECT_EQ(quest(46), 11) << "they have not fallen, or he has been driven out";
}

TEST_F(DuelOnTheShip, MagaLosesToOneWhoReadsHer) {
  comeAboard(19, "2F", "Utatok3F");
  const Ref<Enemy> maga = opponent("Npc_Boss_Maga");
  ASSERT_TRUE(maga);
  EXPECT_TRUE(Challenger(maga).wins());
  runSeconds(0.5f);
  EXPECT_EQ(quest(46), 20);
}

}  // namespace
