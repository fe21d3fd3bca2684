#include "dialogue/Shapes.h"

#include <algorithm>
#include <cctype>
#include <set>

namespace script {
namespace {

constexpr int kDeepestNesting = 8;

const Node& shapeNamed(const Node& name) {
  static const std::vector<std::string> files = dataFilesIn("dialogue/shapes");
  const Node* found = nullptr;
  for (const std::string& file : files)
    if (const Node* shape = dataFile("dialogue/shapes/" + file).find(name.text))
      if (std::exchange(found, shape)) shape->fail(join("the shape \"", name.text, "\" is there twice"));
  if (!found) name.fail(join("there is no shape \"", name.text, '"'));
  return *found;
}

// One use of a shape.
class Filling {
 public:
  explicit Filling(const Node& use) : use_(use), shape_(shapeNamed(*use.find("shape"))) {}

  Node result() {
    Node body = shape_;
    std::erase_if(body.items, [](const Node& entry) { return entry.key == "defaults"; });
    fill(body);
    for (const Node& given : use_.items)
      if (!used_.contains(given.key)) given.fail(join("the shape has no parameter \"", given.key, '"'));
    body.key = use_.key;
    return body;
  }

 private:
  const Node &use_, &shape_;
  std::set<std::string> used_{"shape"};

  // A name is letters only, so that "Apc_$who_on" needs no brackets.
  static std::string nameAt(std::string_view text) {
    const auto end = std::ranges::find_if_not(text, [](unsigned char c) { return std::isalpha(c); });
    return {text.begin(), end};
  }

  const Node& parameter(const std::string& name) {
    used_.insert(name);
    const Node *given = use_.find(name), *defaults = shape_.find("defaults");
    if (!given && defaults) given = defaults->find(name);
    if (!given) use_.fail(join("the shape needs \"", name, '"'));
    return *given;
  }

  void fill(std::string& text) {
    for (std::size_t at = 0; (at = text.find('$', at)) != text.npos;) {
      const std::string name = nameAt(std::string_view(text).substr(at + 1));
      const Node& value = parameter(name);
      if (!value.isScalar()) value.fail(join('"', name, "\" stands in a text, so it must be a text or a number"));
      text.replace(at, name.size() + 1, value.text);
      at += value.text.size();
    }
  }

  void fill(Node& node) {
    fill(node.key);
    if (node.text.starts_with('$') && node.text.substr(1) == nameAt(node.text.substr(1))) {
      Node value = parameter(node.text.substr(1));
      value.key = node.key;
      node = std::move(value);
      return;
    }
    fill(node.text);
    for (Node& item : node.items) fill(item);
  }
};

void fillShapes(Node& node, int depth) {
  while (node.isMap() && node.find("shape")) {
    if (++depth > kDeepestNesting) node.fail("a shape is made of itself");
    node = Filling(node).result();
  }
  for (Node& item : node.items) fillShapes(item, depth);
}

}  // namespace

Node withShapesFilled(const Node& node) {
  Node filled = node;
  fillShapes(filled, 0);
  return filled;
}

}  // namespace script
