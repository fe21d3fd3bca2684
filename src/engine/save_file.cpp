// The stores on the disk. Whatever goes wrong here, the player is told, and no file of his is overwritten.
#include "engine/save_file.h"

#include <fcntl.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <sqlite3.h>
#include <sys/file.h>
#include <unistd.h>

#include <bit>
#include <cstring>
#include <filesystem>
#include <memory>

#include "engine/draw/text.h"
#include "engine/platform.h"
#include "engine/store_state.h"
#include "engine/texts.h"
#include "engine/world.h"

namespace engine {
namespace {

namespace fs = std::filesystem;
using Table = Store::Table;

constexpr const char *kSaveName = "save.db", *kLogName = "save.db-wal", *kKeyName = "install.key";
constexpr const char* kCopyName = "last-good";  // the folder with the save and its key as they were at the last start
constexpr const char* kLossName = "loss.txt";   // what a recovery has to tell, until the player has been told

struct Damaged {};
struct Unusable {
  std::string why;
  bool inUse = false;  // by another run of the game
};

// A row is its key's length, the key, the kind of value and the value's bytes.
std::string pack(const std::string& key, const Table::Value& value) {
  std::string row = join(key.size(), ':', key, char('0' + value.index()));
  if (const auto* number = std::get_if<int>(&value)) row.append(reinterpret_cast<const char*>(number), 4);
  if (const auto* number = std::get_if<float>(&value)) row.append(reinterpret_cast<const char*>(number), 4);
  if (const auto* text = std::get_if<std::string>(&value)) row += *text;
  return row;
}

std::pair<std::string, Table::Value> unpack(std::string_view row) {
  const std::size_t colon = row.find(':');
  const int size = parseInt(row.substr(0, colon)).value_or(-1);
  if (colon == row.npos || size < 0 || colon + 1 + size >= row.size()) throw Damaged();
  std::string key(row.substr(colon + 1, size));
  const char kind = row[colon + 1 + size];
  const std::string_view bytes = row.substr(colon + 2 + size);
  if (kind == '3') return {key, std::string(bytes)};
  if (bytes.size() != 4 || (kind != '1' && kind != '2')) throw Damaged();
  int bits;
  std::memcpy(&bits, bytes.data(), 4);
  return {key, kind == '1' ? Table::Value(bits) : Table::Value(std::bit_cast<float>(bits))};
}

// FNV-1a over a row and where it lies. The file holds the sum of them all, which also misses a row that is gone.
std::uint64_t checkOf(bool sealed, std::int64_t row, std::string_view bytes) {
  constexpr std::uint64_t kPrime = 0x100000001b3;
  std::uint64_t check = (0xcbf29ce484222325 ^ (std::uint64_t(row) * 2 + sealed)) * kPrime;
  for (const unsigned char byte : bytes) check = (check ^ byte) * kPrime;
  return check;
}

// AES-256-GCM under the installation's key: a nonce, the sealed bytes, a tag.
class Seal {
 public:
  static constexpr std::size_t kKeySize = 32;

  explicit Seal(const std::string& key) {
    EVP_CipherInit_ex(cipher_.get(), EVP_aes_256_gcm(), nullptr, bytesOf(key), nullptr, 1);
    RAND_bytes(nonce_.data(), kNonce);
  }

  std::string close(std::string_view open) {
    for (unsigned char& digit : nonce_)  // counts on from a random start
      if (++digit) break;
    std::string sealed(nonce_.begin(), nonce_.end());
    sealed.resize(kNonce + open.size() + kTag);
    unsigned char* out = bytesOf(sealed) + kNonce;
    int size = 0;
    EVP_EncryptInit_ex(cipher_.get(), nullptr, nullptr, nullptr, nonce_.data());
    EVP_EncryptUpdate(cipher_.get(), out, &size, bytesOf(open), int(open.size()));
    EVP_EncryptFinal_ex(cipher_.get(), out + size, &size);
    EVP_CIPHER_CTX_ctrl(cipher_.get(), EVP_CTRL_GCM_GET_TAG, kTag, out + open.size());
    return sealed;
  }

