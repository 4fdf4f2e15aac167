// The hub of the voxel world: block types, world settings, saving and raycasts.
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

/// An entry of the table of block types.
struct VoxelTemplateInfo {
  engine::Ref<Voxel> block;
  std::shared_ptr<engine::Sprite> sprite;  // if not null, it replaces the block's own icon
  int priority = 0;
};

/// The hub of the voxel world: a component of the world's scene, on the same object as the
/// ChunkManager and a TerrainGenerator. While the scene is loaded, the game reaches all three
/// through the static members.
class Engine : public engine::Component {
 public:
  // Set in the scene. OnCreated copies most of them to the static members named without the "l".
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
  float lChunkTimeout = 0;  // the scene's value for ChunkTimeout, in seconds; 0 is never

  // The spawn point, and what the player rides, on his first visit to a world
  engine::vec3 startPlayerPosition{0, 50, 0};
  float startPlayerYRotation = 0;  // the player's yaw at the spawn point, in degrees
  std::shared_ptr<engine::Template> startPlayerVehicleTemplate, startPlayerMountableTemplate;
  bool startPlayerNearestInteractiveObject = false;
  DESCRIBE(Engine, engine::Component, lWorldName, lBlocksPath, meshingAlgorithm, lHeightRange,
           lChunkSideLength, lChunkSpawnDistanceInEditor, lChunkSpawnDistanceInPlayer,
           lChunkDespawnDistance, lTextureUnit, lTexturePadding, lMinTargetFPS, lMaxTargetFPS,
           lMaxChunkSaves, lMaxChunkDataRequests, lSaveVoxelData, lGenerateMeshes, lChunkTimeout,
           startPlayerPosition, startPlayerYRotation, startPlayerVehicleTemplate,
           startPlayerMountableTemplate, startPlayerNearestInteractiveObject)

  /// The block types. OnCreated loads them from the block files if the list is empty.
  std::vector<VoxelTemplateInfo> lVoxels;
  /// The sort key of each block type in the test world.
  std::unordered_map<const Voxel*, int> voxelToPriority;

  // The world
  static inline std::string WorldName;
  static inline std::string WorldPath;  // folder that the world is stored in
  static inline engine::Ref<Engine> EngineInstance;
  static inline engine::Ref<ChunkManager> ChunkManagerInstance;
  static inline engine::Ref<Dunmarl::TerrainGenerator> TerrainGenerator;
  static inline engine::Ref<IMeshCreator> MeshCreator;
  static inline bool Initialized = false;
  static inline bool EditMode = false;  // the developers' edit mode is on

  // Settings. HeightRange and MaxChunkDataRequests are only validated; nothing else reads them.
  static inline int HeightRange = 0;
  static inline int ChunkSideLength = 16;  // cells
  static inline int SquaredSideLength = 256;
  static inline int ChunkSpawnDistance = 3;  // the radius, in chunks, that is loaded and drawn
  /// How many chunks beyond ChunkSpawnDistance a loaded chunk may lie before it is unloaded.
  static inline int ChunkDespawnDistance = 1;
  static inline float TextureUnit = 1 / 32.0f;  // a tile's size as a fraction of the tileset
  static inline float TexturePadding = 0.02f;   // the fraction of a tile trimmed at each edge
  static inline int MinTargetFPS = 40, MaxTargetFPS = 80;
  /// Chunks with FlaggedToRemove wait for a later frame once this many chunks were unloaded in the
  /// current one.
  static inline int MaxChunkSaves = 10;
  static inline int MaxChunkDataRequests = 0;
  static inline bool SaveVoxelData = true, GenerateMeshes = true;
  static inline bool EnableChunkTimeout = false;
  static inline float ChunkTimeout = 0;  // seconds until a chunk with EnableTimeout unloads

  // Blocks
  /// The block types, indexed by block id. Unused ids refer to the empty block 0.
  static inline std::vector<engine::Ref<Voxel>> Blocks;
  /// The most used properties of each block type, for loops over many cells. Every id is a valid
  /// index, NotLoaded too.
  static inline std::array<BlockTraits, 65536> Traits;
  static inline OtherIDsConfig usefulIDs;

