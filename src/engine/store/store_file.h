// The SQLite file behind the store.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <variant>

struct sqlite3;

namespace engine {

/// Texts are shared between the store's memory and what is on its way to the disk.
using StoredText = std::shared_ptr<const std::string>;
/// Among changes, the first alternative deletes the key.
using StoredValue = std::variant<std::monostate, int, float, StoredText>;
using StoredValues = std::map<std::string, StoredValue, std::less<>>;

class StoreFile {
 public:
  explicit StoreFile(std::string path) : path_(std::move(path)) {}
  ~StoreFile() { Disconnect(); }
  StoreFile(const StoreFile&) = delete;

  /// Reads what is stored. A damaged file is put aside. False if another game has the file.
  bool Open(StoredValues& values);
  /// Stores the changes, with those that failed before, as a whole. False if that fails.
  bool Write(StoredValues changes);
  /// Makes sure that what is written outlives a loss of power.
  void Sync();

 private:
  int Connect(StoredValues& found);
  void Disconnect();
  int Run(const char* sql);
  int Read(StoredValues& found);
  int WriteChanges();
  bool ReadCopy(StoredValues& found);
  bool PutAside();
  void Refuse(const std::string& why);

  std::string path_;
  sqlite3* db_ = nullptr;
  StoredValues all_;        // as they should be in the file, should it have to be made anew
  StoredValues unwritten_;  // changes
  bool known_ = false;      // the memory began with what the file holds
  bool refused_ = false;    // the last write failed, and that was said
};

}  // namespace engine
