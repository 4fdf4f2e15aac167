/*
 * Keeps chunk texts in two places: an unsaved store key for each changed chunk, and region texts
 * in the world's folder. Reads try the unsaved key first, then the cached or loaded region, and
 * FillCells falls back on the terrain generator. A save runs BeginSave, Merge and EndSave in that
 * order. Merge changes nothing but its own Save, so it can run on another thread, while the other
 * two use the store and the static region cache. Cached regions are const and are replaced whole.
 */
#include "voxel/store/chunk_data_files.h"

#include <chrono>
#include <future>
#include <map>

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/store/store.h"
#include "ports/crafting.h"
#include "ports/world_folders.h"
#include "voxel/core/engine.h"
#include "voxel/store/chunk_text.h"

namespace Dunmarl {

namespace {
constexpr std::string_view ChunkPrefix = "chunks/";

std::string ChunkKey(Index chunk) {
  return engine::Join(ChunkDataFiles::UnsavedKey(ChunkDataFiles::WorldFolder, ChunkPrefix),
                      chunk.ToString());
}

const engine::LoopStep reset(engine::Phase::Reset, [] { ChunkDataFiles::Open(""); });

bool SavingIsOn() {
  if (!Engine::SaveVoxelData)
    engine::Log::Warning("Dunmarl: Saving is disabled. You can enable it in the Engine Settings.");
  return Engine::SaveVoxelData;
}
}  // namespace

void ChunkDataFiles::Open(std::string worldFolder) {
  WorldFolder = std::move(worldFolder);
  ++Generation;
  // Regions are cached by index alone, so those of the previous world would otherwise be taken for
  // this one's.
  LoadedRegions.clear();
}

std::string ChunkDataFiles::UnsavedKey(const std::string& worldFolder, std::string_view name) {
  return engine::Join(worldFolder, "/unsaved/", name);
}

ChunkDataFiles::RegionPtr ChunkDataFiles::GetRegionData(Index index) {
  auto& known = LoadedRegions[index];
  if (known) return known;
  // An empty region is cached first, so a missing or unreadable one isn't looked up again until
  // Open clears the cache.
  known = std::make_shared<Region>();
  const std::string name = index.ToString();
  auto text = WorldFolders::get().LoadRegion(WorldFolder, name);
  if (!text) return known;
  if (auto region = Region::FromText(*text))
    return known = std::make_shared<Region>(std::move(*region));
  engine::Log::Error("The region ", name, " of the world ", WorldFolder,
                     " can't be read. Its text is kept as ", name, ".damaged");
  // The next save of this region overwrites the text under its own name, so the damaged one is
  // stored under another.
  WorldFolders::get().SaveRegions(WorldFolder, {{name + ".damaged", *text}});
  return known;
}

std::string ChunkDataFiles::GetChunkData(Index chunk) {
  std::string unsaved = engine::Store::GetText(ChunkKey(chunk));
  // CompressData never returns an empty text, so empty means that there is no unsaved version.
  if (!unsaved.empty()) return unsaved;
  return GetRegionData(Region::GetParentRegion(chunk))->slots[Region::GetChunkRegionIndex(chunk)];
}

void ChunkDataFiles::FillCells(ChunkCells& cells) {
  const std::string stored = Engine::SaveVoxelData ? GetChunkData(cells.ChunkIndex) : "";
  // Without a generator, the empty text is decoded instead, which sets each cell to 0.
  if (stored.empty() && Engine::TerrainGenerator)
    return Engine::TerrainGenerator->Generate(cells,
                                              engine::Store::GetInt("generateTestWorld") == 1);
  DecompressData(stored, cells.VoxelData, cells.VoxelRotation);
  cells.Finish(Engine::usefulIDs.waterBlockID);
}

void ChunkDataFiles::SaveData(const Chunk& chunk) {
  if (WorldFolder.empty() || (!chunk.isDirty && !chunk.FlaggedToUpdate)) return;
  engine::Store::Set(ChunkKey(chunk.ChunkIndex),
                     CompressData(chunk.VoxelData, chunk.RotationsToStore()));
}

void ChunkDataFiles::KeepChanges() {
  if (!Engine::SaveVoxelData) return;
  for (const auto& [index, chunk] : ChunkManager::Chunks) chunk->SaveData();
}

/// The changed chunks of one save, and the regions that they are merged into.
struct ChunkDataFiles::Save {
  std::unordered_map<Index, std::string> chunks;
  std::unordered_map<Index, RegionPtr> regions;
  std::map<std::string, std::string> texts;  // the merged regions' texts, by region name
  // Counted up when BeginSave makes a Save, not when one is moved. SaveAllChunks compares it with
  // `saves` to notice a newer save.
  int number = ++saves;

