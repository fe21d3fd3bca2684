#pragma once
// A data file in memory, and what is said when it is wrong.
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct DataError : std::runtime_error {
  using runtime_error::runtime_error;
};

struct Node {
  enum class Kind { Nothing, Scalar, List, Map };

  Kind kind = Kind::Nothing;
  bool quoted = false;
  int line = 0;
  const std::string* file = nullptr;
  std::string key;          // its name, when it stands in a map
  std::string text;         // of a scalar
  std::vector<Node> items;  // of a list or map, in the order of the file

  bool isScalar() const { return kind == Kind::Scalar; }
  bool isList() const { return kind == Kind::List; }
  bool isMap() const { return kind == Kind::Map; }
  const Node* find(std::string_view name) const;
  std::string where() const;  // "data/units/ant.yaml:12"
  [[noreturn]] void fail(const std::string& problem) const;
};

Node parseYaml(const std::string& text, const std::string& fileName);

}  // namespace engine
