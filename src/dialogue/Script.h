#pragma once
// The files of data/dialogue in memory: conversations, who opens which, and the quests.

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "dialogue/Expression.h"

namespace script {

// Something that depends on the state of the game: itself, or a map of "if …" and "else" branches.
template <class T>
struct Gated {
  std::optional<Expression> condition;
  std::optional<T> content;
  std::vector<Gated> branches;

  // The content of the first branch that holds now; a group in which none does is passed over.
  const T* pick(Apc_NpcSay* figure = nullptr) const {
    if (condition && !condition->holds(figure)) return nullptr;
    if (content) return &*content;
    for (const Gated& branch : branches)
      if (const T* picked = branch.pick(figure)) return picked;
    return nullptr;
  }

  template <class Visit>
  void each(Visit&& visit) const {
    if (content) visit(*content);
    for (const Gated& branch : branches) branch.each(visit);
  }
};

// Entries by step or stage. In a file "102, 202" is for both, and "5+" for 5 and every later one without its own.
template <class T>
struct Numbered {
  std::map<int, T> exact, onward;

  const T* find(int number) const {
    if (const auto own = exact.find(number); own != exact.end()) return &own->second;
    const auto after = onward.upper_bound(number);
    return after == onward.begin() ? nullptr : &std::prev(after)->second;
  }
};

// Effects to run, and gates before further ones, in order.
struct Actions {
  std::optional<Expression> effects;
  std::vector<Gated<Actions>> items;

  void run(Apc_NpcSay* figure = nullptr) const;
};

struct Speaker {
  Expression name, icon;
};

struct Step {
  std::optional<Speaker> speaker;
  std::optional<Expression> line;
  std::vector<Expression> choices;  // an empty label is not offered
  Actions actions;
  std::string where;
};

using Steps = Numbered<Gated<Step>>;
using Conversation = Gated<Steps>;

inline constexpr int kChoices = 4;
// The step to which choice 1 to 4 leads.
constexpr int stepAfterChoice(int step, int choice) { return choice == kChoices ? 10000 : step + 100 * choice; }

const std::map<int, Conversation>& conversations();
// The step as the game stands now; null ends the conversation.
const Step* findStep(int conversation, int step);

// Townspeople, by figure number.
const Actions* findChoiceOfTalk(int figure);
bool isAbsent(int figure);

struct MainStage {
  Expression title, tip;
  std::optional<int> marker;
  Actions actions;
};

struct SideQuest {
  Numbered<Expression> titles, tips;
};

struct Quests {
  std::map<int, MainStage> main;
  std::map<int, SideQuest> side;
  std::vector<int> unlogged;  // side quests that keep a stage and never show in the log
  Actions night, arrival;
};
const Quests& quests();

// Those who have an affection for the player.
inline constexpr const char* kCompanions[] = {"Louis", "Kaluo", "Luka", "Lina", "Nina", "Palu", "Leo", "Kalan"};

// For the validator.
bool exists(Kind kind, const Value& name);

// Reads every file and reports what is named but missing, and steps that lead nowhere or cannot be reached.
void check(Problems& problems);
void checkConversation(const Conversation& conversation, Problems& problems);
Conversation readConversation(const Node& node);

// For other files that speak the language: what a step has under `do`, and the check of what was named in it.
Actions readEffects(const Node& node);
void checkMentions(Problems& problems, std::size_t first);

}  // namespace script
