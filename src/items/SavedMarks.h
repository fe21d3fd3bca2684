#pragma once

#include <string>

// One yes or no for each box of the world, kept as a protected text of "1" and "0" that grows as needed.
class SavedMarks {
 public:
  static constexpr int kMostIndex = 9999;

  // `copy` follows the stored text; a text that was never stored has `firstLength` characters.
  SavedMarks(const char* key, std::string& copy, int firstLength) : key(key), text(copy), firstLength(firstLength) {}

  static bool isIndex(int index) { return index >= 0 && index <= kMostIndex; }

  bool isSet(int index);
  void set(int index, bool marked);

 private:
  void load(int index);

  const char* key;
  std::string& text;
  int firstLength;
};
