#pragma once
// The two popups that show the figures of a tank part.

#include <string>

#include "engine/engine.h"

// The sheet of a model as the catalogue has it, or, given an instance, as that owned part stands now.
std::string partSheet(const std::string& model, const std::string& instance = "");

void fillOwnedPart(Object& panel);  // when UI_All::Panel_3Jqv_WeaponView_ReTurn asks for it
void showCatalogueEntry(Object& panel);
