#pragma once

#include <string>

#include "engine/engine.h"

namespace engine::ui {
class Label;
}

// The loading screen of a scene: when asked, it counts to 100 under a tip and then lets the next scene in.
class UI_loading : public Component {
 public:
  static inline bool on = false;  // request: start loading now

  std::string Name;  // "start" heeds a pending death; "toplaying" asks itself after a while
  Ref<ui::Label> Text, Tip;

  void fields(Fields& f) override;
  void started() override;
  void frame() override;

 private:
  void Loading(const std::string& scene);
  void SetLoadingPercentage(int m);

  bool Load = false;  // it has begun
  int Dead_save = 0;  // not 0: a death is pending
  int displayProgress = 0;
  bool toplaying = false;  // it has asked itself
  float toplaying_timer = 0;
};
