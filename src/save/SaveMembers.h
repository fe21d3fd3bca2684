#pragma once
// The members of the export record. Their order, names, lengths and defaults are the format of the exported file.
#include <string>
#include <vector>

#include "engine/store.h"
#include "save/SaveRules.h"

class Value;

struct SaveMember {
  // One stored key. The places of an array that have no entry are never filled.
  struct Entry {
    int index = 0;
    std::string key;
    Scalar absent;  // exported when the key is missing, and allowed whatever the rule says
  };

  std::string name;
  engine::Store* store = nullptr;
  rules::Rule rule;
  int length = 0;  // of its array; 0 for a single value
  std::vector<Entry> entries;

  // The few with ways of their own.
  bool isRequired = false;                                                // its default is not allowed
  bool (*isCarried)(const Value&, int index) = nullptr;                   // else the entry is blank and not imported
  Scalar (*dependentDefault)(const Value&, int index) = nullptr;          // by members that stand before it
  Scalar (*exportAs)(const std::string& key) = nullptr;                   // instead of the stored value
  void (*importAs)(const Value&, const Entry&, const Scalar&) = nullptr;  // instead of storing the value
};

const std::vector<SaveMember>& saveMembers();

// The ids of all items, in the order of the record, which is that of a rebuilt bag.
const std::vector<std::string>& savedItems();