  std::string open(std::string_view sealed) {
    if (sealed.size() < kNonce + kTag) throw Damaged();
    std::string open(sealed.size() - kNonce - kTag, 0);
    int size = 0;
    EVP_DecryptInit_ex(cipher_.get(), nullptr, nullptr, nullptr, bytesOf(sealed));
    EVP_DecryptUpdate(cipher_.get(), bytesOf(open), &size, bytesOf(sealed) + kNonce, int(open.size()));
    EVP_CIPHER_CTX_ctrl(cipher_.get(), EVP_CTRL_GCM_SET_TAG, kTag, bytesOf(sealed) + kNonce + open.size());
    if (EVP_DecryptFinal_ex(cipher_.get(), bytesOf(open) + size, &size) != 1) throw Damaged();
    return open;
  }

 private:
  static constexpr std::size_t kNonce = 12, kTag = 16;
  static unsigned char* bytesOf(std::string_view text) {
    return reinterpret_cast<unsigned char*>(const_cast<char*>(text.data()));
  }
  std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher_{EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free};
  std::array<unsigned char, kNonce> nonce_{};
};

std::string installationKey(const fs::path& folder) {
  const fs::path path = folder / kKeyName;
  if (platform::fileExists(path)) {
    const std::optional<std::string> key = platform::readFile(path);
    if (!key) throw Unusable{"install.key cannot be read"};
    return *key;
  }
  if (platform::fileExists(folder / kSaveName)) throw Damaged();
  std::string key(Seal::kKeySize, 0);
  if (RAND_bytes(reinterpret_cast<unsigned char*>(key.data()), int(key.size())) != 1 || !platform::writeFile(path, key))
    throw Unusable{"install.key cannot be written"};
  return key;
}

// An SQLite file. What the machine refuses is Unusable; every other error is the file's, and Damaged.
class Database {
 public:
  struct Release {
    void operator()(sqlite3* database) const { sqlite3_close(database); }
    void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
  };
  using Statement = std::unique_ptr<sqlite3_stmt, Release>;

  explicit Database(const fs::path& path) : path_(path) {
    sqlite3* opened = nullptr;
    const int result = sqlite3_open(path.c_str(), &opened);
    handle_.reset(opened);
    check(result);
  }

  void execute(const char* sql) { check(sqlite3_exec(handle_.get(), sql, nullptr, nullptr, nullptr)); }
  void rollBack() { sqlite3_exec(handle_.get(), "ROLLBACK", nullptr, nullptr, nullptr); }
  void tryToMergeLog() { sqlite3_exec(handle_.get(), "PRAGMA wal_checkpoint(TRUNCATE)", nullptr, nullptr, nullptr); }
  void mergeLogAtClose(bool on) { sqlite3_db_config(handle_.get(), SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, !on, nullptr); }

  Statement prepare(const std::string& sql) {
    sqlite3_stmt* statement = nullptr;
    check(sqlite3_prepare_v2(handle_.get(), sql.c_str(), -1, &statement, nullptr));
    return Statement(statement);
  }

  bool nextRow(const Statement& statement) { return check(sqlite3_step(statement.get())) == SQLITE_ROW; }

  void run(const Statement& statement) {
    const int result = sqlite3_step(statement.get());
    sqlite3_reset(statement.get());
    check(result);
  }

  // Whole, log included, or not at all.
  bool copyTo(const fs::path& path) {
    sqlite3_int64 size = 0;
    const std::unique_ptr<unsigned char, decltype(&sqlite3_free)> bytes(
        sqlite3_serialize(handle_.get(), "main", &size, 0), sqlite3_free);
    return bytes && platform::writeFile(path, {reinterpret_cast<const char*>(bytes.get()), std::size_t(size)});
  }

