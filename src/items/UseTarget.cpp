#include "items/UseTarget.h"

#include <utility>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"

namespace {

constexpr float kFacingAngle = 30;

void releaseUseButton() {
  Game::IsUse_obj = nullptr;
  Game::IsUse_IsByUse = false;
}

}  // namespace

bool UseTarget::playerIsVehicle() {
  const RoleAttributes* stats = Game::Player_obj ? Game::Player_obj->find<RoleAttributes>() : nullptr;
  return stats && stats->IsMechanics;
}

void UseTarget::contactStay(const Contact& contact) {
  if (contact.object.tag() == Tag::Player && (isForVehicles() || !playerIsVehicle())) {
    visitor = contact.object;
    IsStay_on = true;
  } else if (visitor == contact.object) {
    IsStay_on = false;  // a vehicle that was left standing here
  }
}

void UseTarget::contactEnd(const Contact& contact) {
  if (visitor == contact.object) IsStay_on = false;
}

void UseTarget::disabled() {
  ClearTip();
  if (isTarget()) releaseUseButton();
}

void UseTarget::ClearTip() { destroy(std::exchange(Tip_Use_obj, nullptr)); }

bool UseTarget::isTarget() const { return Game::IsUse_obj == object(); }

bool UseTarget::isUsable() const {
  if (!IsStay_on || Game::IsScene_Catch_on || !Game::Player_obj) return false;
  return playerIsVehicle() || !needsFacing() || isFaced();
}

bool UseTarget::isFaced() const {
  const float facing = Game::Player_obj->angle();
  return std::abs(angleBetween(facing, heading(Game::Player_Pos, object().place(), facing))) <= kFacingAngle;
}

void UseTarget::offerUse() {
  showMarker(isTarget());
  if (!isTarget()) {
    if (Game::isUseFree() && isUsable()) Game::IsUse_obj = object();
  } else if (!isUsable()) {
    releaseUseButton();
  } else if (Game::IsUse_IsByUse) {
    releaseUseButton();
    use();
  }
}

void UseTarget::showMarker(bool shown) {
  // Beside its owner rather than below it, so that it is neither turned nor stretched.
  if (shown && !Tip_Use_obj)
    Tip_Use_obj = instantiate(load("Prefabs/Tip_use_obj"), object().place(), 0, object().parent());
  if (!Tip_Use_obj) return;
  Tip_Use_obj->activate(shown);
  if (shown) Tip_Use_obj->place(object().place());
}

void UseTarget::use() {
  turnToEachOther();
  pressed();
}

void UseTarget::turnToEachOther() {
  const Body* body = object().find<Body>();
  if (body && body->kind == Body::Kind::Dynamic) object().face(Game::Player_Pos);
  if (!playerIsVehicle()) Game::Player_obj->face(object().place());
}
