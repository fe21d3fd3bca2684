/*
 * Builds the tests that decide whether a value may stand in an exported record. The rule functions
 * for text, fractions and whole numbers all end in ruleOf, which pairs a blank value of the type
 * with a predicate; noneOr adds the empty text to what is accepted. Rules about items, parts,
 * areas and towns look into the game's own tables when a value is checked, not when the rule is
 * made. tidyName stands apart as a repair, and playerName accepts just those names it would leave
 * alone.
 */
#include "save/SaveRules.h"

#include <algorithm>
#include <set>

#include "core/Game_EventTimer.h"
#include "core/Locations.h"
#include "engine/draw/text.h"
#include "items/Catalogue.h"
#include "items/Game_TankWeapon.h"
#include "items/PartCatalogue.h"
#include "items/SavedMarks.h"

// The name ends up in many labels; taking one tag out may leave another behind.
std::string tidyName(std::string name) {
  constexpr std::size_t kLongestName = 12;
  // Repeats until a pass changes nothing.
  for (std::string before; before != name;) name = text::withoutTags(before = name);
  // Leading spaces go before the cut, so they don't use up any of the twelve characters. A name of
  // nothing but spaces becomes empty here.
  name = firstCharacters(name.erase(0, name.find_first_not_of(' ')), kLongestName);
  // Trailing spaces go last because the cut can expose one: "Hello World Again" is cut to "Hello
  // World " and ends as "Hello World". For an empty name, npos + 1 wraps to 0, which is a valid
  // place to erase from.
  return name.erase(name.find_last_not_of(' ') + 1);
}

