// The centre of the blocks' (voxels') world.
//
//   Voxel& type = Engine::GetVoxelType(cell.GetVoxel());
//   if (VoxelInfo aimed = Engine::VoxelRaycast(eye, forward, 8, false)) Voxel::DestroyBlock(aimed);
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/template.h"
#include "engine/graphics/sprite.h"
#include "engine/graphics/texture.h"
#include "voxel/core/chunk.h"
#include "voxel/mesh/mesh_creator.h"
#include "voxel/stream/chunk_manager.h"
#include "voxel/terrain/terrain_generator.h"
#include "voxel/types/voxel.h"

namespace Dunmarl {

enum class MeshingAlgorithm { REGULAR, GREEDY };
DESCRIBE_ENUM(MeshingAlgorithm, REGULAR, GREEDY)

/// One block type of the table.
struct VoxelTemplateInfo {
  engine::Ref<Voxel> block;
  std::shared_ptr<engine::Sprite> sprite;  // takes the place of the block's own icon
  int priority = 0;
};

/// Sits in the world's scene with the ChunkManager and a TerrainGenerator on the same object.
/// While the scene is loaded, all of the game reaches them through the static members.
class Engine : public engine::Component {
 public:
  // Set in the scene, and copied to the static members when it starts
  std::string lWorldName = "TestWorld";
  std::string lBlocksPath = "blocks";  // folder of the block files
  MeshingAlgorithm meshingAlgorithm = MeshingAlgorithm::REGULAR;
  int lHeightRange = 0, lChunkSideLength = 16;
  int lChunkSpawnDistanceInEditor = 80, lChunkSpawnDistanceInPlayer = 7;
  int lChunkDespawnDistance = 1;
  float lTextureUnit = 1 / 32.0f, lTexturePadding = 0.02f;
  int lMinTargetFPS = 40, lMaxTargetFPS = 80;
  int lMaxChunkSaves = 10, lMaxChunkDataRequests = 0;
  bool lSaveVoxelData = true, lGenerateMeshes = true;
  float lChunkTimeout = 0;  // seconds; 0 is never

  // Where a player begins who has not been in this world yet
  engine::vec3 startPlayerPosition{0, 50, 0};
  float startPlayerYRotation = 0;  // degrees
  std::shared_ptr<engine::Template> startPlayerVehicleTemplate, startPlayerMountableTemplate;
  bool startPlayerNearestInteractiveObject = false;
  DESCRIBE(Engine, engine::Component, lWorldName, lBlocksPath, meshingAlgorithm, lHeightRange,
           lChunkSideLength, lChunkSpawnDistanceInEditor, lChunkSpawnDistanceInPlayer,
           lChunkDespawnDistance, lTextureUnit, lTexturePadding, lMinTargetFPS, lMaxTargetFPS,
           lMaxChunkSaves, lMaxChunkDataRequests, lSaveVoxelData, lGenerateMeshes, lChunkTimeout,
           startPlayerPosition, startPlayerYRotation, startPlayerVehicleTemplate,
           startPlayerMountableTemplate, startPlayerNearestInteractiveObject)

  /// Filled from the block files unless somebody did before the start.
  std::vector<VoxelTemplateInfo> lVoxels;
  /// Sorts the blocks in the test world.
  std::unordered_map<const Voxel*, int> voxelToPriority;

  // The world
  static inline std::string WorldName;
  static inline std::string WorldPath;  // folder that the world is stored in
  static inline engine::Ref<Engine> EngineInstance;
  static inline engine::Ref<ChunkManager> ChunkManagerInstance;
  static inline engine::Ref<Dunmarl::TerrainGenerator> TerrainGenerator;
  static inline engine::Ref<IMeshCreator> MeshCreator;
  static inline bool Initialized = false;
  static inline bool EditMode = false;  // of the developers

  // Settings
  static inline int HeightRange = 0;
  static inline int ChunkSideLength = 16;  // cells
  static inline int SquaredSideLength = 256;
  static inline int ChunkSpawnDistance = 3;     // chunks around the player that are shown
  static inline int ChunkDespawnDistance = 1;   // and beyond them, that are kept
  static inline float TextureUnit = 1 / 32.0f;  // size of a tile as a part of the sheet
  static inline float TexturePadding = 0.02f;   // left out at its edges, as a part of the tile
  static inline int MinTargetFPS = 40, MaxTargetFPS = 80;
  static inline int MaxChunkSaves = 10;  // in one frame
  static inline int MaxChunkDataRequests = 0;
  static inline bool SaveVoxelData = true, GenerateMeshes = true;
  static inline bool EnableChunkTimeout = false;
  static inline float ChunkTimeout = 0;  // seconds

