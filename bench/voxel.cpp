// Meshes and colliders of generated chunks. Each time is that of one chunk.
#include <benchmark/benchmark.h>

#include "engine/bodies/colliders.h"
#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/graphics/renderer.h"
#include "ports/world_folders.h"
#include "voxel/core/engine.h"

namespace {
using namespace Dunmarl;

/// Gives the world a fixed seed.
struct FixedSeedWorld : WorldFolders {
  std::optional<int> LoadSeed(const std::string&) override { return 4711; }
};

/// The chunks at the surface of the standard landscape, and all chunks next to them.
struct World {
  static constexpr int Width = 8;  // chunks

  explicit World(MeshingAlgorithm algorithm) {
    engine::Loop::Reset();
    engine::Clock::UseSteppedTime();
    engine::Resources::MountContent();
    auto landscape = engine::Load<engine::Template>("terrain/standard");
    landscape->Prototype().SetActive(false);
    engine::Object& object = engine::Instantiate(*landscape);
    auto& manager = object.Add<ChunkManager>();
    manager.ChunkObject = engine::Load<engine::Template>("voxel/chunk");
    manager.tileset = engine::Load<engine::Texture>("blocks/sheet");
    object.Add<Engine>().meshingAlgorithm = algorithm;
    object.SetActive(true);
    for (int x = -1; x <= Width; ++x)
      for (int y = 0; y <= 2; ++y)
        for (int z = -1; z <= Width; ++z) {
          Chunk& chunk = ChunkManager::SpawnChunkFromServer({x, y, z});
          if (y == 1 && x >= 0 && x < Width && z >= 0 && z < Width) surface.push_back(&chunk);
        }
  }
  ~World() { engine::Loop::Reset(); }

  Chunk& Next() { return *surface[next_++ % surface.size()]; }

  FixedSeedWorld folders;
  std::vector<Chunk*> surface;

 private:
  std::size_t next_ = 0;
};

/// Builds the mesh of a chunk from its cells.
void BM_Mesh(benchmark::State& state) {
  World world(MeshingAlgorithm(state.range(0)));
  for (Chunk* chunk : world.surface) Engine::MeshCreator->Generate(*chunk, false);
  for (auto _ : state) Engine::MeshCreator->Generate(world.Next(), false);
  int vertices = 0;
  for (Chunk* chunk : world.surface) vertices += chunk->CountVertices();
  state.counters["vertices"] = double(vertices) / double(world.surface.size());
  state.SetLabel(state.range(0) ? "greedy" : "per face");
}
BENCHMARK(BM_Mesh)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

/// A simple algorithm that checks the faces of each cell, for comparison.
void BM_MeshCellByCell(benchmark::State& state) {
  World world(MeshingAlgorithm::REGULAR);
  engine::Mesh mesh;
  for (auto _ : state) {
    Chunk& chunk = world.Next();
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
}
BENCHMARK(BM_MeshCellByCell)->Unit(benchmark::kMicrosecond);

/// Rebuilds the colliders of a chunk. Full blocks need no geometry, but roofs, stairs and fences
/// are triangles.
void BM_Collider(benchmark::State& state) {
  World world(MeshingAlgorithm::REGULAR);
  for (Chunk* chunk : world.surface) Engine::MeshCreator->Generate(*chunk, false);
  for (auto _ : state)
    for (auto* collider : world.Next().Owner().GetAll<engine::Collider>()) {
      collider->Changed();
      benchmark::DoNotOptimize(collider->WorldBounds());
    }
}
BENCHMARK(BM_Collider)->Unit(benchmark::kMicrosecond);

/// Changes a block at the corner of four chunks, and rebuilds all of them.
void BM_CornerEdit(benchmark::State& state) {
  World world(MeshingAlgorithm::REGULAR);
  Chunk& chunk = *ChunkManager::GetChunkComponent(3, 1, 3);
  std::uint16_t block = 0;
  for (auto _ : state) {
    chunk.SetVoxel(15, 0, 15, block = 5 - block, true, 0);
    for (Chunk* changed : {&chunk, chunk.Neighbor(Direction::right),
                           chunk.Neighbor(Direction::down), chunk.Neighbor(Direction::forward)}) {
      if (!std::exchange(changed->FlaggedToUpdate, false)) state.SkipWithError("not flagged");
      changed->ignoreVoxelEventsOnNextRebuild = true;
      changed->RebuildMesh();
      benchmark::DoNotOptimize(changed->Owner().Get<engine::CellCollider>()->WorldBounds());
    }
  }
}
BENCHMARK(BM_CornerEdit)->Unit(benchmark::kMicrosecond);

}  // namespace
