#pragma once
// The live save: two key-value stores, read from memory and written to disk together once a frame.
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Store {
 public:
  // Numbers convert into each other; a text read as a number, or the reverse, gives the default.
  int getInt(std::string_view key, int absent = 0) const;
  float getFloat(std::string_view key, float absent = 0) const;
  std::string getText(std::string_view key, std::string_view absent = {}) const;
  bool has(std::string_view key) const;
  bool holdsText(std::string_view key) const;

  // Writing the value that a key has already costs no more than a read.
  void setInt(std::string_view key, int);
  void setFloat(std::string_view key, float);
  void setText(std::string_view key, std::string_view);
  int add(std::string_view key, int more);  // to a count, which stays within 0 and 999,999,999; gives the sum
  void erase(std::string_view key);
  void clear();

  std::vector<std::string> keys() const;  // sorted

  struct Table;
  explicit Store(Table& table) : table_(table) {}

 private:
  Table& table_;
};

Store& plain();
Store& secure();  // the protected store: unreadable on the device

// All writes of one frame reach the disk in one transaction at its end; this does it now.
void flushStores();
// Until they are opened the stores live in memory only. A damaged file is set aside, never overwritten.
void openStores(const std::string& folder);
void closeStores();
// What the player must be told about his save file, once; empty when all is well.
std::string takeStoreNotice();

}  // namespace engine
