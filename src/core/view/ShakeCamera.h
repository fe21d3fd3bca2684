#pragma once

#include "engine/engine.h"

// Shakes the view, darkens it and rattles the phone when something heavy happens.
class ShakeCamera : public Component {
 public:
  static constexpr float kStrong = 6;
  static inline bool Zhendong = false;  // a shake is running
  static inline bool Heidi_off = true;  // no dark overlay
  static inline float Value = 100;      // 5 to 100, smaller is stronger: the view jumps by up to 1 / Value
  static inline float timer = 0;
  static inline float timerMax = 1;

  // A request can only make a running shake stronger or darker, but always sets its duration anew.
  static void SetZhendong(bool noOverlay, float strength, float seconds);
  // Under a quake the picture darkens, too.
  static void quake(float strength = kStrong, float seconds = 1) { SetZhendong(false, strength, seconds); }
  static void tremble(float strength = kStrong, float seconds = 1) { SetZhendong(true, strength, seconds); }

  Ref<Object> Mount_obj;  // what is shaken: the child that holds the cameras
  Ref<Object> Power_heidi, RadialBlur_obj;

  void fields(Fields& f) override;
  void started() override;
  void lateFrame() override;

 private:
  void shake(float seconds);
  void rest();
  void offsetMount(Vec2 offset);

  Vec2 deltaPos;
};
