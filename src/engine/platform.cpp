#include "engine/platform.h"

#include <SDL.h>
#include <dirent.h>
#include <fcntl.h>
#include <ifaddrs.h>
#include <malloc.h>
#include <net/if.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>

#include "engine/draw/screen.h"
#include "engine/loop.h"
#include "engine/texts.h"
#include "engine/world_state.h"

namespace engine {
namespace {

constexpr std::string_view kDraftEnding = ".unfinished";

std::string folder, ownClipboard;
std::optional<double> clockAtStart;
int frameRate = 60;
loop::Request requested = loop::Request::None;

// Tests and play scripts leave the desktop alone.
bool onDesktop() { return World::get().inRealTime; }

void addFilesBelow(const std::string& root, const std::string& path, std::string_view ending,
                   std::vector<std::string>& found) {
  DIR* const open = opendir((root + path).c_str());
  if (!open) return;
  while (const dirent* entry = readdir(open)) {
    const std::string_view name = entry->d_name;
    const std::string below = join(path, name);
    if (name.ends_with(ending))
      found.push_back(below);
    else if (!name.starts_with('.') && entry->d_type != DT_REG)  // whatever is no folder after all has no files
      addFilesBelow(root, below + '/', ending, found);
  }
  closedir(open);
}

}  // namespace

loop::Request loop::request() { return requested; }
void loop::persistentFolder(const std::string& path) { folder = path; }
void loop::simulateClock(std::time_t start) { clockAtStart = double(start) - realTime(); }

namespace platform {

const std::string& version() {
  static const std::string number = GEARFALL_VERSION;
  return number;
}

bool hasPermission(std::string_view) { return true; }
void requestPermission(std::string_view) {}

bool isOnline() {
  if (!onDesktop()) return true;
  ifaddrs* all = nullptr;
  if (getifaddrs(&all) != 0) return false;
  bool online = false;
  for (const ifaddrs* one = all; one; one = one->ifa_next)
    online |= (one->ifa_flags & (IFF_RUNNING | IFF_LOOPBACK)) == IFF_RUNNING;
  freeifaddrs(all);
  return online;
}

// A laptop that also takes fingers is played by keys all the same.
bool hasTouchScreen() { return std::string_view(SDL_GetPlatform()) == "Android"; }

Vec2 screenSize() { return screen::windowSize(); }

void openWebAddress(const std::string& url) {
  if (!url.starts_with("https://") && !url.starts_with("http://")) return warnOnce("not a web address: " + url);
  if (onDesktop() && SDL_OpenURL(url.c_str()) != 0) warnOnce("cannot open " + url + ": " + SDL_GetError());
}

void vibrate(float seconds) {
  if (SDL_GameController* pad = onDesktop() ? SDL_GameControllerFromPlayerIndex(0) : nullptr)
    SDL_GameControllerRumble(pad, 0x8000, 0x4000, toInt(seconds * 1000));
}

void keepScreenAwake(bool on) {
  if (onDesktop()) on ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

void frameRateTarget(int rate) { frameRate = rate > 0 ? clamp(rate, 10, 60) : 60; }
int frameRateTarget() { return frameRate; }

void verticalSync(bool on) {
  if (onDesktop()) SDL_GL_SetSwapInterval(on);
}

std::string clipboard() {
  if (!onDesktop()) return ownClipboard;
  char* held = SDL_GetClipboardText();
  std::string text = held ? held : "";
  SDL_free(held);
  return text;
}

void clipboard(const std::string& text) {
  ownClipboard = text;
  if (onDesktop()) SDL_SetClipboardText(text.c_str());
}

// A piece of music is computed in tens of megabytes. Left to itself the C library learns to keep such blocks, and keeps
// a store of freed memory for every thread that has ever drawn a picture or computed a clip.
void spareMemory() {
#ifdef __GLIBC__
  mallopt(M_MMAP_THRESHOLD, 1 << 20);
  mallopt(M_TRIM_THRESHOLD, 4 << 20);
  mallopt(M_ARENA_MAX, 2);
#endif
}

void returnMemory() {
#ifdef __GLIBC__
  malloc_trim(0);
#endif
}

void quit() {
  if (requested == loop::Request::None) requested = loop::Request::Quit;
}
void startAfresh() { requested = loop::Request::StartAfresh; }

DateTime now() {
  const std::time_t moment = clockAtStart ? std::time_t(*clockAtStart + realTime()) : std::time(nullptr);
  std::tm local{};
  localtime_r(&moment, &local);
  return {local.tm_year + 1900, local.tm_mon + 1, local.tm_mday, local.tm_hour, local.tm_min, local.tm_sec};
}

const std::string& persistentFolder() {
  if (!folder.empty()) return folder;
  char* usual = SDL_GetPrefPath(nullptr, "gearfall");
  folder = usual ? std::filesystem::path(usual).parent_path().string() : "saves";  // the player is told of that one
  SDL_free(usual);
  return folder;
}

bool fileExists(const std::string& path) { return access(path.c_str(), F_OK) == 0; }

bool createFolder(const std::string& path) {
  std::error_code error;
  std::filesystem::create_directories(path, error);
  return !error;
}

std::vector<std::string> filesBelow(const std::string& folder, std::string_view ending) {
  std::vector<std::string> found;
  addFilesBelow(folder + '/', "", ending, found);
  // A folder's own files and those below it stand together, whatever letters other folders' names go on with.
  const auto rank = [](char letter) { return letter == '/' ? '\0' : letter; };
  std::ranges::sort(found, [&](const std::string& a, const std::string& b) {
    return std::ranges::lexicographical_compare(a, b, {}, rank, rank);
  });
  return found;
}

std::optional<std::string> readFile(const std::string& path) {
  const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) return std::nullopt;
  std::string content;
  char block[1 << 15];
  ssize_t size;
  while ((size = read(file, block, sizeof block)) > 0) content.append(block, size);
  close(file);
  return size == 0 ? std::optional(std::move(content)) : std::nullopt;
}

bool writeFile(const std::string& path, std::string_view content) {
  std::string draft = join(path, ".XXXXXX", kDraftEnding);
  const int file = mkstemps(draft.data(), int(kDraftEnding.size()));  // readable by its owner alone
  if (file < 0) return false;
  for (ssize_t size; !content.empty() && (size = write(file, content.data(), content.size())) > 0;)
    content.remove_prefix(size);
  const bool written = content.empty() && fsync(file) == 0;
  if (close(file) == 0 && written && rename(draft.c_str(), path.c_str()) == 0) return true;
  unlink(draft.c_str());
  return false;
}

void removeDrafts(const std::string& folder) {
  for (const std::string& draft : filesBelow(folder, kDraftEnding)) unlink(join(folder, '/', draft).c_str());
}

}  // namespace platform
}  // namespace engine
