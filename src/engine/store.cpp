#include "engine/store.h"

#include <openssl/evp.h>
#include <openssl/rand.h>
#include <sqlite3.h>

#include <algorithm>
#include <bit>
#include <cstring>
#include <filesystem>
#include <memory>
#include <variant>

#include "engine/platform.h"
#include "engine/texts.h"
#include "engine/world_state.h"

namespace engine {

struct Store::Table {
  using Value = std::variant<std::monostate, int, float, std::string>;  // an erased key keeps its entry and its row
  struct Entry {
    Value value;
    std::int64_t row = 0;
    bool changed = false;
  };
  TextMap<Entry> entries;
  std::vector<TextMap<Entry>::pointer> changed;
  std::int64_t lastRow = 0;

  const Value& read(std::string_view key) const {
    static const Value absent;
    const auto found = entries.find(key);
    return found == entries.end() ? absent : found->second.value;
  }

  void write(std::string_view key, Value value) {
    auto found = entries.find(key);
    if (found == entries.end()) found = entries.emplace(key, Entry{.row = ++lastRow}).first;
    found->second.value = std::move(value);
    if (!std::exchange(found->second.changed, true)) changed.push_back(&*found);
  }
};

namespace {

namespace fs = std::filesystem;
using Table = Store::Table;

std::array<Table, 2>& tables() {  // plain, protected
  static auto& both = *new std::array<Table, 2>;
  return both;
}

std::string notice;

struct Damaged {};
struct Unusable {
  std::string why;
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
  const fs::path path = folder / "install.key";
  if (platform::fileExists(path)) {
    const std::optional<std::string> key = platform::readFile(path);
    if (!key) throw Unusable{"install.key cannot be read"};
    if (key->size() != Seal::kKeySize) throw Damaged();
    return *key;
  }
  std::string key(Seal::kKeySize, 0);
  if (RAND_bytes(reinterpret_cast<unsigned char*>(key.data()), int(key.size())) != 1 || !platform::writeFile(path, key))
    throw Unusable{"install.key cannot be written"};
  return key;
}

// Both stores lie in one file, so that one transaction holds all of a frame.
class SaveFile {
 public:
  explicit SaveFile(const fs::path& folder) : seal_(installationKey(folder)) {
    const fs::path path = folder / "save.db";
    std::error_code absent;
    if (fs::file_size(path, absent) < kSmallestFile) throw Damaged();  // SQLite would take it for a new one
    sqlite3* opened = nullptr;
    const int result = sqlite3_open(path.c_str(), &opened);
    database_.reset(opened);
    check(result);
    mergeLogAtClose(false);  // a damaged file is set aside as it was found
    check(sqlite3_exec(opened, "PRAGMA locking_mode = EXCLUSIVE", nullptr, nullptr, nullptr));
    checkStructure();
    check(sqlite3_exec(opened,
                       "PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;"
                       "CREATE TABLE IF NOT EXISTS plain (row INTEGER PRIMARY KEY, entry BLOB);"
                       "CREATE TABLE IF NOT EXISTS protected (row INTEGER PRIMARY KEY, entry BLOB)",
                       nullptr, nullptr, nullptr));
    begin_ = prepare("BEGIN"), commit_ = prepare("COMMIT");
    std::array<Table, 2> read;
    for (const int i : {0, 1}) {
      const std::string name = i ? "protected" : "plain";
      put_[i] = prepare("INSERT OR REPLACE INTO " + name + " VALUES (?, ?)");
      erase_[i] = prepare("DELETE FROM " + name + " WHERE row = ?");
      readRows(prepare("SELECT row, entry FROM " + name + " ORDER BY row").get(), i, read[i]);
    }
    tables() = std::move(read);
    mergeLogAtClose(true);
  }

  void write() {
    try {
      run(begin_.get());
      for (const int i : {0, 1})
        for (const auto* entry : tables()[i].changed) writeRow(i, entry->first, entry->second);
      run(commit_.get());
    } catch (...) {
      sqlite3_exec(database_.get(), "ROLLBACK", nullptr, nullptr, nullptr);
      throw;
    }
  }

 private:
  struct Release {
    void operator()(sqlite3* database) const { sqlite3_close(database); }
    void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
  };
  using Statement = std::unique_ptr<sqlite3_stmt, Release>;
  static constexpr std::uintmax_t kSmallestFile = 512;

  void mergeLogAtClose(bool on) { sqlite3_db_config(database_.get(), SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, !on, nullptr); }

  // Reading the rows alone misses a page that has lost some, and damage that only a write would meet.
  void checkStructure() {
    const Statement verdict = prepare("PRAGMA quick_check(1)");
    check(sqlite3_step(verdict.get()));
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(verdict.get(), 0));
    if (!text || text != std::string_view("ok")) throw Damaged();
  }

  int check(int result) {
    if (result == SQLITE_CORRUPT || result == SQLITE_NOTADB || result == SQLITE_ERROR) throw Damaged();
    if (result != SQLITE_OK && result != SQLITE_ROW && result != SQLITE_DONE) throw Unusable{sqlite3_errstr(result)};
    return result;
  }

  Statement prepare(const std::string& sql) {
    sqlite3_stmt* statement = nullptr;
    check(sqlite3_prepare_v2(database_.get(), sql.c_str(), -1, &statement, nullptr));
    return Statement(statement);
  }

  void run(sqlite3_stmt* statement) {
    const int result = sqlite3_step(statement);
    sqlite3_reset(statement);
    check(result);
  }

