/*
 * Walks the fields that a record lists and does with them what mode_ says: read them from a Node
 * tree, dump them into one, copy them from another record, remap references or check them.
 * visitRecord() runs the record's list, visit() finds the node for a field, and a handler leads to
 * the walk() for its type, which may descend again. The members node_, out_, field_ and mode_
 * describe the current spot; Meanwhile sets them for one nested call. Collect has to run before
 * Copy, over the same fields in the same order.
 */
#include "engine/fields.h"

#include <charconv>
#include <utility>

#include "engine/data.h"
#include "engine/texts.h"

namespace engine {
namespace {

// Gives a variable another value until the end of the block.
template <class T>
class Meanwhile {
 public:
  // The destructor also runs when an exception passes, so the walker gets its old state back. Only
  // the variable decides T; the value is converted to it.
  Meanwhile(T& variable, std::type_identity_t<T> value) : variable_(variable), old_(std::exchange(variable, value)) {}
  ~Meanwhile() { variable_ = old_; }

 private:
  T& variable_;
  T old_;
};

// from_chars accepts no leading plus, so it is taken off here. The whole text must be used up:
// "12px" is no number, and "1.5" is no whole one.
template <class T>
bool readNumber(const Node& node, T& into) {
  std::string_view text = node.text;
  if (text.starts_with('+')) text.remove_prefix(1);
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), into);
  return node.isScalar() && error == std::errc() && end == text.data() + text.size();
}

void put(Node& node, std::string text, bool quoted = false) {
  node.kind = Node::Kind::Scalar;
  node.text = std::move(text);
  node.quoted = quoted;
}

}  // namespace

void Fields::fail(const std::string& problem) const {
  node_->fail(join(subject_, subject_.empty() ? "" : ": ", field_ ? field_ : "", field_ ? ": " : "", problem));
}

void Fields::visit(const char* name, void* value, Handler handler, bool required) {
  switch (mode_) {
    // Notes the address alone; Copy later takes the addresses in the same order through next_.
    case Mode::Collect: sources_.push_back(value); return;
    case Mode::Copy: {
      const Meanwhile inside(mode_, Mode::Remap);  // what lies within came along with the assignment
      return handler(*this, value, sources_.at(next_++));
    }
    case Mode::Remap: return handler(*this, value, nullptr);
    case Mode::Check: {
      const Meanwhile field(field_, name ? name : field_);
      return handler(*this, value, nullptr);
    }
    case Mode::Dump: return name ? visitEntry(name, value, handler) : handler(*this, value, nullptr);
    case Mode::Read: break;
  }
  if (!name) {
    // A field without a name reads the record's entire node, so visitRecord() must skip its checks
    // for leftover entries.
    record_->whole = true;
    return handler(*this, value, nullptr);
  }
  // Fields count by their order in the list, even when absent from the node. Thus [3, 4] fills the
  // first two, a single value fills the first, and a map goes by name. Reordering a record's
  // fields changes what such lists mean.
  const std::size_t position = record_->position++;
  const Node* given = node_->find(name);
  if (node_->isList() && position < node_->items.size()) given = &node_->items[position];
  if (node_->isScalar() && position == 0) given = node_;
  const Meanwhile field(field_, name);
  if (!given) {
    if (required) fail("is missing");
    return;
  }
  // The difference of the pointers is the entry's index in the map; entries left unmarked are
  // reported by visitRecord().
  if (node_->isMap()) record_->understood[given - node_->items.data()] = true;
  const Meanwhile inner(node_, given);
  handler(*this, value, nullptr);
}

void Fields::visitRecord(void* record, void (*list)(void*, Fields&)) {
  if (mode_ == Mode::Dump) out_->kind = Node::Kind::Map;
  if (!reading()) return list(record, *this);

  // Taken away for the walk below, so that records nested in this one don't accept "enabled" as
  // well.
  bool* const enabled = std::exchange(switch_, nullptr);
  Record state{.understood = std::vector<bool>(node_->items.size())};
  const Meanwhile current(record_, &state);
  list(record, *this);
  if (state.whole) return;
  if (node_->isScalar() && state.position == 0) fail("it has no fields");
  if (node_->isList() && node_->items.size() > state.position) fail(join("at most ", state.position, " values"));
  if (!node_->isMap() || !node_->file) return;  // a save of another version may know more than we do
  for (std::size_t i = 0; i < state.understood.size(); ++i) {
    if (state.understood[i]) continue;
    const Meanwhile field(field_, node_->items[i].key.c_str());
    const Meanwhile inner(node_, &node_->items[i]);
    if (!enabled || node_->key != "enabled") fail("no such field");
    walk(*enabled);
  }
}

