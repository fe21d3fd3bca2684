#include "hero/HunterFigure.h"

#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/hit/RoleAttributes.h"
#include "engine/sound.h"

COMPONENT(HunterFigure);

namespace {

void restartClosest(Animator& animator, const std::string& state) {
  const std::string word = state.substr(0, state.find('-'));
  animator.restart(animator.has(state) ? state : animator.has(word) ? word : "Wait");
}

}  // namespace

void HunterFigure::fields(Fields& f) {
  f("Player_an", Player_an);
  f("Grips", Grips);
  f("FreeHands", FreeHands);
  f("Slung", Slung);
  f("Aura", Aura);
}

// The arms that are not shown yet take his tints too.
void HunterFigure::started() {
  auto& stats = *object().findAbove<RoleAttributes>();
  object().parent()->eachBelow<Sprite>([&](Sprite& part) {
    if (part.art.starts_with("hunter_")) stats.Sprite_Set(part);
  });
}

// Two footfalls to a stride.
void HunterFigure::frame() {
  const std::string& legs = Player_an->state();
  const int steps = legs == "Run" || legs.ends_with("Move") ? toInt(Player_an->progress() * 2) : 0;
  if (std::exchange(steps_, steps) < steps && !object().findAbove<Buff_EarthquakeUp>())
    sound::playAt("footstep", object().place());
}

void HunterFigure::carry(int weapon, const std::string& family) {
  Object* pair = Grips->child(family);
  if (!pair || (weapon == weapon_ && grip == pair)) return;
  weapon_ = weapon;
  grip = pair;
  Slung->art = join("hunter_weapon_", weapon);
  if (Object* held = pair->child("Right/Weapon")) held->get<Sprite>().art = Slung->art;
  state_.clear();
}

void HunterFigure::play(const std::string& state) {
  if (state != state_) restart(state);
}

void HunterFigure::restart(const std::string& state) {
  state_ = state;
  const Ref<Object> wanted = !grip || FreeHands->get<Animator>().has(state) ? FreeHands : grip;
  if (shown && shown != wanted) shown->activate(false);
  (shown = wanted)->activate(true);
  Slung->object().activate(shown == FreeHands);
  restartClosest(shown->get<Animator>(), state);
  restartClosest(*Player_an, state);
}

void HunterFigure::flinch() { object().get<Animator>().restart("BeHit"); }

void HunterFigure::glow(float strength) {
  Aura->activate(strength > 0);
  if (strength > 0) Aura->localScale(0.6f + strength);
}

void HunterFigure::pace(float speed) {
  Player_an->speed = speed;
  if (shown) shown->get<Animator>().speed = speed;
}
