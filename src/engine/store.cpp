/*
 * Gives typed access to two in-memory tables of values. The getters convert between int and float
 * or fall back to the caller's default, and the setters compare before they write, so that only
 * real changes join the table's list of changed entries. An erased key stays in its table as an
 * empty value, which has() and keys() treat as absent.
 */
#include "engine/store.h"

#include <algorithm>
#include <bit>

#include "engine/store_state.h"

namespace engine {

StoreTables& storeTables() {
  // Never destroyed, so code that runs during program exit can still reach the tables.
  static auto& both = *new StoreTables;
  return both;
}

int Store::getInt(std::string_view key, int absent) const {
  const Table::Value& value = table_.read(key);
  if (const auto* whole = std::get_if<int>(&value)) return *whole;
  const auto* number = std::get_if<float>(&value);
  return number ? toInt(*number) : absent;
}

float Store::getFloat(std::string_view key, float absent) const {
  const Table::Value& value = table_.read(key);
  if (const auto* number = std::get_if<float>(&value)) return *number;
  const auto* whole = std::get_if<int>(&value);
  return whole ? float(*whole) : absent;
}

std::string Store::getText(std::string_view key, std::string_view absent) const {
  const auto* text = std::get_if<std::string>(&table_.read(key));
  return text ? *text : std::string(absent);
}

bool Store::has(std::string_view key) const { return table_.read(key).index() != 0; }
bool Store::holdsText(std::string_view key) const { return std::holds_alternative<std::string>(table_.read(key)); }

void Store::setInt(std::string_view key, int value) {
  // A key that holds the float 3 is rewritten by the int 3, since the type counts too.
  if (const auto* old = std::get_if<int>(&table_.read(key)); !old || *old != value) table_.write(key, value);
}

void Store::setFloat(std::string_view key, float value) {
  const auto* old = std::get_if<float>(&table_.read(key));
  // Comparing bits keeps 0 and -0 apart, and a stored NaN equals itself instead of being written
  // again each time.
  if (!old || std::bit_cast<int>(*old) != std::bit_cast<int>(value)) table_.write(key, value);
}

void Store::setText(std::string_view key, std::string_view value) {
  const auto* old = std::get_if<std::string>(&table_.read(key));
  if (!old || *old != value) table_.write(key, std::string(value));
}

int Store::add(std::string_view key, int more) {
  // The sum is taken in 64 bits, so it cannot overflow before it is clamped.
  const int sum = clampCount(std::int64_t(getInt(key)) + more);
  setInt(key, sum);
  return sum;
}

void Store::erase(std::string_view key) {
  // Without the test, erasing an unknown key would create an entry and use up a row.
  if (has(key)) table_.write(key, {});
}

void Store::clear() {
  for (const std::string& key : keys()) erase(key);
}

std::vector<std::string> Store::keys() const {
  std::vector<std::string> all;
  for (const auto& [key, entry] : table_.entries)
    if (entry.value.index() != 0) all.push_back(key);
  std::ranges::sort(all);
  return all;
}

Store& plain() {
  static Store store(storeTables()[0]);
  return store;
}

Store& secure() {
  static Store store(storeTables()[1]);
  return store;
}

}  // namespace engine
