#include "interactive/opened_chests.h"

#include <algorithm>

#include "voxel/store/chunk_data_files.h"

using Dunmarl::ChunkDataFiles;

static OpenedChests chests;
OpenedChests& OpenedChests::get() { return chests; }

OpenedChests::Record OpenedChests::InLoadedWorld() {
  return Record(ChunkDataFiles::WorldFolder + "/opened.chests", Common::Utils::RecordForm::OneLine);
}

OpenedChests::Record& OpenedChests::Opened() {
  if (!opened_ || world_ != ChunkDataFiles::WorldFolder) {
    world_ = ChunkDataFiles::WorldFolder;
    opened_.emplace(InLoadedWorld());
  }
  return *opened_;
}

bool OpenedChests::Has(const std::string& cell) {
  const auto& places = Opened()->setItems;
  return std::ranges::find(places, cell) != places.end();
}

void OpenedChests::Add(const std::string& cell) {
  if (Has(cell)) return;
  Opened()->setItems.push_back(cell);
  Opened().Save();
}
