#pragma once

#include <string>

// What chests, caches and other gifts hand over.
namespace finds {

void giveGold(int amount);
void giveGoldInstead(int amount);  // for something else; told without colours
void disappoint(const std::string& text);

// False when the part must stay where it lies: the storage is full, or there is no vehicle to haul it.
bool givePart(const std::string& model, bool canHaul);

bool isHunterWeapon(const std::string& id);  // these two go by the tables, for checks of data
bool isPartModel(const std::string& id);

}  // namespace finds
