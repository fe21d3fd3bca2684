#include "party/companions/MotoCompanion.h"

#include "core/Game.h"

COMPONENT(MotoCompanion);

namespace {
constexpr std::string_view kWarningTag = "Tip";
}

void MotoCompanion::fields(Fields& f) {
  VehicleCompanion::fields(f);
  f("rider", rider);
}

void MotoCompanion::prepare() {
  VehicleCompanion::prepare();
  ShanXian_on = false;
}

void MotoCompanion::wasHit() {
  if (oneIn(3)) wantDodge();
}

void MotoCompanion::sensed(Object& trigger) {
  if (!Game::ActionStop && trigger.tag() == kWarningTag) wantDodge();
}

void MotoCompanion::alive() {
  rider->activate(stats().On);
  VehicleCompanion::alive();
}

void MotoCompanion::wantDodge() {
  if (ShanXian_timer <= 0) ShanXian_on = true;
}

bool MotoCompanion::dodge(float speed) {
  if (!std::exchange(ShanXian_on, false)) {
    if (ShanXian_timer > 0) ShanXian_timer -= frameTime();
    return false;
  }
  ShanXian_timer = 0.5f;
  dart(object().right() * aside(speed));
  return true;
}
