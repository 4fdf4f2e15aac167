#include "voxel/store/chunk_data_files.h"

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/store/store.h"
#include "ports/world_folders.h"
#include "voxel/core/engine.h"
#include "voxel/store/chunk_text.h"

namespace Dunmarl {

namespace {
const engine::LoopStep reset(engine::Phase::Reset, [] { ChunkDataFiles::Open(""); });

bool SavingIsOn() {
  if (!Engine::SaveVoxelData)
    engine::Log::Warning("Dunmarl: Saving is disabled. You can enable it in the Engine Settings.");
  return Engine::SaveVoxelData;
}
}  // namespace

void ChunkDataFiles::Open(std::string worldFolder) {
  WorldFolder = std::move(worldFolder);
  TempChunkData.clear();
  LoadedRegions.clear();
}

Region& ChunkDataFiles::GetRegionData(Index index) {
  auto [place, isNew] = LoadedRegions.try_emplace(index);
  if (!isNew) return place->second;
  std::string name = index.ToString();
  auto text = WorldFolders::get().LoadRegion(WorldFolder, name);
  if (!text) return place->second;
  if (auto region = Region::FromText(*text)) return place->second = std::move(*region);
  engine::Log::Error("The region ", name, " of the world ", WorldFolder,
                     " can't be read. Its text is kept as ", name, ".damaged");
  WorldFolders::get().SaveRegions(WorldFolder, {{name + ".damaged", *text}});
  return place->second;
}

std::string_view ChunkDataFiles::GetChunkData(Index chunk) {
  auto pending = TempChunkData.find(chunk);
  if (pending != TempChunkData.end()) return pending->second;
  return GetRegionData(Region::Of(chunk)).slots[Region::SlotOf(chunk)];
}

void ChunkDataFiles::FillCells(ChunkCells& cells) {
  const auto stored = Engine::SaveVoxelData ? GetChunkData(cells.ChunkIndex) : "";
  if (stored.empty() && Engine::TerrainGenerator)
    return Engine::TerrainGenerator->Generate(cells,
                                              engine::Store::GetInt("generateTestWorld") == 1);
  DecompressData(stored, cells.VoxelData, cells.VoxelRotation);
  cells.Finish(Engine::usefulIDs.waterBlockID);
}

bool ChunkDataFiles::SaveData(const Chunk& chunk) {
  if (!chunk.isDirty && !chunk.FlaggedToUpdate) return false;
  TempChunkData[chunk.ChunkIndex] = CompressData(chunk.VoxelData, chunk.RotationsToStore());
  return true;
}

std::set<Index> ChunkDataFiles::ChangedRegions() {
  std::set<Index> regions;
  for (const auto& [chunk, text] : TempChunkData) regions.insert(Region::Of(chunk));
  return regions;
}

std::string ChunkDataFiles::TextOfChanged(Index index) {
  Region& region = GetRegionData(index);
  for (const auto& [chunk, text] : TempChunkData)
    if (Region::Of(chunk) == index) region.slots[Region::SlotOf(chunk)] = text;
  return region.ToText();
}

bool ChunkDataFiles::Store(std::map<std::string, std::string> regions) {
  if (!regions.empty() && !WorldFolders::get().SaveRegions(WorldFolder, std::move(regions))) {
    engine::Log::Error("The world could not be saved. Its changes are kept for the next save");
    return false;
  }
  TempChunkData.clear();
  LoadedRegions.clear();
  return true;
}

engine::Routine ChunkDataFiles::SaveAllChunks() {
  if (!SavingIsOn()) co_return;
  while (SavingChunks) co_await engine::EndOfFrame();
  struct Saving {  // over when the routine is, however it ends
    Saving() { SavingChunks = true; }
    ~Saving() { SavingChunks = false; }
  } saving;
  const int begun = instantSaves;

  std::vector<engine::Ref<Chunk>> chunks;
  for (const auto& [index, chunk] : ChunkManager::Chunks) chunks.push_back(*chunk);
  int saved = 0;
  for (const auto& chunk : chunks) {
    if (!chunk || !SaveData(*chunk) || ++saved % std::max(Engine::MaxChunkSaves, 1)) continue;
    co_await engine::EndOfFrame();
    if (begun != instantSaves) co_return;
  }
  std::map<std::string, std::string> regions;
  for (Index region : ChangedRegions()) {
    regions[region.ToString()] = TextOfChanged(region);
    co_await engine::EndOfFrame();
    if (begun != instantSaves) co_return;
  }
  if (Store(std::move(regions))) engine::Log::Info("Dunmarl: World saved successfully.");
}

void ChunkDataFiles::SaveAllChunksInstant() {
  if (!SavingIsOn()) return;
  ++instantSaves;
  for (const auto& [index, chunk] : ChunkManager::Chunks) SaveData(*chunk);
  std::map<std::string, std::string> regions;
  for (Index region : ChangedRegions()) regions[region.ToString()] = TextOfChanged(region);
  if (Store(std::move(regions))) engine::Log::Info("Dunmarl: World saved successfully. (Instant)");
}

}  // namespace Dunmarl
