#pragma once
// An empty area with a dummy for the player's body: it stands still, never fights back and takes any beating.
#include <set>

#include "combat/hit/Hit_Obj.h"
#include "core/Game.h"
#include "enemies/Enemy.h"
#include "support/stage.h"

struct Arena {
  static constexpr int kHealth = 100'000'000;

  Arena() {
    Game::Scene_TagObj = createObject("Area");
    Game::Npc_toStartMax = Game::Boss_toStartMax = 30;
    Game::CritValue = 1.5f;
    Game::Player_obj = spawn("{tag: Player, body: {kind: kinematic}, collider: {circle: 0.6}, RoleAttributes: {}}");
    player().Input(UnitKind::Apc, "dummy", "", kHealth, false, false, true, false, 2, 0, 0, 0, 0);
    Game::Player_obj->tag(Tag::Player);
  }

  // For tests of loot: only what the catalogue knows can be found.
  static void openBag() {
    spawn("{Game_Items: {}}");
    runFrames(1);
  }

  static RoleAttributes& player() { return Game::Player_obj->get<RoleAttributes>(); }
  static void movePlayer(Vec2 place) { Game::Player_obj->place(Game::Player_Pos = place); }

  template <class T = Enemy>
  static T& add(const std::string& unit, Vec2 place) {
    T& script = spawn(unit, place).get<T>();
    runFrames(2);
    return script;
  }
  static RoleAttributes& statsOf(const Component& unit) { return unit.object().get<RoleAttributes>(); }
  static float range(const Component& unit) { return distance(unit.object().place(), Game::Player_Pos); }

  struct Blow {
    float time;
    int attack;
    float stall;  // s for which it stops an engine
  };
  // The shots and bites that appear while so many seconds pass.
  std::vector<Blow> watch(float seconds) {
    std::vector<Blow> blows;
    for (int frame = 0; frame < int(seconds * 60); ++frame) {
      runFrames(1);
      for (const Object* object : rootObjects())
        if (const Hit_Obj* hit = object->find<Hit_Obj>(); hit && seen.insert(object).second)
          blows.push_back({float(frame) / 60, hit->Atk_Value, hit->Debuff_Engine_timer});
    }
    return blows;
  }

  std::set<Ref<Object>> seen;
};
