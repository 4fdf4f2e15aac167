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
  StoredValues all_;        // all entries, in case the file has to be rebuilt
  unsigned sum_ = 0;        // the checksum of `all_`
  StoredValues unwritten_;  // changes that are not in the file yet
  StoredValues uncopied_;   // changes that are in the file, but not in the copy yet
  unsigned copied_ = 0;     // the copy's checksum if it lacks nothing but `uncopied_`
  bool known_ = false;      // true if the file's contents were read into memory
  bool refused_ = false;    // true if the last write failed and that was logged
};

}  // namespace engine
