#include "dialogue/Expression.h"

#include <cctype>
#include <span>

#include "dialogue/Vocabulary.h"
#include "party/Game_Team.h"

namespace script {
namespace {

Call callOf(const Expression& use, Apc_NpcSay* figure) {
  Call call{{}, figure};
  for (const Expression& argument : use.operands) call.arguments.push_back(argument.evaluate(figure));
  return call;
}

Value ask(const Expression& use, Apc_NpcSay* figure) { return use.question->run(callOf(use, figure)); }

Value act(const Expression& use, Apc_NpcSay* figure) {
  use.effect->run(callOf(use, figure));
  return {};
}

Value inTurn(const Expression& all, Apc_NpcSay* figure) {
  for (const Expression& each : all.operands) each.evaluate(figure);
  return {};
}

Value joined(const Expression& line, Apc_NpcSay* figure) {
  std::string text;
  for (const Expression& piece : line.operands) text += piece.evaluate(figure).shown();
  return text;
}

// "and" and "or" ask no more than they must: `once` and the draws change something by being asked.
Value both(const Expression& e, Apc_NpcSay* figure) {
  return e.operands[0].holds(figure) && e.operands[1].holds(figure);
}
Value either(const Expression& e, Apc_NpcSay* figure) {
  return e.operands[0].holds(figure) || e.operands[1].holds(figure);
}
Value negated(const Expression& e, Apc_NpcSay* figure) { return !e.operands[0].holds(figure); }

template <class Compare>
Value onValues(const Expression& e, Apc_NpcSay* figure) {
  const Value left = e.operands[0].evaluate(figure);
  return Compare{}(left, e.operands[1].evaluate(figure));
}

template <class Compute>
Value onNumbers(const Expression& e, Apc_NpcSay* figure) {
  const double left = e.operands[0].evaluate(figure).number;
  return Compute{}(left, e.operands[1].evaluate(figure).number);
}

struct Operator {
  std::string_view sign;
  int strength;
  Expression::Operation operation;
};
constexpr int kComparison = 3;
constexpr int kTightest = 6;
constexpr Operator kOperators[] = {
    {"or", 1, either},
    {"and", 2, both},
    {"==", kComparison, onValues<std::equal_to<>>},
    {"!=", kComparison, onValues<std::not_equal_to<>>},
    {"<=", kComparison, onNumbers<std::less_equal<>>},
    {">=", kComparison, onNumbers<std::greater_equal<>>},
    {"<", kComparison, onNumbers<std::less<>>},
    {">", kComparison, onNumbers<std::greater<>>},
    {"+", 4, onNumbers<std::plus<>>},
    {"-", 4, onNumbers<std::minus<>>},
    {"*", 5, onNumbers<std::multiplies<>>},
    {"/", 5, onNumbers<std::divides<>>},
};

Expression constant(Value value) { return {.constant = std::move(value)}; }
bool isDigit(char c) { return std::isdigit(static_cast<unsigned char>(c)); }
bool isLetter(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }
bool isNumeric(Kind kind) { return kind < Kind::Text; }

class Reader {
 public:
  Reader(std::string_view text, const Node& source) : whole_(text), rest_(text), source_(source) {}

  Expression expression(int weakest = 0) {
    Expression left = operand();
    while (const Operator* found = takeOperator(weakest))
      left = {.operation = found->operation, .operands = {left, expression(found->strength + 1)}};
    return left;
  }

  Expression effects() {
    Expression all{.operation = inTurn};
    do all.operands.push_back(effect());
    while (take(";"));
    return all;
  }

  Expression finish(Expression read) {
    if (next()) fail(join("\"", rest_, "\" is not understood"));
    return read;
  }

 private:
  std::string_view whole_, rest_;
  const Node& source_;

  [[noreturn]] void fail(const std::string& problem) const { source_.fail(join(problem, " in \"", whole_, "\"")); }

  char next() {
    while (rest_.starts_with(' ')) rest_.remove_prefix(1);
    return rest_.empty() ? '\0' : rest_[0];
  }

  bool take(std::string_view sign) {
    next();
    if (!rest_.starts_with(sign)) return false;
    const bool wordGoesOn = isLetter(sign[0]) && rest_.size() > sign.size() && isLetter(rest_[sign.size()]);
    if (!wordGoesOn) rest_.remove_prefix(sign.size());
    return !wordGoesOn;
  }

  void expect(std::string_view sign) {
    if (!take(sign)) fail(join("\"", sign, "\" is missing"));
  }

