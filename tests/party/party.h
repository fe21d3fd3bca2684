#pragma once
// The real world on the empty test yard, with a team from a set save.
#include <initializer_list>
#include <map>
#include <set>

#include "combat/hit/Hit_Obj.h"
#include "combat/hit/RoleAttributes.h"
#include "core/yard.h"
#include "party/Game_Team.h"
#include "party/companions/Companion.h"

inline void hireByKeys(std::initializer_list<const char*> ids) {
  for (const char* id : ids) {
    for (const char* what : {"on", "Have"}) plain().setInt(Game_Team::key(id, what), 1);
    plain().setInt(Game_Team::key(id, "feel"), 60);
  }
}

// The player sits in his tank at the origin.
inline void startWithTeam(std::initializer_list<const char*> ids, bool onFoot = false) {
  secure().setInt("Hunter_GaE", 50);  // which all eight can live with
  hireByKeys(ids);
  for (const char* id : ids) plain().setInt(Game_Team::key(id, "TankOff"), onFoot);
  startInYard();
  if (shows("确定")) play("press \"确定\"");  // the list of the parts that the tank was given
  play("at 0 0");
  Game::OtherPosReTurn({0, 0});
  runSeconds(1);
}

inline RoleAttributes& member(int slot = 1) { return Game_Team::Apc.at(slot)->get<RoleAttributes>(); }
inline float lagOf(int slot = 1) { return distance(member(slot).object().place(), Game::Player_Pos); }

// An enemy that stands still and hurts nobody. The player is in a fight as long as he sees it.
inline RoleAttributes& addTarget(Vec2 place, int health) {
  auto& target = spawn("{tag: Npc, body: {kind: kinematic}, collider: {circle: 0.6}, RoleAttributes: {}}", place)
                     .get<RoleAttributes>();
  target.Input(UnitKind::Npc, "靶子", "", health, false, false, true, false, 2, 0, 0, 0, 0);
  return target;
}

inline constexpr int kTough = 100'000'000;

inline Companion& companion() { return member().object().get<Companion>(); }

// The blows and shots of the party that appear while so many seconds pass: when, by their attack.
inline std::map<int, std::vector<float>> watchBlows(float seconds) {
  std::map<int, std::vector<float>> blows;
  std::set<Ref<Object>> seen;
  for (int frame = 0; frame < int(seconds * 60); ++frame) {
    runFrames(1);
    for (const Ref<Object>& blow : findTagged(Tag::ApcHit))
      if (seen.insert(blow).second) blows[blow->get<Hit_Obj>().Atk_Value].push_back(float(frame) / 60);
  }
  return blows;
}

inline void callSkill() {
  ASSERT_TRUE(runUntil([] { return Game::IsFire && member().Skill_Ready; }));
  member().Skill_Use = true;
}
