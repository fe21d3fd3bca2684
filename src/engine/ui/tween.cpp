#include "engine/ui/tween.h"

#include <vector>

#include "engine/ui/widget.h"

namespace engine::ui {
namespace {

const ComponentName tweenName("tween", detail::creatable<Tween>());

std::vector<Ref<Tween>> runningTweens;

}  // namespace

void Tween::fields(Fields& f) {
  f("away", away);
  f("fade", fade);
  f("grow", grow);
  f("spin", spin);
  f("seconds", seconds);
  f("style", style, {"once", "loop", "pingPong"});
  f("autoplay", autoplay);
  f("progress", progress);
}

void Tween::created() { home = object().localPlace(); }

void Tween::enabled() {
  runningTweens.emplace_back(this);
  if (autoplay) {
    progress = 0;
    heading_ = 1;
  }
  apply();
}

void Tween::disabled() { std::erase(runningTweens, Ref<Tween>(this)); }

void Tween::jump(bool toEnd) {
  play(toEnd);
  progress = toEnd ? 1 : 0;
  if (isRunning()) apply();
}

void Tween::advanceAll(float seconds) {
  for (const Ref<Tween>& tween : runningTweens) tween->advance(seconds);
}

void Tween::advance(float by) {
  const float reached = progress + float(heading_) * (seconds > 0 ? by / seconds : 1);
  progress = clamp(reached, 0, 1);
  if (reached != progress && style == Style::PingPong) heading_ = -heading_;
  if (reached != progress && style == Style::Loop) progress = reached - std::floor(reached);
  apply();
}

void Tween::apply() {
  const float share = style == Style::Loop ? progress : progress * progress * (3 - 2 * progress);
  Object& moved = object();
  if (away) {
    const Vec2 place = home + *away * (1 - share);
    if (place != moved.localPlace()) moved.localPlace(place);
  }
  if (grow) moved.localScale(mix(grow->x, grow->y, share));
  if (spin) moved.localAngle(mix(spin->x, spin->y, share));
  if (!fade) return;
  const float alpha = mix(fade->x, fade->y, share);
  if (Panel* panel = moved.find<Panel>())
    panel->alpha = alpha;
  else if (Widget* widget = moved.find<Widget>())
    widget->colour.a = alpha;
}

}  // namespace engine::ui
