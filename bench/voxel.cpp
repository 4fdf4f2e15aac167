// Meshes of chunks with hills, water, trees and flowers.
#include <benchmark/benchmark.h>

#include "engine/bodies/physics.h"
#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "voxel/core/engine.h"
#include "voxel/types/block_file.h"

namespace {
using namespace Dunmarl;

constexpr const char* Blocks = R"(<blocks>
  <Voxel index="0" VTransparency="transparent" VColliderType="none"/>
  <Voxel index="1"/> <Voxel index="2"/> <Voxel index="5"/> <Voxel index="6"/>
  <Voxel index="9" VTransparency="semiTransparent"/>
  <Voxel index="12" VTransparency="overlay" VColliderType="none"/>
  <Voxel index="150" VTransparency="transparent" VCustomMesh="true" VColliderHeight="0.15"
         VMesh="models/quad"/>
  <Voxel index="300" VTransparency="transparent" VCustomMesh="true" VColliderHeight="1.5"
         VMesh="models/cube"/>
</blocks>)";

/// The world around one chunk of its surface.
class World {
 public:
  explicit World(MeshingAlgorithm algorithm) {
    engine::Loop::Reset();
    engine::Clock::UseSteppedTime();
    engine::Resources::MountContent();
    engine::Object& object = engine::CreateObject("Engine");
    object.SetActive(false);
    auto& manager = object.Add<ChunkManager>();
    manager.ChunkObject = engine::Template::FromText(
        "<object name='Chunk'> <Chunk/> <Model/> <CellCollider/> <MeshCollider/> </object>",
        "chunk");
    auto& engine = object.Add<Engine>();
    blocks_ = BlockFile::FromText(Blocks, "blocks");
    for (Voxel* block : blocks_->Blocks()) engine.lVoxels.push_back({*block, nullptr, 0});
    engine.meshingAlgorithm = algorithm;
    object.SetActive(true);
    for (int x = -1; x <= 1; ++x)
      for (int y = -1; y <= 1; ++y)
        for (int z = -1; z <= 1; ++z) Fill(ChunkManager::SpawnChunkFromServer({x, y, z}));
  }
  ~World() { engine::Loop::Reset(); }

  static Chunk& At(int x, int y, int z) { return *ChunkManager::GetChunkComponent(x, y, z); }

 private:
  static int Height(int x, int z) {
    return int(std::lround(7 + 3 * std::sin(x * 0.21f) + 2.5f * std::cos(z * 0.17f + x * 0.06f)));
  }
  static std::uint16_t Block(Index at) {
    constexpr int Sea = 5;
    int height = Height(at.x, at.z), tree = Height(4, 4),
        aside = std::max(std::abs(at.x - 4), std::abs(at.z - 4));
    if (at.y <= height) return at.y < height - 3 ? 5 : at.y < height || height < Sea ? 1 : 2;
    if (at.y <= Sea) return 12;
    if (aside == 0 && at.y <= tree + 4) return 6;
    if (aside <= 2 && at.y > tree + 2 && at.y <= tree + 5) return 9;
    bool flower = at.y == height + 1 && (at.x * 73 + at.z * 179) % 13 == 0;
    return flower ? 150 : 0;
  }
  static void Fill(Chunk& chunk) {
    for (int i = 0; i < int(chunk.VoxelData.size()); ++i) {
      Index at = chunk.IndexOf(i);
      chunk.SetVoxelSimple(i, Block(chunk.InWorld(at.x, at.y, at.z)));
    }
    chunk.VoxelsDone = true;
  }

  std::shared_ptr<BlockFile> blocks_;
};

/// From the cells to the finished mesh; the next drawing sends it to the card.
void BM_Mesh(benchmark::State& state) {
  World world(MeshingAlgorithm(state.range(0)));
  Chunk& chunk = World::At(0, 0, 0);
  for (auto _ : state) Engine::MeshCreator->Generate(chunk, true);
  const auto& mesh = *chunk.Owner().Get<engine::Model>()->mesh;
  state.counters["vertices"] = double(mesh.vertices.size());
  state.SetLabel(state.range(0) ? "greedy" : "per face");
}
BENCHMARK(BM_Mesh)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

/// The same faces, found cell by cell, for comparison.
void BM_MeshCellByCell(benchmark::State& state) {
  World world(MeshingAlgorithm::REGULAR);
  Chunk& chunk = World::At(0, 0, 0);
  engine::Mesh mesh;
  for (auto _ : state) {
    mesh.vertices.clear();
    mesh.triangles[0].clear();
    for (int cell = 0; cell < int(chunk.VoxelData.size()); ++cell) {
      std::uint16_t id = chunk.GetVoxelSimple(cell);
      if (id == 0 || Engine::Traits[id].customMesh) continue;
      Index at = chunk.IndexOf(cell);
      for (Direction face : Faces) {
        std::uint16_t next = chunk.GetVoxel(at.GetAdjacentIndex(face));
        if (next == id || Engine::Traits[next].transparency == Transparency::solid) continue;
        engine::vec3 corner = at.ToVector3();
        mesh.AddQuad(corner, corner + engine::Up, corner + engine::Up + engine::Right,
                     corner + engine::Right, {0, 0}, {1, 1});
      }
    }
    mesh.Changed();
  }
  state.counters["vertices"] = double(mesh.vertices.size());
}
BENCHMARK(BM_MeshCellByCell)->Unit(benchmark::kMicrosecond);

/// Boxes cost nothing but being noticed; 20 fences are triangles, sorted anew if one of them
/// changed.
void BM_Collider(benchmark::State& state) {
  World world(MeshingAlgorithm::REGULAR);
  Chunk& chunk = World::At(0, 0, 0);
  for (int i = 0; i < state.range(0); ++i) chunk.SetVoxelSimple(i % 16, 14, i / 16, 300);
  Engine::MeshCreator->Generate(chunk, true);
  for (auto _ : state)
    for (auto* collider : chunk.Owner().GetAll<engine::Collider>()) {
      collider->Changed();
      benchmark::DoNotOptimize(collider->WorldBounds());
    }
  state.SetLabel(std::to_string(state.range(0)) + " fences");
}
BENCHMARK(BM_Collider)->Arg(0)->Arg(20)->Unit(benchmark::kMicrosecond);

/// The meshes and colliders of four chunks.
void BM_CornerEdit(benchmark::State& state) {
  World world(MeshingAlgorithm::REGULAR);
  std::uint16_t block = 0;
  for (auto _ : state) {
    World::At(0, 0, 0).SetVoxel(15, 0, 15, block = 5 - block, true, 0);
    for (const auto& [index, chunk] : ChunkManager::Chunks) {
      if (!std::exchange(chunk->FlaggedToUpdate, false)) continue;
      Engine::MeshCreator->Generate(*chunk, true);
      chunk->Owner().Get<engine::CellCollider>()->Changed();
      benchmark::DoNotOptimize(chunk->Owner().Get<engine::CellCollider>()->WorldBounds());
    }
  }
}
BENCHMARK(BM_CornerEdit)->Unit(benchmark::kMicrosecond);

}  // namespace
