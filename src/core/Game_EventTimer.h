#pragma once

#include <array>
#include <string_view>

#include "engine/engine.h"

// The world's slow clocks, in whole seconds, each stored under its own name.
class Game_EventTimer : public Component {
 public:
  static constexpr int kAdvertsInWindow = 20, kAdvertPause = 900;  // so many views, then so many seconds without
  static constexpr int kLongestPlay = 100'000 * 3600;              // s

  static inline int Game_timer = 0;      // play time
  static inline int Game_DateTimer = 0;  // the calendar; one count is a minute of the world's day

  // Until a boss can appear again.
  static inline int Boss_StarAnt_Timer = 0;
  static inline int Boss_StoneRover_Timer = 0;
  static inline int Boss_DesertCrocodile_Timer = 0;
  static inline int Boss_DeathTruck_Timer = 0;
  static inline int Boss_MachineCrab_Timer = 0;
  static inline int Boss_RageTank_Timer = 0;
  static inline int Boss_GarbageLord_Timer = 0;
  static inline int Boss_Amoeba_Timer = 0;
  static inline int Boss_GeminiShark_Timer = 0;
  static inline int Boss_Ufo_Timer = 0;
  static inline int Boss_SandWorm_Timer = 0;
  static inline int Boss_BatteryTyrannosaurus_Timer = 0;
  static inline int Boss_WarshipBrontosaurus_Timer = 0;
  static inline int Boss_BurstDrill_Timer = 0;
  static inline int Boss_RageMammothKing_Timer = 0;
  static inline int Boss_ReformMammothQueen_Timer = 0;
  static inline int Boss_SnowMonsterKing_Timer = 0;
  static inline int Boss_ThunderstormMeteorologicalCloud_Timer = 0;
  static inline int Boss_WaterGhost_Timer = 0;
  static inline int Boss_Artillery_Timer = 0;
  static inline int Boss_Mouse_Timer = 0;
  static inline int Boss_Nilotes_Timer = 0;
  static inline int Boss_Apostle11_Timer = 0;
  static inline int Boss_KingCobra_Timer = 0;
  static inline int Boss_Apostle9_Timer = 0;
  static inline int Boss_Apostle9_eyes_Timer = 0;  // falls below 0 for as long as the apostle is free to appear
  static inline int Boss_CarlaAntQueen_Timer = 0;  // her three generals return with her
  static inline int Boss_BurstBombAnt_Timer = 0;
  static inline int Boss_ShadowBulletAnt_Timer = 0;
  static inline int Boss_GiantBladeLeafCutterAnt_Timer = 0;

  // Until an event can be played again.
  static inline int Event_TrainWar_Timer = 0;
  static inline int Event_UrPredator_Find_Timer = 0;
  static inline int Save_Sun_Fight_timer = 0;
  static inline int Save_Kharga_RaceCar_timer = 0;
  static inline int Save_Kharga_MechanicalTrack_RaceCar_timer = 0;
  static inline int Save_BenoliResearch_timer = 0;
  static inline int Save_BartMilitaryBase_timer = 0;
  static inline int Save_MonaPortColosseum_timer = 0;

  static inline int Save_FogGame_PlantTemp = 0;             // growth steps the fog plant has earned
  static inline int Save_FogGame_Plant_timer = 0;           // until its next
  static inline int IsTankTrailer_timer = 0;                // until the towed vehicle arrives
  static inline int ChuanzhenNeedReserve_timer = 0;         // the fax's backup power, full at 1000
  static inline std::array<int, 13> Ship_AutoBack_timer{};  // until ship 1 to 12 is home
  static inline int Items_Ice_timer = 0;                    // until the ice melts
  static inline int AdsWait_Finish = 0;                     // adverts watched in this window
  static inline int Save_AdsWait_timer = 0;                 // waited since the window's last
  static inline float System_TimeCheck = 0;                 // the second on the device's clock

  // Lets `timer` seconds pass, then stores every timer if asked to.
  static void EventTimer(int timer, bool Save);

  // The timer stored under this key, such as "Boss_StarAnt_Timer", for those who name one in data; null if none is.
  static int* named(std::string_view key);

  void started() override;
  void lateFrame() override;
  void destroyed() override;

 private:
  bool Game_TimeCheck_ON = false;
  float System_TimeCheck_temp = 0;  // the last second counted
};
