#include "app/script.h"

#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <cstring>
#include <filesystem>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Game_ToScene.h"
#include "core/LateOnEnable.h"
#include "core/Locations.h"
#include "enemies/Npc_all.h"
#include "engine/draw/camera.h"
#include "engine/draw/canvas.h"
#include "engine/draw/screen.h"
#include "engine/engine.h"
#include "engine/input.h"
#include "engine/loop.h"
#include "engine/platform.h"
#include "engine/ui/interface.h"
#include "hud/Steering.h"

namespace {

struct Failure {
  std::string found;
};
struct ProgramEnds {
  bool killed = false;
};

// The words of one line.
class Words {
 public:
  explicit Words(std::string_view line) {
    for (std::size_t at = 0; (at = line.find_first_not_of(" \t\r", at)) != line.npos && line[at] != '#';) {
      const bool quoted = line[at] == '"';
      const std::size_t end = quoted ? line.find('"', ++at) : line.find_first_of(" \t\r#", at);
      if (quoted && end == line.npos) throw Failure{"the text has no end"};
      words_.push_back({std::string(line.substr(at, end - at)), quoted});
      at = quoted ? end + 1 : end;
    }
  }

  bool atEnd() const { return next_ == words_.size(); }
  bool nextIsQuoted() const { return !atEnd() && words_[next_].quoted; }
  bool take(std::string_view word) { return !atEnd() && !nextIsQuoted() && words_[next_].text == word && ++next_; }

  std::string text() {
    if (atEnd()) throw Failure{"the line ends too early"};
    return words_[next_++].text;
  }

  double number() {
    const std::string word = text();
    if (const std::optional<int> whole = parseInt(word)) return *whole;
    if (const std::optional<float> broken = parseFloat(word)) return *broken;
    if (plain().has(word)) return plain().getFloat(word);
    throw Failure{join('"', word, "\" is no number")};
  }

  int whole() {
    const std::string word = text();
    if (const std::optional<int> found = parseInt(word)) return *found;
    throw Failure{join('"', word, "\" is no whole number")};
  }

  int secondsAsFrames() {
    const double given = number();
    if (given < 0) throw Failure{"time does not run backward"};
    return toInt(std::round(given / kStepTime));
  }

  Key key() {
    const std::string name = text();
    std::string capital = name;
    if (!name.empty()) capital[0] = char(std::toupper(static_cast<unsigned char>(name[0])));
    for (const std::string& spelling : {capital, "Alpha" + name})
      if (const Key found(spelling); found) return found;
    throw Failure{"there is no such key; docs/scripts.md lists them"};
  }

  Vec2 place() { return {float(number()), float(number())}; }

  void end() {
    if (!atEnd()) throw Failure{join('"', text(), "\" is one word too many")};
  }

 private:
  struct Word {
    std::string text;
    bool quoted;
  };
  std::vector<Word> words_;
  std::size_t next_ = 0;
};

// ---- conditions ----

struct Finding {
  bool holds;
  std::string found;
};
using Condition = std::function<Finding()>;

class Comparison {
 public:
  explicit Comparison(Words& words) : sign_(words.text()) {
    if (!std::set<std::string>{"==", "!=", "<", "<=", ">", ">="}.contains(sign_))
      throw Failure{join('"', sign_, "\" is no comparison")};
  }
  template <class T>
  bool operator()(const T& a, const T& b) const {
    if (sign_ == "!=") return a != b;
    return (sign_[0] == '<' && a < b) || (sign_[0] == '>' && a > b) || (sign_.back() == '=' && a == b);
  }

