// Finding, parsing and checking the files under data/.
#include "engine/data.h"

#include <algorithm>
#include <deque>
#include <filesystem>
#include <future>
#include <mutex>
#include <set>
#include <thread>

#include "engine/platform.h"
#include "engine/texts.h"
#include "engine/upkeep.h"
#include "engine/world_state.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

// One file with what has been made of it so far: first the parsed node, then the template tree.
// Both are empty until somebody asks.
struct File {
  std::string folder;  // below data/: "units/ants"
  std::string stem, path, shownName;
  std::mutex parsing;
  std::optional<Node> node;
  Object* loaded = nullptr;
  std::future<void> preloading;

  // The lock lets a background thread and the game ask at once: one parses and the other waits for
  // the result. When parsing throws, `node` stays empty and the next call tries again.
  const Node& parsed() {
    const std::lock_guard lock(parsing);
    if (node) return *node;
    const std::optional<std::string> text = platform::readFile(path);
    if (!text) throw DataError(shownName + ": cannot be read");
    return node.emplace(parseYaml(*text, shownName));
  }

  // The slash is tested so that "units/ants" lies in "units" but not in "unit". An empty folder
  // name holds everything.
  bool liesIn(std::string_view above) const {
    return above.empty() || folder == above || (folder.starts_with(above) && folder[above.size()] == '/');
  }
};

class Index {
 public:
  // The files must be listed before "paths" can be looked up among them. `dataFolder` accepts only
  // a folder that has this file.
  Index() {
    add(dataFolder());
    Fields::read(find("paths")->parsed(), paths_);
    for (const auto& [prefix, folders] : paths_) templateFolders_.insert(folders.begin(), folders.end());
  }

  void add(const std::string& root) {
    for (const std::string& path : platform::filesBelow(root, ".yaml")) {
      const std::size_t slash = path.rfind('/'), name = slash + 1;  // 0 without a folder
      File& file = files.emplace_back();
      // "units/ants/red.yaml" gives the folder "units/ants" and the stem "red".
      file.folder = path.substr(0, slash == path.npos ? 0 : slash);
      file.stem = path.substr(name, path.rfind('.') - name);
      file.path = join(root, '/', path);
      file.shownName = join(std::string_view(root).substr(root.rfind('/') + 1), '/', path);
      // Files of folders added later stand behind earlier ones of the same stem, so the earlier
      // ones win every search that fits both.
      byStem_[file.stem].push_back(&file);
    }
  }

  // Any file; the path before its name is a folder of data/.
  File* find(std::string_view path) const {
    // Without a prefix only a file directly in data/ fits, while "tables/items" may lie at any
    // depth below tables.
    const auto [prefix, candidates] = splitPath(path);
    for (File* file : candidates)
      if (prefix.empty() ? file->folder.empty() : file->liesIn(prefix)) return file;
    return nullptr;
  }

  // Unlike in `find`, a bare name fits a template in any folder.
  File* findTemplate(std::string_view path) const {
    const auto [prefix, candidates] = splitPath(path);
    for (File* file : candidates)
      if (isTemplate(*file) && answersTo(*file, prefix)) return file;
    return nullptr;
  }

  bool isTemplate(const File& file) const {
    return std::ranges::any_of(templateFolders_, [&](const std::string& folder) { return file.liesIn(folder); });
  }

  // A deque, because a file holds a mutex and cannot be moved, and `byStem_` and the background
  // work keep pointers that must outlast additions.
  std::deque<File> files;

 private:
  // "Prefabs/Ant" gives the prefix "Prefabs" and all files with the stem "Ant". The result borrows
  // from the given path and from the index, so it must not be kept across `add`.
  std::pair<std::string_view, std::span<File* const>> splitPath(std::string_view path) const {
    const std::size_t slash = path.rfind('/');
    const auto found = byStem_.find(path.substr(slash + 1));
    if (found == byStem_.end()) return {};
    return {path.substr(0, slash == path.npos ? 0 : slash), found->second};
  }

