#pragma once

#include <optional>

#include "common/core/stored_record.h"
#include "ports/chests.h"

/// The places of chests without treasure in the loaded world: those that were opened, and those
/// that the player put there. Kept from the moment the treasure falls out, even if the player then
/// leaves the world without saving it.
class OpenedChests : public Dunmarl::Chests {
 public:
  static OpenedChests& get();

  bool Has(const std::string& cell);  // by its global index
  void Add(const std::string& cell);
  bool CanPutChestThere(const std::string& cell) override { return !Has(cell); }

  struct Places {
    std::vector<std::string> setItems;
    DESCRIBE(Places, void, setItems)
  };
  using Record = Common::Utils::StoredRecord<Places>;
  static Record InLoadedWorld();

 private:
  Record& Opened();

  std::string world_;  // whose record it is
  std::optional<Record> opened_;
};