 private:
  std::string sign_;
};

double storedNumber(const Store& store, const std::string& key) {
  const int whole = store.getInt(key);
  return float(whole) == store.getFloat(key) ? double(whole) : store.getFloat(key);
}

std::string describe(const Store& store, const std::string& key) {
  if (!store.has(key)) return "absent";
  if (store.holdsText(key)) return join('"', store.getText(key), '"');
  return storedNumber(store, key) == store.getInt(key) ? join(store.getInt(key)) : join(store.getFloat(key));
}

std::vector<std::string> visibleTexts() {
  std::vector<std::string> texts = screen::visibleTexts();
  for (std::string& text : ui::visibleTexts()) texts.push_back(std::move(text));
  return texts;
}

std::string listTexts() {
  std::string all;
  for (const std::string& text : visibleTexts()) all += join(all.empty() ? "\"" : " \"", text, '"');
  return all.empty() ? "no text" : all;
}

std::string currentArea() { return Game::Scene_TagObj ? Game::Scene_TagObj->name : "none"; }
const RoleAttributes* bodyStats() { return Game::Player_obj ? Game::Player_obj->find<RoleAttributes>() : nullptr; }

std::string describeBody() {
  if (!Game::Player_obj) return "no body";
  const Object& body = *Game::Player_obj;
  return join(body.name, " at ", withDecimals(body.place().x, 2), ' ', withDecimals(body.place().y, 2), " heading ",
              toInt(wrapAngle(-body.angle())), " health ", bodyStats() ? bodyStats()->Hp : 0);
}

int livingUnits(const std::string& name) {
  int count = 0;
  for (const Object* root : rootObjects())
    root->eachBelow<RoleAttributes>(
        [&](const RoleAttributes& unit) { count += unit.object().isActive() && unit.Hp > 0 && unit.Name == name; });
  return count;
}

Condition storeCondition(const Store& store, Words& words) {
  const std::string key = words.text();
  if (words.take("absent")) return [=, &store] { return Finding{!store.has(key), describe(store, key)}; };
  const Comparison compare(words);
  if (words.nextIsQuoted())
    return [=, &store, text = words.text()] {
      return Finding{store.holdsText(key) && compare(store.getText(key), text), describe(store, key)};
    };
  return [=, &store, number = words.number()] {
    const bool isNumber = store.has(key) && !store.holdsText(key);
    return Finding{isNumber && compare(storedNumber(store, key), number), describe(store, key)};
  };
}

Condition textCondition(const std::string& part, bool wanted) {
  return [=] {
    const auto shows = [&](const std::string& text) { return text.find(part) != text.npos; };
    const bool holds = std::ranges::any_of(visibleTexts(), shows) == wanted;
    return Finding{holds, holds ? "" : listTexts()};
  };
}

Condition readCondition(Words& words) {
  if (words.take("plain")) return storeCondition(plain(), words);
  if (words.take("protected")) return storeCondition(secure(), words);
  if (words.take("text")) return textCondition(words.text(), true);
  if (words.take("no")) {
    if (!words.take("text")) throw Failure{"only \"text\" can follow \"no\""};
    return textCondition(words.text(), false);
  }
  if (words.take("area")) return [id = words.text()] { return Finding{currentArea() == id, currentArea()}; };
  if (words.take("body"))
    return [name = words.text()] {
      const Ref<Object> body = Game::Player_obj;
      const bool byStats = bodyStats() && bodyStats()->Name == name;
      return Finding{body && (body->name == name || byStats), describeBody()};
    };
  if (words.take("units")) {
    const std::string name = words.text();
    const Comparison compare(words);
    return [=, count = words.number()] {
      return Finding{compare(1.0 * livingUnits(name), count), join(livingUnits(name))};
    };
  }
  if (words.take("near")) {
    const Vec2 place = words.place();
    return [=, reach = words.number()] {
      return Finding{Game::Player_obj && distance(Game::Player_obj->place(), place) <= reach, describeBody()};
    };
  }
  if (words.take("health")) {
    const Comparison compare(words);
    return [=, health = words.number()] {
      return Finding{bodyStats() && compare(1.0 * bodyStats()->Hp, health), describeBody()};
    };
  }
  throw Failure{join('"', words.text(), "\" is no condition")};
}

// ---- commands ----

// What outlasts a restart of the program.
struct Progress {
  enum class Scene { None, Title, World };