  /// Returns the block type with this id, or the empty block 0 for an unused id.
  static Voxel& GetVoxelType(std::uint16_t voxelId);
  /// Returns the block type after PrepareVoxel has adapted its look to the position.
  static Voxel& GetVoxelType(std::uint16_t voxelId, engine::vec3 position);
  /// Returns the prototype object with the block's components. Throws if the id is larger than that
  /// of any block type.
  static engine::Object& GetVoxelTemplate(std::uint16_t voxelId);
  /// Adds a block type, or replaces one, while the game runs.
  static void SetBlock(std::uint16_t voxelId, Voxel& block, int priority);
  /// Copies the block type's properties into Traits. Call it after changing them.
  static void UpdateTraits(std::uint16_t voxelId);

  /// Returns the column and row of a face's tile, counted from the tileset's lower left corner.
  static engine::vec2 GetTextureOffset(const Voxel& voxelType, int facing);
  static engine::vec2 GetTextureOffset(std::uint16_t voxel, Facing facing);
  static engine::vec2 GetTextureOffsetInt(std::uint16_t voxel, int facing);
  static std::shared_ptr<engine::Texture> GetTilesetTexture(int textureNumber);
  static std::shared_ptr<engine::Material> GetChunkMaterial(int textureNumber);
  static void SetTileset(std::shared_ptr<engine::Texture> texture);

  // Storing the world
  /// The seed of the terrain. If the world has none, a random one is chosen and stored at once.
  static int WorldSeed();
  /// Returns a random seed for a new world.
  static int NewSeed();
  /// Returns the cached terrain seed; 0 until WorldSeed was first called for this world.
  static int GetLoadedSeed() { return loadedWorldSeed; }
  /// Clears the cached seed, before another world is loaded.
  static void ResetWorld() { loadedWorldSeed = 0; }
  static void SetWorldName(std::string name);
  static void UpdateWorldPath();
  static void CreateWorldDirectory();
  /// Starts saving the changed chunks, spread over the next frames.
  static void SaveWorld();
  /// Saves the changed chunks to the store in this call.
  static void SaveWorldInstant();
  static void StopAllTimedRoutines();
  /// Unloads all chunks and discards the changes since the last save.
  static void RemoveWorld();

  // World positions
  static Index PositionToChunkIndex(engine::vec3 position);
  static Chunk* PositionToChunk(engine::vec3 position);
  /// Returns the cell at a world position; an empty VoxelInfo where no chunk is loaded.
  static VoxelInfo PositionToVoxelInfo(engine::vec3 position);
  static VoxelInfo PositionToVoxelInfo(float x, float y, float z) {
    return PositionToVoxelInfo({x, y, z});
  }
  static engine::vec3 VoxelInfoToPosition(const VoxelInfo& cell) { return cell.Position(); }

  // Raycasts against colliders
  /// Returns the first block whose collider the ray hits, with the cell in front of it as its
  /// adjacent cell. The result is empty if nothing is hit or another collider is in the way. With
  /// `ignoreTransparent`, hitting a block that isn't opaque returns the first block with a collider
  /// below it, if that is in range.
  static VoxelInfo VoxelRaycast(engine::vec3 origin, engine::vec3 direction, float range,
                                bool ignoreTransparent);

  // Raycasts through the grid of cells, which ignore colliders. They skip chunks that aren't
  // loaded.
  using EndCondition = std::function<bool(std::span<const VoxelInfo>)>;
  /// Collects the cells along the ray until `endCondition` returns true for those collected so far.
  static std::vector<VoxelInfo> VoxelGridRaycast(engine::vec3 pos, engine::vec3 direction,
                                                 float distance, const EndCondition& endCondition);
  /// Returns the first cell that isn't empty, or else the ray's last cell.
  static VoxelInfo VoxelGridRaycast(engine::vec3 pos, engine::vec3 direction, float distance);
  /// Returns the first cell that is neither empty nor water, or else the ray's last cell.
  static VoxelInfo VoxelGridRaycastIgnoreWater(engine::vec3 pos, engine::vec3 direction,
                                               float distance);
  /// Returns the first cell that holds `targetVoxel`, or an empty VoxelInfo.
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
  void ReplaceMeshCreator();
  static void CheckSavingPath();

  static inline int loadedWorldSeed = 0;
};

}  // namespace Dunmarl
