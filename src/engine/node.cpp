#include "engine/node.h"

#include <yaml-cpp/eventhandler.h>
#include <yaml-cpp/yaml.h>

#include <map>
#include <mutex>
#include <set>
#include <sstream>

#include "engine/texts.h"

namespace engine {
namespace {

// Builds nodes straight from the parser's events, which is several times faster than its own document.
class Builder final : public YAML::EventHandler {
 public:
  explicit Builder(const std::string* file) : file_(file) { result.file = file, result.line = 1; }
  Node result;

 private:
  struct Open {
    Node node;
    YAML::anchor_t anchor;
    bool hasKey = false;
    Node key;
  };

  Node begin(Node::Kind kind, const YAML::Mark& mark) const {
    return {.kind = kind, .line = mark.line + 1, .file = file_};
  }

  void finish(Node node, YAML::anchor_t anchor) {
    if (anchor) anchors_[anchor] = node;
    if (open_.empty()) {
      result = std::move(node);
      return;
    }
    Open& outer = open_.back();
    if (outer.node.isMap()) {
      outer.hasKey = !outer.hasKey;
      if (outer.hasKey) {
        if (!node.isScalar()) node.fail("expected a name");
        if (outer.node.find(node.text)) node.fail(join('"', node.text, "\" stands here twice"));
        outer.key = std::move(node);
        return;
      }
      node.key = std::move(outer.key.text);
      node.line = outer.key.line;
    }
    outer.node.items.push_back(std::move(node));
  }

  void close() {
    Open done = std::move(open_.back());
    open_.pop_back();
    finish(std::move(done.node), done.anchor);
  }

  void OnDocumentStart(const YAML::Mark&) override {}
  void OnDocumentEnd() override {}
  void OnNull(const YAML::Mark& mark, YAML::anchor_t anchor) override {
    finish(begin(Node::Kind::Nothing, mark), anchor);
  }
  void OnAlias(const YAML::Mark&, YAML::anchor_t anchor) override { finish(anchors_[anchor], 0); }
  void OnScalar(const YAML::Mark& mark, const std::string& tag, YAML::anchor_t anchor,
                const std::string& value) override {
    Node node = begin(Node::Kind::Scalar, mark);
    node.text = value;
    node.quoted = tag == "!";
    finish(std::move(node), anchor);
  }
  void OnSequenceStart(const YAML::Mark& mark, const std::string&, YAML::anchor_t anchor,
                       YAML::EmitterStyle::value) override {
    open_.push_back({begin(Node::Kind::List, mark), anchor});
  }
  void OnMapStart(const YAML::Mark& mark, const std::string&, YAML::anchor_t anchor,
                  YAML::EmitterStyle::value) override {
    open_.push_back({begin(Node::Kind::Map, mark), anchor});
  }
  void OnSequenceEnd() override { close(); }
  void OnMapEnd() override { close(); }

  const std::string* file_;
  std::vector<Open> open_;
  std::map<YAML::anchor_t, Node> anchors_;
};

const std::string* lastingName(const std::string& name) {
  static std::mutex mutex;
  static auto& names = *new std::set<std::string>;
  const std::lock_guard lock(mutex);
  return &*names.insert(name).first;
}

}  // namespace

const Node* Node::find(std::string_view name) const {
  if (isMap())
    for (const Node& item : items)
      if (item.key == name) return &item;
  return nullptr;
}

std::string Node::where() const { return file ? join(*file, ':', line) : "text"; }

void Node::fail(const std::string& problem) const { throw DataError(join(where(), ": ", problem)); }

Node parseYaml(const std::string& text, const std::string& fileName) {
  Builder builder(lastingName(fileName));
  std::istringstream stream(text);
  try {
    YAML::Parser(stream).HandleNextDocument(builder);
  } catch (const YAML::Exception& error) {
    throw DataError(join(fileName, ':', error.mark.line + 1, ": ", error.msg));
  }
  return std::move(builder.result);
}

}  // namespace engine
