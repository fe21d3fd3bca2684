// Templates from data files. A file that extends another is read after it, into the same components:
// nothing is merged, so a message always names the file and line where a value stands.
#include <algorithm>
#include <memory>

#include "engine/data.h"
#include "engine/texts.h"
#include "engine/world_state.h"

namespace engine {

// Works in two passes. `build` makes the whole tree of objects and components and notes in
// `toRead_` which nodes belong to which component; `readFields` then fills them. The notes hold
// pointers to nodes, so the files must stay in place between the two.
class World::Loader {
 public:
  // One file's say on an object or component, and the object that "." means in that file.
  struct Layer {
    const Node* node;
    Object* root;
  };
  using Layers = std::vector<Layer>;

  // Settings are read at once, layer by layer, so the last one wins. Components and children are
  // only planned first, because a later layer may still change a component's type or drop an entry
  // with `none`.
  void build(Object& object, const Layers& given) {
    Layers layers;
    for (const Layer& layer : given) addWithBases(layer, object, layers, 0);

    std::vector<Planned> components;
    std::vector<Child> children;
    for (const Layer& layer : layers)
      for (const Node& entry : layer.node->items) {
        if (entry.key == "children")
          planChildren(entry, layer.root, children);
        else if (!readSetting(object, entry))
          planComponent(object, entry, layer, components);
      }
    for (Planned& planned : components) {
      object.attach(*planned.type->create(), *planned.type);
      toRead_.emplace_back(object.components_.back(), std::move(planned.layers));
    }
    for (const Child& child : children) {
      Object& made = *object.children_.emplace_back(new Object);
      made.name = child.name;
      made.parent_ = &object;
      build(made, child.layers);
    }
  }

  // Fields come last, when everything that they may refer to exists.
  void readFields() {
    // Layers run from base to derived, so a later value overwrites an earlier one and fields that
    // a layer leaves out keep what they had.
    for (const auto& [component, layers] : toRead_)
      for (const Layer& layer : layers) {
        // A component named without a value still exists; it just has no fields to read.
        if (layer.node->kind == Node::Kind::Nothing) continue;
        Fields fields(Fields::Mode::Read);
        fields.node_ = layer.node;
        fields.root_ = layer.root;
        fields.switch_ = &component->on_;
        fields.subject_ = join(component->object_->name, ": ", component->type_->name);
        fields.walk(*component);
      }
  }

  // The wrappers are keyed by node address, so they must go with their file: a later node at the
  // same address would otherwise get the old wrapper.
  static void forget(const Node& file) {
    std::erase_if(animators(), [&](const auto& entry) { return entry.second.file == file.file; });
  }

 private:
  // One component to be. `type` may narrow as layers join, and `lastFile` is the layer node that
  // last added to it.
  struct Planned {
    const Type* type;
    std::string_view number;  // "#2"
    const Node* lastFile;
    Layers layers;
  };
  // Only children given by name can be continued or removed by a later layer; those from a list
  // are always new.
  struct Child {
    std::string name;
    bool named;
    Layers layers;
  };

  // A quoted "none" is ordinary text and removes nothing.
  static bool isNone(const Node& node) { return node.isScalar() && !node.quoted && node.text == "none"; }

  static std::span<const Node> basesOf(const Node& node) {
    const Node* bases = node.find("extends");
    return !bases ? std::span<const Node>() : bases->isList() ? bases->items : std::span(bases, 1);
  }

  // Puts bases before the file itself and joined files after it. If C extends A and B, and A
  // extends Base, the order is Base, A, B, C, then what C is joined by.
  static void addWithBases(const Layer& layer, Object& object, Layers& layers, int depth) {
    if (layer.node->isList() || layer.node->isScalar())
      layer.node->fail(object.name + ": expected settings and components");
    // A file enters `layers` only after its bases, so the search below cannot stop a circle; the
    // depth does.
    if (depth > 20) layer.node->fail("it extends itself");
    for (const Node& name : basesOf(*layer.node)) {
      const Node* base = templateFile(name.text);
      if (!base) name.fail(join(object.name, ": extends: there is no template \"", name.text, '"'));
      // A base reached by two ways is read once, at its first place. Its "." means the object
      // being built, whereas joined files keep the root of the layer they join.
      if (std::ranges::find(layers, base, &Layer::node) == layers.end())
        addWithBases({base, &object}, object, layers, depth + 1);
    }
    layers.push_back(layer);
    if (const Node* folder = layer.node->find("joinedBy"))
      for (const std::string& name : dataFilesIn(folder->text))
        addWithBases({&dataFile(join(folder->text, '/', name)), layer.root}, object, layers, depth + 1);
  }

