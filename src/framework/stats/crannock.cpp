/*
 * Builds batches of rows for a data service and saves them in the store as JSON text. The three
 * row operations differ only in the name they pass to Execute, which appends a row and returns its
 * index for later rows to refer to. Rows stay in the transaction until commit hands them to the
 * client.
 */
#include "framework/stats/crannock.h"

#include "common/core/json.h"
#include "common/scene/misc.h"
#include "engine/store/store.h"

namespace Common::Connection {

// Takes the first free number: with batches 1 to 3 in the store, the next one is 4.
Crannock::Crannock() {
  while (engine::Store::Has(key(nextId_))) ++nextId_;
}

void Crannock::add(const std::string& rows) {
  engine::Store::Set(key(nextId_++), rows);
  engine::Store::WriteSoon();
}

CrannockIdRef CrannockTransaction::lookup(const std::string& schema, const std::string& table,
                                          const CrannockColumns& columns) {
  return Execute("lookup", schema, table, columns);
}
CrannockIdRef CrannockTransaction::insert(const std::string& schema, const std::string& table,
                                          const CrannockColumns& columns) {
  return Execute("insert", schema, table, columns);
}
CrannockIdRef CrannockTransaction::ensure(const std::string& schema, const std::string& table,
                                          const CrannockColumns& columns) {
  return Execute("ensure", schema, table, columns);
}

CrannockIdRef CrannockTransaction::Execute(const char* operation, const std::string& schema,
                                           const std::string& table,
                                           const CrannockColumns& columns) {
  Row row{Utils::Misc::GetTimeStamp(), schema, table, operation, {}};
  for (const auto& [name, value] : columns) {
    auto& column = row.col.emplace_back();
    column["n"] = name;
    if (auto* earlier = std::get_if<CrannockIdRef>(&value))
      column["ref"] = earlier->idx;
    else
      std::visit(
          [&]<class T>(const T& plain) {
            // The visitor is compiled for each alternative, and Stored cannot hold a
            // CrannockIdRef, so that case has to be discarded here.
            if constexpr (!std::is_same_v<T, CrannockIdRef>) column["v"] = plain;
          },
          value);
  }
  rows_.push_back(std::move(row));
  return {static_cast<int>(rows_.size()) - 1};
}

void CrannockTransaction::commit() {
  // An empty transaction still uses up a batch number, with the text null.
  crannock_.add(rows_.empty() ? "null" : Utils::JSONHelper::ToCompactJSON(rows_));
}

}  // namespace Common::Connection