  std::size_t line = 0;
  Scene scene = Scene::None;  // opened again after a restart, unless the script says `start` itself
  std::uint64_t seed = 1;
  Vec2 window{screen::kWidth, screen::kHeight};
  double clock = 0;  // the device's, when the program ended
  bool failed = false, finished = false, endedOnPurpose = false;
};

std::time_t readClock(const std::string& text) {
  std::tm local{.tm_isdst = -1};
  const char* end = strptime(text.c_str(), "%Y-%m-%d %H:%M:%S", &local);
  if (!end || *end) throw Failure{"expected a time like 2026-03-01 09:30:00"};
  return std::mktime(&local);
}

// All of the area's ground, walls and zones, by day and without the interface.
void drawOverview() {
  if (!Game::Scene_TagObj) throw Failure{"there is no area"};
  Vec2 least{kParkedBeyond, kParkedBeyond}, most = least * -1;
  Game::Scene_TagObj->eachBelow<Collider>([&](const Collider& collider) {
    if (!collider.isRunning() || collider.body()) return;
    const Rect box = collider.bounds();
    least = {std::min(least.x, box.x), std::min(least.y, box.y)};
    most = {std::max(most.x, box.x + box.width), std::max(most.y, box.y + box.height)};
  });
  if (most.x < least.x) throw Failure{"the area has no ground"};

  static Object& eye = templateFromYaml("camera: {nearest: -49, onScreen: false}");  // night and shade lie nearer
  Camera& camera = eye.get<Camera>();
  eye.place((least + most) / 2);
  const Rect box = screen::whole();
  camera.size = std::max(most.y - least.y, (most.x - least.x) * box.height / box.width) / 2;
  screen::draw([&] { canvas::view(camera, box); });
}

class ScriptPlayer {
 public:
  ScriptPlayer(Progress& progress, bool forgiveFaults) : progress_(progress), forgiveFaults_(forgiveFaults) {
    seedRandom(progress.seed);
    screen::simulateWindow(progress.window);
    setClock(progress.clock ? std::time_t(progress.clock) : readClock("2026-03-01 09:30:00"));
  }

  void run(const std::string& line) {
    Words words(line);
    if (words.atEnd()) return;
    const std::string command = words.text();
    faultsBefore_ = loop::faultCount();
    if (!prepare(command, words)) {
      if (!started_) start();
      if (!observe(command, words) && !act(command, words)) throw Failure{join('"', command, "\" is no command")};
    }
    words.end();
    failOnFault();
  }

 private:
  void failOnFault() const {
    if (loop::faultCount() > faultsBefore_ && !forgiveFaults_) throw Failure{"a fault, see above"};
  }

  void setClock(std::time_t now) {
    loop::simulateClock(now);
    progress_.clock = double(now);
  }

  void frame() {
    loop::frame(kStepTime);
    progress_.clock += kStepTime;
    failOnFault();
    if (loop::request() == loop::Request::None) return;
    progress_.scene = loop::request() == loop::Request::Quit ? Progress::Scene::None : Progress::Scene::Title;
    throw ProgramEnds();
  }

  void wait(int frames) {
    while (frames-- > 0) frame();
  }

  void waitUntil(const Condition& condition, int frames) {
    for (; !condition().holds; frame())
      if (frames-- <= 0) throw Failure{"found " + condition().found};
  }

  // Two keys a second, by turns.
  void pressUntil(const Condition& condition, int frames, Words& words) {
    std::vector<Key> keys;
    do keys.push_back(words.key());
    while (!words.atEnd());
    for (std::size_t turn = 0; !condition().holds; frames -= 30) {
      if (frames <= 0) throw Failure{"found " + condition().found};
      hold(keys[turn++ % keys.size()], 1);
      wait(28);
    }
  }

  void hold(Key key, int frames) {
    input::feed::key(key, true);
    wait(frames);
    input::feed::key(key, false);
    frame();
  }

  // Until an area stands and nothing covers it.
  void waitForArea() {
    constexpr int kPatience = 20 * 60;
    waitUntil(
        [] {
          const bool covered = !LateOnEnable::IsLoadOver || Game_ToScene::isUnderWay();
          return Finding{Game::Scene_TagObj && !covered, "no area in sight, but " + listTexts()};
        },
        kPatience);
  }

  void travel(const Location& target) {
    if (!target.exists()) throw Failure{"there is no such area or no such arrival"};
    waitForArea();
    Game_ToScene::IsFixed = false;
    Game_ToScene::ToScene(target.area, target.arrival, Game::User_Num == kShip ? kShipsOnly : kByLand, kArea);
    waitForArea();
    if (Game::TagScene_ID != target.area) throw Failure{"found " + currentArea()};
  }

