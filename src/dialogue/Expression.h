#pragma once
// The little language in which conversations and quests ask and act: "quest(5) == 1 and count(Items_CowMilk) >= 1",
// "setMain(10)", "（{name(Luka)}离开了）". data/dialogue/README.md describes it for writers.

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/engine.h"

class Apc_NpcSay;

namespace script {

// A number or a text. Yes and no are 1 and 0.
struct Value {
  Value(double number = 0) : number(number) {}
  Value(std::string text) : text(std::move(text)), isText(true) {}
  std::string shown() const;
  friend bool operator==(const Value&, const Value&) = default;

  double number = 0;
  std::string text;
  bool isText = false;
};

// What a word takes. The validator makes sure that what is named as an item, a person and so on exists.
enum class Kind {
  Number,
  ConversationId,
  StepNumber,
  PanelEffect,
  Quest,
  UnitSlot,
  Popup,
  Text,
  Item,
  Part,
  PartKind,
  HeroWeapon,
  Person,
  Timer,
  Flag,
  Liking,    // a companion, or a group of them
  KillName,  // of a kind of enemy
  Area,
  Arrival,  // into the area before it, if there is one
  Portrait,
  Speaker,  // a person who needs a portrait
  Template
};

// One use of a word, with its arguments worked out.
struct Call {
  std::vector<Value> arguments;
  Apc_NpcSay* speaker = nullptr;

  int whole(std::size_t index) const { return toInt(arguments[index].number); }
  float number(std::size_t index) const { return float(arguments[index].number); }
  Vec2 place(std::size_t index) const { return {number(index), number(index + 1)}; }
  const std::string& text(std::size_t index) const { return arguments[index].text; }
  int row(std::size_t index) const;  // of the roster, given by id or by number
  Apc_NpcSay& figure() const;        // the townsperson who is choosing a conversation
};

template <class Result>
struct Word {
  std::string_view name;
  std::vector<Kind> takes;
  std::function<Result(const Call&)> run;
};
using Question = Word<Value>;
using Effect = Word<void>;

struct Expression {
  using Operation = Value (*)(const Expression&, Apc_NpcSay* figure);

  // The first three read `text`, and blame `source` for its mistakes.
  static Expression condition(std::string_view text, const Node& source);
  static Expression line(std::string_view text, const Node& source);     // with questions in braces
  static Expression effects(std::string_view text, const Node& source);  // parted by semicolons

  Value evaluate(Apc_NpcSay* figure = nullptr) const { return operation ? operation(*this, figure) : constant; }
  bool holds(Apc_NpcSay* figure = nullptr) const { return evaluate(figure).number != 0; }
  std::string text() const { return evaluate().shown(); }

  Value constant = std::string();  // when there is no operation
  Operation operation = nullptr;
  std::vector<Expression> operands;
  const Question* question = nullptr;
  const Effect* effect = nullptr;
};

// Something that a file names and that must exist.
struct Mention {
  Kind kind;
  Value name;
  std::string where;
  std::string within;  // the name before it in the same call: an arrival's area
};
// Those of everything read so far.
std::vector<Mention>& mentions();

}  // namespace script
