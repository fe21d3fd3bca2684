#include "save/Value.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>
#include <utility>

#include "engine/codec.h"
#include "engine/engine.h"
#include "save/SaveMembers.h"

namespace {

using Entry = SaveMember::Entry;

std::optional<std::size_t> positionOf(std::string_view name) {
  static const auto positions = [] {
    std::unordered_map<std::string_view, std::size_t> all;
    for (const SaveMember& member : saveMembers()) all.emplace(member.name, all.size());
    return all;
  }();
  const auto found = positions.find(name);
  return found == positions.end() ? std::nullopt : std::optional(found->second);
}

Scalar defaultOf(const SaveMember& member, const Entry& entry, const Value& record) {
  return member.dependentDefault ? member.dependentDefault(record, entry.index) : entry.absent;
}

bool isCarried(const SaveMember& member, const Entry& entry, const Value& record) {
  return !member.isCarried || member.isCarried(record, entry.index);
}

Scalar read(const Store& store, const std::string& key, const Scalar& absent) {
  if (const int* whole = std::get_if<int>(&absent)) return store.getInt(key, *whole);
  if (const auto* text = std::get_if<std::string>(&absent)) return store.getText(key, *text);
  const float number = store.getFloat(key, std::get<float>(absent));
  return std::isfinite(number) ? number : absent;  // JSON has no word for the others
}

void write(Store& store, const std::string& key, const Scalar& value) {
  if (const int* whole = std::get_if<int>(&value)) return store.setInt(key, *whole);
  if (const float* number = std::get_if<float>(&value)) return store.setFloat(key, *number);
  store.setText(key, std::get<std::string>(value));
}

Node nodeOf(const Scalar& value) {
  Node node{.kind = Node::Kind::Scalar, .quoted = std::holds_alternative<std::string>(value)};
  node.text = std::visit([](const auto& held) { return join(held); }, value);
  if (std::holds_alternative<float>(value) && node.text.find('.') == node.text.npos) node.text += ".0";
  return node;
}

// `value` keeps its type.
bool take(const Node& node, Scalar& value) {
  if (!node.isScalar() || node.quoted != std::holds_alternative<std::string>(value)) return false;
  const auto keep = [&](const auto& given) {
    if (given) value = *given;
    return given.has_value();
  };
  if (node.quoted) return keep(std::optional(node.text));
  return std::holds_alternative<int>(value) ? keep(parseInt(node.text)) : keep(parseFloat(node.text));
}

bool takeAll(const Node& node, const SaveMember& member, std::vector<Scalar>& values) {
  if (member.length == 0) return take(node, values[0]);
  if (!node.isList() || node.items.size() != values.size()) return false;
  for (std::size_t index = 0; index < values.size(); ++index)
    if (!take(node.items[index], values[index])) return false;
  return true;
}

}  // namespace

Value::Value() {
  for (const SaveMember& member : saveMembers()) values.emplace_back(std::max(member.length, 1), member.rule.blank);
}

const std::vector<Scalar>& Value::all(std::string_view member) const { return values[positionOf(member).value()]; }

void Value::blankWhatIsNotCarried() {
  for (auto held = values.begin(); const SaveMember& member : saveMembers()) {
    auto entry = member.entries.begin();
    for (int index = 0; index < std::ssize(*held); ++index) {
      const bool hasKey = entry != member.entries.end() && entry->index == index;
      if (!hasKey || !isCarried(member, *entry++, *this)) (*held)[index] = member.rule.blank;
    }
    ++held;
  }
}

Value Value::fromStores() {
  Value record;
  for (auto held = record.values.begin(); const SaveMember& member : saveMembers()) {
    for (const Entry& entry : member.entries)
      (*held)[entry.index] = member.exportAs ? member.exportAs(entry.key)
                                             : read(*member.store, entry.key, defaultOf(member, entry, record));
    ++held;
  }
  record.blankWhatIsNotCarried();
  return record;
}

std::optional<Value> Value::fromJson(std::string_view text) {
  const std::optional<Node> object = parseJson(text);
  if (!object || !object->isMap()) return std::nullopt;
  std::vector<const Node*> given(saveMembers().size());
  for (const Node& node : object->items) {
    const std::optional<std::size_t> position = positionOf(node.key);
    if (!position || std::exchange(given[*position], &node)) return std::nullopt;
  }

  Value record;
  for (std::size_t position = 0; position < given.size(); ++position) {
    const SaveMember& member = saveMembers()[position];
    std::vector<Scalar>& held = record.values[position];
    if (!given[position])
      for (const Entry& entry : member.entries) held[entry.index] = defaultOf(member, entry, record);
    else if (!takeAll(*given[position], member, held))
      return std::nullopt;
  }
  record.blankWhatIsNotCarried();
  return record;
}

std::string Value::toJson() const {
  Node object{.kind = Node::Kind::Map};
  for (auto held = values.begin(); const SaveMember& member : saveMembers()) {
    Node& node = object.items.emplace_back(member.length == 0 ? nodeOf(held->front()) : Node{.kind = Node::Kind::List});
    node.key = member.name;
    for (int index = 0; index < member.length; ++index) node.items.push_back(nodeOf((*held)[index]));
    ++held;
  }
  return writeJson(object, true);
}

std::string Value::flaw() const {
  for (auto held = values.begin(); const SaveMember& member : saveMembers()) {
    for (const Entry& entry : member.entries) {
      const Scalar& value = (*held)[entry.index];
      if ((value == entry.absent && !member.isRequired) || !isCarried(member, entry, *this)) continue;
      if (!member.rule.allows(value))
        return member.length == 0 ? member.name : join(member.name, '[', entry.index, ']');
    }
    ++held;
  }
  return {};
}

void Value::writeToStores() const {
  for (auto held = values.begin(); const SaveMember& member : saveMembers()) {
    for (const Entry& entry : member.entries) {
      if (!isCarried(member, entry, *this)) continue;
      const Scalar& value = (*held)[entry.index];
      member.importAs ? member.importAs(*this, entry, value) : write(*member.store, entry.key, value);
    }
    ++held;
  }
}
