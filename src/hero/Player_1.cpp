#include "hero/Player_1.h"

#include "combat/RoleAttributes.h"
#include "core/Game.h"

COMPONENT(Player_1);

void Player_1::started() {
  const int health = Hunter_Lv * Hunter_Lv * 255 + 3000;
  auto& stats = object().get<RoleAttributes>();
  stats.Input(UnitKind::Player, Game::Player_Name, "", health, false, false, false, false, 1, Human_Def, 0, 0,
              Hunter_Lv);
  stats.Mp = stats.Mp_max = 100;
  object().place(Game::Null_V3);
  object().activate(false);
}
