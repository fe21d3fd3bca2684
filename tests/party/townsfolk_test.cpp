/*
 * Spawns townsfolk by name beside a player without companions and checks how they react to his
 * answers, his origin, his fights and his gold. The objects move by their own updates, so each
 * step is followed by time to act.
 */
#include "dialogue/UI_NpcSay.h"
#include "engine/sound.h"
#include "party/party.h"

namespace {

// Walks through the whole greeting with one choice and makes sure that no dialogue stays open.
void answer(const char* choice) {
  play(join("until text \"小心附近的怪物袭击\" within 3\nwait 0.3\npress \"Next\"\nwait 0.3\npress \"", choice,
            "\"\nwait 0.3\npress \"Next\"\nwait 0.3"));
  EXPECT_FALSE(UI_NpcSay::NpcSay_on);
}

}  // namespace

TEST(Police, GreetOnceEscortAndGoHomeWhenSentAway) {
  startWithTeam({});
  const Vec2 post{0, 9};
  Object& car = spawn("Apc_Police1", post, 180);
  answer("接受");
  runSeconds(12);
  EXPECT_FALSE(UI_NpcSay::NpcSay_on);
  EXPECT_LT(distance(car.place(), Game::Player_Pos), 2.5f);

  car.get<RoleAttributes>().pressed();
  answer("拒绝");
  runSeconds(20);
  EXPECT_LT(distance(car.place(), post), 1.6f);
}

TEST(Police, KnowWhoComesFromTheTownAndFightBesideHimUntilTheyFall) {
  startWithTeam({});
  Game::TagOutDian_ID = "OutDian_Scene_Beaubourg_To_Out";
  const Ref<Object> car = spawn("Apc_Police1", {3, 0});
  const Sound& siren = car->at("Siren").get<Sound>();
  runSeconds(2);
  EXPECT_FALSE(UI_NpcSay::NpcSay_on);
  EXPECT_TRUE(siren.mute);

  const RoleAttributes& target = addTarget({3, 7}, 1'000'000);
  runSeconds(6);
  EXPECT_FALSE(siren.mute);
  EXPECT_LT(target.Hp, target.Hp_max - 1000);

  car->place(Game::Player_Pos + Vec2{3, 0});
  car->get<RoleAttributes>().Hp = 0;
  play("until text \"撤退！\" within 1\nwait 0.1");
  EXPECT_TRUE(siren.mute);
  EXPECT_TRUE(runUntil([&] { return !car; }, 6));
}

TEST(Pickpocket, RobsTheRichPitiesThePoorAndIsGone) {
  startWithTeam({});
  // Moving him away first makes every approach a new contact.
  const auto bumpInto = [](Object& thief) {
    thief.place(Game::Player_Pos + Vec2{0, -3});
    runFrames(3);
    thief.place(Game::Player_Pos + Vec2{0, -0.7f});
    runFrames(3);
  };
  const Ref<Object> first = spawn("Apc_Thief", {0, -3});
  const int aboard = secure().getInt("Gold");
  for (int i = 0; i < 20; ++i) bumpInto(*first);
  EXPECT_EQ(secure().getInt("Gold"), aboard);
  destroy(first);

  play("key Tab\nuntil body Player_human within 1\nat 6 0");
  // Below 10,000 gold he gives 2,000. At 10,000 he takes 100, one percent; of 5,000,000 that would
  // be 50,000, but the loss stops at 10,000.
  for (const auto& [before, after] : {std::pair{9999, 11999}, {10000, 9900}, {5'000'000, 4'990'000}}) {
    secure().setInt("Gold", before);
    const Ref<Object> thief = spawn("Apc_Thief", {6, -3});
    for (int i = 0; i < 30 && thief; ++i) bumpInto(*thief);
    EXPECT_EQ(secure().getInt("Gold"), after);
    EXPECT_TRUE(runUntil([&] { return !thief; }, 30));
  }
}