namespace rules {
namespace {

using Text = const std::string&;

// std::get throws if the value holds another type, so the type must be settled before the
// predicate is called.
template <class T>
Rule ruleOf(std::function<bool(const T&)> allows) {
  return {T{}, [=](const Scalar& value) { return allows(std::get<T>(value)); }};
}

Rule textThat(std::function<bool(Text)> allows) { return ruleOf<std::string>(std::move(allows)); }

Rule noneOr(std::function<bool(Text)> allows) {
  return textThat([=](Text text) { return text.empty() || allows(text); });
}

// Both ends are allowed. NaN fails both comparisons and is refused.
Rule number(float least, float most) {
  return ruleOf<float>([=](float value) { return value >= least && value <= most; });
}

// The length counts characters, not bytes. The bytes are read as unsigned because those of
// non-ASCII letters could otherwise be negative and pass for control characters. With lines set, a
// line feed is allowed but a tab or carriage return still isn't.
bool isShowable(Text text, std::size_t longest, bool lines = false) {
  const auto isControl = [&](unsigned char c) { return (c < ' ' || c == 0x7f) && !(lines && c == '\n'); };
  return characterCount(text) <= longest && std::ranges::none_of(text, isControl);
}

// True for an empty text, so callers that need a digit must check the length themselves.
bool isDigits(Text text, char highest) {
  return std::ranges::all_of(text, [&](char c) { return c >= '0' && c <= highest; });
}

// Admits no slash or dot, which is why it is asked before an id is made into a path.
bool isIdentifier(Text text) {
  constexpr std::size_t kLongest = 100;
  return !text.empty() && text.size() <= kLongest &&
         text.find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789_") == text.npos;
}

// None when there is no such item; empty when it has no such column.
std::optional<std::string> cellOfItem(Text id, std::string_view column) {
  // Each row must have an id cell, as it is read unchecked.
  for (const Node& row : dataFile("tables/items").items)
    if (row.find("id")->text == id) return row.find(column) ? row.find(column)->text : "";
  return std::nullopt;
}

bool isInstance(Text text, parts::Kind kind) {
  for (int slot = 0; slot < Game_TankWeapon::ListMax; ++slot)
    if (text == parts::instanceKey(kind, slot)) return true;
  return false;
}

bool isArea(Text id) {
  return id == "Scene_ShipInRoom" || (isIdentifier(id) && isAreaID(id) && hasTemplate(areaPath(id)));
}

}  // namespace

Rule whole(int least, int most) {
  return ruleOf<int>([=](int value) { return value >= least && value <= most; });
}

Rule flag() { return whole(0, 1); }
Rule count() { return whole(0, kMostCount); }
Rule balance() { return whole(-kMostCount, kMostCount); }

Rule playTime() { return whole(0, Game_EventTimer::kLongestPlay); }

// A dream is never stored: its body has no place to wake up in.
Rule storedBody() {
  return ruleOf<int>([](int body) { return !locationNameOf(body).empty(); });
}

Rule measure() { return number(-1e9f, 1e9f); }
Rule amount() { return number(0, 1e9f); }

Rule caption() {
  return textThat([](Text text) { return isShowable(text, 100); });
}

Rule letter() {
  return textThat([](Text text) { return isShowable(text, 500, true); });
}

// " Ann" is refused because it tidies to "Ann". The limit of 100 just bounds the work for
// tidyName, which has the stricter one.
Rule playerName() {
  return textThat([](Text name) { return !name.empty() && isShowable(name, 100) && tidyName(name) == name; });
}

Rule version() {
  return noneOr([](Text text) {
    const auto isNumber = [](Text piece) { return isDigits(piece, '9') && parseInt(piece); };
    return text.size() <= 32 && std::ranges::all_of(split(text, '.'), isNumber);
  });
}

// The length must match exactly; highest is a character, so '3' allows 0 to 3.
Rule digits(std::size_t length, char highest) {
  return textThat([=](Text text) { return text.size() == length && isDigits(text, highest); });
}

Rule marks() {
  return textThat([](Text text) { return text.size() <= 2 * SavedMarks::kMostIndex && isDigits(text, '1'); });
}

Rule mountCode() {
  return noneOr([](Text code) { return parts::checkedMountCode(code) == code; });
}

// It becomes the key "Kill_" + name, and the list's own keys begin with "Kill_NpcName_".
Rule killName() {
  return textThat([](Text name) { return isIdentifier(name) && !name.starts_with("NpcName_"); });
}

Rule item() {
  return noneOr([](Text id) { return cellOfItem(id, "id").has_value(); });
}

// The rule keeps the pointer, not a copy, so type must outlive it, as a string literal does.
Rule itemOfType(const char* type) {
  return noneOr([=](Text id) { return cellOfItem(id, "Type") == type; });
}

Rule fuel() {
  return noneOr([](Text id) { return id == "Items_Gasoline" || id == "Items_NuclearBattery"; });
}

// An unknown id and an item without a lens type both give "", which is refused whichever kind is
// asked for.
Rule lens(bool source) {
  return noneOr([=](Text id) {
    const std::string type = cellOfItem(id, "LensType").value_or("");
    return !type.empty() && (type == "源镜") == source;
  });
}

Rule model(parts::Kind kind) {
  return noneOr([=](Text id) { return PartCatalogue::of(kind).has(id); });
}

Rule instance(parts::Kind kind) {
  return noneOr([=](Text key) { return isInstance(key, kind); });
}

// The kind is read from the key itself, then the whole key must match one of that kind's slots.
Rule weaponInstance() {
  return noneOr([](Text key) { return parts::isWeapon(parts::kindOf(key)) && isInstance(key, parts::kindOf(key)); });
}

Rule area() { return textThat(isArea); }

Rule arrival() {
  static const std::set<std::string> resolvedByTheGame = {"OutDian_FixedPointFax",
                                                          "OutDian_Scene_Ship_Pos",
                                                          "OutDian_Scene_Ship_OutPos",
                                                          "OutDian_Scene_ShipInRoom",
                                                          "OutDian_Zero",
                                                          "OutDian_Scene_UrDesert1_To_Quicksand",
                                                          "OutDian_Scene_Utatok1F_To_CarlaDesert4",
                                                          "OutDian_Scene_Apostle9_inRoom1F_To_UrDesert"};
  return textThat(
      [](Text id) { return resolvedByTheGame.contains(id) || (isIdentifier(id) && hasTemplate(arrivalPath(id))); });
}

// A ship is given its home town without ever having been there.
Rule berth() {
  return textThat([](Text id) { return isArea(id) || knownTown(id); });
}

Rule trailerSpot() {
  return ruleOf<int>([](int spot) {
    return std::ranges::any_of(knownTowns(), [=](const KnownTown& town) { return town.trailerSpot == spot; });
  });
}

}  // namespace rules