  // The first known name that begins the prefix, in the order of the map, decides alone. If there
  // is none, the prefix is itself taken as a folder.
  bool answersTo(const File& file, std::string_view prefix) const {
    for (const auto& [known, folders] : paths_)
      if (prefix.starts_with(known))
        return std::ranges::any_of(folders, [&](const std::string& folder) { return file.liesIn(folder); });
    return file.liesIn(prefix);
  }

  TextMap<std::vector<File*>> byStem_;
  std::map<std::string, std::vector<std::string>> paths_;
  std::set<std::string> templateFolders_;
};

Index& files() {
  // Never destroyed, so detached threads can still read it while the program ends.
  static Index& index = *new Index;
  return index;
}

// Every text that is the name of a template counts as one: parsing a file too many does no harm.
void parseAllNamedIn(const Node& node, std::set<File*>& seen) {
  // A file enters `seen` before its contents are followed, so files that name each other do not
  // recurse forever.
  for (const Node& item : node.items) parseAllNamedIn(item, seen);
  if (node.key == "joinedBy")
    for (File& file : files().files)
      if (file.liesIn(node.text) && seen.insert(&file).second) parseAllNamedIn(file.parsed(), seen);
  File* named = node.isScalar() ? files().findTemplate(node.text) : nullptr;
  // An area that is merely mentioned is not followed; only one that is extended is parsed.
  if (named && (!named->liesIn("areas") || node.key == "extends") && seen.insert(named).second)
    parseAllNamedIn(named->parsed(), seen);
}

// Kept inside a function so that the list exists as soon as the first static `DataCheck` of any
// source file joins it.
std::vector<std::pair<const char*, void (*)(Problems&)>>& dataChecks() {
  static std::vector<std::pair<const char*, void (*)(Problems&)>> checks;
  return checks;
}

// What a file says of a component or a child; none when all of it comes from a base.
const Node* entryOf(const Node* object, const Component& component) {
  if (!object) return nullptr;
  // The part of a key after '#' only tells entries of one type apart, and "states" is another way
  // to write an animator.
  const auto found = std::ranges::find(object->items, &component.type(), [](const Node& entry) {
    return Type::named(entry.key == "states" ? "animator" : entry.key.substr(0, entry.key.find('#')));
  });
  return found == object->items.end() ? nullptr : &*found;
}

const Node* entryOf(const Node* object, const std::vector<Object*>& children, std::size_t index) {
  const Node* given = object ? object->find("children") : nullptr;
  if (!given || !given->isList()) return given ? given->find(children[index]->name) : nullptr;
  // A list adds its children behind the inherited ones: of 5 children with 2 given here, the first
  // 3 come from the base and index 3 is item 0.
  const std::size_t inherited = children.size() - given->items.size();
  return index < inherited ? nullptr : &given->items[index - inherited];
}

void validateTree(Object& object, const std::string& path, const Node* entry, const Node& above, Problems& problems) {
  // Where this file has no entry of its own, the closest one above it gives the place to report.
  const Node& nearest = entry ? *entry : above;
  for (Component* component : object.components()) {
    const Node* own = entryOf(entry, *component);
    problems.subject = join((own ? *own : nearest).where(), ": ", path, ": ", component->type().name);
    try {
      // A missing reference ends the check of this component only; other errors end that of the
      // whole file.
      Fields::check(*component, problems);
      component->validate(problems);
    } catch (const NoneError& error) {
      problems.add(error.what());
    }
  }
  const std::vector<Object*>& children = object.children();
  for (std::size_t i = 0; i < children.size(); ++i)
    validateTree(*children[i], join(path, '/', children[i]->name), entryOf(entry, children, i), nearest, problems);
}

void validateFile(File& file, Problems& problems) {
  // Parsed before the template test, so that tables and settings are checked for their syntax too.
  const Node& node = file.parsed();
  if (!files().isTemplate(file)) return;
  problems.subject = file.shownName;
  // A second file of the same name cannot be reached by its stem, and `load` below would check the
  // first one twice.
  if (const File* first = files().findTemplate(file.stem); first != &file)
    return problems.add("has the same name as " + first->shownName);
  if (!node.find("abstract")) validateTree(load(file.stem), file.stem, &node, node, problems);
}

}  // namespace

