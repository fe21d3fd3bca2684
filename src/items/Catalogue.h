#pragma once

#include <string>
#include <vector>

#include "engine/engine.h"

// A table of data/tables that lives in the stores, one key for each cell: "<id>_<column>". Everybody reads it
// there. It is written anew only when the application version has changed.
struct Catalogue {
  struct Column {
    enum Type { Text, Int, Float };

    const char* name;
    Type type = Int;
    bool isProtected = false;
  };

  // What becomes of a cell that its row does not give.
  enum class Gaps { LeftOut, Zero };

  const char* table;
  const char* versionKey;
  Gaps gaps;
  std::vector<Column> columns;

  // Writes the rows, calls `finish`, and records the version last: a start that is cut short writes everything
  // again the next time. False when the stores were up to date.
  bool update(bool force = false, void (*finish)() = nullptr) const;

  // These go by the table, not by the stores.
  std::vector<std::string> ids() const;
  bool has(const std::string& id) const;
  void check(Problems& problems, const char* iconPrefix = "") const;  // also that every row has its picture
};
