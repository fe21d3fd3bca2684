#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "save/SaveRules.h"

// The export record: the whole progress, apart from the stores. SaveMembers.cpp says what it holds.
class Value {
 public:
  static Value fromStores();
  // None unless the text is one object of known members, each of its type and length. Members that it lacks have their
  // defaults. What the values mean is not looked at yet: see `flaw`.
  static std::optional<Value> fromJson(std::string_view);

  std::string toJson() const;
  // The first member that holds what the game would never store, such as "Ship_Hp[3]"; empty for a sound record.
  std::string flaw() const;
  void writeToStores() const;  // only a sound record

  const std::vector<Scalar>& all(std::string_view member) const;
  const Scalar& at(std::string_view member, int index = 0) const { return all(member).at(index); }
  int whole(std::string_view member, int index = 0) const { return std::get<int>(at(member, index)); }
  const std::string& text(std::string_view member, int index = 0) const {
    return std::get<std::string>(at(member, index));
  }

  const std::string& Name() const { return text("Name"); }
  int Game_timer() const { return whole("Game_timer"); }
  const std::string& App_Version() const { return text("App_Version"); }

  bool operator==(const Value&) const = default;

 private:
  Value();
  void blankWhatIsNotCarried();

  std::vector<std::vector<Scalar>> values;  // of each member, in the order of the table
};
