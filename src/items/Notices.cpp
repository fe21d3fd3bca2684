#include "items/Notices.h"

#include "hud/UI_All.h"
#include "hud/UI_fire.h"

namespace notice {

void warn(const std::string& text) { UI_All::Tip(UI_All::Color_Red + text); }

void refuse(const std::string& text) {
  warn(text);
  UI_fire::Say_error_on = true;
}

void lacksGold(std::int64_t missing) { refuse(join("条件不足\n缺少 ", missing, "金币")); }

std::string goldGained(std::int64_t amount) {
  return join(UI_All::Color_White, "获得", UI_All::Color_Yellow, "金币", UI_All::Color_White, " × ", amount);
}

void floatAt(const std::string& text, Vec2 place) { UI_fire::Tip(UI_fire::Color_White, text, place, 2); }

}  // namespace notice
