// The script's word for the team menu's "载具".
#include "combat/hit/RoleAttributes.h"
#include "dialogue/Vocabulary.h"
#include "hud/UI_fire.h"
#include "party/Game_Team.h"

namespace {

bool isPinned(const Ref<Object>& body) {
  const RoleAttributes* stats = statsOf(body);
  return stats && stats->Debuff_TankNoDown_on;
}

void inOrOutOfVehicle(const script::Call& c) {
  const int row = c.row(0);
  const Ref<Object>& member = Game_Team::Apc[Game_Team::slotOf(row)];
  if (!member) return;
  const Vec2 place = member->place();
  if (isPinned(Game_Team::Static_Team_Apc_obj[row]) || isPinned(Game_Team::Static_Team_ApcTank_obj[row]))
    return UI_fire::Tip(UI_fire::Color_White, "无法执行", place, 2);
  Game_Team::TankOffApcInFire(Game_Team::Team_ApcID[row], place);
}

const script::Effects effects{{"inOrOutOfVehicle", {script::Kind::Person}, inOrOutOfVehicle}};

}  // namespace
