// A SQLite file with one table of entries.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <variant>

struct sqlite3;

namespace engine {

/// A stored text. It is shared between the store's memory and the changes on their way to disk.
using StoredText = std::shared_ptr<const std::string>;
/// The value of an entry. In a set of changes, std::monostate means that the key is deleted.
using StoredValue = std::variant<std::monostate, int, float, StoredText>;
using StoredValues = std::map<std::string, StoredValue, std::less<>>;

/// A SQLite file with one table of keys and values. Each entry has a checksum, and so does the
/// whole table, because SQLite itself misses most corruption. Open, Read and Write return SQLite
/// result codes.
class StoreTable {
 public:
  explicit StoreTable(std::string path) : path(std::move(path)) {}
  ~StoreTable() { Close(); }
  StoreTable(const StoreTable&) = delete;

  const std::string path;

  /// Opens the SQLite file, creating it if needed, and returns a SQLite result code. The file stays
  /// locked against other running games until Close.
  int Open();
  bool IsOpen() const { return db_; }
  void Close();

  /// Adds all of the table's entries to `found` and returns a SQLite result code. If the table is
  /// damaged, it adds the entries that can be read from the table's start or end.
  int Read(StoredValues& found);
  /// Writes the changes in one transaction. With `replace` they replace the table's contents. `sum`
  /// is the checksum of the whole table afterwards.
  int Write(const StoredValues& changes, unsigned sum, bool replace = false);
  /// The table's checksum, as last written; 0 if the file isn't open or has none.
  unsigned Sum();
  /// True if the last Read found entries without a checksum, as older versions wrote them.
  bool LacksSums() const { return lacksSums_; }
  /// Syncs the SQLite file to the disk, so that it survives a power cut.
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
