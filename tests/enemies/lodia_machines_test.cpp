// The heavy machines of the green east.
#include "combat/AThood_obj.h"
#include "core/Game_EventTimer.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/arena.h"
#include "enemies/machines/Npc_MarauderAerocraft.h"
#include "support/testing.h"

namespace {

struct LodiaMachines : testing::Test, Arena {
  static Ref<Npc_MarauderAerocraft> aerocraft() {
    for (Object* unit : peekTagged(Tag::Npc))
      if (auto* found = unit->find<Npc_MarauderAerocraft>()) return *found;
    return nullptr;
  }

  // Reads every line at once.
  static void passReading(float seconds, auto until) {
    for (int frame = 0; frame < int(seconds * 60) && !until(); ++frame) {
      UI_NpcSay::NpcSay_on = false;
      runFrames(1);
    }
    EXPECT_TRUE(until());
  }
};

TEST_F(LodiaMachines, TheHelicopterCarriesItsLoadAwayAndShootsOnlyUntilThen) {
  const Ref<Object> load = spawn("{RoleAttributes: {Name: 伤员}}", {3, 0});
  Npc_MarauderAerocraft::sendFor(*load, 0);
  const Ref<Npc_MarauderAerocraft> machine = aerocraft();
  const Vec2 from = machine->object().place();
  EXPECT_EQ((Vec2{std::abs(from.x - 3), std::abs(from.y)}), (Vec2{30, 30}));

  passReading(45, [&] { return !load; });
  EXPECT_EQ(UI_NpcSay::PasserbySay, "（伤员被带上了掠夺者直升机）");
  EXPECT_LT(player().Hp, kHealth);
  EXPECT_LT(Game::BulletTime, 0.1f);

  runSeconds(1);  // for what is in the air
  const int health = player().Hp, gold = secure().getInt("Gold");
  passReading(60, [&] { return !machine; });
  EXPECT_EQ(player().Hp, health);
  EXPECT_EQ(secure().getInt("Gold"), gold) << "nobody is paid for one that got away";
}

TEST_F(LodiaMachines, AHelicopterThatIsShotDownPaysAndIsReplacedWhileItsLoadWaits) {
  Object& load = spawn("{}", {3, 0});
  statsOf(Npc_MarauderAerocraft::sendFor(load, 0)).Reward_on = false;
  for (int shotDown = 1; shotDown <= 2; ++shotDown) {
    runSeconds(2.5f);
    EXPECT_EQ(UI_NpcSay::PasserbySay, "（掠夺者直升机出现了）");
    UI_NpcSay::PasserbySay.clear();
    UI_NpcSay::NpcSay_on = false;
    statsOf(*aerocraft()).Hp = 0;
    runFrames(2);
    EXPECT_EQ(plain().getInt("Kill_MarauderAerocraft"), shotDown);
    EXPECT_EQ(secure().getInt("Gold"), 15000 * shotDown);
    ASSERT_TRUE(aerocraft());
    EXPECT_EQ(aerocraft()->Set_ToPos_obj, load);
  }
  runSeconds(3);
  destroy(load);
  runFrames(2);
  statsOf(*aerocraft()).Hp = 0;
  runFrames(2);
  EXPECT_FALSE(aerocraft());
}

}  // namespace
