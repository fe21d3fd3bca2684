/*
 * Two crowded boss fights are timed frame by frame in an Arena. Both bring in the fighters, run a
 * long untimed stretch and then hand the same frame function to measureFight. That function
 * restores health before it runs a frame, because measureFight stops with an error once 360 frames
 * pass without a new hit, as would happen if one side died out.
 */
#include <algorithm>

#include "../tests/enemies/arena.h"
#include "bosses/nest/AntGeneral.h"
#include "bosses/nest/Npc_Boss_CarlaAntQueen.h"
#include "dialogue/UI_NpcSay.h"
#include "dog.h"
#include "enemies/Npc_all.h"
#include "measure.h"
#include "party/Game_Team.h"

// One frame with all three generals in the queen's service, their bombs, snares and wounds everywhere, against the
// hunter and three captains.
static void AntGeneralsFighting(benchmark::State& state) {
  Arena arena;
  Arena::player().IsInLand = true;
  spawn("{Game_Team: {}}");
  for (const char* captain : {"Nina", "Louis", "Kaluo"}) Game_Team::GetApc(captain, true);
  // x moves on before it is used, so the posts stand at -4, 0 and 4, all at height 8.
  for (float x = -8; const char* general : {"BurstBombAnt", "ShadowBulletAnt", "GiantBladeLeafCutterAnt"}) {
    Object& post = createObject("Post");
    post.place({x += 4, 8});
    AntGeneral& ant = AntGeneral::callIn(load(join("Npc_Boss_", general)), post);
    ant.sighting.clear();
    Game::Npc_all.push_back(ant.object());
  }
  const auto frame = [&] {
    Arena::player().Hp = Arena::kHealth;
    for (const Ref<Object>& ant : Game::Npc_all) ant->get<RoleAttributes>().Hp = 250'000;
    for (const Ref<Object>& captain : Game_Team::Apc)
      if (captain) captain->get<RoleAttributes>().Hp = 20'000;
    runFrames(1);
  };
  // 90 * 60 frames are a minute and a half of play at 60 frames a second, none of it timed.
  for (int early = 0; early < 90 * 60; ++early) frame();
  measureFight(state, frame);
  state.counters["objects"] = double(rootObjects().size());
  state.counters["allies"] = double(peekTagged(Tag::Apc).size());
}
BENCHMARK(AntGeneralsFighting)->Iterations(1800)->Unit(benchmark::kMillisecond);

// One frame of the heaviest fight there is: the queen in her rage with all three generals, against the twelve tanks of
// the expedition, the hunter, three captains and the dog.
static void AntQueenFighting(benchmark::State& state) {
  Arena arena;
  Arena::player().IsInLand = true;
  Game::IsFire = true;
  spawn("{Game_Team: {}}");
  for (const char* captain : {"Nina", "Louis", "Kaluo"}) Game_Team::GetApc(captain, true);
  callDogToFight();
  // Tanks 0 to 5 stand at y -4 and 6 to 11 at y -7, three units apart from x -7.5 to 7.5.
  for (int i = 0; i < 12; ++i)
    instantiate(*Npc_all::templateOf(127 + i), {float(i % 6) * 3 - 7.5f, i < 6 ? -4.f : -7.f});

  auto& queen = spawn("Npc_Boss_CarlaAntQueen", {0, 12}, 180).get<Npc_Boss_CarlaAntQueen>();
  queen.sighting.clear();
  runSeconds(1);
  queen.object().get<RoleAttributes>().Hp = 700'000;
  const auto frame = [&] {
    UI_NpcSay::NpcSay_on = false;
    // Both lists are built anew from the tags in each frame, so that fighters called in later are
    // refilled too.
    Game::Npc_all = findTagged(Tag::Npc);
    Game::Apc_all = findTagged(Tag::Apc);
    // Whoever is down to 1 or less is left alone. The cap equals the health given to the queen
    // above, so a refill cannot lift her past it.
    for (const auto* side : {&Game::Npc_all, &Game::Apc_all})
      for (const Ref<Object>& unit : *side)
        if (auto* own = unit->find<RoleAttributes>(); own && own->Hp > 1) own->Hp = std::min(own->Hp_max, 700'000);
    Arena::player().Hp = Arena::kHealth;
    runFrames(1);
  };
  for (int early = 0; early < 60 * 60; ++early) frame();
  measureFight(state, frame);
  state.counters["shots"] =
      double(peekTagged(Tag::AllHit).size() + peekTagged(Tag::ApcHit).size() + peekTagged(Tag::NpcHit).size());
  state.counters["allies"] = double(peekTagged(Tag::Apc).size());
  state.counters["enemies"] = double(peekTagged(Tag::Npc).size());
}
BENCHMARK(AntQueenFighting)->Iterations(1800)->Unit(benchmark::kMillisecond);