 private:
  int check(int result) const {
    switch (result) {
      case SQLITE_OK:
      case SQLITE_ROW:
      case SQLITE_DONE: return result;
      case SQLITE_READONLY:  // a wrong bit in the header can say so too
        if (access(path_.c_str(), W_OK) == 0 && access(path_.parent_path().c_str(), W_OK) == 0 &&
            (access((path_.string() + "-wal").c_str(), W_OK) == 0 || errno == ENOENT))
          throw Damaged();
        [[fallthrough]];
      case SQLITE_BUSY:
      case SQLITE_FULL:
      case SQLITE_IOERR:
      case SQLITE_CANTOPEN:
      case SQLITE_PERM:
      case SQLITE_NOMEM: throw Unusable{sqlite3_errstr(result), result == SQLITE_BUSY};
      default: throw Damaged();
    }
  }

  fs::path path_;
  std::unique_ptr<sqlite3, Release> handle_;
};

// Both stores lie in one file, so that one transaction holds all of a frame.
class SaveFile {
 public:
  // Reads it into the stores.
  SaveFile(const fs::path& folder, const std::string& key)
      : folder_(folder), key_(key), seal_(checkedKey(key)), database_(existingFile(folder)) {
    database_.mergeLogAtClose(false);  // a damaged file is set aside as it was found
    database_.execute("PRAGMA locking_mode = EXCLUSIVE");
    checkStructure();
    database_.execute("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL");
    database_.execute("DELETE FROM plain WHERE 0");  // a file that takes no writes says so now
    begin_ = database_.prepare("BEGIN"), commit_ = database_.prepare("COMMIT");
    StoreTables read;
    for (const int i : {0, 1}) {
      const std::string name = i ? "protected" : "plain";
      put_[i] = database_.prepare("INSERT OR REPLACE INTO " + name + " VALUES (?, ?)");
      erase_[i] = database_.prepare("DELETE FROM " + name + " WHERE row = ?");
      readRows(database_.prepare("SELECT row, entry FROM " + name + " ORDER BY row"), i, read[i]);
    }
    checkSum();
    storeTables() = std::move(read);
    database_.mergeLogAtClose(true);
    database_.tryToMergeLog();  // a log that is lost later must not take the save back behind its copy
  }

  const fs::path& folder() const { return folder_; }

  // `durable`: the disk is waited for, so that it outlasts a cut of the power too.
  void write(bool durable) {
    if (std::exchange(durable_, durable) != durable)
      database_.execute(durable ? "PRAGMA synchronous = FULL" : "PRAGMA synchronous = NORMAL");
    std::vector<std::pair<Table::Entry*, std::uint64_t>> checks;
    std::uint64_t sum = sum_;
    try {
      database_.run(begin_);
      for (const int i : {0, 1})
        for (auto* changed : storeTables()[i].changed) {
          auto& [key, entry] = *changed;
          sum += checks.emplace_back(&entry, writeRow(i, key, entry)).second - entry.check;
        }
      sqlite3_bind_int64(putSum_.get(), 1, std::int64_t(sum));
      database_.run(putSum_);
      database_.run(commit_);
    } catch (...) {
      database_.rollBack();
      throw;
    }
    sum_ = sum;
    for (const auto& [entry, check] : checks) entry->check = check;
    if (durable) database_.tryToMergeLog();
  }

  // With its key, so that the copy is a save of its own.
  bool copyTo(const fs::path& folder) {
    return platform::createFolder(folder) &&
           (platform::readFile(folder / kKeyName) == key_ || platform::writeFile(folder / kKeyName, key_)) &&
           database_.copyTo(folder / kSaveName);
  }

 private:
  using Statement = Database::Statement;
  static constexpr std::uintmax_t kSmallestFile = 512;

