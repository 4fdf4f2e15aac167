// The store's database file, and the backup copy beside it.
#pragma once

#include "engine/store/store.h"
#include "engine/store/store_table.h"

namespace engine {

class StoreFile {
 public:
  explicit StoreFile(const std::string& path) : table_(path), copy_(path + "-copy") {}

  /// Opens the file and reads all entries into `values`; those that a damaged file lacks come from
  /// the backup copy. Returns false if another running game has the file.
  bool Open(StoredValues& values, Store::Repair& repair);
  /// Writes the changes in one transaction, together with any whose write failed before. Returns
  /// false if it fails.
  bool Write(StoredValues changes);
  /// Syncs the file so that it survives a power cut, and updates the backup copy. It is slow, so
  /// call it only when nothing waits for the store.
  void Settle();

 private:
  int Connect(StoredValues& found);
  void FillFromCopy(StoredValues& values, Store::Repair& repair);
  int WriteChanges();
  int BeginAnew();
  bool ReadElsewhere(StoredValues& found);
  bool PutAside();
  int WriteCopy(const StoredValues& changes, bool anew);
  void Refuse(const std::string& why);

  StoreTable table_, copy_;
  StoredValues all_;        // all entries, kept in case the store file has to be rebuilt
  unsigned sum_ = 0;        // the checksum of `all_`
  StoredValues unwritten_;  // changed entries that are not in the store file yet
  /// Changed entries that are in the store file, but not in its backup copy yet.
  StoredValues uncopied_;
  /// The checksum that the backup copy has if it lacks nothing but `uncopied_`.
  unsigned copied_ = 0;
  bool known_ = false;  // true once the store file's contents have been read into `all_`
  /// True if the last write to the store file failed and the failure was logged.
  bool refused_ = false;
};

}  // namespace engine
