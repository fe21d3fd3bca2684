#include "hud/buttons/UI_button_move.h"

#include <algorithm>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/view/MainCamera.h"
#include "engine/draw/camera.h"
#include "engine/input.h"
#include "hud/UI_fire.h"
#include "party/Game_Team.h"

COMPONENT(UI_button_move);

namespace {

void leaveMarker(Object& marker, Vec2 point) {
  marker.localScale((MainCamera::MC_value + 4) * 0.3f);
  instantiate(marker, point, marker.angle());
}

// Who taps an enemy means the enemy, and not the ground below; unless that hides it. The fields round an enemy, and the
// lines along which it aims, are no part of it.
bool isEnemyAt(Vec2 point) {
  return std::ranges::any_of(overlapCircle(point, 0), [](const Collider* collider) {
    const Object& part = collider->object();
    const auto* piece = collider->trigger() ? part.find<RoleAttributes>() : part.findAbove<RoleAttributes>();
    const RoleAttributes* whole = piece && piece->TagObj ? statsOf(piece->TagObj) : piece;
    return whole && whole->object().tag() == Tag::Npc && whole->CanLock && !whole->IsHide;
  });
}

}  // namespace

void UI_button_move::fields(Fields& f) {
  f("Num", Num);
  f("Effect", Effect);
  f("Effect_Apc", Effect_Apc);
  f("Hit_Effect", Hit_Effect);
}

void UI_button_move::started() {
  if (Num == kMarker) Game::Move_TagPos = object().place();
}

void UI_button_move::frame() {
  if (Num != kListener) return;
  const Camera* view = Camera::main();
  for (const input::Pointer& pointer : input::pointers())
    if (view && pointer.wentDown && !pointer.taken) tap(view->toWorld(pointer.place));
}

// Only now: an enemy at that place has heard the press in between, and is the companion's target.
void UI_button_move::lateFrame() {
  if (std::exchange(isOrderGiven, false)) Game_Team::SetMovePos_obj = nullptr;
}

void UI_button_move::tap(Vec2 point) {
  const Ref<Object> companion = Game_Team::SetMovePos_obj;
  isOrderGiven = true;
  if (TagSkill_on) {
    TagSkill_v3 = point;
  } else if (companion) {
    sendCompanion(*companion, point);
  } else if (Game::Player_Sniper) {
    if (!Game::IsFire && !isEnemyAt(point)) instantiate(*Hit_Effect, point, Hit_Effect->angle());
  } else if (Game::KeyCode_Num != kJoystick && !Game::User_Observer && !Game::ActionStop && !isEnemyAt(point)) {
    Game::Running_OnClick = true;
    leaveMarker(*Effect, point);
  }
}

void UI_button_move::sendCompanion(Object& companion, Vec2 point) {
  constexpr float kFarthest = 30;
  auto* stats = companion.find<RoleAttributes>();
  if (!stats) return;
  if (distance(point, Game::Player_Pos) <= kFarthest) {
    stats->MovePos = point;
  } else {
    UI_fire::Tip(UI_fire::Color_Red, "该位置距离团队太远", point, 2);
    Game_Team::SetMovePos_obj = nullptr;  // nor does he go for an enemy there
  }
  leaveMarker(*Effect_Apc, point);
}
