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
  int result = Connect(values);
  if (result == SQLITE_BUSY) {
    Log::Error("Another running game uses ", table_.path, ". Only one can run at a time");
    return false;
  }
  const bool damaged = StoreTable::IsDamage(result), empty = result == SQLITE_OK && values.empty();
  if (damaged || empty) FillFromCopy(values, repair);
  known_ = damaged || result == SQLITE_OK || ReadElsewhere(values);
  all_ = values;
  copied_ = sum_ = StoreTable::SumOf(all_);
  if (table_.LacksSums()) unwritten_ = all_;
  repair.needed = damaged || (empty && !values.empty());
  if (repair.needed) result = BeginAnew();
  if (result != SQLITE_OK) Refuse(sqlite3_errstr(result));
  return true;
}

bool StoreFile::Write(StoredValues changes) {
  for (const auto& [key, value] : changes) {
    auto [entry, isNew] = all_.try_emplace(key);
    if (!isNew) sum_ -= StoreTable::SumOf(key, entry->second);
    entry->second = value;
    if (value.index() == 0)
      all_.erase(entry);
    else
      sum_ += StoreTable::SumOf(key, value);
  }
  changes.merge(unwritten_);  // newer ones win
  unwritten_ = std::move(changes);

  int result = WriteChanges();
  if (StoreTable::IsDamage(result) && known_) result = BeginAnew();
  if (result != SQLITE_OK) {
    Refuse(sqlite3_errstr(result));
    return false;
  }
  if (std::exchange(refused_, false)) Log::Info("The game is saved in ", table_.path, " again");
  return true;
}

void StoreFile::Settle() {
  if (!table_.IsOpen() || !unwritten_.empty()) return;
  table_.Sync();
  if (!copy_.IsOpen()) copy_.Open();
  const bool behind = copy_.Sum() != copied_;  // the last game was killed before it got here
  if (behind || !uncopied_.empty()) WriteCopy(behind ? all_ : uncopied_, behind);
}

/// Opens the file, keeps others out and reads everything. A damaged one stays open.
int StoreFile::Connect(StoredValues& found) {
  int result = table_.Open();
  if (result == SQLITE_OK) result = table_.Read(found);
  if (result != SQLITE_OK && !StoreTable::IsDamage(result)) table_.Close();
  return result;
}

/// Adds what could not be read in the file itself.
void StoreFile::FillFromCopy(StoredValues& values, Store::Repair& repair) {
  StoredValues copied;
  const unsigned sum = table_.Sum();
  repair.complete = copy_.Open() == SQLITE_OK && copy_.Read(copied) == SQLITE_OK &&
                    copy_.Sum() == sum && sum != 0;
  if (repair.complete) return values.swap(copied);
  for (const auto& [key, value] : copied)
    if (values.try_emplace(key, value).second) repair.outdated.push_back(key);
}

int StoreFile::WriteChanges() {
  if (!table_.IsOpen()) {
    StoredValues found;
    int result = Connect(found);
    if (result == SQLITE_OK && !known_ && !found.empty())
      result = SQLITE_READONLY;  // say, a disk that came late: what it holds is not ours to change
    if (result != SQLITE_OK) {
      table_.Close();
      return result;
    }
    known_ = true;
  }
  int result = table_.Write(unwritten_, sum_);
  while (result == SQLITE_OK && !unwritten_.empty()) {
    auto change = uncopied_.insert(unwritten_.extract(unwritten_.begin()));
    if (!change.inserted) change.position->second = std::move(change.node.mapped());
  }
  return result;
}

/// Puts a damaged file aside and writes a new one. The copy comes first: at any moment there is one
/// file that holds everything.
int StoreFile::BeginAnew() {
  table_.Close();
  if (int result = WriteCopy(all_, true); result != SQLITE_OK) return result;
  if (!PutAside()) return SQLITE_CORRUPT;
  unwritten_ = all_;
  int result = WriteChanges();
  if (result == SQLITE_OK) uncopied_.clear();
  return result;
}

/// `anew`: the changes are all there is.
int StoreFile::WriteCopy(const StoredValues& changes, bool anew) {
  int result = copy_.IsOpen() ? SQLITE_OK : copy_.Open();
  if (result == SQLITE_OK) result = copy_.Write(changes, sum_, anew);
  if (StoreTable::IsDamage(result)) {
    copy_.Close();
    std::error_code ignored;
    for (const char* end : {"", "-wal"}) fs::remove(copy_.path + end, ignored);
    result = copy_.Open();
    if (result == SQLITE_OK) result = copy_.Write(all_, sum_, true);
  }
  if (result == SQLITE_OK) {
    uncopied_.clear();
    copied_ = sum_;
  }
  return result;
}

/// Where nothing can be written, SQLite can't read what a killed game left either; in another place
/// it can.
bool StoreFile::ReadElsewhere(StoredValues& found) {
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

bool StoreFile::PutAside() {
  char stamp[32];
  std::time_t now = std::time(nullptr);
  std::strftime(stamp, sizeof stamp, "%Y%m%d-%H%M%S", std::gmtime(&now));
  std::string start = table_.path + ".damaged-" + stamp, aside = start;
  for (int i = 2; fs::exists(aside); ++i) aside = start + "-" + std::to_string(i);
  std::error_code error, ignored;
  fs::rename(table_.path, aside, error);
  if (error) return false;
  fs::rename(table_.path + "-wal", aside + "-wal", ignored);
  Log::Error("The stored game ", table_.path, " is damaged. It is kept as ", aside,
             ", and a new file is begun");
  return true;
}

/// Says why nothing can be written, once until it works again.
void StoreFile::Refuse(const std::string& why) {
  if (!std::exchange(refused_, true))
    Log::Error("The game can't be saved in ", table_.path, ": ", why,
               ". It goes on from memory and will try again");
}

}  // namespace engine