  static const std::string& checkedKey(const std::string& key) {
    if (key.size() != Seal::kKeySize) throw Damaged();
    return key;
  }

  // A new one appears whole, so that no kill leaves half a file behind.
  static fs::path existingFile(const fs::path& folder) {
    const fs::path path = folder / kSaveName;
    if (!platform::fileExists(path)) {
      if (platform::fileExists(folder / kLogName) || platform::fileExists(folder / kCopyName / kSaveName))
        throw Damaged();
      Database empty(":memory:");
      empty.execute(
          "CREATE TABLE plain (row INTEGER PRIMARY KEY, entry BLOB);"
          "CREATE TABLE protected (row INTEGER PRIMARY KEY, entry BLOB)");
      if (!empty.copyTo(path)) throw Unusable{"save.db cannot be made"};
    }
    std::error_code unreadable;
    if (fs::file_size(path, unreadable) < kSmallestFile) throw Damaged();  // SQLite would take it for a new one
    return path;
  }

  // Reading the rows alone misses damage that only a write would meet.
  void checkStructure() {
    const Statement verdict = database_.prepare("PRAGMA quick_check(1)");
    database_.nextRow(verdict);
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(verdict.get(), 0));
    if (!text || text != std::string_view("ok")) throw Damaged();
  }

  // A file that has no sum yet is given one.
  void checkSum() {
    if (!database_.nextRow(database_.prepare("SELECT 1 FROM sqlite_master WHERE name = 'checks'")))
      database_.execute(
          join("BEGIN; CREATE TABLE checks (sum INTEGER); INSERT INTO checks VALUES (", std::int64_t(sum_), "); COMMIT")
              .c_str());
    const Statement stored = database_.prepare("SELECT sum FROM checks");
    if (!database_.nextRow(stored) || std::uint64_t(sqlite3_column_int64(stored.get(), 0)) != sum_) throw Damaged();
    putSum_ = database_.prepare("UPDATE checks SET sum = ?");
  }

  void readRows(const Statement& rows, bool sealed, Table& table) {
    while (database_.nextRow(rows)) {
      const auto* bytes = static_cast<const char*>(sqlite3_column_blob(rows.get(), 1));
      const std::string_view row(bytes, sqlite3_column_bytes(rows.get(), 1));
      auto [key, value] = sealed ? unpack(seal_.open(row)) : unpack(row);
      table.lastRow = sqlite3_column_int64(rows.get(), 0);
      const std::uint64_t check = checkOf(sealed, table.lastRow, row);
      table.entries[key] = {std::move(value), table.lastRow, check};
      sum_ += check;
    }
  }

  // Gives the row's check.
  std::uint64_t writeRow(bool sealed, const std::string& key, const Table::Entry& entry) {
    const bool erased = entry.value.index() == 0;
    const Statement& statement = (erased ? erase_ : put_)[sealed];
    sqlite3_bind_int64(statement.get(), 1, entry.row);
    const std::string row = erased ? "" : sealed ? seal_.close(pack(key, entry.value)) : pack(key, entry.value);
    if (!erased) sqlite3_bind_blob(statement.get(), 2, row.data(), int(row.size()), SQLITE_STATIC);
    database_.run(statement);
    return erased ? 0 : checkOf(sealed, entry.row, row);
  }

  fs::path folder_;
  std::string key_;
  Seal seal_;
  Database database_;
  Statement begin_, commit_, put_[2], erase_[2], putSum_;
  std::uint64_t sum_ = 0;
  bool durable_ = false;
};

// What the player is told.
class Notices {
 public:
  void say(const std::string& text) { waiting_ += (waiting_.empty() ? "" : "\n") + text; }

  // A trouble that lasts is said again and again, but leaves him time to play.
  void remind(const std::string& trouble) {
    if (remindedAt_ && realTime() - *remindedAt_ < kReminderSeconds) return;
    remindedAt_ = realTime();
    troubleIsKnown_ = true;
    if (waiting_.find(trouble) == waiting_.npos) say(trouble);
  }

