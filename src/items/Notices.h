#pragma once

#include <cstdint>
#include <string>

#include "engine/engine.h"

// How the bag, the storage and the pickups speak to the player.
namespace notice {

inline const std::string kCannotUse = "无法使用";
inline const std::string kInFight = "战斗中，不要分心";
inline const std::string kTooFar = "距离太远";

void warn(const std::string& text);    // a red line in the tip popup
void refuse(const std::string& text);  // the same with the error sound
void lacksGold(std::int64_t missing);
std::string goldGained(std::int64_t amount);  // the line for it

void floatAt(const std::string& text, Vec2 place);  // white, in the world

}  // namespace notice
