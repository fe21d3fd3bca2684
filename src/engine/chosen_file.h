#pragma once
// Files that the player brings along.
#include <optional>
#include <string>

namespace engine::platform {

// None for anything but a regular file of at most so many bytes: a pipe or a device would never end.
std::optional<std::string> readRegularFile(const std::string& path, std::size_t mostBytes);

// The desktop's own dialog for choosing one file. It is a program of its own, and the game goes on beside it.
class FileDialog {
 public:
  struct Wish {
    std::string title, folder;
    std::string filterName, patterns;  // "*.json *.txt"
  };
  enum class State { Closed, Open, Chosen, Failed };

  FileDialog() = default;
  FileDialog(const FileDialog&) = delete;
  ~FileDialog() { close(); }

  void open(const Wish&);  // nothing happens while it is open
  void close();
  // Asked once a frame. Chosen and Failed (this system has no dialog) are answered once.
  State poll();
  const std::string& path() const { return path_; }

 private:
  int process_ = 0, output_ = -1;
  bool failed_ = false;
  std::string path_;
};

}  // namespace engine::platform
