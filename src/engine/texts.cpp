/*
 * Turns numbers into text and back, and cuts, replaces and recodes UTF-8. The append() functions
 * serve join() in the header. split() and replaceAll() work on bytes, while characterCount() and
 * firstCharacters() go through decodeUtf8() and so count code points.
 */
#include "engine/texts.h"

#include <cmath>
#include <cstdio>

namespace engine {

void detail::append(std::string& text, std::string_view piece) { text += piece; }

void detail::append(std::string& text, long long number) {
  char digits[24];
  text.append(digits, std::to_chars(digits, std::end(digits), number).ptr);
}

void detail::append(std::string& text, float number) {
  char digits[64];
  // Adding 0 turns -0 into 0, which would otherwise print a minus sign.
  text.append(digits, std::to_chars(digits, std::end(digits), number + 0.f, std::chars_format::fixed).ptr);
}

std::string withDecimals(double number, int decimals) {
  // The largest double has 309 digits before the point; decimals beyond the buffer are cut off.
  char digits[400];
  std::snprintf(digits, sizeof digits, "%.*f", decimals, number);
  return digits;
}

std::string padded(long long number, int digits) {
  char text[64];
  std::snprintf(text, sizeof text, "%0*lld", digits, number);
  return text;
}

template <class T>
static std::optional<T> parse(std::string_view text) {
  // from_chars knows no plus sign. "+5" loses it here, while "+-5" keeps it and is refused.
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  T value{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // The whole text must be a number: "12px", an empty text and an int out of range all fail.
  // from_chars accepts "inf" and "nan", hence the last test.
  if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(value)) return std::nullopt;
  return value;
}

std::optional<int> parseInt(std::string_view text) { return parse<int>(text); }
std::optional<float> parseFloat(std::string_view text) { return parse<float>(text); }

// There is one piece more than separators: "a,,b" gives "a", "" and "b", and an empty text gives
// one empty piece.
std::vector<std::string> split(std::string_view text, char separator) {
  std::vector<std::string> pieces;
  for (;;) {
    const std::size_t end = text.find(separator);
    pieces.emplace_back(text.substr(0, end));
    if (end == text.npos) return pieces;
    text.remove_prefix(end + 1);
  }
}

std::string replaceAll(std::string text, std::string_view what, std::string_view with) {
  // An empty text is found everywhere, so the loop would not end.
  if (what.empty()) return text;
  for (std::size_t at = 0; (at = text.find(what, at)) != text.npos; at += with.size())
    text.replace(at, what.size(), with);
  return text;
}

std::u32string decodeUtf8(std::string_view text) {
  std::u32string characters;
  for (std::size_t i = 0; i < text.size();) {
    const auto lead = static_cast<unsigned char>(text[i++]);
    if (lead < 0x80) {
      characters += lead;
      continue;
    }
    const int follow = lead >= 0xf8 ? 0 : lead >= 0xf0 ? 3 : lead >= 0xe0 ? 2 : lead >= 0xc0 ? 1 : 0;
    // The bytes E2 82 AC have two followers: the lead leaves 2, then come 0x82 and 0x20AC.
    char32_t code = lead & (0x3f >> follow);
    int read = 0;
    for (; read < follow && i < text.size() && (text[i] & 0xc0) == 0x80; ++read) code = code << 6 | (text[i++] & 0x3f);
    // Refuses codes written longer than needed. The first entry lies above every valid code, so a
    // stray follower or an impossible lead always fails.
    constexpr char32_t kSmallest[] = {0x110000, 0x80, 0x800, 0x10000};
    const bool sound = read == follow && code >= kSmallest[follow] && code <= 0x10ffff && code >> 11 != 0xd800 >> 11;
    characters += sound ? code : U'\ufffd';
  }
  return characters;
}

std::string encodeUtf8(std::u32string_view characters) {
  std::string text;
  for (const char32_t code : characters) {
    const int follow = code < 0x80 ? 0 : code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
    constexpr unsigned kLead[] = {0, 0xc0, 0xe0, 0xf0};
    text += char(kLead[follow] | code >> 6 * follow);
    for (int i = follow - 1; i >= 0; --i) text += char(0x80 | (code >> 6 * i & 0x3f));
  }
  return text;
}

std::size_t characterCount(std::string_view text) { return decodeUtf8(text).size(); }

std::string firstCharacters(std::string_view text, std::size_t count) {
  return encodeUtf8(decodeUtf8(text).substr(0, count));
}

}  // namespace engine
