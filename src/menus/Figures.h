#pragma once
// How all pages show the same things.

#include <string>

#include "engine/engine.h"

std::string partArt(const std::string& model);           // the blank picture without one
std::string artOfInstance(const std::string& instance);  // nothing for a free slot
std::string gradeArt(const std::string& model);          // its badge, if its grade has one

// A part's description: what it is on one line, and all that it does on a second.
std::string inTwoLines(const std::string& tip);

// Writes "3/10" into a label and fills the bar that stands below it.
void showGauge(Object& label, int value, int most);
// What a row asks for, in gold; quietly when there is nothing to pay, and in red when the player cannot.
void showPrice(Object& label, std::string text, bool isDue, bool canPay = true);

inline constexpr Color kLackColour = Color::rgb(0xE8705A);
inline std::string inGold(std::int64_t price) { return join(price, " 金币"); }
// A price in gold; below 1 there is none yet.
void showCost(Object& label, std::int64_t gold);
