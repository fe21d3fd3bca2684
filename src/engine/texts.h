/*
 * Builds texts from mixed pieces and offers the helpers that format, parse, cut and recode them.
 * join() picks an append() for each piece at compile time. The parsers return an empty optional on
 * failure, so a caller can tell a bad text from zero.
 */
#pragma once
// UTF-8 texts.
#include <charconv>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace engine {

namespace detail {
void append(std::string&, std::string_view);
void append(std::string&, long long);
void append(std::string&, float);
}  // namespace detail

// join("Apc_", id, "_Hp"): texts and numbers in a row. Floats take their shortest form: 1.5, 2.
template <class... Pieces>
std::string join(const Pieces&... pieces) {
  std::string text;
  // char is tested first because it is an integral type too and would print as its code. A bool
  // prints as 1 or 0, a double is narrowed to float, and whatever is left must convert to a
  // string_view.
  const auto add = [&]<class T>(const T& piece) {
    if constexpr (std::is_same_v<T, char>)
      text += piece;
    else if constexpr (std::is_integral_v<T>)
      detail::append(text, static_cast<long long>(piece));
    else if constexpr (std::is_floating_point_v<T>)
      detail::append(text, static_cast<float>(piece));
    else
      detail::append(text, std::string_view(piece));
  };
  (add(pieces), ...);
  return text;
}

std::string withDecimals(double, int decimals);  // 1.50
std::string padded(long long, int digits);       // 007
std::optional<int> parseInt(std::string_view);
std::optional<float> parseFloat(std::string_view);
std::vector<std::string> split(std::string_view, char separator);
std::string replaceAll(std::string text, std::string_view what, std::string_view with);

std::u32string decodeUtf8(std::string_view);  // broken bytes become U+FFFD
std::string encodeUtf8(std::u32string_view);
// Counts code points, not bytes; a letter with a separate accent counts as two.
std::size_t characterCount(std::string_view);
std::string firstCharacters(std::string_view, std::size_t count);

}  // namespace engine
