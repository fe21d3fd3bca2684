// The validator's part in data/dialogue.
#include <algorithm>
#include <set>

#include "core/Arrival.h"
#include "core/Game_EventTimer.h"
#include "dialogue/Script.h"
#include "dialogue/UI_NpcSay.h"
#include "dialogue/Vocabulary.h"
#include "enemies/Npc_all.h"
#include "enemies/UnitCheck.h"
#include "engine/draw/art.h"
#include "hud/Popups.h"
#include "hud/UI_All.h"
#include "items/TankParts.h"
#include "party/Game_Team.h"

namespace script {
namespace {

bool isInTable(std::string_view table, const std::string& id) {
  return std::ranges::any_of(dataFile(join("tables/", table)).items, [&](const Node& row) {
    const Node* name = row.find("id");
    return name && name->text == id;
  });
}

bool isPart(const std::string& id) {
  constexpr const char* kTables[] = {"main_guns",       "secondary_guns", "special_equipment",
                                     "control_systems", "engines",        "chassis"};
  return std::ranges::any_of(kTables, [&](const char* table) { return isInTable(table, id); });
}

// Where the effects of a step may take the conversation.
struct Ways {
  std::vector<int> jumps;
  bool mayLeave = false;  // by a jump, by closing or by opening another

  void add(const Actions& actions) {
    for (const Gated<Actions>& item : actions.items) item.each([&](const Actions& inner) { add(inner); });
    if (!actions.effects) return;
    for (const Expression& use : actions.effects->operands) {
      const std::string_view name = use.effect->name;
      mayLeave |= name == "jump" || name == "close" || name == "open";
      if (name == "jump") jumps.push_back(toInt(use.operands[0].constant.number));
    }
  }
};

// Follows every way through a conversation, whatever its gates say.
class Walk {
 public:
  Walk(const Steps& steps, Problems& problems) : steps_(steps), problems_(problems) {}

  void check() {
    problems_.require(visit(0), "a conversation has no step 0");
    for (const auto* entries : {&steps_.exact, &steps_.onward})
      for (const auto& [number, entry] : *entries)
        if (!reached_.contains(&entry))
          entry.each([&](const Step& step) { complain(step, join("step ", number, " cannot be reached")); });
  }

 private:
  const Steps& steps_;
  Problems& problems_;
  std::set<const Gated<Step>*> reached_;

  void complain(const Step& step, const std::string& problem) { problems_.add(step.where + ": " + problem); }

  bool visit(int number) {
    const Gated<Step>* entry = steps_.find(number);
    if (!entry || !reached_.insert(entry).second) return entry;
    entry->each([&](const Step& step) { goOn(number, step); });
    // An entry for all later steps repeats until its branch has a step of its own again.
    const auto own = steps_.exact.lower_bound(number);
    if (own != steps_.exact.end() && own->first / 100 == number / 100) visit(own->first);
    return true;
  }

  // A choice that is meant to end the conversation leads to a step that says `close`.
  void goOn(int number, const Step& step) {
    Ways ways;
    ways.add(step.actions);
    if (!step.line && !ways.mayLeave && step.choices.empty()) complain(step, "a step neither speaks nor leads on");
    for (const int target : ways.jumps)
      if (!visit(target)) complain(step, join("the jump to step ", target, " leads nowhere"));
    if (step.choices.empty()) visit(number + 1);
    for (int choice = 1; choice <= std::ssize(step.choices); ++choice) {
      const Expression& label = step.choices[choice - 1];
      if (!label.operation && label.text().empty()) continue;
      const int target = stepAfterChoice(number, choice);
      if (!visit(target)) complain(step, join("choice ", choice, " leads nowhere"));
    }
  }
};

bool isPopup(int id) { return id == UI_All::Everything || std::ranges::count(allPopups(), id, &Popup::id) > 0; }

bool hasLiking(const std::string& name) {
  return name == "Grey" || name == "Verdict" || std::ranges::count(kCompanions, name) > 0;
}

std::string portraitOf(const Value& person) {
  const std::string row = person.isText ? join(Game_Team::rowOf(person.text)) : person.shown();
  for (const Node& character : dataFile("tables/roster").items)
    if (const Node* number = character.find("row"), *icon = character.find("icon");
        number && icon && number->text == row)
      return icon->text;
  return {};
}

// What is wrong with it, or nothing.
std::string faultOf(const Mention& mention) {
  const std::string name = mention.name.shown();
  if (mention.kind == Kind::Arrival && !mention.within.empty()) return Arrival::faultOf({mention.within, name});
  if (mention.kind == Kind::Speaker) {
    const std::string portrait = portraitOf(mention.name);
    return portrait.empty() || Art::exists(portrait) ? "" : join(name, " speaks, but there is no portrait ", portrait);
  }
  if (exists(mention.kind, mention.name)) return {};
  return join("there is no ", mention.kind == Kind::Quest ? "quest " : "", name);
}

const DataCheck dialogueCheck("dialogue", check);

}  // namespace

bool exists(Kind kind, const Value& name) {
  const int number = toInt(name.number);
  switch (kind) {
    case Kind::ConversationId: return conversations().contains(number);
    case Kind::PanelEffect: return number >= 0 && number < std::ssize(load("Panel_NpcSay").get<UI_NpcSay>().Say_obj);
    case Kind::Quest: return quests().side.contains(number) || std::ranges::count(quests().unlogged, number) > 0;
    case Kind::UnitSlot: return Npc_all::templateOf(number);
    case Kind::Popup: return isPopup(number);
    case Kind::Liking: return hasLiking(name.text);
    case Kind::KillName: return isKillName(name.text);
    case Kind::Area: return Location{name.text, "OutDian_Zero"}.exists();
    case Kind::Arrival: return hasTemplate(arrivalPath(name.text));
    case Kind::Portrait: return Art::exists(name.text);
    case Kind::Item: return isInTable("items", name.text);
    case Kind::Part: return isPart(name.text);
    case Kind::PartKind: return parts::kindNamed(name.text) != parts::Kind::None;
    case Kind::HeroWeapon: return isInTable("hunter_weapons", name.text);
    case Kind::Person:
      return name.isText ? Game_Team::rowOf(name.text) >= 0 : number >= 0 && number < Game_Team::ListMax;
    case Kind::Timer: return Game_EventTimer::named(name.text);
    case Kind::Flag: return findFlag(name.text);
    case Kind::Template: return hasTemplate(name.text);
    default: return true;
  }
}

void checkConversation(const Conversation& conversation, Problems& problems) {
  conversation.each([&](const Steps& steps) { Walk(steps, problems).check(); });
}

void check(Problems& problems) {
  for (const auto& [id, conversation] : conversations()) checkConversation(conversation, problems);
  // Reading the other files finds their mistakes and collects what they name.
  quests();
  findChoiceOfTalk(0);
  isAbsent(0);
  checkMentions(problems, 0);
}

void checkMentions(Problems& problems, std::size_t first) {
  // A copy, since looking for a quest may read further files.
  for (const Mention& mention : std::vector(mentions().begin() + std::ptrdiff_t(first), mentions().end()))
    if (const std::string fault = faultOf(mention); !fault.empty()) problems.add(join(mention.where, ": ", fault));
}

}  // namespace script
