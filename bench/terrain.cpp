#include <benchmark/benchmark.h>

#include "engine/core/template.h"
#include "voxel/terrain/common_terrain_generator.h"

namespace {
using namespace engine;
using namespace Dunmarl;

/// All chunks around a player, under the ground and in the air too.
void Generate(benchmark::State& run, const char* landscape) {
  Resources::MountContent();
  auto scene = Load<Template>(landscape);
  auto* generator = scene->Get<CommonTerrainGenerator>();
  ChunkCells chunk;
  Index place{-20, -2, 0};
  for (auto _ : run) {
    chunk.Reset(place, 16);
    generator->GenerateVoxelData(4711, chunk);
    if (++place.y == 5) place = {place.x + 1, -2, place.z};
    if (place.x == 20) place = {-20, -2, place.z + 1};
  }
}
BENCHMARK_CAPTURE(Generate, standard, "terrain/standard");
BENCHMARK_CAPTURE(Generate, hills, "terrain/hills");
BENCHMARK_CAPTURE(Generate, islands, "terrain/islands");
/// One that is the surface, the most work of all.
void GenerateSurface(benchmark::State& run, const char* landscape) {
  Resources::MountContent();
  auto scene = Load<Template>(landscape);
  auto* generator = scene->Get<CommonTerrainGenerator>();
  ChunkCells chunk;
  Index place{0, 1, 0};
  for (auto _ : run) {
    chunk.Reset(place, 16);
    generator->GenerateVoxelData(4711, chunk);
    if (++place.x == 40) place = {0, 1, place.z + 1};
  }
}
BENCHMARK_CAPTURE(GenerateSurface, standard, "terrain/standard");
BENCHMARK_CAPTURE(GenerateSurface, hills, "terrain/hills");

}  // namespace