  void start() {
    started_ = true;
    if (progress_.scene == Progress::Scene::None) return;
    openScene(progress_.scene == Progress::Scene::World ? "playing" : setting<std::string>("firstScene"));
    wait(2);
  }

  static void write(Store& store, Words& words) {
    const std::string key = words.text();
    const bool isText = words.nextIsQuoted();
    const std::string value = words.text();
    if (isText)
      store.setText(key, value);
    else if (const std::optional<int> whole = parseInt(value))
      store.setInt(key, *whole);
    else if (const std::optional<float> number = parseFloat(value))
      store.setFloat(key, *number);
    else
      throw Failure{"a text stands in double quotes"};
    flushStores();
  }

  // The commands that need no running game.
  bool prepare(const std::string& command, Words& words) {
    if (command == "seed") {
      seedRandom(progress_.seed = std::int64_t(clamp(words.number(), -1e18, 1e18)));
    } else if (command == "clock") {
      const std::string date = words.text();
      setClock(readClock(join(date, ' ', words.text())));
    } else if (command == "window") {
      const Vec2 pixels{float(words.whole()), float(words.whole())};
      if (!Rect{320, 180, 3520, 1980}.contains(pixels)) throw Failure{"a window has 320 × 180 to 3840 × 2160 pixels"};
      screen::simulateWindow(progress_.window = pixels);
      if (started_) frame();
    } else if (command == "plain" || command == "protected") {
      write(command == "plain" ? plain() : secure(), words);
    } else if (command == "start") {
      progress_.scene = words.take("world") ? Progress::Scene::World : Progress::Scene::Title;
      words.end();
      start();
    } else if (command == "restart" || command == "kill") {
      words.end();
      throw ProgramEnds{command == "kill"};
    } else if (command == "expect") {  // the stores can be asked between a restart and the start
      if (Words peek = words; !started_ && !peek.take("plain") && !peek.take("protected")) start();
      if (const Finding finding = readCondition(words)(); !finding.holds) throw Failure{"found " + finding.found};
    } else {
      return false;
    }
    return true;
  }

  bool observe(const std::string& command, Words& words) {
    if (command == "wait") {
      wait(words.secondsAsFrames());
    } else if (command == "until") {
      const Condition condition = readCondition(words);
      if (!words.take("within")) throw Failure{"expected \"within\" and seconds"};
      const int frames = words.secondsAsFrames();
      words.take("pressing") ? pressUntil(condition, frames, words) : waitUntil(condition, frames);
    } else if (command == "shot" || command == "overview") {
      if (!screen::isOpen()) screen::open(false);
      command == "shot" ? loop::draw() : drawOverview();
      if (!screen::savePicture(words.text())) throw Failure{"the picture cannot be written"};
    } else if (command == "dump") {
      for (const auto& [name, store] : {std::pair("plain", &plain()), std::pair("protected", &secure())})
        for (const std::string& key : store->keys())
          std::printf("%s %s %s\n", name, key.c_str(), describe(*store, key).c_str());
      std::printf("area %s\nbody %s\ntexts %s\n", currentArea().c_str(), describeBody().c_str(), listTexts().c_str());
    } else {
      return false;
    }
    return true;
  }

  void tap(Vec2 place) {
    input::feed::pointer(0, place, true);
    frame();
    input::feed::pointer(0, place, false);
    wait(2);
  }

  static Object& body() {
    if (!Game::Player_obj) throw Failure{"there is no body"};
    return *Game::Player_obj;
  }

  static Vec2 readStick(Words& words) {
    if (words.take("off")) return {};
    const float angle =
        words.take("toward") ? heading(body().place(), words.place()) - viewAngle() : -float(words.number());
    return direction(angle) * float(words.number());
  }

