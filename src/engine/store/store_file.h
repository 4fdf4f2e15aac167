// The file behind the store, and the copy of it that is kept beside it.
#pragma once

#include "engine/store/store.h"
#include "engine/store/store_table.h"

namespace engine {

class StoreFile {
 public:
  explicit StoreFile(const std::string& path) : table_(path), copy_(path + "-copy") {}

  /// Reads what is stored. What a damaged file lacks comes from the copy. False if another game has
  /// the file.
  bool Open(StoredValues& values, Store::Repair& repair);
  /// Stores the changes, with those that failed before, as a whole. False if that fails.
  bool Write(StoredValues changes);
  /// For when nobody waits: makes sure that what is written outlives a loss of power, and brings
  /// the copy up to date.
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
  StoredValues all_;        // as they should be in the file, should it have to be made anew
  unsigned sum_ = 0;        // of those
  StoredValues unwritten_;  // changes
  StoredValues uncopied_;   // changes that are written, but not in the copy
  unsigned copied_ = 0;     // the sum that the copy has if these are all it lacks
  bool known_ = false;      // the memory began with what the file holds
  bool refused_ = false;    // the last write failed, and that was said
};

}  // namespace engine
