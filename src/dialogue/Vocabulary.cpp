#include "dialogue/Vocabulary.h"

namespace script {
namespace {

template <class Row>
std::map<std::string_view, Row>& known() {
  static std::map<std::string_view, Row> rows;
  return rows;
}

std::vector<std::string_view>& takenTwice() {
  static std::vector<std::string_view> names;
  return names;
}

template <class Row>
const Row* findNamed(std::string_view name) {
  const auto found = known<Row>().find(name);
  return found == known<Row>().end() ? nullptr : &found->second;
}

const DataCheck check("the script's words", [](Problems& problems) {
  for (const std::string_view name : takenTwice()) problems.add(join('"', name, "\" has two meanings"));
});

}  // namespace

template <class Row>
Words<Row>::Words(std::initializer_list<Row> rows) {
  for (const Row& row : rows)
    if (!known<Row>().emplace(row.name, row).second) takenTwice().push_back(row.name);
}
template struct Words<Question>;
template struct Words<Effect>;
template struct Words<Switch>;

const Question* findQuestion(std::string_view name) { return findNamed<Question>(name); }
const Effect* findEffect(std::string_view name) { return findNamed<Effect>(name); }

bool* findFlag(std::string_view name) {
  const Switch* found = findNamed<Switch>(name);
  return found ? found->value : nullptr;
}

}  // namespace script
