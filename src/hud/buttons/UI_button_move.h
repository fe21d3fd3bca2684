#pragma once

#include "engine/engine.h"

// Hears the taps that no widget took: they send the body or a companion somewhere, or aim a companion's skill.
// The marker that a tap leaves carries one too, which makes its place the destination.
class UI_button_move : public Component {
 public:
  enum Role { kListener, kMarker };

  static inline bool TagSkill_on = false;  // a companion's skill waits for a place
  static inline Vec2 TagSkill_v3;          // the place chosen

  int Num = kListener;
  Ref<Object> Effect, Effect_Apc, Hit_Effect;  // templates: the markers of the body, a companion and the sniper

  void fields(Fields& f) override;
  void started() override;
  void frame() override;
  void lateFrame() override;

 private:
  void tap(Vec2 point);
  void sendCompanion(Object& companion, Vec2 point);

  bool isOrderGiven = false;  // in this frame
};
