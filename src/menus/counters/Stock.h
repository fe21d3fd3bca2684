#pragma once
// What shops and prize lists share. A ware is the id of an item or of a part model.

#include <map>
#include <string>
#include <vector>

#include "core/Game.h"

bool isWare(const std::string& id);  // by the tables, for checks of data
std::string nameOfWare(const std::string& id);

// Fills a row that extends shop_row or ware_row.
void showWare(Object& row, const std::string& id, const std::string& price);

// Gives a part, or so many of an item. Without room for all of it, it says so and gives nothing.
bool handOver(const std::string& id, int count = 1);

// What a counter offers, town by town.
template <class Offer>
struct Stock {
  static constexpr const char* kElsewhere = "elsewhere";  // stands for every area that is not named

  std::map<std::string, std::vector<Offer>> byArea;

  const std::vector<Offer>& here() const {
    return byArea.at(byArea.contains(Game::TagScene_ID) ? Game::TagScene_ID : kElsewhere);
  }

  void check(Problems& problems, auto isKnown) const {
    problems.require(byArea.contains(kElsewhere), "there is no stock for the other towns");
    for (const auto& [area, offers] : byArea)
      for (std::size_t i = 0; i < offers.size(); ++i)
        problems.require(isKnown(offers[i]), join("offer ", i + 1, " of ", area, " is in no catalogue"));
  }
};
