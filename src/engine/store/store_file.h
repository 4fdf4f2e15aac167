// The store's database file, and the backup copy beside it.
#pragma once

#include "engine/store/store.h"
#include "engine/store/store_table.h"

namespace engine {

class StoreFile {
 public:
  explicit StoreFile(const std::string& path) : table_(path), backup_(path + "-copy") {}

  /// Opens the file and reads all entries into `values`; those that a damaged file lacks come from
  /// the backup copy. Returns false if another running game has the file.
  bool Open(StoredValues& values, Store::Repair& repair);
  /// Writes the changes in one transaction, together with any whose write failed before. Returns
  /// false if it fails.
  bool Write(StoredValues changes);
  /// Syncs the file so that it survives a power cut, and updates the backup copy. It is slow, so
  /// call it only when nothing waits for the store.
  void SyncAndBackUp();

 private:
  // Functions that return int return a SQLite result code.

  /// Opens the store file, which locks it against other running games, and reads all entries. A
  /// damaged file stays open.
  int OpenAndRead(StoredValues& found);
  /// Adds the entries that could not be read from the store file.
  void RestoreFromBackup(StoredValues& values, Store::Repair& repair);
  int WriteChanges();
  /// Moves a damaged store file aside and writes a new one. The backup is written first, so that
  /// one of the files is complete at any time.
  int Rebuild();
  /// Reads a copy of the store file in the temporary folder. SQLite can't read the file of a killed
  /// game in a folder that it can't write to.
  bool ReadTemporaryCopy(StoredValues& found);
  /// Renames the damaged store file. Returns false if that fails.
  bool MoveAside();
  /// With `replace`, `changes` replace all entries of the backup.
  int WriteBackup(const StoredValues& changes, bool replace);
  /// Logs why writing fails, but only once until it succeeds again.
  void ReportFailure(const std::string& reason);

  StoreTable table_, backup_;
  StoredValues all_;        // all entries, kept in case the store file has to be rebuilt
  unsigned sum_ = 0;        // the checksum of `all_`
  StoredValues unwritten_;  // changed entries that are not in the store file yet
  /// Changed entries that are in the store file, but not in its backup copy yet.
  StoredValues notBackedUp_;
  /// The checksum that the backup copy has if it lacks only `notBackedUp_`.
  unsigned backupSum_ = 0;
  bool known_ = false;  // true once the store file's contents have been read into `all_`
  /// True if the last write to the store file failed and the failure was logged.
  bool failing_ = false;
};

}  // namespace engine
