// A SQLite file with one table of entries.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <variant>

struct sqlite3;

namespace engine {

/// Texts are shared between the store's memory and what is on its way to the disk.
using StoredText = std::shared_ptr<const std::string>;
/// In a set of changes, std::monostate means that the key is deleted.
using StoredValue = std::variant<std::monostate, int, float, StoredText>;
using StoredValues = std::map<std::string, StoredValue, std::less<>>;

/// Each entry has a checksum, and so does the whole table, because SQLite itself misses most
/// corruption. The operations return SQLite result codes.
class StoreTable {
 public:
  explicit StoreTable(std::string path) : path(std::move(path)) {}
  ~StoreTable() { Close(); }
  StoreTable(const StoreTable&) = delete;

  const std::string path;

  /// Opens the file, and creates it if needed. It stays locked against other running games until
  /// Close.
  int Open();
  bool IsOpen() const { return db_; }
  void Close();

  /// Adds all entries to `found`. From a damaged table it adds those that can be read from either
  /// end.
  int Read(StoredValues& found);
  /// Writes the changes in one transaction. With `anew` they replace the table's contents. `sum` is
  /// the checksum of the whole table afterwards.
  int Write(const StoredValues& changes, unsigned sum, bool anew = false);
  /// The table's checksum, as last written.
  unsigned Sum();
  /// True if the file comes from a version without checksums. The next write adds them.
  bool LacksSums() const { return lacksSums_; }
  /// Syncs the file to the disk, so that it survives a power cut.
  void Sync();

  static unsigned SumOf(const std::string& key, const StoredValue& value);
  static unsigned SumOf(const StoredValues& values);
  static bool IsDamage(int result);

 private:
  int Run(const char* sql);

  sqlite3* db_ = nullptr;
  bool lacksSums_ = false;
};

}  // namespace engine
