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
/// Among changes, the first alternative deletes the key.
using StoredValue = std::variant<std::monostate, int, float, StoredText>;
using StoredValues = std::map<std::string, StoredValue, std::less<>>;

/// Each entry has a check sum, and the table has the one of all together: SQLite itself doesn't see
/// most damage. Results are SQLite's codes.
class StoreTable {
 public:
  explicit StoreTable(std::string path) : path(std::move(path)) {}
  ~StoreTable() { Close(); }
  StoreTable(const StoreTable&) = delete;

  const std::string path;

  /// Begins a file where there is none. As long as it is open, no other game gets at it.
  int Open();
  bool IsOpen() const { return db_; }
  void Close();

  /// Adds all entries. Of a damaged table it adds what can be read from both ends.
  int Read(StoredValues& found);
  /// Stores all changes or none; with `anew`, they are all that the table holds then. `sum` is that
  /// of the whole table.
  int Write(const StoredValues& changes, unsigned sum, bool anew = false);
  /// The one that was written last.
  unsigned Sum();
  /// It was written by a game that knew no sums. They come with the next writing.
  bool LacksSums() const { return lacksSums_; }
  /// Makes sure that what is written outlives a loss of power.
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
