#pragma once
// Somebody who can duel on foot.
#include "dialogue/visiting.h"
#include "enemies/Enemy.h"
#include "engine/input.h"
#include "hero/on_foot.h"

// He charges his blow while he keeps out of reach, steps out of whatever he sees coming a fifth of a second later, and
// strikes at arm's length.
class Challenger {
 public:
  explicit Challenger(const Ref<Enemy>& foe) : foe(foe) { runFrames(5); }

  bool wins() {
    for (int beat = 0; beat < 3000 && !Game::Dead && foe && foe->stats().Hp > 0; ++beat) {
      if (UI_NpcSay::NpcSay_on) readOn();
      if (hunter().stats().Hp < hunter().Human_HpMax / 2) play("key 1");
      act();
      runSeconds(0.1f);
    }
    input::feed::stick({});
    input::feed::key(Key("K"), false);
    return !Game::Dead;
  }

 private:
  static constexpr float kPower = 50, kArmsLength = 1.5f, kAway = 2.2f;
  static Vec2 leftOf(Vec2 way) { return {way.y, -way.x}; }
  static void walk(Vec2 way) { input::feed::stick(rotated(way, -viewAngle())); }

  void act() {
    if (!foe) return;  // it has fallen while he drank
    const Vec2 way = foe->object().place() - Game::Player_Pos, ahead = normalized(way);
    const Vec2 danger = seen(ahead);
    alarmed = danger == Vec2{} ? 0 : alarmed + 1;
    const float power = Player_1::Skill_IsEnergyStorage_power;
    if (alarmed >= 2)
      walk(danger);
    else if (Player_1::Firing)
      walk(ahead * 0.3f);
    else
      walk(power < kPower ? normalized(leftOf(ahead) + ahead * (length(way) - kAway)) : ahead);
    input::feed::key(Key("K"), power < kPower || length(way) > kArmsLength);
  }

  // Where to go, if something is about to strike.
  Vec2 seen(Vec2 ahead) const {
    for (const char* warning : {"Figure/Bow/Aim", "Figure/Aim", "ThrowLine", "SlamMark", "Figure/Arms/Muzzle/Aim",
                                "Figure/Arms/Muzzle/Sun", "Figure/Arms/Muzzle/Noon", "Figure/Arms/Left/Aim"})
      if (const Object* sign = foe->object().child(warning); sign && sign->isActive()) return leftOf(ahead);
    for (const Object* mark : rootObjects()) {
      const Vec2 away = Game::Player_Pos - mark->place();
      if (mark->name == "tuoqi_landing_mark" && length(away) < 1.5f) return leftOf(ahead);
      if (mark->child("Ring/Fill") && length(away) < 2) return away == Vec2{} ? leftOf(ahead) : normalized(away);
    }
    return {};
  }

  Ref<Enemy> foe;
  int alarmed = 0;
};
