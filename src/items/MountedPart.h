#pragma once
// What the control system, the engine and the chassis of the own tank have in common.

#include <map>
#include <string>

#include "items/Catalogue.h"
#include "items/PartCatalogue.h"

// A table of data/tables that gives some models of one kind a bonus.
template <class Bonus>
class BonusTable {
 public:
  explicit BonusTable(const char* table) : rows(readTable<std::map<std::string, Bonus>>(table)) {}

  Bonus of(const std::string& model) const { return rows.contains(model) ? rows.at(model) : Bonus{}; }

  void check(Problems& problems, parts::Kind kind) const {
    for (const auto& [model, bonus] : rows)
      problems.require(PartCatalogue::of(kind).has(model), model + " is no model");
  }

 private:
  std::map<std::string, Bonus> rows;
};

// Shows or hides an effect that rides on the tank. `copy` is made from `source` when it is first needed.
inline void showOnTank(Object& tank, const Ref<Object>& source, Ref<Object>& copy, bool shown) {
  if (copy)
    copy->activate(shown);
  else if (shown && source)
    copy = instantiate(*source, tank.place(), tank.angle(), &tank);
}
