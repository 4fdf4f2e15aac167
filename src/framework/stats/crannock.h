// Rows for the tables of a data service, kept in the store until somebody sends them.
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

/// An earlier row of the same transaction.
struct CrannockIdRef {
  int idx = 0;
};
using CrannockValue =
    std::variant<std::monostate, bool, int, float, double, std::string, CrannockIdRef>;
using CrannockColumns = std::vector<std::pair<std::string, CrannockValue>>;

class Crannock;

class CrannockTransaction {
 public:
  explicit CrannockTransaction(Crannock& client) : crannock_(client) {}

  CrannockIdRef lookup(const std::string& schema, const std::string& table,
                       const CrannockColumns& columns);
  CrannockIdRef insert(const std::string& schema, const std::string& table,
                       const CrannockColumns& columns);
  /// The row that is there, or else a new one.
  CrannockIdRef ensure(const std::string& schema, const std::string& table,
                       const CrannockColumns& columns);
  /// Stores the rows as a batch. Each further call stores them all once more.
  void commit();

 private:
  using Stored = std::variant<std::monostate, bool, int, float, double, std::string>;
  struct Row {
    int ts = 0;  // when it was added
    std::string sch, tbl, op;
    std::vector<Utils::OrderedMap<std::string, Stored>> col;
    DESCRIBE(Row, void, ts, sch, tbl, op, col)
  };
  CrannockIdRef Execute(const char* operation, const std::string& schema, const std::string& table,
                        const CrannockColumns& columns);

  Crannock& crannock_;
  std::vector<Row> rows_;
};

/// One at a time: it numbers the batches.
class Crannock {
 public:
  /// Goes on behind the batches that are stored already.
  Crannock();
  CrannockTransaction transaction() { return CrannockTransaction(*this); }
  /// Stores a batch, at once on disk.
  void add(const std::string& rows);
  /// For a sender that has removed all batches.
  void resetId() { nextId_ = 1; }
  /// Where a batch is stored; they are numbered from 1.
  static std::string key(int id) { return "stats.crannock." + std::to_string(id); }

 private:
  int nextId_ = 1;
};

}  // namespace Common::Connection