  // False sends the entry on to planComponent, which fails on a name it does not know. The chain
  // stops at the first key that matches.
  static bool readSetting(Object& object, const Node& entry) {
    const auto read = [&](std::string_view key, auto& into) {
      if (entry.key == key) Fields::read(entry, into, nullptr, join(object.name, ": ", key));
      return entry.key == key;
    };
    const bool known = read("place", object.local_.place) || read("angle", object.local_.angle) ||
                       read("scale", object.local_.scale) || read("depth", object.depth_) || read("tag", object.tag_) ||
                       read("layer", object.layer_) || read("active", object.active_);
    object.local_.angle = wrapAngle(object.local_.angle);
    if (object.layer_ < 0 || object.layer_ > 31) entry.fail(object.name + ": layer: expected 0 to 31");
    return known || entry.key == "extends" || entry.key == "joinedBy" || entry.key == "name" || entry.key == "abstract";
  }

  static void planChildren(const Node& list, Object* root, std::vector<Child>& children) {
    if (list.isScalar()) list.fail("children: expected names with objects, or a list of objects");
    for (const Node& item : list.items) {
      if (list.isList()) {
        // An unnamed list item takes the name of its first base, or "Object" without one.
        const Node* name = item.find("name");
        if (!name && !basesOf(item).empty()) name = &basesOf(item).front();
        children.push_back({name ? name->text : "Object", false, {{&item, root}}});
        continue;
      }
      auto same = std::ranges::find_if(children, [&](Child& child) { return child.named && child.name == item.key; });
      if (same == children.end()) same = children.insert(same, {item.key, true});
      // This also covers a name that was only just inserted, so removing a child that no base has
      // is no error. A later layer may name it again and starts afresh.
      if (isNone(item))
        children.erase(same);
      else
        same->layers.push_back({&item, root});
    }
  }

  // The test needs a live component, so one is made and thrown away; the answer is kept for each
  // pair of types.
  static bool isA(const Type& type, const Type& general) {
    static std::map<std::pair<int, int>, bool> known;
    const auto [answer, isNew] = known.try_emplace({type.index, general.index});
    if (isNew) answer->second = general.matches(*std::unique_ptr<Component>(type.create()));
    return answer->second;
  }

  // `states: …` is short for `animator: {states: …}`.
  static const Node* asAnimator(const Node& states) {
    const auto [entry, isNew] = animators().try_emplace(&states);
    // Line and file are copied so that messages still point at `states`, and so that `forget` can
    // find the wrapper.
    if (isNew) entry->second = {.kind = Node::Kind::Map, .line = states.line, .file = states.file, .items = {states}};
    return &entry->second;
  }

  // Lives outside the loader because layers point into it. A std::map does not move its entries,
  // so those pointers survive later insertions.
  static std::map<const Node*, Node>& animators() {
    static auto& all = *new std::map<const Node*, Node>;
    return all;
  }

  static void planComponent(const Object& object, const Node& entry, const Layer& layer, std::vector<Planned>& all) {
    const bool states = entry.key == "states";
    const std::string_view key = states ? std::string_view("animator") : entry.key;
    // "Gun#2" splits into "Gun" and "#2"; plain "Gun" has an empty number. Only equal numbers can
    // meet.
    const std::string_view name = key.substr(0, key.find('#')), number = key.substr(name.size());
    const Type* type = Type::named(name);
    if (!type) entry.fail(join(object.name, ": no component or setting \"", entry.key, '"'));

    // `Npc_Mammoth:` goes on where the base file's `Creature:` ended.
    auto same =
        std::ranges::find_if(all, [&](Planned& planned) { return planned.number == number && planned.type == type; });
    if (same == all.end())
      same = std::ranges::find_if(all, [&](Planned& planned) {
        // Related types meet only across layers: one layer that names both a general and a special
        // type gets two components.
        return planned.number == number && planned.lastFile != layer.node &&
               (isA(*type, *planned.type) || isA(*planned.type, *type));
      });
    if (same == all.end()) same = all.insert(same, {type, number});
    if (isNone(entry)) {
      all.erase(same);
      return;
    }
    // The more special type wins whichever layer names it, so a derived file may write `Creature:`
    // to continue a base's `Npc_Mammoth:`.
    if (type != same->type && isA(*type, *same->type)) same->type = type;
    same->lastFile = layer.node;
    same->layers.push_back({states ? asAnimator(entry) : &entry, layer.root});
  }

  std::vector<std::pair<Component*, Layers>> toRead_;
};

// The order matters: objects and components first, then the pose, then `result`, and fields last,
// since reading them may lead back to this template.
void World::buildTemplate(const Node& file, const std::string& name, Object*& result) {
  Object& made = *new Object;
  made.name = name;
  Loader loader;
  loader.build(made, {{&file, &made}});
  made.derivePose();
  result = &made;  // known from here on: templates may refer to each other
  loader.readFields();
}

// Drops only the wrappers made from this file; those from its bases stay. The tree goes through
// `dead_` and is not deleted here.
void World::discardTemplate(Object& made, const Node& file) {
  Loader::forget(file);
  collectTree(made, dead_);
}

}  // namespace engine