const std::string& dataFolder() {
  static const std::string& folder = *new std::string([] {
    std::error_code ignored;
    // The folders above the program are searched first, then those above the working directory. A
    // link that cannot be read gives an empty path, and the loop passes over it.
    for (fs::path above : {fs::read_symlink("/proc/self/exe", ignored), fs::current_path(ignored)})
      for (; above.has_relative_path(); above = above.parent_path())
        if (fs::exists(above / "data/paths.yaml", ignored)) return (above / "data").string();
    throw DataError("the folder \"data\" stands neither beside the program nor above it");
  }());
  return folder;
}

void addDataFolder(const std::string& folder) { files().add(folder); }

const Node* templateFile(std::string_view path) {
  File* file = files().findTemplate(path);
  return file ? &file->parsed() : nullptr;
}

Object* findTemplate(std::string_view path) {
  File* file = files().findTemplate(path);
  // The tree is built once; `buildTemplate` puts it into `loaded` itself.
  if (file && !file->loaded) World::buildTemplate(file->parsed(), file->stem, file->loaded);
  return file ? file->loaded : nullptr;
}

Object& load(std::string_view path) {
  if (Object* found = findTemplate(path)) return *found;
  reportFault(join("there is no template \"", path, '"'));
  static Object& standIn = templateFromYaml("{}", "missing");
  return standIn;
}

bool hasTemplate(std::string_view path) { return files().findTemplate(path); }

void forgetTemplate(std::string_view path) {
  File* file = files().findTemplate(path);
  if (!file || !file->loaded) return;
  // The tree goes before its node, since discarding still needs the node it was built from.
  World::get().discardTemplate(*std::exchange(file->loaded, nullptr), *file->node);
  file->node.reset();
  file->preloading = {};
}

// A missing file, a loaded one and a world not in real time all count as ready, because there is
// nothing to wait for. The background only parses; the tree is built by whoever calls `load`.
bool preload(std::string_view path) {
  File* file = files().findTemplate(path);
  if (!file || file->loaded || !World::get().inRealTime) return true;
  if (!file->preloading.valid())  // what is wrong with a file is found again by `load`
    file->preloading = std::async(std::launch::async, [file] {
      std::set<File*> seen{file};
      parseAllNamedIn(file->parsed(), seen);
    });
  // A wait of zero seconds asks for the state without blocking.
  return file->preloading.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

// Outside real time the work is not done at all, so it may only be a head start on something that
// is also done when needed. An exception leaving the thread would end the program, hence the
// catch.
void workAhead(void (*work)()) {
  if (!World::get().inRealTime) return;
  std::thread([work] {
    try {
      work();
    } catch (const std::exception&) {
    }
  }).detach();
}

Object& templateFromYaml(const std::string& yaml, const std::string& name) {
  Object* made = nullptr;
  // The node is never deleted, so whatever the template keeps of it stays valid.
  World::buildTemplate(*new Node(parseYaml(yaml, name)), name, made);
  return *made;
}

std::vector<std::string> dataFilesIn(std::string_view folder) {
  std::vector<std::string> stems;
  for (const File& file : files().files)
    if (file.liesIn(folder)) stems.push_back(file.stem);
  std::ranges::sort(stems);
  return stems;
}

const Node& dataFile(std::string_view path) {
  File* file = files().find(path);
  if (!file) throw DataError(join("data/", path, ".yaml: no such file"));
  return file->parsed();
}

DataCheck::DataCheck(const char* subject, void (*check)(Problems&)) { dataChecks().emplace_back(subject, check); }

std::vector<std::string> validateData() {
  Problems problems;
  // One bad file does not keep the others from being checked. The same message may come from
  // several files that share a broken base, and is listed once.
  const auto attempt = [&](auto&& check) {
    try {
      check();
    } catch (const std::exception& error) {
      if (std::ranges::find(problems.found, error.what()) == problems.found.end())
        problems.found.push_back(error.what());
    }
  };
  for (File& file : files().files) attempt([&] { validateFile(file, problems); });
  for (const auto& [subject, check] : dataChecks()) {
    problems.subject = subject;
    attempt([&, run = check] { run(problems); });
  }
  return problems.found;
}

}  // namespace engine
