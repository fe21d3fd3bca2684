#pragma once
// The saves of the long plays: both stores as the lines of a play script, one for every stage.
#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "engine/platform.h"
#include "support/testing.h"

// How many runs there are of every long play, each with dice of its own.
inline int storySeeds() {
  const char* asked = std::getenv("STORY_SEEDS");
  return asked ? std::stoi(asked) : 3;
}

class StorySaves {
 public:
  explicit StorySaves(int seed)
      : folder(std::filesystem::path(dataFolder()).parent_path() / "build/story" / join("seed", seed)) {
    std::filesystem::create_directories(folder);
  }

  std::string file(const std::string& name) const { return (folder / name).string(); }
  std::string read(const std::string& stage) const {
    const std::optional<std::string> script = platform::readFile(file(stage + ".play"));
    if (!script) throw std::runtime_error("no save " + file(stage + ".play"));
    return *script;
  }
  void write(const std::string& stage) const { std::ofstream(file(stage + ".play")) << savedGame(); }

 private:
  static std::string savedGame() {
    std::string script;
    for (const auto& [name, store] : {std::pair("plain", &plain()), std::pair("protected", &secure())})
      for (const std::string& key : store->keys()) {
        const std::string text = store->getText(key);
        const int whole = store->getInt(key);
        if (key.find(' ') != key.npos || text.find_first_of("\"\n") != text.npos) continue;  // the catalogue's prose
        const std::string number = float(whole) == store->getFloat(key) ? join(whole) : join(store->getFloat(key));
        script += join(name, ' ', key, ' ', store->holdsText(key) ? join('"', text, '"') : number, '\n');
      }
    return script;
  }

  std::filesystem::path folder;
};
