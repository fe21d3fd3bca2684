#include "combat/Effects.h"

#include <algorithm>
#include <array>

#include "combat/aim/Sides.h"
#include "core/view/MainCamera.h"

COMPONENT(Fading);
COMPONENT(Leaves);
COMPONENT(Upright);

void Fading::fields(Fields& f) {
  f("wait", wait);
  f("seconds", seconds);
  f("linger", linger);
  f("grow", grow);
}

void Fading::started() {
  startScale = object().localScale();
  if (const auto* picture = object().find<Sprite>()) pictureAlpha = picture->colour.a;
  if (const auto* light = object().find<Light>()) lightAlpha = light->colour.a;
  destroy(object(), wait + seconds + linger);
}

void Fading::frame() {
  age += frameTime();
  if (grow != 1) object().localScale(startScale * mix(1, grow, age / std::max(wait + seconds, kStepTime)));
  if (age <= wait) return;
  const float left = mix(1, 0, (age - wait) / std::max(seconds, kStepTime));
  if (auto* picture = object().find<Sprite>()) picture->colour.a = pictureAlpha * left;
  if (auto* light = object().find<Light>()) light->colour.a = lightAlpha * left;
}

void Upright::lateFrame() { object().angle(MainCamera::MianCamera_Rot); }

void Leaves::fields(Fields& f) {
  f("effect", effect);
  f("mark", mark);
}

void Leaves::validate(Problems& problems) {
  for (const std::string& name : {effect, mark})
    problems.require(name.empty() || hasTemplate(name), "it leaves \"" + name + "\", and there is no such template");
}

void Leaves::started() {
  const Vec2 place = object().place();
  if (!effect.empty()) instantiate(load(effect), place, object().angle());
  if (mark.empty()) return;
  for (const Collider* ground : overlapCircle(place, 0))
    if (ground->object().tag() == Tag::Water) return;

  // A long barrage would blacken the field: a new mark replaces the oldest, and any that lies under it.
  static std::array<Ref<Object>, 48> marks;
  static std::size_t next = 0;
  static Dice dice;
  Object& copy = instantiate(load(mark), place, dice.between(0, 360));
  copy.localScale(scaled(copy.localScale(), object().scale()));
  destroy(marks[next]);
  for (const Ref<Object>& old : marks)
    if (old && distance(old->place(), place) < 0.4f && old->scale().x <= copy.scale().x) destroy(old);
  marks[next] = copy;
  next = (next + 1) % marks.size();
}

Object* spawnAt(const Ref<Object>& source, const Object& where) {
  return source ? &instantiate(*source, where.place(), where.angle()) : nullptr;
}

Object& spawnPrefab(std::string_view name, Vec2 place, float angle) { return instantiate(load(name), place, angle); }

void playState(const Ref<Animator>& animator, const std::string& state) {
  if (animator) animator->play(state);
}
