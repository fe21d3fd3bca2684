// The date after the great destruction, the night and the tide.
#include <algorithm>

#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "engine/draw/sprite.h"
#include "hud/UI_All.h"

namespace {

constexpr int kDawn = 6, kLastHourOfDay = 18;

bool isNightHour(int hour) { return hour < kDawn || hour > kLastHourOfDay; }

}  // namespace

void Game::keepCalendar() {
  const std::int64_t minutes = std::max<std::int64_t>(0, std::int64_t(Game_EventTimer::Game_DateTimer) + Game_date_add);
  Game_date_minute = int(minutes % 60);
  Game_date_hour = int(minutes / 60 % 24);
  Game_date_day = int(minutes / 1440 % 30) + 1;
  Game_date_month = int(minutes / 43200 % 12) + 1;
  Game_date_year = int(minutes / 518400);
  if (!IsInDream_on) keepNight();

  Game_date = join(UI_All::Color_White, "大破坏后: ", UI_All::Color_Yellow, Game_date_year, "年",
                   padded(Game_date_month, 2), "月", padded(Game_date_day, 2), "日  ", padded(Game_date_hour, 2), ":",
                   padded(Game_date_minute, 2), UI_All::Color_Blue, " [", InNight_text, "]");

  Color& overlay = InNight_heidi->get<Sprite>().colour;
  overlay = {1, 1, 1, moveToward(overlay.a, InNight_alpha, frameTime())};
}

void Game::keepNight() {
  const int hour = Game_date_hour;
  InNight_on = isNightHour(hour);
  InNight_text = InNight_on ? "夜晚" : "白天";

  // The lamps of a safe zone burn until midnight.
  const bool smallHours = hour < kDawn;
  if (InSide_on || !InNight_on)
    InNight_alpha = 0;
  else if (smallHours)
    InNight_alpha = 0.5f - float(hour) / 12;
  else
    InNight_alpha = Safe_on ? 0 : float(hour - kLastHourOfDay) / 6 * 0.5f;

  if (smallHours && !RollValue_ReTurn) Roll();
  RollValue_ReTurn = smallHours;
}

// High tide comes by day in the middle of the month, and by night round its turn.
void Game::decideTide() {
  if (TagScene_ID.empty() || TagScene_ID == TagScene_ID_Before) return;
  TagScene_ID_Before = TagScene_ID;
  const bool midMonth = Game_date_day >= 6 && Game_date_day <= 23;
  Seaside_on = midMonth != isNightHour(Game_date_hour);
}
