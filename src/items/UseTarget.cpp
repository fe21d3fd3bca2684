#include "items/UseTarget.h"

#include <algorithm>
#include <utility>

#include "combat/aim/Sides.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "engine/draw/camera.h"
#include "engine/input.h"

namespace {

constexpr float kFacingAngle = 30;

// The sign over what can be used. A click on it is a press of the use button and leads nowhere; but companions and dogs
// are always about, and what lies under theirs is ground.
class UseSign : public Component {
 public:
  void pressed() override {
    if (Game::ActionStop || !Game::IsUse_obj || statsOf(Game::IsUse_obj)) return;
    Game::IsUse_IsByUse = true;
    Game::Running_OnClick = false;
  }
};
COMPONENT(UseSign);

Ref<Object> worn;  // the one sign that is up

// Companions, followers and dogs are always about: from a tank whatever else it has reached comes before them.
bool isFreeFor(const Object& thing) {
  const Ref<Object>& chosen = Game::IsUse_obj;
  const bool yields = statsOf(chosen) && !statsOf(thing) && Game::inTank();
  return !Game::IsUse_IsByUse && (!chosen || yields);
}

// With his hands full, stunned, or from the observer's view he uses nothing.
bool canPlayerUse() { return !Game::IsScene_Catch_on && !Game::Player_State_Inaction && !Game::User_Observer; }

void release(const Object& thing) {
  if (Game::IsUse_obj != thing) return;
  Game::IsUse_obj = nullptr;
  Game::IsUse_IsByUse = false;
}

// Beside its owner rather than below it, so that it is neither turned nor stretched. Only one is worn at a time: a unit
// that has given way stands still during the talk, and would keep its own till the end.
void showHint(const Object& thing, Ref<Object>& hint, bool shown) {
  if (shown && !hint) hint = instantiate(load("Prefabs/Tip_use_obj"), thing.place(), 0, thing.parent());
  if (!hint) return;
  if (shown && worn != hint) {
    if (worn) worn->activate(false);
    worn = hint;
  }
  hint->activate(shown);
  if (shown) hint->place(thing.place());
}

}  // namespace

bool offersUse(Object& thing, Ref<Object>& hint, bool inReach) {
  const bool isUsable = inReach && canPlayerUse();
  if (isUsable && isFreeFor(thing)) Game::IsUse_obj = thing;
  const bool isPressed = isUsable && Game::IsUse_obj == thing && Game::IsUse_IsByUse;
  if (!isUsable || isPressed) release(thing);
  showHint(thing, hint, Game::IsUse_obj == thing);
  return isPressed;
}

void withdrawUse(const Object& thing, Ref<Object>& hint) {
  if (!hint) return;  // then it is on offer for something else that it can do
  release(thing);
  destroy(std::exchange(hint, nullptr));
}

void pressUseSign() {
  const auto isOnSign = [](const input::Pointer& pointer) {
    return pointer.wentDown && worn->get<Collider>().contains(Camera::main()->toWorld(pointer.place));
  };
  if (worn && std::ranges::any_of(input::pointers(), isOnSign)) worn->get<UseSign>().pressed();
}

void turnToEachOther(Object& thing) {
  if (dynamicBodyOf(thing)) thing.face(Game::Player_Pos);
  if (!playerIsVehicle()) Game::Player_obj->face(thing.place());
}

bool playerIsVehicle() {
  const RoleAttributes* stats = statsOf(Game::Player_obj);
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

bool UseTarget::isInReach() const {
  if (!IsStay_on || !Game::Player_obj) return false;
  return playerIsVehicle() || !needsFacing() || isFaced();
}

bool UseTarget::isFaced() const {
  const float facing = Game::Player_obj->angle();
  return std::abs(angleBetween(facing, heading(Game::Player_Pos, object().place(), facing))) <= kFacingAngle;
}

void UseTarget::offerUse() {
  if (offersUse(object(), Tip_Use_obj, isInReach())) use();
}

void UseTarget::use() {
  turnToEachOther(object());
  pressed();
}