  /// Merges the chunks into copies of their regions, and encodes these. This is slow in a large
  /// world, but may run on any thread.
  void Merge() {
    for (auto& [index, region] : regions) {
      // The old region may be read from the cache meanwhile, so the merge fills a copy, which
      // EndSave puts in the cache.
      auto merged = std::make_shared<Region>(*region);
      for (const auto& [chunk, text] : chunks)
        if (Region::GetParentRegion(chunk) == index)
          merged->slots[Region::GetChunkRegionIndex(chunk)] = text;
      texts[index.ToString()] = merged->ToText();
      region = std::move(merged);
    }
  }
};

ChunkDataFiles::Save ChunkDataFiles::BeginSave() {
  // Puts the loaded chunks' changes in the store first, since the loop below finds chunks by their
  // keys. That also picks up unsaved chunks that aren't loaded.
  KeepChanges();
  Save save;
  const std::string prefix = UnsavedKey(WorldFolder, ChunkPrefix);
  for (const auto& key : engine::Store::Keys(prefix))
    if (auto chunk = Index::FromString(std::string_view(key).substr(prefix.size()))) {
      save.chunks[*chunk] = engine::Store::GetText(key);
      const Index region = Region::GetParentRegion(*chunk);
      save.regions[region] = GetRegionData(region);
    }
  return save;
}

void ChunkDataFiles::EndSave(Save& save) {
  engine::Store::Transaction([&] {
    WorldFolders::get().SaveRegions(WorldFolder, std::move(save.texts));
    // Chunks that changed again during the save keep their unsaved data.
    for (const auto& [chunk, text] : save.chunks)
      if (auto key = ChunkKey(chunk); engine::Store::GetText(key) == text)
        engine::Store::Delete(key);
  });
  for (auto& [index, region] : save.regions) LoadedRegions[index] = std::move(region);
}

std::optional<std::string> ChunkDataFiles::KeepCraftedBlocks(Index chunk,
                                                             const std::string& changed) {
  ChunkCells cells(chunk, Engine::ChunkSideLength), now(chunk, Engine::ChunkSideLength);
  DecompressData(changed, now.VoxelData, now.VoxelRotation);
  // This must read the saved state, so ForgetUnsaved deletes the unsaved keys before it calls this
  // method.
  FillCells(cells);
  auto& catalogue = CraftingCatalogue::get();
  bool keepsAny = false;
  for (int i = 0; i < int(cells.VoxelData.size()); ++i) {
    const std::uint16_t saved = cells.GetVoxelSimple(i), block = now.GetVoxelSimple(i);
    const std::uint8_t rotation = now.GetVoxelRotationSimple(i);
    if (saved == block && cells.GetVoxelRotationSimple(i) == rotation) continue;
    // A crafted block counts on either side: placed on saved air it stays, and taken away it stays
    // gone. A change between two other blocks is dropped.
    if (!catalogue.IsBlockCraftable(saved) && !catalogue.IsBlockCraftable(block)) continue;
    cells.SetVoxelSimple(i, block);
    cells.SetRotation(i, rotation);
    keepsAny = true;
  }
  if (!keepsAny) return std::nullopt;
  return CompressData(cells.VoxelData, cells.VoxelRotation);
}

void ChunkDataFiles::ForgetUnsaved() {
  if (WorldFolder.empty()) return;
  Save save = BeginSave();
  engine::Store::DeleteAll(UnsavedKey(WorldFolder, ""));
  for (const auto& [chunk, text] : std::exchange(save.chunks, {}))
    if (auto kept = KeepCraftedBlocks(chunk, text)) save.chunks[chunk] = std::move(*kept);
  if (save.chunks.empty()) return;
  save.Merge();
  EndSave(save);
}

engine::Routine ChunkDataFiles::SaveAllChunks() {
  if (!SavingIsOn()) co_return;
  while (SavingChunks) co_await engine::EndOfFrame();
  struct Saving {  // resets SavingChunks even if the routine is stopped
    Saving() { SavingChunks = true; }
    ~Saving() { SavingChunks = false; }
  } saving;
  Save save = BeginSave();
  // The future is declared after `save`, so it is destroyed first, and its destructor waits for
  // the thread. Stopping the routine therefore can't free `save` while Merge uses it.
  auto merging = std::async(std::launch::async, [&save] { save.Merge(); });
  while (merging.wait_for(std::chrono::seconds(0)) != std::future_status::ready) {
    co_await engine::EndOfFrame();
    if (save.number != saves) co_return;  // a newer save has replaced this one
  }
  EndSave(save);
  engine::Store::WriteSoon();
  engine::Log::Info("Dunmarl: World saved successfully.");
}

void ChunkDataFiles::SaveAllChunksInstant() {
  if (!SavingIsOn()) return;
  // This raises `saves`, which makes a SaveAllChunks that is still merging give up before its
  // EndSave.
  Save save = BeginSave();
  save.Merge();
  EndSave(save);
  engine::Log::Info("Dunmarl: World saved successfully. (Instant)");
}

}  // namespace Dunmarl