// Returns how many items the caller must make room for. In reading, a single value counts as a
// list of one and an absent value as none; visitItem() then uses the node itself as that item.
std::size_t Fields::beginList(std::size_t size, std::size_t most) {
  if (mode_ == Mode::Dump) out_->kind = Node::Kind::List;
  if (!reading()) return size;
  const std::size_t given = node_->isList() ? node_->items.size() : node_->kind != Node::Kind::Nothing;
  if (given > most) fail(join("at most ", most, " values"));
  return given;
}

void Fields::visitItem(std::size_t index, void* value, Handler handler) {
  const Meanwhile inner(node_, reading() && node_->isList() ? &node_->items[index] : node_);
  // The pointer to the new item holds until the next one is appended to the same list, and by then
  // this call has put out_ back.
  const Meanwhile out(out_, mode_ == Mode::Dump ? &out_->items.emplace_back() : out_);
  handler(*this, value, nullptr);
}

void Fields::visitEntry(const std::string& key, void* value, Handler handler) {
  const Meanwhile inner(node_, reading() ? node_->find(key) : node_);
  const Meanwhile out(out_, mode_ == Mode::Dump ? &out_->items.emplace_back(Node{.key = key}) : out_);
  if (mode_ == Mode::Dump) out_->kind = Node::Kind::Map;  // until the value says what it is
  handler(*this, value, nullptr);
}

std::vector<std::string> Fields::keysToRead() {
  if (node_->isList() || node_->isScalar()) fail("expected names with values");
  std::vector<std::string> keys;
  for (const Node& item : node_->items) keys.push_back(item.key);
  return keys;
}

void Fields::readKey(const std::string& text, int& key) const {
  const std::optional<int> number = parseInt(text);
  if (!number) fail(join("expected a whole number in place of \"", text, '"'));
  key = *number;
}

void Fields::walk(bool& value) {
  if (mode_ == Mode::Dump) put(*out_, value ? "true" : "false");
  if (!reading()) return;
  if (node_->text != "true" && node_->text != "false") fail("expected true or false");
  value = node_->text == "true";
}

void Fields::walk(int& value) {
  if (mode_ == Mode::Dump) put(*out_, join(value));
  if (reading() && !readNumber(*node_, value)) fail("expected a whole number");
}

void Fields::walk(std::int64_t& value) {
  if (mode_ == Mode::Dump) put(*out_, join(value));
  if (reading() && !readNumber(*node_, value)) fail("expected a whole number");
}

void Fields::walk(float& value) {
  if (mode_ == Mode::Dump) put(*out_, join(value));
  if (reading() && !readNumber(*node_, value)) fail("expected a number");
}

void Fields::walk(double& value) {
  if (mode_ == Mode::Dump) {
    char digits[32];
    // to_chars writes the shortest digits that read back as the same double, and 32 places are
    // enough for them.
    put(*out_, {digits, std::to_chars(digits, std::end(digits), value).ptr});
  }
  if (reading() && !readNumber(*node_, value)) fail("expected a number");
}

void Fields::walk(std::string& value) {
  if (mode_ == Mode::Dump) put(*out_, value, true);
  if (!reading()) return;
  if (node_->isList() || node_->isMap()) fail("expected a text");
  value = node_->text;
}

void Fields::walkFloats(std::initializer_list<float*> values, const char* expected) {
  // Copying, remapping and checking have nothing to do for plain numbers.
  if (mode_ != Mode::Dump && !reading()) return;
  if (reading() && (!node_->isList() || node_->items.size() != values.size())) fail(join("expected ", expected));
  beginList(values.size());
  for (std::size_t i = 0; i < values.size(); ++i) visitItem(i, values.begin()[i], handlerOf<float>);
}

