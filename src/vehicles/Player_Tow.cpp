#include "vehicles/Player_Tow.h"

#include "core/Game.h"
#include "core/SpecificObject_all.h"
#include "core/view/Markers.h"
#include "dialogue/Vocabulary.h"
#include "hud/UI_fire.h"
#include "vehicles/Player.h"
#include "vehicles/Tow_obj.h"

COMPONENT(Player_Tow);

namespace {
constexpr int kQuestIsTowing = 2;

using script::Call, script::Kind;
const script::Questions questions{{"towing", {}, [](const Call&) { return bool(Player_Tow::Tank_Tow_obj); }}};
const script::Effects effects{{"endTow", {Kind::Number}, [](const Call& c) { Player_Tow::Tow_Over(c.whole(0)); }}};
const script::Flags flags{{"Tow_ReTurn", &Player_Tow::ReTurn}};
}  // namespace

void Player_Tow::fields(Fields& f) { f("Tow_Coffin_obj", Tow_Coffin_obj); }

void Player_Tow::started() { ReTurn = true; }

void Player_Tow::lateFrame() {
  if (Game::Scene_TagObj != NowScene_obj) {
    NowScene_obj = Game::Scene_TagObj;
    ReTurn = true;
  }
  if (!ReTurn) return;
  ReTurn = false;

  if (Tank_TowDian_obj && plain().getInt("FeederTask_00006_Save") == kQuestIsTowing) {
    Tow_ByTank(*Tow_Coffin_obj);
  } else if (Tank_Tow_obj) {
    if (!Tank_TowDian_obj) warnOnce("缺少牵引点");
    UI_fire::Say_closedoor_on = true;
    destroy(std::exchange(Tank_Tow_obj, nullptr));
  }
  Player::Tow_on = bool(Tank_Tow_obj);
}

void Player_Tow::Tow_ByTank(Object& Obj) {
  if (Tank_Tow_obj) return;
  Object& hook = *Tank_TowDian_obj;
  const Vec2 tank = Game::Player_tank_obj_Tag->place();
  Tank_Tow_obj = instantiate(Obj, tank + 3 * (hook.place() - tank), hook.angle());

  Tow_obj& towed = Tank_Tow_obj->get<Tow_obj>();
  towed.User_obj = Game::Player_tank_obj_Tag;
  towed.TowDian_obj = hook;
  Player::Tow_on = UI_fire::Say_closedoor_on = true;
  if (Line_SetTag* rope = hook.find<Line_SetTag>()) rope->EndTag_obj = Tank_Tow_obj;
}

void Player_Tow::Tow_Over(int ID) {
  if (ID == 1 && Tank_Tow_obj) {
    plain().setText("Tombstone_FeederTask_00006_MapID", Game::TagScene_ID);
    plain().setFloat("Tombstone_FeederTask_00006_Rot", Tank_Tow_obj->angle());
    plain().setFloat("Tombstone_FeederTask_00006_X", Tank_Tow_obj->place().x);
    plain().setFloat("Tombstone_FeederTask_00006_Y", Tank_Tow_obj->place().y);
  }
  ReTurn = SpecificObject_all::ReTurn = true;
  Player::Tow_on = false;
}
