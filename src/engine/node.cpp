/*
 * Turns the text of a data file into a tree of nodes in one pass, without a separate list of
 * tokens. Indentation decides where a block list or map ends; inside brackets it has no meaning.
 * Each value is read into a local node, put on a stack shared by all open lists and maps, and
 * moved into its parent when that one closes. Every problem is thrown as a DataError with file and
 * line, so a caller gets a whole tree or none.
 */
#include "engine/node.h"

#include <algorithm>
#include <map>
#include <mutex>
#include <set>

#include "engine/texts.h"

namespace engine {
namespace {

// Reads as much of YAML as the data files are written in: maps and lists, indented or in brackets, plain and quoted
// texts, comments and anchors. A player waits for hundreds of files at once, too many for a reader of all of YAML.
class Reader {
 public:
  // Keeps bare pointers into `text`, which must outlive the reader. The nodes copy what they need
  // and do not depend on it.
  Reader(const std::string& text, const std::string* file)
      : at_(text.data()), end_(at_ + text.size()), lineStart_(at_), file_(file) {}

  Node document() {
    Node root = nothing();
    skip();
    // An indent of -1 makes column 0 count as deeper, so the outermost value may start at the left
    // edge. A file with nothing but comments gives a node of kind Nothing.
    readValue(root, -1, Place::OwnLine);
    if (at_ != end_) fail("this stands too far to the left or belongs to nothing");
    return root;
  }

 private:
  // Block lists and maps can begin only at OwnLine. AfterKey turns into OwnLine once the value
  // starts on a later line; InBrackets never changes.
  enum class Place { OwnLine, AfterKey, InBrackets };

  // The carriage return counts as blank, so one before a line end is trimmed off a plain text.
  static bool isBlank(char letter) { return letter == ' ' || letter == '\t' || letter == '\r'; }
  static bool isBracketMark(char letter) { return std::string_view(",[]{}").find(letter) != std::string_view::npos; }
  bool isAt(char letter) const { return at_ != end_ && *at_ == letter; }
  bool endsWord(const char* at) const { return at == end_ || isBlank(*at) || *at == '\n'; }
  bool startsItem() const { return isAt('-') && endsWord(at_ + 1); }
  // Whether a colon there ends a name.
  bool endsName(const char* at, bool inBrackets) const {
    // The blank behind the colon matters: `10:30` is one text, `a: 30` a name and a value. In
    // brackets `{a:[1]}` works too, because a bracket mark may follow directly.
    return *at == ':' && (endsWord(at + 1) || (inBrackets && isBracketMark(at[1])));
  }
  int column() const { return int(at_ - lineStart_); }
  Node nothing() const { return {.line = line_, .file = file_}; }

  [[noreturn]] void fail(const std::string& problem) const { nothing().fail(problem); }

  // To the next thing that counts, over line ends and comments.
  void skip() {
    for (;; ++at_) {
      // A # inside a word, as in `a#b`, is part of the text. Column 0 is tested first, so at_[-1]
      // is never read before the start of the text.
      if (isAt('#') && (column() == 0 || isBlank(at_[-1])))
        while (at_ != end_ && *at_ != '\n') ++at_;
      if (at_ == end_ || (!isBlank(*at_) && *at_ != '\n')) return;
      if (*at_ == '\n') startLine(at_ + 1);
    }
  }

  void startLine(const char* start) {
    lineStart_ = start;
    ++line_;
  }

  std::string readAnchor() {
    // Steps over the & or * itself. Bracket marks end the name, so `[*a, *b]` finds `a` and `b`.
    const char* const start = ++at_;
    while (!endsWord(at_) && !isBracketMark(*at_)) ++at_;
    return {start, at_};
  }

  // What stands deeper than `indent`; the list of a name may stand right below it. Ends at the next thing that counts.
  void readValue(Node& into, int indent, Place place) {
    // Taken before the anchor is read, so in `key: &x` with the map on the lines below, the map
    // still counts as starting on a later line.
    const int startLine = line_;
    std::string anchor;
    skip();
    if (isAt('&')) {
      anchor = readAnchor();
      skip();
    }
    if (line_ != startLine && place != Place::InBrackets) {
      // The value must stand at least one column deeper, except that a list below its name may
      // share the name's column. Anything further left belongs to an outer level: `into` stays
      // Nothing and the reader stays where it is, for the caller to go on.
      if (column() < indent + !(place == Place::AfterKey && startsItem())) return;
      place = Place::OwnLine;
    }
    // A comma or closing bracket right here means an empty value, as the one behind `b:` in `{b: ,
    // c: 1}`.
    if (at_ == end_ || (place == Place::InBrackets && isBracketMark(*at_) && *at_ != '[' && *at_ != '{')) return;
    into.line = line_;
    if (place == Place::OwnLine && startsItem())
      readItems(into);
    else if (place == Place::OwnLine && isNameAhead())
      readEntries(into);
    else
      readShort(into, indent, place);
    // Stored as a copy once the value is complete, so a value cannot refer to itself. A repeated
    // name replaces the earlier anchor for what follows. A value left out altogether has returned
    // above and stores nothing.
    if (!anchor.empty()) anchors_.insert_or_assign(anchor, into);
  }

