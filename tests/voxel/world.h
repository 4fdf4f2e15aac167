// A small world of blocks for a test.
#pragma once

#include "ports/world_folders.h"
#include "tests/engine/fixture.h"
#include "voxel/behaviours/voxel_events.h"
#include "voxel/core/engine.h"
#include "voxel/types/block_file.h"

/// Generates stone below y = 0 and air above.
class TestGround : public Dunmarl::TerrainGenerator {
 public:
  DESCRIBE(TestGround, Dunmarl::TerrainGenerator)
  void GenerateVoxelData(int, Dunmarl::ChunkCells& chunk) override {
    if (chunk.ChunkIndex.y < 0) std::ranges::fill(chunk.VoxelData, 5);
  }
};
REGISTER_COMPONENT(TestGround)

/// Stores worlds in memory.
struct TestFolders : Dunmarl::WorldFolders {
  std::string current = "first";
  std::map<std::string, std::map<std::string, std::string>> worlds;
  std::map<std::string, int> seeds;

  std::string GetCurrentPath() override { return current; }
  std::optional<int> LoadSeed(const std::string& path) override {
    return seeds.contains(path) ? std::optional(seeds[path]) : std::nullopt;
  }
  void SaveSeed(const std::string& path, int seed) override { seeds[path] = seed; }
  std::optional<std::string> LoadRegion(const std::string& path, const std::string& name) override {
    auto& regions = worlds[path];
    return regions.contains(name) ? std::optional(regions[name]) : std::nullopt;
  }
  void SaveRegions(const std::string& path, std::map<std::string, std::string> regions) override {
    for (auto& [name, text] : regions) worlds[path][name] = text;
  }
};

/// Starts a world with the blocks air (0), dirt (1), grass (2), stone (5), water (12), glass (20),
/// a lantern that turns (25), algae for the water (26) and a flower (30).
class VoxelTest : public EngineTest {
 protected:
  VoxelTest() { StartWorld(); }

  /// Creates the world's scene, as when the world is loaded. `prepare` can change the Engine's
  /// settings.
  void StartWorld(const std::function<void(Dunmarl::Engine&)>& prepare = {}) {
    if (object) engine::DestroyNow(object);
    object = engine::CreateObject("Engine");
    object->SetActive(false);
    object->Add<TestGround>();
    manager = object->Add<Dunmarl::ChunkManager>();
    manager->ChunkObject = chunk;
    auto& engine = object->Add<Dunmarl::Engine>();
    engine.lChunkSpawnDistanceInPlayer = 3;
    for (Dunmarl::Voxel* block : blocks->Blocks()) engine.lVoxels.push_back({*block, nullptr, 0});
    if (prepare) prepare(engine);
    object->SetActive(true);
  }
  /// Loads the chunks around a chunk index, as when the player arrives there.
  void Enter(Dunmarl::Index chunk) {
    manager->StartChunkSpawning();
    Dunmarl::ChunkManager::SpawnChunks(chunk);
    for (int frame = 0; frame < 3; ++frame) Frame();
  }
  static Dunmarl::Chunk* ChunkAt(int x, int y, int z) {
    return Dunmarl::ChunkManager::GetChunkComponent(x, y, z);
  }
  static Dunmarl::VoxelInfo Cell(int x, int y, int z) {
    return Dunmarl::Engine::PositionToVoxelInfo(engine::vec3(x, y, z));
  }
  static void Put(int x, int y, int z, int block) { Cell(x, y, z).SetVoxel(block, true); }

  TestFolders folders;
  std::shared_ptr<Dunmarl::BlockFile> blocks = Dunmarl::BlockFile::FromText(R"(<blocks>
      <Voxel index="0" VTransparency="transparent" VColliderType="none"/>
      <Voxel index="1"/>
      <Voxel index="2" isItSomeKindOfGrass="true"/>
      <Voxel index="5"/>
      <Voxel index="12" VTransparency="overlay" VColliderType="none"/>
      <Voxel index="20" VTransparency="semiTransparent"/>
      <Voxel index="25" canRotate="true"/>
      <Voxel index="26" isPlacingInWater="true"/>
      <Voxel index="30" isThatFlower="true" VTransparency="transparent"/>
    </blocks>)",
                                                                            "blocks of the test");
  std::shared_ptr<engine::Template> chunk = engine::Template::FromText(
      "<object name='Chunk' layer='Terrain'> <Chunk/> <Model/> <CellCollider/> </object>",
      "chunk of the test");
  engine::Ref<engine::Object> object;
  engine::Ref<Dunmarl::ChunkManager> manager;
};
