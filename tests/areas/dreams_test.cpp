#include <algorithm>

#include "combat/hit/RoleAttributes.h"
#include "core/Game_ToScene.h"
#include "core/yard.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/input.h"
#include "hero/dreams/DreamFighters.h"
#include "hero/dreams/Player_3.h"
#include "menus/counters/UI_2Jqv_Hotel.h"
#include "party/allies/Apc_RwSister.h"

namespace {

struct DreamCase {
  const char *area, *key;
  int body;
};
constexpr DreamCase kInstitute{"Scene_Dream_HumanInstitute1", "protected Town_Save_Garbage 1", kFirstDreamer};
constexpr DreamCase kSister{"Scene_Dream_RwSister1", "protected Town_Save_Aola 1", kSecondDreamer};
constexpr DreamCase kCamp{"Scene_Dream_MercenaryBase1", "plain Boss_Artillery_Kill 1", kThirdDreamer};

// Night after night in the strangest bed of Lado, until this one comes.
void dream(const DreamCase& wanted) {
  play(join(wanted.key, R"(
    protected Town_Save_Lado 1
    protected Gold 900000
    plain Task_Main_ID 9999
    plain TagScene_ID_Tank "Scene_Lado"
    plain TagOutDian_ID_Tank "OutDian_Scene_Lado_To_Out"
    start world
    wait 5)"));
  while (Game::TagScene_ID != wanted.area) {
    UI_All::AllClose();
    play(R"(
      wait 4
      stick 0 1
      until text "旅馆" within 9
      stick off
      press "旅馆"
      wait 0.5
      tap 1123 560
      wait 11)");
  }
  ASSERT_TRUE(runUntil([&] { return standsIn(wanted.area); }));
  ASSERT_EQ(Game::User_Num, wanted.body);
}

void readOn() {
  while (UI_NpcSay::NpcSay_on) play("key Space\nwait 0.2");
}

void expectAwake() {
  ASSERT_TRUE(runUntil([] { return standsIn("Scene_Lado"); }));
  EXPECT_EQ(Game::Player_obj, Game::Player_tank_obj_Tag);
  EXPECT_FALSE(Game::IsInDream_on || Game::Dead);
  EXPECT_EQ(plain().getInt("User_Num"), kOwnTank);
}

int fragments() { return secure().getInt("Items_MemoryFragments"); }

// The nearest enemy within reach, if any.
Object* foe(float reach) {
  Object* nearest = nullptr;
  for (const Ref<Object>& unit : Game::Npc_all) {
    const RoleAttributes* stats = statsOf(unit);
    const float away = unit ? distance(unit->place(), Game::Player_Pos) : reach;
    if (stats && stats->Hp > 0 && away < reach) nearest = unit.get(), reach = away;
  }
  return nearest;
}

bool isUnderWayTo(Vec2 place) {
  return Game::IsInDream_on && !Game::InTown && !Dreamer::Dead && distance(Game::Player_Pos, place) > 0.6f;
}

// Goes from place to place. Whoever comes within reach is fought with these keys, one after another.
void fightThrough(std::initializer_list<Vec2> way, const std::vector<const char*>& keys, float reach) {
  std::size_t blow = 0;
  for (const Vec2 place : way)
    for (int step = 0; step < 1000 && isUnderWayTo(place); ++step) {
      readOn();
      const Object* enemy = foe(reach);
      input::feed::stick(normalized((enemy ? enemy->place() : place) - Game::Player_Pos));
      runSeconds(0.05f);
      if (enemy) play(join("key ", keys[blow++ % keys.size()], "\nwait 0.1"));
    }
  input::feed::stick({});
  readOn();
}

TEST(Dreams, TheSubjectCutsHisWayOutOfTheInstitute) {
  dream(kInstitute);
  EXPECT_EQ(UI_NpcSay::NpcSay_Num, 100046) << "he wakes panting";
  fightThrough({{-4, 0.5f}, {0, 0.5f}, {7, 0.5f}, {12, 0.5f}, {12, 4}}, {"K"}, 5);
  EXPECT_GE(fragments(), 5);
  expectAwake();
}

TEST(Dreams, TheBrotherBringsEveToTheHidingPlace) {
  dream(kSister);
  readOn();
  for (const Vec2 place :
       {Vec2{-15, -10.4f}, {-1, -10.4f}, {-0.5f, 5}, {1.4f, 9.6f}, {3, 13.4f}, {20, 13}, {20.4f, 10.6f}})
    for (int step = 0; step < 1000 && isUnderWayTo(place); ++step) {
      const bool waitsForHer = Apc_RwSister::ToPlayer > 2;
      input::feed::stick(waitsForHer ? Vec2{} : normalized(place - Game::Player_Pos));
      runSeconds(0.1f);
    }
  input::feed::stick({});
  EXPECT_FALSE(Dreamer::Dead);
  readOn();
  EXPECT_GE(fragments(), 5);
  expectAwake();
}

TEST(Dreams, TheMercenaryFightsThroughToHisOwnBed) {
  dream(kCamp);
  fightThrough({{-6, -0.9f}, {3, -1.2f}, {9, 0.8f}, {14, 1.3f}}, {"K", "L"}, 4);
  EXPECT_GE(fragments(), 1);
  expectAwake();
}

class EveryDream : public testing::TestWithParam<DreamCase> {};
INSTANTIATE_TEST_SUITE_P(, EveryDream, testing::Values(kInstitute, kSister, kCamp),
                         [](const auto& one) { return std::string(one.param.area).substr(12); });

// He goes where they are and does not defend himself.
TEST_P(EveryDream, IsOverWhenHeDies) {
  dream(GetParam());
  readOn();
  RoleAttributes& body = *statsOf(Game::Player_obj);
  body.Hp = std::min(body.Hp, 600);  // the mercenary could stand there for a quarter of an hour
  input::feed::stick({1, 0});
  const float reach = GetParam().body == kSecondDreamer ? 60 : 5;  // between walls he first has to come near
  for (int second = 0; second < 200 && !Dreamer::Dead; ++second) {
    if (const Object* enemy = foe(reach)) input::feed::stick(normalized(enemy->place() - Game::Player_Pos));
    runSeconds(1);
  }
  input::feed::stick({});
  EXPECT_TRUE(Dreamer::Dead);
  EXPECT_TRUE(shows("！？啊啊！"));
  readOn();
  EXPECT_EQ(fragments(), 0);
  expectAwake();
}

TEST_P(EveryDream, IsNeverStoredAndCanBeGivenUp) {
  dream(GetParam());
  readOn();
  play(R"(
    expect plain User_Num == 0
    expect plain TagScene_ID_Tank == "Scene_Lado"
    expect plain TagScene_ID_Now == "Scene_Lado"
    wait 1
    key Escape
    wait 0.3
    press "Confirm")");
  expectAwake();
}

// Nobody can get here by himself.
TEST(Dreams, TheStoryIsToldToTheEndAndLeavesSomething) {
  startInYard();
  UI_2Jqv_Hotel::InDream(2001);
  ASSERT_TRUE(runUntil([] { return standsIn("Scene_Dream_Story1"); }));
  ASSERT_TRUE(runUntil([] { return UI_NpcSay::NpcSay_on; }, 5));
  readOn();
  EXPECT_EQ(fragments(), 3);
  ASSERT_TRUE(runUntil([] { return standsIn("Scene_TestYard"); }));
  EXPECT_EQ(Game::Player_obj, Game::Player_tank_obj_Tag);
}

// Nothing that still happens to him while the dream fades follows him out of it.
TEST(Dreams, NobodyWakesTwice) {
  startInYard();
  UI_2Jqv_Hotel::InDream(4001);
  ASSERT_TRUE(runUntil([] { return standsIn("Scene_Dream_MercenaryBase1"); }));
  Game_ToScene::OutDream();
  for (int frame = 0; frame < 300; ++frame) {
    if (Game::Player_obj->find<Dreamer>()) statsOf(Game::Player_obj)->Hp = 0;
    runFrames(1);
    EXPECT_FALSE(UI_NpcSay::NpcSay_on);
  }
  EXPECT_TRUE(standsIn("Scene_TestYard"));
}

TEST(Dreams, TheMercenaryFacesWhomHeShootsAt) {
  startInYard();
  UI_2Jqv_Hotel::InDream(4001);
  ASSERT_TRUE(runUntil([] { return standsIn("Scene_Dream_MercenaryBase1"); }));
  play("at -4 0\nwait 1.5\nkey K\nwait 0.1");
  const Player_4& mercenary = Game::Player_obj->get<Player_4>();
  ASSERT_TRUE(mercenary.Tag_obj);
  const Vec2 way = normalized(mercenary.Tag_obj->place() - mercenary.object().place());
  EXPECT_GT(dot(mercenary.Player_obj->up(), way), 0.95f);
}

TEST(Dreams, TheBrotherCanWalkOnWithEveInHisArms) {
  startInYard();
  UI_2Jqv_Hotel::InDream(3001);
  ASSERT_TRUE(runUntil([] { return standsIn("Scene_Dream_RwSister1"); }));
  readOn();
  play("wait 2\nstick 0.9 -0.3\nwait 3\nstick off");
  ASSERT_TRUE(runUntil([] { return bool(Game::IsScene_Catch_obj); }, 5));
  input::feed::key(Key("J"), true);
  play("wait 0.1\nkey O\nwait 0.5");
  ASSERT_TRUE(Game::IsScene_Catch_on);
  EXPECT_FALSE(Player_3::IsRun);  // it would cost him all his breath
  input::feed::key(Key("J"), false);
  play("wait 0.1\nkey J\nwait 0.1");
  EXPECT_TRUE(Game::IsScene_Catch_on);
  EXPECT_FALSE(Dreamer::Firing);
}

TEST(Dreams, AnUnknownSleeperWakesInHisTank) {
  startInYard();
  UI_2Jqv_Hotel::InDream(3001);
  ASSERT_TRUE(runUntil([] { return standsIn("Scene_Dream_RwSister1"); }));
  plain().setInt("User_Num", 77);
  Game_ToScene::OutDream();
  ASSERT_TRUE(runUntil([] { return standsIn("Scene_TestYard"); }));
  EXPECT_EQ(Game::Player_obj, Game::Player_tank_obj_Tag);
}

}  // namespace