  void readItems(Node& into) {
    const int indent = column();
    // Inner lists and maps push onto the same stack, but gather removes their part before they
    // return. From `first` on there are therefore only finished items of this list.
    const std::size_t first = read_.size();
    while (startsItem() && column() == indent) {
      ++at_;
      // OwnLine although the dash stands before it: in `- a: 1` a map begins on the dash's line,
      // and its indent is the column of `a`, where its next names must stand.
      readItem(indent, Place::OwnLine);
    }
    // Something further left, or a name in the list's own column, is no error here; it ends the
    // list and goes to the map around it.
    if (at_ != end_ && column() > indent) fail("this stands too far to the right");
    gather(into, Node::Kind::List, first);
  }

  void readEntries(Node& into) {
    const int indent = column();
    const std::size_t first = read_.size();
    while (at_ != end_ && column() == indent && !startsItem()) {
      if (!isNameAhead()) fail("expected a name and a colon");
      readEntry(first, indent, Place::AfterKey);
    }
    if (at_ != end_ && column() > indent) fail("this stands too far to the right");
    gather(into, Node::Kind::Map, first);
  }

  void readItem(int indent, Place place) {
    // A local node, not one already in read_, because reading the value may push onto read_ and
    // move its contents.
    Node item = nothing();
    readValue(item, indent, place);
    read_.push_back(std::move(item));
  }

  // What has been read since `first` becomes the content of a list or map, without room for more.
  void gather(Node& into, Node::Kind kind, std::size_t first) {
    into.kind = kind;
    into.items.assign(std::move_iterator(read_.begin() + first), std::move_iterator(read_.end()));
    read_.resize(first);
  }

  void readEntry(std::size_t first, int indent, Place place) {
    Node entry = nothing();
    readText(entry, indent, place == Place::InBrackets);
    // An empty name, `~` and `null` without quotes arrive here as Nothing and are refused.
    if (!entry.isScalar()) fail("expected a name");
    // The search starts at `first`, so the same name may stand in an outer map that is still open.
    for (std::size_t i = first; i < read_.size(); ++i)
      if (read_[i].key == entry.text) fail(join('"', entry.text, "\" stands here twice"));
    std::string key = std::move(entry.text);
    const int line = entry.line;
    // Clears the text and kind of the name before the node is used for its value.
    entry = nothing();
    skip();
    // In brackets the colon may be missing: `{a, b: 1}` gives `a` an empty value. In a block
    // isNameAhead has already seen it.
    if (isAt(':')) {
      ++at_;
      readValue(entry, indent, place);
    }
    entry.key = std::move(key);
    // The line of the name wins over the line where the value starts or, for an alias, where its
    // anchor stands.
    entry.line = line;
    read_.push_back(std::move(entry));
  }

  // Whether a name and its colon begin here.
  bool isNameAhead() const {
    // Only looks ahead and does not move at_. A colon counts only if it stands on this line and
    // outside a comment.
    if (at_ == end_ || *at_ == '[' || *at_ == '{') return false;
    const char* at = at_;
    if (const char quote = *at; quote == '"' || quote == '\'') {
      for (++at; at != end_ && *at != quote; ++at)
        if (*at == '\n') return false;
      for (at += at != end_; at != end_ && isBlank(*at);) ++at;
      return at != end_ && endsName(at, false);
    }
    for (; at != end_ && *at != '\n' && !(*at == '#' && isBlank(at[-1])); ++at)
      if (endsName(at, false)) return true;
    return false;
  }

  // Anything that ends on the line on which its last word stands.
  void readShort(Node& into, int indent, Place place) {
    if (*at_ == '*') {
      const auto found = anchors_.find(readAnchor());
      if (found == anchors_.end()) fail("nothing above has this anchor");
      // A full copy, so changing one use leaves the others alone. The nodes inside keep the lines
      // of the anchored value, and errors in them point there.
      into = found->second;
    } else if (*at_ == '[' || *at_ == '{') {
      readBrackets(into);
    } else {
      readText(into, indent, place == Place::InBrackets);
    }
    skip();
    // Only blanks may precede the next thing on its line, which shows that a new line has begun.
    // `a: b: c` fails at its second colon.
    if (place != Place::InBrackets && at_ != end_ && !std::all_of(lineStart_, at_, isBlank))
      fail(join("unexpected behind a value: ", std::string_view(at_, std::find(at_, end_, '\n'))));
  }

  void readBrackets(Node& into) {
    const bool isMap = *at_ == '{';
    const char closing = isMap ? '}' : ']';
    const std::size_t first = read_.size();
    ++at_;
    // The closing bracket is looked for before each item, so a comma may stand behind the last
    // one: `[a, b,]` has two items, while `[a, , b]` has three with an empty one between.
    for (skip(); !isAt(closing); skip()) {
      // Names the line of the opening bracket, since the end of the file would say little about
      // where to look.
      if (at_ == end_) into.fail(join("there is no \"", closing, "\" to this bracket"));
      isMap ? readEntry(first, 0, Place::InBrackets) : readItem(0, Place::InBrackets);
      if (isAt(','))
        ++at_;
      else if (!isAt(closing))
        fail(join("expected \",\" or \"", closing, '"'));
    }
    ++at_;
    gather(into, isMap ? Node::Kind::Map : Node::Kind::List, first);
  }

