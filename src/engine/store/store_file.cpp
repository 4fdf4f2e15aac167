/*
 * Keeps a complete copy of the store in memory beside two database files, so that either file can
 * be rebuilt when it is damaged. A change enters `all_` and `unwritten_`, moves to `notBackedUp_`
 * once the store file has it, and leaves that when the backup is written. Each file carries a
 * checksum of the entries it should hold, and comparing these sums shows whether the backup
 * matches the store file.
 */
#include "engine/store/store_file.h"

#include <sqlite3.h>
#include <stdlib.h>

#include <ctime>
#include <filesystem>
#include <utility>

#include "engine/core/log.h"

namespace fs = std::filesystem;

namespace engine {

bool StoreFile::Open(StoredValues& values, Store::Repair& repair) {
  int result = OpenAndRead(values);
  if (result == SQLITE_BUSY) {
    Log::Error("Another running game uses ", table_.path, ". Only one can run at a time");
    return false;
  }
  // An empty store file counts as suspicious, since it may have just been created in place of a
  // lost one. It is a repair only if the backup had entries.
  const bool damaged = StoreTable::IsDamage(result), empty = result == SQLITE_OK && values.empty();
  if (damaged || empty) RestoreFromBackup(values, repair);
  // If this stays false, `all_` may lack entries of the file, so WriteChanges won't overwrite a
  // file that has any, and Write won't rebuild it.
  known_ = damaged || result == SQLITE_OK || ReadTemporaryCopy(values);
  all_ = values;
  backupSum_ = sum_ = StoreTable::SumOf(all_);
  // Queues every entry, so that the next write gives each row its checksum.
  if (table_.LacksSums()) unwritten_ = all_;
  repair.needed = damaged || (empty && !values.empty());
  if (repair.needed) result = Rebuild();
  if (result != SQLITE_OK) ReportFailure(sqlite3_errstr(result));
  return true;
}

bool StoreFile::Write(StoredValues changes) {
  for (const auto& [key, value] : changes) {
    auto [entry, isNew] = all_.try_emplace(key);
    // Keeps the sum current without going through all entries: when 100 becomes 105, the sum of
    // the key with 100 is subtracted and that with 105 added. Unsigned wraparound is harmless
    // here.
    if (!isNew) sum_ -= StoreTable::SumOf(key, entry->second);
    entry->second = value;
    if (value.index() == 0)
      all_.erase(entry);
    else
      sum_ += StoreTable::SumOf(key, value);
  }
  changes.merge(unwritten_);  // keeps the newer value of each key
  unwritten_ = std::move(changes);

  int result = WriteChanges();
  if (StoreTable::IsDamage(result) && known_) result = Rebuild();
  if (result != SQLITE_OK) {
    ReportFailure(sqlite3_errstr(result));
    return false;
  }
  if (std::exchange(failing_, false)) Log::Info("The game is saved in ", table_.path, " again");
  return true;
}

void StoreFile::SyncAndBackUp() {
  // WriteBackup stamps the backup with `sum_`, which also covers unwritten changes, so the sum
  // would be wrong while there are any.
  if (!table_.IsOpen() || !unwritten_.empty()) return;
  table_.Sync();
  if (!backup_.IsOpen()) backup_.Open();
  // The last game may have been killed before it updated the backup.
  const bool outdated = backup_.Sum() != backupSum_;
  if (outdated || !notBackedUp_.empty()) WriteBackup(outdated ? all_ : notBackedUp_, outdated);
}

int StoreFile::OpenAndRead(StoredValues& found) {
  int result = table_.Open();
  if (result == SQLITE_OK) result = table_.Read(found);
  if (result != SQLITE_OK && !StoreTable::IsDamage(result)) table_.Close();
  return result;
}

void StoreFile::RestoreFromBackup(StoredValues& values, Store::Repair& repair) {
  StoredValues backup;
  const unsigned sum = table_.Sum();
  // Equal sums mean that the backup has exactly the last committed state, so it replaces the
  // partly read values. Zero is also what a new or unopened file reports, and proves nothing.
  repair.complete = backup_.Open() == SQLITE_OK && backup_.Read(backup) == SQLITE_OK &&
                    backup_.Sum() == sum && sum != 0;
  if (repair.complete) return values.swap(backup);
  for (const auto& [key, value] : backup)
    if (values.try_emplace(key, value).second) repair.outdated.push_back(key);
}

int StoreFile::WriteChanges() {
  if (!table_.IsOpen()) {
    StoredValues found;
    int result = OpenAndRead(found);
    if (result == SQLITE_OK && !known_ && !found.empty())
      // The file couldn't be read when the game started, perhaps because its disk was mounted late.
      // Now it is there, and has a saved game that must not be overwritten.
      result = SQLITE_READONLY;
    if (result != SQLITE_OK) {
      table_.Close();
      return result;
    }
    known_ = true;
  }
  int result = table_.Write(unwritten_, sum_);
  while (result == SQLITE_OK && !unwritten_.empty()) {
    auto change = notBackedUp_.insert(unwritten_.extract(unwritten_.begin()));
    // The insertion fails if an older change of the key still waits for the backup; the newer
    // value then replaces it.
    if (!change.inserted) change.position->second = std::move(change.node.mapped());
  }
  return result;
}

int StoreFile::Rebuild() {
  table_.Close();
  if (int result = WriteBackup(all_, true); result != SQLITE_OK) return result;
  if (!MoveAside()) return SQLITE_CORRUPT;
  unwritten_ = all_;
  int result = WriteChanges();
  // WriteChanges has just queued all entries for the backup, which already got them above.
  if (result == SQLITE_OK) notBackedUp_.clear();
  return result;
}

int StoreFile::WriteBackup(const StoredValues& changes, bool replace) {
  int result = backup_.IsOpen() ? SQLITE_OK : backup_.Open();
  if (result == SQLITE_OK) result = backup_.Write(changes, sum_, replace);
  if (StoreTable::IsDamage(result)) {
    backup_.Close();
    std::error_code ignored;
    for (const char* end : {"", "-wal"}) fs::remove(backup_.path + end, ignored);
    result = backup_.Open();
    // The new backup starts empty, so it needs all entries, not just `changes`.
    if (result == SQLITE_OK) result = backup_.Write(all_, sum_, true);
  }
  if (result == SQLITE_OK) {
    notBackedUp_.clear();
    backupSum_ = sum_;
  }
  return result;
}

bool StoreFile::ReadTemporaryCopy(StoredValues& found) {
  std::error_code error;
  std::string folder = fs::temp_directory_path(error) / "store-XXXXXX";
  if (!mkdtemp(folder.data())) return false;
  StoreTable table(folder + "/store.db");
  for (const char* end : {"", "-wal"}) {
    fs::copy_file(table_.path + end, table.path + end, error);
    fs::permissions(table.path + end, fs::perms::owner_read | fs::perms::owner_write, error);
  }
  bool read =
      fs::exists(table.path, error) && table.Open() == SQLITE_OK && table.Read(found) == SQLITE_OK;
  table.Close();
  fs::remove_all(folder, error);
  return read;
}

bool StoreFile::MoveAside() {
  char stamp[32];
  std::time_t now = std::time(nullptr);
  std::strftime(stamp, sizeof stamp, "%Y%m%d-%H%M%S", std::gmtime(&now));
  std::string start = table_.path + ".damaged-" + stamp, aside = start;
  for (int i = 2; fs::exists(aside); ++i) aside = start + "-" + std::to_string(i);
  std::error_code error, ignored;
  fs::rename(table_.path, aside, error);
  if (error) return false;
  // The log moves along, as it may hold commits of the damaged file and must not meet the new one.
  fs::rename(table_.path + "-wal", aside + "-wal", ignored);
  Log::Error("The stored game ", table_.path, " is damaged. It is kept as ", aside,
             ", and a new file is begun");
  return true;
}

void StoreFile::ReportFailure(const std::string& reason) {
  if (!std::exchange(failing_, true))
    Log::Error("The game can't be saved in ", table_.path, ": ", reason,
               ". It goes on from memory and will try again");
}

}  // namespace engine