  std::string_view takeWhile(bool (*belongs)(char)) {
    next();
    std::size_t length = 0;
    while (length < rest_.size() && belongs(rest_[length])) ++length;
    const std::string_view taken = rest_.substr(0, length);
    rest_.remove_prefix(length);
    return taken;
  }

  const Operator* takeOperator(int weakest) {
    for (const Operator& candidate : kOperators)
      if (candidate.strength >= weakest && take(candidate.sign)) return &candidate;
    return nullptr;
  }

  Expression operand() {
    if (take("not")) return {.operation = negated, .operands = {expression(kComparison)}};
    if (take("-")) return {.operation = onNumbers<std::minus<>>, .operands = {constant(0), expression(kTightest)}};
    if (take("'")) return quoted();
    if (isDigit(next())) return number();
    if (!take("(")) return question();
    Expression inner = expression();
    expect(")");
    return inner;
  }

  Expression number() {
    const std::string_view digits = takeWhile([](char c) { return isDigit(c) || c == '.'; });
    if (const auto whole = parseInt(digits)) return constant(*whole);
    if (const auto fraction = parseFloat(digits)) return constant(*fraction);
    fail(join("\"", digits, "\" is no number"));
  }

  Expression quoted() {
    const std::size_t end = rest_.find('\'');
    if (end == rest_.npos) fail("a text is not closed");
    const std::string_view text = rest_.substr(0, end);
    rest_.remove_prefix(end + 1);
    return Expression::line(text, source_);
  }

  Expression question() {
    const std::string_view name = takeWhile(isLetter);
    const Question* word = findQuestion(name);
    if (!word) fail(join("there is no question \"", name, "\""));
    return {.operation = ask, .operands = arguments(word->takes), .question = word};
  }

  Expression effect() {
    // A bare number opens that conversation.
    if (isDigit(next()))
      return {.operation = act, .operands = {argument(Kind::ConversationId)}, .effect = findEffect("open")};
    const std::string_view name = takeWhile(isLetter);
    const Effect* word = findEffect(name);
    if (!word) fail(join("there is no effect \"", name, "\""));
    return {.operation = act, .operands = arguments(word->takes), .effect = word};
  }

  std::vector<Expression> arguments(std::span<const Kind> kinds) {
    std::vector<Expression> read;
    for (const Kind kind : kinds) {
      expect(read.empty() ? "(" : ",");
      read.push_back(argument(kind, read.empty() ? "" : read.back().constant.text));
    }
    if (!read.empty()) expect(")");
    return read;
  }

  // Where a name is wanted it needs no quotes.
  Expression argument(Kind kind, const std::string& within = {}) {
    const bool bareName = !isNumeric(kind) && isLetter(next()) && !isDigit(next());
    Expression read = bareName ? constant(std::string(takeWhile(isLetter))) : expression();
    if (!read.operation && kind != Kind::Number && kind != Kind::Text)
      mentions().push_back({kind, read.constant, source_.where(), within});
    return read;
  }
};

}  // namespace

std::string Value::shown() const {
  if (isText) return text;
  return number == std::floor(number) ? join(toInt(number)) : join(number);
}

int Call::row(std::size_t index) const {
  const int row = arguments[index].isText ? Game_Team::rowOf(text(index)) : whole(index);
  if (row < 0 || row >= Game_Team::ListMax) readNone(typeid(Game_Team));
  return row;
}

Apc_NpcSay& Call::figure() const {
  if (!speaker) readNone(typeid(speaker));
  return *speaker;
}

Expression Expression::condition(std::string_view text, const Node& source) {
  Reader reader(text, source);
  return reader.finish(reader.expression());
}

Expression Expression::effects(std::string_view text, const Node& source) {
  Reader reader(text, source);
  return reader.finish(reader.effects());
}

Expression Expression::line(std::string_view text, const Node& source) {
  Expression line{.operation = joined};
  for (std::size_t open; (open = text.find('{')) != text.npos;) {
    const std::size_t close = text.find('}', open);
    if (close == text.npos) source.fail("a brace is not closed");
    line.operands.push_back(script::constant(std::string(text.substr(0, open))));
    line.operands.push_back(condition(text.substr(open + 1, close - open - 1), source));
    text.remove_prefix(close + 1);
  }
  if (line.operands.empty()) return script::constant(std::string(text));
  line.operands.push_back(script::constant(std::string(text)));
  return line;
}

std::vector<Mention>& mentions() {
  static thread_local std::vector<Mention> all;  // what is read ahead on another thread goes with it
  return all;
}

}  // namespace script
