// The siege of Carla, and what its arsenal remembers.
#include <algorithm>

#include "areas/objects/Scene_CanHit_obj.h"
#include "areas/objects/Scene_Device.h"
#include "dialogue/Apc_NpcSay.h"
#include "enemies/arena.h"
#include "hero/on_foot.h"
#include "units/ArmedTank.h"

namespace {

struct Siege : testing::Test, Arena {
  void SetUp() override {
    spawn("{Npc_all: {}}");
    movePlayer({0, -10});
    spawn(R"({Map_Carla: {Instantiate_Pos: [./North, ./South], Apc_Instantiate_Pos: [./Near, ./North],
        ApcStart_Instantiate_Pos: [./Near, ./Near, ./Near, ./Near, ./Near, ./Near]}, children: {
        North: {place: [0, 400]}, South: {place: [0, -300]}, Near: {place: [0, -40]}}})");
    runFrames(2);
  }

  static std::vector<Ref<Object>> tanks() {
    std::vector<Ref<Object>> found = findTagged(Tag::Apc);
    std::erase_if(found, [](const Ref<Object>& unit) { return !unit->find<ArmedTank>(); });
    return found;
  }
  static std::vector<Ref<Object>> ants() { return findTagged(Tag::Npc); }
  static bool isElite(const Ref<Object>& ant) { return ant->get<RoleAttributes>().IsElite; }
};

TEST_F(Siege, TwoOfTheFallenAreReplacedAtATime) {
  const auto first = tanks();
  ASSERT_EQ(first.size(), 6u);
  for (const int fallen : {0, 2, 4}) destroy(first[fallen]);
  runSeconds(30.5f);
  EXPECT_EQ(tanks().size(), 5u);
  runSeconds(30);
  EXPECT_EQ(tanks().size(), 6u);
}

TEST_F(Siege, AWaveOfSixComesFromAfarUntilTheQueenIsDead) {
  ASSERT_TRUE(runUntil([] { return !ants().empty(); }, 300.5f));
  const auto wave = ants();
  EXPECT_EQ(wave.size(), 6u);
  EXPECT_LE(std::ranges::count_if(wave, isElite), 1);
  for (const Ref<Object>& ant : wave) {
    EXPECT_GT(ant->place().y, 390);
    EXPECT_TRUE(ant->get<RoleAttributes>().IsKeepFight);
    destroy(ant);
  }
  plain().setInt("FeederTask_00040_Save", 1);
  for (const Ref<Object>& tank : tanks()) destroy(tank);
  runSeconds(301);
  EXPECT_TRUE(ants().empty() && tanks().empty());
}

TEST(Arsenal, ItsShelvesStayWhereTheyWereRolled) {
  plain().setText("CarlaArsenalDoor_state", "01");  // from an old save
  startOnFoot();
  const char* visit = "travel Scene_Carla_ArsenalB2F OutDian_Scene_Carla_ArsenalDoctor_To_Carla_ArsenalB2F\nwait 1";
  play(visit);
  const auto isOn = [](int number) {
    return Game::Scene_TagObj->at("Stacks").get<Scene_Device>().isSwitchedOn(number);
  };
  EXPECT_TRUE(!isOn(1) && isOn(2));

  play(
      "at 12 -9.7\nstick 0 0.3\nwait 0.2\nstick off\nwait 0.3\nkey E\nuntil text \"是否进入操作？\" within 1\npress "
      "\"是的\"");
  play("wait 0.3\npress \"关闭\"\nwait 0.3\nkey Escape\nwait 1");  // the last of the four
  EXPECT_EQ(plain().getText("CarlaArsenalDoor_state"), "01001" + std::string(25, '0'));
  play("travel Scene_Carla_Arsenal1F OutDian_Scene_Carla_ArsenalB2F_To_Carla_Arsenal1F");
  play(visit);
  EXPECT_TRUE(!isOn(1) && !isOn(4));
}

TEST(Arsenal, DudsOnTheBeltAreCounted) {
  plain().setInt("FeederTask_00040_Save", 2);
  plain().setInt("Carla_Arsenal_NumberOfGoods", 11);
  startOnFoot();
  play("travel Scene_Carla_Arsenal1F OutDian_Scene_Carla_ArsenalB2F_To_Carla_Arsenal1F\nwait 1");
  spawn("dud_crate", {-4, 9.4f});
  EXPECT_TRUE(runUntil([] { return plain().getInt("Carla_Arsenal_NumberOfGoods") == 12; }, 20));
  const Object& board = Game::Scene_TagObj->at("Boards/AtTheHatch");
  EXPECT_EQ(board.get<Apc_NpcSay>().PasserbySay_Roll.front(), "（000000012）");

  const auto duds = [] {
    return std::ranges::count_if(rootObjects(), [](const Object* one) { return one->find<Scene_CanHit_obj>(); });
  };
  EXPECT_GT(duds(), 0);
  play("travel Scene_Carla_ArsenalDoctor OutDian_Scene_Carla_Arsenal1F_To_Carla_ArsenalDoctor");
  EXPECT_EQ(duds(), 0) << "they stand about in the next area";
}

TEST(Arsenal, TheSilentScholarWalksToTheWreckAndStaysWithIt) {
  plain().setInt("FeederTask_00046_Save", 2);
  startOnFoot();
  play("travel Scene_Carla_ArsenalB2F OutDian_Scene_Carla_Arsenal1F_To_Carla_ArsenalB2F");
  EXPECT_TRUE(runUntil([] { return plain().getInt("FeederTask_00046_Save") == 4; }, 30));
  runSeconds(1.2f);
  const Object& area = *Game::Scene_TagObj;
  EXPECT_TRUE(area.at("People/AtTheTable").isActive() && area.at("Table/Cleared").isActive());
  EXPECT_FALSE(area.at("People/Walker").isActive() || area.at("People/Reader").isActive());
}

}  // namespace
