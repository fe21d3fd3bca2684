#pragma once
// The stores in memory, as the save file sees them.
#include <array>
#include <variant>

#include "engine/store.h"
#include "engine/world_state.h"

namespace engine {

struct Store::Table {
  using Value = std::variant<std::monostate, int, float, std::string>;  // an erased key keeps its entry and its row
  struct Entry {
    Value value;
    std::int64_t row = 0;
    std::uint64_t check = 0;  // of its row on the disk; 0 while it has none
    bool changed = false;
  };
  TextMap<Entry> entries;
  std::vector<TextMap<Entry>::pointer> changed;
  std::int64_t lastRow = 0;

  const Value& read(std::string_view key) const {
    static const Value absent;
    const auto found = entries.find(key);
    return found == entries.end() ? absent : found->second.value;
  }

  void write(std::string_view key, Value value) {
    auto found = entries.find(key);
    if (found == entries.end()) found = entries.emplace(key, Entry{.row = ++lastRow}).first;
    found->second.value = std::move(value);
    if (!std::exchange(found->second.changed, true)) changed.push_back(&*found);
  }
};

using StoreTables = std::array<Store::Table, 2>;  // plain, protected
StoreTables& storeTables();

}  // namespace engine
