// Generating one chunk of a landscape.
#include <benchmark/benchmark.h>

#include "engine/core/template.h"
#include "voxel/terrain/common_terrain_generator.h"

namespace {
using namespace engine;
using namespace Dunmarl;

/// Goes through chunks at all heights, most of which are completely solid or empty.
void Generate(benchmark::State& run, const char* landscape) {
  Resources::MountContent();
  auto scene = Load<Template>(landscape);
  auto* generator = scene->Get<CommonTerrainGenerator>();
  ChunkCells chunk;
  Index index{-20, -2, 0};
  for (auto _ : run) {
    chunk.Reset(index, 16);
    generator->GenerateVoxelData(4711, chunk);
    if (++index.y == 5) index = {index.x + 1, -2, index.z};
    if (index.x == 20) index = {-20, -2, index.z + 1};
  }
}
BENCHMARK_CAPTURE(Generate, standard, "terrain/standard");
BENCHMARK_CAPTURE(Generate, hills, "terrain/hills");
BENCHMARK_CAPTURE(Generate, islands, "terrain/islands");

/// Goes through chunks at the surface, which take the longest.
void GenerateSurface(benchmark::State& run, const char* landscape) {
  Resources::MountContent();
  auto scene = Load<Template>(landscape);
  auto* generator = scene->Get<CommonTerrainGenerator>();
  ChunkCells chunk;
  Index index{0, 1, 0};
  for (auto _ : run) {
    chunk.Reset(index, 16);
    generator->GenerateVoxelData(4711, chunk);
    if (++index.x == 40) index = {0, 1, index.z + 1};
  }
}
BENCHMARK_CAPTURE(GenerateSurface, standard, "terrain/standard");
BENCHMARK_CAPTURE(GenerateSurface, hills, "terrain/hills");

}  // namespace
