#pragma once
// The own tank in empty country, with whatever parts a test bolts on, and something to shoot at.
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "items/TankParts.h"
#include "support/stage.h"
#include "vehicles/Player.h"

inline Player& tank() { return *Player::own(); }

inline void stock(const std::string& instance, const std::string& model, int level = 0) {
  secure().setText(instance + "_Id", model);
  secure().setInt(instance + "_Lv", level);
}

// The starting parts, fully loaded; the tank stands at the origin and looks up.
inline void startOnProvingGround() {
  for (const parts::Kind kind : parts::Kinds) stock(parts::instanceKey(kind, 0), parts::word(kind) + "1");
  secure().setInt("Town_Save_Lado", 1);
  plain().setInt("Task_Main_ID", 9999);
  plain().setText("TagScene_ID_Tank", "Scene_TestYard");
  plain().setText("TagOutDian_ID_Tank", "OutDian_Test");
  runScript("start world\nuntil area Scene_TestYard within 10\nwait 5");
  tank().object().pose({}, 0);
}

// Puts a new part of this model in the place of the starting part of its kind. A weapon's slot comes back.
inline int mount(const std::string& model, int level = 0, int layout = 0) {
  static int made = 0;
  const parts::Kind kind = parts::kindOf(model);
  const std::string instance = parts::instanceKey(kind, ++made);
  const int slot = int(kind) - int(parts::Kind::Zhupao);
  stock(instance, model, level);
  if (parts::isWeapon(kind)) {
    plain().setText(parts::mountKey(slot), instance);
    plain().setInt(parts::mountKey(slot) + "_SetPos", layout);
  } else {
    plain().setText(join("Use_", parts::word(kind), "_0"), instance);
  }
  tank().GetWeaponSet();
  Game::Game_AllReTurn();
  runFrames(3);
  return slot;
}

inline void getOut() {
  Game::Tab_OffOn = true;
  runSeconds(1);
}

inline constexpr int kDummyHealth = 10'000'000;

// An enemy that does nothing and takes everything.
inline RoleAttributes& dummy(Vec2 place, bool flies = false, float mass = 5000) {
  Object& unit =
      spawn(join("{tag: Npc, body: {mass: ", mass, ", drag: 5}, collider: {circle: 0.6}, RoleAttributes: {}, ",
                 "children: {Body: {sprite: {art: hull_18}}}}"),
            place);
  RoleAttributes& stats = unit.get<RoleAttributes>();
  stats.Input(UnitKind::Npc, "靶子", "", kDummyHealth, false, false, true, flies, 2, 0, 0, 0, 0);
  runSeconds(2.5f);  // until the tank has noticed it and has come round
  return stats;
}

inline int damageTo(const RoleAttributes& stats) { return kDummyHealth - stats.Hp; }
