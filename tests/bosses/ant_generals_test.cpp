// The ant queen's three generals.
#include <algorithm>

#include "bosses/nest/AntGeneral.h"
#include "combat/aim/Find_TagObj.h"
#include "combat/shots/Bullet_Attach.h"
#include "core/Game_EventTimer.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/Npc_all.h"
#include "enemies/arena.h"
#include "support/testing.h"

namespace {

struct AntGenerals : testing::Test, Arena {
  static AntGeneral& meet(const std::string& unit, Vec2 place) {
    auto& ant = spawn(unit, place).get<AntGeneral>();
    ant.sighting.clear();
    runFrames(2);
    player().IsInLand = true;
    return ant;
  }

  static std::vector<Object*> named(const std::string& prefix) {
    std::vector<Object*> found;
    for (Object* root : rootObjects())
      root->eachBelow<Component>([&](const Component& part) {
        Object* object = &part.object();
        if (object->isActive() && object->name.starts_with(prefix) && std::ranges::count(found, object) == 0)
          found.push_back(object);
      });
    return found;
  }
  static bool isThere(const std::string& prefix) { return !named(prefix).empty(); }

  // The dummy must last: many of their blows cost it a share of its health.
  template <class Condition>
  static bool waitFor(float seconds, Condition holds) {
    for (int frame = 0; frame < int(seconds * 60) && !holds(); ++frame) {
      player().Hp = kHealth;
      runFrames(1);
    }
    return holds();
  }
};

// ---- all three ----

struct General {
  std::string Kill, name, lastWords, servantsLastWords;
  int gold;
};
const General kGenerals[] = {{"Boss_BurstBombAnt", "红莲爆弹蚁", "咳……咳…", "咳……", 15000},
                             {"Boss_ShadowBulletAnt", "暗影子弹蚁", "不....", "住手……", 14500},
                             {"Boss_GiantBladeLeafCutterAnt", "巨刃切叶蚁", "离开..这里..", "啊……", 15000}};

TEST_F(AntGenerals, HealAtHomeAndBleedInTheQueensService) {
  movePlayer({0, 500});
  for (const General& general : kGenerals) {
    SCOPED_TRACE(general.Kill);
    const Object& unit = load("Npc_" + general.Kill);
    const Object& post = createObject("Post");

    AntGeneral& servant = AntGeneral::callIn(unit, post);
    RoleAttributes& called = statsOf(servant);
    const int given = called.Hp;
    EXPECT_GE(given, 200'000);
    EXPECT_LE(given, 290'000);
    runSeconds(5.5f);
    EXPECT_LT(called.Hp, given);
    EXPECT_LT(called.MoveSpeed_rate, 0.8f);
    EXPECT_TRUE(servant.Seeing) << "however far off he is";

    AntGeneral& resident = meet(unit.name, {50, 0});
    statsOf(resident).Hp = 200'000;
    runSeconds(5.5f);
    EXPECT_GE(statsOf(resident).Hp, 200'000 + 5 * resident.healing);
    EXPECT_FALSE(resident.Seeing);
    destroy(servant.object());
    destroy(resident.object());
    runFrames(1);
  }
}

TEST_F(AntGenerals, OnlyThoseWhoFallAtHomePayAndStayAway) {
  openBag();
  for (const General& general : kGenerals) {
    SCOPED_TRACE(general.Kill);
    const auto kill = [&](AntGeneral& ant) {
      UI_NpcSay::NpcSay_on = false;
      ant.sighting.clear();
      runFrames(2);
      statsOf(ant).Hp = 0;
      runFrames(3);
      EXPECT_TRUE(ant.Dead);
      return UI_NpcSay::PasserbySay_List.front();
    };
    const Object& unit = load("Npc_" + general.Kill);
    secure().setInt("Gold", 0);
    EXPECT_EQ(kill(AntGeneral::callIn(unit, createObject("Post"))), general.servantsLastWords);
    EXPECT_EQ(secure().getInt("Gold"), 0);
    EXPECT_EQ(plain().getInt("Kill_" + general.Kill) + plain().getInt(general.Kill + "_Timer"), 0);

    EXPECT_EQ(kill(meet(unit.name, {0, 25})), general.lastWords);
    EXPECT_EQ(secure().getInt("Gold"), general.gold);
    EXPECT_EQ(plain().getInt(general.Kill + "_Kill"), 1);
    EXPECT_EQ(plain().getInt("Kill_" + general.Kill), 1);
    EXPECT_EQ(secure().getInt("Items_IntactAntEggs"), 1);
    secure().setInt("Items_IntactAntEggs", 0);
    EXPECT_EQ(plain().getInt(general.Kill + "_Timer"), 7200);

    // Its time runs only with the queen's.
    const auto comesBack = [&] {
      const Ref<Object> next = spawn(unit.name, {0, 60});
      runFrames(3);
      const bool isThere = bool(next);
      destroy(next);
      runFrames(1);
      return isThere;
    };
    Game_EventTimer::EventTimer(9000, false);
    EXPECT_FALSE(comesBack());
    Game_EventTimer::Boss_CarlaAntQueen_Timer = 10;
    Game_EventTimer::EventTimer(10, false);
    EXPECT_TRUE(comesBack());
    plain().setInt("FeederTask_00040_Save", 1);
    EXPECT_FALSE(comesBack()) << "nobody is at home after the queen's fall";
    plain().setInt("FeederTask_00040_Save", 2);
  }
}

// ---- the bomb ant ----

struct LotusBombs : AntGenerals {
  static bool isBlastMarked() {
    return std::ranges::any_of(peekTagged("Tip"), [](const Object* mark) {
      return mark->name.ends_with("lance_mark") || mark->name.ends_with("fan_mark");
    });
  }
};

TEST_F(LotusBombs, RipenInTheirTimeOrUnderFireAndBurstThreeSecondsAfterTheirMark) {
  movePlayer({0, 500});
  const Ref<Object> quiet = spawn("lotus_bomb_1", {0, 0}), shot = spawn("lotus_bomb_1", {30, 0});
  runSeconds(1);
  // 9, 18 and 27 thousand wounds count for 54 seconds.
  for (int blow = 0; blow < 3; ++blow) {
    shot->get<RoleAttributes>().Hp -= 9000;
    runFrames(1);
  }
  runSeconds(3.1f);
  EXPECT_EQ(named("lotus_mark").size(), 1u);
  EXPECT_TRUE(shot);
  runSeconds(3);
  EXPECT_FALSE(shot);
  runSeconds(26.2f);
  EXPECT_TRUE(isThere("lotus_mark"));
  EXPECT_TRUE(quiet);
  movePlayer({1.5f, 0});
  runSeconds(3.3f);
  EXPECT_FALSE(quiet);
  EXPECT_FALSE(isThere("lotus_mark"));
  EXPECT_LT(player().Hp, kHealth - 5000);
  EXPECT_TRUE(player().Debuff_Engine_on);
}

TEST_F(LotusBombs, GrowTogetherWhereTheyTouchAlsoOnWhomeverTheyStickTo) {
  movePlayer({0, 500});
  spawn("lotus_bomb_1", {0, 0});
  spawn("lotus_bomb_1", {0.77f, 0});
  runSeconds(1.8f);
  EXPECT_EQ(named("lotus_bomb_1").size(), 2u);
  runSeconds(0.5f);
  ASSERT_EQ(named("lotus_bomb").size(), 1u);
  EXPECT_EQ(named("lotus_bomb").front()->name, "lotus_bomb_2");

  const Vec2 grown = named("lotus_bomb").front()->place();
  movePlayer(grown + Vec2{0, -1.05f});
  runSeconds(0.2f);
  const Object& burden = *named("lotus_bomb_2").front();
  EXPECT_EQ(burden.get<Bullet_Attach>().Attach_obj, Game::Player_obj);
  runSeconds(2);
  EXPECT_TRUE(player().Debuff_TankNoDown_on);
  EXPECT_LT(player().MoveSpeed_rate, 0.95f);

  Object& second = spawn("lotus_bomb_1", burden.place() + Vec2{0.7f, 0});
  second.get<Bullet_Attach>().Set(*Game::Player_obj);
  runSeconds(2.5f);
  ASSERT_EQ(named("lotus_bomb").size(), 1u);
  EXPECT_EQ(named("lotus_bomb").front()->name, "lotus_bomb_3");
  EXPECT_EQ(named("lotus_bomb").front()->parent(), Game::Player_obj.get());
}

TEST_F(LotusBombs, AreLaidFetchedAndSpentInOneBlastOfTheirOwnStrength) {
  AntGeneral& ant = meet("Npc_Boss_BurstBombAnt", {0, 7});
  player().BodySize = 1;  // or he would wear them all
  statsOf(ant).AtkUp(5000, 9999, "test");
  ASSERT_TRUE(waitFor(8, [] { return isThere("lotus_bomb"); }));
  const std::set<int> strengths{20000, 15000, 40000, 30000, 80000, 60000};
  for (int blast = 0; blast < 6; ++blast) {
    ASSERT_TRUE(waitFor(120, isBlastMarked)) << blast;
    EXPECT_EQ(statsOf(ant).Def_value, 600);
    EXPECT_TRUE(std::ranges::any_of(watch(3.3f), [&](const Blow& blow) { return strengths.contains(blow.attack); }));
    EXPECT_EQ(statsOf(ant).Def_value, 200);
  }
  statsOf(ant).Hp = 0;
  runFrames(2);
  EXPECT_FALSE(isBlastMarked());
}

// ---- the shadow ----

TEST_F(AntGenerals, TheShadowRunsThroughAllWhoStandInARowAfterShowingItsWay) {
  AntGeneral& ant = meet("Npc_Boss_ShadowBulletAnt", {0, 7});
  Object& friendly =
      spawn("{tag: Apc, body: {kind: kinematic}, collider: {circle: 0.5}, RoleAttributes: {}}", {-6, -5});
  auto& second = friendly.get<RoleAttributes>();
  second.Input(UnitKind::Apc, "second", "", kHealth, false, false, true, false, 2, 0, 0, 0, 0);
  runFrames(2);
  second.IsInLand = true;
  Game::Apc_all = {Game::Player_obj, friendly};
  ASSERT_TRUE(waitFor(40, [] { return isThere("shadow_lane"); }));
  EXPECT_EQ(named("shadow_lane").size(), 2u);
  const int before = player().Hp, secondBefore = second.Hp;
  runSeconds(2.8f);
  EXPECT_FALSE(statsOf(ant).IsImmune_Hit);
  EXPECT_EQ(player().Hp, before);
  runSeconds(2);
  EXPECT_LT(player().Hp, before);
  EXPECT_LT(second.Hp, secondBefore);
  EXPECT_FALSE(isThere("shadow_lane"));
  EXPECT_FALSE(statsOf(ant).IsImmune_Hit);
}

TEST_F(AntGenerals, GoRoundTheOtherWayWhereTheRockHoldsThemUp) {
  spawn("{tag: Scene_bian, layer: 6, body: {kind: static}, collider: {box: [1, 40]}}", {2.5f, 0});
  const auto& ant = meet("Npc_Boss_ShadowBulletAnt", {0, 5});
  EXPECT_TRUE(waitFor(6, [&] { return ant.object().place().x < -3; })) << ant.object().place().x;
}

TEST_F(AntGenerals, TheShadowHidesAfterHalfAMinuteAndItsSnaresSnapBehindWhoeverCrossesThem) {
  AntGeneral& ant = meet("Npc_Boss_ShadowBulletAnt", {0, 9});
  const auto hides = [&] { return !ant.object().at("Figure").isActive(); };
  EXPECT_FALSE(waitFor(29, hides));
  ASSERT_TRUE(waitFor(15, hides));
  EXPECT_EQ(statsOf(ant).Miss_value, 50);
  EXPECT_FALSE(statsOf(ant).CanLock);
  EXPECT_TRUE(waitFor(30, [&] { return !hides(); }));

  const Ref<Object> snare =
      *std::ranges::find_if(rootObjects(), [](Object* o) { return o->find(*Type::named("DestroyByStay")); });
  ant.object().place({0, 400});
  movePlayer(snare->place());
  runSeconds(2);
  EXPECT_TRUE(snare) << "not while he stands on it";
  const int before = player().Hp;
  movePlayer(snare->place() + Vec2{1.5f, 0});
  runSeconds(1);
  EXPECT_FALSE(snare);
  EXPECT_LT(player().Hp, before);
}

TEST_F(AntGenerals, TheShadowSetsTheNestOnWhomItHasBitten) {
  AntGeneral& ant = meet("Npc_Boss_ShadowBulletAnt", {0, 6});
  const Ref<Object> worker = spawn("Npc_ant_1", {9, 0}), stranger = spawn("Npc_Hyena", {-9, 0});
  Game::Npc_all = {ant.object(), worker, stranger};
  ASSERT_TRUE(waitFor(90, [] { return isThere("shadow_sign"); }));
  runFrames(2);
  EXPECT_EQ(worker->get<Find_TagObj>().Taunt_Tag_obj, Game::Player_obj);
  EXPECT_GT(worker->get<RoleAttributes>().Buff_AtkRateUp_Value, 0.4f);
  EXPECT_EQ(stranger->get<RoleAttributes>().Buff_AtkRateUp_Value, 0);
}

// ---- the leafcutter ----

struct Leafcutter : AntGenerals {
  Leafcutter() : ant(meet("Npc_Boss_GiantBladeLeafCutterAnt", {0, 9})) {}
  AntGeneral& ant;
};

TEST_F(Leafcutter, GathersMomentumAndSpendsItInOneBlow) {
  const auto hasMomentum = [&] { return ant.object().at("Power").isActive(); };
  ASSERT_TRUE(waitFor(9, hasMomentum));
  EXPECT_GT(ant.Speed, 3);
  std::vector<int> snips;
  waitFor(40, [&] {
    for (const Blow& blow : watch(0.05f)) snips.push_back(blow.attack);
    return snips.size() >= 2;
  });
  ASSERT_GE(snips.size(), 2u);
  EXPECT_GE(snips[0], 3 * 1200);
  EXPECT_EQ(snips[1], 1200);
}

TEST_F(Leafcutter, ComesUpWhereItsPreyStoodOrAtOnceWhenItHasLostIt) {
  for (const bool isLost : {false, true}) {
    ASSERT_TRUE(waitFor(200, [] { return isThere("blade_ring"); }));
    const Vec2 hole = ant.object().place(), goal = named("blade_ring").front()->place();
    EXPECT_TRUE(statsOf(ant).IsImmune_Hit);
    EXPECT_FALSE(ant.object().at("Figure").isActive());
    Game::Dead = isLost;
    runSeconds(isLost ? 0.1f : 3.1f);
    EXPECT_LT(distance(ant.object().place(), isLost ? hole : goal), 2);
    EXPECT_FALSE(statsOf(ant).IsImmune_Hit);
    EXPECT_TRUE(ant.object().at("Figure").isActive());
    EXPECT_EQ(ant.object().tag(), Tag::Npc);
    Game::Dead = false;
  }
}

TEST_F(Leafcutter, CutsWhoeverStandsOnItsWayAndTheWoundsOpenLater) {
  ASSERT_TRUE(waitFor(200, [] { return isThere("blade_lane"); }));
  EXPECT_TRUE(named("Fly").empty());
  runSeconds(3.1f);
  const auto wounds = std::ranges::count_if(Game::Player_obj->children(), [](Object* o) { return o->name == "Fly"; });
  EXPECT_GE(wounds, 6);
  EXPECT_LE(wounds, 7);
  EXPECT_TRUE(player().Debuff_TankNoDown_on);
  const int before = player().Hp;
  runSeconds(1.8f);
  EXPECT_LT(player().Hp, before - 6 * 1500);
  EXPECT_FALSE(isThere("blade_lane"));
}

}  // namespace
