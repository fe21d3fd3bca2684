#pragma once
// How all pages show the same things.

#include <string>

#include "engine/engine.h"

std::string partArt(const std::string& model);           // the blank picture without one
std::string artOfInstance(const std::string& instance);  // nothing for a free slot

// Writes "3/10" into a label and fills the bar that stands below it.
void showGauge(Object& label, int value, int most);
// What a row asks for, in gold; quietly when there is nothing to pay.
void showPrice(Object& label, std::string text, bool isDue);
