#pragma once
// The words of the script's language. Questions.cpp and Effects.cpp hold the common ones; whoever owns a part of the
// game adds the words for it in his own source file:
//   const script::Effects words{{"startRace", {script::Kind::Number}, [](const script::Call& c) { ... }}};

#include <initializer_list>

#include "dialogue/Expression.h"

namespace script {

// A request or switch of a component, for `flag`, `raise` and `lower`.
struct Switch {
  std::string_view name;
  bool* value;
};

// While the program starts, it adds its rows to the language. The validator reports a name that is taken twice.
template <class Row>
struct Words {
  Words(std::initializer_list<Row> rows);
};
using Questions = Words<Question>;
using Effects = Words<Effect>;
using Flags = Words<Switch>;

// Each gives null for a name it does not know.
const Question* findQuestion(std::string_view name);
const Effect* findEffect(std::string_view name);
bool* findFlag(std::string_view name);

}  // namespace script
