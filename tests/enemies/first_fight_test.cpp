#include "support/testing.h"

namespace {

struct FirstFight : testing::TestWithParam<int> {};

// Half of all players get no lucky shell, and must wear the dog down with the machine gun.
TEST_P(FirstFight, ANewPlayerWhoStandsAndFiresBeatsTheWarDog) {
  play(join("seed ", GetParam(), R"(
    start world
    until area Scene_Start within 10
    wait 4)"));
  for (Object* unit : peekTagged("Npc"))
    if (unit->place().x < 10) destroy(*unit);  // the ants of the trench
  play(R"(
    at 7 0
    key K
    stick 90 1
    until text "汪汪汪" within 20
    stick off
    press "自动"
    until no text "自动" within 30
    wait 0.5
    key J
    key L
    wait 3.5
    key J
    wait 3.5
    key J
    until plain Kill_WarDog == 1 within 60
    expect health > 1000)");
}

INSTANTIATE_TEST_SUITE_P(Seeds, FirstFight, testing::Range(1, 7));

}  // namespace
