/*
 * Sets up the voxel world when its scene object is created, and then serves block types, the
 * terrain seed and saving through static members. Setup copies the scene's values into those
 * statics, builds the table of block types and picks a mesh creator; Initialized turns true only
 * at the end. Lookups by id go to Blocks, or to Traits, a flat copy that has to be refreshed
 * whenever a block type changes. Saving and removing a world depend on WorldPath and the cached
 * seed, which belong to one world at a time.
 */
#include "voxel/core/engine.h"

#include <stdexcept>

#include "engine/core/log.h"
#include "framework/config/model_manager.h"
#include "framework/managers/game_callbacks.h"
#include "ports/savers.h"
#include "ports/world_folders.h"
#include "voxel/engine_settings_module.h"
#include "voxel/mesh/chunk_mesh_creator.h"
#include "voxel/mesh/greedy_mesh_creator.h"
#include "voxel/store/chunk_data_files.h"
#include "voxel/terrain/landscape.h"
#include "voxel/types/block_file.h"

namespace Dunmarl {

using engine::Log::Error, engine::Log::Warning;

REGISTER_COMPONENT(Engine)

namespace {
/// Owns the block types that Engine::Blocks refers to.
std::vector<std::shared_ptr<BlockFile>> blockFiles;
// The vector lives as long as the program, so without this step the block files would stay in
// memory until another table replaced them.
const engine::LoopStep reset{engine::Phase::Reset, [] { blockFiles.clear(); }};
}  // namespace

// The order matters: CheckInit passes the block table to the ChunkManager and checks the copied
// settings and frame rates, so it follows the steps that fill them. The TerrainGenerator is looked
// up in CopySettings, before its ids are read. Initialized stays false meanwhile, which keeps the
// saver below from saving a world that is half set up.
void Engine::OnCreated() {
  Initialized = false;
  EngineInstance = this;
  ChunkManagerInstance = Owner().Get<ChunkManager>();
  WorldName = lWorldName;
  UpdateWorldPath();
  ResetWorld();
  WorldFolders::get().LoadWorldSettings();
  ChunkDataFiles::Open(WorldPath);
  FillBlockTable();
  Landscape::Apply(WorldFolders::get().GetCurrentLandscape(), Owner());
  ReadFrameRates();
  CopySettings();
  usefulIDs = TerrainGenerator ? TerrainGenerator->OtherIDs() : OtherIDsConfig();
  CheckInit();
  ChooseMeshCreator();
  Initialized = true;
}

void Engine::FillBlockTable() {
  if (lVoxels.empty()) {
    blockFiles = BlockFile::All(lBlocksPath);
    for (const auto& file : blockFiles)
      for (Voxel* block : file->Blocks()) lVoxels.push_back({*block, nullptr, block->priority});
  }
  // Starts at 1 so that slot 0 exists even without any entry, and the check for block 0 can report
  // the problem. With the ids 0 and 3 the table gets 4 slots.
  std::size_t count = 1;
  for (const auto& entry : lVoxels) count = std::max(count, entry.block->index + std::size_t(1));
  Blocks.assign(count, nullptr);
  voxelToPriority.clear();
  for (const auto& [block, sprite, priority] : lVoxels) {
    if (sprite) block->voxelSprite = sprite;
    // These overrides have to come before the loop over Traits at the end, which copies them.
    if (block->editorOnly) {
      block->VTransparency = Transparency::semiTransparent;
      block->VColliderType = ColliderType::none;
      block->VTexture = {{0, 0}};
    }
    auto& slot = Blocks[block->index];
    // A slot that is already set reveals a duplicate id. This works only because the gaps are
    // filled with block 0 later.
    if (slot) throw std::runtime_error(engine::Join("Two blocks have the id ", block->index));
    slot = block;
    voxelToPriority[block] = priority;
  }
  if (!Blocks[0]) throw std::runtime_error("There is no block with the id 0");
  for (auto& slot : Blocks)
    if (!slot) slot = Blocks[0];
  // The counter is wider than an id on purpose: a 16-bit one would wrap from 65535 to 0 and never
  // end the loop. Ids past the end of Blocks get the traits of block 0.
  for (std::size_t id = 0; id < Traits.size(); ++id) UpdateTraits(static_cast<std::uint16_t>(id));
}

void Engine::ReadFrameRates() {
  MinTargetFPS = lMinTargetFPS;
  const auto* model = engine::FindFirst<Common::Managers::ModelManager>();
  // Stays null in a scene without a ModelManager, and then the scene's own value applies, as it
  // does when the module is switched off.
  const auto* settings =
      model ? &model->GetModule<Common::Managers::EngineSettingsModule>() : nullptr;
  if (settings && settings->GetEnableEngineSettings())
    MinTargetFPS = settings->GetEngineMinTargetFPS();
}

void Engine::CopySettings() {
  MaxTargetFPS = lMaxTargetFPS;
  MaxChunkSaves = lMaxChunkSaves;
  MaxChunkDataRequests = lMaxChunkDataRequests;
  TextureUnit = lTextureUnit;
  TexturePadding = lTexturePadding;
  SaveVoxelData = lSaveVoxelData;
  GenerateMeshes = lGenerateMeshes;
  HeightRange = lHeightRange;
  ChunkDespawnDistance = lChunkDespawnDistance;
  ChunkSideLength = lChunkSideLength;
  SquaredSideLength = ChunkSideLength * ChunkSideLength;
  ChunkSpawnDistance = lChunkSpawnDistanceInPlayer;
  TerrainGenerator = Owner().Get<Dunmarl::TerrainGenerator>();
  // A tiny value counts as 0. ChunkTimeout isn't written in that case, so code has to check
  // EnableChunkTimeout before using it.
  EnableChunkTimeout = lChunkTimeout > 0.00001f;
  if (EnableChunkTimeout) ChunkTimeout = lChunkTimeout;
}

void Engine::CheckInit() {
  if (ChunkSideLength <= 0) Error("Dunmarl: Chunk side length must be greater than 0!");
  // Takes the setting by reference, so the correction lands in the static member itself. Zero
  // passes without a warning.
  auto atLeastZero = [](int& value, const char* warning) {
    if (value >= 0) return;
    value = 0;
    Warning(warning);
  };
  if (ChunkSpawnDistance <= 0) {
    ChunkSpawnDistance = 0;
    Warning("Dunmarl: Chunk spawn distance is 0. No chunks will spawn!");
  }
  atLeastZero(HeightRange,
              "Dunmarl: Chunk height range can't be a negative number! Setting chunk height range "
              "to 0.");
  atLeastZero(MaxChunkDataRequests,
              "Dunmarl: Max chunk data requests can't be a negative number! Setting max chunk data "
              "requests to 0.");
  if (ChunkManagerInstance) ChunkManagerInstance->InitMaterials(Blocks);
  // Frame rates outside the usual range are reported but kept. The limits themselves are accepted,
  // so the defaults of 40 and 80 give no warning.
  if (MinTargetFPS < 20 || MinTargetFPS > 40)
    Warning(
        "Min target FPS has strange value! It may cause too slow chunks spawning or too little "
        "FPS.");
  if (MaxTargetFPS < 30 || MaxTargetFPS > 80)
    Warning(
        "Max target FPS has strange value! It may cause too fast chunks spawning far away from "
        "player or no chunks spawning far away from player.");
}

// Removes the other kind of mesh creator, so that the object doesn't carry both, and reuses a
// wanted one that is already there.
template <class Wanted, class Other>
void Engine::ReplaceMeshCreator() {
  engine::Destroy(Owner().Get<Other>());
  MeshCreator = Owner().GetOrAdd<Wanted>();
}

void Engine::ChooseMeshCreator() {
  if (meshingAlgorithm == MeshingAlgorithm::GREEDY)
    ReplaceMeshCreator<GreedyMeshCreator, ChunkMeshCreator>();
  else
    ReplaceMeshCreator<ChunkMeshCreator, GreedyMeshCreator>();
  Chunk* chunkTemplate = ChunkManagerInstance && ChunkManagerInstance->ChunkObject
                             ? ChunkManagerInstance->ChunkObject->Get<Chunk>()
                             : nullptr;
  // Without a chunk template the mesh creator is chosen but not initialised, because its submesh
  // arrays are set up from the template's renderer.
  if (!chunkTemplate) return;
  MeshCreator->Init();
  auto* renderer = chunkTemplate->Owner().Get<engine::Renderer>();
  if (renderer) MeshCreator->InitSubmeshArrays(renderer->materials, *chunkTemplate);
}

// Gaps in the table already refer to block 0, so the last line serves mainly ids past its end,
// such as NotLoaded. In an empty table at() throws.
Voxel& Engine::GetVoxelType(std::uint16_t voxelId) {
  if (voxelId < Blocks.size())
    if (Voxel* block = Blocks[voxelId]) return *block;
  return *Blocks.at(0);
}

Voxel& Engine::GetVoxelType(std::uint16_t voxelId, engine::vec3 position) {
  Voxel& block = GetVoxelType(voxelId);
  // This changes the shared block type, not a copy. Use the result before asking for the same type
  // at another position.
  block.PrepareVoxel(position);
  return block;
}

engine::Object& Engine::GetVoxelTemplate(std::uint16_t voxelId) {
  // Only NotLoaded is mapped to block 0; other ids past the end of the table make at() throw.
  return Blocks.at(voxelId == NotLoaded ? 0 : voxelId)->Owner();
}

void Engine::SetBlock(std::uint16_t voxelId, Voxel& block, int priority) {
  // New slots in between refer to block 0: with 10 slots, adding id 12 makes 13, and 10 and 11
  // stay unused. Block 0 must exist by then.
  if (voxelId >= Blocks.size()) Blocks.resize(voxelId + std::size_t(1), Blocks.at(0));
  Blocks[voxelId] = block;
  if (EngineInstance) EngineInstance->voxelToPriority[&block] = priority;
  UpdateTraits(voxelId);
}

void Engine::UpdateTraits(std::uint16_t voxelId) {
  const Voxel& block = GetVoxelType(voxelId);
  // A block without a custom mesh fills its cell, so its height is 1. Only a cube collider no
  // higher than the cell keeps its height: 0.5 stays 0.5, while 1.5 becomes 0.
  float height = block.VCustomMesh ? block.VColliderHeight : 1;
  if (block.VColliderType != ColliderType::cube || height > 1) height = 0;
  BlockTraits::Form form = BlockTraits::Form::box;
  float lowHeight = 0;
  // A separate collider mesh takes precedence over the visible one.
  if (const auto& mesh = block.VColliderMesh ? block.VColliderMesh : block.VMesh;
      block.VColliderType == ColliderType::mesh) {
    // A block counts as low if it fills at most this part of its cell's height, like a slab. Higher
    // ones count as fences.
    constexpr float MaxLowHeight = 0.5f;
    const engine::Bounds bounds = mesh ? mesh->GetBounds() : engine::Bounds();
    // Mesh coordinates start at the cell's centre, so 0.5 is added to measure the top from the
    // cell's floor. A slab with centre -0.25 and height 0.5 gives 0.5 - 0.25 + 0.25 = 0.5, which
    // is still low.
    lowHeight = 0.5f + bounds.center.y + bounds.size.y / 2;
    // The stairs flag wins over the height. A block without a mesh has no real bounds, so it is
    // treated as a fence and not as low.
    form = block.isStairs                      ? BlockTraits::Form::stairs
           : mesh && lowHeight <= MaxLowHeight ? BlockTraits::Form::low
                                               : BlockTraits::Form::fence;
  }
  // Only an object of exactly the class Voxel counts as independent of its position; one of a
  // derived class doesn't, whatever it overrides.
  const bool dependsOnPosition = block.GetType().id != typeid(Voxel);
  const bool cube = !block.VCustomMesh && block.VTransparency != Transparency::transparent;
  // NotLoaded is excluded by its id, because its lookup returns block 0, which would count as
  // ordinary. Block 0 itself counts even if it is transparent.
  Traits[voxelId] = {
      .transparency = block.VTransparency,
      .collider = block.VColliderType,
      .customMesh = block.VCustomMesh,
      .hasStartBehaviour = block.hasStartBehaviour,
      .solidHeight = height,
      .form = form,
      .lowHeight = lowHeight,
      .dependsOnPosition = dependsOnPosition,
      .ordinary = voxelId != NotLoaded && !dependsOnPosition && (cube || !block.index)};
}

engine::vec2 Engine::GetTextureOffset(const Voxel& voxelType, int facing) {
  const auto& tiles = voxelType.VTexture;
  if (tiles.empty()) return {0, 0};
  // Faces beyond the last tile repeat it: with two tiles, face 0 gets the first and faces 1 to 5
  // the second.
  return voxelType.VCustomSides ? tiles[std::min<std::size_t>(facing, tiles.size() - 1)] : tiles[0];
}

engine::vec2 Engine::GetTextureOffset(std::uint16_t voxel, Facing facing) {
  return GetTextureOffset(GetVoxelType(voxel), int(facing));
}

engine::vec2 Engine::GetTextureOffsetInt(std::uint16_t voxel, int facing) {
  return GetTextureOffset(GetVoxelType(voxel), facing);
}

void Engine::SetWorldName(std::string name) {
  WorldName = std::move(name);
  UpdateWorldPath();
}

void Engine::UpdateWorldPath() {
  try {
    WorldPath = WorldFolders::get().GetCurrentPath();
  } catch (const std::exception& error) {
    // WorldPath keeps its former value when the lookup fails.
    Warning("Can't access Saved World Manager: ", error.what());
  }
}

void Engine::CreateWorldDirectory() { WorldFolders::get().CreateFolder(WorldPath); }

// The range starts at 1 because a seed of 0 means "not known yet" in WorldSeed.
int Engine::NewSeed() { return engine::Random::Range(1, 65535); }

int Engine::WorldSeed() {
  if (loadedWorldSeed) return loadedWorldSeed;
  // A missing seed and a stored 0 are treated alike: both lead to a new seed below.
  loadedWorldSeed = WorldFolders::get().LoadSeed(WorldPath).value_or(0);
  if (loadedWorldSeed) return loadedWorldSeed;
  loadedWorldSeed = NewSeed();
  WorldFolders::get().SaveSeed(WorldPath, loadedWorldSeed);
  return loadedWorldSeed;
}

void Engine::CheckSavingPath() {
  // WorldPath may already belong to the next world, while the chunks of the previous world are
  // still loaded.
  if (ChunkDataFiles::WorldFolder != WorldPath) return;
  WorldFolders::get().CheckSavingPath();
  ChunkDataFiles::WorldFolder = WorldPath;
  WorldFolders::get().SaveSeed(WorldPath, WorldSeed());
}

void Engine::SaveWorld() {
  if (!EngineInstance) return;
  CheckSavingPath();
  // The routine runs on the engine component, which is why an instance is needed, and
  // StopAllTimedRoutines can cut it short.
  EngineInstance->StartRoutine(ChunkDataFiles::SaveAllChunks());
}

void Engine::SaveWorldInstant() {
  CheckSavingPath();
  ChunkDataFiles::SaveAllChunksInstant();
}

namespace {
struct : Common::Managers::BlocksSaver {
  void KeepChanges() override { ChunkDataFiles::KeepChanges(); }
  void SaveWorld() override { Engine::SaveWorld(); }
  void SaveWorldInstant() override {
    // Before setup has finished, the path and the chunks may not belong together yet, so the
    // request is ignored.
    if (Engine::Initialized) Engine::SaveWorldInstant();
  }
} saver;
}  // namespace

void Engine::StopAllTimedRoutines() {
  if (EngineInstance) EngineInstance->StopRoutines();
}

void Engine::RemoveWorld() {
  // Comes first, so that a save still spread over frames doesn't go on while its chunks are being
  // removed.
  StopAllTimedRoutines();
  if (ChunkManagerInstance) ChunkManagerInstance->RemoveAllChunks();
  // Runs after the removal, so that changes the chunks may hand over while unloading are dropped
  // too.
  ChunkDataFiles::ForgetUnsaved();
  ChunkDataFiles::Open("");
  ResetWorld();
}

// The number is ignored, since there is a single tileset.
std::shared_ptr<engine::Texture> Engine::GetTilesetTexture(int) {
  return ChunkManagerInstance ? ChunkManagerInstance->tileset : nullptr;
}

// Call this only while a ChunkManager with a chunk template exists. A number past the renderer's
// materials throws.
std::shared_ptr<engine::Material> Engine::GetChunkMaterial(int textureNumber) {
  return ChunkManagerInstance->ChunkObject->Get<engine::Renderer>()->materials.at(textureNumber);
}

void Engine::SetTileset(std::shared_ptr<engine::Texture> texture) {
  if (ChunkManagerInstance) ChunkManagerInstance->SetTileset(std::move(texture));
}

}  // namespace Dunmarl
