#include "engine/store/store_file.h"

#include <sqlite3.h>
#include <unistd.h>

#include <cmath>
#include <ctime>
#include <filesystem>
#include <utility>

#include "engine/core/log.h"

namespace fs = std::filesystem;

namespace engine {

namespace {
constexpr int BusyMilliseconds = 500;  // a game that is just ending lets go within that time

struct Finalizer {
  void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
};
using Statement = std::unique_ptr<sqlite3_stmt, Finalizer>;

Statement Prepare(sqlite3* db, const char* sql) {
  sqlite3_stmt* statement = nullptr;
  sqlite3_prepare_v2(db, sql, -1, &statement, nullptr);
  return Statement(statement);
}

int BindText(sqlite3_stmt* statement, int index, const std::string& text) {
  return sqlite3_bind_text64(statement, index, text.data(), text.size(), SQLITE_STATIC,
                             SQLITE_UTF8);
}

std::string TextOf(sqlite3_stmt* statement, int column) {
  auto text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
  return {text, static_cast<std::size_t>(sqlite3_column_bytes(statement, column))};
}

StoredValue ValueOf(sqlite3_stmt* statement, int column) {
  switch (sqlite3_column_type(statement, column)) {
    case SQLITE_INTEGER:
      return sqlite3_column_int(statement, column);
    case SQLITE_FLOAT:
      return static_cast<float>(sqlite3_column_double(statement, column));
    case SQLITE_NULL:
      return std::nanf("");  // SQLite keeps no other form of it
    default:
      return std::make_shared<const std::string>(TextOf(statement, column));
  }
}

bool IsDamage(int result) {
  return result == SQLITE_CORRUPT || result == SQLITE_NOTADB || result == SQLITE_ERROR;
}
}  // namespace

bool StoreFile::Open(StoredValues& values) {
  int result = Connect(values);
  if (result == SQLITE_BUSY) {
    Log::Error("Another running game uses ", path_, ". Only one can run at a time");
    return false;
  }
  if (IsDamage(result) && PutAside()) result = Connect(values);
  known_ = result == SQLITE_OK || ReadCopy(values);
  if (result != SQLITE_OK) Refuse(sqlite3_errstr(result));
  all_ = values;
  return true;
}

bool StoreFile::Write(StoredValues changes) {
  for (const auto& [key, value] : changes) {
    if (value.index() == 0)
      all_.erase(key);
    else
      all_.insert_or_assign(key, value);
  }
  changes.merge(unwritten_);  // newer ones win
  unwritten_ = std::move(changes);

  int result = WriteChanges();
  if (IsDamage(result) && PutAside()) {
    unwritten_ = all_;
    result = WriteChanges();
  }
  if (result != SQLITE_OK) {
    Refuse(sqlite3_errstr(result));
    return false;
  }
  unwritten_.clear();
  if (std::exchange(refused_, false)) Log::Info("The game is saved in ", path_, " again");
  return true;
}

void StoreFile::Sync() {
  if (db_) sqlite3_wal_checkpoint_v2(db_, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
}

/// Opens the file, keeps others out and reads everything. Leaves nothing open or found if it fails.
int StoreFile::Connect(StoredValues& found) {
  std::error_code ignored;  // SQLite reports the folder that is missing then
  fs::create_directories(fs::path(path_).parent_path(), ignored);
  int result =
      sqlite3_open_v2(path_.c_str(), &db_,
                      SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX, nullptr);
  if (result == SQLITE_OK) {
    sqlite3_busy_timeout(db_, BusyMilliseconds);
    // With the log written ahead a commit need not wait for the disk and is still whole after any
    // crash. The background thread syncs; the limit only bounds the log when it never gets to it.
    result =
        Run("PRAGMA locking_mode = EXCLUSIVE;"
            "PRAGMA journal_mode = WAL;"
            "PRAGMA synchronous = NORMAL;"
            "PRAGMA wal_autocheckpoint = 16000;"
            "CREATE TABLE IF NOT EXISTS entries (key TEXT PRIMARY KEY, value) WITHOUT ROWID");
  }
  if (result == SQLITE_OK) result = Read(found);
  if (result == SQLITE_OK && sqlite3_db_readonly(db_, "main")) result = SQLITE_READONLY;
  if (result != SQLITE_OK) {
    Disconnect();
    found.clear();
  }
  return result;
}

void StoreFile::Disconnect() { sqlite3_close(std::exchange(db_, nullptr)); }

int StoreFile::Run(const char* sql) { return sqlite3_exec(db_, sql, nullptr, nullptr, nullptr); }

int StoreFile::Read(StoredValues& found) {
  auto select = Prepare(db_, "SELECT key, value FROM entries ORDER BY key");
  if (!select) return sqlite3_errcode(db_);
  int result;
  while ((result = sqlite3_step(select.get())) == SQLITE_ROW)
    found.emplace_hint(found.end(), TextOf(select.get(), 0), ValueOf(select.get(), 1));
  return result == SQLITE_DONE ? SQLITE_OK : result;
}

int StoreFile::WriteChanges() {
  if (!db_) {
    StoredValues found;
    if (int result = Connect(found); result != SQLITE_OK) return result;
    if (!known_ &&
        !found.empty()) {  // say, a disk that came late: what it holds is not ours to change
      Disconnect();
      return SQLITE_READONLY;
    }
    known_ = true;
  }
  if (int result = Run("BEGIN IMMEDIATE"); result != SQLITE_OK) return result;
  auto set = Prepare(db_, "REPLACE INTO entries VALUES (?, ?)");
  auto remove = Prepare(db_, "DELETE FROM entries WHERE key = ?");
  int result = set && remove ? SQLITE_OK : sqlite3_errcode(db_);
  for (auto entry = unwritten_.begin(); result == SQLITE_OK && entry != unwritten_.end(); ++entry) {
    const auto& [key, value] = *entry;
    auto* statement = (value.index() == 0 ? remove : set).get();
    BindText(statement, 1, key);
    if (auto* integer = std::get_if<int>(&value)) sqlite3_bind_int(statement, 2, *integer);
    if (auto* number = std::get_if<float>(&value)) sqlite3_bind_double(statement, 2, *number);
    if (auto* text = std::get_if<StoredText>(&value)) BindText(statement, 2, **text);
    sqlite3_step(statement);
    result = sqlite3_reset(statement);
  }
  if (result == SQLITE_OK) result = Run("COMMIT");
  if (result != SQLITE_OK) Run("ROLLBACK");
  return result;
}

/// Where nothing can be written, SQLite can't read what a killed game left either; in a copy it
/// can.
bool StoreFile::ReadCopy(StoredValues& found) {
  std::error_code error;
  auto folder = fs::temp_directory_path(error) / ("store-" + std::to_string(getpid()));
  fs::create_directory(folder, error);
  StoreFile copy((folder / "copy.db").string());
  for (const char* end : {"", "-wal"}) {
    fs::copy_file(path_ + end, copy.path_ + end, error);
    fs::permissions(copy.path_ + end, fs::perms::owner_read | fs::perms::owner_write, error);
  }
  bool read = fs::exists(copy.path_, error) && copy.Connect(found) == SQLITE_OK;
  copy.Disconnect();
  fs::remove_all(folder, error);
  return read;
}

bool StoreFile::PutAside() {
  Disconnect();
  char stamp[32];
  std::time_t now = std::time(nullptr);
  std::strftime(stamp, sizeof stamp, "%Y%m%d-%H%M%S", std::gmtime(&now));
  std::string start = path_ + ".damaged-" + stamp, aside = start;
  for (int i = 2; fs::exists(aside); ++i) aside = start + "-" + std::to_string(i);
  std::error_code error, ignored;
  fs::rename(path_, aside, error);
  if (error) return false;
  fs::rename(path_ + "-wal", aside + "-wal", ignored);
  Log::Error("The stored game ", path_, " is damaged. It is kept as ", aside,
             ", and a new file is begun");
  return true;
}

/// Says why nothing can be written, once until it works again.
void StoreFile::Refuse(const std::string& why) {
  if (!std::exchange(refused_, true))
    Log::Error("The game can't be saved in ", path_, ": ", why,
               ". It goes on from memory and will try again");
}

}  // namespace engine
