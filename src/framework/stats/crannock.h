// The client of a data service. It collects rows for the service's tables in transactions, and
// keeps each committed one in the store as a batch. The game has no sender for these batches.
//
//   Crannock client;
//   auto transaction = client.transaction();
//   auto family = transaction.ensure("games", "os_family", {{"name", "Debian"}});
//   transaction.insert("games", "login", {{"player_id", 1337}, {"os_family_id", family}});
//   transaction.commit();
#pragma once

#include <string>
#include <variant>
#include <vector>

#include "common/core/ordered_map.h"
#include "engine/core/describe.h"

namespace Common::Connection {

/// Refers to an earlier row of the same transaction; use it as the value of a foreign key.
struct CrannockIdRef {
  int idx = 0;
};
using CrannockValue =
    std::variant<std::monostate, bool, int, float, double, std::string, CrannockIdRef>;
using CrannockColumns = std::vector<std::pair<std::string, CrannockValue>>;

class Crannock;

/// Collects rows that the service is to look up or insert together.
class CrannockTransaction {
 public:
  explicit CrannockTransaction(Crannock& client) : crannock_(client) {}

  CrannockIdRef lookup(const std::string& schema, const std::string& table,
                       const CrannockColumns& columns);
  CrannockIdRef insert(const std::string& schema, const std::string& table,
                       const CrannockColumns& columns);
  /// Adds a row that tells the service to find these values, and to insert them if they are
  /// missing. Returns a reference to that row for later ones.
  CrannockIdRef ensure(const std::string& schema, const std::string& table,
                       const CrannockColumns& columns);
  /// Stores the rows as a batch. Calling it again stores all rows again, as another batch.
  void commit();

 private:
  using Stored = std::variant<std::monostate, bool, int, float, double, std::string>;
  struct Row {
    int ts = 0;  // when the row was added, in seconds since 1970
    std::string sch, tbl, op;
    std::vector<Utils::OrderedMap<std::string, Stored>> col;
    DESCRIBE(Row, void, ts, sch, tbl, op, col)
  };
  CrannockIdRef Execute(const char* operation, const std::string& schema, const std::string& table,
                        const CrannockColumns& columns);

  Crannock& crannock_;
  std::vector<Row> rows_;
};

/// The client of a data service. It numbers committed batches of rows and keeps them in the store;
/// nothing sends them. Use only one client at a time, or numbers will collide.
class Crannock {
 public:
  /// Creates a client whose batch numbers continue after those of the batches already saved.
  Crannock();
  CrannockTransaction transaction() { return CrannockTransaction(*this); }
  /// Saves the JSON text of a batch of statistics rows under the next batch number. It reaches the
  /// disk soon after.
  void add(const std::string& rows);
  /// Starts the numbering at 1 again. A sender calls this after it has removed all batches.
  void resetId() { nextId_ = 1; }
  /// Returns the store key of a batch. Batches are numbered from 1.
  static std::string key(int id) { return "stats.crannock." + std::to_string(id); }

 private:
  int nextId_ = 1;
};

}  // namespace Common::Connection