  bool act(const std::string& command, Words& words) {
    if (command == "press") {
      const std::optional<Vec2> button = ui::findButton(words.text());
      if (!button) throw Failure{"no such button among " + listTexts()};
      tap(*button);
    } else if (command == "tap") {
      tap(words.place());
    } else if (command == "stick") {
      input::feed::stick(readStick(words));
    } else if (command == "key") {
      const Key key = words.key();
      hold(key, words.atEnd() ? 1 : std::max(words.secondsAsFrames(), 1));
    } else if (command == "type") {
      if (!input::isTyping()) frame();  // an input that has just appeared takes the focus in its first frame
      if (!input::isTyping()) throw Failure{"no text input has the focus"};
      input::feed::text(words.text());
      frame();
    } else if (command == "spawn") {
      const Object* unit = Npc_all::templateOf(words.whole());
      if (!unit) throw Failure{"that slot has no unit"};
      instantiate(*unit, body().place() + words.place());
      frame();
    } else if (command == "travel") {
      travel({words.text(), words.text()});
    } else if (command == "at") {
      body().place(words.place());
    } else {
      return false;
    }
    return true;
  }

  Progress& progress_;
  bool forgiveFaults_, started_ = false;
  int faultsBefore_ = 0;  // this line
};

// One life of the program, from where the script stands to its end or the next restart.
void live(const std::string& name, const std::vector<std::string>& lines, Progress& progress, bool keepGoing) {
  ScriptPlayer player(progress, keepGoing);
  try {
    while (progress.line < lines.size() && (keepGoing || !progress.failed)) {
      const std::string& line = lines[progress.line++];
      try {
        player.run(line);
      } catch (const Failure& failure) {
        std::printf("%s:%zu: %s\n  %s\n", name.c_str(), progress.line, line.c_str(), failure.found.c_str());
        progress.failed = true;
      }
      std::fflush(stdout);
    }
    progress.finished = true;
  } catch (const ProgramEnds& end) {
    const std::string& cutShort = lines[progress.line - 1];
    if (Words words(cutShort); words.take("wait") || words.take("until")) --progress.line;
    if (end.killed) {
      progress.failed |= loop::faultCount() > 0;
      progress.endedOnPurpose = true;
      std::raise(SIGKILL);
    }
  }
  loop::shutDown();
  if (loop::faultCount() > 0 && !std::exchange(progress.failed, true))
    std::printf("%s:%zu: a fault, see above\n", name.c_str(), progress.line);
  progress.endedOnPurpose = true;
}

}  // namespace

std::string makeTemporaryFolder() {
  std::string folder = std::filesystem::temp_directory_path() / "gearfall-XXXXXX";
  if (!mkdtemp(folder.data())) throw std::runtime_error(join("no temporary folder: ", std::strerror(errno)));
  return folder;
}

bool playScriptFile(const std::string& name, const std::string& script, bool keepGoing) {
  constexpr std::string_view kByteOrderMark = "\xef\xbb\xbf";
  const std::vector<std::string> lines =
      split(script.substr(script.starts_with(kByteOrderMark) ? kByteOrderMark.size() : 0), '\n');
  const std::string folder = makeTemporaryFolder();
  void* shared = mmap(nullptr, sizeof(Progress), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  Progress& progress = *new (shared) Progress;
  while (!progress.finished) {
    std::fflush(nullptr);
    const pid_t child = fork();
    if (child == 0) {
      prctl(PR_SET_PDEATHSIG, SIGKILL);  // an interrupted script leaves no game running
      try {
        loop::persistentFolder(folder);
        openStores(folder);
        live(name, lines, progress, keepGoing);
      } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
      }
      std::fflush(nullptr);
      _exit(0);
    }
    if (child > 0) waitpid(child, nullptr, 0);
    if (std::exchange(progress.endedOnPurpose, false)) continue;
    std::printf("%s:%zu: the program ended with a failure\n", name.c_str(), progress.line);
    progress.failed = progress.finished = true;
  }
  const bool held = !progress.failed;
  munmap(shared, sizeof(Progress));
  std::filesystem::remove_all(folder);
  return held;
}

std::string playScriptHere(const std::string& script) {
  static Progress progress;
  static ScriptPlayer player(progress, true);  // the test itself counts the faults
  for (const std::string& line : split(script, '\n')) {
    try {
      player.run(line);
    } catch (const Failure& failure) {
      return join(line, "\n  ", failure.found);
    } catch (const ProgramEnds&) {
      return line + "\n  the program ended, which only a script file can follow";
    }
  }
  return {};
}
