#pragma once

#include <string>

#include "engine/engine.h"

// Nights at the hotel and in the tent. All that a night does is done when it begins; the ten seconds that follow are
// the dark, a remark and the waking. Beds, dreams and remarks stand in data/tables/nights.yaml.
class UI_2Jqv_Hotel : public Component {
 public:
  static inline bool on = false;                    // the hotel page is filled; the town page clears it
  static inline bool Sleeping = false;              // a night at the hotel is running
  static inline bool CampingTent_Sleeping = false;  // a night in the tent is running
  static inline Vec2 CampingTent_LockPos;           // where its sleeper is held; the null place: not yet
  static inline std::string tip_text;               // the night's remark
  static inline int Dream_ID = 0;                   // the dream that ends it; 0 none

  // Starts a night in bed 1 to 5, which has been paid for.
  static void Hotel(int Lv);
  // Starts a night in the tent where the player stands.
  static void CampingTent();
  // Enters the dream of that number.
  static void InDream(int Scene_ID);

  void fields(Fields& f) override { f("Panel_Sleep", Panel_Sleep); }
  void lateFrame() override;
  void destroyed() override { on = Sleeping = CampingTent_Sleeping = false; }

 private:
  static inline Ref<Object> camp;  // the tent and its fire

  Ref<Object> Panel_Sleep;
  float Tip_Sleep_timer = 0;  // s since the night began
  float lastFrame = 0;        // and what that was a frame ago

  bool reaches(float second) const { return lastFrame < second && Tip_Sleep_timer >= second; }
  void sleep();
  void sleepInBed();
  void sleepInTent();
  void wakeUp();
};