void Fields::walk(Vec2& value) {
  // A single number serves for both: 2 becomes [2, 2]. Dumping writes the pair in either case.
  if (!reading() || !node_->isScalar()) return walkFloats({&value.x, &value.y}, "[x, y]");
  walk(value.x);
  value.y = value.x;
}

void Fields::walk(Rect& value) {
  walkFloats({&value.x, &value.y, &value.width, &value.height}, "[x, y, width, height]");
}

void Fields::walk(Color& value) {
  const char* expected = "\"#RRGGBB\", \"#RRGGBBAA\" or [r, g, b, a]";
  // A text with "#" that doesn't parse goes on to walkFloats(), which reports what was expected.
  if (reading() && node_->text.starts_with('#') && Color::parse(node_->text.substr(1), value)) return;
  // Three numbers leave the colour opaque; dumping writes four.
  if (reading() && node_->items.size() == 3) {
    value.a = 1;
    return walkFloats({&value.r, &value.g, &value.b}, expected);
  }
  walkFloats({&value.r, &value.g, &value.b, &value.a}, expected);
}

void Fields::walk(const Node*& value) {
  // Keeps a pointer into the tree being read, so the tree must outlive the value.
  if (reading()) value = node_;
  if (mode_ != Mode::Dump || !value) return;
  // The assignment replaces the whole node, so the key under which it is being dumped is saved and
  // put back.
  std::string key = std::move(out_->key);
  *out_ = *value;
  out_->key = std::move(key);
}

void Fields::walk(std::vector<bool>& list) {
  list.resize(beginList(list.size()));
  for (std::size_t i = 0; i < list.size(); ++i) {
    // A vector of bool has no addressable elements, so each one passes through a real bool.
    bool value = list[i];
    visitItem(i, &value, handlerOf<bool>);
    list[i] = value;
  }
}

void Fields::walkEnum(int& value) {
  // Dumping writes the number, which is why reading accepts it beside the name: with left, centre
  // and right, both "right" and "2" give 2.
  if (!reading() || names_.empty()) return walk(value);
  std::string all;
  for (std::size_t i = 0; i < names_.size(); ++i) {
    if (node_->text == names_[i] || parseInt(node_->text) == int(i)) {
      value = int(i);
      return;
    }
    all += join(i ? ", " : "", names_[i]);
  }
  fail("expected one of " + all);
}

// Remapping has two forms. Without linked_, a reference to a thing that has a twin is moved to the
// twin, and others stay. With linked_, the reference is left alone and the root of an object
// outside the world is noted.
void Fields::walkRef(AnyRef& ref, const Type& wanted) {
  if (mode_ == Mode::Check) return;
  if (!reading()) {
    Thing* thing = ref.thing();
    if (mode_ == Mode::Remap && !linked_) {
      if (thing && thing->twin_) ref = AnyRef(thing->twin_);
      return;
    }
    const auto* component = dynamic_cast<Component*>(thing);
    Object* object = component ? &component->object() : static_cast<Object*>(thing);
    if (mode_ == Mode::Dump)
      put(*out_, object ? object->name : "", true);
    else if (object && !object->inWorld())
      linked_->push_back(&object->root());
    return;
  }

  std::string to;
  walk(to);
  // Cleared before the lookup, so an empty text or a bare none leaves no reference. A quoted
  // "none" is looked up as a template's name.
  ref = {};
  if (to.empty() || (to == "none" && !node_->quoted)) return;
  const bool inside = to == "." || to.starts_with("./");
  if (inside && !root_) fail("expected the name of a template");
  // "." is the root itself and "./arm" its child "arm"; other texts name a template.
  Object* object = !inside ? findTemplate(to) : to == "." ? root_ : root_->child(to.substr(2));
  if (!object) fail(join("there is no ", inside ? "object" : "template", " \"", to, '"'));
  // If the wanted type is the object's own, the reference goes to the object, otherwise to its
  // component of that type.
  const Thing* thing = wanted.matches(*object) ? static_cast<Thing*>(object) : object->find(wanted);
  if (!thing) fail(join('"', to, "\" has no ", wanted.name));
  ref = AnyRef(thing);
}

}  // namespace engine
