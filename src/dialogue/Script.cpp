#include "dialogue/Script.h"

#include <algorithm>
#include <initializer_list>

#include "dialogue/Shapes.h"

namespace script {
namespace {

constexpr std::string_view kIf = "if ";

bool isGate(const Node& entry) { return entry.key.starts_with(kIf) || entry.key == "else"; }

template <class T>
Gated<T> readGated(const Node& node, T (*readContent)(const Node&)) {
  if (!node.isMap() || std::ranges::none_of(node.items, isGate)) return {.content = readContent(node)};
  Gated<T> gated;
  for (const Node& entry : node.items) {
    if (!isGate(entry)) entry.fail(join("\"", entry.key, "\" stands between \"if\" branches"));
    Gated<T>& branch = gated.branches.emplace_back(readGated(entry, readContent));
    if (entry.key != "else") branch.condition = Expression::condition(entry.key.substr(kIf.size()), entry);
  }
  return gated;
}

std::vector<std::string> namesIn(const Node& entry) { return split(replaceAll(entry.key, " ", ""), ','); }

int numberOf(std::string_view text, const Node& entry) {
  const std::optional<int> number = parseInt(text);
  if (!number) entry.fail(join("\"", entry.key, "\" should be numbers"));
  return *number;
}

template <class T>
void enter(std::map<int, T>& map, int number, const T& value, const Node& entry) {
  if (!map.emplace(number, value).second) entry.fail(join(number, " is there twice"));
}

const std::vector<Node>& entriesOf(const Node& node) {
  if (!node.isMap()) node.fail("numbered entries are expected here");
  return node.items;
}

template <class T>
void readInto(std::map<int, T>& map, const Node& node, T (*read)(const Node&)) {
  for (const Node& entry : entriesOf(node)) {
    const T value = read(entry);
    for (const std::string& name : namesIn(entry)) enter(map, numberOf(name, entry), value, entry);
  }
}

template <class T>
Numbered<T> readNumbered(const Node& node, T (*read)(const Node&)) {
  Numbered<T> numbered;
  for (const Node& entry : entriesOf(node)) {
    const T value = read(entry);
    for (std::string name : namesIn(entry)) {
      const bool onward = name.ends_with('+');
      if (onward) name.pop_back();
      enter(onward ? numbered.onward : numbered.exact, numberOf(name, entry), value, entry);
    }
  }
  return numbered;
}

void allowOnly(const Node& node, std::initializer_list<std::string_view> keys) {
  for (const Node& entry : node.items)
    if (std::ranges::find(keys, entry.key) == keys.end()) entry.fail(join("\"", entry.key, "\" means nothing here"));
}

const Node& required(const Node& node, std::string_view key) {
  const Node* entry = node.find(key);
  if (!entry) node.fail(join("\"", key, "\" is missing"));
  return *entry;
}

Expression readLine(const Node& node) {
  if (!node.isScalar()) node.fail("a text is expected here");
  return Expression::line(node.text, node);
}

Actions readActions(const Node& node) {
  if (node.isScalar()) return {.effects = Expression::effects(node.text, node)};
  Actions actions;
  if (node.isList())
    for (const Node& item : node.items) actions.items.push_back(readGated(item, readActions));
  else if (std::ranges::any_of(node.items, isGate))
    actions.items.push_back(readGated(node, readActions));
  else
    node.fail("effects, a list of them or \"if\" branches are expected here");
  return actions;
}

// One of the cast, or else one of the roster.
Speaker readSpeaker(const Node& entry) {
  if (const Node* role = dataFile("dialogue/cast").find(entry.key)) {
    const Node& portrait = required(*role, "icon");
    const Speaker speaker{readLine(required(*role, "name")), readLine(portrait)};
    if (!speaker.icon.operation) mentions().push_back({Kind::Portrait, portrait.text, portrait.where()});
    return speaker;
  }
  const std::optional<int> row = parseInt(entry.key);
  mentions().push_back({Kind::Speaker, row ? Value(*row) : Value(entry.key), entry.where()});
  return {Expression::condition(join("name(", entry.key, ")"), entry),
          Expression::condition(join("icon(", entry.key, ")"), entry)};
}

Step readStep(const Node& node) {
  Step step{.where = node.where()};
  if (!node.isMap()) {
    step.line = readLine(node);
    return step;
  }
  for (const Node& entry : node.items) {
    if (entry.key == "do") {
      step.actions = readActions(entry);
    } else if (entry.key == "choices") {
      if (!entry.isList() || entry.items.size() > kChoices) entry.fail("a list of at most four choices is expected");
      for (const Node& label : entry.items) step.choices.push_back(readLine(label));
    } else {
      if (step.line) entry.fail("a step has one line only");
      if (entry.key != "me") step.speaker = readSpeaker(entry);
      step.line = readLine(entry);
    }
  }
  return step;
}

Steps readSteps(const Node& node) {
  return readNumbered<Gated<Step>>(node, [](const Node& entry) { return readGated(entry, readStep); });
}

MainStage readMainStage(const Node& node) {
  allowOnly(node, {"title", "tip", "marker", "do"});
  MainStage stage{readLine(required(node, "title")), readLine(required(node, "tip"))};
  if (const Node* marker = node.find("marker")) stage.marker = numberOf(marker->text, *marker);
  if (const Node* actions = node.find("do")) stage.actions = readActions(*actions);
  return stage;
}

SideQuest readSideQuest(const Node& node) {
  allowOnly(node, {"title", "tip"});
  SideQuest quest{readNumbered(required(node, "title"), readLine)};
  if (const Node* tips = node.find("tip")) quest.tips = readNumbered(*tips, readLine);
  return quest;
}

}  // namespace

void Actions::run(Apc_NpcSay* figure) const {
  if (effects) effects->evaluate(figure);
  for (const Gated<Actions>& item : items)
    if (const Actions* picked = item.pick(figure)) picked->run(figure);
}

Conversation readConversation(const Node& node) { return readGated(withShapesFilled(node), readSteps); }

Actions readEffects(const Node& node) { return readActions(node); }

const std::map<int, Conversation>& conversations() {
  static const auto all = [] {
    std::map<int, Conversation> read;
    for (const std::string& file : dataFilesIn("dialogue/script"))
      readInto(read, dataFile("dialogue/" + file), readConversation);
    return read;
  }();
  return all;
}

const Step* findStep(int conversation, int step) {
  const auto row = conversations().find(conversation);
  const Steps* steps = row == conversations().end() ? nullptr : row->second.pick();
  const Gated<Step>* entry = steps ? steps->find(step) : nullptr;
  return entry ? entry->pick() : nullptr;
}

const Actions* findChoiceOfTalk(int figure) {
  static const Numbered<Actions> choices = readNumbered(dataFile("dialogue/selector"), readActions);
  return choices.find(figure);
}

bool isAbsent(int figure) {
  static const auto rules = [] {
    std::multimap<int, Expression> read;
    for (const Node& entry : entriesOf(dataFile("dialogue/absences")))
      for (const std::string& name : namesIn(entry))
        read.emplace(numberOf(name, entry), Expression::condition(entry.text, entry));
    return read;
  }();
  const auto [first, last] = rules.equal_range(figure);
  return std::any_of(first, last, [](const auto& rule) { return rule.second.holds(); });
}

const Quests& quests() {
  static const Quests all = [] {
    const Node& file = dataFile("dialogue/quests");
    Quests read{.night = readActions(required(file, "night")), .arrival = readActions(required(file, "arrival"))};
    readInto(read.main, required(file, "main"), readMainStage);
    readInto(read.side, required(file, "side"), readSideQuest);
    Fields::read(required(file, "unlogged"), read.unlogged);
    return read;
  }();
  return all;
}

}  // namespace script
