#include "core/Game_EventTimer.h"

#include <algorithm>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "engine/platform.h"
#include "hud/UI_fire.h"
#include "menus/counters/UI_2Jqv_TankTrailer.h"
#include "party/Game_Team.h"

COMPONENT(Game_EventTimer);

namespace {

using Clock = Game_EventTimer;

constexpr int kFogStep = 600, kFullFax = 1000;

struct Timer {
  const char* key;
  int& value;
};

#define TIMER(name) \
  Timer { #name, Clock::name }
// These run down while they are above 0, and may end below it.
const Timer kCountdowns[] = {
    TIMER(Boss_StarAnt_Timer),
    TIMER(Boss_StoneRover_Timer),
    TIMER(Boss_DesertCrocodile_Timer),
    TIMER(Boss_DeathTruck_Timer),
    TIMER(Boss_MachineCrab_Timer),
    TIMER(Boss_RageTank_Timer),
    TIMER(Boss_GarbageLord_Timer),
    TIMER(Boss_Amoeba_Timer),
    TIMER(Boss_GeminiShark_Timer),
    TIMER(Boss_Ufo_Timer),
    TIMER(Boss_SandWorm_Timer),
    TIMER(Boss_BatteryTyrannosaurus_Timer),
    TIMER(Boss_WarshipBrontosaurus_Timer),
    TIMER(Boss_BurstDrill_Timer),
    TIMER(Boss_RageMammothKing_Timer),
    TIMER(Boss_ReformMammothQueen_Timer),
    TIMER(Boss_SnowMonsterKing_Timer),
    TIMER(Boss_ThunderstormMeteorologicalCloud_Timer),
    TIMER(Boss_WaterGhost_Timer),
    TIMER(Boss_Artillery_Timer),
    TIMER(Boss_Mouse_Timer),
    TIMER(Boss_Nilotes_Timer),
    TIMER(Boss_Apostle11_Timer),
    TIMER(Boss_KingCobra_Timer),
    TIMER(Event_TrainWar_Timer),
    TIMER(Event_UrPredator_Find_Timer),
    TIMER(Save_Sun_Fight_timer),
    TIMER(Save_Kharga_RaceCar_timer),
    TIMER(Save_Kharga_MechanicalTrack_RaceCar_timer),
    TIMER(Save_BenoliResearch_timer),
    TIMER(Save_BartMilitaryBase_timer),
    TIMER(Save_MonaPortColosseum_timer),
    TIMER(Items_Ice_timer),
};
const Timer kWithOwnRules[] = {
    TIMER(Boss_Apostle9_Timer),
    TIMER(Boss_Apostle9_eyes_Timer),
    TIMER(Boss_CarlaAntQueen_Timer),
    TIMER(Boss_BurstBombAnt_Timer),
    TIMER(Boss_ShadowBulletAnt_Timer),
    TIMER(Boss_GiantBladeLeafCutterAnt_Timer),
    TIMER(Save_FogGame_PlantTemp),
    TIMER(Save_FogGame_Plant_timer),
    TIMER(IsTankTrailer_timer),
    TIMER(ChuanzhenNeedReserve_timer),
    TIMER(AdsWait_Finish),
    TIMER(Save_AdsWait_timer),
};
#undef TIMER

template <class Call>
void eachStoredTimer(Call call) {
  for (const Timer& timer : kCountdowns) call(timer.key, timer.value);
  for (const Timer& timer : kWithOwnRules) call(timer.key, timer.value);
  for (int ship = 1; ship < Game::kShipSlots; ++ship)
    call(join("Ship", ship, "_AutoBack_timer"), Clock::Ship_AutoBack_timer[ship]);
}

// A timer stops where an import would refuse it; one that was stored beyond that goes no further.
void add(int& timer, int seconds, int most = kMostCount) {
  timer = clamp(toInt(double(timer) + seconds), std::min(timer, -most), std::max(timer, most));
}

void countDown(int& timer, int seconds) {
  if (timer > 0) add(timer, -seconds);
}

void countCompanionRepairs(int seconds) {
  for (int slot = 1; slot <= 3; ++slot) {
    if (!Game_Team::Apc[slot]) continue;
    const std::string key = join("Apc_", Game_Team::Apc[slot]->get<RoleAttributes>().ID, "_TankRepTimer");
    if (const int left = plain().getInt(key); left >= 1) plain().setInt(key, left - seconds);
  }
}

void countApostle(int seconds) {
  if (Clock::Boss_Apostle9_Timer < 1) return add(Clock::Boss_Apostle9_eyes_Timer, -seconds);
  add(Clock::Boss_Apostle9_Timer, -seconds);
  Clock::Boss_Apostle9_eyes_Timer = 0;
}

void countAntNest(int seconds) {
  if (Clock::Boss_CarlaAntQueen_Timer <= 0) return;
  add(Clock::Boss_CarlaAntQueen_Timer, -seconds);
  for (int* general : {&Clock::Boss_BurstBombAnt_Timer, &Clock::Boss_ShadowBulletAnt_Timer,
                       &Clock::Boss_GiantBladeLeafCutterAnt_Timer}) {
    add(*general, -seconds);
    if (Clock::Boss_CarlaAntQueen_Timer < 1) *general = 0;
  }
}

void growFogPlant(int seconds) {
  if (seconds > kFogStep) {
    add(Clock::Save_FogGame_PlantTemp, seconds / kFogStep);
  } else if (Clock::Save_FogGame_Plant_timer < 1) {
    Clock::Save_FogGame_Plant_timer = kFogStep;
    add(Clock::Save_FogGame_PlantTemp, 1);
  } else {
    add(Clock::Save_FogGame_Plant_timer, -seconds);
  }
}

void countTow(int seconds) {
  if (Clock::IsTankTrailer_timer > 0)
    add(Clock::IsTankTrailer_timer, -seconds);
  else if (plain().getInt("TankTrailer_OutDianID") != 0)
    UI_2Jqv_TankTrailer::TankTrailer_Over = true;
}

// The play time and the advert pause count the player's own seconds: a night's sleep is one of them.
void countPlayedSecond() {
  add(Clock::Game_timer, 1, Clock::kLongestPlay);
  if (Clock::AdsWait_Finish < Clock::kAdvertsInWindow) return;
  add(Clock::Save_AdsWait_timer, 1);
  if (Clock::Save_AdsWait_timer >= Clock::kAdvertPause) Clock::Save_AdsWait_timer = Clock::AdsWait_Finish = 0;
}

void advance(int seconds) {
  countPlayedSecond();
  if (!Game::IsInDream_on) add(Clock::Game_DateTimer, seconds);
  countCompanionRepairs(seconds);
  for (const Timer& timer : kCountdowns) countDown(timer.value, seconds);
  for (int& ship : Clock::Ship_AutoBack_timer) countDown(ship, seconds);
  countApostle(seconds);
  countAntNest(seconds);
  growFogPlant(seconds);
  countTow(seconds);
  if (int& fax = Clock::ChuanzhenNeedReserve_timer; fax < kFullFax) fax = clamp(fax + seconds, 0, kFullFax);
}

void storeAll() {
  // The days before the hunter has a name do not count.
  if (Clock::Game_timer > 0 && !secure().getText("Name").empty()) {
    secure().setInt("Game_timer", Clock::Game_timer);
    plain().setInt("Game_DateTimer", Clock::Game_DateTimer);
  }
  eachStoredTimer([](std::string_view key, int value) { plain().setInt(key, value); });
}

}  // namespace

void Game_EventTimer::EventTimer(int timer, bool Save) {
  if (timer != 0) advance(timer);
  if (Save) storeAll();
}

int* Game_EventTimer::named(std::string_view key) {
  int* found = nullptr;
  eachStoredTimer([&](std::string_view name, int& value) {
    if (name == key) found = &value;
  });
  return found;
}

void Game_EventTimer::started() {
  Game_timer = secure().getInt("Game_timer");
  Game_DateTimer = plain().getInt("Game_DateTimer", plain().getInt("Game_timer"));
  eachStoredTimer([](std::string_view key, int& value) { value = plain().getInt(key); });
}

// The world's clock stands still behind the menu; the player's does not.
void Game_EventTimer::lateFrame() {
  System_TimeCheck = float(platform::now().second);
  if (Game_TimeCheck_ON && UI_fire::UI_open) {
    if (std::exchange(System_TimeCheck_temp, System_TimeCheck) == System_TimeCheck) return;
    countPlayedSecond();
    storeAll();
  } else if (System_TimeCheck != 0) {
    Game_TimeCheck_ON = true;
  }
}

void Game_EventTimer::destroyed() {
  if (hasStarted()) storeAll();
}