  void readText(Node& into, int indent, bool inBrackets) {
    into.kind = Node::Kind::Scalar;
    into.quoted = *at_ == '"' || *at_ == '\'';
    if (into.quoted) return readQuoted(into);
    if (startsItem()) fail("a list begins on a line of its own");
    // These letters have a meaning in YAML that is not read here, such as | and > for block texts.
    // Failing is better than taking them for plain text.
    if (std::string_view(",]}#&*!|>%@`").find(*at_) != std::string_view::npos)
      fail(join("a text that begins with \"", *at_, "\" stands in quotes"));
    do {
      const char* const start = at_;
      while (at_ != end_ && *at_ != '\n' && !endsName(at_, inBrackets) && !(*at_ == '#' && isBlank(at_[-1])) &&
             !(inBrackets && isBracketMark(*at_)))
        ++at_;
      const char* last = at_;
      while (last != start && isBlank(last[-1])) --last;
      into.text.append(start, last);
    } while (isAt('\n') && goesOn(into.text, indent, inBrackets));
    // Quoted texts have returned above, so "null" in quotes stays a text and an empty pair of
    // quotes stays a scalar.
    if (into.text.empty() || into.text == "~" || into.text == "null") into = {.line = into.line, .file = file_};
  }

  // Whether a plain text has another line. A line end becomes a space, an empty line a line end.
  bool goesOn(std::string& text, int indent, bool inBrackets) {
    const int lastLine = line_;
    skip();
    // A block text goes on while the next line stands deeper than its name: `a: one` with an
    // indented `two` below gives "one two". In brackets the column is ignored, and only a bracket
    // mark or a colon that ends a name stops it.
    if (at_ == end_ || (inBrackets ? isBracketMark(*at_) || endsName(at_, true) : column() <= indent)) return false;
    fold(text, line_ - lastLine);
    return true;
  }

  // `lines` must be at least 1. One line end gives a space, three give two line ends.
  static void fold(std::string& text, int lines) { lines == 1 ? text.append(1, ' ') : text.append(lines - 1, '\n'); }

  void readQuoted(Node& into) {
    const char quote = *at_++;
    for (; at_ != end_; ++at_) {
      if (*at_ == quote) {
        ++at_;
        // Two single quotes in a row stand for one: 'it''s' reads as it's. The loop then steps
        // over the second.
        if (quote == '"' || !isAt('\'')) return;
        into.text += quote;
      } else if (*at_ == '\n') {
        while (!into.text.empty() && isBlank(into.text.back())) into.text.pop_back();
        fold(into.text, skipLines());
      } else if (*at_ == '\\' && quote == '"') {
        readEscape(into.text);
      } else {
        into.text += *at_;
      }
    }
    // Reported at the line where the text began, as a missing quote swallows the rest of the file.
    into.fail("there is no end to this text");
  }

  // Stops before the first letter of the next line that has one, and counts the line ends on the way.
  int skipLines() {
    const int first = line_;
    for (; at_ != end_ && (isBlank(*at_) || *at_ == '\n'); ++at_)
      if (*at_ == '\n') startLine(at_ + 1);
    // Steps back because the loop in readQuoted moves on by one after each turn. At the end of the
    // text this brings it exactly to end_.
    --at_;
    return line_ - first;
  }

  void readEscape(std::string& text) {
    ++at_;
    // A backslash at the end of a line joins the two lines without a space, and the next line
    // loses its indentation.
    if (isAt('\n'))
      skipLines();
    else if (isAt('n'))
      text += '\n';
    else if (isAt('"') || isAt('\\'))
      text += *at_;
    else
      fail("behind a \"\\\" stands n, \", another \"\\\" or the end of the line");
  }

  const char *at_, *end_, *lineStart_;
  int line_ = 1;
  const std::string* file_;
  std::vector<Node> read_;  // what belongs to the lists and maps that are still open
  std::map<std::string, Node> anchors_;
};

// Nodes point to the name without owning it, so the set is never destroyed. Elements of a std::set
// do not move, and a repeated name returns the same pointer. The lock lets several threads read
// files at once.
const std::string* lastingName(const std::string& name) {
  static std::mutex mutex;
  static auto& names = *new std::set<std::string>;
  const std::lock_guard lock(mutex);
  return &*names.insert(name).first;
}

}  // namespace

// Gives null both for a missing name and for a node that is not a map. The pointer is into `items`
// and lasts only as long as they are unchanged.
const Node* Node::find(std::string_view name) const {
  if (isMap())
    for (const Node& item : items)
      if (item.key == name) return &item;
  return nullptr;
}

std::string Node::where() const { return file ? join(*file, ':', line) : "text"; }

void Node::fail(const std::string& problem) const { throw DataError(join(where(), ": ", problem)); }

Node parseYaml(const std::string& text, const std::string& fileName) {
  return Reader(text, lastingName(fileName)).document();
}

}  // namespace engine
