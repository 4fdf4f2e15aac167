#pragma once

#include "ports/chests.h"
#include "worlds/storage/world_ledger.h"

/// The cells of the loaded world whose chests hold no treasure: chests that were opened, and chests
/// that the player placed. A cell is named by VoxelInfo::GetGlobalIndex.
class OpenedChests : public Dunmarl::Chests {
 public:
  static constexpr const char* OPENED_CHESTS = "opened.chests";

  static OpenedChests& get();

  bool Has(const std::string& cell) const;
  void AddOpening(const std::string& cell);
  bool CanPutChestThere(const std::string& cell) override { return !Has(cell); }

 private:
  struct Cells {
    std::vector<std::string> setItems;
    DESCRIBE(Cells, void, setItems)
  };
  WorldLedger<Cells> opened_{OPENED_CHESTS, Common::Utils::RecordForm::OneLine};
};