  void troubleIsOver() {
    if (std::exchange(troubleIsKnown_, false)) say("存档已恢复写入，进度都已保存。");
  }

  std::string take() { return std::exchange(waiting_, {}); }

 private:
  static constexpr double kReminderSeconds = 60;
  std::string waiting_;
  std::optional<double> remindedAt_;
  bool troubleIsKnown_ = false;
};

int claimed = -1;  // the folder, locked
SaveFile* saveFile = nullptr;
std::string whyNoFile;  // for the player; empty when there is one, or when none was asked for
Notices notices;

bool storesAreEmpty() { return storeTables()[0].entries.empty() && storeTables()[1].entries.empty(); }

fs::path firstFree(const fs::path& folder, const char* stem) {
  int number = 1;
  while (platform::fileExists(folder / join(stem, number))) ++number;
  return folder / join(stem, number);
}

// A run of the game has its folder to itself, from before the first file is made there until the game closes.
void claim(const fs::path& folder) {
  constexpr int kTries = 100, kPause = 10'000;  // microseconds, for one that is just closing
  claimed = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  for (int tries = 1; flock(claimed, LOCK_EX | LOCK_NB) != 0; ++tries) {
    if (errno != EWOULDBLOCK) return;  // a drive without such locks: the save file has one of its own
    if (tries == kTries) throw Unusable{"another run of the game has it", true};
    usleep(kPause);
  }
}

void release() { close(std::exchange(claimed, -1)); }

bool tryToOpen(const fs::path& folder, const std::optional<std::string>& key = {}) {
  try {
    saveFile = new SaveFile(folder, key ? *key : installationKey(folder));
    return true;
  } catch (const Damaged&) {
    return false;
  }
}

// Where only the key is damaged, its copy opens the save, and nothing is lost.
bool mendKey(const fs::path& folder) {
  const std::optional<std::string> key = platform::readFile(folder / kCopyName / kKeyName);
  if (!key || key == platform::readFile(folder / kKeyName) || !tryToOpen(folder, key)) return false;
  platform::writeFile(folder / kKeyName, *key);
  notices.say("存档的密钥文件已损坏，已用备份修复。\n进度没有丢失。");
  return true;
}

void setAside(const fs::path& folder, std::initializer_list<const char*> names, const fs::path& aside) {
  std::error_code error;
  fs::create_directory(aside, error);
  for (const char* name : names)
    if (!error && platform::fileExists(folder / name)) fs::rename(folder / name, aside / name, error);
  if (error) throw Unusable{"it is damaged and cannot be set aside: " + error.message()};
  warnOnce("the save was damaged; it now lies in " + aside.string());
}

bool openCopy(const fs::path& folder) {
  for (const char* name : {kKeyName, kSaveName}) {
    const std::optional<std::string> content = platform::readFile(folder / kCopyName / name);
    if (!content) return false;
    if (!platform::writeFile(folder / name, *content)) throw Unusable{"the last good copy cannot be put back"};
  }
  return tryToOpen(folder);
}

// What the player loses is on the disk before he loses it: a kill in between must not keep it from him.
void recover(const fs::path& folder) {
  if (mendKey(folder)) return;
  const bool isThere = platform::fileExists(folder / kSaveName);
  // A kill has cut this short: the save is aside, and noted.
  if (!isThere && platform::fileExists(folder / kLossName) && openCopy(folder)) return;
  const std::string harm = isThere ? "存档已损坏，" : "存档文件 save.db 不见了，";
  const fs::path aside = firstFree(folder, "damaged-");
  const auto tell = [&](const char* loss) {
    const std::string whole = join(harm, loss, "\n旧文件保留在 ", aside.filename().string(), " 文件夹。");
    if (!platform::writeFile(folder / kLossName, whole)) throw Unusable{"its loss cannot be noted"};
  };
  const bool hasCopy = platform::fileExists(folder / kCopyName / kSaveName);
  tell(hasCopy ? "已恢复到上次启动时的进度。" : "游戏将从头开始。");
  setAside(folder, {kLogName, kSaveName, kKeyName}, aside);  // no copy may meet a log that is not its own
  if (openCopy(folder)) return;
  tell("游戏将从头开始。");
  if (platform::fileExists(folder / kCopyName))
    setAside(folder, {kSaveName, kLogName, kKeyName, kCopyName}, firstFree(folder, "damaged-"));
  if (!tryToOpen(folder)) throw Unusable{"a new file is damaged too"};
}

// A game that was deleted must not come back by its copy.
void keepCopy() {
  const fs::path copy = saveFile->folder() / kCopyName;
  std::error_code ignored;
  if (storesAreEmpty())
    fs::remove_all(copy, ignored);
  else if (!saveFile->copyTo(copy))
    warnOnce("no copy of the save can be kept in " + copy.string());
}

bool writeChanges(bool durable) {
  if (!whyNoFile.empty()) notices.remind(whyNoFile);
  if (storeTables()[0].changed.empty() && storeTables()[1].changed.empty()) return whyNoFile.empty();
  const auto fail = [](const std::string& why) {  // the changes wait for the next frame
    warnOnce("the save cannot be written: " + why);
    notices.remind("无法写入存档，当前进度不会被保存。\n可能是磁盘已满，腾出空间后会自动继续保存。");
    return false;
  };
  try {
    if (saveFile) saveFile->write(durable);
  } catch (const Damaged&) {
    return fail("it is damaged");
  } catch (const Unusable& failure) {
    return fail(failure.why);
  }
  for (Table& table : storeTables()) {
    for (auto* entry : table.changed) entry->second.changed = false;
    table.changed.clear();
  }
  if (saveFile) notices.troubleIsOver();
  return whyNoFile.empty();
}

}  // namespace