  void readRows(sqlite3_stmt* rows, bool sealed, Table& table) {
    while (check(sqlite3_step(rows)) == SQLITE_ROW) {
      const auto* bytes = static_cast<const char*>(sqlite3_column_blob(rows, 1));
      const std::string_view row(bytes, sqlite3_column_bytes(rows, 1));
      auto [key, value] = sealed ? unpack(seal_.open(row)) : unpack(row);
      table.lastRow = sqlite3_column_int64(rows, 0);
      table.entries[key] = {std::move(value), table.lastRow};
    }
  }

  void writeRow(bool sealed, const std::string& key, const Table::Entry& entry) {
    const bool erased = entry.value.index() == 0;
    sqlite3_stmt* statement = (erased ? erase_ : put_)[sealed].get();
    sqlite3_bind_int64(statement, 1, entry.row);
    const std::string row = erased ? "" : sealed ? seal_.close(pack(key, entry.value)) : pack(key, entry.value);
    if (!erased) sqlite3_bind_blob(statement, 2, row.data(), int(row.size()), SQLITE_STATIC);
    run(statement);
  }

  Seal seal_;
  std::unique_ptr<sqlite3, Release> database_;
  Statement begin_, commit_, put_[2], erase_[2];
};

SaveFile* saveFile = nullptr;

void setAside(const fs::path& folder) {
  int number = 1;
  while (platform::fileExists(folder / join("damaged-", number))) ++number;
  const fs::path aside = folder / join("damaged-", number);
  std::error_code error;
  fs::create_directory(aside, error);
  for (const char* name : {"save.db", "save.db-wal", "install.key"})
    if (!error && platform::fileExists(folder / name)) fs::rename(folder / name, aside / name, error);
  if (error) throw Unusable{"it is damaged and cannot be set aside: " + error.message()};
  warnOnce("the save was damaged; it now lies in " + aside.string());
  notice = join("存档已损坏，游戏将从头开始。\n旧文件保留在 damaged-", number, " 文件夹。");
}

void reportUnusable(const std::string& why) {
  static bool told = false;
  warnOnce("the save cannot be written: " + why);
  if (!std::exchange(told, true)) notice = "无法写入存档，当前进度不会被保存。\n可能是磁盘已满，或游戏已在别处运行。";
}

}  // namespace

int Store::getInt(std::string_view key, int absent) const {
  const Table::Value& value = table_.read(key);
  if (const auto* whole = std::get_if<int>(&value)) return *whole;
  const auto* number = std::get_if<float>(&value);
  return number ? toInt(*number) : absent;
}

float Store::getFloat(std::string_view key, float absent) const {
  const Table::Value& value = table_.read(key);
  if (const auto* number = std::get_if<float>(&value)) return *number;
  const auto* whole = std::get_if<int>(&value);
  return whole ? float(*whole) : absent;
}

std::string Store::getText(std::string_view key, std::string_view absent) const {
  const auto* text = std::get_if<std::string>(&table_.read(key));
  return text ? *text : std::string(absent);
}

bool Store::has(std::string_view key) const { return table_.read(key).index() != 0; }
bool Store::holdsText(std::string_view key) const { return std::holds_alternative<std::string>(table_.read(key)); }

void Store::setInt(std::string_view key, int value) {
  if (const auto* old = std::get_if<int>(&table_.read(key)); !old || *old != value) table_.write(key, value);
}

void Store::setFloat(std::string_view key, float value) {
  const auto* old = std::get_if<float>(&table_.read(key));
  if (!old || std::bit_cast<int>(*old) != std::bit_cast<int>(value)) table_.write(key, value);
}

void Store::setText(std::string_view key, std::string_view value) {
  const auto* old = std::get_if<std::string>(&table_.read(key));
  if (!old || *old != value) table_.write(key, std::string(value));
}

int Store::add(std::string_view key, int more) {
  const int sum = clampCount(std::int64_t(getInt(key)) + more);
  setInt(key, sum);
  return sum;
}

void Store::erase(std::string_view key) {
  if (has(key)) table_.write(key, {});
}

void Store::clear() {
  for (const std::string& key : keys()) erase(key);
}

std::vector<std::string> Store::keys() const {
  std::vector<std::string> all;
  for (const auto& [key, entry] : table_.entries)
    if (entry.value.index() != 0) all.push_back(key);
  std::ranges::sort(all);
  return all;
}

Store& plain() {
  static Store store(tables()[0]);
  return store;
}

Store& secure() {
  static Store store(tables()[1]);
  return store;
}

void flushStores() {
  if (tables()[0].changed.empty() && tables()[1].changed.empty()) return;
  try {
    if (saveFile) saveFile->write();
  } catch (const Damaged&) {
    return reportUnusable("it is damaged");
  } catch (const Unusable& failure) {
    return reportUnusable(failure.why);  // the changes wait for the next frame
  }
  for (Table& table : tables()) {
    for (auto* entry : table.changed) entry->second.changed = false;
    table.changed.clear();
  }
}

void openStores(const std::string& folder) {
  closeStores();
  try {
    platform::createFolder(folder);
    try {
      saveFile = new SaveFile(folder);
    } catch (const Damaged&) {
      setAside(folder);
      saveFile = new SaveFile(folder);
    }
  } catch (const Damaged&) {
    reportUnusable("a new file is damaged too");
  } catch (const Unusable& failure) {
    reportUnusable(failure.why);
  }
}

void closeStores() {
  flushStores();
  delete std::exchange(saveFile, nullptr);
  tables() = {};
}

std::string takeStoreNotice() { return std::exchange(notice, {}); }

}  // namespace engine