  // Blocks
  /// By block id, without gaps: ids that no block has stand for the empty block 0.
  static inline std::vector<engine::Ref<Voxel>> Blocks;
  /// The same for code that visits many cells; every id is valid, NotLoaded too.
  static inline std::array<BlockTraits, 65536> Traits;
  static inline OtherIDsConfig usefulIDs;

  /// Block 0 for an id that no block has.
  static Voxel& GetVoxelType(std::uint16_t voxelId);
  /// The same for a mesh that is about to show the block at a place.
  static Voxel& GetVoxelType(std::uint16_t voxelId, engine::vec3 position);
  /// The prototype with the block's components. Throws for an id beyond the table.
  static engine::Object& GetVoxelTemplate(std::uint16_t voxelId);
  /// Adds a block type, or replaces one, while the game runs.
  static void SetBlock(std::uint16_t voxelId, Voxel& block, int priority);
  /// Call after changing fields of a block type that Traits copies.
  static void UpdateTraits(std::uint16_t voxelId);

  /// The tile of a face, counted from the lower left corner of the sheet.
  static engine::vec2 GetTextureOffset(const Voxel& voxelType, int facing);
  static engine::vec2 GetTextureOffset(std::uint16_t voxel, Facing facing);
  static engine::vec2 GetTextureOffsetInt(std::uint16_t voxel, int facing);
  static std::shared_ptr<engine::Texture> GetTilesetTexture(int textureNumber);
  static std::shared_ptr<engine::Material> GetChunkMaterial(int textureNumber);
  static void SetTileset(std::shared_ptr<engine::Texture> texture);

  // Storing the world
  /// The landscape grows from it. Drawn, and stored at once, when the world has none.
  static int WorldSeed();
  /// For a world that begins.
  static int NewSeed();
  /// 0 as long as nobody needed it.
  static int GetLoadedSeed() { return loadedWorldSeed; }
  /// Forgets the seed: another world begins.
  static void ResetWorld() { loadedWorldSeed = 0; }
  static void SetWorldName(std::string name);
  static void UpdateWorldPath();
  static void CreateWorldDirectory();
  /// Saves what changed over the next frames.
  static void SaveWorld();
  /// Saves before it returns.
  static void SaveWorldInstant();
  static void StopAllTimedRoutines();
  /// Takes the loaded world away, with all that was not saved.
  static void RemoveWorld();

  // Places
  static Index PositionToChunkIndex(engine::vec3 position);
  static Chunk* PositionToChunk(engine::vec3 position);
  /// None where no chunk is loaded.
  static VoxelInfo PositionToVoxelInfo(engine::vec3 position);
  static VoxelInfo PositionToVoxelInfo(float x, float y, float z) {
    return PositionToVoxelInfo({x, y, z});
  }
  static engine::vec3 VoxelInfoToPosition(const VoxelInfo& cell) { return cell.Position(); }

  // Aiming
  /// The first block whose collider a ray hits, with the cell before it. None if something else is
  /// in the way. With `ignoreTransparent`, a plant gives the ground below it.
  static VoxelInfo VoxelRaycast(engine::vec3 origin, engine::vec3 direction, float range,
                                bool ignoreTransparent);

  // Cells along a line, whether blocks have colliders or not. Those of missing chunks are left out.
  using EndCondition = std::function<bool(std::span<const VoxelInfo>)>;
  /// Until `endCondition` is true for the cells so far.
  static std::vector<VoxelInfo> VoxelGridRaycast(engine::vec3 pos, engine::vec3 direction,
                                                 float distance, const EndCondition& endCondition);
  /// The first cell that isn't empty, else the last one of the line.
  static VoxelInfo VoxelGridRaycast(engine::vec3 pos, engine::vec3 direction, float distance);
  /// The same, but through water.
  static VoxelInfo VoxelGridRaycastIgnoreWater(engine::vec3 pos, engine::vec3 direction,
                                               float distance);
  /// The first cell with that block, or none.
  static VoxelInfo VoxelGridRaycastFor(engine::vec3 pos, engine::vec3 direction, float distance,
                                       std::uint16_t targetVoxel);
  static std::vector<VoxelInfo> VoxelGridRaycastAll(engine::vec3 pos, engine::vec3 direction,
                                                    float distance);

  void OnCreated() override;

 private:
  void FillBlockTable();
  void ReadFrameRates();
  void CopySettings();
  void CheckInit();
  void ChooseMeshCreator();
  template <class Wanted, class Other>
  void TakeMeshCreator();
  static void CheckSavingPath();

  static inline int loadedWorldSeed = 0;
};

}  // namespace Dunmarl