void flushStores() { writeChanges(false); }

bool replaceSave(const std::function<void()>& change) {
  if (!writeChanges(false)) return false;
  if (saveFile && !saveFile->copyTo(firstFree(saveFile->folder(), "replaced-"))) return false;
  StoreTables before = storeTables();
  change();
  if (writeChanges(true)) return true;
  storeTables() = std::move(before);
  return false;
}

void openStores(const std::string& folder) {
  closeStores();
  try {
    platform::createFolder(folder);
    claim(folder);
    if (!tryToOpen(folder)) recover(folder);
    platform::removeDrafts(folder);
    if (const auto loss = platform::readFile(saveFile->folder() / kLossName)) notices.say(*loss);
    keepCopy();
    if (fs::path(folder).is_relative())  // there is no home that takes one
      notices.say(join("个人文件夹无法写入，进度保存在启动时所在的文件夹：\n", text::literal(fs::absolute(folder)),
                       "\n从别处启动游戏，会找不到这份进度。"));
  } catch (const Unusable& failure) {
    release();
    warnOnce("the save cannot be opened: " + failure.why);
    whyNoFile =
        failure.inUse
            ? "游戏已在另一个窗口中运行，存档正被它使用。\n存档没有丢失。这里的进度不会被保存，请关闭本窗口。"
            : "无法写入存档文件夹，可能是没有权限或磁盘已满。\n原有存档没有丢失，但未能读取；当前进度不会被保存。";
    notices.remind(whyNoFile);
  }
}

void closeStores() {
  flushStores();
  delete std::exchange(saveFile, nullptr);
  release();
  storeTables() = {};
  whyNoFile.clear();
  notices = {};
}

std::string takeStoreNotice() {
  std::string notice = notices.take();
  if (!notice.empty() && saveFile) unlink((saveFile->folder() / kLossName).c_str());
  return notice;
}

}  // namespace engine
