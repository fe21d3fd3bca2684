#pragma once
// The files under data/: templates, tables, settings, and the checks that guard them.
// A file is named by its stem; a path before it ("Prefabs/", "Scene/Scene_all/") narrows the search to the
// folders that data/paths.yaml lists for it. No name ever becomes a path on the disk.
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object.h"

namespace engine {

// Templates are live trees outside the world, read when first needed and kept to the end.
Object* findTemplate(std::string_view path);  // none when there is no such file
Object& load(std::string_view path);          // a missing one is a fault and gives an empty stand-in
bool hasTemplate(std::string_view path);      // without reading it
// Parses the file and all it extends in the background. True once `load` has little left to do.
bool preload(std::string_view path);

const std::string& dataFolder();
// The stems of the YAML files in a folder of data/ and below it, sorted.
std::vector<std::string> dataFilesIn(std::string_view folder);
// "tables/items" is items.yaml, anywhere below data/tables. Kept to the end.
const Node& dataFile(std::string_view path);

// A whole file read into a struct with `fields`, or a vector or map of such. Keep the result in a static.
template <class T>
T readTable(std::string_view path) {
  T table{};
  Fields::read(dataFile(path), table);
  return table;
}

// One entry of data/settings.yaml.
template <class T>
T setting(const char* name) {
  const Node& all = dataFile("settings");
  const Node* entry = all.find(name);
  if (!entry) all.fail(std::string("the setting \"") + name + "\" is missing");
  T value{};
  Fields::read(*entry, value);
  return value;
}

// What the validator found; it knows which file and object it is looking at.
class Problems {
 public:
  void add(const std::string& problem) { found.push_back(subject + ": " + problem); }
  void require(bool holds, const std::string& problem) {
    if (!holds) add(problem);
  }
  std::string subject;
  std::vector<std::string> found;
};

// `static const DataCheck check("items", [](Problems& problems) { ... });` joins the validator.
struct DataCheck {
  DataCheck(const char* subject, void (*check)(Problems&));
};
std::vector<std::string> validateData();

// One more folder laid out like data/, for tests.
void addDataFolder(const std::string& folder);
// A template from text, for tests.
Object& templateFromYaml(const std::string& yaml, const std::string& name = "test");

}  // namespace engine
