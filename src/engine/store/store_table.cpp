#include "engine/store/store_table.h"

#include <sqlite3.h>
#include <zlib.h>

#include <cmath>
#include <filesystem>
#include <utility>

#include "engine/core/log.h"

namespace engine {

namespace {
/// How long to wait if the file is still locked by another running game, which may be just closing.
constexpr int BusyMilliseconds = 500;

struct Finalizer {
  void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
};
using Statement = std::unique_ptr<sqlite3_stmt, Finalizer>;

Statement Prepare(sqlite3* db, const std::string& sql) {
  sqlite3_stmt* statement = nullptr;
  sqlite3_prepare_v2(db, sql.c_str(), -1, &statement, nullptr);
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
      return std::nanf("");  // SQLite stores NaN as NULL
    default:
      return std::make_shared<const std::string>(TextOf(statement, column));
  }
}

unsigned Crc(unsigned start, const void* bytes, std::size_t count) {
  return static_cast<unsigned>(crc32_z(start, static_cast<const Bytef*>(bytes), count));
}

/// A row of the table, and whether its checksum is right.
struct Row {
  explicit Row(sqlite3_stmt* select)
      : key(TextOf(select, 0)),
        value(ValueOf(select, 1)),
        sum(StoreTable::SumOf(key, value)),
        lacksSum(sqlite3_column_type(select, 2) == SQLITE_NULL),
        good(lacksSum || static_cast<int>(sum) == sqlite3_column_int(select, 2)) {}
  std::string key;
  StoredValue value;
  unsigned sum;
  bool lacksSum, good;
};
}  // namespace

bool StoreTable::IsDamage(int result) {
  return result == SQLITE_CORRUPT || result == SQLITE_NOTADB || result == SQLITE_ERROR;
}

unsigned StoreTable::SumOf(const std::string& key, const StoredValue& value) {
  unsigned sum = Crc(static_cast<unsigned>(value.index()), key.data(), key.size() + 1);
  if (auto* text = std::get_if<StoredText>(&value))
    sum = Crc(sum, (*text)->data(), (*text)->size());
  if (auto* integer = std::get_if<int>(&value)) sum = Crc(sum, integer, sizeof *integer);
  if (auto* number = std::get_if<float>(&value); number && !std::isnan(*number))
    sum = Crc(sum, number, sizeof *number);
  // Mixes the bits, because CRCs are linear: without it, the changes of several entries could
  // cancel each other out in the sum of all.
  sum = (sum ^ sum >> 16) * 0x45D9F3Bu;
  return (sum ^ sum >> 16) * 0x45D9F3Bu;
}

unsigned StoreTable::SumOf(const StoredValues& values) {
  unsigned sum = 0;
  for (const auto& [key, value] : values) sum += SumOf(key, value);
  return sum;
}

int StoreTable::Open() {
  std::error_code ignored;  // if the folder can't be created, SQLite reports it
  std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);
  int result =
      sqlite3_open_v2(path.c_str(), &db_,
                      SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX, nullptr);
  if (result == SQLITE_OK) {
    sqlite3_busy_timeout(db_, BusyMilliseconds);
    // With a write-ahead log a commit doesn't wait for the disk, and is still complete after a
    // crash. The background thread syncs the log. The checkpoint limit keeps
    // the log from growing without end if that thread never finds the time.
    result =
        Run("PRAGMA locking_mode = EXCLUSIVE;"
            "PRAGMA journal_mode = WAL;"
            "PRAGMA synchronous = NORMAL;"
            "PRAGMA wal_autocheckpoint = 16000;"
            "CREATE TABLE IF NOT EXISTS entries (key TEXT PRIMARY KEY, value, sum) WITHOUT ROWID");
  }
  if (result == SQLITE_OK && !Prepare(db_, "SELECT sum FROM entries"))
    result = Run("ALTER TABLE entries ADD COLUMN sum");
  if (result == SQLITE_OK && sqlite3_db_readonly(db_, "main")) result = SQLITE_READONLY;
  if (result != SQLITE_OK) Close();
  return result;
}

void StoreTable::Close() { sqlite3_close(std::exchange(db_, nullptr)); }

int StoreTable::Run(const char* sql) { return sqlite3_exec(db_, sql, nullptr, nullptr, nullptr); }

unsigned StoreTable::Sum() {
  if (!db_) return 0;
  auto version = Prepare(db_, "PRAGMA user_version");
  return version && sqlite3_step(version.get()) == SQLITE_ROW
             ? static_cast<unsigned>(sqlite3_column_int(version.get(), 0))
             : 0;
}

int StoreTable::Read(StoredValues& found) {
  const std::string query = "SELECT key, value, sum FROM entries ORDER BY key";
  auto select = Prepare(db_, query);
  if (!select) return sqlite3_errcode(db_);
  lacksSums_ = false;
  unsigned sum = 0;
  int result;
  while ((result = sqlite3_step(select.get())) == SQLITE_ROW) {
    Row row(select.get());
    if (!row.good) continue;
    if (!found.empty() && row.key <= found.rbegin()->first)
      break;  // keys are sorted, so a damaged page has led back to earlier entries
    found.emplace_hint(found.end(), std::move(row.key), std::move(row.value));
    lacksSums_ |= row.lacksSum;
    sum += row.sum;
  }
  if (result == SQLITE_DONE && (lacksSums_ || sum == Sum())) return SQLITE_OK;
  if (result != SQLITE_DONE && result != SQLITE_ROW && !IsDamage(result)) return result;

  // Reads the rest from the end, up to the damaged part.
  select = Prepare(db_, query + " DESC");
  while (select && sqlite3_step(select.get()) == SQLITE_ROW) {
    Row row(select.get());
    if (row.good && !found.emplace(std::move(row.key), std::move(row.value)).second) break;
  }
  return SQLITE_CORRUPT;
}

int StoreTable::Write(const StoredValues& changes, unsigned sum, bool replace) {
  if (int result = Run("BEGIN IMMEDIATE"); result != SQLITE_OK) return result;
  int result = replace ? Run("DELETE FROM entries") : SQLITE_OK;
  auto set = Prepare(db_, "REPLACE INTO entries VALUES (?, ?, ?)");
  auto remove = Prepare(db_, "DELETE FROM entries WHERE key = ?");
  if (!set || !remove) result = sqlite3_errcode(db_);
  for (auto entry = changes.begin(); result == SQLITE_OK && entry != changes.end(); ++entry) {
    const auto& [key, value] = *entry;
    auto* statement = (value.index() == 0 ? remove : set).get();
    BindText(statement, 1, key);
    if (auto* integer = std::get_if<int>(&value)) sqlite3_bind_int(statement, 2, *integer);
    if (auto* number = std::get_if<float>(&value)) sqlite3_bind_double(statement, 2, *number);
    if (auto* text = std::get_if<StoredText>(&value)) BindText(statement, 2, **text);
    if (value.index() != 0) sqlite3_bind_int(statement, 3, static_cast<int>(SumOf(key, value)));
    sqlite3_step(statement);
    result = sqlite3_reset(statement);
  }
  if (result == SQLITE_OK)
    result = Run(Join("PRAGMA user_version = ", static_cast<int>(sum)).c_str());
  if (result == SQLITE_OK) result = Run("COMMIT");
  if (result != SQLITE_OK) Run("ROLLBACK");
  return result;
}

void StoreTable::Sync() {
  sqlite3_wal_checkpoint_v2(db_, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
}

}  // namespace engine
