/*
 * Reads regular files up to a size limit, and runs a file dialog as a child process that prints
 * the chosen path into a pipe. open starts the child and keeps the reading end, poll checks
 * without waiting whether it has ended and then collects the path, and close kills and reaps a
 * child that still runs. While no dialog runs, process_ is 0 and output_ is -1.
 */
#include "engine/chosen_file.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <utility>
#include <vector>

namespace engine::platform {
namespace {

// The process, or 0. No shell stands between: each word is one argument, whatever it holds.
int launch(std::vector<std::string> words, int output) {
  std::vector<char*> arguments;
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  // Both ends of the pipe close on exec, but the copy made here does not, so the child keeps only
  // its standard output.
  posix_spawn_file_actions_adddup2(&actions, output, STDOUT_FILENO);
  pid_t process = 0;
  const int error = posix_spawnp(&process, arguments[0], &actions, nullptr, arguments.data(), environ);
  posix_spawn_file_actions_destroy(&actions);
  return error ? 0 : process;
}

// False when there is more than `most`, or the reading failed.
bool readRest(int file, std::string& content, std::size_t most) {
  char block[1 << 15];
  ssize_t size;
  while ((size = read(file, block, sizeof block)) > 0 && content.size() + size <= most) content.append(block, size);
  return size == 0;
}

}  // namespace

std::optional<std::string> readRegularFile(const std::string& path, std::size_t mostBytes) {
  // Without O_NONBLOCK, opening a pipe that nobody writes to would hang before fstat could turn it
  // down.
  const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK | O_NOCTTY);
  if (file < 0) return std::nullopt;
  struct stat facts {};
  std::string content;
  const bool whole = fstat(file, &facts) == 0 && S_ISREG(facts.st_mode) && readRest(file, content, mostBytes);
  close(file);
  return whole ? std::optional(std::move(content)) : std::nullopt;
}

void FileDialog::open(const Wish& wish) {
  if (process_) return;
  path_.clear();
  int ends[2];
  if ((std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY")) && pipe2(ends, O_CLOEXEC) == 0) {
    process_ = launch({"zenity", "--file-selection", "--title=" + wish.title, "--filename=" + wish.folder + "/",
                       "--file-filter=" + wish.filterName + " | " + wish.patterns},
                      ends[1]);
    // The second program is tried only when the first could not be started.
    if (!process_)
      process_ = launch({"kdialog", "--title", wish.title, "--getopenfilename", wish.folder, wish.patterns}, ends[1]);
    ::close(ends[1]);
    output_ = ends[0];
    fcntl(output_, F_SETFL, O_NONBLOCK);
  }
  failed_ = !process_;
  if (failed_) close();
}

void FileDialog::close() {
  if (process_) {
    kill(process_, SIGKILL);
    // The wait reaps the killed child, which would otherwise remain as a zombie.
    waitpid(std::exchange(process_, 0), nullptr, 0);
  }
  if (output_ >= 0) ::close(std::exchange(output_, -1));
}

FileDialog::State FileDialog::poll() {
  constexpr std::size_t kLongestPath = 1 << 14;
  constexpr int kCancelled = 1;
  if (!process_) return std::exchange(failed_, false) ? State::Failed : State::Closed;
  int status = 0;
  if (waitpid(process_, &status, WNOHANG) == 0) return State::Open;
  // The child is already reaped, so close must not signal its number, which the system may have
  // given to another process.
  process_ = 0;
  readRest(output_, path_, kLongestPath);
  close();
  if (path_.ends_with('\n')) path_.pop_back();
  // Death by a signal or an exit code above 1 counts as a failure, while 1 means that the player
  // cancelled.
  if (!WIFEXITED(status) || WEXITSTATUS(status) > kCancelled) return State::Failed;
  return WEXITSTATUS(status) == kCancelled || path_.empty() ? State::Closed : State::Chosen;
}

}  // namespace engine::platform
