#pragma once
// The one list of fields of a component or a table row:
//   void fields(Fields& f) { f("Speed", Speed); f("Blast", Blast); }
// Loading, copying, remapping of references, validation and dumps all walk it. It must name the same
// fields in the same order at every call. docs/engine.md shows how each kind of field is written in a file.
#include <array>
#include <initializer_list>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/node.h"
#include "engine/numbers.h"
#include "engine/ref.h"

namespace engine {

class Object;
class Problems;
struct Type;
template <class T>
const Type& typeOf();

class Fields {
 public:
  template <class T>
  void operator()(const char* name, T& value) {
    visit(name, &value, handlerOf<T>, false);
  }
  // An enumeration that files spell by name; the names are those of 0, 1, 2 and so on.
  template <class E>
  requires std::is_enum_v<E>
  void operator()(const char* name, E& value, std::initializer_list<const char*> names) {
    names_ = {names.begin(), names.size()};
    visit(name, &value, handlerOf<E>, false);
    names_ = {};
  }
  // A field that a table row must give.
  template <class T>
  void required(const char* name, T& value) {
    visit(name, &value, handlerOf<T>, true);
  }
  // The only field: the file gives its value directly, without a name.
  template <class T>
  void whole(T& value) {
    visit(nullptr, &value, handlerOf<T>, false);
  }
  // The part of the file that is being read now; none while copying or dumping.
  const Node* source() const { return mode_ == Mode::Read ? node_ : nullptr; }

  // Throws DataError. `root` is what "." means in a reference.
  template <class T>
  static void read(const Node& node, T& into, Object* root = nullptr, const std::string& subject = {}) {
    Fields fields(Mode::Read);
    fields.root_ = root;
    fields.subject_ = subject;
    fields.node_ = &node;
    fields.walk(into);
  }
  template <class T>
  static Node dump(T& value) {
    Node node;
    Fields fields(Mode::Dump);
    fields.out_ = &node;
    fields.walk(value);
    return node;
  }
  // Asks every record among the fields that has a `validate(problems) const` or `validate(problems, name) const`.
  template <class T>
  static void check(T& value, Problems& problems) {
    Fields fields(Mode::Check);
    fields.problems_ = &problems;
    fields.field_ = "it";
    value.fields(fields);
  }

 private:
  friend class World;
  enum class Mode { Collect, Copy, Remap, Read, Dump, Check };
  explicit Fields(Mode mode) : mode_(mode) {}

  // One function for each type of field keeps the lists themselves cheap to compile.
  using Handler = void (*)(Fields&, void* value, const void* copyFrom);
  template <class T>
  static void handlerOf(Fields& f, void* value, const void* copyFrom) {
    if (copyFrom) *static_cast<T*>(value) = *static_cast<const T*>(copyFrom);
    f.walk(*static_cast<T*>(value));
  }
  void visit(const char* name, void* value, Handler, bool required);
  void visitItem(std::size_t index, void* value, Handler);
  void visitEntry(const std::string& key, void* value, Handler);
  void visitRecord(void* record, void (*list)(void*, Fields&));

  bool reading() const { return mode_ == Mode::Read; }
  std::size_t beginList(std::size_t size, std::size_t most = ~std::size_t(0));
  std::vector<std::string> keysToRead();
  [[noreturn]] void fail(const std::string& problem) const;

  void walk(bool&);
  void walk(int&);
  void walk(std::int64_t&);
  void walk(float&);
  void walk(double&);
  void walk(std::string&);
  void walk(Vec2&);
  void walk(Rect&);
  void walk(Color&);
  void walk(const Node*&);
  void walk(std::vector<bool>&);
  void walkFloats(std::initializer_list<float*>, const char* expected);
  void walkEnum(int&);
  void walkRef(AnyRef&, const Type& wanted);

  template <class T>
  void walk(Ref<T>& ref) {
    walkRef(ref, typeOf<T>());
  }
  template <class T>
  void walk(T& value) {
    if constexpr (std::is_enum_v<T>) {
      int number = int(value);
      walkEnum(number);
      value = T(number);
    } else {
      if (mode_ == Mode::Check) ask(value);
      visitRecord(&value, [](void* record, Fields& f) { static_cast<T*>(record)->fields(f); });
    }
  }
  template <class T>
  void ask(const T& record) {
    if constexpr (requires { record.validate(*problems_, field_); }) record.validate(*problems_, field_);
    if constexpr (requires { record.validate(*problems_); }) record.validate(*problems_);
  }
  template <class T>
  void walk(std::vector<T>& list) {
    const std::size_t size = beginList(list.size());
    if (reading()) list = std::vector<T>(size);
    for (std::size_t i = 0; i < size; ++i) visitItem(i, &list[i], handlerOf<T>);
  }
  template <class T, std::size_t N>
  void walk(std::array<T, N>& list) {
    const std::size_t size = beginList(N, N);
    for (std::size_t i = 0; i < size; ++i) visitItem(i, &list[i], handlerOf<T>);
  }
  template <class T>
  void walk(std::optional<T>& value) {
    if (reading() && !value) value.emplace();
    if (value) walk(*value);
  }
  // Entries meet by key with those of a base file.
  template <class K, class T, class Less>
  void walk(std::map<K, T, Less>& map) {
    if (!reading()) {
      for (auto& [key, value] : map) visitEntry(keyText(key), &value, handlerOf<T>);
      return;
    }
    for (const std::string& text : keysToRead()) {
      K key{};
      readKey(text, key);
      visitEntry(text, &map[key], handlerOf<T>);
    }
  }
  static const std::string& keyText(const std::string& key) { return key; }
  static std::string keyText(int key) { return std::to_string(key); }
  void readKey(const std::string& text, std::string& key) const { key = text; }
  void readKey(const std::string& text, int& key) const;

  Mode mode_;
  std::span<const char* const> names_;

  // Copying.
  std::vector<const void*> sources_;
  std::size_t next_ = 0;
  std::vector<const Object*>* linked_ = nullptr;  // collects the other templates that references lead to

  // Reading and dumping.
  struct Record {
    std::size_t position = 0;      // of the next field, when the file gives a row instead of names
    std::vector<bool> understood;  // for each entry of the file
    bool whole = false;
  };
  const Node* node_ = nullptr;
  Record* record_ = nullptr;
  Node* out_ = nullptr;
  Object* root_ = nullptr;
  bool* switch_ = nullptr;  // where a component's "enabled" goes
  const char* field_ = nullptr;
  std::string subject_;
  Problems* problems_ = nullptr;
};

}  // namespace engine
