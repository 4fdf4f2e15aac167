// Reading and writing with the store. For comparison, the same is done with plain SQLite calls on a
// file with the same settings.
#include "engine/store/store.h"

#include <benchmark/benchmark.h>
#include <sqlite3.h>
#include <unistd.h>

#include <filesystem>

#include "engine/device.h"

namespace {
using namespace engine;

// Each benchmark fills a new database with 10,000 keys and then times the same accesses, either
// through Store or through prepared SQLite statements. OpenStore and PlainSqlite own a Folder,
// which is deleted only after their destructors have closed the database. The index i * 7 % Keys
// jumps through the names, and as 7 and 10,000 share no factor, 100,000 reads meet each key ten
// times and 1000 changes touch 1000 different keys.
constexpr int Keys = 10'000, Reads = 100'000, Changes = 1000;

const std::vector<std::string>& KeyNames() {
  // Built on the first call, which happens while a database is being filled, so the timed loops
  // only look names up.
  static const auto names = [] {
    std::vector<std::string> all;
    for (int i = 0; i < Keys; ++i) all.push_back("worlds.settings.entry" + std::to_string(i));
    return all;
  }();
  return names;
}

// The process number keeps simultaneous runs apart. Within one process the path is always the
// same, so only one Folder may exist at a time.
struct Folder {
  Folder() { std::filesystem::create_directories(path); }
  ~Folder() { std::filesystem::remove_all(path); }
  std::string path = std::filesystem::temp_directory_path() / ("bench-" + std::to_string(getpid()));
};

struct OpenStore {
  OpenStore() {
    Device::SetDataFolder(folder.path);
    if (!Store::Open()) std::abort();
    for (const auto& key : KeyNames()) Store::Set(key, 0);
    // Writes the initial entries now, so that they don't count towards the first measured flush.
    Store::Flush();
  }
  ~OpenStore() { Store::Close(); }
  Folder folder;
};

struct PlainSqlite {
  PlainSqlite() {
    sqlite3_open((folder.path + "/plain.db").c_str(), &db);
    Run("PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;"
        "CREATE TABLE entries (key TEXT PRIMARY KEY, value) WITHOUT ROWID");
    // Preparing needs the table to exist, so this follows its creation.
    sqlite3_prepare_v2(db, "REPLACE INTO entries VALUES (?, ?)", -1, &set, nullptr);
    sqlite3_prepare_v2(db, "SELECT value FROM entries WHERE key = ?", -1, &get, nullptr);
    // One transaction for all entries; otherwise each would be committed separately.
    Run("BEGIN");
    for (const auto& key : KeyNames()) Set(key, 0);
    Run("COMMIT");
  }
  ~PlainSqlite() {
    // SQLite refuses to close a connection that still has unfinalized statements.
    sqlite3_finalize(set);
    sqlite3_finalize(get);
    sqlite3_close(db);
  }
  void Run(const char* sql) { sqlite3_exec(db, sql, nullptr, nullptr, nullptr); }
  void Set(const std::string& key, int value) {
    // SQLITE_STATIC means that SQLite doesn't copy the text, so the key must stay alive until the
    // step is done.
    sqlite3_bind_text(set, 1, key.data(), key.size(), SQLITE_STATIC);
    sqlite3_bind_int(set, 2, value);
    sqlite3_step(set);
    sqlite3_reset(set);
  }
  int Get(const std::string& key) {
    sqlite3_bind_text(get, 1, key.data(), key.size(), SQLITE_STATIC);
    sqlite3_step(get);
    // Read before the reset, which gives up the current row.
    int value = sqlite3_column_int(get, 0);
    sqlite3_reset(get);
    return value;
  }
  Folder folder;
  sqlite3* db = nullptr;
  sqlite3_stmt *set = nullptr, *get = nullptr;
};

void StoreReads100000(benchmark::State& state) {
  OpenStore open;
  for (auto _ : state)
    for (int i = 0; i < Reads; ++i)
      benchmark::DoNotOptimize(Store::GetInt(KeyNames()[i * 7 % Keys]));
}
void SqliteReads100000(benchmark::State& state) {
  PlainSqlite plain;
  for (auto _ : state)
    for (int i = 0; i < Reads; ++i) benchmark::DoNotOptimize(plain.Get(KeyNames()[i * 7 % Keys]));
}
BENCHMARK(StoreReads100000)->Unit(benchmark::kMillisecond);
BENCHMARK(SqliteReads100000)->Unit(benchmark::kMillisecond);

void StoreFlush1000Changes(benchmark::State& state) {
  OpenStore open;
  int value = 0;
  for (auto _ : state) {
    // A new value in each round makes every Set a real change.
    ++value;
    for (int i = 0; i < Changes; ++i) Store::Set(KeyNames()[i * 7 % Keys], value);
    if (!Store::Flush()) state.SkipWithError("not written");
  }
}
void SqliteCommit1000Changes(benchmark::State& state) {
  PlainSqlite plain;
  int value = 0;
  for (auto _ : state) {
    ++value;
    plain.Run("BEGIN");
    for (int i = 0; i < Changes; ++i) plain.Set(KeyNames()[i * 7 % Keys], value);
    plain.Run("COMMIT");
  }
}
// Real time includes waiting for the disk, which processor time would leave out.
BENCHMARK(StoreFlush1000Changes)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(SqliteCommit1000Changes)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
