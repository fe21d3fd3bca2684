#pragma once
// The words of the script's language. Whatever a conversation needs beyond them becomes one more row of the tables in
// Questions.cpp and Effects.cpp.

#include "dialogue/Expression.h"

namespace script {

// Each gives null for a name it does not know.
const Question* findQuestion(std::string_view name);
const Effect* findEffect(std::string_view name);
bool* findFlag(std::string_view name);  // a request or switch of another component

template <class Row>
const Row* findNamed(const std::vector<Row>& rows, std::string_view name) {
  for (const Row& row : rows)
    if (row.name == name) return &row;
  return nullptr;
}

}  // namespace script
