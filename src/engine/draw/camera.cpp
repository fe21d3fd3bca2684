/*
 * Keeps the lists of enabled cameras and screen effects, and converts between screen and world.
 * Components enter their list in `enabled` and leave it in `disabled`. Both conversions rest on
 * `box` and `sizeIn`, so they must change together to stay inverse.
 */
#include "engine/draw/camera.h"

#include <algorithm>

#include "engine/draw/screen.h"

namespace engine {
namespace {

const ComponentName cameraName("camera", detail::creatable<Camera>());
const ComponentName effectName("screenEffect", detail::creatable<ScreenEffect>());

// Never destroyed: components may outlive the statics.
std::vector<Camera*>& cameras = *new std::vector<Camera*>;
std::vector<ScreenEffect*>& effects = *new std::vector<ScreenEffect*>;

}  // namespace

// Erasing a pointer that `disabled` already removed does nothing.
Camera::~Camera() { std::erase(cameras, this); }
void Camera::enabled() { cameras.push_back(this); }
void Camera::disabled() { std::erase(cameras, this); }

void Camera::fields(Fields& f) {
  f("size", size);
  f("nearest", nearest);
  f("farthest", farthest);
  f("only", only);
  f("hides", hides);
  f("widest", widest);
  f("viewport", viewport);
  f("background", background);
  f("order", order);
  f("onScreen", onScreen);
  f("smallest", smallest);
}

Rect Camera::box() const { return viewport.height > 0 ? viewport : screen::whole(); }

// The result is half the world height in view. With a size of 5 and `widest` 8, a box of 1600 by
// 900 gives 4 * 900 / 1600 = 2.25, so that exactly 8 units fit across.
float Camera::sizeIn(Rect box) const { return widest > 0 ? std::min(size, widest / 2 * box.height / box.width) : size; }

Vec2 Camera::toWorld(Vec2 onScreen) const {
  const Vec2 way = (onScreen - box().centre()) * (2 * sizeIn(box()) / box().height);
  // The screen's y runs down and the world's up, hence the minus, applied before the rotation.
  return object().place() + rotated({way.x, -way.y}, object().angle());
}

Vec2 Camera::toScreen(Vec2 inWorld) const {
  const Vec2 way = rotated(inWorld - object().place(), -object().angle()) * (box().height / 2 / sizeIn(box()));
  return box().centre() + Vec2{way.x, -way.y};
}

bool Camera::sees(const Object& object) const {
  const auto lists = [&](const std::vector<int>& layers) {
    return std::ranges::find(layers, object.layer()) != layers.end();
  };
  const float depth = object.depth();
  return depth >= nearest && depth <= farthest && (only.empty() || lists(only)) && !lists(hides);
}

std::vector<Camera*> Camera::shown() {
  std::vector<Camera*> found;
  std::ranges::copy_if(cameras, std::back_inserter(found), &Camera::onScreen);
  // Stable, so cameras of equal order stay in the order in which they were enabled.
  std::ranges::stable_sort(found, {}, &Camera::order);
  return found;
}

Camera* Camera::main() {
  Camera* first = nullptr;
  // The strict comparison lets the earliest enabled win a tie, which matches the front of `shown`.
  // Null if no camera is on screen.
  for (Camera* camera : cameras)
    if (camera->onScreen && (!first || camera->order < first->order)) first = camera;
  return first;
}

ScreenEffect::~ScreenEffect() { std::erase(effects, this); }
void ScreenEffect::enabled() { effects.push_back(this); }
void ScreenEffect::disabled() { std::erase(effects, this); }

void ScreenEffect::fields(Fields& f) {
  f("grey", grey);
  f("blur", blur);
  f("vignette", vignette);
}

const std::vector<ScreenEffect*>& ScreenEffect::running() { return effects; }

}  // namespace engine
