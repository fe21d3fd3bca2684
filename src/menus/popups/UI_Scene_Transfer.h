#pragma once

#include <string>

#include "engine/engine.h"

// The teleporter for people: the countdown on the main object, and one of these on each button of a terminal's panel.
class UI_Scene_Transfer : public Component {
 public:
  static inline int UseTransferID_temp = 0;  // the terminal being used, 1 to 6
  static inline int UseTransferID_on = 0;    // the one at which the destination was chosen
  static inline int UseTransferID = 0;       // the one that has been started; its pad waits for the player
  static inline std::string UseTagTownName, TagScene_ID, TagOutDian_ID;  // the destination
  static inline bool StartTransfer_on = false;                           // the countdown runs
  static inline Vec2 UseTransferV3;                                      // and holds the player here

  enum Role { kCountdown = 0, kFirstRow = 11, kStart = 100 };
  int Num = kCountdown;

  void fields(Fields& f) override { f("Num", Num); }
  void started() override;
  void lateFrame() override;
  void pressed() override;

 private:
  float StartTransfer_timer = 0;
  int announced = 0;  // of the countdown's three calls

  void stopCountdown();
  void announce(int call) const;
};
